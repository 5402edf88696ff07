#include "d_options.h"

TdlgOptions* dlgOptions = nullptr;

void TdlgOptions::FormShow(QObject*) {
    pageOptions->SetActivePageIndex(0);
    SetActiveControl(editNickName);
    editNickName->SelectAll(); // also when the field has kept the focus from last time
}

static void ShowDelay(TLabel* label, const QString& name, const TTrackBar* trackBar) {
    label->SetText(QStringLiteral("%1 = %2ms").arg(name).arg(trackBar->Position() * TdlgOptions::DelayStep));
}

void TdlgOptions::tbDelayDealChange(QObject*) {
    ShowDelay(lbDelayDeal, "Dealing Delay", tbDelayDeal);
}

void TdlgOptions::tbDelayNormalChange(QObject*) {
    ShowDelay(lbDelayNormal, "Normal Delay", tbDelayNormal);
}

void TdlgOptions::tbDelayFoldedChange(QObject*) {
    ShowDelay(lbDelayFolded, "Folded Delay", tbDelayFolded);
}
