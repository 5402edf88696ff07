#include "cxDataUtils.h"

#include "Regional.h"
#include "Text.h"

#include <cmath>

QString RegionalCurrencyFormat(bool negative) {
    const TRegionalSettings& settings = Regional();
    const QString number = ",0." + QString(settings.CurrencyDecimals, '0');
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
    return pattern.isEmpty() || !partialMatch ? SameText(text, pattern)
                                              : text.startsWith(pattern, Qt::CaseInsensitive);
}
