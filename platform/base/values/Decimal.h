#pragma once

#include <QByteArray>
#include <QString>

#include <algorithm>
#include <compare>

// A decimal number as its digits, up to 64 of them. Places count from the decimal point: 0 is the units, 1
// the tens, -1 the first decimal.
class TDecimal {
public:
    static constexpr int MaxDigits = 64;
    static constexpr int DoubleDigits = 15; // as many as a double keeps exactly

    TDecimal() = default;
    TDecimal(qint64 number, int decimals); // 12345 with 2 decimals is 123.45
    static TDecimal FromDouble(double value, int digits = DoubleDigits);

    // By the regional settings: blanks around, a sign, digits, an exponent. One without digits is 0: "5e"
    // is 5.
    static bool FromText(const QString& text, TDecimal& value);

    bool IsZero() const { return Digits_.isEmpty(); }
    bool Negative() const { return Negative_; }
    int HighestPlace() const { return Point_ - 1; }
    int Decimals() const { return std::max(int(Digits_.size()) - Point_, 0); }
    QChar Digit(int place) const;

    TDecimal Absolute() const;
    TDecimal Shifted(int places) const;         // times a power of ten
    TDecimal Rounded(int lowestPlace) const;    // halves away from zero
    TDecimal RoundedToDigits(int digits) const; // the same, by the number of digits

    bool ToWhole(qint64& value) const;               // halves to even; false when out of range
    double ToDouble() const;                         // infinite when too large
    QString ToText(int maxDigits = MaxDigits) const; // with an exponent when it needs more digits
    QString ToFixedText(int decimals, bool thousands) const;
    QString ToExponentText(int digits, int exponentDigits) const;

    bool operator==(const TDecimal& other) const = default;
    std::strong_ordering operator<=>(const TDecimal& other) const;

private:
    void Normalize();

    // 0.Digits times ten to the power of Point, without zeros at either end.
    QByteArray Digits_;
    int Point_ = 0;
    bool Negative_ = false;
};
