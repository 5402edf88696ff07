#include "u_tovrin.h"

#include <benchmark/benchmark.h>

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
    TPoker game;
    game.SetupGame(TenPlayers("AlwaysCall"));
    ReseedCardRandom(1);
    game.StartNewHand();
    while (game.Stage() != hsRiverBetting)
        game.AdvanceStage();
    for (auto _ : state) {
        game.BuildPercentileTable();
        benchmark::DoNotOptimize(game.PercentileOf(game.Player(1).Cards()));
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
