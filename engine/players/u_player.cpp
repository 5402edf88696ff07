#include "u_player.h"

#include "StRandom.h"
#include "u_tovrin.h"

#include <algorithm>

TPlayer::TPlayer(TPoker& owner, std::string name, TPlayerKind kind)
    : Owner_(owner), Name_(std::move(name)), Kind_(kind) {
    for (TStyle* style : {&PreFlopStyle_, &PostFlopStyle_}) {
        style->Call = RandomBelow(15) + 15;
        style->Bet = RandomBelow(10) + 5;
        style->Premium = RandomBelow(5) + 1;
    }
    for (int& chance : SkillChances_)
        chance = RandomBelow(50);
    Tables_ = owner.StatisticsFiles().TablesFor(Name_);
    ComputeThresholds();
}

void TPlayer::TakeDefinition(int seat, int chips) {
    DefinedSeat_ = seat;
    Chips_ = chips;
}

void TPlayer::SetStyles(const TStyle& preFlop, const TStyle& postFlop) {
    PreFlopStyle_ = preFlop;
    PostFlopStyle_ = postFlop;
    ComputeThresholds();
}

void TPlayer::SetSkillChances(int chance1, int chance2, int chance3) {
    SkillChances_ = {chance1, chance2, chance3};
}

void TPlayer::ResetForGame() {
    InGame_ = Chips_ > 0;
    if (Kind_ == TPlayerKind::Out)
        Folded_ = true;
}

void TPlayer::ResetForHand() {
    ActionCode_ = TActionCode::None;
    ActionText_.clear();
    RoundBet_ = 0;
    HandTotal_ = 0;
    CurrentPot_ = 1;
    AllIn_ = false;
    ShowsCards_ = false;
    Winner_ = false;
    RatedOnStreet_ = {};
    OwnClasses_ = {};
    Threats_ = {};

    if (Chips_ <= 0)
        InGame_ = false;
    Folded_ = Chips_ <= 0;
    MustAct_ = !Folded_;

    const auto draw = [](int chance) { return RandomBelow(100) < chance; };
    Bluffs_ = draw(SkillChances_[0]);
    Presses_ = draw(SkillChances_[1]);
    Traps_ = draw(SkillChances_[2]);
    KnowsWinner_ = draw(KnowsWinnerChance_);
    draw(0); // decides nothing, but the cards of the next hands come from the same random numbers
}

void TPlayer::ResetForRound() {
    ResetActionState();
    RoundBet_ = 0;
}

void TPlayer::ResetActionState() {
    MustAct_ = CanAct();
    ActionCode_ = TActionCode::None;
    ActionText_.clear();
    LastAmount_ = 0;
    RaiseSize_ = 0;
}

void TPlayer::Deal(int seat, const TSevenCards& cards) {
    Seat_ = seat;
    Cards_ = cards;
    FinalValue_ = EvaluateHand(cards, 7);
}

std::string TPlayer::FinalDescription() const {
    if (FinalValue_ == 0)
        return {};
    THandValue value;
    std::string description;
    EvaluateHand(Cards_, 7, value, description);
    return description;
}

// Actions

void TPlayer::PutIn(std::int64_t amount) {
    AllIn_ = amount >= Chips_;
    LastAmount_ = AllIn_ ? Chips_ : static_cast<int>(amount);
    Chips_ -= LastAmount_;
    RoundBet_ += LastAmount_;
    HandTotal_ += LastAmount_;
    if (AllIn_)
        ActionCode_ = TActionCode::AllIn;
    Owner_.AddToPot(*this, CurrentPot_);
}

void TPlayer::PostBlind(int amount, TActionCode code, const char* text) {
    if (Chips_ <= 0)
        return;
    ActionCode_ = code;
    PutIn(amount);
    ActionText_ = text;
    Owner_.RecordAction(Seat_, LastAmount_, ActionCode_);
}

void TPlayer::PostSmallBlind() {
    PostBlind(Owner_.SmallBlind(), TActionCode::SmallBlind, "Small Blind");
}

void TPlayer::PostBigBlind() {
    PostBlind(Owner_.BigBlind(), TActionCode::BigBlind, "Big Blind");
}

bool TPlayer::CanCheck() const {
    return Owner_.TableBet() == RoundBet_;
}

void TPlayer::ActFold() {
    ActionCode_ = TActionCode::Fold;
    ActionText_ = "Fold";
    Folded_ = true;
    MustAct_ = false;
    Owner_.RecordAction(Seat_, 0, ActionCode_);
}

void TPlayer::ActCheckCall() {
    const int toCall = Owner_.TableBet() - RoundBet_;
    if (toCall == 0) {
        ActionCode_ = TActionCode::Check;
        ActionText_ = "Check";
        LastAmount_ = 0;
    } else {
        ActionCode_ = TActionCode::Call;
        PutIn(toCall);
        ActionText_ = "Call $" + std::to_string(toCall);
    }
    Owner_.RecordAction(Seat_, LastAmount_, ActionCode_);
    MustAct_ = false;
}

int TPlayer::PossibleRaise(int amount) const {
    const int chipsAfterCall = Chips_ - (Owner_.TableBet() - RoundBet_);
    return std::min(std::max(amount, Owner_.GetBetUnit()), std::max(chipsAfterCall, 0));
}

bool TPlayer::CanRaise() const {
    return Owner_.RaiseAllowed() && Owner_.CanBeAnswered(*this) && PossibleRaise(Chips_) > 0;
}

void TPlayer::ActRaise() {
    RaiseSize_ = PossibleRaise(RaiseSize_);
    if (RaiseSize_ == 0 || !CanRaise())
        return ActCall();
    ActionCode_ = TActionCode::Raise;
    ActionText_ = "RAISE! $" + std::to_string(RaiseSize_);
    PutIn(std::int64_t{Owner_.TableBet()} - RoundBet_ + RaiseSize_);
    MustAct_ = false;
    Owner_.ReArmOthers();
    Owner_.RecordAction(Seat_, LastAmount_, ActionCode_);
}

// Decisions

void TPlayer::ChooseAction() {
    LastAmount_ = 0;
    RaiseSize_ = 0;
    ActionCode_ = TActionCode::None;
    ActionText_.clear();
    MustAct_ = false;
    Rating_ = 0;
    Percentile_ = Owner_.PercentileOf(Cards_);
}

bool TPlayer::KnowsAndIsBest() const {
    return KnowsWinner_ && FinalValue_ == Owner_.BestFinalValue();
}

void TPlayer::PerformDecision(TActionCode action) {
    if (action == TActionCode::Fold && CanCheck())
        action = TActionCode::Check;
    if (action == TActionCode::Fold && KnowsAndIsBest())
        action = TActionCode::Raise;
    if (action == TActionCode::Raise && Owner_.RaisesThisRound() >= 2)
        action = TActionCode::Call;

    switch (action) {
    case TActionCode::Check:
    case TActionCode::Call:
        ActCheckCall();
        break;
    case TActionCode::Raise:
        if (Owner_.NoLimit())
            RaiseSize_ = NoLimitRaiseUnits() * Owner_.GetBetUnit();
        ActRaise();
        break;
    default:
        ActFold();
    }
}

// The better the hand, the wider the range of the draw. A hand draws at each step that it reaches, and the
// last draw counts.
int TPlayer::NoLimitRaiseUnits() const {
    static constexpr struct {
        int Percentile;
        std::uint32_t Range;
    } steps[] = {{75, 1}, {90, 3}, {95, 8}};

    int units = Percentile_ >= 60 ? 2 : 1;
    for (const auto& step : steps)
        if (Percentile_ >= step.Percentile)
            units = 3 + static_cast<int>(RuntimeRandomBelow(step.Range));
    return units;
}

// The end of a hand

void TPlayer::CountHandSeen() {
    HandsPlayed_ += InGame_;
    for (int i = 0; i < 3; ++i)
        StreetsSeen_[i] += RatedOnStreet_[i];
    RoundBet_ = 0;
    ActionText_.clear();
    if (Folded_)
        FinalValue_ = 0;
}

void TPlayer::CountWin() {
    ++HandsWon_;
    Winner_ = true;
    ActionText_ = "!WINNER!";
}

void TPlayer::LeaveWhenBroke() {
    if (Chips_ <= 0)
        InGame_ = false;
}
