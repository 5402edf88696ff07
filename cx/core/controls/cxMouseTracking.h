#pragma once

#include "WinControls.h"

// Hears when the mouse has left an area that it asked to have watched.
class IcxMouseTrackingCaller {
public:
    virtual void MouseLeft() = 0;

    // Whether a point of the watched control still lies in the area; none: the area is the rectangle.
    virtual std::optional<bool> PointInArea(TPoint point) const {
        Q_UNUSED(point)
        return {};
    }

protected:
    ~IcxMouseTrackingCaller() = default;
};

// A caller has one watch at most; a second one changes nothing. The bounds count in the control's client
// area, or on the screen without a control. The caller must end its watch before it dies.
void StartMouseLeaveWatch(TWinControl* control, const TRect& bounds, IcxMouseTrackingCaller* caller);
void StopMouseLeaveWatch(IcxMouseTrackingCaller* caller);
bool IsMouseLeaveWatched(IcxMouseTrackingCaller* caller);

// All watches. One object of the library, see cxCore.h.
class TcxMouseTracking {
public:
    TcxMouseTracking() = default;
    ~TcxMouseTracking();
    TcxMouseTracking(const TcxMouseTracking&) = delete;
    TcxMouseTracking& operator=(const TcxMouseTracking&) = delete;

    void Start(TWinControl* control, const TRect& bounds, IcxMouseTrackingCaller* caller);
    void Stop(IcxMouseTrackingCaller* caller);
    bool IsWatched(IcxMouseTrackingCaller* caller) const;

private:
    struct TWatch {
        IcxMouseTrackingCaller* Caller;
        QPointer<TWinControl> Control;
        bool HasControl; // or had one that has been freed
        TRect Area;      // on the screen
        int Timer;

        bool MouseInside() const;
    };

    void Tick(IcxMouseTrackingCaller* caller);

    std::vector<TWatch> Watches_;
};
