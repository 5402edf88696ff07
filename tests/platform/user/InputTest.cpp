#include "Exceptions.h"
#include "Hooks.h"
#include "RecordedStyles.h"
#include "Regional.h"
#include "TestWindow.h"

#include <gtest/gtest.h>

// Writes down the messages of the mouse, the keyboard, focus and activation that a window gets.
static std::function<bool(TMessage&)> Log(QStringList& log, const QString& name) {
    return [&log, name](TMessage& message) {
        const TPoint p = message.Point;
        const QString point = QStringLiteral("%1,%2").arg(p.X).arg(p.Y);
        static const std::map<int, QString> names = {
            {WM_MOUSEMOVE, "move"},      {WM_LBUTTONDOWN, "down"},
            {WM_LBUTTONUP, "up"},        {WM_LBUTTONDBLCLK, "double"},
            {WM_CAPTURECHANGED, "lost"}, {WM_CANCELMODE, "cancel"},
            {WM_KEYDOWN, "key"},         {WM_CHAR, "char"},
            {WM_KEYUP, "keyup"},         {WM_SETFOCUS, "focus"},
            {WM_KILLFOCUS, "blur"},      {WM_ACTIVATE, "activate"},
            {WM_ACTIVATEAPP, "program"}, {WM_NCLBUTTONDOWN, "ncdown"},
            {WM_MOUSELEAVE, "leave"},    {WM_MOUSEWHEEL, "wheel"},
            {WM_CONTEXTMENU, "context"},
        };
        const auto found = names.find(message.Msg);
        if (found == names.end())
            return false;
        QString line = name + ' ' + found->second;
        if (message.Msg >= WM_MOUSEMOVE && message.Msg <= WM_LBUTTONDBLCLK)
            line += ' ' + point;
        if (message.Msg == WM_CHAR)
            line += ' ' + QString(message.Char);
        if (message.Msg == WM_ACTIVATE || message.Msg == WM_ACTIVATEAPP)
            line += message.Flag ? " on" : " off";
        log << line;
        return false;
    };
}

TEST(Capture, GetsAllMouseMessagesInItsOwnCoordinates) {
    HWND winner = NoWindow;
    QStringList log;
    TTestWindow form1({0, 0, 100, 100});
    TTestWindow x(form1, {10, 10, 50, 50});
    TTestWindow form2({200, 200, 300, 300});
    TTestWindow y(form2, {10, 10, 50, 50});
    desktop.Process();
    x.OnMessage = [&, logged = Log(log, "x")](TMessage& message) {
        logged(message);
        if (message.Msg == WM_LBUTTONDOWN) {
            SetCapture(x.Handle);
            SetCapture(y.Handle);
        }
        if (message.Msg == WM_CAPTURECHANGED)
            winner = message.Other;
        return false;
    };
    desktop.Press(x.Handle, {1, 1});
    log.clear();
    y.OnMessage = Log(log, "y");
    desktop.Release(form1.Handle, {5, 5});
    EXPECT_EQ(winner, y.Handle);
    EXPECT_EQ(log.join(", "), "y move -205,-205, y up -205,-205");

    log.clear();
    EnableWindow(form2.Handle, false);
    EXPECT_EQ(log.join(", "), "y cancel, y lost");
    EXPECT_EQ(GetCapture(), NoWindow);
}

TEST(Mouse, ASecondPressSoonAndNearIsADoubleClick) {
    QStringList log;
    TTestWindow window({0, 0, 100, 100});
    const struct {
        int Pause;
        TPoint Second;
        const char* Presses;
    } cases[] = {{300, {14, 10}, "down double"}, {600, {10, 10}, "down down"}, {300, {15, 10}, "down down"}};
    for (const auto& [pause, second, presses] : cases) {
        log.clear();
        window.OnMessage = [&](TMessage& message) {
            if (message.Msg == WM_LBUTTONDOWN || message.Msg == WM_LBUTTONDBLCLK)
                log << (message.Msg == WM_LBUTTONDOWN ? "down" : "double");
            return false;
        };
        desktop.Click(window.Handle, {10, 10});
        desktop.Wait(pause);
        desktop.Press(window.Handle, second);
        desktop.Release(window.Handle, second);
        EXPECT_EQ(log.join(' '), presses);
    }
    log.clear();
    desktop.Click(window.Handle, {10, 10});
    desktop.Wheel(window.Handle, {10, 10}, -WheelNotch); // now the pointer is over something else
    desktop.Press(window.Handle, {10, 10});
    desktop.Release(window.Handle, {10, 10});
    EXPECT_EQ(log.join(' '), "down down");
}

// As the one that ends scrolling by the middle button.
TEST(Mouse, APressThatALoopDropsBeginsNoDoubleClick) {
    QStringList log;
    TTestWindow window({0, 0, 100, 100});
    window.OnMessage = Log(log, "window");
    QueueMouseInput({TMouseInput::TKind::Press, window.Handle, {10, 10}, mbLeft, 0, {}});
    TQueuedMessage dropped;
    EXPECT_TRUE(PeekMessage(dropped, window.Handle, WM_LBUTTONDOWN, WM_LBUTTONDOWN, /*remove*/ true));
    desktop.Release(window.Handle, {10, 10});
    desktop.Press(window.Handle, {10, 10});
    desktop.Release(window.Handle, {10, 10});
    log.removeAll("window move 10,10");
    EXPECT_EQ(log.join(", "), "window up 10,10, window down 10,10, window up 10,10");
}

TEST(Mouse, GoesToTheDeepestEnabledWindow) {
    TTestWindow form({0, 0, 100, 100});
    TTestWindow behind(form, {0, 0, 50, 50});
    TTestWindow front(form, {10, 10, 50, 50});
    TTestWindow inner(front, {10, 10, 30, 30});
    EXPECT_EQ(WindowFromPoint({25, 25}), inner.Handle);
    EnableWindow(inner.Handle, false);
    EXPECT_EQ(WindowFromPoint({25, 25}), front.Handle);
    EnableWindow(front.Handle, false);
    EXPECT_EQ(WindowFromPoint({25, 25}), form.Handle) << "never through a disabled window";
    EnableWindow(form.Handle, false);
    EXPECT_EQ(WindowFromPoint({25, 25}), NoWindow);
}

TEST(Mouse, AFormUnderADialogGetsNothingAndKnowsThatThePointerLeft) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    desktop.MoveTo(form.Handle, {5, 5});
    form.OnMessage = Log(log, "form");
    EnableWindow(form.Handle, false);
    desktop.Click(form.Handle, {6, 6});
    EXPECT_EQ(log.join(", "), "form leave");
}

TEST(Mouse, ThePointerIsWhereItIsAlsoOutsideOfAllWindows) {
    TPoint atLeave;
    TTestWindow form({0, 0, 100, 100});
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_MOUSELEAVE)
            atLeave = GetCursorPos();
        return false;
    };
    desktop.MoveTo(form.Handle, {95, 50});
    desktop.LeaveWithMouse({110, 50});
    EXPECT_EQ(atLeave, (TPoint{110, 50}));
    EXPECT_EQ(GetCursorPos(), (TPoint{110, 50}));
    desktop.MoveTo(form.Handle, {90, 50});
    EXPECT_EQ(GetCursorPos(), (TPoint{90, 50}));
}

TEST(Mouse, WheelIsOfferedFromThePointerToTheFocus) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    TTestWindow list(form, {0, 0, 50, 100});
    TTestWindow under(form, {50, 0, 100, 100});
    SetFocus(list.Handle);
    const auto take = [&log](const QString& name, bool takes) {
        return [=, &log](TMessage& message) {
            if (message.Msg == WM_MOUSEWHEEL) {
                log << name + QString::number(message.Delta);
                message.Result = takes;
            }
            return message.Msg == WM_MOUSEWHEEL;
        };
    };
    const auto turned = [&](int delta, int times = 1) {
        log.clear();
        for (int i = 0; i < times; ++i)
            desktop.Wheel(form.Handle, {75, 5}, delta);
        return log.join(", ").toStdString();
    };
    list.OnMessage = take("list ", true);
    under.OnMessage = take("under ", true);
    EXPECT_EQ(turned(-15, 8), "under -120") << "the steps of a touchpad add up to one notch";

    list.OnMessage = take("button ", false);
    form.OnMessage = take("form ", false);
    under.OnMessage = take("under ", false);
    EXPECT_EQ(turned(240), "under 240, form 240, button 240") << "nobody is asked twice";
    SetCapture(list.Handle);
    EXPECT_EQ(turned(120), "button 120, form 120, under 120");
    ReleaseCapture();

    TTestWindow behindDialog({200, 0, 300, 100});
    SetFocus(list.Handle);
    EnableWindow(behindDialog.Handle, false);
    log.clear();
    desktop.Wheel(behindDialog.Handle, {5, 5}, 120);
    EXPECT_EQ(log.join(", "), "button 120, form 120");

    TWindowParams params;
    params.Bounds = {300, 0, 400, 100};
    params.Visible = true;
    params.NoActivate = true;
    TTestWindow popup(params);
    TTestWindow dropped(popup, {0, 0, 100, 100});
    dropped.OnMessage = take("dropped ", false);
    EXPECT_EQ(turned(120), "dropped 120") << "an open list keeps what lies behind it still";
}

// Two fingers never move quite straight down.
TEST(Mouse, WheelAddsUpSmallStepsWhateverGoesSideways) {
    int turned = 0;
    TTestWindow window({0, 0, 100, 100});
    window.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_MOUSEWHEEL)
            turned += message.Delta;
        return false;
    };
    for (const int step : {WheelNotch / 2, -WheelNotch / 2}) {
        turned = 0;
        for (const int delta : {step, 0, step})
            desktop.Wheel(window.Handle, {10, 10}, delta);
        EXPECT_EQ(turned, 2 * step);
    }
}

TEST(Mouse, AsksForTheCursorAndForContextMenus) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    TTestWindow child(form, {0, 0, 50, 50});
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_SETCURSOR) {
            ShowCursorShape(crHandPoint);
            message.Result = 1;
        }
        if (message.Msg == WM_CONTEXTMENU)
            log << QStringLiteral("%1,%2").arg(message.Point.X).arg(message.Point.Y);
        return message.Msg == WM_SETCURSOR;
    };
    desktop.Click(child.Handle, {5, 6}, mbRight);
    EXPECT_EQ(desktop.Pointer, crHandPoint);
    desktop.Key(VK_APPS);
    EXPECT_EQ(log.join(' '), "5,6 -1,-1");
}

TEST(Keyboard, ThePostedCharacterComesAfterItsKey) {
    QStringList log;
    TTestWindow window({0, 0, 100, 100});
    window.OnMessage = Log(log, "w");
    desktop.Type("a");
    EXPECT_EQ(log.join(", "), "w key, w char a, w keyup");

    log.clear();
    window.OnMessage = [&, logged = Log(log, "w")](TMessage& message) {
        message.Result = message.Msg == CN_KEYDOWN;
        return message.Msg == CN_KEYDOWN || logged(message);
    };
    desktop.Type("a");
    EXPECT_EQ(log.join(", "), "w keyup") << "a key taken before types nothing";
}

TEST(Keyboard, ALookForOtherInputLeavesAKeyItsRelease) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    desktop.Process();
    form.OnMessage = Log(log, "form");
    QueueKeyInput({.Pressed = true, .Key = VK_RETURN});
    QueueKeyInput({.Pressed = false, .Key = VK_RETURN});
    TQueuedMessage press;
    EXPECT_FALSE(PeekMessage(press, form.Handle, WM_LBUTTONDOWN, WM_LBUTTONDOWN, /*remove*/ false));
    desktop.Process();
    EXPECT_EQ(log.join(", "), "form key, form keyup");
    EXPECT_FALSE(GetKeyState(VK_RETURN));
}

TEST(Keyboard, ComposedTextStaysBehindTheKeysBeforeIt) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    desktop.Process();
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_CHAR)
            log << message.Char;
        return false;
    };
    QueueActivation(form.Handle); // which ends what was being composed
    QueueKeyInput({.Key = 'A', .Text = "a"});
    QueueComposedText({.Typed = "b"});
    desktop.Process();
    EXPECT_EQ(log.join(' '), "a b");
}

TEST(Keyboard, ACharacterIsLostWithItsWindow) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    TTestWindow other(form, {50, 0, 100, 50});
    auto edit = std::make_unique<TTestWindow>(form, TRect{0, 0, 50, 50});
    SetFocus(edit->Handle);
    other.OnMessage = Log(log, "other");
    edit->OnMessage = [&](TMessage& message) {
        if (message.Msg != WM_KEYDOWN)
            return false;
        DestroyWindow(edit->Handle);
        SetFocus(other.Handle);
        return true;
    };
    desktop.Key(VK_RETURN);
    EXPECT_EQ(log.join(", "), "other focus, other keyup");
}

TEST(Focus, MovesFromWindowToWindowAndAcrossForms) {
    QStringList log;
    TTestWindow form1({0, 0, 100, 100});
    TTestWindow a(form1, {0, 0, 50, 50});
    TTestWindow b(form1, {50, 0, 100, 50});
    TTestWindow form2({200, 0, 300, 100});
    TTestWindow c(form2, {0, 0, 50, 50});
    SetFocus(a.Handle);
    for (const auto& [window, name] :
         {std::pair(&form1, "form1"), {&a, "a"}, {&b, "b"}, {&form2, "form2"}, {&c, "c"}})
        window->OnMessage = Log(log, name);
    SetFocus(b.Handle);
    EXPECT_EQ(log.join(", "), "a blur, b focus");
    log.clear();
    SetFocus(c.Handle);
    EXPECT_EQ(log.join(", "), "b blur, form1 activate off, form2 activate on, c focus");
    log.clear();
    ShowWindow(form2.Handle, TShowState::Hide);
    EXPECT_EQ(log.join(", "), "c blur, form2 activate off, form1 activate on, form1 focus");
}

TEST(Activation, FollowsThePressTheOwnerAndTheDesktop) {
    QStringList log;
    TTestWindow main({0, 0, 100, 100});
    TTestWindow other({200, 0, 300, 100});
    TWindowParams params;
    params.Bounds = {0, 200, 100, 300};
    params.Owner = main.Handle;
    TTestWindow dialog(params);
    ShowWindow(dialog.Handle, TShowState::Show);
    EXPECT_EQ(GetActiveWindow(), dialog.Handle);
    desktop.Press(other.Handle, {5, 5});
    EXPECT_EQ(GetActiveWindow(), other.Handle);
    SetActiveWindow(dialog.Handle);
    ShowWindow(dialog.Handle, TShowState::Hide);
    EXPECT_EQ(GetActiveWindow(), main.Handle) << "the owner, though another one was active later";

    params.NoActivate = true;
    TTestWindow popup(params);
    ShowWindow(popup.Handle, TShowState::Show);
    desktop.Click(popup.Handle, {5, 5});
    EXPECT_EQ(GetActiveWindow(), main.Handle);

    SetCapture(main.Handle);
    main.OnMessage = Log(log, "main");
    desktop.Activate(NoWindow);
    EXPECT_EQ(log.join(", "), "main cancel, main lost, main blur, main activate off, main program off");
    EXPECT_FALSE(ApplicationActive());
    EXPECT_EQ(GetActiveWindow(), NoWindow);

    log.clear();
    EnableWindow(other.Handle, false);
    desktop.Activate(other.Handle);
    EXPECT_EQ(log.join(", "), "main program on, main activate on, main focus")
        << "a dialog keeps the user from it";
}

// A handler of the activation may read anew what the user has pressed; one of the press may open a dialog,
// which then belongs to the pressed window.
TEST(Activation, ComesAfterTheNoticeOfAPressAndBeforeThePress) {
    QStringList log;
    TTestWindow other({0, 0, 100, 100});
    TTestWindow form({200, 0, 300, 100});
    TTestWindow button(form, {0, 0, 50, 50});
    form.OnMessage = Log(log, "form");
    button.OnMessage = [&, logged = Log(log, "button")](TMessage& message) {
        if (message.Msg == WM_MOUSEACTIVATE)
            log << QStringLiteral("notice %1,%2").arg(message.Point.X).arg(message.Point.Y);
        return logged(message);
    };
    for (const HWND active : {other.Handle, NoWindow})
        for (const bool isToldByDesktop : {true, false}) {
            desktop.Activate(active);
            desktop.Wait(600); // no double click
            desktop.MoveTo(button.Handle, {5, 6});
            log.clear();
            if (isToldByDesktop)
                desktop.Press(button.Handle, {5, 6});
            else
                QueueMouseInput({TMouseInput::TKind::Press, form.Handle, {205, 6}, mbLeft, 0, {}});
            desktop.Process();
            log.removeAll("form program on");
            log.removeAll("button move 5,6");
            EXPECT_EQ(log.join(", "), "notice 5,6, form activate on, form focus, button down 5,6");
            desktop.Release(button.Handle, {5, 6});
        }
}

TEST(Activation, FollowsAPressThatNoWindowGets) {
    TTestWindow form({0, 0, 100, 100});
    SetExceptionHandler([] {});
    for (const bool raises : {false, true}) {
        desktop.Activate(NoWindow);
        const int hook = SetHook(THookPoint::BeforeMouse, [=](HWND, const TMessage& message) {
            if (raises && IsMousePress(message.Msg))
                throw Exception("refused");
            return IsMousePress(message.Msg);
        });
        desktop.Click(form.Handle, {5, 5});
        RemoveHook(hook);
        EXPECT_EQ(GetActiveWindow(), form.Handle);
    }
    SetExceptionHandler({});
}

// No release would follow, or the user can't press there any more.
TEST(Activation, EndsAPressThatItsHandlerHasOvertaken) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    TTestWindow button(form, {0, 0, 50, 50});
    const std::function<void()> acts[] = {
        [&] {
            desktop.Release(form.Handle, {80, 80});
        }, // in a dialog
        [&] { EnableWindow(button.Handle, false); },
        [&] { ShowWindow(button.Handle, TShowState::Hide); },
    };
    for (const auto& act : acts) {
        desktop.Activate(NoWindow);
        EnableWindow(button.Handle, true);
        form.OnMessage = [&](TMessage& message) {
            if (message.Msg == WM_ACTIVATE && message.Flag)
                act();
            return false;
        };
        log.clear();
        button.OnMessage = Log(log, "button");
        desktop.Press(button.Handle, {5, 5});
        EXPECT_EQ(log.join(", "), "button move 5,5");
        desktop.Release(form.Handle, {80, 80});
    }
}

// Who is left may open a dialog, which waits for the user to come back.
TEST(Activation, LeavesAProgramThatOpensAWindowMeanwhile) {
    TTestWindow form({0, 0, 100, 100});
    TTestWindow dialog({200, 0, 300, 100});
    SetActiveWindow(form.Handle);
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_ACTIVATE && !message.Flag)
            SetActiveWindow(dialog.Handle);
        return false;
    };
    desktop.Activate(NoWindow);
    EXPECT_EQ(GetActiveWindow(), NoWindow);
    EXPECT_EQ(LastActiveWindow(), dialog.Handle);
}

TEST(Focus, PassesOverAWindowThatHidesOnTheWay) {
    TTestWindow form({0, 0, 100, 100});
    TTestWindow child(form, {0, 0, 50, 50});
    TTestWindow other({200, 0, 300, 100});
    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_ACTIVATE && message.Flag)
            ShowWindow(child.Handle, TShowState::Hide);
        return false;
    };
    SetFocus(child.Handle);
    EXPECT_EQ(GetFocus(), form.Handle);
}

// The press that activates a form may open another window before the desktop's news of the form are read.
TEST(Activation, IsNotTakenBackByOldNews) {
    TTestWindow form({0, 0, 100, 100});
    TTestWindow opened({200, 0, 300, 100});
    SetActiveWindow(form.Handle);
    QueueActivation(form.Handle);
    SetActiveWindow(opened.Handle);
    desktop.Process();
    EXPECT_EQ(GetActiveWindow(), opened.Handle);
    desktop.Activate(form.Handle);
    EXPECT_EQ(GetActiveWindow(), form.Handle);
}

TEST(Desktop, AllWindowsHearOfChangedSettings) {
    QStringList log;
    TTestWindow form({0, 0, 100, 100});
    TTestWindow child(form, {0, 0, 50, 50});
    child.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_SETTINGCHANGE)
            log << QStringLiteral("setting %1%2").arg(message.Value).arg(message.Text);
        if (message.Msg == WM_SYSCOLORCHANGE)
            log << "colours";
        if (message.Msg == WM_THEMECHANGED)
            log << "styles";
        return false;
    };
    SetMetrics(Metrics());
    SetRegional(Regional());
    const TColor scrollBar = GetSysColor(0);
    SetSysColor(0, clRed);
    { const TRecordedStyles styles; }
    EXPECT_EQ(log.join(", "), "setting 42, setting 0intl, colours, styles, styles");
    SetSysColor(0, scrollBar);
}

TEST(Desktop, MovesSizesAndClosesWindows) {
    TSize size;
    QList<int> messages;
    TWindowParams params;
    params.Frame = TWindowFrame::Sizeable;
    params.Bounds = {100, 100, 868, 743};
    TTestWindow form(params);
    SetWindowMenu(form.Handle, {{1, "&Game", {}, true, true, false, {}, {}}});
    ShowWindow(form.Handle, TShowState::Show);
    EXPECT_EQ(GetClientRect(form.Handle), (TRect{0, 0, 760, 597}));
    EXPECT_EQ(SurfaceRect(form.Handle), (TRect{104, 142, 864, 739}));

    form.OnMessage = [&](TMessage& message) {
        if (message.Msg == WM_MOVE || message.Msg == WM_SIZE || message.Msg == WM_CLOSE ||
            message.Msg == WM_NCLBUTTONDOWN)
            messages << message.Msg;
        if (message.Msg == WM_SIZE)
            size = message.Size;
        return message.Msg == WM_CLOSE;
    };
    desktop.StartFrameDrag(form.Handle);
    desktop.MoveWindow(form.Handle, {50, 50, 350, 250});
    desktop.CloseWindow(form.Handle);
    EXPECT_EQ(messages, QList<int>({WM_NCLBUTTONDOWN, WM_MOVE, WM_SIZE, WM_CLOSE}));
    EXPECT_EQ(size, (TSize{300, 200}));
    EXPECT_EQ(GetWindowBounds(form.Handle), (TRect{46, 8, 354, 254}));
}

TEST(Activation, PassesOverWindowsThatMovedIntoOthers) {
    TTestWindow host({0, 0, 100, 100});
    TTestWindow last({300, 0, 400, 100});
    {
        TTestWindow moved({100, 0, 200, 100});
        SetActiveWindow(host.Handle);
        SetActiveWindow(moved.Handle);
        SetActiveWindow(last.Handle);
        SetParent(moved.Handle, host.Handle);
        ShowWindow(last.Handle, TShowState::Hide);
        EXPECT_EQ(GetActiveWindow(), host.Handle);
        SetActiveWindow(moved.Handle);
        EXPECT_EQ(GetActiveWindow(), host.Handle);
    }
    desktop.Process();
    EXPECT_EQ(ChildWindows(NoWindow), (std::vector{last.Handle, host.Handle}));
}
