#include "cxPopupPainting.h"

#include "Bitmap.h"
#include "Edges.h"
#include "Metrics.h"
#include "cxControlRoutines.h"
#include "dxThemeConsts.h"

namespace {

// What the parts of a panel are measured by.
int SystemPartSize() {
    return std::max(Metrics().ScrollBarSize, Metrics().TitleButtonSize);
}

TSize ThemedSize(TdxThemeObject object, int part) {
    return CallGetThemePartSize({AcquireThemeHandle(object), part, 1}, SharedScreenCanvas(), TS_TRUE, {});
}

// The part of a rectangle that has a size and lies in one of its corners.
TRect CornerOf(const TRect& rect, TcxCustomEditPopupWindowViewInfo::TCorner corner, TSize size) {
    return TRect::Bounds(corner.AtRight ? rect.Right - size.Width : rect.Left,
                         corner.AtBottom ? rect.Bottom - size.Height : rect.Top, size.Width, size.Height);
}

TRect WithoutShadow(TRect rect, bool shadow) {
    if (shadow) {
        rect.Right -= ContainerShadowDepth;
        rect.Bottom -= ContainerShadowDepth;
    }
    return rect;
}

} // namespace

// Widths

int TcxCustomEditPopupWindowViewInfo::ClientEdgeWidth() const {
    return !ClientEdge ? 0 : ThemeUsed || PopupBorderStyle != epbsFlat ? 2 : 1;
}

int TcxCustomEditPopupWindowViewInfo::FrameWidth(bool withClientEdge) const {
    static constexpr int widths[] = {0, 1, 4, 2}; // by border style
    return (ThemeUsed ? 1 : widths[PopupBorderStyle]) + (withClientEdge ? ClientEdgeWidth() : 0);
}

TSize TcxCustomEditPopupWindowViewInfo::GripSize() const {
    const int least = SystemPartSize() - 2;
    const TSize themed = IsThemed(totScrollBar) ? ThemedSize(totScrollBar, SBP_SIZEBOX) : TSize();
    return {std::max(least, themed.Width + 2), std::max(least, themed.Height + 2)};
}

TSize TcxCustomEditPopupWindowViewInfo::CloseButtonSize() const {
    if (IsThemed(totWindow))
        return ThemedSize(totWindow, WP_CLOSEBUTTON);
    const int side = SystemPartSize() - 4;
    return {side, side};
}

int TcxCustomEditPopupWindowViewInfo::SysPanelHeight() const {
    if (!SysPanelStyle)
        return 0;
    int height = std::max(SystemPartSize(), MinSysPanelHeight);
    if (IsThemed(totWindow))
        height = std::max(height, ThemedSize(totWindow, WP_CLOSEBUTTON).Height);
    if (IsThemed(totScrollBar))
        height = std::max(height, ThemedSize(totScrollBar, SBP_SIZEBOX).Height);
    return height;
}

TInsets TcxCustomEditPopupWindowViewInfo::BorderExtents() const {
    const int frame = FrameWidth(/*withClientEdge*/ true);
    const int shadow = ShadowShown ? ContainerShadowDepth : 0;
    const int panel = SysPanelHeight() + HasPanelLine();
    return {frame, frame + (GripCorner.AtBottom ? 0 : panel), frame + shadow,
            frame + shadow + (GripCorner.AtBottom ? panel : 0)};
}

TSize TcxCustomEditPopupWindowViewInfo::FrameSize() const {
    const TInsets extents = BorderExtents();
    TSize size{extents.Left + extents.Right, extents.Top + extents.Bottom};
    if (Sizeable && SysPanelStyle)
        size.Width += (CloseButton ? CloseButtonSize().Width : 0) + GripSize().Width + 10;
    return size;
}

// Places

void TcxCustomEditPopupWindowViewInfo::Calculate(const TRect& bounds) {
    const int frame = FrameWidth(/*withClientEdge*/ !SysPanelStyle);
    AreaRect = bounds;
    InnerRect = EdgeRect = DeflateRectBy(bounds, BorderExtents());
    SizingRegion = WithoutShadow(bounds, ShadowShown).Inflated(-frame, -frame);
    GripRect = GripSizingRect = CloseButtonRect = {};
    if (SysPanelStyle && Sizeable)
        PlaceGrip();
    if (SysPanelStyle && CloseButton)
        PlaceCloseButton();
}

void TcxCustomEditPopupWindowViewInfo::PlaceGrip() {
    const TSize size = GripSize();
    GripSizingRect = CornerOf(SizingRegion, GripCorner, size);
    const TRect clear = SizingRegion.Inflated(-2, -2);
    GripRect = CornerOf(clear, GripCorner, {size.Width - 2, size.Height - 2});
}

void TcxCustomEditPopupWindowViewInfo::PlaceCloseButton() {
    const TSize size = CloseButtonSize();
    const bool themed = IsThemed(totWindow);
    const int fromSide = themed ? 1 : 3;
    const int fromEdge = themed ? (SysPanelHeight() - size.Height) / 2 : 2;
    CloseButtonRect = CornerOf(SizingRegion.Inflated(-fromSide, -fromEdge),
                               {!GripCorner.AtRight, GripCorner.AtBottom}, size);
}

std::optional<TPoint> TcxCustomEditPopupWindowViewInfo::SizingDirectionAt(TPoint point) const {
    const bool onGrip = GripSizingRect.Contains(point);
    if (!Sizeable || !AreaRect.Contains(point) || (SizingRegion.Contains(point) && !onGrip))
        return std::nullopt;
    // Near its end an edge also moves the next one.
    const int reach = SystemPartSize();
    const bool sideways =
        onGrip || (GripCorner.AtRight ? point.X >= AreaRect.Right - reach : point.X < AreaRect.Left + reach);
    const bool upDown =
        onGrip || (GripCorner.AtBottom ? point.Y >= AreaRect.Bottom - reach : point.Y < AreaRect.Top + reach);
    return TPoint{!sideways ? 0 : GripCorner.AtRight ? 1 : -1, !upDown ? 0 : GripCorner.AtBottom ? 1 : -1};
}

// Painting

void TcxCustomEditPopupWindowViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    const TcxClipScope clip(canvas);
    const TRect window = WithoutShadow(AreaRect, ShadowShown);
    if (ShadowShown)
        PaintContainerShadow(canvas, window);
    const TRect inside = PaintBorder(canvas, window);
    canvas.FillColor(inside, clBtnFace);

    TRect content = inside;
    if (SysPanelStyle) {
        const int height = SysPanelHeight() + HasPanelLine();
        (GripCorner.AtBottom ? content.Bottom : content.Top) += GripCorner.AtBottom ? -height : height;
        if (HasPanelLine()) {
            const int y = GripCorner.AtBottom ? content.Bottom : content.Top - 1;
            canvas.FillColor({content.Left, y, content.Right, y + 1}, clBtnText);
        }
        if (Sizeable)
            PaintGrip(canvas);
        if (CloseButton)
            PaintCloseButton(canvas);
    }
    if (ClientEdge)
        PaintClientEdge(canvas, content);
}

void TcxCustomEditPopupWindowViewInfo::PaintClientEdge(TcxCanvas& canvas, const TRect& rect) {
    canvas.Paint3DEdgeRing(rect, /*sunken*/ true, /*outer*/ true);
    if (ClientEdgeWidth() > 1)
        canvas.Paint3DEdgeRing(rect.Inflated(-1, -1), /*sunken*/ true, /*outer*/ false);
}

TRect TcxCustomEditPopupWindowViewInfo::PaintBorder(TcxCanvas& canvas, const TRect& rect) {
    const int width = FrameWidth(/*withClientEdge*/ false);
    if (width == 1) {
        canvas.PaintFrameSides(rect, clBtnText);
        return rect.Inflated(-1, -1);
    }
    canvas.Paint3DEdgeRing(rect, /*sunken*/ false, /*outer*/ true);
    canvas.Paint3DEdgeRing(rect.Inflated(-1, -1), /*sunken*/ false, /*outer*/ false);
    if (width == 4) {
        canvas.PaintFrameSides(rect.Inflated(-2, -2), ClientEdge ? clInactiveBorder : clBtnFace);
        if (ClientEdge)
            canvas.PaintFrameSides(rect.Inflated(-3, -3), clBtnFace);
        else
            canvas.Paint3DEdgeRing(rect.Inflated(-3, -3), /*sunken*/ true, /*outer*/ true);
    }
    return rect.Inflated(-width, -width);
}

TRect TcxPopupEditPopupWindowViewInfo::PaintBorder(TcxCanvas& canvas, const TRect& rect) {
    const TRect inside = TcxCustomEditPopupWindowViewInfo::PaintBorder(canvas, rect);
    if (!ThemeUsed && PopupBorderStyle == epbsFrame3D) { // no edge but the one around the control
        canvas.PaintFrameSides(rect.Inflated(-2, -2), clInactiveBorder);
        canvas.PaintFrameSides(rect.Inflated(-3, -3), clBtnFace);
    }
    return inside;
}

// Grips are drawn for the corner at the bottom right, and mirrored for the others.
void TcxCustomEditPopupWindowViewInfo::PaintGrip(TcxCanvas& canvas) {
    const Owned<TBitmap> picture = NewOwned<TBitmap>();
    picture->SetSizeToPaint(GripRect.Width(), GripRect.Height());
    const TRect whole{0, 0, GripRect.Width(), GripRect.Height()};
    TcxCanvas paper(picture->Canvas());
    paper.FillColor(whole, clBtnFace);
    if (IsThemed(totScrollBar))
        CallDrawThemeBackground({AcquireThemeHandle(totScrollBar), SBP_SIZEBOX, 1}, paper, whole);
    else
        DrawFrameControl(picture->Canvas(), whole, TFrameControl::SizeGrip, {});
    picture->SetImage(picture->FineImage().mirrored(!GripCorner.AtRight, !GripCorner.AtBottom));
    canvas.PlaceGraphic(GripRect.Left, GripRect.Top, *picture);
}

void TcxCustomEditPopupWindowViewInfo::PaintCloseButton(TcxCanvas& canvas) {
    if (IsThemed(totWindow))
        CallDrawThemeBackground({AcquireThemeHandle(totWindow), WP_CLOSEBUTTON, CloseButtonState}, canvas,
                                CloseButtonRect);
    else if (CloseButtonPainter)
        CloseButtonPainter->PaintCloseButton(canvas, CloseButtonRect, CloseButtonState);
}
