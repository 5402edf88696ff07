#pragma once

#include "Cards.h"

#include <cstdint>
#include <string>

// The classes of two hole cards: 0 none, 1 to 13 the pairs from Aces down, then suited and offsuit hands from
// AKs, AK to 32s, 32.
using TStartingHand = std::int32_t;
inline constexpr TStartingHand ShNone = 0;
inline constexpr int StartingHandCount = 170;

std::string StartingHandName(const TSevenCards& cards);    // "AKs", "T9", "22"
TStartingHand StartingHandClass(const TSevenCards& cards); // -1 when cards are missing
