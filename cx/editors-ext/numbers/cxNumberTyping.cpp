#include "cxNumberTyping.h"

#include "Numbers.h"
#include "Regional.h"
#include "cxTextEdit.h"

#include <cmath>

bool NumberOfTypedText(const QString& text, double& value) {
    static constexpr double MaxNumber = 1.7e308;
    if (TextToFloat(text, value) && std::abs(value) <= MaxNumber)
        return true;
    value = 0;
    return false;
}

QChar AsDecimalSeparator(QChar typed) {
    return typed == ',' || typed == '.' ? Regional().DecimalSeparator : typed;
}

static qsizetype DecimalsOf(const QString& number) {
    const qsizetype separator = number.indexOf(Regional().DecimalSeparator);
    if (separator < 0)
        return 0;
    const qsizetype exponent = number.indexOf('E', separator, Qt::CaseInsensitive);
    return (exponent < 0 ? number.size() : exponent) - separator - 1;
}

bool CanTypeIntoNumber(const TcxCustomTextEdit& edit, QChar character, int maxDecimals) {
    if (!QStringLiteral("+-0123456789Ee").contains(character) && character != Regional().DecimalSeparator)
        return false;
    if (character == Regional().DecimalSeparator && maxDecimals <= 0)
        return false;
    const QString text = edit.DisplayText().replace(edit.SelStart(), edit.SelLength(), character);
    double value = 0;
    return text == "-" || (DecimalsOf(text) <= maxDecimals && NumberOfTypedText(text, value));
}
