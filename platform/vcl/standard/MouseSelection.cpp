#include "MouseSelection.h"

#include "Input.h"
#include "MessageTimers.h"
#include "Metrics.h"

#include <cstdlib>

bool IsTremble(TPoint press, TPoint mouse) {
    const TPoint way = mouse - press;
    return std::abs(way.X) < Metrics().DragThreshold && std::abs(way.Y) < Metrics().DragThreshold;
}

void KeepSelecting(TWinControl& control, TPoint mouse) {
    constexpr int timer = 1; // of the control's window
    constexpr int interval = 50;
    if (control.ClientRect().Contains(mouse) || !control.MouseCapture()) {
        KillTimer(control.Handle(), timer);
        return;
    }
    SetTimer(control.Handle(), timer, interval, [&control] {
        const TPoint now = control.ScreenToClient(GetCursorPos());
        if (control.MouseCapture())
            control.Perform({.Msg = WM_MOUSEMOVE, .Point = now, .Shift = CurrentShiftState()});
        else
            KillTimer(control.Handle(), timer);
    });
}
