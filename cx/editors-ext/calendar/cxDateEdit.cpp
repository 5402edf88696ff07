#include "cxDateEdit.h"

#include "Clock.h"
#include "Desktop.h"
#include "Regional.h"
#include "Text.h"
#include "cxVariants.h"

#include <cmath>

// Days before the first one count down, and so does their time.
static TDateTime AddTime(TDateTime date, TDateTime time) {
    return std::trunc(date) + std::copysign(time, date);
}

// The calendar

void TcxPopupCalendar::Create(TcxDateEdit* edit) {
    Edit_ = edit;
    TcxCustomCalendar::Create(nullptr);
}

void TcxPopupCalendar::ShowFirst(TDateTime date) {
    ShownFirst_ = date;
    SetFirstDate(date);
    SetSelectedDate(date);
}

void TcxPopupCalendar::HidePopup() {
    if (WhileAlive(this, [this] { TcxCustomCalendar::HidePopup(); }))
        OnHidePopup(this);
}

void TcxPopupCalendar::KeyDown(int& key, TShiftState shift) {
    const bool alt = (shift & (ssShift | ssAlt | ssCtrl)) == ssAlt;
    const int pressed = key;
    const bool isTab = key == VK_TAB && !shift.testFlag(ssCtrl) && !alt;
    const bool chooses = (key == VK_RETURN || isTab) && !IsMonthListShown();
    const bool closes = key == VK_ESCAPE || (alt && (key == VK_UP || key == VK_DOWN)) ||
                        (key == VK_F4 && !shift.testFlag(ssAlt));
    if (!WhileAlive(this, [&] { TcxCustomCalendar::KeyDown(key, shift); }) || !(chooses || closes))
        return;
    const auto take = [&] {
        if (!isTab || SelectedDate() != ShownFirst_) // else the user only goes on
            OnDateChosen(this);
    };
    if (WhileAlive(this, [&] { HidePopup(); }) && chooses && WhileAlive(this, take))
        Edit_->GoOnByKey(pressed, shift);
}

// Outside of the calendar nothing is chosen.
void TcxPopupCalendar::MouseMove(TShiftState shift, int x, int y) {
    if (WhileAlive(this, [&] { TcxCustomCalendar::MouseMove(shift, x, y); }) && !IsScrolling() &&
        shift.testFlag(ssLeft) && !ClientRect().Contains(PointedAt({x, y})))
        SelectInPlace(ShownFirst_);
}

// The edit

void TcxDateEdit::Create(TComponent* owner) {
    Calendar_ = NewOwned<TcxPopupCalendar>(this);
    TcxCustomPopupEdit::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption)); // a name is no date
    for (const TDateButton button : {btnToday, btnClear})
        Calendar_->Button(button)->LookAndFeel()->AttachMaster(PopupLookAndFeel());
    Calendar_->OnHidePopup = [this](QObject*) { PopupWindow()->PostPopupCloseRequest(); };
    Calendar_->OnDateChosen = [this](QObject*) { AcceptCalendarDate(); };
}

void TcxDateEdit::Destroy() {
    TcxCustomPopupEdit::Destroy();
    Calendar_.reset();
}

bool TcxDateEdit::IsValidChar(QChar) const {
    return true;
}

void TcxDateEdit::HandleKeyPress(QChar& key) {
    IsWrittenAnew_ |= key >= ' ' && SelLength() == DisplayText().size();
    TcxCustomPopupEdit::HandleKeyPress(key);
}

void TcxDateEdit::SyncDisplayWithEditValue() {
    IsWrittenAnew_ = false;
    TcxCustomPopupEdit::SyncDisplayWithEditValue();
}

// Date and time

TDateTime TcxDateEdit::Date() const {
    const TVariant value = VarIsStr(EditValue()) ? DisplayToEditValue(EditValue()) : EditValue();
    return IsDateVariant(value) || IsNumericVariant(value) ? value.ToDate() : NullDate;
}

std::optional<TcxWrittenDate> TcxDateEdit::TypedDate() const {
    return Modified() ? ReadWrittenDate(DisplayText()) : std::nullopt;
}

TDateTime TcxDateEdit::SeenDate() const {
    const auto typed = TypedDate();
    return typed ? typed->Date : Date();
}

void TcxDateEdit::SetDate(TDateTime date) {
    TakeEditValue(date == NullDate ? TVariant::Null() : TVariant::Date(WithKeptTime(date)));
}

TDateTime TcxDateEdit::WithKeptTime(TDateTime date) const {
    return AddTime(date, Properties()->SaveTime() ? SavedTime_ : 0);
}

void TcxDateEdit::KeepTimeOf(TDateTime moment) {
    SavedTime_ = Properties()->SaveTime() ? TimePartOf(moment) : 0;
}

void TcxDateEdit::DoSetEditValue(const TVariant& value) {
    KeepTimeOf(MomentOfValue(VarIsStr(value) ? Properties()->TextToEditValue(value.ToText()) : value));
    TcxCustomPopupEdit::DoSetEditValue(value);
}

TVariant TcxDateEdit::DisplayToEditValue(const TVariant& displayValue) const {
    const TVariant date = Properties()->TextToEditValue(VarToStr(displayValue));
    return VarIsNull(date) || !Properties()->SaveTime() ? date : TVariant::Date(WithKeptTime(date.ToDate()));
}

void TcxDateEdit::HandlePropertiesChange() {
    if (!WhileAlive(this, [this] { TcxCustomPopupEdit::HandlePropertiesChange(); }))
        return;
    const auto* data = Properties()->DefaultValuesProvider();
    if (data && data->IsDataBound() && Properties()->HasRange())
        ClampValueToRange();
}

void TcxDateEdit::ClampValueToRange() {
    const TDateTime date = Date();
    const TDateTime clamped = std::clamp(date, Properties()->MinValue(), Properties()->MaxValue());
    if (date == NullDate || date == clamped)
        return;
    if (Modified())
        AsUserChange([&] { SetDate(clamped); });
    else
        SetDate(clamped);
}

// The calendar drops down

Owned<TcxCustomEditPopupWindow> TcxDateEdit::CreatePopupWindow() {
    Owned<TcxCustomEditPopupWindow> window = TcxCustomPopupEdit::CreatePopupWindow();
    window->RunsModalLoop = false;
    return window;
}

void TcxDateEdit::DisplayPopup() {
    const TcxLookAndFeelKind look = PopupLookAndFeel()->Kind();
    const TDateTime seen = SeenDate();
    const TDateTime date = DayNumberOf(IsCalendarDate(seen) ? seen : ::Date());
    WhileAlive(
        this, [&] { Calendar_->SetColor(Style()->Color()); }, [&] { Calendar_->SetFont(Style()->Font()); },
        [&] { Calendar_->SetFlat(look == lfFlat || look == lfUltraFlat); },
        [&] { Calendar_->SetDateButtons(Properties()->DateButtons()); },
        [&] { Calendar_->RecalculateLayout(); }, [&] { Calendar_->ShowFirst(date); },
        [&] { TcxCustomPopupEdit::DisplayPopup(); });
}

void TcxDateEdit::AcceptCalendarDate() {
    if (const auto typed = TypedDate(); typed && typed->Time)
        KeepTimeOf(*typed->Time);
    const TDateTime chosen = Calendar_->SelectedDate();
    const TVariant value = chosen == NullDate ? TVariant::Null() : TVariant::Date(WithKeptTime(chosen));
    const bool staysEmpty =
        VarIsNull(value) && VarIsNull(EditValue()) && DisplayText() == Properties()->EmptyMaskText();
    if (staysEmpty || !RequestEditing())
        return;
    WhileAlive(
        this, [&] { ShowChosenValue(value); }, [&] { SelectAllText(); });
}
