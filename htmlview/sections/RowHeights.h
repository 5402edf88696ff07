#pragma once

#include <vector>

// What a cell needs of the rows that it stands in, with the spacing before it.
struct TRowNeed {
    int Row;
    int Span;
    int Height;
    int SpecHeight; // asked for; 0: nothing
};

// The heights of the rows, spread over the available height when that is more than they need. Rows that asked
// for a height keep it as long as others can grow. The needs must be sorted by Span.
std::vector<int> RowHeights(const std::vector<TRowNeed>& needs, int rowCount, int spacing, int available);
