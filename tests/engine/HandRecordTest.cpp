#include "CardTexts.h"

#include <gtest/gtest.h>

#include <algorithm>

static std::string History(const THand& hand, bool showStartingHands) {
    std::vector<std::string> lines;
    FormatHandHistory(hand, lines, showStartingHands);
    std::string text;
    for (const std::string& line : lines)
        text += line + "\n";
    return text;
}

static void Seat(THand& hand, int seat, const std::string& name, int chips, const std::string& holeCards) {
    hand.Seated[seat] = true;
    hand.Names[seat] = name;
    hand.ChipsAtStart[seat] = chips;
    hand.Cards[seat] = CardsOf(holeCards + " 5h 8h Qd 7c 4s");
    std::copy_n(hand.Cards[seat].begin() + 2, 5, hand.Board.begin());
}

static void Act(THand& hand, int round, int pass, int seat, TActionCode code, int amount = 0) {
    hand.ActionCodes[round][pass][seat] = code;
    hand.ActionAmounts[round][pass][seat] = amount;
}

TEST(HandHistory, KeepsNumbersApartFromNamesThatAreReadFromTheRight) {
    THand hand;
    Seat(hand, 1, "محمد", 500, "Qc Kd");
    EXPECT_NE(History(hand, true).find("محمد\u200E (500) KQ\n"), std::string::npos);
}

TEST(HandHistory, FoldedHandStillShowsTheBoard) {
    THand hand;
    hand.HandNumber = 12;
    hand.DealerSeat = 9;
    Seat(hand, 2, "Ann", 500, "Qc Kd");
    Seat(hand, 9, "Bob", 90, "9s 10s");
    Seat(hand, 10, "Cid", 1000, "As Ks");
    Act(hand, 1, 1, 10, TActionCode::SmallBlind, 5);
    Act(hand, 1, 1, 2, TActionCode::BigBlind, 10);
    Act(hand, 1, 1, 9, TActionCode::Fold);
    Act(hand, 1, 2, 10, TActionCode::Fold);
    hand.Pots[1] = 15;
    hand.Winnings[1][2] = 15;

    EXPECT_EQ(History(hand, true), "Hand No: 12\n"
                                   "Ann (500) KQ\n"
                                   "Bob (90) T9s\n"
                                   "Cid (1000) AKs\n"
                                   "\n"
                                   "Cid post small blind of 5\n"
                                   "Ann post big blind of 10\n"
                                   "Bob folds\n"
                                   "Cid folds\n"
                                   "\n"
                                   "Flop 5h 8h Qd\n"
                                   "\n"
                                   "\n"
                                   "Turn 5h 8h Qd 7c\n"
                                   "\n"
                                   "\n"
                                   "River 5h 8h Qd 7c 4s\n"
                                   "\n"
                                   "\n"
                                   "Ann wins main pot 15 with Pair of Queens\n"
                                   "\n");
}

TEST(HandHistory, BetsAndSharedPots) {
    THand hand;
    hand.HandNumber = 1;
    hand.DealerSeat = 3;
    Seat(hand, 1, "Ann", 100, "Qc Kd");
    Seat(hand, 2, "Bob", 200, "Qs Kh");
    Seat(hand, 3, "Cid", 200, "2s 2h");
    Act(hand, 2, 1, 1, TActionCode::Check);
    Act(hand, 2, 1, 2, TActionCode::Raise, 20);
    Act(hand, 2, 1, 3, TActionCode::Reraise, 60);
    Act(hand, 2, 2, 1, TActionCode::AllIn, 100);
    Act(hand, 2, 2, 2, TActionCode::Call, 80);
    hand.Pots[1] = 301;
    hand.Winnings[1][1] = 151;
    hand.Winnings[1][2] = 150;
    hand.Pots[2] = 40;
    hand.Winnings[2][2] = 40;
    hand.Pots[3] = 10;
    hand.Winnings[3][2] = 5;
    hand.Winnings[3][3] = 5;

    EXPECT_EQ(History(hand, false), "Hand No: 1\n"
                                    "Ann (100)\n"
                                    "Bob (200)\n"
                                    "Cid (200)\n"
                                    "\n"
                                    "\n"
                                    "Flop 5h 8h Qd\n"
                                    "\n"
                                    "Ann checks\n"
                                    "Bob raises 20\n"
                                    "Cid reraises 60\n"
                                    "Ann all-in 100\n"
                                    "Bob calls 80\n"
                                    "\n"
                                    "Turn 5h 8h Qd 7c\n"
                                    "\n"
                                    "\n"
                                    "River 5h 8h Qd 7c 4s\n"
                                    "\n"
                                    "\n"
                                    "Ann wins main split pot 151 of 301 with Pair of Queens\n"
                                    "Bob wins main split pot 150 of 301 with Pair of Queens\n"
                                    "Bob wins side pot 40 with Pair of Queens\n"
                                    "Bob wins side split pot 5 of 10 with Pair of Queens\n"
                                    "Cid wins side split pot 5 of 10 with Pair of Twos\n"
                                    "\n");

    ResetHand(hand);
    EXPECT_EQ(History(hand, false), "Hand No: 0\n\n\nFlop 5h 8h Qd\n\n\nTurn 5h 8h Qd 7c\n\n"
                                    "\nRiver 5h 8h Qd 7c 4s\n\n\n\n");
}

TEST(StartingHand, NameAndClass) {
    const struct {
        const char* Cards;
        const char* Name;
        TStartingHand Class;
    } hands[] = {
        {"Ac Ad", "AA", 1},    {"2h 2d", "22", 13},   {"Ks As", "AKs", 14},
        {"Ah Kd", "AK", 15},   {"2h Ad", "A2", 37},   {"Kc Qc", "KQs", 38},
        {"9h 10h", "T9s", 98}, {"2c 3c", "32s", 168}, {"3h 2c", "32", 169},
    };
    for (const auto& hand : hands) {
        EXPECT_EQ(StartingHandName(CardsOf(hand.Cards)), hand.Name);
        EXPECT_EQ(StartingHandClass(CardsOf(hand.Cards)), hand.Class) << hand.Name;
    }
    EXPECT_EQ(StartingHandClass(CardsOf("Ac")), -1);
}
