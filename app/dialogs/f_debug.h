#pragma once

#include "Forms.h"
#include "Htmlview.h"

// What every player reckons, for those who work on the game.
class TfrmDebug : public TForm {
    Q_OBJECT
    Q_PROPERTY(THTMLViewer* pnlHTML MEMBER pnlHTML STORED false)

public:
    TfrmDebug() { OpensInactive = true; }

    void ShowLines(const QStringList& lines) { pnlHTML->LoadFromLines(lines, {}); }

    THTMLViewer* pnlHTML = nullptr;
};

extern TfrmDebug* frmDebug;
