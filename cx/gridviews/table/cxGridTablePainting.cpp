#include "cxGridTablePainting.h"

#include "cxEditViewData.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"

TcxGridTablePainting::TcxGridTablePainting(TcxGridTableView& view, const TcxGridLayout& layout,
                                           TcxCanvas& canvas)
    : View_(view), Layout_(layout), Canvas_(canvas), Font_(view.Site()->CurrentFont()),
      Style_(NewOwned<TcxEditStyle>(nullptr, true)) {
    Style_->SetFont(&Font_);
}

void TcxGridTablePainting::Run() {
    const TcxClipScope clip(Canvas_);
    PaintHeader();
    Canvas_.CutClipRect(Layout_.Header);
    for (const TcxGridRowPlace& row : Layout_.Rows)
        if (Canvas_.IsAreaVisible(row.Bounds)) {
            PaintRow(row);
            PaintGridLines(row);
            Canvas_.CutClipRect(row.Bounds);
        }
    Canvas_.FillColor(Layout_.Bounds, View_.ViewLookAndFeelPainter()->StdContentColor());
}

void TcxGridTablePainting::PaintHeader() {
    if (!Canvas_.IsAreaVisible(Layout_.Header))
        return;
    const TcxPainter painter = View_.ViewLookAndFeelPainter();
    for (const TcxGridItemPlace& item : Layout_.Items) {
        if (!item.Item)
            continue;
        TcxHeaderParams header;
        header.Bounds = item.Header.Bounds;
        header.Neighbors = nLeft | nRight;
        header.Content.TextRect = item.Header.Text;
        header.Content.Text = item.Item->Caption();
        header.Content.Font = &Font_;
        painter->PaintHeader(Canvas_, header);
        Canvas_.CutClipRect(item.Header.Bounds);
    }
    Canvas_.FillColor(Layout_.Header, painter->StdHeaderColor());
}

void TcxGridTablePainting::PaintRow(const TcxGridRowPlace& row) {
    for (const TcxGridItemPlace& item : Layout_.Items)
        if (item.Item && row.Kind == TcxGridRowKind::Data &&
            Canvas_.IsAreaVisible(Layout_.CellBounds(row, item)))
            PaintCell(row, item);
}

void TcxGridTablePainting::PaintCell(const TcxGridRowPlace& row, const TcxGridItemPlace& item) {
    const TcxPainter painter = View_.ViewLookAndFeelPainter();
    const bool selected = row.Record.IsFocusedRecord() && View_.Controller().FocusedItem() != item.Item;
    Style_->SetColor(selected ? painter->StdSelectionColor() : painter->StdContentColor());
    Style_->DirectTextColor = selected ? painter->StdSelectionTextColor() : painter->StdContentTextColor();
    TRect bounds = Layout_.CellBounds(row, item);
    --bounds.Right;
    --bounds.Bottom;
    TcxCustomEditProperties* properties = item.Item->EffectiveProperties();
    const auto data = properties->NewViewData(*Style_, /*isInplace*/ true);
    const auto info = properties->NewViewInfo();
    data->ComputeViewInfo(Canvas_, bounds, *info);
    data->ComputeDisplayContent(
        Canvas_, View_.DataController()->ValueAt(row.Record.DataRecordIndex(), item.Item->Index()), *info);
    info->RenderTo(Canvas_);
}

void TcxGridTablePainting::PaintGridLines(const TcxGridRowPlace& row) {
    const TColor color = View_.ViewLookAndFeelPainter()->StdGridLineColor();
    Canvas_.FillColor({row.Bounds.Left, row.Bounds.Bottom - 1, row.Bounds.Right, row.Bounds.Bottom}, color);
    for (const TcxGridItemPlace& item : Layout_.Items)
        Canvas_.FillColor({item.CellRight - 1, row.Bounds.Top, item.CellRight, row.Bounds.Bottom}, color);
}
