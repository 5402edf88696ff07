#pragma once

#include <cstdint>
#include <stdexcept>

class EStPRNGError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class TStRandomBase {
public:
    virtual ~TStRandomBase() = default;

    virtual double NextFraction() = 0; // 0 to 1, both included
    int DrawBelow(int limit);
};

// A multiply-with-carry generator over the last four words. Seed 0 takes a seed from the clock.
class TStRandomMother : public TStRandomBase {
public:
    explicit TStRandomMother(std::uint32_t seed);

    double NextFraction() override;
    void SetGeneratorSeed(std::uint32_t seed);

private:
    std::uint32_t History_[4]; // oldest first
    std::uint32_t Carry_;
};

std::uint32_t SeedFromClock();

// A second, much simpler generator. The engine draws raise sizes from it and the window its choice of sounds,
// in turn, so both share one sequence. It starts at seed 0 in every run.
std::uint32_t RuntimeRandomBelow(std::uint32_t limit);
void SetRuntimeRandomSeed(std::uint32_t seed);
