#pragma once

#include "Messages.h"

#include <functional>

// The queue of the program's one thread. Posted messages come before input, input before painting, painting
// before timers.

void PostMessage(HWND window, TMessage message);
void PostMessage(HWND window, int msg, qint64 value = 0, QObject* object = nullptr);
qintptr SendMessage(HWND window,
                    TMessage& message); // calls the window's handler now; exceptions pass to the caller
qintptr SendMessage(HWND window, int msg);

struct TQueuedMessage {
    HWND Window = NoWindow;
    TMessage Message;
};

// False when the program is to end.
bool GetMessage(TQueuedMessage& message);

// False when nothing waits that fits the window (NoWindow: any) and the range of numbers (0, 0: all).
bool PeekMessage(TQueuedMessage& message, HWND window, int first, int last, bool remove);

void WaitMessage(int milliseconds); // sleeps until something comes or the time is over; negative: without end
void TranslateMessage(
    const TQueuedMessage& message);            // posts the character that a key types, ahead of all others
void DispatchMessage(TQueuedMessage& message); // the one place that catches; see SetExceptionHandler

// Called with the exception current, to be rethrown and looked at.
void SetExceptionHandler(std::function<void()> handler);
void HandleCurrentException();

// Ends every loop: GetMessage answers false from now on.
void PostQuit();
bool QuitPosted();
void ResetQuit(); // tests: a new program begins

// Timers tick on the clock, at most once for any time missed. Setting one anew starts its wait anew. With a
// tick function the timer needs no window; without one the window gets WM_TIMER.
int SetTimer(HWND window, int id, int milliseconds, std::function<void()> tick = {}); // id 0: a new one
void KillTimer(HWND window, int id);

// Hooks see messages on their way. Each is a list: the newest is asked first.
enum class THookPoint {
    BeforeWindow, // before a window's handler gets any message
    FromQueue,    // when a message is taken from the queue; it may be changed to WM_NULL
    BeforeMouse,  // before a mouse message is delivered; answering true discards it
};
using THookFunction = std::function<bool(TQueuedMessage& message)>;
int SetHook(THookPoint point, THookFunction function);
void RemoveHook(int hook);
