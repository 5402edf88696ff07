#pragma once

#include "cxFilterRowPlaces.h"
#include "cxFilterTree.h"

// A part of the filter builder.
struct TcxFilterHitInfo {
    TcxFilterHitPart Part = fhpNone;
    TcxFilterRow* Row = nullptr;
    int ValueIndex = -1; // of a value

    bool operator==(const TcxFilterHitInfo&) const = default;
};

// Where the keys lead from a part. Arrows stay in the row, or go to the main part of another one; Tab, which
// wraps, visits every part of every row.
TcxFilterHitInfo MainPartOf(TcxFilterRow* row);
TcxFilterHitInfo NextPart(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap);
TcxFilterHitInfo PriorPart(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap);
TcxFilterHitInfo RowBelow(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap);
TcxFilterHitInfo RowAbove(const TcxFilterRows& rows, const TcxFilterHitInfo& from, bool wrap);
