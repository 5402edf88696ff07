#pragma once

#include "Buttons.h"
#include "Edits.h"
#include "Forms.h"
#include "Labels.h"
#include "PageControls.h"
#include "TrackBars.h"

// The player's name, the speed of the game and its sound.
class TdlgOptions : public TForm {
    Q_OBJECT
    Q_PROPERTY(TPageControl* pageOptions MEMBER pageOptions STORED false)
    Q_PROPERTY(TEdit* editNickName MEMBER editNickName STORED false)
    Q_PROPERTY(TLabel* lbDelayDeal MEMBER lbDelayDeal STORED false)
    Q_PROPERTY(TTrackBar* tbDelayDeal MEMBER tbDelayDeal STORED false)
    Q_PROPERTY(TLabel* lbDelayNormal MEMBER lbDelayNormal STORED false)
    Q_PROPERTY(TTrackBar* tbDelayNormal MEMBER tbDelayNormal STORED false)
    Q_PROPERTY(TLabel* lbDelayFolded MEMBER lbDelayFolded STORED false)
    Q_PROPERTY(TTrackBar* tbDelayFolded MEMBER tbDelayFolded STORED false)
    Q_PROPERTY(TCheckBox* chkPlaySounds MEMBER chkPlaySounds STORED false)

public:
    static constexpr int DelayStep = 25; // milliseconds for each position of the sliders

    Q_INVOKABLE void FormShow(QObject* sender);
    Q_INVOKABLE void tbDelayDealChange(QObject* sender);
    Q_INVOKABLE void tbDelayNormalChange(QObject* sender);
    Q_INVOKABLE void tbDelayFoldedChange(QObject* sender);
    Q_INVOKABLE void cmdSaveClick(QObject*) { ModalResult = mrOk; }
    Q_INVOKABLE void cmdCancelClick(QObject*) { ModalResult = mrCancel; }

    TPageControl* pageOptions = nullptr;
    TEdit* editNickName = nullptr;
    TLabel* lbDelayDeal = nullptr;
    TTrackBar* tbDelayDeal = nullptr;
    TLabel* lbDelayNormal = nullptr;
    TTrackBar* tbDelayNormal = nullptr;
    TLabel* lbDelayFolded = nullptr;
    TTrackBar* tbDelayFolded = nullptr;
    TCheckBox* chkPlaySounds = nullptr;
};

extern TdlgOptions* dlgOptions;
