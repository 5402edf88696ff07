#pragma once

#include "HandValue.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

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

inline constexpr int RoundCount = 4;       // pre-flop, flop, turn, river
inline constexpr int PassCount = 8;        // recorded actions of a seat in one round
inline constexpr int PotCount = SeatCount; // each player may be all-in with a different amount

template <class T>
using TPotArray = TRangeArray<T, 1, PotCount>;

template <class T>
using TActionGrid =
    TRangeArray<TRangeArray<TSeatArray<T>, 1, PassCount>, 1, RoundCount>; // [round][pass][seat]

// All that happened in one hand. It is written while the hand is played.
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
    TPotArray<int> Caps; // how many chips of each player go into the pots up to this one; 0: all
    TPotArray<TSeatArray<bool>> Eligible;
    TPotArray<TSeatArray<int>> Winnings;
    TPotArray<THandValue> BestValues;
};

// Empties the record but for the cards, which the next deal overwrites, and the caps.
void ResetHand(THand& hand);

// Appends the hand's story to the lines.
void FormatHandHistory(const THand& hand, std::vector<std::string>& lines, bool showStartingHands);

// The seat after this one round the table.
inline int NextSeat(int seat) {
    return seat % SeatCount + 1;
}

// All seats once round the table.
std::array<int, SeatCount> SeatsFrom(int first);
