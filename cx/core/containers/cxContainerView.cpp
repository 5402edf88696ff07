#include "Guards.h"
#include "Input.h"
#include "Pointer.h"
#include "cxContainer.h"
#include "cxControlRoutines.h"
#include "cxControlScrollBar.h"
#include "cxMirrorBars.h"
#include "dxThemeConsts.h"

int BorderWidthOf(TcxContainerBorderStyle style) {
    static constexpr int widths[] = {0, 1, 2, 2, 2, 1};
    return widths[style];
}

TcxContainerBorderStyle PaintedBorder(TcxHotLevel level, TcxContainerBorderStyle style) {
    static constexpr TcxContainerBorderStyle cold[] = {cbsNone, cbsSingle, cbsThick,
                                                       cbsFlat, cbs3D,     cbsSingle};
    static constexpr TcxContainerBorderStyle hot[] = {cbsFlat, cbsThick, cbsThick, cbs3D, cbs3D, cbsSingle};
    return level == TcxHotLevel::Hot ? hot[style] : cold[style];
}

bool ThemeObjectUsable(bool nativeStyle, TdxThemeObject object) {
    return nativeStyle && AcquireThemeHandle(object) != NoTheme;
}

// Painting

void TcxContainerViewInfo::ShiftBy(int dx, int dy) {
    for (TRect* rect : {&EdgeRect, &AreaRect, &InnerRect})
        *rect = rect->Moved(dx, dy);
}

void TcxContainerViewInfo::RenderFrameAndBackground(TcxCanvas& canvas) {
    if (ThemeUsed) {
        const TdxThemePart part{AcquireThemeHandle(ThemeObject), ThemePartId, ThemeStateId};
        const TdxThemePart combo{AcquireThemeHandle(totComboBox), CP_DROPDOWNBUTTON, 1};
        const TRect content = CallGetThemeBackgroundContentRect(part, canvas, AreaRect, AreaRect);
        const TColor border =
            combo.Theme == NoTheme ? LineColor : CallGetThemeColor(combo, TMT_BORDERCOLOR, LineColor);
        canvas.FillColor(content, FillColor);
        FillFrameArea(canvas, AreaRect, content, border);
        return;
    }
    RenderPlainFrame(canvas);
    canvas.FillColor(EdgeRect, FillColor);
}

void TcxContainerViewInfo::RenderPlainFrame(TcxCanvas& canvas) {
    const TRect frame = EdgeRect.Inflated(LineWidth, LineWidth);
    if (ShadowShown) {
        TRect seen = frame;
        if (!Sides.testFlag(bRight))
            seen.Right = EdgeRect.Right;
        if (!Sides.testFlag(bBottom))
            seen.Bottom = EdgeRect.Bottom;
        PaintContainerShadow(canvas, seen);
    }
    FrameBorder(canvas, frame);
}

void TcxContainerViewInfo::FrameBorder(TcxCanvas& canvas, const TRect& rect) {
    const TRect inside = rect.Inflated(-1, -1);
    switch (PaintedBorderStyle) {
    case cbsSingle:
    case cbsThick:
        return canvas.PaintFrameSides(rect, LineColor, LineWidth);
    case cbsFlat:
        canvas.Paint3DEdgeRing(rect, /*sunken*/ true, /*outer*/ true, Sides);
        return canvas.PaintFrameSides(inside, clBtnFace);
    case cbs3D:
        canvas.Paint3DEdgeRing(rect, /*sunken*/ true, /*outer*/ true, Sides);
        return canvas.PaintTwoToneFrame(inside, cl3DDkShadow, cl3DLight, Sides);
    case cbsNone:
    case cbsUltraFlat:
        break;
    }
}

void PaintContainerShadow(TcxCanvas& canvas, const TRect& rect) {
    constexpr int depth = ContainerShadowDepth;
    canvas.FillColor({rect.Left + depth, rect.Bottom, rect.Right, rect.Bottom + depth}, clBtnShadow);
    canvas.CutClipRect({rect.Left, rect.Bottom, rect.Right, rect.Bottom + depth});
    canvas.FillColor({rect.Right, rect.Top + depth, rect.Right + depth, rect.Bottom + depth}, clBtnShadow);
    canvas.CutClipRect({rect.Right, rect.Top, rect.Right + depth, rect.Bottom + depth});
}

void TcxContainer::Paint() {
    if (DrawingCanvas().IsAreaVisible(ViewInfo_->AreaRect))
        ViewInfo_->RenderTo(DrawingCanvas());
}

void TcxContainer::WMNCPaint(TMessage& message) {
    message.Result = 0; // the frame lies in the client area
}

// How it looks now

bool TcxContainer::ShowsShadow() const {
    return Style_->Shadow() && !ThemeObjectUsable(Style_->LookAndFeel()->NativeStyle(), ThemeObject());
}

int TcxContainer::ThemeState() const {
    const TcxContainerStateFlags state = ViewInfo_->StateFlags;
    return state.testFlag(csfDisabled) ? 4 : state.testFlag(csfFocused) ? 5 : state.testFlag(csfHot) ? 2 : 1;
}

// Room for the widest frame that it may get, so that the content stays where it is.
TInsets TcxContainer::BorderOutsets() const {
    const bool changes = Style_->TransparentBorder() || Style_->HotTrack();
    const int border = changes ? 2 : BorderWidthOf(ViewInfo_->PaintedBorderStyle);
    const int shadow = ShowsShadow() ? ContainerShadowDepth : 0;
    return {border, border, border + shadow, border + shadow};
}

TRect TcxContainer::FrameRect() const {
    const int width = BorderWidthOf(ViewInfo_->PaintedBorderStyle);
    const TcxBorders edges = Style_->Edges();
    const auto grown = [&](TcxBorder edge) { return edges.testFlag(edge) ? -width : 0; };
    return DeflateRectBy(DeflateRectBy(GetControlLocalRect(this), BorderOutsets()),
                         {grown(bLeft), grown(bTop), grown(bRight), grown(bBottom)});
}

TRect TcxContainer::GetVisibleBounds() const {
    return ViewInfo_->ThemeUsed ? GetControlLocalRect(this) : FrameRect();
}

void TcxContainer::ComputeViewInfo(TPoint mouse, bool hotTracking) {
    TcxContainerViewInfo& view = *ViewInfo_;
    const TcxContainerStyle& style = *Style_;
    const TcxContainerBorderStyle border = style.BorderStyle();
    view.AreaRect = GetControlLocalRect(this);
    view.ThemeObject = ThemeObject();
    view.ThemePartId = ThemePart();
    view.ThemeUsed = ThemeObjectUsable(style.LookAndFeel()->NativeStyle(), view.ThemeObject);
    view.ShadowShown = ShowsShadow();

    if (!Enabled())
        view.StateFlags = csfDisabled;
    else if (InDesignMode())
        view.StateFlags = csfNormal;
    else
        view.StateFlags =
            (Focused() ? csfFocused : csfNormal) |
            TcxContainerStateFlags(hotTracking && GetVisibleBounds().Contains(mouse) ? int(csfHot) : 0);
    const bool litUp = view.StateFlags & (csfFocused | csfHot);
    view.HotLevel = !style.HotTrack() ? TcxHotLevel::Off : litUp ? TcxHotLevel::Hot : TcxHotLevel::Cold;
    view.PaintedBorderStyle = PaintedBorder(view.HotLevel, border);

    view.EdgeRect = DeflateRectBy(view.AreaRect, BorderOutsets());
    view.InnerRect = view.EdgeRect;
    view.LineWidth = BorderWidthOf(view.PaintedBorderStyle);
    view.Sides = style.Edges();
    view.ThemeStateId = view.ThemeUsed ? ThemeState() : 0;

    // Hot is only set when the style tracks it.
    const bool highlighted = Enabled() && (litUp || InDesignMode());
    view.LineColor = border != cbsUltraFlat ? style.BorderColor() : highlighted ? clHighlight : clBtnShadow;
    if (view.ThemeUsed && !Enabled())
        view.ApplyBackgroundColor(
            CallGetThemeColor({AcquireThemeHandle(view.ThemeObject), view.ThemePartId, view.ThemeStateId},
                              TMT_FILLCOLOR, clBtnFace));
    else if (Enabled())
        view.ApplyBackgroundColor(view.ThemeUsed ? Color() : style.Color());
    else
        view.ApplyBackgroundColor(clBtnFace);
}

void TcxContainer::RefreshState(bool mouseInside) {
    if (!HandleAllocated() || IsContainerDestroying())
        return;
    // The pointer may have left for another window or program.
    const bool over = ContainsControl(ControlUnderPointer());
    const TPoint mouse = over ? ScreenToClient(GetCursorPos()) : TPoint{-1, -1};
    RecalcAndRepaint(mouse, ccmbNone, CurrentShiftState(), mouseInside);
}

bool TcxContainer::RecalcAndRepaint(TPoint mouse, TcxContainerButton, TShiftState shift, bool) {
    if (PositioningInner_ || IsContainerDestroying())
        return true;
    const DestroyGuard guard(this);
    ComputeViewInfo(mouse, !shift && Style_->HotTrack());
    PlaceInnerControl();
    if (!guard.Fired())
        ApplyInnerControlLook();
    if (guard.Fired() || !HandleAllocated())
        return true;
    UpdateWindowRegion();
    if (InnerControl_)
        InvalidateFrameArea(Handle(), ViewInfo_->AreaRect, ViewInfo_->EdgeRect);
    else
        InvalidateControlRect(this, ViewInfo_->AreaRect);
    return true;
}

// The window is cut to what is painted; the parent shows in the rest.

void TcxContainer::UpdateWindowRegion() {
    if (HandleAllocated())
        SetContainerWindowRegion(Handle(), ViewInfo_->ShadowShown, ViewInfo_->ThemeUsed, FrameRect());
}

void SetContainerWindowRegion(HWND window, bool shadow, bool themed, const TRect& rect,
                              const TRect* exclude) {
    std::optional<QRegion> region;
    if (!themed) {
        region = QRegion(rect);
        if (shadow)
            *region += QRegion(rect.Moved(ContainerShadowDepth, ContainerShadowDepth));
        if (exclude)
            *region -= QRegion(*exclude);
    }
    if (region != WindowRegion(window))
        SetWindowRegion(window, region);
}

// The inner control

void TcxContainer::ApplyInnerControlLook() {
    if (!InnerControl_)
        return;
    const DestroyGuard guard(this);
    const QPointer<TWinControl> inner = InnerControl_;
    inner->SetColor(ViewInfo_->FillColor);
    if (guard.Fired() || !inner)
        return;
    if (Enabled())
        return inner->SetFont(&CurrentFont());
    const Owned<TFont> gray = NewOwned<TFont>();
    gray->Assign(&CurrentFont());
    gray->SetColor(clBtnShadow);
    inner->SetFont(gray.get());
}

void TcxContainer::PlaceInnerControl() {
    if (!InnerControl_ || !HandleAllocated() || InnerControl_->BoundsRect() == ViewInfo_->InnerRect)
        return; // without a window its place isn't known
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> positioning(this, PositioningInner_, true);
    InnerControl_->SetBoundsRect(ViewInfo_->InnerRect);
}

void TcxContainer::RefreshScrollBars() {
    if (InnerControl_)
        MirrorInnerScrollBars();
    else
        TcxControl::RefreshScrollBars();
}

void TcxContainer::MirrorInnerScrollBars() {
    if (!InnerControl_ || !HScrollBar() || !Parent() || MirroringScrollBars_ || IsContainerDestroying())
        return;
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> mirroring(this, MirroringScrollBars_, true);
    MirrorSystemBar(*InnerControl_, *HScrollBar(), *this);
    if (!guard.Fired() && InnerControl_)
        MirrorSystemBar(*InnerControl_, *VScrollBar(), *this);
}

void TcxContainer::HoldInnerAlignment(bool lock) {
    InnerAlignLock_ = std::max(InnerAlignLock_ + (lock ? 1 : -1), 0);
}

void TcxContainer::AdjustClientRect(TRect& rect) {
    if (!IsContainerDestroying())
        rect = ViewInfo_->InnerRect;
}

void TcxContainer::AlignControls(TControl* control, TRect& rect) {
    if (ControlStyle().testFlag(csAcceptsControls))
        return TcxControl::AlignControls(control, rect);
    if (InnerAlignLock_ > 0 || OwnsInnerControl(control))
        return;
    if (!control)
        return TcxControl::AlignControls(control, rect);
    auto* window = qobject_cast<TWinControl*>(control);
    if (Creating_ || !window || !window->HandleAllocated())
        return;
    const std::optional<TRect> region = ClipRectForInnerControl(rect, control);
    if (!InnerRegionNeedsUpdate(control, region))
        return;
    SetWindowRegion(window->Handle(), region ? std::optional(QRegion(*region)) : std::nullopt);
    RememberInnerRegion(control, region);
}

// The part of the control that lies within the bounds; nullopt when all of it does.
std::optional<TRect> TcxContainer::ClipRectForInnerControl(const TRect& bounds,
                                                           const TControl* control) const {
    const TRect place = control->BoundsRect();
    const TRect seen{std::max(place.Left, bounds.Left), std::max(place.Top, bounds.Top),
                     std::min(place.Right, bounds.Right), std::min(place.Bottom, bounds.Bottom)};
    return seen == place ? std::nullopt : std::optional(seen.Moved(-place.Left, -place.Top));
}

bool TcxContainer::InnerRegionNeedsUpdate(const TControl* control, const std::optional<TRect>& rect) const {
    return control != InnerControl_ || rect != InnerRegion_;
}

void TcxContainer::RememberInnerRegion(const TControl* control, const std::optional<TRect>& rect) {
    if (control == InnerControl_)
        InnerRegion_ = rect;
}
