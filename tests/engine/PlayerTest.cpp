#include "Table.h"
#include "u_player_strategies.h"

#include <gtest/gtest.h>

#include <typeinfo>

static std::vector<int> Numbers(const TStyle& style) {
    return {style.Call, style.Bet, style.Premium};
}

TEST(Player, DrawsItsStyleAtBirth) {
    TPoker game;
    ReseedCardRandom(1);
    const TPlayer player(game, "Ann", TPlayerKind::Computer);
    EXPECT_EQ(Numbers(player.PreFlopStyle()), (std::vector{19, 5, 1}));
    EXPECT_EQ(Numbers(player.PostFlopStyle()), (std::vector{21, 6, 1}));
    EXPECT_EQ(player.SkillChances(), (std::array{44, 12, 2}));
}

TEST(Player, FollowsItsDefinition) {
    struct {
        const char* Line;
        int Seat;
        int Chips;
        std::vector<int> PreFlop;
        std::vector<int> PostFlop;
        int Skill;
        int KnowsWinner;
    } cases[] = {
        {"Bob,Computer,Genius,3,1000", 3, 1000, {30, 50, 25}, {30, 50, 25}, 2, 1},
        {"Bob,Computer,EV,$A, 70000000000,Loose,Agressive,,Very Tight,Aggressive,Expert",
         10,
         0,
         {40, 50, 25},
         {20, 70, 35},
         12,
         12},
        {"Bob,Computer,EV,0x2,-5,45,Very Aggressive,,7x,Very Aggresive,33",
         2,
         0,
         {45, 80, 40},
         {30, 80, 40},
         6,
         6},
        {"\"Bob,Human,,+1,2000000000", 1, MaxChips, {30, 50, 25}, {30, 50, 25}, 2, 1},
    };
    TPoker game;
    for (const auto& [line, seat, chips, preFlop, postFlop, skill, knowsWinner] : cases) {
        const auto player = CreatePlayerFromDefinition(game, line);
        EXPECT_EQ(player->DefinedSeat(), seat) << line;
        EXPECT_EQ(player->Chips(), chips) << line;
        EXPECT_EQ(Numbers(player->PreFlopStyle()), preFlop) << line;
        EXPECT_EQ(Numbers(player->PostFlopStyle()), postFlop) << line;
        EXPECT_EQ(player->SkillChances(), (std::array{skill, skill, skill})) << line;
        EXPECT_EQ(player->KnowsWinnerChance(), knowsWinner) << line;
    }
    const auto alien = CreatePlayerFromDefinition(game, "Ann,Computer,Ranking,4,500,,,,Tilt,Tilt,Alien,");
    EXPECT_EQ(alien->SkillChances()[0], 20);
    EXPECT_GE(alien->KnowsWinnerChance(), 25);
    EXPECT_LT(alien->KnowsWinnerChance(), 50);
}

TEST(Player, TypeWordsNameTheirClass) {
    TPoker game;
    const auto classOf = [&](const std::string& type) -> std::string {
        const auto player = CreatePlayerFromDefinition(game, "Bob,Computer," + type);
        const TPlayer& object = *player;
        return typeid(object).name();
    };
    EXPECT_EQ(classOf("Action"), typeid(TPlayerPercent).name());
    EXPECT_EQ(classOf("Very Easy"), typeid(TPlayerPercentPro).name());
    EXPECT_EQ(classOf("Easy"), typeid(TPlayerHoldingPro).name());
    EXPECT_EQ(classOf("Advanced"), typeid(TPlayerThreatPro).name());
    EXPECT_EQ(classOf("Bayen"), typeid(TPlayerEV).name());
    EXPECT_EQ(classOf("Novice"), typeid(TPlayerEVPro).name());
}

TEST(Player, LastLineOfASeatTakesIt) {
    TPoker game;
    game.SetupGame({.Roster = {"First,Computer,EV,5,100", "Second,Computer,EV,5,200", "Nowhere,Human,,,100",
                               "Outside,Computer,EV,11,100", "Gone,Out,EV,6,100"}});
    EXPECT_EQ(game.CountSeatedPlayers(), 1);
    EXPECT_EQ(game.Player(5).Name(), "Second");
    EXPECT_EQ(game.Player(6).Name(), "none");
    EXPECT_EQ(game.Player(6).Kind(), TPlayerKind::Out);
}
