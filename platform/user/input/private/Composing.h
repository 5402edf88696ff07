#pragma once

#include "Messages.h"

// The input queue's side of what input methods compose.

void EndComposing();   // what is composed so far comes into the queue as typed
void LeaveComposing(); // likewise; what a window shows already is typed there at once
void DeliverComposed(HWND window, TMessage& message);
void ResetComposing();
