#pragma once

#include <vector>

class TcxGridBandedColumn;

// Columns side by side in a band.
struct TcxGridBandRow {
    std::vector<TcxGridBandedColumn*> Columns; // also those that are hidden

    std::vector<TcxGridBandedColumn*> VisibleColumns() const;
    bool IsVisible() const;
    int LineCount() const; // of its highest column
};

// The rows of a band, from top to bottom. A row goes with its last column.
class TcxGridBandRows {
public:
    struct TPlace {
        int Row = -1; // -1: in none
        int Col = -1;
        auto operator<=>(const TPlace&) const = default;
    };

    const std::vector<TcxGridBandRow>& All() const { return Rows_; }
    std::vector<const TcxGridBandRow*> Visible() const;
    int LineCount() const;             // of all rows that are visible
    int IndexOfVisible(int row) const; // among all rows; behind the last one, their number

    TPlace PlaceOf(const TcxGridBandedColumn* column) const;
    void InsertRow(int index); // an empty one

    // Before the column that has this place now. Behind the last row, the column gets a row of its own.
    void PutColumn(TcxGridBandedColumn* column, TPlace place);
    void RemoveColumn(const TcxGridBandedColumn* column);

    struct TWantedPlace {
        TPlace Place;
        TcxGridBandedColumn* Column;
    };
    void Rearrange(std::vector<TWantedPlace> columns); // all columns of the band

private:
    void RemoveAt(TPlace place);

    std::vector<TcxGridBandRow> Rows_;
};
