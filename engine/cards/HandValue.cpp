#include "HandKey.h"

#include <bit>

namespace {

// A set of ranks. Rank r is bit r - 1, so std::bit_width gives the highest rank.
using TRankSet = std::uint32_t;

TRankSet RanksOfSuit(TCardSet cards, int suit) {
    return (cards >> (16 * (suit - 1))) & 0xFFFF;
}

int Highest(TRankSet ranks) {
    return std::bit_width(ranks);
}

// The set with this rank alone; empty for rank 0.
TRankSet Only(int rank) {
    return (TRankSet{1} << rank) >> 1;
}

// Removes the highest rank and returns it; 0 when the set is empty.
int TakeHighest(TRankSet& ranks) {
    const int rank = Highest(ranks);
    ranks &= ~Only(rank);
    return rank;
}

// The high rank of the best straight, 0 without one.
int StraightHigh(TRankSet ranks) {
    ranks |= ranks >> (AceRank - 1); // the Ace also counts as one
    const TRankSet lowEnds = ranks & ranks >> 1 & ranks >> 2 & ranks >> 3 & ranks >> 4;
    return lowEnds == 0 ? 0 : Highest(lowEnds) + 4;
}

// The suit with five or more cards, 0 without one. Seven cards have room for one such suit.
int FlushSuit(TCardSet cards) {
    constexpr TCardSet bitOfEachSuit = 0x0001'0001'0001'0001;
    constexpr TCardSet guards = bitOfEachSuit << 15; // keep an empty suit from borrowing from the next
    for (int i = 0; i < 4; ++i) {
        cards |= guards;
        cards &= cards - bitOfEachSuit; // takes the lowest card of each suit
    }
    cards &= ~guards;
    return cards == 0 ? 0 : std::countr_zero(cards) / 16 + 1;
}

THandValue StraightValue(int category, int high) {
    return PackHandValue(category, high, high - 1, high - 2, high - 3, high - 4);
}

THandValue FiveHighest(int category, TRankSet ranks) {
    THandValue value = category << 4; // four bits stay free below the category
    for (int i = 0; i < 5; ++i)
        value = value << 4 | TakeHighest(ranks);
    return value;
}

} // namespace

THandValue EvaluateCardSet(TCardSet cards) {
    const TRankSet clubs = RanksOfSuit(cards, 1);
    const TRankSet diamonds = RanksOfSuit(cards, 2);
    const TRankSet hearts = RanksOfSuit(cards, 3);
    const TRankSet spades = RanksOfSuit(cards, 4);

    // The ranks held at least once, twice, three times, and by all four suits.
    TRankSet held = clubs | diamonds | hearts | spades;
    TRankSet twice = (clubs & diamonds) | (hearts & spades) | ((clubs | diamonds) & (hearts | spades));
    const TRankSet thrice = (clubs & diamonds & (hearts | spades)) | (hearts & spades & (clubs | diamonds));
    const TRankSet fourfold = clubs & diamonds & hearts & spades;

    if (const int suit = FlushSuit(cards)) {
        // Five cards of one suit leave no room for four of a kind or a full house.
        const TRankSet flush = RanksOfSuit(cards, suit);
        const int high = StraightHigh(flush);
        return high != 0 ? StraightValue(hcStraightFlush, high) : FiveHighest(hcFlush, flush);
    }
    if (fourfold != 0) {
        const int four = Highest(fourfold);
        return PackHandValue(hcFourOfAKind, four, four, four, four, Highest(held & ~fourfold));
    }
    const int three = Highest(thrice);
    twice &= ~Only(three);
    if (three != 0 && twice != 0) {
        const int pair = Highest(twice);
        return PackHandValue(hcFullHouse, three, three, three, pair, pair);
    }
    if (const int high = StraightHigh(held))
        return StraightValue(hcStraight, high);
    if (three != 0) {
        held &= ~Only(three);
        const int kicker = TakeHighest(held);
        return PackHandValue(hcThreeOfAKind, three, three, three, kicker, Highest(held));
    }
    if (twice == 0)
        return FiveHighest(hcHighCard, held);

    const int pair = TakeHighest(twice);
    held &= ~Only(pair);
    if (twice != 0) {
        const int second = Highest(twice);
        return PackHandValue(hcTwoPair, pair, pair, second, second, Highest(held & ~Only(second)));
    }
    const int kicker1 = TakeHighest(held);
    const int kicker2 = TakeHighest(held);
    return PackHandValue(hcPair, pair, pair, kicker1, kicker2, Highest(held));
}

THandValue EvaluateHand(const TSevenCards& cards, int count) {
    return AllHandValues()[KeyOf(cards, count)];
}

static std::string Describe(THandValue value, TCardSet cards) {
    const int first = value >> 16 & 15; // the highest card, or the rank of the larger group
    const int fourth = value >> 4 & 15; // in a full house the rank of the pair
    const int third = value >> 8 & 15;  // in two pairs the rank of the lower one
    switch (HandCategory(value)) {
    case hcStraightFlush:
        return "Straight Flush " + RankToWord(first) + " " + SuitToName(FlushSuit(cards)) + " High";
    case hcFourOfAKind:
        return "Four of a Kind " + RankToPlural(first);
    case hcFullHouse:
        return "Full House " + RankToPlural(first) + " full of " + RankToPlural(fourth);
    case hcFlush:
        return "Flush " + RankToWord(first) + " of " + SuitToName(FlushSuit(cards));
    case hcStraight:
        return "Straight " + RankToWord(first) + " High";
    case hcThreeOfAKind:
        return "Three of a Kind " + RankToPlural(first);
    case hcTwoPair:
        return "Two Pair " + RankToPlural(first) + " and " + RankToPlural(third);
    case hcPair:
        return "Pair of " + RankToPlural(first);
    default:
        return "High Card " + RankToWord(first) + " High";
    }
}

void EvaluateHand(const TSevenCards& cards, int count, THandValue& value, std::string& description) {
    const THandKey key = KeyOf(cards, count);
    value = AllHandValues()[key];
    description = Describe(value, key.Cards);
}
