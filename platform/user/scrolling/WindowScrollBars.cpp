#include "WindowScrollBars.h"

#include "Canvas.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "WindowPainting.h"
#include "WindowScrollBarParts.h"

#include <memory>

namespace {

// The bar that the mouse holds. There is one mouse.
struct THeldBar {
    HWND Window = NoWindow;
    TWindowBar Bar = SB_VERT;
    std::shared_ptr<TScrollBarMouse> Mouse;
};

THeldBar& Held() {
    static THeldBar held;
    return held;
}

bool IsHeld(const TWindow& window, TWindowBar bar) {
    return Held().Mouse && Held().Window == window.Number && Held().Bar == bar;
}

TRect BarRect(const TWindow& window, TWindowBar bar) { // in the client area's coordinates
    const TRect client = window.ClientRect();
    const int size = Metrics().ScrollBarSize;
    return bar == SB_VERT ? TRect{client.Right, 0, client.Right + size, client.Bottom}
                          : TRect{0, client.Bottom, client.Right, client.Bottom + size};
}

TScrollBarLayout LayoutOf(const TWindow& window, TWindowBar bar) {
    TScrollRange range = window.Bars[bar].Range;
    if (IsHeld(window, bar) && Held().Mouse->Held() == TScrollBarPart::Thumb)
        range.Pos = Held().Mouse->TrackPos();
    return {BarRect(window, bar), bar == SB_VERT, range};
}

void SendScroll(HWND window, TWindowBar bar, TScrollCode code, int pos) {
    TMessage message;
    message.Msg = bar == SB_VERT ? WM_VSCROLL : WM_HSCROLL;
    message.Value = code;
    message.Delta = pos;
    SendMessage(window, message);
    if (TWindow* scrolled = FindWindow(window))
        InvalidateFrame(*scrolled);
}

void SetShown(TWindow& window, TWindowBar bar, bool shown) {
    if (std::exchange(window.Bars[bar].Shown, shown) != shown)
        SetWindowPos(window.Number, NoWindow, {},
                     SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

} // namespace

void SetScrollInfo(HWND number, TWindowBar bar, const TScrollRange& range, bool disable) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    TWindowBarState& state = window->Bars[bar];
    const TWindowBarState old = state;
    state.Range = range;
    state.Range.Pos = int(std::clamp<qint64>(range.Pos, range.Min, range.LastPos()));
    state.Enabled = range.Scrolls();
    if (state.Range != old.Range || state.Enabled != old.Enabled)
        InvalidateFrame(*window);
    SetShown(*window, bar, range.Scrolls() || disable);
}

void ShowScrollBar(HWND number, TWindowBar bar, bool show) {
    if (TWindow* window = FindWindow(number))
        SetShown(*window, bar, show);
}

TScrollInfo GetScrollInfo(HWND number, TWindowBar bar) {
    TScrollInfo info;
    const TWindow* window = FindWindow(number);
    if (!window)
        return info;
    static_cast<TScrollRange&>(info) = window->Bars[bar].Range;
    info.TrackPos = IsHeld(*window, bar) ? Held().Mouse->TrackPos() : info.Pos;
    return info;
}

bool GetScrollBarInfo(HWND number, TWindowBar bar, TScrollBarInfo& info) {
    const TWindow* window = FindWindow(number);
    if (!window)
        return false;
    const TPoint corner = ClientToScreen(number, {0, 0});
    const TWindowBarState& state = window->Bars[bar];
    info.Rect = BarRect(*window, bar).Moved(corner.X, corner.Y);
    info.State = state.Enabled ? 0u : quint32(STATE_SYSTEM_UNAVAILABLE);
    if (!state.Shown)
        info.State |= STATE_SYSTEM_INVISIBLE;
    else if (!ShownWithParents(*window))
        info.State |= STATE_SYSTEM_OFFSCREEN;
    return true;
}

TInsets ScrollBarInsets(const TWindow& window) {
    const int size = Metrics().ScrollBarSize;
    return {0, 0, window.Bars[SB_VERT].Shown ? size : 0, window.Bars[SB_HORZ].Shown ? size : 0};
}

void PaintScrollBars(TWindow& window, TDeviceContext& context) {
    TCanvas canvas(context);
    const int state = context.Save();
    context.SetWindowOrigin({-window.Insets.Left, -window.Insets.Top});
    for (const TWindowBar bar : {SB_HORZ, SB_VERT})
        if (window.Bars[bar].Shown)
            DrawScrollBar(canvas, LayoutOf(window, bar), window.Bars[bar].Enabled,
                          IsHeld(window, bar) ? Held().Mouse->LooksPressed() : TScrollBarPart::None);
    if (window.Bars[SB_HORZ].Shown && window.Bars[SB_VERT].Shown) {
        const TRect below = BarRect(window, SB_HORZ);
        const TRect beside = BarRect(window, SB_VERT);
        canvas.Brush.SetColor(clBtnFace);
        canvas.FillRect({beside.Left, below.Top, beside.Right, below.Bottom});
    }
    context.Restore(state);
}

void PressScrollBar(TWindow& window, TPoint screenPoint) {
    const HWND number = window.Number;
    const TPoint point = ScreenToClient(number, screenPoint);
    for (const TWindowBar bar : {SB_HORZ, SB_VERT}) {
        const TWindowBarState& state = window.Bars[bar];
        if (!state.Shown || !state.Enabled || !BarRect(window, bar).Contains(point))
            continue;
        const auto layout = [number, bar] {
            const TWindow* held = FindWindow(number);
            return held ? LayoutOf(*held, bar) : TScrollBarLayout({}, true, {});
        };
        const auto mouse = std::make_shared<TScrollBarMouse>(
            layout, [=](TScrollCode code, int pos) { SendScroll(number, bar, code, pos); });
        SetCapture(number);
        Held() = {number, bar, mouse};
        InvalidateFrame(window);
        mouse->Press(point);
        return;
    }
}

bool ScrollBarTakesMouse(HWND window, const TMessage& message) {
    const auto mouse = Held().Mouse; // outlives what scrolling does
    if (!mouse || Held().Window != window)
        return false;
    if (message.Msg == WM_MOUSEMOVE) {
        mouse->Move(message.Point);
        if (TWindow* held = FindWindow(window))
            InvalidateFrame(*held);
    } else if (message.Msg == WM_LBUTTONUP) {
        ReleaseCapture();
    }
    return true;
}

void ReleaseScrollBar(HWND window) {
    if (!Held().Mouse || Held().Window != window)
        return;
    const auto mouse = std::exchange(Held(), {}).Mouse;
    mouse->Release();
}
