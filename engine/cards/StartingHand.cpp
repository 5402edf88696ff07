#include "StartingHand.h"

#include <algorithm>

std::string StartingHandName(const TSevenCards& cards) {
    const auto [low, high] = std::minmax(cards[1].Rank, cards[2].Rank);
    return RankToChar(high) + RankToChar(low) + (cards[1].Suit == cards[2].Suit ? "s" : "");
}

TStartingHand StartingHandClass(const TSevenCards& cards) {
    const auto [low, high] = std::minmax(cards[1].Rank, cards[2].Rank);
    if (low < LowestRank)
        return -1;
    if (low == high)
        return AceRank - high + 1;

    TStartingHand first = 14; // of the hands with this high rank
    for (int rank = AceRank; rank > high; --rank)
        first += 2 * (rank - LowestRank);
    const int offsuit = cards[1].Suit == cards[2].Suit ? 0 : 1;
    return first + 2 * (high - 1 - low) + offsuit;
}
