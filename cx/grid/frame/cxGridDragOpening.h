#pragma once

#include "Timers.h"
#include "cxGridHitTest.h"

#include <functional>

// Opens what a drag rests over for a while: a tab, a group.
class TcxGridDragOpening {
public:
    // Called at each move. While the target stays the same, the waiting goes on.
    void RestOver(const TcxGridHitTest& target, int milliseconds, std::function<void()> open);
    void Stop();

private:
    TcxGridHitTest Target_;
    Owned<TTimer> Timer_; // null: nothing waits
};
