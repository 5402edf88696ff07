#include "cxCustomDataController.h"

#include "Guards.h"
#include "cxRecordMark.h"
#include "cxSavingEdits.h"

TcxCustomDataProvider& TcxDataControllerEditing::Provider() const {
    return Controller_.Provider();
}

void TcxDataControllerEditing::AppendNew() {
    if (Provider().ModifyAllowed())
        Provider().AppendRecord();
}

void TcxDataControllerEditing::InsertNew() {
    if (Provider().ModifyAllowed())
        Provider().InsertRecord();
}

void TcxDataControllerEditing::StartEditing() {
    if (Provider().ModifyAllowed())
        Provider().StartEditing();
}

// Focuses `next`. The selection anchor goes along: the source's cursor may have left it at a row in between,
// which the user never chose.
static void GoOnWith(const TcxRecordMark& next, TcxCustomDataController& controller) {
    WhileAlive(
        &controller,
        [&] {
            if (const int row = next.FindRow(controller); row != -1)
                controller.MoveToRow(row);
        },
        [&] {
            if (const int row = controller.CurrentRowIndex(); row != -1)
                controller.Selection().ChangeSelectionAnchor(row);
        });
}

// The filter may hide a record once it is saved: the focus then goes to the next one in the order that the
// user sees.
void TcxDataControllerEditing::PostEditing() {
    if (!Provider().HasEditingRecord() || Controller_.IsGoing())
        return;
    const int record = Controller_.CurrentRecordIndex();
    const bool staysKnown = record >= 0 && Provider().FollowsFocus() && !Controller_.InGridMode() &&
                            !Provider().InsertInProgress();
    const qint64 id = staysKnown ? Provider().RecordId(record) : 0;
    const TcxRecordMark next(Controller_, staysKnown ? NextRowThatStays(/*selected*/ false) : -1);
    const int count = Controller_.StoredRecordCount();
    const DestroyGuard gone(&Controller_);
    InAnyCase(
        &Controller_, [this] { Provider().PostEditing(); }, [this] { Provider().ForgetInsertedRecord(); });
    if (gone.Fired() || Controller_.Info().IsLocked() || Controller_.Info().IsFocusing())
        return;
    const int saved = staysKnown ? Provider().RecordWithId(id, record) : -1;
    const bool hasNewId = saved == -1 && Controller_.StoredRecordCount() == count;
    if (staysKnown && !hasNewId && Controller_.Info().RecordListIndexOf(saved) == -1)
        GoOnWith(next, Controller_);
}

// When the removed record was selected, the one that gets the focus becomes selected.
template <class TRemove>
static void RemoveFocused(TcxCustomDataController& controller, TRemove remove) {
    const int row = controller.CurrentRowIndex();
    const bool wasSelected = row != -1 && controller.Selection().IsRowSelected(row);
    WhileAlive(&controller, remove, [&] {
        if (wasSelected && controller.CurrentRowIndex() != -1)
            controller.Selection().ChangeRowSelection(controller.CurrentRowIndex(), true);
    });
}

void TcxDataControllerEditing::CancelEditing() {
    if (!Provider().HasEditingRecord())
        return;
    const int row = Controller_.CurrentRowIndex();
    const auto cancel = [&] {
        const DestroyGuard gone(&Controller_);
        Provider().CancelEditing();
        if (!gone.Fired() && !Controller_.Info().IsLocked() && Controller_.CurrentRowIndex() == -1)
            Controller_.MoveToRow(std::min(row, Controller_.RowTotal() - 1));
    };
    Provider().InsertInProgress() ? RemoveFocused(Controller_, cancel) : cancel();
}

void TcxDataControllerEditing::FinishEditing() {
    if (Controller_.IsGoing())
        return;
    Provider().FinishEditState();
}

void TcxDataControllerEditing::DeleteFocusedRow() {
    const int row = Controller_.CurrentRowIndex();
    if (row == -1 || !Provider().DeleteAllowed())
        return;
    const auto remove = [&] {
        if (Controller_.FillRowInfo(row).Level == Controller_.Info().Groups().LevelCount())
            return Provider().DeleteFocused();
        std::vector<int> records;
        Controller_.Groups().CollectRowRecords(records, row);
        std::sort(records.begin(), records.end());
        Provider().RemoveRecordList(records);
    };
    RemoveFocused(Controller_, [&] { Delete(/*selected*/ false, remove); });
}

void TcxDataControllerEditing::DeleteSelectedRows() {
    if (Controller_.Selection().SelectedRowCount() == 0 || !Provider().DeleteAllowed())
        return;
    const bool several = Controller_.Selection().MultiSelect();
    Delete(several, [&] { several ? Provider().RemoveSelectedRows() : Provider().DeleteFocused(); });
}

// After a deletion the source's cursor goes to the next record in the source's order; the focus must go to
// the next one in the order that the user sees. In grid mode both are the same.
void TcxDataControllerEditing::Delete(bool selected, const std::function<void()>& remove) {
    if (!Provider().FollowsFocus() || Controller_.InGridMode())
        return remove();
    const TcxRecordMark next(Controller_, NextRowThatStays(selected));
    WhileAlive(&Controller_, remove, [&] { GoOnWith(next, Controller_); });
}

// The first row from the focused one on that isn't deleted. The last one before it where none follows, or
// only that is in the same group. -1: none.
int TcxDataControllerEditing::NextRowThatStays(bool selected) const {
    const TcxDataGroups& groups = Controller_.Info().Groups();
    const int focused = std::max(Controller_.CurrentRowIndex(), 0), count = Controller_.RowTotal();
    const auto isDeleted = [&](int row) {
        return selected ? Controller_.Selection().IsRowSelected(row) : row == focused;
    };
    const auto goes = [&](int row) { // by itself, or with a group around it
        int group = groups.GroupIndexOfRow(row);
        while (group != -1 && !isDeleted(groups.RowOfGroup(group)))
            group = groups.GroupAt(group).Parent;
        return group != -1 || isDeleted(row);
    };
    const auto isEmptied = [&](int row) { // an open group, of which nothing stays
        const TcxRowInfo group = Controller_.FillRowInfo(row);
        if (!group.Expanded)
            return false;
        for (++row; row < count && Controller_.FillRowInfo(row).Level > group.Level; ++row)
            if (!Controller_.FillRowInfo(row).Expanded && !goes(row))
                return false;
        return true;
    };
    int next = focused, previous = focused - 1;
    while (next < count && (goes(next) || isEmptied(next)))
        ++next;
    while (previous >= 0 && (goes(previous) || isEmptied(previous)))
        --previous;
    const auto isInGroup = [&](int row) {
        return groups.GroupIndexOfRow(row) == groups.GroupIndexOfRow(focused);
    };
    return next == count || (isInGroup(previous) && !isInGroup(next)) ? previous : next;
}

bool TcxDataControllerEditing::CanEditItem(int itemIndex) {
    Controller_.ValidateItemIndex(itemIndex);
    const TcxHeldValue<bool> byUser(&Controller_, Provider().UserInserting, true);
    return Provider().ModifyAllowed() &&
           Controller_.Fields().FieldAt(itemIndex)->IsFieldAvailable(Controller_.ItemEditedForm(itemIndex)) &&
           Provider().EditRecord(EditingRecordIndex());
}

bool TcxDataControllerEditing::PutEditValue(int itemIndex, const TVariant& value, TcxEditedForm form) {
    const DestroyGuard gone(&Controller_);
    return CanEditItem(itemIndex) && !gone.Fired() &&
           Provider().PutEditValue(EditingRecordIndex(), *Controller_.Fields().FieldAt(itemIndex), form,
                                   value);
}

std::function<void()> TcxDataControllerEditing::PutForNow(int itemIndex, const std::function<void()>& put) {
    Controller_.ValidateItemIndex(itemIndex);
    if (InEditState())
        return Provider().PutForNow(*Controller_.Fields().FieldAt(itemIndex), put);
    put();
    return {};
}

TVariant TcxDataControllerEditing::EditedValue(int itemIndex, TcxEditedForm form) const {
    Controller_.ValidateItemIndex(itemIndex);
    if (NewRowIsFocused() && !Provider().InsertInProgress())
        return TVariant::Null();
    return Provider().ReadEditValue(EditingRecordIndex(), *Controller_.Fields().FieldAt(itemIndex), form);
}

int TcxDataControllerEditing::EditingRecordIndex() const {
    const int record = Provider().EditingRecord();
    return record == cxNoEditingRecord ? RecordIndexToEdit() : record;
}

int TcxDataControllerEditing::RecordIndexToEdit() const {
    if (NewRowIsFocused())
        return NewRowRecordIndex();
    return Controller_.CurrentRecordIndex() == -1 ? cxNoEditingRecord : Controller_.CurrentRecordIndex();
}

TcxEditCapabilities TcxDataControllerEditing::EditCapabilities() const {
    TcxEditCapabilities result =
        Provider().ModifyAllowed() ? ecAppend | ecEdit | ecInsert : TcxEditCapabilities();
    result.setFlag(ecDelete, Provider().DeleteAllowed());
    result.setFlag(ecNavigate, !Provider().IsSourceOpen() || Provider().FollowsFocus());
    return result;
}

TcxEditStateFlags TcxDataControllerEditing::EditStateFlags() const {
    if (!Provider().HasEditingRecord())
        return {};
    TcxEditStateFlags result = Provider().InsertInProgress() ? esInserting : esEditing;
    result.setFlag(esEditStarted, Provider().IsEditStarted());
    result.setFlag(esModified, Provider().RecordModified());
    return result;
}

bool TcxDataControllerEditing::InEditState() const {
    return EditStateFlags() & (esInserting | esEditing) && Provider().EditingRecord() != cxNoEditingRecord;
}

// The row for new records

int TcxDataControllerEditing::NewRowRecordIndex() const {
    if (NewRowRecord_ == 0)
        NewRowRecord_ = Controller_.Storage().AllocateInternalRecord();
    return NewRowRecord_;
}

void TcxDataControllerEditing::DropNewRowRecord() {
    if (const int record = std::exchange(NewRowRecord_, 0))
        Controller_.Storage().DeleteRecord(record);
}

bool TcxDataControllerEditing::IsNewRowRecord(int record) const {
    return NewRowEnabled_ && record < 0 && record == NewRowRecord_;
}

void TcxDataControllerEditing::EnableNewRow(bool value) {
    if (value == NewRowEnabled_ || !SaveEdited(Controller_))
        return;
    TcxDataUpdate update(Controller_);
    Controller_.Selection().ClearSelection();
    NewRowEnabled_ = value;
    Controller_.FlagChanges(vcData);
    update.Close();
}

void TcxDataControllerEditing::SetNewRowFocused(bool value) {
    if (value == NewRowFocused_)
        return;
    const DestroyGuard gone(&Controller_);
    TcxDataUpdate update(Controller_);
    if (value)
        Controller_.MoveToRow(-1);
    else if (!Controller_.OwnerDestroying())
        PostEditing();
    if (gone.Fired())
        return;
    Controller_.Info().NoteRecordsChanged(true);
    NewRowFocused_ = value;
    update.Close();
}

void TcxDataControllerEditing::ForgetNewRowFocus() {
    if (std::exchange(NewRowFocused_, false))
        Controller_.Info().MarkFocusTouched();
}

bool TcxDataControllerEditing::NewRowIsFocused() const {
    return NewRowFocused_ && NewRowEnabled_ && Controller_.CurrentRecordIndex() == -1;
}
