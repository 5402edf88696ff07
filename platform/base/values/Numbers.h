#pragma once

#include "Variant.h"

// Whole numbers: leading blanks, a sign, decimal or `$`/`0x` hexadecimal digits, nothing after them, 32 bits.
bool TryStrToInt(const QString& text, int& value);
int StrToInt(const QString& text); // raises EConvertError: "'x' is not a valid integer value"
int StrToIntDef(const QString& text, int defaultValue);

// Floating-point numbers by the regional settings.
bool TextToFloat(const QString& text, double& value);
double StrToFloat(const QString& text);
QString FloatToStr(double value); // 15 digits

enum class TFloatFormat { General, Exponent, Fixed, Number, Currency };
QString FloatToStrF(double value, TFloatFormat format, int precision, int digits);
constexpr int MoneyDecimals = 4; // the most that an amount has, whatever its currency
QString FormatFloat(const QString& format, const TVariant& value); // whole numbers keep all digits

// a * b / divisor with 64 bits between, to the nearest, halves away from 0; -1 for divisor 0.
int MulDiv(int a, int b, int divisor);
qint64 Round(double value); // halves to even

// Rounds down below 0 too, where the middle of a partly hidden item may lie: half of -3 is -2.
constexpr int HalfDown(int value) {
    return value >> 1;
}
