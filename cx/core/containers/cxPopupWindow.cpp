#include "cxPopupWindow.h"

#include "MessageQueue.h"
#include "cxControlRoutines.h"

#include <algorithm>

// Placement, for one axis at a time

namespace {

struct TSpan {
    int Start = 0;
    int End = 0;
};
TSpan Horizontal(const TRect& rect) {
    return {rect.Left, rect.Right};
}
TSpan Vertical(const TRect& rect) {
    return {rect.Top, rect.Bottom};
}

int Aligned(TcxPopupAlignment align, bool beside, TSpan owner, int length) {
    switch (align) {
    case palCenter:
        return (owner.Start + owner.End - length) / 2;
    case palStart:
        return beside ? owner.Start - length : owner.Start;
    case palEnd:
        break;
    }
    return beside ? owner.End : owner.End - length;
}

int Reference(TcxPopupAlignment align, TSpan owner, int length) {
    return align == palStart ? owner.Start
           : align == palEnd ? owner.End
                             : Aligned(palCenter, false, owner, length);
}

int PlaceOnAxis(TcxPopupAlignment align, bool along, TSpan owner, int length, TSpan area) {
    const bool beside = along && align != palCenter;
    const int place = Aligned(align, beside, owner, length);
    if (!beside)
        return std::max(std::min(place, area.End - length), area.Start);
    const bool fits = align == palEnd ? place + length <= area.End : place >= area.Start;
    const bool moreRoomBefore = area.End - owner.End < owner.Start - area.Start;
    return fits ? place : Aligned(moreRoomBefore ? palStart : palEnd, beside, owner, length);
}

} // namespace

TPoint TcxPopupPlacement::ReferencePoint(const TRect& owner, TSize size) const {
    return {Reference(HorzAlign, Horizontal(owner), size.Width),
            Reference(VertAlign, Vertical(owner), size.Height)};
}

TPoint TcxPopupPlacement::Place(const TRect& owner, TSize size, const TRect& workArea) const {
    return {
        PlaceOnAxis(HorzAlign, Direction == pdiSideways, Horizontal(owner), size.Width, Horizontal(workArea)),
        PlaceOnAxis(VertAlign, Direction == pdiUpDown, Vertical(owner), size.Height, Vertical(workArea))};
}

// The window

void TcxPopupWindow::Create(TComponent* owner) {
    CreateNew(owner);
    FrameCanvas_ = std::make_unique<TcxCanvas>(Canvas());
    SetBorderStyle(bsNone);
    SetFormStyle(fsStayOnTop);
    SetPosition(poDesigned);
}

TRect TcxPopupWindow::OwnerScreenBounds() const {
    const TPoint origin = OwnerParent ? OwnerParent->ClientOrigin() : TPoint();
    return OwnerBounds.Moved(origin.X, origin.Y);
}

TPoint TcxPopupWindow::FindPlacement() const {
    const TRect owner = OwnerScreenBounds();
    const TSize size{Width(), Height()};
    return Placement.Place(owner, size, GetMonitorWorkArea(Placement.ReferencePoint(owner, size)));
}

void TcxPopupWindow::PreparePopup() {
    if (OwnerParent)
        SetFont(&OwnerParent->CurrentFont());
}

bool TcxPopupWindow::PlaceToOpen() {
    const DestroyGuard guard(this);
    PreparePopup();
    if (!guard.Fired())
        FitToContents();
    if (guard.Fired())
        return false;
    const TPoint place = FindPlacement();
    SetBounds(place.X, place.Y, Width(), Height());
    return !guard.Fired();
}

void TcxPopupWindow::OpenPopup() {
    if (PlaceToOpen())
        Show();
}

// Size

int TcxPopupWindow::FrameWidth(TcxSide) const {
    static constexpr int widths[] = {0, 1, 1, 2};
    return widths[int(FrameStyle_)];
}

void TcxPopupWindow::SetFrameStyle(TcxPopupFrame style) {
    if (std::exchange(FrameStyle_, style) == style)
        return;
    Realign();
    Invalidate();
}

TRect TcxPopupWindow::InsideRect() const {
    return DeflateRectBy(ClientRect(), {SideInset(TcxSide::Left), SideInset(TcxSide::Top),
                                        SideInset(TcxSide::Right), SideInset(TcxSide::Bottom)});
}

void TcxPopupWindow::AdjustClientRect(TRect& rect) {
    rect = InsideRect();
}

TPoint TcxPopupWindow::WayOf(const TControl* control) const {
    if (control->Align() != alNone)
        return InsideRect().TopLeft(); // the layout has placed it there
    const auto found =
        std::find_if(MovedControls_.begin(), MovedControls_.end(), [=](const TMovedControl& moved) {
            return moved.Control == control && moved.Place == control->BoundsRect().TopLeft();
        });
    return found == MovedControls_.end() ? TPoint() : found->Way;
}

void TcxPopupWindow::FitToContents() {
    if (!Adjustable)
        return;
    const TPoint inset{SideInset(TcxSide::Left), SideInset(TcxSide::Top)};
    int right = 0;
    int bottom = 0;
    std::vector<TMovedControl> moved;
    for (int i = 0; i < ControlCount(); ++i) {
        const QPointer<TControl> control = Controls(i);
        const TPoint place = control->BoundsRect().TopLeft() - WayOf(control);
        right = std::max(right, place.X + control->Width());
        bottom = std::max(bottom, place.Y + control->Height());
        if (control->Align() == alNone)
            moved.push_back({control, place + inset, inset});
    }
    MovedControls_ = moved;
    const DestroyGuard guard(this);
    DisableAlign();
    for (const auto& [control, place, way] : moved) { // of which one may follow another, as scroll bars do
        if (control)
            control->SetBounds(place.X, place.Y, control->Width(), control->Height());
        if (guard.Fired())
            return;
    }
    const int width = right != 0 ? right + HorzFrameSize() : Width();
    const int height = bottom != 0 ? inset.Y + bottom + SideInset(TcxSide::Bottom) : Height();
    SetBounds(Left(), Top(), width, height);
    if (!guard.Fired())
        EnableAlign();
}

// Painting

void TcxPopupWindow::Paint() {
    WhileAlive(
        this, [&] { TForm::Paint(); }, [&] { PaintFrame(); });
}

void TcxPopupWindow::PaintFrame() {
    const TRect rect = ClientRect();
    switch (FrameStyle_) {
    case TcxPopupFrame::None:
        return;
    case TcxPopupFrame::Line:
        return FrameCanvas_->PaintFrameSides(rect, FrameColor);
    case TcxPopupFrame::Raised:
        return FrameCanvas_->Paint3DEdgeRing(rect, /*sunken*/ false, /*outer*/ false);
    case TcxPopupFrame::RaisedTwice:
        FrameCanvas_->Paint3DEdgeRing(rect, /*sunken*/ false, /*outer*/ true);
        return FrameCanvas_->Paint3DEdgeRing(rect.Inflated(-1, -1), /*sunken*/ false, /*outer*/ false);
    }
}

// Activation

void TcxPopupWindow::CMVisibleChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TForm::CMVisibleChanged(message); }, [&] { AfterVisibilityChange(); });
}

static void ShowAsActive(HWND window, bool active) {
    TMessage message;
    message.Msg = WM_NCACTIVATE;
    message.Flag = active;
    SendMessage(window, message);
}

// The window that was active before keeps looking active.
void TcxPopupWindow::WMActivate(TMessage& message) {
    if (message.Flag && message.Other != NoWindow) {
        PreviousActiveWindow_ = message.Other;
        ShowAsActive(PreviousActiveWindow_, true);
    }
    TForm::WMActivate(message);
}

void TcxPopupWindow::WMActivateApp(TMessage& message) {
    if (message.Flag)
        return;
    ShowAsActive(PreviousActiveWindow_, false);
    HidePopup();
}

void TcxPopupWindow::Deactivate() {
    WhileAlive(
        this, [&] { TForm::Deactivate(); }, [&] { HidePopup(); });
}
