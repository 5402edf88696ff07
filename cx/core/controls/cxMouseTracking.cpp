#include "cxMouseTracking.h"

#include "Input.h"
#include "MessageTimers.h"
#include "Pointer.h"
#include "cxControlRoutines.h"
#include "cxCore.h"

#include <algorithm>

void StartMouseLeaveWatch(TWinControl* control, const TRect& bounds, IcxMouseTrackingCaller* caller) {
    TcxCore::Current().MouseTracking->Start(control, bounds, caller);
}

void StopMouseLeaveWatch(IcxMouseTrackingCaller* caller) {
    if (TcxCore::Exists())
        TcxCore::Current().MouseTracking->Stop(caller);
}

bool IsMouseLeaveWatched(IcxMouseTrackingCaller* caller) {
    return TcxCore::Exists() && TcxCore::Current().MouseTracking->IsWatched(caller);
}

TcxMouseTracking::~TcxMouseTracking() {
    if (!Watches_.empty())
        qWarning("MouseTrackingTimerList.Count <> 0");
    while (!Watches_.empty())
        Stop(Watches_.back().Caller);
}

bool TcxMouseTracking::IsWatched(IcxMouseTrackingCaller* caller) const {
    return std::any_of(Watches_.begin(), Watches_.end(),
                       [=](const TWatch& watch) { return watch.Caller == caller; });
}

void TcxMouseTracking::Start(TWinControl* control, const TRect& bounds, IcxMouseTrackingCaller* caller) {
    if (IsWatched(caller))
        return;
    const TPoint origin = control ? control->ClientOrigin() : TPoint();
    const int timer = SetTimer(NoWindow, 0, 10, [this, caller] { Tick(caller); });
    Watches_.push_back({caller, control, control != nullptr, bounds.Moved(origin.X, origin.Y), timer});
}

void TcxMouseTracking::Stop(IcxMouseTrackingCaller* caller) {
    std::erase_if(Watches_, [=](const TWatch& watch) {
        if (watch.Caller != caller)
            return false;
        KillTimer(NoWindow, watch.Timer);
        return true;
    });
}

bool TcxMouseTracking::TWatch::MouseInside() const {
    if (HasControl && (!Control || !Control->HandleAllocated()))
        return false;
    if (GetCapture() == NoWindow && !ControlUnderPointer()) // it has left all our windows
        return false;
    const TPoint mouse = GetCursorPos();
    const std::optional<bool> answer =
        Control ? Caller->PointInArea(Control->ScreenToClient(mouse)) : std::nullopt;
    return answer.value_or(Area.Contains(mouse));
}

void TcxMouseTracking::Tick(IcxMouseTrackingCaller* caller) {
    const auto found = std::find_if(Watches_.begin(), Watches_.end(),
                                    [=](const TWatch& watch) { return watch.Caller == caller; });
    if (found->MouseInside())
        return;
    const TWatch watch = *found;
    KillTimer(NoWindow, watch.Timer); // an error below is reported once
    try {
        // The control may have moved away from under the mouse.
        const TPoint mouse = GetCursorPos();
        if (watch.Control && watch.Control->ContainsControl(ControlUnderPointer()) &&
            !watch.Control->ClientRect().Contains(watch.Control->ScreenToClient(mouse)))
            PointerIsOver(FindDragTarget(mouse, /*allowDisabled*/ false));
    } catch (...) {
        Stop(caller);
        throw;
    }
    // A handler may have ended the watch, and the caller with it.
    const bool stillWatched = std::any_of(Watches_.begin(), Watches_.end(),
                                          [&](const TWatch& other) { return other.Timer == watch.Timer; });
    if (!stillWatched)
        return;
    Stop(caller);
    caller->MouseLeft();
}
