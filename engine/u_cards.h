#pragma once

#include "RangeArray.h"

#include <cstdint>
#include <string>
#include <vector>

// Cards and the deck

struct TCard {
    std::uint8_t Suit = 0; // 1 Clubs, 2 Diamonds, 3 Hearts, 4 Spades; 0 an empty slot
    std::uint8_t Rank = 0; // 2 to 14, the Ace is 14
    std::int32_t Id = 0;   // 1 to 52, suit by suit

    bool SameFace(const TCard& other) const { return Suit == other.Suit && Rank == other.Rank; }
};

inline constexpr int AceRank = 14;

using TDeck = TRangeArray<TCard, 1, 52>;
using TSevenCards = TRangeArray<TCard, 1, 7>; // the two hole cards, then the board
using TBoard = TRangeArray<TCard, 1, 5>;

void BuildDeck(TDeck& deck);
void ShuffleDeck(TDeck& deck);

// The card generator, one for the whole process, seeded 189 at the start.
int RandomBelow(int limit);
void ReseedCardRandom(std::uint32_t seed); // 0: from the clock

std::string SuitToLetter(int suit);
std::string SuitToName(int suit);
std::string RankToText(int rank); // "10", "J"
std::string RankToChar(int rank); // "T", "J"
std::string RankToWord(int rank);
std::string RankToPlural(int rank);
std::string CardToText(const TCard& card); // "10h"

// Hand values

// Category in bits 24 and up, then five ranks of four bits each. The larger value is the better hand.
using THandValue = std::int32_t;

THandValue PackHandValue(int category, int r1, int r2, int r3, int r4, int r5);
THandValue EvaluateHand(const TSevenCards& cards, int count);
void EvaluateHand(const TSevenCards& cards, int count, THandValue& value, std::string& description);

// The record of one hand

enum class TActionCode : std::uint8_t {
    None,
    SmallBlind,
    BigBlind,
    Fold,
    Check,
    Call,
    Raise,
    Reraise,
    AllIn,
};

inline constexpr int RoundCount = 4; // pre-flop, flop, turn, river
inline constexpr int PassCount = 8;  // recorded actions of a seat in one round
inline constexpr int PotCount = 9;

template <class T>
using TPotArray = TRangeArray<T, 1, PotCount>;

template <class T>
using TActionGrid =
    TRangeArray<TRangeArray<TSeatArray<T>, 1, PassCount>, 1, RoundCount>; // [round][pass][seat]

struct THand {
    int HandNumber = 0;
    TBoard Board;
    TSeatArray<std::string> Names;
    TSeatArray<bool> Seated;
    TSeatArray<int> ChipsAtStart;
    TSeatArray<TSevenCards> Cards;
    int DealerSeat = 0;
    int SmallBlindSeat = 0;
    int BigBlindSeat = 0;
    TActionGrid<TActionCode> ActionCodes;
    TActionGrid<int> ActionAmounts;
    TPotArray<int> Pots;
    TPotArray<int> Caps; // 0: takes everything above the cap before it
    TPotArray<TSeatArray<bool>> Eligible;
    TPotArray<TSeatArray<int>> Winnings;
    TPotArray<THandValue> BestValues;
};

void ResetHand(THand& hand);

// Starting hands: 0 none, 1 to 13 the pairs from Aces down, then suited and offsuit hands from AKs, AK to
// 32s, 32.
using TStartingHand = std::int32_t;
inline constexpr TStartingHand ShNone = 0;
inline constexpr int StartingHandCount = 170;

std::string StartingHandName(const TSevenCards& cards);
TStartingHand StartingHandClass(const TSevenCards& cards); // -1 when cards are missing
bool CardInSet(const TCard& card, int count, const TSevenCards& cards);

void FormatHandHistory(const THand& hand, std::vector<std::string>& lines, bool showStartingHands);

// The seat after this one round the table.
inline int NextSeat(int seat) {
    return seat % SeatCount + 1;
}
