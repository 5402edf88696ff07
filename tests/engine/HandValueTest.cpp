#include "CardTexts.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

TEST(HandValue, ValueAndDescription) {
    const struct {
        const char* Cards;
        THandValue Value;
        const char* Description;
    } hands[] = {
        {"Ah Kh Qh Jh 10h 9h 2c", 135191738, "Straight Flush Ace Hearts High"},
        {"Ac 2c 3c 4c 5c 6d 7h", 134562593, "Straight Flush Five Clubs High"},
        {"9c 9d 9h 9s Ac Ad 5h", PackHandValue(7, 9, 9, 9, 9, 14), "Four of a Kind Nines"},
        {"9c 9d 9h 9s 5c 5d 5h", PackHandValue(7, 9, 9, 9, 9, 5), "Four of a Kind Nines"},
        {"Kc Kd Kh 4c 4d 9s 7h", 101571908, "Full House Kings full of Fours"},
        {"2c 2d 2h 3c 3d 3h Ac", 100872994, "Full House Threes full of Twos"},
        {"Kc Kd Kh 4c 4d Qs Qh", PackHandValue(6, 13, 13, 13, 12, 12), "Full House Kings full of Queens"},
        {"As Ks Qs Js 9s 9c 9d", 84860089, "Flush Ace of Spades"},
        {"2h 3h 4h 5h 6c 9h Jh", PackHandValue(5, 11, 9, 5, 4, 3), "Flush Jack of Hearts"},
        {"6c 5d 4h 3s 2c Ah Kd", 67523634, "Straight Six High"},
        {"5d 4h 3s 2c Ah Ad As", 67453729, "Straight Five High"},
        {"8c 8d 8h Ks 2c 3d 9h", PackHandValue(3, 8, 8, 8, 13, 9), "Three of a Kind Eights"},
        {"Ac Ad Kc Kd Qc Qd 7h", 34532828, "Two Pair Aces and Kings"},
        {"3c 3d Kc Kd 2c 2d Ah", PackHandValue(2, 13, 13, 3, 3, 14), "Two Pair Kings and Threes"},
        {"10c 10d Ah 8s 4c 3d 2h", 17477252, "Pair of Tens"},
        {"Qh Jd 9c 8s 7h 5d 2c", 833927, "High Card Queen High"},
    };
    for (const auto& hand : hands) {
        THandValue value;
        std::string description;
        EvaluateHand(CardsOf(hand.Cards), 7, value, description);
        EXPECT_EQ(value, hand.Value) << hand.Cards;
        EXPECT_EQ(description, hand.Description) << hand.Cards;
    }
}

TEST(HandValue, CountsOnlyTheFirstCards) {
    const TSevenCards cards = CardsOf("Ac Ad Kc Kd Qc Qd Ah");
    EXPECT_EQ(EvaluateHand(cards, 5), PackHandValue(2, 14, 14, 13, 13, 12));
    EXPECT_EQ(EvaluateHand(cards, 2), PackHandValue(1, 14, 14, 0, 0, 0));
    EXPECT_EQ(EvaluateHand(CardsOf("Ac Ad"), 7), PackHandValue(1, 14, 14, 0, 0, 0));
}

TEST(HandValue, SevenCardsAreWorthTheirBestFive) {
    TDeck deck;
    BuildDeck(deck);
    ReseedCardRandom(1);
    for (int round = 0; round < 200; ++round) {
        ShuffleDeck(deck);
        for (int first = 1; first + 6 <= 52; ++first) {
            TSevenCards hand;
            std::copy_n(deck.begin() + first - 1, 7, hand.begin());
            THandValue best = 0;
            for (int left = 1; left <= 7; ++left)
                for (int right = left + 1; right <= 7; ++right) {
                    TSevenCards five = hand;
                    five[left] = five[right] = {};
                    best = std::max(best, EvaluateHand(five, 7));
                }
            ASSERT_EQ(EvaluateHand(hand, 7), best);
        }
    }
}

// Every way to lay five cards besides these two pairs of cards: all categories and all ranks come.
TEST(HandValue, LookedUpIsTheSameAsWorkedOut) {
    TDeck deck;
    BuildDeck(deck);
    const THandValues& values = AllHandValues();
    int different = 0;
    const std::function<void(int, int, const THandKey&)> compare = [&](int first, int toCome,
                                                                       const THandKey& held) {
        different += values[held] != EvaluateCardSet(held.Cards);
        for (int i = first; i <= 52 && toCome > 0; ++i)
            if (!(held.Cards & CardSetOf(deck[i])))
                compare(i + 1, toCome - 1, held + KeyOf(deck[i]));
    };
    compare(1, 5, {});
    for (const char* held : {"Ac Ad", "9h 8h"})
        compare(1, 5, KeyOf(CardsOf(held), 2));
    EXPECT_EQ(different, 0);
}
