#pragma once

#include "Forms.h"
#include "Htmlview.h"

// The player's statistics in a small window beside the table.
class TfrmInfo : public TForm {
    Q_OBJECT
    Q_PROPERTY(THTMLViewer* pnlHTML MEMBER pnlHTML STORED false)

public:
    TfrmInfo() { OpensInactive = true; }

    void ShowLines(const QStringList& lines) { pnlHTML->LoadFromLines(lines, {}); }

    Q_INVOKABLE void FormShow(QObject* sender);

    THTMLViewer* pnlHTML = nullptr;

private:
    bool Placed_ = false;
};

extern TfrmInfo* frmInfo;
