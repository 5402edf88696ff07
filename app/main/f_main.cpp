#include "f_main.h"

#include "Application.h"
#include "Desktop.h"
#include "EngineText.h"
#include "GameSettings.h"
#include "HtmlText.h"
#include "Program.h"
#include "Screen.h"
#include "WebPage.h"
#include "d_basestats.h"
#include "d_splash.h"
#include "f_debug.h"
#include "f_info.h"

TfrmMain* frmMain = nullptr;

void TfrmMain::FormCreate(QObject*) {
    Application().HelpFile = ProgramFolder() + "tovrin.hlp";
    if (ProgramArguments().contains("extra", Qt::CaseInsensitive)) {
        cmdExtra->SetVisible(true);
        cmdExtra->SetEnabled(true);
    }

    InitCardTable(CardTable_);
    CardFaces_ = std::make_unique<TCardFaces>(CardTable_);
    CreateTableControls();
    QString problem;
    const TIniFile settings = ReadSettings(&problem);
    if (!problem.isEmpty())
        AddResultLine(
            QString::fromStdString(EscapeHtml("The game has its usual settings: " + problem.toStdString())));
    LoadUserSettings(settings);
    StartCustomGame(ReadGameSetup(settings));
}

void TfrmMain::BeginBusy(const QString& message) {
    ++BusyCount_;
    Screen().SetCursor(crHourGlass);
    ShowStatus(message);
}

void TfrmMain::EndBusy(const QString& message) {
    if (--BusyCount_ < 1)
        Screen().SetCursor(crDefault);
    ShowStatus(message);
}

void TfrmMain::ShowStatus(const QString& text) {
    pnlStatus->SetCaption(QString(text).replace('&', "&&")); // players' names may contain it
    pnlStatus->Update();
}

// With several humans, the last one counts.
int TfrmMain::HumanSeat() const {
    int human = 0;
    for (int seat = 1; seat <= SeatCount; ++seat)
        if (Poker_.Player(seat).Kind() == TPlayerKind::Human)
            human = seat;
    return human;
}

// Other windows

void TfrmMain::ShowHumanStats() {
    const int seat = HumanSeat();
    if (seat == 0)
        return frmInfo->ShowLines({});
    TPlayer& human = Poker_.Player(seat);
    human.BuildStatsHtml();
    frmInfo->ShowLines(ToStringList(human.StatsLines()));
}

void TfrmMain::cmdShowStatsClick(QObject*) {
    frmInfo->SetVisible(cmdShowStats->Down());
    if (cmdShowStats->Down())
        ShowHumanStats();
}

// The player can also close the window by its own button.
void TfrmMain::InfoHidden(QObject*) {
    cmdShowStats->SetDown(false);
}

void TfrmMain::cmdAboutClick(QObject*) {
    NewOwned<TdlgSplash>(this)->ShowAsAboutBox();
}

void TfrmMain::cmdExtraClick(QObject*) {
    const TPoint corner = cmdExtra->ClientToScreen({0, cmdExtra->Height()});
    pmenuExtra->Popup(corner.X, corner.Y);
}

void TfrmMain::menuCreateBaseStatsClick(QObject*) {
    dlgCreateBaseStats->ShowModal();
}

void TfrmMain::menuShowDebugClick(QObject*) {
    frmDebug->SetBounds(Left() + Width(), Top(), frmDebug->Width(), frmDebug->Height());
    frmDebug->Show();
}

void TfrmMain::menuCreateSPropClick(QObject*) {} // nothing to do: the tables come with the statistics file

void TfrmMain::menuHelpContentsClick(QObject*) {
    Application().HelpCommand(11, 0);
}

void TfrmMain::menuHelpGotoWebSiteClick(QObject*) {
    Desktop().OpenLink(WebPage());
}

void TfrmMain::menuExitClick(QObject*) {
    Application().Terminate();
}

void TfrmMain::cmdQuitClick(QObject*) {
    Application().Terminate();
}
