#include "cxStandardMask.h"

#include "Regional.h"
#include "Text.h"

#include <algorithm>

namespace {

constexpr QStringView PlaceCharacters = u"LlAaCc09#";
constexpr QStringView OptionalPlaces = u"lac9#";

bool IsLetter(QChar character) {
    return (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z');
}

bool Belongs(QChar character, QChar placeClass) {
    switch (placeClass.unicode()) {
    case 'L':
    case 'l':
        return IsLetter(character);
    case 'A':
    case 'a':
        return IsLetter(character) || IsAsciiDigit(character);
    case '0':
    case '9':
        return IsAsciiDigit(character);
    case '#':
        return IsAsciiDigit(character) || character == '+' || character == '-';
    default:
        return true;
    }
}

} // namespace

bool TcxStandardMaskItem::IsOptional() const {
    return OptionalPlaces.contains(Class);
}

bool TcxStandardMaskItem::Accepts(QChar& character) const {
    if (!IsPlace())
        return character == Literal;
    if (!Belongs(character, Class))
        return false;
    const bool takesAll = Class == 'C' || Class == 'c'; // elsewhere i goes with I, also in Turkish
    if (Case == Upper)
        character = takesAll ? AnsiUpperCase(character).front() : character.toUpper();
    else if (Case == Lower)
        character = takesAll ? AnsiLowerCase(character).front() : character.toLower();
    return true;
}

void TcxStandardMask::Clear() {
    *this = {};
}

void TcxStandardMask::SetMask(const QString& mask) {
    Clear();
    CompileItems(QStringView(mask).mid(mask.startsWith('!') ? 1 : 0));
}

void TcxStandardMask::CompileItems(QStringView mask) {
    TcxStandardMaskItem::TCharCase charCase = TcxStandardMaskItem::Unchanged;
    const auto addLiteral = [this](QChar literal) { Items_.push_back({{}, literal}); };
    for (qsizetype i = 0; i < mask.size(); ++i) {
        const QChar character = mask[i];
        if (PlaceCharacters.contains(character)) {
            Items_.push_back({character, {}, charCase});
            continue;
        }
        switch (character.unicode()) {
        case '>':
            charCase = TcxStandardMaskItem::Upper;
            break;
        case '<':
            charCase = TcxStandardMaskItem::Lower;
            if (mask.mid(i + 1).startsWith('>')) {
                charCase = TcxStandardMaskItem::Unchanged;
                ++i;
            }
            break;
        case '\\':
            if (++i < mask.size())
                addLiteral(mask[i]);
            break;
        case '/':
            addLiteral(Regional().DateSeparator);
            break;
        case ':':
            addLiteral(Regional().TimeSeparator);
            break;
        case ';':
            if (ReadFields(mask.mid(i + 1)))
                return;
            addLiteral(character);
            break;
        default:
            addLiteral(character);
        }
    }
}

// "0" or "1", then perhaps ";" and the blank.
bool TcxStandardMask::ReadFields(QStringView fields) {
    const bool hasBlank = fields.size() == 3 && fields[1] == ';';
    if ((fields.size() != 1 && !hasBlank) || (fields[0] != '0' && fields[0] != '1'))
        return false;
    SaveLiterals_ = fields[0] == '1';
    if (hasBlank)
        Blank_ = fields[2];
    return true;
}

QString TcxStandardMask::EmptyMaskText() const {
    QString text;
    for (const TcxStandardMaskItem& item : Items_)
        text += item.IsPlace() ? Blank_ : item.Literal;
    return text;
}

QString TcxStandardMask::EmptyValueText() const {
    return ValueText(EmptyMaskText());
}

QString TcxStandardMask::SpreadText(const QString& text, bool useConverted) const {
    QString result;
    if (!SaveLiterals_ && FillPlaces(text, useConverted, result))
        return result;
    result = EmptyMaskText();
    std::vector<bool> used(Items_.size());
    size_t firstFree = 0;
    for (const QChar character : text) {
        while (firstFree < used.size() && used[firstFree])
            ++firstFree;
        bool isNextLiteral = true;
        for (size_t i = firstFree; i < used.size(); ++i) {
            if (used[i])
                continue;
            const bool isPlace = Items_[i].IsPlace();
            if (!PutAt(i, character, useConverted, result)) {
                isNextLiteral &= isPlace;
                continue;
            }
            used[i] = true;
            if (!isPlace && isNextLiteral) // ends its part: 1234.5 isn't 12345
                std::fill(used.begin(), used.begin() + i, true);
            break;
        }
    }
    return result;
}

// False: the character doesn't fit there.
bool TcxStandardMask::PutAt(int position, QChar character, bool useConverted, QString& text) const {
    const TcxStandardMaskItem& item = Items_[position];
    QChar converted = character;
    if (!item.Accepts(converted))
        return item.IsPlace() && IsBlank(character);
    text[position] = useConverted && character != Blank_ ? converted : character; // a blank may be a letter
    return true;
}

// A stored value without literals has one character for each place, so none may be taken for a literal that
// equals it. Nothing was typed where it only has blanks to its end.
bool TcxStandardMask::FillPlaces(const QString& text, bool useConverted, QString& result) const {
    const auto isPlace = [](const TcxStandardMaskItem& item) { return item.IsPlace(); };
    if (text.size() != std::count_if(Items_.begin(), Items_.end(), isPlace))
        return false;
    result = EmptyMaskText();
    qsizetype end = text.size();
    while (end > 0 && IsBlank(text[end - 1]))
        --end;
    for (int i = 0, next = 0; next < end; ++i)
        if (Items_[i].IsPlace() && !PutAt(i, text[next++], useConverted, result))
            return false;
    return true;
}

QString TcxStandardMask::ValueText(const QString& maskedText) const {
    QString value;
    for (int i = 0; i < std::min(Count(), int(maskedText.size())); ++i) {
        const QChar character = maskedText[i];
        if (Items_[i].IsPlace())
            value += character == Blank_ ? QChar(' ') : character;
        else if (SaveLiterals_)
            value += character;
    }
    return value;
}

bool TcxStandardMask::Holds(const QString& text) const {
    return std::ranges::equal(text, Items_, [this](QChar character, const TcxStandardMaskItem& item) {
        return item.Accepts(character) || (item.IsPlace() && IsBlank(character));
    });
}

bool TcxStandardMask::IsComplete(QString& maskedText) const {
    if (maskedText.size() != Count())
        return false;
    for (int i = 0; i < Count(); ++i) {
        const bool isMissing = IsBlank(maskedText[i]) && Items_[i].IsOptional();
        if (!Items_[i].Accepts(maskedText[i]) && !isMissing)
            return false;
    }
    return true;
}
