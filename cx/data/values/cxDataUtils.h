#pragma once

#include "Dates.h"

// The user's form of money as a number format: "$,0.00", or "($,0.00)" for negative amounts.
QString RegionalCurrencyFormat(bool negative = false);
QString WithAmountDecimals(const QString& currencyFormat, int most); // even if the currency has fewer

TDateTime DateWithoutTime(TDateTime value);
TDateTime TimeWithoutDate(TDateTime value);
TDateTime StartOfWeek(TDateTime value); // its first day, at midnight
int RegionalFirstWeekDay();             // 0 is Sunday

// Ignoring case: whether the two are equal or, with a partial match, the text begins with the pattern. An
// empty pattern matches only an empty text.
bool SameTextOrPrefix(const QString& text, const QString& pattern, bool partialMatch);
