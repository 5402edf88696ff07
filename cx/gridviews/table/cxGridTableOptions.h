#pragma once

#include "cxGridCustomTableOptions.h"

#include "cxGraphics.h"

#include "UsableSize.h"

class TcxGridColumn;
class TcxGridTableView;

namespace cxGridTableOptions {
Q_NAMESPACE

enum TcxGridGroupFootersMode { gfInvisible, gfVisibleWhenExpanded, gfAlwaysVisible };
Q_ENUM_NS(TcxGridGroupFootersMode)
enum TcxGridPreviewPlace { ppBottom, ppTop };
Q_ENUM_NS(TcxGridPreviewPlace)
} // namespace cxGridTableOptions
using namespace cxGridTableOptions;

// The settings of a table, in groups.

class TcxGridTableFiltering : public TcxCustomGridTableFiltering {
    Q_OBJECT
};

class TcxGridTableOptionsBehavior : public TcxCustomGridTableOptionsBehavior {
    Q_OBJECT
    Q_PROPERTY(bool ExpandMasterRowOnDblClick MEMBER ExpandMasterRowOnDblClick)

public:
    void Assign(const TPersistent* source) override;

    bool ExpandMasterRowOnDblClick = true;
};

class TcxGridTableOptionsCustomize : public TcxCustomGridTableOptionsCustomize {
    Q_OBJECT
    Q_PROPERTY(bool ColumnFiltering READ ColumnFiltering WRITE SetColumnFiltering)
    Q_PROPERTY(bool ColumnGrouping MEMBER ItemGrouping)
    Q_PROPERTY(bool ColumnHiding MEMBER ColumnHiding)
    Q_PROPERTY(bool ColumnHidingOnGrouping MEMBER ColumnHidingOnGrouping)
    Q_PROPERTY(bool ColumnHorzSizing READ ColumnHorzSizing WRITE SetColumnHorzSizing)
    Q_PROPERTY(bool ColumnMoving MEMBER ItemMoving)
    Q_PROPERTY(bool ColumnSorting MEMBER ItemSorting)
    Q_PROPERTY(bool DataRowSizing MEMBER DataRowSizing)
    Q_PROPERTY(bool GroupRowSizing MEMBER GroupRowSizing)

public:
    void Assign(const TPersistent* source) override;

    bool ColumnFiltering() const { return ColumnFiltering_; }
    void SetColumnFiltering(bool allowed) { Change(ColumnFiltering_, allowed); }
    bool ColumnHiding = false; // by dragging it away
    bool ColumnHidingOnGrouping = true;
    bool ColumnHorzSizing() const { return ColumnHorzSizing_; }
    void SetColumnHorzSizing(bool allowed) { Change(ColumnHorzSizing_, allowed); }
    bool DataRowSizing = false;
    bool GroupRowSizing = false;

private:
    bool ColumnFiltering_ = true;
    bool ColumnHorzSizing_ = true;
};

class TcxGridTableOptionsData : public TcxCustomGridTableOptionsData {
    Q_OBJECT
};

class TcxGridTableOptionsSelection : public TcxCustomGridTableOptionsSelection {
    Q_OBJECT
};

// What a table shows. Heights of 0 follow the content; a colour of clDefault is the look's.
class TcxGridTableOptionsView : public TcxCustomGridTableOptionsView {
    Q_OBJECT
    Q_PROPERTY(bool ColumnAutoWidth READ ColumnAutoWidth WRITE SetColumnAutoWidth)
    Q_PROPERTY(int DataRowHeight READ DataRowHeight WRITE SetDataRowHeight)
    Q_PROPERTY(bool ExpandButtonsForEmptyDetails READ ExpandButtonsForEmptyDetails WRITE
                   SetExpandButtonsForEmptyDetails)
    Q_PROPERTY(bool Footer READ Footer WRITE SetFooter)
    Q_PROPERTY(Colors::TColor GridLineColor READ GridLineColor WRITE SetGridLineColor)
    Q_PROPERTY(cxGraphics::TcxGridLines GridLines READ GridLines WRITE SetGridLines)
    Q_PROPERTY(bool GroupByBox READ GroupByBox WRITE SetGroupByBox)
    Q_PROPERTY(
        cxGridTableOptions::TcxGridGroupFootersMode GroupFooters READ GroupFooters WRITE SetGroupFooters)
    Q_PROPERTY(int GroupRowHeight READ GroupRowHeight WRITE SetGroupRowHeight)
    Q_PROPERTY(bool Header READ Header WRITE SetHeader)
    Q_PROPERTY(bool HeaderAutoHeight READ ItemCaptionAutoHeight WRITE SetItemCaptionAutoHeight)
    Q_PROPERTY(bool HeaderEndEllipsis READ ItemCaptionEndEllipsis WRITE SetItemCaptionEndEllipsis)
    Q_PROPERTY(int HeaderHeight READ HeaderHeight WRITE SetHeaderHeight)
    Q_PROPERTY(bool Indicator READ Indicator WRITE SetIndicator)
    Q_PROPERTY(int IndicatorWidth READ IndicatorWidth WRITE SetIndicatorWidth)
    Q_PROPERTY(bool NewItemRow READ NewItemRow WRITE SetNewItemRow)
    Q_PROPERTY(QString NewItemRowInfoText READ NewItemRowInfoText WRITE SetNewItemRowInfoText)
    Q_PROPERTY(Colors::TColor NewItemRowSeparatorColor READ NewItemRowSeparatorColor WRITE
                   SetNewItemRowSeparatorColor)
    Q_PROPERTY(int NewItemRowSeparatorWidth READ NewItemRowSeparatorWidth WRITE SetNewItemRowSeparatorWidth)
    Q_PROPERTY(Colors::TColor RowSeparatorColor READ RowSeparatorColor WRITE SetRowSeparatorColor)
    Q_PROPERTY(int RowSeparatorWidth READ RowSeparatorWidth WRITE SetRowSeparatorWidth)

public:
    void Create(TcxCustomGridView* view) override;
    using TcxCustomGridTableOptionsView::Create;
    void Assign(const TPersistent* source) override;

    bool ColumnAutoWidth() const { return ColumnAutoWidth_; } // all columns fill the table
    void SetColumnAutoWidth(bool autoWidth) { Change(ColumnAutoWidth_, autoWidth, gcSize); }
    int DataRowHeight() const { return DataRowHeight_; }
    void SetDataRowHeight(int height) { Change(DataRowHeight_, UsableSize(height), gcSize); }
    bool ExpandButtonsForEmptyDetails() const { return ExpandButtonsForEmptyDetails_; }
    void SetExpandButtonsForEmptyDetails(bool show) { Change(ExpandButtonsForEmptyDetails_, show); }
    bool Footer() const { return Footer_; }
    void SetFooter(bool show) { Change(Footer_, show, gcSize); }
    TColor GridLineColor() const { return GridLineColor_; }
    void SetGridLineColor(TColor color) { Change(GridLineColor_, color); }
    TColor EffectiveGridLineColor() const;
    TcxGridLines GridLines() const { return GridLines_; }
    void SetGridLines(TcxGridLines lines) { Change(GridLines_, lines, gcSize); }
    bool GroupByBox() const { return GroupByBox_; }
    void SetGroupByBox(bool show) { Change(GroupByBox_, show, gcSize); }
    TcxGridGroupFootersMode GroupFooters() const { return GroupFooters_; }
    void SetGroupFooters(TcxGridGroupFootersMode mode) { Change(GroupFooters_, mode, gcSize); }
    int GroupRowHeight() const { return GroupRowHeight_; }
    void SetGroupRowHeight(int height) { Change(GroupRowHeight_, UsableSize(height), gcSize); }
    bool Header() const { return Header_; }
    void SetHeader(bool show) { Change(Header_, show, gcSize); }
    int HeaderHeight() const { return HeaderHeight_; }
    void SetHeaderHeight(int height) { Change(HeaderHeight_, UsableSize(height), gcSize); }
    bool Indicator() const { return Indicator_; }
    void SetIndicator(bool show) { Change(Indicator_, show, gcSize); }
    int IndicatorWidth() const { return IndicatorWidth_; }
    void SetIndicatorWidth(int width) { Change(IndicatorWidth_, UsableSize(width), gcSize); }
    bool NewItemRow() const { return NewItemRow_; }
    void SetNewItemRow(bool show);
    QString NewItemRowInfoText() const { return NewItemRowInfoText_; }
    void SetNewItemRowInfoText(const QString& text) { Change(NewItemRowInfoText_, text); }
    TColor NewItemRowSeparatorColor() const { return NewItemRowSeparatorColor_; }
    void SetNewItemRowSeparatorColor(TColor color) { Change(NewItemRowSeparatorColor_, color); }
    TColor EffectiveNewItemRowSeparatorColor() const;
    int NewItemRowSeparatorWidth() const { return NewItemRowSeparatorWidth_; }
    void SetNewItemRowSeparatorWidth(int width) {
        Change(NewItemRowSeparatorWidth_, UsableSize(width, 2), gcSize);
    }
    TColor RowSeparatorColor() const { return RowSeparatorColor_; }
    void SetRowSeparatorColor(TColor color) { Change(RowSeparatorColor_, color); }
    TColor EffectiveRowSeparatorColor() const;
    int RowSeparatorWidth() const { return RowSeparatorWidth_; }
    void SetRowSeparatorWidth(int width) { Change(RowSeparatorWidth_, UsableSize(width), gcSize); }

private:
    bool ColumnAutoWidth_ = false;
    int DataRowHeight_ = 0;
    bool ExpandButtonsForEmptyDetails_ = true;
    bool Footer_ = false;
    TColor GridLineColor_ = clDefault;
    TcxGridLines GridLines_ = glBoth;
    bool GroupByBox_ = true;
    TcxGridGroupFootersMode GroupFooters_ = gfInvisible;
    int GroupRowHeight_ = 0;
    bool Header_ = true;
    int HeaderHeight_ = 0;
    bool Indicator_ = false;
    int IndicatorWidth_ = 12;
    bool NewItemRow_ = false;
    QString NewItemRowInfoText_;
    TColor NewItemRowSeparatorColor_ = clDefault;
    int NewItemRowSeparatorWidth_ = 6;
    TColor RowSeparatorColor_ = clDefault;
    int RowSeparatorWidth_ = 0;
};

class TcxGridTableBackgroundBitmaps : public TcxCustomGridTableBackgroundBitmaps {
    Q_OBJECT
    Q_PROPERTY(TBitmap* FilterBox READ FilterBox WRITE SetFilterBox)
    Q_PROPERTY(TBitmap* Footer READ Footer WRITE SetFooter)
    Q_PROPERTY(TBitmap* Header READ Header WRITE SetHeader)
    Q_PROPERTY(TBitmap* Group READ Group WRITE SetGroup)
    Q_PROPERTY(TBitmap* GroupByBox READ GroupByBox WRITE SetGroupByBox)
    Q_PROPERTY(TBitmap* Indicator READ Indicator WRITE SetIndicator)
    Q_PROPERTY(TBitmap* Preview READ Preview WRITE SetPreview)

public:
    enum TIndex {
        FilterBoxIndex = ContentIndex + 1,
        FooterIndex,
        HeaderIndex,
        GroupIndex,
        GroupByBoxIndex,
        IndicatorIndex,
        PreviewIndex
    };

    TBitmap* FilterBox() { return BitmapAtIndex(FilterBoxIndex); }
    void SetFilterBox(const TBitmap* bitmap) { SetBitmapAtIndex(FilterBoxIndex, bitmap); }
    TBitmap* Footer() { return BitmapAtIndex(FooterIndex); }
    void SetFooter(const TBitmap* bitmap) { SetBitmapAtIndex(FooterIndex, bitmap); }
    TBitmap* Header() { return BitmapAtIndex(HeaderIndex); }
    void SetHeader(const TBitmap* bitmap) { SetBitmapAtIndex(HeaderIndex, bitmap); }
    TBitmap* Group() { return BitmapAtIndex(GroupIndex); }
    void SetGroup(const TBitmap* bitmap) { SetBitmapAtIndex(GroupIndex, bitmap); }
    TBitmap* GroupByBox() { return BitmapAtIndex(GroupByBoxIndex); }
    void SetGroupByBox(const TBitmap* bitmap) { SetBitmapAtIndex(GroupByBoxIndex, bitmap); }
    TBitmap* Indicator() { return BitmapAtIndex(IndicatorIndex); }
    void SetIndicator(const TBitmap* bitmap) { SetBitmapAtIndex(IndicatorIndex, bitmap); }
    TBitmap* Preview() { return BitmapAtIndex(PreviewIndex); }
    void SetPreview(const TBitmap* bitmap) { SetBitmapAtIndex(PreviewIndex, bitmap); }

protected:
    int StyleIndexForBitmap(int index) const override;
};

// A column whose text stands across the whole row, below or above its cells.
class TcxGridPreview : public TcxCustomGridOptions {
    Q_OBJECT
    Q_PROPERTY(bool AutoHeight READ AutoHeight WRITE SetAutoHeight)
    Q_PROPERTY(TcxGridColumn* Column READ Column WRITE SetColumn)
    Q_PROPERTY(int LeftIndent READ LeftIndent WRITE SetLeftIndent)
    Q_PROPERTY(int MaxLineCount READ MaxLineCount WRITE SetMaxLineCount)
    Q_PROPERTY(cxGridTableOptions::TcxGridPreviewPlace Place READ Place WRITE SetPlace)
    Q_PROPERTY(int RightIndent READ RightIndent WRITE SetRightIndent)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)

public:
    void Assign(const TPersistent* source) override;

    bool Active() const { return Visible_ && Column_; }

    bool AutoHeight() const { return AutoHeight_; }
    void SetAutoHeight(bool autoHeight) { ChangeSeen(AutoHeight_, autoHeight); }
    TcxGridColumn* Column() const { return Column_; }
    void SetColumn(TcxGridColumn* column); // of another view: none
    int LeftIndent() const { return LeftIndent_; }
    void SetLeftIndent(int indent) { ChangeSeen(LeftIndent_, UsableSize(indent)); }
    int MaxLineCount() const { return MaxLineCount_; } // 0: no limit
    void SetMaxLineCount(int count) { ChangeSeen(MaxLineCount_, std::max(count, 0)); }
    TcxGridPreviewPlace Place() const { return Place_; }
    void SetPlace(TcxGridPreviewPlace place) { ChangeSeen(Place_, place); }
    int RightIndent() const { return RightIndent_; }
    void SetRightIndent(int indent) { ChangeSeen(RightIndent_, UsableSize(indent)); }
    bool Visible() const { return Visible_; }
    void SetVisible(bool visible) { Change(Visible_, visible, gcSize); }

private:
    template <class T>
    void ChangeSeen(T& field, const std::type_identity_t<T>& value) {
        Change(field, value, Visible_ ? TcxGridChanges(gcSize) : TcxGridChanges());
    }
    TcxGridTableView& View() const;

    bool AutoHeight_ = true;
    TcxGridColumn* Column_ = nullptr;
    int LeftIndent_ = 20;
    int MaxLineCount_ = 3;
    TcxGridPreviewPlace Place_ = ppBottom;
    int RightIndent_ = 5;
    bool Visible_ = false;
};
