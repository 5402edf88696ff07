#include "cxControls.h"

#include "Forms.h"
#include "Input.h"
#include "MessageQueue.h"
#include "cxControlScrollBar.h"
#include "cxLookAndFeelPainters.h"

#include <algorithm>

void TcxControl::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    DrawCanvas_ = std::make_unique<TcxCanvas>(Canvas());
    LookAndFeel_ = NewOwned<TcxLookAndFeel>(this);
    LookAndFeel_->OnChanged = [this](TcxLookAndFeel* sender, TcxLookAndFeelValues changed) {
        LookAndFeelUpdated(*sender, changed);
    };
    CreateOwnScrollBars();
    SetTabStop(AcceptsFocus());
    SetParentBackground(true);
}

// Ends drags and the mouse capture while the control is still whole.
void TcxControl::BeforeDestruction() {
    CloseDragDrop(/*accepted*/ false);
    SetCaptureOwner(nullptr);
    TCustomControl::BeforeDestruction();
}

void TcxControl::Destroy() {
    Free(std::exchange(SizeGrip_, nullptr));
    Free(std::exchange(VScrollBar_, nullptr));
    Free(std::exchange(HScrollBar_, nullptr));
    TCustomControl::Destroy();
}

void TcxControl::CreateWnd() {
    WhileAlive(
        this, [this] { TCustomControl::CreateWnd(); }, [this] { HandleCreated(); });
}

// Places

TRect TcxControl::GetAreaRect() const {
    return ClientRect();
}

int TcxControl::FrameThickness() const {
    return BorderStyle_ == cxcbsNone ? 0 : PainterClass()->FrameSize();
}

void TcxControl::SetBorderStyle(TcxControlBorderStyle style) {
    if (std::exchange(BorderStyle_, style) != style)
        GeometryChanged();
}

void TcxControl::Resize() {
    WhileAlive(
        this, [&] { TCustomControl::Resize(); }, [&] { GeometryChanged(); });
}

// Painting

void TcxControl::Paint() {
    if (BorderStyle_ == cxcbsNone)
        return;
    PainterClass()->PaintFrame(*DrawCanvas_, GetAreaRect());
    DrawCanvas_->NarrowClipRect(GetInnerArea());
}

void TcxControl::InvalidateArea(const TRect& rect, bool erase) {
    if (HandleAllocated())
        ::Invalidate(Handle(), &rect, erase);
}

void TcxControl::WMEraseBkgnd(TMessage& message) {
    if (ErasesBackground())
        TCustomControl::WMEraseBkgnd(message);
    else
        message.Result = 1;
}

// State

bool TcxControl::FocusPossible() const {
    const TForm* form = GetParentForm(this);
    return CanFocus() && form->CanFocus() && form->Enabled() && form->Visible();
}

void TcxControl::FocusSwitched() {
    OnFocusSwitched(this);
}

void TcxControl::AddFontListener(IcxFontWatcher* listener) {
    FontListeners_.Add(listener);
}

void TcxControl::RemoveFontListener(IcxFontWatcher* listener) {
    FontListeners_.Remove(listener);
}

void TcxControl::AfterFontChange() {
    WhileAlive(
        this,
        [&] {
            FontListeners_.Tell(
                [this](IcxFontWatcher& listener) { listener.ControlFontChanged(*this, CurrentFont()); });
        },
        [&] { Invalidate(); });
}

// Messages

void TcxControl::WndProc(TMessage& message) {
    const DestroyGuard guard(this);
    const int msg = message.Msg;
    const TPoint point = message.Point;
    try {
        TCustomControl::WndProc(message);
        if (msg == CM_DESIGNHITTEST && message.Result == 0)
            message.Result = DesignMouseHit(point, message.Shift);
    } catch (...) {
        if (!guard.Fired() && !IsMousePress(msg)) // a press whose handler raised doesn't count
            AfterMessage(msg, point);
        throw;
    }
    if (!guard.Fired())
        AfterMessage(msg, point);
}

void TcxControl::AfterMessage(int msg, TPoint point) {
    switch (msg) {
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
        return FocusSwitched();
    case WM_PAINT:
        if (std::exchange(SeenParentBackground_, ParentBackground()) != ParentBackground())
            ParentBackgroundToggled();
        return;
    case WM_LBUTTONDOWN:
        return AfterButtonPress(mbLeft, point.X, point.Y);
    case WM_RBUTTONDOWN:
        return AfterButtonPress(mbRight, point.X, point.Y);
    case WM_MBUTTONDOWN:
        return AfterButtonPress(mbMiddle, point.X, point.Y);
    }
}

void TcxControl::WMGetDlgCode(TMessage& message) {
    static constexpr std::pair<TcxWantedKey, int> codes[] = {{wkAll, DLGC_WANTALLKEYS},
                                                             {wkArrows, DLGC_WANTARROWS},
                                                             {wkChars, DLGC_WANTCHARS},
                                                             {wkTab, DLGC_WANTTAB}};
    message.Result = 0;
    for (const auto& [key, code] : codes)
        if (WantedKeys_.testFlag(key))
            message.Result |= code;
    if (message.Key == VK_ESCAPE && DragDropState_ != ddpIdle) // it ends the drag, not the dialog
        message.Result |= DLGC_WANTALLKEYS;
}

void TcxControl::CMColorChanged(TMessage& message) {
    WhileAlive(
        this, [&] { AfterColorChange(); }, [&] { TCustomControl::CMColorChanged(message); });
}

void TcxControl::CMCursorChanged(TMessage& message) {
    WhileAlive(
        this, [&] { AfterCursorChange(); }, [&] { TCustomControl::CMCursorChanged(message); });
}

void TcxControl::CMFontChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMFontChanged(message); }, [&] { AfterFontChange(); });
}

void TcxControl::CMTextChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMTextChanged(message); }, [&] { AfterTextChange(); });
}

void TcxControl::CMVisibleChanged(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMVisibleChanged(message); }, [&] { AfterVisibilityChange(); });
}

// Components that live in a control

void TcxControl::AttachChildComponent(TcxControlChildComponent* component) {
    component->AttachToControl(this);
}

void TcxControl::DetachChildComponent(TcxControlChildComponent* component) {
    component->AttachToControl(nullptr);
}

void TcxControlChildComponent::CreateForControl(TcxControl* control, bool assignOwner) {
    Create(assignOwner ? control->Owner() : nullptr);
    AttachToControl(control);
}

void TcxControlChildComponent::SetParentComponent(TComponent* parent) {
    TcxComponent::SetParentComponent(parent);
    if (auto* control = qobject_cast<TcxControl*>(parent))
        control->AttachChildComponent(this);
}

void TcxControlChildComponent::Destroy() {
    if (Control_)
        Control_->DetachChildComponent(this);
    TcxComponent::Destroy();
}
