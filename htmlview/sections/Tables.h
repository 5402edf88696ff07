#pragma once

#include "Sections.h"
#include "TableCells.h"

// What COL says about a column.
struct TColSpec {
    TSpecWidth Width;
    QString Align;
    TAlignCode VAlign = acNone;
};

// The cells of a table. The block around it has its borders and says how wide it may be.
class ThtmlTable final : public TSectionBase {
public:
    ThtmlTable(TBuildContext& context, const TAttributeList& attributes);
    ~ThtmlTable() override;

    // Reading
    void AddRow(std::unique_ptr<TCellList> row) { Rows_.push_back(std::move(row)); }
    const std::vector<std::unique_ptr<TCellList>>& Rows() const { return Rows_; }
    void AddColSpec(const TColSpec& spec) { ColSpecs_.push_back(spec); }
    const std::vector<TColSpec>& ColSpecs() const { return ColSpecs_; }

    const TTableLook& Look() const { return Look_; }
    int BorderWidth() const { return BorderWidth_; }

    // Set by the block around the table
    int RequestedWidth = 0; // 0: as wide as the content
    TColor BgColor = TransparentColor;

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    TWidthRange WidthRange() override;
    int NaturalWidth(int room); // what it would like, cut to the room, but never below its minimum
    void Paint(const TPaintSpace& space) override;
    bool VisitAt(TPoint point, TPointQuery& query) override;
    void VisitTexts(const std::function<void(TSection&)>& visit) override;
    void CopySelection(QString& buffer) const override;

    const std::vector<int>& ColumnWidths() const { return Widths_; } // with the spacing before each
    const std::vector<int>& Heights() const { return Heights_; }

private:
    struct TPlaced { // a cell within the grid of columns and rows
        TCellObj* Cell;
        int Row;
        int Column;
        int ColSpan;
        int RowSpan;
    };

    void BuildGrid();
    const TColumnRanges& Ranges(int tableWidth);
    void SpreadColumns(int width);
    void MeasureRows(int availHeight);
    void PlaceCells(const TLayoutSpace& space, int& charPos);
    int WidthOf(const TPlaced& placed) const;

    std::vector<std::unique_ptr<TCellList>> Rows_;
    std::vector<TColSpec> ColSpecs_;
    TTableLook Look_;
    int BorderWidth_ = 0;

    std::vector<TPlaced> Grid_; // in the order of the text
    int ColumnCount_ = 0;
    bool GridBuilt_ = false;
    bool HasFixedWidthCell_ = false;

    TColumnRanges Ranges_{0}; // for this pass and table width
    int RangesPass_ = -1;
    int RangesWidth_ = -1;
    std::vector<int> Widths_;
    std::vector<int> Heights_;

    // What was measured, good as long as pass and widths are the same.
    struct TMeasured {
        int Pass = -1;
        std::vector<int> Widths;
        int AvailHeight = 0;
    } Measured_;
};
