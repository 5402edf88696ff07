#include "u_player_strategies.h"

#include "u_tovrin.h"

#include <algorithm>
#include <span>

using enum TActionCode;

void TPlayerAlwaysFold::ChooseAction() {
    TPlayer::ChooseAction();
    ActFold();
}

void TPlayerAlwaysCall::ChooseAction() {
    TPlayer::ChooseAction();
    ActCall();
}

void TPlayerFoldIfRaise::ChooseAction() {
    TPlayer::ChooseAction();
    PerformDecision(Owner_.Stage() == hsPreFlopBetting ? Call : Fold);
}

void TPlayerAlwaysRaise::ChooseAction() {
    TPlayer::ChooseAction();
    PerformDecision(Owner_.RaiseAllowed() ? Raise : Call);
}

// Rules by numbers. A rule may answer Fold when checking is free: PerformDecision makes it a check.

static TActionCode ByThresholds(int strength, const TStyle& thresholds) {
    if (strength >= thresholds.Bet)
        return Raise;
    return strength >= thresholds.Call ? Call : Fold;
}

void TRatingPlayer::ChooseAction() {
    TPlayer::ChooseAction();
    RateHand();
    const TActionCode action = Owner_.Stage() == hsPreFlopBetting ? PreFlopAction() : PostFlopAction();
    PerformDecision(RaisesWhenBest() && KnowsAndIsBest() ? Raise : action);
}

TActionCode TRatingPlayer::PreFlopAction() {
    return ByThresholds(Rating(), PreFlopThresholds(PlayersCounted_));
}

TActionCode TPlayerActionSH::PreFlopAction() {
    return Rating() >= PreFlopThresholds(PlayersCounted_).Call ? Call : Fold;
}

TActionCode TPlayerPercent::PostFlopAction() {
    return ByThresholds(Rating(), PostFlopThresholds());
}

TActionCode TPlayerRanking::PostFlopAction() {
    return ByThresholds(Percentile(), PostFlopThresholds());
}

// Rules by expectation: the share of all chips in play that a strength in percent promises, against the chips
// put in and the next bet.

static std::int64_t Expected(const TPoker& game, int strength) {
    return game.ChipsInPlay() * strength; // in hundredths
}

static std::int64_t Cost(const TPoker& game, const TPlayer& player) {
    return (std::int64_t{game.GetBetUnit()} + player.HandTotal()) * 100; // in hundredths
}

TActionCode TPlayerEV::PostFlopAction() {
    return Expected(Owner_, Rating()) >= Cost(Owner_, *this) ? Call : Fold;
}

TActionCode TRatingPlayer::WeighAndBluff(int strength) const {
    const std::int64_t expected = Expected(Owner_, strength);
    const std::int64_t cost = Cost(Owner_, *this);
    const TActionCode action = 2 * expected >= 3 * cost ? Raise : expected >= cost ? Call : Fold;

    if (Owner_.CountPlayersInPot() > 3)
        return action;
    if (action == Call && Presses_)
        return Raise;
    if (action == Fold && Bluffs_)
        return Raise;
    if (action == Raise && Traps_)
        return Call;
    return action;
}

TActionCode TPlayerRankingPro::PostFlopAction() {
    return WeighAndBluff(Percentile());
}

// Rules by the classes that a hand belongs to

namespace {

struct THoldings {
    TOwnClasses Raised;
    TOwnClasses Called;
};

constexpr TOwnClasses RaisedBeforeRiver = {ocHighTwoPair,   ocThreeOfAKind, ocHighThree,     ocStraight,
                                           ocHighStraight,  ocAceStraight,  ocFlush,         ocHighFlush,
                                           ocKingFlush,     ocAceFlush,     ocWeakFullHouse, ocFullHouse,
                                           ocHighFullHouse, ocFourOfAKind,  ocStraightFlush};

constexpr THoldings FlopHoldings = {
    .Raised = RaisedBeforeRiver,
    .Called = {ocHighCard, ocPair, ocHighPair, ocOverPair, ocWeakTwoPair, ocTwoPair, ocWeakThree,
               ocPossibleWeakStraight, ocPossibleStraight, ocWeakStraight, ocPossibleWeakFlush,
               ocPossibleFlush, ocPossibleHighFlush, ocPossibleKingFlush, ocPossibleAceFlush, ocWeakFlush},
};
constexpr THoldings TurnHoldings = {
    .Raised = RaisedBeforeRiver,
    .Called = {ocPair, ocHighPair, ocOverPair, ocWeakTwoPair, ocTwoPair, ocWeakThree, ocPossibleWeakStraight,
               ocPossibleStraight, ocWeakStraight, ocPossibleWeakFlush, ocPossibleFlush, ocPossibleHighFlush,
               ocPossibleKingFlush, ocPossibleAceFlush, ocWeakFlush},
};
constexpr THoldings RiverHoldings = {
    .Raised = {ocHighThree, ocHighStraight, ocAceStraight, ocHighFlush, ocKingFlush, ocAceFlush, ocFullHouse,
               ocHighFullHouse, ocFourOfAKind, ocStraightFlush},
    .Called = {ocPair, ocHighPair, ocOverPair, ocWeakTwoPair, ocTwoPair, ocHighTwoPair, ocWeakThree,
               ocThreeOfAKind, ocWeakStraight, ocStraight, ocPossibleAceFlush, ocWeakFlush, ocFlush,
               ocWeakFullHouse},
};

// What a threat of the board does to the classes: some are given up, others are called with and no longer
// raised.
struct TPruning {
    TThreat Threat;
    TOwnClasses GivenUp;
    TOwnClasses OnlyCalled;
};

constexpr TPruning FlopPrunings[] = {
    {thStraight, {ocWeakTwoPair, ocWeakThree}, {ocHighThree}},
    {thBigStraight, {ocWeakTwoPair, ocWeakThree, ocWeakStraight}, {ocHighThree}},
    {thFlush,
     {ocWeakTwoPair, ocWeakThree, ocPossibleWeakStraight, ocPossibleStraight, ocWeakStraight},
     {ocHighThree, ocHighStraight}},
    {thBigFlush,
     {ocPair, ocWeakTwoPair, ocWeakThree, ocPossibleWeakStraight, ocPossibleStraight, ocWeakStraight,
      ocStraight},
     {ocHighThree, ocHighStraight, ocAceStraight}},
};
constexpr TPruning RiverPrunings[] = {
    {thStraight, {ocWeakTwoPair, ocWeakThree}, {ocHighThree}},
    {thBigStraight, {ocWeakTwoPair, ocWeakThree, ocWeakStraight}, {ocHighThree}},
    {thFlush,
     {ocWeakTwoPair, ocWeakThree, ocPossibleWeakStraight, ocPossibleStraight, ocWeakStraight},
     {ocHighThree, ocHighStraight, ocAceStraight}},
    {thBigFlush,
     {ocPair, ocWeakTwoPair, ocWeakThree, ocPossibleWeakStraight, ocPossibleStraight, ocWeakStraight,
      ocStraight},
     {ocHighThree, ocHighStraight, ocAceStraight}},
};
constexpr TPruning TurnPruningsOfPro[] = {
    {thBigFlush,
     {ocPair, ocWeakTwoPair, ocWeakThree, ocWeakStraight, ocStraight},
     {ocHighThree, ocHighStraight, ocAceStraight}},
};

const THoldings& HoldingsAt(THandStage stage) {
    switch (stage) {
    case hsFlopBetting:
        return FlopHoldings;
    case hsTurnBetting:
        return TurnHoldings;
    default:
        return RiverHoldings;
    }
}

TActionCode ByHoldings(const TOwnClasses& ownClasses, const THoldings& holdings) {
    if (ownClasses.Intersects(holdings.Raised))
        return Raise;
    return ownClasses.Intersects(holdings.Called) ? Call : Fold;
}

TActionCode ByPrunedHoldings(const TPlayer& player, THandStage stage,
                             std::span<const TPruning> turnPrunings) {
    THoldings holdings = HoldingsAt(stage);
    const std::span<const TPruning> prunings = stage == hsFlopBetting   ? FlopPrunings
                                               : stage == hsTurnBetting ? turnPrunings
                                                                        : RiverPrunings;
    for (const TPruning& pruning : prunings) {
        if (!player.Threats().Has(pruning.Threat))
            continue;
        holdings.Called.Remove(pruning.GivenUp);
        holdings.Called.Add(pruning.OnlyCalled);
        holdings.Raised.Remove(pruning.OnlyCalled);
    }
    return ByHoldings(player.OwnClasses(), holdings);
}

} // namespace

TActionCode TPlayerHolding::PostFlopAction() {
    return ByHoldings(OwnClasses(), HoldingsAt(Owner_.Stage()));
}

TActionCode TPlayerThreat::PostFlopAction() {
    return ByPrunedHoldings(*this, Owner_.Stage(), {});
}

TActionCode TPlayerThreatPro::PostFlopAction() {
    return ByPrunedHoldings(*this, Owner_.Stage(), TurnPruningsOfPro);
}

// Rules with a view of the table

void TPositionPlayer::LoseNerve(int patience) {
    const int raises = Owner_.RaisesThisRound();
    if (RandomBelow(5) + patience < raises)
        Traps_ = false;
    if (RandomBelow(7) + patience + 1 < raises)
        Presses_ = false;
    if (RandomBelow(9) + patience + 2 < raises)
        Bluffs_ = false;
}

// What a seat adds to a hand before the flop, by the number of players in the pot.
static int PositionBonus(TSeatPosition position, int inPot) {
    static constexpr int lastToAct[] = {15, 12, 9, 6};
    const bool late = position == TSeatPosition::Button || position == TSeatPosition::Late;
    if (late && inPot < 4)
        return lastToAct[inPot];
    if (position == TSeatPosition::Middle && inPot == 1)
        return 6;
    return position == TSeatPosition::SmallBlind ? 10 : 0;
}

TActionCode TPositionPlayer::PositionAction() {
    const TStyle& thresholds = PreFlopThresholds(PlayersCounted_);
    const int raises = Owner_.RaisesThisRound();
    const int inPot = Owner_.CountPlayersInPot();
    const int rating = Rating() + PositionBonus(Position(), inPot);

    if (Rating() >= thresholds.Premium && raises <= 1)
        return Raise;
    if (raises == 0 && rating >= thresholds.Premium)
        return Traps_ ? Raise : Call;
    if (Position() == TSeatPosition::Button && inPot == 0 && StealsFromButton())
        return Raise;
    if (Position() == TSeatPosition::SmallBlind && inPot == 0)
        return Call;
    return rating >= thresholds.Call ? Call : Fold;
}

TActionCode TPlayerPercentPro::PreFlopAction() {
    LoseNerve(3);
    return PositionAction();
}

TActionCode TPlayerPercentPro::PostFlopAction() {
    LoseNerve(3);
    const TStyle& thresholds = PostFlopThresholds();
    const int raises = Owner_.RaisesThisRound();
    const int inPot = Owner_.CountPlayersInPot();
    const int rating = Rating() + (inPot == 1 ? 10 : inPot == 2 ? 5 : 0);

    const bool mayTrap = Owner_.Stage() != hsRiverBetting; // there is no later street to raise on
    if ((Rating() >= thresholds.Premium && raises <= 1) || (raises == 0 && rating >= thresholds.Bet))
        return mayTrap && Traps_ ? Call : Raise;
    if (rating >= thresholds.Call)
        return mayTrap && Presses_ ? Raise : Call;
    if (Bluffs_)
        return raises == 0 ? Raise : Call;
    return Fold;
}

TActionCode TPlayerEVPro::PreFlopAction() {
    LoseNerve(4);
    return PositionAction();
}

bool TPlayerEVPro::StealsFromButton() {
    return RandomBelow(2) == 1;
}

TActionCode TPlayerEVPro::PostFlopAction() {
    LoseNerve(4);
    if (Owner_.Stage() == hsRiverBetting)
        Traps_ = false;
    return WeighAndBluff(Rating());
}

// Names

template <class TStrategy>
static std::unique_ptr<TPlayer> Make(TPoker& game, const std::string& name) {
    return std::make_unique<TStrategy>(game, name, TPlayerKind::Computer);
}

std::unique_ptr<TPlayer> CreateComputerPlayer(TPoker& game, const std::string& name,
                                              const std::string& type) {
    static constexpr struct {
        const char* Word;
        std::unique_ptr<TPlayer> (*Make)(TPoker&, const std::string&);
    } types[] = {
        {"AlwaysFold", Make<TPlayerAlwaysFold>},
        {"FoldIfRaise", Make<TPlayerFoldIfRaise>},
        {"AlwaysCall", Make<TPlayerAlwaysCall>},
        {"AlwaysRaise", Make<TPlayerAlwaysRaise>},
        {"ActionSH", Make<TPlayerActionSH>},
        {"ActionAH", Make<TPlayerActionAH>},
        {"Action", Make<TPlayerPercent>},
        {"Percent", Make<TPlayerPercent>},
        {"ActionPro", Make<TPlayerPercentPro>},
        {"PercentPro", Make<TPlayerPercentPro>},
        {"Very Easy", Make<TPlayerPercentPro>},
        {"Holding", Make<TPlayerHolding>},
        {"HoldingPro", Make<TPlayerHoldingPro>},
        {"Easy", Make<TPlayerHoldingPro>},
        {"Threat", Make<TPlayerThreat>},
        {"ThreatPro", Make<TPlayerThreatPro>},
        {"Advanced", Make<TPlayerThreatPro>},
        {"EV", Make<TPlayerEV>},
        {"Bayen", Make<TPlayerEV>},
        {"Ranking", Make<TPlayerRanking>},
        {"RankingPro", Make<TPlayerRankingPro>},
    };
    const auto known = std::ranges::find_if(types, [&](const auto& entry) { return type == entry.Word; });
    return known != std::end(types) ? known->Make(game, name) : Make<TPlayerEVPro>(game, name);
}
