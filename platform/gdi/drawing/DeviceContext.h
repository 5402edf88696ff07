#pragma once

#include "Geometry.h"
#include "Surface.h"

#include <memory>
#include <optional>
#include <vector>

class QPainter;

// Where drawing goes and what limits it: the visible region, which nobody can widen, and the clip region,
// which is state. It is absent at first, and what a painter cuts out of it stays out as long as the context
// lives. Regions and rectangles count in the window's coordinates; WindowOrigin shifts only what is drawn.
class TDeviceContext {
public:
    TDeviceContext() = default; // of no window: it measures and draws nothing
    TDeviceContext(TSurface& surface, TPoint place,
                   QRegion visible); // place of the window's (0, 0) on the surface

    bool CanDraw() const { return Surface_ != nullptr; }

    TPoint WindowOrigin() const { return Origin_; } // what is drawn at it comes to (0, 0) of the window
    void SetWindowOrigin(TPoint origin) { Origin_ = origin; }

    void ExcludeClipRect(const TRect& rect);
    void IntersectClipRect(const TRect& rect);
    void SelectClipRegion(const std::optional<QRegion>& region);
    QRegion ClipRegion() const; // 0, 0, 107374182, 107374182 when absent
    bool RectVisible(const TRect& rect) const;

    int Save(); // origin and clip region; answers the number to restore
    void Restore(int number);

    // For those who draw.
    TSurface* Surface() const { return Surface_; }
    QPoint Translation() const;    // from what is drawn to the surface's pixels
    QRegion DrawingRegion() const; // in the surface's pixels
    void Touch(const QRect& pixels) { Surface_->Touched += pixels; }

    // For what Qt draws itself, with the same limits and the same (0, 0).
    std::unique_ptr<QPainter> Painter();

private:
    struct TState {
        TPoint Origin;
        std::optional<QRegion> Clip;
    };

    TSurface* Surface_ = nullptr;
    TPoint Place_;
    QRegion Visible_;
    TPoint Origin_;
    std::optional<QRegion> Clip_;
    std::vector<TState> Saved_;
};
