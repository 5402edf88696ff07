#pragma once

#include "Forms.h"
#include "Labels.h"
#include "Published.h"

// A developer's dialog, behind the Extra! button.
class TdlgCreateBaseStats : public TForm {
    Q_OBJECT
    PUBLISHED(TLabel*, lbStatus);

public:
    Q_INVOKABLE void cmdBaseStatsClick(QObject* sender);
    Q_INVOKABLE void cmdRankPlayersClick(QObject*) {} // nothing yet
    Q_INVOKABLE void cmdCloseClick(QObject* sender);
};

extern TdlgCreateBaseStats* dlgCreateBaseStats;
