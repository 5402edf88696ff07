#include "Labels.h"

#include "Captions.h"
#include "Guards.h"

TLabel::TLabel() {
    SetControlStyle(ControlStyle() | csOpaque);
}

void TLabel::Create(TComponent* owner) {
    TGraphicControl::Create(owner);
    SetAutoSize(true);
}

void TLabel::Notification(TComponent* component, TOperation operation) {
    TGraphicControl::Notification(component, operation);
    if (operation == TOperation::Remove && component == FocusControl_)
        FocusControl_ = nullptr;
}

void TLabel::SetFocusControl(TWinControl* control) {
    if (control)
        FreeNotification(control);
    FocusControl_ = control;
}

void TLabel::SetAlignment(TAlignment alignment) {
    Alignment_ = alignment;
    Invalidate();
}

void TLabel::SetLayout(TTextLayout layout) {
    Layout_ = layout;
    Invalidate();
}

void TLabel::SetShowAccelChar(bool show) {
    ShowAccelChar_ = show;
    AdjustSize();
    Invalidate();
}

void TLabel::SetTransparent(bool transparent) {
    SetControlStyle(ControlStyle().setFlag(csOpaque, !transparent));
    Invalidate();
}

void TLabel::SetWordWrap(bool wrap) {
    WordWrap_ = wrap;
    AdjustSize();
    Invalidate();
}

void TLabel::CMTextChanged(TMessage& message) {
    TGraphicControl::CMTextChanged(message);
    AdjustSize();
    Invalidate();
}

void TLabel::CMFontChanged(TMessage& message) {
    TGraphicControl::CMFontChanged(message);
    AdjustSize();
}

void TLabel::CMDialogChar(TMessage& message) {
    if (!FocusControl_ || !Enabled() || !ShowAccelChar_ || !IsAccelerator(message.Char, Caption()) ||
        !FocusControl_->CanFocus())
        return;
    message.Result = 1;
    FocusControl_->TakeFocus(TFocusReason::Key);
}

quint32 TLabel::TextFlags() const {
    return TextDirection().Flags(Alignment_) | DT_EXPANDTABS | (WordWrap_ ? quint32(DT_WORDBREAK) : 0) |
           (ShowAccelChar_ ? 0 : quint32(DT_NOPREFIX));
}

bool TLabel::CanAutoSize(int& width, int& height) {
    TRect rect{0, 0, WordWrap_ ? width : 0, 0};
    const bool empty = Caption().isEmpty(); // still a line high
    DrawText(Canvas(), empty ? QStringLiteral(" ") : Caption(), rect, TextFlags() | DT_CALCRECT);
    if (!WordWrap_ || width == 0)
        width = empty ? 0 : rect.Width();
    height = rect.Height();
    return true;
}

void TLabel::Resize() {
    const auto fitHeight = [this] {
        if (WordWrap_)
            AdjustSize();
    };
    WhileAlive(
        this, [this] { TGraphicControl::Resize(); }, fitHeight);
}

void TLabel::Paint() {
    TRect rect = ClientRect();
    if (!Transparent())
        Canvas().FillRect(rect);
    if (Layout_ != tlTop) {
        TRect measured = rect;
        DrawText(Canvas(), Caption(), measured, TextFlags() | DT_CALCRECT);
        const int room = rect.Height() - measured.Height();
        rect.Top += Layout_ == tlBottom ? room : room / 2;
    }
    DrawCaption(Canvas(), Caption(), rect, TextFlags(), Enabled());
}
