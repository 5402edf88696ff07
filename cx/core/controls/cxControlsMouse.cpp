#include "Input.h"
#include "Menus.h"
#include "Metrics.h"
#include "cxControlRoutines.h"
#include "cxControls.h"

// Presses

bool TcxControl::TakesFocusOnClick() const {
    return !InDesignMode() && AcceptsFocus() && CanFocus();
}

bool TcxControl::WithinPressThreshold(int x, int y) const {
    return IsWithinDragThreshold(PressPoint_, x, y);
}

void TcxControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    PressPoint_ = {x, y};
    const DestroyGuard guard(this);
    if (TakesFocusOnClick() && !shift.testFlag(ssDouble)) {
        TakeFocus(TFocusReason::Mouse);
        if (guard.Fired())
            return;
        if (!IsFocusedNow() && !WorksWithoutFocus())
            throw EAbort(); // ends the press, also for what descendants do with it
    }
    PrepareDragDrop(button, shift);
    try {
        if (!guard.Fired())
            PrepareMouseDown(button, shift, x, y);
        if (!guard.Fired())
            TCustomControl::MouseDown(button, shift, x, y);
    } catch (...) { // as if it had not been pressed, so no release would end a drag
        if (!guard.Fired())
            CloseDragDrop(/*accepted*/ false);
        throw;
    }
}

void TcxControl::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    const TCursor own = DefaultCursor_;
    SetCursor(CursorAt(x, y));
    DefaultCursor_ = own;
    TCustomControl::MouseMove(shift, x, y);
    if (guard.Fired())
        return;
    if (DragDropState_ == ddpPending && !WithinPressThreshold(x, y)) {
        DragDropBegin();
    } else if (DragDropState_ == ddpRunning) {
        bool accepted = false;
        DragDropStep({x, y}, accepted);
    }
}

void TcxControl::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { ReleaseMouseAction(); }, [&] { TCustomControl::MouseUp(button, shift, x, y); });
}

void TcxControl::ReleaseMouseAction() {
    WhileAlive(
        this, [&] { CloseDragDrop(/*accepted*/ true); }, [&] { SetCaptureOwner(nullptr); });
}

void TcxControl::SetCaptureOwner(IcxCaptureHolder* owner) {
    IcxCaptureHolder* loser = std::exchange(CaptureOwner_, owner);
    if (loser == owner)
        return;
    const DestroyGuard guard(this);
    if (loser)
        loser->CaptureLost();
    if (!guard.Fired())
        SetMouseCapture(CaptureOwner_ != nullptr);
}

void TcxControl::WMCancelMode(TMessage& message) {
    const DestroyGuard guard(this);
    CloseDragDrop(/*accepted*/ false); // before the button counts as released, which would accept it
    if (!guard.Fired())
        TCustomControl::WMCancelMode(message);
    if (!guard.Fired())
        AbortMouseAction();
}

void TcxControl::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    const bool endsDrag = key == VK_ESCAPE && DragDropState_ != ddpIdle;
    if (endsDrag)
        CloseDragDrop(/*accepted*/ false);
    if (!guard.Fired())
        TCustomControl::KeyDown(key, shift);
    if (endsDrag)
        key = 0; // the control would undo more
}

// Coming and going

void TcxControl::PointerEntered(TControl*) {
    OnMouseEnter(this);
}

void TcxControl::PointerLeft(TControl*) {
    OnMouseLeave(this);
}

void TcxControl::CMMouseEnter(TMessage& message) {
    const DestroyGuard guard(this);
    auto* inner = qobject_cast<TControl*>(message.Object);
    PointerEntered(inner ? inner : this);
    if (!guard.Fired() && Parent())
        Parent()->Perform(CM_MOUSEENTER, 0, this);
}

void TcxControl::CMMouseLeave(TMessage& message) {
    const DestroyGuard guard(this);
    auto* inner = qobject_cast<TControl*>(message.Object);
    PointerLeft(inner ? inner : this);
    if (!guard.Fired() && Parent())
        Parent()->Perform(CM_MOUSELEAVE, 0, this);
}

// The wheel

TcxScrollDirection TcxControl::WheelScrollDirection() const {
    return IsVScrollBarShown() ? TcxScrollDirection::Down : TcxScrollDirection::None;
}

bool TcxControl::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    if (TCustomControl::DoMouseWheel(shift, delta, screenPoint) || guard.Fired())
        return true;
    const TcxScrollDirection axis = WheelScrollDirection();
    if (axis == TcxScrollDirection::None)
        return false;
    const TcxScrollDirection back =
        axis == TcxScrollDirection::Down ? TcxScrollDirection::Up : TcxScrollDirection::Left;
    for (int i = 0; i < Metrics().WheelScrollLines && !guard.Fired(); ++i)
        StepScroll(delta >= 0 ? back : axis);
    return true;
}

// The context menu

void TcxControl::SetContextMenu(TComponent* menu) {
    const bool fits = qobject_cast<TPopupMenu*>(menu) || dynamic_cast<IcxPopupCapableMenu*>(menu);
    ContextMenu_ = fits ? menu : nullptr;
}

TPopupMenu* TcxControl::PopupMenu() const {
    return qobject_cast<TPopupMenu*>(ContextMenu_);
}

bool TcxControl::OpenPopupMenu(TComponent* menu, int x, int y) {
    return ShowPopupMenuFor(this, menu, x, y);
}

void TcxControl::DoContextPopup(TPoint point, bool& handled) {
    const DestroyGuard guard(this);
    TCustomControl::DoContextPopup(point, handled);
    if (handled || guard.Fired())
        return;
    const bool fromKeyboard = point == TPoint{-1, -1};
    const TPoint place = ClientToScreen(fromKeyboard ? TPoint() : point);
    handled = OpenPopupMenu(ContextMenu_, place.X, place.Y);
}
