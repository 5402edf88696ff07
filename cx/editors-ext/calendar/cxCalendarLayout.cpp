#include "cxCalendarLayout.h"

#include "Numbers.h"

static constexpr int Weeks = TcxCalendarDates::WeekCount;
static constexpr int Days = TcxCalendarDates::WeekDays;

int TcxCalendarLayout::ButtonHeight() const {
    return MulDiv(TextHeight, 20, 13) + 1;
}

int TcxCalendarLayout::ButtonAreaHeight() const {
    return Buttons ? MulDiv(FontSize, 3, 4) + FontSize / 2 + ButtonHeight() - 1 : 0;
}

TSize TcxCalendarLayout::Size() const {
    return {2 * SideMargin() + Days * ColumnWidth(),
            HeaderHeight() + DayNamesHeight() + Weeks * RowHeight() + 2 + ButtonAreaHeight()};
}

// The header

TRect TcxCalendarLayout::HeaderRect() const {
    return {0, 0, Size().Width, HeaderHeight()};
}

TRect TcxCalendarLayout::ArrowRect(bool right) const {
    const int edge = Flat ? 0 : 1;
    const int width = ColumnWidth() - 2;
    const int left = right ? Size().Width - edge - width : edge;
    return {left, edge, left + width, HeaderHeight() - 1};
}

TRect TcxCalendarLayout::CaptionRect() const {
    return {ArrowRect(/*right*/ false).Right, Flat ? 0 : 1, ArrowRect(/*right*/ true).Left,
            HeaderHeight() - 1};
}

// The days

TRect TcxCalendarLayout::DaysRect() const {
    return TRect::Bounds(SideMargin(), HeaderHeight() + 1 + DayNamesHeight(), Days * ColumnWidth(),
                         Weeks * RowHeight());
}

TRect TcxCalendarLayout::DayNameRect(int column) const {
    return TRect::Bounds(SideMargin() + column * ColumnWidth(), HeaderHeight() + 1, ColumnWidth(),
                         DayNamesHeight() - 2);
}

TRect TcxCalendarLayout::DayRect(int row, int column) const {
    const TRect days = DaysRect();
    return TRect::Bounds(days.Left + column * ColumnWidth(), days.Top + row * RowHeight(), ColumnWidth(),
                         RowHeight());
}

bool TcxCalendarLayout::DayAt(TPoint point, int& row, int& column) const {
    const TRect days = DaysRect();
    if (!days.Contains(point))
        return false;
    row = (point.Y - days.Top) / RowHeight();
    column = (point.X - days.Left) / ColumnWidth();
    return true;
}

// The buttons: one in the middle, or two with equal gaps

int TcxCalendarLayout::ButtonLineTop() const {
    return Size().Height - ButtonAreaHeight() - 1;
}

TRect TcxCalendarLayout::ButtonRect(TDateButton button) const {
    const int width = ButtonCaption + ColumnWidth();
    const bool both = Buttons == (btnClear | btnToday);
    const int gap = (Size().Width - width * (both ? 2 : 1)) / (both ? 3 : 2);
    const int left = button == btnToday ? gap : Size().Width - width - gap;
    return TRect::Bounds(left, Size().Height - ButtonAreaHeight() + FontSize / 2, width + 1, ButtonHeight());
}
