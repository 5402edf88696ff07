#include "cxCustomDataController.h"

#include "cxDataReaders.h"
#include "cxVariants.h"

#include "Guards.h"
#include "Text.h"

// The controller's records: their values, how they compare, and where they come from.

TVariant TcxCustomDataController::FieldValue(int record, const TcxCustomDataField& field) const {
    if (IsProviderField(field)) {
        if (record >= 0 && HasExternalSource())
            return Provider_->SourceValue(record, field);
        if (InGridMode())
            return Provider_->LinkedValue(record, field);
    }
    const TcxValueDef* def = field.ActualValueDef();
    return def ? Storage_->RecordValue(record, def) : TVariant::Null();
}

QString TcxCustomDataController::FieldDisplayText(int record, const TcxCustomDataField& field) const {
    if (IsProviderField(field)) {
        if (record >= 0 && HasExternalSource())
            return Provider_->SourceDisplayText(record, field);
        if (InGridMode())
            return Provider_->LinkedDisplayText(record, field);
    }
    const TcxValueDef* def = field.ActualValueDef();
    return def ? Storage_->RecordDisplayText(record, def) : QString();
}

bool TcxCustomDataController::IsProviderField(const TcxCustomDataField& field) const {
    return !field.IsInternalField() || (field.ReferenceField() && !field.ReferenceField()->IsInternalField());
}

TVariant TcxCustomDataController::ReadFieldValue(int record, const TcxCustomDataField& field) const {
    return FieldValue(record, field);
}

TVariant TcxCustomDataController::FilterFieldValue(int record, const TcxCustomDataField& field) const {
    return FieldValue(record, field);
}

const TcxValueDef* TcxCustomDataController::FilterValueDef(const TcxCustomDataField& field) const {
    const bool elsewhere = HasExternalSource() || InGridMode();
    return elsewhere && IsProviderField(field) ? nullptr : field.ActualValueDef();
}

TVariant TcxCustomDataController::FieldsValue(int record,
                                              const std::vector<const TcxCustomDataField*>& fields) const {
    if (fields.empty())
        return HasExternalSource() ? Provider_->SourceRecordKey(record) : TVariant::Null();
    if (fields.size() == 1)
        return FieldValue(record, *fields.front());
    std::vector<TVariant> values;
    for (const TcxCustomDataField* field : fields)
        values.push_back(FieldValue(record, *field));
    return TVariant::Array(std::move(values));
}

TVariant TcxCustomDataController::GroupValues(int record) const {
    std::vector<TVariant> values;
    for (const auto& [field, order] : Info_->GroupingFields().Entries())
        values.push_back(record >= 0 && record < StoredRecordCount() ? ReadFieldValue(record, *field)
                                                                     : TVariant::Null());
    return TVariant::Array(std::move(values));
}

TVariant TcxCustomDataController::ValueAt(int record, int itemIndex) const {
    ValidateRecordAndItem(record, itemIndex);
    return FieldValue(record, *Fields_->FieldAt(itemIndex));
}

QString TcxCustomDataController::DisplayTextAt(int record, int itemIndex) const {
    ValidateRecordAndItem(record, itemIndex);
    return FieldDisplayText(record, *Fields_->FieldAt(itemIndex));
}

QString TcxCustomDataController::FilterDisplayText(int record, int itemIndex) const {
    return DisplayTextAt(record, itemIndex);
}

QString TcxCustomDataController::GroupDisplayText(int record, int itemIndex) const {
    return DisplayTextAt(record, itemIndex);
}

template <class ToSource, class ToStorage>
void TcxCustomDataController::ChangeAt(int record, int itemIndex, ToSource toSource, ToStorage toStorage) {
    if (InGridMode())
        return;
    ValidateRecordAndItem(record, itemIndex);
    const TcxCustomDataField& field = *Fields_->FieldAt(itemIndex);
    const DestroyGuard gone(this);
    if (record >= 0 && HasExternalSource())
        toSource(field);
    else if (const TcxValueDef* def = field.ActualValueDef())
        toStorage(def);
    else
        return;
    if (gone.Fired() || !HasRecord(record)) // a source has told of the change, and a handler removed it
        return;
    Info_->TouchRecord(record);
    RequestTouchedUpdate(dcValue, itemIndex, record);
}

void TcxCustomDataController::ChangeValueAt(int record, int itemIndex, const TVariant& value) {
    ChangeAt(
        record, itemIndex,
        [&](const TcxCustomDataField& field) { Provider_->PutSourceValue(record, field, value); },
        [&](const TcxValueDef* def) { Storage_->SetRecordValue(record, def, value); });
}

void TcxCustomDataController::ChangeDisplayTextAt(int record, int itemIndex, const QString& text) {
    ChangeAt(
        record, itemIndex,
        [&](const TcxCustomDataField& field) { Provider_->PutSourceDisplayText(record, field, text); },
        [&](const TcxValueDef* def) { Storage_->SetRecordDisplayText(record, def, text); });
}

QString TcxCustomDataController::RowDisplayText(const TcxRowInfo& row, int& itemIndex) const {
    const int record = RecordOfRow(row, itemIndex);
    return IsOfGroup(row) ? GroupDisplayText(record, itemIndex) : DisplayTextAt(record, itemIndex);
}

TVariant TcxCustomDataController::RowValue(const TcxRowInfo& row, int itemIndex) const {
    const int record = RecordOfRow(row, itemIndex);
    return ValueAt(record, itemIndex);
}

bool TcxCustomDataController::IsOfGroup(const TcxRowInfo& row) const {
    return row.Level < Info_->Groups().LevelCount() && !Editing_.IsNewRowRecord(row.RecordIndex);
}

// For a group's row: the record whose value names the group; itemIndex becomes the item it is grouped by.
int TcxCustomDataController::RecordOfRow(const TcxRowInfo& row, int& itemIndex) const {
    if (!IsOfGroup(row))
        return row.RecordIndex;
    itemIndex = Info_->Groups().FieldAt(row.Level)->FieldIndex();
    return Provider_->GroupedAs(row.RecordIndex);
}

// Comparing

bool TcxCustomDataController::SortsByDisplayText(const TcxCustomDataField& field) const {
    return !field.IsInternalField() &&
           ItemSortsByDisplayText(field.FieldIndex(), Options_.testFlag(dcoSortByDisplayText));
}

TcxFieldComparison TcxCustomDataController::ComparisonOf(const TcxCustomDataField& field) const {
    const bool isText = field.ActualValueType() && field.ActualValueType()->IsText();
    const TcxExternalDataSource* source = Provider_->ExternalSource();
    TcxFieldComparison result;
    result.AnsiSort = Options_.testFlag(dcoAnsiSort);
    result.IgnoreCase = Options_.testFlag(dcoCaseInsensitive);
    result.DisplayTexts = SortsByDisplayText(field);
    if (OnCompare && !field.IsInternalField())
        result.Way = TcxFieldComparison::Event;
    else if (field.CompareAsText || result.DisplayTexts ||
             (isText && (result.AnsiSort || result.IgnoreCase)) || (source && !source->IsNativeCompare()))
        result.Way = source && source->IsCustomCompare()          ? TcxFieldComparison::Custom
                     : result.DisplayTexts || (isText && !source) ? TcxFieldComparison::Texts
                                                                  : TcxFieldComparison::Values;
    else if (field.ActualValueDef())
        result.Way = source ? TcxFieldComparison::Source : TcxFieldComparison::Storage;
    return result;
}

TVariant TcxCustomDataController::ComparableValue(int record, const TcxCustomDataField& field) const {
    if (!SortsByDisplayText(field))
        return FieldValue(record, field);
    return HasRecord(record) ? DisplayTextAt(record, field.FieldIndex()) : FieldDisplayText(record, field);
}

int TcxCustomDataController::CompareRecords(int record1, int record2, const TcxCustomDataField& field) const {
    const TcxFieldComparison comparison = ComparisonOf(field);
    switch (comparison.Way) {
    case TcxFieldComparison::Nothing:
        return 0;
    case TcxFieldComparison::Storage:
        return Storage_->CompareRecords(record1, record2, field.ActualValueDef());
    case TcxFieldComparison::Source:
        return Provider_->CompareRecordValues(record1, record2, field);
    case TcxFieldComparison::Custom:
        if (record1 >= 0 && record2 >= 0)
            return Provider_->SourceCompareValues(record1, record2, field);
        break;
    case TcxFieldComparison::Texts:
        return comparison.CompareTexts(comparison.TextOf(*this, field, record1),
                                       comparison.TextOf(*this, field, record2));
    default:
        break;
    }
    const TVariant value1 = ComparableValue(record1, field), value2 = ComparableValue(record2, field);
    if (comparison.Way == TcxFieldComparison::Event) {
        int result = 0;
        const DestroyGuard gone(this);
        const QObject* item = field.Item;
        OnCompare(const_cast<TcxCustomDataController*>(this), record1, record2, field.FieldIndex(), value1,
                  value2, result);
        if (gone.Fired() || Fields_->FieldByItem(item) != &field)
            throw EAbort(); // the handler freed the controller or the field
        return result;
    }
    if (VarIsStr(value1) && VarIsStr(value2))
        return comparison.CompareTexts(comparison.Fold(value1.ToText()), comparison.Fold(value2.ToText()));
    return CompareVariants(value1, value2);
}

int TcxCustomDataController::FindRecordByFields(int record,
                                                const std::vector<const TcxCustomDataField*>& fields) const {
    if (fields.empty())
        return -1;
    for (int i = 0; i < StoredRecordCount(); ++i)
        if (std::all_of(fields.begin(), fields.end(), [&](const TcxCustomDataField* field) {
                return CompareRecords(i, record, *field) == 0;
            }))
            return i;
    return -1;
}

// Records that come and go

int TcxCustomDataController::AddNewRecord() {
    return HasExternalSource() ? Provider_->SourceAppendRecord() : InsertRecordAt(StoredRecordCount());
}

int TcxCustomDataController::InsertRecordAt(int record) {
    const int count = StoredRecordCount();
    if (record < 0 || record > count)
        RaiseDataControllerError("RecordIndex out of range");
    if (HasExternalSource())
        return Provider_->SourceInsertRecord(record);
    if (record == count) {
        Storage_->AddRecord();
        Info_->RecordsAppended(count, count + 1);
    } else {
        Storage_->InsertRecord(record);
        Info_->RecordInserted(record);
        Provider_->RecordInserted(record);
        Details_.RecordInserted(record);
    }
    RequestTouchedUpdate(dcAppended, -1, -1);
    return record;
}

void TcxCustomDataController::RemoveRecord(int record) {
    ValidateRecordIndex(record);
    if (record >= 0 && HasExternalSource()) {
        const DestroyGuard gone(this);
        const bool edited = Provider_->EditingRecord() == record;
        Provider_->SourceDeleteRecord(record);
        if (!gone.Fired() && edited)
            Provider_->ResetEditing();
        return;
    }
    if (Provider_->EditingRecord() == record)
        Provider_->ResetEditing();
    if (record < 0) {
        Editing_.DropNewRowRecord();
    } else {
        Storage_->DeleteRecord(record);
        Info_->RecordDeleted(record);
        Provider_->RecordDeleted(record);
        Details_.RecordDeleted(record);
    }
    RequestTouchedUpdate(dcDeleted, -1, -1);
}

void TcxCustomDataController::ShiftRecord(int record, int to) {
    ValidateRecordIndex(record);
    Storage_->MoveRecord(record, to);
    Info_->RecordMoved(record, to);
    Provider_->RecordMoved(record, to);
    Details_.RecordMoved(record, to);
    RequestTouchedUpdate(dcDeleted, -1, -1);
}

void TcxCustomDataController::ChangeStoredRecordCount(int count) {
    const int oldCount = StoredRecordCount();
    count = std::max(count, 0);
    if (InGridMode() || count == oldCount)
        return;
    if (HasExternalSource()) {
        Provider_->SourceChangeRecordCount(count);
        return;
    }
    if (count > oldCount) {
        Storage_->ChangeRecordCount(count);
        Info_->RecordsAppended(oldCount, count);
    } else {
        if (Provider_->EditingRecord() >= count)
            Provider_->ResetEditing();
        Storage_->ChangeRecordCount(count);
        Info_->RecordsCut(count);
        Provider_->RecordsCut(count);
    }
    RequestTouchedUpdate(count > oldCount ? dcAppended : dcDeleted, -1, -1);
}

// Reads all values before it writes the first: an external source may report each value that it takes, which
// ends the editing and frees the scratch record.
void TcxCustomDataController::CopyRecordToSource(int source, int dest) {
    struct TValue {
        const TcxCustomDataField& Field;
        TVariant Value;
        QString DisplayText;
    };
    std::vector<TValue> values;
    for (int i = 0; i < Storage_->ValueDefCount(); ++i) {
        const TcxValueDef* def = Storage_->ValueDef(i);
        if (!def->LinkedItem()->IsInternalField())
            values.push_back({*def->LinkedItem(), Storage_->ExactValue(source, def),
                              Storage_->RecordDisplayText(source, def)});
    }
    const DestroyGuard gone(this);
    for (const auto& [field, value, displayText] : values) {
        if (gone.Fired() || !HasExternalSource() || !HasRecord(dest))
            return;
        Provider_->PutSourceValue(dest, field, value);
        if (!gone.Fired() && field.IsTextStored())
            Provider_->PutSourceDisplayText(dest, field, displayText);
    }
}

void TcxCustomDataController::CopyRecord(int source, int dest) {
    const DestroyGuard gone(this);
    if (dest >= 0 && HasExternalSource()) {
        CopyRecordToSource(source, dest);
        if (gone.Fired())
            return;
    } else {
        Storage_->ReadRecordFrom(dest, TcxValueDefRecordReader(*this, source), true);
    }
    if (dest >= 0) {
        Info_->TouchRecord(dest);
        RequestTouchedUpdate(dcRecord, -1, -1);
    }
}

// Reading records from a source

bool TcxCustomDataController::HasRecordKeys() const {
    return Provider_->SourceSupportsKeys();
}

void TcxCustomDataController::CollectKeyFields(std::vector<const TcxCustomDataField*>& fields) const {
    Q_UNUSED(fields)
}

bool TcxCustomDataController::IsStructureReady() const {
    return HasExternalSource() || StructureReady_;
}

bool TcxCustomDataController::GridModeSearch(const QString& text, bool forward, bool fromNext) {
    Q_UNUSED(text)
    Q_UNUSED(forward)
    Q_UNUSED(fromNext)
    return false;
}

void TcxCustomDataController::ActiveStateChanged(bool active) {
    Active_ = active;
    const DestroyGuard gone(this);
    UpdateStructure(Provider_->CanProvideData());
    if (!gone.Fired())
        ForgetWhoHasDetails();
}

void TcxCustomDataController::ProviderLayoutChanged(int kind) {
    Q_UNUSED(kind)
    UpdateStructure(Provider_->CanProvideData());
}

void TcxCustomDataController::SourceScrolled(int distance) {
    Q_UNUSED(distance)
    RefreshFocus();
}

// Between BeginUpdate and EndUpdate the records aren't read yet: EndUpdate does that, by LayoutPending_.
void TcxCustomDataController::UpdateStructure(bool reread) {
    if (StructureUpdating_)
        return;
    if (Info_->IsLocked())
        LayoutPending_ = true;
    if (!IsStructureReady())
        return;
    const TcxHeldValue<bool> updating(this, StructureUpdating_, true);
    RefreshStructure(reread);
}

void TcxCustomDataController::RefreshStructure(bool reread) {
    const DestroyGuard gone(this);
    TcxDataUpdate update(*this);
    if (IsStructureReady()) {
        if (reread || Provider_->IsStructureAvailable())
            LinkAllFields();
        if (!gone.Fired() && !LayoutPending_)
            ReloadRecords();
    }
    if (gone.Fired())
        return;
    Info_->RequestDataRefresh();
    StructureUpdating_ = StructureReady_ = false;
    update.Close();
}

void TcxCustomDataController::RebuildStructure() {
    TcxDataUpdate update(*this);
    Provider_->ResetEditing();
    Storage_->ClearRecords(false);
    ForgetSavedRecord();
    Info_->DropRemovedRecordsFromSelection();
    Storage_->SetHonourStoredFlags(HasExternalSource() || InGridMode());
    if (!HasExternalSource()) {
        if (RecordHandleField_)
            Fields_->FreeField(RecordHandleField_);
    } else if (!RecordHandleField_) {
        RecordHandleField_ = AddInternalField();
        RecordHandleField_->AssignValueType(ValueType<TcxIntegerValueType>());
    }
    StructureReady_ = true;
    ProviderLayoutChanged(0);
    update.Close();
}

// Linking a field may free other fields: the loop then starts again.
void TcxCustomDataController::LinkAllFields() {
    for (int i = 0; i < Fields_->FieldCount(); ++i)
        Fields_->FieldAt(i)->Linked = false;
    for (int i = 0; i < Fields_->FieldCount(); ++i) {
        TcxCustomDataField* field = Fields_->FieldAt(i);
        if (std::exchange(field->Linked, true))
            continue;
        Fields_->FieldDestroyed = false;
        LinkField(*field);
        if (Fields_->FieldDestroyed)
            i = -1;
    }
}

// Whatever else uses the source is notified of each step, and its handlers may free this controller.
void TcxCustomDataController::ReloadRecords() {
    const DestroyGuard gone(this);
    const qint64 focused = Info_->RecordIdToFocus();
    if (!InGridMode() || !Provider_->CanProvideData()) // in grid mode, records that stay loaded are kept
        Storage_->ClearRecords(Provider_->DataChangeLocked);
    if (!gone.Fired() && Provider_->CanProvideData()) {
        if (!IsDetailLevelController())
            ReadRecords(focused);
        if (gone.Fired())
            return;
        Info_->DropRemovedRecordsFromSelection();
        RefreshFocus();
    }
    if (gone.Fired())
        return;
    const int count = StoredRecordCount(); // there may be fewer now
    if (Provider_->EditingRecord() >= count)
        Provider_->ResetEditing();
    Provider_->RecordsCut(count);
    WhileAlive(
        this, [this] { FlagChanges(vcData); }, [this] { AfterDataReloaded(); });
}

// The focused record gets its new number before the source's cursor is back, as other controls hear of that.
void TcxCustomDataController::ReadRecords(qint64 focused) {
    if (InGridMode()) {
        Provider_->ReadGridModeRecords();
        return;
    }
    const auto takeOver = [=, this] {
        RecordsReloaded = true;
        Info_->FocusRecordWithId(focused);
    };
    if (OnlyReads() && Provider_->HasEditingRecord()) {
        const std::unique_ptr<TcxValueDefReader> reader = Provider_->MakeValueReader();
        const auto read = [&] { Provider_->ReadBesideEdit([&] { ReadRecord(*reader); }); };
        WhileAlive(this, read, takeOver);
        return;
    }
    Provider_->DoSilently([&] {
        WhileAlive(
            this, [this] { Provider_->SavePosition(); }, [this] { Provider_->StepFirst(); },
            [this] {
                if (Provider_->FieldsRecreated)
                    LinkAllFields();
            },
            [this] { HasExternalSource() ? Provider_->SourceLoadRecords() : ReadRecordsOneByOne(); },
            takeOver, [this] { Provider_->RestorePosition(); });
    });
}

void TcxCustomDataController::ReadRecordsOneByOne() {
    const DestroyGuard gone(this);
    const std::unique_ptr<TcxValueDefReader> reader = Provider_->MakeValueReader();
    for (; !gone.Fired() && !Provider_->AtSourceEnd(); Provider_->StepNext())
        if (!ReadRecord(*reader))
            return;
}

bool TcxCustomDataController::ReadRecord(TcxValueDefReader& reader) {
    const int record = Storage_->AddRecord();
    return WhileAlive(
        this, [&] { Storage_->ReadRecordFrom(record, reader, true); },
        [&] { Provider_->AfterRecordStored(record); });
}

// Grouping needs all records, so it may end the mode in which only some are loaded.
void TcxCustomDataController::UpdateGroupingMode() {
    const bool gridMode = InGridMode();
    Provider_->Grouped = Info_->IsGrouped();
    if (InGridMode() != gridMode)
        RebuildStructure();
}
