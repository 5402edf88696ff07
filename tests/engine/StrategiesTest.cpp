#include "CardTexts.h"
#include "SourceFolder.h"
#include "Table.h"

#include <gtest/gtest.h>

// What a player of some type does on a street when he holds these cards and somebody has bet.
static TActionCode AnswerToABet(const std::string& type, THandStage street, const std::string& cards) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(2, "Bettor", "Human"), Seat(3, "Player", type)}});
    TPlayer& player = game.Player(3);
    player.SetSkillChances(0, 0, 0);
    player.SetKnowsWinnerChance(0);
    game.StartNewHand();
    PlayTo(game, street);
    game.Player(2).ActRaise();
    game.AdvanceStage();
    player.Deal(3, CardsOf(cards));
    game.AdvanceStage();
    return player.ActionCode();
}

TEST(Strategies, AnswerABetByTheirHand) {
    using enum TActionCode;
    const std::string weakThree = "Ac 9d 9h 9s 2h 3h Kc"; // the river makes three hearts on the board
    const std::string highThree = "9c 9d 9h 2h 3h 7h Kc"; // three hearts on the flop, a fourth on the turn
    struct {
        const char* Type;
        THandStage Street;
        std::string Cards;
        TActionCode Action;
    } cases[] = {
        {"FoldIfRaise", hsFlopBetting, highThree, Fold}, {"AlwaysCall", hsFlopBetting, weakThree, Call},
        {"EV", hsFlopBetting, highThree, Fold},          {"ActionSH", hsFlopBetting, weakThree, Call},
        {"Holding", hsFlopBetting, highThree, Raise},    {"Holding", hsFlopBetting, "3c 2d Ah Kh 9s", Fold},
        {"Holding", hsRiverBetting, weakThree, Call},    {"Threat", hsFlopBetting, highThree, Call},
        {"Threat", hsTurnBetting, highThree, Raise},     {"Threat", hsRiverBetting, weakThree, Fold},
        {"ThreatPro", hsTurnBetting, highThree, Call},   {"ThreatPro", hsRiverBetting, weakThree, Fold},
    };
    for (const auto& [type, street, cards, action] : cases)
        EXPECT_EQ(AnswerToABet(type, street, cards), action)
            << type << " with " << cards << " at stage " << street;
}

TEST(Strategies, KnowingTheWinnerBeatsEveryRule) {
    TPoker game;
    game.SetupGame({.Roster = {Seat(2, "Bettor", "Human"), Seat(3, "Player", "FoldIfRaise")}});
    game.Player(3).SetKnowsWinnerChance(100);
    do
        game.StartNewHand();
    while (game.Player(3).FinalValue() != game.BestFinalValue());
    PlayTo(game, hsFlopBetting);
    game.Player(2).ActRaise();
    game.AdvanceStage();
    game.AdvanceStage();
    EXPECT_EQ(game.Player(3).ActionCode(), TActionCode::Raise);
}

// The statistics that the program ships with.
class TShippedStatistics : public TStillSurroundings {
    std::filesystem::path ProgramFolder() const override {
        return std::filesystem::path(SourceFolder) / "resources/statistics";
    }
};

struct TContestant {
    const char* Type;
    const char* Styles; // from the pre-flop call style on
};

struct TScore {
    int Flops = 0;
    int Raises = 0;
    int Chips = 0;
};

#ifdef __SANITIZE_ADDRESS__
constexpr int HandsOfContest = 2'000;
constexpr int HandsOfSiege = 1'000;
#else
constexpr int HandsOfContest = 20'000;
constexpr int HandsOfSiege = 10'000;
#endif

// What ten players do in many hands of a limit game.
static TSeatArray<TScore> PlayLimitGame(const std::array<TContestant, SeatCount>& contestants) {
    const TShippedStatistics statistics;
    constexpr int chips = MaxChips / 2;
    TGameSetup setup;
    for (int seat = 1; seat <= SeatCount; ++seat) {
        const auto& [type, styles] = contestants[seat - 1];
        setup.Roster.push_back(Seat(seat, "P", type, chips) + "," + styles);
    }
    TPoker game;
    game.SetupGame(setup);
    ReseedCardRandom(1);

    TSeatArray<TScore> scores;
    for (int i = 0; i < HandsOfContest; ++i) {
        game.StartNewHand();
        while (game.Stage() != hsHandOver) {
            game.AdvanceStage();
            if (game.BettingRound() > 0)
                scores[game.ActingSeat()].Raises +=
                    game.Player(game.ActingSeat()).ActionCode() == TActionCode::Raise;
        }
    }
    for (int seat = 1; seat <= SeatCount; ++seat) {
        scores[seat].Flops = game.Player(seat).StreetsSeen(1);
        scores[seat].Chips = game.Player(seat).Chips() - chips;
    }
    return scores;
}

TEST(ShippedStatistics, MakeLooseAndAggressivePlayers) {
    const TContestant looseAggressive = {"PercentPro", "Loose,Aggressive,,Loose,Aggressive,Advanced"};
    const TContestant loosePassive = {"PercentPro", "Loose,Passive,,Loose,Passive,Advanced"};
    const TContestant tightAggressive = {"PercentPro", "Tight,Aggressive,,Tight,Aggressive,Advanced"};
    const TContestant tightPassive = {"PercentPro", "Tight,Passive,,Tight,Passive,Advanced"};
    const auto scores =
        PlayLimitGame({looseAggressive, loosePassive, tightAggressive, tightPassive, looseAggressive,
                       loosePassive, tightAggressive, tightPassive, tightPassive, tightPassive});
    for (int loose : {1, 2, 5, 6})
        for (int tight : {3, 4, 7, 8})
            EXPECT_GT(scores[loose].Flops, scores[tight].Flops * 1.2);
    for (int aggressive : {1, 3, 5, 7})
        for (int passive : {2, 4, 6, 8})
            EXPECT_GT(scores[aggressive].Raises, scores[passive].Raises * 1.2);
}

TEST(ShippedStatistics, LetThoughtfulPlayersWin) {
    const TContestant percentPro = {"PercentPro", "Average,Passive,,Average,Passive,Genius"};
    const TContestant rankingPro = {"RankingPro", "Average,Passive,,Average,Passive,Genius"};
    const TContestant caller = {"AlwaysCall", ""};
    const TContestant raiser = {"AlwaysRaise", ""};
    const auto scores = PlayLimitGame(
        {percentPro, rankingPro, caller, raiser, caller, percentPro, rankingPro, caller, raiser, caller});
    for (int thoughtful : {1, 2, 6, 7})
        EXPECT_GT(scores[thoughtful].Chips, 0) << "seat " << thoughtful;
}

// What one who does the same at each turn takes from nine players who all think alike.
struct TSiege {
    double ChipsPerHand = 0;
    int BestHands = 0; // that were asked for chips after the flop and that nothing could beat
    int BestHandsFolded = 0;
};

static TSiege PlayAgainstNine(const std::string& type, const THumanTurn& act) {
    const TShippedStatistics statistics;
    constexpr int chips = MaxChips / 2;
    TGameSetup setup{.Roster = {Seat(1, "Human", "Human", chips)}};
    for (int seat = 2; seat <= SeatCount; ++seat)
        setup.Roster.push_back(Seat(seat, "P", type, chips) + ",Average,Average,,Average,Average");
    TPoker game;
    game.SetupGame(setup);
    ReseedCardRandom(1);

    TSiege siege;
    for (int i = 0; i < HandsOfSiege; ++i) {
        game.StartNewHand();
        while (game.Stage() != hsHandOver) {
            const TPlayer& player = game.Player(game.PendingSeat());
            const bool owes = player.RoundBet() < game.TableBet();
            game.AdvanceStage();
            if (WaitsForHuman(game)) {
                game.Player(1).ChooseAction();
                act(game.Player(1));
            }
            if (owes && game.BettingRound() > 1 && player.Percentile() == 100) {
                ++siege.BestHands;
                siege.BestHandsFolded += player.ActionCode() == TActionCode::Fold;
            }
        }
    }
    siege.ChipsPerHand = (game.Player(1).Chips() - chips) / static_cast<double>(HandsOfSiege);
    return siege;
}

TEST(ShippedStatistics, LetNobodyWinWithoutThinking) {
    for (const char* type : {"EV", "EVPro", "RankingPro"}) {
        const TSiege raiser = PlayAgainstNine(type, &TPlayer::ActRaise);
        EXPECT_LT(raiser.ChipsPerHand, 0) << type;
        EXPECT_GT(raiser.BestHands, HandsOfSiege / 20) << type;
        EXPECT_LT(raiser.BestHandsFolded * 100, raiser.BestHands) << type;
        EXPECT_LT(PlayAgainstNine(type, &TPlayer::ActCheckCall).ChipsPerHand, 0) << type;
    }
}
