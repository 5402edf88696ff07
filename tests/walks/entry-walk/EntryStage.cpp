#include "EntryStage.h"

#include "EditorKinds.h"
#include "Edits.h"
#include "cxDB.h"
#include "cxDBLookupComboBox.h"
#include "cxGridBandedTableView.h"
#include "cxGridCardView.h"
#include "cxGridDBTableView.h"
#include "cxGridSite.h"
#include "cxPopupEdit.h"

namespace {

constexpr int Records = 6;
const QStringList FieldNames = {"a", "b", "c", "d", "id"};

struct TSetting {
    const char* Name;
    void (*SetEditor)(TcxCustomEditProperties&) = nullptr; // of the first column
    void (*SetView)(TcxCustomGridTableView&) = nullptr;
};

const TSetting Settings[] = {
    {"ReadOnly", [](auto& editor) { editor.SetReadOnly(true); }},
    {"NoEditing", nullptr,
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
    {"Refuses",
     [](auto& editor) {
         if (editor.KeepsValueOnEnter()) // else nobody would get away from there
             editor.OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
                 error = true;
                 text = "No";
             };
     }},
    {"Limits",
     [](auto& editor) {
         editor.setProperty("MaxLength", 2);
         editor.setProperty("MaxValue", 20);
     }},
    {"HideCursor", [](auto& editor) { editor.setProperty("HideCursor", true); }},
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

// Pictures, boxes and the like show their values.
bool ShowsText(const TcxCustomEditProperties& properties) {
    return properties.inherits("TcxCustomTextEditProperties") &&
           !properties.inherits("TcxCustomBlobEditProperties");
}

QString TextOf(const TcxCustomEditProperties& properties, const TVariant& value) {
    if (ShowsText(properties))
        return properties.DisplayTextOf(value);
    return value.Kind() == TVarKind::Bytes ? value.ToBytes().toHex() : VarToStr(value);
}

QString TextOf(const TcxCustomEdit& edit) {
    const TcxCustomEditProperties& properties = *edit.OwnProperties();
    return ShowsText(properties) ? edit.DisplayText() : TextOf(properties, edit.EditValue());
}

} // namespace

const char* NameOf(TEntryPlace place) {
    static constexpr const char* names[] = {"alone", "table", "bands", "cards", "dataset", "two views"};
    static_assert(std::size(names) == epCount);
    return names[place];
}

const char* NameOf(TEntrySettings setting) {
    return Settings[setting].Name;
}

QString TEntryCell::Name() const {
    if (!*this)
        return "nothing";
    return QChar('a' + Column) + (Id == NewRecord ? " of the new one" : QString::number(Id));
}

QString TEntrySetup::Told() const {
    QStringList words = {EntryKinds()[Kind].Name, "beside", EntryKinds()[OtherKind].Name, "in",
                         NameOf(TEntryPlace(Place))};
    for (int setting = 0; setting < esCount; ++setting)
        if (Settings >> setting & 1)
            words << NameOf(TEntrySettings(setting));
    return words.join(' ');
}

// Making it

TEntryStage::TEntryStage(const TEntrySetup& setup) : Setup_(setup) {
    FillBase();
    Form = NewOwned<TForm>(nullptr);
    Form->SetPosition(poDesigned);
    Form->SetBorderStyle(bsNone);
    Form->SetBounds(100, 100, 700, 800);
    if (setup.Place == epAlone) {
        AddEdits();
        return;
    }
    AddView(400);
    if (setup.Place == epTwoViews) {
        TurnToOtherView();
        AddView(0);
    }
    ShowView();
}

const TEntryKind& TEntryStage::KindOf(int column) const {
    return EntryKinds()[column < 2 ? Setup_.Kind : column == 2 ? Setup_.OtherKind : 0];
}

void TEntryStage::FillBase() {
    Base_->Open(":memory:");
    QString sql = "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(12));"
                  "INSERT INTO towns VALUES (1, 'Bonn'), (2, 'Brest'), (3, 'Oslo'), (4, 'Riga');"
                  "CREATE TABLE t (id INTEGER PRIMARY KEY";
    for (int column = 0; column < Columns; ++column)
        sql += QString(", %1 %2").arg(FieldNames[column], KindOf(column).Field);
    sql += ");";
    for (int id = 1; id <= Records; ++id) {
        sql += QString("INSERT INTO t VALUES (%1").arg(id);
        for (int column = 0; column < Columns; ++column) {
            const QStringList& stored = KindOf(column).Stored;
            const QString& text = stored[(id + column) % stored.size()];
            sql += text.isEmpty() ? ", NULL" : QString(", '%1'").arg(text);
        }
        sql += ");";
    }
    Base_->Execute(sql);
    const auto open = [&](Owned<TDbTable>& table, Owned<TDataSource>& source, const char* name) {
        table = NewOwned<TDbTable>(nullptr);
        source = NewOwned<TDataSource>(nullptr);
        table->SetDatabase(Base_.get());
        table->TableName = name;
        source->SetDataSet(table.get());
        table->SetActive(true);
    };
    open(Towns_, TownSource_, "towns");
    open(Table_, Source_, "t");
}

void TEntryStage::Prepare(TcxCustomEditProperties& properties, int column) {
    AddChoices(properties);
    if (auto* items = qobject_cast<TStrings*>(properties.property("Items").value<QObject*>()))
        for (const char* item : {"0", "1", "2"})
            items->Add(item);
    if (auto* lookup = qobject_cast<TcxLookupComboBoxProperties*>(&properties)) {
        lookup->SetKeyFieldNames("id");
        lookup->SetListFieldNames("name");
        lookup->SetListSource(TownSource_.get());
    }
    if (auto* popup = qobject_cast<TcxPopupEditProperties*>(&properties)) {
        auto* content = New<TEdit>(Form.get());
        content->SetVisible(false);
        content->SetParent(Form.get());
        popup->SetPopupControl(content);
    }
    for (const auto& [name, value] : KindOf(column).Settings)
        properties.setProperty(name, value);
    for (int setting = 0; column == 0 && setting < esCount; ++setting)
        if (Has(TEntrySettings(setting)) && Settings[setting].SetEditor)
            Settings[setting].SetEditor(properties);
}

void TEntryStage::AddEdits() {
    for (int column = 0; column < Columns; ++column) {
        const Owned<TcxCustomEditProperties> kind(
            RegisteredEditProperties().ClassNamed(KindOf(column).Properties).New(nullptr));
        TcxCustomEdit* edit = kind->EditControlClass().New(Form.get());
        edit->SetBounds(10, 10 + 90 * column, 160, 80);
        edit->SetParent(Form.get());
        Prepare(*edit->OwnProperties(), column);
        if (column == 0 && Has(esNoEditing))
            edit->OnEditing = [](QObject*, bool& allow) { allow = false; };
        edit->SetEditValue(Table_->FieldByName(FieldNames[column])->Value());
        Edits_.push_back(edit);
    }
    Form->Show();
    Edits_.back()->SetFocus();
    desktop.Process();
}

TcxCustomGridTableView* TEntryStage::MakeView() {
    switch (Setup_.Place) {
    case epBands: {
        auto* view = New<TcxGridBandedTableView>(Form.get());
        view->Bands()->Add();
        view->Bands()->Add();
        return view;
    }
    case epCards:
        return New<TcxGridCardView>(Form.get());
    case epDataset:
    case epTwoViews:
        return New<TcxGridDBTableView>(Form.get());
    default:
        return New<TcxGridTableView>(Form.get());
    }
}

void TEntryStage::AddView(int top) {
    auto* grid = New<TcxGrid>(Form.get());
    grid->SetBoundsRect({0, top, 700, top + 400});
    grid->SetParent(Form.get());
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(grid);
    View = MakeView();
    View->SetParentComponent(grid);
    level->SetGridView(View);
    for (int i = 0; i <= Columns; ++i) {
        TcxCustomGridTableItem& item = *View->CreateItem();
        Items_.push_back(&item);
        item.SetCaption(FieldNames[i]);
        item.SetWidth(i < Columns ? 130 : 30);
        BindItem(item, FieldNames[i]);
        if (i == Columns) {
            item.Options()->SetEditing(false);
            item.Options()->setProperty("Grouping", false); // else new ones would get the number of another
            continue;
        }
        item.SetPropertiesClassName(KindOf(i).Properties);
        Prepare(*item.Properties(), i);
        if (Setup_.Place == epBands) // two lines in the second band
            static_cast<TcxGridBandedColumn&>(item).Position()->SetBandIndex(i > 0);
        if (Setup_.Place == epBands && i == 3)
            static_cast<TcxGridBandedColumn&>(item).Position()->SetRowIndex(1);
    }
    View->OptionsView()->setProperty("DataRowHeight", 40);
    View->OptionsView()->setProperty("GroupByBox", true);
    if (auto* data = qobject_cast<TcxDBDataController*>(View->DataController())) {
        data->SetKeyFieldNames("id");
        data->SetDataSource(Source_.get());
    } else {
        CopyRecords();
    }
    for (int setting = 0; setting < esCount; ++setting)
        if (Has(TEntrySettings(setting)) && Settings[setting].SetView)
            Settings[setting].SetView(*View);
}

void TEntryStage::ShowView() {
    for (int i = 0; i < 3; ++i) // closes windows that open by themselves
        desktop.Then([this] {
            FollowFocus();
            if (OpenWindow())
                desktop.Key(VK_ESCAPE);
        });
    Form->Show();
    desktop.Process();

    View->Site()->SetFocus();
    View->Controller().MoveFocusToRow(0);
    desktop.Wait(1);
}

bool TEntryStage::TurnToOtherView() {
    if (Setup_.Place != epTwoViews)
        return false;
    OtherView_ = {std::exchange(View, OtherView_.first), std::exchange(Items_, OtherView_.second)};
    return true;
}

void TEntryStage::FollowFocus() {
    if (Setup_.Place == epTwoViews && OtherView_.first->Site()->IsFocusedNow())
        TurnToOtherView();
}

void TEntryStage::BindItem(TcxCustomGridTableItem& item, const QString& field) {
    if (auto* binding = qobject_cast<TcxGridItemDBDataBinding*>(item.DataBinding()))
        binding->SetFieldName(field);
    else
        View->DataController()->SetItemValueType(item.Index(),
                                                 ValueTypeClassOfField(Table_->FieldByName(field)));
}

void TEntryStage::CopyRecords() {
    TcxCustomDataController& data = *View->DataController();
    data.ChangeStoredRecordCount(Records);
    for (Table_->First(); !Table_->Eof(); Table_->Next())
        for (int i = 0; i <= Columns; ++i)
            data.ChangeValueAt(Table_->RecNo() - 1, i, Table_->FieldByName(FieldNames[i])->Value());
    LastId_ = Records;
    data.OnAfterPost = [this, &data](QObject*) {
        for (int record = 0; record < data.StoredRecordCount(); ++record)
            if (IdAt(record) == TEntryCell::NewRecord)
                data.ChangeValueAt(record, Items_[Columns]->Index(), ++LastId_);
    };
}

// Rules of kinds and settings

bool TEntryStage::IsFrozen(TEntryCell cell) const {
    return cell.Column == 0 && (Has(esReadOnly) || Has(esNoEditing));
}

QString TEntryStage::AcceptedAs(TEntryCell cell, const QString& typed) const {
    const QString accepted = KindOf(cell).AcceptedAs(typed);
    return cell.Column == 0 && Has(esCorrects) ? accepted.toLower() : accepted;
}

// What is seen

int TEntryStage::IdAt(int record) const {
    return VarToStr(View->DataController()->ValueAt(record, Items_[Columns]->Index())).toInt();
}

int TEntryStage::IdOf(const TcxCustomGridRecord& record) const {
    return record.HasDataCells() ? VarToStr(record.ValueFor(Items_[Columns]->Index())).toInt() : -1;
}

std::optional<int> TEntryStage::RowOf(int id) const {
    for (int row = 0; row < View->DataController()->RowTotal(); ++row)
        if (IdOf({View, row}) == id)
            return row;
    return id == TEntryCell::NewRecord ? std::optional(TcxCustomGridRecord::NewItemRow) : std::nullopt;
}

std::set<int> TEntryStage::SelectedRecords() const {
    std::set<int> ids;
    for (int row = 0; row < View->DataController()->RowTotal(); ++row)
        if (View->DataController()->Selection().IsRowSelected(row))
            ids.insert(IdOf({View, row}));
    return ids;
}

TcxCustomEdit* TEntryStage::Edit() const {
    if (View)
        return View->Controller().Editing().Edit();
    const auto found = std::ranges::find_if(Edits_, &TcxCustomEdit::Focused);
    return found == Edits_.end() ? nullptr : *found;
}

TcxCustomDropDownEdit* TEntryStage::OpenWindow() const {
    auto* edit = qobject_cast<TcxCustomDropDownEdit*>(Edit());
    return edit && edit->PopupShown() ? edit : nullptr;
}

TEntryCell TEntryStage::Focus() const {
    if (!View) {
        const int column = int(std::ranges::find(Edits_, Edit()) - Edits_.begin());
        return column < Columns ? TEntryCell{column + 1, column} : TEntryCell();
    }
    const TcxCustomGridRecord record = View->Controller().FocusedRecord();
    const auto* item = View->Controller().FocusedItem();
    if (!record || !record.HasDataCells())
        return {};
    return {IdOf(record), item && item != Items_[Columns] ? item->ID() : -1};
}

std::vector<TEntryCell> TEntryStage::CellsInSight() const {
    std::vector<TEntryCell> cells;
    for (const auto& [cell, text] : Seen())
        if (!Bounds(cell).Empty())
            cells.push_back(cell);
    const bool isNewSeen = !cells.empty() && cells.front().Id == TEntryCell::NewRecord;
    for (int column = 0; View && !isNewSeen && column < Columns; ++column)
        if (const TEntryCell cell{TEntryCell::NewRecord, column}; !Bounds(cell).Empty())
            cells.push_back(cell);
    return cells;
}

TRect TEntryStage::Bounds(TEntryCell cell) const {
    if (!View)
        return Edits_[size_t(cell.Column)]->BoundsRect();
    const auto layout = View->Layout();
    const auto row = RowOf(cell.Id);
    const TcxGridItemPlace* item = layout->PlaceOf(Items_[size_t(cell.Column)]);
    const TcxGridRowPlace* place = item && row ? layout->PlaceOfRow(*row) : nullptr;
    const TRect bounds = place ? layout->CellBounds(*place, *item) : TRect();
    return bounds.Bottom <= layout->RowsArea.Bottom ? bounds : TRect();
}

TEntrySheet TEntryStage::Seen() const {
    TEntrySheet seen;
    if (View)
        return SeenInView();
    for (int column = 0; column < Columns; ++column)
        seen[{column + 1, column}] = TextOf(*Edits_[size_t(column)]);
    return seen;
}

TEntrySheet TEntryStage::SeenInView() const {
    TEntrySheet seen;
    const TcxCustomDataController& data = *View->DataController();
    const auto put = [&](int record) {
        for (int column = 0; column < Columns; ++column)
            seen[{IdAt(record), column}] = TextAt(record, column);
    };
    for (int record = 0; record < data.StoredRecordCount(); ++record)
        put(record);
    if (const TcxCustomGridRecord focused = View->Controller().FocusedRecord(); focused.BelongsToNewItemRow())
        put(focused.DataRecordIndex());
    if (const int edited = IdEditedInFile(); edited >= 0 && edited != Focus().Id) // in the other view
        for (int column = 0; column < Columns; ++column)
            seen[{edited, column}] = TextOf(*Items_[size_t(column)]->EffectiveProperties(),
                                            Table_->FieldByName(FieldNames[column])->Value());
    if (const TcxCustomEdit* edit = Edit())
        seen[Focus()] = TextOf(*edit);
    return seen;
}

int TEntryStage::IdEditedInFile() const {
    return IsInFile() && Table_->IsEditing() ? VarToStr(Table_->FieldByName("id")->Value()).toInt() : -1;
}

QString TEntryStage::TextAt(int record, int column) const {
    const TcxCustomDataController& data = *View->DataController();
    const TcxCustomGridTableItem& item = *Items_[size_t(column)];
    const TcxCustomEditProperties& properties = *item.EffectiveProperties();
    return ShowsText(properties) ? data.DisplayTextAt(record, item.Index())
                                 : TextOf(properties, data.ValueAt(record, item.Index()));
}

// What is kept

std::map<TEntryCell, TStoredEntry> TEntryStage::Stored() const {
    std::map<TEntryCell, TStoredEntry> stored;
    if (!View) {
        for (int column = 0; column < Columns; ++column) {
            const TcxCustomEdit& edit = *Edits_[size_t(column)];
            stored[{column + 1, column}] = {VarToStr(edit.EditValue()),
                                            TextOf(*edit.OwnProperties(), edit.EditValue())};
        }
        return stored;
    }
    const auto put = [&](int id, int column, const QString& value, const TVariant& shown) {
        stored[{id, column}] = {value, TextOf(*Items_[size_t(column)]->EffectiveProperties(), shown)};
    };
    if (IsInFile()) {
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base_.get());
        query->SQL = "SELECT a, b, c, d, id, quote(a), quote(b), quote(c), quote(d) FROM t";
        for (query->SetActive(true); !query->Eof(); query->Next())
            for (int column = 0; column < Columns; ++column)
                put(query->Fields()[Columns]->Value().ToInteger(), column,
                    query->Fields()[size_t(Columns + 1 + column)]->Text(),
                    query->Fields()[size_t(column)]->Value());
        return stored;
    }
    const TcxCustomDataController& data = *View->DataController();
    for (int record = 0; record < data.StoredRecordCount(); ++record)
        for (int column = 0; column < Columns && IdAt(record) != TEntryCell::NewRecord; ++column) {
            const TVariant value = data.ValueAt(record, Items_[size_t(column)]->Index());
            put(IdAt(record), column, VarToStr(value), value);
        }
    return stored;
}

bool TEntryStage::IsSettled(TEntryCell cell) const {
    if (IdEditedInFile() == cell.Id)
        return false;
    if (Focus().Id != cell.Id)
        return true;
    if (OpenWindow() || (Edit() && Edit()->Modified()))
        return false;
    return !View || !View->DataController()->Editing().InEditState();
}

void TEntryStage::WriteElsewhere(TEntryCell cell, const QString& text) {
    Base_->Execute(
        QString("UPDATE t SET %1 = '%2' WHERE id = %3").arg(FieldNames[cell.Column], text).arg(cell.Id));
}
