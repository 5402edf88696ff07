#include "Shapes.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

// No window reaches further. Shapes are cut there, so that a size taken from a file costs no time.
static constexpr int Far = 16383;

namespace {
struct TRun {
    int Left;
    int Right; // outside
    bool operator==(const TRun&) const = default;
};

// Puts a region together from runs of pixels, row by row from the top. Qt's own way from a polygon to a
// region takes seconds for a large one.
class TRegionBuilder {
public:
    void AddRow(int y, const std::vector<TRun>& runs);
    QRegion Region() const;

private:
    std::vector<QRect> Rects_;
    std::vector<TRun> LastRow_;
};
} // namespace

// Equal rows become one band of rectangles, as everywhere in regions.
void TRegionBuilder::AddRow(int y, const std::vector<TRun>& runs) {
    const auto lastBand = Rects_.end() - LastRow_.size();
    if (runs == LastRow_ && lastBand != Rects_.end() && lastBand->bottom() + 1 == y) {
        std::for_each(lastBand, Rects_.end(), [&](QRect& rect) { rect.setBottom(y); });
        return;
    }
    for (const TRun& run : runs)
        Rects_.push_back(TRect{run.Left, y, run.Right, y + 1});
    LastRow_ = runs;
}

QRegion TRegionBuilder::Region() const {
    QRegion region;
    region.setRects(Rects_.data(), int(Rects_.size()));
    return region;
}

// How many pixels an ellipse leaves free on each side of a row: those whose centre lies outside.
static int EllipseInset(double width, double height, double row) {
    const double y = (2 * row + 1 - height) / height;
    const double halfChord = std::sqrt(std::max(0.0, 1 - y * y));
    const double inset = std::ceil((width * (1 - halfChord) - 1) / 2);
    return int(std::clamp(inset, 0.0, std::floor((width - 1) / 2)));
}

QRegion EllipseRegion(const TRect& bounds) {
    return RoundRectRegion(bounds, bounds.Width(), bounds.Height());
}

QRegion RoundRectRegion(const TRect& bounds, int cornerWidth, int cornerHeight) {
    if (bounds.Empty())
        return {};
    const double width = std::min(double(bounds.Width()), std::abs(double(cornerWidth)));
    const double height = std::min(double(bounds.Height()), std::abs(double(cornerHeight)));
    if (width < 1 || height < 1)
        return QRect(bounds);

    TRegionBuilder builder;
    for (int y = std::max(bounds.Top, -Far); y < std::min(bounds.Bottom, Far); y++) {
        const int fromEdge = std::min(y - bounds.Top, bounds.Bottom - 1 - y);
        const int inset = 2 * fromEdge < height ? EllipseInset(width, height, fromEdge) : 0;
        builder.AddRow(y, {{bounds.Left + inset, bounds.Right - inset}});
    }
    return builder.Region();
}

static int DivideUp(qint64 value, qint64 divisor) {
    return int(value > 0 ? (value + divisor - 1) / divisor : value / divisor);
}

static TPoint Near(TPoint point) {
    return {std::clamp(point.X, -Far, Far), std::clamp(point.Y, -Far, Far)};
}

namespace {
// A side of a polygon that goes up or down, and what it adds to the winding of all that is right of it.
struct TSide {
    TPoint Top;
    TPoint Bottom;
    int Winding;

    // The first pixel that is not left of the side.
    int PixelAt(int y) const {
        return Top.X + DivideUp(qint64(y - Top.Y) * (Bottom.X - Top.X), Bottom.Y - Top.Y);
    }
};
} // namespace

// Sides on the left and top belong to the polygon, those on the right and bottom do not.
QRegion PolygonRegion(const std::vector<TPoint>& points) {
    std::vector<TSide> sides;
    int top = Far;
    int bottom = -Far;
    for (size_t i = 0; i < points.size(); i++) {
        const TPoint from = Near(points[i]);
        const TPoint to = Near(points[(i + 1) % points.size()]);
        top = std::min(top, from.Y);
        bottom = std::max(bottom, from.Y);
        if (from.Y < to.Y)
            sides.push_back({from, to, 1});
        else if (from.Y > to.Y)
            sides.push_back({to, from, -1});
    }

    TRegionBuilder builder;
    std::vector<std::pair<int, int>> crossings; // pixel and winding
    std::vector<TRun> runs;
    for (int y = top; y < bottom; y++) {
        crossings.clear();
        for (const TSide& side : sides)
            if (y >= side.Top.Y && y < side.Bottom.Y)
                crossings.push_back({side.PixelAt(y), side.Winding});
        std::sort(crossings.begin(), crossings.end());

        runs.clear();
        int winding = 0;
        for (size_t i = 0; i + 1 < crossings.size(); i++) {
            winding += crossings[i].second;
            const TRun run{crossings[i].first, crossings[i + 1].first};
            if (winding == 0 || run.Left == run.Right)
                continue;
            if (!runs.empty() && runs.back().Right == run.Left)
                runs.back().Right = run.Right;
            else
                runs.push_back(run);
        }
        builder.AddRow(y, runs);
    }
    return builder.Region();
}

TLine::TLine(TPoint from, TPoint to)
    : From_(Near(from)), To_(Near(to)),
      Length_(std::max(std::abs(To_.X - From_.X), std::abs(To_.Y - From_.Y))) {}

// Halves go to the smaller coordinate, counted from the same end whichever the direction.
static int CoordinateAt(int position, int low, int high, int lowValue, int highValue) {
    const qint64 span = high - low;
    return lowValue + DivideUp(2 * qint64(position - low) * (highValue - lowValue) - span, 2 * span);
}

TPoint TLine::At(int index) const {
    const TPoint delta = To_ - From_;
    if (std::abs(delta.X) >= std::abs(delta.Y)) {
        const auto& [low, high] = std::minmax(From_, To_, [](TPoint a, TPoint b) { return a.X < b.X; });
        const int x = delta.X < 0 ? From_.X - index : From_.X + index;
        return {x, CoordinateAt(x, low.X, high.X, low.Y, high.Y)};
    }
    const auto& [low, high] = std::minmax(From_, To_, [](TPoint a, TPoint b) { return a.Y < b.Y; });
    const int y = delta.Y < 0 ? From_.Y - index : From_.Y + index;
    return {CoordinateAt(y, low.Y, high.Y, low.X, high.X), y};
}

QRegion TLine::Region(int first, int end, int width) const {
    if (first >= end)
        return {};
    const int before = width / 2;
    const TPoint one = At(first);
    const TPoint other = At(end - 1);
    const TPoint corner{std::min(one.X, other.X) - before, std::min(one.Y, other.Y) - before};
    if (Straight())
        return QRect(corner.X, corner.Y, std::abs(one.X - other.X) + width,
                     std::abs(one.Y - other.Y) + width);

    // A round pen that moves along a line covers one run of every row.
    std::vector<TRun> rows(std::abs(one.Y - other.Y) + width, TRun{Far * 2, -Far * 2});
    for (int i = first; i < end; i++) {
        const TPoint pen = At(i) - TPoint{before, before};
        for (int y = 0; y < width; y++) {
            const int inset = EllipseInset(width, width, y);
            TRun& run = rows[pen.Y - corner.Y + y];
            run.Left = std::min(run.Left, pen.X + inset);
            run.Right = std::max(run.Right, pen.X + width - inset);
        }
    }
    TRegionBuilder builder;
    for (int y = 0; y < int(rows.size()); y++)
        builder.AddRow(corner.Y + y, {rows[y]});
    return builder.Region();
}
