#include "PlacedLine.h"

#include <fribidi.h>

#include <algorithm>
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

// As Qt knows it, which also knows new emoji. The types stand in the order of QChar::Direction.
FriBidiCharType TypeOf(FriBidiChar c) {
    static constexpr FriBidiCharType types[] = {
        FRIBIDI_TYPE_LTR, FRIBIDI_TYPE_RTL, FRIBIDI_TYPE_EN,  FRIBIDI_TYPE_ES, FRIBIDI_TYPE_ET,
        FRIBIDI_TYPE_AN,  FRIBIDI_TYPE_CS,  FRIBIDI_TYPE_BS,  FRIBIDI_TYPE_SS, FRIBIDI_TYPE_WS,
        FRIBIDI_TYPE_ON,  FRIBIDI_TYPE_LRE, FRIBIDI_TYPE_LRO, FRIBIDI_TYPE_AL, FRIBIDI_TYPE_RLE,
        FRIBIDI_TYPE_RLO, FRIBIDI_TYPE_PDF, FRIBIDI_TYPE_NSM, FRIBIDI_TYPE_BN, FRIBIDI_TYPE_LRI,
        FRIBIDI_TYPE_RLI, FRIBIDI_TYPE_FSI, FRIBIDI_TYPE_PDI};
    static_assert(std::size(types) == QChar::DirPDI + 1);
    return types[QChar::direction(c)];
}

// What stands around a line in its paragraph decides how its signs and numbers are read. This much tells.
constexpr qsizetype Around = 100;

bool EndsParagraph(QChar c) {
    return c.direction() == QChar::DirB;
}

QStringView NearestBefore(QStringView before) {
    const QStringView nearest = before.last(std::min(before.size(), Around));
    return nearest.last(std::find_if(nearest.rbegin(), nearest.rend(), EndsParagraph) - nearest.rbegin());
}

QStringView NearestBehind(QStringView behind) {
    const QStringView nearest = behind.first(std::min(behind.size(), Around));
    return nearest.first(std::find_if(nearest.begin(), nearest.end(), EndsParagraph) - nearest.begin());
}

} // namespace

bool IsReadFromRight(char32_t c) {
    return QChar::direction(c) == QChar::DirR || QChar::direction(c) == QChar::DirAL;
}

bool TPlacedLine::HasTurns(QStringView text, QStringView before) {
    constexpr char16_t firstFromRight = 0x590;
    const auto turns = [](QChar c) {
        return c >= firstFromRight && (IsReadFromRight(c.unicode()) ||
                                       c.direction() == QChar::DirAN || // its groups are read from the right
                                       c.category() == QChar::Other_Format || c.isHighSurrogate());
    };
    return std::ranges::any_of(NearestBefore(before), turns) || std::ranges::any_of(text, turns);
}

TPlacedLine::TPlacedLine(const QString& text, std::vector<int> begins, QStringView before, QStringView behind,
                         bool readsFromRight)
    : Text_(text), Begins_(std::move(begins)), ReadsFromRight_(readsFromRight) {
    if (!readsFromRight && !HasTurns(text, before))
        return;
    before = NearestBefore(before);
    const std::vector<FriBidiChar> characters =
        CodePoints(before.toString().append(text).append(NearestBehind(behind)));
    const auto size = size_t(text.size()), start = size_t(before.size());
    const auto count = FriBidiStrIndex(characters.size());
    std::vector<FriBidiCharType> types(characters.size());
    std::vector<FriBidiBracketType> brackets(characters.size());
    std::vector<FriBidiLevel> levels(characters.size());
    Order_.resize(size);
    std::iota(Order_.begin(), Order_.end(), 0);
    FriBidiParType direction = readsFromRight ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
    std::ranges::transform(characters, types.begin(), TypeOf);
    fribidi_get_bracket_types(characters.data(), count, types.data(), brackets.data());
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction,
                                             levels.data()) ||
        !fribidi_reorder_line(0, types.data() + start, FriBidiStrIndex(size), 0, direction,
                              levels.data() + start, nullptr, Order_.data()))
        throw std::bad_alloc();

    Lefts_.resize(size);
    FromRight_.resize(size);
    int x = Left();
    for (const int index : Order_) {
        Lefts_[size_t(index)] = x;
        x += WidthOf(index);
        if (FRIBIDI_LEVEL_IS_RTL(levels[start + size_t(index)])) {
            FromRight_[size_t(index)] = true;
            Text_[index] = text[index].mirroredChar();
        }
    }
}

std::vector<TPlacedLine::TSpan> TPlacedLine::Spans(TRange part) const {
    const auto [start, end] = part.Within(All());
    std::vector<TSpan> spans;
    if (Order_.empty()) {
        if (start < end)
            spans.push_back({LeftOf(start), RightOf(end - 1)});
        return spans;
    }
    for (const int index : Order_) {
        if (index < start || index >= end || WidthOf(index) == 0)
            continue;
        if (!spans.empty() && spans.back().Right == LeftOf(index))
            spans.back().Right = RightOf(index);
        else
            spans.push_back({LeftOf(index), RightOf(index)});
    }
    return spans;
}

int TPlacedLine::Caret(int index, bool isBeforeNext) const {
    if (index < Size() && (isBeforeNext || index == 0))
        return BeginOf(index);
    while (index > 1 && WidthOf(index - 1) == 0)
        --index;
    return index > 0 ? EndOf(index - 1) : Left();
}

int TPlacedLine::FirstBehind(int x) const {
    int first = 0;
    for (int end = Size(); first < end;) {
        const int middle = (first + end) / 2;
        RightOf(NthFromLeft(middle)) <= x ? first = middle + 1 : end = middle;
    }
    return first;
}

int TPlacedLine::CharacterAt(int x) const {
    const int n = FirstBehind(std::clamp(x, Left(), std::max(Right() - 1, Left())));
    return n < Size() ? NthFromLeft(n) : 0;
}

std::optional<int> TPlacedLine::CharacterBeside(int x, bool toRight) const {
    if (toRight ? x >= Right() : x <= Left())
        return std::nullopt;
    return CharacterAt(toRight ? x : x - 1);
}

int TPlacedLine::IndexAt(int x) const {
    if (Size() == 0)
        return 0;
    if (x < Left() || x >= Right())
        return std::abs(x - Caret(0)) < std::abs(x - Caret(Size())) ? 0 : Size();
    const int index = CharacterAt(x);
    const bool isLeftHalf = x < (LeftOf(index) + RightOf(index) + 1) / 2;
    if (isLeftHalf != IsFromRight(index))
        return index;
    int next = index + 1;
    while (next < Size() && WidthOf(next) == 0)
        ++next;
    return next;
}

TPlacedLine::TRange TPlacedLine::Between(int left, int right) const {
    TRange range{Size(), 0};
    for (int n = FirstBehind(left); n < Size() && LeftOf(NthFromLeft(n)) < right; ++n) {
        range.Start = std::min(range.Start, NthFromLeft(n));
        range.End = std::max(range.End, NthFromLeft(n) + 1);
    }
    return range.End > 0 ? range : TRange();
}

int TPlacedLine::HiddenAtLeft(int room) const {
    const int beginning = Caret(0);
    return ReadsFromRight_ ? std::clamp(Right() - room, 0, beginning) : std::max(beginning - room, 0);
}
