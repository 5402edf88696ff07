#include "cxGridCustomTableController.h"

#include "Guards.h"
#include "cxGridCustomTableView.h"
#include "cxGridSite.h"
#include "cxGridTableItem.h"

TcxCustomGridTableController::TcxCustomGridTableController(TcxCustomGridTableView& view)
    : TcxCustomGridController(view), View_(view), Editing_(*this) {}

TcxCustomGridRecord TcxCustomGridTableController::FocusedRecord() const {
    const int row = View_.DataController()->CurrentRowIndex();
    return row < 0 ? TcxCustomGridRecord() : TcxCustomGridRecord(&View_, row);
}

bool TcxCustomGridTableController::MoveFocusToRow(int rowIndex) {
    bool moved = false;
    return WhileAlive(
               &View_, [&] { moved = Editing_.Close(/*accept*/ true); },
               [&] { moved = moved && View_.DataController()->MoveToRow(rowIndex); }) &&
           moved;
}

bool TcxCustomGridTableController::PutFocusedItem(TcxCustomGridTableItem* item) {
    if (item == FocusedItem_)
        return true;
    if (!Editing_.Close(/*accept*/ true))
        return false;
    FocusedItem_ = item;
    View_.PostViewRepaint();
    return true;
}

bool TcxCustomGridTableController::StepFocusedItem(bool forward) {
    const auto items = View_.VisibleItems();
    const auto found = std::find(items.begin(), items.end(), FocusedItem_.data());
    const int next = int(found - items.begin()) + (forward ? 1 : -1);
    return next >= 0 && next < int(items.size()) && PutFocusedItem(items[next]);
}

void TcxCustomGridTableController::FocusedRowMoved() {
    ScrollRecordIntoView(View_.DataController()->CurrentRowIndex());
}

void TcxCustomGridTableController::ItemLeaves(TcxCustomGridTableItem* item) {
    if (Editing_.EditingItem() == item)
        Editing_.Close(/*accept*/ false);
    if (FocusedItem_ == item)
        FocusedItem_ = nullptr;
}

// Scrolling

void TcxCustomGridTableController::StoreTopRecordIndex(int index) {
    View_.EnsureLayout();
    if (const auto layout = View_.Layout())
        index = std::clamp(index, 0, layout->MaxTopRow);
    if (std::exchange(TopRecordIndex_, index) != index)
        View_.NoteChange(gcScroll);
}

void TcxCustomGridTableController::ScrollRecordIntoView(int rowIndex) {
    View_.EnsureLayout();
    const auto layout = View_.Layout();
    if (!layout || rowIndex < 0)
        return;
    if (rowIndex < TopRecordIndex_)
        StoreTopRecordIndex(rowIndex);
    else if (rowIndex >= TopRecordIndex_ + layout->VisibleRowCount)
        StoreTopRecordIndex(rowIndex - layout->VisibleRowCount + 1);
}

// Mouse and keys

void TcxCustomGridTableController::HandleMouseDown(TMouseButton button, TShiftState shift,
                                                   const TcxGridHitTest& hit) {
    if (button == mbLeft && hit.HitCode == ghtNavigator)
        return View_.Navigator().MouseDown(hit.Pos);
    if (button != mbLeft || !hit.IsOnRecord() || !MoveFocusToRow(hit.Record.RowIndex()))
        return;
    if (hit.Item && PutFocusedItem(hit.Item))
        Editing_.ShowEditByMouse(shift, hit.Pos);
}

void TcxCustomGridTableController::HandleMouseMove(TShiftState, const TcxGridHitTest& hit) {
    WhileAlive(
        &View_, [&] { HotCell_.Track(hit); }, [&] { View_.Navigator().MouseMove(hit.Pos); });
}

void TcxCustomGridTableController::MouseLeftSite() {
    HotCell_.Leave();
    View_.Navigator().MouseLeave();
}

void TcxCustomGridTableController::HandleMouseUp(TMouseButton button, TShiftState,
                                                 const TcxGridHitTest& hit) {
    if (button == mbLeft)
        View_.Navigator().MouseUp(hit.Pos);
}

void TcxCustomGridTableController::HandleKeyDown(int& key, TShiftState) {
    switch (key) {
    case VK_UP:
        key = 0;
        return StepToPriorRecord();
    case VK_DOWN:
        key = 0;
        return StepToNextRecord();
    case VK_PRIOR:
        key = 0;
        return PageBackward();
    case VK_NEXT:
        key = 0;
        return PageForward();
    case VK_LEFT:
    case VK_RIGHT: {
        const bool forward = std::exchange(key, 0) == VK_RIGHT;
        StepFocusedItem(forward);
        return;
    }
    case VK_RETURN:
    case VK_F2:
        key = 0;
        Editing_.ShowEdit();
        return;
    }
}

bool TcxCustomGridTableController::TakesDialogKey(int key, TShiftState shift) const {
    return key == VK_TAB && !(shift & (ssCtrl | ssAlt)) && View_.OptionsBehavior()->FocusCellOnTab;
}

void TcxCustomGridTableController::HandleKeyPress(QChar& key) {
    if (key >= ' ') {
        const QChar typed = std::exchange(key, QChar());
        Editing_.ShowEditByKey(typed);
    }
}
