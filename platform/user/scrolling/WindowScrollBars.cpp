#include "WindowScrollBars.h"

#include "Input.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "WindowPainting.h"
#include "WindowScrollBarParts.h"

namespace {

void SendScroll(HWND window, TScrollBarKind bar, TScrollCode code, int position) {
    SendMessage(window,
                {.Msg = bar == sbVertical ? WM_VSCROLL : WM_HSCROLL, .Delta = position, .Value = code});
}

TWindowScrollBar& NeedBar(TWindow& window, TScrollBarKind kind) {
    auto& bar = window.ScrollBars[kind];
    if (bar)
        return *bar;
    bar = std::make_unique<TWindowScrollBar>(kind);
    const HWND number = window.Number;
    bar->Body.OnScroll = [=](TScrollCode code, int position) { SendScroll(number, kind, code, position); };
    bar->Body.OnInvalidate = [=] {
        if (TWindow* scrolled = FindWindow(number))
            InvalidateFrame(*scrolled);
    };
    return *bar;
}

bool Shown(const TWindow& window, TScrollBarKind kind) {
    return window.ScrollBars[kind] && window.ScrollBars[kind]->Shown;
}

TRect BarRect(const TWindow& window, TScrollBarKind kind) { // in the client area's coordinates
    const TRect client = window.ClientRect();
    const int size = Metrics().ScrollBarSize;
    return kind == sbVertical ? TRect{client.Right, 0, client.Right + size, client.Bottom}
                              : TRect{0, client.Bottom, client.Right, client.Bottom + size};
}

void SetShown(HWND number, TScrollBarKind kind, bool shown) {
    TWindow* window = FindWindow(number);
    if (window && std::exchange(NeedBar(*window, kind).Shown, shown) != shown)
        FrameChanged(number);
}

} // namespace

void SetScrollInfo(HWND number, TScrollBarKind kind, const TScrollRange& range, int position, bool disable) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    TScrollBarBody& body = NeedBar(*window, kind).Body;
    position = std::clamp(position, range.Min, range.LastPosition());
    if (body.Range != range || body.Position != position) {
        body.Range = range;
        body.Position = position;
        InvalidateFrame(*window);
    }
    SetShown(number, kind, range.CanScroll() || disable);
}

void ShowScrollBar(HWND window, TScrollBarKind kind, bool show) {
    SetShown(window, kind, show);
}

TScrollInfo GetScrollInfo(HWND number, TScrollBarKind kind) {
    const TWindow* window = FindWindow(number);
    if (!window || !window->ScrollBars[kind])
        return {};
    const TScrollBarBody& body = window->ScrollBars[kind]->Body;
    return {body.Range, body.Position, body.TrackPosition()};
}

bool GetScrollBarInfo(HWND number, TScrollBarKind kind, TScrollBarInfo& info) {
    const TWindow* window = FindWindow(number);
    if (!window)
        return false;
    const TPoint corner = ClientToScreen(number, {0, 0});
    info.Rect = BarRect(*window, kind).Moved(corner.X, corner.Y);
    info.State = GetScrollInfo(number, kind).Range.CanScroll() ? 0u : quint32(STATE_SYSTEM_UNAVAILABLE);
    if (!Shown(*window, kind))
        info.State |= STATE_SYSTEM_INVISIBLE;
    else if (!ShownWithParents(*window))
        info.State |= STATE_SYSTEM_OFFSCREEN;
    return true;
}

TInsets ScrollBarInsets(const TWindow& window) {
    const int size = Metrics().ScrollBarSize;
    return {0, 0, Shown(window, sbVertical) ? size : 0, Shown(window, sbHorizontal) ? size : 0};
}

void PaintScrollBars(TWindow& window, TDeviceContext& context) {
    TCanvas canvas(context);
    const int state = context.Save();
    context.SetWindowOrigin({-window.Insets.Left, -window.Insets.Top});
    for (const TScrollBarKind kind : {sbHorizontal, sbVertical}) {
        if (!Shown(window, kind))
            continue;
        window.ScrollBars[kind]->Body.Rect = BarRect(window, kind);
        window.ScrollBars[kind]->Body.Paint(canvas);
    }
    if (Shown(window, sbHorizontal) && Shown(window, sbVertical)) {
        const TRect below = BarRect(window, sbHorizontal);
        const TRect beside = BarRect(window, sbVertical);
        canvas.Brush.SetColor(clBtnFace);
        canvas.FillRect({beside.Left, below.Top, beside.Right, below.Bottom});
    }
    context.Restore(state);
}

void PressScrollBar(HWND number, TPoint screenPoint) {
    const TPoint point = ScreenToClient(number, screenPoint);
    for (const TScrollBarKind kind : {sbHorizontal, sbVertical}) {
        TWindow* window = FindWindow(number);
        if (!window || !Shown(*window, kind) || !BarRect(*window, kind).Contains(point))
            continue;
        SetCapture(number);
        window = FindWindow(number); // a handler of the lost capture may have destroyed it
        if (!window)
            return;
        TScrollBarBody& body = window->ScrollBars[kind]->Body;
        body.Rect = BarRect(*window, kind);
        body.Press(point);
        return;
    }
}

bool ScrollBarTakesMouse(HWND number, const TMessage& message) {
    TWindow* window = FindWindow(number);
    if (!window)
        return false;
    for (const auto& bar : window->ScrollBars) {
        if (!bar || !bar->Body.Pressed())
            continue;
        if (message.Msg == WM_LBUTTONUP)
            ReleaseCapture();
        else if (message.Msg == WM_MOUSEMOVE)
            bar->Body.MoveTo(message.Point);
        return true;
    }
    return false;
}

void ReleaseScrollBar(HWND number) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    for (const auto& bar : window->ScrollBars)
        if (bar && bar->Body.Pressed()) {
            bar->Body.Release();
            return;
        }
}
