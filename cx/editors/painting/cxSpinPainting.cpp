#include "cxSpinPainting.h"

static bool IsUpright(TcxArrowDir direction) {
    return direction == arUp || direction == arDown;
}

// Arrows

TSize ComputeArrowSize(TSize box, TcxArrowDir direction) {
    const int base = (std::min(box.Width, box.Height) - 1) / 2 | 1;
    const int height = base / 2 + 1;
    return IsUpright(direction) ? TSize{base, height} : TSize{height, base};
}

void DrawSpinArrows(TcxCanvas& canvas, const TRect& rect, int size, TColor color, TcxArrowDir direction,
                    bool isDouble) {
    const bool upright = IsUpright(direction);
    const bool tipFirst = direction == arUp || direction == arLeft;
    const int length = isDouble ? 2 * size : size;
    const int base = 2 * size - 1;
    const int left = rect.Left + (rect.Width() - (upright ? base : length)) / 2;
    const int top = rect.Top + (rect.Height() - (upright ? length : base)) / 2;
    for (int i = 0; i < length; ++i) {
        const int fromTip = tipFirst ? i % size : size - 1 - i % size;
        const int indent = size - 1 - fromTip;
        const int width = 2 * fromTip + 1;
        canvas.FillColor(upright ? TRect::Bounds(left + indent, top + i, width, 1)
                                 : TRect::Bounds(left + i, top + indent, 1, width),
                         color);
    }
}

// The edit

void TcxSpinEditViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    TcxCustomTextEditViewInfo::RenderFrameAndBackground(canvas);
    if (!SeparatorLine.Empty())
        canvas.FillColor(SeparatorLine, FillColor);
}

void TcxSpinEditViewInfo::ShiftBy(int dx, int dy) {
    TcxCustomTextEditViewInfo::ShiftBy(dx, dy);
    SeparatorLine = SeparatorLine.Moved(dx, dy);
}

void TcxSpinEditViewInfo::PaintButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) {
    if (button.IsThemed()) // with its arrow
        CallDrawThemeBackground(button.Theme, canvas, button.Bounds);
    else
        TcxCustomTextEditViewInfo::PaintButton(canvas, button);
}

void TcxSpinEditViewInfo::PaintButtonContent(TcxCanvas& canvas, const TcxEditButtonViewInfo& button,
                                             const TRect& rect, TColor backColor, TColor arrowColor) {
    static constexpr TcxArrowDir beside[] = {arLeft, arRight, arLeft, arRight};
    static constexpr TcxArrowDir above[] = {arDown, arUp, arLeft, arRight};
    const int index = button.ButtonIndex;
    const TcxArrowDir direction = (Position == sbpVert ? above : beside)[index];
    const auto paint = [&](int shift, TColor color) {
        DrawSpinArrows(canvas, rect.Moved(shift, shift), ArrowSize, color, direction, index >= sdFastDown);
    };
    canvas.FillColor(rect, backColor);
    const bool enabled = button.State != cxbsDisabled;
    if (!enabled)
        paint(1, clBtnHighlight);
    paint(enabled && button.IsPushed(), enabled ? arrowColor : clBtnShadow);
}

// Flat buttons share the lines between them.

TcxBorders TcxSpinEditViewInfo::OwnLines(const TcxEditButtonViewInfo& button) const {
    static constexpr TcxBorders all = AllBorders;
    static constexpr TcxBorders noLeft = TcxBorders(bTop | bRight | bBottom);
    static constexpr TcxBorders noRight = TcxBorders(bLeft | bTop | bBottom);
    static constexpr TcxBorders noTop = TcxBorders(bLeft | bRight | bBottom);
    static constexpr TcxBorders noLeftTop = TcxBorders(bRight | bBottom);
    static constexpr TcxBorders lines[][2][SpinButtonCount] = {
        {{all, all}, {all, all, noRight, noLeft}},         // sbpHorzLeftRight, without and with fast ones
        {{all, noLeft}, {noLeft, noLeft, all, noLeft}},    // sbpHorzRight
        {{noTop, all}, {noLeftTop, noLeft, all, noLeft}}}; // sbpVert
    return lines[Position][Buttons.size() > 2][button.ButtonIndex];
}

TcxBorders TcxSpinEditViewInfo::LitSides(const TcxEditButtonViewInfo& button) const {
    static constexpr TcxBorders left = bLeft;
    static constexpr TcxBorders right = bRight;
    static constexpr TcxBorders both = TcxBorders(bLeft | bRight);
    static constexpr TcxBorders sides[][2][SpinButtonCount] = {
        {{right, left}, {both, both, right, left}},
        {{both, left}, {both, both, both, left}},
        {{TcxBorders(bLeft | bTop), TcxBorders(bLeft | bBottom)},
         {TcxBorders(bLeft | bTop | bRight), TcxBorders(bLeft | bRight | bBottom), both, left}}};
    const TcxBorders lit = sides[Position][Buttons.size() > 2][button.ButtonIndex];
    return button.Bounds.Left == EdgeRect.Left ? lit & ~left : lit;
}
