#include "cxDataUtils.h"

#include "Regional.h"
#include "Text.h"

#include <cmath>

static QString AmountFormat() {
    return ",0." + QString(Regional().CurrencyDecimals, '0');
}

QString RegionalCurrencyFormat(bool negative) {
    const TRegionalSettings& settings = Regional();
    const QString number = AmountFormat();
    QString symbol;
    for (const QChar c : settings.CurrencyString)
        symbol += c == ',' || c == '.' ? QStringLiteral("'%1'").arg(c) : QString(c);
    const QString form = settings.MoneyForm(negative);
    if (!negative && (symbol.isEmpty() || form.isEmpty()))
        return number;
    QString format;
    for (const QChar c : form)
        format += c == 's' ? symbol : c == 'n' ? number : QString(c);
    return format;
}

QString WithAmountDecimals(const QString& currencyFormat, int most) {
    const QString more(std::max(most - Regional().CurrencyDecimals, 0), '#');
    return QString(currencyFormat).replace(AmountFormat(), AmountFormat() + more);
}

TDateTime DateWithoutTime(TDateTime value) {
    return std::trunc(value);
}

TDateTime TimeWithoutDate(TDateTime value) {
    return value - std::trunc(value);
}

int RegionalFirstWeekDay() {
    return (Regional().FirstDayOfWeek + 1) % 7;
}

TDateTime StartOfWeek(TDateTime value) {
    const int day = DayOfWeek(value) - 1;
    return DateWithoutTime(value) - (day - RegionalFirstWeekDay() + 7) % 7;
}

bool SameTextOrPrefix(const QString& text, const QString& pattern, bool partialMatch) {
    return pattern.isEmpty() || !partialMatch ? SameText(text, pattern) : BeginsWithText(text, pattern);
}
