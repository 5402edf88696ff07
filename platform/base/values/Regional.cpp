#include "Regional.h"

#include "Clock.h"
#include "Dates.h"

#include <QRegularExpression>
#include <QStringList>

#include <algorithm>
#include <map>

namespace {

// The indexes are the values of CurrencyFormat and NegCurrFormat.
const QStringList PositiveForms = {"sn", "ns", "s n", "n s"};
const QStringList NegativeForms = {"(sn)", "-sn",  "s-n",  "sn-",  "(ns)", "-ns",  "n-s",   "ns-",
                                   "-n s", "-s n", "n s-", "s n-", "s -n", "n- s", "(s n)", "(n s)"};

int CurrencyForm(const QLocale& locale, double amount, const QStringList& forms) {
    QString text = locale.toCurrencyString(amount, "s", 0);
    text.replace(locale.toString(1), "n").replace(locale.negativeSign(), "-").replace(QChar(0x2212), '-');
    text = text.simplified().remove(QRegularExpression("[^sn() -]"));
    return std::max(int(forms.indexOf(text)), 0);
}

int DecimalsOfCurrency(const QLocale& locale) {
    const auto one = locale.toCurrencyString(1.0, "s").toUcs4(); // some digits take two QChars
    return int(std::ranges::count_if(one, [](char32_t c) { return QChar::isDigit(c); })) - 1;
}

// The format without quoted texts and writing direction marks, which stand between the parts in some locales.
QString BareFormat(const QString& format) {
    return QString(format).remove(QRegularExpression("'[^']*'|[\\x{200e}\\x{200f}]"));
}

// The parts of a date or time format with the separator's placeholder between them. What a locale writes
// beyond that ("d. M. yyyy", "yyyy. MM. dd.") would only hinder typing.
QString PlainFormat(const QString& format, const QString& letters, QChar placeholder) {
    QStringList parts;
    const QRegularExpression part(QString("([%1])\\1*").arg(letters));
    for (auto match = part.globalMatch(format); match.hasNext();)
        parts << match.next().captured();
    return parts.join(placeholder);
}

// The first character between two parts that is no blank.
QChar SeparatorOf(const QString& format, const QString& letters, QChar otherwise) {
    const QRegularExpression between(QString("[%1]\\s*([^%1\\s])").arg(letters));
    const QString separator = between.match(format).captured(1);
    return separator.isEmpty() ? otherwise : separator[0];
}

// Two letters with their marks: some locales have none that are shorter than "Lin" or "Su.".
QString ShortestDayName(const QLocale& locale, int isoDay) {
    static const QRegularExpression letters("^([^.]\\pM*){1,2}");
    return letters.match(locale.standaloneDayName(isoDay, QLocale::NarrowFormat)).captured();
}

void TakeNames(TRegionalSettings& settings, const QLocale& locale) {
    for (int month = 0; month < 12; ++month) {
        // Without the dot of an abbreviation: users type "8.Jan.2024", not "8.Jan..2024".
        settings.ShortMonthNames[month] =
            locale.monthName(month + 1, QLocale::ShortFormat).remove(QRegularExpression("\\.+$"));
        settings.LongMonthNames[month] = locale.monthName(month + 1, QLocale::LongFormat);
        settings.LoneMonthNames[month] = locale.standaloneMonthName(month + 1, QLocale::LongFormat);
    }
    for (int day = 0; day < 7; ++day) {
        const int isoDay = day == 0 ? 7 : day;
        settings.ShortestDayNames[day] = ShortestDayName(locale, isoDay);
        settings.ShortDayNames[day] = locale.dayName(isoDay, QLocale::ShortFormat);
        settings.LongDayNames[day] = locale.dayName(isoDay, QLocale::LongFormat);
    }
}

TRegionalSettings& Current() {
    static TRegionalSettings settings;
    return settings;
}

struct TRegionalListener {
    std::function<void()> After, Before;
};

std::map<int, TRegionalListener>& Listeners() {
    static std::map<int, TRegionalListener> listeners;
    return listeners;
}

} // namespace

TRegionalSettings::TRegionalSettings() {
    TakeNames(*this, QLocale::c());
}

TRegionalSettings::TRegionalSettings(const QLocale& locale) {
    const QString date = BareFormat(locale.dateFormat(QLocale::ShortFormat));
    const QString time = BareFormat(locale.timeFormat(QLocale::ShortFormat));
    DateSeparator = SeparatorOf(date, "dMy", DateSeparator);
    TimeSeparator = SeparatorOf(time, "hHm", TimeSeparator);

    // Two digits would lose the century of every date that goes through a text.
    ShortDateFormat = PlainFormat(date, "dMy", '/').replace(QRegularExpression("y+"), "yyyy");
    LongDateFormat = locale.dateFormat(QLocale::LongFormat);
    const QString clock =
        PlainFormat(time, "hHm", ':').toLower().replace(QRegularExpression("m+"), "mm"); // 9:05, never 9:5
    const QString half = time.contains('a', Qt::CaseInsensitive) ? " AMPM" : "";
    ShortTimeFormat = clock + half;
    LongTimeFormat = clock + ":ss" + half;
    TimeAMString = locale.amText();
    TimePMString = locale.pmText();

    if (locale.decimalPoint() != ArabicDecimalSeparator) {
        DecimalSeparator = locale.decimalPoint()[0];
        ThousandSeparator = locale.groupSeparator()[0];
    }
    HigherGroups = locale.toString(10'000'000).count(locale.groupSeparator()) > 2 ? 2 : 3;
    CurrencyString = locale.currencySymbol();
    CurrencyFormat = CurrencyForm(locale, 1, PositiveForms);
    NegCurrFormat = CurrencyForm(locale, -1, NegativeForms);
    CurrencyDecimals = DecimalsOfCurrency(locale);
    FirstDayOfWeek = locale.firstDayOfWeek() - Qt::Monday;
    TakeNames(*this, locale);
}

QString TRegionalSettings::MoneyForm(bool negative) const {
    return negative ? NegativeForms.value(NegCurrFormat) : PositiveForms.value(CurrencyFormat);
}

int YearOfTwoDigits(int digits) {
    int first = 0, month = 0, day = 0;
    DecodeDate(Now(), first, month, day);
    first -= 50;
    const int year = first / 100 * 100 + digits;
    return year < first ? year + 100 : year;
}

const TRegionalSettings& Regional() {
    return Current();
}

// Listeners may add or remove others.
static void Tell(std::function<void()> TRegionalListener::*told) {
    const auto listeners = Listeners();
    for (const auto& [id, listener] : listeners)
        if (Listeners().contains(id) && listener.*told)
            (listener.*told)();
}

void SetRegional(const TRegionalSettings& settings) {
    Tell(&TRegionalListener::Before);
    Current() = settings;
    Tell(&TRegionalListener::After);
}

int AddRegionalListener(std::function<void()> after, std::function<void()> before) {
    static int lastId = 0;
    Listeners()[++lastId] = {std::move(after), std::move(before)};
    return lastId;
}

void RemoveRegionalListener(int id) {
    Listeners().erase(id);
}
