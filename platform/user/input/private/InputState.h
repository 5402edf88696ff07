#pragma once

#include "Input.h"
#include "MessageQueue.h"

// The mouse's and the keyboard's side of the input queue. Making a message changes nothing; the state follows
// when the message is taken from the queue.

bool MakeMouseMessage(const TMouseInput& input, qint64 time, TQueuedMessage& queued); // false: it is dropped
void MouseInputTaken(const TMouseInput& input, qint64 time, const TQueuedMessage& queued);
void DeliverMouse(HWND window, TMessage& message);
TShiftState PressedButtons();
void ResetMouse();

bool MakeKeyMessage(const TKeyInput& input, TQueuedMessage& queued);
void KeyInputTaken(const TKeyInput& input);
void DeliverKey(HWND window, TMessage& message);
void TypeText(HWND window, const QString& text); // without keys
bool IsModifier(int key);
void SetModifiers(TShiftState modifiers);

// For when their release goes to another program, or to a dialog of the desktop's.
void ForgetPressedButtons();
void ForgetPressedKeys();
