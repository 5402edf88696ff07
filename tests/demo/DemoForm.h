#pragma once

#include "Dialogs.h"
#include "Edits.h"
#include "Forms.h"
#include "Menus.h"
#include "PageControls.h"
#include "Panels.h"

// Holds every standard control, to be tried by hand. The line at the bottom tells what happened last.
class TDemoForm : public TForm {
    Q_OBJECT
    Q_PROPERTY(TPageControl* pages MEMBER pages STORED false)
    Q_PROPERTY(TPanel* pnlStatus MEMBER pnlStatus STORED false)
    Q_PROPERTY(TEdit* editName MEMBER editName STORED false)
    Q_PROPERTY(TMenuItem* mnuChecked MEMBER mnuChecked STORED false)
    Q_PROPERTY(TOpenDialog* dlgOpen MEMBER dlgOpen STORED false)
    Q_PROPERTY(TColorDialog* dlgColor MEMBER dlgColor STORED false)

public:
    Q_INVOKABLE void AnyClick(QObject* sender);
    Q_INVOKABLE void AnyChange(QObject* sender);
    Q_INVOKABLE void MessageClick(QObject* sender);
    Q_INVOKABLE void ColorClick(QObject* sender);
    Q_INVOKABLE void OpenClick(QObject* sender);
    Q_INVOKABLE void CheckClick(QObject* sender);
    Q_INVOKABLE void QuitClick(QObject* sender);
    Q_INVOKABLE void TimerTick(QObject* sender);

    TPageControl* pages = nullptr;
    TPanel* pnlStatus = nullptr;
    TEdit* editName = nullptr;
    TMenuItem* mnuChecked = nullptr;
    TOpenDialog* dlgOpen = nullptr;
    TColorDialog* dlgColor = nullptr;

private:
    void Tell(QObject* sender, const QString& what);

    int Seconds_ = 0;
};

void InitDemo(); // makes the form's text and the standard controls known
