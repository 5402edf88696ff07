#pragma once

#include "cxGridBands.h"
#include "cxGridTableLayoutColumns.h"

// A band before it has a place. Its rows hold indexes of TcxGridTableSettings::Columns.
struct TcxGridBandSettings {
    QPointer<TCollectionItem> Band{};
    TcxGridBandFixedKind FixedKind = fkNone;
    int Width = 0;           // 0: as its columns need it
    bool KeepsWidth = false; // while the others share the room that is left
    bool HasSizingEdge = false;
    std::vector<std::vector<int>> Rows;
};

struct TcxGridBandedTableSettings : TcxGridTableSettings {
    std::vector<TcxGridBandSettings> Bands; // from left to right
    int SeparatorWidth = 0;                 // between fixed bands and those that scroll
    int BandHeaderHeight = 0;               // 0: they have none
};

// Places columns in the rows of their bands. All rows of a band are as wide as the widest.
class TcxGridBandedColumnBuilder : public TcxGridTableColumnBuilder {
public:
    explicit TcxGridBandedColumnBuilder(const TcxGridBandedTableSettings& settings);

    int Fit(int width) override;
    int HeaderHeight() const override;
    void Place(TcxGridLayout& layout) const override;

    int BandWidth(int band) const { return BandWidths_[band] - SeparatorOf(band); }

private:
    const TcxGridBandSettings& BandAt(int band) const { return Settings_.Bands[band]; }
    int IndentsBefore(size_t column) const override { return IsLeftmost_[column] ? From_.Indents() : 0; }
    int MinWidthOf(int column) const { return From_.Columns[column].MinWidth + IndentsBefore(column); }
    int SeparatorOf(int band) const;
    int ColumnLineHeight() const;

    int MinBandWidth(int band) const;
    int NeededBandWidth(int band) const;
    void FitBands();
    void FitRow(const std::vector<int>& row, int width);

    void PlaceBand(TcxGridLayout& layout, int band, int left) const;
    void PlaceRow(TcxGridLayout& layout, int band, int row, TPoint corner, int firstLine) const;
    int WidestBand(int band) const;
    void LimitBandSizing(TcxGridLayout& layout) const;
    void LimitColumnSizing(TcxGridLayout& layout, int band, const std::vector<int>& row) const;
    TcxNeighbors NeighborsOf(int band) const;

    const TcxGridBandedTableSettings& Settings_;
    std::vector<char> IsLeftmost_; // columns: the indents stand before their cells
    std::vector<int> BandWidths_;
    int Room_ = 0;
};
