#pragma once

#include "HandValue.h"

#include <vector>

// Stands for a set of cards. The key of a hand is the sum of its cards' keys: for many hands that share
// cards, the keys of the shared ones are added up only once.
struct THandKey {
    TCardSet Cards = 0;
    std::uint64_t Counts = 0; // how many cards of each rank and each suit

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
        constexpr std::uint64_t toFlush = 0x3333'0000'0000'0000; // 3 + 5 cards set the top bit of a suit
        if ((key.Counts + toFlush) & 0x8888'0000'0000'0000)
            return EvaluateCardSet(key.Cards);
        const auto lowRanks = static_cast<std::uint16_t>(key.Counts);
        const auto highRanks = static_cast<std::uint32_t>(key.Counts >> 16);
        return Values_[HighPlaces_[highRanks] + LowPlaces_[lowRanks]];
    }

private:
    friend const THandValues& AllHandValues();
    THandValues();

    // Values_ is ordered by the ranks from Eight to Ace, then by those from Two to Seven. HighPlaces_ says
    // where the hands with certain high ranks begin, LowPlaces_ how far behind that their low ranks are.
    std::vector<std::int32_t> HighPlaces_;
    std::vector<std::int32_t> LowPlaces_;
    std::vector<THandValue> Values_;
};

const THandValues& AllHandValues(); // built when first asked for
