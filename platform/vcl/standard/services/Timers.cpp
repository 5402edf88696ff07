#include "Timers.h"

#include "Guards.h"
#include "MessageQueue.h"

void TTimer::Create(TComponent* owner) {
    TComponent::Create(owner);
    Restart();
}

void TTimer::Destroy() {
    Enabled_ = false;
    Restart();
    TComponent::Destroy();
}

void TTimer::SetEnabled(bool enabled) {
    if (enabled == Enabled_)
        return;
    Enabled_ = enabled;
    Restart();
}

void TTimer::SetInterval(int interval) {
    if (interval == Interval_)
        return;
    Interval_ = interval;
    Restart();
}

void TTimer::Restart() {
    if (Timer_ != 0)
        KillTimer(NoWindow, std::exchange(Timer_, 0));
    if (!Enabled_ || Interval_ <= 0)
        return;
    Timer_ = SetTimer(NoWindow, 0, Interval_, [this] {
        const DestroyGuard guard(this);
        try {
            OnTimer(this);
        } catch (const std::exception&) {
            if (!guard.Fired()) // while the message is shown: more of them would pile up
                KillTimer(NoWindow, std::exchange(Timer_, 0));
            HandleCurrentException();
            if (!guard.Fired())
                Restart();
        }
    });
}
