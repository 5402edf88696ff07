#include "u_tovrin.h"

#include <benchmark/benchmark.h>

#include <algorithm>

static TGameSetup TenPlayers(const std::string& type) {
    TGameSetup setup;
    for (int seat = 1; seat <= SeatCount; ++seat)
        setup.Roster.push_back("P" + std::to_string(seat) + ",Computer," + type + "," + std::to_string(seat) +
                               ",100000000,Average,Average,Advanced,Average,Average,Advanced");
    return setup;
}

static void PlayHand(TPoker& game) {
    game.StartNewHand();
    while (game.Stage() != hsHandOver)
        game.AdvanceStage();
}

static void WholeHands(benchmark::State& state, const std::string& type) {
    TPoker game;
    game.SetupGame(TenPlayers(type));
    ReseedCardRandom(1);
    for (auto _ : state)
        PlayHand(game);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK_CAPTURE(WholeHands, EVPro, "EVPro");
BENCHMARK_CAPTURE(WholeHands, PercentPro, "PercentPro");

static void PercentileTableOfTheRiver(benchmark::State& state) {
    TDeck deck;
    BuildDeck(deck);
    ReseedCardRandom(1);
    ShuffleDeck(deck);
    TBoard board;
    std::copy_n(deck.begin(), 5, board.begin());
    TPercentileTable table;
    for (auto _ : state) {
        table.Build(board, 5);
        benchmark::DoNotOptimize(table);
    }
}
BENCHMARK(PercentileTableOfTheRiver);

static void NewGame(benchmark::State& state) {
    TPoker game;
    const TGameSetup setup = TenPlayers("EVPro");
    for (auto _ : state)
        game.SetupGame(setup);
}
BENCHMARK(NewGame);
