#include "HandClasses.h"
#include "CardTexts.h"
#include "PercentileTable.h"

#include <gtest/gtest.h>

#include <algorithm>

static int CardCount(const TSevenCards& cards) {
    return static_cast<int>(std::ranges::count_if(cards, [](const TCard& card) { return card.Suit != 0; }));
}

TEST(HandClasses, TellOwnStrengthAndThreats) {
    struct {
        const char* Cards; // two in the hand, then the board
        const char* Own;
        const char* Threats;
    } cases[] = {
        {"Ks Qs Ah Kd 5c", "Pair", "Ace; King; High Card"},
        {"Ah 9h Kh 8h 7s 6c", "High Card; Possible Weak Straight; Possible Ace Flush", "Straight"},
        {"As Ad 2c 7d 9h", "High Card; Over Pair", "None"},
        {"Kd 7s Kh 9c 2d", "High Pair", "King"},
        {"3c 2d Ah Kh 9s", "None", "Ace; King; High Card"},
        // Three of a kind, two pairs
        {"9c 9d 9h 5s 2c", "High Three of a Kind", "None"},
        {"5c 5d Kh 5s 2c", "Three of a Kind", "King; High Card"},
        {"9c 5d 9h 9s 2c", "High Three of a Kind", "None"},
        {"Ac 9d 9h 9s 2c", "Weak Three", "None"},
        {"Kc 9d Kh 9s 2c", "High Two Pair", "King"},
        {"Kc 9d Kh 4s 4c", "Weak Two Pair", "King; Pair"},
        {"8c 8d Kh 4s 4c", "Two Pair", "King; High Card; Pair"},
        // Straights and their draws
        {"9c 8d 7h 6s 5c", "High Card; High Straight", "Straight"},
        {"Ac Kd Qh Js 10c", "High Card; Ace Straight", "Straight"},
        {"9c 2d 8h 7s 6c 5d", "High Card; Weak Straight", "Straight; Big Straight"},
        {"Ac 2d 3h 4s 5c", "High Card; Straight", "Straight"},
        {"9c 8d 7h 6s 2c", "High Card; Possible Straight", "None"},
        {"Ac 2d 3h 5s 9c", "Possible Straight", "None"},
        {"Ac 2d 3h 5s 9c 9d Kh", "Possible Straight", "Pair"}, // the one draw that is left on the river
        // Flushes and their draws
        {"9h 8h Kh 5h 2h", "Flush", "King; High Card"},
        {"9h 8c Kh 5h 2h 3h", "Weak Flush", "King; High Card; Straight; Flush"},
        {"Kh 8c 9h 5h 2h 3h", "King Flush", "Straight; Flush"},
        {"Ac 8d Kh 9h 2h 3h", "High Card", "Flush; Big Flush"},
        // Full houses and better
        {"Kc 9d Kh 9s 9c", "High Full House", "King"},
        {"5c 9d Kh 9s 9c Kd", "Weak Full House", "King; High Card; High Pair; Pair; Two Pair"},
        {"5c 5d Kh 5s Kc", "Full House", "King; High Card; High Pair; Pair"},
        {"5c 5d Kh 5s 5h", "Four of a Kind", "King; High Card"},
        {"2c 3d 9h 8h 7h 6h 5h", "Straight Flush", "High Card; Straight; Big Straight; Flush; Big Flush"},
    };
    for (const auto& [text, own, threats] : cases) {
        const TSevenCards cards = CardsOf(text);
        EXPECT_EQ(OwnClassSetText(ClassifyOwnHand(cards, CardCount(cards))), own) << text;
        EXPECT_EQ(ThreatSetText(ClassifyBoardThreats(cards, CardCount(cards))), threats) << text;
    }
}

TEST(PercentileTable, RanksAHandAmongAllOthers) {
    struct {
        const char* Cards;
        int Percentile;
    } cases[] = {
        {"Ks Qs Ah Kd 5c", 86},
        {"Ah 9h Kh 8h 7s 6c", 42},
        {"5s 6s 7s 8s 9s Kd Kc", 99}, // beaten by the straight flush to the ten alone
        {"10s Js 7s 8s 9s Kd Kc", 100},
    };
    for (const auto& [text, percentile] : cases) {
        const TSevenCards cards = CardsOf(text);
        TBoard board;
        std::copy(cards.begin() + 2, cards.end(), board.begin());
        TPercentileTable table;
        table.Build(board, CardCount(cards) - 2);
        EXPECT_EQ(table.PercentileOf(cards), percentile) << text;
    }
}
