#include "JoinedText.h"

#include "Fonts.h"

#include <algorithm>
#include <bitset>

namespace {

constexpr char16_t Joiner = 0x200D;

// Whether it stands on the character before it, or changes how that is drawn.
bool IsAddition(QChar c) {
    return c.isMark() || c == Joiner;
}

// Whether it makes one letter of those around it.
bool JoinsNext(QChar c) {
    constexpr int virama = 9;
    return c == Joiner || c.combiningClass() == virama;
}

// Whether it sets the direction of the characters behind it, or ends such a part.
bool SetsDirection(QChar c) {
    constexpr char16_t firstEmbedding = 0x202A, lastEmbedding = 0x202E, firstIsolate = 0x2066,
                       lastIsolate = 0x2069;
    return (c >= firstEmbedding && c <= lastEmbedding) || (c >= firstIsolate && c <= lastIsolate);
}

bool IsDrawnAlone(QChar c) {
    if (c.isSurrogate() || c.isMark() || c.category() == QChar::Other_Format ||
        c.joiningType() == QChar::Joining_Causing) // the stroke that makes Arabic words longer
        return false;
    if (c.isDigit())
        return true;
    constexpr char16_t firstPartOfSyllables = 0x1100, lastPartOfSyllables = 0x11FF;
    switch (c.script()) {
    case QChar::Script_Common:
    case QChar::Script_Latin:
    case QChar::Script_Greek:
    case QChar::Script_Cyrillic:
    case QChar::Script_Armenian:
    case QChar::Script_Georgian:
    case QChar::Script_Ethiopic:
    case QChar::Script_Han:
    case QChar::Script_Hiragana:
    case QChar::Script_Katakana:
    case QChar::Script_Bopomofo:
    case QChar::Script_Yi:
        return true;
    case QChar::Script_Hangul:
        return c < firstPartOfSyllables || c > lastPartOfSyllables;
    default:
        return false;
    }
}

const std::bitset<0x10000>& DrawnAlone() {
    static const std::bitset<0x10000> drawnAlone = [] {
        std::bitset<0x10000> result;
        for (size_t code = 0; code < result.size(); ++code)
            result[code] = IsDrawnAlone(QChar(char16_t(code)));
        return result;
    }();
    return drawnAlone;
}

// Each character that is measured asks.
inline bool StandsAlone(QChar c) {
    constexpr char16_t firstAccent = 0x300;
    return c < firstAccent || DrawnAlone()[c.unicode()];
}

// As most are: without looking at more than the next one.
inline bool StandsAlone(QStringView text, qsizetype index) {
    return StandsAlone(text[index]) && (index + 1 == text.size() || StandsAlone(text[index + 1]));
}

bool Joins(QStringView text, qsizetype index) {
    const QChar c = text[index];
    if (StandsAlone(c) || SetsDirection(c) || SetsDirection(text[index - 1]))
        return false;
    if (IsAddition(c))
        return !text[index - 1].isSpace();
    qsizetype before = index - 1;
    while (before > 0 && IsAddition(text[before]) && text[before] != Joiner)
        --before;
    return text[before] == Joiner ||
           (!StandsAlone(text[before]) &&
            IsReadFromRight(c.unicode()) == IsReadFromRight(text[before].unicode()));
}

// Nobody writes such long words, nor stacks so many accents, but a text may lack blanks. In parts it is
// quicker to measure and to draw.
bool IsEndOfLongPart(QStringView text, qsizetype index) {
    constexpr qsizetype partSize = 128, longestWord = 100;
    if (index % partSize != 0 || text[index].isLowSurrogate())
        return false;
    for (qsizetype i = index; i > index - longestWord; --i)
        if (!Joins(text, i))
            return false;
    return (!IsAddition(text[index]) && !JoinsNext(text[index - 1])) ||
           std::ranges::all_of(text.sliced(index - longestWord, longestWord), IsAddition);
}

bool JoinsPrevious(QStringView text, qsizetype index) {
    return Joins(text, index) && !IsEndOfLongPart(text, index);
}

} // namespace

TJoinedPart JoinedPartAt(QStringView text, qsizetype index) {
    if (StandsAlone(text, index))
        return {index, index};
    TJoinedPart part{index, index + 1};
    while (part.Start > 0 && JoinsPrevious(text, part.Start))
        --part.Start;
    while (part.End < text.size() && JoinsPrevious(text, part.End))
        ++part.End;
    return part.End == index + 1 && StandsAlone(text[index]) ? TJoinedPart{index, index} : part;
}

int TCharWidths::operator[](qsizetype index) {
    return StandsAlone(Text_, index) ? Face_.CharWidth(Text_[index]) + Extra_ : WidthInPart(index);
}

int TCharWidths::WidthInPart(qsizetype index) {
    const QChar c = Text_[index];
    if (index < Part_.Start || index >= Part_.End) {
        Part_ = JoinedPartAt(Text_, index);
        Joined_ = Face_.Join(Text_.mid(Part_.Start, Part_.End - Part_.Start));
    }
    if (!Joined_)
        return Face_.CharWidth(c) + Extra_;
    const int width = Joined_->Widths[size_t(index - Part_.Start)];
    const bool canStandApart = width > 0 && c.joiningType() == QChar::Joining_None;
    return canStandApart ? width + Extra_ : width;
}

int TCharWidths::CountWithin(int width) {
    int count = 0;
    for (int x = 0; count < Text_.size() && (x = EndOf(count, x)) <= width;)
        ++count;
    return count;
}

std::vector<int> TCharWidths::Begins(int end) {
    std::vector<int> begins{0};
    begins.reserve(size_t(std::clamp<qsizetype>(end, 0, Text_.size())) + 1); // few are narrower than a pixel
    for (qsizetype i = 0; i < Text_.size() && (begins.back() <= end || i < Part_.End); ++i)
        begins.push_back(EndOf(i, begins.back()));
    return begins;
}

int TCharWidths::Sum() {
    int sum = 0;
    const bool areAlone = std::ranges::all_of(Text_, [](QChar c) { return StandsAlone(c); });
    if (areAlone && TabWidth_ == 0) { // as in most texts
        for (const QChar c : Text_)
            sum += Face_.CharWidth(c) + Extra_;
        return sum;
    }
    for (qsizetype i = 0; i < Text_.size(); ++i)
        sum = EndOf(i, sum);
    return sum;
}
