#include "PercentileTable.h"

#include <algorithm>

void TPercentileTable::Build(const TBoard& board, int boardCards) {
    BoardCards_ = boardCards;
    Values_.clear();
    THandKey known;
    for (int i = 1; i <= boardCards; ++i)
        known = known + KeyOf(board[i]);

    TDeck deck;
    BuildDeck(deck);
    std::vector<THandKey> unseen;
    for (const TCard& card : deck)
        if (!(CardSetOf(card) & known.Cards))
            unseen.push_back(KeyOf(card));

    const THandValues& values = AllHandValues();
    for (std::size_t i = 0; i < unseen.size(); ++i) {
        const THandKey withFirst = known + unseen[i];
        for (std::size_t j = i + 1; j < unseen.size(); ++j)
            Values_.push_back(values[withFirst + unseen[j]]);
    }
}

int TPercentileTable::PercentileOf(const TSevenCards& cards) const {
    const THandValue own = EvaluateHand(cards, 2 + BoardCards_);
    const auto notBetter = std::ranges::count_if(Values_, [&](THandValue value) { return value <= own; });
    return static_cast<int>(notBetter * 100 / std::ssize(Values_));
}
