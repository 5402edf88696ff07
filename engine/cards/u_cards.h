#pragma once

// Everything about cards, from the deck to the record of a hand.

#include "Cards.h"
#include "HandKey.h"
#include "HandRecord.h"
#include "HandValue.h"
#include "StartingHand.h"
