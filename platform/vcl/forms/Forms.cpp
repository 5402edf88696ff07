#include "Forms.h"

#include "Application.h"
#include "Borders.h"
#include "Desktop.h"
#include "FormNotices.h"
#include "FormText.h"
#include "Guards.h"
#include "Input.h"
#include "Menus.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "Screen.h"
#include "SizeLimits.h"
#include "UsableSize.h"

// A form's life, its window and how it closes.

TForm::TForm() {
    StartHidden();
    SetControlStyle(csAcceptsControls | csCaptureMouse | csClickEvents | csSetCaption | csDoubleClicks);
}

void TForm::Create(TComponent* owner) {
    CreateNew(owner);
    InitInheritedComponent(this);
    OnCreate(this);
    if (ShowWhenRead_)
        Show();
}

void TForm::CreateNew(TComponent* owner) {
    TCustomControl::Create(owner);
    SetBounds(0, 0, 320, 240); // more than any frame, so that a client size can be set
    Icon_ = NewOwned<TPicture>();
    Icon_->OnChange = [this](QObject*) {
        if (HandleAllocated())
            SetWindowIcon(Handle(), IconImage());
    };
    Screen().AddForm(this);
}

void TForm::BeforeDestruction() {
    const bool first = !IsDestroying();
    TCustomControl::BeforeDestruction();
    if (first)
        DespiteErrors([this] { OnDestroy(this); });
}

void TForm::Destroy() {
    ActiveControl_ = nullptr;
    Entered_.clear();
    Screen().RemoveForm(this);
    TCustomControl::Destroy();
}

void TForm::Detach() {
    Hide();
}

void TForm::Notification(TComponent* component, TOperation operation) {
    TCustomControl::Notification(component, operation);
    if (operation != TOperation::Remove)
        return;
    if (component == Menu_)
        SetMenu(nullptr);
    if (component == ActiveControl_)
        ActiveControl_ = nullptr;
    std::erase(Entered_, component);
}

// The window

namespace {

TWindowFrame FrameOf(TFormBorderStyle style) {
    static constexpr TWindowFrame frames[] = {TWindowFrame::None,       TWindowFrame::Single,
                                              TWindowFrame::Sizeable,   TWindowFrame::Dialog,
                                              TWindowFrame::ToolWindow, TWindowFrame::SizeToolWin};
    return frames[style];
}

} // namespace

void TForm::CreateParams(TWindowParams& params) {
    TCustomControl::CreateParams(params);
    params.Visible = Shown_;
    if (Parent())
        return;
    if (Modal_)
        params.Owner = LastActiveWindow(); // which stays behind this window
    SetFrame(params);
    params.Icon = IconImage();
}

void TForm::SetFrame(TWindowParams& params) const {
    params.Frame = FrameOf(BorderStyle_);
    params.SystemMenu = BorderIcons_.testFlag(biSystemMenu);
    params.MinimizeBox = BorderIcons_.testFlag(biMinimize);
    params.MaximizeBox = BorderIcons_.testFlag(biMaximize);
    params.StayOnTop = FormStyle_ == fsStayOnTop;
}

void TForm::CreateWnd() {
    WhileAlive(
        this, [this] { TCustomControl::CreateWnd(); }, [this] { UpdateMenuBar(); });
}

TInsets TForm::InsetsWithoutWindow() const {
    const TInsets border = TCustomControl::InsetsWithoutWindow();
    if (Parent())
        return border;
    TWindowParams params;
    params.Frame = FrameOf(BorderStyle_);
    const TInsets frame = FrameInsets(params, Menu_ != nullptr);
    return {frame.Left + border.Left, frame.Top + border.Top, frame.Right + border.Right,
            frame.Bottom + border.Bottom};
}

void TForm::WMNCCalcSize(TMessage& message) {
    *message.Insets = {BorderWidth_, BorderWidth_, BorderWidth_, BorderWidth_};
}

void TForm::WMNCPaint(TMessage& message) {
    PaintMargin(*this, *message.Context);
}

void TForm::FrameChanged() {
    if (HandleAllocated() && !Parent()) {
        TWindowParams params = WindowParams(Handle());
        SetFrame(params);
        SetWindowFrame(Handle(), params);
    }
    Realign();
}

void TForm::SetBorderStyle(TFormBorderStyle style) {
    if (std::exchange(BorderStyle_, style) != style)
        FrameChanged();
}

void TForm::SetBorderIcons(TBorderIcons icons) {
    if (std::exchange(BorderIcons_, icons) != icons)
        FrameChanged();
}

void TForm::SetFormStyle(TFormStyle style) {
    if (std::exchange(FormStyle_, style) != style)
        FrameChanged();
}

void TForm::SetBorderWidth(int width) {
    width = UsableSize(width);
    if (std::exchange(BorderWidth_, width) != width)
        BorderChanged(*this);
}

void TForm::SetMenu(TMainMenu* menu) {
    if (menu == Menu_)
        return;
    if (menu)
        FreeNotification(menu);
    Menu_ = menu;
    if (HandleAllocated())
        UpdateMenuBar();
    else
        Realign();
}

void TForm::UpdateMenuBar() {
    if (HandleAllocated() && !IsDestroying())
        SetWindowMenu(Handle(), Menu_ ? Menu_->Entries() : std::vector<TMenuEntry>());
}

void TForm::SetIcon(const TPicture* icon) {
    Icon_->Assign(icon);
}

// A form without an icon shows the main form's.
QImage TForm::IconImage() const {
    const TForm* main = Application().MainForm();
    const TPicture& icon = Icon_->Empty() && main ? *main->Icon_ : *Icon_;
    if (icon.Empty())
        return {};
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->Assign(icon.Graphic());
    return bitmap->Image();
}

void TForm::BringToFront() {
    if (Parent())
        TCustomControl::BringToFront();
    else
        SetWindowPos(Handle(), HWND_TOP, {}, SWP_NOMOVE | SWP_NOSIZE);
}

void TForm::SendToBack() {
    if (Parent())
        TCustomControl::SendToBack();
    else
        SetWindowPos(Handle(), HWND_BOTTOM, {}, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

void TForm::SetPosition(TPosition position) {
    Position_ = position;
}

void TForm::SetWindowState(TWindowState state) {
    static constexpr TShowState states[] = {TShowState::Restore, TShowState::Minimize, TShowState::Maximize};
    if (std::exchange(WindowState_, state) != state && Shown_)
        ShowWindow(Handle(), states[state]);
}

void TForm::CMTextChanged(TMessage& message) {
    if (HandleAllocated())
        SetWindowText(Handle(), Text());
    TCustomControl::CMTextChanged(message);
}

void TForm::ClickMenuItem(const TMessage& message) {
    auto* item = qobject_cast<TMenuItem*>(message.Object); // of a popup menu
    if (!item && Menu_)
        item = Menu_->FindItem(int(message.Value));
    if (item)
        item->Click();
}

void TForm::Paint() {
    OnPaint(this);
}

void TForm::WndProc(TMessage& message) {
    switch (message.Msg) {
    case WM_ACTIVATE:
        return WMActivate(message);
    case WM_ACTIVATEAPP:
        return WMActivateApp(message);
    case WM_NCACTIVATE:
        if (!std::exchange(SkipNextNCActivate, false))
            LooksActive_ = message.Flag;
        message.Result = 1;
        return;
    case WM_CLOSE:
        if (IsWindowEnabled(Handle())) // else a dialog must be answered first
            Close();
        return;
    case WM_COMMAND:
        return ClickMenuItem(message);
    case WM_GETMINMAXINFO: {
        const TSizeConstraints& limits = *Constraints();
        message.Position->Bounds = {limits.MinWidth, limits.MinHeight, limits.MaxWidth, limits.MaxHeight};
        return;
    }
    case WM_SIZE: {
        static constexpr TWindowState states[] = {wsNormal, wsMinimized, wsMaximized};
        if (Shown_) // else it is the state in which the form will show
            WindowState_ = states[message.Value];
        break;
    }
    }
    TCustomControl::WndProc(message);
}

void TForm::SetParent(TWinControl* parent) {
    const QPointer<TForm> self = this;
    const QPointer<TWinControl> target = parent;
    const auto areThere = [&] { return self && (target || !parent); };
    if (parent && !Parent())
        LeaveControls(); // from now on the outer form decides which control has the focus
    if (areThere() && parent)
        ChangeActiveControl(nullptr);
    if (areThere())
        TCustomControl::SetParent(parent);
    if (self && !Parent() && Shown_)
        HandleNeeded();
}

// Showing

void TForm::SetVisible(bool visible) {
    if (IsLoading())
        ShowWhenRead_ = visible;
    else
        TCustomControl::SetVisible(visible);
}

static TRect WorkAreaAround(const TRect& window) {
    return MonitorFromPoint({(window.Left + window.Right) / 2, (window.Top + window.Bottom) / 2}).WorkArea;
}

// Places the form on the monitor of its owner, or of the window from which it is opened. A sizeable form is
// made no larger than the monitor. When the form is shown again it stays where it is, but a dialog follows
// its owner to another monitor.
void TForm::PlaceOnScreen() {
    const bool again = std::exchange(Placed_, true);
    if (Position_ == poDesigned || (again && !Modal_))
        return;
    const TForm* model = Position_ == poOwnerFormCenter ? qobject_cast<TForm*>(Owner()) : nullptr;
    if (!model && (Position_ == poMainFormCenter || Position_ == poOwnerFormCenter))
        model = Application().MainForm(); // as for forms that the application owns
    if (model == this)
        model = nullptr;
    const HWND opener = LastActiveWindow();
    const TRect area = model                ? WorkAreaAround(model->BoundsRect())
                       : opener != NoWindow ? WorkAreaAround(GetWindowRect(opener))
                                            : Screen().WorkAreaRect();
    if (again && WorkAreaAround(BoundsRect()) == area)
        return;
    const bool sizeable = BorderStyle_ == bsSizeable || BorderStyle_ == bsSizeToolWin;
    const int width = sizeable ? std::min(Width(), area.Width()) : Width();
    const int height = sizeable ? std::min(Height(), area.Height()) : Height();
    if (Position_ == poDefaultSizeOnly)
        return SetBounds(Left(), Top(), width, height);
    const TRect around = model ? model->BoundsRect() : area;
    TPoint corner = area.TopLeft();
    if (Position_ != poDefault && Position_ != poDefaultPosOnly)
        corner = {around.Left + (around.Width() - width) / 2, around.Top + (around.Height() - height) / 2};
    SetBounds(std::max(std::min(corner.X, area.Right - width), area.Left),
              std::max(std::min(corner.Y, area.Bottom - height), area.Top), width, height);
}

void TForm::CMVisibleChanged(TMessage& message) {
    const bool visible = Visible();
    const DestroyGuard guard(this);
    if (visible && !Modal_)
        ModalResult = mrNone; // of the last ShowModal
    if (visible && !Parent()) {
        HandleNeeded();
        if (!guard.Fired())
            TellShowing();
        if (!guard.Fired())
            PlaceOnScreen();
    }
    if (guard.Fired())
        return;
    DespiteErrors([&] { visible ? DoShow() : DoHide(); }); // the window follows even if that raises
    if (guard.Fired() || Visible() != visible)
        return;
    Shown_ = visible;
    const TShowState states[] = {OpensInactive ? TShowState::ShowNoActivate : TShowState::Restore,
                                 TShowState::Minimize, TShowState::Maximize};
    if (Parent())
        TCustomControl::CMVisibleChanged(message);
    else if (HandleAllocated())
        ShowWindow(Handle(), visible ? states[WindowState_] : TShowState::Hide);
    if (!visible && !guard.Fired())
        Perform(CM_FOCUSCHANGED); // none of its controls will be used any more
}

void TForm::DoShow() {
    OnShow(this);
}

void TForm::DoHide() {
    OnHide(this);
}

// Closing

bool TForm::CloseQuery() {
    bool canClose = true;
    OnCloseQuery(this, canClose);
    return canClose;
}

void TForm::DoClose(TCloseAction& action) {
    OnClose(this, action);
}

void TForm::Release() {
    ReleaseLater(this);
}

void TForm::Close() {
    if (Modal_) {
        ModalResult = mrCancel;
        return;
    }
    const DestroyGuard guard(this);
    if (!CloseQuery() || guard.Fired())
        return;
    const bool isMain = Application().MainForm() == this;
    isMain ? SaveInputOfForms() : void(Perform(CM_FORMCLOSING));
    if (guard.Fired())
        return;
    TCloseAction action = caHide;
    DoClose(action);
    if (guard.Fired() || action == caNone)
        return;
    if (isMain)
        InAnyCase([this] { Hide(); }, PostQuit);
    else if (action == caMinimize)
        SetWindowState(wsMinimized);
    else if (action == caFree)
        Release();
    else
        Hide();
}
