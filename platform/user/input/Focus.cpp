#include "Focus.h"

#include "Input.h"
#include "InputQueue.h"
#include "MessageQueue.h"
#include "WindowNode.h"

#include <algorithm>

namespace {

struct TFocus {
    HWND Focus = NoWindow;
    HWND Active = NoWindow;
    bool ProgramActive = true;
    std::vector<HWND> Order; // the top-level windows that have been active, the last one at the end
};

TFocus& FocusState() {
    static TFocus state;
    return state;
}

bool CanHaveFocus(HWND window) {
    const TWindow* found = FindWindow(window);
    return found && !found->Destroying && ShownWithParents(*found) && EnabledWithParents(*found);
}

bool CanBeActive(HWND window) { // SetParent() may have made it a child since it was active
    return CanHaveFocus(window) && GetParent(window) == NoWindow;
}

// Sends messages one after the other, also when their handlers raise. The first error comes at the end.
class TNews {
public:
    void Tell(HWND window, TMessage message) {
        Do([&] { SendMessage(window, message); });
    }
    template <class TAct>
    void Do(TAct act) {
        try {
            act();
        } catch (...) {
            if (!Error_)
                Error_ = std::current_exception();
        }
    }
    void End() const {
        if (Error_)
            std::rethrow_exception(Error_);
    }
    void Report() const {
        DespiteErrors([this] { End(); });
    }

private:
    std::exception_ptr Error_;
};

void MoveFocus(HWND window, TFocusReason reason = TFocusReason::Program) {
    const HWND old = FocusState().Focus;
    if (old == window)
        return;
    FocusState().Focus = window;
    TNews news;
    if (old != NoWindow)
        news.Tell(old, {.Msg = WM_KILLFOCUS, .Other = window});
    if (window != NoWindow && FocusState().Focus == window) // no handler has moved it on
        news.Tell(window, {.Msg = WM_SETFOCUS, .Other = old, .Reason = reason});
    news.End();
}

void TellProgramActive(bool active) {
    FocusState().ProgramActive = active;
    for (const HWND window : ChildWindows(NoWindow))
        SendMessage(window, {.Msg = WM_ACTIVATEAPP, .Flag = active});
}

// `focus` is the window that gets the focus; none: one that the handlers of `topLevel` choose, or `topLevel`
// itself. Errors of handlers are reported here: they don't stop a caller that shows, hides or frees a window.
void MoveActivation(HWND topLevel, HWND focus, TFocusReason reason = TFocusReason::Program) {
    const HWND old = FocusState().Active;
    if (old == topLevel)
        return;
    FocusState().Active = topLevel;
    TNews news;
    if (const HWND loser = std::exchange(FocusState().Focus, NoWindow))
        news.Tell(loser, {.Msg = WM_KILLFOCUS, .Other = focus != NoWindow ? focus : topLevel});
    if (old != NoWindow) {
        news.Tell(old, {.Msg = WM_NCACTIVATE, .Flag = false, .Other = topLevel});
        news.Tell(old, {.Msg = WM_ACTIVATE, .Flag = false, .Other = topLevel});
    }
    TWindow* window = FindWindow(topLevel);
    if (!window || FocusState().Active != topLevel)
        return news.Report();
    std::erase(FocusState().Order, topLevel);
    FocusState().Order.push_back(topLevel);
    RaiseTopLevel(*window);
    Desktop().ActivateWindow(topLevel);
    news.Tell(topLevel, {.Msg = WM_NCACTIVATE, .Flag = true, .Other = old});
    news.Tell(topLevel, {.Msg = WM_ACTIVATE, .Flag = true, .Other = old});
    if (FocusState().Active == topLevel && FocusState().Focus == NoWindow)
        news.Do([&] { MoveFocus(CanHaveFocus(focus) ? focus : topLevel, reason); });
    news.Report();
}

// The window to activate when this one no longer can be active: its owner, else the one that was active last.
HWND Successor(HWND topLevel) {
    if (const HWND owner = TopLevelWindow(GetOwner(topLevel)); CanHaveFocus(owner))
        return owner;
    const auto& order = FocusState().Order;
    const auto found =
        std::find_if(order.rbegin(), order.rend(), [=](HWND w) { return w != topLevel && CanBeActive(w); });
    return found == order.rend() ? NoWindow : *found;
}

bool IsInside(HWND outer, HWND window) {
    return window != NoWindow && (window == outer || IsChild(outer, window));
}

} // namespace

void SetFocus(HWND window, TFocusReason reason) {
    if (window != FocusState().Focus)
        FinishComposing();
    if (window == NoWindow) {
        MoveFocus(NoWindow);
        return;
    }
    if (!FocusState().ProgramActive || !CanHaveFocus(window))
        return;
    MoveActivation(TopLevelWindow(window), window, reason);
    if (FocusState().Active == TopLevelWindow(window) && CanHaveFocus(window)) // handlers may change that
        MoveFocus(window, reason);
}

HWND GetFocus() {
    return FocusState().Focus;
}

void SetActiveWindow(HWND topLevel) {
    if (topLevel != FocusState().Active)
        FinishComposing();
    if (!CanBeActive(topLevel))
        return;
    if (FocusState().ProgramActive) {
        if (FocusState().Active != topLevel)
            ForgetActivations();
        MoveActivation(topLevel, NoWindow);
    } else { // it becomes active when the user comes back to the program
        std::erase(FocusState().Order, topLevel);
        FocusState().Order.push_back(topLevel);
    }
}

HWND GetActiveWindow() {
    return FocusState().Active;
}

HWND LastActiveWindow() {
    return FocusState().Active != NoWindow ? FocusState().Active : Successor(NoWindow);
}

bool ApplicationActive() {
    return FocusState().ProgramActive;
}

// Errors of handlers are reported here: the window is hidden, disabled, moved or freed all the same.
void WindowUnavailable(HWND window) {
    if (IsInside(window, FocusState().Focus))
        FinishComposing();
    if (IsInside(window, GetCapture()))
        DespiteErrors(CancelCapture);
    const HWND active = FocusState().Active;
    if (active == window && !IsWindowVisible(window))
        MoveActivation(Successor(window), NoWindow);
    else if (IsInside(window, FocusState().Focus) && active != window)
        DespiteErrors([=] { MoveFocus(CanHaveFocus(active) ? active : NoWindow); });
}

void ForgetWindow(HWND window) {
    TFocus& state = FocusState();
    std::erase(state.Order, window);
    if (state.Focus == window)
        state.Focus = NoWindow;
    if (state.Active == window)
        state.Active = NoWindow;
    ForgetMouseWindow(window);
    DestroyCaret(window);
}

void ResetFocus() {
    FocusState().ProgramActive = true;
}

void ActivatedByDesktop(HWND topLevel) {
    FinishComposing();
    if (topLevel == NoWindow) {
        if (!FocusState().ProgramActive)
            return;
        FocusState().ProgramActive = false; // first, as handlers may open a dialog now
        DespiteErrors(CancelCapture);
        DespiteErrors([] { MoveActivation(NoWindow, NoWindow); });
        if (!FocusState().ProgramActive) // unless the user has come back to that dialog
            TellProgramActive(false);
        return;
    }
    if (!FocusState().ProgramActive)
        TellProgramActive(true);
    if (CanBeActive(topLevel)) {
        MoveActivation(topLevel, NoWindow);
        return;
    }
    // A dialog has disabled the window that the user wants.
    if (FocusState().Active == NoWindow)
        MoveActivation(Successor(topLevel), NoWindow);
    else
        Desktop().ActivateWindow(FocusState().Active);
}
