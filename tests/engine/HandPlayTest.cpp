#include "Table.h"

#include <gtest/gtest.h>

#include <algorithm>

TEST(HandPlay, DealsFromTheShuffledDeck) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(1, "A", "AlwaysCall"), Seat(2, "B", "AlwaysCall")}});
    StartSeededHand(game, 1);
    EXPECT_EQ(StartingHandName(game.Player(1).Cards()), "T8");
    std::string texts;
    for (int seat : {1, 2})
        for (int card : {1, 2})
            texts += CardToText(game.Player(seat).Cards()[card]) + " ";
    for (int i = 1; i <= 5; ++i)
        texts += CardToText(game.GetBoardCard(i)) + " ";
    EXPECT_EQ(texts, "10c 8s Qc Kd 5h 8h Qd 7c 4s ");
}

TEST(HandPlay, ComputersRaiseTwiceARound) {
    TPoker game;
    game.SetupGame(
        {.Roster = {Seat(1, "A", "AlwaysRaise"), Seat(2, "B", "AlwaysRaise"), Seat(3, "C", "AlwaysRaise")}});
    StartSeededHand(game, 12345);
    std::vector<int> amounts;
    while (game.Stage() < hsDealFlop) {
        game.AdvanceStage();
        if (game.Stage() == hsSmallBlind || game.Stage() == hsBigBlind || game.Stage() == hsPreFlopBetting)
            amounts.push_back(game.Player(game.ActingSeat()).LastAmount());
    }
    EXPECT_EQ(amounts, (std::vector{5, 10, 20, 25, 20, 10}));
    PlayTo(game, hsShowResults);
    EXPECT_EQ(game.CurrentHand().Pots[1], 390);
    PlayTo(game, hsHandOver);
    EXPECT_EQ(game.Player(1).Chips(), 870);
    EXPECT_EQ(game.Player(2).Chips(), 1260);
    EXPECT_EQ(game.Player(3).Chips(), 870);
}

TEST(HandPlay, RaisesByWhatThePlayerHas) {
    struct {
        int Typed;
        const char* Text;
        TActionCode Code;
        int Amount;
    } cases[] = {
        {500, "RAISE! $90", TActionCode::AllIn, 100}, // 10 of his 100 chips call the big blind
        {90, "RAISE! $90", TActionCode::AllIn, 100},  {30, "RAISE! $30", TActionCode::Raise, 40},
        {1, "RAISE! $10", TActionCode::Raise, 20},    {-5, "RAISE! $10", TActionCode::Raise, 20},
    };
    for (const auto& [typed, text, code, amount] : cases) {
        TPoker game;
        game.SetupGame(
            {.Roster = {Seat(1, "Ann", "Human", 100), Seat(2, "B", "AlwaysCall"), Seat(3, "C", "AlwaysCall")},
             .LimitType = "No Limit"});
        game.StartNewHand();
        while (!WaitsForHuman(game))
            game.AdvanceStage();
        TPlayer& human = game.Player(1);
        human.SetRaiseSize(typed);
        human.ActRaise();
        EXPECT_EQ(human.ActionText(), text) << typed;
        EXPECT_EQ(human.ActionCode(), code) << typed;
        EXPECT_EQ(game.CurrentHand().ActionAmounts[1][1][1], amount) << typed;
    }
}

TEST(HandPlay, RaisingWithTooFewChipsIsACall) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(1, "Ann", "Human", 8), Seat(2, "B", "AlwaysCall"),
                               Seat(3, "C", "AlwaysCall"), Seat(4, "D", "AlwaysCall")}});
    game.StartNewHand();
    std::vector<int> acted; // nobody is asked again for nothing
    while (game.Stage() < hsDealFlop) {
        if (WaitsForHuman(game))
            game.Player(1).ActRaise();
        game.AdvanceStage();
        if (game.Stage() == hsPreFlopBetting)
            acted.push_back(game.ActingSeat());
    }
    EXPECT_EQ(game.Player(1).ActionText(), "Call $10");
    EXPECT_EQ(std::ranges::count(acted, 4), 1);
}

TEST(HandPlay, NobodyRaisesWhenNobodyCanAnswer) {
    for (const char* type : {"Human", "AlwaysFold", "FoldIfRaise", "AlwaysCall", "AlwaysRaise", "ActionSH",
                             "ActionAH", "Percent", "PercentPro", "Holding", "HoldingPro", "Threat",
                             "ThreatPro", "EV", "EVPro", "Ranking", "RankingPro"})
        for (const char* limitType : {"Limit", "No Limit"}) {
            TPoker game;
            game.SetupGame({.Roster = {Seat(2, "Ann", type), Seat(3, "Bob", "AlwaysCall", 8)},
                            .LimitType = limitType}); // the big blind takes all that Bob has
            game.Player(2).SetKnowsWinnerChance(100);
            game.StartNewHand();
            PlayTo(game, hsShowResults, [](TPlayer& human) {
                EXPECT_FALSE(human.CanRaise());
                human.SetRaiseSize(500);
                human.ActRaise();
            });
            EXPECT_LE(game.Player(2).HandTotal(), 8) << type << ", " << limitType;
        }
}

TEST(HandPlay, SplitsAPotWithTheOddChipsToTheFirstWinners) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(1, "Q1", "AlwaysCall"), Seat(2, "Q2", "AlwaysCall"),
                               Seat(3, "Q3", "AlwaysCall"), Seat(4, "Q4", "AlwaysCall")}});
    StartSeededHand(game, 97);
    PlayTo(game, hsShowResults);
    EXPECT_EQ(game.StatusText(), "Q2 wins 14 of 40 with Two Pair Queens and Nines<BR>"
                                 "Q3 wins 13 of 40 with Two Pair Queens and Nines<BR>"
                                 "Q4 wins 13 of 40 with Two Pair Queens and Nines");
    EXPECT_EQ(game.Player(1).Chips(), 990);
    EXPECT_EQ(game.Player(2).Chips(), 1004);
    EXPECT_EQ(game.Player(3).Chips(), 1003);
    EXPECT_EQ(game.Player(4).Chips(), 1003);
}

TEST(HandPlay, BlindsFollowTheSchedule) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(1, "A", "AlwaysCall", 100000), Seat(2, "B", "AlwaysCall", 100000)},
                    .GameType = "Sit and Go"});
    struct {
        int Hand;
        std::vector<int> BlindsAndUnits;
    } cases[] = {
        {10, {5, 10, 10, 10, 20, 20}}, {11, {10, 20, 20, 20, 40, 40}}, {21, {15, 30, 30, 30, 60, 60}}};
    for (const auto& [hand, expected] : cases) {
        while (game.HandsPlayed() < hand) {
            game.StartNewHand();
            PlayTo(game, hsHandOver);
        }
        const TGameSetup& now = game.Settings();
        EXPECT_EQ((std::vector{now.SmallBlind, now.BigBlind, now.MinBetOne, now.MinBetTwo, now.MinBetThree,
                               now.MinBetFour}),
                  expected)
            << "hand " << hand;
    }
}

TEST(HandPlay, LevelsWithoutBlindsKeepTheBets) {
    TPoker game;
    game.SetupGame(
        {.Roster = {Seat(1, "A", "AlwaysCall"), Seat(2, "B", "AlwaysCall")},
         .GameType = "Sit and Go",
         .MinBetThree = 0,
         .Blinds = {.RoundNo = "1,2", .SmallBlind = "0,0", .BigBlind = "0,0", .HandCount = "1,1"}});
    for (int i = 0; i < 3; ++i) {
        game.StartNewHand();
        PlayTo(game, hsHandOver);
        const TGameSetup& now = game.Settings();
        EXPECT_EQ((std::vector{now.MinBetOne, now.MinBetTwo, now.MinBetThree, now.MinBetFour}),
                  (std::vector{10, 10, 1, 20}));
    }
}

TEST(HandPlay, PlayersCountOnlyTheHandsTheyWereDealt) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(1, "A", "AlwaysCall"), Seat(2, "B", "AlwaysCall"),
                               Seat(3, "C", "AlwaysCall", 5)}}); // the small blind takes all that C has
    int dealt = 0;
    const auto play = [&] {
        StartSeededHand(game, game.HandsPlayed() + 1);
        PlayTo(game, hsHandOver);
    };
    for (; game.Player(3).InGame(); ++dealt)
        play();
    play();
    EXPECT_EQ(game.Player(3).HandsPlayed(), dealt);
    EXPECT_EQ(game.Player(1).HandsPlayed(), dealt + 1);
}

TEST(HandPlay, BlindListsMakeASchedule) {
    TPoker game;
    game.SetupGame(
        {.Roster = {Seat(1, "A", "AlwaysCall", 100000), Seat(2, "B", "AlwaysCall", 100000)},
         .GameType = "Tourney",
         .Blinds = {.RoundNo = "1,2", .SmallBlind = "3,x", .BigBlind = "6,900000000", .HandCount = "2,1,7"}});
    std::vector<std::pair<int, int>> blinds;
    for (int i = 0; i < 4; ++i) { // the last level goes on for good
        game.StartNewHand();
        PlayTo(game, hsHandOver);
        blinds.emplace_back(game.SmallBlind(), game.BigBlind());
    }
    EXPECT_EQ(blinds, (std::vector<std::pair<int, int>>{{3, 6}, {3, 6}, {1, MaxChips}, {1, MaxChips}}));
}

TEST(HandPlay, PagesTellWhatPlayersHaveSeenAndThink) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(2, "A&B", "Holding"), Seat(3, "C", "AlwaysCall")}});
    game.Player(2).BuildStatsHtml();
    EXPECT_EQ(game.Player(2).StatsLines()[6], "<TD>0%</TD>");

    game.StartNewHand();
    PlayTo(game, hsFlopBetting);
    game.BuildDebugHtml();
    EXPECT_EQ(std::ranges::count(game.DebugLines(),
                                 "<TR><TD BGCOLOR=\"#AAAAAA\" COLSPAN=\"4\"><B>A&amp;B</B></TD>"),
              1);
    PlayTo(game, hsHandOver);
    game.Player(2).BuildStatsHtml();
    EXPECT_EQ(game.Player(2).StatsLines().size(), 17u);
    EXPECT_EQ(game.Player(2).StatsLines()[8],
              "<TD>Flop</TD><TD ALIGN=\"RIGHT\">1</TD><TD ALIGN=\"RIGHT\">100%</TD>");
}
