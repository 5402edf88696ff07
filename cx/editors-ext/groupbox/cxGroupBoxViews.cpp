#include "cxGroupBoxViews.h"

#include "TextLayout.h"
#include "cxControlRoutines.h"
#include "dxThemeConsts.h"

// The caption

namespace {
enum TCaptionSide { Top, Bottom, Left, Right, Middle };
} // namespace

static TCaptionSide SideOf(TcxCaptionAlignment alignment) {
    return TCaptionSide(alignment / 3);
}

bool IsVerticalCaption(TcxCaptionAlignment alignment) {
    return SideOf(alignment) == Left || SideOf(alignment) == Right;
}

TRect PlaceGroupBoxCaption(TSize box, TSize text, TcxCaptionAlignment alignment, int shadow) {
    constexpr int margin = 8; // to the corner
    enum { Start, Center, End };
    const TCaptionSide side = SideOf(alignment);
    const int place = side == Middle ? Center : alignment % 3;

    const int length = IsVerticalCaption(alignment) ? box.Height : box.Width;
    const int free = length - text.Width - (side == Right ? 0 : shadow);
    const int middle = side == Left ? free - free / 2 : free / 2; // it is read from below
    const int start = place == Start ? margin : place == End ? free - margin : middle;
    switch (side) {
    case Top:
        return TRect::Bounds(start, 0, text.Width, text.Height);
    case Bottom:
        return TRect::Bounds(start, box.Height - text.Height - 2, text.Width, text.Height);
    case Left:
        return TRect::Bounds(-1, start, text.Height, text.Width);
    case Right:
        return TRect::Bounds(box.Width - text.Height + 1, start, text.Height, text.Width);
    default:
        return TRect::Bounds(start, (box.Height - shadow - text.Height) / 2, text.Width, text.Height);
    }
}

void TakeGroupBoxFont(TcxCanvas& canvas, const TFont& font, TcxCaptionAlignment alignment) {
    canvas.ReplaceFont(font);
    if (!IsVerticalCaption(alignment))
        return;
    if (!IsTrueType(font)) // other fonts can't be turned
        canvas.WrappedFont().SetName("Arial");
    canvas.WrappedFont().SetOrientation(SideOf(alignment) == Left ? 900 : 2700);
}

// Painting

static void MoveSide(TRect& rect, TcxCaptionAlignment alignment, const TRect& to, int inwards = 0) {
    static constexpr int TRect::*edges[] = {&TRect::Top, &TRect::Bottom, &TRect::Left, &TRect::Right};
    const TCaptionSide side = SideOf(alignment);
    if (side != Middle)
        rect.*edges[side] = to.*edges[side] + (side == Top || side == Left ? inwards : -inwards);
}

// The caption reaches beyond the line.
TRect TcxGroupBoxViewInfo::FrameRect() const {
    TRect rect = TcxCustomEditViewInfo::FrameRect();
    if (!IsInplace)
        MoveSide(rect, Box.Alignment, AreaRect);
    return rect;
}

void TcxGroupBoxViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    if (IsInplace)
        return TcxCustomEditViewInfo::RenderFrameAndBackground(canvas);
    const TRect caption = Box.Caption.isEmpty() ? TRect() : CaptionRect(canvas);
    if (ThemeUsed)
        PaintThemedFrame(canvas, caption);
    else
        PaintPlainFrame(canvas);
    if (!Box.Caption.isEmpty())
        PaintCaption(canvas, caption);
    if (Box.HasControl)
        return;
    for (const TcxEditButtonViewInfo& button : Buttons)
        PaintButton(canvas, button);
}

static TdxThemePart GroupBoxPart(bool enabled) {
    return {AcquireThemeHandle(totButton), BP_GROUPBOX, enabled ? 1 : 2};
}

void TcxGroupBoxViewInfo::PaintThemedFrame(TcxCanvas& canvas, const TRect& caption) {
    const TdxThemePart part = GroupBoxPart(IsEnabled());
    TRect frame = AreaRect;
    MoveSide(frame, Box.Alignment, AreaRect, CaptionHeight / 2);
    const TcxClipScope clip(canvas);
    if (Box.Alignment != alCenterCenter)
        canvas.CutClipRect(caption);
    CallDrawThemeBackground(part, canvas, frame);
}

void TcxGroupBoxViewInfo::PaintPlainFrame(TcxCanvas& canvas) {
    canvas.FillColor(AreaRect, FillColor);
    const TRect frame = EdgeRect.Inflated(LineWidth, LineWidth);
    if (ShadowShown) {
        const TcxClipScope clip(canvas);
        canvas.FillColor({frame.Right, AreaRect.Top, AreaRect.Right, AreaRect.Bottom}, Box.ParentColor);
        canvas.FillColor({AreaRect.Left, frame.Bottom, AreaRect.Right, AreaRect.Bottom}, Box.ParentColor);
        PaintContainerShadow(canvas, frame);
    }
    const auto paintLine = [&](const TRect& rect, TColor color, int width = 1) {
        canvas.PaintFrameSides(rect, color, width, Sides);
    };
    const auto& [left, top, right, bottom] = frame;
    const TcxClipScope clip(canvas);
    if (!(Sides & bTop)) // the sides begin below it
        canvas.CutClipRect({left, top, right, top + LineWidth});
    switch (PaintedBorderStyle) {
    case cbsNone:
        break;
    case cbsFlat:
        paintLine(frame, clBtnShadow);
        paintLine(frame.Inflated(-1, -1), clBtnHighlight);
        break;
    case cbs3D: // engraved
        if (!Box.Ctl3D)
            return paintLine(frame, clWindowFrame);
        paintLine({left + 1, top + 1, right, bottom}, clBtnHighlight);
        paintLine({left, top, right - 1, bottom - 1}, clBtnShadow);
        break;
    default:
        paintLine(frame, LineColor, LineWidth);
    }
}

TRect TcxGroupBoxViewInfo::CaptionRect(TcxCanvas& canvas) const {
    TakeGroupBoxFont(canvas, *Font, Box.Alignment);
    const TSize text{canvas.MeasureTextWidth(StripAccelChar(Box.Caption)), CaptionHeight};
    const int shadow = ShadowShown ? ContainerShadowDepth : 0;
    const TRect caption =
        PlaceGroupBoxCaption(AreaRect.Size(), text, Box.Alignment, shadow).Moved(AreaRect.Left, AreaRect.Top);
    const TRect frame{AreaRect.Left, AreaRect.Top, AreaRect.Right - shadow, AreaRect.Bottom};
    return IsVerticalCaption(Box.Alignment) ? caption : Direction.Placed(caption, frame);
}

void TcxGroupBoxViewInfo::PaintCaption(TcxCanvas& canvas, const TRect& rect) {
    if (!ThemeUsed)
        canvas.FillColor(rect, FillColor);
    TakeGroupBoxFont(canvas, *Font, Box.Alignment);
    const TColor plain = IsEnabled() ? Font->Color() : TColor(clGrayText);
    canvas.WrappedFont().SetColor(
        ThemeUsed ? CallGetThemeColor(GroupBoxPart(IsEnabled()), TMT_TEXTCOLOR, plain) : plain);
    canvas.WrappedBrush().SetStyle(bsClear);
    if (IsVerticalCaption(Box.Alignment)) {
        const TPoint start = SideOf(Box.Alignment) == Left ? TPoint{rect.Left, rect.Bottom - 1}
                                                           : TPoint{rect.Right, rect.Top + 1};
        canvas.Wrapped().ExtTextOut(start.X, start.Y, /*opaque*/ false, nullptr, StripAccelChar(Box.Caption),
                                    Direction.FromRight);
    } else {
        DrawText(canvas.Wrapped(), Box.Caption, rect, Direction.Flags() | DT_SINGLELINE);
    }
    canvas.WrappedBrush().SetStyle(bsSolid);
}

// Working it out

int TcxGroupBoxViewData::CaptionHeight() const {
    TcxCanvas& canvas = SharedScreenCanvas();
    TakeGroupBoxFont(canvas, *Style().Font(), Box.Alignment);
    return canvas.MeasureTextHeight("Qq");
}

TInsets TcxGroupBoxViewData::WithCaptionSide(TInsets extents, int width) const {
    static constexpr int TInsets::*sides[] = {&TInsets::Top, &TInsets::Bottom, &TInsets::Left,
                                              &TInsets::Right};
    if (!IsInplace() && Box.Alignment != alCenterCenter)
        extents.*sides[SideOf(Box.Alignment)] = width;
    return extents;
}

// The line runs through the middle of the caption.
TInsets TcxGroupBoxViewData::BorderExtents() const {
    return WithCaptionSide(TcxCustomEditViewData::BorderExtents(),
                           CaptionHeight() / 2 + (IsVerticalCaption(Box.Alignment) ? 0 : 1));
}

TInsets TcxGroupBoxViewData::EditExtents(const TcxCustomEditViewInfo&) const {
    return WithCaptionSide(TcxCustomEditViewData::BorderExtents(), CaptionHeight() + 3);
}

bool TcxGroupBoxViewData::HasShadow() const {
    const TCaptionSide side = SideOf(Box.Alignment);
    return side != Bottom && side != Right && TcxCustomEditViewData::HasShadow();
}

TcxContainerBorderStyle TcxGroupBoxViewData::BorderToPaint(TcxHotLevel level) const {
    const TcxContainerBorderStyle border = TcxCustomEditViewData::BorderToPaint(level);
    return border == cbs3D && Style().BorderStyle() == ebsFlat ? cbsFlat : border;
}

void TcxGroupBoxViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                                          const TcxEditMouse& mouse) const {
    auto& box = static_cast<TcxGroupBoxViewInfo&>(info);
    box.Box = Box;
    box.Direction = Direction;
    box.CaptionHeight = CaptionHeight();
    TcxCustomEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    info.ThemeUsed = ThemeObjectUsable(Style().LookAndFeel()->NativeStyle(), totButton);
    info.ApplyBackgroundColor(Style().Color()); // that of the controls in it, also when it is disabled
}
