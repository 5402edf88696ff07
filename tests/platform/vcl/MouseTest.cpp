#include "TestControls.h"

#include "Application.h"
#include "Handlers.h"
#include "Hooks.h"
#include "Input.h"
#include "Metrics.h"
#include "Pointer.h"
#include "Screen.h"

#include <gtest/gtest.h>

namespace {

class TMouseTest : public testing::Test {
public:
    TLog Log;
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);

    TTestControl* Logged(const char* name, const TRect& bounds) {
        auto* control = Add(Form.get(), name, bounds);
        control->SetTabStop(false);
        control->Log = &Log;
        return control;
    }
};

} // namespace

using MouseInput = TMouseTest;

TEST_F(MouseInput, SecondPressIsADoubleClickWhenItComesSoonAndIsWanted) {
    const std::string twoClicks = "x down, x click, x up, x down, x click, x up";
    const std::string doubleClick = "x down, x click, x up, x double click, x double down, x up";
    auto* x = Logged("x", {10, 10, 100, 100});
    Form->Show();
    const auto clickTwice = [&](int pause) {
        Log.clear();
        desktop.Click(x->Handle(), {5, 5});
        desktop.Wait(pause);
        desktop.Press(x->Handle(), {7, 5});
        desktop.Release(x->Handle(), {7, 5});
        desktop.Wait(1000);
        return Joined(Log);
    };
    EXPECT_EQ(clickTwice(300), doubleClick);
    EXPECT_EQ(clickTwice(600), twoClicks);
    x->SetControlStyle(x->ControlStyle() & ~TControlStyle(csDoubleClicks));
    EXPECT_EQ(clickTwice(300), twoClicks);
}

TEST_F(MouseInput, GoesToWhoeverHasTheCapture) {
    const auto other = NewOwned<TTestForm>(nullptr);
    auto* x = Logged("x", {10, 10, 50, 50});
    auto* y = Add(other.get(), "y", {10, 10, 50, 50});
    y->SetTabStop(false);
    other->Show();
    Form->Show();
    TLog heard;
    HWND winner = NoWindow;
    const int hook = SetHook(THookPoint::BeforeWindow, [&](HWND window, TMessage& message) {
        if (message.Msg == WM_CAPTURECHANGED && window == x->Handle())
            winner = message.Other;
        return false;
    });
    x->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) { SetCapture(y->Handle()); };
    y->OnMouseMove = [&](QObject*, TShiftState, int left, int top) {
        heard << QString("move %1 %2").arg(left).arg(top);
    };
    y->OnMouseUp = [&](QObject*, TMouseButton, TShiftState, int left, int top) {
        heard << QString("up %1 %2").arg(left).arg(top);
    };
    desktop.Press(x->Handle(), {5, 5});
    EXPECT_EQ(winner, y->Handle());
    heard.clear();
    desktop.Release(NoWindow, {20, 30}); // moves there first, outside of both forms, which stand at 100, 100
    RemoveHook(hook);
    EXPECT_EQ(Joined(heard), "move -90 -80, up -90 -80");
    EXPECT_EQ(Joined(Log), "x down");
}

TEST_F(MouseInput, EntersAndLeavesTheControlAndItsParents) {
    auto* panel = Logged("panel", {0, 0, 100, 100});
    auto* graphic = Add<TTestGraphic>(panel, "graphic", {0, 0, 50, 50});
    TLog heard;
    const auto listen = [&](TControl* control) {
        control->OnMouseEnter = [&heard, control](QObject*) { heard << control->Name() + " in"; };
        control->OnMouseLeave = [&heard, control](QObject*) { heard << control->Name() + " out"; };
    };
    listen(panel);
    listen(graphic);
    Form->Show();
    desktop.MoveTo(panel->Handle(), {10, 10});
    desktop.MoveTo(panel->Handle(), {60, 60});
    desktop.Press(panel->Handle(), {60, 60});
    desktop.MoveTo(panel->Handle(), {10, 10}); // captured
    desktop.MoveTo(panel->Handle(), {110, 10});
    desktop.Release(panel->Handle(), {110, 10});
    desktop.MoveTo(panel->Handle(), {10, 10});
    desktop.LeaveWithMouse();
    EXPECT_EQ(Joined(heard), "graphic in, graphic out, panel in, panel out, graphic in, graphic out");
    for (TControl* taken : std::initializer_list<TControl*>{graphic, panel}) {
        heard.clear();
        desktop.MoveTo(panel->Handle(), {10, 10});
        TWinControl* parent = taken->Parent();
        taken->SetParent(nullptr);
        EXPECT_EQ(Joined(heard), "graphic in, graphic out");
        taken->SetParent(parent);
    }
}

TEST_F(MouseInput, WheelGoesToThePointerThenToTheFocus) {
    auto* focused = Logged("focused", {0, 0, 50, 50});
    auto* under = Logged("under", {50, 0, 100, 50});
    focused->SetTabStop(true);
    Form->Show();
    int rows = 0;
    focused->OnMouseWheel = [&](QObject*, TShiftState, int delta, const TPoint&, bool& handled) {
        rows += delta / 120 * Metrics().WheelScrollLines;
        handled = true;
    };
    for (int i = 0; i < 8; ++i)
        desktop.Wheel(under->Handle(), {5, 5}, -15); // a touchpad's small steps
    EXPECT_EQ(rows, -3);
    under->OnMouseWheelUp = [&](QObject*, TShiftState, const TPoint&, bool& handled) {
        ++rows;
        handled = true;
    };
    desktop.Wheel(under->Handle(), {5, 5}, 120);
    EXPECT_EQ(rows, -2);
}

TEST_F(MouseInput, CursorIsTheControlsUnlessTheScreenHasOne) {
    auto* x = Logged("x", {0, 0, 50, 50});
    auto* graphic = Add<TTestGraphic>(x, "graphic", {0, 0, 20, 20});
    x->SetCursor(crHandPoint);
    Form->Show();
    desktop.MoveTo(x->Handle(), {10, 10});
    EXPECT_EQ(desktop.Pointer, crHandPoint); // the parent's
    graphic->SetCursor(crCross);
    EXPECT_EQ(desktop.Pointer, crCross);
    Screen().SetCursor(crHourGlass);
    EXPECT_EQ(desktop.Pointer, crHourGlass);
    desktop.MoveTo(x->Handle(), {30, 30});
    EXPECT_EQ(desktop.Pointer, crHourGlass);
    Screen().SetCursor(crDefault);
    EXPECT_EQ(desktop.Pointer, crHandPoint);
    desktop.MoveTo(x->Handle(), {60, 60});
    EXPECT_EQ(desktop.Pointer, crArrow);
    desktop.MoveTo(x->Handle(), {30, 30});
    desktop.MoveTo(Add(x, "window", {40, 40, 50, 50})->Handle(), {5, 5});
    EXPECT_EQ(desktop.Pointer, crArrow);
}

TEST_F(MouseInput, ReleaseIsDroppedWithItsPress) {
    auto* field = Add(Form.get(), "field", {0, 0, 50, 50});
    auto* x = Logged("x", {50, 0, 100, 50});
    x->SetTabStop(true); // takes the focus
    Form->Show();
    field->SetFocus();
    field->OnExit = [](QObject*) { throw EAbort(); };
    Log.clear();
    desktop.Press(x->Handle(), {5, 5});
    desktop.Release(x->Handle(), {5, 5});
    EXPECT_EQ(Joined(Log), "");
    field->OnExit = nullptr;
    desktop.Press(x->Handle(), {5, 5}); // no double click
    EXPECT_EQ(Log.last(), "x down");
    desktop.Release(x->Handle(), {5, 5});
}

TEST_F(MouseInput, EndsForControlsThatHide) {
    auto* graphic = Add<TTestGraphic>(Form.get(), "graphic", {0, 0, 50, 50});
    graphic->OnClick = [&](QObject*) { Log << "click"; };
    graphic->OnMouseUp = [&](QObject*, TMouseButton, TShiftState, int x, int) { Log << QString::number(x); };
    Form->Show();
    desktop.Press(Form->Handle(), {5, 5});
    graphic->Hide();
    EXPECT_EQ(Joined(Log), "-1"); // so that nothing goes on looking pressed
    EXPECT_EQ(CaptureControl(), nullptr);
    graphic->Show();
    desktop.Release(Form->Handle(), {5, 5});
    EXPECT_FALSE(Log.contains("click"));
}

// Its window goes as it leaves its parent, which ends the press.
TEST_F(MouseInput, AControlThatIsMovedHasOneWindowWhateverItsHandlerDoes) {
    auto* old = Logged("old", {60, 10, 100, 50});
    auto* other = Logged("other", {110, 10, 150, 50});
    Form->Show();
    const auto putInto = [](TTestControl* x, TWinControl* parent) {
        x->SetParent(nullptr);
        x->SetParent(parent);
    };
    const struct {
        std::function<void(TTestControl*)> Do;
        TWinControl* Parent; // in the end
    } rows[] = {
        {[&](TTestControl* x) { putInto(x, other); }, other},
        {[&](TTestControl* x) { putInto(x, old); }, Form.get()},
        {[&](TTestControl* x) { x->RecreateWnd(); }, Form.get()},
    };
    for (const auto& row : rows) {
        auto* x = Add(old, "x", {0, 0, 20, 20});
        auto* inner = Add(x, "inner", {15, 15, 20, 20});
        x->OnMouseUp = [&](QObject*, TMouseButton, TShiftState, int, int) { row.Do(x); };
        desktop.Press(x->Handle(), {5, 5});
        x->SetParent(Form.get());
        EXPECT_EQ(x->Parent(), row.Parent);
        EXPECT_EQ(GetParent(x->Handle()), row.Parent->Handle());
        EXPECT_EQ(GetParent(inner->Handle()), x->Handle());
        EXPECT_TRUE(ChildWindows(old->Handle()).empty());
        desktop.Release(x->Handle(), {5, 5});
        Free(x);
        EXPECT_TRUE(ChildWindows(other->Handle()).empty());
    }

    const auto windows = desktop.Windows;
    auto* docked = New<TTestForm>(nullptr);
    docked->Show();
    auto* x = Add(docked, "x", {0, 0, 20, 20});
    x->OnMouseUp = [=](QObject*, TMouseButton, TShiftState, int, int) { docked->RecreateWnd(); };
    desktop.Press(x->Handle(), {5, 5});
    docked->SetParent(Form.get());
    EXPECT_EQ(GetParent(docked->Handle()), Form->Handle());
    EXPECT_EQ(desktop.Windows, windows);
}

// The window on the desktop that it had is active, and goes.
TEST_F(MouseInput, AFormIsDockedWhateverIsDoneEachTimeThatItsWindowGoes) {
    const TSilentErrors silent;
    Form->Show();
    const std::function<void(TForm*)> deeds[] = {
        [](TForm* docked) { docked->RecreateWnd(); },
        [](TForm*) { throw EInvalidOperation("No"); },
    };
    for (const auto& act : deeds) {
        auto* docked = New<TTestForm>(Form.get());
        docked->Show();
        int calls = 0;
        const int hook = SetHook(THookPoint::BeforeWindow, [&](HWND window, TMessage& message) {
            if (message.Msg == WM_SHOWWINDOW && !message.Flag && window == docked->Handle() && ++calls < 100)
                act(docked); // else it would go on for ever
            return false;
        });
        Attempt([&] { docked->SetParent(Form.get()); });
        RemoveHook(hook);
        EXPECT_GT(calls, 0);
        EXPECT_LT(calls, 100);
        EXPECT_EQ(docked->Parent(), Form.get());
        EXPECT_TRUE(docked->Showing());
        EXPECT_EQ(ChildWindows(Form->Handle()).size(), 1);
        Free(docked);
    }
}

// Dragging

TEST_F(MouseInput, DragsToATargetThatAccepts) {
    auto* source = Logged("source", {0, 0, 50, 50});
    auto* target = Logged("target", {50, 0, 100, 50});
    Form->Show();
    source->SetDragMode(dmAutomatic);
    source->OnStartDrag = [&](QObject*, TDragObject*&) { Log << "start"; };
    source->OnEndDrag = [&](QObject*, QObject* taker, int x, int y) {
        Log << QString("end %1 %2 %3").arg(taker ? "taken" : "none").arg(x).arg(y);
    };
    target->OnDragOver = [&](QObject* what, QObject* dragged, int x, int, TDragState state, bool& accept) {
        EXPECT_EQ(what, target);
        EXPECT_EQ(dragged, source);
        Log << (state == dsDragEnter ? "enter" : state == dsDragLeave ? "leave" : "over");
        accept = x < 30;
    };
    target->OnDragDrop = [&](QObject*, QObject*, int x, int y) {
        Log << QString("drop %1 %2").arg(x).arg(y);
    };

    desktop.Press(source->Handle(), {40, 10});
    desktop.MoveTo(source->Handle(), {44, 10}); // not yet
    desktop.MoveTo(source->Handle(), {45, 10});
    EXPECT_EQ(desktop.Pointer, crNoDrop);
    desktop.MoveTo(target->Handle(), {10, 10});
    EXPECT_EQ(desktop.Pointer, crDrag);
    desktop.MoveTo(target->Handle(), {40, 10});
    EXPECT_EQ(desktop.Pointer, crNoDrop);
    desktop.Release(target->Handle(), {20, 10});
    EXPECT_EQ(Joined(Log), "source down, start, enter, over, over, over, leave, drop 20 10, end taken 20 10");

    Log.clear();
    desktop.Click(source->Handle(), {10, 10});
    EXPECT_EQ(Joined(Log), "source down, source click, source up");
    desktop.Wait(1000);
    Log.clear();
    desktop.Drag(source->Handle(), {10, 10}, {60, 60}); // nobody there takes it
    EXPECT_EQ(Joined(Log), "source down, start, end none 0 0");
    Log.clear();
    desktop.Wait(1000);
    desktop.Press(source->Handle(), {10, 10});
    desktop.MoveTo(target->Handle(), {20, 10});
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Joined(Log), "source down, start, enter, over, leave, end none 0 0");
    desktop.Release(target->Handle(), {20, 10});
}

// As a container is dragged by what fills it.
TEST_F(MouseInput, APressStaysAClickWhereItWasUntilItDrags) {
    auto* source = Logged("source", {0, 0, 50, 50});
    auto* inner = Add(source, "inner", {0, 0, 50, 50});
    inner->Log = &Log;
    inner->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) {
        source->BeginDrag(/*immediate*/ false);
    };
    source->OnStartDrag = [&](QObject*, TDragObject*&) { Log << "start"; };
    source->OnEndDrag = [&](QObject*, QObject*, int, int) { Log << "end"; };
    Form->Show();
    inner->SetFocus();
    Log.clear();
    desktop.Click(inner->Handle(), {10, 10});
    EXPECT_EQ(Joined(Log), "inner down, inner click, inner up");
    desktop.Wait(1000);
    Log.clear();
    desktop.Drag(inner->Handle(), {10, 10}, {60, 60});
    EXPECT_EQ(Joined(Log), "inner down, start, end");
}

TEST_F(MouseInput, WhoIsLeftByADragMayEndIt) {
    auto* source = Logged("source", {0, 0, 50, 50});
    auto* left = Logged("left", {50, 0, 100, 50});
    auto* next = Logged("next", {100, 0, 150, 50});
    left->OnDragOver = [&](QObject*, QObject*, int, int, TDragState state, bool&) {
        if (state == dsDragLeave)
            source->EndDrag(/*drop*/ false);
    };
    next->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool&) { ADD_FAILURE() << "too late"; };
    Form->Show();
    source->BeginDrag(/*immediate*/ true);
    desktop.MoveTo(left->Handle(), {10, 10});
    desktop.MoveTo(next->Handle(), {10, 10});
    EXPECT_FALSE(source->Dragging());
}
