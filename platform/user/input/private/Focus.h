#pragma once

#include "Messages.h"

// The window layer's own side of focus, activation and capture.

void WindowUnavailable(HWND window); // hidden, disabled or about to go: it and all in it lose what they hold
void ForgetWindow(HWND window);      // it has gone
void ActivatedByDesktop(HWND topLevel); // none: another program

void ResetFocus();

// Activates what a press on the window asks for. False: the press is eaten.
bool ActivateForPress(HWND window);
