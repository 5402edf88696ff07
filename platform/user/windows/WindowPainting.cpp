#include "WindowPainting.h"

#include "MessageQueue.h"

#include <algorithm>
#include <exception>
#include <span>
#include <unordered_map>

namespace {

// A region that many small changes have torn to pieces costs more than painting a little more.
constexpr int ManyRects = 100;

void Add(QRegion& region, const QRegion& part) {
    region += part;
    if (region.rectCount() > ManyRects)
        region = region.boundingRect();
}

TPoint PlaceOnSurface(const TWindow& window) { // of the client area's (0, 0)
    if (window.TopLevel())
        return {window.Insets.Left, window.Insets.Top};
    return PlaceOnSurface(*window.Parent) + window.ClientOrigin();
}

// Joins halves with halves, so that large regions aren't copied for each single part.
QRegion Join(std::span<const QRegion> parts) {
    if (parts.size() <= 1)
        return parts.empty() ? QRegion() : parts.front();
    const size_t half = parts.size() / 2;
    return Join(parts.first(half)) + Join(parts.subspan(half));
}

// What the children of a window cover of an area; with `behind`, only those in front of that child.
QRegion CoveredByChildren(const TWindow& parent, const QRect& area, const TWindow* behind = nullptr) {
    std::vector<QRegion> shapes;
    for (const TWindow* child : parent.Children.Touching(TRect::From(area)))
        if (child->Params.Visible && (!behind || child->Order > behind->Order))
            shapes.push_back(child->Shape());
    return Join(shapes);
}

void FindRegions(TWindow& window) {
    const quint64 version = window.Top().GeometryVersion;
    if (window.RegionsVersion == version)
        return;
    window.RegionsVersion = version;
    window.WholeRegion = QRegion();
    window.ClientRegion.reset();
    if (!window.Params.Visible || !window.Redraw)
        return;

    const TPoint place = PlaceOnSurface(window);
    if (window.TopLevel()) {
        window.WholeRegion = QRect(window.EdgeRect()).translated(place);
    } else {
        TWindow& parent = *window.Parent;
        FindRegions(parent);
        const TPoint parentPlace = PlaceOnSurface(parent);
        const QRect inside = parent.WholeRegion.boundingRect().translated(-parentPlace.X, -parentPlace.Y) &
                             QRect(parent.ClientRect()) & window.Params.Bounds;
        if (inside.isEmpty())
            return;
        const QRegion shown = (window.Shape() & inside) - CoveredByChildren(parent, inside, &window);
        window.WholeRegion = shown.translated(parentPlace) & parent.WholeRegion;
    }
}

// What is seen of a part of the client area, in its own coordinates. A small part costs less than all.
QRegion SeenPart(TWindow& window, const QRegion& part) {
    FindRegions(window);
    const TPoint place = PlaceOnSurface(window);
    const QRect client = window.ClientRect();
    const QRegion whole = window.WholeRegion.translated(-place.X, -place.Y) & client;
    const bool all = part.boundingRect().contains(client);
    if (!window.ClientRegion && !all) {
        const QRegion open = whole & part;
        return open - CoveredByChildren(window, open.boundingRect());
    }
    if (!window.ClientRegion)
        window.ClientRegion = whole - CoveredByChildren(window, whole.boundingRect());
    return *window.ClientRegion & part;
}

QRegion VisibleRegion(TWindow& window) {
    return SeenPart(window, QRect(window.ClientRect()));
}

bool Paintable(const TWindow& window) {
    for (const TWindow* w = &window; w; w = w->Parent)
        if (!w->Params.Visible || !w->Redraw)
            return false;
    return true;
}

void SetWaiting(TWindow& window) {
    if (!std::exchange(window.PaintWaiting, true) && window.Parent)
        window.Parent->WaitingChildren.push_back(window.Number);
}

void MarkWaiting(TWindow& window) {
    for (TWindow* w = &window; w; w = w->Parent)
        SetWaiting(*w);
}

void AddAll(TWindow& window, const QRegion& region) {
    const QRect edges = window.EdgeRect();
    const QRect area = region.boundingRect() & edges;
    if (area.isEmpty())
        return;
    const QRect client = window.ClientRect();
    Add(window.UpdateRegion, region & client);
    window.EraseWaiting = true;
    window.FrameWaiting |= !client.contains(area);
    SetWaiting(window);
    for (TWindow* child : window.Children.Touching(TRect::From(area)))
        if (child->Params.Visible) {
            const TPoint origin = child->ClientOrigin();
            AddAll(*child, region.translated(-origin.X, -origin.Y));
        }
}

// Collects the windows to paint, parents before children, back to front. None counts as waiting afterwards.
void CollectWaiting(TWindow& window, std::vector<HWND>& waiting) {
    if (!std::exchange(window.PaintWaiting, false))
        return;
    const bool paintable = window.Params.Visible && window.Redraw;
    if (paintable && (!window.UpdateRegion.isEmpty() || window.FrameWaiting))
        waiting.push_back(window.Number);
    std::vector<TWindow*> children;
    for (const HWND number : std::exchange(window.WaitingChildren, {}))
        if (TWindow* child = FindWindow(number); child && child->Parent == &window)
            children.push_back(child);
    std::ranges::sort(children, {}, &TWindow::Order);
    for (TWindow* child : children)
        CollectWaiting(*child, waiting);
}

void PaintFrame(TWindow& window) {
    window.FrameWaiting = false;
    if (window.Insets == TInsets())
        return;
    FindRegions(window);
    const auto surface = window.Top().Surface; // outlives the window
    const TPoint place = PlaceOnSurface(window);
    const TPoint corner{place.X - window.Insets.Left, place.Y - window.Insets.Top};
    const QRegion frame = window.WholeRegion - QRect(window.ClientRect()).translated(place);
    TDeviceContext context(*surface, corner, frame.translated(-corner.X, -corner.Y));
    SendMessage(window.Number, {.Msg = WM_NCPAINT, .Context = &context});
}

// Sets the window's PaintContext while it handles a paint message.
class TPaintingScope {
public:
    TPaintingScope(TWindow& window, TDeviceContext& context)
        : Window_(window.Number), Outer_(std::exchange(window.PaintContext, &context)) {}
    ~TPaintingScope() {
        if (TWindow* window = FindWindow(Window_))
            window->PaintContext = Outer_;
    }
    TPaintingScope(const TPaintingScope&) = delete;
    TPaintingScope& operator=(const TPaintingScope&) = delete;

private:
    HWND Window_;
    TDeviceContext* Outer_;
};

void PaintWindow(HWND number) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    if (window->FrameWaiting)
        PaintFrame(*window);
    window = FindWindow(number);
    if (!window)
        return;
    const QRegion region = SeenPart(*window, std::exchange(window->UpdateRegion, {}));
    const bool erase = std::exchange(window->EraseWaiting, false);
    if (region.isEmpty())
        return;

    const auto surface = window->Top().Surface;
    TDeviceContext context(*surface, PlaceOnSurface(*window), region);
    const TPaintingScope painting(*window, context);
    if (erase)
        SendMessage(number, {.Msg = WM_ERASEBKGND, .Context = &context});
    SendMessage(number, {.Msg = WM_PAINT, .Context = &context});
}

void Present(TWindow& topLevel) {
    const QRegion touched = std::exchange(topLevel.Surface->Touched, {}) & topLevel.Surface->Area();
    if (topLevel.Params.Visible && !touched.isEmpty())
        Desktop().Present(topLevel.Number, touched);
}

// A context that was asked for outside of a paint message.
struct TWindowContext {
    std::shared_ptr<TSurface> Surface;
    quint64 Version = 0;
    TDeviceContext Context;
};

using TContexts = std::unordered_map<quint32, std::unique_ptr<TWindowContext>>;

// One set for each message being handled, the innermost last; the first is for calls outside of any message.
std::vector<TContexts>& ContextsOfMessages() {
    static std::vector<TContexts> contexts(1);
    return contexts;
}

} // namespace

void GeometryChanged(TWindow& window) {
    static quint64 last = 0; // of any window, for a window may move from one top-level window to another
    window.Top().GeometryVersion = ++last;
}

void ResizeSurface(TWindow& topLevel) {
    const TRect edges = topLevel.EdgeRect();
    TSurface& surface = *topLevel.Surface;
    const int density = ScreenDensity();
    const QSize size = QSize(edges.Width(), edges.Height()) * density;
    if (surface.Image.size() == size && surface.Density == density)
        return;
    const QImage old = std::exchange(surface.Image, QImage(size, QImage::Format_RGB32));
    const QRect kept = std::exchange(surface.Density, density) == density ? old.rect() : QRect();
    for (int y = 0; y < surface.Image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(surface.Image.scanLine(y));
        const int count = y < kept.height() ? std::min(kept.width(), size.width()) : 0;
        if (count > 0)
            std::copy_n(reinterpret_cast<const QRgb*>(old.constScanLine(y)), count, row);
        std::fill(row + count, row + size.width(), 0xFFFFFFFF);
    }
}

void ChangeScreenDensity(int density) {
    if (density == ScreenDensity())
        return;
    SetScreenDensity(density);
    for (TWindow* window : TopLevelWindows()) {
        ResizeSurface(*window);
        InvalidateAll(*window);
    }
}

void Invalidate(HWND number, const TRect* rect, bool erase) {
    TWindow* window = FindWindow(number);
    if (!window || !Paintable(*window))
        return;
    const TRect client = window->ClientRect();
    const TRect area = rect ? rect->Intersected(client) : client;
    if (area.Empty())
        return;
    Add(window->UpdateRegion, QRect(area));
    window->EraseWaiting |= erase;
    MarkWaiting(*window);
}

void InvalidateAll(TWindow& window, const QRegion& region) {
    if (!Paintable(window) || region.isEmpty())
        return;
    AddAll(window, region);
    MarkWaiting(window);
}

void InvalidateAll(TWindow& window) {
    InvalidateAll(window, QRect(window.EdgeRect()));
}

void InvalidateFrame(TWindow& window) {
    if (window.Insets == TInsets() || !Paintable(window))
        return;
    window.FrameWaiting = true;
    MarkWaiting(window);
}

void SetRedraw(TWindow& window, bool redraw) {
    if (std::exchange(window.Redraw, redraw) == redraw)
        return;
    GeometryChanged(window);
    if (redraw)
        InvalidateAll(window);
}

void Validate(HWND number, const TRect* rect) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    if (rect)
        window->UpdateRegion -= QRect(*rect);
    else
        window->UpdateRegion = QRegion();
}

QRegion UpdateRegion(HWND number) {
    TWindow* window = FindWindow(number);
    return window ? SeenPart(*window, window->UpdateRegion) : QRegion();
}

void UpdateWindow(HWND number) {
    TWindow* window = FindWindow(number);
    if (!window || !Paintable(*window))
        return;
    std::vector<HWND> waiting;
    CollectWaiting(*window, waiting);
    for (size_t i = 0; i < waiting.size(); ++i) {
        try {
            PaintWindow(waiting[i]);
        } catch (...) { // the rest goes on waiting
            for (; i < waiting.size(); ++i)
                if (TWindow* left = FindWindow(waiting[i]))
                    MarkWaiting(*left);
            throw;
        }
    }
    if (TWindow* painted = FindWindow(number))
        Present(painted->Top());
}

QRegion ShownOnSurface(TWindow& window, const TRect& rect) {
    return SeenPart(window, QRect(rect)).translated(PlaceOnSurface(window));
}

void TouchClientArea(TWindow& window, const TRect& rect) {
    window.Top().Surface->Touched += ShownOnSurface(window, rect);
}

HWND NextWindowToPaint(const std::function<bool(HWND)>& wanted) {
    const auto& all = TopLevelWindows();
    const auto next = std::ranges::find_if(all, [&](const TWindow* window) {
        return window->PaintWaiting && window->Params.Visible && wanted(window->Number);
    });
    return next == all.end() ? NoWindow : (*next)->Number;
}

void PaintWaitingWindows(HWND topLevel) {
    TWindow* window = FindWindow(topLevel);
    if (!window)
        return;
    std::vector<HWND> waiting;
    CollectWaiting(*window, waiting);
    std::vector<std::exception_ptr> errors;
    for (const HWND number : waiting) {
        try {
            PaintWindow(number);
        } catch (const std::exception&) {
            errors.push_back(std::current_exception());
        }
    }
    // A window that asks to be painted again each time it paints is shown all the same.
    if (TWindow* painted = FindWindow(topLevel); painted && painted->PaintWaiting)
        Present(*painted);
    if (!errors.empty())
        PresentWindows(); // the user sees the rest while he reads what went wrong
    for (const std::exception_ptr& error : errors)
        DespiteErrors([&] { std::rethrow_exception(error); });
}

void PresentWindows() {
    const auto topLevels = TopLevelWindows();
    for (TWindow* window : topLevels)
        if (!window->PaintWaiting && !window->Surface->Touched.isEmpty())
            Present(*window);
}

// Fills the region with what lies `shift` before it. Each row is read before another one is written over it,
// so that no second picture is needed.
static void MovePixels(QImage& image, const QRegion& target, QPoint shift) {
    std::vector<QRect> rects(target.begin(), target.end()); // in rows, each from left to right
    if (shift.y() > 0 || (shift.y() == 0 && shift.x() > 0))
        std::reverse(rects.begin(), rects.end());
    const auto pixels = [&](int x, int y) { return image.scanLine(y) + x * 4; };
    for (auto row = rects.begin(); row != rects.end();) {
        const auto next = std::find_if(row, rects.end(), [&](const QRect& r) { return r.y() != row->y(); });
        for (int i = 0; i < row->height(); ++i) {
            const int y = shift.y() > 0 ? row->bottom() - i : row->top() + i;
            for (auto rect = row; rect != next; ++rect)
                std::memmove(pixels(rect->x(), y), pixels(rect->x() - shift.x(), y - shift.y()),
                             size_t(rect->width()) * 4);
        }
        row = next;
    }
}

void ScrollWindowEx(HWND number, int dx, int dy, const TRect* scrolled, const TRect* clip) {
    TWindow* window = FindWindow(number);
    if (!window || !Paintable(*window) || (dx == 0 && dy == 0))
        return;
    const QRect client = window->ClientRect();
    const QRect limits = clip ? client & QRect(*clip) : client;
    const QRect source = scrolled ? client & QRect(*scrolled) : client;
    const QRegion visible = VisibleRegion(*window);

    const QRegion moved = (visible & source).translated(dx, dy) & visible & limits;
    const QRegion uncovered = ((QRegion(source) + source.translated(dx, dy)) & limits) - moved;
    const QRegion waiting = (window->UpdateRegion & source).translated(dx, dy) & moved;
    window->UpdateRegion = (window->UpdateRegion - moved) + waiting + uncovered;
    window->EraseWaiting = true;
    MarkWaiting(*window);
    if (moved.isEmpty())
        return;

    TSurface& surface = *window->Top().Surface;
    const QRegion target = moved.translated(PlaceOnSurface(*window));
    MovePixels(surface.Image, ToPixels(target, surface.Density), QPoint(dx, dy) * surface.Density);
    surface.Touched += target;
}

TDeviceContext& WindowContext(HWND number) {
    TWindow* window = FindWindow(number);
    if (window && window->PaintContext)
        return *window->PaintContext;
    auto& known = ContextsOfMessages().back()[number];
    if (!known)
        known = std::make_unique<TWindowContext>();
    if (!window) {
        known->Context = TDeviceContext();
        return known->Context;
    }
    const TWindow& top = window->Top();
    if (known->Surface == top.Surface && known->Version == top.GeometryVersion)
        return known->Context;

    known->Surface = top.Surface;
    known->Version = top.GeometryVersion;
    known->Context.SetPlace(*top.Surface, PlaceOnSurface(*window), VisibleRegion(*window));
    return known->Context;
}

TContextScope::TContextScope() {
    ContextsOfMessages().emplace_back();
}

TContextScope::~TContextScope() {
    auto& contexts = ContextsOfMessages();
    contexts.pop_back();
    if (contexts.size() == 1)
        contexts.front().clear();
}
