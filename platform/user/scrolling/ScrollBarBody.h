#pragma once

#include "Canvas.h"

#include <functional>

namespace ScrollBars {
Q_NAMESPACE

enum TScrollCode {
    scLineUp, // or left, as in all of these
    scLineDown,
    scPageUp,
    scPageDown,
    scPosition, // the thumb has been let go
    scTrack,    // and is being dragged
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

    int LastPosition() const { return int(std::max<qint64>(Min, qint64(Max) - std::max(Page - 1, 0))); }
    bool CanScroll() const { return LastPosition() > Min; }
    bool operator==(const TScrollRange&) const = default;
};

// Where a scroll bar goes from a position when it is used. The track position counts for scTrack and
// scPosition.
struct TScrollSteps {
    int Line = 1;
    int Page = 1;
};
int ScrolledPosition(const TScrollRange& range, int position, TScrollSteps steps, TScrollCode code,
                     int trackPosition);

// A scroll bar that lies in some control: its parts, what the mouse does with them, and its look. Arrows and
// track repeat while they are held.
class TScrollBarBody {
public:
    explicit TScrollBarBody(TScrollBarKind kind) : Kind(kind) {}
    ~TScrollBarBody();
    TScrollBarBody(const TScrollBarBody&) = delete;
    TScrollBarBody& operator=(const TScrollBarBody&) = delete;

    TScrollBarKind Kind;
    TRect Rect; // in the control
    TScrollRange Range;
    int Position = 0;
    bool Enabled = true; // looks disabled anyway while there is nothing to scroll

    // What the user does. The position counts for scTrack and scPosition only. The handler moves Position.
    std::function<void(TScrollCode code, int position)> OnScroll;
    std::function<void()> OnInvalidate;

    TRect PartRect(TScrollBarPart part) const;
    TScrollBarPart PartAt(TPoint point) const;
    void Paint(TCanvas& canvas) const;

    void Press(TPoint point);
    void MoveTo(TPoint point);
    void Release();
    bool Pressed() const { return Pressed_ != TScrollBarPart::None; }
    int TrackPosition() const { return Pressed_ == TScrollBarPart::Thumb ? Track_ : Position; }

private:
    struct TSpan {
        int Start = 0;
        int End = 0;
    };
    bool Active() const { return Enabled && Range.CanScroll(); }
    int Length() const { return Kind == sbVertical ? Rect.Height() : Rect.Width(); }
    int Along(TPoint point) const { return Kind == sbVertical ? point.Y - Rect.Top : point.X - Rect.Left; }
    TSpan Track() const;
    TSpan Thumb() const; // empty when there is no room for one
    int PositionAt(int thumbStart) const;
    void Repeat(int delay);
    void StopRepeating();
    void Scroll(TScrollCode code, int position = 0);
    void Invalidate();

    TScrollBarPart Pressed_ = TScrollBarPart::None;
    TPoint Pointer_;
    int Grip_ = 0;  // where the thumb was taken
    int Track_ = 0; // the position to which it has been dragged
    int Timer_ = 0;
};
