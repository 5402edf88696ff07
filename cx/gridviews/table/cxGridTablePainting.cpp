#include "cxGridTablePainting.h"

#include "cxGridSite.h"
#include "cxGridTableLayoutSettings.h"
#include "cxGridTableView.h"
#include "cxGridTexts.h"

namespace {

using TBitmaps = TcxGridTableBackgroundBitmaps;
using TStyles = TcxGridTableViewStyles;

} // namespace

TcxButtonState ButtonStateOf(TcxGridCellState state) {
    switch (state) {
    case TcxGridCellState::Normal:
        return cxbsNormal;
    case TcxGridCellState::Hot:
        return cxbsHot;
    case TcxGridCellState::Pressed:
        return cxbsPressed;
    }
    return cxbsNormal;
}

TcxDrawBackground FilledWith(const TBitmap* bitmap) {
    if (!bitmap)
        return {};
    return [bitmap](TcxCanvas& canvas, const TRect& rect) {
        canvas.FillArea(rect, bitmap);
        return true;
    };
}

TcxGridTablePainting::TcxGridTablePainting(TcxGridTableView& view, const TcxGridLayout& layout,
                                           TcxCanvas& canvas)
    : TcxGridPainting(view, canvas), Layout_(layout), Painter_(view.ViewLookAndFeelPainter()), View_(view),
      Cells_(view, canvas) {}

void TcxGridTablePainting::Run() {
    const TcxClipScope clip(Canvas());
    View_.Navigator().Paint(Canvas());
    using TStep = void (TcxGridTablePainting::*)();
    for (const auto& [part, paint] :
         {std::pair(Layout_.GroupByBox, TStep(&TcxGridTablePainting::PaintGroupByBox)),
          {Layout_.FilterBox, &TcxGridTablePainting::PaintFilterBox},
          {Layout_.Indicator, &TcxGridTablePainting::PaintIndicator},
          {Layout_.Header, &TcxGridTablePainting::PaintHeaderPart},
          {Layout_.Footer.Bounds, &TcxGridTablePainting::PaintFooterPart},
          {Layout_.Bounds, &TcxGridTablePainting::PaintRows},
          {Layout_.Bounds, &TcxGridTablePainting::PaintBackground}}) {
        if (part.Empty() || !Canvas().IsAreaVisible(part))
            continue;
        (this->*paint)();
        if (ViewGone())
            return;
        if (part != Layout_.Bounds)
            CutOut(part);
    }
}

void TcxGridTablePainting::PaintBackground() {
    FillBackground(Layout_.Bounds, ParamsOf(TStyles::vsBackground, TBitmaps::BackgroundIndex));
}

// Parts

TcxViewParams TcxGridTablePainting::ParamsOf(int style, int bitmap) const {
    return WithBitmap(View_.Styles()->GatherStyleAttributes(style), bitmap);
}

TcxViewParams TcxGridTablePainting::WithBitmap(TcxViewParams params, int bitmap) const {
    params.Bitmap = View_.BackgroundBitmaps()->EffectiveBitmap(bitmap);
    return params;
}

TcxButtonState TcxGridTablePainting::StateOf(TcxGridHitCode part, TcxCustomGridTableItem* item,
                                             TcxGridContainer container) const {
    TcxGridHitTest hit;
    hit.HitCode = part;
    hit.GridView = &View_;
    hit.Item = item;
    hit.Container = container;
    return ButtonStateOf(View_.Controller().StateOf(hit));
}

TcxCustomGridCellViewInfo TcxGridTablePainting::MakeCell(TcxGridHitCode kind, const TRect& bounds,
                                                         const TcxViewParams& params) const {
    TcxCustomGridCellViewInfo cell;
    cell.Kind = kind;
    cell.GridView = &View_;
    cell.Params = params;
    cell.AlignmentVert = vaCenter;
    cell.Place(bounds, {});
    return cell;
}

void TcxGridTablePainting::PaintPartBackground(TcxCustomGridCellViewInfo& part) {
    if (!DrawnBy(View_.OnCustomDrawPartBackground, &View_, part))
        FillBackground(part.Bounds, part.Params);
}

// Paints what lies on a part and then the part around it, or, in looks whose headers are seen through, the
// other way round.
template <class F>
void TcxGridTablePainting::PaintPart(TcxCustomGridCellViewInfo& part, bool cellsFirst, F paintCells) {
    const TcxClipScope clip(Canvas());
    Canvas().NarrowClipRect(part.Bounds);
    if (cellsFirst)
        paintCells();
    if (!ViewGone())
        PaintPartBackground(part);
    if (!cellsFirst && !ViewGone())
        paintCells();
}

// Group-by box

void TcxGridTablePainting::PaintGroupByBox() {
    TcxCustomGridCellViewInfo box = MakeCell(ghtGroupByBox, Layout_.GroupByBox,
                                             ParamsOf(TStyles::vsGroupByBox, TBitmaps::GroupByBoxIndex));
    if (Layout_.GroupHeaders.empty())
        box.Text = ResolveResourceString(cxGridTexts::GroupByBoxCaption);
    box.TextBounds = Layout_.GroupByText;
    PaintPart(box, /*cellsFirst*/ true, [&] {
        for (const TcxGridHeaderPlace& header : Layout_.GroupHeaders)
            if (!ViewGone())
                PaintHeader(header, TcxGridContainer::GroupByBox);
    });
    if (ViewGone())
        return;
    PaintCellText(box);
    for (size_t i = 0; i + 1 < Layout_.GroupHeaders.size(); ++i) {
        const TRect& header = Layout_.GroupHeaders[i].Bounds;
        const TPoint corner{header.Right - 8, header.Bottom};
        Canvas().FillColor({corner.X, corner.Y, corner.X + 1, corner.Y + 4}, clBtnText);
        Canvas().FillColor({corner.X, corner.Y + 3, header.Right + 4, corner.Y + 4}, clBtnText);
    }
}

// Headers

void TcxGridTablePainting::PaintHeaderPart() {
    TcxCustomGridCellViewInfo part = MakeCell(
        ghtHeader, Layout_.Header, WithBitmap(View_.Styles()->HeaderParams(nullptr), TBitmaps::HeaderIndex));
    if (ViewGone())
        return;
    PaintPart(part, Painter_->HeaderAreaOption(), [&] { PaintHeaders(); });
}

void TcxGridTablePainting::PaintHeaders() {
    for (const TcxGridItemPlace& item : Layout_.Items)
        if (!ViewGone())
            PaintHeader(item);
}

void TcxGridTablePainting::PaintHeader(const TcxGridItemPlace& item) {
    if (Canvas().IsAreaVisible(item.Header.Bounds))
        PaintHeader(item.Header, TcxGridContainer::Header);
}

void TcxGridTablePainting::PaintHeader(const TcxGridHeaderPlace& place, TcxGridContainer container,
                                       bool isDragged) {
    auto* column = static_cast<TcxGridColumn*>(place.Item.data());
    if (!column)
        return;
    TcxCustomGridCellViewInfo cell = MakeCell(
        ghtColumnHeader, place.Bounds, WithBitmap(column->Styles()->HeaderParams(), TBitmaps::HeaderIndex));
    if (ViewGone() || !place.Item)
        return;
    cell.Item = column;
    cell.Container = container;
    cell.Place(place.Bounds, AllBorders, Painter_->HeaderFrameWidth());
    cell.TextBounds = place.Text;
    cell.Text = column->Caption();
    cell.AlignmentHorz = column->HeaderAlignmentHorz();
    cell.AlignmentVert = column->HeaderAlignmentVert();
    const TcxButtonState state = isDragged ? cxbsNormal : StateOf(ghtColumnHeader, column, container);
    cell.State = state == cxbsPressed ? TcxGridCellState::Pressed
                 : state == cxbsHot   ? TcxGridCellState::Hot
                                      : TcxGridCellState::Normal;
    const bool isDrawn = DrawnBy(column->OnCustomDrawHeader, &View_, cell) ||
                         (place.Item && DrawnBy(View_.OnCustomDrawColumnHeader, &View_, cell));
    if (ViewGone())
        return;
    if (!isDrawn && place.Item)
        PaintHeaderContent(place, cell, state);
    if (state == cxbsPressed)
        Painter_->HighlightHeaderArea(Canvas(), place.Bounds);
    CutOut(place.Bounds);
}

void TcxGridTablePainting::PaintHeaderContent(const TcxGridHeaderPlace& place,
                                              const TcxCustomGridCellViewInfo& cell, TcxButtonState state) {
    const auto& column = *static_cast<TcxGridColumn*>(cell.Item);
    const TcxGridTableOptionsView& options = *View_.OptionsView();
    TcxHeaderParams header;
    header.Bounds = place.Bounds;
    header.Neighbors = place.Neighbors;
    header.State = state;
    header.Content = ContentOf(cell);
    // In the group-by box, and where rows have several lines, these options don't make headers higher.
    const bool isHigher =
        View_.LineCount() == 1 && (options.ItemCaptionAutoHeight() || options.HeaderHeight() > 0);
    header.Content.MultiLine =
        cell.Container == TcxGridContainer::Header && (isHigher || column.LineCount() > 1);
    header.Content.ShowEndEllipsis = options.ItemCaptionEndEllipsis();
    Painter_->PaintHeader(Canvas(), header);
    if (!place.FilterButton.Empty())
        Painter_->PaintFilterDropButton(Canvas(), place.FilterButton,
                                        StateOf(ghtColumnHeaderFilterButton, cell.Item, cell.Container),
                                        View_.DataController()->Filter()->FindCriterionFor(cell.Item));
    if (!place.SortMark.Empty())
        Painter_->PaintSortArrow(Canvas(), place.SortMark, column.SortOrder() == soAscending);
    if (!place.Glyph.Empty())
        Canvas().PaintGlyph(place.Glyph.Left, place.Glyph.Top, *column.HeaderGlyph());
}

TcxContentParams TcxGridTablePainting::ContentOf(const TcxCustomGridCellViewInfo& cell) const {
    TcxContentParams content;
    content.TextRect = cell.TextBounds;
    content.AlignHorz = cell.AlignmentHorz;
    content.AlignVert = cell.AlignmentVert;
    content.Text = cell.Text;
    content.Font = cell.Params.Font;
    content.TextColor = cell.Params.TextColor;
    content.BkColor = cell.Params.Color;
    content.OnDrawBackground = FilledWith(cell.Params.Bitmap);
    return content;
}

void TcxGridTablePainting::PaintDraggedHeader(const TcxGridHeaderPlace& header, TcxGridContainer container) {
    PaintHeader(header, container, /*isDragged*/ true);
}

// Footers

void TcxGridTablePainting::PaintFooterPart() {
    PaintFooter(Layout_.Footer, {});
}

void TcxGridTablePainting::PaintFooter(const TcxGridFooterPlace& footer, const TcxCustomGridRecord& record) {
    TcxCustomGridCellViewInfo part =
        MakeCell(footer.Level < 0 ? ghtFooter : ghtGroupFooter, footer.Bounds,
                 WithBitmap(View_.Styles()->FooterParams(record, nullptr), TBitmaps::FooterIndex));
    if (ViewGone())
        return;
    part.Record = record;
    PaintPart(part, Painter_->FooterAreaOption(), [&] {
        for (const TcxGridFooterCellPlace& cell : footer.Cells)
            if (!ViewGone() && Canvas().IsAreaVisible(cell.Bounds))
                PaintInRoom(cell.Bounds, Layout_.RoomOf(Layout_.Items[cell.Place]),
                            [&] { PaintFooterCell(footer, cell, record); });
    });
    if (ViewGone())
        return;
    TRect framed = footer.Bounds;
    framed.Top += footer.Separator.Height();
    Canvas().FillColor(footer.Separator, View_.OptionsView()->EffectiveGridLineColor());
    Painter_->PaintFooterFrame(Canvas(), framed);
}

void TcxGridTablePainting::PaintFooterCell(const TcxGridFooterPlace& footer,
                                           const TcxGridFooterCellPlace& place,
                                           const TcxCustomGridRecord& record) {
    auto* column = static_cast<TcxGridColumn*>(place.Item.data());
    if (!column)
        return;
    TcxCustomGridCellViewInfo cell =
        MakeCell(footer.Level < 0 ? ghtFooterCell : ghtGroupFooterCell, place.Bounds,
                 WithBitmap(column->Styles()->FooterParams(record), TBitmaps::FooterIndex));
    if (ViewGone() || !place.Item)
        return;
    cell.Record = record;
    cell.Item = column;
    cell.Container = TcxGridContainer::Footer;
    cell.Place(place.Bounds, AllBorders, Painter_->FooterCellInset());
    cell.Text = SumText(View_, place.SummaryIndex, footer.Level, record);
    if (ViewGone() || !place.Item)
        return;
    cell.AlignmentHorz = column->FooterAlignmentHorz();
    cell.AlignmentVert = column->HeaderAlignmentVert();
    const bool isDrawn = DrawnBy(column->OnCustomDrawFooterCell, &View_, cell) ||
                         (place.Item && DrawnBy(View_.OnCustomDrawFooterCell, &View_, cell));
    if (ViewGone())
        return;
    TcxContentParams sum = ContentOf(cell);
    sum.MultiLine = View_.LineCount() == 1 && View_.OptionsView()->ItemCaptionAutoHeight();
    sum.ShowEndEllipsis = true; // cut off, 1225 would read as 12
    if (!isDrawn)
        Painter_->PaintFooterCell(Canvas(), place.Bounds, sum);
    CutOut(place.Bounds);
}

// Filter box

void TcxGridTablePainting::PaintFilterBox() {
    const TcxDataFilterCriteria& filter = *View_.DataController()->Filter();
    TcxCustomGridCellViewInfo box =
        MakeCell(ghtFilter, Layout_.FilterBox, ParamsOf(TStyles::vsFilterBox, TBitmaps::FilterBoxIndex));
    box.TextBounds = Layout_.FilterText;
    box.Text = filter.BuildCaption();
    if (box.Text.isEmpty())
        box.Text = ResolveResourceString(cxGridTexts::FilterIsEmpty);
    PaintPartBackground(box);
    if (ViewGone())
        return;
    PaintCellText(box);
    if (!Layout_.FilterCloseButton.Empty())
        Painter_->PaintCloseButton(Canvas(), Layout_.FilterCloseButton, StateOf(ghtFilterCloseButton));
    if (!Layout_.FilterActivateButton.Empty())
        Painter_->PaintFilterCheck(Canvas(), Layout_.FilterActivateButton, StateOf(ghtFilterActivateButton),
                                   filter.Active());
    if (!Layout_.FilterCustomizeButton.Empty()) {
        Canvas().ReplaceFont(*box.Params.Font);
        Painter_->PaintButton(Canvas(), Layout_.FilterCustomizeButton,
                              ResolveResourceString(cxGridTexts::FilterCustomizeButton),
                              StateOf(ghtFilterCustomizeButton));
    }
}

// Indicator

void TcxGridTablePainting::PaintIndicator() {
    TRect header = Layout_.Indicator;
    header.Bottom = header.Top + Layout_.Header.Height();
    TRect footer = Layout_.Indicator;
    footer.Top = footer.Bottom - Layout_.Footer.Bounds.Height();
    PaintIndicatorItem(header, TBitmaps::HeaderIndex, {}, [this](const TcxCustomGridCellViewInfo& cell) {
        TcxHeaderParams params;
        params.Bounds = cell.Bounds;
        params.Content = ContentOf(cell);
        Painter_->PaintHeader(Canvas(), params);
    });
    PaintIndicatorItem(footer, TBitmaps::FooterIndex, {}, [this](const TcxCustomGridCellViewInfo& cell) {
        TRect framed = cell.Bounds;
        framed.Top += Layout_.Footer.Separator.Height();
        FillBackground(cell.Bounds, cell.Params);
        Canvas().FillColor({framed.Left, cell.Bounds.Top, framed.Right, framed.Top},
                           View_.OptionsView()->EffectiveGridLineColor());
        Painter_->PaintFooterFrame(Canvas(), framed);
    });
    for (const TcxGridRowPlace& row : Layout_.Rows)
        PaintIndicatorItem(Layout_.IndicatorBounds(row), TBitmaps::IndicatorIndex, row.Record,
                           [this](const TcxCustomGridCellViewInfo& cell) {
                               Painter_->PaintIndicatorItem(Canvas(), cell.Bounds, GlyphOf(cell.Record),
                                                            cell.Params.Color,
                                                            ContentOf(cell).OnDrawBackground);
                           });
    if (!ViewGone())
        FillBackground(Layout_.Indicator, ParamsOf(TStyles::vsBackground, TBitmaps::BackgroundIndex));
}

template <class F>
void TcxGridTablePainting::PaintIndicatorItem(const TRect& bounds, int bitmap,
                                              const TcxCustomGridRecord& record, F paint) {
    if (ViewGone() || bounds.Empty() || !Canvas().IsAreaVisible(bounds))
        return;
    TcxCustomGridCellViewInfo cell =
        MakeCell(record ? ghtRowIndicator : ghtIndicator, bounds, ParamsOf(TStyles::vsIndicator, bitmap));
    cell.Record = record;
    const bool isDrawn = DrawnBy(View_.OnCustomDrawIndicatorCell, &View_, cell);
    if (ViewGone())
        return;
    if (!isDrawn)
        paint(cell);
    CutOut(bounds);
}

TcxIndicatorGlyph TcxGridTablePainting::GlyphOf(const TcxCustomGridRecord& record) const {
    if (record.BelongsToNewItemRow())
        return igInsert;
    if (record.IsEditedRecord())
        return View_.DataController()->Editing().EditStateFlags().testFlag(esEditing) ? igEdit : igInsert;
    const bool isMarked = View_.OptionsSelection()->MultiSelect() && record.IsSelected();
    if (record.IsFocusedRecord())
        return isMarked ? igMultiArrow : igArrow;
    return isMarked ? igMultiDot : igNone;
}
