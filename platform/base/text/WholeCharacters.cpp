#include "WholeCharacters.h"

namespace {

char32_t CodeAt(QStringView line, int index) {
    const bool isPair = line[index].isHighSurrogate() && index + 1 < line.size();
    return isPair ? QChar::surrogateToUcs4(line[index], line[index + 1]) : line[index].unicode();
}

bool IsOfAllScripts(char32_t code) {
    return QChar::script(code) == QChar::Script_Common;
}

// Whether it belongs to the character before it: the second unit of that, an accent or a joiner.
bool IsAddition(char32_t code) {
    return QChar::script(code) < QChar::Script_Common || QChar::isMark(code);
}

bool LettersBeginOrEndAt(QStringView line, int index) {
    const char32_t behind = CodeAt(line, index);
    if (IsAddition(behind))
        return false;
    int before = index - 1;
    while (before > 0 && IsAddition(CodeAt(line, before)))
        --before;
    return IsOfAllScripts(CodeAt(line, before)) != IsOfAllScripts(behind);
}

} // namespace

bool TWholeCharacters::IsBetween(int index) {
    if (index <= 0 || index >= Line_.size())
        return true;
    constexpr char16_t firstAccent = 0x300; // below it, only the LF of CR LF joins what stands before
    const QChar before = Line_[index - 1], behind = Line_[index];
    if (before < firstAccent && behind < firstAccent)
        return before != '\r' || behind != '\n';
    if (index <= Start_ || index >= End_) {
        if (LettersBeginOrEndAt(Line_, index))
            return true;
        for (Start_ = index; Start_ > 0 && !LettersBeginOrEndAt(Line_, Start_);)
            --Start_;
        for (End_ = index + 1; End_ < Line_.size() && !LettersBeginOrEndAt(Line_, End_);)
            ++End_;
        Finder_.emplace(QTextBoundaryFinder::Grapheme, Line_.mid(Start_, End_ - Start_));
    }
    Finder_->setPosition(index - Start_);
    return Finder_->isAtBoundary();
}

int TWholeCharacters::StartAt(int index) {
    index = std::clamp(index, 0, int(Line_.size()));
    while (!IsBetween(index))
        --index;
    return index;
}

int TWholeCharacters::EndAt(int index) {
    index = std::clamp(index, 0, int(Line_.size()));
    while (!IsBetween(index))
        ++index;
    return index;
}

// Letters, accents and vowel signs were typed one by one, and go one by one. A character of other parts, such
// as an emoji, goes as a whole.
int TWholeCharacters::PreviousTyped(int index) {
    if (index <= 0)
        return 0;
    constexpr char32_t nonJoiner = 0x200C, joiner = 0x200D;
    const char32_t last = Line_.first(index).right(2).toUcs4().last();
    const bool isTyped = QChar::script(last) > QChar::Script_Common || QChar::combiningClass(last) > 0 ||
                         last == nonJoiner || last == joiner;
    return isTyped ? index - (QChar::requiresSurrogates(last) ? 2 : 1) : Previous(index);
}

QString CutText(const QString& text, int units) {
    return text.size() <= units ? text : text.left(TWholeCharacters(text).StartAt(units));
}

QString WithoutLastTyped(const QString& text) {
    return text.left(TWholeCharacters(text).PreviousTyped(int(text.size())));
}

QString TTypedCharacter::Take(QChar unit) {
    const QChar first = std::exchange(FirstHalf_, unit.isHighSurrogate() ? unit : QChar());
    if (unit.isHighSurrogate() || (unit.isLowSurrogate() && first.isNull()))
        return {};
    return unit.isLowSurrogate() ? QString(first) + unit : QString(unit);
}
