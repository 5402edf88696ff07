#pragma once

#include "InputControls.h"
#include "ScrollBarBody.h"

// A slider.
class TTrackBar : public TInputControl {
    Q_OBJECT
    Q_PROPERTY(int Min READ Min WRITE SetMin)
    Q_PROPERTY(int Max READ Max WRITE SetMax)
    Q_PROPERTY(int Frequency READ Frequency WRITE SetFrequency)
    Q_PROPERTY(int LineSize MEMBER LineSize)
    Q_PROPERTY(int PageSize MEMBER PageSize)
    Q_PROPERTY(int Position READ Position WRITE SetPosition)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    Q_INVOKABLE TTrackBar() = default;
    void Create(TComponent* owner) override;

    int Min() const { return Min_; }
    void SetMin(int min); // moves Max when it is below
    int Max() const { return Max_; }
    void SetMax(int max); // moves Min when it is above
    int Position() const { return Position_; }
    void SetPosition(int position);              // kept within Min and Max
    int Frequency() const { return Frequency_; } // of the marks
    void SetFrequency(int frequency);
    int LineSize = 1;
    int PageSize = 2;

    TNotifyEvent OnChange; // for each new value, also from code

protected:
    virtual void Changed();
    TRect ThumbRect(int position) const;
    int PositionAt(int thumbLeft) const; // the nearest one
    void Paint() override;
    void KeyDown(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void WMCaptureChanged(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;

private:
    void SetRange(int min, int max);
    qint64 Range() const { return qint64(Max_) - Min_; }
    void Scroll(TScrollCode code);
    int Travel() const; // how far the thumb can go, in pixels
    void PaintMarks();
    void PaintThumb();

    int Min_ = 0;
    int Max_ = 10;
    int Position_ = 0;
    int Frequency_ = 1;
    bool Dragging_ = false;
    int Grip_ = 0; // where the thumb was taken
};
