#include "cxGridTableController.h"

#include "Guards.h"
#include "WindowTree.h"
#include "cxGridColumnMoving.h"
#include "cxGridSite.h"
#include "cxGridSizing.h"
#include "cxGridTableView.h"

namespace {

constexpr int SideStep = 10;   // of scrolling, in pixels
constexpr int SideMargin = 15; // where a drag scrolls
constexpr TSize CustomizationSize{180, 300};

} // namespace

TcxGridTableController::TcxGridTableController(TcxGridTableView& view) : TcxCustomGridTableController(view) {}

TcxGridTableView& TcxGridTableController::Table() const {
    return static_cast<TcxGridTableView&>(View());
}

// Scrolling sideways

void TcxGridTableController::SetLeftPos(int leftPos) {
    const DestroyGuard gone(&View());
    View().EnsureLayout();
    if (gone.Fired())
        return;
    if (const auto layout = View().Layout())
        leftPos = std::clamp(leftPos, 0, layout->MaxLeftPos());
    if (std::exchange(LeftPos_, leftPos) == leftPos)
        return;
    WhileAlive(
        &View(), [&] { View().NoteChange(gcScroll); }, [&] { View().EnsureLayout(); },
        [&] { Table().OnLeftPosChanged(&Table()); });
}

void TcxGridTableController::LayoutReplaced() {
    const int left = View().Layout()->LeftPos;
    WhileAlive(
        &View(), [&] { TcxCustomGridTableController::LayoutReplaced(); },
        [&] {
            if (std::exchange(LeftPos_, left) != left)
                Table().OnLeftPosChanged(&Table());
        },
        [&] {
            if (Hot_.HitCode != ghtNone)
                MakeHot(HitUnderMouse());
        });
}

void TcxGridTableController::SeenFirst() {
    WhileAlive(
        &View(), [&] { TcxCustomGridTableController::SeenFirst(); },
        [&] {
            if (LeftPos_ == 0 && ItemIsChosen())
                ScrollHeaderIntoView(FocusedItem());
        },
        [&] {
            if (CustomizesWhenSeen_)
                SetCustomization(true);
        });
}

void TcxGridTableController::ScrollItemIntoView(TcxCustomGridTableItem* item) {
    if (item && item->IsVisibleForLayout() && !View().IsBeingLoaded())
        WhileAlive(
            &View(), [&] { TcxCustomGridTableController::ScrollItemIntoView(item); },
            [&] { View().EnsureLayout(); }, [&] { ScrollHeaderIntoView(item); });
}

// Of an item that is wider than the view, the beginning is seen.
void TcxGridTableController::ScrollHeaderIntoView(const TcxCustomGridTableItem* item) {
    const auto layout = View().Layout();
    const TcxGridItemPlace* place = layout ? layout->PlaceOf(item) : nullptr;
    if (!place || !item->ScrollsHorizontally())
        return;
    const int beyond = place->CellRight - layout->Scrollable.Right;
    const int before = layout->Scrollable.Left - place->Left;
    if (before > 0 || place->HeaderWidth() > layout->Scrollable.Width())
        SetLeftPos(layout->LeftPos - before);
    else if (beyond > 0)
        SetLeftPos(layout->LeftPos + beyond);
}

TcxScrollDirection TcxGridTableController::SideScrollDirectionAt(TPoint point) const {
    const auto layout = View().Layout();
    if (!layout || !layout->Scrollable.Contains(point))
        return TcxScrollDirection::None;
    if (point.X < layout->Scrollable.Left + SideMargin)
        return TcxScrollDirection::Left;
    return point.X >= layout->Scrollable.Right - SideMargin ? TcxScrollDirection::Right
                                                            : TcxScrollDirection::None;
}

TcxScrollDirection TcxGridTableController::DragScrollDirectionAt(const TcxGridHitTest& hit) const {
    const TcxScrollDirection direction = TcxCustomGridTableController::DragScrollDirectionAt(hit);
    return direction == TcxScrollDirection::None ? SideScrollDirectionAt(hit.Pos) : direction;
}

void TcxGridTableController::ScrollStep(TcxScrollDirection direction) {
    if (direction != TcxScrollDirection::Left && direction != TcxScrollDirection::Right)
        return TcxCustomGridTableController::ScrollStep(direction);
    WhileAlive(
        &View(),
        [&] { SetLeftPos(LeftPos_ + (direction == TcxScrollDirection::Left ? -SideStep : SideStep)); },
        [&] {
            if (View().Site())
                View().Site()->Update();
        });
}

// Keys

void TcxGridTableController::HandleKey(int& key, TShiftState shift) {
    bool done = false;
    WhileAlive(
        &View(), [&] { done = HandleKeyFirst(key); },
        [&] {
            if (done)
                key = 0;
            else
                TcxCustomGridTableController::HandleKey(key, shift);
        },
        [&] {
            if (key != 0)
                HandleKeyLast(key, shift);
        });
}

// Page Up leads from the first record to the row for a new one, and Page Down back. Left and Right go to the
// next cell, if there is one, before they open records or scroll.
bool TcxGridTableController::HandleKeyFirst(int key) {
    const TcxCustomDataController* data = View().DataController();
    switch (key) {
    case VK_PRIOR:
        if (data->Editing().NewRowIsFocused())
            return true;
        return data->Editing().NewRowEnabled() && data->AtFirstRow() &&
               FocusRecord(View().ViewData().NewItemRecord());
    case VK_NEXT:
        if (!data->Editing().NewRowIsFocused() || data->RowTotal() == 0)
            return false;
        StepRow(/*down*/ true);
        return true;
    case VK_LEFT:
    case VK_RIGHT:
        return HasFocusedCells() && StepFocusedItem(/*forward*/ key == VK_RIGHT);
    }
    return false;
}

// From the row for a new record Down leads to the first record that is seen.
bool TcxGridTableController::StepRow(bool down) {
    const TcxCustomDataController* data = View().DataController();
    if (down && data->Editing().NewRowIsFocused() && data->RowTotal() > 0)
        return FocusRecord(View().ViewData().RecordAt(TopRecordIndex()));
    return StepRecord(/*forward*/ down, /*select*/ false);
}

void TcxGridTableController::HandleKeyLast(int key, TShiftState shift) {
    switch (key) {
    case VK_HOME:
    case VK_END: {
        const bool last = key == VK_END;
        if (!shift.testFlag(ssCtrl) && HasFocusedCells())
            FocusEdgeItem(last);
        else if (last)
            MoveToLastRecord(/*select*/ false);
        else
            MoveToFirstRecord(/*select*/ false);
        return;
    }
    case VK_LEFT:
        return SetLeftPos(LeftPos_ - SideStep);
    case VK_RIGHT:
        return SetLeftPos(LeftPos_ + SideStep);
    case VK_UP:
    case VK_DOWN:
        StepRow(/*down*/ key == VK_DOWN);
        return;
    }
}

bool TcxGridTableController::IsRecordMovingKey(int key, bool focusMoved) const {
    if (key == VK_UP || key == VK_DOWN)
        return true;
    if ((key == VK_HOME || key == VK_END) && !HasFocusedCells())
        return true;
    return TcxCustomGridTableController::IsRecordMovingKey(key, focusMoved);
}

// Drags

bool TcxGridTableController::HitTestStartsDrag(const TcxGridHitTest& hit) const {
    switch (hit.HitCode) {
    case ghtColumnHeader:
        return hit.Item && hit.Item->MovingAllowed();
    case ghtColumnHeaderHorzSizingEdge:
        return bool(hit.Item);
    case ghtRowSizingEdge:
        return bool(hit.Record);
    default:
        return false;
    }
}

std::unique_ptr<TcxDragAndDropObject> TcxGridTableController::MakeDragObject(const TcxGridHitTest& press) {
    switch (press.HitCode) {
    case ghtColumnHeader:
        return std::make_unique<TcxGridColumnHeaderMovingObject>(Table(), press);
    case ghtColumnHeaderHorzSizingEdge:
        return std::make_unique<TcxGridColumnHorzSizingObject>(Table(), press);
    case ghtRowSizingEdge:
        return std::make_unique<TcxGridRowSizingObject>(Table(), press);
    default:
        return nullptr;
    }
}

void TcxGridTableController::GridDragEnded(bool accepted) {
    RepaintPart(std::exchange(Pressed_, {}));
    TcxCustomGridTableController::GridDragEnded(accepted);
}

// The window with the hidden columns

Owned<TcxGridTableCustomizationForm> TcxGridTableController::MakeCustomizationForm() {
    return NewOwned<TcxGridTableCustomizationForm>(&Table());
}

void TcxGridTableController::ViewGoes() {
    Free(CustomizationForm_);
    TcxCustomGridTableController::ViewGoes();
}

TcxGridTableCustomizationForm* TcxGridTableController::CustomizationForm() const {
    return CustomizationForm_ && !CustomizationForm_->IsBeingFreed() ? CustomizationForm_.data() : nullptr;
}

// The window stands in a corner of the view, so it waits for that.
void TcxGridTableController::SetCustomization(bool open) {
    CustomizesWhenSeen_ = open && !View().Layout();
    if (open == Customization() || CustomizesWhenSeen_)
        return;
    WhileAlive(
        &View(), [&] { open ? OpenCustomizationForm() : CloseCustomizationForm(); },
        [&] { Table().OnCustomization(&Table()); });
}

void TcxGridTableController::OpenCustomizationForm() {
    CustomizationForm_ = MakeCustomizationForm().release();
    TForm& form = *CustomizationForm_;
    form.SetBoundsRect(CustomizationBounds_.Empty() ? CustomizationBounds() : CustomizationBounds_);
    SetOwner(form.Handle(), TopLevelWindow(View().Site()->Handle()));
    ShowWindow(form.Handle(), TShowState::ShowNoActivate);
}

// The form may be closing itself, so it is freed later. It is hidden last: handlers of the window that
// becomes active then may do anything.
void TcxGridTableController::CloseCustomizationForm() {
    TForm* form = std::exchange(CustomizationForm_, nullptr);
    const HWND window = form->Handle();
    CustomizationBounds_ = form->BoundsRect();
    form->Release();
    ShowWindow(window, TShowState::Hide);
}

// In the corner of the view, below its header.
TRect TcxGridTableController::CustomizationBounds() const {
    const TcxGridSite& site = *View().Site();
    const TPoint corner = site.ClientToScreen(TPoint{site.Width(), site.Height()});
    const auto layout = View().Layout();
    const int top = site.ClientToScreen(TPoint{0, layout ? layout->Header.Bottom : 0}).Y;
    return TRect::Bounds(corner.X - CustomizationSize.Width,
                         std::max(corner.Y - CustomizationSize.Height, top), CustomizationSize.Width,
                         CustomizationSize.Height);
}
