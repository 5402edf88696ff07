#include "cxCalendar.h"

#include "Clock.h"
#include "Guards.h"
#include "Regional.h"
#include "cxControlRoutines.h"
#include "cxEditPainting.h"
#include "cxFormatController.h"

QString MonthAndYear(TDateTime date) {
    return QStringLiteral("%1 %2")
        .arg(Regional().LoneMonthNames[DatePartOf(dpMonth, date) - 1])
        .arg(DatePartOf(dpYear, date));
}

void TcxCustomCalendar::Create(TComponent* owner) {
    static constexpr TcxResourceString today{u"Today"};
    static constexpr TcxResourceString clear{u"Clear"};
    static constexpr int repeatInterval = 200;
    TcxControl::Create(owner);
    SetControlStyle(csCaptureMouse | csOpaque);
    SetWantedKeys(wkAll | wkArrows | wkChars | wkTab);
    SetTabStop(true);
    ScrollTimer_ = NewOwned<TTimer>(nullptr);
    ScrollTimer_->SetEnabled(false);
    ScrollTimer_->SetInterval(repeatInterval);
    ScrollTimer_->OnTimer = [this](QObject*) { RepeatStep(); };
    MonthList_ = NewOwned<TMonthListBox>(this);
    TodayButton_ = AddButton(btnToday, ResolveResourceString(today));
    ClearButton_ = AddButton(btnClear, ResolveResourceString(clear));
    Dates_.Show(Date());
    Dates_.SelectInPlace(Date());
    SetDateButtons(btnClear | btnToday);
}

void TcxCustomCalendar::BeforeDestruction() {
    ScrollTimer_->SetEnabled(false);
    TcxControl::BeforeDestruction();
}

void TcxCustomCalendar::Destroy() {
    MonthList_.reset();
    ScrollTimer_.reset();
    TcxControl::Destroy();
}

TcxButton* TcxCustomCalendar::AddButton(TDateButton button, const QString& caption) {
    auto* added = New<TcxButton>(this);
    added->SetUseSystemPaint(false);
    added->SetTabStop(false);
    added->SetText(caption);
    added->SetParent(this);
    added->OnClick = [this, button](QObject*) { ChooseByButton(button); };
    return added;
}

// Settings and size

void TcxCustomCalendar::SetDateButtons(TDateButtons buttons) {
    if (std::exchange(Layout_.Buttons, buttons) != buttons)
        RecalculateLayout();
}

void TcxCustomCalendar::SetFlat(bool flat) {
    if (std::exchange(Layout_.Flat, flat) != flat)
        RecalculateLayout();
}

void TcxCustomCalendar::RecalculateLayout() {
    Dates_.FirstWeekDay = FormatControllerInstance().FirstWeekDay();
    TcxCanvas& canvas = DrawingCanvas();
    canvas.ReplaceFont(CurrentFont());
    Layout_.Digit = canvas.MeasureText(QStringLiteral("0"));
    Layout_.TextHeight = canvas.MeasureTextHeight(QStringLiteral("Wg"));
    Layout_.FontSize = CurrentFont().Size();
    Layout_.ButtonCaption = std::max(canvas.MeasureTextWidth(TodayButton_->Text()),
                                     canvas.MeasureTextWidth(ClearButton_->Text()));
    const TSize size = Layout_.Size();
    const DestroyGuard guard(this);
    SetBounds(Left(), Top(), size.Width, size.Height);
    for (const TDateButton each : {btnToday, btnClear}) {
        if (guard.Fired())
            return;
        Button(each)->SetBoundsRect(Layout_.ButtonRect(each));
        Button(each)->SetVisible(Layout_.Buttons.testFlag(each));
    }
    if (!guard.Fired())
        Invalidate();
}

bool TcxCustomCalendar::CanResize(int& width, int& height) {
    const TSize size = Layout_.Size();
    width = size.Width;
    height = size.Height;
    return true;
}

void TcxCustomCalendar::AfterFontChange() {
    if (WhileAlive(this, [this] { TcxControl::AfterFontChange(); }) && ClearButton_)
        RecalculateLayout();
}

// Dates

void TcxCustomCalendar::SetFirstDate(TDateTime date) {
    Dates_.Show(date);
    Invalidate();
}

void TcxCustomCalendar::SetSelectedDate(TDateTime date) {
    if (date == SelectedDate())
        return;
    Dates_.Select(date);
    Invalidate();
}

void TcxCustomCalendar::SelectInPlace(TDateTime date) {
    Dates_.SelectInPlace(date);
    InvalidateArea(Layout_.DaysRect());
}

void TcxCustomCalendar::StepMonth(int months) {
    if (Dates_.StepMonth(months))
        Invalidate();
}

TDateTime TcxCustomCalendar::DateAtPos(TPoint point) const {
    int row, column;
    if (!Layout_.DayAt(point, row, column))
        return NullDate;
    const TDateTime date = Dates_.FirstVisibleDate() + row * TcxCalendarDates::WeekDays + column;
    return IsCalendarDate(date) ? date : NullDate;
}

void TcxCustomCalendar::ChooseByButton(TDateButton button) {
    WhileAlive(
        this, [&] { SetSelectedDate(button == btnToday ? Date() : NullDate); }, [&] { OnDateChosen(this); },
        [&] { HidePopup(); });
}

bool TcxCustomCalendar::IsMonthListShown() const {
    return MonthList_->IsPoppedUp();
}

void TcxCustomCalendar::HidePopup() {
    ScrollTimer_->SetEnabled(false);
    MonthList_->ClosePopupWindow();
}

// Painting

void TcxCustomCalendar::Paint() {
    TcxCanvas& canvas = DrawingCanvas();
    canvas.FillColor(ClientRect(), Color());
    canvas.ReplaceFont(CurrentFont());
    PaintHeader(canvas);
    PaintDayNames(canvas);
    const TDateTime first = Dates_.FirstVisibleDate();
    for (int row = 0; row < TcxCalendarDates::WeekCount; ++row)
        for (int column = 0; column < TcxCalendarDates::WeekDays; ++column)
            PaintDay(canvas, Layout_.DayRect(row, column), first + row * TcxCalendarDates::WeekDays + column);
    if (Layout_.Buttons) {
        const TRect days = Layout_.DaysRect();
        const int top = Layout_.ButtonLineTop();
        canvas.FillColor({days.Left, top, days.Right - 1, top + 1}, clBtnShadow);
    }
}

static void PaintLine(TcxCanvas& canvas, const QString& text, const TRect& rect, quint32 alignment) {
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.PaintText(text, rect, alignment | tfVCenter | tfSingleLine);
    canvas.WrappedBrush().SetStyle(bsSolid);
}

void TcxCustomCalendar::PaintHeader(TcxCanvas& canvas) const {
    const TRect header = Layout_.HeaderRect();
    canvas.FillColor(header, clBtnFace);
    for (const bool right : {false, true}) {
        TRect arrow = Layout_.ArrowRect(right);
        arrow.Top += Flat();
        --arrow.Bottom;
        TcxUltraFlatLookAndFeelPainter::Instance().PaintArrowButton(canvas, arrow, cxbsDefault,
                                                                    right ? arRight : arLeft);
    }
    canvas.WrappedFont().SetColor(CaptionHot_ ? HotLightColor : clBtnText);
    PaintLine(canvas, MonthAndYear(FirstDate()), Layout_.CaptionRect(), tfHCenter);
    if (Flat())
        canvas.FillColor({header.Left, header.Bottom - 1, header.Right, header.Bottom}, clBtnText);
    else
        canvas.Paint3DEdgeRing(header, /*sunken*/ false, /*outer*/ false);
}

void TcxCustomCalendar::PaintDayNames(TcxCanvas& canvas) const {
    canvas.WrappedFont().SetColor(CurrentFont().Color());
    for (int column = 0; column < TcxCalendarDates::WeekDays; ++column) {
        const int day = (Dates_.FirstWeekDay + column) % TcxCalendarDates::WeekDays;
        TRect cell = Layout_.DayNameRect(column);
        cell.Right -= 3;
        PaintLine(canvas, Regional().ShortestDayNames[day], cell, tfRight);
    }
    const TRect days = Layout_.DaysRect();
    canvas.FillColor({days.Left, days.Top - 2, days.Right - 1, days.Top - 1}, clBtnShadow);
    canvas.FillColor({days.Left, days.Top - 1, days.Right - 1, days.Top}, clWindow);
}

void TcxCustomCalendar::PaintDay(TcxCanvas& canvas, const TRect& cell, TDateTime date) const {
    if (!IsCalendarDate(date))
        return;
    const bool isToday = date == Date();
    const bool selected = date == SelectedDate() || (SelectedDate() == NullDate && isToday);
    const bool ofMonth = date >= FirstDate() && date <= Dates_.LastDate();
    if (selected)
        canvas.FillColor(cell, clHighlight);
    if (isToday)
        canvas.PaintFrameSides(cell, clMaroon);
    canvas.WrappedFont().SetColor(selected ? clHighlightText : ofMonth ? CurrentFont().Color() : clGrayText);
    TRect text = cell;
    text.Right -= 3;
    PaintLine(canvas, QString::number(DatePartOf(dpDay, date)), text, tfRight);
}

// Keys

void TcxCustomCalendar::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    if (const std::optional<TDateTime> date = Dates_.DateByKey(key, shift, Date()))
        SetSelectedDate(*date);
    if (!guard.Fired())
        TcxControl::KeyDown(key, shift);
}

// Mouse

int TcxCustomCalendar::MonthsOfArrowAt(TPoint point) const {
    return Layout_.ArrowRect(/*right*/ false).Contains(point)  ? -1
           : Layout_.ArrowRect(/*right*/ true).Contains(point) ? 1
                                                               : 0;
}

void TcxCustomCalendar::RepeatStep() {
    if (const int months = MonthsOfArrowAt(ScreenToClient(GetMousePosition())))
        StepMonth(months);
}

void TcxCustomCalendar::SetCaptionHot(bool hot) {
    if (std::exchange(CaptionHot_, hot) != hot)
        InvalidateArea(Layout_.CaptionRect());
}

TPoint TcxCustomCalendar::PointedAt(TPoint mouse) const {
    return WithinPressThreshold(mouse.X, mouse.Y) ? PressPoint() : mouse;
}

void TcxCustomCalendar::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    if (!WhileAlive(this, [&] { TcxControl::MouseDown(button, shift, x, y); }))
        return;
    SetCaptionHot(false);
    if (button != mbLeft)
        return;
    const TDateTime date = DateAtPos({x, y});
    if (date != NullDate) {
        SetSelectedDate(date);
    } else if (const int months = MonthsOfArrowAt({x, y})) {
        StepMonth(months);
        ScrollTimer_->SetEnabled(true);
    } else if (Layout_.CaptionRect().Contains({x, y})) {
        MonthList_->Open();
    }
}

void TcxCustomCalendar::MouseMove(TShiftState shift, int x, int y) {
    SetCaptionHot(!MouseCapture() && Layout_.CaptionRect().Contains({x, y}));
    if (IsScrolling() || !WhileAlive(this, [&] { TcxControl::MouseMove(shift, x, y); }))
        return;
    const TDateTime date = DateAtPos(PointedAt({x, y}));
    if (shift.testFlag(ssLeft) && date != NullDate)
        SelectInPlace(date);
}

void TcxCustomCalendar::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const bool wasScrolling = IsScrolling();
    const TPoint point = PointedAt({x, y});
    ScrollTimer_->SetEnabled(false);
    if (!WhileAlive(this, [&] { TcxControl::MouseUp(button, shift, x, y); }) || button != mbLeft ||
        wasScrolling || Layout_.CaptionRect().Contains(point) || !ClientRect().Contains(point))
        return;
    const bool chosen = DateAtPos(point) != NullDate && !shift.testFlag(ssDouble);
    if (WhileAlive(this, [&] { HidePopup(); }) && chosen)
        OnDateChosen(this);
}

bool TcxCustomCalendar::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    if (TcxControl::DoMouseWheel(shift, delta, screenPoint) || guard.Fired())
        return true;
    if (!Layout_.CaptionRect().Contains(ScreenToClient(screenPoint)))
        return false;
    StepMonth(delta > 0 ? -1 : 1);
    return true;
}

void TcxCustomCalendar::PointerLeft(TControl* control) {
    SetCaptionHot(false);
    TcxControl::PointerLeft(control);
}
