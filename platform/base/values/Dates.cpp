#include "Dates.h"

#include "Clock.h"
#include "Exceptions.h"
#include "Regional.h"
#include "Text.h"

#include <QDate>

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

constexpr int MillisecondsPerDay = 24 * 60 * 60 * 1000;

struct TMoment {
    qint64 Day = 0; // since 30 December 1899
    int Millisecond = 0;
};

struct TDateParts {
    int Year = 0, Month = 0, Day = 0;
};

struct TTimeParts {
    int Hour = 0, Minute = 0, Second = 0, Millisecond = 0;
};

// Far beyond every calendar, yet safe to calculate with.
constexpr double MaxDay = 1e9;

TMoment Split(TDateTime value) {
    if (!(std::abs(value) < MaxDay))
        return {-qint64(MaxDay), 0};
    const double day = std::trunc(value);
    const auto millisecond = int(std::llround(std::abs(value - day) * MillisecondsPerDay));
    if (millisecond == MillisecondsPerDay)
        return {qint64(day) + 1, 0};
    return {qint64(day), millisecond};
}

QDate DayZero() {
    return QDate(1899, 12, 30);
}

// All 0 for days before the year 1.
TDateParts DatePartsOf(const TMoment& moment) {
    const QDate date = DayZero().addDays(moment.Day);
    return date.year() < 1 ? TDateParts() : TDateParts{date.year(), date.month(), date.day()};
}

TTimeParts TimePartsOf(const TMoment& moment) {
    const int seconds = moment.Millisecond / 1000;
    return {seconds / 3600, seconds / 60 % 60, seconds % 60, moment.Millisecond % 1000};
}

int DayOfWeekOf(const TMoment& moment) {
    return int(((moment.Day + 6) % 7 + 7) % 7) + 1;
}

bool TryEncodeDate(int year, int month, int day, TDateTime& value) {
    const QDate date(year, month, day);
    if (year < 1 || year > 9999 || !date.isValid())
        return false;
    value = double(DayZero().daysTo(date));
    return true;
}

bool TryEncodeTime(const TTimeParts& time, TDateTime& value) {
    const auto within = [](int number, int end) { return number >= 0 && number < end; };
    if (!within(time.Hour, 24) || !within(time.Minute, 60) || !within(time.Second, 60) ||
        !within(time.Millisecond, 1000))
        return false;
    const int seconds = (time.Hour * 60 + time.Minute) * 60 + time.Second;
    value = (seconds * 1000.0 + time.Millisecond) / MillisecondsPerDay;
    return true;
}

// Reads a date and a time from the front of a text; what does not belong to them is left over.
class TDateReader {
public:
    explicit TDateReader(const QString& text) : Rest_(text) {}

    bool ReadDate(TDateTime& value);
    bool ReadTime(TDateTime& value);

    bool AtEnd() {
        SkipBlanks();
        return Rest_.isEmpty();
    }

private:
    struct TNumber {
        int Value = 0;
        int Digits = 0;
    };

    struct TDatePart {
        QChar Kind; // d, m or y
        TNumber Number;
    };

    std::vector<TDatePart> ReadDateParts();

    void SkipBlanks() {
        while (!Rest_.isEmpty() && Rest_[0].isSpace())
            Rest_ = Rest_.mid(1);
    }

    bool Skip(QStringView text) {
        if (text.isEmpty() || !BeginsWithText(Rest_, text))
            return false;
        Rest_ = Rest_.mid(text.size());
        return true;
    }

    bool ReadNumber(TNumber& number);
    bool ReadMonthName(int& month);

    QStringView Rest_;
};

bool TDateReader::ReadNumber(TNumber& number) {
    constexpr int maxDigits = 4;
    number = {};
    while (number.Digits < Rest_.size() && Rest_[number.Digits] >= '0' && Rest_[number.Digits] <= '9') {
        if (number.Digits == maxDigits)
            return false;
        number.Value = number.Value * 10 + Rest_[number.Digits].unicode() - '0';
        ++number.Digits;
    }
    Rest_ = Rest_.mid(number.Digits);
    return number.Digits > 0;
}

// The longest name: in some languages the twelfth month begins as the first one.
bool TDateReader::ReadMonthName(int& month) {
    QStringView longest;
    for (const auto* names : {&Regional().LongMonthNames, &Regional().ShortMonthNames})
        for (int i = 0; i < 12; ++i) {
            const QString& name = (*names)[i];
            const bool isNumber = name.toInt() > 0; // the digits may mean a day
            if (!isNumber && name.size() > longest.size() && BeginsWithText(Rest_, name)) {
                longest = name;
                month = i + 1;
            }
        }
    return Skip(longest);
}

// The letters of day, month and year in the order in which a short date has them.
QString DateOrder() {
    QString order;
    for (const QChar character : Regional().ShortDateFormat.toLower()) {
        if (QStringView(u"dmy").contains(character) && !order.contains(character))
            order += character;
    }
    return order;
}

// Two or three numbers, the month also by its name; a number that a time separator follows is an hour.
std::vector<TDateReader::TDatePart> TDateReader::ReadDateParts() {
    const QChar dateSeparator = Regional().DateSeparator;
    const QChar timeSeparator = Regional().TimeSeparator;
    std::vector<TDatePart> parts;
    while (parts.size() < 3) {
        SkipBlanks();
        const QStringView start = Rest_;
        TDatePart part;
        if (ReadMonthName(part.Number.Value))
            part.Kind = 'm';
        else if (!ReadNumber(part.Number))
            break;
        if (timeSeparator != dateSeparator && Rest_.startsWith(timeSeparator)) {
            Rest_ = start;
            break;
        }
        parts.push_back(part);
        SkipBlanks();
        Skip(QStringView(&dateSeparator, 1));
    }
    return parts;
}

bool TDateReader::ReadDate(TDateTime& value) {
    const QStringView start = Rest_;
    std::vector<TDatePart> parts = ReadDateParts();
    QString order = DateOrder();
    if (parts.size() == 2)
        order.remove('y');
    for (const TDatePart& part : parts)
        order.remove(part.Kind); // a month that was named
    int year = 0, month = 0, day = 0;
    DecodeDate(Now(), year, month, day);
    bool isWhole = true;
    for (TDatePart& part : parts) {
        if (part.Kind.isNull() && !order.isEmpty()) {
            part.Kind = order[0];
            order.remove(0, 1);
        }
        if (part.Kind == 'y') {
            isWhole = part.Number.Digits % 2 == 0; // "202" isn't typed to its end
            year = part.Number.Digits == 2 ? YearOfTwoDigits(part.Number.Value) : part.Number.Value;
        } else {
            (part.Kind == 'm' ? month : day) = part.Number.Value;
        }
    }
    if (parts.size() >= 2 && order.isEmpty() && isWhole && TryEncodeDate(year, month, day, value))
        return true;
    Rest_ = start;
    return false;
}

bool TDateReader::ReadTime(TDateTime& value) {
    const TRegionalSettings& settings = Regional();
    TNumber number;
    SkipBlanks();
    if (!ReadNumber(number))
        return false;
    TTimeParts time;
    time.Hour = number.Value;
    bool isTime = false; // "7" is none, "7:00" and "7 am" are
    for (int* part : {&time.Minute, &time.Second}) {
        if (!Skip(QStringView(&settings.TimeSeparator, 1)))
            break;
        if (!ReadNumber(number))
            return false;
        *part = number.Value;
        isTime = true;
    }
    SkipBlanks();
    const bool afternoon = Skip(settings.TimePMString);
    if (afternoon || Skip(settings.TimeAMString)) {
        if (time.Hour > 12)
            return false;
        time.Hour = time.Hour % 12 + (afternoon ? 12 : 0);
        isTime = true;
    }
    return isTime && TryEncodeTime(time, value);
}

// Writes one value. A format may name a regional one: "ddddd" writes the date by ShortDateFormat.
class TDateWriter {
public:
    explicit TDateWriter(TDateTime value)
        : Moment_(Split(value)), Date_(DatePartsOf(Moment_)), Time_(TimePartsOf(Moment_)) {}

    QString Write(const QString& format) const;

private:
    QString DayText(int length) const;
    QString MonthText(int length) const;
    QString PartText(QStringView token, bool twelveHours) const;

    TMoment Moment_;
    TDateParts Date_;
    TTimeParts Time_;
};

QString Padded(int number, int digits) {
    return QString::number(number).rightJustified(digits, '0');
}

QString TDateWriter::DayText(int length) const {
    const TRegionalSettings& settings = Regional();
    switch (length) {
    case 1:
    case 2:
        return Padded(Date_.Day, length);
    case 3:
        return settings.ShortDayNames[DayOfWeekOf(Moment_) - 1];
    case 4:
        return settings.LongDayNames[DayOfWeekOf(Moment_) - 1];
    case 5:
        return Write(settings.ShortDateFormat);
    default:
        return Write(settings.LongDateFormat);
    }
}

QString TDateWriter::MonthText(int length) const {
    if (length <= 2 || Date_.Month == 0)
        return Padded(Date_.Month, length);
    const TRegionalSettings& settings = Regional();
    return (length == 3 ? settings.ShortMonthNames : settings.LongMonthNames)[Date_.Month - 1];
}

QString TDateWriter::PartText(QStringView token, bool twelveHours) const {
    const TRegionalSettings& settings = Regional();
    const int length = int(token.size());
    switch (token[0].toLower().unicode()) {
    case 'd':
        return DayText(length);
    case 'm':
        return MonthText(length);
    case 'y':
        return length <= 2 ? Padded(Date_.Year % 100, 2) : Padded(Date_.Year, 4);
    case 'h':
        return Padded(twelveHours ? (Time_.Hour + 11) % 12 + 1 : Time_.Hour, length);
    case 'n':
        return Padded(Time_.Minute, length);
    case 's':
        return Padded(Time_.Second, length);
    case 'z':
        return Padded(Time_.Millisecond, length);
    case 't':
        return Write(length == 1 ? settings.ShortTimeFormat : settings.LongTimeFormat);
    case 'c':
        return Write(Moment_.Millisecond == 0 ? "ddddd" : "ddddd tt");
    case '/':
        return settings.DateSeparator;
    case ':':
        return settings.TimeSeparator;
    default:
        return token.toString();
    }
}

bool IsQuote(QChar character) {
    return character == '\'' || character == '"';
}

bool IsHalfOfDay(QStringView token) {
    return token.startsWith(u"am", Qt::CaseInsensitive);
}

// A quoted text without its closing quote, "am/pm", "ampm", or a run of one letter.
QStringView NextToken(QStringView text) {
    if (IsQuote(text[0])) {
        const auto end = text.indexOf(text[0], 1);
        return end < 0 ? text : text.left(end);
    }
    for (const QStringView half : {u"am/pm", u"ampm"}) {
        if (text.startsWith(half, Qt::CaseInsensitive))
            return text.left(half.size());
    }
    qsizetype length = 1;
    while (text[0].isLetter() && length < text.size() && text[length].toLower() == text[0].toLower())
        ++length;
    return text.left(length);
}

QString TDateWriter::Write(const QString& format) const {
    std::vector<QStringView> tokens;
    for (QStringView rest(format); !rest.isEmpty();) {
        tokens.push_back(NextToken(rest));
        rest = rest.mid(tokens.back().size() + (IsQuote(rest[0]) ? 1 : 0));
    }
    const bool twelveHours = std::any_of(tokens.begin(), tokens.end(), IsHalfOfDay);

    QString text;
    QChar lastLetter;
    for (const QStringView token : tokens) {
        const QChar letter = token[0].toLower();
        if (IsQuote(letter))
            text += token.mid(1);
        else if (token.size() == 5 && IsHalfOfDay(token))
            text += Time_.Hour < 12 ? token.left(2) : token.right(2);
        else if (IsHalfOfDay(token))
            text += Time_.Hour < 12 ? Regional().TimeAMString : Regional().TimePMString;
        else if (letter == 'm' && lastLetter == 'h')
            text += Padded(Time_.Minute, int(token.size()));
        else
            text += PartText(token, twelveHours);
        if (letter.isLetter())
            lastLetter = letter;
    }
    return text;
}

// Before day 0 the time is subtracted: -1.25 is 06:00 on day -1.
TDateTime Combine(TDateTime date, TDateTime time) {
    return date < 0 ? date - time : date + time;
}

QString NotValid(const QString& text, const char* what) {
    return QStringLiteral("'%1' is not a valid %2").arg(text, what);
}

} // namespace

TDateTime EncodeDate(int year, int month, int day) {
    TDateTime value = 0;
    if (!TryEncodeDate(year, month, day, value))
        throw EConvertError("Invalid argument to date encode");
    return value;
}

TDateTime EncodeTime(int hour, int minute, int second, int millisecond) {
    TDateTime value = 0;
    if (!TryEncodeTime({hour, minute, second, millisecond}, value))
        throw EConvertError("Invalid argument to time encode");
    return value;
}

void DecodeDate(TDateTime date, int& year, int& month, int& day) {
    const TDateParts parts = DatePartsOf(Split(date));
    year = parts.Year;
    month = parts.Month;
    day = parts.Day;
}

void DecodeTime(TDateTime time, int& hour, int& minute, int& second, int& millisecond) {
    const TTimeParts parts = TimePartsOf(Split(time));
    hour = parts.Hour;
    minute = parts.Minute;
    second = parts.Second;
    millisecond = parts.Millisecond;
}

int DayOfWeek(TDateTime date) {
    return DayOfWeekOf(Split(date));
}

bool TryStrToDate(const QString& text, TDateTime& value) {
    TDateReader reader(text);
    return reader.ReadDate(value) && reader.AtEnd();
}

bool TryStrToTime(const QString& text, TDateTime& value) {
    TDateReader reader(text);
    return reader.ReadTime(value) && reader.AtEnd();
}

bool TryStrToDateTime(const QString& text, TDateTime& value) {
    TDateReader reader(text);
    TDateTime date = 0, time = 0;
    const bool dateOnly = reader.ReadDate(date) && reader.AtEnd();
    if (!dateOnly && !(reader.ReadTime(time) && reader.AtEnd()))
        return false;
    value = Combine(date, time);
    return true;
}

TDateTime StrToDate(const QString& text) {
    TDateTime value = 0;
    if (!TryStrToDate(text, value))
        throw EConvertError(NotValid(text, "date"));
    return value;
}

TDateTime StrToTime(const QString& text) {
    TDateTime value = 0;
    if (!TryStrToTime(text, value))
        throw EConvertError(NotValid(text, "time"));
    return value;
}

TDateTime StrToDateTime(const QString& text) {
    TDateTime value = 0;
    if (!TryStrToDateTime(text, value))
        throw EConvertError(NotValid(text, "date and time"));
    return value;
}

QString FormatDateTime(const QString& format, TDateTime value) {
    return TDateWriter(value).Write(format.isEmpty() ? "c" : format);
}

QString DateToStr(TDateTime date) {
    return FormatDateTime("ddddd", date);
}

QString TimeToStr(TDateTime time) {
    return FormatDateTime("tt", time);
}

QString DateTimeToStr(TDateTime value) {
    return FormatDateTime("c", value);
}

TTimeStamp TTimeStamp::FromDateTime(TDateTime value) {
    const TMoment moment = Split(value);
    const TDateParts date = DatePartsOf(moment);
    const TTimeParts time = TimePartsOf(moment);
    return {qint16(date.Year),    quint16(date.Month),  quint16(date.Day),        quint16(time.Hour),
            quint16(time.Minute), quint16(time.Second), quint32(time.Millisecond)};
}

bool TTimeStamp::ToDateTime(TDateTime& value) const {
    TDateTime date = 0, time = 0;
    if (!TryEncodeDate(Year, Month, Day, date) ||
        !TryEncodeTime({Hour, Minute, Second, int(Fractions)}, time))
        return false;
    value = Combine(date, time);
    return true;
}
