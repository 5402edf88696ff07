#include "TestWindow.h"

#include <gtest/gtest.h>

TEST(MessageQueue, BringsPostedMessagesThenInputThenPaintingThenTimers) {
    TTestWindow window({0, 0, 100, 100});
    desktop.Process();
    QStringList log;
    window.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_USER) {
            SetTimer(window.Handle, 1, 10);
            desktop.Clock.Advance(10);
            Invalidate(window.Handle);
            QueueMouseInput({TMouseInput::TKind::Move, window.Handle, {5, 5}, mbLeft, 0, {}});
            PostMessage(window.Handle, WM_USER + 1);
        }
        if (message.Msg == WM_TIMER)
            KillTimer(window.Handle, 1);
        if (message.Msg == WM_USER + 1 || message.Msg == WM_MOUSEMOVE || message.Msg == WM_PAINT ||
            message.Msg == WM_TIMER)
            log << QString::number(message.Msg, 16);
        return false;
    };
    PostMessage(window.Handle, WM_USER);
    desktop.Process();
    EXPECT_EQ(log.join(' '), "401 200 f 113");
}

TEST(Painting, PaintsParentsBeforeChildrenAndNeverOverThem) {
    TTestWindow form({10, 10, 110, 110}, clGreen);
    TTestWindow panel(form, {10, 10, 50, 50}, clRed);
    TTestWindow inner(panel, {30, 30, 80, 80}, clBlue);
    TTestWindow above(form, {40, 10, 60, 30}, clYellow);
    desktop.Process();
    const auto look = [&] {
        QStringList colors;
        for (const TPoint point :
             {TPoint{5, 5}, TPoint{15, 15}, TPoint{45, 45}, TPoint{55, 55}, TPoint{45, 15}})
            colors << desktop.Pixel(form.Handle, point).name();
        return colors.join(' ');
    };
    const QString expected = "#008000 #ff0000 #0000ff #008000 #ffff00";
    EXPECT_EQ(look(), expected);
    Invalidate(form.Handle);
    Invalidate(panel.Handle);
    UpdateWindow(form.Handle);
    EXPECT_EQ(look(), expected);
    ShowWindow(above.Handle, TShowState::Hide);
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(form.Handle, {45, 15}), QColor(Qt::red));
    EXPECT_EQ(desktop.Pixel(form.Handle, {55, 15}).name(), "#008000");
}

TEST(Mouse, GoesToTheDeepestWindow) {
    TTestWindow form({10, 10, 110, 110});
    TTestWindow child(form, {50, 50, 90, 90});
    TPoint pressed;
    child.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_LBUTTONDOWN)
            pressed = message.Point;
        return false;
    };
    desktop.Click(form.Handle, {60, 70});
    EXPECT_EQ(pressed, (TPoint{10, 20}));
    EXPECT_EQ(GetFocus(), form.Handle);
}
