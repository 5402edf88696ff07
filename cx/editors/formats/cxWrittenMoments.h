#pragma once

#include "Dates.h"

#include <optional>

// What people write for a date or a time, typed or copied elsewhere: "5/8/2024", "2024-05-08T14:30",
// "Wednesday, May 8, 2024", "2:30 p.m.", in the user's region and as others write it. Nothing for what is
// none, isn't whole, or could mean several.

// Between the parts of a date, beside blanks and what the user's region has there.
inline constexpr QStringView DateSeparators = u"/.-,";

struct TcxWrittenDate {
    TDateTime Date = 0;            // without its time
    std::optional<TDateTime> Time; // that was written beside it

    TDateTime Moment() const { return Date < 0 ? Date - Time.value_or(0) : Date + Time.value_or(0); }
};
std::optional<TcxWrittenDate> ReadWrittenDate(const QString& text);

std::optional<TDateTime> ReadWrittenTime(const QString& text); // also of one beside a date

// Whether a date or time may begin so. It has no more digits than one, and no letter comes first with which
// no name and no word for a date begins.
bool MayBecomeMoment(const QString& written);

// As people may write it anywhere, with plain digits, blanks and no marks for the writing direction.
QString PlainWriting(const QString& text);
