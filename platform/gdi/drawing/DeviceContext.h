#pragma once

#include "Geometry.h"
#include "Surface.h"

#include <memory>
#include <optional>
#include <vector>

class QPainter;

// Where drawing goes and what limits it: the visible region, which nobody can widen, and the clip region,
// which a painter may set. That is absent at first, and what is excluded from it stays out as long as the
// context lives. Regions count in the window's coordinates. WindowOrigin shifts drawings and rectangles, but
// no regions.
class TDeviceContext {
public:
    TDeviceContext() = default;                     // of no window: it measures and draws nothing
    TDeviceContext(TSurface& surface, TPoint place, // of the window's (0, 0) on the surface
                   const QRegion& visible);         // in the window's coordinates

    // For a window that has been moved, or is covered in another way now. Origin and clip region stay.
    void SetPlace(TSurface& surface, TPoint place, const QRegion& visible);

    bool CanDraw() const { return Surface_ != nullptr; }

    TPoint WindowOrigin() const { return State_.Origin; } // what is drawn at it comes to (0, 0) of the window
    void SetWindowOrigin(TPoint origin) { State_.Origin = origin; }

    void ExcludeClipRect(const TRect& rect);
    void IntersectClipRect(const TRect& rect);
    void SelectClipRegion(const std::optional<QRegion>& region);
    QRegion ClipRegion() const; // 0, 0, 107374182, 107374182 when absent
    bool RectVisible(const TRect& rect) const;

    int Save(); // origin and clip region; answers the number to restore
    void Restore(int number);

    // For code that writes pixels.
    TSurface* Surface() const { return Surface_; }
    QPoint Translation() const;    // from what is drawn to the surface's points
    QRegion DrawingRegion() const; // in the surface's points
    int Density() const { return Surface_ ? Surface_->Density : 1; }
    void Touch(const QRect& points);

    // A painter of Qt's with the same limits and the same (0, 0). All of the area counts as drawn.
    std::unique_ptr<QPainter> Painter(const TRect& area);
    std::unique_ptr<QPainter> Painter(); // wherever drawing is allowed

private:
    struct TState {
        TPoint Origin;
        std::optional<QRegion> Clip;
    };

    std::unique_ptr<QPainter> PainterOf(const QRegion& points);

    TSurface* Surface_ = nullptr;
    TPoint Place_;
    QRegion Visible_; // in the surface's points, as Allowed_
    QRegion Allowed_; // what visible and clip region leave
    TState State_;
    std::vector<TState> Saved_;
};
