#include "Composing.h"

#include "Desktop.h"
#include "Input.h"
#include "InputQueue.h"
#include "InputState.h"
#include "WindowTree.h"

#include <QScopeGuard>

namespace {

struct TComposing {
    QString Text;        // as the input method has it, which the windows may not have seen yet
    QString Typed;       // the text that the input method has finished last
    QString Taken;       // what EndComposing() has finished: the input method may report it again
    int Delivering = -1; // MessagesInWork() while a window is told of it; -1: none is
    bool Shown = false;  // whether the window with the focus shows it
};

TComposing& State() {
    static TComposing state;
    return state;
}

} // namespace

void QueueComposedText(const TComposedText& news) {
    TComposing& state = State();
    const bool isNew = !news.Typed.isEmpty() && news.Typed != state.Taken;
    if (!news.Typed.isEmpty() || !news.Text.isEmpty())
        state.Taken.clear();
    state.Text = news.Text;
    if (isNew || news.Replaced > 0)
        QueueForFocus({.Msg = WM_IME_COMPOSITION});
    if (news.Replaced > 0)
        QueueForFocus({.Msg = WM_IME_SELECT, .Delta = news.Replaced, .Value = news.Start});
    if (isNew)
        QueueForFocus({.Msg = WM_CHAR, .Text = state.Typed = news.Typed});
    else if (news.Replaced > 0)
        QueueForFocus({.Msg = WM_CHAR, .Text = CharOf(VK_BACK)});
    QueueForFocus({.Msg = WM_IME_COMPOSITION, .Delta = news.Marked, .Text = news.Text, .Value = news.Caret});
}

void EndComposing() {
    TComposing& state = State();
    const QString composed = state.Text;
    if (composed.isEmpty())
        return;
    state.Typed.clear();
    Desktop().FinishComposing();
    if (state.Typed.isEmpty())
        QueueComposedText({.Typed = composed});
    state.Taken = state.Typed;
}

// Does nothing while a window is told of composed text: it may open an edit, where composing goes on.
bool FinishComposing() {
    if (State().Delivering == MessagesInWork())
        return false;
    EndComposing();
    std::vector<TMessage> waiting = TakeComposed();
    const HWND window = GetFocus();
    for (TMessage& message : waiting)
        DeliverComposed(window, message);
    return !waiting.empty();
}

void LeaveComposing() {
    if (State().Shown)
        FinishComposing();
    else
        EndComposing();
}

void DeliverComposed(HWND window, TMessage& message) {
    const int outer = std::exchange(State().Delivering, MessagesInWork());
    const auto end = qScopeGuard([=] { State().Delivering = outer; });
    if (message.Msg == WM_CHAR)
        return TypeText(window, message.Text);
    if (message.Msg == WM_IME_COMPOSITION)
        State().Shown = !message.Text.isEmpty();
    SendMessage(window, message);
    if (IsChild(window, GetFocus()))
        SendMessage(GetFocus(), message);
}

void ResetComposing() {
    State() = {};
}
