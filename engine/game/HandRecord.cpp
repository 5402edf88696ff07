#include "HandRecord.h"

#include "StartingHand.h"

#include <algorithm>
#include <utility>

void ResetHand(THand& hand) {
    THand empty;
    empty.Board = hand.Board;
    empty.Cards = hand.Cards;
    empty.Caps = hand.Caps;
    hand = std::move(empty);
}

std::array<int, SeatCount> SeatsFrom(int first) {
    std::array<int, SeatCount> seats;
    int seat = first;
    for (int& entry : seats) {
        entry = seat;
        seat = NextSeat(seat);
    }
    return seats;
}

namespace {

using TLines = std::vector<std::string>;

// The seats in the order in which they act: the dealer comes last.
std::array<int, SeatCount> SeatsAfter(int dealerSeat) {
    return SeatsFrom(NextSeat(dealerSeat));
}

// A number behind a Hebrew or Arabic name would be read as part of it, to the left of the name.
std::string NameBeforeNumber(const std::string& name) {
    constexpr unsigned char firstFromRight = 0xD6, lastFromRight = 0xDF; // begin these letters in UTF-8
    const bool isFromRight =
        std::ranges::any_of(name, [](unsigned char c) { return c >= firstFromRight && c <= lastFromRight; });
    return isFromRight ? name + "\u200E" : name;
}

void AppendPlayers(const THand& hand, TLines& lines, bool showStartingHands) {
    for (int seat = 1; seat <= SeatCount; ++seat) {
        if (!hand.Seated[seat])
            continue;
        std::string line =
            NameBeforeNumber(hand.Names[seat]) + " (" + std::to_string(hand.ChipsAtStart[seat]) + ")";
        if (showStartingHands)
            line += " " + StartingHandName(hand.Cards[seat]);
        lines.push_back(line);
    }
}

void AppendBoard(const THand& hand, TLines& lines, int round) {
    static constexpr struct {
        const char* Name;
        int CardCount;
    } rounds[RoundCount] = {{"", 0}, {"Flop", 3}, {"Turn", 4}, {"River", 5}};

    lines.emplace_back();
    const auto& [name, cardCount] = rounds[round - 1];
    if (cardCount == 0)
        return;
    std::string line = name;
    for (int i = 1; i <= cardCount; ++i)
        line += " " + CardToText(hand.Board[i]);
    lines.push_back(line);
    lines.emplace_back();
}

std::string ActionText(TActionCode code, int amount) {
    const std::string chips = std::to_string(amount);
    switch (code) {
    case TActionCode::SmallBlind:
        return " post small blind of " + chips;
    case TActionCode::BigBlind:
        return " post big blind of " + chips;
    case TActionCode::Fold:
        return " folds";
    case TActionCode::Check:
        return " checks";
    case TActionCode::Call:
        return " calls " + chips;
    case TActionCode::Raise:
        return " raises " + chips;
    case TActionCode::Reraise:
        return " reraises " + chips;
    case TActionCode::AllIn:
        return " all-in " + chips;
    case TActionCode::None:
        break;
    }
    return {};
}

// The first action of each seat, then the second of each, and so on: not always the order in which they
// happened.
void AppendActions(const THand& hand, TLines& lines, int round) {
    for (int pass = 1; pass <= PassCount; ++pass)
        for (int seat : SeatsAfter(hand.DealerSeat)) {
            const TActionCode code = hand.ActionCodes[round][pass][seat];
            if (code != TActionCode::None)
                lines.push_back(hand.Names[seat] + ActionText(code, hand.ActionAmounts[round][pass][seat]));
        }
}

void AppendWinners(const THand& hand, TLines& lines, int pot) {
    const std::string kind = pot == 1 ? "main" : "side";
    for (int seat : SeatsAfter(hand.DealerSeat)) {
        const int won = hand.Winnings[pot][seat];
        if (won <= 0)
            continue;
        const std::string chips = won == hand.Pots[pot] ? " pot " + std::to_string(won)
                                                        : " split pot " + std::to_string(won) + " of " +
                                                              std::to_string(hand.Pots[pot]);
        THandValue value;
        std::string description;
        EvaluateHand(hand.Cards[seat], 7, value, description);
        lines.push_back(hand.Names[seat] + " wins " + kind + chips + " with " + description);
    }
}

} // namespace

void FormatHandHistory(const THand& hand, TLines& lines, bool showStartingHands) {
    lines.push_back("Hand No: " + std::to_string(hand.HandNumber));
    AppendPlayers(hand, lines, showStartingHands);
    for (int round = 1; round <= RoundCount; ++round) {
        AppendBoard(hand, lines, round);
        AppendActions(hand, lines, round);
    }
    lines.emplace_back();
    for (int pot = 1; pot <= PotCount; ++pot)
        AppendWinners(hand, lines, pot);
    lines.emplace_back();
}
