#pragma once

#include "WindowNode.h"

#include <functional>

// How windows come to be painted.

void GeometryChanged(TWindow& window); // what covers what has changed somewhere in its top-level window
void ResizeSurface(TWindow& topLevel);

// Asks for the window and all in it that lies in the region (of its client area's coordinates), insets too.
void InvalidateAll(TWindow& window, const QRegion& region);
void InvalidateAll(TWindow& window);
void InvalidateFrame(TWindow& window); // its insets: border and system scroll bars
void SetRedraw(TWindow& window, bool redraw);

// The part of a rectangle of the client area that is seen, in the surface's pixels, and telling that it looks
// different now without having been drawn.
QRegion ShownOnSurface(TWindow& window, const TRect& rect);
void TouchClientArea(TWindow& window, const TRect& rect);

// A top-level window in which something waits.
HWND NextWindowToPaint(const std::function<bool(HWND)>& wanted);
void PaintWaitingWindows(HWND topLevel); // what one raises is handled when all have painted
void PresentWindows();                   // shows what has been drawn where nothing waits to be painted

// The handling of one message: contexts that were asked for meanwhile end with it.
class TContextScope {
public:
    TContextScope();
    ~TContextScope();
    TContextScope(const TContextScope&) = delete;
    TContextScope& operator=(const TContextScope&) = delete;
};
