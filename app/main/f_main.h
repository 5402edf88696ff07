#pragma once

#include "CardFaces.h"
#include "CardTable.h"
#include "Dialogs.h"
#include "Forms.h"
#include "Htmlview.h"
#include "Images.h"
#include "IniFile.h"
#include "Labels.h"
#include "Menus.h"
#include "Panels.h"
#include "Published.h"
#include "SpeedButtons.h"
#include "StVInfo.h"
#include "cxSpinEdit.h"
#include "cxTrackBar.h"
#include "u_tovrin.h"

#include <QStringList>

#include <memory>

// The table: one window, one game, and the loop that plays a hand until the human has to act.
class TfrmMain : public TForm {
    Q_OBJECT
    PUBLISHED(TSpeedButton*, cmdNewGame);
    PUBLISHED(TSpeedButton*, cmdShowStats);
    PUBLISHED(TSpeedButton*, cmdExtra);
    PUBLISHED(TSpeedButton*, cmdStartHand);
    PUBLISHED(TSpeedButton*, cmdFoldHand);
    PUBLISHED(TSpeedButton*, cmdCheckCallHand);
    PUBLISHED(TSpeedButton*, cmdBetRaiseHand);
    PUBLISHED(TcxTrackBar*, tbBetAmount);
    PUBLISHED(TcxSpinEdit*, editBetAmount);
    PUBLISHED(TPanel*, pnlTable);
    PUBLISHED(TImage*, imgBackground);
    PUBLISHED(TPanel*, pnlTourneyRounds);
    PUBLISHED(TPanel*, pnlNextIncrease);
    PUBLISHED(TPanel*, pnlBlinds);
    PUBLISHED(TPanel*, pnlStatus);
    PUBLISHED(THTMLViewer*, htmlResults);
    PUBLISHED(TMenuItem*, menuNewCustomGame);
    PUBLISHED(TMenuItem*, menuChallenge);
    PUBLISHED(TPopupMenu*, pmenuExtra);
    PUBLISHED(TSaveDialog*, dlgSaveLog);
    PUBLISHED(TStVersionInfo*, verInfo);

public:
    Q_INVOKABLE TfrmMain() = default;

    const TPoker& Poker() const { return Poker_; }
    const QStringList& ResultLines() const { return ResultLines_; }
    const QStringList& HandViewLines() const { return HandViewLines_; }

    Q_INVOKABLE void FormCreate(QObject* sender);

    // Games
    Q_INVOKABLE void cmdNewGameClick(QObject* sender);
    Q_INVOKABLE void menuNewCustomGameClick(QObject* sender);
    Q_INVOKABLE void menuChallenge1Click(QObject* sender);
    Q_INVOKABLE void menuChallenge2Click(QObject* sender);
    Q_INVOKABLE void menuChallenge3Click(QObject* sender);
    Q_INVOKABLE void menuChallenge4Click(QObject* sender);
    Q_INVOKABLE void cmdOptionsClick(QObject* sender);

    // The hand
    Q_INVOKABLE void cmdStartHandClick(QObject* sender);
    Q_INVOKABLE void cmdFoldHandClick(QObject* sender);
    Q_INVOKABLE void cmdCheckCallHandClick(QObject* sender);
    Q_INVOKABLE void cmdBetRaiseHandClick(QObject* sender);
    Q_INVOKABLE void tbBetAmountChange(QObject* sender);
    Q_INVOKABLE void editBetAmountPropertiesChange(QObject* sender);

    // What has been played
    Q_INVOKABLE void htmlResultsHotSpotClick(QObject* sender, const QString& source, bool& handled);
    Q_INVOKABLE void menuSaveLogFileClick(QObject* sender);

    // Other windows, and the way out
    Q_INVOKABLE void cmdShowStatsClick(QObject* sender);
    Q_INVOKABLE void InfoHidden(QObject* sender);
    Q_INVOKABLE void cmdAboutClick(QObject* sender);
    Q_INVOKABLE void cmdExtraClick(QObject* sender);
    Q_INVOKABLE void menuCreateBaseStatsClick(QObject* sender);
    Q_INVOKABLE void menuShowDebugClick(QObject* sender);
    Q_INVOKABLE void menuCreateSPropClick(QObject* sender);
    Q_INVOKABLE void menuHelpContentsClick(QObject* sender);
    Q_INVOKABLE void menuHelpGotoWebSiteClick(QObject* sender);
    Q_INVOKABLE void menuExitClick(QObject* sender);
    Q_INVOKABLE void cmdQuitClick(QObject* sender);

private:
    // f_main: the hour-glass and the status bar's text
    void BeginBusy(const QString& message);
    void EndBusy(const QString& message);
    void ShowStatus(const QString& text);
    int HumanSeat() const; // 0 when the table has none
    void ShowHumanStats();

    // f_main_table: the table as it is drawn
    struct TSeatControls {
        TLabel* Name = nullptr;
        TLabel* Chips = nullptr;
        TLabel* Action = nullptr;
        TLabel* Remark = nullptr; // over the cards while the seat is highlighted
        TLabel* Marker = nullptr; // of the dealer and the blinds
        TImage* Card1 = nullptr;
        TImage* Card2 = nullptr;
    };
    void CreateTableControls();
    TLabel* NewTableLabel();
    TLabel* NewSeatLabel(int seat);
    TImage* NewCardImage();
    void Resize() override;
    void PlaceTableControls();
    void PlaceSeat(int seat);
    void PlacePots();
    static void ShowText(TLabel* label, const QString& text);
    void ShowCardImage(TImage* image, const QString& name);
    void ShowCard(TImage* image, const TCard& card);
    void ShowHoleCards(int seat);
    void WMSettingChange(TMessage& message) override;
    void UpdatePlayer(int seat, bool highlight);
    void CentreOverSeat(TLabel* label, int seat);
    void ShowMarker(int seat);
    int MarkerLeft(int seat) const;
    void ShowCardsAnew();
    void RedrawAllSeats();
    void ClearActionTexts();
    void ClearTable();
    void ShowPots();

    // f_main_games: settings and the start of games
    void LoadUserSettings(const TIniFile& settings);
    void SaveUserSettings() const;
    void NameHuman();
    void StartGame(const TGameSetup& setup);
    void StartCustomGame(const TGameSetup& setup);
    void StartChallenge(const char* gameType, int players);

    // f_main_hand: the loop that plays a hand
    void EnableGameCommands(bool enable);
    void RunHandLoop();
    bool HumanMustAct() const;
    int PauseLength() const;
    void Pause(int milliseconds);
    void PlaySound(void (*play)());
    void PlayActionSound();

    // f_main_stages: how it looks and sounds
    void DrawStage();
    void DrawTourneyStatus();
    void DrawBlind(const QString& message, int seat);
    void DrawDeal();
    void DrawBettingAction();
    bool IsDealt(int boardCard) const;
    void DealBoardCard(int card);
    void DrawFlop();
    void DrawTurnOrRiver(const QString& message, int card);
    void DrawShowdown();
    void DrawResults();
    void ShowOrMuck(int seat);

    // f_main_action: the human's turn
    void CMDialogChar(TMessage& message) override;
    void DisableActionControls();
    void EnableActionControls();
    void ShowBetAmount(bool enable);
    void GiveBackBetFocus();
    void ShowRaise(const char* word, int amount);
    TPlayer& BeginHumanAction();

    // f_main_results: the results pane, the view of a hand and the log
    void AddResultLine(const QString& line);
    void AddHandResultLine(const QString& text);
    void ShowResults();
    void ShowHand(int number);
    QStringList LogLines() const;

    TPoker Poker_;
    int BusyCount_ = 0;

    TCardTable CardTable_;
    std::unique_ptr<TCardFaces> CardFaces_;
    std::map<TImage*, QString> ShownCards_;
    TSeatArray<TSeatControls> SeatControls_;
    TRangeArray<TImage*, 1, 5> BoardImages_;
    TLabel* MainPot_ = nullptr;
    TLabel* SidePots_ = nullptr;

    QString Nickname_;
    int DelayNormal_ = 0; // milliseconds
    int DelayFolded_ = 0;
    int DelayDeal_ = 0;
    bool PlaySounds_ = true;

    bool HumanFolded_ = false;
    TWinControl* BetFocus_ = nullptr; // the slider or the number field, when it had the focus last turn
    int BoardCardsShown_ = 0;

    QStringList ResultLines_;
    QStringList HandViewLines_;
};

extern TfrmMain* frmMain;
