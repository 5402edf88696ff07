#include "Application.h"

#include "Actions.h"
#include "Desktop.h"
#include "FormNotices.h"
#include "Guards.h"
#include "Input.h"
#include "Program.h"
#include "Screen.h"

namespace {

struct TGlobals {
    Owned<TScreen> Screen; // outlives the forms, which the application owns
    Owned<TApplication> Application;
    bool Ending = false; // while Terminate lets forms save their input
};

TGlobals& Globals() {
    static TGlobals globals;
    return globals;
}

void HandleErrorOfMessage() {
    try {
        throw;
    } catch (const Exception& error) {
        Application().HandleException(error);
    } catch (const std::exception& error) {
        Application().HandleException(Exception(QString::fromUtf8(error.what())));
    }
}

} // namespace

TApplication& Application() {
    return *Globals().Application;
}

TScreen& Screen() {
    return *Globals().Screen;
}

void InitVcl() {
    Globals().Screen = NewOwned<TScreen>(nullptr);
    Globals().Application = NewOwned<TApplication>(nullptr);
    SetExceptionHandler(HandleErrorOfMessage);
}

void DoneVcl() {
    Free(Globals().Application.get()); // forms still call Application() while they are freed
    Globals().Application.release();
    Globals().Screen.reset();
    SetExceptionHandler({});
}

// Forms

void TApplication::Destroy() {
    Hints_.Close();
    TComponent::Destroy();
}

void TApplication::AddForm(TForm* form) {
    if (!MainForm_)
        MainForm_ = form;
}

void TApplication::Notification(TComponent* component, TOperation operation) {
    TComponent::Notification(component, operation);
    if (operation == TOperation::Remove && component == MainForm_)
        MainForm_ = nullptr;
}

void TApplication::SetTitle(const QString& title) {
    Title_ = title;
}

// Messages

void TApplication::Run() {
    if (MainForm_)
        MainForm_->Show();
    while (!Terminated())
        HandleMessage();
}

// A form that can't save is shown, so that the user sees what its message is about.
void SaveInputOfForms() {
    const auto& all = Screen().Forms();
    const std::vector<QPointer<TForm>> forms(all.begin(), all.end());
    for (const auto& form : forms) {
        if (!form || form->Parent() || !form->Visible() || form->Modal())
            continue;
        try {
            form->Perform(CM_FORMCLOSING);
        } catch (...) {
            if (form)
                SetActiveWindow(form->Handle());
            throw;
        }
    }
}

// When a form can't save its input, the user sees the error and the program goes on. But if the handler of
// that error calls Terminate again, the program ends.
void TApplication::Terminate() {
    if (!Globals().Ending) {
        const TcxHeldValue<bool> ending(this, Globals().Ending, true);
        try {
            SaveInputOfForms();
        } catch (const std::exception&) {
            return HandleCurrentException();
        }
    }
    PostQuit();
}

bool TApplication::Terminated() const {
    return QuitPosted();
}

void TApplication::HandleMessage() {
    TQueuedMessage message;
    if (!PeekMessage(message, NoWindow, 0, 0, /*remove*/ true)) {
        DespiteErrors(UpdateActions);
        DespiteErrors([this] { OnIdle(this); });
        if (!GetMessage(message))
            return;
    }
    DispatchMessage(message);
}

void TApplication::ProcessMessages() {
    DispatchWaitingMessages();
}

// Errors and other news for the user

void TApplication::HandleException(const Exception& error) {
    if (dynamic_cast<const EAbort*>(&error))
        return;
    if (OnException)
        OnException(this, error);
    else
        MessageBox(error.Message(), Title_, MB_OK | MB_ICONERROR);
}

int TApplication::MessageBox(const QString& text, const QString& caption, quint32 flags) {
    return Desktop().MessageBox(text, caption, flags);
}

void ShowMessage(const QString& text) {
    Application().MessageBox(text, Application().Title());
}

// Help

int TApplication::HelpCommand(int command, int data) {
    static constexpr int Finder = 11;
    if (HelpService)
        HelpService(HelpFile, command == Finder ? -1 : data);
    else
        MessageBox(QStringLiteral("There is no help."), Title_, MB_OK | MB_ICONINFORMATION);
    return 1;
}

void TApplication::HelpFor(const TControl* control) {
    static constexpr int Context = 1;
    while (control && control->HelpContext == 0)
        control = control->Parent();
    if (control)
        HelpCommand(Context, control->HelpContext);
}
