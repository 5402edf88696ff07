#pragma once

#include "cxMaskEditModes.h"
#include "cxWrittenMoments.h"

// What keys make of the date that stood there before them, as the user's region writes it, or of the time
// that he has written behind it. Digits belong to the part where they began until it is full, and then
// replace the next one; a separator ends their part. Nothing where there are no such parts, or the keys are
// more than that. Places are those of a mask.
std::optional<TcxShownText> TypeDate(const TcxWriting& writing, bool hasPlaces);
bool BeginsNewDate(const TcxWriting& writing, bool hasPlaces);

// The date that its parts make then. They keep the region's order: who types 15 over the month of 8/6/2021
// doesn't mean 15 June, nor the second of a month by 02/Jul/27 where the year comes first.
std::optional<TcxWrittenDate> ReadChangedDate(const QString& text);
