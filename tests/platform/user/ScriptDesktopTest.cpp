#include "TestWindow.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

// A dialog's loop: until the window is hidden.
static void RunModal(const TTestWindow& dialog) {
    TQueuedMessage message;
    while (IsWindowVisible(dialog.Handle) && GetMessage(message))
        DispatchMessage(message);
}

TEST(ScriptDesktop, TheScriptGoesOnWhenTheProgramWaits) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    TTestWindow dialog({200, 0, 300, 100});
    ShowWindow(dialog.Handle, TShowState::Hide);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_LBUTTONDOWN) {
            ShowWindow(dialog.Handle, TShowState::Show);
            const int timer = SetTimer(NoWindow, 0, 1000, [&] { log << "timer"; });
            RunModal(dialog);
            KillTimer(NoWindow, timer);
            log << "end";
        }
        return false;
    };
    dialog.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_CHAR)
            log << QString(message.Char);
        if (message.Msg == WM_LBUTTONDOWN)
            ShowWindow(dialog.Handle, TShowState::Hide);
        return false;
    };
    desktop.Then([&] { desktop.Type("ab"); });
    desktop.ThenWait(1500);
    desktop.Then([&] { desktop.Click(dialog.Handle, {5, 5}); });
    desktop.Press(form.Handle, {5, 5});
    EXPECT_EQ(log.join(' '), "a b timer end");
}

TEST(ScriptDesktop, FailsInsteadOfHanging) {
    EXPECT_NONFATAL_FAILURE(
        {
            TQueuedMessage message;
            try {
                GetMessage(message);
                ADD_FAILURE() << "it came back";
            } catch (const TScriptFailure&) {
            }
        },
        "nothing will ever come");
}

namespace {

struct TInterruption {
    const char* Name;
    std::function<void()> Do;
};

// All that the desktop keeps the user with, each answered at once.
std::vector<TInterruption> MenusAndDialogs(HWND form) {
    return {
        {"menu", [=] { Desktop().PopupMenu(form, {}, {}); }},
        {"message",
         [] {
             desktop.Answer(IDOK);
             Desktop().MessageBox("Sure?", {}, MB_OK);
         }},
        {"files",
         [] {
             desktop.AnswerFile({});
             Desktop().FileDialog({});
         }},
        {"colour",
         [] {
             desktop.AnswerColor({});
             Desktop().ColorDialog(0);
         }},
    };
}

} // namespace

TEST(ScriptDesktop, MenusAndDialogsEndACapture) {
    TTestWindow form({0, 0, 100, 100});
    for (const auto& [name, interrupt] : MenusAndDialogs(form.Handle)) {
        SCOPED_TRACE(name);
        QList<int> log;
        form.OnMessage = [&](TMessage& message) {
            if (message.Msg == WM_CANCELMODE || message.Msg == WM_CAPTURECHANGED)
                log << message.Msg;
            return false;
        };
        SetCapture(form.Handle);
        interrupt();
        EXPECT_EQ(log, QList<int>({WM_CANCELMODE, WM_CAPTURECHANGED}));
    }
}

// The user has gone on while the program was busy. He meant neither the question nor the window behind it.
TEST(ScriptDesktop, WhatWaitsWhenAMenuOrADialogOpensReachesNobody) {
    const QList<int> inputs = {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_IME_COMPOSITION, WM_COMMAND, WM_CLOSE};
    TTestWindow form({0, 0, 100, 100});
    for (const auto& [name, interrupt] : MenusAndDialogs(form.Handle)) {
        SCOPED_TRACE(name);
        QList<int> log;
        form.OnMessage = [&](TMessage& message) {
            if (IsKeyMessage(message.Msg) || inputs.contains(message.Msg))
                log << message.Msg;
            if (message.Msg == WM_KEYDOWN && message.Key == 'Q')
                interrupt();
            return false;
        };
        SetFocus(form.Handle);
        using enum TMouseInput::TKind;
        QueueKeyInput({true, 'Q', "q", {}});
        QueueKeyInput({true, 'X', "x", {}});
        QueueMouseInput({Press, form.Handle, {5, 5}, mbLeft, 0, {}});
        QueueComposedText({.Typed = "é", .Text = "a"});
        QueueMenuChoice(form.Handle, 7);
        QueueClose(form.Handle);
        desktop.Process();
        QueueKeyInput({false, 'Q', {}, {}});
        QueueKeyInput({false, 'X', {}, {}});
        QueueMouseInput({Release, form.Handle, {5, 5}, mbLeft, 0, {}});
        desktop.Process();
        EXPECT_EQ(log, QList<int>({WM_KEYDOWN}));
        EXPECT_FALSE(GetKeyState('Q') || GetKeyState(VK_LBUTTON));
        form.OnMessage = {};
    }
}

TEST(ScriptDesktop, ChoosesMenuItemsByTheirCaptions) {
    QList<qint64> chosen;
    TTestWindow form({0, 0, 100, 100});
    const auto item = [](int id, const char* caption, bool enabled, std::vector<TMenuEntry> items = {}) {
        TMenuEntry entry;
        entry.Id = id;
        entry.Caption = caption;
        entry.Enabled = enabled;
        entry.Items = std::move(items);
        return entry;
    };
    SetWindowMenu(
        form.Handle,
        {item(1, "&Game", true, {item(2, "&New", true), item(3, "&Old", false, {item(4, "Oldest", true)})})});
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_COMMAND)
            chosen << message.Value;
        return false;
    };
    desktop.ChooseMenu(form.Handle, {"&Game", "New"});
    EXPECT_EQ(chosen, QList<qint64>({2}));
    EXPECT_NONFATAL_FAILURE(
        try {
            desktop.ChooseMenu(form.Handle, {"Game", "Old", "Oldest"});
        } catch (const TScriptFailure&){},
        "\"Old\" is disabled");
}
