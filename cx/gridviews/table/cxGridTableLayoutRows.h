#pragma once

#include "cxGridTableLayout.h"

// Lays out single rows of a table whose columns already have their places.
class TcxGridTableRowBuilder {
public:
    TcxGridTableRowBuilder(const TcxGridTableSettings& settings, const TcxGridLayout& layout)
        : From_(settings), Layout_(layout) {}

    TcxGridRowPlace PlaceRow(int rowIndex, int top) const; // what lies below it begins at Bounds.Bottom
    TcxGridRowPlace PlaceNewItemRow(int top) const;
    int NormalHeight(int rowIndex) const; // with all of its details
    int CountUpwards(int rowIndex) const; // how many fit when this one is the lowest; at least one

    int NewItemRowHeight() const; // with its separator

    // Of a group, or at the end of the view
    int FooterHeight(int level = -1, const TcxCustomGridRecord& record = {}) const; // without a separator
    void PlaceFooterCells(TcxGridFooterPlace& footer, const TcxCustomGridRecord& record = {}) const;

private:
    void PlaceExpandButton(TcxGridRowPlace& place, bool isInCell) const;
    void PlaceCells(TcxGridRowPlace& place, int previewHeight) const;
    void PlaceFooters(TcxGridRowPlace& place, const TcxGridRowSettings& row, int top) const;
    void PlaceDetails(TcxGridRowPlace& place, int height) const;

    bool HasDetails(const TcxGridRowSettings& row) const;
    TSize DetailsRoom(int level, int height) const;
    bool HasBottomLine(int rowIndex) const;
    int FurtherHeight(const TcxGridRowSettings& row, int rowIndex) const;
    std::vector<int> FooterLevels(const TcxGridRowSettings& row) const;
    int FooterIndent(int level) const;
    std::vector<TcxGridFooterCellPlace> FooterCells(int level) const; // only their left and right ends
    int FooterLineHeight(const std::vector<TcxGridFooterCellPlace>& cells, int level,
                         const TcxCustomGridRecord& record) const;

    const TcxGridTableSettings& From_;
    const TcxGridLayout& Layout_;
};
