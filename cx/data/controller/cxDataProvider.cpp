#include "cxDataProvider.h"

#include "Guards.h"
#include "cxCustomDataController.h"

TcxCustomDataProvider::~TcxCustomDataProvider() {
    LeaveSource();
}

std::unique_ptr<TcxValueDefReader> TcxCustomDataProvider::MakeValueReader() {
    return std::make_unique<TcxValueDefReader>();
}

qint64 TcxCustomDataProvider::RecordId(int record) const {
    return Controller_.Storage().RecordId(record);
}

int TcxCustomDataProvider::RecordWithId(qint64 id, int expected) {
    return Controller_.Storage().RecordWithId(id, expected);
}

bool TcxCustomDataProvider::HasRecordWithId(qint64 id) const {
    return Controller_.Storage().RecordWithId(id, -1) != -1;
}

// An external source

TcxExternalDataSource& TcxCustomDataProvider::AskSource() const {
    Source_->CurrentProvider = const_cast<TcxCustomDataProvider*>(this);
    return *Source_;
}

void TcxCustomDataProvider::SetExternalSource(TcxExternalDataSource* source) {
    if (!AcceptsExternalSource() || source == Source_)
        return;
    LeaveSource();
    Source_ = source;
    if (Source_) {
        Source_->Providers.push_back(this);
        if (!Source_->Provider)
            Source_->Provider = this;
    }
    if (!Controller_.IsDestroying())
        Controller_.RebuildStructure();
}

void TcxCustomDataProvider::LeaveSource() {
    TcxExternalDataSource* source = std::exchange(Source_, nullptr);
    if (!source)
        return;
    std::erase(source->Providers, this);
    for (TcxCustomDataProvider** known : {&source->Provider, &source->CurrentProvider})
        if (*known == this)
            *known = nullptr;
}

void TcxCustomDataProvider::SourceGone() {
    LeaveSource();
    if (!Controller_.IsDestroying())
        Controller_.RebuildStructure();
}

bool TcxCustomDataProvider::SourceSupportsKeys() const {
    return Source_ && AskSource().SupportsKeys();
}

bool TcxCustomDataProvider::SourceHasChildren(int record, int relation) const {
    return Source_ && AskSource().HasChildren(record, relation);
}

TVariant TcxCustomDataProvider::SourceRecordKey(int record) const {
    return Source_ ? AskSource().RecordKey(RecordHandleOf(record)) : TVariant::Null();
}

int TcxCustomDataProvider::SourceAppendRecord() {
    return SourceInsertRecord(Controller_.StoredRecordCount());
}

// The source tells of the new record, and a handler may free the controller or detach the source.
int TcxCustomDataProvider::SourceInsertRecord(int record) {
    if (!Source_)
        return -1;
    TcxExternalDataSource& source = AskSource();
    const bool inserts = source.CanInsert() && record < Controller_.StoredRecordCount();
    const DestroyGuard gone(&Controller_);
    const int handle = inserts ? source.InsertRecord(RecordHandleOf(record)) : source.AppendRecord();
    return gone.Fired() || !Source_ ? -1 : RecordOfHandle(handle);
}

void TcxCustomDataProvider::SourceDeleteRecord(int record) {
    if (Source_)
        AskSource().DeleteRecord(RecordHandleOf(record));
}

void TcxCustomDataProvider::SourceChangeRecordCount(int count) {
    if (Source_)
        AskSource().SetRecordCount(count);
}

void TcxCustomDataProvider::SourceLoadRecords() {
    if (Source_)
        AskSource().LoadRecords();
}

int TcxCustomDataProvider::RecordHandleOf(int record) const {
    return Controller_.Storage()
        .RecordValue(record, Controller_.RecordHandleField()->ActualValueDef())
        .ToInteger();
}

int TcxCustomDataProvider::RecordOfHandle(int handle) const {
    for (int record = 0; record < Controller_.StoredRecordCount(); ++record)
        if (RecordHandleOf(record) == handle)
            return record;
    return -1;
}

int TcxCustomDataProvider::StoreHandle(int handle) {
    TcxDataStorage& storage = Controller_.Storage();
    const int record = storage.AddRecord();
    storage.SetRecordValue(record, Controller_.RecordHandleField()->ActualValueDef(), handle);
    storage.SetRecordId(record, record); // handles may change with every reading, places do so less
    return record;
}

TVariant TcxCustomDataProvider::SourceValue(int record, const TcxCustomDataField& field) const {
    return Source_ ? AskSource().Value(RecordHandleOf(record), field.FieldIndex()) : TVariant::Null();
}

QString TcxCustomDataProvider::SourceDisplayText(int record, const TcxCustomDataField& field) const {
    return Source_ ? AskSource().DisplayText(RecordHandleOf(record), field.FieldIndex()) : QString();
}

void TcxCustomDataProvider::PutSourceValue(int record, const TcxCustomDataField& field,
                                           const TVariant& value) {
    if (Source_)
        AskSource().SetValue(RecordHandleOf(record), field.FieldIndex(), value);
}

void TcxCustomDataProvider::PutSourceDisplayText(int, const TcxCustomDataField&, const QString&) {}

TVariant TcxCustomDataProvider::LinkedValue(int, const TcxCustomDataField&) const {
    return TVariant::Null();
}

QString TcxCustomDataProvider::LinkedDisplayText(int, const TcxCustomDataField&) const {
    return {};
}

int TcxCustomDataProvider::CompareRecordValues(int record1, int record2,
                                               const TcxCustomDataField& field) const {
    const TcxValueDef* def = field.ActualValueDef();
    const auto dataOf = [&](int record) {
        return record < 0 ? Controller_.Storage().DataOf(record, def)
                          : AskSource().ValueData(RecordHandleOf(record), field.FieldIndex());
    };
    return def->ValueType()->CompareData(dataOf(record1), dataOf(record2));
}

int TcxCustomDataProvider::SourceCompareValues(int record1, int record2,
                                               const TcxCustomDataField& field) const {
    return AskSource().CompareValues(RecordHandleOf(record1), RecordHandleOf(record2), field.FieldIndex());
}

// The source reports

void TcxCustomDataProvider::SourceActiveChanged(bool active) {
    const DestroyGuard gone(&Controller_);
    Controller_.ActiveStateChanged(active);
    if (!gone.Fired())
        ClearEditStarted();
}

void TcxCustomDataProvider::DoLocating(const std::function<void()>& act) {
    LocateStarted();
    InAnyCase(&Controller_, act, [this] { LocateFinished(); });
}

void TcxCustomDataProvider::DoSilently(const std::function<void()>& act) {
    const TcxHeldValue<bool> silent(&Controller_, Silent_, true);
    act();
}

void TcxCustomDataProvider::SourceDataChanged(TcxDataChangeKind kind, int itemIndex, int record) {
    const DestroyGuard gone(&Controller_);
    if (!Silent_)
        Controller_.RequestRecordUpdate(kind, itemIndex, record);
    if (gone.Fired())
        return;
    if (DataChangeLocked)
        ClearEditStarted();
    else
        ResetEditing();
}

void TcxCustomDataProvider::SourceScrolled(int distance) {
    const DestroyGuard gone(&Controller_);
    Controller_.SourceScrolled(distance);
    if (!gone.Fired() && !HasEditingRecord()) // during an edit the editor's value is still needed
        ClearEditStarted();
}

void TcxCustomDataProvider::SourceLayoutChanged(int kind) {
    Controller_.ProviderLayoutChanged(kind);
}
