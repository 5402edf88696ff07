#pragma once

#include "cxMaskEditModes.h"

#include <optional>

// What keys make of the time that stood there before them, as it is edited: "12:30:00", perhaps with AM or PM
// behind it. They write numbers from the selected part on: "930", "9:30" and "9.30" are the same, and "9:3"
// is 09:03 so far. Nothing when they can't become a time.
std::optional<TcxShownText> TypeTime(const TcxWriting& writing, bool uses24Hours);

// Whether typed keys begin a new time although the one that is there isn't selected as a whole.
bool BeginsNewTime(const TcxWriting& writing);
