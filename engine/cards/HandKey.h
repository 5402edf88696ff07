#pragma once

#include "HandValue.h"

#include <vector>

// What cards add up to: the key of a hand is the sum of the keys of its cards, so whoever values many hands
// that share cards adds up the shared ones once.
struct THandKey {
    TCardSet Cards = 0;
    std::uint64_t Counts = 0; // of each rank and suit

    friend THandKey operator+(const THandKey& a, const THandKey& b) {
        return {a.Cards + b.Cards, a.Counts + b.Counts};
    }
};

THandKey KeyOf(const TCard& card); // adds nothing for an empty slot
THandKey KeyOf(const TSevenCards& cards, int count);

// The values of all hands of up to seven cards, by their key.
class THandValues {
public:
    THandValue operator[](const THandKey& key) const {
        constexpr std::uint64_t toFlush = 0x3333'0000'0000'0000; // five cards of a suit reach its top bit
        if ((key.Counts + toFlush) & 0x8888'0000'0000'0000)
            return EvaluateCardSet(key.Cards);
        const auto lowRanks = static_cast<std::uint16_t>(key.Counts);
        const auto highRanks = static_cast<std::uint32_t>(key.Counts >> 16);
        return Values_[HighPlaces_[highRanks] + LowPlaces_[lowRanks]];
    }

private:
    friend const THandValues& AllHandValues();
    THandValues();

    // The hands that hold the same high cards lie together, ordered by their low ones.
    std::vector<std::int32_t> HighPlaces_;
    std::vector<std::int32_t> LowPlaces_;
    std::vector<THandValue> Values_;
};

const THandValues& AllHandValues(); // built when first asked for
