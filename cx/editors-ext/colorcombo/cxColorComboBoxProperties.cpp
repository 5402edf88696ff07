#include "cxColorComboBoxProperties.h"

#include "Asking.h"
#include "FormValues.h"
#include "Guards.h"
#include "Text.h"
#include "cxColorComboBox.h"
#include "cxWholeNumbers.h"

void TcxCustomColorComboBoxProperties::Create(TPersistent* owner) {
    TcxCustomComboBoxProperties::Create(owner);
    Items_ = NewOwned<TcxColorComboBoxItems>(this);
    MRUColors_ = NewOwned<TcxColorComboBoxItems>(this);
    SetDropDownListStyle(lsFixedList);
    auto* button = static_cast<TcxEditButton*>(Buttons()->Add());
    button->SetKind(bkEllipsis);
    button->SetVisible(false);
}

void TcxCustomColorComboBoxProperties::Destroy() {
    MRUColors_.reset();
    Items_.reset();
    TcxCustomComboBoxProperties::Destroy();
}

void TcxCustomColorComboBoxProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomComboBoxProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomColorComboBoxProperties*>(&source);
    if (!other)
        return;
    other->CopyListItemsTo(*this);
    PrepareList = other->PrepareList;
    PrepareInfo_ = other->PrepareInfo_;
    MaxMRUColors_ = other->MaxMRUColors_;
    ColorBoxAlign_ = other->ColorBoxAlign_;
    ColorBoxFrameColor_ = other->ColorBoxFrameColor_;
    ColorBoxWidth_ = other->ColorBoxWidth_;
    ShowDescriptions_ = other->ShowDescriptions_;
    DefaultColor_ = other->DefaultColor_;
    DefaultColorStyle_ = other->DefaultColorStyle_;
    DefaultDescription_ = other->DefaultDescription_;
    ColorValueFormat_ = other->ColorValueFormat_;
    NamingConvention_ = other->NamingConvention_;
    ColorComboStyle_ = other->ColorComboStyle_;
    AllowSelectColor_ = other->AllowSelectColor_; // the buttons are assigned above
    ColorDialogType = other->ColorDialogType;
    OnAddedMRUColor = other->OnAddedMRUColor;
    OnDeletedMRUColor = other->OnDeletedMRUColor;
    OnGetDefaultColor = other->OnGetDefaultColor;
    OnNamingConvention = other->OnNamingConvention;
    OnSelectCustomColor = other->OnSelectCustomColor;
}

void TcxCustomColorComboBoxProperties::CopyListItemsTo(TcxCustomEditProperties& target) const {
    auto* other = qobject_cast<TcxCustomColorComboBoxProperties*>(&target);
    if (!other)
        return;
    other->BeginChangeBatch();
    other->SetItems(Items());
    other->MRUColors()->Assign(MRUColors());
    other->EndChangeBatch();
}

// Forms keep the user's own colours and the name of the table, which is added anew.

bool TcxCustomColorComboBoxProperties::StoresProperty(const QByteArray& name) const {
    static constexpr QByteArrayView others[] = {"Items", "DropDownListStyle", "LookupItems",
                                                "LookupItemsSorted"};
    return std::ranges::find(others, name) == std::end(others) &&
           TcxCustomComboBoxProperties::StoresProperty(name);
}

std::optional<bool> TcxCustomColorComboBoxProperties::IsPropertySet(const QByteArray& name) const {
    return name == "PrepareInfo" ? true : TcxCustomComboBoxProperties::IsPropertySet(name);
}

void TcxCustomColorComboBoxProperties::DefineProperties(TFormFiler& filer) {
    TcxCustomComboBoxProperties::DefineProperties(filer);
    TFormValue custom{.Kind = TFormValue::TKind::Collection};
    for (int i = 0; i < Items_->Count(); ++i)
        if (const TcxColorComboBoxItem& item = *Items_->ItemAt(i); item.IsCustom)
            custom.Collection.push_back({{"Color", ToFormValue(item.property("Color"))},
                                         {"Description", ToFormValue(item.Description())}});
    filer.DefineProperty(
        QStringLiteral("Items"), [](const TFormValue&) {}, [&] { return custom; },
        !custom.Collection.empty());
}

void TcxCustomColorComboBoxProperties::SetPrepareInfo(const QString& info) {
    PrepareInfo_ = info;
    Items_->BeginUpdate();
    for (const TcxNamedColor& named : ColorTable(PrepareList))
        if (TcxColorComboBoxItem* item = Items_->AddColor(named.Color, named.Name))
            item->IsCustom = false;
    Items_->EndUpdate();
}

// Colours chosen last

void TcxCustomColorComboBoxProperties::SetMaxMRUColors(int count) {
    count = std::clamp(count, 0, 255);
    if (std::exchange(MaxMRUColors_, count) == count)
        return;
    TrimMRUColors();
    NotifyChanged();
}

void TcxCustomColorComboBoxProperties::TrimMRUColors() {
    const DestroyGuard guard(this);
    BeginChangeBatch();
    while (!guard.Fired() && MRUColors_->Count() > MaxMRUColors_) {
        MRUColors_->Delete(MRUColors_->Count() - 1);
        OnDeletedMRUColor(Owner());
    }
    if (!guard.Fired())
        EndChangeBatch();
}

auto TcxCustomColorComboBoxProperties::AddMRUColor(TColor color) -> TMRUChange {
    const TcxColorComboBoxItem* item = Items_->FindColorItem(color);
    const int index = MRUColors_->IndexOfColor(color);
    if (MaxMRUColors_ == 0 || index == 0 || (index < 0 && !item))
        return TMRUChange::None;
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> locked(this, ChangesLocked, true); // the same colours are shown
    if (index > 0) {
        MRUColors_->MoveItem(index, 0);
    } else {
        MRUColors_->InsertColor(0, color, item->Description());
        TrimMRUColors();
    }
    if (!guard.Fired())
        OnAddedMRUColor(Owner());
    return index > 0 ? TMRUChange::Moved : TMRUChange::Added;
}

auto TcxCustomColorComboBoxProperties::DeleteMRUColor(TColor color) -> TMRUChange {
    const int index = MRUColors_->IndexOfColor(color);
    if (index < 0 || !Items_->FindColorItem(color))
        return TMRUChange::None;
    MRUColors_->Delete(index);
    OnDeletedMRUColor(Owner());
    return TMRUChange::Deleted;
}

// The list as it is shown

static TcxColorComboBoxItem* ItemOfBoth(const TcxColorComboBoxItems& first,
                                        const TcxColorComboBoxItems& second, int index) {
    const int place = index - first.Count();
    return index < 0 || place >= second.Count() ? nullptr
           : place < 0                          ? first.ItemAt(index)
                                                : second.ItemAt(place);
}

TColor TcxCustomColorComboBoxProperties::ColorOf(int index) const {
    const TcxColorComboBoxItem* item = ItemOfBoth(*MRUColors_, *Items_, index);
    return item ? item->Color() : DefaultColor_;
}

QString TcxCustomColorComboBoxProperties::DescriptionOf(int index) const {
    if (!ShowDescriptions_)
        return {};
    const TcxColorComboBoxItem* item = ItemOfBoth(*MRUColors_, *Items_, index);
    return item ? NameOf(item->Color(), item->Description()) : DefaultDescription_;
}

QString TcxCustomColorComboBoxProperties::NameOf(TColor color, const QString& description) const {
    QString name = ColorText(color, description, NamingConvention_, ColorValueFormat_);
    const TAsking asking(Owner());
    OnNamingConvention(Owner(), color, name);
    return name;
}

int TcxCustomColorComboBoxProperties::IndexOfColor(TColor color) const {
    if (const int recent = MRUColors_->IndexOfColor(color); recent >= 0)
        return recent;
    const int index = Items_->IndexOfColor(color);
    return index < 0 ? -1 : index + MRUColors_->Count();
}

// Values

int TcxCustomColorComboBoxProperties::IndexOfValue(const TVariant& value) const {
    const std::optional<TColor> color = ParseColorIdent(VarToStr(value));
    return color ? IndexOfColor(*color) : -1;
}

auto TcxCustomColorComboBoxProperties::ShownValue(const TVariant& value, int index) const -> TShown {
    if (index >= 0)
        return {ColorOf(index), DescriptionOf(index), true};
    const std::optional<TColor> color = ParseColorIdent(VarToStr(value));
    if (!color || ColorComboStyle_ == cxccsComboList)
        return {DefaultColor_, DescriptionOf(-1), false};
    return {*color, ShowDescriptions_ ? NameOf(*color, {}) : QString(), false};
}

TVariant TcxCustomColorComboBoxProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    return ShownValue(editValue).Text;
}

QString TcxCustomColorComboBoxProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    return ShownValue(editValue).Text;
}

bool TcxCustomColorComboBoxProperties::IsLookupText(const QString& text) const {
    for (int i = 0; i < ColorCount(); ++i)
        if (SameText(DescriptionOf(i), text))
            return true;
    return false;
}

TcxEditFeatures TcxCustomColorComboBoxProperties::SupportedFeatures() const {
    return efFiltering | efSelectable | efSorting | efSortsByDisplayText |
           (Buttons()->Count() > 0 ? efButtons : 0) | (ShowDescriptions_ ? efIncrementalSearch : 0);
}

// Buttons

void TcxCustomColorComboBoxProperties::SetAllowSelectColor(bool allow) {
    if (allow == AllowSelectColor_)
        return;
    BeginChangeBatch();
    AllowSelectColor_ = allow;
    if (DialogButton < Buttons()->Count())
        Buttons()->ButtonByIndex(DialogButton)->SetVisible(allow);
    MoveGlyphToButton(allow ? DialogButton : DropDownButtonIndex());
    EndChangeBatch();
}

TcxEditButtonKind TcxCustomColorComboBoxProperties::KindWithoutGlyph(int buttonIndex) const {
    return buttonIndex == DialogButton ? bkEllipsis
                                       : TcxCustomComboBoxProperties::KindWithoutGlyph(buttonIndex);
}

ClassOf<TcxCustomEdit> TcxCustomColorComboBoxProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxColorComboBox>();
}
