#include "Guards.h"
#include "cxCustomDataController.h"
#include "cxRecordMark.h"

// How the focus moves, and how it is found again when the rows do.

int TcxCustomDataControllerInfo::FocusedRecordIndex() const {
    return Focusing_.RowIndex == -1 || Focusing_.RowIndex >= RowCount()
               ? -1
               : GetRowInfo(Focusing_.RowIndex).RecordIndex;
}

void TcxCustomDataControllerInfo::FocusReported() {
    PrevFocusing_ = Focusing_;
    PrevFocusing_.Touched = false;
}

void TcxCustomDataControllerInfo::FocusRow(int rowIndex, bool force) {
    const DestroyGuard gone(&Controller_);
    if (rowIndex == Focusing_.RowIndex && !Controller_.Provider().FollowsFocus())
        ForgetLaterFocus();
    ChangeFocusedRow(rowIndex, force);
    if (!gone.Fired())
        ApplyChanges();
}

void TcxCustomDataControllerInfo::FocusRecordLater(int record) {
    const DestroyGuard gone(&Controller_);
    if (!Controller_.BeforeRecordFocusChange(record) || gone.Fired())
        return;
    SyncRecordNumbers();
    Controller_.Editing().ForgetNewRowFocus();
    Focusing_.RecordIndex = record;
    Focusing_.Level = TcxDataFocusingInfo::DataRow;
    Changes_ |= ciRefocus;
}

qint64 TcxCustomDataControllerInfo::RecordIdToFocus() const {
    SyncRecordNumbers();
    const int record = Focusing_.RecordIndex;
    return record >= 0 && record < Controller_.StoredRecordCount() ? Controller_.Storage().RecordId(record)
                                                                   : cxNewRowId;
}

void TcxCustomDataControllerInfo::FocusRecordWithId(qint64 id) {
    if (const int record = Controller_.Storage().RecordWithId(id, Focusing_.RecordIndex); record != -1)
        Focusing_.RecordIndex = record;
}

// The source's cursor isn't moved for a group, as others write into its record. If that is in another group
// now, the focus is on the record itself, and not on the row of a group that nobody chose.
void TcxCustomDataControllerInfo::FocusGroupAgain(int group) {
    if (!Focusing_.IsGroupRow())
        return;
    const int position = RecordListIndexOf(Focusing_.RecordIndex);
    if (group != -1 && Groups_.GroupOfPosition(position, Focusing_.Level) == group)
        return;
    if (group == -1 || Controller_.Provider().FollowsFocus()) {
        Focusing_.Level = TcxDataFocusingInfo::DataRow;
    } else {
        Focusing_.RecordIndex = RecordListItem(Groups_.FirstPosition(group));
        Changes_ |= ciRecords;
    }
}

// Drops what FocusRecordLater asked for: the latest request for the focus wins.
void TcxCustomDataControllerInfo::ForgetLaterFocus() {
    const int record = FocusedRecordIndex();
    if (record == -1 && Focusing_.RowIndex != -1)
        return; // the focused record has gone; Focusing_ names its successor
    Focusing_.RecordIndex = record;
    Focusing_.Level = record == -1 ? -1 : FocusingLevelOf(Focusing_.RowIndex);
}

void TcxCustomDataControllerInfo::ChangeFocusedRow(int rowIndex, bool force) {
    rowIndex = std::clamp(rowIndex, -1, RowCount() - 1);
    if (rowIndex == Focusing_.RowIndex)
        return;
    if (!((Changes_ | Reported_) & ciFocus)) {
        const bool touched = PrevFocusing_.Touched;
        PrevFocusing_ = Focusing_;
        PrevFocusing_.Touched = touched;
    }
    const auto focusedId = [this] {
        const int record = FocusedRecordIndex();
        return record < 0 ? std::nullopt : std::optional(Controller_.Provider().RecordId(record));
    };
    const auto before = focusedId();
    if (!force && !AskForRow(rowIndex))
        return;
    Expanding_.FocusMoved();
    Focusing_.RowIndex = rowIndex;
    Focusing_.Level = rowIndex == -1 ? -1 : FocusingLevelOf(rowIndex);
    // The source's cursor can't go to the row for new records.
    const bool forNewRow = rowIndex == -1 && Controller_.Editing().NewRowEnabled();
    Focusing_.RecordIndex = forNewRow ? -1 : Controller_.ProviderFocusedRecord();
    if (Focusing_.RecordIndex != FocusedRecordIndex())
        Focusing_.RowIndex = LocateFocusedRow(false);
    const bool resorted = (Changes_ | Reported_) & ciResort;
    // Another record may have the same number now.
    const bool isSame = Focusing_.SameRecord(PrevFocusing_) && focusedId() == before;
    if (!isSame || (resorted && Focusing_.RowIndex != PrevFocusing_.RowIndex)) {
        Changes_ |= ciFocus | ciRecords;
        Controller_.Editing().ForgetNewRowFocus();
        Controller_.Selection().ChangeFocusedRowSelected(true);
    }
}

// Asks the controller, which may post the edited record, so that rows move: rowIndex then becomes the new row
// of the wanted record. False when the focus has to stay, or the controller has gone.
bool TcxCustomDataControllerInfo::AskForRow(int& rowIndex) {
    const TcxRecordMark target(Controller_, rowIndex);
    const int record = rowIndex == -1 ? -1 : GetRowInfo(rowIndex).RecordIndex;
    bool allowed = false;
    const bool alive = WhileAlive(
        &Controller_,
        [&] {
            if (record == Controller_.Provider().EditingRecord()) // to its group's row: nothing is posted
                Controller_.UpdateEditData();
        },
        [&] {
            const TcxHeldValue<int> focusing(&Controller_, FocusChanges_, FocusChanges_ + 1);
            allowed = Controller_.BeforeRecordFocusChange(record);
        });
    if (!alive || !allowed || rowIndex == -1)
        return alive && allowed;
    // FindRow may open groups: that is reported later.
    const TcxHeldValue<int> locked(&Controller_, LockCount_, LockCount_ + 1);
    const int row = target.FindRow(Controller_);
    rowIndex = row == -1 ? std::min(rowIndex, RowCount() - 1) : row;
    return true;
}

bool TcxCustomDataControllerInfo::ShowsFocusedRecord() const {
    if (Focusing_.RowIndex == -1)
        return Focusing_.RecordIndex == -1;
    if (Focusing_.RowIndex >= RowCount())
        return false;
    return GetRowInfo(Focusing_.RowIndex).RecordIndex == Focusing_.RecordIndex &&
           (Focusing_.Level == -1 || Focusing_.Level == FocusingLevelOf(Focusing_.RowIndex));
}

int TcxCustomDataControllerInfo::FocusingLevelOf(int rowIndex) const {
    const int level = GetRowInfo(rowIndex).Level;
    return level == Groups_.LevelCount() ? TcxDataFocusingInfo::DataRow : level;
}

int TcxCustomDataControllerInfo::LocateFocusedRow(bool afterCollapse) {
    return LocateRow(Focusing_.RecordIndex, Focusing_.Level, afterCollapse);
}

int TcxCustomDataControllerInfo::LocateRow(int record, int level, bool afterCollapse) {
    const int position = RecordListIndexOf(record);
    if (position == -1 || Groups_.LevelCount() == 0)
        return position;
    const int rowCount = RowCount();
    const int row = Groups_.LocateFocusedRow(position, level, afterCollapse);
    if (RowCount() != rowCount)
        NoteExpandingChange();
    return row;
}

void TcxCustomDataControllerInfo::SyncFocusedRow() {
    const int row = ShowsFocusedRecord() ? Focusing_.RowIndex : LocateFocusedRow(false);
    if (row != Focusing_.RowIndex)
        ChangeFocusedRow(row, true);
    else if (row == -1)
        Focusing_.RecordIndex = -1;
    else
        Focusing_.Level = FocusingLevelOf(row);
    if (Focusing_.RowIndex != -1)
        Controller_.Editing().ForgetNewRowFocus();
}
