#include "cxCustomDataController.h"

#include "Guards.h"

// How the provider edits, inserts and deletes records. Every event may change the records or free the
// controller, and with it the provider.

bool TcxCustomDataProvider::DeleteAllowed() const {
    return Controller_.StoredRecordCount() > 0;
}

bool TcxCustomDataProvider::EditRecord(int record) {
    Controller_.ValidateRecordIndex(record);
    const DestroyGuard gone(&Controller_);
    StartEditing();
    if (!gone.Fired() && HasEditingRecord())
        SetEditStarted();
    return true;
}

void TcxCustomDataProvider::StartEditing() {
    if (!HasEditingRecord())
        EditingStarted();
}

void TcxCustomDataProvider::EditingStarted() {
    if (Controller_.Editing().NewRowIsFocused() && !InsertInProgress()) {
        InsertRecord();
        return;
    }
    EditingRecord_ = Controller_.Editing().RecordIndexToEdit();
    if (EditingRecord_ >= 0) {
        PreviousNeighbour_ = NextNeighbour_ = cxNoEditingRecord;
        if (const int row = Controller_.CurrentRowIndex(); row != -1) {
            NextNeighbour_ = FirstRecordFrom(row + 1, 1);
            if (NextNeighbour_ == cxNoEditingRecord)
                PreviousNeighbour_ = FirstRecordFrom(row == 0 ? row : row - 1, -1);
        }
    }
    if (!HasEditingRecord())
        return;
    const bool isGrouped = EditingRecord_ >= 0 && Controller_.Info().IsGrouped();
    if (!InsertInProgress() && (isGrouped || !IsSourceOpen()))
        SaveEditingCopy(EditingRecord_);
    Controller_.FlagChanges(vcEditing);
}

// The first record from this row on, upwards or downwards. Records may have gone since the rows were built.
int TcxCustomDataProvider::FirstRecordFrom(int row, int step) const {
    for (; row >= 0 && row < Controller_.RowTotal(); row += step)
        if (const int record = Controller_.FillRowInfo(row).RecordIndex; record != -1)
            return record;
    return cxNoEditingRecord;
}

void TcxCustomDataProvider::SaveEditingCopy(int record) {
    if (SavedRecord_ == 0)
        SavedRecord_ = Controller_.Storage().AllocateInternalRecord();
    Controller_.CopyRecord(record, SavedRecord_);
}

void TcxCustomDataProvider::FreeSavedRecord() {
    if (const int record = std::exchange(SavedRecord_, 0))
        Controller_.Storage().DeleteRecord(record);
}

void TcxCustomDataProvider::AddRecord(bool append) {
    if (!IsSourceOpen() && InsertInProgress() && !IsEditStarted() && !RecordModified())
        return;
    // A handler may begin to edit another record, or cancel the source's new one: then nothing is added.
    const auto isFree = [this] { return IsSourceOpen() ? InsertInProgress() : !HasEditingRecord(); };
    const bool alive = WhileAlive(
        &Controller_,
        [this] {
            if (!IsSourceOpen())
                Controller_.Editing().PostEditing();
        },
        [&] {
            if (isFree())
                Controller_.OnBeforeInsert(&Controller_);
        });
    if (!alive || !isFree())
        return;
    WhileAlive(
        &Controller_, [&] { MakeNewRecord(append); },
        [this] {
            if (EditingRecord_ >= 0)
                Controller_.MoveToRecord(EditingRecord_);
        },
        [this] { Controller_.OnAfterInsert(&Controller_); });
}

void TcxCustomDataProvider::MakeNewRecord(bool append) {
    TcxDataUpdate update(Controller_);
    const int neighbour = NeighbourOfNewRecord(append);
    const TVariant groupValues = Controller_.GroupValues(neighbour);
    const bool alive = WhileAlive(
        &Controller_, [&] { PlaceNewRecord(append, neighbour); },
        [&] {
            // Set before OnNewRecord, whose handler may end the insertion
            New_ = UserInserting ? TNewRecord::OfUser : TNewRecord::OfProgram;
            InitNewRecord(EditingRecord_, groupValues);
        });
    if (alive) {
        ClearEditStarted();
        Controller_.FlagChanges(vcEditing);
    }
    update.Close();
}

// The last record shown, also if a collapsed group hides it. -1: there is none.
static int LastListedRecord(const TcxCustomDataControllerInfo& info) {
    int position = info.RecordListCount() - 1;
    while (position >= 0 && info.RecordListItem(position) == -1) // it has gone since the rows were built
        --position;
    return position < 0 ? -1 : info.RecordListItem(position);
}

// The record beside which a new one comes, and whose group it joins; -1 when there is none.
int TcxCustomDataProvider::NeighbourOfNewRecord(bool append) const {
    const int focused = Controller_.CurrentRecordIndex(), rowCount = Controller_.RowTotal();
    if (Controller_.Editing().NewRowEnabled())
        return focused == -1 && rowCount > 0 ? Controller_.FillRowInfo(0).RecordIndex : focused;
    if (GridModeActive())
        return Controller_.RecordForEditing();
    if (append)
        return LastListedRecord(Controller_.Info());
    return std::max(focused, 0);
}

void TcxCustomDataProvider::PlaceNewRecord(bool append, int neighbour) {
    if (Controller_.Editing().NewRowEnabled()) {
        if (WhileAlive(&Controller_, [this] { Controller_.Editing().SetNewRowFocused(true); }))
            EditingRecord_ = Controller_.Editing().NewRowRecordIndex();
    } else if (GridModeActive()) {
        if (!append)
            Controller_.Info().Selection().ClearAll();
        EditingRecord_ = neighbour;
    } else if (append) {
        EditingRecord_ = Controller_.AddNewRecord();
        PreviousNeighbour_ = neighbour;
    } else {
        Controller_.Selection().ClearSelection();
        EditingRecord_ = Controller_.InsertRecordAt(neighbour);
        const int next = neighbour + (EditingRecord_ <= neighbour); // a source may add it behind all others
        if (next < Controller_.StoredRecordCount())
            NextNeighbour_ = next;
    }
    const int beside = std::max(PreviousNeighbour_, NextNeighbour_);
    if (EditingRecord_ >= 0 && beside >= 0 && Controller_.Info().IsGrouped())
        SaveEditingCopy(beside);
}

void TcxCustomDataProvider::InitNewRecord(int record, const TVariant& groupValues) {
    const DestroyGuard gone(&Controller_);
    if (Controller_.Options().testFlag(dcoAssignGroupingValues) && !VarIsEmpty(groupValues))
        for (int level = 0; level < Controller_.Info().GroupingFields().Count(); ++level) {
            const TcxCustomDataField* field = Controller_.Info().GroupingFields().EntryAt(level).Field;
            if (!field->SharesGroupValue())
                continue;
            PutFieldValue(record, *field, groupValues[level]);
            if (gone.Fired())
                return;
        }
    Controller_.OnNewRecord(&Controller_, record);
}

// Saves the edited record. A new one that got no values is given up instead.
void TcxCustomDataProvider::PostEditing() {
    const DestroyGuard gone(&Controller_);
    if (IsEditStarted()) {
        Controller_.UpdateEditData();
        if (gone.Fired())
            return;
    }
    if (InsertInProgress() && !RecordModified()) {
        CancelEditing();
        return;
    }
    Controller_.OnBeforePost(&Controller_);
    if (gone.Fired())
        return;
    int posted = EditingRecord_;
    if (InsertInProgress() && Controller_.Editing().IsNewRowRecord(posted)) {
        if (!PostNewRow())
            return;
        posted = InsertedRecord_;
    }
    TcxDataUpdate update(Controller_);
    const bool typesOn = Controller_.Editing().NewRowIsFocused() && Controller_.IsBeingTyped();
    ResetEditing();
    Controller_.RequestRecordUpdate(dcRecord, -1, posted == cxNoEditingRecord ? -1 : posted);
    if (typesOn && posted >= 0) { // the user goes on typing, now in the posted record
        Controller_.RecordRenumbered(cxNewRowId, RecordId(posted));
        Controller_.Info().FocusRecordLater(posted);
    }
    update.Close();
    if (!gone.Fired())
        Controller_.OnAfterPost(&Controller_);
}

// What was entered in the new-item row becomes a record. False when the controller has gone.
bool TcxCustomDataProvider::PostNewRow() {
    TcxDataUpdate update(Controller_);
    const auto add = [this] {
        const TcxHeldValue<bool> own(&Controller_, DataChangeLocked, Controller_.HasExternalSource());
        InsertedRecord_ = Controller_.AddNewRecord();
    };
    return WhileAlive(
        &Controller_, add, [this] { Controller_.CopyRecord(EditingRecord_, InsertedRecord_); },
        [&] { update.Close(); });
}

void TcxCustomDataProvider::CancelEditing() {
    const DestroyGuard gone(&Controller_);
    Controller_.OnBeforeCancel(&Controller_);
    if (gone.Fired())
        return;
    const bool inserted = InsertInProgress() && EditingRecord_ >= 0;
    const int row = Controller_.CurrentRowIndex();
    const bool wasLast = inserted && row > 0 && row == Controller_.RowTotal() - 1;
    TcxDataUpdate update(Controller_);
    if (HasEditingRecord() && (EditingRecord_ < 0 ? Controller_.Editing().IsNewRowRecord(EditingRecord_)
                                                  : EditingRecord_ < Controller_.StoredRecordCount())) {
        if (InsertInProgress())
            Controller_.RemoveRecord(EditingRecord_);
        else if (SavedRecord_ != 0)
            Controller_.CopyRecord(SavedRecord_, EditingRecord_);
    }
    if (gone.Fired())
        return;
    ResetEditing();
    if (wasLast && row < Controller_.RowTotal() && Controller_.FillRowInfo(row).RecordIndex == -1)
        Controller_.MoveToRow(row - 1); // directly, so that the focus isn't lost in between
    update.Close();
    if (!gone.Fired() && inserted && !Controller_.Info().IsLocked())
        Controller_.FocusLastRecordIfNone();
    if (!gone.Fired())
        Controller_.OnAfterCancel(&Controller_);
}

void TcxCustomDataProvider::FinishEditState() {
    const DestroyGuard gone(&Controller_);
    if (IsEditStarted())
        Controller_.UpdateEditData();
    if (!gone.Fired())
        ClearEditStarted();
}

void TcxCustomDataProvider::ResetEditing() {
    const int record = std::exchange(EditingRecord_, cxNoEditingRecord);
    PreviousNeighbour_ = NextNeighbour_ = cxNoEditingRecord;
    New_ = TNewRecord::None;
    Modified_ = false;
    ClearEditStarted();
    FreeSavedRecord();
    if (record >= 0)
        Controller_.Info().TouchRecord(record); // it may have kept its row against the order
    else if (record != cxNoEditingRecord)
        Controller_.Editing().DropNewRowRecord();
}

// Deleting

// Deleting from an external source reads all records again: details stay expanded and rows selected.
void TcxCustomDataProvider::RemovePreserving(const std::function<void()>& remove) {
    if (!Source_)
        return remove();
    Controller_.BeginPreservingUpdate();
    InAnyCase(&Controller_, remove, [this] { Controller_.EndPreservingUpdate(); });
}

// The record's number after OnBeforeDelete, whose handler may change all records. -1: it has gone.
int TcxCustomDataProvider::AnnounceDeletion(int record) {
    if (record == -1)
        return -1;
    const DestroyGuard gone(&Controller_);
    const qint64 id = RecordId(record);
    Controller_.OnBeforeDelete(&Controller_, record);
    return gone.Fired() ? -1 : RecordWithId(id, record);
}

void TcxCustomDataProvider::DeleteFocused() {
    const DestroyGuard gone(&Controller_);
    const int record = AnnounceDeletion(Controller_.CurrentRecordIndex());
    if (record == -1)
        return;
    RemovePreserving([&] { Controller_.RemoveRecord(record); });
    if (!gone.Fired() && !Controller_.Info().IsLocked())
        Controller_.FocusLastRecordIfNone();
    if (!gone.Fired())
        Controller_.OnAfterDelete(&Controller_);
}

void TcxCustomDataProvider::RemoveRecordList(const std::vector<int>& records) {
    std::vector<std::pair<qint64, int>> leaving;
    for (const int record : records)
        leaving.emplace_back(RecordId(record), record);
    const DestroyGuard gone(&Controller_);
    TcxDataUpdate update(Controller_);
    int shift = 0; // of the numbers, as handlers add and delete others
    RemovePreserving([&] {
        for (; !gone.Fired() && !leaving.empty(); leaving.pop_back()) {
            const auto [id, number] = leaving.back();
            const int record = AnnounceDeletion(RecordWithId(id, number + shift));
            if (record == -1)
                continue;
            shift = record - number;
            Controller_.RemoveRecord(record);
            if (!gone.Fired())
                Controller_.OnAfterDelete(&Controller_);
        }
    });
    update.Close();
    if (!gone.Fired() && !Controller_.Info().IsLocked())
        Controller_.FocusLastRecordIfNone();
}

void TcxCustomDataProvider::RemoveSelectedRows() {
    std::vector<int> records;
    const TcxDataSelection& selection = Controller_.Info().Selection();
    for (int i = 0; i < selection.EntryCount(); ++i) {
        const TcxDataSelection::TEntry& entry = selection.EntryAt(i);
        if (entry.Level == TcxDataSelection::GroupLevel)
            Controller_.Groups().CollectGroupRecords(records, entry.Index);
        else
            records.push_back(entry.Index);
    }
    std::sort(records.begin(), records.end());
    records.erase(std::unique(records.begin(), records.end()), records.end());
    const DestroyGuard gone(&Controller_);
    RemoveRecordList(records);
    if (!gone.Fired())
        Controller_.Selection().ClearSelection();
}

void TcxCustomDataProvider::RecordInserted(int record) {
    for (int* known : {&EditingRecord_, &PreviousNeighbour_, &NextNeighbour_, &InsertedRecord_})
        *known += *known >= record;
}

// The edited record itself can't be the deleted one: the controller has ended its edit before.
void TcxCustomDataProvider::RecordDeleted(int record) {
    EditingRecord_ -= EditingRecord_ > record;
    for (int* neighbour : {&PreviousNeighbour_, &NextNeighbour_}) {
        if (*neighbour == record)
            ForgetNeighbour(*neighbour);
        *neighbour -= *neighbour > record;
    }
    if (InsertedRecord_ == record)
        InsertedRecord_ = -1;
    InsertedRecord_ -= InsertedRecord_ > record;
}

void TcxCustomDataProvider::RecordMoved(int record, int to) {
    for (int* known : {&EditingRecord_, &PreviousNeighbour_, &NextNeighbour_, &InsertedRecord_})
        *known = NumberAfterMove(*known, record, to);
}

// Without a neighbour the edited record moves to its place in the sort order.
void TcxCustomDataProvider::ForgetNeighbour(int& neighbour) {
    neighbour = cxNoEditingRecord;
    Controller_.Info().TouchRecord(EditingRecord_);
}

void TcxCustomDataProvider::RecordsCut(int count) {
    for (int* neighbour : {&PreviousNeighbour_, &NextNeighbour_})
        if (*neighbour >= count)
            ForgetNeighbour(*neighbour);
    if (InsertedRecord_ >= count)
        InsertedRecord_ = -1;
}

// Values

TVariant TcxCustomDataProvider::ReadEditValue(int record, const TcxCustomDataField& field,
                                              TcxEditedForm form) const {
    Q_UNUSED(form)
    if (record == cxNoEditingRecord)
        RaiseDataControllerError("RecordIndex out of range");
    return Controller_.FieldValue(record, field);
}

bool TcxCustomDataProvider::PutEditValue(int record, const TcxCustomDataField& field, TcxEditedForm form,
                                         const TVariant& value) {
    const bool none = form == TcxEditedForm::Text && VarToStr(value).isEmpty();
    const DestroyGuard gone(&Controller_);
    Controller_.ChangeValueAt(record, field.FieldIndex(), none ? TVariant::Null() : value);
    if (!gone.Fired() && HasEditingRecord())
        SetModifiedFlag();
    return true;
}

void TcxCustomDataProvider::PutFieldValue(int record, const TcxCustomDataField& field,
                                          const TVariant& value) {
    Controller_.ChangeValueAt(record, field.FieldIndex(), value);
}

std::function<void()> TcxCustomDataProvider::PutForNow(const TcxCustomDataField& field,
                                                       const std::function<void()>& put) {
    const TVariant before = Controller_.FieldValue(EditingRecord_, field);
    const bool wasModified = Modified_;
    put();
    return [=, this, &field] {
        WhileAlive(
            &Controller_, [&] { PutFieldValue(EditingRecord_, field, before); },
            [&] { Modified_ = wasModified; });
    };
}
