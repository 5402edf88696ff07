#include "HandKey.h"

#include <algorithm>
#include <array>

static constexpr int HandSize = 7;
static constexpr int Base = 5; // a hand holds 0 to 4 cards of each rank
static constexpr int LowRankCount = 6;
static constexpr int HighRankCount = 7;
static constexpr int LowestHighRank = LowestRank + LowRankCount;

static constexpr std::uint32_t PowerOfBase(int exponent) {
    return exponent == 0 ? 1 : Base * PowerOfBase(exponent - 1);
}

// The layout of THandKey::Counts. Bits 0 to 15: how many cards there are of each rank from Two to Seven, as
// digits to the base 5. Bits 16 to 47: likewise from Eight to Ace. Then the cards of each suit, in 4 bits
// each.
static constexpr THandKey MakeKey(int suit, int rank) {
    const std::uint64_t rankCount = rank < LowestHighRank
                                        ? std::uint64_t{PowerOfBase(rank - LowestRank)}
                                        : std::uint64_t{PowerOfBase(rank - LowestHighRank)} << 16;
    return {CardSetOf({static_cast<std::uint8_t>(suit), static_cast<std::uint8_t>(rank), 0}),
            rankCount | std::uint64_t{1} << (48 + 4 * (suit - 1))};
}

static constexpr auto CardKeys = [] {
    std::array<std::array<THandKey, 16>, SuitCount + 1> keys{};
    for (int suit = 1; suit <= SuitCount; ++suit)
        for (int rank = LowestRank; rank <= AceRank; ++rank)
            keys[suit][rank] = MakeKey(suit, rank);
    return keys;
}();

THandKey KeyOf(const TCard& card) {
    return CardKeys[card.Suit][card.Rank];
}

THandKey KeyOf(const TSevenCards& cards, int count) {
    THandKey key;
    for (int i = 1; i <= count; ++i)
        key = key + KeyOf(cards[i]);
    return key;
}

namespace {

// How many cards a hand has of each of several neighbouring ranks.
struct THolding {
    int Number; // one digit to the base 5 for each rank
    int Cards;
};

// All holdings of up to seven cards, those with the fewest cards first.
std::vector<THolding> HoldingsOf(int rankCount) {
    std::vector<THolding> holdings;
    for (int number = 0; number < static_cast<int>(PowerOfBase(rankCount)); ++number) {
        int cards = 0;
        for (int rest = number; rest > 0; rest /= Base)
            cards += rest % Base;
        if (cards <= HandSize)
            holdings.push_back({number, cards});
    }
    std::ranges::stable_sort(holdings, std::less(), &THolding::Cards);
    return holdings;
}

// Makes cards of these ranks. They take the four suits in turn, so they never make a flush.
TCardSet AnyCardsOf(const THolding& low, const THolding& high) {
    TCardSet cards = 0;
    int dealt = 0;
    const auto deal = [&](int number, int rank) {
        for (; number > 0; number /= Base, ++rank)
            for (int i = 0; i < number % Base; ++i)
                cards |= TCardSet{1} << (16 * (dealt++ % SuitCount) + rank - 1);
    };
    deal(low.Number, LowestRank);
    deal(high.Number, LowestHighRank);
    return cards;
}

} // namespace

THandValues::THandValues() : HighPlaces_(PowerOfBase(HighRankCount)), LowPlaces_(PowerOfBase(LowRankCount)) {
    const std::vector<THolding> lowHoldings = HoldingsOf(LowRankCount);
    for (std::size_t i = 0; i < lowHoldings.size(); ++i)
        LowPlaces_[lowHoldings[i].Number] = static_cast<std::int32_t>(i);
    for (const THolding& high : HoldingsOf(HighRankCount)) {
        HighPlaces_[high.Number] = static_cast<std::int32_t>(Values_.size());
        for (const THolding& low : lowHoldings) {
            if (low.Cards + high.Cards > HandSize)
                break;
            Values_.push_back(EvaluateCardSet(AnyCardsOf(low, high)));
        }
    }
}

const THandValues& AllHandValues() {
    static const THandValues values;
    return values;
}
