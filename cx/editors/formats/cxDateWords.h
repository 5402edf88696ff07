#pragma once

#include "cxClasses.h"

// The words that stand for a date.
enum TDateWord {
    dwToday,
    dwYesterday,
    dwTomorrow,
    dwSunday,
    dwFirst = dwSunday + 7, // day of this week, to the seventh
    dwBeginOfMonth = dwFirst + 7,
    dwEndOfMonth,
    dwNow
};
inline constexpr int DateWordCount = dwNow + 1;

inline constexpr TcxResourceString DateWords[DateWordCount] = {
    {u"today"},    {u"yesterday"}, {u"tomorrow"}, {u"Sunday"}, {u"Monday"}, {u"Tuesday"}, {u"Wednesday"},
    {u"Thursday"}, {u"Friday"},    {u"Saturday"}, {u"first"},  {u"second"}, {u"third"},   {u"fourth"},
    {u"fifth"},    {u"sixth"},     {u"seventh"},  {u"bom"},    {u"eom"},    {u"now"}};

inline QString DateWord(int word) {
    return ResolveResourceString(DateWords[word]);
}
