#include "cxScrollBarLayout.h"

qint64 TcxScrollBarLayout::Steps() const {
    return qint64(Max) - Min + (PageSize > 0 ? 1 - qint64(PageSize) : 0);
}

TcxScrollBarLayout::TThumb TcxScrollBarLayout::PlaceThumb(int position) const {
    const int track = TrackLength();
    const int shortest = PageSize > 0 ? MinThumbLength : FixedThumbLength;
    if (!Enabled || track < shortest || (PageSize > 0 && Max == Min))
        return {};
    const int length = PageSize > 0 ? ThumbLength(track, {Min, Max, PageSize}, shortest) : shortest;
    return {TrackStart() + ThumbPlace(track - length, qint64(position) - Min, Steps()), length};
}

TcxScrollBarLayout::TThumb TcxScrollBarLayout::MoveThumb(TThumb thumb, int distance) const {
    return {std::clamp(thumb.Start + distance, TrackStart(), TrackEnd() - thumb.Length), thumb.Length};
}

int TcxScrollBarLayout::PositionOf(TThumb thumb) const {
    return int(Min + ThumbStep(TrackLength() - thumb.Length, thumb.Start - TrackStart(), Steps()));
}

TRect TcxScrollBarLayout::PartRect(TcxScrollPart part, TThumb thumb) const {
    const auto span = [this](int start, int end) -> TRect {
        if (start >= end)
            return {};
        return Kind == sbHorizontal ? TRect{start, 0, end, Size.Height} : TRect{0, start, Size.Width, end};
    };
    const bool hasThumb = thumb.Length > 0;
    switch (part) {
    case spLineUp:
        return span(0, TrackStart());
    case spLineDown:
        return span(TrackEnd(), Length());
    case spThumb:
        return span(thumb.Start, thumb.End());
    case spPageUp:
        return hasThumb ? span(TrackStart(), thumb.Start) : TRect();
    case spPageDown:
        return hasThumb ? span(thumb.End(), TrackEnd()) : TRect();
    default:
        return {};
    }
}

TcxScrollPart TcxScrollBarLayout::PartAt(TPoint point, TThumb thumb) const {
    for (const TcxScrollPart part : {spLineUp, spLineDown, spThumb, spPageUp, spPageDown})
        if (PartRect(part, thumb).Contains(point))
            return part;
    return spNone;
}

TRect TcxScrollBarLayout::DragTolerance() const {
    constexpr int along = 34;
    constexpr int across = 136;
    const TRect bar{0, 0, Size.Width, Size.Height};
    return Kind == sbHorizontal ? bar.Inflated(along, across) : bar.Inflated(across, along);
}
