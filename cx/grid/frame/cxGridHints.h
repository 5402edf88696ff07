#pragma once

#include "Hints.h"
#include "cxGridController.h"
#include "cxMouseTracking.h"

class TcxGridSite;

// Shows the whole text of a cell that has no room for it, just over the part that is seen.
class TcxGridHints : public IcxMouseTrackingCaller {
public:
    explicit TcxGridHints(TcxGridSite& site) : Site_(site) {}
    ~TcxGridHints();

    void Show(const std::optional<TcxGridCellHint>& hint); // none: hides it
    void Hide();

    void MouseLeft() override { Hide(); }
    std::optional<bool> PointInArea(TPoint) const override {
        return MayShow() ? std::nullopt : std::optional(false);
    }

private:
    bool MayShow() const; // false while another window is active, which the hint would cover
    TRect BoundsFor(const TcxGridCellHint& hint) const; // on the screen

    TcxGridSite& Site_;
    Owned<THintWindow> Window_;
    int KeyHook_ = 0; // while there is a window, which may cover what is typed
    TRect TextBounds_;
};
