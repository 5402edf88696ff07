#include "Application.h"
#include "FormNotices.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Screen.h"

namespace {

// Windows that the user is kept from for a while.
class TDisabledWindows {
public:
    TDisabledWindows() = default;
    ~TDisabledWindows() { Enable(); }
    TDisabledWindows(const TDisabledWindows&) = delete;
    TDisabledWindows& operator=(const TDisabledWindows&) = delete;

    void DisableAllBut(HWND one) {
        EnableWindow(one, true); // another dialog may keep the user from it
        for (const HWND window : ChildWindows(NoWindow))
            if (window != one && IsWindowEnabled(window) && IsWindowVisible(window)) {
                Windows_.push_back(window);
                EnableWindow(window, false);
            }
    }
    void Enable() {
        for (const HWND window : std::exchange(Windows_, {}))
            EnableWindow(window, true);
    }

private:
    std::vector<HWND> Windows_;
};

} // namespace

int TForm::ShowModal() {
    if (Visible() || !Enabled())
        throw EInvalidOperation(QStringLiteral("Cannot make a visible window modal"));
    const HWND previous = LastActiveWindow();
    const TCursor waiting = Screen().Cursor();
    const DestroyGuard guard(this);
    Modal_ = true;
    ModalResult = mrNone;
    TDisabledWindows others;
    // However this ends: the window of before must be enabled again when this one hides, to become active.
    const auto end = [&] {
        others.Enable();
        if (!guard.Fired())
            DespiteErrors([this] { Hide(); });
        if (!guard.Fired())
            Modal_ = false;
        SetActiveWindow(previous);
        Screen().SetCursor(waiting);
    };
    int result = mrCancel;
    try {
        SetOwner(Handle(), previous);   // it may have been shown before, in front of another window
        others.DisableAllBut(Handle()); // who is pressed hears that it isn't any more
        Screen().SetCursor(crDefault);  // it is the user's turn
        if (!guard.Fired())
            Show();
        while (!guard.Fired() && ModalResult == mrNone) {
            if (HandleAllocated() && Visible()) // else its window went with its owner's, or a handler hid it
                Application().HandleMessage();
            if (guard.Fired())
                break;
            if (Application().Terminated() || !HandleAllocated())
                ModalResult = mrCancel;
            else if (ModalResult != mrNone)
                CloseModal();
            else if (!Visible())
                ModalResult = mrCancel; // nobody can answer it
        }
        if (!guard.Fired())
            result = ModalResult;
    } catch (...) {
        end();
        throw;
    }
    end();
    return result;
}

void TForm::CloseModal() {
    const DestroyGuard guard(this);
    try {
        TCloseAction action = caNone;
        if (CloseQuery() && !guard.Fired()) {
            if (ModalResult != mrCancel) // then nothing is saved
                Perform(CM_FORMCLOSING);
            if (guard.Fired())
                return;
            action = caHide;
            DoClose(action);
        }
        if (guard.Fired())
            return;
        if (action == caNone)
            ModalResult = mrNone;
        else if (action == caFree)
            Release();
    } catch (...) {
        if (!guard.Fired())
            ModalResult = mrNone;
        HandleCurrentException();
    }
}
