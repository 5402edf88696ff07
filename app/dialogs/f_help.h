#pragma once

#include "Forms.h"
#include "Htmlview.h"

// Shows the help file.
class TfrmHelp : public TForm {
    Q_OBJECT
    Q_PROPERTY(THTMLViewer* pnlHTML MEMBER pnlHTML STORED false)

public:
    Q_INVOKABLE void FormClose(QObject* sender, Forms::TCloseAction& action);
    Q_INVOKABLE void FormKeyDown(QObject* sender, int& key, Messages::TShiftState shift);

    THTMLViewer* pnlHTML = nullptr;
};

// At the section of that number, or the contents if there is none.
void ShowHelp(const QString& fileName, int context);
