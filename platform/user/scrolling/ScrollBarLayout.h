#pragma once

#include "Geometry.h"

#include <QObject>

namespace ScrollBars {
Q_NAMESPACE

enum TScrollCode {
    scLineUp, // or left, as in all of these
    scLineDown,
    scPageUp,
    scPageDown,
    scPosition, // the thumb has been let go
    scTrack,    // the thumb is being dragged
    scTop,
    scBottom,
    scEndScroll
};
Q_ENUM_NS(TScrollCode)
enum TScrollBarKind { sbHorizontal, sbVertical };
Q_ENUM_NS(TScrollBarKind)
} // namespace ScrollBars
using namespace ScrollBars;

enum class TScrollBarPart { None, LineUp, PageUp, Thumb, PageDown, LineDown };

// What a scroll bar scrolls over. The page is how much of it shows at once.
struct TScrollRange {
    int Min = 0;
    int Max = 100;
    int Page = 0;

    int LastPosition() const { return int(std::max<qint64>(Min, qint64(Max) - (std::max(Page, 1) - 1))); }
    bool CanScroll() const { return LastPosition() > Min; }
    bool operator==(const TScrollRange&) const = default;
};

// The position to which a scroll code leads. `trackPosition` counts for scTrack and scPosition only.
struct TScrollSteps {
    int Line = 1;
    int Page = 1;
};
int ScrolledPosition(const TScrollRange& range, int position, TScrollSteps steps, TScrollCode code,
                     int trackPosition);

// ThumbLength: the page's share of the track, but not below `shortest`. ThumbPlace: where the thumb stands at
// a step when it can move by `way` pixels. ThumbStep: the step at which it stands there.
int ThumbLength(int track, const TScrollRange& range, int shortest);
int ThumbPlace(int way, qint64 step, qint64 steps);
qint64 ThumbStep(int way, int start, qint64 steps);

// Where the parts of a scroll bar lie, and which position a place of the thumb stands for.
struct TScrollBarLayout {
    TScrollBarKind Kind = sbHorizontal;
    TRect Rect; // in the control
    TScrollRange Range;
    int Position = 0;
    bool Enabled = true; // looks disabled anyway while there is nothing to scroll

    bool Active() const { return Enabled && Range.CanScroll(); }
    int Along(TPoint point) const { return Kind == sbVertical ? point.Y - Rect.Top : point.X - Rect.Left; }
    TRect PartRect(TScrollBarPart part) const; // empty when there is no room for it
    TScrollBarPart PartAt(TPoint point) const;
    int ThumbStart() const { return Thumb().Start; } // along the bar
    int PositionAt(int thumbStart) const;

private:
    struct TSpan {
        int Start = 0;
        int End = 0;
    };
    int Length() const { return Kind == sbVertical ? Rect.Height() : Rect.Width(); }
    TSpan Track() const;
    TSpan Thumb() const;
};
