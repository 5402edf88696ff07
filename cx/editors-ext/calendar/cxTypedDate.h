#pragma once

#include "cxMaskEditModes.h"
#include "cxWrittenMoments.h"

// What keys make of the date that stood there before them, in the order of the user's region, or of the time
// behind it. Over the month of 11/30/2023:
//
//   "12"     12/30/2023
//   "1225"   12/25/2023   a part that is full leads on to the next one
//   "5/6"    5/6/2023     so does a separator
//
// Nothing where the text has no such parts, or the keys have no room in them. With `hasPlaces` it is in a
// mask of fixed places, one for each digit.
std::optional<TcxShownText> TypeDate(const TcxWriting& writing, bool hasPlaces);

// Whether they are no parts of that date, but a whole new one, as "2024-05-08" over the month of another.
bool BeginsNewDate(const TcxWriting& writing, bool hasPlaces);

// The date that the parts make then, in the region's order and no other: 15 typed over the month of 8/6/2021
// makes no 15 June, and 02/Jul/27 is no 2 July where the year comes first.
std::optional<TcxWrittenDate> ReadChangedDate(const QString& text);
