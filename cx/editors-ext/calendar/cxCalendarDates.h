#pragma once

#include "Input.h"
#include "cxDateUtils.h"

#include <optional>

// Years 1 to 9999.
bool IsCalendarDate(TDateTime date);

// Months counted from January of year 1, so that they can be added to.
int MonthNumberOf(TDateTime date);
std::optional<TDateTime> FirstDateOfMonth(int monthNumber); // none outside of the calendar

// What a calendar shows: six weeks around one month, and a day that is selected. What is no calendar date
// is none here either.
class TcxCalendarDates {
public:
    static constexpr int WeekCount = 6;
    static constexpr int WeekDays = 7;

    int FirstWeekDay = 0; // 0 is Sunday

    TDateTime FirstDate() const { return FirstDate_; } // of the month that is shown
    TDateTime LastDate() const;
    TDateTime FirstVisibleDate() const; // always in the month before
    TDateTime LastVisibleDate() const { return FirstVisibleDate() + WeekCount * WeekDays - 1; }
    int ColumnOf(TDateTime date) const;

    TDateTime SelectedDate() const { return SelectedDate_; } // or NullDate
    void Show(TDateTime date);                               // its month
    bool StepMonth(int months);
    void Select(TDateTime date);        // and shows it
    void SelectInPlace(TDateTime date); // without another month

    // Where a key leads from the selected date, or from today. None when the key has no meaning, or would
    // lead out of the calendar.
    std::optional<TDateTime> DateByKey(int key, TShiftState shift, TDateTime today) const;

private:
    TDateTime FirstDate_ = 0;
    TDateTime SelectedDate_ = NullDate;
};
