#pragma once

#include <QString>

class TcxCustomTextEdit;

// What editors that take only numbers let the user type, by the regional settings.

// Also while the digits of the exponent are still missing. False for what is none, or too large.
bool NumberOfTypedText(const QString& text, double& value);

// Comma and full stop both stand for the decimal separator.
QChar AsDecimalSeparator(QChar typed);

// Whether the text would still be a number, with no more decimals than these.
bool CanTypeIntoNumber(const TcxCustomTextEdit& edit, QChar character, int maxDecimals = INT_MAX);
