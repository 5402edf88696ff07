#pragma once

#include "Messages.h"
#include "ScrollBarBody.h"

// The system scroll bars of a window. They lie at the right and bottom of its client area and take their room
// from it. Using them sends WM_HSCROLL or WM_VSCROLL; the window answers by scrolling and setting the new
// position.

// A range that the page covers hides the bar, or with `disable` only disables it.
void SetScrollInfo(HWND window, TScrollBarKind bar, const TScrollRange& range, int position,
                   bool disable = false);
void ShowScrollBar(HWND window, TScrollBarKind bar, bool show);

struct TScrollInfo {
    TScrollRange Range;
    int Position = 0;
    int TrackPosition = 0; // where the thumb is being dragged to
};
TScrollInfo GetScrollInfo(HWND window, TScrollBarKind bar);

enum TScrollBarState : quint32 {
    STATE_SYSTEM_UNAVAILABLE = 0x1,
    STATE_SYSTEM_INVISIBLE = 0x8000,
    STATE_SYSTEM_OFFSCREEN = 0x10000,
};
struct TScrollBarInfo {
    TRect Rect; // on the screen
    quint32 State = 0;
};
bool GetScrollBarInfo(HWND window, TScrollBarKind bar, TScrollBarInfo& info); // false: no such window
