#pragma once

#include "Geometry.h"
#include "Messages.h"

#include <optional>

struct TCaretPicture {
    HWND Window = NoWindow;
    TRect Rect; // in the window's client area
};
std::optional<TCaretPicture> VisibleCaret(); // none in the dark half of its blinking
