#include "StRandom.h"

#include "Surroundings.h"

int TStRandomBase::DrawBelow(int limit) {
    if (limit < 1)
        throw EStPRNGError("StRandom: the limit must be greater than zero");
    return static_cast<int>(NextFraction() * limit);
}

TStRandomMother::TStRandomMother(std::uint32_t seed) {
    SetGeneratorSeed(seed);
}

void TStRandomMother::SetGeneratorSeed(std::uint32_t seed) {
    constexpr std::uint32_t spread = 69069;
    std::uint32_t word = seed != 0 ? seed : SeedFromClock();
    for (std::uint32_t& history : History_) {
        history = word;
        word *= spread;
    }
    Carry_ = word;
}

double TStRandomMother::NextFraction() {
    constexpr std::uint64_t multipliers[] = {2111111111, 1492, 1776, 5115};
    std::uint64_t sum = Carry_;
    for (int i = 0; i < 4; ++i)
        sum += multipliers[i] * History_[i];

    History_[0] = History_[1];
    History_[1] = History_[2];
    History_[2] = History_[3];
    History_[3] = static_cast<std::uint32_t>(sum);
    Carry_ = static_cast<std::uint32_t>(sum >> 32);

    constexpr double unit = 4.656612875245797e-10; // 1 / (2^31 - 1)
    return (History_[3] >> 1) * unit;
}

// Shifts each part of the time into the tick count. What reaches the top four bits is folded back to the
// bottom.
std::uint32_t SeedFromClock() {
    const TLocalTime time = Surroundings().LocalTime();
    const struct {
        int Shift;
        int Part;
    } steps[] = {{4, time.Millisecond}, {4, time.Second}, {4, time.Minute}, {3, time.Hour}};

    constexpr std::uint32_t topBits = 0xF0000000;
    std::uint32_t hash = Surroundings().TickCount();
    for (const auto& step : steps) {
        hash = (hash << step.Shift) + static_cast<std::uint32_t>(step.Part);
        hash = (hash ^ ((hash & topBits) >> 24)) & ~topBits;
    }
    return hash;
}

static std::uint32_t RuntimeSeed = 0;

std::uint32_t RuntimeRandomBelow(std::uint32_t limit) {
    RuntimeSeed = RuntimeSeed * 134775813 + 1;
    return static_cast<std::uint32_t>((std::uint64_t{RuntimeSeed} * limit) >> 32);
}

void SetRuntimeRandomSeed(std::uint32_t seed) {
    RuntimeSeed = seed;
}
