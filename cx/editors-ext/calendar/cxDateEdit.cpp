#include "cxDateEdit.h"

#include "Clock.h"
#include "Desktop.h"
#include "Regional.h"
#include "Text.h"
#include "cxVariants.h"

#include <QRegularExpression>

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

void TcxPopupCalendar::HidePopup() {
    if (WhileAlive(this, [this] { TcxCustomCalendar::HidePopup(); }))
        OnHidePopup(this);
}

void TcxPopupCalendar::KeyDown(int& key, TShiftState shift) {
    const bool alt = (shift & (ssShift | ssAlt | ssCtrl)) == ssAlt;
    const bool goesOn = key == VK_TAB && !shift.testFlag(ssCtrl) && !alt;
    const bool chooses = (key == VK_RETURN || goesOn) && !IsMonthListShown();
    const bool closes = key == VK_ESCAPE || (alt && (key == VK_UP || key == VK_DOWN)) ||
                        (key == VK_F4 && !shift.testFlag(ssAlt));
    if (!WhileAlive(this, [&] { TcxCustomCalendar::KeyDown(key, shift); }) || !(chooses || closes))
        return;
    if (WhileAlive(this, [&] { HidePopup(); }) && chooses && WhileAlive(this, [&] { OnDateChosen(this); }) &&
        goesOn)
        Edit_->GoOnByTab(shift);
}

// Outside of the calendar nothing is chosen.
void TcxPopupCalendar::MouseMove(TShiftState shift, int x, int y) {
    if (WhileAlive(this, [&] { TcxCustomCalendar::MouseMove(shift, x, y); }) && !IsScrolling() &&
        shift.testFlag(ssLeft) && !ClientRect().Contains(PointedAt({x, y})))
        SelectInPlace(DayNumberOf(Edit_->SeenDate()));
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

// With a digit of any script, or the name of a day or month.
bool TcxDateEdit::BeginsFreeText(QChar character) const {
    const auto isFirst = [&](const QString& name) { return BeginsWithText(name, QString(character)); };
    return character.isDigit() || std::ranges::any_of(Regional().LongMonthNames, isFirst) ||
           std::ranges::any_of(Regional().LongDayNames, isFirst);
}

static bool IsSeparator(QChar character) {
    return !character.isLetterOrNumber() && character != ' ';
}

// Digits that run out of the part that was clicked are all of it: a click anywhere into 08.05. and 11 make
// 11.05.
bool TcxDateEdit::TypeWholePart(TcxShownText& shown, const QString& digits) const {
    const TcxShownText& before = Typing().Before();
    const QString& text = before.Text;
    const int caret = before.SelStart();
    int start = caret, end = caret;
    while (start > 0 && !IsSeparator(text[start - 1]))
        --start;
    while (end < text.size() && !IsSeparator(text[end]))
        ++end;
    const bool isInside =
        start < caret && before.SelLength() <= CaretLength() && caret + CaretLength() <= end;
    if (!Typing().ClickedPlace || !isInside ||
        !std::ranges::all_of(digits, [](QChar each) { return each.isDigit(); }))
        return false;

    TcxMaskEditCustomMode& mask = *Properties()->Mask();
    const int size = end - start, longest = std::max(size, 2);
    const auto with = [&](const QString& part) {
        return QString(text).replace(start, size, CaretLength() > 0 ? part.leftJustified(size) : part);
    };
    const auto fits = [&](const QString& part) { // so far: a year may have one digit, and a day be "0"
        return part.size() <= longest && (longest > 2 || part == "0" || mask.Holds(with(part)));
    };
    if (fits(text.mid(start, caret - start) + digits) || !fits(digits))
        return false;
    shown.Text = with(digits);
    shown.MoveTo(start + int(digits.size()) - 1);
    return mask.HandleRight(shown);
}

// Among fixed places, a separator ends its part, and what is typed on into the next one replaces that.
bool TcxDateEdit::TypeIntoMask(TcxShownText& shown, QChar character) {
    if (TypeWholePart(shown, Typing().Keys() + character))
        return true;
    if (Properties()->InputKind() != ikMask || Typing().Keys().isEmpty())
        return TcxCustomPopupEdit::TypeIntoMask(shown, character);
    const auto begin = shown.Text.begin(), caret = begin + shown.SelStart();
    const auto end = std::find_if(caret, shown.Text.end(), IsSeparator);
    const bool isFirst = caret == begin || IsSeparator(caret[-1]);
    if (!IsSeparator(character)) {
        if (isFirst)
            std::fill(caret, end, ' ');
        return TcxCustomPopupEdit::TypeIntoMask(shown, character);
    }
    if (isFirst) // it stands there already
        return !IsSeparator(Typing().Keys().back());
    if (end == shown.Text.end())
        return false;
    std::fill(caret, end, ' ');
    shown.MoveTo(int(end - begin));
    return Properties()->Mask()->HandleRight(shown);
}

// A year has four digits, and the other parts have two: with more it would be no date.
bool TcxDateEdit::LeavesMask(QChar character) const {
    static const QRegularExpression tooLong("\\d{9}|\\d\\D\\d{5}|\\d{4}\\D\\d+\\D\\d{3}");
    return !tooLong.match(PlainWriting(Typing().Keys() + character)).hasMatch() &&
           TcxCustomPopupEdit::LeavesMask(character);
}

void TcxDateEdit::HandleKeyPress(QChar& key) {
    const bool replacesAll = SelLength() == DisplayText().size() || CaretLength() > 0;
    IsWrittenAnew_ |= key >= ' ' && SelStart() == 0 && replacesAll;
    TcxCustomPopupEdit::HandleKeyPress(key);
}

void TcxDateEdit::SyncDisplayWithEditValue() {
    IsWrittenAnew_ = false;
    TcxCustomPopupEdit::SyncDisplayWithEditValue();
}

void TcxDateEdit::PasteText(const QString& text) {
    const auto pasted = ReadWrittenDate(text);
    if (PastePart(text, pasted.has_value()))
        return;
    if (!pasted)
        return text.isEmpty() ? void() : Desktop().Beep();
    const TDateTime oldTime = SavedTime_;
    if (pasted->Time)
        KeepTimeOf(*pasted->Time);
    const QString shown = VarToStr(Properties()->MakeDisplayValue(pasted->Date, /*isEditing*/ true));
    const DestroyGuard guard(this);
    const bool taken = TryPutText(shown);
    if (!guard.Fired() && !taken)
        SavedTime_ = oldTime;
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
        [&] { Calendar_->RecalculateLayout(); },
        [&] {
            Calendar_->SetFirstDate(date);
            Calendar_->SetSelectedDate(date);
        },
        [&] { TcxCustomPopupEdit::DisplayPopup(); });
}

void TcxDateEdit::AcceptCalendarDate() {
    if (const auto typed = TypedDate(); typed && typed->Time)
        KeepTimeOf(*typed->Time);
    const TDateTime chosen = Calendar_->SelectedDate();
    const TVariant value = chosen == NullDate ? TVariant::Null() : TVariant::Date(WithKeptTime(chosen));
    const DestroyGuard guard(this);
    const bool staysEmpty = VarIsNull(value) && VarIsNull(EditValue()) && DisplayText().isEmpty();
    if (staysEmpty || !RequestEditing() || guard.Fired())
        return;
    WhileAlive(
        this, [&] { TakeEditValue(value); }, [&] { SelectAllText(); }, [&] { SetModified(true); });
}
