#pragma once

#include "BuildContext.h"
#include "Sections.h"
#include "StyleProperties.h"

class BackgroundPicture;
class TAttributeList;

// A width as a table's cell or column asks for it.
struct TSpecWidth {
    int Value = 0; // pixels, or tenths of a percent; 0: none
    bool IsPercent = false;
};

// What the table says about all its cells.
struct TTableLook {
    int CellSpacing = 2;
    int CellPadding = 1;
    bool HasBorder = false;
    TColor BorderLight = clBtnHighlight;
    TColor BorderDark = clBtnShadow;
};

class TCellObj {
public:
    // The style is that of the innermost open element.
    TCellObj(TBuildContext& context, const TAttributeList& attributes, TAlignCode vAlign);
    ~TCellObj();

    TCell& Content() { return *Cell_; }

    int ColSpan = 1;
    int RowSpan = 1;
    TAlignCode VAlign;
    TSpecWidth SpecWidth;
    int SpecHeight = 0;
    int SpecHeightPercent = 0;

    void ApplyTableDefaults(const TTableLook& look);
    int HzSpace() const; // paddings and borders
    int VrSpace() const;

    void LayoutCell(int x, int y, const TTableLook& look, int& charPos); // CellWidth and CellHeight are known
    void PaintCell(const TPaintSpace& space, const TTableLook& look);
    bool VisitAt(TPoint point, TPointQuery& query);

    int Left = 0; // with the spacing before it
    int Top = 0;
    int CellWidth = 0;
    int CellHeight = 0;
    int ContentHeight = 0;

private:
    friend class TCellList;

    std::unique_ptr<TCell> Cell_;
    TBoxValues Source_;
    TBoxPixels Box_;
    bool HasBorder_ = false; // by a style
    int ContentX_ = 0;
    std::unique_ptr<BackgroundPicture> Background_;
};

// A row as it was read: the cells that begin in it.
class TCellList {
public:
    TCellList(TBuildContext& context, const TAttributeList& attributes);

    TCellObj& AddCell(std::unique_ptr<TCellObj> cell);
    void ApplyRowBackground();
    const std::vector<std::unique_ptr<TCellObj>>& Cells() const { return Cells_; }

private:
    std::vector<std::unique_ptr<TCellObj>> Cells_;
    int SpecRowHeight_ = 0;
    int SpecRowHeightPercent_ = 0;
    TColor BgColor_ = TransparentColor;
    QString BgImageURL_;
    TBackgroundPosition BackgroundPos_;
};
