#include "ScrollBarLayout.h"

#include "Metrics.h"

static constexpr int MinThumbLength = 8;

TScrollBarLayout::TSpan TScrollBarLayout::Track() const {
    const int arrow = std::min(Metrics().ScrollBarSize, Length() / 2);
    return {arrow, Length() - arrow};
}

// The thumb covers the share of the track that the page covers of the range.
TScrollBarLayout::TSpan TScrollBarLayout::Thumb() const {
    const TSpan track = Track();
    const int room = track.End - track.Start;
    if (!Active() || room <= MinThumbLength)
        return {track.Start, track.Start};
    const qint64 range = qint64(Range.Max) - Range.Min + 1;
    const int length = Range.Page <= 0 ? std::min(Metrics().ScrollThumbSize, room)
                                       : std::max(int(qint64(room) * Range.Page / range), MinThumbLength);
    const qint64 way = qint64(Range.LastPosition()) - Range.Min;
    const qint64 done = std::clamp<qint64>(qint64(Position) - Range.Min, 0, way);
    const int start = track.Start + int((done * (room - length) + way / 2) / way);
    return {start, start + length};
}

int TScrollBarLayout::PositionAt(int thumbStart) const {
    const TSpan track = Track();
    const TSpan thumb = Thumb();
    const int room = track.End - track.Start - (thumb.End - thumb.Start);
    if (room <= 0)
        return Position;
    const qint64 start = std::clamp(thumbStart - track.Start, 0, room);
    const qint64 way = qint64(Range.LastPosition()) - Range.Min;
    return int(Range.Min + (start * way + room / 2) / room);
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
