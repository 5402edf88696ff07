#pragma once

#include "Messages.h"
#include "ScrollBarLayout.h"
#include "ScrollBarMouse.h"

// The system scroll bars of a window. They lie at the right and bottom of its client area and take their room
// from it. Using them sends WM_HSCROLL or WM_VSCROLL; the window answers by scrolling and setting the new
// position.
enum TWindowBar { SB_HORZ, SB_VERT };

// A range that fits the page hides the bar, or with `disable` only disables it.
void SetScrollInfo(HWND window, TWindowBar bar, const TScrollRange& range, bool disable = false);
void ShowScrollBar(HWND window, TWindowBar bar, bool show);

struct TScrollInfo : TScrollRange {
    int TrackPos = 0; // where the thumb is dragged to
};
TScrollInfo GetScrollInfo(HWND window, TWindowBar bar);

enum TScrollBarState : quint32 {
    STATE_SYSTEM_UNAVAILABLE = 0x1,
    STATE_SYSTEM_INVISIBLE = 0x8000,
    STATE_SYSTEM_OFFSCREEN = 0x10000,
};
struct TScrollBarInfo {
    TRect Rect; // on the screen
    quint32 State = 0;
};
bool GetScrollBarInfo(HWND window, TWindowBar bar, TScrollBarInfo& info); // false: there is no such window
