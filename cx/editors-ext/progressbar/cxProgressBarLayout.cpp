#include "cxProgressBarLayout.h"

#include "Numbers.h"

void TcxProgressBarRange::SetMin(double min) {
    Min = min;
    for (double* value : {&Max, &Overload, &Peak})
        *value = std::max(*value, min);
}

void TcxProgressBarRange::SetMax(double max) {
    if (max < Min)
        return;
    Max = max;
    Overload = std::min(Overload, max);
    Peak = std::min(Peak, max);
}

int TcxProgressBarRange::PercentOf(double position) const {
    return int(std::min<qint64>(Round((position - Min) / Span() * 100), 100));
}

int TcxProgressBarRoom::OffsetOf(double value, const TcxProgressBarRange& range) const {
    return int(std::clamp((value - range.Min) * Length() / range.Span(), 0.0, double(Length())));
}

TRect TcxProgressBarRoom::Part(int from, int to) const {
    if (IsVertical())
        return {Rect.Left, Rect.Bottom - to, Rect.Right, Rect.Bottom - from};
    return {Rect.Left + from, Rect.Top, Rect.Left + to, Rect.Bottom};
}

TRect TcxProgressBarRoom::PeakMark(double peak, int size, const TcxProgressBarRange& range) const {
    const int from = std::min(OffsetOf(peak, range), Length() - size);
    return Part(from, from + size);
}

std::vector<TcxProgressBarSegment> ProgressBarLights(const TcxProgressBarRoom& room, int filled,
                                                     int lightSize, bool showsFirst) {
    static constexpr int Gap = 2;
    const int step = lightSize + Gap;
    const int first = room.IsVertical() ? 1 : 0; // a standing bar leaves its lowest row free
    std::vector<TcxProgressBarSegment> lights;
    int boundary = 0;
    for (; boundary + step < filled; boundary += step)
        lights.push_back({first + boundary, first + boundary + lightSize, boundary + step});
    if ((boundary > 0 || showsFirst) && first + boundary < filled)
        lights.push_back({first + boundary, filled, boundary});
    return lights;
}

TColor GradientColor(TColor from, TColor to, int step, int count) {
    const QColor a = ToQColor(from);
    const QColor b = ToQColor(to);
    const auto mix = [&](int x, int y) {
        return std::clamp(x + (y - x) * step / std::max(count, 1), 0, 255);
    };
    return RGB(mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue()));
}
