#include "cxGridDragScrolling.h"

void TcxGridDragScrolling::Go(TcxScrollDirection direction) {
    if (std::exchange(Direction_, direction) == direction)
        return;
    Timer_.reset();
    if (direction == TcxScrollDirection::None)
        return;
    Timer_ = NewOwned<TTimer>(nullptr);
    Timer_->SetInterval(Interval_);
    Timer_->OnTimer = [this](QObject*) { Step_(Direction_); };
}
