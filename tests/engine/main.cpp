#include "StRandom.h"
#include "Table.h"

#include <gtest/gtest.h>

namespace {

class TSameChance : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { SetRuntimeRandomSeed(0); }
};

} // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new TSameChance);
    const TStillSurroundings surroundings;
    return RUN_ALL_TESTS();
}
