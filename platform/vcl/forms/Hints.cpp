#include "Hints.h"

#include "Application.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "TextLayout.h"

namespace {
constexpr int Delay = 500; // milliseconds without a move
constexpr int PointerHeight = 20;
constexpr int TextInset = 2;
constexpr quint32 TextFlags = DT_WORDBREAK | DT_NOPREFIX;
} // namespace

THintWindow::THintWindow() {
    StartHidden();
}

void THintWindow::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(Application().HintColor);
}

void THintWindow::CreateParams(TWindowParams& params) {
    TCustomControl::CreateParams(params);
    params.StayOnTop = true;
    params.NoActivate = true;
    params.MouseTransparent = true;
}

TRect THintWindow::CalcHintRect(int maxWidth, const QString& hint) {
    TRect rect{0, 0, maxWidth, 0};
    DrawText(Canvas(), hint, rect, TextFlags | DT_CALCRECT);
    return {0, 0, rect.Right + 6, rect.Bottom + 2};
}

void THintWindow::ActivateHint(const TRect& screenRect, const QString& hint) {
    if (!ApplicationActive())
        return; // it would lie over the program that the user works with
    SetText(hint);
    const TRect& area = MonitorFromPoint(screenRect.TopLeft()).Bounds;
    const int width = screenRect.Width();
    const int height = screenRect.Height() + 4;
    SetBounds(std::max(std::min(screenRect.Left, area.Right - width), area.Left),
              std::max(std::min(screenRect.Top, area.Bottom - height), area.Top), width, height);
    Show();
    Invalidate();
}

void THintWindow::WndProc(TMessage& message) {
    if (message.Msg == WM_ACTIVATEAPP && !message.Flag)
        Hide();
    TCustomControl::WndProc(message);
}

void THintWindow::WMNCCalcSize(TMessage& message) {
    *message.Insets = {1, 1, 1, 1};
}

void THintWindow::WMNCPaint(TMessage& message) {
    TCanvas canvas(*message.Context);
    canvas.Brush.SetColor(clWindowFrame);
    canvas.FrameRect(TRect::Bounds(0, 0, Width(), Height()));
}

void THintWindow::Paint() {
    TRect rect = ClientRect();
    rect.Left += TextInset;
    rect.Top += TextInset;
    Canvas().Brush.SetStyle(bsClear);
    DrawText(Canvas(), Text(), rect, TextFlags);
}

// Beside the pointer

void TPointerHint::ShowSoon(std::function<QString()> text) {
    Cancel();
    Timer_ = SetTimer(NoWindow, 0, Delay, [this, text = std::move(text)] { ShowNow(text()); });
}

void TPointerHint::Cancel() {
    KillTimer(NoWindow, std::exchange(Timer_, 0));
    if (Window_)
        Window_->Hide();
}

void TPointerHint::Close() {
    Cancel();
    Window_.reset();
}

void TPointerHint::ShowNow(const QString& text) {
    Cancel();
    if (text.isEmpty())
        return;
    if (!Window_)
        Window_.reset(Application().HintWindowClass.New(nullptr));
    const TPoint pointer = GetCursorPos();
    const TRect rect = Window_->CalcHintRect(MonitorFromPoint(pointer).Bounds.Width() / 2, text);
    Window_->ActivateHint(rect.Moved(pointer.X, pointer.Y + PointerHeight), text);
}

// Of controls

namespace {

TControl* Hinted(TControl* control) {
    while (control && !(control->ShowHint() && !control->Hint.isEmpty()))
        control = control->Parent();
    return control;
}

} // namespace

void THints::PointerMoved(TControl* control) {
    TControl* hinted = Hinted(control);
    if (hinted == Control_ && Hint_.IsShown())
        return;
    Cancel();
    Control_ = hinted;
    if (hinted)
        Hint_.ShowSoon([this] { return Text(); });
}

void THints::Cancel() {
    Hint_.Cancel();
    Control_ = nullptr;
}

QString THints::Text() const {
    if (!Control_)
        return {};
    TMessage question{.Msg = CM_HINTSHOW,
                      .Point = Control_->ScreenToClient(GetCursorPos()),
                      .Text = Control_->Hint.section('|', 0, 0)}; // the rest is for a status bar
    return Control_->Perform(question) == 0 && Control_ ? question.Text : QString();
}
