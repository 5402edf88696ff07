#include "cxCalendarDates.h"

bool IsCalendarDate(TDateTime date) {
    static const TDateTime first = EncodeDate(1, 1, 1);
    static const TDateTime last = EncodeDate(9999, 12, 31);
    return date >= first && date < last + 1;
}

int MonthNumberOf(TDateTime date) {
    return (DatePartOf(dpYear, date) - 1) * 12 + DatePartOf(dpMonth, date) - 1;
}

std::optional<TDateTime> FirstDateOfMonth(int monthNumber) {
    if (monthNumber < 0 || monthNumber >= 9999 * 12)
        return std::nullopt;
    return EncodeDate(monthNumber / 12 + 1, monthNumber % 12 + 1, 1);
}

static int DaysOfMonth(TDateTime date) {
    return MonthDayCount(DatePartOf(dpYear, date), DatePartOf(dpMonth, date));
}

static TDateTime FirstOfItsMonth(TDateTime date) {
    return DayNumberOf(date) - DatePartOf(dpDay, date) + 1;
}

// The same day of another month, or its last one.
static std::optional<TDateTime> AddMonths(TDateTime date, int months) {
    const std::optional<TDateTime> first = FirstDateOfMonth(MonthNumberOf(date) + months);
    if (!first)
        return std::nullopt;
    return *first + std::min(DatePartOf(dpDay, date), DaysOfMonth(*first)) - 1;
}

// The month

TDateTime TcxCalendarDates::LastDate() const {
    return FirstDate_ + DaysOfMonth(FirstDate_) - 1;
}

int TcxCalendarDates::ColumnOf(TDateTime date) const {
    return (DayOfWeek(date) - 1 - FirstWeekDay + WeekDays) % WeekDays;
}

TDateTime TcxCalendarDates::FirstVisibleDate() const {
    const int column = ColumnOf(FirstDate_);
    return FirstDate_ - (column == 0 ? WeekDays : column);
}

void TcxCalendarDates::Show(TDateTime date) {
    if (IsCalendarDate(date))
        FirstDate_ = FirstOfItsMonth(date);
}

bool TcxCalendarDates::StepMonth(int months) {
    const std::optional<TDateTime> first = FirstDateOfMonth(MonthNumberOf(FirstDate_) + months);
    if (first)
        FirstDate_ = *first;
    return first.has_value();
}

// The selected day

void TcxCalendarDates::SelectInPlace(TDateTime date) {
    SelectedDate_ = IsCalendarDate(date) ? date : NullDate;
}

// A date before those that can be seen shows among the last ones of the month before, if it is there.
void TcxCalendarDates::Select(TDateTime date) {
    SelectInPlace(date);
    if (SelectedDate_ == NullDate)
        return;
    if (date < FirstVisibleDate())
        Show(AddMonths(date, -1).value_or(date));
    if (date > LastVisibleDate())
        Show(date);
}

std::optional<TDateTime> TcxCalendarDates::DateByKey(int key, TShiftState shift, TDateTime today) const {
    const TDateTime from = SelectedDate_ == NullDate ? today : SelectedDate_;
    const TShiftState modifiers = shift & (ssShift | ssAlt | ssCtrl);
    const bool ofMonth = modifiers == ssCtrl;
    const bool closesPopup = modifiers == ssAlt;
    const auto inRange = [](TDateTime date) {
        return IsCalendarDate(date) ? std::optional(date) : std::nullopt;
    };
    switch (key) {
    case VK_PRIOR:
        return AddMonths(from, -1);
    case VK_NEXT:
        return AddMonths(from, 1);
    case VK_HOME:
        return inRange(ofMonth ? FirstOfItsMonth(from) : from - ColumnOf(from));
    case VK_END:
        return inRange(ofMonth ? FirstOfItsMonth(from) + DaysOfMonth(from) - 1
                               : from + WeekDays - 1 - ColumnOf(from));
    case VK_LEFT:
        return inRange(from - 1);
    case VK_RIGHT:
        return inRange(from + 1);
    case VK_UP:
        return closesPopup ? std::nullopt : inRange(from - WeekDays);
    case VK_DOWN:
        return closesPopup ? std::nullopt : inRange(from + WeekDays);
    }
    return std::nullopt;
}
