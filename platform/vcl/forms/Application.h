#pragma once

#include "ClassOf.h"
#include "Forms.h"
#include "Hints.h"
#include "MessageQueue.h"

#include <functional>

using TExceptionEvent = TEvent<QObject*, const Exception&>;

// The program: its forms, its message loop and what becomes of errors.
class TApplication : public TComponent {
    Q_OBJECT

public:
    // The first form made is the main form; it is shown by Run, and closing it ends the program.
    template <class T>
    T* CreateForm(T*& reference) {
        reference = nullptr;
        T* form = ::New<T>(this);
        reference = form;
        AddForm(form);
        return form;
    }
    TForm* MainForm() const { return MainForm_; }

    const QString& Title() const { return Title_; }
    void SetTitle(const QString& title);
    QString HelpFile;
    int HelpCommand(int command, int data); // 11, 0: the contents; 1, n: the section of that number
    void HelpFor(const TControl* control);  // the help context of it or its nearest parent that has one
    // Opens the help file at a section; -1 is its contents.
    std::function<void(const QString& file, int context)> HelpService;

    void Run();
    void Terminate();
    bool Terminated() const;
    void HandleMessage();   // one, waiting for it if there is none
    void ProcessMessages(); // all that waits

    void HandleException(const Exception& error);
    int MessageBox(const QString& text, const QString& caption, quint32 flags = 0);

    TColor HintColor = clInfoBk;
    ClassOf<THintWindow> HintWindowClass = ClassOf<THintWindow>::Of();
    THints& Hints() { return Hints_; }

    TExceptionEvent OnException;
    TNotifyEvent OnActivate;
    TNotifyEvent OnDeactivate;
    TNotifyEvent OnIdle;

protected:
    void Destroy() override;
    void Notification(TComponent* component, TOperation operation) override;

private:
    void AddForm(TForm* form);

    THints Hints_;
    TForm* MainForm_ = nullptr;
    QString Title_;
};

TApplication& Application();

// Makes the application and the screen, and ends them; the program's first and last step.
void InitVcl();
void DoneVcl();

void ShowMessage(const QString& text);
