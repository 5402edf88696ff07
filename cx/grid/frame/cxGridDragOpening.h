#pragma once

#include "Timers.h"
#include "cxGridHitTest.h"

#include <functional>

// Opens what a drag rests over for a while: a tab, a group.
class TcxGridDragOpening {
public:
    // Told at each move. The same thing as before goes on waiting.
    void RestOver(const TcxGridHitTest& target, int milliseconds, std::function<void()> open);
    void Stop();

private:
    TcxGridHitTest Target_;
    Owned<TTimer> Timer_; // null: nothing waits
};
