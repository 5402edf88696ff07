#pragma once

#include "Timers.h"
#include "cxControls.h"

// Scrolls on while a drag rests at an edge.
class TcxGridDragScrolling {
public:
    using TStep = std::function<void(TcxScrollDirection)>;
    TcxGridDragScrolling(int interval, TStep step) : Interval_(interval), Step_(std::move(step)) {}

    void Go(TcxScrollDirection direction); // None: it stops

private:
    const int Interval_; // in milliseconds
    const TStep Step_;
    TcxScrollDirection Direction_ = TcxScrollDirection::None;
    Owned<TTimer> Timer_;
};
