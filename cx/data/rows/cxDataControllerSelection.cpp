#include "cxDataControllerSelection.h"

#include "Guards.h"
#include "cxCustomDataController.h"

void TcxDataControllerSelection::SetMultiSelect(bool value) {
    if (value == MultiSelect_)
        return;
    MultiSelect_ = value;
    FocusedRowSelected_ = true;
    if (!value)
        ClearSelection();
}

int TcxDataControllerSelection::SelectedRowCount() const {
    return MultiSelect_ ? Controller_.Info().Selection().EntryCount()
                        : FocusedRowSelected_ && Controller_.CurrentRowIndex() != -1;
}

int TcxDataControllerSelection::SelectedRowIndex(int index) const {
    if (MultiSelect_)
        return index < SelectedRowCount() ? Controller_.Info().Selection().EntryAt(index).RowIndex : -1;
    return FocusedRowSelected_ && index == 0 ? Controller_.CurrentRowIndex() : -1;
}

int TcxDataControllerSelection::SelectedRecordAt(int index) const {
    if (index < 0 || index >= SelectedRowCount())
        return -1;
    if (const int row = SelectedRowIndex(index); row != -1)
        return Controller_.FillRowInfo(row).RecordIndex;
    const TcxDataSelection::TEntry& entry = Controller_.Info().Selection().EntryAt(index);
    return entry.Level == TcxDataSelection::GroupLevel ? -1 : entry.Index;
}

TVariant TcxDataControllerSelection::SelectionKey(int index) const {
    return index;
}

bool TcxDataControllerSelection::IsRowSelected(int rowIndex) const {
    return MultiSelect_ ? Controller_.Info().IsRowSelected(rowIndex)
                        : FocusedRowSelected_ && rowIndex == Controller_.CurrentRowIndex();
}

void TcxDataControllerSelection::ChangeRowSelection(int rowIndex, bool selected) {
    if (MultiSelect_)
        Controller_.Info().ChangeRowSelected(rowIndex, selected);
}

void TcxDataControllerSelection::SelectRows(int fromRow, int toRow) {
    if (!MultiSelect_)
        return;
    if (toRow < fromRow)
        std::swap(fromRow, toRow);
    TcxDataUpdate update(Controller_);
    const DestroyGuard gone(&Controller_);
    for (int row = fromRow; row <= toRow && !gone.Fired() && row < Controller_.RowTotal(); ++row)
        ChangeRowSelection(row, true);
    update.Close();
}

void TcxDataControllerSelection::SelectAllRows() {
    if (Controller_.RowTotal() > 0)
        SelectRows(0, Controller_.RowTotal() - 1);
}

void TcxDataControllerSelection::SelectToRow(int rowIndex, bool keepSelection) {
    if (!HasSelectionAnchor())
        return;
    TcxDataUpdate update(Controller_);
    if (!keepSelection)
        ClearSelection();
    SelectRows(SelectionAnchorRow(), rowIndex);
    update.Close();
}

void TcxDataControllerSelection::SelectFocusedRowOnly() {
    TcxDataUpdate update(Controller_);
    ClearSelection();
    if (Controller_.CurrentRowIndex() != -1)
        ChangeRowSelection(Controller_.CurrentRowIndex(), true);
    update.Close();
}

void TcxDataControllerSelection::SelectFocusedRowIfMulti() {
    if (!MultiSelect_)
        return;
    WhileAlive(
        &Controller_, [this] { SelectFocusedRowOnly(); },
        [this] {
            if (Controller_.CurrentRowIndex() != -1)
                ChangeSelectionAnchor(Controller_.CurrentRowIndex());
        });
}

void TcxDataControllerSelection::ClearSelection() {
    Controller_.Info().ClearSelection();
}

int TcxDataControllerSelection::SelectionAnchorRow() const {
    return Controller_.Info().Selection().AnchorRowIndex();
}

bool TcxDataControllerSelection::HasSelectionAnchor() const {
    return SelectionAnchorRow() != -1;
}

void TcxDataControllerSelection::ChangeSelectionAnchor(int rowIndex) {
    Controller_.Info().ValidateRowIndex(rowIndex);
    Controller_.Info().Selection().SetAnchorRowIndex(rowIndex);
}

void TcxDataControllerSelection::ChangeFocusedRowSelected(bool value) {
    if (MultiSelect_ || value == FocusedRowSelected_)
        return;
    FocusedRowSelected_ = value;
    if (Controller_.CurrentRowIndex() == -1)
        return;
    ToldCount_ = 1;
    ToldRow_ = Controller_.CurrentRowIndex();
    Controller_.FlagChanges(vcSelection);
}

// While at most one row is selected, the view is told the old and the new one; else only that the selection
// changed.
void TcxDataControllerSelection::TellChange() {
    const int count = SelectedRowCount();
    const int row = count == 1 ? SelectedRowIndex(0) : -1;
    const int toldCount = std::exchange(ToldCount_, count);
    const int toldRow = std::exchange(ToldRow_, row);
    if (count <= 1 && toldCount <= 1)
        Controller_.TellControl(TcxSelectionChangedInfo(toldRow, row));
    else
        Controller_.TellControl(TcxSelectionChangedInfo());
}

void TcxDataControllerSelection::SyncSingleSelection() {
    if (ToldCount_ == 1)
        ToldRow_ = SelectedRowIndex(0);
}
