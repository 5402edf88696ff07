#include "StRandom.h"

#include "Surroundings.h"

#include <gtest/gtest.h>

#include <vector>

static std::vector<int> DrawTwelve(std::uint32_t seed, int limit) {
    TStRandomMother random(seed);
    std::vector<int> draws;
    for (int i = 0; i < 12; ++i)
        draws.push_back(random.DrawBelow(limit));
    return draws;
}

TEST(StRandom, SeedFixesTheSequence) {
    TStRandomMother random(189);
    EXPECT_EQ(random.NextFraction(), 0.7088536674663675);
    EXPECT_EQ(random.NextFraction(), 0.15516176594195968);
    EXPECT_EQ(DrawTwelve(189, 52), (std::vector{36, 8, 21, 10, 8, 34, 27, 13, 3, 44, 31, 5}));
    EXPECT_EQ(DrawTwelve(1, 100), (std::vector{29, 1, 12, 41, 19, 2, 88, 25, 5, 51, 20, 45}));
}

TEST(StRandom, RefusesALimitBelowOne) {
    TStRandomMother random(1);
    EXPECT_THROW(random.DrawBelow(0), EStPRNGError);
}

TEST(StRandom, SeedZeroComesFromTheClock) {
    struct TStoppedClock : TSurroundings {
        std::uint32_t TickCount() const override { return Ticks; }
        TLocalTime LocalTime() const override { return {23, 59, 58, 999}; }
        std::uint32_t Ticks = 0x12345678;
    } clock;
    const TSurroundingsOverride override(clock);

    const std::uint32_t seed = SeedFromClock();
    EXPECT_EQ(seed, 0x0B5A4CCFu);
    EXPECT_EQ(DrawTwelve(0, 1000), DrawTwelve(seed, 1000));
    clock.Ticks += 1;
    EXPECT_NE(SeedFromClock(), seed);
}

TEST(StRandom, RuntimeGeneratorRepeatsFromItsSeed) {
    const auto draw = [](std::uint32_t limit) {
        SetRuntimeRandomSeed(0);
        std::vector<std::uint32_t> draws;
        for (int i = 0; i < 10; ++i)
            draws.push_back(RuntimeRandomBelow(limit));
        return draws;
    };
    EXPECT_EQ(draw(100), (std::vector<std::uint32_t>{0, 3, 86, 20, 27, 67, 31, 16, 37, 42}));
    EXPECT_EQ(draw(4), (std::vector<std::uint32_t>{0, 0, 3, 0, 1, 2, 1, 0, 1, 1}));
}
