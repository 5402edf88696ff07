#pragma once

#include "WinControls.h"

// For controls that select with the mouse.

// Whether the mouse has moved so little since the press that only a click is meant.
bool IsTremble(TPoint press, TPoint mouse);

// Called in each MouseMove: while the mouse rests outside of the control, the selection goes on growing.
void KeepSelecting(TWinControl& control, TPoint mouse);
