#include "u_cards.h"

#include <gtest/gtest.h>

#include <set>

static std::string Texts(const TDeck& deck, int first, int last) {
    std::string texts;
    for (int i = first; i <= last; ++i)
        texts += (i > first ? " " : "") + CardToText(deck[i]);
    return texts;
}

TEST(Cards, DeckIsBuiltSuitBySuit) {
    TDeck deck;
    BuildDeck(deck);
    EXPECT_EQ(Texts(deck, 1, 14), "2c 3c 4c 5c 6c 7c 8c 9c 10c Jc Qc Kc Ac 2d");
    EXPECT_EQ(CardToText(deck[52]), "As");
    EXPECT_EQ(deck[52].Id, 52);
}

TEST(Cards, ShuffleFollowsTheSeed) {
    TDeck deck;
    BuildDeck(deck);
    ReseedCardRandom(1);
    ShuffleDeck(deck);
    EXPECT_EQ(Texts(deck, 1, 10), "10c 3s 6c 5c 10h Jd 4s 7d 4h 10d");
    EXPECT_EQ(Texts(deck, 50, 52), "5d Ks 8h");
    EXPECT_EQ(RandomBelow(100), 35);

    std::set<int> ids;
    for (const TCard& card : deck)
        ids.insert(card.Id);
    EXPECT_EQ(ids.size(), 52u);
}

TEST(Cards, TextsOfRanks) {
    EXPECT_EQ(RankToText(10) + RankToChar(10) + RankToWord(10) + RankToPlural(10), "10TTenTens");
    EXPECT_EQ(RankToText(1) + RankToText(15) + RankToPlural(0), "00missing");
    EXPECT_EQ(CardToText({}), "0x");
}
