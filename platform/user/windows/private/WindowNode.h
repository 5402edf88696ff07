#pragma once

#include "ChildWindows.h"
#include "Desktop.h"
#include "ScrollBarBody.h"
#include "WindowTree.h"

#include <memory>
#include <optional>
#include <vector>

// A system scroll bar, made at its first use.
struct TWindowScrollBar {
    explicit TWindowScrollBar(TScrollBarKind kind) : Body(kind) {}

    bool Shown = false;
    TScrollBarBody Body;
};

// What the window layer keeps of each window.
struct TWindow {
    HWND Number = NoWindow;
    IMessageHandler* Handler = nullptr;
    TWindowParams Params; // as it is now
    TWindow* Parent = nullptr;
    TChildWindows Children;
    qint64 Order = 0; // among the parent's children
    TRect Cells;      // the cells in which the parent finds it

    TInsets Frame;  // what the desktop draws around a top-level window, outside of the surface
    TInsets Insets; // between the window's edge, or the surface's, and the client area
    bool Destroying = false;
    std::unique_ptr<TWindowScrollBar> ScrollBars[2]; // by TScrollBarKind

    // Top-level windows
    TSizeState State = SIZE_RESTORED;
    TRect RestoredBounds;
    std::shared_ptr<TSurface> Surface;
    quint64 GeometryVersion = 0; // changes whenever windows come to cover each other in another way
    std::vector<TMenuEntry> MenuBar;

    // Painting, in the client area's coordinates
    bool Redraw = true;
    bool PaintWaiting = false; // here or somewhere inside
    std::vector<HWND> WaitingChildren;
    bool FrameWaiting = false;
    bool EraseWaiting = false;
    QRegion UpdateRegion;
    TDeviceContext* PaintContext = nullptr; // while a paint message is being handled

    // What is seen of it, in the surface's points, as of RegionsVersion
    quint64 RegionsVersion = 0;
    QRegion WholeRegion;                 // with its insets and children
    std::optional<QRegion> ClientRegion; // less the insets and children; none until asked for

    bool TopLevel() const { return Parent == nullptr; }
    TWindow& Top() {
        TWindow* window = this;
        while (window->Parent)
            window = window->Parent;
        return *window;
    }
    TRect ClientRect() const { // from 0, 0
        const TRect& b = Params.Bounds;
        return {0, 0, std::max(b.Width() - Frame.Left - Frame.Right - Insets.Left - Insets.Right, 0),
                std::max(b.Height() - Frame.Top - Frame.Bottom - Insets.Top - Insets.Bottom, 0)};
    }
    // From the parent's client area, or the screen, to this client area.
    TPoint ClientOrigin() const {
        return {Params.Bounds.Left + Frame.Left + Insets.Left, Params.Bounds.Top + Frame.Top + Insets.Top};
    }
    // The edges as seen from the client area, without a desktop frame.
    TRect EdgeRect() const {
        const TRect& b = Params.Bounds;
        return TRect::Bounds(-Insets.Left, -Insets.Top, std::max(b.Width() - Frame.Left - Frame.Right, 0),
                             std::max(b.Height() - Frame.Top - Frame.Bottom, 0));
    }
    // Its edges in the parent's client area, or on the screen.
    QRegion Shape() const {
        const QRegion whole = QRect(Params.Bounds);
        return Params.Region ? whole & Params.Region->translated(Params.Bounds.TopLeft()) : whole;
    }
};

TWindow* FindWindow(HWND window);         // null when there is none
std::vector<TWindow*>& TopLevelWindows(); // back to front

bool ShownWithParents(const TWindow& window);
bool EnabledWithParents(const TWindow& window);

// The deepest visible and enabled window under a point of the screen. `preferred` is looked at first: the
// desktop knows best which of our windows is in front.
TWindow* WindowAt(TPoint screenPoint, HWND preferred);

// The bounds, limited to those that a window can have.
TRect PossibleBounds(const TRect& bounds, bool topLevel);

void AskInsets(HWND window);    // how much frame, border and scroll bars take: WM_NCCALCSIZE
void FrameChanged(HWND window); // lays it out anew, as its frame, border or scroll bars have changed
void RefreshFrames();           // for all windows, after a change of Metrics()

// A top-level window has been moved, sized or minimized on the desktop.
void WindowMovedByDesktop(HWND window, const TRect& surfaceRect, TSizeState state);

// To the front of the windows that stay on top, or of those that don't; what it owns stays in front of it.
void RaiseTopLevel(TWindow& window);
void LowerTopLevel(TWindow& window); // likewise behind them, but in front of its owner
