#include "Decimal.h"

#include "Regional.h"

#include <algorithm>

namespace {

// The digits at the front of a text, taken from it.
QByteArray TakeDigits(QStringView& text) {
    QByteArray digits;
    while (digits.size() < text.size() && text[digits.size()] >= '0' && text[digits.size()] <= '9')
        digits += char(text[digits.size()].unicode());
    text = text.mid(digits.size());
    return digits;
}

bool TakeSign(QStringView& text) {
    const bool negative = text.startsWith('-');
    if (negative || text.startsWith('+'))
        text = text.mid(1);
    return negative;
}

// An exponent beyond every number, yet safe to calculate with.
constexpr int MaxExponent = 100000;

int ExponentOf(const QByteArray& digits) {
    int exponent = 0;
    for (const char digit : digits)
        exponent = std::min(exponent * 10 + digit - '0', MaxExponent);
    return exponent;
}

} // namespace

TDecimal::TDecimal(qint64 number, int decimals) : Digits_(QByteArray::number(number)), Negative_(number < 0) {
    if (Negative_)
        Digits_.remove(0, 1);
    Point_ = int(Digits_.size()) - decimals;
    Normalize();
}

TDecimal TDecimal::FromDouble(double value, int digits) {
    // "-1.25e+02"
    const QByteArray text = QByteArray::number(value, 'e', std::clamp(digits, 1, MaxDigits) - 1);
    const auto exponent = text.indexOf('e');
    TDecimal result;
    result.Negative_ = value < 0;
    result.Digits_ = text.left(exponent).replace('-', "").replace('.', "");
    result.Point_ = text.mid(exponent + 1).toInt() + 1;
    result.Normalize();
    return result;
}

bool TDecimal::FromText(const QString& text, TDecimal& value) {
    QStringView rest = QStringView(text).trimmed();
    TDecimal result;
    result.Negative_ = TakeSign(rest);
    result.Digits_ = TakeDigits(rest);
    result.Point_ = int(result.Digits_.size());
    const bool hasSeparator = rest.startsWith(Regional().DecimalSeparator);
    if (hasSeparator) {
        rest = rest.mid(1);
        result.Digits_ += TakeDigits(rest);
    }
    if (result.Digits_.isEmpty() && !hasSeparator)
        return false;
    if (rest.startsWith('e', Qt::CaseInsensitive)) {
        rest = rest.mid(1);
        const bool negative = TakeSign(rest);
        const int exponent = ExponentOf(TakeDigits(rest));
        result.Point_ += negative ? -exponent : exponent;
    }
    if (!rest.isEmpty())
        return false;
    result.Normalize();
    value = result.RoundedToDigits(MaxDigits);
    return true;
}

void TDecimal::Normalize() {
    qsizetype zeros = 0;
    while (zeros < Digits_.size() && Digits_[zeros] == '0')
        ++zeros;
    Digits_.remove(0, zeros);
    Point_ -= int(zeros);
    while (Digits_.endsWith('0'))
        Digits_.chop(1);
    if (Digits_.isEmpty()) {
        Point_ = 0;
        Negative_ = false;
    }
}

QChar TDecimal::Digit(int place) const {
    const int index = HighestPlace() - place;
    return index >= 0 && index < Digits_.size() ? QChar(Digits_[index]) : QChar('0');
}

TDecimal TDecimal::Absolute() const {
    TDecimal result = *this;
    result.Negative_ = false;
    return result;
}

TDecimal TDecimal::Shifted(int places) const {
    TDecimal result = *this;
    if (!IsZero())
        result.Point_ += places;
    return result;
}

TDecimal TDecimal::Rounded(int lowestPlace) const {
    return RoundedToDigits(Point_ - lowestPlace);
}

TDecimal TDecimal::RoundedToDigits(int digits) const {
    if (digits >= Digits_.size())
        return *this;
    if (digits < 0)
        return {};
    TDecimal result = *this;
    const bool up = Digits_[digits] >= '5';
    result.Digits_.truncate(digits);
    if (up) {
        while (result.Digits_.endsWith('9'))
            result.Digits_.chop(1);
        if (result.Digits_.isEmpty()) {
            result.Digits_ = "1";
            ++result.Point_;
        } else {
            ++result.Digits_.back();
        }
    }
    result.Normalize();
    return result;
}

bool TDecimal::ToWhole(qint64& value) const {
    constexpr int maxPlace = 18;
    if (HighestPlace() > maxPlace)
        return false;
    bool fits = false;
    const qint64 nearest = Rounded(0).ToFixedText(0, false).toLongLong(&fits);
    if (!fits)
        return false;
    const bool half = Decimals() == 1 && Digit(-1) == '5';
    value = half && nearest % 2 != 0 ? nearest - (Negative_ ? -1 : 1) : nearest;
    return true;
}

double TDecimal::ToDouble() const {
    const double value = ("0." + Digits_ + 'e' + QByteArray::number(Point_)).toDouble();
    return Negative_ ? -value : value;
}

QString TDecimal::ToText(int maxDigits) const {
    constexpr int lowestPlainPlace = -4;
    const TDecimal rounded = RoundedToDigits(maxDigits);
    if (rounded.Point_ > maxDigits || rounded.HighestPlace() < lowestPlainPlace)
        return rounded.ToExponentText(int(rounded.Digits_.size()), 0);
    return rounded.ToFixedText(rounded.Decimals(), false);
}

QString TDecimal::ToFixedText(int decimals, bool thousands) const {
    const TDecimal rounded = Rounded(-decimals);
    QString text = rounded.Negative_ ? "-" : "";
    for (int place = std::max(rounded.HighestPlace(), 0); place >= -decimals; --place) {
        if (place == -1)
            text += Regional().DecimalSeparator;
        text += rounded.Digit(place);
        if (thousands && Regional().IsBeforeSeparator(place))
            text += Regional().ThousandSeparator;
    }
    return text;
}

QString TDecimal::ToExponentText(int digits, int exponentDigits) const {
    const TDecimal rounded = RoundedToDigits(digits);
    const int exponent = rounded.IsZero() ? 0 : rounded.HighestPlace();
    const QString sign = exponent < 0 ? "-" : exponentDigits > 0 ? "+" : "";
    return rounded.Shifted(-exponent).ToFixedText(digits - 1, false) + 'E' + sign +
           QString::number(std::abs(exponent)).rightJustified(exponentDigits, '0');
}

std::strong_ordering TDecimal::operator<=>(const TDecimal& other) const {
    const auto sign = [](const TDecimal& number) { return number.IsZero() ? 0 : number.Negative_ ? -1 : 1; };
    if (sign(*this) != sign(other))
        return sign(*this) <=> sign(other);
    const TDecimal& larger = Negative_ ? other : *this;
    const TDecimal& smaller = Negative_ ? *this : other;
    if (larger.Point_ != smaller.Point_)
        return larger.Point_ <=> smaller.Point_;
    return larger.Digits_.compare(smaller.Digits_) <=> 0;
}
