#pragma once

#include "Messages.h"

#include <functional>
#include <optional>

// Timers tick on the clock, at most once for any time missed. Setting one anew starts its wait anew. With a
// tick function the timer needs no window; without one the window gets WM_TIMER, and with neither, WM_TIMER
// only appears in the queue.
int SetTimer(HWND window, int id, int milliseconds, std::function<void()> tick = {}); // id 0: a new one
void KillTimer(HWND window, int id);

// For the queue.
struct TDueTimer {
    HWND Window = NoWindow;
    int Id = 0;
    bool operator==(const TDueTimer&) const = default;
};
std::optional<TDueTimer> FindDueTimer(const std::function<bool(const TDueTimer&)>& wanted);
void RestartDueTimer(const TDueTimer& timer); // sets the time of its next tick
bool RunTick(const TDueTimer& timer);         // false: it has no function of its own
std::optional<qint64> NextTimerDue();
void KillTimersOf(HWND window);
