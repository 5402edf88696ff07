#include "cxGridCardController.h"

#include "Guards.h"
#include "cxGridCardView.h"
#include "cxGridRecordWay.h"
#include "cxGridSite.h"

TcxGridCardViewController::TcxGridCardViewController(TcxGridCardView& view)
    : TcxCustomGridTableController(view) {}

TcxGridCardView& TcxGridCardViewController::Cards() const {
    return static_cast<TcxGridCardView&>(View());
}

void TcxGridCardViewController::ScrollByLine(bool forward) {
    const auto layout = View().Layout();
    const int count = layout ? layout->CardsPerStrip() : 1;
    SetScrollPosition(ScrollPosition() + (forward ? count : -count));
}

// Keys. Inside a card they lead through its lines, after Esc through the cards.

void TcxGridCardViewController::HandleKey(int& key, TShiftState shift) {
    const bool wasEditing = View().DataController()->Editing().InEditState();
    WhileAlive(
        &View(), [&] { TcxCustomGridTableController::HandleKey(key, shift); },
        [&] {
            const bool undone = key == VK_ESCAPE && wasEditing;
            if (key != 0 && !undone && !HandleItemKey(key, shift))
                HandleCardKey(key);
        });
}

bool TcxGridCardViewController::HandleItemKey(int key, TShiftState shift) {
    if (!HasFocusedCells())
        return false;
    if (!FocusedItem()) {
        if (key == VK_F2)
            FocusEdgeItem(/*last*/ false);
        return key == VK_F2;
    }
    switch (key) {
    case VK_ESCAPE:
        PutFocusedItem(nullptr);
        return true;
    case VK_HOME:
    case VK_END:
        if (shift & SelectingModifiers) // to the first or last card
            return false;
        FocusEdgeItem(/*last*/ key == VK_END);
        return true;
    case VK_UP:
    case VK_DOWN: {
        const DestroyGuard gone(&View());
        const bool forward = key == VK_DOWN;
        if (!StepFocusedItem(forward) && !gone.Fired())
            FocusEdgeItem(/*last*/ !forward);
        return true;
    }
    }
    return false;
}

void TcxGridCardViewController::HandleCardKey(int key) {
    const bool hasColumns = Cards().LayoutDirection() == ldHorizontal;
    switch (key) {
    case VK_HOME:
        return MoveToFirstRecord(/*select*/ false);
    case VK_END:
        return MoveToLastRecord(/*select*/ false);
    case VK_UP:
    case VK_DOWN:
        if (hasColumns)
            StepRecord(/*forward*/ key == VK_DOWN, /*select*/ false);
        else
            MoveAcross(/*forward*/ key == VK_DOWN);
        return;
    case VK_LEFT:
    case VK_RIGHT:
        if (hasColumns)
            MoveAcross(/*forward*/ key == VK_RIGHT);
        else
            StepRecord(/*forward*/ key == VK_RIGHT, /*select*/ false);
        return;
    }
}

// Goes to the card beside the focused one, in the next column or row.
void TcxGridCardViewController::MoveAcross(bool forward) {
    const int row = View().DataController()->CurrentRowIndex();
    if (row < 0)
        return forward ? MoveToLastRecord(/*select*/ false) : MoveToFirstRecord(/*select*/ false);
    const DestroyGuard gone(&View());
    if (Cards().LayoutDirection() == ldVertical) {
        const int count = View().Layout() ? View().Layout()->CardsPerStrip() : 1;
        const int target = row + (forward ? count : -count);
        const bool isThere = target >= 0 && target < View().DataController()->RowTotal();
        return isThere ? void(MoveFocusToRow(target)) : LeaveDetails(forward);
    }
    ScrollRecordIntoView(row);
    const auto layout = gone.Fired() ? nullptr : View().Layout();
    const TcxGridRowPlace* from = layout ? layout->PlaceOfRow(row) : nullptr;
    if (!from)
        return;
    const int top = from->Bounds.Top;
    if (RowBeside(row, top, forward) < 0)
        WhileAlive(
            &View(), [&] { ScrollByLine(forward); }, [&] { View().EnsureLayout(); });
    if (gone.Fired())
        return;
    const int target = RowBeside(row, top, forward);
    if (target >= 0)
        MoveFocusToRow(target);
    else
        LeaveDetails(forward);
}

// If `row` has been scrolled away, the first column that is seen is the next one.
int TcxGridCardViewController::RowBeside(int row, int top, bool forward) const {
    const auto layout = View().Layout();
    if (!layout)
        return -1;
    const TcxGridRowPlace* from = layout->PlaceOfRow(row);
    const int strip = from ? from->CardStrip + (forward ? 1 : -1) : 0;
    if (from)
        top = from->Bounds.Top;
    int target = -1;
    for (const TcxGridRowPlace& card : layout->Rows) {
        if (card.CardStrip != strip)
            continue;
        target = card.Record.RowIndex();
        if (card.Bounds.Bottom > top)
            break;
    }
    return target;
}

// From the first or last card of a detail view the focus goes on in the master's view.
void TcxGridCardViewController::LeaveDetails(bool forward) {
    const int last = View().DataController()->RowTotal() - 1;
    const TcxCustomGridRecord next = forward ? RecordAfter(TcxCustomGridRecord(&View(), last))
                                             : RecordBefore(TcxCustomGridRecord(&View(), 0));
    if (next)
        FocusRecord(next);
}

bool TcxGridCardViewController::IsRecordMovingKey(int key, bool focusMoved) const {
    switch (key) {
    case VK_LEFT:
    case VK_RIGHT:
        return true;
    case VK_UP:
    case VK_DOWN:
    case VK_HOME:
    case VK_END:
        return focusMoved || !(HasFocusedCells() && FocusedItem());
    }
    return TcxCustomGridTableController::IsRecordMovingKey(key, focusMoved);
}

bool TcxGridCardViewController::TakesDialogKey(int key, TShiftState shift) const {
    return (key == VK_ESCAPE && HasFocusedCells() && FocusedItem()) ||
           TcxCustomGridTableController::TakesDialogKey(key, shift);
}

// Sizing

TCursor TcxGridCardViewController::CursorAt(const TcxGridHitTest& hit) const {
    return hit.HitCode == ghtCardSeparator ? crHSplit : TcxCustomGridTableController::CursorAt(hit);
}

std::unique_ptr<TcxDragAndDropObject> TcxGridCardViewController::MakeDragObject(const TcxGridHitTest& press) {
    if (press.HitCode != ghtCardSeparator)
        return nullptr;
    return std::make_unique<TcxGridCardSizingObject>(Cards(), press);
}

TcxGridCardSizingObject::TcxGridCardSizingObject(TcxGridCardView& view, const TcxGridHitTest& press)
    : TcxDragAndDropObject(*view.Site()), View_(&view), Press_(press),
      OldWidth_(view.OptionsView()->CardWidth()) {}

// All cards before the edge share the distance that the mouse has moved. The edge stays in the view, so that
// the user can drag it back.
void TcxGridCardSizingObject::TrackDrag(TPoint point, bool& accepted) {
    if (!View_)
        return;
    accepted = true;
    point.X = std::min(point.X, View_->Site()->ClientWidth() - 1);
    View_->OptionsView()->SetCardWidth(OldWidth_ + (point.X - Press_.Pos.X) / (Press_.Index + 1));
    TcxDragAndDropObject::TrackDrag(point, accepted);
}

void TcxGridCardSizingObject::StopDragging(bool accepted) {
    TcxDragAndDropObject::StopDragging(accepted);
    if (!accepted && View_)
        View_->OptionsView()->SetCardWidth(OldWidth_);
}
