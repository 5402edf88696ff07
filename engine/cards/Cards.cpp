#include "Cards.h"

#include "StRandom.h"

#include <algorithm>
#include <utility>

void BuildDeck(TDeck& deck) {
    int id = 0;
    for (int suit = 1; suit <= SuitCount; ++suit)
        for (int rank = LowestRank; rank <= AceRank; ++rank) {
            ++id;
            deck[id] = {static_cast<std::uint8_t>(suit), static_cast<std::uint8_t>(rank), id};
        }
}

// RandomBelow(52) returns 52 itself once in 2^31 draws.
static int RandomDeckPosition() {
    return std::min(RandomBelow(52) + 1, 52);
}

void ShuffleDeck(TDeck& deck) {
    for (int i = 0; i < 1000; ++i) {
        const int first = RandomDeckPosition();
        const int second = RandomDeckPosition();
        std::swap(deck[first], deck[second]);
    }
}

bool CardInSet(const TCard& card, int count, const TSevenCards& cards) {
    return std::any_of(cards.begin(), cards.begin() + count,
                       [&](const TCard& other) { return other.SameFace(card); });
}

static TStRandomMother& CardRandom() {
    static TStRandomMother generator(189);
    return generator;
}

int RandomBelow(int limit) {
    return CardRandom().DrawBelow(limit);
}

void ReseedCardRandom(std::uint32_t seed) {
    CardRandom().SetGeneratorSeed(seed);
}

namespace {

struct TSuitTexts {
    const char* Letter;
    const char* Name;
};

struct TRankTexts {
    const char* Text;
    const char* Char;
    const char* Word;
    const char* Plural;
};

const TSuitTexts& SuitTexts(int suit) {
    static constexpr TSuitTexts none = {"x", "x"};
    static constexpr TSuitTexts suits[] = {
        {"c", "Clubs"}, {"d", "Diamonds"}, {"h", "Hearts"}, {"s", "Spades"}};
    return suit >= 1 && suit <= SuitCount ? suits[suit - 1] : none;
}

const TRankTexts& RankTexts(int rank) {
    static constexpr TRankTexts none = {"0", "0", "0", "missing"};
    static constexpr TRankTexts ranks[] = {
        {"2", "2", "Two", "Twos"},     {"3", "3", "Three", "Threes"}, {"4", "4", "Four", "Fours"},
        {"5", "5", "Five", "Fives"},   {"6", "6", "Six", "Sixes"},    {"7", "7", "Seven", "Sevens"},
        {"8", "8", "Eight", "Eights"}, {"9", "9", "Nine", "Nines"},   {"10", "T", "Ten", "Tens"},
        {"J", "J", "Jack", "Jacks"},   {"Q", "Q", "Queen", "Queens"}, {"K", "K", "King", "Kings"},
        {"A", "A", "Ace", "Aces"},
    };
    return rank >= LowestRank && rank <= AceRank ? ranks[rank - LowestRank] : none;
}

} // namespace

std::string SuitToLetter(int suit) {
    return SuitTexts(suit).Letter;
}

std::string SuitToName(int suit) {
    return SuitTexts(suit).Name;
}

std::string RankToText(int rank) {
    return RankTexts(rank).Text;
}

std::string RankToChar(int rank) {
    return RankTexts(rank).Char;
}

std::string RankToWord(int rank) {
    return RankTexts(rank).Word;
}

std::string RankToPlural(int rank) {
    return RankTexts(rank).Plural;
}

std::string CardToText(const TCard& card) {
    return RankToText(card.Rank) + SuitToLetter(card.Suit);
}
