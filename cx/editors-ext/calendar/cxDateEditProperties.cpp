#include "cxDateEditProperties.h"

#include "Clock.h"
#include "Guards.h"
#include "Regional.h"
#include "cxDateEdit.h"
#include "cxFormatController.h"
#include "cxTypedDate.h"
#include "cxVariants.h"

#include <QRegularExpression>

void TcxDateEditProperties::Create(TPersistent* owner) {
    TcxCustomPopupEditProperties::Create(owner);
    ImmediateDropDown = false;
    SetPopupSizeable(false);
    UpdateEditMask();
}

void TcxDateEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomPopupEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxDateEditProperties*>(&source);
    if (!other)
        return;
    DateButtons_ = other->DateButtons_;
    DateOnError_ = other->DateOnError_;
    InputKind_ = other->InputKind_;
    SaveTime_ = other->SaveTime_;
    ShowTime_ = other->ShowTime_;
    UpdateEditMask();
}

void TcxDateEditProperties::ResetSettings() {
    TcxCustomPopupEditProperties::ResetSettings();
    DateButtons_.reset();
}

std::optional<bool> TcxDateEditProperties::IsPropertySet(const QByteArray& name) const {
    if (name == "DateButtons")
        return DateButtons_.has_value();
    return TcxCustomPopupEditProperties::IsPropertySet(name == "MinDate"   ? "MinValue"
                                                       : name == "MaxDate" ? "MaxValue"
                                                                           : name);
}

bool TcxDateEditProperties::StoresProperty(const QByteArray& name) const {
    static constexpr QByteArrayView saidElsewhere[] = {"EditMask", "MaskKind", "MinValue", "MaxValue"};
    return std::ranges::find(saidElsewhere, name) == std::end(saidElsewhere) &&
           TcxCustomPopupEditProperties::StoresProperty(name);
}

ClassOf<TcxCustomEdit> TcxDateEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxDateEdit>();
}

// The mask follows the user's date format.

void TcxDateEditProperties::SetInputKind(TcxInputKind kind) {
    if (std::exchange(InputKind_, kind) != kind)
        UpdateEditMask();
}

void TcxDateEditProperties::UpdateEditMask() {
    const TcxFormatController& formats = FormatControllerInstance();
    BeginChangeBatch();
    SetEditMask({});
    if (InputKind_ != ikStandard) {
        SetMaskKind(InputKind_ == ikMask ? emkStandard : emkRegExprEx);
        SetEditMask(InputKind_ == ikMask ? formats.StandardDateEditMask() : formats.RegExprDateEditMask());
    }
    EndChangeBatch();
}

// Texts and values

TVariant TcxDateEditProperties::TextToEditValue(const QString& text) const {
    TDateTime date = NullDate;
    if (text == EmptyMaskText())
        return TVariant::Null();
    if (ConvertTextToDate(text, date))
        return TVariant::Date(date);
    if (const auto written = ReadWrittenDate(text)) // as files have it
        return TVariant::Date(written->Moment());
    return DateOnError_ == deToday ? TVariant::Date(Date()) : TVariant::Null();
}

static bool SaysDay(const QString& text, TDateTime date) {
    TDateTime read = 0;
    return ConvertTextToDate(text, read) && DayNumberOf(read) == DayNumberOf(date);
}

// Where the region has years of two digits, they mean one that is near: others are written with all four.
QString TcxDateEditProperties::EditedText(TDateTime moment) const {
    const bool isMask = InputKind_ == ikMask;
    const TDateTime day = DayNumberOf(moment);
    const QString text = DateToDisplayText(moment, /*useFormat*/ isMask);
    if (SaysDay(text, day))
        return text;
    QString format = isMask ? FormatControllerInstance().MaskDateFormat() : Regional().ShortDateFormat;
    static const QRegularExpression year("y+");
    const QString whole = FormatDateTime(format.replace(year, "yyyy"), day);
    return SaysDay(whole, day) ? QString(text).replace(DateToDisplayText(day, isMask), whole) : text;
}

TVariant TcxDateEditProperties::MakeDisplayValue(const TVariant& editValue, bool isEditing) const {
    if (IsNullOrEmptyTextVariant(editValue))
        return EmptyMaskText();
    const TVariant value = VarIsStr(editValue) ? TextToEditValue(editValue.ToText()) : editValue;
    if (!IsDateVariant(value) && !IsNumericVariant(value)) {
        static constexpr TcxResourceString text{u"Could not convert to date"};
        throw EConvertError(ResolveResourceString(text));
    }
    const TDateTime date = value.ToDate(), day = DayNumberOf(date);
    if (!isEditing)
        return DateToDisplayText(ShowTime_ ? date : day, /*useFormat*/ false);
    return EditedText(day);
}

bool TcxDateEditProperties::IsEditValueValid(const TVariant& editValue, bool) const {
    if (VarIsStr(editValue) && !editValue.ToText().isEmpty())
        return !VarIsNull(TextToEditValue(editValue.ToText()));
    return IsNullOrEmptyTextVariant(editValue) || IsDateVariant(editValue) || IsNumericVariant(editValue);
}

// What the user is still typing need not be a date yet.
bool TcxDateEditProperties::NormalizeEditValue(TVariant& value, bool isEditing) const {
    TDateTime date = 0;
    const QString text = VarToStr(value);
    return InputKind_ == ikStandard ? isEditing || text.isEmpty() || ConvertTextToDate(text, date)
                                    : TcxCustomPopupEditProperties::NormalizeEditValue(value, isEditing);
}

// Writing

// " 14:30" or "14:30" behind a whole date, which stands there or comes of what was typed before the time:
// "04112013 14:30", or "25 14:30" over the day of another date.
std::optional<TcxShownText> TcxDateEditProperties::WriteTime(const TcxWriting& writing,
                                                             bool hasPlaces) const {
    static const QRegularExpression beforeTime("^[^:]+(?= \\d\\d?:)"), time("^( |\\d\\d?:)");
    const TcxShownText& found = writing.Found;
    const QString typed = beforeTime.match(writing.Keys).captured();
    const QString rest = writing.Keys.mid(typed.size());
    const bool isBehind = found.SelEnd() == found.Text.size() && found.SelLength() <= int(hasPlaces);
    if (!rest.contains(time) || (typed.isEmpty() && !isBehind))
        return std::nullopt;
    // A blank ends the part that is typed: "2 9:30" over the 8th isn't the 28th.
    const bool changesParts = !typed.isEmpty() && !writing.ReplacesAll();
    const auto date = typed.isEmpty() ? found : Write(writing.With(changesParts ? typed + ' ' : typed));
    const QString day = date ? date->Text.trimmed() : QString(); // a short year leaves places behind it
    const auto written = changesParts ? ReadChangedDate(day) : ReadWrittenDate(day);
    if (!written || written->Time)
        return std::nullopt;
    return WithCaretBehind(day + (rest[0] == ' ' ? "" : " ") + rest);
}

// Digits over all of it, which the mask separates. But "25/12" isn't 2/5/12.
std::optional<TcxShownText> TcxDateEditProperties::WriteDigits(const TcxWriting& writing) const {
    const auto date = writing.ReplacesAll() && !writing.IsPasted ? Mask()->Write(writing) : std::nullopt;
    const auto behind = std::find_if(writing.Keys.rbegin(), writing.Keys.rend(), SeparatesParts);
    const QString separated = writing.Keys.left(writing.Keys.rend() - behind);
    return date && date->Text.startsWith(separated, Qt::CaseInsensitive) ? date : std::nullopt;
}

// With its year, which may still lack a digit: "May 8" may go on with that of the old date.
bool TcxDateEditProperties::IsWhole(const QString& text) const {
    static const QRegularExpression threeParts("\\w\\W+\\w+\\W+\\w");
    return text.contains(threeParts) && (ReadWrittenDate(text) || ReadWrittenDate(text.chopped(1)));
}

// Where the year comes first, a date of six digits has a short one: "241225" isn't 2412-2-5. But "201112"
// over the year of another date are year and month.
static std::optional<QString> DateOfSixDigits(const TcxWriting& writing) {
    static const QRegularExpression sixDigits("^(\\d\\d)(\\d\\d)(\\d\\d)$"), century("^(19|20)");
    const TcxShownText& found = writing.Found;
    const QChar separator = Regional().DateSeparator;
    const auto digits = sixDigits.match(PlainWriting(writing.Keys));
    const QString date = digits.capturedTexts().mid(1).join(separator);
    const bool isInYear = Regional().ShortDateFormat.startsWith("yyyy") &&
                          !found.Text.left(found.SelStart()).contains(separator);
    const bool isShort = writing.ReplacesAll() || !date.contains(century);
    return isInYear && isShort && ReadWrittenDate(date) ? std::optional(date) : std::nullopt;
}

// What the user can mean, in this order: a time behind the date, parts of it, or a whole new one, which is
// pasted, begun within the old one, typed in digits, or written in another way.
std::optional<TcxShownText> TcxDateEditProperties::Write(const TcxWriting& writing) const {
    if (const auto date = DateOfSixDigits(writing))
        return Write(writing.With(*date).OverAll());
    const bool isFree = IsFree(writing), hasPlaces = HasPlaces() && !isFree;
    if (const auto moment = WriteTime(writing, hasPlaces))
        return moment;
    if (const auto parts = writing.ReplacesAll() ? std::nullopt : TypeDate(writing, hasPlaces))
        return parts;
    if (const auto pasted = writing.IsPasted ? ReadWrittenDate(writing.Keys) : std::nullopt)
        return WithCaretBehind(EditedText(pasted->Date) +
                               (pasted->Time ? ' ' + TimeToStr(*pasted->Time) : ""));
    if (!isFree && BeginsNewDate(writing, hasPlaces))
        return Write(writing.OverAll());
    if (const auto date = WriteDigits(writing))
        return date;
    return WriteFreely(writing);
}

// Validation

void TcxDateEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                              TcxCustomEdit& edit) const {
    static constexpr TcxResourceString invalidDate{u"Invalid Date"};
    auto& dateEdit = static_cast<TcxDateEdit&>(edit);
    const DestroyGuard guard(&edit);
    const auto isEmpty = [&] { return VarToStr(displayValue) == EmptyMaskText(); };
    std::optional<TcxWrittenDate> written;
    const auto read = [&](auto readDate) {
        written = isEmpty() ? std::nullopt : readDate(VarToStr(displayValue));
        error = !written && !isEmpty();
        if (written && !SaveTime_)
            written->Time.reset();
    };
    errorText = ResolveResourceString(invalidDate);
    read(dateEdit.IsWrittenAnew() ? ReadWrittenDate : ReadChangedDate);
    if (OnValidate) {
        if (written)
            displayValue = EditedText(written->Moment());
        const QString told = VarToStr(displayValue); // among fixed places without its time
        FireOnValidate(displayValue, errorText, error, edit);
        if (guard.Fired() || error)
            return;
        if (!written || VarToStr(displayValue) != told)
            read(ReadWrittenDate);
    } else if (error && DateOnError_ != deNoChange) {
        displayValue = DateOnError_ == deToday ? EditedText(Date()) : EmptyMaskText();
        read(ReadWrittenDate);
    }
    if (!error && written && HasRange() && !IsInRange(written->Moment())) {
        errorText = ValidationErrorText(veOutOfBounds);
        error = true;
    }
    if (error) {
        displayValue = edit.DisplayText(); // for the user to correct
        return;
    }
    if (!written)
        return dateEdit.KeepTimeOf(0);
    if (written->Time)
        dateEdit.KeepTimeOf(*written->Time);
    displayValue = EditedText(written->Date);
}
