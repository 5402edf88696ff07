#include "u_cards.h"

#include <benchmark/benchmark.h>

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// Enough different hands that the processor can't learn them by heart.
static std::vector<TSevenCards> RandomHands() {
    TDeck deck;
    BuildDeck(deck);
    ReseedCardRandom(1);
    std::vector<TSevenCards> hands(8192);
    for (TSevenCards& hand : hands) {
        for (int i = 1; i <= 7; ++i) {
            std::swap(deck[i], deck[i + RandomBelow(53 - i)]);
            hand[i] = deck[i];
        }
    }
    return hands;
}

static void ValueOfSevenCards(benchmark::State& state) {
    const std::vector<TSevenCards> hands = RandomHands();
    std::size_t next = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(EvaluateHand(hands[next++ % hands.size()], 7));
}
BENCHMARK(ValueOfSevenCards);

static void ValueAndDescriptionOfSevenCards(benchmark::State& state) {
    const std::vector<TSevenCards> hands = RandomHands();
    std::size_t next = 0;
    THandValue value;
    std::string description;
    for (auto _ : state) {
        EvaluateHand(hands[next++ % hands.size()], 7, value, description);
        benchmark::DoNotOptimize(description.data());
    }
}
BENCHMARK(ValueAndDescriptionOfSevenCards);

using TCategoryCounts = std::array<std::int64_t, 9>;

// Adds every choice of so many further cards from the deck's position on.
static void CountHands(const TDeck& deck, int first, int cardsToCome, const THandKey& held,
                       TCategoryCounts& counts) {
    if (cardsToCome == 0) {
        ++counts[HandCategory(AllHandValues()[held])];
        return;
    }
    for (int i = first; i <= 53 - cardsToCome; ++i)
        CountHands(deck, i + 1, cardsToCome - 1, held + KeyOf(deck[i]), counts);
}

static void AllSevenCardHands(benchmark::State& state) {
    constexpr TCategoryCounts known = {23294460, 58627800, 31433400, 6461620, 6180020,
                                       4047644,  3473184,  224848,   41584};
    TDeck deck;
    BuildDeck(deck);
    for (auto _ : state) {
        TCategoryCounts counts{};
        CountHands(deck, 1, 7, {}, counts);
        if (counts != known)
            state.SkipWithError("the categories of all hands differ from the known counts");
    }
    state.SetItemsProcessed(133784560);
}
BENCHMARK(AllSevenCardHands)->Iterations(1)->Unit(benchmark::kMillisecond);
