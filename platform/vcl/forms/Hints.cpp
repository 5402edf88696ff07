#include "Hints.h"

#include "Application.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "TextLayout.h"

namespace {
constexpr int Delay = 500; // after which a pointer rests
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
    SetText(hint);
    const TRect& area = MonitorFromPoint(screenRect.TopLeft()).Bounds;
    const int width = screenRect.Width();
    const int height = screenRect.Height() + 4;
    SetBounds(std::max(std::min(screenRect.Left, area.Right - width), area.Left),
              std::max(std::min(screenRect.Top, area.Bottom - height), area.Top), width, height);
    Show();
    Invalidate();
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

// The pointer

namespace {

TControl* Hinted(TControl* control) {
    while (control && !(control->ShowHint() && !control->Hint.isEmpty()))
        control = control->Parent();
    return control;
}

} // namespace

void THints::PointerMoved(TControl* control) {
    TControl* hinted = Hinted(control);
    if (hinted == Control_ && Window_ && Window_->Visible())
        return;
    Cancel();
    Control_ = hinted;
    if (hinted)
        Timer_ = SetTimer(NoWindow, 0, Delay, [this] { Show(); });
}

void THints::Cancel() {
    KillTimer(NoWindow, std::exchange(Timer_, 0));
    Control_ = nullptr;
    if (Window_)
        Window_->Hide();
}

void THints::Close() {
    Cancel();
    Window_.reset();
}

void THints::Show() {
    KillTimer(NoWindow, std::exchange(Timer_, 0));
    if (!Control_)
        return;
    const TPoint pointer = GetCursorPos();
    TMessage question{.Msg = CM_HINTSHOW,
                      .Point = Control_->ScreenToClient(pointer),
                      .Text = Control_->Hint.section('|', 0, 0)}; // the rest is for a status bar
    if (Control_->Perform(question) != 0 || !Control_ || question.Text.isEmpty())
        return;
    if (!Window_)
        Window_.reset(Application().HintWindowClass.New(nullptr));
    const TRect rect = Window_->CalcHintRect(MonitorFromPoint(pointer).Bounds.Width() / 2, question.Text);
    Window_->ActivateHint(rect.Moved(pointer.X, pointer.Y + PointerHeight), question.Text);
}
