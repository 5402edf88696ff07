#include "cxLookAndFeelPainters.h"

#include "Edges.h"
#include "Numbers.h"
#include "cxPainterResources.h"

namespace {

TRect Deflated(const TRect& rect, TcxBorders sides, int by) {
    return {rect.Left + (sides & bLeft ? by : 0), rect.Top + (sides & bTop ? by : 0),
            rect.Right - (sides & bRight ? by : 0), rect.Bottom - (sides & bBottom ? by : 0)};
}

void DrawPicture(TcxCanvas& canvas, int x, int y, const QImage& picture) {
    canvas.Wrapped().DrawImage(TRect::Bounds(x, y, picture.width(), picture.height()), picture,
                               picture.rect(), TRasterOp::Copy);
}

void DrawCentered(TcxCanvas& canvas, const TRect& rect, const QImage& picture, int shift = 0) {
    DrawPicture(canvas, HalfDown(rect.Left + rect.Right - picture.width()) + shift,
                HalfDown(rect.Top + rect.Bottom - picture.height()) + shift, picture);
}

quint32 TextFlagsOf(const TcxContentParams& content) {
    constexpr quint32 Horizontal[] = {tfLeft, tfRight, tfHCenter};
    constexpr quint32 Vertical[] = {tfTop, tfBottom, tfVCenter};
    return Horizontal[content.AlignHorz] | Vertical[content.AlignVert] |
           (content.MultiLine ? tfWordBreak : tfSingleLine) |
           (content.ShowEndEllipsis ? quint32(tfEndEllipsis) : 0);
}

} // namespace

void TcxCustomLookAndFeelPainter::PaintContent(TcxCanvas& canvas, const TRect& rect,
                                               const TcxContentParams& content) const {
    if (!content.OnDrawBackground || !content.OnDrawBackground(canvas, rect))
        canvas.FillColor(rect, content.BkColor);
    if (content.Text.isEmpty())
        return;
    canvas.WrappedBrush().SetStyle(bsClear);
    if (content.Font)
        canvas.ReplaceFont(*content.Font);
    canvas.WrappedFont().SetColor(content.TextColor);
    canvas.PaintText(content.Text, content.TextRect, TextFlagsOf(content));
    canvas.WrappedBrush().SetStyle(bsSolid);
}

// Buttons

TRect TcxCustomLookAndFeelPainter::PaintFramedFace(TcxCanvas& canvas, const TRect& rect,
                                                   TcxButtonState state) const {
    PaintButtonFrame(canvas, rect, state);
    const int frame = ButtonFrameSize(cxbsNormal);
    const TRect inside = rect.Inflated(-frame, -frame);
    canvas.FillColor(inside, ButtonFaceColor(state));
    return inside;
}

void TcxCustomLookAndFeelPainter::PaintButtonBody(TcxCanvas& canvas, const TRect& rect,
                                                  TcxButtonState state) const {
    canvas.FillColor(rect, ButtonFaceColor(state));
    PaintButtonFrame(canvas, rect, state);
}

TRect TcxCustomLookAndFeelPainter::ButtonFocusArea(TcxCanvas&, const TRect& rect) const {
    const TRect area = rect.Inflated(-4, -4);
    return area.Empty() ? rect : area;
}

TInsets TcxCustomLookAndFeelPainter::ButtonGroupBorders(int, int) const {
    const int frame = ButtonFrameSize(cxbsNormal);
    return {frame, frame, frame, frame};
}

TColor TcxCustomLookAndFeelPainter::ButtonGlyphColor(TcxButtonState state) const {
    return state == cxbsDisabled ? clBtnShadow : clBtnText;
}

void TcxCustomLookAndFeelPainter::PaintButton(TcxCanvas& canvas, const TRect& rect, const QString& caption,
                                              TcxButtonState state, bool drawFrame, TColor faceColor,
                                              TColor textColor) const {
    TRect face = rect;
    if (drawFrame) {
        PaintButtonFrame(canvas, rect, state);
        const int frame = ButtonFrameSize(state);
        face = rect.Inflated(-frame, -frame);
    }
    canvas.FillColor(face, faceColor == clDefault ? ButtonFaceColor(state) : faceColor);
    if (caption.isEmpty())
        return;

    // Low buttons have their captions a little higher than the middle.
    constexpr int LowHeight = 18;
    face.Bottom -= face.Height() % 2;
    if (face.Height() < LowHeight)
        --face.Top;
    const int shift = state == cxbsPressed ? PressedCaptionShift() : 0;
    canvas.WrappedFont().SetColor(textColor == clDefault ? ButtonGlyphColor(state) : textColor);
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.PaintText(caption, face.Moved(shift, shift), tfHCenter | tfVCenter | tfSingleLine | tfShowPrefix,
                     state != cxbsDisabled);
    canvas.WrappedBrush().SetStyle(bsSolid);
}

void TcxCustomLookAndFeelPainter::PaintPlainButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                                   int, int, TColor) const {
    PaintButton(canvas, rect, {}, state);
}

void TcxCustomLookAndFeelPainter::PaintPinButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                                 bool off, TColor) const {
    const TRect inside = PaintFramedFace(canvas, rect, state);
    DrawCentered(canvas, inside, PainterResources().Pin(off), state == cxbsPressed ? 1 : 0);
}

bool TcxCustomLookAndFeelPainter::GroupExpandButtonHit(const TRect& rect, TPoint point) const {
    return rect.Contains(point);
}

// Check boxes and radio buttons

TColor TcxCustomLookAndFeelPainter::CheckInteriorColor(TcxButtonState state) const {
    return state == cxbsPressed || state == cxbsDisabled ? clBtnFace : clWindow;
}

void TcxCustomLookAndFeelPainter::PaintCheckBox(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                                bool checked) const {
    PaintCheckFrame(canvas, rect, state);
    const int border = CheckBorderSize();
    PaintCheck(canvas, rect.Inflated(-border, -border), state, checked,
               state == cxbsDisabled ? clGrayText : clBtnText);
}

void TcxCustomLookAndFeelPainter::PaintRadioGlyph(TcxCanvas& canvas, int x, int y, TcxButtonState state,
                                                  bool checked, bool focused, TColor background,
                                                  bool emphasized) const {
    const bool lit = focused || (emphasized && state != cxbsDisabled);
    const QImage& picture =
        PainterResources().Radio({PainterStyle(), state == cxbsDefault ? cxbsNormal : state, checked, lit});
    if (background != clDefault)
        canvas.FillColor(TRect::Bounds(x, y, picture.width(), picture.height()), background);
    DrawPicture(canvas, x, y, picture);
}

TSize TcxCustomLookAndFeelPainter::RadioGlyphSize() const {
    return RadioDisc.Size();
}

// Headers

void TcxCustomLookAndFeelPainter::PaintHeader(TcxCanvas& canvas, const TcxHeaderParams& header) const {
    PaintHeaderFrame(canvas, header.Bounds, header.Neighbors, header.Borders);
    PaintContent(canvas, HeaderInnerRect(header.Bounds, header.Borders), header.Content);
}

void TcxCustomLookAndFeelPainter::PaintHeaderVariant(TcxCanvas& canvas, const TcxHeaderParams& header) const {
    PaintHeader(canvas, header);
}

void TcxCustomLookAndFeelPainter::HighlightHeaderArea(TcxCanvas& canvas, const TRect& rect) const {
    canvas.InvertArea(rect);
}

TRect TcxCustomLookAndFeelPainter::HeaderOverlapRect(const TRect& rect, TcxNeighbors neighbors,
                                                     TcxBorders borders) const {
    return Deflated(rect, borders & ~HeaderSides(neighbors), -HeaderFrameWidth());
}

TRect TcxCustomLookAndFeelPainter::HeaderInnerRect(const TRect& rect, TcxBorders borders) const {
    return Deflated(rect, borders, HeaderFrameWidth());
}

int TcxCustomLookAndFeelPainter::HeaderWidthFor(TcxCanvas& canvas, TcxBorders borders, const QString& text,
                                                const TFont& font) const {
    canvas.ReplaceFont(font);
    const int frames = (borders & bLeft ? 1 : 0) + (borders & bRight ? 1 : 0);
    return canvas.MeasureTextWidth(text) + 4 + frames * HeaderFrameWidth();
}

TcxHeaderParams TcxCustomLookAndFeelPainter::CenteredHeader(const TRect& rect, const QString& text,
                                                            TcxNeighbors neighbors,
                                                            const TcxViewParams& params,
                                                            const TcxDrawBackground& onDrawBackground) {
    TcxHeaderParams header;
    header.Bounds = rect;
    header.Neighbors = neighbors;
    header.Content.TextRect = rect;
    header.Content.AlignHorz = taCenter;
    header.Content.Text = text;
    header.Content.Font = params.Font;
    header.Content.TextColor = params.TextColor;
    header.Content.BkColor = params.Color;
    header.Content.OnDrawBackground = onDrawBackground;
    return header;
}

void TcxCustomLookAndFeelPainter::PaintArrowHeader(TcxCanvas& canvas, const TRect& rect, const QString& text,
                                                   TcxNeighbors neighbors, const TcxViewParams& params,
                                                   TArrows arrows, int arrowSize,
                                                   const TcxDrawBackground& onDrawBackground) const {
    TcxFlatLookAndFeelPainter::Instance().PaintHeader(
        canvas, CenteredHeader(rect, text, neighbors, params, onDrawBackground));
    PaintHeaderArrows(canvas, rect, arrows, arrowSize);
}

// Footers

void TcxCustomLookAndFeelPainter::PaintFooterCell(TcxCanvas& canvas, const TRect& rect,
                                                  const TcxContentParams& content) const {
    PaintFooterCellFrame(canvas, rect);
    TcxContentParams inside = content;
    inside.TextRect = FooterTextRect(rect);
    PaintContent(canvas, FooterInnerRect(rect), inside);
}

TRect TcxCustomLookAndFeelPainter::FooterInnerRect(const TRect& rect) const {
    const int inset = FooterCellInset();
    return rect.Inflated(-inset, -inset);
}

TRect TcxCustomLookAndFeelPainter::FooterTextRect(const TRect& rect) const {
    return FooterInnerRect(rect).Inflated(-2, -2);
}

void TcxCustomLookAndFeelPainter::PaintFooterSeparator(TcxCanvas& canvas, const TRect& rect) const {
    canvas.FillColor(rect, FooterSeparatorColor());
}

// Indicators

void TcxCustomLookAndFeelPainter::PaintIndicatorItem(TcxCanvas& canvas, const TRect& rect,
                                                     TcxIndicatorGlyph kind, TColor color,
                                                     const TcxDrawBackground& onDrawBackground) const {
    TcxHeaderParams header;
    header.Bounds = rect;
    header.Borders = HeaderSides(nTop | nBottom);
    header.Content.BkColor = color;
    header.Content.OnDrawBackground = onDrawBackground;
    PaintHeader(canvas, header);
    if (kind != igNone)
        DrawCentered(canvas, rect, PainterResources().Indicator(kind));
}

// Scroll bars

void TcxCustomLookAndFeelPainter::PaintScrollBarPage(TcxCanvas& canvas, const TRect& rect,
                                                     TcxButtonState state) const {
    canvas.WrappedBrush().SetPattern(PainterResources().ScrollBarPage(state == cxbsPressed));
    canvas.FillArea(rect);
    canvas.WrappedBrush().SetPattern({});
}

TcxArrowDir TcxCustomLookAndFeelPainter::ScrollBarArrow(bool horizontal, TcxScrollPart part) {
    if (horizontal)
        return part == spLineDown ? arRight : arLeft;
    return part == spLineDown ? arDown : arUp;
}

void TcxCustomLookAndFeelPainter::PaintPlainScrollBarPart(TcxCanvas& canvas, bool horizontal,
                                                          const TRect& rect, TcxScrollPart part,
                                                          TcxButtonState state, int arrowInset) const {
    if (rect.Empty() || part == spNone || (part == spThumb && state == cxbsDisabled))
        return;
    if (part == spPageUp || part == spPageDown) {
        PaintScrollBarPage(canvas, rect, state);
        return;
    }
    PaintButton(canvas, rect, {}, state);
    if (part != spThumb)
        PaintStateArrow(canvas, rect.Inflated(-arrowInset, -arrowInset), state,
                        ScrollBarArrow(horizontal, part));
}
