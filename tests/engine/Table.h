#pragma once

#include "Surroundings.h"
#include "u_tovrin.h"

#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

// A new game takes its cards from the clock. In all tests it stands still, so that they see the same hands in
// each run.
class TStillSurroundings : public TSurroundings {
public:
    std::uint32_t TickCount() const override { return 1; }
    TLocalTime LocalTime() const override { return {12, 0, 0, 0}; }

private:
    TSurroundingsOverride Override_{*this};
};

// A definition line of a player.
inline std::string Seat(int seat, const std::string& name, const std::string& type, int chips = 1000) {
    const std::string kind = type == "Human" ? type : "Computer";
    return name + "," + kind + "," + type + "," + std::to_string(seat) + "," + std::to_string(chips);
}

inline void StartSeededHand(TPoker& game, std::uint32_t seed) {
    ReseedCardRandom(seed);
    game.StartNewHand();
}

inline bool WaitsForHuman(const TPoker& game) {
    return game.BettingRound() > 0 && game.Stage() > hsBigBlind &&
           game.Player(game.ActingSeat()).Kind() == TPlayerKind::Human &&
           game.Player(game.ActingSeat()).ActionCode() == TActionCode::None;
}

using THumanTurn = std::function<void(TPlayer&)>;

// Plays on until the given stage has been reached. Throws when the hand doesn't get there.
inline void PlayTo(TPoker& game, THandStage stage, const THumanTurn& act = &TPlayer::ActCheckCall) {
    for (int steps = 0; game.Stage() < stage; ++steps) {
        if (steps > 1000)
            throw std::runtime_error("the hand does not end");
        game.AdvanceStage();
        if (game.Stage() < stage && WaitsForHuman(game)) {
            TPlayer& human = game.Player(game.ActingSeat());
            human.ChooseAction();
            act(human);
        }
    }
}

inline int ChipsOnTable(const TPoker& game) {
    int sum = 0;
    for (int seat = 1; seat <= SeatCount; ++seat)
        sum += game.Player(seat).Chips();
    return sum;
}
