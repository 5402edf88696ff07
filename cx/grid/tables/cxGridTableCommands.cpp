#include "Application.h"
#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridRecordDetails.h"
#include "cxGridRecordWay.h"
#include "cxGridTexts.h"

// What keys and navigator do with the records of a view.

// Ways

// A source knows that it is at an end only when it was asked to go there.
static void GoToEnd(TcxCustomDataController& data, bool forward) {
    const bool isThere = data.CurrentRowIndex() == (forward ? data.RowTotal() - 1 : 0);
    if (data.InGridMode() && !data.Editing().InEditState() && (isThere || data.HasRecordsBeyond(forward)))
        forward ? data.FocusLastRow() : data.FocusFirstRow();
}

// Details never come into sight where the row above them fills the view, and can't take the focus there.
static bool IsOutOfReach(const TcxCustomGridTableView& details) {
    return !(details.Site() && details.Site()->CanFocus());
}

void TcxCustomGridTableController::MoveToFirstRecord(bool select) {
    TcxCustomDataController* data = View_.DataController();
    WhileAlive(
        &View_,
        [&] {
            return data->HasRecordsBeyond(/*forward*/ false) ? Leave(TcxGridLeave::Record)
                                                             : MoveFocusToRow(0);
        },
        [&] { GoToEnd(*data, /*forward*/ false); }, [&] { ScrollRecordIntoView(data->CurrentRowIndex()); },
        [&] { return select; }, [&] { Selection_.SelectFocusedOnly(); });
}

// The last record may be a detail of the last row.
void TcxCustomGridTableController::MoveToLastRecord(bool select) {
    TcxCustomDataController* data = View_.DataController();
    const int total = View_.ViewData().RecordTotal();
    const auto moveToEnd = [&] {
        const TcxCustomGridRecord last = View_.ViewData().LastRecord(), end = LastOf(last);
        WhileAlive(
            &View_,
            [&] {
                return data->HasRecordsBeyond(/*forward*/ true) ? Leave(TcxGridLeave::Record)
                                                                : FocusRecord(end);
            },
            [&] { GoToEnd(*data, /*forward*/ true); },
            [&] {
                if (end != last && IsOutOfReach(*end.GridView()))
                    FocusRecord(last);
            });
    };
    WhileAlive(
        &View_, moveToEnd,
        [&] {
            if (View_.ViewData().RecordTotal() > total) // leaving a new record has posted it
                moveToEnd();
        },
        [&] { ScrollRecordIntoView(data->CurrentRowIndex()); }, [&] { return select; },
        [&] { Selection_.SelectFocusedOnly(); });
}

TcxGridRecordMark TcxCustomGridTableController::MarkBesideFocused(bool forward) const {
    const TcxCustomDataController* data = View_.DataController();
    const TcxCustomGridRecord focused = FocusedRecord();
    if (!focused) // the way begins at an end
        return TcxGridRecordMark(forward ? View_.ViewData().RecordAt(0)
                                         : LastOf(View_.ViewData().LastRecord()));
    const int beside = focused.RowIndex() + (forward ? 1 : -1);
    if (data->HasRecordsBeyond(forward) && beside == (forward ? data->RowTotal() : -1))
        return {View_, data->Provider().RecordId(beside)};
    return TcxGridRecordMark(forward ? RecordAfter(focused) : RecordBefore(focused));
}

// Goes to the record that was seen beside this one, even if saving moves either of them. Behind the last
// record of the view a new one may begin. If this one is new and still empty, it is only taken back there.
bool TcxCustomGridTableController::StepRecord(bool forward, bool select) {
    const DestroyGuard gone(&View_);
    const bool isTakenBack = IsInEmptyNew();
    const TcxGridRecordMark mark = MarkBesideFocused(forward);
    const bool staysInside = mark.View() && (mark.View() == &View_ || mark.View()->IsDetailOf(View_));
    if (!Leave(TcxGridLeave::Record))
        return false;
    if (forward && !staysInside && !isTakenBack && View_.OptionsData()->Appending && AppendAllowed()) {
        AddNewRecord(/*append*/ true);
        return !gone.Fired();
    }
    const TcxCustomGridRecord next = mark.Find();
    const QPointer<TcxCustomGridTableView> target = next.GridView();
    if (!next) { // the focus stays
        ScrollRecordIntoView(View_.DataController()->CurrentRowIndex());
        if (isTakenBack && !gone.Fired())
            Selection_.SelectFocusedOnly(); // the new record was selected
    }
    if (!next || !FocusRecord(next) || !target)
        return false;
    if (target->IsDetailOf(View_) && !gone.Fired() && IsOutOfReach(*target)) {
        const TcxCustomDataController* data = View_.DataController();
        const int row = data->CurrentRowIndex() + int(forward), last = data->RowTotal() - 1;
        return MoveFocusToRow(std::min(row, last)) && row <= last;
    }
    if (select || target != &View_)
        target->Controller().Selection_.SelectFocusedOnly();
    return !gone.Fired();
}

// Goes to the last row that is seen whole, or to the first; if it has the focus already, a page further.
void TcxCustomGridTableController::MoveByPage(bool forward, bool select) {
    const int row = View_.DataController()->CurrentRowIndex();
    const auto edge = [&] { return TopRecordIndex_ + (forward ? RowsSeen() - 1 : 0); };
    WhileAlive(
        &View_, [&] { ScrollRecordIntoView(row); },
        [&] {
            if (row == edge())
                ScrollByPage(forward);
        },
        [&] { View_.EnsureLayout(); },
        [&] { MoveFocusToRow(std::min(edge(), View_.DataController()->RowTotal() - 1)); },
        [&] { return select; }, [&] { Selection_.SelectFocusedOnly(); });
}

// What the user may do

bool TcxCustomGridTableController::AppendAllowed() const {
    const TcxCustomDataController* data = View_.DataController();
    return data->Editing().EditCapabilities().testFlag(ecAppend) &&
           !data->Editing().EditStateFlags().testFlag(esInserting) && !data->Editing().NewRowEnabled();
}

bool TcxCustomGridTableController::InsertAllowed() const {
    return View_.DataController()->Editing().EditCapabilities().testFlag(ecInsert) &&
           View_.OptionsData()->Inserting();
}

// No record is focused when a filter hides the one that was, or when the source's is among other details.
static bool HasRecordToDelete(const TcxCustomDataController& data) {
    return data.Editing().EditCapabilities().testFlag(ecDelete) && !data.Editing().NewRowIsFocused() &&
           (data.CurrentRowIndex() != -1 || data.Selection().SelectedRowCount() > 0);
}

// Where there are no records at all, the user begins the first one.
static bool HasRecordToEdit(const TcxCustomDataController& data) {
    const TcxEditCapabilities can = data.Editing().EditCapabilities();
    return can.testFlag(ecEdit) &&
           (!can.testFlag(ecDelete) || data.Editing().NewRowIsFocused() || data.CurrentRowIndex() != -1);
}

bool TcxCustomGridTableController::DeleteAllowed() const {
    return View_.OptionsData()->Deleting() && HasRecordToDelete(*View_.DataController());
}

bool TcxCustomGridTableController::CellEditingAllowed() const {
    return FocusedItem_ && View_.OptionsData()->Editing() && HasRecordToEdit(*View_.DataController());
}

bool TcxCustomGridTableController::IsInEmptyNew() const {
    const TcxEditStateFlags state = View_.DataController()->Editing().EditStateFlags();
    return state.testFlag(esInserting) && !state.testFlag(esModified) && !Editing_.HasNewValue();
}

// New and deleted records

void TcxCustomGridTableController::AddNewRecord(bool append) {
    TcxCustomDataController* data = View_.DataController();
    if (append ? !AppendAllowed() : !data->Editing().EditCapabilities().testFlag(ecInsert))
        return;
    const bool wasEditing = Editing_.Edit();
    const auto isInserting = [&] { return data->Editing().EditStateFlags().testFlag(esInserting); };
    WhileAlive(
        &View_, [&] { return Leave(TcxGridLeave::Cell); },
        [&] {
            const TcxHeldValue<bool> byUser(data, data->Provider().UserInserting, true);
            append ? data->Editing().AppendNew() : data->Editing().InsertNew();
        },
        isInserting, [&] { Selection_.SelectFocusedOnly(); }, isInserting,
        [&] {
            if (View_.OptionsBehavior()->FocusFirstCellOnNewRecord)
                FocusEdgeItem(/*last*/ false);
        },
        isInserting,
        [&] { // Delete and the arrows go on being for the text, not for the record
            if (wasEditing)
                Editing_.ShowEdit();
        });
}

void TcxCustomGridTableController::DeleteWithConfirmation() {
    TcxCustomDataController* data = View_.DataController();
    if (!HasRecordToDelete(*data))
        return;
    const int selected = data->Selection().MultiSelect() ? data->Selection().SelectedRowCount() : 0;
    const bool several =
        selected > 1 || (selected == 1 && data->Selection().SelectedRowIndex(0) != data->CurrentRowIndex());
    WhileAlive(
        &View_, [&] { return !View_.OptionsData()->DeletingConfirmation || ConfirmsDeletion(several); },
        [&] { several ? data->Editing().DeleteSelectedRows() : data->Editing().DeleteFocusedRow(); });
}

// Scrolls to the record that the question is about. It may be deleted, or lose the focus, while the question
// is open.
bool TcxCustomGridTableController::ConfirmsDeletion(bool several) {
    TcxCustomDataController* data = View_.DataController();
    const TcxRecordMark focused(*data, data->CurrentRowIndex());
    const bool hasSeveral = several || FocusedRecord().IsGroupingRow(); // with all that is in the group
    const TcxResourceString& question =
        hasSeveral ? cxGridTexts::DeletingSelectedConfirmation : cxGridTexts::DeletingFocusedConfirmation;
    return WhileAlive(
        &View_,
        [&] {
            if (!several)
                ScrollRecordIntoView(data->CurrentRowIndex());
        },
        [&] {
            return Application().MessageBox(ResolveResourceString(question),
                                            ResolveResourceString(cxGridTexts::DeletingConfirmationCaption),
                                            MB_OKCANCEL | MB_ICONQUESTION) == IDOK;
        },
        [&] {
            const int row = several ? -1 : focused.FindRow(*data);
            return several || (row != -1 && data->MoveToRow(row));
        });
}
