#include "RealUser.h"

#include "Exceptions.h"
#include "Input.h"

#include <gtest/gtest.h>

static TWindowParams Form() {
    TWindowParams params;
    params.Bounds = {100, 100, 500, 400};
    params.Frame = TWindowFrame::Sizeable;
    params.Visible = true;
    return params;
}

// Timers tick, and the window paints, while the desktop shows a dialog; then the user presses a key.
TEST(Dialog, ProgramGoesOnMeanwhile) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    int ticks = 0;
    int paints = 0;
    SetTimer(form.Handle, 1, 20);
    form.OnMessage = [&](TMessage& message) {
        paints += message.Msg == WM_PAINT;
        if (message.Msg != WM_TIMER)
            return;
        Invalidate(form.Handle);
        if (++ticks >= 20 && MenuOrDialogWaits()) {
            KillTimer(form.Handle, 1);
            Key("Escape");
        }
    };
    EXPECT_EQ(RealDesktop().MessageBox("Really?", "Quit", MB_YESNOCANCEL | MB_ICONQUESTION), IDCANCEL);
    EXPECT_GE(ticks, 20);
    EXPECT_GE(paints, 19);
    EXPECT_EQ(GetActiveWindow(), form.Handle);
}

TEST(Dialog, DefaultButtonAnswersReturn) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    SetTimer(form.Handle, 1, 20);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_TIMER || !MenuOrDialogWaits())
            return;
        KillTimer(form.Handle, 1);
        Key("Return");
    };
    EXPECT_EQ(RealDesktop().MessageBox("Really?", "Quit", MB_YESNO | MB_DEFBUTTON2), IDNO);
}

TEST(Dialog, ErrorMeanwhileComesOutAfterIt) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    SetTimer(form.Handle, 1, 100);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_TIMER)
            throw EInvalidOperation("no");
    };
    EXPECT_THROW(RealDesktop().MessageBox("Really?", "Quit", MB_OK), EInvalidOperation);
}

TEST(Dialog, EndOfTheProgramClosesIt) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    SetTimer(form.Handle, 1, 100);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_TIMER)
            PostQuit();
    };
    EXPECT_TRUE(RealDesktop().FileDialog({}).isEmpty());
    ResetQuit();
    EXPECT_EQ(RealDesktop().PopupMenu(form.Handle, {200, 200}, {MenuItem(7, "&First")}), 0);
    ResetQuit();
}

TEST(Dialog, PopupMenuAnswersTheChosenItem) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    SetTimer(form.Handle, 1, 20);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_TIMER || !MenuOrDialogWaits())
            return;
        KillTimer(form.Handle, 1);
        Key("s");
    };
    EXPECT_EQ(
        RealDesktop().PopupMenu(form.Handle, {200, 200}, {MenuItem(7, "&First"), MenuItem(8, "&Second")}), 8);
}
