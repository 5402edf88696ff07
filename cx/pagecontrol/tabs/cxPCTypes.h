#pragma once

#include "Geometry.h"
#include "Messages.h"

#include <QObject>

namespace cxPC {
Q_NAMESPACE

// Where the tabs of a control lie, and at which side of the page a tab is.
enum TcxTabPosition { tpTop, tpBottom, tpLeft, tpRight };
Q_ENUM_NS(TcxTabPosition)

enum TcxPCNavigatorPosition { npLeftTop, npLeftBottom, npRightTop, npRightBottom };
Q_ENUM_NS(TcxPCNavigatorPosition)

enum TcxPCOption { pcoGoDialog = 1, pcoNoArrows = 2, pcoSort = 4, pcoTopToBottomText = 8 };
Q_DECLARE_FLAGS(TcxPCOptions, TcxPCOption)
Q_FLAG_NS(TcxPCOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxPCOptions)
} // namespace cxPC
using namespace cxPC;

// The buttons beside a row of tabs that doesn't fit.
enum TcxPCNavigatorButton { nbNone = 0, nbBack = 1, nbForward = 2, nbGoDialog = 4 };
Q_DECLARE_FLAGS(TcxPCNavigatorButtons, TcxPCNavigatorButton)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxPCNavigatorButtons)
enum TcxPCNavigatorButtonState { nbsNormal, nbsPressed, nbsHot, nbsDisabled };

// What a painter is told about a tab.
enum class TcxTabChange {
    Content,
    Enabled,
    ControlFocus, // of the current tab, when its control gains or loses the focus
    Highlighted,
    Hot,
    Current,
    Layout, // for the control only: everything is laid out anew
    Pressed,
    Selected,
    Focused, // by the keyboard
};

// How far text and images are turned.
enum class TcxPCRotation { None, CounterClockwise, Clockwise, Half };

// One axis of the screen, so that code for tabs on all four sides is written only once: along the tabs and
// across them.
class TcxPCAxis {
public:
    static constexpr TcxPCAxis Horizontal() { return TcxPCAxis(false); }
    static constexpr TcxPCAxis Vertical() { return TcxPCAxis(true); }
    static constexpr TcxPCAxis Along(TcxTabPosition position) {
        return TcxPCAxis(position == tpLeft || position == tpRight);
    }
    static constexpr TcxPCAxis Across(TcxTabPosition position) { return Along(position).Other(); }
    constexpr TcxPCAxis Other() const { return TcxPCAxis(!Vertical_); }
    constexpr bool IsVertical() const { return Vertical_; }
    constexpr bool operator==(const TcxPCAxis&) const = default;

    int Start(const TRect& r) const { return Vertical_ ? r.Top : r.Left; }
    int& Start(TRect& r) const { return Vertical_ ? r.Top : r.Left; }
    int End(const TRect& r) const { return Vertical_ ? r.Bottom : r.Right; }
    int& End(TRect& r) const { return Vertical_ ? r.Bottom : r.Right; }
    int Length(const TRect& r) const { return End(r) - Start(r); }
    int Of(const TPoint& p) const { return Vertical_ ? p.Y : p.X; }
    int& Of(TPoint& p) const { return Vertical_ ? p.Y : p.X; }
    int Of(TSize s) const { return Vertical_ ? s.Height : s.Width; }

    // A rectangle from its extent on this axis and on the other one.
    TRect Rect(int start, int end, int otherStart, int otherEnd) const {
        return Vertical_ ? TRect{otherStart, start, otherEnd, end} : TRect{start, otherStart, end, otherEnd};
    }

private:
    explicit constexpr TcxPCAxis(bool vertical) : Vertical_(vertical) {}

    bool Vertical_;
};

// Whether the tabs lie before the page: above it, or left of it.
constexpr bool IsNearSide(TcxTabPosition position) {
    return position == tpTop || position == tpLeft;
}

// Where the go dialog opens from its button, so that it stays within the control.
struct TcxPCGoDialogWay {
    bool ToLeft = false;
    bool Upwards = false;
};
constexpr TcxPCGoDialogWay GoDialogWay(TcxTabPosition side, TcxPCNavigatorPosition navigator) {
    if (side == tpTop || side == tpBottom)
        return {navigator == npRightTop || navigator == npRightBottom, side == tpBottom};
    return {side == tpRight, navigator == npLeftBottom || navigator == npRightBottom};
}

// The parts of a shape at one side of the page, in coordinates as if it lay at the top: along the tabs, and
// from the outer edge towards the page.
class TcxPCSideFrame {
public:
    TcxPCSideFrame(const TRect& bounds, TcxTabPosition side) : Bounds_(bounds), Side_(side) {}

    int Length() const { return TcxPCAxis::Along(Side_).Length(Bounds_); }
    int Depth() const { return TcxPCAxis::Across(Side_).Length(Bounds_); }
    TRect Part(int alongStart, int alongEnd, int depthStart, int depthEnd) const {
        const TcxPCAxis axis = TcxPCAxis::Along(Side_);
        const TcxPCAxis across = axis.Other();
        const int start = axis.Start(Bounds_);
        const bool near = IsNearSide(Side_);
        return axis.Rect(start + alongStart, start + alongEnd,
                         near ? across.Start(Bounds_) + depthStart : across.End(Bounds_) - depthEnd,
                         near ? across.Start(Bounds_) + depthEnd : across.End(Bounds_) - depthStart);
    }

private:
    TRect Bounds_;
    TcxTabPosition Side_;
};

// Adds to each edge what the correction has for it.
inline TRect OffsetRectByCorrection(const TRect& r, const TInsets& correction) {
    return {r.Left + correction.Left, r.Top + correction.Top, r.Right + correction.Right,
            r.Bottom + correction.Bottom};
}

// An inverted rectangle becomes an empty one at its start.
inline TRect NormalizeRect(const TRect& r) {
    return {r.Left, r.Top, std::max(r.Left, r.Right), std::max(r.Top, r.Bottom)};
}
