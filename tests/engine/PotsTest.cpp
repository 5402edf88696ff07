#include "Table.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

// Humans who all do the same.
static TGameSetup Humans(const std::vector<int>& stacks, const std::string& limitType = "No Limit") {
    TGameSetup setup{.LimitType = limitType};
    int seat = 0;
    for (int chips : stacks) {
        ++seat;
        setup.Roster.push_back(Seat(seat, "P" + std::to_string(seat), "Human", chips));
    }
    return setup;
}

static void PutAllIn(TPlayer& player) {
    player.SetRaiseSize(std::numeric_limits<int>::max());
    player.ActRaise();
}

// The pots that can be won, from the main pot on.
static std::vector<int> Pots(const TPoker& game) {
    std::vector<int> pots(game.CurrentHand().Pots.begin(), game.CurrentHand().Pots.end());
    while (!pots.empty() && pots.back() == 0)
        pots.pop_back();
    return pots;
}

TEST(Pots, AllInPlayersCapThem) {
    TPoker game;
    game.SetupGame(Humans({500, 100, 300}));
    StartSeededHand(game, 1);
    PlayTo(game, hsShowResults, PutAllIn);
    EXPECT_EQ(Pots(game), (std::vector{300, 400, 200}));
    EXPECT_EQ(game.CurrentHand().Winnings[3][1], 200);
    EXPECT_EQ(ChipsOnTable(game), 900);
}

TEST(Pots, OnlyWhoWinsChipsOfOthersIsTheWinner) {
    TPoker game;
    for (std::uint32_t seed = 1; seed <= 20; ++seed) { // either may hold the better hand
        game.SetupGame(Humans({500, 100}));
        StartSeededHand(game, seed);
        PlayTo(game, hsShowResults, PutAllIn);
        for (const int seat : {1, 2}) {
            const bool hasWon = game.CurrentHand().Winnings[1][seat] > 0; // more than his own chips back
            EXPECT_EQ(game.Player(seat).Winner(), hasWon) << "seed " << seed << ", seat " << seat;
            EXPECT_EQ(game.Player(seat).ActionText(), hasWon ? "!WINNER!" : "");
        }
    }
}

TEST(Pots, TenDifferentStacksLoseNothing) {
    TPoker game;
    TGameSetup setup = Humans({100, 200, 300, 400, 500, 600, 700, 800, 900, 1000});
    setup.MaxRaises = 20;
    game.SetupGame(setup);
    StartSeededHand(game, 1);
    PlayTo(game, hsShowResults, PutAllIn);
    EXPECT_EQ(Pots(game), (std::vector{1000, 900, 800, 700, 600, 500, 400, 300, 200, 100}));
    EXPECT_EQ(ChipsOnTable(game), 5500);

    std::vector<std::string> history;
    FormatHandHistory(game.CurrentHand(), history, false);
    EXPECT_TRUE(std::ranges::any_of(history, [](const std::string& line) {
        return line.starts_with("P10 wins side pot 100 ");
    })) << "what nobody could match comes back";
}

TEST(Pots, ChipsWithoutAClaimGoToTheNextPotBelow) {
    TPoker game;
    game.SetupGame(Humans({7, 7, 100}));
    StartSeededHand(game, 1);
    PlayTo(game, hsShowResults, [](TPlayer& player) {
        if (player.Name() == "P3")
            player.ActFold(); // his big blind, 3 of which the others can't match
        else
            player.ActCheckCall();
    });
    EXPECT_EQ(Pots(game), (std::vector{24}));
    EXPECT_EQ(ChipsOnTable(game), 114);
}

TEST(Pots, WhoOwesChipsIsAskedForThem) {
    struct {
        int BigBlindChips;
        int TimesAsked;
    } cases[] = {{8, 1}, {5, 0}};
    for (const auto& [chips, timesAsked] : cases) {
        TPoker game;
        game.SetupGame(Humans({0, 1000, chips}, "Limit"));
        game.StartNewHand();
        int asked = 0;
        PlayTo(game, hsHandOver, [&](TPlayer& player) {
            ++asked;
            player.ActCheckCall();
        });
        EXPECT_EQ(asked, timesAsked) << chips;
    }
}

TEST(Pots, OnlyChipsOfOthersMakeAWin) {
    for (std::uint32_t seed = 1; seed <= 20; ++seed) {
        TPoker game;
        game.SetupGame(Humans({500, 100, 300}));
        StartSeededHand(game, seed);
        PlayTo(game, hsShowResults, PutAllIn);
        const auto& winnings = game.CurrentHand().Winnings;
        for (int seat : {1, 2, 3})
            EXPECT_EQ(game.Player(seat).HandsWon(), winnings[1][seat] + winnings[2][seat] > 0 ? 1 : 0)
                << seed;
    }
}

TEST(Pots, WinnersNameIsShownAsHtml) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(2, "<B>&", "AlwaysFold"), Seat(3, "Ann <3", "AlwaysCall")}});
    game.StartNewHand();
    PlayTo(game, hsShowResults);
    EXPECT_EQ(game.StatusText(), "Ann &lt;3 wins 15");
    EXPECT_FALSE(game.Player(3).ShowsCards());
}

TEST(Button, PassesThoseWhoHaveLostTheirChips) {
    TPoker game;
    game.SetupGame(Humans({1000, 50, 1000}, "No Limit"));
    for (std::uint32_t seed = 1; game.Player(2).Chips() > 0; ++seed) { // until seat 2 loses
        game.SetupGame(Humans({1000, 50, 1000}, "No Limit"));
        StartSeededHand(game, seed);
        PlayTo(game, hsHandOver, [](TPlayer& player) {
            player.SetRaiseSize(50);
            player.ActRaise();
        });
    }
    EXPECT_EQ(game.CountSeatedPlayers(), 2);
    EXPECT_FALSE(game.Player(2).InGame());
    EXPECT_EQ(game.BigBlindSeat(), game.DealerSeat());
    EXPECT_NE(game.SmallBlindSeat(), game.DealerSeat());
}

TEST(Button, StaysWhereNobodyHasChips) {
    TPoker game; // without players
    game.StartNewHand();
    PlayTo(game, hsHandOver);
    EXPECT_EQ(game.DealerSeat(), 1);
}

// Wherever the last game has left the button.
TEST(Button, BothBlindsArePaidFromTheFirstHandOn) {
    TPoker game;
    for (int hands = 1; hands <= SeatCount; ++hands) {
        game.SetupGame(Humans({1000, 1000, 0, 1000}));
        game.StartNewHand();
        PlayTo(game, hsPreFlopSetup);
        EXPECT_EQ(ChipsOnTable(game), 3000 - 5 - 10) << hands;

        game.SetupGame(Humans(std::vector(SeatCount, 1000)));
        for (int hand = 0; hand < hands; ++hand) {
            game.StartNewHand();
            PlayTo(game, hsHandOver);
        }
    }
}

TEST(Button, GivesEveryPlayerAPosition) {
    struct {
        std::vector<int> Seats;
        std::vector<int> Positions;
    } cases[] = {
        {{1, 2, 3, 4, 5, 6, 7, 8, 9, 10}, {1, 2, 3, 4, 4, 5, 5, 6, 6, 6}},
        {{1, 3, 4, 6, 8, 9}, {1, 2, 3, 4, 5, 6}},
        {{1, 5, 6}, {6, 6, 6}},
    };
    for (const auto& [seats, expected] : cases) {
        TGameSetup setup;
        for (int seat : seats)
            setup.Roster.push_back(Seat(seat, "P", "AlwaysCall", 100000));
        TPoker game;
        game.SetupGame(setup);
        do {
            game.StartNewHand();
            PlayTo(game, hsHandOver);
        } while (game.DealerSeat() != 1);
        std::vector<int> positions;
        for (int seat : seats)
            positions.push_back(static_cast<int>(game.Player(seat).Position()));
        EXPECT_EQ(positions, expected);
    }
}

// Whatever the last game has left.
TEST(Button, HasTheNextTwoPlayersPayTheBlinds) {
    std::mt19937 random(1);
    TPoker game;
    const auto playersBehind = [&](int button) { // whose own player comes last
        std::vector<int> players;
        for (const int seat : SeatsFrom(NextSeat(button)))
            if (game.Player(seat).Chips() > 0)
                players.push_back(seat);
        return players;
    };
    int button = 1;
    for (int round = 0; round < 500; ++round) {
        std::vector<int> stacks(SeatCount);
        for (int& chips : stacks)
            chips = 40 * int(random() % 3);
        TGameSetup setup = Humans(stacks);
        setup.GameType = random() % 2 == 0 ? "Sit and Go" : "Ring Game";
        game.SetupGame(setup);
        if (game.CountSeatedPlayers() < 2)
            continue;
        button = playersBehind(button).back();
        for (int hand = 0; hand < 5 && game.CountSeatedPlayers() >= 2; ++hand) {
            const std::vector<int> players = playersBehind(button);
            game.StartNewHand();
            PlayTo(game, hsPreFlopSetup);
            ASSERT_EQ((std::vector{game.DealerSeat(), game.SmallBlindSeat(), game.BigBlindSeat()}),
                      (std::vector{button, players[0], players[1]}))
                << "game " << round << ", hand " << hand;
            for (const int seat : {players[0], players[1]})
                ASSERT_GT(game.Player(seat).HandTotal(), 0) << "has paid no blind";
            PlayTo(game, hsHandOver,
                   [&](TPlayer& player) { random() % 4 == 0 ? PutAllIn(player) : player.ActCheckCall(); });
            if (game.CountSeatedPlayers() >= 2)
                button = playersBehind(button).front();
        }
    }
}
