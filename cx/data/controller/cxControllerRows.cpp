#include "cxCustomDataController.h"

// Rows, focus, selection and sorting.

// Rows and focus

int TcxCustomDataController::RowOfRecord(int record, bool makeVisible) const {
    ValidateRecordIndex(record);
    return Info_->RowIndexOfRecord(record, makeVisible);
}

bool TcxCustomDataController::MoveToRow(int rowIndex) {
    if (rowIndex != CurrentRowIndex() && Provider_->FollowsFocus() && !Provider_->CursorInserting &&
        !CanChangeFocusedRow())
        return false;
    Info_->FocusRow(rowIndex);
    return true;
}

void TcxCustomDataController::MoveToRecord(int record) {
    const int row = record == -1 ? -1 : RowOfRecord(record, true);
    if (row == -1 && record >= 0 && Info_->IsLocked())
        Info_->FocusRecordLater(record); // it may be new and have no row yet
    else
        MoveToRow(row);
}

void TcxCustomDataController::FocusFirstRow() {
    if (InGridMode())
        Provider_->StepFirst();
    else
        MoveToRow(0);
}

void TcxCustomDataController::FocusLastRow() {
    if (InGridMode())
        Provider_->StepLast();
    else
        MoveToRow(RowTotal() - 1);
}

void TcxCustomDataController::FocusNextRow() {
    if (InGridMode())
        Provider_->StepNext();
    else
        MoveToRow(CurrentRowIndex() + 1);
}

void TcxCustomDataController::FocusPriorRow() {
    if (InGridMode())
        Provider_->StepPrior();
    else
        MoveToRow(std::max(CurrentRowIndex() - 1, 0));
}

void TcxCustomDataController::MoveBy(int distance) {
    if (InGridMode())
        Provider_->StepBy(distance);
    else
        MoveToRow(std::max(CurrentRowIndex() + distance, 0));
}

bool TcxCustomDataController::AtFirstRow() const {
    if (InGridMode())
        return !Provider_->InsertInProgress() && Provider_->AtSourceStart();
    return RowTotal() == 0 || CurrentRowIndex() == 0;
}

bool TcxCustomDataController::AtLastRow() const {
    return InGridMode() ? Provider_->AtSourceEnd() : RowTotal() == 0 || CurrentRowIndex() == RowTotal() - 1;
}

void TcxCustomDataController::FocusLastRecordIfNone() {
    if (CurrentRecordIndex() == -1)
        MoveToRow(RowTotal() - 1);
}

void TcxCustomDataController::ScrollGridModeBuffer(int distance) {
    if (InGridMode())
        Provider_->ScrollBuffer(distance);
}

void TcxCustomDataController::RefreshFocus() {
    if (!Provider_->IsLocating() || !Info_->IsFocusing())
        Info_->RequestFocusRefresh();
}

int TcxCustomDataController::ProviderFocusedRecord() const {
    return Provider_->IsSourceOpen() && Provider_->FollowsFocus() ? Provider_->SourceFocusedRecord()
                                                                  : CurrentRecordIndex();
}

bool TcxCustomDataController::BeforeRecordFocusChange(int record) {
    if (!Provider_->IsSourceOpen() && record != Provider_->EditingRecord())
        Editing_.PostEditing();
    return true;
}

void TcxCustomDataController::VisitRows(bool selectedOnly, const TRowVisitor& visit) {
    const int count = selectedOnly ? SelectedRowCount() : RowTotal();
    for (int i = 0; i < count; ++i)
        if (const int row = selectedOnly ? SelectedRowIndex(i) : i; row != -1)
            visit(row, FillRowInfo(row));
}

void TcxCustomDataController::StartLocating() {
    ++LocateCount_;
    Provider_->LocateStarted();
}

void TcxCustomDataController::StopLocating() {
    Provider_->LocateFinished();
    --LocateCount_;
}

// The saved record

bool TcxCustomDataController::SavedRecordGone(int record) const {
    return (record != -1 && record == SavedFocusedRecord_) ||
           Info_->RecordListIndexOf(SavedFocusedRecord_) == -1;
}

void TcxCustomDataController::RestoreSavedRecord() {
    MoveToRecord(SavedFocusedRecord_);
}

bool TcxCustomDataController::SaveFocusedRecord() {
    return std::exchange(SavedFocusedRecord_, CurrentRecordIndex()) != SavedFocusedRecord_;
}

bool TcxCustomDataController::IsSavedRecordRow(int rowIndex) const {
    return HasSavedRecord() && FillRowInfo(rowIndex).RecordIndex == SavedFocusedRecord_;
}

void TcxCustomDataController::CheckRecordFocusChange(int record) {
    if (!HasSavedRecord() || !SavedRecordGone(record))
        return;
    ForgetSavedRecord();
    FlagChanges(vcSavedRecord);
}

void TcxCustomDataController::SaveFocusedRecordAndNotify() {
    if (SaveFocusedRecord())
        FlagChanges(vcSavedRecord);
}

void TcxCustomDataController::RestoreSavedRecordIfAny() {
    if (HasSavedRecord())
        RestoreSavedRecord();
}

void TcxCustomDataController::ForgetSavedRecordAndNotify() {
    const bool had = HasSavedRecord();
    ForgetSavedRecord();
    if (HasSavedRecord() != had)
        FlagChanges(vcSavedRecord);
}

// Selection

void TcxCustomDataController::SetMultiSelect(bool value) {
    if (value == MultiSelect_)
        return;
    MultiSelect_ = value;
    FocusedRowSelected_ = true;
    if (!value)
        ClearSelection();
}

bool TcxCustomDataController::CanSelectRow(int rowIndex) const {
    Q_UNUSED(rowIndex)
    return true;
}

int TcxCustomDataController::SelectedRowCount() const {
    return MultiSelect_ ? Info_->Selection().EntryCount() : FocusedRowSelected_ && CurrentRowIndex() != -1;
}

int TcxCustomDataController::SelectedRowIndex(int index) const {
    if (MultiSelect_)
        return index < SelectedRowCount() ? Info_->Selection().EntryAt(index).RowIndex : -1;
    return FocusedRowSelected_ && index == 0 ? CurrentRowIndex() : -1;
}

int TcxCustomDataController::SelectedRecordAt(int index) const {
    if (index < 0 || index >= SelectedRowCount())
        return -1;
    if (const int row = SelectedRowIndex(index); row != -1)
        return FillRowInfo(row).RecordIndex;
    const TcxDataSelection::TEntry& entry = Info_->Selection().EntryAt(index);
    return entry.Level == TcxDataSelection::GroupLevel ? -1 : entry.Index;
}

TVariant TcxCustomDataController::SelectionKey(int index) const {
    return index;
}

bool TcxCustomDataController::IsRowSelected(int rowIndex) const {
    return MultiSelect_ ? Info_->IsRowSelected(rowIndex)
                        : FocusedRowSelected_ && rowIndex == CurrentRowIndex();
}

void TcxCustomDataController::ChangeRowSelection(int rowIndex, bool selected) {
    if (MultiSelect_)
        Info_->ChangeRowSelected(rowIndex, selected);
}

void TcxCustomDataController::SelectRows(int fromRow, int toRow) {
    if (!MultiSelect_)
        return;
    if (toRow < fromRow)
        std::swap(fromRow, toRow);
    TcxDataUpdate update(*this);
    const DestroyGuard gone(this);
    for (int row = fromRow; row <= toRow && !gone.Fired() && row < RowTotal(); ++row)
        ChangeRowSelection(row, true);
    update.Close();
}

void TcxCustomDataController::SelectAllRows() {
    if (RowTotal() > 0)
        SelectRows(0, RowTotal() - 1);
}

void TcxCustomDataController::SelectToRow(int rowIndex, bool keepSelection) {
    if (!HasSelectionAnchor())
        return;
    TcxDataUpdate update(*this);
    if (!keepSelection)
        ClearSelection();
    SelectRows(SelectionAnchorRow(), rowIndex);
    update.Close();
}

void TcxCustomDataController::SelectFocusedRowOnly() {
    TcxDataUpdate update(*this);
    ClearSelection();
    if (CurrentRowIndex() != -1)
        ChangeRowSelection(CurrentRowIndex(), true);
    update.Close();
}

void TcxCustomDataController::SelectFocusedRowIfMulti() {
    if (MultiSelect_)
        SelectFocusedRowOnly();
}

void TcxCustomDataController::ClearSelection() {
    Info_->ClearSelection();
}

int TcxCustomDataController::SelectionAnchorRow() const {
    return Info_->Selection().AnchorRowIndex();
}

bool TcxCustomDataController::HasSelectionAnchor() const {
    return SelectionAnchorRow() != -1;
}

void TcxCustomDataController::ChangeSelectionAnchor(int rowIndex) {
    Info_->ValidateRowIndex(rowIndex);
    Info_->Selection().SetAnchorRowIndex(rowIndex);
}

void TcxCustomDataController::ChangeFocusedRowSelected(bool value) {
    if (MultiSelect_ || value == FocusedRowSelected_)
        return;
    FocusedRowSelected_ = value;
    if (CurrentRowIndex() == -1)
        return;
    ToldSelectedCount_ = 1;
    ToldSelectedRow_ = CurrentRowIndex();
    FlagChanges(vcSelection);
}

// Sorting

void TcxCustomDataController::ChangeSortOrder(int itemIndex, TcxDataSortOrder order) {
    if (SortOrderOfItem(itemIndex) == order)
        return;
    SortingChanged = true;
    Info_->ChangeSortOrder(Fields_->FieldAt(itemIndex), order);
}

void TcxCustomDataController::ChangeSortIndex(int itemIndex, int sortIndex) {
    if (SortIndexOfItem(itemIndex) != sortIndex)
        Info_->MoveSortingField(Fields_->FieldAt(itemIndex), sortIndex);
}

void TcxCustomDataController::ClearSortOrders(bool keepGroupedItems) {
    Info_->ClearSorting(keepGroupedItems);
}

TcxDataSortOrder TcxCustomDataController::SortOrderOfItem(int itemIndex) const {
    ValidateItemIndex(itemIndex);
    const TcxCustomDataField* field = Fields_->FieldAt(itemIndex);
    const TcxDataSortOrder order = Info_->SortingFields().SortOrderOf(field);
    return order == soNone ? Info_->GroupingFields().SortOrderOf(field) : order;
}

int TcxCustomDataController::SortIndexOfItem(int itemIndex) const {
    ValidateItemIndex(itemIndex);
    return Info_->SortingFields().IndexOf(Fields_->FieldAt(itemIndex));
}
