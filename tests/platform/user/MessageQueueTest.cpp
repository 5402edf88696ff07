#include "Exceptions.h"
#include "TestWindow.h"

#include <gtest/gtest.h>

static void Input(HWND window, TMouseInput::TKind kind, TPoint point) {
    TMouseInput input;
    input.Kind = kind;
    input.TopLevel = window;
    input.Screen = point;
    QueueMouseInput(input);
}

TEST(MessageQueue, BringsPostedMessagesThenInputThenPaintingThenTimers) {
    QStringList log;
    TTestWindow window({0, 0, 100, 100});
    desktop.Process();
    window.OnMessage = [&](TMessage& message) {
        switch (message.Msg) {
        case WM_USER:
            SetTimer(window.Handle, 1, 10);
            desktop.Clock.Advance(10);
            Invalidate(window.Handle);
            Input(window.Handle, TMouseInput::TKind::Move, {5, 5});
            PostMessage(window.Handle, WM_USER + 1);
            break;
        case WM_USER + 1:
            log << "posted";
            break;
        case WM_MOUSEMOVE:
            log << "move";
            break;
        case WM_PAINT:
            log << "paint";
            break;
        case WM_TIMER:
            log << "timer";
            KillTimer(window.Handle, 1);
            break;
        }
        return false;
    };
    PostMessage(window.Handle, WM_USER);
    desktop.Process();
    EXPECT_EQ(log.join(' '), "posted move paint timer");
}

TEST(MessageQueue, AWindowThatAlwaysAsksToBePaintedKeepsNobodyWaiting) {
    int paints = 0;
    int ticks = 0;
    TTestWindow window({0, 0, 100, 100});
    window.OnPaint = [&](TCanvas&) {
        if (++paints < 1000) // or a fault would hang the test
            Invalidate(window.Handle);
    };
    const int timer = SetTimer(NoWindow, 0, 10, [&] { ++ticks; });
    desktop.Clock.Advance(10);
    DispatchWaitingMessages();
    EXPECT_EQ(paints, 1);
    EXPECT_EQ(ticks, 1);

    desktop.Clock.Advance(10);
    for (int i = 0; i < 3; ++i) { // as the main loop does it
        TQueuedMessage message;
        GetMessage(message);
        DispatchMessage(message);
    }
    EXPECT_EQ(ticks, 2);
    EXPECT_EQ(paints, 3);
    KillTimer(NoWindow, timer);
}

TEST(MessageQueue, OnlyTheDispatchCatches) {
    TTestWindow window({0, 0, 100, 100});
    window.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_USER)
            throw EInvalidOperation("no");
        return false;
    };
    EXPECT_THROW(SendMessage(window.Handle, WM_USER), EInvalidOperation);

    int caught = 0;
    SetExceptionHandler([&] { ++caught; });
    PostMessage(window.Handle, WM_USER);
    desktop.Process();
    SetExceptionHandler({});
    EXPECT_EQ(caught, 1);
}

TEST(MessageQueue, WhatWaitsIsStillHandledAfterQuit) {
    QStringList log;
    TTestWindow window({0, 0, 100, 100});
    window.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_USER) {
            PostQuit();
            for (int i = 1; i <= 3; ++i)
                PostMessage(window.Handle, WM_USER + i);
            DispatchWaitingMessages();
            log << "end";
        } else if (message.Msg > WM_USER && message.Msg < WM_USER + 4) {
            log << QString::number(message.Msg - WM_USER);
        }
        return false;
    };
    PostMessage(window.Handle, WM_USER);
    TQueuedMessage message;
    while (GetMessage(message))
        DispatchMessage(message);
    EXPECT_EQ(log.join(' '), "1 2 3 end");
}

TEST(MessageQueue, PeekingFiltersByWindowAndNumber) {
    TTestWindow a({0, 0, 10, 10});
    TTestWindow b({0, 0, 10, 10});
    desktop.Process();
    PostMessage(a.Handle, WM_USER, 1);
    PostMessage(b.Handle, WM_USER, 2);
    PostMessage(b.Handle, WM_USER + 1, 3);
    TQueuedMessage message;
    EXPECT_FALSE(PeekMessage(message, a.Handle, WM_USER + 1, WM_USER + 9, true));
    ASSERT_TRUE(PeekMessage(message, b.Handle, 0, 0, false));
    ASSERT_TRUE(PeekMessage(message, b.Handle, 0, 0, true));
    EXPECT_EQ(message.Message.Value, 2);
    ASSERT_TRUE(PeekMessage(message, NoWindow, WM_USER + 1, WM_USER + 1, true));
    EXPECT_EQ(message.Message.Value, 3);
    Invalidate(a.Handle);
    Invalidate(b.Handle);
    ASSERT_TRUE(PeekMessage(message, b.Handle, WM_PAINT, WM_PAINT, true));
    DispatchMessage(message);
    DestroyWindow(a.Handle);
    EXPECT_FALSE(PeekMessage(message, NoWindow, 0, 0, true)) << "its messages go with a window";
}

TEST(MessageTimers, TickByTheClockOnceForAnyTimeMissed) {
    QList<qint64> ticks;
    const qint64 start = desktop.Clock.Milliseconds();
    int timer = 0;
    bool sleeps = false;
    const auto tick = [&] {
        ticks << desktop.Clock.Milliseconds() - start;
        if (std::exchange(sleeps, false))
            desktop.Clock.Sleep(1000);
    };
    timer = SetTimer(NoWindow, 0, 400, [&] {
        tick();
        SetTimer(NoWindow, timer, 100, tick);
    });
    desktop.Wait(600);
    EXPECT_EQ(ticks, QList<qint64>({400, 500, 600}));

    ticks.clear();
    sleeps = true;
    desktop.Wait(1200);
    EXPECT_EQ(ticks, QList<qint64>({700, 1700, 1800}));
    KillTimer(NoWindow, timer);
}

TEST(MessageHooks, ChangeAndDiscardMessages) {
    QStringList log;
    TTestWindow window({0, 0, 100, 100});
    window.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_LBUTTONDOWN || message.Msg == WM_SYSCHAR || message.Msg == WM_USER)
            log << QString::number(message.Msg);
        return false;
    };
    const auto discard = [](int msg) {
        return [msg](HWND, TMessage& message) {
            message.Result = 7;
            return message.Msg == msg;
        };
    };
    const int hooks[] = {SetHook(THookPoint::BeforeMouse, discard(WM_LBUTTONDOWN)),
                         SetHook(THookPoint::FromQueue, discard(WM_SYSKEYDOWN)),
                         SetHook(THookPoint::BeforeWindow, discard(WM_USER))};
    desktop.Click(window.Handle, {5, 5});
    desktop.Key('S', ssAlt);
    EXPECT_EQ(SendMessage(window.Handle, WM_USER), 7);
    EXPECT_EQ(log.join(' '), "");

    for (const int hook : hooks)
        RemoveHook(hook);
    desktop.Click(window.Handle, {5, 5});
    desktop.Key('S', ssAlt);
    SendMessage(window.Handle, WM_USER);
    EXPECT_EQ(log.size(), 3);
}
