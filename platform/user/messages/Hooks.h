#pragma once

#include "Messages.h"

#include <functional>

// Hooks see messages on their way and may discard them. The newest is asked first.
enum class THookPoint {
    BeforeWindow, // before a window gets any message; discarded, its Result is the answer
    FromQueue,    // when a message is taken from the queue; discarded, it comes out as WM_NULL
    BeforeMouse,  // before a mouse message is delivered
};

using THookFunction = std::function<bool(HWND window, TMessage& message)>; // true: discard

int SetHook(THookPoint point, THookFunction function);
void RemoveHook(int hook);

// For code that delivers messages: whether a hook discards this one.
bool HooksDiscard(THookPoint point, HWND window, TMessage& message);
