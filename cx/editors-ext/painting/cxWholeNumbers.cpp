#include "cxWholeNumbers.h"

#include "Numbers.h"

bool IsVarInteger(const TVariant& value) {
    switch (value.Kind()) {
    case TVarKind::SmallInt:
    case TVarKind::Integer:
    case TVarKind::ShortInt:
    case TVarKind::Byte:
    case TVarKind::Word:
    case TVarKind::LongWord:
    case TVarKind::Int64:
        return true;
    default:
        return false;
    }
}

std::optional<int> IntegerOfText(const QString& text) {
    int value = 0;
    return TryStrToInt(text.trimmed(), value) ? std::optional(value) : std::nullopt;
}

bool IsIntegerText(const QString& text) {
    return IntegerOfText(text).has_value();
}

int ExtractInteger(const QString& text, bool stopAtOther) {
    QString digits;
    for (const QChar character : text)
        if (character == '-' || (character >= '0' && character <= '9'))
            digits += character;
        else if (stopAtOther)
            break;
    return StrToIntDef(digits, 0);
}

std::optional<TColor> ParseColorIdent(const QString& ident) {
    TColor color;
    if (TryStringToColor(ident, color))
        return color;
    const std::optional<int> number = IntegerOfText(ident);
    return number ? std::optional(TColor(*number)) : std::nullopt;
}
