#include "Application.h"
#include "GameSettings.h"
#include "HtmlText.h"
#include "Text.h"
#include "d_customgame.h"
#include "d_options.h"
#include "f_main.h"

// The player's own settings

void TfrmMain::LoadUserSettings(const TIniFile& settings) {
    constexpr int longestDelay = 60 * 1000; // even if the file asks for more
    const auto readDelay = [&](const char* key, int usual) {
        return std::clamp(settings.ReadInteger("Speed", key, usual), 0, longestDelay);
    };
    Nickname_ = settings.ReadString("Registration", "Nickname", "Me").trimmed();
    DelayNormal_ = readDelay("DelayNormal", 200);
    DelayFolded_ = readDelay("DelayFolded", 100);
    DelayDeal_ = readDelay("DelayDeal", 75);
    PlaySounds_ = settings.ReadBool("Sound", "Play Sounds", true);
}

void TfrmMain::SaveUserSettings() const {
    TIniFile settings = SettingsFile();
    settings.WriteString("Registration", "Nickname", Nickname_);
    settings.WriteInteger("Speed", "DelayDeal", DelayDeal_);
    settings.WriteInteger("Speed", "DelayNormal", DelayNormal_);
    settings.WriteInteger("Speed", "DelayFolded", DelayFolded_);
    settings.WriteBool("Sound", "Play Sounds", PlaySounds_);
}

void TfrmMain::cmdOptionsClick(QObject*) {
    constexpr int step = TdlgOptions::DelayStep;
    dlgOptions->editNickName->SetText(Nickname_);
    dlgOptions->tbDelayDeal->SetPosition(DelayDeal_ / step);
    dlgOptions->tbDelayNormal->SetPosition(DelayNormal_ / step);
    dlgOptions->tbDelayFolded->SetPosition(DelayFolded_ / step);
    dlgOptions->chkPlaySounds->SetChecked(PlaySounds_);
    if (dlgOptions->ShowModal() != mrOk)
        return;

    Nickname_ = dlgOptions->editNickName->Text().trimmed();
    DelayDeal_ = dlgOptions->tbDelayDeal->Position() * step;
    DelayNormal_ = dlgOptions->tbDelayNormal->Position() * step;
    DelayFolded_ = dlgOptions->tbDelayFolded->Position() * step;
    PlaySounds_ = dlgOptions->chkPlaySounds->Checked();
    try {
        SaveUserSettings();
    } catch (const Exception& error) {
        ShowMessage("The options hold until you quit, but they weren't saved.\n\n" + error.Message());
    }
}

// Games

// Gives the human his nickname. Another player with that name gets a number behind it: "Dog 2".
void TfrmMain::NameHuman() {
    const int human = HumanSeat();
    if (human == 0)
        return;
    if (!Nickname_.isEmpty())
        Poker_.Player(human).SetName(Nickname_.toStdString());
    const auto nameOf = [this](int seat) { return QString::fromStdString(Poker_.Player(seat).Name()); };
    const auto isTaken = [&](const QString& name, int except) {
        return std::ranges::any_of(SeatsFrom(1), [&](int seat) {
            return seat != except && Poker_.Player(seat).Kind() != TPlayerKind::Out &&
                   SameText(nameOf(seat), name);
        });
    };
    for (const int seat : SeatsFrom(1)) {
        QString name = nameOf(seat);
        if (seat == human || !SameText(name, nameOf(human)))
            continue;
        for (int number = 2; isTaken(name, seat); ++number)
            name = nameOf(seat) + ' ' + QString::number(number);
        Poker_.Player(seat).SetName(name.toStdString());
    }
}

void TfrmMain::StartGame(const TGameSetup& setup) {
    Poker_.SetupGame(setup);
    NameHuman();
    DisableActionControls();
    ClearTable();
    DrawTourneyStatus();
    if (cmdShowStats->Down())
        ShowHumanStats();
}

void TfrmMain::StartCustomGame(const TGameSetup& setup) {
    const std::string welcome =
        "Starting new " + setup.GameType + ", " + setup.GameName + " \"" + setup.GameDesc + '"';
    AddResultLine(QString::fromStdString(EscapeHtml(welcome)));
    AddResultLine("Good luck!");
    StartGame(setup);
}

void TfrmMain::StartChallenge(const char* gameType, int players) {
    const std::string name = std::to_string(players) + " Player " + gameType;
    StartGame({
        .Roster = DefaultRoster(players),
        .GameName = name,
        .GameDesc = "Challenge",
        .GameType = gameType,
        .TableSize = players,
        .SmallestChipValue = 5,
        .StartingChips = 500,
    });
    AddResultLine({});
    AddResultLine(QString::fromStdString("Starting new " + name + " Challenge "));
    AddResultLine("Good luck!");
}

// The game that is being played goes on unless another one is started.
void TfrmMain::cmdNewGameClick(QObject*) {
    if (dlgCustomGame->ShowModal() == mrOk)
        StartCustomGame(dlgCustomGame->GameSetup());
}

void TfrmMain::menuNewCustomGameClick(QObject* sender) {
    cmdNewGameClick(sender);
}

void TfrmMain::menuChallenge1Click(QObject*) {
    StartChallenge("Ring Game", 5);
}

void TfrmMain::menuChallenge2Click(QObject*) {
    StartChallenge("Ring Game", 10);
}

void TfrmMain::menuChallenge3Click(QObject*) {
    StartChallenge("Sit and Go", 5);
}

void TfrmMain::menuChallenge4Click(QObject*) {
    StartChallenge("Sit and Go", 10);
}
