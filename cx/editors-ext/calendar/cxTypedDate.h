#pragma once

#include "cxTyping.h"
#include "cxWrittenMoments.h"

// How a date is typed into.
struct TcxDateTyping {
    bool HasPlaces = false; // of its mask: each digit takes one
    bool IsClicked = false; // then more digits than its part has room for are all of it
    bool ShowsSlips = true; // what no such part can be stands there for the user to see
};

// What keys make of the date that stood there before them, as the user's region writes it. Digits belong to
// the part where they began until it is full, and then replace the next one; a separator ends their part.
// Nothing where there are no such parts, or the keys are more than that.
std::optional<TcxShownText> TypeDate(const TcxShownText& date, const QString& keys, TcxDateTyping how);

// The date that its parts make then. They keep the region's order: who types 15 over the month of 8/6/2021
// doesn't mean 15 June, nor the second of a month by 02/Jul/27 where the year comes first.
std::optional<TcxWrittenDate> ReadChangedDate(const QString& text);
