#pragma once

#include "RangeArray.h"

#include <cstdint>
#include <string>

struct TCard {
    std::uint8_t Suit = 0; // 1 Clubs, 2 Diamonds, 3 Hearts, 4 Spades; 0 an empty slot
    std::uint8_t Rank = 0; // 2 to 14, the Ace is 14
    std::int32_t Id = 0;   // 1 to 52, suit by suit

    bool SameFace(const TCard& other) const { return Suit == other.Suit && Rank == other.Rank; }
};

inline constexpr int SuitCount = 4;
inline constexpr int LowestRank = 2;
inline constexpr int AceRank = 14;

using TDeck = TRangeArray<TCard, 1, 52>;
using TSevenCards = TRangeArray<TCard, 1, 7>; // the two hole cards, then the board
using TBoard = TRangeArray<TCard, 1, 5>;

void BuildDeck(TDeck& deck);
void ShuffleDeck(TDeck& deck);
bool CardInSet(const TCard& card, int count, const TSevenCards& cards); // among the first count cards

// Random numbers for the cards. The whole process has one generator, which starts with the seed 189.
int RandomBelow(int limit);
void ReseedCardRandom(std::uint32_t seed); // 0: from the clock

std::string SuitToLetter(int suit);
std::string SuitToName(int suit);
std::string RankToText(int rank); // "10", "J"
std::string RankToChar(int rank); // "T", "J"
std::string RankToWord(int rank);
std::string RankToPlural(int rank);
std::string CardToText(const TCard& card); // "10h"
