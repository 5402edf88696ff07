#pragma once

class TControl;

// Which control the mouse is over, and the capture of controls without a window. For the units of this
// folder, and for code that watches the mouse.

// Sends CM_MOUSELEAVE and CM_MOUSEENTER when the pointer has come to another control; null: to none of ours.
void PointerIsOver(TControl* control);
TControl* ControlUnderPointer(); // the last one that has got CM_MOUSEENTER

TControl* CaptureControl(); // with or without a window

void UpdatePointerShape(); // asks for the cursor as if the mouse had moved

void HideHintOf(const TControl* control);      // and of all controls in it, when it gets hidden
void TakeFromPointer(const TControl* control); // tells it that the mouse has left, as it leaves its parent
void ForgetPointer(TControl* control);         // it is about to go
