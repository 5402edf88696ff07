#include "cxGridRecordSelection.h"

#include "Guards.h"
#include "cxGridCustomTableView.h"

bool TcxGridRecordSelection::IsActive() const {
    const TcxCustomGridTableView& view = Controller_.View();
    return view.OptionsSelection()->MultiSelect() && view.IsGridFocusedView();
}

void TcxGridRecordSelection::BeforeMove() {
    AnchorMoved_ = false;
    PressedRecord_ = -1;
    EnsureAnchor();
}

void TcxGridRecordSelection::RecordLeft(bool isInPlace) {
    AnchorMoved_ |= !isInPlace;
    EnsureAnchor();
}

void TcxGridRecordSelection::EnsureAnchor() {
    if (IsActive() && !Controller_.View().DataController()->Selection().HasSelectionAnchor())
        SetAnchor();
}

void TcxGridRecordSelection::ByKey(int key, TShiftState shift) {
    if (!IsActive())
        return;
    const TShiftState modifiers = shift & SelectingModifiers;
    if (key == VK_SPACE && modifiers == ssCtrl)
        return ToggleFocused();
    if (modifiers.testFlag(ssShift) && key != VK_TAB)
        return SelectFromAnchor(/*keepOthers*/ false);
    if (modifiers == ssCtrl)
        SetAnchor();
    else
        SelectFocusedOnly();
}

void TcxGridRecordSelection::ByPress(TShiftState shift) {
    if (!IsActive())
        return;
    TcxCustomDataController* data = Controller_.View().DataController();
    const TShiftState modifiers = shift & SelectingModifiers;
    if (modifiers.testFlag(ssShift))
        return SelectFromAnchor(/*keepOthers*/ modifiers.testFlag(ssCtrl));
    SetAnchor();
    const int row = data->CurrentRowIndex();
    if (row >= 0 && data->Selection().IsRowSelected(row) && !shift.testFlag(ssDouble))
        PressedRecord_ = data->CurrentRecordIndex(); // it may be dragged with the others
    else if (modifiers == ssCtrl)
        ToggleFocused();
    else if (!modifiers)
        SelectFocusedOnly();
}

void TcxGridRecordSelection::ByRelease(TShiftState shift) {
    const int pressed = std::exchange(PressedRecord_, -1);
    if (pressed < 0 || pressed != Controller_.View().DataController()->CurrentRecordIndex())
        return;
    if ((shift & SelectingModifiers) == ssCtrl)
        ToggleFocused();
    else
        SelectFocusedOnly();
}

void TcxGridRecordSelection::SelectFocusedOnly() {
    if (!IsActive())
        return;
    TcxCustomDataController* data = Controller_.View().DataController();
    SetAnchor();
    const bool isSo = data->Selection().SelectedRowCount() == 1 &&
                      data->Selection().SelectedRowIndex(0) == data->CurrentRowIndex();
    if (!isSo)
        data->Selection().SelectFocusedRowOnly();
}

void TcxGridRecordSelection::SetAnchor() {
    TcxCustomDataController* data = Controller_.View().DataController();
    if (data->CurrentRowIndex() >= 0)
        data->Selection().ChangeSelectionAnchor(data->CurrentRowIndex());
}

void TcxGridRecordSelection::ToggleFocused() {
    TcxCustomDataController* data = Controller_.View().DataController();
    const int row = data->CurrentRowIndex();
    if (row >= 0)
        data->Selection().ChangeRowSelection(row, !data->Selection().IsRowSelected(row));
}

// Selects all records from the anchor to the focused one. When saving has moved one of the two, the records
// between them aren't those that the user saw: then the selection begins anew with the focused record. A
// record that is still being edited couldn't be left, or is new: it selects no others.
void TcxGridRecordSelection::SelectFromAnchor(bool keepOthers) {
    TcxCustomDataController* data = Controller_.View().DataController();
    if (data->Editing().InEditState())
        return;
    if (AnchorMoved_)
        SetAnchor();
    if (data->CurrentRowIndex() >= 0)
        data->Selection().SelectToRow(data->CurrentRowIndex(), keepOthers);
}
