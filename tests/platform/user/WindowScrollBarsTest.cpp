#include "WindowScrollBars.h"
#include "TestWindow.h"

#include <gtest/gtest.h>

TEST(WindowScrollBars, TakeRoomFromTheClientAreaWhenTheyAreNeeded) {
    TTestWindow form({0, 0, 200, 200}, clGreen);
    TTestWindow list(form, {10, 10, 110, 110});
    SetScrollInfo(list.Handle, sbVertical, {0, 9, 10}, 0);
    EXPECT_EQ(GetClientRect(list.Handle), (TRect{0, 0, 100, 100}));
    SetScrollInfo(list.Handle, sbVertical, {0, 19, 5}, 30);
    SetScrollInfo(list.Handle, sbHorizontal, {0, 9, 10}, 0, true);
    EXPECT_EQ(GetClientRect(list.Handle), (TRect{0, 0, 84, 84}));
    EXPECT_EQ(GetScrollInfo(list.Handle, sbVertical).Position, 15) << "the last position shows the last page";

    TScrollBarInfo info;
    ASSERT_TRUE(GetScrollBarInfo(list.Handle, sbVertical, info));
    EXPECT_EQ(info.Rect, (TRect{94, 10, 110, 94}));
    EXPECT_EQ(info.State, 0u);
    ASSERT_TRUE(GetScrollBarInfo(list.Handle, sbHorizontal, info));
    EXPECT_EQ(info.State, STATE_SYSTEM_UNAVAILABLE);
    ShowScrollBar(list.Handle, sbHorizontal, false);
    ASSERT_TRUE(GetScrollBarInfo(list.Handle, sbHorizontal, info));
    EXPECT_EQ(info.State, STATE_SYSTEM_UNAVAILABLE | STATE_SYSTEM_INVISIBLE);
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(list.Handle, {83, 50}), QColor(Qt::white));
    EXPECT_NE(desktop.Pixel(list.Handle, {91, 50}), QColor(Qt::white));
}

TEST(WindowScrollBars, SendWhatTheMouseWants) {
    QStringList log;
    TTestWindow form({0, 0, 200, 200});
    TTestWindow list(form, {0, 0, 100, 132});
    SetScrollInfo(list.Handle, sbVertical, {0, 99, 10}, 0); // arrows of 16, a track of 100, a thumb of 10
    list.OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_VSCROLL)
            return false;
        log << QStringLiteral("%1:%2").arg(message.Value).arg(message.Delta);
        const int pos = GetScrollInfo(list.Handle, sbVertical).Position;
        if (message.Value == scLineDown)
            SetScrollInfo(list.Handle, sbVertical, {0, 99, 10}, pos + 1);
        if (message.Value == scPageDown)
            SetScrollInfo(list.Handle, sbVertical, {0, 99, 10}, pos + 10);
        return true;
    };
    const auto play = [&](auto&& script) {
        log.clear();
        script();
        return log.join(' ');
    };
    const int x = 92;
    EXPECT_EQ(play([&] {
                  desktop.Press(form.Handle, {x, 120});
                  desktop.Wait(460);
                  desktop.Release(form.Handle, {x, 120});
                  desktop.Wait(200);
              }),
              "1:0 1:1 1:2 8:3");
    EXPECT_EQ(play([&] {
                  desktop.Press(form.Handle, {x, 45}); // the thumb comes under the pointer and stays
                  desktop.Wait(1000);
                  desktop.Release(form.Handle, {x, 45});
              }),
              "3:3 3:13 8:23");
    EXPECT_EQ(play([&] { desktop.Drag(form.Handle, {x, 45}, {x + 50, 65}); }), "5:33 5:43 4:43");
    EXPECT_EQ(GetCapture(), NoWindow);
}
