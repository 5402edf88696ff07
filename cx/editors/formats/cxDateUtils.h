#pragma once

#include "Variant.h"

#include <functional>

// No date.
inline constexpr TDateTime NullDate = -700000;

enum TDatePart { dpYear, dpMonth, dpDay };

void ShiftYearMonth(int& year, int& month, int delta);
int DatePartOf(TDatePart part, TDateTime value);
bool YearIsLeap(int year);
int MonthDayCount(int year, int month);
int ClampDayToMonth(int year, int month, int day);
TDateTime DayNumberOf(TDateTime value); // a hair below a whole day counts as that day
TDateTime TimePartOf(TDateTime value);

// A word as "today", "Monday" or "eom", perhaps with days to add as in "today+3", and nothing else.
bool ParseDateWords(const QString& text, TDateTime& date);
bool FindDateWord(const QString& text, int& index); // the longest that the text begins with
bool ConvertTextToDate(const QString& text, TDateTime& date);
TDateTime MomentOfValue(const TVariant& value); // 0 for what is none

// Asked for what is none of our words.
extern std::function<bool(const QString& text, TDateTime& date)> DateWordsHook;

// Empty for NullDate. The format is that of the date edit.
QString DateToLocaleText(TDateTime value);
QString DateToDisplayText(TDateTime value, bool useFormat);

// A regular expression for what can be typed for a date of this format. Empty when there is none, as with
// eras.
QString DateFormatToRegExprMask(const QString& dateFormat, bool addWords);
