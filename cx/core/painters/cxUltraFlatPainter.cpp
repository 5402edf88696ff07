#include "cxLookAndFeelPainters.h"

const TcxUltraFlatLookAndFeelPainter& TcxUltraFlatLookAndFeelPainter::Instance() {
    static const TcxUltraFlatLookAndFeelPainter instance;
    return instance;
}

void TcxUltraFlatLookAndFeelPainter::PaintFrame(TcxCanvas& canvas, const TRect& rect) const {
    canvas.PaintFrameSides(rect, clBtnShadow);
}

// Buttons

int TcxUltraFlatLookAndFeelPainter::ButtonFrameSize(TcxButtonState state) const {
    return state == cxbsDefault ? 2 : 1;
}

TColor TcxUltraFlatLookAndFeelPainter::ButtonFaceColor(TcxButtonState state) const {
    switch (state) {
    case cxbsHot:
        return UltraFlatHotColor();
    case cxbsPressed:
        return UltraFlatPressedColor();
    default:
        return clBtnFace;
    }
}

TColor TcxUltraFlatLookAndFeelPainter::ButtonGlyphColor(TcxButtonState state) const {
    return state == cxbsPressed ? TColor(clHighlightText)
                                : TcxCustomLookAndFeelPainter::ButtonGlyphColor(state);
}

TRect TcxUltraFlatLookAndFeelPainter::ButtonFocusArea(TcxCanvas&, const TRect& rect) const {
    const TRect area = rect.Inflated(-3, -3);
    return area.Empty() ? rect : area;
}

TInsets TcxUltraFlatLookAndFeelPainter::ButtonGroupBorders(int buttonCount, int buttonIndex) const {
    const bool isFirst = buttonIndex == 0;
    const bool endsGroup = !isFirst && buttonIndex == buttonCount - 1;
    return {isFirst ? 2 : 1, 2, endsGroup ? 2 : 1, 2};
}

void TcxUltraFlatLookAndFeelPainter::PaintButtonFrame(TcxCanvas& canvas, const TRect& rect,
                                                      TcxButtonState state) const {
    if (state == cxbsDefault)
        canvas.PaintFrameSides(rect, clWindowFrame, 2);
    else
        canvas.PaintFrameSides(rect, state == cxbsNormal ? clBtnText : clHighlight);
}

// The buttons of a row share the lines between them.
void TcxUltraFlatLookAndFeelPainter::PaintPlainButton(TcxCanvas& canvas, const TRect& rect,
                                                      TcxButtonState state, int buttonCount, int buttonIndex,
                                                      TColor borderColor) const {
    const bool isFirst = buttonIndex == 0;
    const bool isLast = buttonIndex == buttonCount - 1;
    TRect face{rect.Left + isFirst, rect.Top + 1, rect.Right - isLast, rect.Bottom - 1};
    if (state == cxbsNormal || state == cxbsDisabled) {
        canvas.PaintFrameSides(face, borderColor);
        face = face.Inflated(-1, -1);
    } else {
        TcxBorders sides;
        sides.setFlag(bLeft, buttonIndex > 0);
        sides.setFlag(bRight, buttonIndex < buttonCount - 1);
        canvas.PaintFrameSides(face, HotFrameColor(), 1, sides);
        face.Left += sides & bLeft ? 1 : 0;
        face.Right -= sides & bRight ? 1 : 0;
    }
    canvas.FillColor(face, ButtonFaceColor(state));
}

void TcxUltraFlatLookAndFeelPainter::PaintSlimButtonFrame(TcxCanvas& canvas, const TRect& rect, bool down,
                                                          bool hot) const {
    const TColor idle = hot ? HotFrameColor() : TColor(clBtnShadow);
    canvas.PaintFrameSides(rect, down ? TColor(clBtnText) : idle);
}

void TcxUltraFlatLookAndFeelPainter::PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                                    TColor color) const {
    canvas.PaintFrameSides(rect, clBtnShadow);
    const TRect inside = rect.Inflated(-1, -1);
    canvas.FillColor(inside, color == clDefault ? clBtnFace : color);
    PaintExpandSign(canvas, inside, expanded, clBtnText);
    canvas.CutClipRect(rect);
}

void TcxUltraFlatLookAndFeelPainter::PaintCheckFrame(TcxCanvas& canvas, const TRect& rect,
                                                     TcxButtonState state) const {
    canvas.PaintFrameSides(rect, clBtnText);
    canvas.PaintFrameSides(rect.Inflated(-1, -1), CheckInteriorColor(state));
}

// Headers and footers

// Adjacent headers share the line between them: the right and the lower one leave it out.
TcxBorders TcxUltraFlatLookAndFeelPainter::HeaderSides(TcxNeighbors neighbors) const {
    TcxBorders sides = AllBorders;
    sides.setFlag(bLeft, !(neighbors & nLeft));
    sides.setFlag(bTop, !(neighbors & nTop));
    return sides;
}

void TcxUltraFlatLookAndFeelPainter::PaintHeaderFrame(TcxCanvas& canvas, const TRect& rect, TcxNeighbors,
                                                      TcxBorders borders) const {
    canvas.PaintFrameSides(rect, clBtnText, 1, borders | bRight | bBottom);
}

void TcxUltraFlatLookAndFeelPainter::PaintHeaderVariant(TcxCanvas& canvas,
                                                        const TcxHeaderParams& header) const {
    TcxContentParams content = header.Content;
    content.TextRect = content.TextRect.Inflated(-1, -1);
    PaintContent(canvas, header.Bounds, content);
    PaintHeaderFrame(canvas, header.Bounds.Inflated(-1, -1), header.Neighbors, header.Borders);
}

void TcxUltraFlatLookAndFeelPainter::PaintSortArrow(TcxCanvas& canvas, const TRect& rect,
                                                    bool ascending) const {
    PaintSortTriangle(canvas, rect, ascending, clBtnShadow, clBtnShadow);
}

void TcxUltraFlatLookAndFeelPainter::PaintFooterFrame(TcxCanvas& canvas, const TRect& rect) const {
    canvas.PaintFrameSides(rect, FooterSeparatorColor(), 1, bRight | bBottom);
}

void TcxUltraFlatLookAndFeelPainter::PaintFooterCellFrame(TcxCanvas& canvas, const TRect& rect) const {
    canvas.PaintFrameSides(rect, FooterSeparatorColor());
}

// Filter buttons, tabs and scroll bars

TColor TcxUltraFlatLookAndFeelPainter::DropButtonFrameColor(TcxButtonState state) const {
    return state == cxbsNormal ? clBtnShadow : clHighlight;
}

void TcxUltraFlatLookAndFeelPainter::PaintFilterDropButton(TcxCanvas& canvas, const TRect& rect,
                                                           TcxButtonState state, bool active) const {
    canvas.PaintFrameSides(rect, DropButtonFrameColor(state));
    const TRect inside = rect.Inflated(-1, -1);
    canvas.FillColor(inside, ButtonFaceColor(state));
    PaintFilterDropGlyph(canvas, inside, active ? TColor(clBlue) : ButtonGlyphColor(state));
}

void TcxUltraFlatLookAndFeelPainter::PaintTabEdge(TcxCanvas& canvas, const TRect& rect, TcxSide side,
                                                  TcxBorders, bool vertical) const {
    const bool isFarSide = side == (vertical ? TcxSide::Bottom : TcxSide::Right);
    TRect edge = rect;
    if (isFarSide && !vertical)
        edge.Bottom -= TabEdgeWidth(vertical);
    canvas.FillColor(edge, isFarSide ? TabFarEdgeColor() : TabFrameColor());
}

void TcxUltraFlatLookAndFeelPainter::PaintTabStrip(TcxCanvas& canvas, const TRect& rect, TcxBorders borders,
                                                   bool vertical) const {
    canvas.PaintFrameSides(rect, TabFrameColor(), TabEdgeWidth(vertical), borders);
}

void TcxUltraFlatLookAndFeelPainter::PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect,
                                                        TcxScrollPart part, TcxButtonState state) const {
    PaintPlainScrollBarPart(canvas, horizontal, rect, part, state, 0);
}
