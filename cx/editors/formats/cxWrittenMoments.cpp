#include "cxWrittenMoments.h"

#include "Clock.h"
#include "Regional.h"
#include "Text.h"
#include "cxDateUtils.h"
#include "cxDateWords.h"

#include <QRegularExpression>

// An input method for Japanese may write "９：３０".
static QChar OfOrdinaryWidth(QChar character) {
    constexpr int distance = u'！' - u'!';
    if (character == u'￥')
        return u'¥';
    return character >= u'！' && character <= u'～' ? QChar(character.unicode() - distance) : character;
}

QString PlainWriting(const QString& text) {
    QString plain;
    for (const QChar character : text)
        if (character.category() != QChar::Other_Format)
            plain += character.isDigit() ? QChar('0' + character.digitValue()) : OfOrdinaryWidth(character);
    return plain.simplified();
}

// AM and PM come first in some languages.
static bool BeginsMoment(QChar character) {
    const auto isFirst = [&](const QString& name) { return BeginsWithText(name, QString(character)); };
    const QString halves[] = {Regional().TimeAMString, Regional().TimePMString, "AM", "PM"};
    return character.isDigit() || QStringLiteral(":.,").contains(character) ||
           std::ranges::any_of(halves, isFirst) || std::ranges::any_of(Regional().LongMonthNames, isFirst) ||
           std::ranges::any_of(Regional().LongDayNames, isFirst) ||
           std::ranges::any_of(DateWords,
                               [&](const auto& word) { return isFirst(ResolveResourceString(word)); });
}

bool MayBecomeMoment(const QString& written) {
    static const QRegularExpression tooLong("\\d{9}|\\d\\D\\d{5}|\\d{4}\\D\\d+\\D\\d{3}");
    return (written.size() > 1 || BeginsMoment(written[0])) && !PlainWriting(written).contains(tooLong);
}

static std::optional<TDateTime> MomentOf(const TTimeStamp& parts) {
    TDateTime moment = 0;
    return parts.ToDateTime(moment) ? std::optional(moment) : std::nullopt;
}

static std::optional<TDateTime> DateOf(int year, int month, int day) {
    return MomentOf({.Year = qint16(year), .Month = quint16(month), .Day = quint16(day)});
}

// Dates

static std::optional<TDateTime> ReadRegionalDate(const QString& text) {
    TDateTime date = 0;
    return TryStrToDate(text, date) ? std::optional(date) : std::nullopt;
}

// Without the dot of an abbreviation.
static QString PlainName(const QString& name) {
    const QString plain = PlainWriting(name);
    return plain.endsWith('.') ? plain.chopped(1) : plain;
}

// "Mo, 13.5.2024" or "2024年5月13日月曜日" without the day of the week.
static QString WithoutDayName(const QString& text) {
    static const QRegularExpression gap("^[., ]+|[, ]+$");
    for (const auto* names : {&Regional().LongDayNames, &Regional().ShortDayNames})
        for (const QString& each : *names) {
            const QString name = PlainName(each);
            if (!name.isEmpty() && BeginsWithText(text, name))
                return text.mid(name.size()).remove(gap);
            if (!name.isEmpty() && SameText(text.right(name.size()), name))
                return text.chopped(name.size()).remove(gap);
        }
    return text;
}

// Whatever separates three numbers, they stand in the user's order, or in the only one that gives a date.
static std::optional<TDateTime> ReadNumberedDate(const QString& text) {
    static const QRegularExpression form("^(\\d+)([^\\d\\s]| )(\\d+)\\2(\\d+)\\2?$");
    static const QRegularExpression blanks(" ?([^\\w\\s]) ?");
    static const QRegularExpression units("[年月년월] ?(?=\\d)"), lastUnit("[日일]$");
    const auto found =
        form.match(WithoutDayName(text).replace(units, "/").remove(lastUnit).replace(blanks, "\\1"));
    const QString first = found.captured(1), second = found.captured(3), third = found.captured(4);
    if (!found.hasMatch() || second.size() > 2 ||
        !(' ' + DateSeparators.toString() + Regional().DateSeparator).contains(found.captured(2)))
        return std::nullopt;
    if (first.size() == 4)
        return DateOf(first.toInt(), second.toInt(), third.toInt());
    if (const auto date = ReadRegionalDate(QStringList{first, second, third}.join(Regional().DateSeparator)))
        return date;
    if (third.size() != 4 || first.size() > 2)
        return std::nullopt;
    const auto dayFirst = DateOf(third.toInt(), second.toInt(), first.toInt());
    const auto monthFirst = DateOf(third.toInt(), first.toInt(), second.toInt());
    return !dayFirst ? monthFirst : !monthFirst || monthFirst == dayFirst ? dayFirst : std::nullopt;
}

// The place of a name among the user's or the English ones; -1: it is none.
template <class TNames>
static int IndexOfName(const QString& name, TNames TRegionalSettings::*longNames,
                       TNames TRegionalSettings::*shortNames) {
    static const TRegionalSettings english;
    for (const TRegionalSettings* settings : {&Regional(), &english})
        for (const TNames& names : {settings->*longNames, settings->*shortNames})
            for (size_t i = 0; i < names.size(); ++i)
                if (SameText(PlainName(names[i]), name))
                    return int(i);
    return -1;
}

// The user's months may have names of several words, as "12 r sar": each becomes one that has none. The last
// comes first, as its name may end like that of another.
static QString WithShortMonths(QString text) {
    static const TRegionalSettings english;
    for (const auto* names : {&Regional().LongMonthNames, &Regional().ShortMonthNames})
        for (size_t i = names->size(); i-- > 0;)
            if (const QString name = PlainName((*names)[i]); name.contains(' '))
                text.replace(name, english.ShortMonthNames[i], Qt::CaseInsensitive);
    return text;
}

static QStringList WordsOf(const QString& text) {
    static const QRegularExpression separators("[\\s,./-]+");
    return text.split(separators, Qt::SkipEmptyParts);
}

// As in the user's long dates, "d 'de' MMMM 'de' yyyy".
static bool IsBetweenParts(const QString& word) {
    const QStringList parts = Regional().LongDateFormat.split('\'');
    for (qsizetype quoted = 1; quoted < parts.size(); quoted += 2)
        if (WordsOf(parts[quoted]).contains(word, Qt::CaseInsensitive))
            return true;
    return false;
}

// "Wednesday, May 8th, 2024", "8 May 24", "May 8": a day, then perhaps the year. One of four digits may come
// first.
static std::optional<TDateTime> ReadNamedDate(const QString& text) {
    static const QRegularExpression dayOrYear("^(\\d{1,2}|\\d{4})(st|nd|rd|th)?$");
    int month = 0;
    QStringList numbers;
    for (const QString& word : WordsOf(WithShortMonths(text))) {
        if (const auto number = dayOrYear.match(word); number.hasMatch())
            numbers += number.captured(1);
        else if (const int index = IndexOfName(word, &TRegionalSettings::LongMonthNames,
                                               &TRegionalSettings::ShortMonthNames);
                 index >= 0 && month == 0)
            month = index + 1;
        else if (IndexOfName(word, &TRegionalSettings::LongDayNames, &TRegionalSettings::ShortDayNames) < 0 &&
                 !IsBetweenParts(word))
            return std::nullopt;
    }
    if (month == 0 || numbers.empty() || numbers.size() > 2)
        return std::nullopt;
    if (numbers.size() == 1)
        return DateOf(DatePartOf(dpYear, Now()), month, numbers[0].toInt());
    if (numbers[0].size() == 4)
        numbers.swapItemsAt(0, 1);
    const int year = numbers[1].toInt();
    return numbers[1].size() == 1
               ? std::nullopt
               : DateOf(numbers[1].size() == 2 ? YearOfTwoDigits(year) : year, month, numbers[0].toInt());
}

static std::optional<TcxWrittenDate> ReadDate(const QString& text) {
    if (TDateTime moment = 0; ParseDateWords(text, moment)) {
        const int year = DatePartOf(dpYear, moment);
        const TDateTime time = TimePartOf(moment);
        if (year < 1 || year > 9999)
            return std::nullopt;
        return TcxWrittenDate{DayNumberOf(moment), time == 0 ? std::nullopt : std::optional(time)};
    }
    for (const auto read : {ReadNumberedDate, ReadNamedDate, ReadRegionalDate})
        if (const auto date = read(text))
            return TcxWrittenDate{*date, {}};
    return std::nullopt;
}

// Times

// Takes AM or PM from either end, in the user's words or the usual ones. Answers the hours that it adds.
static std::optional<int> TakeHalfOfDay(QString& text) {
    const std::pair<QString, int> halves[] = {{Regional().TimeAMString, 0},
                                              {Regional().TimePMString, 12},
                                              {"a.m.", 0},
                                              {"p.m.", 12},
                                              {"am", 0},
                                              {"pm", 12},
                                              {"a", 0},
                                              {"p", 12}};
    std::optional<int> hours;
    QString rest = text;
    for (const auto& [word, added] : halves) {
        const QString half = PlainWriting(word);
        const qsizetype restSize = text.size() - half.size();
        if (half.isEmpty() || restSize >= rest.size() || restSize <= 0) // the longest counts
            continue;
        const bool isLast = text.endsWith(half, Qt::CaseInsensitive);
        if (!isLast && !text.startsWith(half, Qt::CaseInsensitive))
            continue;
        rest = isLast ? text.left(restSize) : text.right(restSize);
        hours = added;
    }
    text = rest.trimmed();
    return hours;
}

// "9:00-10:00" are two, so only seconds have a time zone behind them.
static std::optional<TDateTime> ReadTime(QString text) {
    static const QRegularExpression form(
        "^(\\d{1,2})(?:(?: ?h ?|[:.,])(\\d\\d)(?:[:.,](\\d\\d)(?:[:.,](\\d+))?(?: ?[-+]\\d\\d:?\\d\\d)?)?)?"
        " ?[hZ]?$",
        QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression units("[時时시分분] ?(?=\\d)"), lastUnit("[分분秒초]$");
    const auto half = TakeHalfOfDay(text);
    text.replace(units, ":").remove(lastUnit).replace(Regional().TimeSeparator, ':');
    const auto found = form.match(text);
    int hour = found.captured(1).toInt();
    if (!found.hasMatch() || (!half && found.capturedLength(2) == 0) || (half && hour > 12))
        return std::nullopt;
    if (half)
        hour = hour % 12 + *half;
    return MomentOf({.Year = 1899,
                     .Month = 12,
                     .Day = 30,
                     .Hour = quint16(hour),
                     .Minute = quint16(found.captured(2).toInt()),
                     .Second = quint16(found.captured(3).toInt()),
                     .Fractions = found.captured(4).leftJustified(3, '0', /*truncate*/ true).toUInt()});
}

// Both

static std::optional<TcxWrittenDate> ReadDateBesideTime(const QString& text) {
    static const QRegularExpression gap(" ?,? (?:at )?|(?<=\\d)T(?=\\d)");
    for (auto gaps = gap.globalMatch(text); gaps.hasNext();) {
        const auto found = gaps.next();
        const QString before = text.left(found.capturedStart());
        const QString after = text.mid(found.capturedEnd());
        for (const auto& [datePart, timePart] : {std::pair(before, after), std::pair(after, before)})
            if (const auto time = ReadTime(timePart))
                if (const auto date = ReadDate(datePart); date && !date->Time)
                    return TcxWrittenDate{date->Date, time};
    }
    return std::nullopt;
}

std::optional<TcxWrittenDate> ReadWrittenDate(const QString& text) {
    const QString plain = PlainWriting(text);
    const auto date = ReadDate(plain);
    return date ? date : ReadDateBesideTime(plain);
}

std::optional<TDateTime> ReadWrittenTime(const QString& text) {
    const QString plain = PlainWriting(text);
    if (const auto time = ReadTime(plain))
        return time;
    const auto date = ReadDateBesideTime(plain);
    return date ? date->Time : std::nullopt;
}
