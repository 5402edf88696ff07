#pragma once

#include "WindowNode.h"

// The window layer's own side of system scroll bars.

TInsets ScrollBarInsets(const TWindow& window);
void PaintScrollBars(TWindow& window, TDeviceContext& context); // of the whole window
void PressScrollBar(HWND window, TPoint screenPoint);

// While a bar is held it gets the mouse messages of its window.
bool ScrollBarTakesMouse(HWND window, const TMessage& message);
void ReleaseScrollBar(HWND window);
