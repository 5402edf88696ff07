#include "f_main.h"
#include "utils.h"

// How each stage of a hand looks and sounds.

void TfrmMain::DrawStage() {
    switch (Poker_.Stage()) {
    case hsHandStart:
        return DrawTourneyStatus();
    case hsSmallBlind:
        return DrawBlind("Posting Small Blind", Poker_.SmallBlindSeat());
    case hsBigBlind:
        return DrawBlind("Posting Big Blind", Poker_.BigBlindSeat());
    case hsDealHoleCards:
        return DrawDeal();
    case hsPreFlopBetting:
    case hsFlopBetting:
    case hsTurnBetting:
    case hsRiverBetting:
        return DrawBettingAction();
    case hsDealFlop:
        return DrawFlop();
    case hsDealTurn:
        return DrawTurnOrRiver("Dealing the Turn (4th Street)...", 4);
    case hsDealRiver:
        return DrawTurnOrRiver("Dealing the River (5th Street)...", 5);
    case hsShowdown:
        return DrawShowdown();
    case hsShowResults:
        return DrawResults();
    default:
        return;
    }
}

void TfrmMain::DrawTourneyStatus() {
    const bool tourney = Poker_.GameType() != TGameType::RingGame;
    if (tourney) {
        pnlTourneyRounds->SetCaption(QString("Round: %1").arg(Poker_.Level()));
        pnlNextIncrease->SetCaption(
            QString("Next: %1/%2").arg(Poker_.HandsAtLevel()).arg(Poker_.HandsPerLevel()));
        pnlBlinds->SetCaption(QString("Blinds: %1-%2").arg(Poker_.SmallBlind()).arg(Poker_.BigBlind()));
    }
    TWinControl& bar = *pnlBlinds->Parent();
    bar.DisableAlign(); // else the panel that is hidden first would lose its place among the others
    constexpr int usualWidth = 100, margins = 16;
    for (TPanel* panel : {pnlTourneyRounds, pnlNextIncrease, pnlBlinds}) {
        panel->SetWidth(std::max(usualWidth, panel->Canvas().TextWidth(panel->Caption()) + margins));
        panel->SetVisible(tourney);
    }
    bar.EnableAlign();
}

void TfrmMain::DrawBlind(const QString& message, int seat) {
    BeginBusy(message);
    PlaySound(PlayBlindSound);
    UpdatePlayer(seat, true);
    UpdatePlayer(seat, false);
    EndBusy({});
}

// Each player gets his first card, then each his second. An empty seat is passed with the sound but no pause.
void TfrmMain::DrawDeal() {
    BeginBusy("Dealing...");
    ShowPots();
    for (const bool firstCard : {true, false})
        for (const int seat : SeatsFrom(Poker_.SmallBlindSeat())) {
            PlaySound(PlayDealSound);
            const TPlayer& player = Poker_.Player(seat);
            if (!player.InGame())
                continue;
            TImage* image = firstCard ? SeatControls_[seat].Card1 : SeatControls_[seat].Card2;
            if (player.Kind() == TPlayerKind::Human)
                ShowCard(image, player.Cards()[firstCard ? 1 : 2]);
            else
                ShowCardImage(image, "background");
            if (firstCard)
                UpdatePlayer(seat, false);
            Pause(DelayDeal_);
        }
    EndBusy({});
}

void TfrmMain::DrawBettingAction() {
    BeginBusy(QString::fromStdString(Poker_.StatusText()));
    PlayActionSound();
    UpdatePlayer(Poker_.ActingSeat(), true);
    UpdatePlayer(Poker_.ActingSeat(), false);
    EndBusy({});
}

// When nobody can bet any more, each stage that deals board cards is drawn twice.
bool TfrmMain::IsDealt(int boardCard) const {
    return boardCard <= BoardCardsShown_;
}

void TfrmMain::DealBoardCard(int card) {
    PlaySound(PlayDealSound);
    ShowCard(BoardImages_[card], Poker_.GetBoardCard(card));
    BoardCardsShown_ = card;
}

void TfrmMain::DrawFlop() {
    if (IsDealt(3))
        return;
    BeginBusy("Dealing the Flop...");
    RedrawAllSeats();
    Pause(2 * PauseLength());
    ShowPots();
    Pause(DelayDeal_);
    ClearActionTexts();
    DealBoardCard(1);
    Pause(DelayDeal_);
    DealBoardCard(2);
    Pause(DelayDeal_);
    DealBoardCard(3);
    Pause(PauseLength());
    EndBusy({});
}

void TfrmMain::DrawTurnOrRiver(const QString& message, int card) {
    if (IsDealt(card))
        return;
    BeginBusy(message);
    RedrawAllSeats();
    Pause(PauseLength());
    ShowPots();
    Pause(DelayDeal_);
    ClearActionTexts();
    Pause(DelayDeal_);
    DealBoardCard(card);
    Pause(PauseLength());
    EndBusy({});
}

void TfrmMain::DrawShowdown() {
    BeginBusy("Showdown!");
    ShowPots();
    ClearActionTexts();
    EndBusy({});
    Pause(PauseLength());
}

void TfrmMain::DrawResults() {
    BeginBusy("Showdown!");
    const auto seats = SeatsFrom(Poker_.SmallBlindSeat());
    for (const int seat : seats)
        if (Poker_.Player(seat).Folded())
            UpdatePlayer(seat, false); // the human's fold isn't shown yet if it has ended the hand
    Pause(PauseLength());
    for (const int seat : seats)
        if (!Poker_.Player(seat).Folded())
            ShowOrMuck(seat);
    for (const int seat : seats)
        if (Poker_.Player(seat).Winner())
            UpdatePlayer(seat, true);
    for (const int seat : seats)
        if (!Poker_.Player(seat).Winner())
            UpdatePlayer(seat, false); // chips that nobody matched have come back
    ShowPots();
    ClearActionTexts();
    AddHandResultLine(QString::fromStdString(Poker_.StatusText()));
    EndBusy({});
}

void TfrmMain::ShowOrMuck(int seat) {
    if (Poker_.Player(seat).ShowsCards()) {
        PlaySound(PlayDealSound);
        ShowHoleCards(seat);
    } else {
        PlaySound(PlayFoldSound);
        TLabel* action = SeatControls_[seat].Action;
        ShowText(action, "...muck...");
        CentreOverSeat(action, seat);
        Update();
    }
    Pause(PauseLength());
}
