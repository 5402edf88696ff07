#include "cxTrackBar.h"

int TcxTrackBarProperties::Frequency() const {
    return TrackBar_->Frequency();
}

void TcxTrackBarProperties::SetFrequency(int frequency) {
    TrackBar_->SetFrequency(std::max(frequency, 0));
}

int TcxTrackBarProperties::Max() const {
    return TrackBar_->Max();
}

void TcxTrackBarProperties::SetMax(int max) {
    if (max > Min())
        TrackBar_->SetRange(Min(), max);
}

int TcxTrackBarProperties::Min() const {
    return TrackBar_->Min();
}

void TcxTrackBarProperties::SetMin(int min) {
    TrackBar_->SetRange(min, std::max(min, Max()));
}

void TcxTrackBar::Create(TComponent* owner) {
    Properties_ = NewOwned<TcxTrackBarProperties>(this);
    TTrackBar::Create(owner);
}

void TcxTrackBar::SetRange(int min, int max) {
    Placing_ = true;
    SetMin(min);
    SetMax(max);
    TTrackBar::SetPosition(Position_);
    Placing_ = false;
}

void TcxTrackBar::SetPosition(int position) {
    if (position == Position_)
        return;
    Position_ = position;
    SetRange(Min(), Max());
    Properties_->OnChange(this);
}

// The user has moved the thumb.
void TcxTrackBar::Changed() {
    if (Placing_)
        return;
    Position_ = TTrackBar::Position();
    Properties_->OnChange(this);
}

void TcxTrackBar::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    const TRect thumb = ThumbRect(TTrackBar::Position());
    if (button == mbLeft && Properties_->ThumbStep == cxtsJump && (x < thumb.Left || x >= thumb.Right))
        TTrackBar::SetPosition(PositionAt(x - thumb.Width() / 2));
    if (!guard.Fired())
        TTrackBar::MouseDown(button, shift, x, y);
}
