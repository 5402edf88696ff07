#include "MessageTimers.h"

#include "Clock.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace {

struct TTimer {
    HWND Window;
    int Id;
    int Interval;
    qint64 Due;
    std::shared_ptr<const std::function<void()>> Tick; // outlives the timer while it runs
};

std::vector<TTimer>& Timers() {
    static std::vector<TTimer> timers;
    return timers;
}

std::vector<TTimer>::iterator Find(HWND window, int id) {
    return std::find_if(Timers().begin(), Timers().end(),
                        [=](const TTimer& t) { return t.Window == window && t.Id == id; });
}

int NewId() {
    static int last = 0x10000; // above the numbers that windows choose themselves
    return ++last;
}

} // namespace

int SetTimer(HWND window, int id, int milliseconds, std::function<void()> tick) {
    if (id == 0)
        id = NewId();
    KillTimer(window, id);
    const int interval = std::max(milliseconds, 1);
    TTimer timer{window, id, interval, Clock().Milliseconds() + interval, nullptr};
    if (tick)
        timer.Tick = std::make_shared<const std::function<void()>>(std::move(tick));
    Timers().push_back(std::move(timer));
    return id;
}

void KillTimer(HWND window, int id) {
    const auto timer = Find(window, id);
    if (timer != Timers().end())
        Timers().erase(timer);
}

void KillTimersOf(HWND window) {
    std::erase_if(Timers(), [window](const TTimer& t) { return t.Window == window; });
}

std::optional<TDueTimer> FindDueTimer(const std::function<bool(const TDueTimer&)>& wanted) {
    const qint64 now = Clock().Milliseconds();
    const TTimer* first = nullptr;
    for (const TTimer& timer : Timers())
        if (timer.Due <= now && (!first || timer.Due < first->Due) && wanted({timer.Window, timer.Id}))
            first = &timer;
    if (!first)
        return std::nullopt;
    return TDueTimer{first->Window, first->Id};
}

void RestartDueTimer(const TDueTimer& due) {
    const auto timer = Find(due.Window, due.Id);
    if (timer == Timers().end())
        return;
    const qint64 now = Clock().Milliseconds();
    timer->Due += timer->Interval;
    if (timer->Due <= now)
        timer->Due = now + timer->Interval;
}

bool RunTick(const TDueTimer& due) {
    const auto timer = Find(due.Window, due.Id);
    if (timer == Timers().end())
        return true; // killed since it was taken from the queue
    const auto tick = timer->Tick;
    if (tick)
        (*tick)();
    return tick != nullptr;
}

std::optional<qint64> NextTimerDue() {
    std::optional<qint64> next;
    for (const TTimer& timer : Timers())
        next = std::min(next.value_or(timer.Due), timer.Due);
    return next;
}
