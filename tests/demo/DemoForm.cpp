#include "DemoForm.h"

#include "Application.h"
#include "Resources.h"
#include "StandardControls.h"

void TDemoForm::Tell(QObject* sender, const QString& what) {
    pnlStatus->SetText(qobject_cast<TComponent*>(sender)->Name() + ' ' + what);
}

void TDemoForm::AnyClick(QObject* sender) {
    Tell(sender, "clicked");
}

void TDemoForm::AnyChange(QObject* sender) {
    Tell(sender, "changed");
}

void TDemoForm::MessageClick(QObject* sender) {
    const int answer =
        Application().MessageBox("Do timers tick on meanwhile?", "Message", MB_YESNOCANCEL | MB_ICONQUESTION);
    Tell(sender, QString("answered %1").arg(answer));
}

void TDemoForm::ColorClick(QObject*) {
    if (dlgColor->Execute())
        pnlStatus->SetColor(dlgColor->Color);
}

void TDemoForm::OpenClick(QObject* sender) {
    if (dlgOpen->Execute())
        Tell(sender, dlgOpen->FileName);
}

void TDemoForm::CheckClick(QObject*) {
    mnuChecked->SetChecked(!mnuChecked->Checked());
    SetBiDiMode(mnuChecked->Checked() ? bdRightToLeft : bdLeftToRight);
}

void TDemoForm::QuitClick(QObject*) {
    Close();
}

void TDemoForm::TimerTick(QObject*) {
    SetText(QString("All standard controls, for %1 s").arg(++Seconds_));
}

void InitDemo() {
    InitResources();
    Q_INIT_RESOURCE(demo);
    RegisterStandardControls();
}
