#pragma once

#include "Messages.h"

// The window layer's own side of focus, activation and capture.

void WindowUnavailable(HWND window); // takes focus and capture from it when it is hidden, disabled or freed
void ForgetWindow(HWND window);      // it has been destroyed
void ActivatedByDesktop(HWND topLevel); // none: another program

void ResetFocus();
