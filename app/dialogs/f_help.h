#pragma once

#include "Forms.h"
#include "Htmlview.h"
#include "Published.h"

// Shows the help file.
class TfrmHelp : public TForm {
    Q_OBJECT
    PUBLISHED(THTMLViewer*, pnlHTML);

public:
    Q_INVOKABLE void FormClose(QObject* sender, Forms::TCloseAction& action);
    Q_INVOKABLE void FormKeyDown(QObject* sender, int& key, Messages::TShiftState shift);
};

// Shows the section of the help file with that number, or the contents if there is none.
void ShowHelp(const QString& fileName, int context);
