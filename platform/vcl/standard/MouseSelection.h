#pragma once

#include "WinControls.h"

// For controls that select with the mouse.

// Whether it has only trembled since it was pressed, so that nothing else was meant.
bool IsTremble(TPoint press, TPoint mouse);

// In each MouseMove: outside, the selection goes on growing while the mouse rests.
void KeepSelecting(TWinControl& control, TPoint mouse);
