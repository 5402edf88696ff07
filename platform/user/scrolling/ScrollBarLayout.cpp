#include "ScrollBarLayout.h"

#include "Metrics.h"

// length * part / whole, rounded, for any ints without overflow. `whole` is positive.
static qint64 Share(qint64 length, qint64 part, qint64 whole) {
    return (2 * length * part + whole) / (2 * whole);
}

int ThumbLength(int track, const TScrollRange& range, int shortest) {
    const qint64 whole = qint64(range.Max) - range.Min + 1;
    return std::max(int(Share(track, std::min<qint64>(range.Page, whole), whole)), shortest);
}

int ThumbPlace(int way, qint64 step, qint64 steps) {
    return steps <= 0 ? 0 : int(Share(way, std::clamp<qint64>(step, 0, steps), steps));
}

qint64 ThumbStep(int way, int start, qint64 steps) {
    return way <= 0 || steps <= 0 ? 0 : Share(steps, std::clamp(start, 0, way), way);
}

static constexpr int MinThumbLength = 8;

TScrollBarLayout::TSpan TScrollBarLayout::Track() const {
    const int arrow = std::min(Metrics().ScrollBarSize, Length() / 2);
    return {arrow, Length() - arrow};
}

TScrollBarLayout::TSpan TScrollBarLayout::Thumb() const {
    const TSpan track = Track();
    const int room = track.End - track.Start;
    if (!Active() || room <= MinThumbLength)
        return {track.Start, track.Start};
    const int length = Range.Page <= 0 ? std::min(Metrics().ScrollThumbSize, room)
                                       : ThumbLength(room, Range, MinThumbLength);
    const qint64 way = qint64(Range.LastPosition()) - Range.Min;
    const int start = track.Start + ThumbPlace(room - length, qint64(Position) - Range.Min, way);
    return {start, start + length};
}

int TScrollBarLayout::PositionAt(int thumbStart) const {
    const TSpan track = Track();
    const TSpan thumb = Thumb();
    const int room = track.End - track.Start - (thumb.End - thumb.Start);
    if (room <= 0)
        return Position;
    const qint64 way = qint64(Range.LastPosition()) - Range.Min;
    return int(Range.Min + ThumbStep(room, thumbStart - track.Start, way));
}

TRect TScrollBarLayout::PartRect(TScrollBarPart part) const {
    const TSpan track = Track();
    const TSpan thumb = Thumb();
    const TSpan spans[] = {{},    {0, track.Start},       {track.Start, thumb.Start},
                           thumb, {thumb.End, track.End}, {track.End, Length()}};
    const TSpan span = spans[int(part)];
    return Kind == sbVertical ? TRect{Rect.Left, Rect.Top + span.Start, Rect.Right, Rect.Top + span.End}
                              : TRect{Rect.Left + span.Start, Rect.Top, Rect.Left + span.End, Rect.Bottom};
}

TScrollBarPart TScrollBarLayout::PartAt(TPoint point) const {
    using enum TScrollBarPart;
    for (const TScrollBarPart part : {LineUp, PageUp, Thumb, PageDown, LineDown})
        if (PartRect(part).Contains(point))
            return part;
    return None;
}

int ScrolledPosition(const TScrollRange& range, int position, TScrollSteps steps, TScrollCode code,
                     int trackPosition) {
    const auto target = [&]() -> qint64 {
        switch (code) {
        case scLineUp:
            return qint64(position) - steps.Line;
        case scLineDown:
            return qint64(position) + steps.Line;
        case scPageUp:
            return qint64(position) - steps.Page;
        case scPageDown:
            return qint64(position) + steps.Page;
        case scTop:
            return range.Min;
        case scBottom:
            return range.LastPosition();
        case scPosition:
        case scTrack:
            return trackPosition;
        default:
            return position;
        }
    };
    return int(std::clamp<qint64>(target(), range.Min, range.LastPosition()));
}
