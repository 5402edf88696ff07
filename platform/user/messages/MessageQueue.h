#pragma once

#include "Hooks.h"
#include "MessageTimers.h"
#include "Messages.h"

#include <functional>

// The queue of the program's one thread. Posted messages come before input, input before painting, painting
// before timers. A window that asks to be painted again and again lets the timers go first.

void PostMessage(HWND window, TMessage message);
void PostMessage(HWND window, int msg, qint64 value = 0, QObject* object = nullptr);

// Calls the window's handler now. Exceptions pass to the caller.
qintptr SendMessage(HWND window, TMessage& message);
qintptr SendMessage(HWND window, TMessage&& message); // SendMessage(window, {.Msg = WM_ENABLE, .Flag = true})
qintptr SendMessage(HWND window, int msg);

struct TQueuedMessage {
    HWND Window = NoWindow;
    TMessage Message;
};

// Waits for one. False when the program is to end.
bool GetMessage(TQueuedMessage& message);

// False when nothing waits that fits the window (NoWindow: any) and the range of numbers (0, 0: all).
bool PeekMessage(TQueuedMessage& message, HWND window, int first, int last, bool remove);

// Sleeps until something comes or the time is over.
void WaitMessage(int milliseconds);

// Handles a message taken from the queue. Exceptions of handlers are caught here. A key is offered as
// CN_KEYDOWN first; unless that takes it, what it types is posted as WM_CHAR, and then the key is delivered.
void DispatchMessage(TQueuedMessage& message);
int MessagesInWork(); // how many are being handled, each within the one before

void DropCharacters(); // discards the characters that the key being handled types

// Handles all that waits. Each timer ticks and each top-level window is painted at most once: what asks again
// meanwhile waits for the next call.
void DispatchWaitingMessages();

// The handler can rethrow the current exception to look at it. Without a handler the exception passes on, as
// always when it is no std::exception.
void SetExceptionHandler(std::function<void()> handler);
void HandleCurrentException();

// For a step after which others must follow, as when a window is destroyed: errors are reported at once.
template <class TAct>
void DespiteErrors(TAct act) {
    try {
        act();
    } catch (const std::exception&) {
        HandleCurrentException();
    }
}

// Ends every loop: GetMessage answers false from now on. What waits can still be peeked at and dispatched.
void PostQuit();
bool QuitPosted();
void ResetQuit(); // a new program begins
