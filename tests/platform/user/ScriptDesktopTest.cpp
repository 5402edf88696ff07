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

TEST(ScriptDesktop, MenusAndDialogsEndACapture) {
    TTestWindow form({0, 0, 100, 100});
    const std::function<void()> interruptions[] = {
        [&] { Desktop().PopupMenu(form.Handle, {}, {}); },
        [] { Desktop().MessageBox("Sure?", {}, MB_OK); },
        [] { Desktop().FileDialog({}); },
        [] { Desktop().ColorDialog(0); },
    };
    desktop.Answer(IDOK);
    desktop.AnswerFile({});
    desktop.AnswerColor({});
    for (const auto& interrupt : interruptions) {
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
