#include "cxGridDragOpening.h"

void TcxGridDragOpening::RestOver(const TcxGridHitTest& target, int milliseconds,
                                  std::function<void()> open) {
    if (Timer_ && Target_.IsSameAs(target))
        return;
    Target_ = target;
    Timer_ = NewOwned<TTimer>(nullptr);
    Timer_->SetInterval(std::max(milliseconds, 1));
    Timer_->OnTimer = [this, open = std::move(open)](QObject*) {
        const auto run = open; // stays while the timer goes
        Stop();
        run();
    };
}

void TcxGridDragOpening::Stop() {
    Timer_.reset();
}
