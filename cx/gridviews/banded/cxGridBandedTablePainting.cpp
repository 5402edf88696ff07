#include "cxGridBandedTablePainting.h"

#include "cxGridBandedTableView.h"

namespace {

using TBandedBitmaps = TcxGridBandedTableBackgroundBitmaps;

TcxGridBand* BandOf(const TcxGridBandPlace& place) {
    return static_cast<TcxGridBand*>(place.Band.data());
}

} // namespace

TcxGridBandedTablePainting::TcxGridBandedTablePainting(TcxGridBandedTableView& view,
                                                       const TcxGridLayout& layout, TcxCanvas& canvas)
    : TcxGridTablePainting(view, layout, canvas), View_(view), HasFreeRoom_(HasFreeRoom()) {}

// Headers

void TcxGridBandedTablePainting::PaintHeaders() {
    for (const bool isFixed : {true, false})
        for (size_t band = 0; band < Layout_.Bands.size(); ++band) {
            const TcxGridBandPlace& place = Layout_.Bands[band];
            if (!ViewGone() && place.IsFixed == isFixed &&
                Canvas().IsAreaVisible(place.Bounds.Intersected(place.Room)))
                PaintInRoom(place.Bounds, place.Room, [&] { PaintBand(place, int(band)); });
        }
}

void TcxGridBandedTablePainting::PaintBand(const TcxGridBandPlace& place, int number) {
    if (place.Band && !place.Header.Empty())
        PaintBandHeader(place);
    for (const TcxGridItemPlace& item : Layout_.Items)
        if (!ViewGone() && item.Band == number)
            PaintHeader(item);
    if (ViewGone() || !place.Band)
        return;
    Canvas().FillColor(place.Separator, View_.OptionsView()->EffectiveFixedBandSeparatorColor());
    CutOut(place.Separator);
    const TcxViewParams params = BandOf(place)->Styles()->BackgroundParams();
    if (!ViewGone())
        FillBackground(place.Bounds, WithBitmap(params, TBandedBitmaps::BandBackgroundIndex));
}

void TcxGridBandedTablePainting::PaintBandHeader(const TcxGridBandPlace& place, bool isDragged) {
    const TcxViewParams params = BandOf(place)->Styles()->HeaderParams();
    if (ViewGone() || !place.Band)
        return;
    TcxCustomGridCellViewInfo cell =
        MakeCell(ghtBandHeader, place.Header, WithBitmap(params, TBandedBitmaps::BandHeaderIndex));
    cell.Band = place.Band;
    cell.Container = TcxGridContainer::Header;
    cell.Place(place.Header, AllBorders, Painter_->HeaderFrameWidth());
    cell.TextBounds = place.Text;
    cell.Text = BandOf(place)->Caption();
    cell.AlignmentHorz = BandOf(place)->HeaderAlignmentHorz();
    cell.AlignmentVert = BandOf(place)->HeaderAlignmentVert();
    TcxGridHitTest hit;
    hit.HitCode = ghtBandHeader;
    hit.GridView = &View_;
    hit.Band = place.Band;
    hit.Container = cell.Container;
    cell.State = isDragged ? TcxGridCellState::Normal : View_.Controller().StateOf(hit);
    const bool isDrawn = DrawnBy(View_.OnCustomDrawBandHeader, &View_, cell);
    if (ViewGone())
        return;
    if (!isDrawn && place.Band)
        PaintBandHeaderContent(place, cell);
    if (cell.State == TcxGridCellState::Pressed)
        Painter_->HighlightHeaderArea(Canvas(), place.Header);
    CutOut(place.Header);
}

void TcxGridBandedTablePainting::PaintBandHeaderContent(const TcxGridBandPlace& place,
                                                        const TcxCustomGridCellViewInfo& cell) {
    const TcxGridBandedTableOptionsView& options = *View_.OptionsView();
    TcxHeaderParams header;
    header.Bounds = place.Header;
    header.Neighbors = place.Neighbors;
    header.State = ButtonStateOf(cell.State);
    header.Content = ContentOf(cell);
    header.Content.MultiLine = options.BandHeaderHeight() > 0 || options.BandHeaderLineCount() > 1;
    header.Content.ShowEndEllipsis = options.BandHeaderEndEllipsis();
    Painter_->PaintHeader(Canvas(), header);
}

// Rows

// Whether a band has room that its cells don't cover.
bool TcxGridBandedTablePainting::HasFreeRoom() const {
    return Layout_.LineCount > 1 || std::ranges::any_of(Layout_.Bands, [&](const TcxGridBandPlace& band) {
               int width = 0;
               for (const TcxGridItemPlace& item : Layout_.Items)
                   width += item.Band == &band - Layout_.Bands.data() ? item.HeaderWidth() : 0;
               return width < band.Bounds.Width();
           });
}

void TcxGridBandedTablePainting::PaintCellsArea(const TcxGridRowPlace& row) {
    if (!HasFreeRoom_)
        return;
    for (const TcxGridBandPlace& place : Layout_.Bands) {
        if (place.Band)
            PaintBandArea(row, place);
        if (ViewGone() || !row.Record)
            return;
    }
    if (Layout_.LineCount > 1)
        AddInnerLines(row);
}

void TcxGridBandedTablePainting::PaintBandArea(const TcxGridRowPlace& row, const TcxGridBandPlace& place) {
    const auto below = [&](const TRect& part) {
        return TRect{part.Left, row.Cells.Top, part.Right, row.Cells.Bottom};
    };
    TRect area = below(place.Bounds);
    if (&place == &Layout_.Bands.front())
        area.Left = row.Kind == TcxGridRowKind::NewItem ? area.Left : std::max(area.Left, row.Cells.Left);
    const TRect seen = area.Intersected(place.Room);
    if (!Canvas().IsAreaVisible(seen))
        return;
    // Selected as the cells are that don't have the focus.
    const TcxCustomGridTableOptionsSelection& options = *View_.OptionsSelection();
    const TcxGridCellSelection selection = options.InvertSelect() || options.MultiSelect()
                                               ? CellSelectionOf(View_, row.Record, nullptr)
                                               : TcxGridCellSelection::None;
    const TcxViewParams params = selection == TcxGridCellSelection::None
                                     ? BandOf(place)->Styles()->ContentParams(row.Record, nullptr)
                                     : View_.Styles()->DataCellAttributes(row.Record, nullptr, selection);
    if (ViewGone() || !row.Record)
        return;
    const TcxClipScope clip(Canvas());
    Canvas().NarrowClipRect(seen);
    FillBackground(area, WithBitmap(params, TBandedBitmaps::ContentIndex));
    const TRect separator = below(place.Separator);
    Canvas().FillColor(separator, View_.OptionsView()->EffectiveFixedBandSeparatorColor());

    // No line crosses the separator, and none doubles it.
    const bool isAtEnd = separator.Right == area.Right;
    TRect inside = area;
    if (isAtEnd)
        inside.Right = separator.Left;
    else
        inside.Left = std::max(inside.Left, separator.Right);
    TcxBorders lines = Layout_.CellBorders(&place == &Layout_.Bands.back());
    lines.setFlag(bRight, (lines & bRight) && (!isAtEnd || separator.Empty()));
    TcxCustomGridCellViewInfo cell = MakeCell(ghtRecord, inside, params);
    cell.Place(inside, lines);
    AddLines(cell, seen);
}

// Beside and above cells whose neighbours are less high than they
void TcxGridBandedTablePainting::AddInnerLines(const TcxGridRowPlace& row) {
    const bool hasVertical = Layout_.GridLines == glBoth || Layout_.GridLines == glVertical;
    for (const TcxGridItemPlace& item : Layout_.Items) {
        if (item.Band < 0)
            continue;
        const TRect cell = Layout_.CellBounds(row, item);
        const TRect room = Layout_.RoomOf(item);
        const bool isFirst = item.Left == Layout_.Bands[item.Band].Rows[item.BandRow].Left;
        if (hasVertical && !isFirst)
            AddLine({cell.Left - 1, cell.Top, cell.Left, cell.Bottom}, room);
        if (Layout_.GridLines == glBoth && item.BandRow > 0)
            AddLine({cell.Left, cell.Top - 1, cell.Right, cell.Top}, room);
    }
}
