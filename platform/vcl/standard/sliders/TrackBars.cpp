#include "TrackBars.h"

#include "Edges.h"
#include "ScrollBars.h"

namespace {
constexpr int Margin = 8; // left and right of the thumb's way
constexpr int ThumbTop = 2;
constexpr int ThumbWidth = 11;
constexpr int ThumbHeight = 20; // its lower end is a tip
constexpr int ChannelHeight = 4;
constexpr int MarkTop = ThumbTop + ThumbHeight + 2;
constexpr int MarkHeight = 3;
constexpr int MinMarkDistance = 3; // closer ones would run together
} // namespace

void TTrackBar::Create(TComponent* owner) {
    TInputControl::Create(owner);
    SetBounds(0, 0, 150, 45);
    SetTabStop(true);
}

void TTrackBar::SetRange(int min, int max) {
    if (min == Min_ && max == Max_)
        return;
    Min_ = min;
    Max_ = max;
    Invalidate();
    SetPosition(Position_);
}

void TTrackBar::SetMin(int min) {
    SetRange(min, std::max(min, Max_));
}

void TTrackBar::SetMax(int max) {
    SetRange(std::min(Min_, max), max);
}

void TTrackBar::SetPosition(int position) {
    position = std::clamp(position, Min_, Max_);
    if (position == Position_)
        return;
    Position_ = position;
    Invalidate();
    Changed();
}

void TTrackBar::SetFrequency(int frequency) {
    Frequency_ = frequency;
    Invalidate();
}

void TTrackBar::Changed() {
    OnChange(this);
}

// Keys and mouse

void TTrackBar::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS;
}

void TTrackBar::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TInputControl::KeyDown(key, shift);
    if (const auto code = ScrollCodeOf(key); code && !guard.Fired())
        Scroll(*code);
}

void TTrackBar::Scroll(TScrollCode code) {
    SetPosition(ScrolledPosition({Min_, Max_}, Position_, {LineSize, PageSize}, code, 0));
}

void TTrackBar::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TInputControl::MouseDown(button, shift, x, y);
    if (guard.Fired() || button != mbLeft || !ControlState().testFlag(csLButtonDown))
        return;
    const TRect thumb = ThumbRect(Position_);
    if (x < thumb.Left)
        return Scroll(scPageUp);
    if (x >= thumb.Right)
        return Scroll(scPageDown);
    Dragging_ = true;
    Grip_ = x - thumb.Left;
}

void TTrackBar::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    if (Dragging_)
        SetPosition(PositionAt(x - Grip_));
    if (!guard.Fired())
        TInputControl::MouseMove(shift, x, y);
}

void TTrackBar::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    Dragging_ = false;
    TInputControl::MouseUp(button, shift, x, y);
}

void TTrackBar::WMCaptureChanged(TMessage& message) {
    Dragging_ = false;
    TInputControl::WMCaptureChanged(message);
}

void TTrackBar::WMSetFocus(TMessage& message) {
    Invalidate();
    TInputControl::WMSetFocus(message);
}

void TTrackBar::WMKillFocus(TMessage& message) {
    Invalidate();
    TInputControl::WMKillFocus(message);
}

// Painting

int TTrackBar::Travel() const {
    return std::max(ClientWidth() - 2 * Margin - ThumbWidth, 0);
}

TRect TTrackBar::ThumbRect(int position) const {
    const qint64 way = Range() == 0 ? 0 : ((qint64(position) - Min_) * Travel() + Range() / 2) / Range();
    return TRect::Bounds(Margin + int(way), ThumbTop, ThumbWidth, ThumbHeight);
}

int TTrackBar::PositionAt(int thumbLeft) const {
    if (Travel() == 0)
        return Position_;
    const int way = std::clamp(thumbLeft - Margin, 0, Travel());
    return int(Min_ + (qint64(way) * Range() + Travel() / 2) / Travel());
}

void TTrackBar::Paint() {
    TRect channel{Margin, ThumbTop + ThumbHeight / 2 - ChannelHeight, ClientWidth() - Margin, 0};
    channel.Bottom = channel.Top + ChannelHeight;
    DrawEdge(Canvas(), channel, EDGE_SUNKEN, BF_RECT);
    PaintMarks();
    PaintThumb();
    if (Focused())
        Canvas().DrawFocusRect(ClientRect());
}

void TTrackBar::PaintMarks() {
    TCanvas& canvas = Canvas();
    canvas.Brush.SetColor(Enabled() ? clBtnText : clBtnShadow);
    const auto mark = [&](int position, int height) {
        const int x = ThumbRect(position).Left + ThumbWidth / 2;
        canvas.FillRect(TRect::Bounds(x, MarkTop, 1, height));
    };
    mark(Min_, MarkHeight + 1);
    mark(Max_, MarkHeight + 1);
    if (Frequency_ <= 0 || qint64(Travel()) * Frequency_ < MinMarkDistance * Range())
        return;
    for (qint64 position = qint64(Min_) + Frequency_; position < Max_; position += Frequency_)
        mark(int(position), MarkHeight);
}

// A box that ends in a tip, lit from the upper left.
void TTrackBar::PaintThumb() {
    TCanvas& canvas = Canvas();
    const TRect thumb = ThumbRect(Position_);
    constexpr int Half = ThumbWidth / 2;
    const int left = thumb.Left;
    const int right = thumb.Right - 1;
    const int top = thumb.Top;
    const int shoulder = thumb.Bottom - 1 - Half;
    const int tip = thumb.Bottom - 1;
    const int middle = left + Half;

    canvas.Pen.Color = clBtnFace;
    canvas.Brush.SetColor(clBtnFace);
    canvas.Polygon({{left, top}, {right, top}, {right, shoulder}, {middle, tip}, {left, shoulder}});
    canvas.Pen.Color = clBtnShadow;
    canvas.Polyline({{right - 1, top + 1}, {right - 1, shoulder}, {middle, tip - 1}, {middle - 1, tip - 1}});
    canvas.Pen.Color = clBtnHighlight;
    canvas.Polyline({{right, top}, {left, top}, {left, shoulder}, {middle, tip}});
    canvas.Pen.Color = cl3DDkShadow;
    canvas.Polyline({{right, top}, {right, shoulder}, {middle, tip}, {middle - 1, tip + 1}});
}
