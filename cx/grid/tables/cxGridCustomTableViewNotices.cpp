#include "Guards.h"
#include "cxGridCustomTableView.h"

// Notices from the data. The view changes in the next pass; its handlers are called at once.

void TcxCustomGridTableView::DataNotice(const TcxUpdateControlInfo& info) {
    if (IsBeingDestroyed())
        return;
    const DestroyGuard guard(this);
    const TcxCustomDataControllerInfo& rows = DataController_->Info();
    const bool sameRow = rows.PrevFocusing().RowIndex == rows.Focusing().RowIndex;
    if (const auto* moved = dynamic_cast<const TcxFocusedRowChangedInfo*>(&info)) {
        FocusedRowMoved(moved->PrevFocusedRowIndex, moved->FocusedRowIndex);
    } else if (dynamic_cast<const TcxFocusedRecordChangedInfo*>(&info)) {
        const int row = DataController_->CurrentRowIndex();
        if (ToldRecordId_ != Controller_->FocusedRecordId() || // another record has come into that row
            DataController_->Editing().NewRowIsFocused() != NewItemRowHadFocus_)
            FocusedRowMoved(row, row);
    } else if (dynamic_cast<const TcxSelectionChangedInfo*>(&info)) {
        PostViewRepaint();
        OnSelectionChanged(this);
    } else if (dynamic_cast<const TcxSearchChangedInfo*>(&info) ||
               dynamic_cast<const TcxBookmarkChangedInfo*>(&info)) {
        PostViewRepaint();
    } else {
        PostSizeChange(); // also of one record: its height may follow its text
        if (sameRow && DataController_->Editing().NewRowIsFocused() != NewItemRowHadFocus_)
            FocusedRowMoved(-1, -1); // no other notice tells of the row for a new record
    }
    if (guard.Fired())
        return;
    Controller_->DataChanged();
    if (!guard.Fired())
        TakeFocusOfHiddenDetails();
    if (!guard.Fired())
        ReevaluateNavigators();
}

void TcxCustomGridTableView::FocusedRowMoved(int previousRow, int row) {
    const auto recordAt = [this](int rowIndex, bool newItemRow) {
        return newItemRow      ? ViewData().NewItemRecord()
               : rowIndex >= 0 ? ViewData().RecordAt(rowIndex)
                               : TcxCustomGridRecord();
    };
    const bool newRow = DataController_->Editing().NewRowIsFocused();
    const bool hadNewRow = std::exchange(NewItemRowHadFocus_, newRow);
    const qint64 previousRecord = std::exchange(ToldRecordId_, Controller_->FocusedRecordId());
    const bool scrolls = FollowsFocus(previousRow, previousRecord);
    PostViewRepaint();
    WhileAlive(
        this,
        [&] {
            const bool isOther = row != previousRow; // else only other records were loaded into the row
            if (isOther && !DataController_->Selection().HasSelectionAnchor() && row >= 0)
                DataController_->Selection().ChangeSelectionAnchor(row);
        },
        [&] { TakeFocusOfOtherDetails(); }, [&] { Controller_->FocusedRowMoved(scrolls); },
        [&] {
            OnFocusedRecordChanged(this, recordAt(previousRow, hadNewRow), recordAt(row, newRow),
                                   newRow != hadNewRow);
        });
}

// Whether the view scrolls to the focused record. If the user had scrolled away from the record, the view
// stays there when that was deleted, or only has another row.
bool TcxCustomGridTableView::FollowsFocus(int previousRow, qint64 previousRecord) const {
    const bool wasSeen = Layout() && Layout()->PlaceOfRow(previousRow);
    return wasSeen || previousRecord == cxNewRowId ||
           (previousRecord != ToldRecordId_ && DataController_->Provider().HasRecordWithId(previousRecord));
}

void TcxCustomGridTableView::RecordRenumbered(qint64 old, qint64 now) {
    if (ToldRecordId_ == old && old != cxNewRowId)
        ToldRecordId_ = now;
    Controller_->Editing().RecordRenumbered(old, now);
}
