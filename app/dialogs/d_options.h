#pragma once

#include "Buttons.h"
#include "Edits.h"
#include "Forms.h"
#include "Labels.h"
#include "PageControls.h"
#include "Published.h"
#include "TrackBars.h"

// The player's name, the speed of the game and its sound.
class TdlgOptions : public TForm {
    Q_OBJECT
    PUBLISHED(TPageControl*, pageOptions);
    PUBLISHED(TEdit*, editNickName);
    PUBLISHED(TLabel*, lbDelayDeal);
    PUBLISHED(TTrackBar*, tbDelayDeal);
    PUBLISHED(TLabel*, lbDelayNormal);
    PUBLISHED(TTrackBar*, tbDelayNormal);
    PUBLISHED(TLabel*, lbDelayFolded);
    PUBLISHED(TTrackBar*, tbDelayFolded);
    PUBLISHED(TCheckBox*, chkPlaySounds);

public:
    static constexpr int DelayStep = 25; // milliseconds for each position of the sliders

    Q_INVOKABLE void FormShow(QObject* sender);
    Q_INVOKABLE void tbDelayDealChange(QObject* sender);
    Q_INVOKABLE void tbDelayNormalChange(QObject* sender);
    Q_INVOKABLE void tbDelayFoldedChange(QObject* sender);
    Q_INVOKABLE void cmdSaveClick(QObject*) { ModalResult = mrOk; }
    Q_INVOKABLE void cmdCancelClick(QObject*) { ModalResult = mrCancel; }
};

extern TdlgOptions* dlgOptions;
