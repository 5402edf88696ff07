#include "cxCustomDataController.h"

// Editing, and the row for new records.

void TcxCustomDataController::AppendNew() {
    if (Provider_->AppendAllowed())
        Provider_->AppendRecord();
}

void TcxCustomDataController::InsertNew() {
    if (Provider_->InsertAllowed())
        Provider_->InsertRecord();
}

void TcxCustomDataController::StartEditing() {
    if (Provider_->ModifyAllowed())
        Provider_->StartEdit();
}

void TcxCustomDataController::PostEditing() {
    if (!Provider_->HasEditingRecord())
        return;
    const DestroyGuard gone(this);
    try {
        Provider_->PostEditing();
    } catch (...) {
        if (!gone.Fired())
            Provider_->ForgetInsertedRecord();
        throw;
    }
    if (!gone.Fired())
        Provider_->ForgetInsertedRecord();
}

void TcxCustomDataController::CancelEditing() {
    if (!Provider_->HasEditingRecord())
        return;
    const int row = CurrentRowIndex();
    const DestroyGuard gone(this);
    Provider_->CancelEditing();
    if (!gone.Fired() && !Info_->IsLocked() && CurrentRowIndex() == -1)
        MoveToRow(std::min(row, RowTotal() - 1));
}

void TcxCustomDataController::FinishEditing() {
    Provider_->FinishEditState();
}

void TcxCustomDataController::DeleteFocusedRow() {
    const int row = CurrentRowIndex();
    if (row == -1 || !Provider_->DeleteAllowed())
        return;
    if (FillRowInfo(row).Level == Info_->Groups().LevelCount()) {
        Provider_->DeleteFocused();
        return;
    }
    std::vector<int> records;
    Groups_.CollectRowRecords(records, row);
    std::sort(records.begin(), records.end());
    Provider_->RemoveRecordList(records);
}

void TcxCustomDataController::DeleteSelectedRows() {
    if (SelectedRowCount() == 0 || !Provider_->DeleteAllowed())
        return;
    if (MultiSelect_)
        Provider_->RemoveSelectedRows();
    else
        Provider_->DeleteFocused();
}

bool TcxCustomDataController::IsItemEditable(int itemIndex) const {
    Q_UNUSED(itemIndex)
    return true;
}

bool TcxCustomDataController::CanEditItem(int itemIndex) {
    ValidateItemIndex(itemIndex);
    return Provider_->ModifyAllowed() &&
           Fields_->FieldAt(itemIndex)->IsFieldAvailable(IsItemEditable(itemIndex)) &&
           Provider_->EditRecord(EditingRecordIndex());
}

bool TcxCustomDataController::PutEditValue(int itemIndex, const TVariant& value, int kind) {
    const DestroyGuard gone(this);
    return CanEditItem(itemIndex) && !gone.Fired() &&
           Provider_->PutEditValue(EditingRecordIndex(), *Fields_->FieldAt(itemIndex), kind, value);
}

TVariant TcxCustomDataController::EditedValue(int itemIndex, int editState) const {
    ValidateItemIndex(itemIndex);
    if (NewRowIsFocused() && !Provider_->HasEditingRecord())
        return TVariant::Null();
    return Provider_->ReadEditValue(EditingRecordIndex(), *Fields_->FieldAt(itemIndex), editState);
}

int TcxCustomDataController::EditingRecordIndex() const {
    const int record = Provider_->EditingRecord();
    return record == cxNoEditingRecord ? RecordIndexToEdit() : record;
}

int TcxCustomDataController::RecordIndexToEdit() const {
    if (NewRowIsFocused())
        return NewRowRecordIndex();
    return CurrentRecordIndex() == -1 ? cxNoEditingRecord : CurrentRecordIndex();
}

TcxEditCapabilities TcxCustomDataController::EditCapabilities() const {
    TcxEditCapabilities result;
    result.setFlag(ecAppend, Provider_->AppendAllowed());
    result.setFlag(ecDelete, Provider_->DeleteAllowed());
    result.setFlag(ecEdit, Provider_->ModifyAllowed());
    result.setFlag(ecInsert, Provider_->InsertAllowed());
    result.setFlag(ecNavigate, !Provider_->IsSourceOpen() || Provider_->FollowsFocus());
    return result;
}

TcxEditStateFlags TcxCustomDataController::EditStateFlags() const {
    if (!Provider_->HasEditingRecord())
        return {};
    TcxEditStateFlags result = Provider_->InsertInProgress() ? esInserting : esEditing;
    result.setFlag(esEditStarted, Provider_->IsEditStarted());
    result.setFlag(esModified, Provider_->RecordModified());
    return result;
}

bool TcxCustomDataController::InEditState() const {
    return EditStateFlags() & (esInserting | esEditing) && Provider_->EditingRecord() != cxNoEditingRecord;
}

void TcxCustomDataController::ResetEditingAfterDelete(int record) {
    if (record >= 0 && Provider_->EditingRecord() >= record)
        Provider_->ResetEditing();
}

bool TcxCustomDataController::FocusItemEditor(int itemIndex) {
    Q_UNUSED(itemIndex)
    return false;
}

bool TcxCustomDataController::HandleActionExecute(TCustomAction& action) {
    Q_UNUSED(action)
    return false;
}

bool TcxCustomDataController::HandleActionUpdate(TCustomAction& action) {
    Q_UNUSED(action)
    return false;
}

// ---- The row for new records

int TcxCustomDataController::NewRowRecordIndex() const {
    if (NewItemRecord_ == 0)
        NewItemRecord_ = Storage_->AllocateInternalRecord();
    return NewItemRecord_;
}

void TcxCustomDataController::DropNewItemRecord() {
    if (const int record = std::exchange(NewItemRecord_, 0))
        Storage_->DeleteRecord(record);
}

bool TcxCustomDataController::IsNewItemRecord(int record) const {
    return NewRowEnabled_ && record < 0 && record == NewItemRecord_;
}

void TcxCustomDataController::EnableNewRow(bool value) {
    if (value == NewRowEnabled_)
        return;
    const DestroyGuard gone(this);
    CancelEditing();
    if (gone.Fired())
        return;
    TcxDataUpdate update(*this);
    ClearSelection();
    NewRowEnabled_ = value;
    FlagChanges(vcData);
    update.Close();
}

void TcxCustomDataController::SetNewItemRowFocused(bool value) {
    if (value == NewRowFocused_)
        return;
    const DestroyGuard gone(this);
    TcxDataUpdate update(*this);
    if (value)
        MoveToRow(-1);
    else if (!OwnerDestroying())
        PostEditing();
    if (gone.Fired())
        return;
    Info_->NoteRecordsChanged(true);
    NewRowFocused_ = value;
    update.Close();
}

void TcxCustomDataController::ClearNewItemRowFocus() {
    if (std::exchange(NewRowFocused_, false))
        Info_->MarkFocusTouched();
}

bool TcxCustomDataController::NewRowIsFocused() const {
    return NewRowFocused_ && NewRowEnabled_ && CurrentRecordIndex() == -1;
}
