#pragma once

#include <QtGlobal>

#include <random>

// Chance for a random test. It always falls alike, unless the environment gives another SEED.
class TDice {
public:
    explicit TDice(int seed = 1) : Random_(unsigned(qEnvironmentVariableIntValue("SEED") + seed)) {}

    int operator()(int count) { return int(Random_() % unsigned(count)); } // below the count

private:
    std::mt19937 Random_;
};
