#include "Numbers.h"

#include "Decimal.h"
#include "Exceptions.h"
#include "Regional.h"

#include <cmath>
#include <limits>

namespace {

// The value of a digit, or a number above every base.
int DigitValue(QChar character) {
    const char16_t code = character.unicode();
    if (code >= '0' && code <= '9')
        return code - '0';
    const char16_t lower = code | 0x20;
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : 16;
}

} // namespace

bool TryStrToInt(const QString& text, int& value) {
    QStringView rest(text);
    while (rest.startsWith(' '))
        rest = rest.mid(1);
    const bool negative = rest.startsWith('-');
    if (negative || rest.startsWith('+'))
        rest = rest.mid(1);

    const int prefix = rest.startsWith('$') ? 1 : rest.startsWith(u"0x", Qt::CaseInsensitive) ? 2 : 0;
    const int base = prefix > 0 ? 16 : 10;
    rest = rest.mid(prefix);
    if (rest.isEmpty())
        return false;

    // Hexadecimal digits give the 32 bits as they stand, so $FF000000 is a negative number.
    const qint64 limit = base == 16 ? std::numeric_limits<quint32>::max()
                                    : qint64(std::numeric_limits<int>::max()) + (negative ? 1 : 0);
    qint64 number = 0;
    for (const QChar character : rest) {
        const int digit = DigitValue(character);
        if (digit >= base)
            return false;
        number = number * base + digit;
        if (number > limit)
            return false;
    }
    value = int(quint32(negative ? -number : number));
    return true;
}

int StrToInt(const QString& text) {
    int value = 0;
    if (!TryStrToInt(text, value))
        throw EConvertError(QStringLiteral("'%1' is not a valid integer value").arg(text));
    return value;
}

int StrToIntDef(const QString& text, int defaultValue) {
    int value = 0;
    return TryStrToInt(text, value) ? value : defaultValue;
}

bool TextToFloat(const QString& text, double& value) {
    TDecimal number;
    if (!TDecimal::FromText(text, number))
        return false;
    const double result = number.ToDouble();
    if (!std::isfinite(result) || (result == 0 && !number.IsZero()))
        return false;
    value = result;
    return true;
}

double StrToFloat(const QString& text) {
    double value = 0;
    if (!TextToFloat(text, value))
        throw EConvertError(QStringLiteral("'%1' is not a valid floating point value").arg(text));
    return value;
}

QString FloatToStr(double value) {
    return FloatToStrF(value, TFloatFormat::General, TDecimal::DoubleDigits, 0);
}

QString FloatToStrF(double value, TFloatFormat format, int precision, int digits) {
    if (!std::isfinite(value))
        return std::isnan(value) ? "NAN" : value < 0 ? "-INF" : "INF";
    const TDecimal number = TDecimal::FromDouble(value, precision);
    if (format == TFloatFormat::Exponent)
        return number.ToExponentText(precision, digits);
    if (format == TFloatFormat::General || number.HighestPlace() >= precision)
        return number.ToText(precision);
    if (format != TFloatFormat::Currency)
        return number.ToFixedText(digits, format == TFloatFormat::Number);

    const TDecimal amount = number.Rounded(-digits);
    return Regional()
        .MoneyForm(amount.Negative())
        .replace('n', amount.Absolute().ToFixedText(digits, true))
        .replace('s', Regional().CurrencyString);
}

int MulDiv(int a, int b, int divisor) {
    if (divisor == 0)
        return -1;
    const qint64 product = qint64(a) * b;
    const qint64 half = std::abs(qint64(divisor)) / 2;
    return int((product + (product < 0 ? -half : half)) / divisor);
}

qint64 Round(double value) {
    return std::llrint(value);
}
