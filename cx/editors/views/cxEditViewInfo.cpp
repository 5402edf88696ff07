#include "cxEditViewInfo.h"

#include "Bitmap.h"
#include "cxControlRoutines.h"
#include "dxThemeConsts.h"

int TcxCustomEditViewInfo::ButtonAt(TPoint point) const {
    for (const TcxEditButtonViewInfo& button : Buttons)
        if (button.Bounds.Contains(point))
            return button.ButtonIndex;
    return -1;
}

TRect TcxCustomEditViewInfo::FrameRect() const {
    if (IsInplace)
        return EdgeRect;
    const auto grown = [&](TcxBorder side) { return Sides.testFlag(side) ? -LineWidth : 0; };
    return DeflateRectBy(EdgeRect, {grown(bLeft), grown(bTop), grown(bRight), grown(bBottom)});
}

TRect TcxCustomEditViewInfo::VisibleBounds() const {
    return ThemeUsed || IsInplace ? AreaRect : FrameRect();
}

void TcxCustomEditViewInfo::ShiftBy(int dx, int dy) {
    TcxContainerViewInfo::ShiftBy(dx, dy);
    for (TcxEditButtonViewInfo& button : Buttons) {
        button.Bounds = button.Bounds.Moved(dx, dy);
        button.VisibleBounds = button.VisibleBounds.Moved(dx, dy);
    }
}

QRegion TcxCustomEditViewInfo::ChangedArea(const TcxContainerViewInfo& oldInfo) const {
    const auto& old = static_cast<const TcxCustomEditViewInfo&>(oldInfo);
    if (AreaRect != old.AreaRect || InnerRect != old.InnerRect || Buttons.size() != old.Buttons.size() ||
        ThemeUsed != old.ThemeUsed || ThemeStateId != old.ThemeStateId || FillColor != old.FillColor ||
        TextColor != old.TextColor || ShadowShown != old.ShadowShown)
        return QRegion(AreaRect);
    QRegion changed;
    if (PaintedBorderStyle != old.PaintedBorderStyle || (LineColor != old.LineColor && LineWidth > 0) ||
        Sides != old.Sides)
        changed = QRegion(AreaRect) - QRegion(EdgeRect);
    for (size_t i = 0; i < Buttons.size(); ++i)
        if (!Buttons[i].LooksLike(old.Buttons[i]))
            changed += Buttons[i].VisibleBounds;
    return changed;
}

// Frame and background

void TcxCustomEditViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    {
        const TcxClipScope clip(canvas);
        for (const TcxEditButtonViewInfo& button : Buttons)
            if (!button.IsThemed() || !CallIsThemeBackgroundPartiallyTransparent(button.Theme))
                canvas.CutClipRect(button.VisibleBounds);
        PaintFrame(canvas);
    }
    for (const TcxEditButtonViewInfo& button : Buttons) {
        if (button.VisibleBounds.Empty())
            continue;
        const TcxClipScope clip(canvas);
        canvas.NarrowClipRect(button.VisibleBounds);
        PaintButton(canvas, button);
    }
}

void TcxCustomEditViewInfo::PaintFrame(TcxCanvas& canvas) {
    if (IsInplace) {
        if (!Transparent)
            canvas.FillColor(AreaRect, FillColor);
        return;
    }
    TRect content = EdgeRect;
    if (ThemeUsed) {
        content = ThemedContentRect(canvas);
        const TcxClipScope clip(canvas);
        canvas.CutClipRect(content);
        CallDrawThemeBackground({AcquireThemeHandle(ThemeObject), ThemePartId, ThemeStateId}, canvas,
                                AreaRect);
    } else {
        RenderPlainFrame(canvas);
    }
    if (!Transparent)
        canvas.FillColor(content, FillColor);
}

TRect TcxCustomEditViewInfo::ThemedContentRect(TcxCanvas& canvas) const {
    return CallGetThemeBackgroundContentRect({AcquireThemeHandle(ThemeObject), ThemePartId, ThemeStateId},
                                             canvas, AreaRect, AreaRect);
}

// Buttons

void TcxCustomEditViewInfo::PaintButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) {
    if (!button.IsThemed())
        return PaintButtonFrame(canvas, button,
                                button.Style == btsSimple && button.IsLit() ? btsFlat : button.Style);
    CallDrawThemeBackground(button.Theme, canvas, button.Bounds);
    if (!button.IsDropDown) // else the theme draws the arrow too
        PaintButtonContent(
            canvas, button,
            CallGetThemeBackgroundContentRect(button.Theme, canvas, button.Bounds, button.Bounds), clNone,
            clBtnText);
}

void TcxCustomEditViewInfo::PaintButtonFrame(TcxCanvas& canvas, const TcxEditButtonViewInfo& button,
                                             TcxEditButtonStyle style) {
    const bool enabled = button.State != cxbsDisabled;
    const TColor face = enabled && button.Transparent ? FillColor : clBtnFace;
    TRect rect = button.Bounds;
    const auto paintLeftLine = [&](TColor color) {
        canvas.FillColor({rect.Left, rect.Top, rect.Left + 1, rect.Bottom}, color);
        ++rect.Left;
    };
    switch (style) {
    case btsHotFlat:
        return PaintHotFlatButton(canvas, button);
    case btsUltraFlat:
        return PaintUltraFlatButton(canvas, button);
    case btsFlat:
        paintLeftLine(face);
        canvas.PaintTwoToneFrame(rect, button.IsPushed() ? clBtnShadow : clBtnHighlight,
                                 button.IsPushed() ? clBtnHighlight : clBtnShadow);
        return PaintButtonContent(canvas, button, rect.Inflated(-1, -1), face, clBtnText);
    case btsSimple: {
        const TColor edge = enabled ? FillColor : clBtnFace;
        if (!Transparent)
            canvas.PaintFrameSides(rect, edge);
        rect = rect.Inflated(-1, -1);
        paintLeftLine(Transparent && !button.Transparent ? clBtnFace : edge);
        return PaintButtonContent(canvas, button, rect, face, clBtnText);
    }
    default:
        if (button.IsPushed()) {
            canvas.PaintFrameSides(rect, clBtnShadow);
            canvas.PaintFrameSides(rect.Inflated(-1, -1), face);
        } else {
            canvas.PaintTwoToneFrame(rect, cl3DLight, cl3DDkShadow);
            canvas.PaintTwoToneFrame(rect.Inflated(-1, -1), clBtnHighlight, clBtnShadow);
        }
        return PaintButtonContent(canvas, button, rect.Inflated(-2, -2), face, clBtnText);
    }
}

// Neighbours share one line: only the innermost button of a group has all four.
TcxBorders TcxCustomEditViewInfo::OwnLines(const TcxEditButtonViewInfo& button) const {
    return button.LeftAlignment ? TcxBorders(AllBorders).setFlag(bRight, button.RightmostInGroup)
                                : TcxBorders(AllBorders).setFlag(bLeft, button.LeftmostInGroup);
}

void TcxCustomEditViewInfo::PaintHotFlatButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) {
    const TcxBorders lines = OwnLines(button);
    canvas.PaintFrameSides(button.Bounds, clBtnShadow, 1, lines);
    TRect rect = button.Bounds.Inflated(-1, -1);
    rect.Left -= !lines.testFlag(bLeft);
    rect.Top -= !lines.testFlag(bTop);
    rect.Right += !lines.testFlag(bRight);
    rect.Bottom += !lines.testFlag(bBottom);

    const bool clear = button.Transparent && button.State != cxbsDisabled;
    const TColor face = clear                     ? FillColor
                        : button.IsPushed()       ? clBtnText
                        : button.State == cxbsHot ? clBtnShadow
                                                  : clBtnFace;
    const TColor arrow = !button.IsLit()                                 ? clBtnText
                         : button.State == cxbsHot && button.Transparent ? clBtnShadow
                                                                         : LitArrowColor();
    PaintButtonContent(canvas, button, rect, face, arrow);
}

// A lit button has lines towards the text, not towards the frame.
TcxBorders TcxCustomEditViewInfo::LitSides(const TcxEditButtonViewInfo& button) const {
    const TRect& rect = button.Bounds;
    const bool atLeft = button.LeftAlignment ? button.LeftmostInGroup : rect.Left == EdgeRect.Left;
    const bool atRight = button.LeftAlignment ? rect.Right == EdgeRect.Right : button.RightmostInGroup;
    return TcxBorders().setFlag(bLeft, !atLeft).setFlag(bRight, !atRight);
}

void TcxCustomEditViewInfo::PaintUltraFlatButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) {
    TColor face = clBtnFace;
    if (button.State != cxbsDisabled && button.Transparent)
        face = FillColor;
    else if (button.IsLit())
        face = TcxUltraFlatLookAndFeelPainter::Instance().ButtonFaceColor(button.State);

    const TRect& rect = button.Bounds;
    if (!button.IsLit() || IsInplace) {
        if (button.IsLit())
            canvas.PaintFrameSides(rect, clHighlight);
        else if (!Transparent)
            canvas.PaintFrameSides(rect, FillColor);
    } else {
        canvas.PaintFrameSides(rect, face);
        canvas.PaintFrameSides(rect, clHighlight, 1, LitSides(button));
    }
    PaintButtonContent(canvas, button, rect.Inflated(-1, -1), face, clBtnText);
}

static void PaintDots(TcxCanvas& canvas, TPoint place, int size, TColor color) {
    for (int i = 0; i < 3; ++i) {
        const int x = place.X + i * (size + 2);
        canvas.FillColor({x, place.Y, x + size, place.Y + size}, color);
    }
}

void TcxCustomEditViewInfo::PaintButtonContent(TcxCanvas& canvas, const TcxEditButtonViewInfo& button,
                                               const TRect& rect, TColor backColor, TColor arrowColor) {
    if (rect.Empty())
        return;
    if (!button.IsThemed())
        canvas.FillColor(rect, backColor);
    const bool enabled = button.State != cxbsDisabled;
    if (button.Kind == bkGlyph) {
        if (!IsGlyphAssigned(button.Glyph))
            return;
        const TSize size{std::min(button.Glyph->Width(), rect.Width()),
                         std::min(button.Glyph->Height(), rect.Height())};
        const TPoint place = CenterSizeInRect(rect, size, button.IsPushed());
        const TcxClipScope clip(canvas);
        canvas.NarrowClipRect(rect);
        return canvas.PaintGlyph(place.X, place.Y, *button.Glyph, enabled);
    }
    const auto paint = [&](int shift, TColor color) {
        if (button.Kind == bkDown)
            return TcxStandardLookAndFeelPainter::Instance().PaintArrow(
                canvas, ArrowRect(button, rect).Moved(shift, shift), arDown, color);
        const int dot = rect.Width() > 11 ? 2 : 1;
        const TPoint place = CenterSizeInRect(rect, {3 * dot + 4, dot}, button.IsPushed());
        PaintDots(canvas, place + TPoint{shift, shift}, dot, color);
    };
    if (!enabled)
        paint(1, clBtnHighlight);
    paint(0, enabled ? arrowColor : clBtnShadow);
}

// The arrow stands in the middle of the whole button, whatever its frame takes on each side.
TRect TcxCustomEditViewInfo::ArrowRect(const TcxEditButtonViewInfo& button, const TRect& rect) const {
    const bool pressed = button.IsPushed();
    const bool shared = button.Style == btsHotFlat && !button.IsThemed();
    const int width = button.Bounds.Width() - (shared ? button.LeftmostInGroup + button.RightmostInGroup : 0);
    const int dx = width - rect.Width();
    TRect arrow = rect.Inflated(dx / 2, 0);
    if (dx % 2 == 0)
        arrow = arrow.Moved(pressed, 0);
    else if (pressed)
        ++arrow.Right;
    else
        --arrow.Left;
    if (IsInplace) {
        const int dy = button.Bounds.Height() - rect.Height();
        arrow = arrow.Inflated(0, dy / 2);
        (pressed ? arrow.Bottom : arrow.Top) += dy % 2 ? (pressed ? 1 : -1) : 0;
    }
    return arrow.Moved(0, pressed);
}

TPoint CenterSizeInRect(const TRect& rect, TSize size, bool pressed) {
    const int freeWidth = rect.Width() - size.Width;
    const int freeHeight = rect.Height() - size.Height;
    return {rect.Left + freeWidth / 2 + (pressed && freeWidth % 2),
            rect.Top + freeHeight / 2 + (pressed && freeHeight % 2)};
}

bool IsGlyphAssigned(const TBitmap* glyph) {
    return glyph && !glyph->Empty() && glyph->Width() > 0 && glyph->Height() > 0;
}
