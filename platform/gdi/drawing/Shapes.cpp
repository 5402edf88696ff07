#include "Shapes.h"

#include <QPolygon>

#include <cmath>
#include <cstdlib>

// No window reaches further. Shapes are cut there, so that a size taken from a file costs no time.
static constexpr int Far = 32767;

namespace {
// One run of pixels for each row from Top on.
struct TRows {
    struct TRun {
        int Left = Far;
        int Right = -Far;
    };

    int Top;
    std::vector<TRun> Runs;

    QRegion Region() const;
};
} // namespace

// Equal rows become one rectangle, as everywhere in regions.
QRegion TRows::Region() const {
    std::vector<QRect> rects;
    for (int i = 0; i < int(Runs.size()); i++) {
        const TRun& run = Runs[i];
        if (run.Left >= run.Right)
            continue;
        const QRect row = TRect{run.Left, Top + i, run.Right, Top + i + 1};
        if (!rects.empty() && rects.back().left() == row.left() && rects.back().right() == row.right() &&
            rects.back().bottom() + 1 == row.top())
            rects.back().setBottom(row.bottom());
        else
            rects.push_back(row);
    }
    QRegion region;
    region.setRects(rects.data(), int(rects.size()));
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

    TRows rows{std::max(bounds.Top, -Far), {}};
    for (int y = rows.Top; y < std::min(bounds.Bottom, Far); y++) {
        const int fromEdge = std::min(y - bounds.Top, bounds.Bottom - 1 - y);
        const int inset = 2 * fromEdge < height ? EllipseInset(width, height, fromEdge) : 0;
        rows.Runs.push_back({bounds.Left + inset, bounds.Right - inset});
    }
    return rows.Region();
}

QRegion PolygonRegion(const std::vector<TPoint>& points) {
    QPolygon polygon;
    for (TPoint point : points)
        polygon << QPoint(std::clamp(point.X, -Far, Far), std::clamp(point.Y, -Far, Far));
    return QRegion(polygon, Qt::WindingFill);
}

static TPoint Near(TPoint point) {
    return {std::clamp(point.X, -Far, Far), std::clamp(point.Y, -Far, Far)};
}

TLine::TLine(TPoint from, TPoint to)
    : From_(Near(from)), To_(Near(to)),
      Length_(std::max(std::abs(To_.X - From_.X), std::abs(To_.Y - From_.Y))) {}

// Halves go to the smaller coordinate, counted from the same end whichever the direction.
static int CoordinateAt(int position, int low, int high, int lowValue, int highValue) {
    const qint64 span = 2 * qint64(high - low);
    const qint64 rise = 2 * qint64(position - low) * (highValue - lowValue) + (high - low) - 1;
    return lowValue + int(rise >= 0 ? rise / span : -((span - 1 - rise) / span));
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

    TRows rows{corner.Y, std::vector<TRows::TRun>(std::abs(one.Y - other.Y) + width)};
    for (int i = first; i < end; i++) {
        const TPoint pen = At(i) - TPoint{before, before};
        for (int y = 0; y < width; y++) {
            const int inset = EllipseInset(width, width, y);
            TRows::TRun& run = rows.Runs[pen.Y - rows.Top + y];
            run.Left = std::min(run.Left, pen.X + inset);
            run.Right = std::max(run.Right, pen.X + width - inset);
        }
    }
    return rows.Region();
}
