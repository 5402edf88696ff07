#include "CommaList.h"
#include "u_player_strategies.h"
#include "u_tovrin.h"

#include <algorithm>

// A game that shows ten players without chips until the first setup.
TPoker::TPoker() {
    ReseedCardRandom(0);
    BuildDeck(TableDeck_);
    for (int i = 1; i <= 25; ++i)
        BlindSchedule_.push_back(
            {.RoundNo = i, .SmallBlind = 5 * i, .BigBlind = 10 * i, .HandCount = 10, .SmallestChipValue = 1});

    Seats_[1] = std::make_unique<TPlayer>(*this, "Human", TPlayerKind::Human);
    int seat = 2;
    for (const char* name : {"Zab", "Welko", "Dog", "Cat", "Tuvo", "Dude", "So?", "You", "Nope"})
        Seats_[seat++] = std::make_unique<TPlayerAlwaysCall>(*this, name, TPlayerKind::Computer);
}

static TGameType GameTypeOf(const std::string& word) {
    if (word == "Sit and Go")
        return TGameType::SitAndGo;
    return word == "Tourney" ? TGameType::Tourney : TGameType::RingGame;
}

void TPoker::SetupGame(const TGameSetup& setup) {
    Settings_ = setup;
    for (int* amount : {&Settings_.StartingChips, &Settings_.SmallBlind, &Settings_.BigBlind})
        *amount = LimitChips(*amount);
    for (int* bet :
         {&Settings_.MinBetOne, &Settings_.MinBetTwo, &Settings_.MinBetThree, &Settings_.MinBetFour})
        *bet = std::max(LimitChips(*bet), 1);
    GameType_ = GameTypeOf(setup.GameType);
    NoLimit_ = setup.LimitType == "No Limit";

    SeatPlayers(setup.Roster);
    PlaceButton(DealerSeat_); // the last game has left it there
    if (!setup.Blinds.RoundNo.empty())
        ReadBlindLists(setup.Blinds);
    if (GameType_ != TGameType::RingGame) {
        EnterLevel(1);
        HandsAtLevel_ = 0;
    }
}

void TPoker::SeatPlayers(const std::vector<std::string>& roster) {
    Seats_ = {};
    for (const std::string& line : roster) {
        auto player = CreatePlayerFromDefinition(*this, line);
        const int seat = player->DefinedSeat();
        if (seat >= 1 && seat <= SeatCount && player->Kind() != TPlayerKind::Out)
            Seats_[seat] = std::move(player);
    }
    for (auto& player : Seats_) {
        if (!player)
            player = CreatePlayerFromDefinition(*this, "inactive,Out,Average");
        player->ResetForGame();
    }
}

void TPoker::ReadBlindLists(const TBlindLists& lists) {
    static constexpr struct {
        std::string TBlindLists::*List;
        int TBlindLevel::*Field;
    } columns[] = {
        {&TBlindLists::RoundNo, &TBlindLevel::RoundNo},
        {&TBlindLists::Anti, &TBlindLevel::Anti},
        {&TBlindLists::SmallBlind, &TBlindLevel::SmallBlind},
        {&TBlindLists::BigBlind, &TBlindLevel::BigBlind},
        {&TBlindLists::HandCount, &TBlindLevel::HandCount},
        {&TBlindLists::SmallestChipValue, &TBlindLevel::SmallestChipValue},
    };
    BlindSchedule_.resize(SplitCommaList(lists.RoundNo).size());
    for (const auto& [list, field] : columns) {
        if ((lists.*list).empty())
            continue;
        const std::vector<std::string> items = SplitCommaList(lists.*list);
        const std::size_t count = std::min(items.size(), BlindSchedule_.size());
        for (std::size_t i = 0; i < count; ++i)
            BlindSchedule_[i].*field = NumberOr(items[i], 1);
    }
}

void TPoker::EnterLevel(int level) {
    const TBlindLevel& entry = BlindSchedule_[level - 1];
    Level_ = level;
    HandsPerLevel_ = entry.HandCount;
    Settings_.Anti = entry.Anti;
    Settings_.SmallBlind = LimitChips(entry.SmallBlind);
    Settings_.BigBlind = LimitChips(entry.BigBlind);
    Settings_.SmallestChipValue = entry.SmallestChipValue;
}

void TPoker::CountHandAtLevel() {
    if (GameType_ == TGameType::RingGame || ++HandsAtLevel_ <= HandsPerLevel_)
        return;
    HandsAtLevel_ = 1;
    if (Level_ == static_cast<int>(BlindSchedule_.size()))
        return; // the last level stays
    EnterLevel(Level_ + 1);
    if (Settings_.BigBlind == 0)
        return; // a game can do without blinds, but not without bets
    Settings_.MinBetOne = Settings_.MinBetTwo = Settings_.BigBlind;
    Settings_.MinBetThree = Settings_.MinBetFour = LimitChips(2 * Settings_.BigBlind);
}
