#pragma once

#include "cxScrollBar.h"

// A drawn scroll bar that lies over a system one and shows the same.

// Gives the bar, which lies in `holder`, the place and the values of the window's system bar; hides it when
// that isn't seen.
void MirrorSystemBar(TWinControl& window, TcxScrollBar& bar, TWinControl& holder);

// Scrolls the window as its own bar would; the position becomes the one that it took.
void ScrollAsSystemBar(TWinControl& window, TScrollBarKind kind, TScrollCode code, int& position);
