#include "Actions.h"
#include "Application.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Pointer.h"
#include "Screen.h"
#include "WinControls.h"

namespace {

struct TPointerState {
    TControl* Under = nullptr;
    TControl* Capture = nullptr; // a control without a window that has the capture through its parent
    TControl* Pressed = nullptr; // got the last press
    TControl* Refused = nullptr; // its press has raised, so that its release is ignored
};

TPointerState& Pointer() {
    static TPointerState state;
    return state;
}

} // namespace

void PointerIsOver(TControl* entered) {
    TPointerState& pointer = Pointer();
    QPointer<TControl> control = entered;            // OnMouseLeave of another control may free it
    if (const TControl* captor = CaptureControl()) { // no other control is entered or left
        const bool inside = captor->ClientRect().Contains(captor->ScreenToClient(GetCursorPos()));
        if (control != captor || !inside)
            control = pointer.Under == captor ? nullptr : pointer.Under;
    }
    if (control == pointer.Under)
        return;
    if (TControl* left = std::exchange(pointer.Under, nullptr))
        left->Perform(CM_MOUSELEAVE);
    if (!control || pointer.Under)
        return;
    pointer.Under = control;
    control->Perform(CM_MOUSEENTER);
}

TControl* ControlUnderPointer() {
    return Pointer().Under;
}

TControl* CaptureControl() {
    return Pointer().Capture ? Pointer().Capture : FindControl(GetCapture());
}

void UpdatePointerShape() {
    const TPoint mouse = GetCursorPos();
    HWND window = WindowFromPoint(mouse);
    if (window == NoWindow)
        return;
    TMessage message{.Msg = WM_SETCURSOR, .Point = mouse, .Other = window};
    for (; window != NoWindow; window = GetParent(window))
        if (SendMessage(window, message) != 0)
            return;
    ShowCursorShape(crArrow);
}

static bool HasPointer(const TControl* control) {
    const TControl* under = Pointer().Under;
    while (under && under != control)
        under = under->Parent();
    return under != nullptr;
}

void HideHintOf(const TControl* control) {
    if (HasPointer(control))
        Application().Hints().Cancel();
}

void TakeFromPointer(const TControl* control) {
    HideHintOf(control);
    if (HasPointer(control))
        PointerIsOver(nullptr);
}

void ForgetPointer(TControl* control) {
    TPointerState& pointer = Pointer();
    HideHintOf(control);
    for (TControl** holder : {&pointer.Under, &pointer.Capture, &pointer.Pressed, &pointer.Refused})
        if (*holder == control)
            *holder = nullptr;
}

void TControl::CMMouseEnter(TMessage& message) {
    const DestroyGuard guard(this);
    if (!message.Object)
        OnMouseEnter(this);
    if (!guard.Fired() && Parent_)
        Parent_->Perform(CM_MOUSEENTER, 0, this);
}

void TControl::CMMouseLeave(TMessage& message) {
    const DestroyGuard guard(this);
    if (!message.Object)
        OnMouseLeave(this);
    if (!guard.Fired() && Parent_)
        Parent_->Perform(CM_MOUSELEAVE, 0, this);
}

void TControl::CMHitTest(TMessage& message) {
    message.Result = 1;
}

// Capture

bool TControl::MouseCapture() const {
    return CaptureControl() == this;
}

void TControl::SetMouseCapture(bool capture) {
    if (capture == MouseCapture())
        return;
    TWinControl* window = qobject_cast<TWinControl*>(this);
    TWinControl* holder = window ? window : Parent_;
    if (!capture) {
        ReleaseCapture();
    } else if (holder) {
        if (Pointer().Capture) // so that the old captor hears of its loss
            ReleaseCapture();
        SetCapture(holder->Handle());
        Pointer().Capture = window ? nullptr : this;
    }
}

void TControl::WMCancelMode(TMessage&) {
    const bool pressed = ControlState_.testFlag(csLButtonDown);
    ControlState_ &= ~TControlState(csLButtonDown | csClicked);
    const DestroyGuard guard(this);
    SetMouseCapture(false);
    if (pressed && !guard.Fired())
        MouseUp(mbLeft, CurrentShiftState(), -1, -1); // so that a button doesn't go on looking pressed
}

// The window's side

// Passes a mouse message on to the windowless control that it is for. False: it is for this window.
bool TWinControl::RouteMouse(TMessage& message) {
    if (message.Msg == WM_MOUSELEAVE) {
        PointerIsOver(nullptr);
        Application().Hints().Cancel();
        return true;
    }
    if (message.Msg == WM_CAPTURECHANGED) {
        TControl* loser = std::exchange(Pointer().Capture, nullptr);
        if (loser)
            loser->WndProc(message);
        return loser != nullptr;
    }
    if (message.Msg == WM_CANCELMODE && Pointer().Capture) {
        Pointer().Capture->WndProc(message);
        return true;
    }
    if (!IsMouseMessage(message.Msg) || message.Msg == WM_MOUSEWHEEL)
        return false;

    TControl* captor = Pointer().Capture;
    const QPointer<TControl> inner =
        GetCapture() == Handle_ ? captor : ControlAtPos(message.Point, /*allowDisabled*/ false);
    TControl* target = inner ? inner.data() : this;
    const DestroyGuard guard(this);
    PointerIsOver(target);
    if (guard.Fired() || (target != this && (!inner || inner->Parent() != this)))
        return true;

    if (message.Msg == WM_MOUSEMOVE)
        Application().Hints().PointerMoved(target);
    else
        Application().Hints().Cancel();
    if (IsMousePress(message.Msg)) {
        const bool isSecond = message.Msg == WM_LBUTTONDBLCLK || message.Msg == WM_RBUTTONDBLCLK ||
                              message.Msg == WM_MBUTTONDBLCLK;
        if (isSecond && Pointer().Pressed != target)
            message.Msg -= WM_LBUTTONDBLCLK - WM_LBUTTONDOWN; // the first press was on another control
        Pointer().Pressed = target;
        Pointer().Refused = nullptr;
    }
    if (target == this)
        return false;
    TMessage moved = message;
    moved.Point = message.Point - target->BoundsRect().TopLeft();
    target->WndProc(moved);
    message.Result = moved.Result;
    return true;
}

void TWinControl::WMSetCursor(TMessage& message) {
    TCursor cursor = Screen().Cursor();
    if (cursor == crDefault && message.Other == Handle()) { // a window in this one doesn't take its cursor
        const TControl* inner = ControlAtPos(ScreenToClient(message.Point), /*allowDisabled*/ false);
        cursor = inner && inner->Cursor() != crDefault ? inner->Cursor() : Cursor();
    }
    if (cursor == crDefault)
        return; // an arrow
    ShowCursorShape(cursor);
    message.Result = 1;
}

void TWinControl::WMMouseWheel(TMessage& message) {
    message.Result = DoMouseWheel(message.Shift, message.Delta, message.Point);
}

// Buttons

void TControl::HandleMouse(TMessage& message) {
    switch (message.Msg) {
    case WM_MOUSEMOVE:
        return MouseMove(message.Shift, message.Point.X, message.Point.Y);
    case WM_LBUTTONDOWN:
        return WMLButtonDown(message);
    case WM_LBUTTONDBLCLK:
        return WMLButtonDblClk(message);
    case WM_LBUTTONUP:
        return WMLButtonUp(message);
    case WM_RBUTTONDOWN:
        return Press(message, mbRight, false);
    case WM_RBUTTONDBLCLK:
        return Press(message, mbRight, ControlStyle_.testFlag(csDoubleClicks));
    case WM_RBUTTONUP:
        return Release(message, mbRight);
    case WM_MBUTTONDOWN:
        return Press(message, mbMiddle, false);
    case WM_MBUTTONDBLCLK:
        return Press(message, mbMiddle, ControlStyle_.testFlag(csDoubleClicks));
    case WM_MBUTTONUP:
        return Release(message, mbMiddle);
    case WM_CAPTURECHANGED:
        return WMCaptureChanged(message);
    }
}

void TControl::WMLButtonDown(TMessage& message) {
    Press(message, mbLeft, false);
}

void TControl::WMLButtonDblClk(TMessage& message) {
    Press(message, mbLeft, ControlStyle_.testFlag(csDoubleClicks));
}

void TControl::WMLButtonUp(TMessage& message) {
    Release(message, mbLeft);
}

void TControl::WMCaptureChanged(TMessage&) {
    ControlState_ &= ~TControlState(csLButtonDown | csClicked);
}

void TControl::Press(TMessage& message, TMouseButton button, bool isDouble) {
    const DestroyGuard guard(this);
    try {
        if (button == mbLeft) {
            if (ControlStyle_.testFlag(csCaptureMouse))
                SetMouseCapture(true);
            ControlState_ |= csLButtonDown;
            ControlState_.setFlag(csClicked, !isDouble && ControlStyle_.testFlag(csClickEvents));
            if (isDouble && ControlStyle_.testFlag(csClickEvents))
                DblClick();
        }
        if (guard.Fired())
            return;
        if (button == mbLeft && DragMode_ == dmAutomatic)
            BeginAutoDrag();
        const TShiftState shift = isDouble ? message.Shift | ssDouble : message.Shift;
        if (!guard.Fired())
            MouseDown(button, shift, message.Point.X, message.Point.Y);
    } catch (...) { // as if it had not been pressed
        if (!guard.Fired()) {
            ControlState_ &= ~TControlState(csLButtonDown | csClicked);
            SetMouseCapture(false);
            Pointer().Pressed = nullptr;
            Pointer().Refused = this;
        }
        throw;
    }
}

void TControl::Release(TMessage& message, TMouseButton button) {
    if (std::exchange(Pointer().Refused, nullptr) == this)
        return;
    const DestroyGuard guard(this);
    if (button == mbLeft) {
        const bool clicked = ControlState_.testFlag(csClicked) && ClientRect().Contains(message.Point);
        ControlState_ &= ~TControlState(csLButtonDown | csClicked);
        if (ControlStyle_.testFlag(csCaptureMouse))
            SetMouseCapture(false);
        if (clicked && !guard.Fired())
            Click();
    }
    if (!guard.Fired())
        MouseUp(button, message.Shift, message.Point.X, message.Point.Y);
}

void TControl::Click() {
    if (ActionLink_ && ActionLink_->Following())
        return; // the action has changed Checked: that is no click
    if (Action() && !OnClick)
        Action()->Execute();
    else
        OnClick(this);
}

void TControl::DblClick() {
    OnDblClick(this);
}

void TControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    OnMouseDown(this, button, shift, x, y);
}

void TControl::MouseMove(TShiftState shift, int x, int y) {
    OnMouseMove(this, shift, x, y);
}

void TControl::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    OnMouseUp(this, button, shift, x, y);
}

bool TControl::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    bool handled = false;
    const DestroyGuard guard(this);
    OnMouseWheel(this, shift, delta, screenPoint, handled);
    if (handled || guard.Fired())
        return true;
    handled = delta < 0 ? DoMouseWheelDown(shift, screenPoint) : DoMouseWheelUp(shift, screenPoint);
    return handled || guard.Fired();
}

bool TControl::DoMouseWheelDown(TShiftState shift, TPoint screenPoint) {
    bool handled = false;
    OnMouseWheelDown(this, shift, screenPoint, handled);
    return handled;
}

bool TControl::DoMouseWheelUp(TShiftState shift, TPoint screenPoint) {
    bool handled = false;
    OnMouseWheelUp(this, shift, screenPoint, handled);
    return handled;
}
