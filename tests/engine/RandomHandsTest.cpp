#include "Table.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

// Hands of every kind, so that odd stacks, blinds and bets meet each other.
class TRandomHands {
public:
    explicit TRandomHands(unsigned seed) : Random_(seed) {}

    TGameSetup Setup() {
        TGameSetup setup;
        for (int seat = 1; seat <= SeatCount; ++seat)
            if (Below(4) > 0)
                setup.Roster.push_back(Seat(seat, "P" + std::to_string(seat), Type(), Stack()));
        setup.GameType = Below(3) == 0 ? "Sit and Go" : "Ring Game";
        setup.LimitType = Below(2) == 0 ? "No Limit" : "Limit";
        setup.MaxRaises = Below(10);
        setup.SmallBlind = Below(30);
        setup.BigBlind = Below(30);
        setup.MinBetOne = Below(50);
        return setup;
    }

    void Act(TPlayer& human) {
        human.RateHand();
        switch (Below(5)) {
        case 0:
            human.ActFold();
            break;
        case 1:
        case 2:
            human.ActCheckCall();
            break;
        default:
            human.SetRaiseSize(RaiseSize());
            human.ActRaise();
        }
    }

private:
    int Below(int limit) { return static_cast<int>(Random_() % limit); }

    std::string Type() {
        static const std::vector<std::string> types = {
            "AlwaysFold", "FoldIfRaise", "AlwaysCall", "AlwaysRaise", "ActionSH",  "ActionAH", "Percent",
            "PercentPro", "Holding",     "HoldingPro", "Threat",      "ThreatPro", "EV",       "EVPro",
            "Ranking",    "RankingPro",  "Human",      "Human",       "Human",
        };
        return types[Below(static_cast<int>(types.size()))];
    }

    int Stack() {
        constexpr int scales[] = {20, 100, 1000, MaxChips};
        return Below(scales[Below(4)]);
    }

    int RaiseSize() {
        constexpr int scales[] = {50, 500, std::numeric_limits<int>::max()};
        return Below(scales[Below(3)]) * (Below(10) == 0 ? -1 : 1);
    }

    std::mt19937 Random_;
};

#ifdef __SANITIZE_ADDRESS__
constexpr int HandsToPlay = 5'000;
#else
constexpr int HandsToPlay = 100'000;
#endif

TEST(RandomHands, EndWithAllChipsOnTheTable) {
    TRandomHands hands(1);
    const THumanTurn act = [&](TPlayer& human) { hands.Act(human); };
    int played = 0;
    while (played < HandsToPlay) {
        TPoker game;
        ReseedCardRandom(played + 1);
        game.SetupGame(hands.Setup());
        const int chips = ChipsOnTable(game);
        for (int i = 0; i < 20 && game.CountSeatedPlayers() >= 2; ++i, ++played) {
            game.StartNewHand();
            PlayTo(game, hsHandOver, act);
            ASSERT_EQ(ChipsOnTable(game), chips) << "hand " << played << ": " << game.StatusText();
            for (int seat = 1; seat <= SeatCount; ++seat)
                ASSERT_GE(game.Player(seat).Chips(), 0) << "hand " << played;
        }
    }
}
