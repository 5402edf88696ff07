#include "cxGridPainting.h"

#include "Bitmap.h"
#include "cxGridCustomTableView.h"
#include "cxGridDataCells.h"

TcxGridPainting::TcxGridPainting(TcxCustomGridTableView& view, TcxCanvas& canvas)
    : View_(view), Canvas_(canvas), Gone_(&view) {}

TcxGridPainting::~TcxGridPainting() = default;

void TcxGridPainting::PutParamsOnCanvas(const TcxViewParams& params) {
    Canvas_.ReplaceFont(*params.Font);
    Canvas_.WrappedFont().SetColor(params.TextColor);
    Canvas_.ChangeBrushColor(params.Color);
}

void TcxGridPainting::TakeParamsFromCanvas(TcxViewParams& params) {
    if (!HandlerFont_)
        HandlerFont_ = NewOwned<TFont>();
    HandlerFont_->Assign(&Canvas_.WrappedFont());
    params.Color = Canvas_.WrappedBrush().Color();
    params.Font = HandlerFont_.get();
    params.TextColor = HandlerFont_->Color();
}

bool TcxGridPainting::PaintValue(TcxGridDataCells& cells, const TcxCustomGridRecord& record,
                                 TcxCustomGridTableItem* item, TcxGridDataCellRoom room, TcxGridHitCode kind,
                                 const TBitmap* background) {
    const QPointer<TcxCustomGridTableItem> heldItem = item;
    room.HasBackground = background;
    const TcxEditMouse mouse = View_.Controller().HotCell().MouseIn(record, item);
    if (!cells.Make(record, item, room, mouse))
        return false;
    TcxCustomGridCellViewInfo& cell = cells.Cell;
    cell.Kind = kind;
    TcxCustomGridTableView* view = &View_;
    const bool isDrawn = DrawnBy(item->OnCustomDrawCell, view, cell) ||
                         (heldItem && DrawnBy(View_.OnCustomDrawCell, view, cell));
    if (ViewGone())
        return false;
    if (!isDrawn && heldItem) {
        if (cell.EditViewInfo->Transparent)
            Canvas().FillArea(cell.InnerBounds, background);
        if (item->OnCustomDrawCell || View_.OnCustomDrawCell)
            cells.ParamsChanged();
        cells.Paint();
    }
    return true;
}

// Its editor has no frame.
bool TcxGridPainting::IsFocusedValue(const TcxCustomGridRecord& record,
                                     const TcxCustomGridTableItem* item) const {
    return record && item && record.ShowsFocused() && item->Focused() && !item->IsBeingEdited();
}

void TcxGridPainting::FillBackground(const TRect& rect, const TcxViewParams& params) {
    if (params.Bitmap)
        Canvas_.FillArea(rect, params.Bitmap);
    else
        Canvas_.FillColor(rect, params.Color);
}

void TcxGridPainting::PaintCellText(const TcxCustomGridCellViewInfo& cell, quint32 flags) {
    if (cell.Text.isEmpty())
        return;
    static constexpr quint32 across[] = {tfLeft, tfRight, tfHCenter};
    static constexpr quint32 down[] = {tfTop, tfBottom, tfVCenter};
    Canvas_.ReplaceFont(*cell.Params.Font);
    Canvas_.WrappedFont().SetColor(cell.Params.TextColor);
    Canvas_.WrappedBrush().SetStyle(bsClear);
    Canvas_.PaintText(cell.Text, cell.TextBounds,
                      across[cell.AlignmentHorz] | down[cell.AlignmentVert] | flags);
    Canvas_.WrappedBrush().SetStyle(bsSolid);
}

void TcxGridPainting::PaintFocusFrame(const TRect& rect) {
    if (View_.IsViewFocused()) {
        Canvas_.PaintFocusFrame(rect);
    } else if (!View_.OptionsSelection()->HideFocusRect()) {
        Canvas_.InvertArea({rect.Left, rect.Top, rect.Right, rect.Top + 1});
        Canvas_.InvertArea({rect.Left, rect.Bottom - 1, rect.Right, rect.Bottom});
        Canvas_.InvertArea({rect.Left, rect.Top + 1, rect.Left + 1, rect.Bottom - 1});
        Canvas_.InvertArea({rect.Right - 1, rect.Top + 1, rect.Right, rect.Bottom - 1});
    }
}
