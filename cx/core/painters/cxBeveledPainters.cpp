#include "Edges.h"
#include "cxLookAndFeelPainters.h"

// The two looks with raised and sunken edges.

namespace {

void PaintRaised(TcxCanvas& canvas, const TRect& rect, TcxBorders borders = AllBorders) {
    canvas.Paint3DEdgeRing(rect, false, false, borders);
}

void PaintSunken(TcxCanvas& canvas, const TRect& rect) {
    canvas.Paint3DEdgeRing(rect, true, true);
}

} // namespace

void TcxBeveledLookAndFeelPainter::PaintHeaderFrame(TcxCanvas& canvas, const TRect& rect,
                                                    TcxNeighbors neighbors, TcxBorders) const {
    PaintRaised(canvas, rect);
    // Softens the joint between two headers.
    if (neighbors & nLeft) {
        canvas.PutPixel(rect.Left, rect.Top + 1, clBtnFace);
        canvas.PutPixel(rect.Left, rect.Bottom - 2, clBtnFace);
    }
    if (neighbors & nRight) {
        canvas.PutPixel(rect.Right - 1, rect.Top, clBtnHighlight);
        canvas.PutPixel(rect.Right - 1, rect.Top + 1, clBtnFace);
        canvas.PutPixel(rect.Right - 1, rect.Bottom - 2, clBtnFace);
    }
}

void TcxBeveledLookAndFeelPainter::PaintSortArrow(TcxCanvas& canvas, const TRect& rect,
                                                  bool ascending) const {
    PaintSortTriangle(canvas, rect, ascending, clBtnHighlight, clBtnShadow);
}

void TcxBeveledLookAndFeelPainter::PaintFooterFrame(TcxCanvas& canvas, const TRect& rect) const {
    PaintRaised(canvas, rect);
}

void TcxBeveledLookAndFeelPainter::PaintFooterCellFrame(TcxCanvas& canvas, const TRect& rect) const {
    PaintSunken(canvas, rect);
}

void TcxBeveledLookAndFeelPainter::PaintFilterDropButton(TcxCanvas& canvas, const TRect& rect,
                                                         TcxButtonState state, bool active) const {
    if (state == cxbsPressed)
        PaintSunken(canvas, rect);
    else
        PaintRaised(canvas, rect);
    const TRect inside = rect.Inflated(-1, -1);
    canvas.FillColor(inside, clBtnFace);
    PaintFilterDropGlyph(canvas, inside, active ? clBlue : clBtnText);
}

void TcxBeveledLookAndFeelPainter::PaintCrossGlyph(TcxCanvas& canvas, const TRect& rect,
                                                   TcxButtonState state) const {
    const TRect area{rect.Left, rect.Top, rect.Right - 1, rect.Bottom - 1};
    const int shift = state == cxbsPressed ? 1 : 0;
    TcxCustomLookAndFeelPainter::PaintCrossGlyph(canvas, area.Moved(shift, shift), state);
}

// A tab is rounded by one pixel at the corners away from its page.
void TcxBeveledLookAndFeelPainter::PaintTabEdge(TcxCanvas& canvas, const TRect& rect, TcxSide side,
                                                TcxBorders borders, bool vertical) const {
    TRect edge = rect;
    if (vertical) {
        if (side == TcxSide::Left) {
            edge.Top += borders & bTop ? 2 : 1;
            edge.Bottom -= borders & bBottom ? 2 : 1;
            canvas.PutPixel(edge.Left + 1, edge.Top - 1, clBtnHighlight);
            canvas.PutPixel(edge.Left + 1, edge.Bottom, clBtnHighlight);
        } else if (side != TcxSide::Right && borders & bLeft) {
            edge.Left += 1;
        }
    } else if (side == TcxSide::Top) {
        edge.Left += 1;
        edge.Right -= 1;
        canvas.PutPixel(edge.Left - 1, edge.Top + 1, clBtnHighlight);
        canvas.PutPixel(edge.Right, edge.Top + 1, clBtnHighlight);
    } else if (side != TcxSide::Bottom) {
        edge.Top += borders & bTop ? 2 : 0;
        edge.Bottom -= borders & bBottom ? 1 : 0;
    }
    const TcxSide darkSide = vertical ? TcxSide::Bottom : TcxSide::Right;
    canvas.FillColor(edge, side == darkSide ? clBtnShadow : clBtnHighlight);
}

void TcxBeveledLookAndFeelPainter::PaintTabStrip(TcxCanvas& canvas, const TRect& rect, TcxBorders borders,
                                                 bool) const {
    PaintRaised(canvas, rect, borders);
}

// The standard look

const TcxStandardLookAndFeelPainter& TcxStandardLookAndFeelPainter::Instance() {
    static const TcxStandardLookAndFeelPainter instance;
    return instance;
}

void TcxStandardLookAndFeelPainter::PaintFrame(TcxCanvas& canvas, const TRect& rect) const {
    PaintSunken(canvas, rect);
    canvas.PaintTwoToneFrame(rect.Inflated(-1, -1), cl3DDkShadow, cl3DLight);
}

int TcxStandardLookAndFeelPainter::ButtonFrameSize(TcxButtonState state) const {
    return state == cxbsDefault ? 3 : 2;
}

void TcxStandardLookAndFeelPainter::PaintButtonFrame(TcxCanvas& canvas, const TRect& rect,
                                                     TcxButtonState state) const {
    if (state == cxbsPressed) {
        canvas.PaintFrameSides(rect, clBlack);
        canvas.PaintFrameSides(rect.Inflated(-1, -1), clBtnShadow);
        return;
    }
    TRect frame = rect;
    if (state == cxbsDefault) {
        canvas.PaintFrameSides(frame, clBlack);
        frame = frame.Inflated(-1, -1);
    }
    canvas.PaintTwoToneFrame(frame, clBtnHighlight, cl3DDkShadow);
    canvas.PaintTwoToneFrame(frame.Inflated(-1, -1), cl3DLight, clBtnShadow);
}

void TcxStandardLookAndFeelPainter::PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                                   TColor color) const {
    canvas.PaintTwoToneFrame(rect, clBtnHighlight, cl3DDkShadow);
    canvas.PaintFrameSides(rect.Inflated(-1, -1), clBtnShadow, 1, bRight | bBottom);
    const TRect inside{rect.Left + 1, rect.Top + 1, rect.Right - 2, rect.Bottom - 2};
    canvas.FillColor(inside, color == clDefault ? clBtnFace : color);
    PaintExpandSign(canvas, inside, expanded, clBtnText);
    canvas.CutClipRect(rect);
}

void TcxStandardLookAndFeelPainter::PaintGroupExpandButton(TcxCanvas& canvas, const TRect& rect,
                                                           bool expanded, TcxButtonState state) const {
    TcxFlatLookAndFeelPainter::Instance().PaintGroupExpandButton(canvas, rect, expanded, state);
}

void TcxStandardLookAndFeelPainter::PaintCheckFrame(TcxCanvas& canvas, const TRect& rect,
                                                    TcxButtonState) const {
    canvas.PaintTwoToneFrame(rect, cl3DDkShadow, cl3DLight);
    PaintSunken(canvas, rect.Inflated(-1, -1));
}

void TcxStandardLookAndFeelPainter::PaintArrowHeader(TcxCanvas& canvas, const TRect& rect,
                                                     const QString& text, TcxNeighbors neighbors,
                                                     const TcxViewParams& params, TArrows arrows,
                                                     int arrowSize,
                                                     const TcxDrawBackground& onDrawBackground) const {
    TcxBorders sides = AllBorders;
    sides.setFlag(bLeft, !(neighbors & nLeft));
    sides.setFlag(bRight, !(neighbors & nRight));
    canvas.PaintFrameSides(rect, clBlack, 1, sides);
    // Visual styles would leave out the colour that was given.
    const TcxStandardLookAndFeelPainter& standard = Instance();
    standard.PaintHeader(canvas, CenteredHeader(standard.HeaderInnerRect(rect, sides), text, neighbors,
                                                params, onDrawBackground));
    PaintHeaderArrows(canvas, rect, arrows, arrowSize);
}

void TcxStandardLookAndFeelPainter::PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect,
                                                       TcxScrollPart part, TcxButtonState state) const {
    if (rect.Empty() || part == spNone || (part == spThumb && state == cxbsDisabled))
        return;
    if (part == spPageUp || part == spPageDown) {
        PaintScrollBarPage(canvas, rect, state);
        return;
    }
    if (part == spThumb) {
        canvas.FillColor(rect.Inflated(-2, -2), clBtnFace);
    } else {
        const bool pressed = state == cxbsPressed;
        constexpr TFrameControl Arrows[] = {TFrameControl::ScrollUp, TFrameControl::ScrollDown,
                                            TFrameControl::ScrollLeft, TFrameControl::ScrollRight};
        const TcxClipScope clip(canvas); // the pressed arrow is moved as a whole
        canvas.NarrowClipRect(rect);
        DrawFrameControl(canvas.Wrapped(), rect.Moved(pressed, pressed),
                         Arrows[ScrollBarArrow(horizontal, part)],
                         {.Inactive = state == cxbsDisabled, .Flat = pressed});
        if (pressed) {
            canvas.PaintFrameSides(rect, clBtnShadow);
            canvas.PaintFrameSides(rect.Inflated(-1, -1), clBtnFace);
            return;
        }
    }
    canvas.PaintTwoToneFrame(rect, clBtnFace, cl3DDkShadow);
    PaintRaised(canvas, rect.Inflated(-1, -1));
}

// The flat look

const TcxFlatLookAndFeelPainter& TcxFlatLookAndFeelPainter::Instance() {
    static const TcxFlatLookAndFeelPainter instance;
    return instance;
}

void TcxFlatLookAndFeelPainter::PaintFrame(TcxCanvas& canvas, const TRect& rect) const {
    PaintSunken(canvas, rect);
}

int TcxFlatLookAndFeelPainter::ButtonFrameSize(TcxButtonState state) const {
    return state == cxbsDefault ? 2 : 1;
}

void TcxFlatLookAndFeelPainter::PaintButtonFrame(TcxCanvas& canvas, const TRect& rect,
                                                 TcxButtonState state) const {
    if (state == cxbsPressed) {
        PaintSunken(canvas, rect);
        return;
    }
    TRect frame = rect;
    if (state == cxbsDefault) {
        canvas.PaintFrameSides(frame, clBlack);
        frame = frame.Inflated(-1, -1);
    }
    PaintRaised(canvas, frame);
}

void TcxFlatLookAndFeelPainter::PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                               TColor color) const {
    PaintButton(canvas, rect, {}, cxbsNormal, true, color);
    PaintExpandSign(canvas, rect.Inflated(-1, -1), expanded, clBtnText);
    canvas.CutClipRect(rect);
}

void TcxFlatLookAndFeelPainter::PaintCheckFrame(TcxCanvas& canvas, const TRect& rect,
                                                TcxButtonState state) const {
    PaintSunken(canvas, rect);
    canvas.PaintFrameSides(rect.Inflated(-1, -1), CheckInteriorColor(state));
}

void TcxFlatLookAndFeelPainter::PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect,
                                                   TcxScrollPart part, TcxButtonState state) const {
    PaintPlainScrollBarPart(canvas, horizontal, rect, part, state == cxbsHot ? cxbsNormal : state,
                            ButtonFrameSize(cxbsNormal));
}
