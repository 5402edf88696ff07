#include "cxDBDataControllerSelection.h"

#include "cxDBData.h"

TcxDBDataControllerSelection::TcxDBDataControllerSelection(TcxDBDataController& controller)
    : TcxDataControllerSelection(controller), Controller_(controller) {}

TVariant TcxDBDataControllerSelection::SelectionKey(int index) const {
    return Controller_.InGridMode() ? TVariant(Controller_.Provider().BookmarkOfRow(index))
                                    : TcxDataControllerSelection::SelectionKey(index);
}

// -1 when the row isn't loaded.
int TcxDBDataControllerSelection::SelectedRowIndex(int index) const {
    if (!Controller_.InGridMode() || !MultiSelect())
        return TcxDataControllerSelection::SelectedRowIndex(index);
    const QString bookmark = Controller_.SelectedRecords().Bookmarks().value(index);
    const int focused = Controller_.CurrentRowIndex(); // a new row has no place in the order yet
    if (focused != -1 && Controller_.Provider().BookmarkOfRow(focused) == bookmark)
        return focused;
    int first = 0, last = Controller_.RowTotal() - 1;
    while (first <= last) {
        const int row = (first + last) / 2;
        const int order =
            Controller_.Provider().CompareBookmarks(Controller_.Provider().BookmarkOfRow(row), bookmark);
        if (order == 0)
            return row;
        order < 0 ? first = row + 1 : last = row - 1;
    }
    return -1;
}

int TcxDBDataControllerSelection::SelectionAnchorRow() const {
    return Controller_.InGridMode() ? -1 : TcxDataControllerSelection::SelectionAnchorRow();
}

bool TcxDBDataControllerSelection::HasSelectionAnchor() const {
    return Controller_.InGridMode() ? !Controller_.SelectedRecords().AnchorBookmark().isEmpty()
                                    : TcxDataControllerSelection::HasSelectionAnchor();
}

void TcxDBDataControllerSelection::ChangeSelectionAnchor(int rowIndex) {
    if (!Controller_.InGridMode()) {
        TcxDataControllerSelection::ChangeSelectionAnchor(rowIndex);
        return;
    }
    Controller_.Info().ValidateRowIndex(rowIndex);
    Controller_.SelectedRecords().SetAnchorBookmark(Controller_.Provider().BookmarkOfRow(rowIndex));
}

void TcxDBDataControllerSelection::SelectAllRows() {
    if (!Controller_.InGridMode())
        TcxDataControllerSelection::SelectAllRows();
    else if (MultiSelect())
        Controller_.SelectedRecords().SelectAllRecords();
}

void TcxDBDataControllerSelection::SelectToRow(int rowIndex, bool keepSelection) {
    if (!Controller_.InGridMode()) {
        TcxDataControllerSelection::SelectToRow(rowIndex, keepSelection);
        return;
    }
    Controller_.Info().ValidateRowIndex(rowIndex);
    if (MultiSelect() && HasSelectionAnchor())
        Controller_.SelectedRecords().SelectRange(Controller_.Provider().BookmarkOfRow(rowIndex),
                                                  keepSelection);
}
