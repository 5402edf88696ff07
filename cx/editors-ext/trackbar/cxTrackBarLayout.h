#pragma once

#include "Colors.h"
#include "Geometry.h"

#include <limits>
#include <optional>
#include <vector>

namespace cxTrackBarLayout {
Q_NAMESPACE

enum TcxTrackBarOrientation { tboHorizontal, tboVertical };
Q_ENUM_NS(TcxTrackBarOrientation)

enum TcxTrackBarTextOrientation { tbtoHorizontal, tbtoVertical };
Q_ENUM_NS(TcxTrackBarTextOrientation)

enum TcxTrackBarThumbType { cxttNone, cxttRegular, cxttCustom };
Q_ENUM_NS(TcxTrackBarThumbType)

enum TcxTrackBarTickType { tbttTicks, tbttNumbers, tbttValueNumber };
Q_ENUM_NS(TcxTrackBarTickType)

enum TcxTrackBarTickMarks { cxtmBoth, cxtmTopLeft, cxtmBottomRight }; // the thumb points to them
Q_ENUM_NS(TcxTrackBarTickMarks)
} // namespace cxTrackBarLayout
using namespace cxTrackBarLayout;

// All that decides how a track bar looks, but for its position.
struct TcxTrackBarSettings {
    int Min = 0;
    int Max = 10;
    int Frequency = 1; // ticks are at its multiples, and at both ends
    TcxTrackBarOrientation Orientation = tboHorizontal;
    int BorderWidth = 0;
    bool AutoSize = true; // track and thumb are as thick as there is room

    bool ShowTrack = true;
    int TrackSize = 5;
    TColor TrackColor = clWindow;

    int SelectionStart = 0;
    int SelectionEnd = 0;
    TColor SelectionColor = clHighlight;

    TcxTrackBarThumbType ThumbType = cxttRegular;
    int ThumbWidth = 7;
    int ThumbHeight = 12;
    TColor ThumbColor = clBtnFace;
    TColor ThumbHighlightColor = clSilver;

    bool ShowTicks = true;
    TcxTrackBarTickMarks TickMarks = cxtmBottomRight;
    TcxTrackBarTickType TickType = tbttTicks;
    TcxTrackBarTextOrientation TextOrientation = tbtoHorizontal;
    int TickSize = 3;
    TColor TickColor = clWindowText;

    bool operator==(const TcxTrackBarSettings&) const = default;
    bool IsVertical() const { return Orientation == tboVertical; }
    bool HasTicksBefore() const { return TickMarks != cxtmBottomRight; } // above, or left
    bool HasTicksBehind() const { return TickMarks != cxtmTopLeft; }
    int Clamp(int value) const { return value < Min ? Min : value > Max ? Max : value; }
};

// What a layout needs beside the settings.
struct TcxTrackBarRoom {
    TRect Bounds;
    int TickDepth = 0;                     // of lines or numbers, away from the bar
    std::optional<TSize> CustomThumb = {}; // along and across the bar
    bool Themed = false;
};

// Where the parts of a track bar are.
struct TcxTrackBarLayout {
    TRect Content;
    TRect Track;
    TRect Thumb;
    TRect Selection; // empty: none
    int ThumbLength = 0;
    int Travel = 0;   // of the thumb; 0 or less when the bar is no longer than it
    double Range = 1; // that lies on it
    int Min = 0;

    bool operator==(const TcxTrackBarLayout&) const = default;
    int OffsetOf(int value) const { return int((double(value) - Min) * Travel / Range); } // on the track
};

TcxTrackBarLayout LayOutTrackBar(const TcxTrackBarSettings& settings, const TcxTrackBarRoom& room,
                                 int position);

// The values that have a tick. Of several on one pixel only the first has one, and `position`.
std::vector<int> TrackBarTicks(const TcxTrackBarSettings& settings, const TcxTrackBarLayout& layout,
                               int position);

// The value at a distance from the beginning of the track, also beyond its ends.
std::optional<int> TrackBarValueAt(const TcxTrackBarSettings& settings, const TcxTrackBarLayout& layout,
                                   int distance);
