#pragma once

#include "Dialogs.h"
#include "Edits.h"
#include "Forms.h"
#include "Menus.h"
#include "PageControls.h"
#include "Panels.h"
#include "Published.h"

// Holds every standard control, to be tried by hand. The line at the bottom tells what happened last.
class TDemoForm : public TForm {
    Q_OBJECT
    PUBLISHED(TPageControl*, pages);
    PUBLISHED(TPanel*, pnlStatus);
    PUBLISHED(TEdit*, editName);
    PUBLISHED(TMenuItem*, mnuChecked);
    PUBLISHED(TOpenDialog*, dlgOpen);
    PUBLISHED(TColorDialog*, dlgColor);

public:
    Q_INVOKABLE void AnyClick(QObject* sender);
    Q_INVOKABLE void AnyChange(QObject* sender);
    Q_INVOKABLE void MessageClick(QObject* sender);
    Q_INVOKABLE void ColorClick(QObject* sender);
    Q_INVOKABLE void OpenClick(QObject* sender);
    Q_INVOKABLE void CheckClick(QObject* sender);
    Q_INVOKABLE void QuitClick(QObject* sender);
    Q_INVOKABLE void TimerTick(QObject* sender);

private:
    void Tell(QObject* sender, const QString& what);

    int Seconds_ = 0;
};

void InitDemo(); // makes the form's text and the standard controls known
