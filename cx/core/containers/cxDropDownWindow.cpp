#include "cxDropDownWindow.h"

#include "Application.h"
#include "Guards.h"
#include "Input.h"
#include "MessageQueue.h"
#include "cxControlRoutines.h"
#include "cxCore.h"
#include "cxPopups.h"

namespace {

// Posted to the window of a popup.
enum TPopupMessage { PopupCloseRequest = 0x8065, PopupRequest = 0x8066 };

TcxPopups& Popups() {
    return *TcxCore::Current().Popups;
}

} // namespace

void TcxCustomPopupWindow::Create(TControl* ownerControl) {
    Style_ = CreateStyle(); // both are asked while the window is made
    ViewInfo_ = CreateViewInfo();
    OwnerControl_ = ownerControl;
    TcxPopupWindow::Create(static_cast<TComponent*>(nullptr));
    SetFormStyle(fsNormal);
    Style_->OnChanged = [this](QObject*) { AfterStyleChange(); };
    FreeNotification(ownerControl);
    KeyPreview = true;
}

Owned<TcxContainerStyle> TcxCustomPopupWindow::CreateStyle() {
    return NewOwned<TcxContainerStyle>(this);
}

std::unique_ptr<TcxContainerViewInfo> TcxCustomPopupWindow::CreateViewInfo() {
    return std::make_unique<TcxContainerViewInfo>();
}

void TcxCustomPopupWindow::Destroy() {
    Popups().Remove(this);
    if (Style_)
        Style_->OnChanged = nullptr;
    TcxPopupWindow::Destroy();
    Style_.reset();
}

void TcxCustomPopupWindow::Notification(TComponent* component, TOperation operation) {
    TcxPopupWindow::Notification(component, operation);
    if (operation != TOperation::Remove || component != OwnerControl_)
        return;
    OwnerControl_ = nullptr;
    ClosePopupWindow();
}

// The window

void TcxCustomPopupWindow::CreateParams(TWindowParams& params) {
    TcxPopupWindow::CreateParams(params);
    if (TForm* form = OwnerForm()) {
        params.Owner = form->Handle();
        params.DropsDown = true;
    }
    params.NoActivate = !TakesFocus_;
    params.StayOnTop = (FollowTopmost_ || !TakesFocus_) && OwnerOnTop();
}

bool TcxCustomPopupWindow::OwnerOnTop() const {
    TForm* form = OwnerForm();
    return !form || WindowParams(form->Handle()).StayOnTop;
}

void TcxCustomPopupWindow::ChangeWindow(bool& setting, bool value) {
    if (std::exchange(setting, value) == value)
        return;
    const DestroyGuard guard(this);
    const bool shown = IsPoppedUp();
    const QPointer<TWinControl> focused = FocusedControl_;
    if (shown)
        ClosePopupWindow();
    if (!guard.Fired())
        RecreateWnd();
    if (shown && !guard.Fired())
        ShowPopupWindow(focused);
}

void TcxCustomPopupWindow::ComputeViewInfo() {
    ViewInfo_->AreaRect = ClientRect();
    ViewInfo_->EdgeRect =
        DeflateRectBy(ClientRect(), {FrameWidth(TcxSide::Left), FrameWidth(TcxSide::Top),
                                     FrameWidth(TcxSide::Right), FrameWidth(TcxSide::Bottom)});
    ViewInfo_->InnerRect = InsideRect();
    ViewInfo_->ApplyBackgroundColor(Style_->Color());
}

void TcxCustomPopupWindow::AdjustClientRect(TRect& rect) {
    ComputeViewInfo();
    rect = ViewInfo_->InnerRect;
}

void TcxCustomPopupWindow::Paint() {
    ComputeViewInfo();
    ViewInfo_->RenderTo(FrameCanvas());
    TcxPopupWindow::Paint();
}

void TcxCustomPopupWindow::WMEraseBkgnd(TMessage& message) {
    if (ErasesBackground())
        TcxPopupWindow::WMEraseBkgnd(message);
    else
        message.Result = 1;
}

// Showing

bool TcxCustomPopupWindow::IsPoppedUp() const {
    return Popups().Contains(this);
}

void TcxCustomPopupWindow::ShowPopupWindow(TWinControl* focusedControl) {
    if (IsPoppedUp())
        return;
    const DestroyGuard guard(this);
    const QPointer<TWinControl> wanted = focusedControl;
    if (!PlaceToOpen())
        return;
    if (TForm* form = HandleAllocated() ? OwnerForm() : nullptr)
        SetOwner(Handle(), form->Handle()); // the owner control may have moved to another form
    Popups().Add(this);
    ClosedByClick = false;
    ModalResult = mrNone;
    try {
        ChooseFocusedControl(wanted);
        OnShowing(this);
        if (!guard.Fired() && IsPoppedUp())
            TakesFocus_ ? ShowWithFocus() : ShowWithoutFocus();
        if (!guard.Fired() && IsPoppedUp())
            AfterShow();
    } catch (...) {
        if (!guard.Fired())
            ClosePopupWindow();
        throw;
    }
    if (!guard.Fired() && TakesFocus_ && RunsModalLoop)
        RunUntilClosed();
}

void TcxCustomPopupWindow::ChooseFocusedControl(TWinControl* wanted) {
    const bool fits = wanted && ContainsControl(wanted) && wanted->CanFocus() && wanted->TabStop();
    if (!TakesFocus_ || fits)
        FocusedControl_ = wanted;
    else
        FocusedControl_ = FindNextControl(nullptr, /*forward*/ true, /*checkTabStop*/ true,
                                          /*checkParent*/ false);
}

void TcxCustomPopupWindow::ShowWithFocus() {
    const DestroyGuard guard(this);
    if (FocusedControl_ && FocusedControl_->CanFocus())
        SetActiveControl(FocusedControl_); // so that no other control gets the focus first
    Show();
    if (guard.Fired() || !IsPoppedUp() || Focused())
        return;
    if (FocusedControl_ && FocusedControl_->CanFocus())
        FocusedControl_->SetFocus();
    else
        SetFocus();
}

void TcxCustomPopupWindow::ShowWithoutFocus() {
    const DestroyGuard guard(this);
    Show();
    if (!guard.Fired() && IsPoppedUp() && FocusedControl_ && FocusedControl_->CanFocus())
        FocusedControl_->SetFocus();
    if (!guard.Fired() && IsPoppedUp())
        SetWindowPos(Handle(), OwnerOnTop() ? HWND_TOPMOST : HWND_TOP, {},
                     SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

void TcxCustomPopupWindow::RunUntilClosed() {
    const DestroyGuard guard(this);
    while (!guard.Fired() && IsPoppedUp() && !Application().Terminated()) {
        if (ModalResult == mrNone) {
            Application().HandleMessage();
            continue;
        }
        try {
            ClosePopupWindow(/*checkCloseQuery*/ true);
        } catch (...) {
            if (!guard.Fired())
                ModalResult = mrNone;
            HandleCurrentException();
        }
    }
}

// Closing

void TcxCustomPopupWindow::ClosePopupWindow(bool checkCloseQuery) {
    if (!IsPoppedUp())
        return;
    const DestroyGuard guard(this);
    if (checkCloseQuery && !CloseQuery()) {
        if (!guard.Fired())
            ModalResult = mrNone;
        return;
    }
    if (guard.Fired() || !IsPoppedUp())
        return;
    Popups().Remove(this);
    DespiteErrors([this] { BeforeClose(); });
    if (!guard.Fired() && HandleAllocated())
        ShowWindow(Handle(), TShowState::Hide); // hidden first, whatever OnHide does below
    if (!guard.Fired())
        Hide();
    if (guard.Fired() || Visible()) // shown again meanwhile
        return;
    if (HandleAllocated() && GetCapture() == Handle())
        ReleaseCapture();
    if (!guard.Fired())
        AfterClose();
}

void TcxCustomPopupWindow::AfterVisibilityChange() {
    if (Visible())
        return;
    const DestroyGuard guard(this);
    ClosePopupWindow(); // in case it was only hidden
    TForm* form = guard.Fired() ? nullptr : OwnerForm();
    if (form && !form->IsDesigning() && IsControlWindow(form, GetFocus()))
        FocusOwner();
}

void TcxCustomPopupWindow::FocusOwner() {
    auto* owner = qobject_cast<TWinControl*>(OwnerControl_);
    if (owner && owner->CanFocus() && OwnerForm()->CanFocus())
        owner->SetFocus();
}

void TcxCustomPopupWindow::PostPopupCloseRequest() {
    PostMessage(Handle(), PopupCloseRequest);
}

void TcxCustomPopupWindow::PostPopupRequest(TWinControl* focusedControl) {
    PostMessage(Handle(), PopupRequest, 0, focusedControl);
}

static bool FindPopupRequest(TcxCustomPopupWindow& popup, bool remove) {
    TQueuedMessage request;
    return popup.HandleAllocated() &&
           PeekMessage(request, popup.Handle(), PopupRequest, PopupRequest, remove);
}

bool TcxCustomPopupWindow::PopupRequested() {
    return FindPopupRequest(*this, /*remove*/ false);
}

void TcxCustomPopupWindow::CancelPopupRequest() {
    while (FindPopupRequest(*this, /*remove*/ true)) {
    }
}

void TcxCustomPopupWindow::CloseByRequest() {
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> closing(this, ClosingByRequest_, true);
    ClosePopupWindow();
    if (!guard.Fired())
        FocusOwner();
}

// The desktop closes the active window, as after Alt+F4. The user then means the form behind the popup, too.
void TcxCustomPopupWindow::CloseFromFrame() {
    const QPointer<TForm> form = OwnerForm();
    const DestroyGuard guard(this);
    const bool shown = IsPoppedUp();
    Close();
    const bool closed = shown && !guard.Fired() && !IsPoppedUp();
    if (closed && TakesFocus_ && form && form->HandleAllocated())
        SendMessage(form->Handle(), WM_CLOSE);
}

void TcxCustomPopupWindow::Deactivate() {
    if (!ClosingByRequest_)
        Popups().CloseLeft(*this);
}

// Input

bool TcxCustomPopupWindow::Focused() const {
    return TakesFocus_ && IsPoppedUp() && ContainsControl(FindControl(GetFocus()));
}

bool TcxCustomPopupWindow::AcceptsKey(int key) const {
    return (key >= VK_PRIOR && key <= VK_DOWN) || key == VK_F4;
}

void TcxCustomPopupWindow::KeyDown(int& key, TShiftState shift) {
    if (key == VK_ESCAPE && IsPoppedUp() && GetCapture() == Handle()) {
        key = 0;
        ReleaseCapture();
    } else {
        TcxPopupWindow::KeyDown(key, shift);
    }
}

void TcxCustomPopupWindow::CMMouseEnter(TMessage& message) {
    const DestroyGuard guard(this);
    TcxPopupWindow::CMMouseEnter(message);
    auto* control = qobject_cast<TControl*>(message.Object);
    if (!guard.Fired())
        PointerEntered(control ? control : this);
}

void TcxCustomPopupWindow::CMMouseLeave(TMessage& message) {
    const DestroyGuard guard(this);
    TcxPopupWindow::CMMouseLeave(message);
    auto* control = qobject_cast<TControl*>(message.Object);
    if (!guard.Fired())
        PointerLeft(control ? control : this);
}

void TcxCustomPopupWindow::WndProc(TMessage& message) {
    switch (message.Msg) {
    case PopupCloseRequest:
        return CloseByRequest();
    case PopupRequest:
        return ShowPopupWindow(qobject_cast<TWinControl*>(message.Object));
    case WM_CLOSE:
        return CloseFromFrame();
    default:
        TcxPopupWindow::WndProc(message);
    }
}
