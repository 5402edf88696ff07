#include "cxDateUtils.h"

#include "Clock.h"
#include "Regional.h"
#include "Text.h"
#include "cxClasses.h"
#include "cxDateWords.h"
#include "cxFormatController.h"
#include "cxVariants.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>

std::function<bool(const QString& text, TDateTime& date)> DateWordsHook;

void ShiftYearMonth(int& year, int& month, int delta) {
    year += delta / 12;
    month += delta % 12;
    if (month < 1) {
        --year;
        month += 12;
    } else if (month > 12) {
        ++year;
        month -= 12;
    }
}

int DatePartOf(TDatePart part, TDateTime value) {
    int parts[3];
    DecodeDate(value, parts[dpYear], parts[dpMonth], parts[dpDay]);
    return parts[part];
}

bool YearIsLeap(int year) {
    return (year % 4 == 0 && year % 100 != 0) || year % 400 == 0;
}

int MonthDayCount(int year, int month) {
    static constexpr int Counts[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return Counts[month - 1] + (month == 2 && YearIsLeap(year) ? 1 : 0);
}

int ClampDayToMonth(int year, int month, int day) {
    return std::clamp(day, 1, MonthDayCount(year, month));
}

TDateTime DayNumberOf(TDateTime value) {
    return std::trunc(value + std::copysign(1e-11, value));
}

TDateTime TimePartOf(TDateTime value) {
    int hour, minute, second, millisecond;
    DecodeTime(value, hour, minute, second, millisecond);
    return EncodeTime(hour, minute, second, millisecond);
}

bool FindDateWord(const QString& text, int& index) {
    qsizetype longest = 0;
    for (int i = 0; i < DateWordCount; ++i) {
        const QString word = DateWord(i);
        if (word.size() > longest && BeginsWithText(text, word)) {
            longest = word.size();
            index = i;
        }
    }
    return longest > 0;
}

static TDateTime DateOfWord(int word) {
    const TDateTime today = Date();
    const int weekDay = DayOfWeek(today);
    if (word >= dwSunday && word < dwFirst)
        return today + (word - dwSunday + 1 - weekDay + 7) % 7; // the next one; today is one too
    if (word >= dwFirst && word < dwBeginOfMonth)
        return today + (word - dwFirst + 1 - weekDay); // of this week
    int year, month, day;
    DecodeDate(today, year, month, day);
    switch (word) {
    case dwYesterday:
        return today - 1;
    case dwTomorrow:
        return today + 1;
    case dwBeginOfMonth:
        return today - day + 1;
    case dwEndOfMonth:
        return today - day + MonthDayCount(year, month);
    case dwNow:
        return Now();
    default:
        return today;
    }
}

bool ParseDateWords(const QString& text, TDateTime& date) {
    static const QRegularExpression offset("^\\s*(?:([-+])\\s*(\\d{1,8}))?$");
    const QString trimmed = text.trimmed();
    int word = 0;
    const auto found = FindDateWord(trimmed, word) ? offset.match(trimmed.mid(DateWord(word).size()))
                                                   : QRegularExpressionMatch();
    if (!found.hasMatch())
        return DateWordsHook && DateWordsHook(text, date);
    const int days = found.captured(2).toInt();
    date = DateOfWord(word) + (found.captured(1) == "-" ? -days : days);
    return true;
}

bool ConvertTextToDate(const QString& text, TDateTime& date) {
    if (TryStrToDateTime(text, date))
        return true;
    date = NullDate;
    return false;
}

TDateTime MomentOfValue(const TVariant& value) {
    TDateTime moment = 0;
    if (VarIsStr(value))
        return TryStrToDateTime(value.ToText(), moment) ? moment : 0;
    return IsDateVariant(value) || IsNumericVariant(value) ? value.ToDate() : 0;
}

QString DateToLocaleText(TDateTime value) {
    if (value == NullDate)
        return {};
    const QString date = DateToStr(value);
    return TimePartOf(value) == 0 ? date : date + ' ' + TimeToStr(value);
}

QString DateToDisplayText(TDateTime value, bool useFormat) {
    if (value == NullDate || !useFormat)
        return DateToLocaleText(value);
    return FormatDateTime(FormatControllerInstance().MaskDateFormat(), value);
}

static QString Quoted(QString text) {
    return '\'' + text.replace('\'', "''") + '\'';
}

template <class TTexts>
static QString AnyOf(const TTexts& texts) {
    QStringList quoted;
    for (const QString& text : texts)
        quoted += Quoted(text);
    return quoted.join('|');
}

// Names as "12月", which nobody types into a date of numbers, would keep the separator from coming behind 12.
static QString MonthMask(const QString& format) {
    const QString number = "(0?[1-9]|1[012])";
    const auto& names = format.contains("mmmm") ? Regional().LongMonthNames : Regional().ShortMonthNames;
    const bool areNumbers = names.front().contains(QRegularExpression("^\\d"));
    return areNumbers && !format.contains("mmm") ? number : '(' + number + "|(" + AnyOf(names) + "))";
}

static QString PartMask(QChar letter, const QString& format) {
    const bool hasLongYear = format.contains("yyyy");
    switch (letter.unicode()) {
    case 'd':
        return "([012]?[1-9]|[123]0|31)";
    case 'm':
        return MonthMask(format);
    case 'y':
        return hasLongYear ? "\\d\\d\\d\\d" : "\\d\\d";
    default:
        if (hasLongYear)
            return "\\d\\d\\d\\d";
        return Regional().ShortDateFormat.contains("ee") ? "\\d\\d" : "([1-9]?\\d)";
    }
}

QString DateFormatToRegExprMask(const QString& dateFormat, bool addWords) {
    const QString format = dateFormat.toLower();
    if (format.contains('g'))
        return {};
    static constexpr QStringView PartLetters = u"demy";
    QString mask;
    QChar last;
    for (const QChar letter : format) {
        if (!PartLetters.contains(letter)) {
            if (last.isNull())
                return {};
            continue;
        }
        if (letter == last)
            continue;
        if (!mask.isEmpty())
            mask += Quoted(Regional().DateSeparator);
        mask += PartMask(letter, format);
        last = letter;
    }
    if (!addWords || mask.isEmpty())
        return mask;
    QStringList words;
    for (int i = 0; i < DateWordCount; ++i)
        words += DateWord(i);
    return '(' + mask + ")|((" + AnyOf(words) + ")((\\+|-)\\d(\\d(\\d(\\d?)?)?)?)?)";
}
