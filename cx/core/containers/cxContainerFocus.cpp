#include "Forms.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Screen.h"
#include "cxContainer.h"
#include "cxControlRoutines.h"

// The inner control has the focus, keys and mouse for its container: to the form the two are one control.

TcxContainerButton ContainerButtonOf(TMouseButton button) {
    static constexpr TcxContainerButton buttons[] = {ccmbLeft, ccmbRight, ccmbMiddle};
    return buttons[button];
}

TWinControl* TcxContainer::InnerOrSelf() {
    return InnerControl_ ? InnerControl_ : this;
}

void TcxContainer::SetInnerControl(TWinControl* control) {
    FreeNotification(control);
    InnerControl_ = control;
    ResetInnerRegion();
    RefreshState();
}

void TcxContainer::Notification(TComponent* component, TOperation operation) {
    TcxControl::Notification(component, operation);
    if (operation == TOperation::Remove && component == InnerControl_)
        InnerControl_ = nullptr;
}

// Focus

bool TcxContainer::InnerControlFocused() const {
    return InnerControl_ && InnerControl_->Focused();
}

bool TcxContainer::Focused() const {
    return !InDesignMode() && (TcxControl::Focused() || InnerControlFocused());
}

void TcxContainer::SetFocus() {
    if (!InDesignMode() && !Focused())
        TcxControl::SetFocus();
}

void TcxContainer::FocusInnerControl() {
    InnerControl_->SetFocus();
}

bool TcxContainer::AcceptsFocus() const {
    return !InnerControlFocused();
}

bool TcxContainer::TakesFocusOnClick() const {
    return !ClickedThroughInner && TcxControl::TakesFocusOnClick();
}

void TcxContainer::FocusSwitched() {
    WhileAlive(
        this, [&] { TcxControl::FocusSwitched(); }, [&] { RefreshState(); });
}

void TcxContainer::InnerFocusSwitched(HWND other) {
    if (!IsContainerDestroying() && !IsControlWindow(this, other))
        FocusSwitched();
}

void TcxContainer::HandFocusToInnerControl() {
    if (InnerControl_ && TcxControl::Focused() && InnerControl_->CanFocus())
        FocusInnerControl();
}

void TcxContainer::WMSetFocus(TMessage& message) {
    WhileAlive(
        this, [&] { TcxControl::WMSetFocus(message); }, [&] { HandFocusToInnerControl(); });
}

void TcxContainer::WMWindowPosChanging(TMessage& message) {
    if (!IsContainerDestroying())
        WhileAlive(
            this, [&] { TcxControl::WMWindowPosChanging(message); }, [&] { HandFocusToInnerControl(); });
}

// While the inner control has the focus, it takes its container's place in the tab order.
void TcxContainer::GetTabOrderList(std::vector<TWinControl*>& list) const {
    if (UsesDefaultTabOrder())
        return TcxControl::GetTabOrderList(list);
    const TForm* form = GetParentForm(this);
    if (form && InnerControl_ && form->ActiveControl() == InnerControl_ && CanFocus())
        std::replace(list.begin(), list.end(), static_cast<TWinControl*>(const_cast<TcxContainer*>(this)),
                     InnerControl_);
}

// Keys

bool TcxContainer::GoesToInnerControl(int msg) const {
    const bool key =
        msg == WM_KEYDOWN || msg == WM_KEYUP || msg == WM_CHAR || msg == CN_KEYDOWN || msg == CN_CHAR;
    return key && InnerControl_ && InnerControl_->HandleAllocated();
}

void TcxContainer::WndProc(TMessage& message) {
    const bool focuses = message.Msg == WM_SETFOCUS;
    if (focuses && !Visible())
        return;
    if ((focuses || message.Msg == WM_KILLFOCUS) && IsControlWindow(InnerControl_, message.Other))
        return HandFocusToInnerControl(); // the focus stays within the container: no events
    if (GoesToInnerControl(message.Msg))
        SendMessage(InnerControl_->Handle(), message);
    else
        TcxControl::WndProc(message);
}

void TcxContainer::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxControl::KeyDown(key, shift);
    if (guard.Fired() || key != VK_TAB || (shift & (ssCtrl | ssAlt)) || !Focused() || KeepsTabKey())
        return;
    key = 0;
    TForm* form = GetParentForm(this);
    form->SelectNext(form->ActiveControl(), !shift.testFlag(ssShift), /*checkTabStop*/ true);
}

// Mouse

void TcxContainer::WatchMouse() {
    if (!IsContainerDestroying())
        StartMouseLeaveWatch(this, GetVisibleBounds(), this);
}

void TcxContainer::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::MouseDown(button, shift, x, y); },
        [&] {
            RecalcAndRepaint({x, y}, ContainerButtonOf(button), shift, /*mouseInside*/ true);
        });
}

void TcxContainer::MouseMove(TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::MouseMove(shift, x, y); },
        [&] {
            RecalcAndRepaint({x, y}, ccmbNone, shift, /*mouseInside*/ true);
        },
        [&] { WatchMouse(); });
}

void TcxContainer::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TcxControl::MouseUp(button, shift, x, y); },
        [&] {
            RecalcAndRepaint({x, y}, ContainerButtonOf(button), shift, /*mouseInside*/ true);
        });
}

void TcxContainer::PointerEntered(TControl* control) {
    WhileAlive(
        this, [&] { TcxControl::PointerEntered(control); }, [&] { RefreshState(/*mouseInside*/ true); },
        [&] { WatchMouse(); });
}

void TcxContainer::PointerLeft(TControl* control) {
    StopMouseLeaveWatch(this);
    WhileAlive(
        this, [&] { TcxControl::PointerLeft(control); }, [&] { RefreshState(/*mouseInside*/ true); });
}

void TcxContainer::MouseLeft() {
    StopMouseLeaveWatch(this);
    PointerLeftBounds();
}

void TcxContainer::PointerLeftBounds() {
    PointerLeft(nullptr);
}

void TcxContainer::SetDragMode(TDragMode mode) {
    TcxControl::SetDragMode(mode);
    if (InnerControl_)
        InnerControl_->SetDragMode(mode);
}

void TcxContainer::WMSetCursor(TMessage& message) {
    const bool onFrame = InnerControl_ && !ViewInfo_->InnerRect.Contains(ScreenToClient(message.Point));
    if (!onFrame || Screen().Cursor() != crDefault)
        return TcxControl::WMSetCursor(message);
    ShowCursorShape(crArrow);
    message.Result = 1;
}

void TcxContainer::DoContextPopup(TPoint point, bool& handled) {
    const bool fromKeyboard = point == TPoint{-1, -1};
    handled = PopupMenuLock > 0 || !(fromKeyboard || ViewInfo_->InnerRect.Contains(point));
    if (!handled)
        TcxControl::DoContextPopup(point, handled);
}
