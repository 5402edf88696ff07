#pragma once

#include "Sections.h"

#include <span>
#include <vector>

struct TAttribute;

// A width as a table, its cell or its column asks for it.
struct TSpecWidth {
    int Value = 0; // pixels, or tenths of a percent; 0: none
    bool IsPercent = false;

    static TSpecWidth FromAttribute(const TAttribute& width);
    static TSpecWidth FromStyle(const TStyleValue& width, int ofHundred); // its pixels for the base 100

    explicit operator bool() const { return Value > 0; }
    int Pixels() const { return IsPercent ? 0 : Value; }
};

// What a cell needs of the columns that it stands in, with the spacing before it.
struct TColumnNeed {
    int Column;
    int Span;
    TWidthRange Range; // of its content with borders and paddings
    TSpecWidth Width;
    int Around; // borders, paddings and spacing, which the asked width leaves out

    std::span<int> Under(std::vector<int>& columns) const {
        return std::span(columns).subspan(size_t(Column), size_t(Span));
    }
};

struct TColumnRanges {
    explicit TColumnRanges(int count)
        : Min(size_t(count)), Max(size_t(count)), Percents(size_t(count)), Pixels(size_t(count)) {}

    std::vector<int> Min; // at most Max
    std::vector<int> Max;
    std::vector<int> Percents; // in tenths; 0: none
    std::vector<int> Pixels;   // what columns ask for in a table without a width; 0: nothing

    TWidthRange Total() const;
};

// The needs must be sorted by Span. If the table has a width, widths in pixels count as percentages of it.
TColumnRanges ColumnRanges(const std::vector<TColumnNeed>& needs, int columnCount, int tableWidth);

// The widths that columns like best: their maximum, and at least their percentage. A percentage widens its
// own column, never the others.
std::vector<int> FullWidths(const TColumnRanges& columns);

// The widths of the columns. The width to share is at least the sum of the minimums.
std::vector<int> SpreadWithTableWidth(const TColumnRanges& columns, int width); // all of it is filled
std::vector<int> SpreadByContent(const TColumnRanges& columns, int width);      // at most their full widths

// Shares that add up to the amount; equal ones when all weights are 0.
std::vector<int> Shares(int amount, std::span<const int> weights);
