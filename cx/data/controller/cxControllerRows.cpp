#include "cxCustomDataController.h"

#include "Guards.h"
#include "cxRecordMark.h"
#include "cxSavingEdits.h"

// Rows, focus, selection and sorting.

// Rows and focus

int TcxCustomDataController::RowOfRecord(int record, bool makeVisible) const {
    ValidateRecordIndex(record);
    return Info_->RowIndexOfRecord(record, makeVisible);
}

// In a detail, CanChangeFocusedRow() saves the edited record first, which may move rows: the wanted row is
// then found again by its record.
bool TcxCustomDataController::MoveToRow(int rowIndex) {
    if (rowIndex != CurrentRowIndex() && Provider_->FollowsFocus() && !Provider_->FollowingInsert) {
        const TcxRecordMark target(*this, IsDetail() ? rowIndex : -1);
        if (!CanChangeFocusedRow())
            return false;
        if (const int row = target.FindRow(*this); row != -1)
            rowIndex = row;
    }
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

// The source isn't at its start while a new record is there.
bool TcxCustomDataController::AtFirstRow() const {
    if (InGridMode() && !Provider_->InsertInProgress())
        return Provider_->AtSourceStart();
    return RowTotal() == 0 || (CurrentRowIndex() == 0 && !HasRecordsBeyond(/*forward*/ false));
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
    return Provider_->FollowsFocus() ? Provider_->SourceFocusedRecord() : CurrentRecordIndex();
}

bool TcxCustomDataController::BeforeRecordFocusChange(int record) {
    if (!Provider_->IsSourceOpen() && record != Provider_->EditingRecord())
        Editing_.PostEditing();
    return true;
}

void TcxCustomDataController::VisitRows(bool selectedOnly, const TRowVisitor& visit) {
    const int count = selectedOnly ? Selection().SelectedRowCount() : RowTotal();
    const DestroyGuard gone(this);
    for (int i = 0; !gone.Fired() && i < count; ++i)
        if (const int row = selectedOnly ? Selection().SelectedRowIndex(i) : i; row != -1)
            visit(row, FillRowInfo(row));
}

bool TcxCustomDataController::CanSelectRow(int rowIndex) const {
    Q_UNUSED(rowIndex)
    return true;
}

// The saved record

bool TcxCustomDataController::SavedRecordGone() const {
    return InGridMode() ? !Provider_->HasRecordWithId(*SavedRecordId_)
                        : Info_->RecordListIndexOf(Storage_->RecordWithId(*SavedRecordId_, -1)) == -1;
}

void TcxCustomDataController::RestoreSavedRecord() {
    int record = -1;
    WhileAlive(
        this, [&] { record = Provider_->RecordWithId(*SavedRecordId_, -1); }, [&] { MoveToRecord(record); });
}

bool TcxCustomDataController::SaveFocusedRecord() {
    std::optional<qint64> id;
    if (CurrentRecordIndex() >= 0)
        id = Provider_->RecordId(CurrentRecordIndex());
    return std::exchange(SavedRecordId_, id) != id && !InGridMode();
}

bool TcxCustomDataController::IsSavedRecordRow(int rowIndex) const {
    const int record = FillRowInfo(rowIndex).RecordIndex;
    return record >= 0 && SavedRecordId_ == Provider_->RecordId(record);
}

void TcxCustomDataController::CheckRecordFocusChange() {
    if (HasSavedRecord() && SavedRecordGone())
        ForgetSavedRecordAndNotify();
}

void TcxCustomDataController::SaveFocusedRecordAndNotify() {
    if (SaveFocusedRecord())
        FlagChanges(vcSavedRecord);
}

void TcxCustomDataController::RestoreSavedRecordIfAny() {
    if (HasSavedRecord() && !SavedRecordGone())
        RestoreSavedRecord();
}

void TcxCustomDataController::ForgetSavedRecordAndNotify() {
    const bool had = HasSavedRecord();
    ForgetSavedRecord();
    if (had)
        FlagChanges(vcSavedRecord);
}

// Sorting

// Where the top row gets the focus afterwards, what is edited is saved first.
bool TcxCustomDataController::PrepareSorting() {
    return !Options_.testFlag(dcoFocusTopRowAfterSorting) || SaveEdited(*this);
}

void TcxCustomDataController::ChangeSortOrder(int itemIndex, TcxDataSortOrder order) {
    if (SortOrderOfItem(itemIndex) != order && PrepareSorting())
        Info_->ChangeSortOrder(Fields_->FieldAt(itemIndex), order);
}

void TcxCustomDataController::ChangeSortIndex(int itemIndex, int sortIndex) {
    if (SortIndexOfItem(itemIndex) != sortIndex && PrepareSorting())
        Info_->MoveSortingField(Fields_->FieldAt(itemIndex), sortIndex);
}

void TcxCustomDataController::ClearSortOrders(bool keepGroupedItems) {
    if (PrepareSorting())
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
