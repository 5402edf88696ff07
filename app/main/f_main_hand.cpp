#include "Application.h"
#include "EngineText.h"
#include "f_debug.h"
#include "f_info.h"
#include "f_main.h"
#include "utils.h"

static bool IsBettingStage(THandStage stage) {
    return stage == hsPreFlopBetting || stage == hsFlopBetting || stage == hsTurnBetting ||
           stage == hsRiverBetting;
}

void TfrmMain::cmdStartHandClick(QObject*) {
    if (Poker_.CountSeatedPlayers() <= 1) {
        ShowMessage("Not enought players!");
        return;
    }
    EnableGameCommands(false);
    NameHuman(); // the nickname may be a new one
    Poker_.StartNewHand();
    HumanFolded_ = false;
    BoardCardsShown_ = 0;

    ClearTable();
    if (PlaySounds_) {
        PlayShuffleSound();
        Pause(2 * DelayNormal_);
    }
    RunHandLoop();
}

void TfrmMain::EnableGameCommands(bool enable) {
    cmdStartHand->SetEnabled(enable);
    cmdNewGame->SetEnabled(enable);
    menuNewCustomGame->SetEnabled(enable);
    menuChallenge->SetEnabled(enable);
}

// Draws the engine's stage and moves the engine on, again and again, until the hand is over or the human has
// to decide; his buttons come back here. The pauses handle messages, so he may decide while his seat is still
// being highlighted: then the rest of the hand runs inside that pause, and nothing is left to do after it.
void TfrmMain::RunHandLoop() {
    DisableActionControls();
    while (Poker_.Stage() != hsHandOver) {
        if (frmInfo->Visible())
            ShowHumanStats();
        DrawStage();
        if (frmDebug->Visible() && IsBettingStage(Poker_.Stage())) {
            Poker_.BuildDebugHtml();
            frmDebug->ShowLines(ToStringList(Poker_.DebugLines()));
        }

        Poker_.AdvanceStage();
        if (HumanMustAct()) {
            Poker_.Player(Poker_.ActingSeat()).ChooseAction();
            EnableActionControls();
            UpdatePlayer(Poker_.ActingSeat(), true);
            return;
        }
    }
    EnableGameCommands(true);
}

bool TfrmMain::HumanMustAct() const {
    if (!IsBettingStage(Poker_.Stage()))
        return false;
    const TPlayer& player = Poker_.Player(Poker_.ActingSeat());
    return player.Kind() == TPlayerKind::Human && player.ActionCode() == TActionCode::None;
}

// The pace and the sounds

int TfrmMain::PauseLength() const {
    return HumanFolded_ ? DelayFolded_ : DelayNormal_;
}

void TfrmMain::Pause(int milliseconds) {
    SetDeadline(milliseconds);
    WaitUntilDeadline();
}

void TfrmMain::PlaySound(void (*play)()) {
    if (PlaySounds_)
        play();
}

void TfrmMain::PlayActionSound() {
    switch (Poker_.Player(Poker_.ActingSeat()).ActionCode()) {
    case TActionCode::Fold:
        return PlaySound(PlayFoldSound);
    case TActionCode::Check:
        return PlaySound(PlayCheckSound);
    case TActionCode::Call:
        return PlaySound(PlayCallSound);
    case TActionCode::Raise:
        return PlaySound(PlayRaiseSound);
    default:
        return;
    }
}
