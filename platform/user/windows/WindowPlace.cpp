#include "Focus.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "WindowNode.h"
#include "WindowPainting.h"
#include "WindowScrollBarParts.h"

#include <algorithm>

void AskInsets(HWND number) {
    TWindow* window = FindWindow(number);
    window->Frame = window->TopLevel() ? FrameInsets(window->Params, !window->MenuBar.empty()) : TInsets();
    TInsets insets = ScrollBarInsets(*window);
    SendMessage(number, {.Msg = WM_NCCALCSIZE, .Insets = &insets});
    window = FindWindow(number);
    if (window)
        window->Insets = insets;
}

namespace {

bool Restack(TWindow& window, HWND insertAfter) {
    if (window.TopLevel()) {
        const bool onTop = window.Params.StayOnTop;
        window.Params.StayOnTop |= insertAfter == HWND_TOPMOST;
        insertAfter == HWND_BOTTOM ? LowerTopLevel(window) : RaiseTopLevel(window);
        if (window.Params.StayOnTop != onTop)
            Desktop().WindowChanged(window.Number);
        return false;
    }
    TChildWindows& siblings = window.Parent->Children;
    if (insertAfter == HWND_BOTTOM)
        return siblings.PutBehind(window, siblings.InOrder().front());
    const TWindow* other = FindWindow(insertAfter);
    return siblings.PutBehind(window, other && other->Parent == window.Parent ? other : nullptr);
}

void SendPosition(HWND number, int msg, TWindowPosition& position) {
    SendMessage(number, {.Msg = msg, .Position = &position});
}

void SendMoveAndSize(HWND number, bool moved, bool sized) {
    const TWindow* window = FindWindow(number);
    if (window && moved)
        SendMessage(number, {.Msg = WM_MOVE, .Point = window->Params.Bounds.TopLeft()});
    window = FindWindow(number);
    if (window && sized)
        SendMessage(number, {.Msg = WM_SIZE, .Size = window->ClientRect().Size(), .Value = window->State});
}

// The part of the client area that is painted: without what its window's region cuts off, but for a top-level
// window, whose picture is whole.
QRegion ClientShape(const TWindow& window) {
    if (window.TopLevel())
        return QRect(window.ClientRect());
    const TPoint origin = window.ClientOrigin();
    return window.Shape().translated(-origin.X, -origin.Y) & window.ClientRect();
}

// Where the client area begins in the picture that it is drawn on. When that changes, all of the window is
// painted anew. A top-level window that moves takes its picture along.
TPoint OriginInPicture(const TWindow& window) {
    return window.TopLevel() ? TPoint{window.Insets.Left, window.Insets.Top} : window.ClientOrigin();
}

// A window before its place changed.
struct TOldPlace {
    explicit TOldPlace(const TWindow& window)
        : Bounds(window.Params.Bounds), Shape(window.Shape()), Client(ClientShape(window)),
          ClientSize(window.ClientRect().Size()), Origin(OriginInPicture(window)),
          Visible(window.Params.Visible) {}

    TRect Bounds;
    QRegion Shape;
    QRegion Client;
    TSize ClientSize;
    TPoint Origin;
    bool Visible;
};

void InvalidateChanged(TWindow& window, const TOldPlace& old, bool restacked) {
    const bool appears = window.Params.Visible != old.Visible;
    if (!window.Params.Visible && !appears)
        return;
    if (!window.TopLevel() && (appears || restacked)) {
        InvalidateAll(*window.Parent, old.Shape | window.Shape());
        return;
    }
    if (!window.TopLevel())
        InvalidateAll(*window.Parent, old.Shape - window.Shape());
    if (appears || OriginInPicture(window) != old.Origin) {
        InvalidateAll(window);
        return;
    }
    // It grew or shrank in place: its own area changes, but of its children only what has come into sight.
    Invalidate(window.Number);
    InvalidateFrame(window);
    InvalidateAll(window, ClientShape(window) - old.Client);
}

void TellDesktop(const TWindow& window, const TOldPlace& old, bool placed) {
    if (!window.TopLevel())
        return;
    if (placed)
        Desktop().WindowPlaced(window.Number);
    if (window.Params.Visible != old.Visible)
        Desktop().WindowChanged(window.Number);
}

// A top-level window has a picture of its own, which costs memory: it need not be larger than all monitors
// together, though on a small one it keeps the size that it was designed with.
TSize LargestTopLevel() {
    constexpr int LargestDesign = 4096;
    TRect all{0, 0, LargestDesign, LargestDesign};
    for (const TMonitor& monitor : Metrics().Monitors)
        all = all.United(monitor.Bounds);
    return all.Size();
}

// What a change asks for, without the parts that its flags leave out.
TRect AskedBounds(const TRect& now, const TRect& bounds, quint32 flags) {
    const TPoint corner = flags & SWP_NOMOVE ? now.TopLeft() : bounds.TopLeft();
    const TSize size = flags & SWP_NOSIZE ? now.Size() : bounds.Size();
    return TRect::Bounds(corner.X, corner.Y, size.Width, size.Height);
}

// Who changes the place. The desktop isn't told of its own changes.
enum class TOrigin { Program, Desktop };

void ChangePlace(HWND number, HWND insertAfter, const TRect& bounds, quint32 flags, TOrigin origin,
                 TSizeState state) {
    const TRect asked = AskedBounds(GetWindowBounds(number), bounds, flags);
    const bool topLevel = GetParent(number) == NoWindow;
    TWindowPosition position{PossibleBounds(asked, topLevel), insertAfter, flags};
    SendPosition(number, WM_WINDOWPOSCHANGING, position);
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    position.Bounds = PossibleBounds(position.Bounds, window->TopLevel());

    const TOldPlace old(*window);
    const bool moved = position.Bounds.TopLeft() != old.Bounds.TopLeft();
    const bool resized = position.Bounds.Size() != old.Bounds.Size();
    const bool newState = std::exchange(window->State, state) != state;
    const bool newInsets = resized || (position.Flags & SWP_FRAMECHANGED);
    window->Params.Bounds = position.Bounds;
    if (window->Parent)
        window->Parent->Children.Moved(*window);
    const bool restacked = !(position.Flags & SWP_NOZORDER) && Restack(*window, position.InsertAfter);
    if (position.Flags & (SWP_SHOWWINDOW | SWP_HIDEWINDOW))
        window->Params.Visible = position.Flags & SWP_SHOWWINDOW;

    const bool refused = origin == TOrigin::Desktop && position.Bounds != asked;
    const bool placed = moved || newInsets || newState;
    if (!placed && !restacked && !refused && window->Params.Visible == old.Visible)
        return;
    if (newInsets)
        AskInsets(number);
    window = FindWindow(number);
    if (!window)
        return;
    GeometryChanged(*window);
    if (window->TopLevel())
        ResizeSurface(*window);
    TellDesktop(*window, old, refused || (placed && origin == TOrigin::Program));
    if (!window->TopLevel() || newInsets || window->Params.Visible != old.Visible)
        InvalidateChanged(*window, old, restacked);
    if (old.Visible && !window->Params.Visible)
        WindowUnavailable(number);

    SendPosition(number, WM_WINDOWPOSCHANGED, position);
    window = FindWindow(number);
    if (window)
        SendMoveAndSize(number, moved, newState || window->ClientRect().Size() != old.ClientSize);
}

TWindow* ChildAt(TWindow& window, TPoint point) { // in the client area
    if (!window.ClientRect().Contains(point))
        return &window;
    TWindow* front = nullptr;
    for (TWindow* child : window.Children.Touching(TRect::Bounds(point.X, point.Y, 1, 1)))
        if (child->Params.Visible && child->Shape().contains(point) &&
            (!front || child->Order > front->Order))
            front = child;
    return front && front->Params.Enabled ? ChildAt(*front, point - front->ClientOrigin()) : &window;
}

bool CoversPoint(const TWindow& topLevel, TPoint screenPoint) {
    return topLevel.Params.Visible && !topLevel.Params.MouseTransparent && topLevel.State != SIZE_MINIMIZED &&
           topLevel.Shape().contains(screenPoint);
}

TPoint ClientCorner(HWND number) { // on the screen
    TPoint corner;
    for (const TWindow* window = FindWindow(number); window; window = window->Parent)
        corner = corner + window->ClientOrigin();
    return corner;
}

} // namespace

TRect PossibleBounds(const TRect& bounds, bool topLevel) {
    TSize size{std::max(bounds.Width(), 0), std::max(bounds.Height(), 0)};
    if (topLevel) {
        const TSize largest = LargestTopLevel();
        size = {std::min(size.Width, largest.Width), std::min(size.Height, largest.Height)};
    }
    return TRect::Bounds(bounds.Left, bounds.Top, size.Width, size.Height);
}

void SetWindowPos(HWND number, HWND insertAfter, const TRect& bounds, quint32 flags) {
    ChangePlace(number, insertAfter, bounds, flags, TOrigin::Program, WindowState(number));
    const TWindow* window = FindWindow(number);
    if (window && window->TopLevel() && window->Params.Visible && !window->Params.NoActivate &&
        !(flags & (SWP_NOACTIVATE | SWP_HIDEWINDOW)))
        SetActiveWindow(number);
}

void FrameChanged(HWND window) {
    SetWindowPos(window, NoWindow, {},
                 SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

void ShowWindow(HWND number, TShowState show) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    TSizeState state = window->State;
    if (show == TShowState::Minimize)
        state = SIZE_MINIMIZED;
    else if (show == TShowState::Maximize)
        state = SIZE_MAXIMIZED;
    else if (show == TShowState::Restore || show == TShowState::ShowNoActivate)
        state = SIZE_RESTORED;
    TRect bounds = window->Params.Bounds;
    if (window->State == SIZE_RESTORED)
        window->RestoredBounds = bounds;
    if (state != window->State && state != SIZE_MINIMIZED)
        bounds =
            state == SIZE_MAXIMIZED ? MonitorFromPoint(bounds.TopLeft()).WorkArea : window->RestoredBounds;

    const bool visible = show != TShowState::Hide;
    const bool activates = visible && show != TShowState::ShowNoActivate && show != TShowState::Minimize &&
                           !window->Params.NoActivate;
    window->Params.ShownInactive = !activates;
    if (window->Params.Visible != visible)
        SendMessage(number, {.Msg = WM_SHOWWINDOW, .Flag = visible});
    ChangePlace(number, NoWindow, bounds,
                SWP_NOZORDER | SWP_NOACTIVATE | (visible ? SWP_SHOWWINDOW : SWP_HIDEWINDOW), TOrigin::Program,
                state);

    window = FindWindow(number);
    if (window && window->TopLevel() && activates)
        SetActiveWindow(number);
}

void WindowMovedByDesktop(HWND number, const TRect& surfaceRect, TSizeState state) {
    TWindow* window = FindWindow(number);
    if (!window || !window->TopLevel())
        return;
    if (window->State == SIZE_RESTORED)
        window->RestoredBounds = window->Params.Bounds;
    const TInsets& frame = window->Frame;
    const TRect bounds{surfaceRect.Left - frame.Left, surfaceRect.Top - frame.Top,
                       surfaceRect.Right + frame.Right, surfaceRect.Bottom + frame.Bottom};
    const quint32 inPlace = state == SIZE_MINIMIZED ? SWP_NOMOVE | SWP_NOSIZE : 0;
    ChangePlace(number, NoWindow, bounds, SWP_NOZORDER | SWP_NOACTIVATE | inPlace, TOrigin::Desktop, state);
}

TRect GetWindowBounds(HWND window) {
    return WindowParams(window).Bounds;
}

TRect GetWindowRect(HWND window) {
    const TPoint parent = ClientCorner(GetParent(window));
    return GetWindowBounds(window).Moved(parent.X, parent.Y);
}

TRect GetClientRect(HWND window) {
    const TWindow* found = FindWindow(window);
    return found ? found->ClientRect() : TRect();
}

TRect SurfaceRect(HWND topLevel) {
    const TWindow* window = FindWindow(topLevel);
    if (!window)
        return {};
    const TRect& bounds = window->Params.Bounds;
    const TInsets& frame = window->Frame;
    const TPoint corner{bounds.Left + frame.Left, bounds.Top + frame.Top};
    return {corner.X, corner.Y, std::max(bounds.Right - frame.Right, corner.X),
            std::max(bounds.Bottom - frame.Bottom, corner.Y)};
}

TPoint ClientToScreen(HWND window, TPoint point) {
    return ClientCorner(window) + point;
}

TPoint ScreenToClient(HWND window, TPoint point) {
    return point - ClientCorner(window);
}

TPoint MapWindowPoint(HWND from, HWND to, TPoint point) {
    return ScreenToClient(to, ClientToScreen(from, point));
}

TWindow* WindowAt(TPoint screenPoint, HWND preferred) {
    TWindow* topLevel = FindWindow(preferred);
    if (!topLevel || !topLevel->TopLevel() || !CoversPoint(*topLevel, screenPoint)) {
        const auto& all = TopLevelWindows();
        const auto found =
            std::find_if(all.rbegin(), all.rend(), [=](TWindow* w) { return CoversPoint(*w, screenPoint); });
        topLevel = found == all.rend() ? nullptr : *found;
    }
    if (!topLevel || !topLevel->Params.Enabled)
        return nullptr;
    return ChildAt(*topLevel, screenPoint - topLevel->ClientOrigin());
}

HWND WindowFromPoint(TPoint screenPoint) {
    const TWindow* window = WindowAt(screenPoint, NoWindow);
    return window ? window->Number : NoWindow;
}

HWND ChildWindowFromPoint(HWND parent, TPoint point) {
    TWindow* window = FindWindow(parent);
    return window ? ChildAt(*window, point)->Number : NoWindow;
}
