#pragma once

#include "Messages.h"

#include <functional>

// The window layer's own side of focus, activation and capture.

void WindowUnavailable(HWND window); // takes focus and capture from it when it is hidden, disabled or freed
void ForgetWindow(HWND window);      // it has been destroyed
void ActivatedByDesktop(HWND topLevel); // none: another program

void ResetFocus();

// Sends the press, and activates its window afterwards, unless a control that took the focus has done so. A
// handler of the activation may read all records anew, and the press is for what the user saw.
void ActivateByPress(HWND topLevel, const std::function<void()>& press);
