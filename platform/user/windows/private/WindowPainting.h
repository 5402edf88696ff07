#pragma once

#include "WindowNode.h"

#include <functional>

// How windows come to be painted.

void GeometryChanged(TWindow& window); // somewhere in its top-level window, other parts are covered now
void ResizeSurface(TWindow& topLevel);

// Has the window and all in it painted anew where the region lies (in client coordinates), insets too.
void InvalidateAll(TWindow& window, const QRegion& region);
void InvalidateAll(TWindow& window);
void InvalidateFrame(TWindow& window); // its insets: border and system scroll bars
void SetRedraw(TWindow& window, bool redraw);

// ShownOnSurface: the part of a client rectangle that is seen, in the surface's points. TouchClientArea has
// it shown anew though nothing was drawn there, as for the caret.
QRegion ShownOnSurface(TWindow& window, const TRect& rect);
void TouchClientArea(TWindow& window, const TRect& rect);

// A top-level window in which something waits to be painted.
HWND NextWindowToPaint(const std::function<bool(HWND)>& wanted);
void PaintWaitingWindows(HWND topLevel); // errors are reported when all have painted
void PresentWindows();                   // shows what has been drawn where nothing waits to be painted

// The handling of one message: contexts that were asked for meanwhile end with it.
class TContextScope {
public:
    TContextScope();
    ~TContextScope();
    TContextScope(const TContextScope&) = delete;
    TContextScope& operator=(const TContextScope&) = delete;
};
