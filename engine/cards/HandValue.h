#pragma once

#include "Cards.h"

#include <cstdint>
#include <string>

// Category in bits 24 and up, then five ranks of four bits each. The larger value is the better hand.
using THandValue = std::int32_t;

enum THandCategory {
    hcHighCard,
    hcPair,
    hcTwoPair,
    hcThreeOfAKind,
    hcStraight,
    hcFlush,
    hcFullHouse,
    hcFourOfAKind,
    hcStraightFlush,
};

constexpr THandValue PackHandValue(int category, int r1, int r2, int r3, int r4, int r5) {
    return category << 24 | r1 << 16 | r2 << 12 | r3 << 8 | r4 << 4 | r5;
}

constexpr int HandCategory(THandValue value) {
    return value >> 24;
}

// The best five of the first count cards; empty slots don't count.
THandValue EvaluateHand(const TSevenCards& cards, int count);
void EvaluateHand(const TSevenCards& cards, int count, THandValue& value, std::string& description);

// Cards as one word: 16 bits for each suit, the card of rank r at bit r - 1 of its suit. Bit 0 of a suit
// stays free for the Ace that counts as one.
using TCardSet = std::uint64_t;

constexpr TCardSet CardSetOf(const TCard& card) {
    return card.Suit == 0 ? 0 : TCardSet{1} << (16 * (card.Suit - 1) + card.Rank - 1);
}

// Works the value out, from at most seven cards. THandValues looks it up, which is quicker.
THandValue EvaluateCardSet(TCardSet cards);
