#pragma once

#include "HandClasses.h"
#include "StatisticsFile.h"
#include "u_cards.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class TPoker;

// The most that a stack, a blind or a bet may begin with, so that the chips of ten players fit into 31 bits.
inline constexpr int MaxChips = 200'000'000;

constexpr int LimitChips(int amount) {
    return std::clamp(amount, 0, MaxChips);
}

enum class TPlayerKind : std::uint8_t {
    Human = 1,
    Computer = 2,
    Out = 4, // an empty seat
};

enum class TSeatPosition : std::uint8_t {
    Button = 1,
    SmallBlind,
    BigBlind,
    Early,
    Middle,
    Late,
};

// How many percent of the hands a player calls, bets and raises again with.
struct TStyle {
    int Call = 0;
    int Bet = 0;
    int Premium = 0;
};

// One seat's player: the human, an empty seat, or the base of a computer player, which chooses its own
// actions.
class TPlayer {
public:
    TPlayer(TPoker& owner, std::string name, TPlayerKind kind);
    virtual ~TPlayer() = default;
    TPlayer(const TPlayer&) = delete;
    TPlayer& operator=(const TPlayer&) = delete;

    const std::string& Name() const { return Name_; }
    void SetName(std::string name) { Name_ = std::move(name); }
    TPlayerKind Kind() const { return Kind_; }
    int DefinedSeat() const { return DefinedSeat_; } // 0 when the definition line names none
    int Chips() const { return Chips_; }

    // The hand in play
    const TSevenCards& Cards() const { return Cards_; } // the hole cards, then the whole board
    bool InGame() const { return InGame_; }
    bool Folded() const { return Folded_; }
    bool AllIn() const { return AllIn_; }
    bool MustAct() const { return MustAct_; }
    bool ShowsCards() const { return ShowsCards_; }
    bool Winner() const { return Winner_; }
    TActionCode ActionCode() const { return ActionCode_; }
    const std::string& ActionText() const { return ActionText_; }
    int LastAmount() const { return LastAmount_; } // put in by the last action
    int RoundBet() const { return RoundBet_; }     // put in during this betting round
    int HandTotal() const { return HandTotal_; }   // put in during this hand
    TSeatPosition Position() const { return Position_; }
    THandValue FinalValue() const { return FinalValue_; }
    std::string FinalDescription() const; // empty after the hand for a player who has folded

    // The turn of a player. The human's turn begins with ChooseAction, which only clears the last decision.
    virtual void ChooseAction();
    int RateHand();
    bool CanAct() const { return InGame_ && !AllIn_ && !Folded_; }
    bool CanCheck() const;
    bool CanRaise() const;                                 // else ActRaise only calls
    void SetRaiseSize(int amount) { RaiseSize_ = amount; } // on top of the table bet; 0 means the bet unit
    int RaiseSize() const { return RaiseSize_; }
    int PossibleRaise(int amount) const; // at least the bet unit, at most his chips after a call
    void ActFold();
    void ActCheckCall();
    void ActCall() { ActCheckCall(); }
    void ActRaise();

    // Style, skills and cards
    void SetStyles(const TStyle& preFlop, const TStyle& postFlop);
    void SetSkillChances(int chance1, int chance2, int chance3);
    void SetKnowsWinnerChance(int chance) { KnowsWinnerChance_ = chance; }
    void Deal(int seat, const TSevenCards& cards);

    // How he judges his hand, and his statistics
    int Rating() const { return Rating_; }
    int Percentile() const { return Percentile_; }
    const TOwnClasses& OwnClasses() const { return OwnClasses_; }
    const TThreats& Threats() const { return Threats_; }
    const TStyle& PreFlopThresholds(int players) const { return PreFlopThresholds_[players]; }
    const TStyle& PostFlopThresholds() const { return PostFlopThresholds_; }
    const TStyle& PreFlopStyle() const { return PreFlopStyle_; }
    const TStyle& PostFlopStyle() const { return PostFlopStyle_; }
    const std::array<int, 3>& SkillChances() const { return SkillChances_; }
    int KnowsWinnerChance() const { return KnowsWinnerChance_; }
    int HandsPlayed() const { return HandsPlayed_; }
    int HandsWon() const { return HandsWon_; }
    int StreetsSeen(int street) const { return StreetsSeen_[street - 1]; } // 1 flop, 2 turn, 3 river
    void BuildStatsHtml();
    const std::vector<std::string>& StatsLines() const { return StatsLines_; }

protected:
    void PerformDecision(TActionCode action);

    bool KnowsAndIsBest() const;

    TPoker& Owner_;
    int PlayersCounted_ = 2; // seated players at the last rating

    // Tricks that he plays in this hand; drawn for each hand
    bool Bluffs_ = false;  // raises with a hand that he should fold
    bool Presses_ = false; // raises with a hand that he should call with
    bool Traps_ = false;   // raises before the flop, then only calls with a hand that he should raise with

private:
    friend class TPoker;
    friend std::unique_ptr<TPlayer> CreatePlayerFromDefinition(TPoker& game, const std::string& line);

    void TakeDefinition(int seat, int chips);
    void ResetForGame();
    void ResetForHand();
    void ResetForRound();
    void ResetActionState();
    void PostSmallBlind();
    void PostBigBlind();
    void SetCurrentPot(int pot) { CurrentPot_ = pot; }
    void SetPosition(TSeatPosition position) { Position_ = position; }
    void SetShowsCards(bool shows) { ShowsCards_ = shows; }
    void CountHandSeen();
    void AwardPot(int amount) { Chips_ += amount; }
    void CountWin();
    void LeaveWhenBroke();

    void ComputeThresholds();
    void PostBlind(int amount, TActionCode code, const char* text);
    void PutIn(std::int64_t amount);
    int LookUpPostFlopValue(int street) const;
    int NoLimitRaiseUnits() const;

    std::string Name_;
    TPlayerKind Kind_;
    int Seat_ = 0;
    int DefinedSeat_ = 0;
    int Chips_ = 0;

    TSevenCards Cards_;
    THandValue FinalValue_ = 0;
    bool InGame_ = false;
    bool Folded_ = false;
    bool AllIn_ = false;
    bool MustAct_ = false;
    bool ShowsCards_ = false;
    bool Winner_ = false;
    bool KnowsWinner_ = false;
    TActionCode ActionCode_ = TActionCode::None;
    std::string ActionText_;
    int LastAmount_ = 0;
    int RaiseSize_ = 0;
    int RoundBet_ = 0;
    int HandTotal_ = 0;
    int CurrentPot_ = 1;
    TSeatPosition Position_ = TSeatPosition::Early;

    TStyle PreFlopStyle_;
    TStyle PostFlopStyle_;
    std::array<int, 3> SkillChances_{};
    int KnowsWinnerChance_ = 0;

    std::shared_ptr<const TStatisticsTables> Tables_;
    TTableSizeArray<TStyle> PreFlopThresholds_;
    TStyle PostFlopThresholds_;
    TOwnClasses OwnClasses_;
    TThreats Threats_;
    int Rating_ = 0;
    int Percentile_ = 0;

    std::array<bool, 3> RatedOnStreet_{};
    int HandsPlayed_ = 0;
    int HandsWon_ = 0;
    std::array<int, 3> StreetsSeen_{};
    std::vector<std::string> StatsLines_;
};

// A new player from his definition line: name, kind, type, seat, chips, then styles and skills.
std::unique_ptr<TPlayer> CreatePlayerFromDefinition(TPoker& game, const std::string& line);
