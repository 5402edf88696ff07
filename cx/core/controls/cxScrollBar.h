#pragma once

#include "ScrollBars.h"
#include "Timers.h"
#include "WinControls.h"
#include "cxLookAndFeels.h"
#include "cxScrollBarLayout.h"

// A scroll bar that its look-and-feel draws. The last position is Max, whatever the page.
class TcxScrollBar : public TCustomControl {
    Q_OBJECT
    Q_PROPERTY(ScrollBars::TScrollBarKind Kind READ Kind WRITE SetKind)
    Q_PROPERTY(int LargeChange MEMBER LargeChange)
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(int Max READ Max WRITE SetMax)
    Q_PROPERTY(int Min READ Min WRITE SetMin)
    Q_PROPERTY(int PageSize READ PageSize WRITE SetPageSize)
    Q_PROPERTY(int Position READ Position WRITE SetPosition)
    Q_PROPERTY(int SmallChange MEMBER SmallChange)
    Q_PROPERTY(bool UnlimitedTracking MEMBER UnlimitedTracking)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)
    Q_PROPERTY(TScrollEvent OnScroll MEMBER OnScroll)

public:
    Q_INVOKABLE TcxScrollBar();
    void Create(TComponent* owner) override;
    void Loaded() override;

    TScrollBarKind Kind() const { return Layout_.Kind; }
    void SetKind(TScrollBarKind kind);
    int Min() const { return Layout_.Min; }
    void SetMin(int min) { SetRangeAndPosition(min, Max(), Position_, PageSize()); }
    int Max() const { return Layout_.Max; }
    void SetMax(int max) { SetRangeAndPosition(Min(), max, Position_, PageSize()); }
    int PageSize() const { return Layout_.PageSize; }
    void SetPageSize(int pageSize) { SetRangeAndPosition(Min(), Max(), Position_, pageSize); }
    int Position() const { return Position_; }
    void SetPosition(int position) { SetRangeAndPosition(Min(), Max(), position, PageSize()); }
    // Raises "Scrollbar property out of range" and changes nothing. A new position enables the bar. While a
    // form is read, its limits may come one by one.
    void SetRangeAndPosition(int min, int max, int position, int pageSize, bool redraw = true);

    TcxLookAndFeel* LookAndFeel() const { return LookAndFeel_.get(); }
    void SetLookAndFeel(const TcxLookAndFeel* lookAndFeel) { LookAndFeel_->Assign(lookAndFeel); }

    int SmallChange = 1;
    int LargeChange = 1;
    bool UnlimitedTracking = false; // the thumb follows however far the mouse goes

    TNotifyEvent OnChange;
    TScrollEvent OnScroll;

    void SetBounds(int left, int top, int width, int height) override;

protected:
    void Destroy() override;

    virtual void Change();
    virtual void DoScroll(TScrollCode code, int& position);
    virtual void HotEnter();
    virtual void HotLeave();

    void Paint() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void CMEnabledChanged(TMessage& message) override;
    void CMVisibleChanged(TMessage& message) override;
    void CMMouseEnter(TMessage& message) override;
    void CMMouseLeave(TMessage& message) override;
    void WMEraseBkgnd(TMessage& message) override;
    void WMCancelMode(TMessage& message) override;
    void WMCaptureChanged(TMessage& message) override;

private:
    void Scroll(TScrollCode code);
    void ScrollByPart(TcxScrollPart part);
    void RepeatTimerTick();
    void DragThumb(TPoint point);
    void EndTracking();
    void SetHotPart(TcxScrollPart part);
    bool ShowsHotPart() const;
    bool PagingOrStepping() const { return PressedPart_ != spNone && PressedPart_ != spThumb; }
    TcxScrollPart PartAt(TPoint point) const { return Layout_.PartAt(point, Thumb_); }
    TcxButtonState PartState(TcxScrollPart part) const;
    void LookChanged();
    int MinThumbLength();
    void PlaceParts();

    Owned<TcxLookAndFeel> LookAndFeel_;
    std::unique_ptr<TdxThemeChangedNotificator> ThemeNotifier_;
    Owned<TTimer> RepeatTimer_;
    std::unique_ptr<TcxCanvas> DrawCanvas_;
    TcxScrollBarLayout Layout_;
    TcxScrollBarLayout::TThumb Thumb_;
    int Position_ = 0;

    TcxScrollPart PressedPart_ = spNone;
    TcxScrollPart HotPart_ = spNone;
    bool ThumbDragged_ = false; // the thumb stands where the mouse took it, not where the position says
    TPoint ThumbPressPoint_;
    TcxScrollBarLayout::TThumb PressedThumb_;
    int PressedPosition_ = 0;
};

TSize GetSystemScrollBarSize(); // width of a vertical bar, height of a horizontal one
