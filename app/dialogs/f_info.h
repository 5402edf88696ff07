#pragma once

#include "Forms.h"
#include "Htmlview.h"
#include "Published.h"

// The player's statistics in a small window beside the table.
class TfrmInfo : public TForm {
    Q_OBJECT
    PUBLISHED(THTMLViewer*, pnlHTML);

public:
    TfrmInfo() { OpensInactive = true; }

    void ShowLines(const QStringList& lines) { pnlHTML->LoadFromLines(lines, {}); }

    Q_INVOKABLE void FormShow(QObject* sender);

private:
    bool Placed_ = false;
};

extern TfrmInfo* frmInfo;
