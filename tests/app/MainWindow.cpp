#include "MainWindow.h"

#include "Application.h"
#include "FileNames.h"
#include "Program.h"
#include "Screen.h"
#include "StRandom.h"
#include "Startup.h"

void TMainWindowTest::Open(const QByteArray& settings, const QStringList& arguments) {
    InitCardTable(Table);
    SetProgram(FileName("tovrin"), arguments);
    if (!settings.isEmpty())
        WriteWholeFile(FileName("tovrin.dat"), settings);
    CreateForms();
    ReseedCardRandom(1); // the game took its cards from the clock
    SetRuntimeRandomSeed(0);
    frmMain->Show();
    desktop.Process();
}

void TMainWindowTest::CloseForms() {
    std::vector<TForm*> forms = Screen().Forms();
    std::erase_if(forms, [](const TForm* form) { return form->Owner() != &Application(); }); // go with others
    for (TForm* form : forms)
        Free(form);
    SetProgram({}, {});
}

void TMainWindowTest::Click(const char* name) {
    const auto* control = Find<TControl>(name);
    const TPoint middle = control->ClientToScreen({control->Width() / 2, control->Height() / 2});
    desktop.Click(frmMain->Handle(), middle - frmMain->ClientOrigin());
}

// The topmost one.
template <class T>
static T* ControlAt(TWinControl* panel, int x, int y) {
    for (int i = panel->ControlCount() - 1; i >= 0; --i) {
        auto* control = qobject_cast<T*>(panel->Controls(i));
        if (control && control->Visible() && control->Left() == x && control->Top() == y)
            return control;
    }
    return nullptr;
}

QString TMainWindowTest::TextAt(int x, int y) const {
    const auto* label = ControlAt<TLabel>(Find<TPanel>("pnlTable"), x, y);
    return label ? label->Caption() : QString();
}

QImage TMainWindowTest::CardAt(int x, int y) const {
    const auto* image = ControlAt<TImage>(Find<TPanel>("pnlTable"), x, y);
    return image ? image->Picture()->Bitmap()->Image() : QImage();
}
