#include "Guards.h"
#include "cxGridCustomTableView.h"

// What the data tell. All that is shown follows in the next pass; the handlers hear at once.

static qint64 FocusedId(const TcxCustomDataController& data) {
    const int record = data.CurrentRecordIndex();
    return record < 0 ? cxNewRowId : data.Provider().RecordId(record);
}

void TcxCustomGridTableView::DataNotice(const TcxUpdateControlInfo& info) {
    if (IsBeingDestroyed())
        return;
    const DestroyGuard guard(this);
    const TcxCustomDataControllerInfo& rows = DataController_->Info();
    const bool sameRow = rows.PrevFocusing().RowIndex == rows.Focusing().RowIndex;
    const auto* record = dynamic_cast<const TcxFocusedRecordChangedInfo*>(&info);
    if (record && !Layout())
        Controller_->RecordFocusedUnseen(record->FocusedRecordIndex);
    if (const auto* moved = dynamic_cast<const TcxFocusedRowChangedInfo*>(&info)) {
        FocusedRowMoved(moved->PrevFocusedRowIndex, moved->FocusedRowIndex);
    } else if (record && DataController_->InGridMode()) {
        const bool isOther = ToldRecordId_ != FocusedId(*DataController_);
        if (isOther && record->PrevFocusedRowIndex == record->FocusedRowIndex) // others were loaded there
            FocusedRowMoved(record->FocusedRowIndex, record->FocusedRowIndex);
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
    ToldRecordId_ = FocusedId(*DataController_);
    PostViewRepaint();
    WhileAlive(
        this,
        [&] {
            const bool isOther = row != previousRow; // else only others were loaded there
            if (isOther && !DataController_->Selection().HasSelectionAnchor() && row >= 0)
                DataController_->Selection().ChangeSelectionAnchor(row);
        },
        [&] { TakeFocusOfOtherDetails(); }, [&] { Controller_->FocusedRowMoved(); },
        [&] {
            OnFocusedRecordChanged(this, recordAt(previousRow, hadNewRow), recordAt(row, newRow),
                                   newRow != hadNewRow);
        });
}
