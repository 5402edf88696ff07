#include "Shapes.h"

#include "Surface.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numeric>

// No window reaches further. Shapes are cut there, so that a size taken from a file costs no time.
static int Far() {
    return 16383 * ScreenDensity();
}

void TRegionBuilder::Add(int y, int left, int right) {
    if (left < right)
        Runs_.push_back({y, left, right});
}

// Where many rows have a few runs each, as in steep lines, sorting them by row first takes less time than
// comparing them all.
void TRegionBuilder::SortRuns() {
    const auto [first, last] = std::ranges::minmax_element(Runs_, {}, &TRun::Y);
    const int top = first->Y;
    const size_t rows = size_t(last->Y - top) + 1;
    if (rows > Runs_.size()) {
        std::ranges::sort(Runs_);
        return;
    }
    std::vector<size_t> ends(rows + 1);
    for (const TRun& run : Runs_)
        ++ends[run.Y - top + 1];
    std::partial_sum(ends.begin(), ends.end(), ends.begin());
    std::vector<TRun> sorted(Runs_.size());
    for (const TRun& run : Runs_)
        sorted[ends[run.Y - top]++] = run;
    for (size_t row = 0, start = 0; row < rows; start = ends[row++])
        std::sort(sorted.begin() + start, sorted.begin() + ends[row]);
    Runs_ = std::move(sorted);
}

// Equal rows become one band of rectangles, as QRegion::setRects() wants them.
QRegion TRegionBuilder::Region() {
    if (!std::ranges::is_sorted(Runs_))
        SortRuns();
    const auto sameColumns = [](const QRect& a, const QRect& b) {
        return a.left() == b.left() && a.right() == b.right();
    };

    std::vector<QRect> rects;
    size_t band = 0; // where the last one begins
    for (auto run = Runs_.begin(); run != Runs_.end();) {
        const int y = run->Y;
        const size_t row = rects.size();
        for (; run != Runs_.end() && run->Y == y; ++run)
            if (rects.size() > row && run->Left <= rects.back().right() + 1)
                rects.back().setRight(std::max(rects.back().right(), run->Right - 1));
            else
                rects.push_back(QRect(run->Left, y, run->Right - run->Left, 1));

        const auto start = rects.begin() + band, end = rects.begin() + row;
        if (start != end && start->bottom() + 1 == y &&
            std::equal(start, end, end, rects.end(), sameColumns)) {
            std::for_each(start, end, [y](QRect& rect) { rect.setBottom(y); });
            rects.resize(row);
        } else {
            band = row;
        }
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

    TRegionBuilder builder;
    const int bottom = std::min(bounds.Bottom, Far());
    for (int y = std::max(bounds.Top, -Far()); y < bottom; y++) {
        const int fromEdge = std::min(y - bounds.Top, bounds.Bottom - 1 - y);
        const int inset = 2 * fromEdge < height ? EllipseInset(width, height, fromEdge) : 0;
        builder.Add(y, bounds.Left + inset, bounds.Right - inset);
    }
    return builder.Region();
}

static int DivideUp(qint64 value, qint64 divisor) {
    return int(value > 0 ? (value + divisor - 1) / divisor : value / divisor);
}

static TPoint Near(TPoint point) {
    return {std::clamp(point.X, -Far(), Far()), std::clamp(point.Y, -Far(), Far())};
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
    int top = Far();
    int bottom = -Far();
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

    std::ranges::sort(sides, {}, [](const TSide& side) { return side.Top.Y; });

    TRegionBuilder builder;
    auto next = sides.begin();
    std::vector<TSide> crossed;                 // by the row
    std::vector<std::pair<int, int>> crossings; // pixel and winding
    for (int y = top; y < bottom; y++) {
        std::erase_if(crossed, [y](const TSide& side) { return side.Bottom.Y <= y; });
        for (; next != sides.end() && next->Top.Y == y; ++next)
            crossed.push_back(*next);
        crossings.clear();
        for (const TSide& side : crossed)
            crossings.push_back({side.PixelAt(y), side.Winding});
        std::ranges::sort(crossings);

        int winding = 0;
        for (size_t i = 0; i + 1 < crossings.size(); i++) {
            winding += crossings[i].second;
            if (winding != 0)
                builder.Add(y, crossings[i].first, crossings[i + 1].first);
        }
    }
    return builder.Region();
}

TLine::TLine(TPoint from, TPoint to)
    : From_(Near(from)), To_(Near(to)),
      Length_(std::max(std::abs(To_.X - From_.X), std::abs(To_.Y - From_.Y))) {}

// Rounds halves to the smaller coordinate, in whichever direction the line is drawn.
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

void TLine::AddTo(TRegionBuilder& region, int first, int end, int width) const {
    if (first >= end)
        return;
    const int before = width / 2;
    const TPoint one = At(first);
    const TPoint other = At(end - 1);
    const TPoint corner{std::min(one.X, other.X) - before, std::min(one.Y, other.Y) - before};
    const int height = std::abs(one.Y - other.Y) + width;
    if (Straight()) {
        const int right = corner.X + std::abs(one.X - other.X) + width;
        for (int y = 0; y < height; y++)
            region.Add(corner.Y + y, corner.X, right);
        return;
    }

    // A round pen that moves along a line covers one run of every row.
    std::vector<int> insets(width);
    for (int y = 0; y < width; y++)
        insets[y] = EllipseInset(width, width, y);
    std::vector<std::pair<int, int>> rows(height, {Far() * 2, -Far() * 2});
    for (int i = first; i < end; i++) {
        const TPoint pen = At(i) - TPoint{before, before};
        for (int y = 0; y < width; y++) {
            auto& [left, right] = rows[pen.Y - corner.Y + y];
            left = std::min(left, pen.X + insets[y]);
            right = std::max(right, pen.X + width - insets[y]);
        }
    }
    for (int y = 0; y < height; y++)
        region.Add(corner.Y + y, rows[y].first, rows[y].second);
}
