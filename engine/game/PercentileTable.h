#pragma once

#include "u_cards.h"

#include <vector>

// Ranks two hole cards among all that could be held with the same board.
class TPercentileTable {
public:
    void Build(const TBoard& board, int boardCards);

    // Percent of all hole cards that are no better. The player's own cards always count among them.
    int PercentileOf(const TSevenCards& cards) const;

private:
    int BoardCards_ = 0;
    std::vector<THandValue> Values_; // in no order
};
