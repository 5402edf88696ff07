#pragma once

#include "Timers.h"
#include "cxButtons.h"
#include "cxCalendarLayout.h"
#include "cxMonthList.h"

// A drawn calendar that shows a month, with a day that is selected by mouse or keys. A click on the name of
// the month opens a list of months.
class TcxCustomCalendar : public TcxControl {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;

    TDateButtons DateButtons() const { return Layout_.Buttons; }
    void SetDateButtons(TDateButtons buttons);
    bool Flat() const { return Layout_.Flat; }
    void SetFlat(bool flat);
    const TcxCalendarLayout& Layout() const { return Layout_; }
    TcxButton* Button(TDateButton button) const { return button == btnToday ? TodayButton_ : ClearButton_; }

    TDateTime FirstDate() const { return Dates_.FirstDate(); }       // of the month that is shown
    void SetFirstDate(TDateTime date);                               // any of the month
    TDateTime SelectedDate() const { return Dates_.SelectedDate(); } // NullDate: none, then today is marked
    void SetSelectedDate(TDateTime date);
    void StepMonth(int months);
    TDateTime DateAtPos(TPoint point) const; // or NullDate

    virtual void HidePopup(); // the list of months, and what the calendar drops down in
    void RecalculateLayout();

    TNotifyEvent OnDateChosen;

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    bool IsMonthListShown() const;
    bool IsScrolling() const { return ScrollTimer_->Enabled(); }
    void SelectInPlace(TDateTime date);
    TPoint PointedAt(TPoint mouse) const; // where it was pressed, as long as it only trembles

    void Paint() override;
    bool CanResize(int& width, int& height) override;
    void AfterFontChange() override;
    void KeyDown(int& key, TShiftState shift) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void PointerLeft(TControl* control) override;

private:
    TcxButton* AddButton(TDateButton button, const QString& caption);
    void ChooseByButton(TDateButton button);
    int MonthsOfArrowAt(TPoint point) const; // 0: there is no arrow
    void RepeatStep();
    void SetCaptionHot(bool hot);

    void PaintHeader(TcxCanvas& canvas) const;
    void PaintDayNames(TcxCanvas& canvas) const;
    void PaintDay(TcxCanvas& canvas, const TRect& cell, TDateTime date) const;

    TcxCalendarDates Dates_;
    TcxCalendarLayout Layout_;
    bool CaptionHot_ = false;
    TcxButton* TodayButton_ = nullptr; // both are children
    TcxButton* ClearButton_ = nullptr;
    Owned<TTimer> ScrollTimer_; // while an arrow is held
    Owned<TMonthListBox> MonthList_;
};

QString MonthAndYear(TDateTime date);
