#include "EntrySetup.h"

#include "EntryKinds.h"
#include "cxDBData.h"

namespace {

struct TSetting {
    const char* Name;
    void (*SetEditor)(TcxCustomEditProperties&) = nullptr; // of the first column
    void (*SetView)(TcxCustomGridTableView&) = nullptr;
};

const TSetting Settings[] = {
    {"ReadOnly", [](auto& editor) { editor.SetReadOnly(true); }},
    {"NoEditing", nullptr, // a handler refuses it
     [](auto& view) {
         view.OnEditing = [](TcxCustomGridTableView*, TcxCustomGridTableItem* item, bool& allow) {
             allow = item->ID() > 0;
         };
     }},
    {"Asks", [](auto& editor) { editor.OnValidate = [](QObject*, TVariant&, QString&, bool&) {}; }},
    {"Corrects",
     [](auto& editor) {
         editor.OnValidate = [](QObject*, TVariant& value, QString&, bool&) {
             value = VarToStr(value).toLower();
         };
     }},
    {"HideCursor", [](auto& editor) { editor.setProperty("HideCursor", true); }},
    {"Refuses",
     [](auto& editor) {
         if (editor.KeepsValueOnEnter()) // else Esc gives nothing back, and nobody would get away
             editor.OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
                 error = true;
                 text = "No";
             };
     }},
    {"Limits",
     [](auto& editor) {
         editor.setProperty("MaxLength", 2);
         if (editor.KeepsValueOnEnter())
             editor.setProperty("MaxValue", 20);
     }},
    {"ClearKey",
     [](auto& editor) {
         editor.ClearKey = TShortCut{VK_DELETE, ssCtrl};
     }},
    {"ImmediatePost", [](auto& editor) { editor.ImmediatePost = true; }},
    {"ImmediateUpdateText", [](auto& editor) { editor.setProperty("ImmediateUpdateText", true); }},
    {"ValidateOnEnter",
     [](auto& editor) { editor.ValidateOnEnter = !editor.inherits("TcxCustomMemoProperties"); }},
    {"NoAutoSelect", [](auto& editor) { editor.SetAutoSelect(false); }},
    {"GridMode", nullptr,
     [](auto& view) {
         if (auto* data = qobject_cast<TcxDBDataController*>(view.DataController()))
             data->DataModeController()->SetGridMode(true);
     }},
    {"AlwaysShowEditor", nullptr, [](auto& view) { view.OptionsBehavior()->AlwaysShowEditor = true; }},
    {"EnterGoesOn", nullptr, [](auto& view) { view.OptionsBehavior()->GoToNextCellOnEnter = true; }},
    {"TabGoesOn", nullptr, [](auto& view) { view.OptionsBehavior()->FocusCellOnTab = true; }},
    {"LateEditor", nullptr, [](auto& view) { view.OptionsBehavior()->ImmediateEditor = false; }},
    {"IncSearch", nullptr, [](auto& view) { view.OptionsBehavior()->SetIncSearch(true); }},
    {"Sorted", nullptr,
     [](auto& view) {
         if (!view.DataController()->InGridMode())
             view.Items()[3]->SetSortOrder(soAscending);
     }},
    {"Grouped", nullptr,
     [](auto& view) {
         if (view.DataController()->InGridMode() || !view.Items()[2]->GroupingAllowed())
             return;
         view.Items()[2]->SetGroupIndex(0);
         view.DataController()->Groups().ExpandAll(true);
     }},
    {"NewItemRow", nullptr, [](auto& view) { view.OptionsView()->setProperty("NewItemRow", true); }},
    {"Appending", nullptr, [](auto& view) { view.OptionsData()->Appending = true; }},
    {"MultiSelect", nullptr, [](auto& view) { view.OptionsSelection()->SetMultiSelect(true); }},
    {"NoQuestion", nullptr, [](auto& view) { view.OptionsData()->DeletingConfirmation = false; }},
    {"Navigator", nullptr, [](auto& view) { view.OptionsView()->SetNavigator(true); }},
};
static_assert(std::size(Settings) == esCount);

} // namespace

const char* NameOf(TEntryPlace place) {
    static constexpr const char* names[] = {"alone",   "table",     "bands",  "cards",
                                            "dataset", "two views", "details"};
    static_assert(std::size(names) == epCount);
    return names[place];
}

const char* NameOf(TEntrySettings setting) {
    return Settings[setting].Name;
}

void TEntrySetup::ApplyTo(TcxCustomEditProperties& editor) const {
    for (int setting = 0; setting < esCount; ++setting)
        if (Has(TEntrySettings(setting)) && ::Settings[setting].SetEditor)
            ::Settings[setting].SetEditor(editor);
}

void TEntrySetup::ApplyTo(TcxCustomGridTableView& view) const {
    for (int setting = 0; setting < esCount; ++setting)
        if (Has(TEntrySettings(setting)) && ::Settings[setting].SetView)
            ::Settings[setting].SetView(view);
}

QString TEntrySetup::Told() const {
    QStringList words = {EntryKinds()[Kind].Name, "beside", EntryKinds()[OtherKind].Name, "in",
                         NameOf(TEntryPlace(Place))};
    for (int setting = 0; setting < esCount; ++setting)
        if (Has(TEntrySettings(setting)))
            words << NameOf(TEntrySettings(setting));
    return words.join(' ');
}
