#include "cxWrittenNumbers.h"

#include "Numbers.h"
#include "Regional.h"
#include "Text.h"
#include "cxWrittenMoments.h"

#include <QRegularExpression>

#include <algorithm>
#include <functional>

// Each kind of blank or apostrophe separates thousands as the others do.
static QChar PlainSeparator(QChar separator) {
    return separator.isSpace() ? QChar(' ') : separator == QChar(u'’') ? QChar('\'') : separator;
}

// Separators of Arabic digits have one meaning everywhere.
static QString WithOwnSeparators(QString text) {
    return text.replace(ArabicDecimalSeparator, Regional().DecimalSeparator)
        .replace(ArabicThousandSeparator, PlainSeparator(Regional().ThousandSeparator));
}

static bool AreThousands(const QString& digits, QChar separator) {
    static const QRegularExpression form("^[1-9]\\d{0,2}(,\\d{3})+$|^[1-9]\\d?(,\\d\\d)+,\\d{3}$");
    return form.match(QString(digits).replace(separator, ',')).hasMatch();
}

// Where the decimals of a number without sign and exponent begin; its size: it has none. Nothing: it can't be
// told.
static std::optional<qsizetype> PlaceOfDecimals(const QString& number) {
    const QChar decimal = Regional().DecimalSeparator;
    const QChar thousand = PlainSeparator(Regional().ThousandSeparator);
    QString separators = number;
    separators.removeIf(IsAsciiDigit);
    if (separators.isEmpty())
        return number.size();

    const QChar first = separators.front(), last = separators.back();
    const auto mayBeDecimal = [&](QChar separator) {
        return separator == decimal || separator == '.' || separator == ',';
    };
    const qsizetype place = number.lastIndexOf(last);
    if (separators.size() == 1 && last == decimal)
        return place;
    if (separators.count(first) == separators.size()) {
        const bool isThousand = first == thousand || (separators.size() > 1 && mayBeDecimal(first));
        if (AreThousands(number, first))
            return isThousand ? std::optional(number.size()) : std::nullopt;
        const bool mayBeEither = first == thousand && place > 3 && number.size() == place + 4; // "1234,000"
        return separators.size() == 1 && mayBeDecimal(first) && !mayBeEither ? std::optional(place)
                                                                             : std::nullopt;
    }
    const bool isThousand = first == thousand || mayBeDecimal(first) || first == ' ' || first == '\'';
    const bool isSplit =
        first != last && separators.count(first) == separators.size() - 1 && mayBeDecimal(last);
    return isThousand && isSplit && AreThousands(number.left(place), first) ? std::optional(place)
                                                                            : std::nullopt;
}

// Takes the user's currency from either side of the number.
static void TakeCurrency(QString& text) {
    const QString currency = PlainWriting(Regional().CurrencyString);
    const qsizetype place = currency.isEmpty() ? -1 : text.indexOf(currency, 0, Qt::CaseInsensitive);
    if (place < 0)
        return;
    const auto hasDigits = [](const QString& part) { return std::ranges::any_of(part, IsAsciiDigit); };
    const QString before = text.left(place), after = text.mid(place + currency.size());
    if (!hasDigits(before) || !hasDigits(after))
        text = before + after;
}

// The sign stands before the number, or where the user's region has it.
static bool TakeNegative(QString& text) {
    const QString form = Regional().MoneyForm(/*negative*/ true);
    const bool inBrackets = text.startsWith('(') && text.endsWith(')');
    const bool isLast = text.endsWith('-') && form.indexOf('-') > form.indexOf('n');
    const bool isFirst = text.startsWith('-');
    if (inBrackets)
        text = text.mid(1, text.size() - 2);
    else if (isFirst || text.startsWith('+'))
        text.remove(0, 1);
    else if (isLast)
        text.chop(1);
    text = text.trimmed();
    return inBrackets || isFirst || isLast;
}

std::optional<TcxWrittenNumber> ReadWrittenNumber(const QString& text) {
    static const QRegularExpression form("^([^eE]*\\d[^eE]*)([eE][-+]?\\d*)?$");
    QString plain = PlainWriting(text).replace(QChar(u'−'), '-').replace(QChar(u'’'), '\'');
    TakeCurrency(plain);
    plain = WithOwnSeparators(plain.trimmed());
    const bool isNegative = TakeNegative(plain);
    const auto found = form.match(plain);
    QString number = found.captured(1);
    const auto place = found.hasMatch() ? PlaceOfDecimals(number) : std::nullopt;
    if (!place)
        return std::nullopt;
    const auto digits = [](QString part) { return part.removeIf(std::not_fn(IsAsciiDigit)); };
    TcxWrittenNumber written;
    const QString decimals = digits(number.mid(*place));
    written.Decimals = int(decimals.size());
    written.MayBeThousands = std::ranges::all_of(number.left(*place), IsAsciiDigit) &&
                             *place < number.size() && AreThousands(number, number[*place]);
    TDecimal::FromText((isNegative ? "-" : "") + digits(number.left(*place)) + Regional().DecimalSeparator +
                           decimals + found.captured(2),
                       written.Value);
    return written;
}

// Whatever the format adds: the text is the one that it gives for this number.
std::optional<TcxWrittenNumber> ReadFormattedNumber(const QString& text, const QString& format) {
    static const QRegularExpression digits("\\d(.*\\d)?");
    const QString plain = PlainWriting(text);
    auto written = ReadWrittenNumber(digits.match(plain).captured());
    if (!written || format.isEmpty())
        return std::nullopt;
    for (const QString sign : {"", "-"}) {
        TDecimal::FromText(sign + written->Value.ToText(), written->Value);
        if (PlainWriting(FormatFloat(format, written->Value)) == plain)
            return written;
    }
    return std::nullopt;
}

bool TcxWrittenNumber::IsTooLarge() const {
    return Value.Absolute() > TDecimal(17, -307);
}

std::optional<double> FloatOfWrittenNumber(const QString& text) {
    const auto written = ReadWrittenNumber(text);
    return written && !written->IsTooLarge() ? std::optional(written->Value.ToDouble()) : std::nullopt;
}

TVariant ValueOfWrittenNumber(const QString& text) {
    const auto written = ReadWrittenNumber(text);
    if (!written || written->IsTooLarge())
        return TVariant::Null();
    qint64 whole = 0;
    const bool isGreat = written->Value.HighestPlace() >= TDecimal::DoubleDigits;
    const bool isWhole = written->Value.Decimals() == 0 && written->Value.ToWhole(whole);
    return isGreat && isWhole ? TVariant(whole) : TVariant(written->Value.ToDouble());
}

std::optional<int> DecimalsOfBegunNumber(const QString& text) {
    const QString currency = Regional().CurrencyString;
    const bool isOpen = text.startsWith('(') && !text.endsWith(')');
    std::optional<int> least;
    if (text == "+") // nobody types it
        return least;
    for (qsizetype typed = 0; typed <= currency.size(); ++typed)
        for (const char* rest : {"", "0", "00", "000"})
            for (const QString& decimals : {QString(), Regional().DecimalSeparator + QString("0")}) {
                const QString whole = text + currency.mid(typed) + rest + decimals + (isOpen ? ")" : "");
                const auto number = ReadWrittenNumber(whole);
                if (number && number->Decimals < least.value_or(INT_MAX))
                    least = number->Decimals;
            }
    return least;
}
