#include "cxWrittenNumbers.h"
#include "f_main.h"

#include <limits>

// The human's turn.

// Beside the word the button has room for six digits. A longer amount stands below it.
static void ShowOnButton(TSpeedButton* button, QString text) {
    static constexpr int Room = 13;
    if (text.size() > Room)
        text.replace(' ', '\n');
    button->SetCaption(text);
}

// A number that is too large for an int counts as the largest one, which is all-in.
static int TypedBet(const QString& text, int otherwise) {
    const auto amount = FloatOfWrittenNumber(text);
    return amount ? int(std::clamp<double>(*amount, 0, std::numeric_limits<int>::max())) : otherwise;
}

void TfrmMain::DisableActionControls() {
    if (editBetAmount->Enabled()) { // the player need not correct a text that no longer counts
        editBetAmount->SetText(QString::number(tbBetAmount->Position()));
        BetFocus_ = nullptr;
        for (TWinControl* control : std::initializer_list<TWinControl*>{tbBetAmount, editBetAmount})
            if (control->ContainsControl(ActiveControl()))
                BetFocus_ = control;
    }
    for (TSpeedButton* button : {cmdFoldHand, cmdCheckCallHand, cmdBetRaiseHand})
        button->SetEnabled(false);
    cmdCheckCallHand->SetCaption("Check/Call");
    cmdBetRaiseHand->SetCaption("Bet/Raise");
    ShowBetAmount(false);
}

// The slider and the number field are visible in every no-limit game, and enabled when the human may raise.
void TfrmMain::ShowBetAmount(bool enable) {
    for (TWinControl* control : std::initializer_list<TWinControl*>{tbBetAmount, editBetAmount}) {
        control->SetEnabled(enable);
        control->SetVisible(Poker_.NoLimit());
    }
}

// Shows what the button will really bet: PossibleRaise limits the chosen amount.
void TfrmMain::ShowRaise(const char* word, int amount) {
    const int raise = Poker_.Player(Poker_.PendingSeat()).PossibleRaise(amount);
    ShowOnButton(cmdBetRaiseHand, QString("%1 $%2").arg(word).arg(raise));
}

void TfrmMain::EnableActionControls() {
    const TPlayer& player = Poker_.Player(Poker_.ActingSeat());
    const int toCall = std::min(Poker_.TableBet() - player.RoundBet(), player.Chips());
    const int betUnit = Poker_.GetBetUnit();
    const bool canRaise = player.CanRaise();
    cmdFoldHand->SetEnabled(true);
    cmdCheckCallHand->SetEnabled(true);
    cmdBetRaiseHand->SetEnabled(canRaise);

    ShowBetAmount(Poker_.NoLimit() && canRaise);
    if (Poker_.NoLimit()) {
        TcxTrackBarProperties& range = *tbBetAmount->Properties();
        range.SetMax(player.Chips());
        range.SetFrequency(betUnit);
        range.SetPageSize(betUnit);
        tbBetAmount->SetPosition(betUnit);
        editBetAmount->Properties()->Increment = betUnit;
    }

    ShowOnButton(cmdCheckCallHand, toCall > 0 ? QString("Call $%1").arg(toCall) : QString("Check"));
    ShowRaise(toCall > 0 ? "Raise" : "Bet", betUnit);
    GiveBackBetFocus();
}

// Gives the focus back to the slider or the number field if it was there in the last turn and no control has
// it now.
void TfrmMain::GiveBackBetFocus() {
    if (!BetFocus_ || !BetFocus_->CanFocus() || ActiveControl())
        return;
    SetActiveControl(BetFocus_);
    editBetAmount->SelectAllText();
}

TPlayer& TfrmMain::BeginHumanAction() {
    TPlayer& player = Poker_.Player(Poker_.PendingSeat());
    player.RateHand();
    return player;
}

void TfrmMain::cmdFoldHandClick(QObject*) {
    BeginHumanAction().ActFold();
    Poker_.AdvanceStage();
    HumanFolded_ = true;
    RunHandLoop();
}

void TfrmMain::cmdCheckCallHandClick(QObject*) {
    BeginHumanAction().ActCheckCall();
    Poker_.AdvanceStage();
    RunHandLoop();
}

void TfrmMain::cmdBetRaiseHandClick(QObject*) {
    TPlayer& player = BeginHumanAction();
    if (Poker_.NoLimit())
        player.SetRaiseSize(TypedBet(editBetAmount->Text(), Poker_.GetBetUnit()));
    player.ActRaise();
    Poker_.AdvanceStage();
    RunHandLoop();
}

// Alt and the first letter on a button press it, so that a whole hand can be played on the keyboard. "Show
// Stats" has T, as "S" starts a hand. The button for bets has both B and R: its caption changes between "Bet"
// and "Raise".
void TfrmMain::CMDialogChar(TMessage& message) {
    TForm::CMDialogChar(message);
    if (message.Result != 0 || !message.Shift.testFlag(ssAlt))
        return;
    const struct {
        TSpeedButton* Button;
        const char* Letters;
    } keys[] = {{cmdStartHand, "S"},
                {cmdFoldHand, "F"},
                {cmdCheckCallHand, "C"},
                {cmdBetRaiseHand, "BR"},
                {cmdShowStats, "T"}};
    for (const auto& [button, letters] : keys) {
        if (!button->Enabled() || !QString(letters).contains(message.Char, Qt::CaseInsensitive))
            continue;
        message.Result = 1;
        return button->Click();
    }
}

// The slider and the number field follow each other. A text that already stands for the slider's position
// isn't replaced, so that the user can go on typing: "1," may become "1,000".

void TfrmMain::tbBetAmountChange(QObject*) {
    const int position = tbBetAmount->Position();
    if (TypedBet(editBetAmount->Text(), 0) != position)
        editBetAmount->SetText(QString::number(position));
    ShowRaise("Raise", position);
}

void TfrmMain::editBetAmountPropertiesChange(QObject*) {
    tbBetAmount->SetPosition(TypedBet(editBetAmount->Text(), 0));
    ShowRaise("Raise", tbBetAmount->Position());
}
