#pragma once

#include "Geometry.h"

#include <QRegion>

#include <vector>

// The pixels of a shape, the same whether it is drawn, clipped or hit. Polygons are filled by winding.
QRegion EllipseRegion(const TRect& bounds);
QRegion RoundRectRegion(const TRect& bounds, int cornerWidth, int cornerHeight);
QRegion PolygonRegion(const std::vector<TPoint>& points);

// Puts a region together from runs of pixels, which may come in any order and overlap. Joining regions one by
// one takes time that grows with the square of their number.
class TRegionBuilder {
public:
    void Add(int y, int left, int right); // right is outside
    QRegion Region();

private:
    struct TRun {
        int Y;
        int Left;
        int Right;
        auto operator<=>(const TRun&) const = default;
    };
    void SortRuns();

    std::vector<TRun> Runs_;
};

// A line pixel by pixel, without its last one. It takes the same pixels in both directions.
class TLine {
public:
    TLine(TPoint from, TPoint to);

    int Length() const { return Length_; } // in pixels
    TPoint At(int index) const;

    // What a pen of this width covers from the pixel `first` to before `end`: a square pen along rows and
    // columns, a round one on slopes, so that corners are full and slopes are not too thick.
    void AddTo(TRegionBuilder& region, int first, int end, int width) const;
    bool Straight() const { return From_.X == To_.X || From_.Y == To_.Y; }

private:
    TPoint From_;
    TPoint To_;
    int Length_;
};
