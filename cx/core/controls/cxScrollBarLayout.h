#pragma once

#include "ScrollBarBody.h"
#include "cxLookAndFeelPainters.h"

// Where the parts of a scroll bar lie, from numbers alone.
struct TcxScrollBarLayout {
    TScrollBarKind Kind = sbHorizontal;
    TSize Size;
    int Min = 0;
    int Max = 100;
    int PageSize = 0;
    int ArrowLength = 16;
    int MinThumbLength = 8;
    int FixedThumbLength = 16; // without a page
    bool Enabled = true;

    struct TThumb {
        int Start = 0;
        int Length = 0; // 0: there is none
        int End() const { return Start + Length; }
        bool operator==(const TThumb&) const = default;
    };

    int Length() const { return Kind == sbHorizontal ? Size.Width : Size.Height; }
    int TrackStart() const { return std::min(ArrowLength, Length() / 2); }
    int TrackEnd() const { return Length() - TrackStart(); }
    int TrackLength() const { return TrackEnd() - TrackStart(); }

    TThumb PlaceThumb(int position) const;
    TThumb MoveThumb(TThumb thumb, int distance) const; // within the track
    int PositionOf(TThumb thumb) const;

    TRect PartRect(TcxScrollPart part, TThumb thumb) const; // empty when it isn't there
    TcxScrollPart PartAt(TPoint point, TThumb thumb) const;
    TRect DragTolerance() const; // the thumb follows the mouse in here

private:
    qint64 Steps() const; // from the first to the last position, which shows the last page
};
