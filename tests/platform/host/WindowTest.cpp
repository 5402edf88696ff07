#include "RealUser.h"

#include "Input.h"
#include "Overlays.h"
#include "Surface.h"

#include <QKeyEvent>
#include <QMenuBar>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTextFormat>
#include <QThread>
#include <gtest/gtest.h>

static TWindowParams Form(const TRect& bounds) {
    TWindowParams params;
    params.Bounds = bounds;
    params.Frame = TWindowFrame::Sizeable;
    return params;
}

TEST(Window, ShowsItsPictureUnderTheMenuBar) {
    TRealWindow form(Form({100, 100, 500, 400}));
    SetWindowMenu(form.Handle, {MenuItem(1, "&Game")});
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilShown(form.Handle);
    const QImage picture = ComposedPicture(form.Handle);
    EXPECT_EQ(picture.pixelColor(0, 0), QColor(Qt::red));
    EXPECT_EQ(Screenshot().copy(SurfaceRect(form.Handle)), picture);

    const TPoint onMenuBar = ClientToScreen(form.Handle, {200, -8});
    EXPECT_TRUE(RunUntil([=] { return Screenshot().pixelColor(onMenuBar) == ToQColor(clMenu); }))
        << "the colour of the window";
}

TEST(Window, IsOnTheScreenDuringAWaitWithoutMessages) {
    TRealWindow splash(Form({100, 100, 500, 400}));
    ShowWindow(splash.Handle, TShowState::Show);
    UpdateWindow(splash.Handle);
    const QImage screen = ScreenshotByOthers(); // no message is handled meanwhile
    EXPECT_EQ(screen.copy(SurfaceRect(splash.Handle)), ComposedPicture(splash.Handle));
}

TEST(Window, IsCutToItsRegion) {
    TRealWindow form(Form({100, 100, 500, 400}), clYellow);
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilShown(form.Handle);
    TWindowParams params;
    params.Bounds = {200, 200, 300, 300};
    params.NoActivate = true;
    TRealWindow popup(params, clBlue);
    SetWindowRegion(popup.Handle, QRegion(0, 0, 100, 100, QRegion::Ellipse));
    ShowWindow(popup.Handle, TShowState::Show);
    EXPECT_TRUE(RunUntil([] { return Screenshot().pixelColor(250, 250) == QColor(Qt::blue); }));
    EXPECT_EQ(Screenshot().pixelColor(202, 202), QColor(Qt::yellow));
}

TEST(Window, GetsRealMouseAndKeys) {
    TRealWindow form(Form({100, 100, 500, 400}));
    QStringList log;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_LBUTTONDOWN || message.Msg == WM_LBUTTONUP)
            log << QStringLiteral("%1 %2,%3")
                       .arg(message.Msg == WM_LBUTTONDOWN ? "down" : "up")
                       .arg(message.Point.X)
                       .arg(message.Point.Y);
        if (message.Msg == WM_KEYDOWN)
            log << QString::number(message.Key);
        if (message.Msg == WM_CHAR)
            log << QStringLiteral("'%1'").arg(message.Char);
    };
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilActive(form.Handle);
    Click(ClientToScreen(form.Handle, {30, 40}));
    Type("a5");
    Key("Tab");
    Key("Delete");
    Key("ctrl+c");
    EXPECT_TRUE(RunUntil([&] { return log.size() >= 12; }));
    EXPECT_EQ(log.join(' '), "down 30,40 up 30,40 65 'a' 53 '5' 9 '\t' 46 17 67 '\x03'");
}

TEST(Window, TellsAndHearsWhatAnInputMethodComposes) {
    TRealWindow form(Form({100, 100, 500, 400}));
    bool takesText = false;
    QStringList log;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_IME_REQUEST && takesText) {
            message.Result = 1;
            message.Text = "abc";
            message.Value = 2;
            message.Delta = -1;
        }
        if (message.Msg == WM_IME_COMPOSITION && !message.Text.isEmpty())
            log << QStringLiteral("[%1]%2,%3").arg(message.Text).arg(message.Value).arg(message.Delta);
        if (message.Msg == WM_CHAR)
            log << message.Char;
    };
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilActive(form.Handle);
    const auto answer = [](Qt::InputMethodQuery query) {
        QInputMethodQueryEvent question(query);
        QCoreApplication::sendEvent(QApplication::focusWidget(), &question);
        return question.value(query);
    };
    EXPECT_TRUE(RunUntil([&] { return !answer(Qt::ImEnabled).toBool(); }));
    takesText = true;
    CreateCaret(form.Handle, {1, 20});
    SetCaretPos(form.Handle, {30, 40});
    EXPECT_TRUE(RunUntil([&] { return answer(Qt::ImEnabled).toBool(); }));
    EXPECT_EQ(answer(Qt::ImCursorRectangle).toRect(), QRect(30, 40, 1, 20));
    EXPECT_EQ(answer(Qt::ImSurroundingText).toString(), "abc");
    EXPECT_EQ(answer(Qt::ImCursorPosition).toInt(), 2);
    EXPECT_EQ(answer(Qt::ImAnchorPosition).toInt(), 1);

    QTextCharFormat chosen;
    chosen.setBackground(Qt::blue);
    QInputMethodEvent news(
        "とうきょう", {{QInputMethodEvent::Cursor, 2, 1, {}}, {QInputMethodEvent::TextFormat, 0, 2, chosen}});
    news.setCommitString("東");
    QCoreApplication::sendEvent(QApplication::focusWidget(), &news);
    Click(ClientToScreen(form.Handle, {30, 40}));
    EXPECT_TRUE(RunUntil([&] { return log.size() >= 7; }));
    EXPECT_EQ(log.join(' '), "東 [とうきょう]2,-2 と う き ょ う");
}

// Qt brings letters of two keys at once, but plain keys later; and it makes none while the focus is at a
// button.
TEST(Window, LettersOfTwoKeysComeInTheirOrder) {
    QProcess::execute("setxkbmap", {"de"});
    TRealWindow form(Form({100, 100, 500, 400}));
    bool takesText = true;
    QString typed;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_IME_REQUEST)
            message.Result = takesText;
        if (message.Msg == WM_CHAR)
            typed += message.Char;
    };
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilActive(form.Handle);
    for (const bool atText : {true, false}) {
        typed.clear();
        takesText = atText;
        RunFor(100);
        Keys({"a", "dead_acute", "e", "b", "Tab", "dead_circumflex", "O", "x"}); // while the program is busy
        EXPECT_TRUE(RunUntil([&] { return typed.endsWith('x'); }));
        EXPECT_EQ(typed, QString::fromUtf8("aéb\tÔx")) << atText;
    }
    QProcess::execute("setxkbmap", {"us"});
}

TEST(Window, ClickCountsAfterAPressThatHasClosedAWindow) {
    auto closed = std::make_unique<TRealWindow>(Form({100, 100, 500, 400}));
    ShowWindow(closed->Handle, TShowState::Show);
    RunUntilShown(closed->Handle);
    PressButton({250, 250});
    EXPECT_TRUE(RunUntil([] { return GetKeyState(VK_LBUTTON); }));
    closed.reset();
    DispatchWaitingMessages();
    ReleaseButton(); // nobody is there

    TRealWindow form(Form({100, 100, 500, 400}));
    int presses = 0;
    form.OnMessage = [&](TMessage& message) {
        presses += message.Msg == WM_LBUTTONDOWN || message.Msg == WM_LBUTTONDBLCLK;
    };
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilShown(form.Handle);
    Click({250, 250});
    EXPECT_TRUE(RunUntil([&] { return presses == 1; }));
    EXPECT_TRUE(RunUntil([] { return !GetKeyState(VK_LBUTTON); }));
}

TEST(Window, ClicksAreDoubleByTheTimeAtWhichTheyCame) {
    TRealWindow form(Form({100, 100, 500, 400}));
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilActive(form.Handle);
    QStringList log;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_LBUTTONDOWN || message.Msg == WM_LBUTTONDBLCLK)
            log << (message.Msg == WM_LBUTTONDOWN ? "down" : "double");
    };
    const TPoint place = ClientToScreen(form.Handle, {200, 200});
    Click(place); // both while the program is busy
    QThread::msleep(800);
    Click(place);
    EXPECT_TRUE(RunUntil([&] { return log.size() == 2; }));
    EXPECT_EQ(log.join(' '), "down down");
}

TEST(Window, PressOnTheMenuBarGoesToWhoHasCapturedTheMouse) {
    TRealWindow form(Form({100, 100, 500, 400}));
    SetWindowMenu(form.Handle, {MenuItem(1, "&Game")});
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilShown(form.Handle);
    QStringList log;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_LBUTTONDOWN)
            log << QStringLiteral("%1,%2").arg(message.Point.X).arg(message.Point.Y);
        if (message.Msg == WM_NCLBUTTONDOWN)
            log << "frame";
    };
    const TPoint onMenuBar = ClientToScreen(form.Handle, {200, -8});
    Click(onMenuBar);
    EXPECT_TRUE(RunUntil([&] { return log.size() == 1; }));
    SetCapture(form.Handle);
    Click(onMenuBar);
    EXPECT_TRUE(RunUntil([&] { return log.size() == 2; }));
    EXPECT_EQ(log.join(' '), "frame 200,-8");
}

namespace {

struct TWindowWithMenu : TRealWindow {
    explicit TWindowWithMenu(const std::vector<TMenuEntry>& items = {})
        : TRealWindow(Form({100, 100, 500, 400})) {
        TMenuEntry menu = MenuItem(1, "&Game");
        menu.Items = items;
        SetWindowMenu(Handle, {menu});
        ShowWindow(Handle, TShowState::Show);
        RunUntilActive(Handle);
        OnMessage = [this](TMessage& message) {
            if (message.Msg == WM_COMMAND)
                Chosen = int(message.Value);
        };
    }

    int Chosen = 0;
};

} // namespace

// As a menu that Alt and a letter drop down.
TEST(Window, ReturnChoosesTheFirstItemOfAMenuThatTheProgramOpens) {
    TMenuEntry disabled = MenuItem(2, "&New");
    disabled.Enabled = false;
    TWindowWithMenu form({disabled, MenuItem(3, "&Quit")});
    RealDesktop().OpenMenu(form.Handle, 1);
    ASSERT_TRUE(RunUntil(MenuOrDialogWaits));
    Key("Return");
    EXPECT_TRUE(RunUntil([&] { return form.Chosen == 3; }));
}

// X sends the keys to the menu as long as that has the keyboard, though its letter has closed it.
TEST(Window, WhatIsTypedBehindTheLetterOfAMenuItemReachesTheProgram) {
    TWindowWithMenu form({MenuItem(2, "&Options")});
    QString typed;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_COMMAND)
            typed += "options: ";
        if (message.Msg == WM_CHAR)
            typed += message.Char;
    };
    RealDesktop().OpenMenu(form.Handle, 1);
    ASSERT_TRUE(RunUntil(MenuOrDialogWaits));
    Keys({"o", "a", "n", "n"});
    RunUntil([&] { return typed.endsWith("ann"); });
    EXPECT_EQ(typed, "options: ann");
}

// X sends the keys to the dialog until it knows that this has gone.
TEST(Window, WhatIsTypedBehindTheKeyThatEndsADialogReachesTheWindowBehindIt) {
    TRealWindow form(Form({100, 100, 500, 400}));
    ShowWindow(form.Handle, TShowState::Show);
    auto dialog = std::make_unique<TRealWindow>(Form({200, 200, 400, 300}));
    ShowWindow(dialog->Handle, TShowState::Show);
    RunUntilActive(dialog->Handle);
    QString typed;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_CHAR)
            typed += message.Char;
    };
    bool ends = false;
    dialog->OnMessage = [&](TMessage& message) { ends = ends || message.Msg == WM_CHAR; };
    Key("Return");
    EXPECT_TRUE(RunUntil([&] { return ends; }));
    Keys({"a", "n", "n"});
    dialog.reset();
    SetActiveWindow(form.Handle);
    RunUntil([&] { return typed.size() == 3; });
    EXPECT_EQ(typed, "ann");
}

// The letter that opens a menu may be that of an item, too.
TEST(Window, AKeyThatIsHeldDownOpensAMenuAndChoosesNothing) {
    TWindowWithMenu form({MenuItem(2, "&Go on"), MenuItem(3, "&Quit")});
    form.OnMessage = [&, noteChoice = form.OnMessage](TMessage& message) {
        if (message.Msg == WM_SYSCHAR)
            RealDesktop().OpenMenu(form.Handle, 1);
        noteChoice(message);
    };
    HoldKey("alt", true);
    HoldKey("g", true);
    RunFor(1200); // X repeats a key after less
    HoldKey("g", false);
    HoldKey("alt", false);
    EXPECT_TRUE(MenuOrDialogWaits());
    EXPECT_EQ(form.Chosen, 0);
    Key("g");
    EXPECT_TRUE(RunUntil([&] { return form.Chosen == 2; }));
}

TEST(Window, LetterChoosesTheMarkedItemOfTwo) {
    TMenuEntry challenge = MenuItem(3, "New &Challenge");
    challenge.Items = {MenuItem(4, "First")};
    TWindowWithMenu form({MenuItem(2, "New &Custom Game..."), challenge});
    const auto open = [&] {
        RealDesktop().OpenMenu(form.Handle, 1);
        EXPECT_TRUE(RunUntil(MenuOrDialogWaits));
    };
    open();
    Key("c");
    EXPECT_TRUE(RunUntil([&] { return form.Chosen == 2; }));
    open();
    Key("Down");
    Key("c"); // which opens what the item leads to
    Key("Return");
    EXPECT_TRUE(RunUntil([&] { return form.Chosen == 4; }));
}

// As they come from X where the only layout is Russian. Some remote desktops send Ctrl+Alt for AltGr.
TEST(Window, KeysWithCtrlTypeNoText) {
    TRealWindow form(Form({100, 100, 500, 400}));
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilActive(form.Handle);
    QString typed;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_CHAR)
            typed += message.Char;
    };
    const auto press = [](int key, quint32 scanCode, const QString& text, Qt::KeyboardModifiers more = {}) {
        QKeyEvent event(QEvent::KeyPress, key, Qt::ControlModifier | more, scanCode, 0, 0, text);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    };
    press(Qt::Key_1, 10, "1");
    press(Qt::Key_3, 12, "\x1b");                  // as Esc does
    press(Qt::Key_X, 53, "\x18", Qt::AltModifier); // as Ctrl+X does, which cuts
    press(0x424, 38, QString::fromUtf8("ф"));
    press(Qt::Key_At, 24, "@", Qt::AltModifier);
    press(0x20AC, 26, QString::fromUtf8("€"), Qt::AltModifier);
    press(0x141, 46, QString::fromUtf8("ł"), Qt::AltModifier);
    EXPECT_TRUE(RunUntil([&] { return typed.contains(QString::fromUtf8("ł")); }));
    EXPECT_EQ(typed, QString::fromUtf8("\x01@€ł")); // the first selects all
}

// So that a menu's "Ctrl+1" works there, too. A release is that of the same key, whatever was let go before.
TEST(Window, KeysAboveTheLettersAreDigitsOnAllKeyboards) {
    TRealWindow form(Form({100, 100, 500, 400}));
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilActive(form.Handle);
    QString pressed;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_KEYDOWN)
            pressed += QChar(message.Key);
    };
    const auto press = [](int key, quint32 scanCode, Qt::KeyboardModifiers modifiers, const QString& text) {
        QKeyEvent event(QEvent::KeyPress, key, modifiers, scanCode, 0, 0, text);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    };
    press(Qt::Key_Ampersand, 10, Qt::ControlModifier, "&");                    // French
    press(Qt::Key_At, 11, Qt::ControlModifier | Qt::ShiftModifier, QString()); // American
    press(0x2116, 12, Qt::ControlModifier | Qt::ShiftModifier, QString());     // Russian
    press(Qt::Key_Ampersand, 10, Qt::NoModifier, "&");
    press(Qt::Key_Comma, 58, Qt::NoModifier, ","); // French, too: no M
    EXPECT_TRUE(RunUntil([&] { return pressed.size() == 5; }));
    EXPECT_EQ(pressed, QString("1231") + QChar(0));
}

// Else it would also press what a button has become meanwhile.
TEST(Window, AKeyHeldDownWithAltPressesAButtonOnce) {
    TRealWindow form(Form({100, 100, 500, 400}));
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilActive(form.Handle);
    QString typed;
    int downs = 0;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_SYSCHAR)
            typed += message.Char;
        downs += message.Msg == WM_SYSKEYDOWN;
    };
    const struct {
        QEvent::Type Type;
        quint64 Time;
        bool Repeated;
    } events[] = {{QEvent::KeyPress, 1000, false},
                  {QEvent::KeyPress, 1500, true},
                  {QEvent::KeyRelease, 1540, false}, // as Qt tells when the next press is late
                  {QEvent::KeyPress, 1540, false}};
    for (const auto& [type, time, repeated] : events) {
        QKeyEvent event(type, Qt::Key_C, Qt::AltModifier, "c", repeated);
        event.setTimestamp(time);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }
    EXPECT_TRUE(RunUntil([&] { return downs == 3; }));
    EXPECT_EQ(typed, "c");
}

static void LeadKeysToMenuBar() {
    Key("alt");
    EXPECT_TRUE(RunUntil([] { return dynamic_cast<QMenuBar*>(QApplication::focusWidget()) != nullptr; }));
}

TEST(Window, GetsLettersWithAltAlsoWhileTheMenuBarHasTheKeys) {
    TWindowWithMenu form;
    QString typed;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_SYSCHAR)
            typed += message.Char;
    };
    for (const QString letter : {"s", "g"}) { // the second one is also the menu's
        LeadKeysToMenuBar();
        Key("alt+" + letter);
        ASSERT_TRUE(RunUntil([&] { return typed.endsWith(letter); }));
    }
}

TEST(Window, GetsTheKeysAgainWhenTheUserComesBackFromAnotherOne) {
    TWindowWithMenu form;
    QString typed;
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_CHAR)
            typed += message.Char;
    };
    LeadKeysToMenuBar();
    TRealWindow other(Form({600, 100, 800, 400}));
    ShowWindow(other.Handle, TShowState::Show);
    RunUntilActive(other.Handle);
    SetActiveWindow(form.Handle);
    RunUntilActive(form.Handle);
    Type("5");
    RunFor(300);
    EXPECT_EQ(typed, "5");
}

TEST(Window, ShowsThatTheMenuBarHasTheKeysButTakesNoShortcuts) {
    TWindowWithMenu form;
    const TPoint besideTheText = ClientToScreen(form.Handle, {7, -10});
    const auto isMarked = [=] { return Screenshot().pixelColor(besideTheText) != ToQColor(clMenu); };
    ASSERT_TRUE(RunUntil([=] { return !isMarked(); }));
    bool shortcut = false;
    form.OnMessage = [&](TMessage& message) {
        shortcut = shortcut || (message.Msg == WM_KEYDOWN && message.Key == 'M' && message.Shift == ssCtrl);
    };
    Key("alt");
    EXPECT_TRUE(RunUntil(isMarked));
    Key("ctrl+m");
    EXPECT_TRUE(RunUntil([&] { return shortcut && !isMarked(); }));
}

// The desktop's own idea of who comes next must not get in between.
TEST(Window, ActivationFollowsTheProgram) {
    QStringList log; // also of the windows' end
    int characters = 0;
    TRealWindow main(Form({100, 100, 500, 400}));
    TRealWindow other(Form({600, 100, 900, 400}));
    TRealWindow dialog(Form({200, 200, 700, 500}));
    const auto logActivation = [&log](TRealWindow& window, const QString& name) {
        window.OnMessage = [&log, name](TMessage& message) {
            if (message.Msg == WM_ACTIVATE)
                log << name + (message.Flag ? '+' : '-');
        };
    };
    logActivation(main, "main");
    logActivation(other, "other");
    logActivation(dialog, "dialog");
    ShowWindow(other.Handle, TShowState::Show);
    ShowWindow(main.Handle, TShowState::Show);
    RunUntilActive(main.Handle);
    RunFor(500);
    ShowWindow(dialog.Handle, TShowState::Show);
    RunUntilActive(dialog.Handle);
    RunFor(500);
    ShowWindow(dialog.Handle, TShowState::Hide);
    RunUntilActive(main.Handle);
    RunFor(500);
    EXPECT_EQ(log.join(' '), "other+ other- main+ main- dialog+ dialog- main+");
    Type("x");
    main.OnMessage = [&](TMessage& message) { characters += message.Msg == WM_CHAR; };
    EXPECT_TRUE(RunUntil([&] { return characters == 1; }));

    log.clear();
    Click(ClientToScreen(other.Handle, {250, 200}));
    EXPECT_TRUE(RunUntil([&] { return !log.empty(); }));
    RunFor(500);
    EXPECT_EQ(log.join(' '), "other+");
}

TEST(Window, StaysTheSameInAnotherFrame) {
    TRealWindow form(Form({100, 100, 500, 400}));
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilShown(form.Handle);
    SetWindowFrame(form.Handle, {});
    SetWindowPos(form.Handle, NoWindow, {200, 200, 450, 350}, SWP_NOZORDER);
    RunUntilShown(form.Handle);
    EXPECT_EQ(Screenshot().copy({200, 200, 250, 150}), ComposedPicture(form.Handle));
}

TEST(Window, LeavesNothingBehindOnAScaledScreen) {
    if (!StartedWith("QT_SCALE_FACTOR", "1.5"))
        return;
    EXPECT_EQ(ScreenDensity(), 2);
    TRealWindow form(Form({100, 100, 400, 300}));
    ShowWindow(form.Handle, TShowState::Show);
    EXPECT_TRUE(RunUntil([] { return Screenshot().pixelColor(300, 400) == QColor(Qt::yellow); }));
    RunFor(500);
    const QImage before = Screenshot();
    for (int i = 0; i < 6; ++i) {
        const TRect area = TRect::Bounds(50 + 21 * i, 50 + 16 * i, 20, 10);
        TCanvas canvas(WindowContext(form.Handle));
        canvas.Brush.SetColor(clBlue);
        canvas.FrameRect(area);
        EXPECT_TRUE(RunUntil([&] { return Screenshot() != before; }));
        Invalidate(form.Handle, &area);
        EXPECT_TRUE(RunUntil([&] { return Screenshot() == before; }));
    }
}

static void SetDotsPerInch(const QString& settings, int dots) {
    QFile file(settings);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("Xft/DPI " + QByteArray::number(dots * 1024) + '\n');
}

TEST(Window, FillsItsPlaceWhenTheScaleChanges) {
    if (QStandardPaths::findExecutable("xsettingsd").isEmpty())
        GTEST_SKIP() << "there is no xsettingsd here";
    const QTemporaryDir folder;
    const QString first = folder.filePath("settings");
    SetDotsPerInch(first, 96);
    if (!StartedWith("TEST_SETTINGS", first))
        return;
    TRealWindow form(Form({100, 100, 400, 300}));
    ShowWindow(form.Handle, TShowState::Show);
    RunUntilShown(form.Handle);
    SetDotsPerInch(qEnvironmentVariable("TEST_SETTINGS"), 144);
    const QString self = QString::number(QCoreApplication::applicationPid());
    QProcess::execute("pkill", {"-HUP", "--parent", self, "xsettingsd"}); // it reads them anew
    const TRect surface = SurfaceRect(form.Handle);
    const QPoint inCorner(surface.Right * 3 / 2 - 5, surface.Bottom * 3 / 2 - 5);
    EXPECT_TRUE(RunUntil([&] { return Screenshot().pixelColor(inCorner) == Qt::yellow; }));
}
