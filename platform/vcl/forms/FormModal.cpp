#include "Application.h"
#include "FormNotices.h"
#include "Guards.h"
#include "Input.h"
#include "MessageQueue.h"
#include "Screen.h"

namespace {

// Enables one window only, as long as a dialog is shown there.
class TEnabledWindow {
public:
    TEnabledWindow() = default;
    ~TEnabledWindow() { PutBack(); }
    TEnabledWindow(const TEnabledWindow&) = delete;
    TEnabledWindow& operator=(const TEnabledWindow&) = delete;

    void EnableOnly(HWND one) {
        Enable(one, true); // another dialog may have disabled it
        for (const HWND window : ChildWindows(NoWindow))
            if (window != one && IsWindowVisible(window))
                Enable(window, false);
    }
    void PutBack() {
        for (const auto& [window, wasEnabled] : std::exchange(Changed_, {}))
            EnableWindow(window, wasEnabled);
    }

private:
    void Enable(HWND window, bool enable) {
        if (IsWindowEnabled(window) == enable)
            return;
        Changed_.emplace_back(window, !enable);
        EnableWindow(window, enable);
    }

    std::vector<std::pair<HWND, bool>> Changed_;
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
    TEnabledWindow enabled;
    // The previous window must be enabled before this one hides, so that it becomes active.
    const auto end = [&] {
        enabled.PutBack();
        if (!guard.Fired())
            DespiteErrors([this] { Hide(); });
        if (!guard.Fired())
            Modal_ = false;
        SetActiveWindow(previous);
        Screen().SetCursor(waiting);
    };
    int result = mrCancel;
    const auto run = [&] {
        SetOwner(Handle(), previous);  // it may have been shown before, in front of another window
        enabled.EnableOnly(Handle());  // a pressed control gets WM_CANCELMODE
        Screen().SetCursor(crDefault); // the dialog waits for the user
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
    };
    InAnyCase(run, end);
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
