#pragma once

#include "PercentileTable.h"
#include "StatisticsFile.h"
#include "u_cards.h"
#include "u_player.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

enum class TGameType : std::uint8_t {
    RingGame,
    SitAndGo, // this and a tourney play the blind schedule
    Tourney,
};

enum THandStage : std::uint8_t {
    hsHandStart,
    hsSmallBlind,
    hsBigBlind,
    hsDealHoleCards,
    hsPreFlopSetup,
    hsPreFlopBetting,
    hsDealFlop,
    hsFlopSetup,
    hsFlopBetting,
    hsDealTurn,
    hsTurnSetup,
    hsTurnBetting,
    hsDealRiver,
    hsRiverSetup,
    hsRiverBetting,
    hsShowdown,
    hsShowResults,
    hsHandOver,
};

struct TBlindLevel {
    int RoundNo = 0;
    int Anti = 0;
    int SmallBlind = 0;
    int BigBlind = 0;
    int HandCount = 0;
    int SmallestChipValue = 0;
};

// The blind schedule as comma lists: the first items of all lists make the first level.
struct TBlindLists {
    std::string RoundNo{}; // empty: the schedule in force stays
    std::string Anti{};
    std::string SmallBlind{};
    std::string BigBlind{};
    std::string HandCount{};
    std::string SmallestChipValue{};
};

struct TGameSetup {
    std::vector<std::string> Roster{}; // player definition lines
    std::string GameName{};
    std::string GameDesc{};
    std::string GameType = "Ring Game"; // or "Sit and Go", "Tourney"
    std::string LimitType = "Limit";    // or "No Limit", "Pot Limit"
    std::string SkillLevel = "Advanced";
    int TableSize = SeatCount;
    int SmallestChipValue = 1;
    int StartingChips = 1000;
    int Anti = 0;
    int SmallBlind = 5;
    int BigBlind = 10;
    int RakePercent = 0;
    int MaxRaises = 4;
    int MinBetOne = 10;
    int MinBetTwo = 10;
    int MinBetThree = 20;
    int MinBetFour = 20;
    int TourneyTables = 1;
    TBlindLists Blinds{};
};

// The game: ten seats, the blinds, and the hand in play, which AdvanceStage moves on step by step.
class TPoker {
public:
    TPoker();
    TPoker(const TPoker&) = delete;
    TPoker& operator=(const TPoker&) = delete;

    void SetupGame(const TGameSetup& setup);
    const TGameSetup& Settings() const { return Settings_; } // with the blinds of the level in play
    TGameType GameType() const { return GameType_; }
    bool NoLimit() const { return NoLimit_; }
    int SmallBlind() const { return Settings_.SmallBlind; }
    int BigBlind() const { return Settings_.BigBlind; }
    int Level() const { return Level_; } // of the blind schedule, from 1
    int HandsPerLevel() const { return HandsPerLevel_; }
    int HandsAtLevel() const { return HandsAtLevel_; }

    TPlayer& Player(int seat) { return *Seats_[seat]; }
    const TPlayer& Player(int seat) const { return *Seats_[seat]; }
    int CountSeatedPlayers() const;

    // A hand: StartNewHand with at least two seated players, then AdvanceStage until hsHandOver. When the
    // acting seat's player is the human and has no action code yet, he acts before the next step.
    void StartNewHand();
    void AdvanceStage();
    THandStage Stage() const { return Stage_; }
    const std::string& StatusText() const { return StatusText_; } // HTML at the end of a hand
    int DealerSeat() const { return DealerSeat_; }
    int SmallBlindSeat() const { return SmallBlindSeat_; }
    int BigBlindSeat() const { return BigBlindSeat_; }
    int ActingSeat() const { return ActingSeat_; }   // acted in the last step, or is asked now: the human
    int PendingSeat() const { return PendingSeat_; } // acts in the next step
    int TableBet() const { return TableBet_; }
    int GetBetUnit() const;
    TCard GetBoardCard(int index) const { return CurrentHand_.Board[index]; }
    const THand& CurrentHand() const { return CurrentHand_; } // holds the pots

    int HandsPlayed() const { return HandsPlayed_; }
    void CopyLoggedHand(int index, THand& hand) const; // hand number n is at index n - 1

    void BuildDebugHtml();
    const std::vector<std::string>& DebugLines() const { return DebugLines_; }

    // For the players
    TStatisticsFiles& StatisticsFiles() { return StatisticsFiles_; }
    int RaisesThisRound() const { return RaisesThisRound_; }
    bool RaiseAllowed() const { return RaisesThisRound_ < Settings_.MaxRaises; }
    bool CanBeAnswered(const TPlayer& raiser) const; // else all others have folded or are all-in
    int BettingRound() const; // 1 to 4, the blinds belong to the first; 0 when no player acts
    int KnownBoardCards() const;
    int CountPlayersInPot() const;
    std::int64_t ChipsInPlay() const; // put in by all seats during this hand
    THandValue BestFinalValue() const { return BestFinalValue_; }
    int PercentileOf(const TSevenCards& cards) const; // 0 before the flop

private:
    friend class TPlayer;
    void AddToPot(const TPlayer& player, int pot); // what the player has just put in
    void ReArmOthers();
    void RecordAction(int seat, int amount, TActionCode code);

    void SeatPlayers(const std::vector<std::string>& roster);
    void ReadBlindLists(const TBlindLists& lists);
    void EnterLevel(int level);
    void CountHandAtLevel();

    void DealHand();
    void FinishHand();

    // Each of these returns the stage that comes next.
    THandStage PerformStage();
    THandStage SetUpPreFlop();
    THandStage SetUpStreet();
    THandStage BettingStep();

    bool OnlyOneIsLeft() const;
    bool BettingIsPointless() const;
    void BeginBettingRound();
    bool FindNextActor();

    void BuildPots();
    void JoinUnclaimedPots();
    void SettlePots(bool showCards);
    void AwardPot(int pot, bool showCards);
    bool HasWonFromOthers(int seat) const;
    int NextSeatWithChips(int seat) const;
    void RotateButton();
    void PlaceButton(int seat);

    TGameSetup Settings_;
    TGameType GameType_ = TGameType::RingGame;
    bool NoLimit_ = false;

    std::vector<TBlindLevel> BlindSchedule_;
    int Level_ = 0;
    int HandsPerLevel_ = 10;
    int HandsAtLevel_ = 0;

    TStatisticsFiles StatisticsFiles_;
    TSeatArray<std::unique_ptr<TPlayer>> Seats_;

    THandStage Stage_ = hsHandStart;
    THandStage NextStage_ = hsHandStart;
    int DealerSeat_ = 1;
    int SmallBlindSeat_ = 2;
    int BigBlindSeat_ = 3;
    int PendingSeat_ = 1;
    int ActingSeat_ = 1;
    int RaisesThisRound_ = 0;
    int TableBet_ = 0;
    std::string StatusText_;

    TDeck TableDeck_;
    TPercentileTable PercentileTable_;
    THandValue BestFinalValue_ = 0;

    THand CurrentHand_;
    int HandsPlayed_ = 0;
    std::deque<THand> HandLog_;
    std::vector<std::string> DebugLines_;
};
