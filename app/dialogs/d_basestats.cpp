#include "d_basestats.h"

TdlgCreateBaseStats* dlgCreateBaseStats = nullptr;

void TdlgCreateBaseStats::cmdBaseStatsClick(QObject*) {
    lbStatus->SetText("Finished!");
    Repaint();
}

void TdlgCreateBaseStats::cmdCloseClick(QObject*) {
    ModalResult = mrOk;
}
