#include "cxGridPainting.h"

#include "Bitmap.h"
#include "cxGridCustomTableView.h"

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
                      across[cell.AlignmentHorz] | down[cell.AlignmentVert] | tfSingleLine | flags);
    Canvas_.WrappedBrush().SetStyle(bsSolid);
}

void TcxGridPainting::PaintFocusFrame(const TRect& rect, bool onlyWithKeys) {
    if (View_.IsViewFocused()) {
        Canvas_.PaintFocusFrame(rect);
    } else if (!onlyWithKeys) {
        Canvas_.InvertArea({rect.Left, rect.Top, rect.Right, rect.Top + 1});
        Canvas_.InvertArea({rect.Left, rect.Bottom - 1, rect.Right, rect.Bottom});
        Canvas_.InvertArea({rect.Left, rect.Top + 1, rect.Left + 1, rect.Bottom - 1});
        Canvas_.InvertArea({rect.Right - 1, rect.Top + 1, rect.Right, rect.Bottom - 1});
    }
}
