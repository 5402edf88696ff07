#include "cxPastedMoments.h"

#include "Clock.h"
#include "Regional.h"
#include "Text.h"
#include "cxDateUtils.h"
#include "cxDateWords.h"

#include <QRegularExpression>

static std::optional<TDateTime> MomentOf(const TTimeStamp& parts) {
    TDateTime moment = 0;
    return parts.ToDateTime(moment) ? std::optional(moment) : std::nullopt;
}

static std::optional<TDateTime> DateOf(int year, int month, int day) {
    return MomentOf({.Year = qint16(year), .Month = quint16(month), .Day = quint16(day)});
}

// Dates

// The place of a name among the user's or the English ones; -1: it is none.
template <class TNames>
static int IndexOfName(const QString& name, TNames TRegionalSettings::*longNames,
                       TNames TRegionalSettings::*shortNames) {
    static const TRegionalSettings english;
    for (const TRegionalSettings* settings : {&Regional(), &english})
        for (const TNames& names : {settings->*longNames, settings->*shortNames})
            for (size_t i = 0; i < names.size(); ++i)
                if (SameText(names[i], name))
                    return int(i);
    return -1;
}

// "Wednesday, May 8th, 2024", "8 May 2024", "May 8": a day, then perhaps the year.
static std::optional<TDateTime> ReadNamedDate(const QString& text) {
    static const QRegularExpression separators("[\\s,./-]+"), dayOrYear("^(\\d{1,2}|\\d{4})(st|nd|rd|th)?$");
    int month = 0;
    std::vector<int> numbers;
    for (const QString& word : text.split(separators, Qt::SkipEmptyParts)) {
        if (const auto number = dayOrYear.match(word); number.hasMatch())
            numbers.push_back(number.captured(1).toInt());
        else if (const int index = IndexOfName(word, &TRegionalSettings::LongMonthNames,
                                               &TRegionalSettings::ShortMonthNames);
                 index >= 0 && month == 0)
            month = index + 1;
        else if (IndexOfName(word, &TRegionalSettings::LongDayNames, &TRegionalSettings::ShortDayNames) < 0)
            return std::nullopt;
    }
    if (month == 0 || numbers.empty() || numbers.size() > 2)
        return std::nullopt;
    return DateOf(numbers.size() == 2 ? numbers[1] : DatePartOf(dpYear, Now()), month, numbers[0]);
}

// Whatever separates three numbers, they stand in the user's order, or begin with the year.
static std::optional<TDateTime> ReadDate(const QString& text) {
    static const QRegularExpression numbers("^(\\d{1,4})([-./])(\\d{1,2})\\2(\\d{1,4})$");
    static const QRegularExpression offset("^\\s*([-+]\\s*\\d+)?$");
    TDateTime date = 0;
    if (int word; FindDateWord(text, word) && offset.match(text.mid(DateWord(word).size())).hasMatch())
        return ParseDateWords(text, date) ? std::optional(DayNumberOf(date)) : std::nullopt;
    QString own = text;
    if (const auto found = numbers.match(text); found.hasMatch()) {
        if (found.capturedLength(1) == 4)
            return DateOf(found.captured(1).toInt(), found.captured(3).toInt(), found.captured(4).toInt());
        own.replace(found.captured(2), Regional().DateSeparator);
    }
    return TryStrToDate(own, date) ? std::optional(date) : ReadNamedDate(text);
}

// Times

static std::optional<TDateTime> ReadTime(const QString& text) {
    static const QRegularExpression form("^(\\d{1,2})(?:[:.h](\\d\\d)(?:[:.](\\d\\d)(?:[.,]\\d+)?)?)?"
                                         "(?:\\s?([ap])\\.?\\s?m\\.?)?(?:Z|[-+]\\d\\d:?\\d\\d)?$",
                                         QRegularExpression::CaseInsensitiveOption);
    TDateTime time = 0;
    if (TryStrToTime(text, time))
        return time;
    const auto found = form.match(text);
    const bool hasHalf = found.capturedLength(4) > 0;
    int hour = found.captured(1).toInt();
    if ((!hasHalf && found.capturedLength(2) == 0) || (hasHalf && (hour < 1 || hour > 12)))
        return std::nullopt;
    if (hasHalf)
        hour = hour % 12 + (found.captured(4).toLower() == "p" ? 12 : 0);
    return MomentOf({.Year = 1899,
                     .Month = 12,
                     .Day = 30,
                     .Hour = quint16(hour),
                     .Minute = quint16(found.captured(2).toInt()),
                     .Second = quint16(found.captured(3).toInt())});
}

TcxPastedMoment ReadPastedMoment(const QString& pasted) {
    const QString text = pasted.simplified();
    if (const auto time = ReadTime(text))
        return {{}, time};
    if (const auto date = ReadDate(text))
        return {date, {}};
    static const QRegularExpression gap("\\s*,?\\s(?:at\\s)?|(?<=\\d)T(?=\\d)");
    for (auto gaps = gap.globalMatch(text); gaps.hasNext();) {
        const auto found = gaps.next();
        const QString before = text.left(found.capturedStart());
        const QString after = text.mid(found.capturedEnd());
        for (const auto& [date, time] : {std::pair(before, after), std::pair(after, before)})
            if (const TcxPastedMoment moment{ReadDate(date), ReadTime(time)}; moment.Date && moment.Time)
                return moment;
    }
    return {};
}
