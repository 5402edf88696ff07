#include "cxTrackBarLayout.h"

#include <cmath>

namespace {

constexpr int EndMargin = 7;
constexpr int MinThickness = 10;
constexpr int MaxThickness = 21;

// Lays a vertical bar down, and stands it up again.
TRect Turned(const TRect& rect) {
    return {rect.Top, rect.Left, rect.Bottom, rect.Right};
}

// Along and across the bar.
TSize ThumbSize(const TcxTrackBarSettings& settings, const TcxTrackBarRoom& room, int trackSize) {
    if (room.CustomThumb)
        return *room.CustomThumb;
    if (!settings.AutoSize)
        return {settings.ThumbWidth, settings.ThumbHeight - 1};
    const int even = trackSize % 2 == 0 ? trackSize : trackSize + (settings.IsVertical() ? -1 : 1);
    return {even, 2 * even - 1};
}

TRect PlaceThumb(const TcxTrackBarSettings& settings, const TcxTrackBarLayout& layout, int extent,
                 int position) {
    const TRect& track = layout.Track;
    const int left = track.Left + layout.OffsetOf(position);
    const int top = track.Top + track.Height() / 2 - extent / 2;
    const int towardsTicks = settings.IsVertical() && settings.TickMarks == cxtmTopLeft ? 1 : 0;
    return {left, top - towardsTicks, left + layout.ThumbLength / 2 * 2, top + extent - 2 * towardsTicks};
}

TRect PlaceSelection(const TcxTrackBarSettings& settings, const TcxTrackBarLayout& layout) {
    const int start = settings.Clamp(settings.SelectionStart);
    const int end = settings.Clamp(settings.SelectionEnd);
    if (start >= end)
        return {};
    const TRect& track = layout.Track;
    const int origin = track.Left + layout.ThumbLength / 2;
    return {origin + layout.OffsetOf(start), track.Top + 2, origin + layout.OffsetOf(end) + 1,
            track.Bottom - (settings.IsVertical() ? 2 : 1)};
}

} // namespace

TcxTrackBarLayout LayOutTrackBar(const TcxTrackBarSettings& settings, const TcxTrackBarRoom& room,
                                 int position) {
    const bool vertical = settings.IsVertical();
    const TRect bounds = vertical ? Turned(room.Bounds) : room.Bounds;
    const int width = std::max(bounds.Width(), 0);
    const int height = std::max(bounds.Height(), 0);
    const int border = std::min({settings.BorderWidth, width / 2, height / 2});
    const int gap = border == 0 ? 1 : 0;
    const int before = gap + (settings.HasTicksBefore() ? room.TickDepth : 0);
    const int behind = gap + (settings.HasTicksBehind() ? room.TickDepth : 0);

    const int free = height - before - behind;
    int thickness = std::clamp(free, MinThickness, MaxThickness);
    if (room.CustomThumb)
        thickness = std::max(thickness, room.CustomThumb->Height);
    const int trackSize = settings.AutoSize ? thickness / 2 : settings.TrackSize;

    TcxTrackBarLayout layout;
    layout.Min = settings.Min;
    TRect& content = layout.Content;
    content.Left = bounds.Left + border + EndMargin;
    content.Right = bounds.Right - border - EndMargin;
    content.Top = bounds.Top + before + (free - thickness) / 2;
    content.Bottom = content.Top + thickness;
    layout.Track = content;
    layout.Track.Top = content.Top + (thickness - trackSize) / 2;
    layout.Track.Bottom = layout.Track.Top + trackSize;

    const TSize thumb = ThumbSize(settings, room, trackSize);
    layout.ThumbLength = thumb.Width;
    layout.Travel = std::max(layout.Track.Width(), 0) - thumb.Width;
    layout.Range = std::max(double(settings.Max) - settings.Min, 1.0);
    layout.Thumb = PlaceThumb(settings, layout, thumb.Height, settings.Clamp(position));
    if (room.Themed)
        layout.Thumb = layout.Thumb.Moved(1, 0);
    layout.Selection = PlaceSelection(settings, layout);

    if (vertical)
        for (TRect* part : {&layout.Content, &layout.Track, &layout.Thumb, &layout.Selection})
            *part = Turned(*part);
    return layout;
}

std::vector<int> TrackBarTicks(const TcxTrackBarSettings& settings, const TcxTrackBarLayout& layout,
                               int position) {
    std::vector<int> ticks{settings.Min};
    const qint64 step = settings.Frequency;
    if (step > 0 && layout.Travel > 0) {
        const auto firstFrom = [step](double value) { return qint64(std::ceil(value / step)) * step; };
        qint64 value = firstFrom(double(settings.Min) + 1);
        while (value < settings.Max) {
            ticks.push_back(int(value));
            const double nextPixel =
                settings.Min + (layout.OffsetOf(int(value)) + 1) * layout.Range / layout.Travel;
            value = std::max(value + step, firstFrom(nextPixel));
        }
        const auto place = std::ranges::lower_bound(ticks, position);
        if (position > settings.Min && position < settings.Max && position % step == 0 &&
            (place == ticks.end() || *place != position))
            ticks.insert(place, position);
    }
    if (settings.Max > settings.Min)
        ticks.push_back(settings.Max);
    return ticks;
}

std::optional<int> TrackBarValueAt(const TcxTrackBarSettings& settings, const TcxTrackBarLayout& layout,
                                   int distance) {
    if (layout.Travel <= 0)
        return std::nullopt;
    const double value = settings.Min + std::trunc(distance * layout.Range / layout.Travel);
    return int(std::clamp(value, double(settings.Min), double(settings.Max)));
}
