#include "Numbers.h"
#include "cxPainterResources.h"

// The marks that painters put on buttons, boxes and headers.

namespace {

using TTriangle = std::array<TPoint, 3>;

int HalfUp(int value) {
    return HalfDown(value + 1);
}

int NextOdd(int value) {
    return value % 2 ? value : value + 1;
}

TRect Squared(const TRect& rect) {
    const int excess = rect.Width() - rect.Height();
    return excess > 0 ? rect.Inflated(-(excess / 2), 0) : rect.Inflated(0, excess / 2);
}

TTriangle Arrow(const TRect& rect, TcxArrowDir direction) {
    const bool vertical = direction == arUp || direction == arDown;
    const int base = NextOdd(((vertical ? rect.Width() : rect.Height()) - 1) / 2);
    const int length = base / 2 + 1;
    const int left = HalfDown(rect.Left + rect.Right - (vertical ? base : length));
    const int top = HalfUp(rect.Top + rect.Bottom - (vertical ? length : base));
    const int tipX = HalfDown(rect.Left + rect.Right - 1);
    const int tipY = HalfDown(rect.Top + rect.Bottom);
    const int right = left + (vertical ? base : length) - 1;
    const int bottom = top + (vertical ? length : base) - 1;
    switch (direction) {
    case arUp:
        return {{{tipX, top}, {left, bottom}, {right, bottom}}};
    case arDown:
        return {{{left, top}, {right, top}, {tipX, bottom}}};
    case arLeft:
        return {{{left, tipY}, {right, top}, {right, bottom}}};
    case arRight:
        break;
    }
    return {{{left, top}, {right, tipY}, {left, bottom}}};
}

void FillTriangle(TcxCanvas& canvas, const TTriangle& points, TColor color) {
    canvas.ChangeBrushColor(color);
    canvas.WrappedPen().Color = color;
    canvas.PaintPolygon(points);
}

void StrokeLine(TcxCanvas& canvas, TPoint from, TPoint to) {
    canvas.MovePenTo(from.X, from.Y);
    canvas.StrokeLineTo(to.X, to.Y);
}

} // namespace

// Arrows

void TcxCustomLookAndFeelPainter::PaintArrow(TcxCanvas& canvas, const TRect& rect, TcxArrowDir direction,
                                             TColor color) const {
    FillTriangle(canvas, Arrow(Squared(rect), direction), color);
}

void TcxCustomLookAndFeelPainter::PaintArrowButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                                   TcxArrowDir direction, bool drawButton) const {
    if (drawButton)
        PaintButtonBody(canvas, rect, state);
    else
        canvas.FillColor(rect, ButtonFaceColor(state));
    FillTriangle(canvas, Arrow(rect, direction), ButtonGlyphColor(state));
}

void TcxCustomLookAndFeelPainter::PaintStateArrow(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                                  TcxArrowDir direction) const {
    if (state == cxbsDisabled) {
        PaintArrow(canvas, rect.Moved(1, 1), direction, clBtnHighlight);
        PaintArrow(canvas, rect, direction, clBtnShadow);
        return;
    }
    const int shift = state == cxbsPressed ? PressedCaptionShift() : 0;
    PaintArrow(canvas, rect.Moved(shift, shift), direction, ButtonGlyphColor(state));
}

void TcxCustomLookAndFeelPainter::PaintFilterDropGlyph(TcxCanvas& canvas, const TRect& rect,
                                                       TColor color) const {
    const int width = NextOdd(rect.Width() / 2);
    const int height = width / 2 + 1;
    const int left = HalfDown(rect.Left + rect.Right - width);
    const int top = HalfUp(rect.Top + rect.Bottom - height);
    FillTriangle(canvas, {{{left, top}, {left + width - 1, top}, {left + width / 2, top + height - 1}}},
                 color);
}

void TcxCustomLookAndFeelPainter::PaintHeaderArrows(TcxCanvas& canvas, const TRect& rect, TArrows arrows,
                                                    int size) const {
    const int top = rect.Top + FrameSize();
    const int bottom = rect.Bottom - FrameSize();
    const int base = NextOdd((bottom - top) / 2);
    const int start = (top + bottom - base) / 2;
    const auto paint = [&](int x, int outwards) {
        FillTriangle(canvas,
                     {{{x, start}, {x, start + base - 1}, {x + outwards * (base / 2), start + base / 2}}},
                     clWindowText);
    };
    if (arrows == TArrows::Left || arrows == TArrows::Both)
        paint(rect.Left + size - 1, -1);
    if (arrows == TArrows::Right || arrows == TArrows::Both)
        paint(rect.Right - size, 1);
}

// An outline of three edges, of which the left one is dark and the right one light.
void TcxCustomLookAndFeelPainter::PaintSortTriangle(TcxCanvas& canvas, const TRect& rect, bool ascending,
                                                    TColor light, TColor dark) const {
    const TSize size = SortMarkSize();
    const int even = size.Width % 2 ? 0 : 1;
    const int up = ascending ? 1 : -1;
    const int x = HalfDown(rect.Left + rect.Right) - even;
    const int y = ascending ? HalfDown(rect.Top + rect.Bottom - size.Height)
                            : HalfDown(rect.Top + rect.Bottom + size.Height) - 1;
    const int right = size.Width / 2;
    const int left = right - even;

    canvas.WrappedPen().Color = light;
    canvas.MovePenTo(x + right, y + (size.Height - 2) * up);
    canvas.StrokeLineTo(x + right - left, y);
    canvas.StrokeLineTo(x + right, y + (size.Height - 1) * up);
    if (!ascending)
        canvas.WrappedPen().Color = dark;
    canvas.StrokeLineTo(x - left, y + (size.Height - 1) * up);
    canvas.WrappedPen().Color = dark;
    canvas.StrokeLineTo(x, y);
    canvas.StrokeLineTo(x - left, y + (size.Height - size.Width % 2) * up);
}

// Expand boxes

// A plus offers to expand.
void TcxCustomLookAndFeelPainter::PaintExpandSign(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                                  TColor color) const {
    const int x = HalfDown(rect.Left + rect.Right);
    const int y = HalfDown(rect.Top + rect.Bottom);
    const int half = (rect.Width() - 4) / 2;
    canvas.FillColor({x - half, y, x + half + 1, y + 1}, color);
    if (!expanded)
        canvas.FillColor({x, y - half, x + 1, y + half + 1}, color);
}

void TcxCustomLookAndFeelPainter::PaintSmallExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                                      TColor frameColor, TColor faceColor) const {
    canvas.PaintFrameSides(rect, frameColor);
    if (faceColor != clDefault)
        canvas.FillColor(rect.Inflated(-1, -1), faceColor);
    PaintExpandSign(canvas, rect, expanded, clBtnText);
}

// Two chevrons, each two pixels thick: upwards when expanded.
void TcxCustomLookAndFeelPainter::PaintGroupExpandButton(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                                         TcxButtonState state) const {
    PaintButton(canvas, rect, {}, state);
    canvas.WrappedPen().Color = ButtonGlyphColor(state);
    const int x = HalfDown(rect.Left + rect.Right - 7);
    const int top = HalfDown(rect.Top + rect.Bottom - 8) + (expanded ? 3 : 0);
    const int up = expanded ? 1 : -1;
    for (const int row : {0, 1, 4, 5}) {
        const int inner = row % 2 == (expanded ? 1 : 0) ? 1 : 0; // the shorter of the two lines
        const int y = top + row;
        canvas.MovePenTo(x + inner, y - inner * up);
        canvas.StrokeLineTo(x + 3, y - 3 * up);
        canvas.StrokeLineTo(x + 7 - inner, y + (1 - inner) * up);
    }
}

// Ticks and crosses

void TcxCustomLookAndFeelPainter::PaintCheck(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                             bool checked, TColor color) const {
    canvas.FillColor(rect, CheckInteriorColor(state));
    if (!checked)
        return;
    const int width = rect.Width() - 2;
    const int height = rect.Height() - 4;
    const int x = HalfDown(rect.Left + rect.Right) - 1;
    const int y = HalfDown(rect.Top + rect.Bottom + height) - 2;
    canvas.WrappedPen().Color = color;
    for (int row = 0; row < 3; ++row) {
        canvas.MovePenTo(x + 1 - width / 2, y + row - height / 2);
        canvas.StrokeLineTo(x, y + row);
        canvas.StrokeLineTo(x + width / 2 + 2, y + row - height);
    }
}

void TcxCustomLookAndFeelPainter::PaintCloseButton(TcxCanvas& canvas, const TRect& rect,
                                                   TcxButtonState state) const {
    const TRect inside = PaintFramedFace(canvas, rect, state);
    const int half = CloseButtonSize().Width / 2;
    const int size = half % 2 ? half : half - 1;
    const int shift = ButtonGlyphState(state) == cxbsPressed ? 1 : 0;
    const int left = HalfDown(inside.Left + inside.Right - size) + shift;
    const int top = HalfDown(inside.Top + inside.Bottom - size) + shift;
    canvas.WrappedPen().Color = ButtonGlyphColor(state);
    for (const int x : {left, left + 1}) {
        StrokeLine(canvas, {x, top}, {x + size, top + size});
        StrokeLine(canvas, {x, top + size - 1}, {x + size, top - 1});
    }
}

void TcxCustomLookAndFeelPainter::PaintCrossButton(TcxCanvas& canvas, const TRect& rect,
                                                   TcxButtonState state) const {
    PaintCrossGlyph(canvas, PaintFramedFace(canvas, rect, state), state);
}

// A horizontal and a vertical line, each with a copy one pixel further. They are two pixels thick, or raised
// when disabled.
void TcxCustomLookAndFeelPainter::PaintCrossGlyph(TcxCanvas& canvas, const TRect& rect,
                                                  TcxButtonState state) const {
    const bool disabled = state == cxbsDisabled;
    const TColor below = disabled ? clBtnHighlight : CrossGlyphColor();
    const TColor above = disabled ? clBtnShadow : CrossGlyphColor();
    const auto paintLines = [&](const TRect& area, TColor color) {
        const TPoint middle{area.Left + area.Width() / 2 - 1, area.Top + area.Height() / 2 - 1};
        canvas.WrappedPen().Color = color;
        StrokeLine(canvas, {area.Left, middle.Y}, {area.Right - 1, middle.Y});
        StrokeLine(canvas, {middle.X, area.Top}, {middle.X, area.Bottom - 1});
        return middle;
    };
    const TRect area = rect.Inflated(-1, -1);
    const TPoint low = paintLines(area.Moved(1, 1), below);
    canvas.PutPixel(area.Left, low.Y, below);
    canvas.PutPixel(low.X, area.Top, below);
    const TPoint high = paintLines(area, above);
    canvas.PutPixel(area.Right - 1, high.Y, below);
    canvas.PutPixel(high.X, area.Bottom - 1, below);
}
