#include "cxGridCardPainting.h"

#include "cxGridCardView.h"

using TCardBitmaps = TcxGridCardViewBackgroundBitmaps;

TcxGridCardPainting::TcxGridCardPainting(TcxGridCardView& view, const TcxGridLayout& layout,
                                         TcxCanvas& canvas)
    : TcxGridPainting(view, canvas), View_(view), Layout_(layout), Cells_(view, canvas) {}

void TcxGridCardPainting::Run() {
    const TcxClipScope clip(Canvas());
    View_.Navigator().Paint(Canvas());
    PaintSeparators();
    for (const TcxGridRowPlace& card : Layout_.Rows) {
        if (!card.Record || !Canvas().IsAreaVisible(card.Bounds)) // a handler may have removed it
            continue;
        PaintCard(card);
        if (ViewGone())
            return;
        CutOut(card.Bounds);
    }
    TcxViewParams params = View_.Styles()->GatherStyleAttributes(TcxGridCardViewStyles::vsBackground);
    params.Bitmap = View_.BackgroundBitmaps()->EffectiveBitmap(TCardBitmaps::BackgroundIndex);
    FillBackground(Layout_.Bounds, params);
}

void TcxGridCardPainting::PaintSeparators() {
    const TColor color = View_.OptionsView()->EffectiveSeparatorColor();
    for (const TRect& separator : Layout_.CardSeparators) {
        Canvas().FillColor(separator, color);
        CutOut(separator);
    }
}

void TcxGridCardPainting::PaintCard(const TcxGridRowPlace& card) {
    PaintBorder(card);
    for (const TcxGridCardLinePlace& line : card.Lines) {
        if (!ViewGone() && card.Record && line.Item && !line.Caption.Empty())
            PaintCaption(card, line);
        if (!ViewGone() && card.Record && line.Item)
            PaintValueOf(card, line);
        if (!ViewGone() && IsFocusedValue(card.Record, line.Item))
            PaintFocusFrame(line.Bounds());
    }
    if (!ViewGone() && card.Record && View_.OptionsSelection()->InvertSelect() && card.Record.ShowsFocused())
        PaintFocusFrame(card.Bounds);
}

void TcxGridCardPainting::PaintBorder(const TcxGridRowPlace& card) {
    TcxViewParams params = View_.Styles()->CardBorderParams(card.Record);
    if (ViewGone())
        return;
    params.Bitmap = View_.BackgroundBitmaps()->EffectiveBitmap(TCardBitmaps::CardBorderIndex);
    const TRect& outer = card.Bounds;
    const TRect& inner = card.Content;
    for (const TRect& side : {TRect{outer.Left, outer.Top, outer.Right, inner.Top},
                              TRect{outer.Left, inner.Top, inner.Left, inner.Bottom},
                              TRect{inner.Right, inner.Top, outer.Right, inner.Bottom},
                              TRect{outer.Left, inner.Bottom, outer.Right, outer.Bottom}})
        FillBackground(side, params);
}

void TcxGridCardPainting::PaintCaption(const TcxGridRowPlace& card, const TcxGridCardLinePlace& line) {
    auto* row = static_cast<TcxGridCardViewRow*>(line.Item.data());
    const bool isTitle = row->Kind() == rkCaption;
    TcxCustomGridCellViewInfo cell;
    cell.Kind = ghtCardRowCaption;
    cell.GridView = &View_;
    cell.Record = card.Record;
    cell.Item = row;
    cell.Place(line.Caption, {});
    cell.Params =
        isTitle ? row->Styles()->CaptionRowParams(card.Record) : row->Styles()->CaptionParams(card.Record);
    if (ViewGone() || !line.Item)
        return;
    cell.Params.Bitmap = isTitle ? View_.BackgroundBitmaps()->EffectiveBitmap(TCardBitmaps::CaptionRowIndex)
                                 : View_.BackgroundBitmaps()->OfCaptions();
    cell.Text = row->CaptionText();
    cell.AlignmentHorz = row->HeaderAlignmentHorz();
    cell.AlignmentVert = row->HeaderAlignmentVert();
    TcxCustomGridTableView* view = &View_;
    const bool isDrawn = DrawnBy(row->OnCustomDrawCell, view, cell) ||
                         (line.Item && DrawnBy(View_.OnCustomDrawCell, view, cell));
    if (ViewGone() || isDrawn)
        return;
    FillBackground(cell.Bounds, cell.Params);
    const TcxGridCardViewOptionsView& options = *View_.OptionsView();
    quint32 flags = options.ItemCaptionAutoHeight() ? tfWordBreak : tfSingleLine;
    if (options.ItemCaptionEndEllipsis())
        flags |= tfEndEllipsis;
    PaintCellText(cell, flags);
}

// A line whose caption is hidden shows it in place of an empty value: "<Town>".
void TcxGridCardPainting::PaintValueOf(const TcxGridRowPlace& card, const TcxGridCardLinePlace& line) {
    auto* row = static_cast<TcxGridCardViewRow*>(line.Item.data());
    TcxGridDataCellRoom room;
    room.Bounds = line.Value;
    room.Multiline = View_.HasVariableRowHeights();
    room.MaxLineCount = View_.OptionsView()->CellTextMaxLineCount();
    if (!row->Options()->ShowCaption())
        room.TextWhenEmpty = '<' + row->Caption() + '>';
    const int bitmap =
        row->Kind() == rkCaption ? int(TCardBitmaps::CaptionRowIndex) : int(TCardBitmaps::ContentIndex);
    PaintValue(Cells_, card.Record, row, room, ghtCell, View_.BackgroundBitmaps()->EffectiveBitmap(bitmap));
}
