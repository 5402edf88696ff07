#include "cxRegExprItems.h"

#include "Regional.h"
#include "Text.h"

#include <algorithm>

static bool IsBetween(QChar character, char16_t first, char16_t last) {
    return character >= first && character <= last;
}

bool TcxRegExprItem::Accepts(QChar& character, bool caseInsensitive) const {
    QChar own = character;
    if (Matches(own, caseInsensitive) == Inverse)
        return false;
    if (!Inverse)
        character = own;
    return true;
}

std::optional<QChar> TcxRegExprItem::OnlyCharacter() const {
    switch (Kind) {
    case Symbol:
        return Start;
    case DateSeparator:
        return Regional().DateSeparator;
    case TimeSeparator:
        return Regional().TimeSeparator;
    default:
        return std::nullopt;
    }
}

bool TcxRegExprItem::Matches(QChar& character, bool caseInsensitive) const {
    switch (Kind) {
    case Symbol:
        if (caseInsensitive && SameText(QString(character), QString(Start)))
            character = Start;
        return character == Start;
    case DateSeparator:
    case TimeSeparator:
        return character == *OnlyCharacter();
    case Subrange:
        return character >= Start && character <= Finish;
    case All:
        return true;
    case Digit:
        return IsBetween(character, '0', '9');
    case IdLetter:
        return IsBetween(character, 'a', 'z') || IsBetween(character, 'A', 'Z') ||
               IsBetween(character, '0', '9') || character == '_';
    case Space:
        return QStringView(u" \0\t\n\f\r", 6).contains(character);
    case UserEnumeration:
        return std::any_of(Members.begin(), Members.end(), [&](const TcxRegExprItem& member) {
            return member.Accepts(character, caseInsensitive);
        });
    }
    return false;
}
