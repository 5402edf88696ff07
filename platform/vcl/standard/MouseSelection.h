#pragma once

#include "WinControls.h"

// For controls that select with the mouse, in each MouseMove: outside, the selection goes on growing while
// the mouse rests.
void KeepSelecting(TWinControl& control, TPoint mouse);
