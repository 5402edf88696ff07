#include "Application.h"
#include "FormNotices.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Screen.h"

namespace {

// The windows that are disabled while a dialog is shown.
class TDisabledWindows {
public:
    TDisabledWindows() = default;
    ~TDisabledWindows() { Enable(); }
    TDisabledWindows(const TDisabledWindows&) = delete;
    TDisabledWindows& operator=(const TDisabledWindows&) = delete;

    void DisableAllBut(HWND one) {
        EnableWindow(one, true); // another dialog may have disabled it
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
    // In any case: the previous window must be enabled before this one hides, so that it becomes active.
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
        others.DisableAllBut(Handle()); // a pressed control gets WM_CANCELMODE
        Screen().SetCursor(crDefault);  // the dialog waits for the user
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
                ModalResult = mrCancel; // the user can't answer a hidden dialog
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
            if (ModalResult != mrCancel) // Cancel saves nothing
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
