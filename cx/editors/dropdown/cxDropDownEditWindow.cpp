#include "cxDropDownEditWindow.h"

#include "MessageQueue.h"
#include "Pointer.h"
#include "Screen.h"
#include "cxControlRoutines.h"
#include "cxDropDownEdit.h"

namespace {
constexpr int TypedChar = 0x806B; // posted to a popup
}

void TcxCustomEditPopupWindow::Create(TControl* ownerControl) {
    TcxCustomPopupWindow::Create(ownerControl);
    SetControlStyle(ControlStyle() | csCaptureMouse);
    OnShowing = [this](QObject*) {
        if (Edit().CanBeUsed())
            TakeShape();
        else
            ClosePopupWindow(); // hidden or disabled by a handler
    };
}

TcxCustomDropDownEdit& TcxCustomEditPopupWindow::Edit() const {
    return *static_cast<TcxCustomDropDownEdit*>(OwnerControl());
}

std::unique_ptr<TcxContainerViewInfo> TcxCustomEditPopupWindow::CreateViewInfo() {
    return std::make_unique<TcxCustomEditPopupWindowViewInfo>();
}

void TcxCustomEditPopupWindow::ComputeViewInfo() {
    ViewInfo().Calculate(ClientRect());
}

// Size and place

void TcxCustomEditPopupWindow::ShowPopupWindow(TWinControl* focusedControl) {
    const DestroyGuard guard(this);
    try {
        TcxCustomPopupWindow::ShowPopupWindow(focusedControl);
    } catch (...) {
        if (!guard.Fired() && !IsPoppedUp())
            Edit().ReleasePopupContent(); // it has failed before the window opened
        throw;
    }
}

void TcxCustomEditPopupWindow::PreparePopup() {
    Edit().DisplayPopup();
}

TSize TcxCustomEditPopupWindow::WantedSize(TSize content) const {
    const TInsets extents = ViewInfo().BorderExtents();
    if (FitsContent)
        return {content.Width + extents.Left + extents.Right, content.Height + extents.Top + extents.Bottom};
    return {StoredSize.Width > 0 ? StoredSize.Width : OwnerScreenBounds().Width(),
            StoredSize.Height > 0 ? StoredSize.Height : MinSize.Height};
}

TSize TcxCustomEditPopupWindow::AtLeast(TSize size) const {
    const TSize frame = ViewInfo().FrameSize();
    const TSize least = ViewInfo().Sizeable ? MinSize : TSize();
    return {std::max({size.Width, frame.Width, least.Width}),
            std::max({size.Height, frame.Height, least.Height})};
}

void TcxCustomEditPopupWindow::FitToContents() {
    const TSize size = AtLeast(WantedSize(Edit().PopupContentSize()));
    SetBounds(Left(), Top(), size.Width, size.Height);
}

// The grip is at the corner away from the edit: at the right when the left edges are flush.
TPoint TcxCustomEditPopupWindow::FindPlacement() const {
    TPoint place = TcxCustomPopupWindow::FindPlacement();
    const TRect owner = OwnerScreenBounds();
    const TRect area = GetMonitorWorkArea(place);
    const TcxPopupAlignment align = Placement.HorzAlign;
    const bool flushLeft = (align == palStart && place.X == owner.Left) || owner.Left <= area.Left ||
                           (align == palEnd && place.X + Width() != owner.Right) ||
                           (align == palCenter && owner.Left - area.Left <= area.Right - owner.Right);
    const bool below = place.Y > owner.Top;
    ViewInfo().GripCorner = {flushLeft, below};
    if (!below && ViewInfo().ShadowShown)
        place.Y += ContainerShadowDepth; // its shadow would part it from the edit
    return place;
}

void TcxCustomEditPopupWindow::Arrange() {
    if (PlaceToOpen())
        TakeShape();
}

void TcxCustomEditPopupWindow::TakeShape() {
    if (!HandleAllocated())
        return;
    const DestroyGuard guard(this);
    Realign();
    if (guard.Fired())
        return;
    Invalidate();
    const TcxCustomEditPopupWindowViewInfo& info = ViewInfo();
    TRect window = GetControlLocalRect(this);
    if (!info.ShadowShown)
        return SetContainerWindowRegion(Handle(), /*shadow*/ false, info.ThemeUsed, window);
    constexpr int shadow = ContainerShadowDepth;
    window.Right -= shadow;
    window.Bottom -= shadow;
    const TRect owner = OwnerScreenBounds().Moved(-Left(), -Top());
    const TRect overEdit{owner.Left, window.Bottom, owner.Right - shadow, window.Bottom + shadow};
    SetContainerWindowRegion(Handle(), /*shadow*/ true, info.ThemeUsed, window,
                             info.GripCorner.AtBottom ? nullptr : &overEdit);
}

void TcxCustomEditPopupWindow::Resize() {
    const DestroyGuard guard(this);
    TcxCustomPopupWindow::Resize();
    if (!guard.Fired() && IsPoppedUp())
        TakeShape();
}

// Resizing with the mouse

void TcxCustomEditPopupWindow::SizeWithMouse(TPoint mouse) {
    const TSizing sizing = *Sizing_;
    const TPoint way = mouse - sizing.From;
    const TRect owner = OwnerScreenBounds();
    const TRect area = GetMonitorWorkArea(mouse);
    TRect wanted = sizing.Bounds;
    if (sizing.Direction.X < 0)
        wanted.Left = std::max(std::min(wanted.Left + way.X, owner.Right - 1), area.Left);
    if (sizing.Direction.X > 0)
        wanted.Right = std::min(std::max(wanted.Right + way.X, owner.Left + 1), area.Right);
    if (sizing.Direction.Y < 0)
        wanted.Top = std::max(wanted.Top + way.Y, area.Top);
    if (sizing.Direction.Y > 0)
        wanted.Bottom = std::min(wanted.Bottom + way.Y, area.Bottom);

    TSize size = AtLeast(wanted.Size());
    if (size == BoundsRect().Size())
        return;
    const TInsets extents = ViewInfo().BorderExtents();
    const TSize frame{extents.Left + extents.Right, extents.Top + extents.Bottom};
    const TSize content = Edit().AdjustedPopupContent({size.Width - frame.Width, size.Height - frame.Height});
    size = AtLeast({content.Width + frame.Width, content.Height + frame.Height});
    if (size == BoundsRect().Size())
        return;
    ResizedByUser = true;
    const TcxCustomEditPopupWindowViewInfo::TCorner corner = ViewInfo().GripCorner;
    SetBounds(corner.AtRight ? sizing.Bounds.Left : sizing.Bounds.Right - size.Width,
              corner.AtBottom ? sizing.Bounds.Top : sizing.Bounds.Bottom - size.Height, size.Width,
              size.Height);
}

void TcxCustomEditPopupWindow::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomPopupWindow::MouseDown(button, shift, x, y);
    if (guard.Fired() || button != mbLeft)
        return;
    if (ViewInfo().CloseButtonRect.Contains({x, y}))
        SetCloseButtonState(cxbsPressed);
    else if (const auto direction = ViewInfo().SizingDirectionAt({x, y}))
        Sizing_ = {*direction, ClientToScreen({x, y}), BoundsRect()};
}

void TcxCustomEditPopupWindow::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomPopupWindow::MouseMove(shift, x, y);
    if (guard.Fired())
        return;
    if (Sizing_)
        return SizeWithMouse(ClientToScreen({x, y}));
    const bool held = shift & (ssLeft | ssRight | ssMiddle);
    if (!ViewInfo().CloseButtonRect.Contains({x, y}))
        SetCloseButtonState(cxbsNormal);
    else if (!held)
        SetCloseButtonState(cxbsHot);
}

void TcxCustomEditPopupWindow::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    const bool closes = button == mbLeft && ViewInfo().CloseButtonState == cxbsPressed;
    Sizing_.reset();
    TcxCustomPopupWindow::MouseUp(button, shift, x, y);
    if (!guard.Fired() && closes && ViewInfo().CloseButtonRect.Contains({x, y}))
        UseCloseButton();
}

void TcxCustomEditPopupWindow::UseCloseButton() {
    const DestroyGuard guard(this);
    if (CloseQuery() && !guard.Fired())
        Edit().ClosePopup(/*accept*/ false);
    if (!guard.Fired())
        SetCloseButtonState(Visible() ? cxbsHot : cxbsNormal);
}

void TcxCustomEditPopupWindow::SetCloseButtonState(TcxButtonState state) {
    if (std::exchange(ViewInfo().CloseButtonState, state) != state)
        InvalidateControlRect(this, ViewInfo().CloseButtonRect);
}

void TcxCustomEditPopupWindow::PointerLeft(TControl* control) {
    TcxCustomPopupWindow::PointerLeft(control);
    SetCloseButtonState(cxbsNormal);
}

void TcxCustomEditPopupWindow::WMCaptureChanged(TMessage& message) {
    Sizing_.reset();
    TcxCustomPopupWindow::WMCaptureChanged(message);
}

void TcxCustomEditPopupWindow::WMSetCursor(TMessage& message) {
    const auto direction = ViewInfo().SizingDirectionAt(ScreenToClient(message.Point));
    if (!direction || Screen().Cursor() != crDefault)
        return TcxCustomPopupWindow::WMSetCursor(message);
    const auto [dx, dy] = *direction;
    ShowCursorShape(dx == 0    ? (dy == 0 ? crArrow : crSizeNS)
                    : dy == 0  ? crSizeWE
                    : dx == dy ? crSizeNWSE
                               : crSizeNESW);
    message.Result = 1;
}

// Closing and keys

// A handler may have run a dialog while the focus came here: passes on what was typed meanwhile.
void TcxCustomEditPopupWindow::AfterShow() {
    IsReady_ = true;
    for (const QChar character : std::exchange(TypedEarly_, {}))
        PostTypedChar(character);
    TcxCustomPopupWindow::AfterShow();
}

void TcxCustomEditPopupWindow::AfterClose() {
    const DestroyGuard guard(this);
    Sizing_.reset();
    IsReady_ = false;
    TypedEarly_.clear();
    ViewInfo().CloseButtonState = cxbsNormal;
    TcxCustomPopupWindow::AfterClose();
    if (!guard.Fired() && !Edit().IsContainerDestroying())
        Edit().HandlePopupClosed();
}

void TcxCustomEditPopupWindow::AcceptAndClose() {
    Edit().CloseByUser(/*accept*/ true);
}

void TcxCustomEditPopupWindow::CancelAndClose() {
    Edit().ClosePopup(/*accept*/ false);
}

void TcxCustomEditPopupWindow::CMDialogKey(TMessage& message) {
    if (message.Key != VK_ESCAPE || !IsPoppedUp())
        return TcxCustomPopupWindow::CMDialogKey(message);
    message.Result = 1;
    if (GetCapture() == Handle())
        ReleaseCapture(); // only ends the sizing
    else
        CancelAndClose();
}

void TcxCustomEditPopupWindow::PostTypedChar(QChar character) {
    PostMessage(Handle(), {.Msg = TypedChar, .Char = character});
}

void TcxCustomEditPopupWindow::ForwardTypedChar(QChar character) {
    SendMessage(GetFocus(), {.Msg = WM_CHAR, .Char = character});
}

void TcxCustomEditPopupWindow::WndProc(TMessage& message) {
    if (message.Msg != TypedChar)
        TcxCustomPopupWindow::WndProc(message);
    else if (IsReady_)
        ForwardTypedChar(message.Char);
    else if (IsPoppedUp())
        TypedEarly_ += message.Char;
}
