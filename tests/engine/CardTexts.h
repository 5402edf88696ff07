#pragma once

#include "u_cards.h"

#include <sstream>
#include <string>

// The cards of a text like "10h As 2c", from the first slot on.
inline TSevenCards CardsOf(const std::string& texts) {
    TDeck deck;
    BuildDeck(deck);
    TSevenCards cards;
    std::istringstream words(texts);
    std::string word;
    for (int i = 1; words >> word; ++i)
        for (const TCard& card : deck)
            if (CardToText(card) == word)
                cards[i] = card;
    return cards;
}
