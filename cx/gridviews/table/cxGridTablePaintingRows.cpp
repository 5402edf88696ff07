#include "cxGridTablePainting.h"
#include "cxGridTableView.h"

namespace {

using TBitmaps = TcxGridTableBackgroundBitmaps;
using TStyles = TcxGridTableViewStyles;

} // namespace

void TcxGridTablePainting::PaintRows() {
    TRect painted;
    {
        const TcxClipScope clip(Canvas());
        for (const TcxGridRowPlace& row : Layout_.Rows) {
            if (!row.Record) // a handler has removed it
                continue;
            if (Canvas().IsAreaVisible(row.Bounds.United(row.Details)))
                PaintRow(row);
            if (ViewGone())
                return;
            painted = painted.United(row.Bounds);
        }
        for (const TRect& line : Lines_)
            Canvas().FillColor(line, View_.OptionsView()->EffectiveGridLineColor());
    }
    CutOut(painted);
}

void TcxGridTablePainting::PaintRow(const TcxGridRowPlace& row) {
    using TStep = void (TcxGridTablePainting::*)(const TcxGridRowPlace&);
    if (!row.ExpandButton.Empty())
        Painter_->PaintExpandBox(Canvas(), row.ExpandButton, row.IsExpanded, clDefault);
    for (const TStep step : {&TcxGridTablePainting::PaintContent, &TcxGridTablePainting::PaintRowFooters,
                             &TcxGridTablePainting::PaintIndents, &TcxGridTablePainting::PaintSeparator,
                             &TcxGridTablePainting::PaintRecordFocus}) {
        if (ViewGone() || !row.Record)
            return;
        (this->*step)(row);
    }
    if (!ViewGone() && !row.BottomLine.Empty())
        Lines_.push_back(row.BottomLine);
}

void TcxGridTablePainting::PaintContent(const TcxGridRowPlace& row) {
    switch (row.Kind) {
    case TcxGridRowKind::Group:
        return PaintGroupText(row);
    case TcxGridRowKind::NewItem:
        return ShowsNewItemInfo(row) ? PaintNewItemInfo(row) : PaintCells(row);
    case TcxGridRowKind::Data:
        PaintExpandColumn(row);
        if (!ViewGone() && row.Record)
            PaintCells(row);
        if (!ViewGone() && row.Record && !row.Preview.Empty())
            PaintPreview(row);
        if (!ViewGone() && !row.Details.Empty())
            PaintBesideDetails(row);
    }
}

void TcxGridTablePainting::AddLine(const TRect& line, const TRect& room) {
    if (const TRect seen = line.Intersected(room); !seen.Empty())
        Lines_.push_back(seen);
}

void TcxGridTablePainting::AddLines(const TcxCustomGridCellViewInfo& cell, const TRect& room) {
    for (const TcxBorder side : {bRight, bBottom})
        if (cell.Borders & side)
            AddLine(cell.BorderStrip(side), room);
}

// Groups

void TcxGridTablePainting::PaintGroupText(const TcxGridRowPlace& row) {
    const TcxGridCellSelection selection = CellSelectionOf(View_, row.Record, nullptr);
    TcxViewParams params = View_.Styles()->DataCellAttributes(row.Record, nullptr, selection);
    if (ViewGone() || !row.Record)
        return;
    if (selection == TcxGridCellSelection::None)
        params = WithBitmap(params, TBitmaps::GroupIndex);
    TcxCustomGridCellViewInfo cell = MakeCell(ghtRecord, row.Content, params);
    cell.Place(row.Content, Layout_.CellBorders(/*isLast*/ true));
    cell.TextBounds.Left += Layout_.LevelIndent; // for the button
    cell.Record = row.Record;
    cell.Text = row.Record.GroupText();
    if (ViewGone())
        return;
    const bool isDrawn = DrawnBy(View_.OnCustomDrawGroupCell, &View_, cell);
    if (ViewGone())
        return;
    if (!isDrawn) {
        FillBackground(cell.InnerBounds, cell.Params);
        PaintCellText(cell);
    }
    if (row.IsExpanded && cell.Borders & bBottom) {
        // No line separates the group's row from the indents of its rows.
        TRect open = cell.BorderStrip(bBottom);
        open.Right = std::min(open.Left + Layout_.LevelIndent, open.Right);
        FillBackground(open, IndentParams(row.Level));
        Lines_.push_back({open.Right, open.Top, cell.InnerBounds.Right, open.Bottom});
        cell.Borders.setFlag(bBottom, false);
    }
    AddLines(cell);
}

TcxViewParams TcxGridTablePainting::IndentParams(int level) const {
    return WithBitmap(View_.Styles()->GroupParams({}, level), TBitmaps::GroupIndex);
}

// Indents run on to the next row, or down to the line that ends their group.
void TcxGridTablePainting::PaintIndents(const TcxGridRowPlace& row) {
    const bool hasLines = Layout_.GridLines == glBoth || Layout_.GridLines == glHorizontal;
    for (int level = 0; level < row.Level; ++level) {
        const TcxViewParams params = IndentParams(level);
        if (ViewGone())
            return;
        TRect rect = Layout_.IndentBounds(row, level);
        const bool isGroupEnd = row.EndedGroups >= row.Level - level;
        rect.Bottom -= isGroupEnd ? row.Separator.Height() : 0;
        TRect inside = rect;
        if (hasLines) {
            --inside.Right;
            inside.Bottom -= isGroupEnd ? 1 : 0;
            Lines_.push_back({inside.Right, rect.Top, rect.Right, inside.Bottom});
            Lines_.push_back({rect.Left, inside.Bottom, rect.Right, rect.Bottom});
        }
        FillBackground(inside, params);
    }
}

void TcxGridTablePainting::PaintRowFooters(const TcxGridRowPlace& row) {
    for (const TcxGridFooterPlace& footer : row.Footers) {
        PaintFooter(footer, row.Record);
        if (ViewGone())
            return;
        CutOut(footer.Bounds);
    }
}

// Records

void TcxGridTablePainting::PaintCells(const TcxGridRowPlace& row) {
    PaintCellsArea(row);
    if (ViewGone() || !row.Record)
        return;
    for (const TcxGridItemPlace& item : Layout_.Items) {
        const TcxGridDataCellRoom room = RoomOfCell(View_, Layout_, row, item);
        const TRect seen = Layout_.RoomOf(item);
        if (item.Item && Canvas().IsAreaVisible(room.Bounds.Intersected(seen)))
            PaintDataCell(row, item.Item, room, TBitmaps::ContentIndex, seen);
        if (ViewGone() || !row.Record)
            return;
    }
    if (Layout_.Items.empty() && Layout_.Bands.empty())
        PaintEmptyRow(row);
}

TcxGridDataCellRoom PreviewRoom(const TcxGridTableView& view, const TcxGridLayout& layout,
                                const TcxGridRowPlace& row) {
    const TcxGridPreview& preview = *view.Preview();
    TcxGridDataCellRoom room;
    room.Bounds = row.Preview;
    room.Borders = layout.CellBorders(/*isLast*/ true, preview.Place() != ppTop || layout.Items.empty());
    room.Margins = {preview.LeftIndent(), 1, preview.RightIndent(), 1};
    room.Multiline = true;
    room.MaxLineCount = preview.MaxLineCount();
    return room;
}

void TcxGridTablePainting::PaintPreview(const TcxGridRowPlace& row) {
    if (View_.Preview()->Active())
        PaintDataCell(row, View_.Preview()->Column(), PreviewRoom(View_, Layout_, row),
                      TBitmaps::PreviewIndex, Layout_.Bounds);
}

void TcxGridTablePainting::PaintDataCell(const TcxGridRowPlace& row, TcxCustomGridTableItem* item,
                                         TcxGridDataCellRoom room, int bitmap, const TRect& seen) {
    std::optional<TcxClipScope> clip; // fixed bands lie over others
    if (!Layout_.Bands.empty()) {
        clip.emplace(Canvas());
        Canvas().NarrowClipRect(seen);
    }
    const TcxGridHitCode kind = bitmap == TBitmaps::PreviewIndex ? ghtPreview : ghtCell;
    const QPointer heldItem = item;
    if (!PaintValue(Cells_, row.Record, item, room, kind, View_.BackgroundBitmaps()->EffectiveBitmap(bitmap)))
        return;
    if (!View_.OptionsSelection()->InvertSelect() && IsFocusedValue(row.Record, heldItem))
        PaintFocusFrame(Cells_.Cell.InnerBounds);
    AddLines(Cells_.Cell, seen);
}

// Without columns a row still shows that it is there.
void TcxGridTablePainting::PaintEmptyRow(const TcxGridRowPlace& row) {
    const TcxGridCellSelection selection = CellSelectionOf(View_, row.Record, nullptr);
    const TcxViewParams params = View_.Styles()->DataCellAttributes(row.Record, nullptr, selection);
    if (ViewGone())
        return;
    TcxCustomGridCellViewInfo cell = MakeCell(ghtRecord, row.Cells, params);
    const bool endsRecord = row.Preview.Empty() || View_.Preview()->Place() == ppTop;
    cell.Place(row.Cells, Layout_.CellBorders(/*isLast*/ true, endsRecord));
    FillBackground(cell.InnerBounds, params);
    AddLines(cell);
}

// The column with the button that shows the details. A line divides the column from the details, not from the
// record.
void TcxGridTablePainting::PaintExpandColumn(const TcxGridRowPlace& row) {
    TRect column = Layout_.IndentBounds(row, row.Level);
    column.Bottom = row.Details.Empty() ? row.Content.Bottom : row.Details.Bottom;
    column.Right = row.Content.Left;
    if (column.Empty())
        return;
    const TcxViewParams params = View_.Styles()->ContentAttributes(row.Record, nullptr);
    if (ViewGone())
        return;
    FillBackground(column, WithBitmap(params, TBitmaps::ContentIndex));
    if (!(Layout_.CellBorders(/*isLast*/ true) & bBottom))
        return;
    Lines_.push_back({column.Left, column.Bottom - 1, column.Right, column.Bottom});
    if (!row.Details.Empty())
        Lines_.push_back({column.Right - 1, row.Details.Top - 1, column.Right, row.Details.Bottom});
}

// Details are only as wide as the view, also when that has been scrolled sideways.
void TcxGridTablePainting::PaintBesideDetails(const TcxGridRowPlace& row) {
    const TRect rest{row.Details.Right, row.Details.Top, row.Bounds.Right, row.Details.Bottom};
    if (!rest.Empty())
        FillBackground(rest, ParamsOf(TStyles::vsBackground, TBitmaps::BackgroundIndex));
}

// The row for a new record

bool TcxGridTablePainting::ShowsNewItemInfo(const TcxGridRowPlace& row) const {
    return !row.Record.ShowsFocused() && !View_.OptionsView()->NewItemRowInfoText().isEmpty();
}

void TcxGridTablePainting::PaintNewItemInfo(const TcxGridRowPlace& row) {
    TcxCustomGridCellViewInfo cell =
        MakeCell(ghtRecord, row.Content, ParamsOf(TStyles::vsNewItemRowInfoText, TBitmaps::ContentIndex));
    cell.Text = View_.OptionsView()->NewItemRowInfoText();
    cell.AlignmentHorz = taCenter;
    // In the middle of the part that is seen.
    cell.TextBounds.Left = Layout_.Scrollable.Left;
    cell.TextBounds.Right = std::min(row.Content.Right, Layout_.Scrollable.Right);
    FillBackground(row.Content, cell.Params);
    PaintCellText(cell);
}

// What surrounds a row

void TcxGridTablePainting::PaintSeparator(const TcxGridRowPlace& row) {
    if (row.Separator.Empty())
        return;
    const TcxGridTableOptionsView& options = *View_.OptionsView();
    if (row.Kind == TcxGridRowKind::NewItem) {
        TcxHeaderParams band;
        band.Bounds = band.Content.TextRect = row.Separator;
        band.Content.TextColor = Painter_->StdHeaderTextColor();
        band.Content.BkColor = options.EffectiveNewItemRowSeparatorColor();
        return Painter_->PaintHeader(Canvas(), band);
    }
    Canvas().FillColor(row.Separator, options.EffectiveRowSeparatorColor());
    TRect indent = row.Separator;
    indent.Right = indent.Left;
    indent.Left = row.Content.Left;
    if (row.Kind != TcxGridRowKind::Group || indent.Empty())
        return;
    const TcxViewParams params = IndentParams(row.Level); // above the indents of the group's rows
    if (!ViewGone())
        FillBackground(indent, params);
}

void TcxGridTablePainting::PaintRecordFocus(const TcxGridRowPlace& row) {
    const bool isWhole = row.Kind == TcxGridRowKind::Group || View_.OptionsSelection()->InvertSelect();
    if (!isWhole || !row.Record.ShowsFocused())
        return;
    TRect frame = row.Content;
    frame.Right -= Layout_.GridLines == glNone ? 0 : 1;
    frame.Bottom -= Layout_.CellBorders(/*isLast*/ true) & bBottom ? 1 : 0;
    PaintFocusFrame(frame);
}
