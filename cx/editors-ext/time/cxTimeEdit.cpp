#include "cxTimeEdit.h"

#include "Clock.h"
#include "Desktop.h"
#include "Regional.h"
#include "Text.h"
#include "cxDateUtils.h"
#include "cxTypedTime.h"
#include "cxVariants.h"
#include "cxWrittenMoments.h"

#include <QRegularExpression>

#include <cmath>

static constexpr int SecondsOfDay = 24 * 60 * 60;
static constexpr int SecondsOfHalfDay = SecondsOfDay / 2;

static constexpr TcxResourceString NoTimeText{u"Could not convert to time"};

static QString TrimmedAtEnd(QString text) {
    while (text.endsWith(' '))
        text.chop(1);
    return text;
}

static TDateTime TimeOfDay(TDateTime moment) {
    return std::abs(moment - std::trunc(moment));
}

// Formats

void TcxTimeEditProperties::Create(TPersistent* owner) {
    TcxCustomSpinEditProperties::Create(owner);
    SetValueType(vtFloat);
    UpdateEditMask();
    IgnoreMaskBlank = true;
    SetMaxValue(SecondsOfDay - 1);
    SetMinValue(0);
    SetAlwaysShowBlanksAndLiterals(true);
}

void TcxTimeEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomSpinEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxTimeEditProperties*>(&source);
    if (!other)
        return;
    ShowDate_ = other->ShowDate_;
    TimeFormat_ = other->TimeFormat_;
    Use24HourFormat_ = other->Use24HourFormat_;
    UpdateEditMask();
}

// They follow from the format.
bool TcxTimeEditProperties::StoresProperty(const QByteArray& name) const {
    static constexpr QByteArrayView derived[] = {"EditMask", "MaxValue", "MinValue", "ValueType"};
    return std::ranges::find(derived, name) == std::end(derived) &&
           TcxCustomSpinEditProperties::StoresProperty(name);
}

void TcxTimeEditProperties::SetTimeFormat(TcxTimeEditTimeFormat format) {
    if (std::exchange(TimeFormat_, format) != format)
        UpdateEditMask();
}

void TcxTimeEditProperties::SetUse24HourFormat(bool use) {
    if (std::exchange(Use24HourFormat_, use) != use)
        UpdateEditMask();
}

int TcxTimeEditProperties::DigitCount() const {
    static constexpr int counts[] = {8, 5, 2};
    return counts[TimeFormat_];
}

QString TcxTimeEditProperties::TimeText(TDateTime time) const {
    const QString digits = QStringLiteral("hh:nn:ss").left(DigitCount());
    const QString text = TrimmedAtEnd(FormatDateTime(Use24HourFormat_ ? digits : digits + " ampm", time));
    return text.leftJustified(EditPlaces().size());
}

// The texts for AM and PM are the user's: each letter of the longer one has a place.
QString TcxTimeEditProperties::EditPlaces() const {
    const QString digits = QStringLiteral("00:00:00").left(DigitCount());
    if (Use24HourFormat_)
        return digits;
    const QString& am = Regional().TimeAMString;
    const QString& pm = Regional().TimePMString;
    QString places = digits + ' ';
    for (qsizetype i = 0; i < std::max(am.size(), pm.size()); ++i)
        places += am.mid(i, 1) == " " && pm.mid(i, 1) == " " ? ' ' : 'c';
    return TrimmedAtEnd(places);
}

void TcxTimeEditProperties::UpdateEditMask() {
    BeginChangeBatch();
    SetEditMask(EditPlaces() + ";1;0");
    EndChangeBatch();
}

ClassOf<TcxCustomEdit> TcxTimeEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxTimeEdit>();
}

// Texts and values

bool TcxTimeEditProperties::ReadTime(const QString& text, TDateTime& time) const {
    auto written = ReadWrittenTime(text);
    if (!written && TimeFormat_ == tfHour)
        written = ReadWrittenTime(QString(text).insert(DigitCount(), ":00"));
    time = written.value_or(time);
    return written.has_value();
}

// Some regions write dates and times with the same separator: then it is a time.
bool TcxTimeEditProperties::ReadMoment(const QString& text, TDateTime& moment) const {
    if (TryStrToTime(text, moment))
        return true;
    const auto written = ReadWrittenDate(text);
    if (!written)
        return ReadTime(text, moment);
    moment = written->Moment();
    return true;
}

TDateTime TcxTimeEditProperties::MomentOf(const TVariant& value) const {
    TDateTime moment = 0;
    return !VarIsStr(value) ? MomentOfValue(value) : ReadMoment(value.ToText(), moment) ? moment : 0;
}

QString TcxTimeEditProperties::DisplayTime(TDateTime moment, bool isEditing) const {
    if (isEditing)
        return TimeText(moment);
    const auto* data = DefaultValuesProvider();
    const bool hasFormat = data && data->DataHasDisplayFormat(/*forEditing*/ false);
    if (ShowDate_ && (hasFormat || DayNumberOf(moment) != 0))
        return DateTimeToStr(moment);
    return hasFormat ? TimeToStr(moment) : TrimmedAtEnd(TimeText(moment));
}

TVariant TcxTimeEditProperties::MakeDisplayValue(const TVariant& editValue, bool isEditing) const {
    if (IsNullOrEmptyTextVariant(editValue))
        return isEditing ? TimeText(0) : QString();
    if (!VarIsStr(editValue) && !IsDateVariant(editValue) && !IsNumericVariant(editValue))
        throw EConvertError(ResolveResourceString(NoTimeText));
    TDateTime moment = 0;
    if (!VarIsStr(editValue))
        moment = editValue.ToDate();
    else if (!ReadMoment(editValue.ToText(), moment))
        moment = Now();
    return DisplayTime(moment, isEditing);
}

bool TcxTimeEditProperties::IsEditValueValid(const TVariant& editValue, bool isEditing) const {
    TVariant text = editValue;
    return VarIsStr(editValue) ? NormalizeEditValue(text, isEditing)
                               : IsDateVariant(editValue) || IsNumericVariant(editValue);
}

bool TcxTimeEditProperties::NormalizeEditValue(TVariant& value, bool) const {
    TDateTime moment = 0;
    if (!ReadMoment(VarToStr(value), moment))
        return false;
    value = TimeText(moment);
    return true;
}

void TcxTimeEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                              TcxCustomEdit& edit) const {
    TDateTime time = 0;
    errorText = ResolveResourceString(NoTimeText);
    error = !VarToStr(displayValue).isEmpty() && !ReadTime(VarToStr(displayValue), time);
    if (!error)
        displayValue = TimeText(time);
    TcxCustomEditProperties::CheckDisplayValue(displayValue, errorText, error, edit);
}

// The value

QString TcxTimeEdit::Text() const {
    return TrimmedAtEnd(DisplayText());
}

TDateTime TcxTimeEdit::Time() const {
    return TimeOfDay(Properties()->MomentOf(Focused() ? DisplayToEditValue(DisplayText()) : EditValue()));
}

void TcxTimeEdit::SetTime(TDateTime time) {
    TakeEditValue(TVariant::Date(OnItsDate(TimeOfDay(time))));
}

TDateTime TcxTimeEdit::OnItsDate(TDateTime time) const {
    const TDateTime day = DayNumberOf(Properties()->MomentOf(EditValue()));
    return day >= 0 ? day + time : day - time;
}

TVariant TcxTimeEdit::DisplayToEditValue(const TVariant& displayValue) const {
    TDateTime time = 0;
    if (!Properties()->ReadTime(VarToStr(displayValue), time))
        time = 0;
    const TDateTime moment = OnItsDate(TimeOfDay(time));
    return moment == 0 ? TVariant(moment) : TVariant::Date(moment);
}

TVariant TcxTimeEdit::Value() const {
    TDateTime time = 0;
    return Properties()->ReadTime(DisplayText(), time) ? int(std::lround(TimeOfDay(time) * SecondsOfDay)) : 0;
}

void TcxTimeEdit::SetValue(const TVariant& seconds) {
    SetTime(seconds.ToDouble() / SecondsOfDay);
}

QString TcxTimeEdit::ValueToText(const TVariant& seconds) const {
    return TcxCustomSpinEdit::ValueToText(seconds.ToDouble() / SecondsOfDay);
}

// The part at the caret

// The character left of the caret's end decides, which a mask has selected. A separator belongs to what is
// before it. All is selected when the user comes to the edit: he begins with the hour.
TcxTimeEdit::TPart TcxTimeEdit::CurrentPart() const {
    const int end = SelStart() + SelLength();
    if (SelLength() == DisplayText().size())
        return TPart::Hour;
    if (end > Properties()->DigitCount())
        return TPart::HalfOfDay;
    return end <= 3 ? TPart::Hour : end <= 6 ? TPart::Minute : TPart::Second;
}

void TcxTimeEdit::SelectPart(TPart part) {
    static constexpr int lastDigits[] = {1, 4, 7};
    if (part == TPart::HalfOfDay)
        InnerEdit()->Select(Properties()->DigitCount() + 1, int(Text().size()));
    else
        InnerEdit()->Select(lastDigits[int(part)], lastDigits[int(part)] + 1);
}

// Steps

TVariant TcxTimeEdit::StepFor(int direction) const {
    static constexpr int sizes[] = {60 * 60, 60, 1, SecondsOfHalfDay};
    const TPart part = CurrentPart();
    if (part == TPart::HalfOfDay) // always to the other half
        return Value().ToInteger() < SecondsOfHalfDay ? SecondsOfHalfDay : -SecondsOfHalfDay;
    const bool isFast = direction >= sdFastDown && part != TPart::Hour;
    const int size = sizes[int(part)] * (isFast ? 10 : 1);
    return direction == sdUp || direction == sdFastUp ? size : -size;
}

// What stands there as it was written must be a time before it can be stepped.
bool TcxTimeEdit::TakeFreeText() {
    if (!IsTextFree())
        return true;
    TDateTime time = 0;
    if (!Properties()->ReadTime(DisplayText(), time)) {
        Desktop().Beep();
        return false;
    }
    return WhileAlive(this, [&] { AsUserChange([&] { ShowDisplayValue(Properties()->TimeText(time)); }); });
}

bool TcxTimeEdit::DoSpinStep(int direction) {
    if (!TakeFreeText())
        return false;
    const TPart part = CurrentPart();
    if (HandleAllocated())
        SelectPart(part);
    const DestroyGuard guard(this);
    const bool changed = TcxCustomSpinEdit::DoSpinStep(direction);
    if (!guard.Fired() && HandleAllocated())
        SelectPart(part);
    return changed;
}

// Typing

static bool HasOnlyZeros(const QString& time) {
    return std::ranges::none_of(time, [](QChar character) { return character.digitValue() > 0; });
}

// Among 12 hours, one of 24 may be typed, too: "15" or "00". A single 9 makes no 19 of "10".
std::optional<TcxShownText> TcxTimeEditProperties::WriteParts(const TcxWriting& writing) const {
    static const QRegularExpression hourOf24("^(\\d\\d|0)", QRegularExpression::UseUnicodePropertiesOption);
    auto written = TypeTime(writing, Use24HourFormat_);
    if (written || Use24HourFormat_ || !writing.Keys.contains(hourOf24))
        return written;
    written = TypeTime(writing, /*uses24Hours*/ true);
    if (TDateTime time = 0; written && ReadTime(written->Text.left(DigitCount()), time))
        written->Text = TimeText(time);
    return written;
}

bool TcxTimeEditProperties::IsWhole(const QString& text) const {
    TDateTime time = 0;
    return ReadTime(text, time);
}

// What the user can mean, in this order: a whole new time, parts of the old one, or what he has still to
// finish. The program may have set another mask, or none.
std::optional<TcxShownText> TcxTimeEditProperties::Write(const TcxWriting& writing) const {
    const QString zero = TimeText(0);
    if (!Mask() || !Mask()->Holds(zero))
        return TcxCustomSpinEditProperties::Write(writing);
    const bool isTime = Mask()->Holds(writing.Found.Text);
    if (isTime && BeginsNewTime(writing))
        return Write(writing.OverAll());
    TDateTime pasted = 0;
    const bool isWhole = writing.IsPasted && ReadTime(writing.Keys, pasted);
    const bool isSelected = writing.Found.SelLength() > 1;
    const bool hasParts = writing.ReplacesAll() ? !writing.IsPasted : isTime && (isSelected || !isWhole);
    TcxWriting inTime = writing;
    if (!isTime)
        inTime.Found = {zero, 0, int(zero.size())};
    if (const auto parts = hasParts ? WriteParts(inTime) : std::nullopt)
        return parts;
    if (isWhole)
        return WithCaretBehind(TimeText(pasted));
    const bool isBehind = isTime && writing.Found.SelStart() == writing.Found.Text.size();
    return WriteFreely(isBehind ? writing.OverAll() : writing);
}

void TcxTimeEdit::EraseBack(QChar& backspace) {
    const DestroyGuard guard(this);
    if (!DeletesAll())
        TcxCustomSpinEdit::EraseBack(backspace);
    if (guard.Fired())
        return;
    const bool isZero = SelStart() == 0 && HasOnlyZeros(DisplayText());
    if ((isZero && MayBeNull()) || DeletesAll()) { // nothing is left
        backspace = QChar();
        SelectAllText();
        DeleteByUser();
    }
}

// Also with the last character of what was typed and is no time.
bool TcxTimeEdit::DeletesAll() const {
    return SelLength() == DisplayText().size() || DisplayText().size() == 1;
}

// A date beside the time must stay.
bool TcxTimeEdit::MayBeNull() const {
    const auto* data = Properties()->DefaultValuesProvider();
    return VarIsNull(EditValue()) || (data && data->IsDataBound() && !data->DataIsRequired() &&
                                      DayNumberOf(Properties()->MomentOf(EditValue())) == 0);
}

void TcxTimeEdit::DeleteSelection() {
    if (!DeletesAll())
        return TcxCustomSpinEdit::DeleteSelection();
    WhileAlive(
        this, [&] { MayBeNull() ? TakeEditValue(TVariant::Null()) : SetTime(0); },
        [&] { Flags_.Validated = true; }, [&] { SelectAllText(); });
}
