#include "RealUser.h"

#include "Exceptions.h"
#include "Input.h"

#include <QComboBox>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <deque>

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

// The program was busy while the user typed on, and then asks him something.
TEST(Dialog, WhatWasTypedAheadDoesNotReachTheWindowBehindIt) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    SetFocus(form.Handle);
    int keys = 0;
    SetTimer(form.Handle, 1, 200);
    form.OnMessage = [&](TMessage& message) {
        keys += message.Msg == WM_KEYDOWN || message.Msg == WM_CHAR;
        if (message.Msg == WM_TIMER && MenuOrDialogWaits()) {
            KillTimer(form.Handle, 1);
            Key("Escape");
        }
    };
    TKeyInput typed;
    typed.Pressed = true;
    typed.Key = 'X';
    typed.Text = "x";
    QueueKeyInput(typed);
    RealDesktop().MessageBox("Really?", "Quit", MB_YESNOCANCEL);
    EXPECT_EQ(keys, 0);
}

// It opens while a button of the mouse is held down, and gets its release.
TEST(Dialog, NextClickCountsAfterIt) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    int presses = 0;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_TIMER && MenuOrDialogWaits()) { // until it has closed: the press may still take
            ReleaseButton();                                  // the keys to the form for a moment
            Key("Return");
        }
        if ((message.Msg == WM_LBUTTONDOWN || message.Msg == WM_LBUTTONDBLCLK) && ++presses == 1) {
            SetTimer(form.Handle, 1, 20);
            RealDesktop().MessageBox("No.", "Form", MB_OK);
        }
    };
    PressButton(ClientToScreen(form.Handle, {30, 40}));
    EXPECT_TRUE(RunUntil([&] { return presses == 1 && GetActiveWindow() == form.Handle; }));
    KillTimer(form.Handle, 1);
    EXPECT_FALSE(GetKeyState(VK_LBUTTON));
    PressButton(ClientToScreen(form.Handle, {30, 40}));
    EXPECT_TRUE(RunUntil([&] { return presses == 2; }));
    ReleaseButton();
    EXPECT_TRUE(RunUntil([] { return !GetKeyState(VK_LBUTTON); }));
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

TEST(Dialog, IsNotAnsweredByAKeyThatIsHeldDown) {
    TRealWindow form(Form());
    RunUntilActive(form.Handle);
    int answer = 0;
    QElapsedTimer waits;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_KEYDOWN && message.Key == VK_RETURN && answer == 0) {
            SetTimer(form.Handle, 1, 20);
            answer = RealDesktop().MessageBox("Delete all?", "Form", MB_YESNOCANCEL);
        }
        if (message.Msg != WM_TIMER || !MenuOrDialogWaits())
            return;
        if (!waits.isValid())
            waits.start();
        if (waits.elapsed() < 1500) // X repeats a key after less
            return;
        KillTimer(form.Handle, 1);
        HoldKey("Return", false);
        Key("Escape");
    };
    HoldKey("Return", true);
    EXPECT_TRUE(RunUntil([&] { return answer != 0; }));
    HoldKey("Return", false);
    EXPECT_EQ(answer, IDCANCEL);
}

// Also when the dialog begins to offer names meanwhile.
TEST(Dialog, AKeyThatIsHeldDownDeletesAFileName) {
    TRealWindow form(Form());
    RunUntilActive(form.Handle);
    const QTemporaryDir folder;
    QFile(folder.filePath("report.txt")).open(QFile::WriteOnly);
    QLineEdit* name = nullptr;
    QElapsedTimer waits;
    SetTimer(form.Handle, 1, 20);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_TIMER || !MenuOrDialogWaits())
            return;
        if (!name) {
            name = QApplication::activeModalWidget()->findChild<QLineEdit*>("fileNameEdit");
            Type("reporx");
        } else if (!waits.isValid() && name->text() == "reporx") {
            HoldKey("BackSpace", true);
            waits.start();
        } else if (waits.isValid() && (name->text().isEmpty() || waits.elapsed() > 5000)) {
            KillTimer(form.Handle, 1);
            HoldKey("BackSpace", false);
            EXPECT_EQ(name->text().toStdString(), "");
            Keys({"Escape", "Escape"});
        }
    };
    TFileDialogRequest request;
    request.Kind = TFileDialogRequest::TKind::Save;
    request.InitialDir = folder.path();
    RealDesktop().FileDialog(request);
}

// What he types next is for the window behind it.
TEST(Dialog, LetterAnswersAtOnce) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    SetTimer(form.Handle, 1, 20);
    bool waits = true;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_TIMER || !MenuOrDialogWaits())
            return;
        KillTimer(form.Handle, 1);
        QKeyEvent press(QEvent::KeyPress, Qt::Key_N, Qt::NoModifier, "n");
        QApplication::sendEvent(QApplication::focusWidget(), &press);
        waits = QApplication::activeModalWidget() != nullptr;
    };
    EXPECT_EQ(RealDesktop().MessageBox("Really?", "Quit", MB_YESNO), IDNO);
    EXPECT_FALSE(waits);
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
    EXPECT_TRUE(RealDesktop().FileDialog({}).Files.isEmpty());
    ResetQuit();
    EXPECT_EQ(RealDesktop().PopupMenu(form.Handle, {200, 200}, {MenuItem(7, "&First")}), 0);
    ResetQuit();
}

TEST(Dialog, SavesUnderTheChosenType) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    const QTemporaryDir folder;
    std::deque<QString> keys = {"Down", "Return"}; // the next type, and Save
    SetTimer(form.Handle, 1, 200);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_TIMER || keys.empty() || !MenuOrDialogWaits())
            return;
        QApplication::activeModalWidget()->findChild<QComboBox*>("fileTypeCombo")->setFocus();
        Key(keys.front());
        keys.pop_front();
    };
    TFileDialogRequest request;
    request.Kind = TFileDialogRequest::TKind::Save;
    request.FileName = "report";
    request.InitialDir = folder.path();
    request.DefaultExt = "txt";
    request.Filter = "Texts|*.txt|Web pages|*.html;*.htm|All|*.*";
    const TFileDialogAnswer answer = RealDesktop().FileDialog(request);
    EXPECT_EQ(answer.Files, QStringList(folder.filePath("report.html")));
    EXPECT_EQ(answer.FilterIndex, 2);
}

TEST(Dialog, SavesOnlyInAFolderThatIsThere) {
    TRealWindow form(Form());
    RunUntilShown(form.Handle);
    const QTemporaryDir folder;
    std::deque<QStringList> keys = {{"Return"}, {"Return"}, {"ctrl+a", "x", "Return"}}; // the second tells it
    SetTimer(form.Handle, 1, 200);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_TIMER || keys.empty() || !MenuOrDialogWaits())
            return;
        Keys(keys.front());
        keys.pop_front();
    };
    TFileDialogRequest request;
    request.Kind = TFileDialogRequest::TKind::Save;
    request.FileName = "none/report";
    request.InitialDir = folder.path();
    request.PathMustExist = true;
    EXPECT_EQ(RealDesktop().FileDialog(request).Files, QStringList(folder.filePath("x")));
}

// X has sent it to them before it knew that they close. A window manager gives the keys back to the program.
TEST(Dialog, WhatIsTypedBehindTheAnswerReachesTheProgram) {
    if (!StartedWith("TEST_WINDOW_MANAGER", "openbox"))
        return;
    // The menu is first: Qt closes one that opens while the window manager still turns from a window that has
    // gone.
    const std::pair<const char*, std::function<bool()>> questions[] = {
        {"f",
         [] {
             return RealDesktop().PopupMenu(NoWindow, {200, 200}, {MenuItem(7, "&First")}) == 7;
         }},
        {"Return", [] { return RealDesktop().MessageBox("Really?", "Quit", MB_YESNO) == IDYES; }},
        {"Return", [] { return RealDesktop().ColorDialog(0).has_value(); }},
    };
    for (const auto& [answer, ask] : questions) {
        TRealWindow form(Form());
        RunUntilActive(form.Handle);
        QString typed;
        form.OnMessage = [&](TMessage& message) {
            if (message.Msg == WM_CHAR)
                typed += message.Char;
            if (message.Msg != WM_TIMER || !MenuOrDialogWaits())
                return;
            KillTimer(form.Handle, 1);
            Keys({answer, "a", "n", "d"});
        };
        SetTimer(form.Handle, 1, 20);
        EXPECT_TRUE(ask());
        RunUntil([&] { return typed.size() == 3; });
        EXPECT_EQ(typed, "and");
    }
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
