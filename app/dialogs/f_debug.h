#pragma once

#include "Forms.h"
#include "Htmlview.h"
#include "Published.h"

// Shows how every player judges his hand, for those who work on the game.
class TfrmDebug : public TForm {
    Q_OBJECT
    PUBLISHED(THTMLViewer*, pnlHTML);

public:
    TfrmDebug() { OpensInactive = true; }

    void ShowLines(const QStringList& lines) { pnlHTML->LoadFromLines(lines, {}); }
};

extern TfrmDebug* frmDebug;
