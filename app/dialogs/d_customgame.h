#pragma once

#include "CustomGame.h"
#include "Forms.h"
#include "GameSettings.h"
#include "Published.h"
#include "cxGridTableView.h"
#include "cxPageControl.h"
#include "cxSpinEdit.h"

// Puts a game together: its rules, its players and the blinds of a tourney. What the user has changed stays
// in the dialog until the next time, and goes to the settings file when he starts the game.
class TdlgCustomGame : public TForm {
    Q_OBJECT
    PUBLISHED(TcxPageControl*, pageControl);
    PUBLISHED(TcxTabSheet*, tabPlayers);
    PUBLISHED(TcxTabSheet*, tabBlinds);
    PUBLISHED(TcxSpinEdit*, editSmallBlind);
    PUBLISHED(TcxSpinEdit*, editBigBlind);
    PUBLISHED(TcxGridTableView*, gridviewPlayers);
    PUBLISHED(TcxGridTableView*, gridviewBlinds);

public:
    void LoadGameSettings();
    // Raises when something that was typed can't be read, and then writes nothing. Where the file can't be
    // written, the game can be played all the same.
    void SaveGameSettings();
    TGameSetup GameSetup() const;

    Q_INVOKABLE void FormCreate(QObject* sender);
    Q_INVOKABLE void FormShow(QObject* sender);
    Q_INVOKABLE void cmdStartGameClick(QObject* sender);
    Q_INVOKABLE void cmdCancelClick(QObject*) { ModalResult = mrCancel; }
    Q_INVOKABLE void cmdGenerateBlindsClick(QObject* sender);
    Q_INVOKABLE void cmdGenerateDefaultPlayersClick(QObject* sender);

private:
    TcxCustomEdit* SettingEdit(const char* key) const;
    void TakeWhatIsTyped(); // raises when it can't be read
    void ShowSettings();
    void ShowPlayers();
    void ShowBlinds();
    void GoToPlayer(int player, TPlayerField field);
    void CompleteBlinds(); // fills in what the user has left empty in a level

    TCustomGame Game_; // as it was last read or written
};

extern TdlgCustomGame* dlgCustomGame;
