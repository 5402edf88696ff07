#pragma once

#include "Forms.h"
#include "Labels.h"

// A developer's dialog, behind the Extra! button.
class TdlgCreateBaseStats : public TForm {
    Q_OBJECT
    Q_PROPERTY(TLabel* lbStatus MEMBER lbStatus STORED false)

public:
    Q_INVOKABLE void cmdBaseStatsClick(QObject* sender);
    Q_INVOKABLE void cmdRankPlayersClick(QObject*) {} // nothing yet
    Q_INVOKABLE void cmdCloseClick(QObject* sender);

    TLabel* lbStatus = nullptr;
};

extern TdlgCreateBaseStats* dlgCreateBaseStats;
