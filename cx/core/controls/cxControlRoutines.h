#pragma once

#include "Input.h" // CurrentShiftState
#include "WinControls.h"

class TcxCanvas;

// Small questions and services for the controls of this library.

bool IsWithinDragThreshold(TPoint start, int x, int y);
TRect MapRectBetweenWindows(HWND from, HWND to, const TRect& rect); // NoWindow: the screen
TRect GetMonitorWorkArea(TPoint screenPoint);
TPoint GetMousePosition(); // on the screen
bool CopyKeyPressed();
QString StripAccelChar(const QString& caption); // "&Open" becomes "Open"

// An hourglass while something takes long. Pairs can be nested.
class TcxWaitCursor {
public:
    TcxWaitCursor();
    ~TcxWaitCursor();
    TcxWaitCursor(const TcxWaitCursor&) = delete;
    TcxWaitCursor& operator=(const TcxWaitCursor&) = delete;
};

// False when there is nothing to show. The point is on the screen.
bool ShowPopupMenuFor(TControl* caller, TComponent* menu, int x, int y);

TRect GetControlLocalRect(const TControl* control); // 0, 0, width, height
TRect DeflateRectBy(const TRect& rect, const TInsets& margins);
bool IsControlWindow(TWinControl* control, HWND window);
void InvalidateControlRect(TWinControl* control, const TRect& rect, bool erase = false);

// The area between a rectangle and one inside of it.
void FillFrameArea(TcxCanvas& canvas, const TRect& rect, const TRect& inner, TColor color);
void InvalidateFrameArea(HWND window, const TRect& rect, const TRect& inner, bool erase = false);
