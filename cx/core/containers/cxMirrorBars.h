#pragma once

#include "cxScrollBar.h"

// A drawn scroll bar that lies over a system one and shows the same.

// Places and sets the bar, which lies in `holder`, after the system bar of the window; it hides when that
// isn't seen.
void MirrorSystemBar(TWinControl& window, TcxScrollBar& bar, TWinControl& holder);

// Scrolls the window as its own bar would; the position becomes the one that it took.
void ScrollAsSystemBar(TWinControl& window, TScrollBarKind kind, TScrollCode code, int& position);
