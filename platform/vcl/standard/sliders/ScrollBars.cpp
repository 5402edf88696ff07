#include "ScrollBars.h"

#include "Input.h"
#include "Metrics.h"

std::optional<TScrollCode> ScrollCodeOf(int key) {
    switch (key) {
    case VK_LEFT:
    case VK_UP:
        return scLineUp;
    case VK_RIGHT:
    case VK_DOWN:
        return scLineDown;
    case VK_PRIOR:
        return scPageUp;
    case VK_NEXT:
        return scPageDown;
    case VK_HOME:
        return scTop;
    case VK_END:
        return scBottom;
    default:
        return std::nullopt;
    }
}

TScrollBar::TScrollBar() {
    SetControlStyle(csCaptureMouse | csOpaque);
    Body_.OnInvalidate = [this] { Invalidate(); };
    Body_.OnScroll = [this](TScrollCode code, int position) { HandleScroll(code, position); };
}

void TScrollBar::Create(TComponent* owner) {
    TInputControl::Create(owner);
    SetBounds(0, 0, 121, Metrics().ScrollBarSize);
    SetTabStop(true);
}

void TScrollBar::SetKind(TScrollBarKind kind) {
    if (kind == Kind())
        return;
    Body_.Kind = kind;
    if (!IsLoading())
        SetBounds(Left(), Top(), Height(), Width());
    Invalidate();
}

void TScrollBar::SetMin(int min) {
    SetParams(Position(), {min, std::max(min, Max()), PageSize()});
}

void TScrollBar::SetMax(int max) {
    SetParams(Position(), {std::min(Min(), max), max, PageSize()});
}

void TScrollBar::SetPageSize(int pageSize) {
    SetParams(Position(), {Min(), Max(), pageSize});
}

void TScrollBar::SetPosition(int position) {
    SetParams(position, Body_.Range);
}

void TScrollBar::SetParams(int position, const TScrollRange& range) {
    position = std::clamp(position, range.Min, range.LastPosition());
    if (position == Position() && range == Body_.Range)
        return;
    Body_.Range = range;
    Invalidate();
    if (std::exchange(Body_.Position, position) != position)
        Change();
}

void TScrollBar::Change() {
    OnChange(this);
}

void TScrollBar::Scroll(TScrollCode code, int& position) {
    OnScroll(this, code, position);
}

void TScrollBar::HandleScroll(TScrollCode code, int trackPosition) {
    int position = ScrolledPosition(Body_.Range, Position(), {SmallChange, LargeChange}, code, trackPosition);
    const DestroyGuard guard(this);
    Scroll(code, position);
    if (!guard.Fired())
        SetPosition(position);
}

// Without a tab stop it leaves the focus where it is, as a bar beside a text does.
void TScrollBar::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    if (TabStop())
        TInputControl::MouseDown(button, shift, x, y);
    else
        TCustomControl::MouseDown(button, shift, x, y);
    if (guard.Fired() || button != mbLeft || !ControlState().testFlag(csLButtonDown))
        return;
    Body_.Rect = ClientRect();
    Body_.Press({x, y});
}

void TScrollBar::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    Body_.MoveTo({x, y});
    if (!guard.Fired())
        TInputControl::MouseMove(shift, x, y);
}

void TScrollBar::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    if (button == mbLeft)
        Body_.Release();
    if (!guard.Fired())
        TInputControl::MouseUp(button, shift, x, y);
}

void TScrollBar::WMCaptureChanged(TMessage& message) {
    const DestroyGuard guard(this);
    Body_.Release();
    if (!guard.Fired())
        TInputControl::WMCaptureChanged(message);
}

void TScrollBar::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS;
}

void TScrollBar::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TInputControl::KeyDown(key, shift);
    if (const auto code = ScrollCodeOf(key); code && !guard.Fired())
        HandleScroll(*code, 0);
}

void TScrollBar::CMEnabledChanged(TMessage& message) {
    Body_.Enabled = Enabled();
    TInputControl::CMEnabledChanged(message);
}

void TScrollBar::Paint() {
    Body_.Rect = ClientRect();
    Body_.Paint(Canvas());
}
