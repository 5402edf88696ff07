#include "PlacedLine.h"

#include "JoinedText.h"

#include <fribidi.h>

#include <numeric>

namespace {

// The first letter that is always read in its own direction; without any, all is read from left to right.
template <class I>
FriBidiChar NextLetter(I from, I end) {
    const I letter = std::find_if(from, end, [](QChar c) {
        return !c.isSurrogate() && (c.direction() == QChar::DirL || IsReadFromRight(c));
    });
    return letter == end ? 'a' : letter->unicode();
}

// Both halves of a character of two units are read the same way.
std::vector<FriBidiChar> CodePoints(QStringView text, QStringView before, QStringView after) {
    std::vector<FriBidiChar> result;
    result.reserve(size_t(text.size()) + 2);
    result.push_back(NextLetter(before.rbegin(), before.rend()));
    for (qsizetype i = 0; i < text.size(); ++i) {
        const bool isPair = text[i].isHighSurrogate() && i + 1 < text.size() && text[i + 1].isLowSurrogate();
        const FriBidiChar c = isPair ? QChar::surrogateToUcs4(text[i], text[i + 1]) : text[i].unicode();
        result.insert(result.end(), isPair ? 2 : 1, c);
        i += isPair;
    }
    result.push_back(NextLetter(after.begin(), after.end()));
    return result;
}

} // namespace

bool TPlacedLine::HasTurns(QStringView text) {
    constexpr char16_t firstFromRight = 0x590;
    return std::ranges::any_of(text, [](QChar c) {
        return c >= firstFromRight &&
               (IsReadFromRight(c) || c.category() == QChar::Other_Format || c.isHighSurrogate());
    });
}

TPlacedLine::TPlacedLine(const QString& text, std::vector<int> begins, QStringView before, QStringView after)
    : Text_(text), Begins_(std::move(begins)) {
    if (!HasTurns(text))
        return;
    const std::vector<FriBidiChar> characters = CodePoints(text, before, after);
    const auto count = FriBidiStrIndex(characters.size());
    std::vector<FriBidiCharType> types(characters.size());
    std::vector<FriBidiBracketType> brackets(characters.size());
    std::vector<FriBidiLevel> allLevels(characters.size());
    FriBidiParType direction = FRIBIDI_PAR_LTR;
    fribidi_get_bidi_types(characters.data(), count, types.data());
    fribidi_get_bracket_types(characters.data(), count, types.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction,
                                             allLevels.data()))
        throw std::bad_alloc();

    const auto size = size_t(text.size());
    FriBidiLevel* levels = allLevels.data() + 1;
    Order_.resize(size);
    std::iota(Order_.begin(), Order_.end(), 0);
    if (!fribidi_reorder_line(0, types.data() + 1, FriBidiStrIndex(size), 0, direction, levels, nullptr,
                              Order_.data()))
        throw std::bad_alloc();

    Lefts_.resize(size);
    FromRight_.resize(size);
    int x = Left();
    for (const int index : Order_) {
        Lefts_[size_t(index)] = x;
        x += WidthOf(index);
        if (FRIBIDI_LEVEL_IS_RTL(levels[index])) {
            FromRight_[size_t(index)] = true;
            Text_[index] = text[index].mirroredChar();
        }
    }
}

std::vector<TPlacedLine::TSpan> TPlacedLine::Spans(int from, int to) const {
    std::vector<TSpan> spans;
    if (Order_.empty()) {
        if (from < to)
            spans.push_back({Begins_[size_t(from)], Begins_[size_t(to)]});
        return spans;
    }
    for (const int index : Order_) {
        if (index < from || index >= to || WidthOf(index) == 0)
            continue;
        if (!spans.empty() && spans.back().Right == LeftOf(index))
            spans.back().Right = RightOf(index);
        else
            spans.push_back({LeftOf(index), RightOf(index)});
    }
    return spans;
}

int TPlacedLine::Caret(int index) const {
    if (index == 0)
        return Left();
    return IsFromRight(index - 1) ? LeftOf(index - 1) : RightOf(index - 1);
}

int TPlacedLine::CharacterAt(int x) const {
    int nearest = 0;
    for (int i = 0; i < Size(); ++i) {
        const int index = NthFromLeft(i);
        if (WidthOf(index) == 0)
            continue;
        nearest = index;
        if (x < RightOf(index))
            break;
    }
    return nearest;
}

int TPlacedLine::IndexAt(int x) const {
    if (x < Left() || Size() == 0)
        return 0;
    if (x >= Right())
        return Size();
    const int index = CharacterAt(x);
    const bool isLeftHalf = x < (LeftOf(index) + RightOf(index) + 1) / 2;
    if (isLeftHalf != IsFromRight(index))
        return index;
    int next = index + 1;
    while (next < Size() && WidthOf(next) == 0)
        ++next;
    return next;
}
