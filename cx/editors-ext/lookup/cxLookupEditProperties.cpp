#include "cxLookupEditProperties.h"

#include "cxFormReading.h"
#include "cxLookupEdit.h"

void TcxCustomLookupEditProperties::Create(TPersistent* owner) {
    TcxCustomComboBoxProperties::Create(owner);
    SetDropDownListStyle(lsEditFixedList);
    PopupAutoSize = false;
    List_ = CreateListGrid();
    List_->SetIsPopup(true);
    List_->SetAlign(alClient);
    List_->Options()->OnChanged = [this] { NotifyChanged(); };
    ListListener_ = [this](QObject*) { ListDataChanged(); };
    ListDataController().AddDataChangedListener(ListListener_);
}

// The list may outlive these properties for a moment, while it reads its records.
void TcxCustomLookupEditProperties::Destroy() {
    if (List_) {
        List_->Options()->OnChanged = nullptr;
        ListDataController().RemoveDataChangedListener(ListListener_);
    }
    List_.reset();
    TcxCustomComboBoxProperties::Destroy();
}

Owned<TcxCustomLookupGrid> TcxCustomLookupEditProperties::CreateListGrid() {
    return NewOwned<TcxCustomLookupGrid>(nullptr);
}

void TcxCustomLookupEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomComboBoxProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomLookupEditProperties*>(&source);
    if (!other)
        return;
    if (!IsDefinedByField())
        SetListFieldIndex(other->ListFieldIndex());
    IncrementalFiltering_ = other->IncrementalFiltering_;
}

// Forms leave out settings that don't apply here, or that have another name.
bool TcxCustomLookupEditProperties::StoresProperty(const QByteArray& name) const {
    static constexpr QByteArrayView others[] = {"DropDownAutoWidth", "ItemHeight",  "OnDrawItem",
                                                "OnMeasureItem",     "LookupItems", "LookupItemsSorted"};
    return std::ranges::find(others, QByteArrayView(name)) == std::end(others) &&
           TcxCustomComboBoxProperties::StoresProperty(name);
}

// The column that gives the text

// A form may give the columns later.
void TcxCustomLookupEditProperties::SetListFieldIndex(int index) {
    if (!IsBeingRead(this))
        index = std::min(index, List_->Columns()->Count() - 1);
    Store(ListFieldIndex_, std::max(index, 0));
}

void TcxCustomLookupEditProperties::ClampListFieldIndex() {
    if (!IsBeingRead(this) && ListFieldIndex_ >= List_->Columns()->Count())
        SetListFieldIndex(List_->Columns()->Count() - 1);
}

int TcxCustomLookupEditProperties::EffectiveListFieldIndex() const {
    return std::min(ListFieldIndex(), List_->Columns()->Count() - 1);
}

// The list

TcxCustomLookupEditProperties::TListWork::TListWork(TcxCustomLookupEditProperties& properties)
    : Properties_(properties), Gone_(&properties) {
    ++Properties_.ListWorks_;
}

TcxCustomLookupEditProperties::TListWork::~TListWork() {
    if (!Gone_.Fired())
        --Properties_.ListWorks_;
}

void TcxCustomLookupEditProperties::LockList() {
    ListDataController().AddLookupLock();
}

void TcxCustomLookupEditProperties::UnlockList() {
    ListDataController().ReleaseLookupLock();
}

void TcxCustomLookupEditProperties::ListDataChanged() {
    if (TellingOfList_ || ListWorks_ > 0)
        return;
    MissedChanges_ = true;
    if (!ListDataController().HasLookupLock())
        TellMissedChanges();
}

void TcxCustomLookupEditProperties::TellMissedChanges() {
    const bool mayHaveMissed = ListDataController().InGridMode(); // a locked one reports no changes
    if (!std::exchange(MissedChanges_, false) && !mayHaveMissed)
        return;
    const TcxHeldValue<bool> telling(this, TellingOfList_, true);
    NotifyChanged();
}

std::optional<TVariant> TcxCustomLookupEditProperties::KeyOfText(const QString& text, bool partial) const {
    const int column = EffectiveListFieldIndex();
    const int record = column < 0 ? -1
                                  : ListDataController().Search().LocateByText(
                                        /*startPosition*/ 0, column, text, partial, /*wrap*/ false,
                                        /*forward*/ true);
    return record < 0 ? std::nullopt : std::optional(KeyOfRecord(record));
}

bool TcxCustomLookupEditProperties::FocusListKey(const TVariant& key) {
    const int record = IsNumericVariant(key) ? key.ToInteger() : -1;
    const bool exists = record >= 0 && record < ListDataController().StoredRecordCount();
    ListDataController().MoveToRecord(exists ? record : -1);
    return exists;
}

QString TcxCustomLookupEditProperties::KeyToDisplayText(const TVariant& key) const {
    const int column = EffectiveListFieldIndex();
    const int record = IsNumericVariant(key) ? key.ToInteger() : -1;
    return column >= 0 && record >= 0 && record < ListDataController().StoredRecordCount()
               ? ListDataController().DisplayTextAt(record, column)
               : QString();
}

// What this kind of editors is like

ClassOf<TcxCustomEdit> TcxCustomLookupEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCustomLookupEdit>();
}

TcxEditFeatures TcxCustomLookupEditProperties::SupportedFeatures() const {
    return TcxCustomComboBoxProperties::SupportedFeatures() |
           (UsesTextForState(/*focused*/ false) ? 0 : efSortsByDisplayText);
}

bool TcxCustomLookupEditProperties::IsSpecialLookupKey(int key, TShiftState shift) const {
    return TcxCustomComboBoxProperties::IsSpecialLookupKey(key, shift) || shift.testFlag(ssCtrl);
}

TVariant TcxCustomLookupEditProperties::MakeDisplayValue(const TVariant& editValue, bool isEditing) const {
    const bool isMadeByField =
        IsBoundToLookupField() && !isEditing && (VarIsStr(editValue) || VarIsNull(editValue));
    if (EditValueIsText() || isMadeByField)
        return TcxCustomComboBoxProperties::MakeDisplayValue(editValue, isEditing);
    return KeyToDisplayText(editValue);
}

bool TcxCustomLookupEditProperties::IsLookupText(const QString& text) const {
    return KeyOfText(text, /*partial*/ false).has_value();
}
