#pragma once

#include "TrackBars.h"

namespace cxTrackBar {
Q_NAMESPACE

enum TcxTrackBarThumbStep {
    cxtsNormal,
    cxtsJump
}; // what a press beside the thumb does: a page, or all the way
Q_ENUM_NS(TcxTrackBarThumbStep)
} // namespace cxTrackBar
using namespace cxTrackBar;

class TcxTrackBar;

class TcxTrackBarProperties : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int Frequency READ Frequency WRITE SetFrequency)
    Q_PROPERTY(int Max READ Max WRITE SetMax)
    Q_PROPERTY(int Min READ Min WRITE SetMin)
    Q_PROPERTY(cxTrackBar::TcxTrackBarThumbStep ThumbStep MEMBER ThumbStep)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    using TPersistent::Create;
    void Create(TcxTrackBar* trackBar) { TrackBar_ = trackBar; }

    int Frequency() const;
    void SetFrequency(int frequency); // of the marks; less than 0 counts as 0
    int Max() const;
    void SetMax(int max); // ignored unless it is above Min
    int Min() const;
    void SetMin(int min); // moves Max when it is below
    TcxTrackBarThumbStep ThumbStep = cxtsNormal;

    TNotifyEvent OnChange;

private:
    TcxTrackBar* TrackBar_ = nullptr;
};

// A slider whose position code may set beyond its ends.
class TcxTrackBar : public TTrackBar {
    Q_OBJECT
    Q_PROPERTY(TcxTrackBarProperties* Properties READ Properties)

public:
    Q_INVOKABLE TcxTrackBar() = default;
    void Create(TComponent* owner) override;

    TcxTrackBarProperties* Properties() const { return Properties_.get(); }
    int Position() const { return Position_; }
    void SetPosition(int position);
    void SetRange(int min, int max);

protected:
    void Changed() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;

private:
    Owned<TcxTrackBarProperties> Properties_;
    int Position_ = 0;
    bool Placing_ = false; // the thumb is, by code
};
