#include "PlacedLine.h"

#include <fribidi.h>

#include <numeric>

namespace {

// Both halves of a character of two units are read the same way.
std::vector<FriBidiChar> CodePoints(QStringView text) {
    std::vector<FriBidiChar> result;
    result.reserve(size_t(text.size()));
    for (qsizetype i = 0; i < text.size(); ++i) {
        const bool isPair = text[i].isHighSurrogate() && i + 1 < text.size() && text[i + 1].isLowSurrogate();
        const FriBidiChar c = isPair ? QChar::surrogateToUcs4(text[i], text[i + 1]) : text[i].unicode();
        result.insert(result.end(), isPair ? 2 : 1, c);
        i += isPair;
    }
    return result;
}

} // namespace

bool TPlacedLine::HasTurns(QStringView text) {
    constexpr char16_t firstFromRight = 0x590;
    return std::ranges::any_of(text, [](QChar c) {
        return c >= firstFromRight && (c.direction() == QChar::DirR || c.direction() == QChar::DirAL ||
                                       c.category() == QChar::Other_Format || c.isHighSurrogate());
    });
}

TPlacedLine::TPlacedLine(const QString& text, std::vector<int> begins)
    : Text_(text), Begins_(std::move(begins)) {
    if (!HasTurns(text))
        return;
    const std::vector<FriBidiChar> characters = CodePoints(text);
    const auto size = characters.size();
    const auto count = FriBidiStrIndex(size);
    std::vector<FriBidiCharType> types(size);
    std::vector<FriBidiBracketType> brackets(size);
    std::vector<FriBidiLevel> levels(size);
    Order_.resize(size);
    std::iota(Order_.begin(), Order_.end(), 0);
    FriBidiParType direction = FRIBIDI_PAR_LTR;
    fribidi_get_bidi_types(characters.data(), count, types.data());
    fribidi_get_bracket_types(characters.data(), count, types.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction,
                                             levels.data()) ||
        !fribidi_reorder_line(0, types.data(), count, 0, direction, levels.data(), nullptr, Order_.data()))
        throw std::bad_alloc();

    Lefts_.resize(size);
    FromRight_.resize(size);
    int x = Left();
    for (const int index : Order_) {
        Lefts_[size_t(index)] = x;
        x += WidthOf(index);
        if (FRIBIDI_LEVEL_IS_RTL(levels[size_t(index)])) {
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
    if (Size() == 0)
        return 0;
    const int index = CharacterAt(x);
    const bool isLeftHalf = x < (LeftOf(index) + RightOf(index) + 1) / 2;
    if (isLeftHalf != IsFromRight(index))
        return index;
    int next = index + 1;
    while (next < Size() && WidthOf(next) == 0)
        ++next;
    return next;
}
