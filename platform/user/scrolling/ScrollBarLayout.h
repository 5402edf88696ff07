#pragma once

#include "Geometry.h"

class TCanvas;

// What a scroll bar says about its window: `Page` of the values from Min to Max are seen, from Pos on.
struct TScrollRange {
    int Min = 0;
    int Max = 0;
    int Page = 0; // 0: the bar only chooses a value
    int Pos = 0;

    qint64 LastPos() const { return std::max<qint64>(qint64(Max) - std::max(Page - 1, 0), Min); }
    bool Scrolls() const { return LastPos() > Min; }
    bool operator==(const TScrollRange&) const = default;
};

enum class TScrollBarPart { None, LineUp, PageUp, Thumb, PageDown, LineDown }; // up is also left

// Where the parts of a scroll bar are.
class TScrollBarLayout {
public:
    TScrollBarLayout(const TRect& bar, bool vertical, const TScrollRange& range);

    TRect PartRect(TScrollBarPart part) const;
    TScrollBarPart PartAt(TPoint point) const;
    int PosOfThumb(int thumbStart) const; // the position that a thumb dragged to there stands for

    bool Vertical() const { return Vertical_; }
    int Along(TPoint point) const { return Vertical_ ? point.Y : point.X; }
    const TScrollRange& Range() const { return Range_; }

private:
    struct TSpan {
        int Start, End;
    };
    TSpan PartSpan(TScrollBarPart part) const;

    TRect Bar_;
    bool Vertical_;
    TScrollRange Range_;
    TSpan Track_; // between the arrows
    TSpan Thumb_;
};

void DrawScrollBar(TCanvas& canvas, const TScrollBarLayout& layout, bool enabled, TScrollBarPart pressed);
