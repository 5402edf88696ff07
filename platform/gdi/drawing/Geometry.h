#pragma once

#include <QPoint>
#include <QRect>

#include <algorithm>

struct TPoint {
    int X = 0;
    int Y = 0;

    bool operator==(const TPoint&) const = default;
    TPoint operator+(TPoint other) const { return {X + other.X, Y + other.Y}; }
    TPoint operator-(TPoint other) const { return {X - other.X, Y - other.Y}; }
    operator QPoint() const { return {X, Y}; }
};

struct TSize {
    int Width = 0;
    int Height = 0;

    bool operator==(const TSize&) const = default;
};

// The right and bottom edge lie outside.
struct TRect {
    int Left = 0;
    int Top = 0;
    int Right = 0;
    int Bottom = 0;

    // The limit of places and sizes: sums of several still fit into an int.
    static constexpr int Farthest = 1 << 27;
    static TRect Bounds(int left, int top, int width, int height) {
        const auto limit = [](int number) { return std::clamp(number, -Farthest, Farthest); };
        const TPoint corner{limit(left), limit(top)};
        return {corner.X, corner.Y, corner.X + limit(width), corner.Y + limit(height)};
    }
    static TRect From(const QRect& r) { return Bounds(r.x(), r.y(), r.width(), r.height()); }

    bool operator==(const TRect&) const = default;
    operator QRect() const { return {Left, Top, Width(), Height()}; }

    int Width() const { return Right - Left; }
    int Height() const { return Bottom - Top; }
    TSize Size() const { return {Width(), Height()}; }
    TPoint TopLeft() const { return {Left, Top}; }
    bool Empty() const { return Right <= Left || Bottom <= Top; }
    bool Contains(TPoint p) const { return p.X >= Left && p.X < Right && p.Y >= Top && p.Y < Bottom; }

    TRect Moved(int dx, int dy) const { return {Left + dx, Top + dy, Right + dx, Bottom + dy}; }
    TRect Inflated(int dx, int dy) const { return {Left - dx, Top - dy, Right + dx, Bottom + dy}; }
    TRect Intersected(const TRect& r) const { // empty rectangles come out as 0, 0, 0, 0
        const TRect result{std::max(Left, r.Left), std::max(Top, r.Top), std::min(Right, r.Right),
                           std::min(Bottom, r.Bottom)};
        return result.Empty() ? TRect() : result;
    }
    TRect United(const TRect& r) const { // an empty rectangle adds nothing
        if (Empty())
            return r.Empty() ? TRect() : r;
        if (r.Empty())
            return *this;
        return {std::min(Left, r.Left), std::min(Top, r.Top), std::max(Right, r.Right),
                std::max(Bottom, r.Bottom)};
    }
};
