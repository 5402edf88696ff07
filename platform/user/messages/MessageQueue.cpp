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

// In a round each timer ticks once and each top-level window paints once, so that neither keeps the other, or
// the end of the round, from coming.
struct TRound {
    std::vector<TDueTimer> Ticked;
    std::vector<HWND> Painted;

    bool Begun() const { return !Ticked.empty() || !Painted.empty(); }
};

struct TQueue {
    TRound Round; // of all loops that call GetMessage or PeekMessage
    std::deque<TQueuedMessage> Posted;
    std::function<void()> ExceptionHandler;
    bool Quit = false;
    int InWork = 0;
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

bool NextPaint(const TMessageFilter& filter, bool remove, TRound& round, TQueuedMessage& message) {
    const HWND window = NextWindowToPaint([&](HWND w) {
        return filter.Fits(w, WM_PAINT) && std::ranges::find(round.Painted, w) == round.Painted.end();
    });
    if (window == NoWindow)
        return false;
    if (remove)
        round.Painted.push_back(window);
    message = {window, {.Msg = WM_PAINT}};
    return true;
}

bool NextTimer(const TMessageFilter& filter, bool remove, TRound& round, TQueuedMessage& message) {
    const auto timer = FindDueTimer([&](const TDueTimer& t) {
        return filter.Fits(t.Window, WM_TIMER) && std::ranges::find(round.Ticked, t) == round.Ticked.end();
    });
    if (!timer)
        return false;
    if (remove) {
        RestartDueTimer(*timer);
        round.Ticked.push_back(*timer);
    }
    message = {timer->Window, {.Msg = WM_TIMER, .Value = timer->Id}};
    return true;
}

bool NextMessage(const TMessageFilter& filter, bool remove, TRound& round, TQueuedMessage& message) {
    if (!NextPosted(filter, remove, message)) {
        Desktop().WaitForInput(0);
        if (!NextInput(filter, remove, message) && !NextPaint(filter, remove, round, message) &&
            !NextTimer(filter, remove, round, message))
            return false;
    }
    if (remove && HooksDiscard(THookPoint::FromQueue, message.Window, message.Message))
        message.Message.Msg = WM_NULL;
    return true;
}

bool NextMessageOfAnyRound(const TMessageFilter& filter, bool remove, TQueuedMessage& message) {
    TRound& round = Queue().Round;
    if (NextMessage(filter, remove, round, message))
        return true;
    if (!round.Begun())
        return false;
    round = {};
    return NextMessage(filter, remove, round, message);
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
    PostMessage(window, {.Msg = msg, .Value = value, .Object = object});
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

qintptr SendMessage(HWND window, TMessage&& message) {
    return SendMessage(window, message);
}

qintptr SendMessage(HWND window, int msg) {
    return SendMessage(window, {.Msg = msg});
}

bool GetMessage(TQueuedMessage& message) {
    while (!Queue().Quit) {
        if (NextMessageOfAnyRound({}, true, message))
            return true;
        Sleep(std::nullopt);
    }
    return false;
}

bool PeekMessage(TQueuedMessage& message, HWND window, int first, int last, bool remove) {
    return NextMessageOfAnyRound({window, first, last}, remove, message);
}

void WaitMessage(int milliseconds) {
    const qint64 end = Clock().Milliseconds() + milliseconds;
    TQueuedMessage message;
    while (!PeekMessage(message, NoWindow, 0, 0, false) && Clock().Milliseconds() < end)
        Sleep(end);
}

void DispatchMessage(TQueuedMessage& message) {
    struct TCount {
        TCount() { ++Queue().InWork; }
        ~TCount() { --Queue().InWork; }
    } const count;
    const TReleaseScope released;
    const TContextScope contexts;
    DespiteErrors([&] { Deliver(message); });
    PresentWindows();
}

int MessagesInWork() {
    return Queue().InWork;
}

void DropCharacters() {
    std::erase_if(Queue().Posted, [](const TQueuedMessage& queued) {
        return queued.Message.Msg == WM_CHAR || queued.Message.Msg == WM_SYSCHAR;
    });
}

void DispatchWaitingMessages() {
    TRound round;
    TQueuedMessage message;
    while (NextMessage({}, true, round, message))
        DispatchMessage(message);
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
