#pragma once

#include "Messages.h"

#include <functional>

// The window layer's own side of focus, activation and capture.

void WindowUnavailable(HWND window); // hidden, disabled or about to go: it and all in it lose what they hold
void ForgetWindow(HWND window);      // it has gone
void ActivatedByDesktop(HWND topLevel); // none: another program

void ResetFocus();

// A press is for what is seen when it is made: who hears that its window is active may read all anew. So that
// becomes active when something in it takes the focus, or else behind the press.
void ActivateByPress(HWND topLevel, const std::function<void()>& press);
