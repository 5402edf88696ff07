#include "u_tovrin.h"

#include <algorithm>

static THandStage Following(THandStage stage) {
    return static_cast<THandStage>(stage + 1);
}

// Starting a hand

void TPoker::StartNewHand() {
    for (auto& player : Seats_)
        player->ResetForHand();
    Stage_ = NextStage_ = hsHandStart;
    PendingSeat_ = BigBlindSeat_;
    DealHand();
}

void TPoker::DealHand() {
    ++HandsPlayed_;
    HandLog_.resize(HandsPlayed_); // the place of this hand stays empty until it is over
    ResetHand(CurrentHand_);
    CurrentHand_.Caps.fill(0);
    CurrentHand_.HandNumber = HandsPlayed_;
    CurrentHand_.DealerSeat = DealerSeat_;
    CurrentHand_.SmallBlindSeat = SmallBlindSeat_;
    CurrentHand_.BigBlindSeat = BigBlindSeat_;

    // Two rounds of hole cards, empty seats included, then the board with a card burnt before each street.
    ShuffleDeck(TableDeck_);
    int boardCard = 0;
    for (int position : {22, 23, 24, 26, 28})
        CurrentHand_.Board[++boardCard] = TableDeck_[position];

    BestFinalValue_ = 0;
    for (int seat = 1; seat <= SeatCount; ++seat) {
        TSevenCards cards;
        cards[1] = TableDeck_[seat];
        cards[2] = TableDeck_[SeatCount + seat];
        std::ranges::copy(CurrentHand_.Board, cards.begin() + 2);
        TPlayer& player = Player(seat);
        player.Deal(seat, cards);
        BestFinalValue_ = std::max(BestFinalValue_, player.FinalValue());
        CurrentHand_.Cards[seat] = cards;
        if (player.InGame()) {
            CurrentHand_.Seated[seat] = true;
            CurrentHand_.Names[seat] = player.Name();
            CurrentHand_.ChipsAtStart[seat] = player.Chips();
        }
    }
}

// The stages

void TPoker::AdvanceStage() {
    if (Stage_ < hsShowdown && OnlyOneIsLeft()) {
        SettlePots(false);
        NextStage_ = hsShowResults;
    }
    do {
        Stage_ = NextStage_;
        NextStage_ = PerformStage();
    } while (Stage_ == hsShowdown); // hsShowResults follows in the same step
    if (NextStage_ > Following(Stage_))
        Stage_ = NextStage_; // no betting on this street: deal the next card at once
}

// Returns the stage of the next step.
THandStage TPoker::PerformStage() {
    switch (Stage_) {
    case hsHandStart:
        CountHandAtLevel();
        StatusText_ = "Game Started!";
        BeginBettingRound();
        break;
    case hsSmallBlind:
        Player(SmallBlindSeat_).PostSmallBlind();
        StatusText_ = Player(SmallBlindSeat_).ActionText();
        FindNextActor();
        break;
    case hsBigBlind:
        Player(BigBlindSeat_).PostBigBlind();
        StatusText_ = Player(BigBlindSeat_).ActionText();
        FindNextActor();
        break;
    case hsDealHoleCards:
        StatusText_ = "Deal!";
        break;
    case hsPreFlopSetup:
        return SetUpPreFlop();
    case hsFlopSetup:
    case hsTurnSetup:
    case hsRiverSetup:
        return SetUpStreet();
    case hsPreFlopBetting:
    case hsFlopBetting:
    case hsTurnBetting:
    case hsRiverBetting:
        return BettingStep();
    case hsShowdown:
        SettlePots(true);
        break;
    case hsDealFlop:
    case hsDealTurn:
    case hsDealRiver:
    case hsShowResults:
        break; // nothing to do: the window shows these stages
    case hsHandOver:
        FinishHand();
        return hsHandOver;
    }
    return Following(Stage_);
}

bool TPoker::OnlyOneIsLeft() const {
    const auto inHand = [](const auto& player) { return player->InGame() && !player->Folded(); };
    return std::ranges::count_if(Seats_, inHand) == 1;
}

void TPoker::FinishHand() {
    StatusText_ = "Game Over!";
    HandLog_[HandsPlayed_ - 1] = CurrentHand_;
    for (auto& player : Seats_)
        player->LeaveWhenBroke();
    RotateButton();
}

// Betting

int TPoker::BettingRound() const {
    switch (Stage_) {
    case hsSmallBlind:
    case hsBigBlind:
    case hsPreFlopBetting:
        return 1;
    case hsFlopBetting:
        return 2;
    case hsTurnBetting:
        return 3;
    case hsRiverBetting:
        return 4;
    default:
        return 0;
    }
}

// Each street has three stages: the deal, the setup and the betting.
int TPoker::KnownBoardCards() const {
    return Stage_ < hsDealFlop ? 0 : std::min(3 + (Stage_ - hsDealFlop) / 3, 5);
}

int TPoker::GetBetUnit() const {
    switch (Stage_) {
    case hsSmallBlind:
        return Settings_.SmallBlind;
    case hsBigBlind:
        return Settings_.BigBlind;
    case hsPreFlopBetting:
        return Settings_.MinBetOne;
    case hsFlopBetting:
        return Settings_.MinBetTwo;
    case hsTurnBetting:
        return Settings_.MinBetThree;
    case hsRiverBetting:
        return Settings_.MinBetFour;
    default:
        return 0;
    }
}

int TPoker::CountSeatedPlayers() const {
    return static_cast<int>(
        std::ranges::count_if(Seats_, [](const auto& player) { return player->InGame(); }));
}

bool TPoker::CanBeAnswered(const TPlayer& raiser) const {
    return std::ranges::any_of(
        Seats_, [&](const auto& player) { return player.get() != &raiser && player->CanAct(); });
}

int TPoker::CountPlayersInPot() const {
    if (BettingRound() == 0)
        return 0;
    return static_cast<int>(std::ranges::count_if(Seats_, [&](const auto& player) {
        return BettingRound() == 1 ? player->RoundBet() >= Settings_.BigBlind : !player->Folded();
    }));
}

std::int64_t TPoker::ChipsInPlay() const {
    std::int64_t chips = 0;
    for (const auto& player : Seats_)
        chips += player->HandTotal();
    return chips;
}

int TPoker::PercentileOf(const TSevenCards& cards) const {
    return BettingRound() > 1 ? PercentileTable_.PercentileOf(cards) : 0;
}

void TPoker::BeginBettingRound() {
    RaisesThisRound_ = 0;
    for (auto& player : Seats_)
        if (player->CanAct())
            player->ResetForRound();
    PendingSeat_ = ActingSeat_ = SmallBlindSeat_;
    if (!Player(SmallBlindSeat_).CanAct())
        FindNextActor();
    TableBet_ = 0;
}

// Nobody can act, or only one player can and he owes nothing.
bool TPoker::BettingIsPointless() const {
    const auto able = [](const auto& player) { return player->CanAct(); };
    const auto count = std::ranges::count_if(Seats_, able);
    return count == 0 || (count == 1 && (*std::ranges::find_if(Seats_, able))->CanCheck());
}

THandStage TPoker::SetUpPreFlop() {
    for (int seat : {SmallBlindSeat_, BigBlindSeat_}) // the blinds act again
        Player(seat).ResetActionState();
    if (!Player(PendingSeat_).MustAct())
        FindNextActor();
    ActingSeat_ = -1;
    return BettingIsPointless() ? hsDealFlop : hsPreFlopBetting;
}

THandStage TPoker::SetUpStreet() {
    BeginBettingRound();
    const THandStage betting = Following(Stage_);
    if (BettingIsPointless())
        return Following(betting); // the next card, or the showdown
    PercentileTable_.Build(CurrentHand_.Board, KnownBoardCards());
    return betting;
}

THandStage TPoker::BettingStep() {
    TPlayer& player = Player(PendingSeat_);
    if (player.Kind() == TPlayerKind::Computer) // the human has already acted
        player.ChooseAction();
    StatusText_ = player.ActionText();
    if (FindNextActor())
        return Stage_;
    PendingSeat_ = DealerSeat_;
    return Following(Stage_);
}

// False when nobody must act any more.
bool TPoker::FindNextActor() {
    ActingSeat_ = PendingSeat_;
    const TPlayer& player = Player(PendingSeat_);
    const bool waitsForHuman =
        player.Kind() == TPlayerKind::Human && player.ActionCode() == TActionCode::None && player.MustAct();
    if (waitsForHuman)
        return true;
    if (std::ranges::none_of(Seats_, [](const auto& other) { return other->MustAct(); }))
        return false;
    do
        PendingSeat_ = NextSeat(PendingSeat_);
    while (!Player(PendingSeat_).MustAct());
    return true;
}

void TPoker::ReArmOthers() {
    for (int seat = 1; seat <= SeatCount; ++seat)
        if (seat != PendingSeat_)
            Player(seat).ResetActionState();
}

void TPoker::RecordAction(int seat, int amount, TActionCode code) {
    const int round = BettingRound();
    if (round == 0)
        return;
    if (Stage_ == hsSmallBlind)
        CurrentHand_.SmallBlindSeat = seat;
    if (Stage_ == hsBigBlind)
        CurrentHand_.BigBlindSeat = seat;
    if (code == TActionCode::Fold)
        for (auto& eligible : CurrentHand_.Eligible)
            eligible[seat] = false;
    if (code == TActionCode::Raise || code == TActionCode::AllIn)
        ++RaisesThisRound_;

    // An action beyond the last pass counts for the game and is not recorded.
    auto& codes = CurrentHand_.ActionCodes[round];
    for (int pass = 1; pass <= PassCount; ++pass) {
        if (codes[pass][seat] != TActionCode::None)
            continue;
        codes[pass][seat] = code;
        CurrentHand_.ActionAmounts[round][pass][seat] = amount;
        break;
    }
}

void TPoker::CopyLoggedHand(int index, THand& hand) const {
    hand = HandLog_.at(index);
}
