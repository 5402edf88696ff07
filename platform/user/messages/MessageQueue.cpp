#include "MessageQueue.h"

#include "Clock.h"
#include "Desktop.h"
#include "InputQueue.h"
#include "Objects.h"
#include "WindowNode.h"
#include "WindowPainting.h"

#include <algorithm>
#include <climits>
#include <deque>

namespace {

struct TQueue {
    std::deque<TQueuedMessage> Posted;
    std::function<void()> ExceptionHandler;
    bool Quit = false;
};

TQueue& Queue() {
    static TQueue queue;
    return queue;
}

bool NextPosted(const TMessageFilter& filter, bool remove, TQueuedMessage& message) {
    auto& posted = Queue().Posted;
    for (auto i = posted.begin(); i != posted.end();) {
        if (i->Window != NoWindow && !IsWindow(i->Window)) {
            i = posted.erase(i);
            continue;
        }
        if (filter.Fits(i->Window, i->Message.Msg)) {
            if (remove) {
                message = std::move(*i);
                posted.erase(i);
            } else {
                message = *i;
            }
            return true;
        }
        ++i;
    }
    return false;
}

bool NextPaint(const TMessageFilter& filter, TQueuedMessage& message) {
    const HWND window = NextWindowToPaint();
    if (window == NoWindow || !filter.Fits(window, WM_PAINT))
        return false;
    message = {window, {}};
    message.Message.Msg = WM_PAINT;
    return true;
}

using TTimers = std::vector<TDueTimer>;

bool NextTimer(const TMessageFilter& filter, bool remove, const TTimers& except, TQueuedMessage& message) {
    const auto timer = FindDueTimer([&](const TDueTimer& t) {
        return filter.Fits(t.Window, WM_TIMER) && std::find(except.begin(), except.end(), t) == except.end();
    });
    if (!timer)
        return false;
    if (remove)
        RestartDueTimer(*timer);
    message = {timer->Window, {}};
    message.Message.Msg = WM_TIMER;
    message.Message.Value = timer->Id;
    return true;
}

bool NextMessage(const TMessageFilter& filter, bool remove, const TTimers& exceptTimers,
                 TQueuedMessage& message) {
    if (!NextPosted(filter, remove, message)) {
        Desktop().WaitForInput(0);
        if (!NextInput(filter, remove, message) && !NextPaint(filter, message) &&
            !NextTimer(filter, remove, exceptTimers, message))
            return false;
    }
    if (remove && HooksDiscard(THookPoint::FromQueue, message.Window, message.Message))
        message.Message.Msg = WM_NULL;
    return true;
}

// Sleeps until the desktop may have something, a timer is due or the time has come.
void Sleep(std::optional<qint64> until) {
    PresentWindows();
    if (const auto due = NextTimerDue())
        until = std::min(until.value_or(*due), *due);
    const qint64 now = Clock().Milliseconds();
    if (!until)
        Desktop().WaitForInput(-1);
    else if (*until > now)
        Desktop().WaitForInput(int(std::min<qint64>(*until - now, INT_MAX)));
}

void Deliver(TQueuedMessage& queued) {
    TMessage& message = queued.Message;
    if (message.Msg == WM_NULL)
        return;
    if (message.Msg == WM_PAINT)
        PaintWaitingWindows(queued.Window);
    else if (message.Msg == WM_TIMER && RunTick({queued.Window, int(message.Value)}))
        return;
    else if (!DeliverInput(queued.Window, message))
        SendMessage(queued.Window, message);
}

} // namespace

void PostMessage(HWND window, TMessage message) {
    if (window == NoWindow || IsWindow(window))
        Queue().Posted.push_back({window, std::move(message)});
}

void PostMessage(HWND window, int msg, qint64 value, QObject* object) {
    TMessage message;
    message.Msg = msg;
    message.Value = value;
    message.Object = object;
    PostMessage(window, std::move(message));
}

qintptr SendMessage(HWND window, TMessage& message) {
    const TWindow* target = FindWindow(window);
    if (!target)
        return 0;
    if (HooksDiscard(THookPoint::BeforeWindow, window, message))
        return message.Result;
    target = FindWindow(window); // a hook may have destroyed it
    if (!target)
        return 0;
    target->Handler->WndProc(message);
    return message.Result;
}

qintptr SendMessage(HWND window, int msg) {
    TMessage message;
    message.Msg = msg;
    return SendMessage(window, message);
}

bool GetMessage(TQueuedMessage& message) {
    while (!Queue().Quit) {
        if (NextMessage({}, true, {}, message))
            return true;
        Sleep(std::nullopt);
    }
    return false;
}

bool PeekMessage(TQueuedMessage& message, HWND window, int first, int last, bool remove) {
    return NextMessage({window, first, last}, remove, {}, message);
}

void WaitMessage(int milliseconds) {
    std::optional<qint64> end;
    if (milliseconds >= 0)
        end = Clock().Milliseconds() + milliseconds;
    TQueuedMessage message;
    while (!PeekMessage(message, NoWindow, 0, 0, false) && (!end || Clock().Milliseconds() < *end))
        Sleep(end);
}

void DispatchMessage(TQueuedMessage& message) {
    const TReleaseScope released;
    const TContextScope contexts;
    try {
        Deliver(message);
    } catch (const std::exception&) {
        HandleCurrentException();
    }
    PresentWindows();
}

void DispatchWaitingMessages() {
    TTimers ticked;
    TQueuedMessage message;
    while (NextMessage({}, true, ticked, message)) {
        if (message.Message.Msg == WM_TIMER)
            ticked.push_back({message.Window, int(message.Message.Value)});
        DispatchMessage(message);
    }
    PresentWindows(); // what was drawn since the last message
}

void SetExceptionHandler(std::function<void()> handler) {
    Queue().ExceptionHandler = std::move(handler);
}

void HandleCurrentException() {
    if (!Queue().ExceptionHandler)
        throw;
    const auto handler = Queue().ExceptionHandler;
    handler();
}

void PostQuit() {
    Queue().Quit = true;
}

bool QuitPosted() {
    return Queue().Quit;
}

void ResetQuit() {
    Queue().Quit = false;
}
