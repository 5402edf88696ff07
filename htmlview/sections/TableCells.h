#pragma once

#include "BuildContext.h"
#include "ColumnWidths.h"
#include "StyleProperties.h"

class TBackgroundPicture;
class TAttributeList;

// What a table says about all its cells.
struct TTableLook {
    int CellSpacing = 2;
    int CellPadding = 1;
    bool HasBorder = false;
    TColor BorderLight = clBtnHighlight;
    TColor BorderDark = clBtnShadow;
};

// A cell of a table with its content.
class TCellObj {
public:
    // Takes its looks from the innermost open element.
    TCellObj(TBuildContext& context, const TAttributeList& attributes, TAlignCode vAlign);
    ~TCellObj();

    TCell& Content() { return *Cell_; }

    int ColSpan = 1; // may reach past the last column or row; the table cuts it
    int RowSpan = 1;
    TAlignCode VAlign;
    TSpecWidth SpecWidth;
    int SpecHeight = 0;
    int SpecHeightPercent = 0;

    // Gives the cell the table's paddings and borders where it has none of its own.
    void ApplyTableDefaults(const TTableLook& look);
    int HzSpace() const; // paddings and borders
    int VrSpace() const;

    TWidthRange WidthRange(); // with HzSpace

    // `place` includes the spacing at its left and top.
    int MeasureHeight(int width, int specHeight, const TTableLook& look);
    void LayoutCell(const TRect& place, const TTableLook& look, int& charPos);
    void PaintCell(const TPaintSpace& space, const TTableLook& look);
    bool VisitAt(TPoint point, TPointQuery& query);
    const TRect& Place() const { return Place_; }
    TPoint ContentPlace() const { return ContentPlace_; } // both in the table's cell

private:
    friend class TCellList;

    void MeasureContent(int height);
    void Fill(int height);

    std::unique_ptr<TCell> Cell_;
    TBoxPixels Box_;
    bool HasBorder_ = false; // by a style
    TRect Place_;
    TPoint ContentPlace_;
    int Width_ = 0;  // of the content
    int Height_ = 0; // that percentages in the content refer to; 0: none
    int ContentHeight_ = 0;
    std::unique_ptr<TBackgroundPicture> Background_;
};

// A row: the cells that begin in it.
class TCellList {
public:
    TCellList(TBuildContext& context, const TAttributeList& attributes);

    void AddCell(std::unique_ptr<TCellObj> cell);
    const std::vector<std::unique_ptr<TCellObj>>& Cells() const { return Cells_; }

    // Cells without a background take that of the row, else that of the table.
    void ApplyBackground(TColor tableColor);

private:
    std::vector<std::unique_ptr<TCellObj>> Cells_;
    TSectionList& Document_;
    int SpecRowHeight_ = 0;
    int SpecRowHeightPercent_ = 0;
    TColor BgColor_ = TransparentColor;
    QString BgImageURL_;
    TBackgroundPosition BackgroundPos_;
};
