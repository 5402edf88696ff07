#pragma once

#include "Geometry.h"
#include "cxCalendarDates.h"

namespace cxDateButtons {
Q_NAMESPACE

enum TDateButton { btnClear = 1, btnToday = 2 };
Q_DECLARE_FLAGS(TDateButtons, TDateButton)
Q_FLAG_NS(TDateButtons)
Q_DECLARE_OPERATORS_FOR_FLAGS(TDateButtons)
} // namespace cxDateButtons
using namespace cxDateButtons;

// The places of a calendar's parts, which follow from its font.
struct TcxCalendarLayout {
    TSize Digit;           // the size of "0"
    int TextHeight = 0;    // of letters that reach up and down
    int FontSize = 0;      // in points
    int ButtonCaption = 0; // the wider one
    TDateButtons Buttons;
    bool Flat = true;

    int ColumnWidth() const { return 3 * Digit.Width; }
    int RowHeight() const { return Digit.Height + 2; }
    TSize Size() const;

    TRect HeaderRect() const;
    TRect ArrowRect(bool right) const;
    TRect CaptionRect() const; // between the arrows
    TRect DayNameRect(int column) const;
    TRect DaysRect() const;
    TRect DayRect(int row, int column) const;
    bool DayAt(TPoint point, int& row, int& column) const;
    int ButtonLineTop() const; // the line above the buttons
    TRect ButtonRect(TDateButton button) const;

private:
    int SideMargin() const { return 2 * Digit.Width; }
    int HeaderHeight() const { return RowHeight() + 3; }
    int DayNamesHeight() const { return RowHeight() + 1; }
    int ButtonHeight() const;
    int ButtonAreaHeight() const;
};
