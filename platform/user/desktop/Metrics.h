#pragma once

#include "Geometry.h"

#include <vector>

struct TMonitor {
    TRect Bounds;
    TRect WorkArea;
};

// Sizes and times of the desktop, in pixels and milliseconds.
struct TSystemMetrics {
    int ScrollBarSize = 16;
    int ScrollThumbSize = 16;
    int SizeFrame = 4;
    int DialogFrame = 3;
    int CaptionHeight = 19;
    int MenuBarHeight = 19;
    int TitleButtonSize = 18;
    int DoubleClickTime = 500;
    int DoubleClickDistance = 4;
    int DragThreshold = 5;
    int WheelScrollLines = 3;
    int CaretBlinkTime = 530;                                                 // 0: steady
    std::vector<TMonitor> Monitors{{{0, 0, 1280, 1024}, {0, 0, 1280, 1024}}}; // the first is the main one
};

const TSystemMetrics& Metrics();
void SetMetrics(const TSystemMetrics& metrics);       // tells all windows: WM_SETTINGCHANGE 42
const TMonitor& MonitorFromPoint(TPoint screenPoint); // the nearest one

// How much the frame takes of each side of a top-level window.
struct TWindowParams;
struct TInsets;
TInsets FrameInsets(const TWindowParams& params, bool menuBar);
