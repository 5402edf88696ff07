#pragma once

#include "Timers.h"
#include "cxDropDownWindow.h"

class TcxCustomCalendar;

// Seven months to choose from while the mouse is held. They move on while it is above or below them.
class TMonthListBox : public TcxCustomPopupWindow {
    Q_OBJECT

public:
    static constexpr int ItemCount = 7;

    using TcxCustomPopupWindow::Create;
    virtual void Create(TcxCustomCalendar* calendar);
    void Open(); // over the calendar's month

protected:
    void Destroy() override;

    TPoint FindPlacement() const override { return Place_; }
    void AfterShow() override;
    void AfterClose() override;
    void Paint() override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

private:
    TRect ItemRect(int index) const;
    void SetItemIndex(int index);
    void ScrollBeyond(int distance, int direction);
    void Scroll();

    TcxCustomCalendar* Calendar_ = nullptr;
    Owned<TTimer> ScrollTimer_;
    TPoint Place_;
    int TopMonth_ = 0; // by MonthNumberOf
    int ItemHeight_ = 0;
    int ItemIndex_ = -1;
    int ScrollDirection_ = 0;
};
