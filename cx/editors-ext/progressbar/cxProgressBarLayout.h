#pragma once

#include "Colors.h"
#include "Shapes.h"

#include <QObject>
#include <vector>

namespace cxProgressBarLayout {
Q_NAMESPACE

enum TcxProgressBarOrientation { cxorHorizontal, cxorVertical }; // a standing bar grows upwards
Q_ENUM_NS(TcxProgressBarOrientation)

enum TcxProgressBarBarStyle {
    cxbsSolid,
    cxbsLEDs,
    cxbsGradient,
    cxbsGradientLEDs,
    cxbsBitmap,
    cxbsBitmapLEDs
};
Q_ENUM_NS(TcxProgressBarBarStyle)
} // namespace cxProgressBarLayout
using namespace cxProgressBarLayout;

// The values that a bar shows.
struct TcxProgressBarRange {
    double Min = 0;
    double Max = 100;
    double Overload = 80; // from here on it is too much
    double Peak = 0;      // the highest that was reached

    double Clamp(double value) const { return Min < Max ? std::clamp(value, Min, Max) : value; }
    double Span() const { return std::max(Max - Min, 1.0); }
    int PercentOf(double position) const;
    void SetMin(double min); // lifts the others
    void SetMax(double max); // lowers the others; ignored below Min
    bool operator==(const TcxProgressBarRange&) const = default;
};

// The room of a bar, measured in pixels from where it begins to grow.
struct TcxProgressBarRoom {
    TRect Rect;
    TcxProgressBarOrientation Orientation = cxorHorizontal;

    bool IsVertical() const { return Orientation == cxorVertical; }
    int Length() const { return std::max(IsVertical() ? Rect.Height() : Rect.Width(), 0); }
    int Thickness() const { return std::max(IsVertical() ? Rect.Width() : Rect.Height(), 0); }
    int OffsetOf(double value, const TcxProgressBarRange& range) const;
    TRect Part(int from, int to) const;
    TRect PeakMark(double peak, int size, const TcxProgressBarRange& range) const;
    bool operator==(const TcxProgressBarRoom&) const = default;
};

// A piece of the bar in one colour. Boundary is where the colour is taken from.
struct TcxProgressBarSegment {
    int From, To, Boundary;
};
// The lights of a bar that is filled up to a length. The last one grows, but the first appears only when it
// is whole, unless `showsFirst`.
std::vector<TcxProgressBarSegment> ProgressBarLights(const TcxProgressBarRoom& room, int filled,
                                                     int lightSize, bool showsFirst);

TColor GradientColor(TColor from, TColor to, int step, int count);
