#include "Cursors.h"
#include "Focus.h"
#include "Guards.h"
#include "Input.h"
#include "InputQueue.h"
#include "InputState.h"
#include "Metrics.h"
#include "WindowScrollBarParts.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

namespace {

struct TPress {
    HWND Window = NoWindow;
    int Button = -1;
    TPoint Screen;
    qint64 Time = 0;
    bool IsDelivered = false; // else a loop has dropped it
};

struct TMouse {
    HWND Capture = NoWindow;
    HWND Hovered = NoWindow; // the window that got the last move
    TPoint Pointer;
    bool PointerOutside = true; // of our windows, or nothing is known of it yet
    TShiftState Buttons;
    TShiftState Forgotten; // pressed buttons whose release no window is to get
    TPress LastPress;
    bool IsSecondPress = false; // in whichever window the first one was
};

TMouse& MouseState() {
    static TMouse state;
    return state;
}

struct TButton {
    TShiftFlag Flag;
    int Down, Up, DoubleClick;
};
const TButton& Button(TMouseButton button) {
    static constexpr TButton buttons[] = {{ssLeft, WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK},
                                          {ssRight, WM_RBUTTONDOWN, WM_RBUTTONUP, WM_RBUTTONDBLCLK},
                                          {ssMiddle, WM_MBUTTONDOWN, WM_MBUTTONUP, WM_MBUTTONDBLCLK}};
    return buttons[button];
}

TShiftState ButtonsAfter(const TMouseInput& input) {
    TShiftState buttons = MouseState().Buttons;
    if (input.Kind == TMouseInput::TKind::Press || input.Kind == TMouseInput::TKind::Release)
        buttons.setFlag(Button(input.Button).Flag, input.Kind == TMouseInput::TKind::Press);
    return buttons;
}

bool FollowsAtOnce(const TPress& press) {
    const TPress& last = MouseState().LastPress;
    const int distance = Metrics().DoubleClickDistance;
    return last.IsDelivered && last.Button == press.Button &&
           press.Time - last.Time <= Metrics().DoubleClickTime &&
           std::abs(press.Screen.X - last.Screen.X) <= distance &&
           std::abs(press.Screen.Y - last.Screen.Y) <= distance;
}

int MessageNumber(const TMouseInput& input, const TPress& press, bool inClientArea) {
    switch (input.Kind) {
    case TMouseInput::TKind::Press:
        if (!inClientArea)
            return input.Button == mbLeft ? WM_NCLBUTTONDOWN : WM_NULL;
        return FollowsAtOnce(press) && MouseState().LastPress.Window == press.Window
                   ? Button(input.Button).DoubleClick
                   : Button(input.Button).Down;
    case TMouseInput::TKind::Release:
        return inClientArea ? Button(input.Button).Up : WM_NULL;
    case TMouseInput::TKind::Wheel:
        return WM_MOUSEWHEEL;
    default:
        return inClientArea ? WM_MOUSEMOVE : WM_NCMOUSEMOVE;
    }
}

// Offers a message to a window and its parents, until one takes it. No window is asked twice.
class TOffer {
public:
    explicit TOffer(TMessage& message) : Message_(message) {}

    bool IsTakenAbove(HWND window) {
        for (; window != NoWindow && !std::ranges::count(Asked_, window); window = GetParent(window)) {
            Asked_.push_back(window);
            Message_.Result = 0;
            if (SendMessage(window, Message_) != 0)
                return true;
        }
        return false;
    }

private:
    TMessage& Message_;
    std::vector<HWND> Asked_;
};

void SendSetCursor(HWND window) {
    TMessage message{.Msg = WM_SETCURSOR, .Point = MouseState().Pointer, .Other = window};
    if (!TOffer(message).IsTakenAbove(window))
        ShowCursorShape(crArrow);
}

// A list that has dropped down, or another popup that leaves the focus to its owner.
const TWindow* OpenPopup() {
    const auto& all = TopLevelWindows();
    const auto popup = std::find_if(all.rbegin(), all.rend(), [](const TWindow* window) {
        return window->Params.Visible && window->Params.NoActivate && !window->Params.MouseTransparent;
    });
    return popup == all.rend() ? nullptr : *popup;
}

// The wheel turns what an open popup holds, wherever the pointer is.
TWindow* WheelReceiver(const TMouseInput& input) {
    TWindow* under = WindowAt(input.Screen, input.TopLevel);
    if (const TWindow* popup = OpenPopup(); popup && !(under && &under->Top() == popup)) {
        const TRect& bounds = popup->Params.Bounds;
        return WindowAt({(bounds.Left + bounds.Right) / 2, (bounds.Top + bounds.Bottom) / 2}, popup->Number);
    }
    return under ? under : FindWindow(GetFocus());
}

TWindow* Receiver(const TMouseInput& input) {
    if (TWindow* captor = FindWindow(MouseState().Capture))
        return captor;
    if (input.Kind == TMouseInput::TKind::Leave)
        return nullptr;
    return input.Kind == TMouseInput::TKind::Wheel ? WheelReceiver(input)
                                                   : WindowAt(input.Screen, input.TopLevel);
}

void DeliverWheel(HWND window, TMessage& message) {
    TOffer offer(message);
    if (offer.IsTakenAbove(window) || OpenPopup())
        return;
    const TWindow* under = WindowAt(message.Point, NoWindow); // not `window` when the mouse is captured
    if (!under || !offer.IsTakenAbove(under->Number))
        offer.IsTakenAbove(GetFocus());
}

} // namespace

bool MakeMouseMessage(const TMouseInput& input, qint64 time, TQueuedMessage& queued) {
    if (input.Kind == TMouseInput::TKind::Release && (MouseState().Forgotten & Button(input.Button).Flag))
        return false;
    const TWindow* target = Receiver(input);
    TMessage& message = queued.Message;
    message = {};
    message.Shift = input.Modifiers | ButtonsAfter(input);
    message.Delta = input.Delta;
    message.Point = input.Screen;
    if (!target) {
        queued.Window = MouseState().Hovered;
        message.Msg = WM_MOUSELEAVE;
        return IsWindow(queued.Window) &&
               (input.Kind == TMouseInput::TKind::Move || input.Kind == TMouseInput::TKind::Leave);
    }
    if (input.Kind == TMouseInput::TKind::Leave)
        return false; // the capture window keeps the mouse
    queued.Window = target->Number;
    const TPoint point = ScreenToClient(target->Number, input.Screen);
    const bool inClientArea = target->Number == MouseState().Capture || target->ClientRect().Contains(point);
    message.Msg = MessageNumber(input, {target->Number, input.Button, input.Screen, time}, inClientArea);
    if (IsMouseMessage(message.Msg) && message.Msg != WM_MOUSEWHEEL)
        message.Point = point;
    return message.Msg != WM_NULL;
}

void MouseInputTaken(const TMouseInput& input, qint64 time, const TQueuedMessage& queued) {
    TMouse& state = MouseState();
    const int msg = queued.Message.Msg;
    state.Buttons = ButtonsAfter(input);
    if (input.Kind == TMouseInput::TKind::Press || input.Kind == TMouseInput::TKind::Release)
        state.Forgotten.setFlag(Button(input.Button).Flag, false);
    SetModifiers(input.Modifiers);
    state.PointerOutside = input.Kind == TMouseInput::TKind::Leave;
    if (!state.PointerOutside)
        state.Pointer = input.Screen;
    if (input.Kind == TMouseInput::TKind::Wheel)
        state.LastPress = {}; // something else lies under the pointer now
    if (input.Kind == TMouseInput::TKind::Press) {
        const TPress press{queued.Window, input.Button, input.Screen, time};
        state.IsSecondPress = FollowsAtOnce(press);
        const bool second = msg == Button(input.Button).DoubleClick; // a third press is a first one again
        state.LastPress = second ? TPress() : press;
    }
    if (msg == WM_MOUSEMOVE || msg == WM_NCMOUSEMOVE)
        state.Hovered = queued.Window;
    else if (msg == WM_MOUSELEAVE)
        state.Hovered = NoWindow;
}

// The press is for what the user saw, so the window notes that before hooks and handlers of its activation
// may change it. Then it becomes active, whatever the hooks make of the press: the desktop shows it as
// active. False: the window doesn't get the press.
static bool BeginPress(HWND window, TMessage& press) {
    MouseState().LastPress.IsDelivered = true;
    const HWND topLevel = TopLevelWindow(window);
    const TShiftState buttons = PressedButtons();
    bool discarded = false;
    const auto announce = [&] {
        SendMessage(window, {.Msg = WM_MOUSEACTIVATE, .Point = press.Point, .Value = press.Msg});
        discarded = HooksDiscard(THookPoint::BeforeMouse, window, press);
    };
    InAnyCase(announce, [=] {
        if (topLevel != GetActiveWindow() && !WindowParams(topLevel).NoActivate)
            ActivatedByDesktop(topLevel);
    });
    // A handler may have shown a dialog in which the button was released, or hidden or disabled the window.
    const TWindow* pressed = FindWindow(window);
    return !discarded && PressedButtons() == buttons && pressed && ShownWithParents(*pressed) &&
           EnabledWithParents(*pressed);
}

void DeliverMouse(HWND window, TMessage& message) {
    if (IsMousePress(message.Msg) ? !BeginPress(window, message)
                                  : HooksDiscard(THookPoint::BeforeMouse, window, message))
        return;
    if (message.Msg == WM_MOUSEWHEEL)
        return DeliverWheel(window, message);
    if ((message.Msg == WM_MOUSEMOVE || message.Msg == WM_NCMOUSEMOVE) && MouseState().Capture == NoWindow)
        SendSetCursor(window);
    if (!ScrollBarTakesMouse(window, message))
        SendMessage(window, message);
}

void ForgetMouseWindow(HWND window) {
    TMouse& state = MouseState();
    for (HWND* holder : {&state.Capture, &state.Hovered, &state.LastPress.Window})
        if (*holder == window)
            *holder = NoWindow;
}

void SetCapture(HWND window) {
    if (window != NoWindow && !IsWindow(window))
        return;
    const HWND loser = std::exchange(MouseState().Capture, window);
    if (loser == NoWindow || loser == window)
        return;
    SendMessage(loser, {.Msg = WM_CAPTURECHANGED, .Other = window});
    ReleaseScrollBar(loser);
}

HWND GetCapture() {
    return MouseState().Capture;
}

void ReleaseCapture() {
    SetCapture(NoWindow);
}

void CancelCapture() {
    const HWND window = MouseState().Capture;
    if (window == NoWindow)
        return;
    const auto release = [=] {
        if (MouseState().Capture == window)
            ReleaseCapture();
    };
    InAnyCase([=] { SendMessage(window, WM_CANCELMODE); }, release);
}

bool IsSecondPress() {
    return MouseState().IsSecondPress;
}

TPoint GetCursorPos() {
    return MouseState().PointerOutside ? Desktop().PointerPlace() : MouseState().Pointer;
}

void ResetMouse() {
    MouseState() = {};
}

void ForgetPressedButtons() {
    MouseState().Forgotten |= std::exchange(MouseState().Buttons, {});
}

TShiftState PressedButtons() {
    return MouseState().Buttons;
}
