#include "TestControls.h"

#include "Application.h"
#include "Buttons.h"
#include "Edits.h"
#include "Handlers.h"
#include "Input.h"
#include "Labels.h"
#include "Screen.h"

#include <gtest/gtest.h>

namespace {

class Focus : public testing::Test {
protected:
    TLog Log;
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);

    TTestControl* Logged(TWinControl* parent, const char* name, const TRect& bounds) {
        auto* control = Add(parent, name, bounds);
        control->Log = &Log;
        return control;
    }
    std::string TakeLog() { return Joined(std::exchange(Log, {})); }
};

} // namespace

TEST_F(Focus, LeavesAndEntersWhatIsBetweenTheTwo) {
    auto* p = Logged(Form.get(), "P", {0, 0, 100, 100});
    auto* q = Logged(Form.get(), "Q", {100, 0, 200, 100});
    p->SetTabStop(false);
    q->SetTabStop(false);
    auto* a = Logged(p, "A", {10, 10, 50, 50});
    auto* b = Logged(q, "B", {10, 10, 50, 50});
    Form->Show();
    EXPECT_EQ(Form->ActiveControl(), a);
    Log.clear();

    bool focusedOnEnter = false;
    b->OnEnter = [&](QObject*) { focusedOnEnter = b->Focused(); };
    desktop.Click(b->Handle(), {5, 5});
    EXPECT_EQ(TakeLog(),
              "A exit, P exit, A loses to B, B gets from A, Q enter, B enter, B down, B click, B up");
    EXPECT_TRUE(focusedOnEnter);
}

TEST_F(Focus, StaysWhereTheExitRaises) {
    auto* p = Logged(Form.get(), "P", {0, 0, 100, 100});
    auto* a = Logged(p, "A", {10, 10, 50, 50});
    auto* b = Logged(Form.get(), "B", {100, 0, 200, 100});
    Form->Show();
    a->SetFocus();
    Log.clear();

    a->OnExit = [](QObject*) { throw Exception("no"); };
    desktop.Answer(IDOK);
    desktop.Press(b->Handle(), {5, 5});
    EXPECT_EQ(TakeLog(), "A exit");
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.MessageBoxes[0].Text, "no");
    EXPECT_TRUE(a->Focused());

    a->OnExit = nullptr;
    p->OnExit = [](QObject*) { throw EAbort(); };
    desktop.Press(b->Handle(), {5, 5});
    EXPECT_EQ(TakeLog(), "A exit, P exit, A enter"); // silently
    EXPECT_TRUE(a->Focused());
}

TEST_F(Focus, AHandlerMayMoveItOn) {
    auto* a = Logged(Form.get(), "A", {0, 0, 10, 10});
    auto* container = Logged(Form.get(), "C", {10, 0, 100, 100});
    auto* inner = Logged(container, "I", {0, 0, 10, 10});
    Form->Show();
    a->SetFocus();
    Log.clear();
    container->OnEnter = [&](QObject*) { inner->SetFocus(); };
    container->SetFocus();
    EXPECT_EQ(TakeLog(),
              "A exit, A loses to C, C gets from A, C enter, C loses to I, I gets from C, I enter");
}

namespace {

// Stands in the tab order by its inner control while that has the focus, and passes the focus on to it.
class TContainer : public TTestControl {
public:
    void Create(TComponent* owner) override {
        TTestControl::Create(owner);
        Inner = New<TCustomControl>(this);
        Inner->SetParent(this);
        Inner->SetTabStop(true);
    }
    void GetTabOrderList(std::vector<TWinControl*>& list) const override {
        if (Inner->Focused())
            list.back() = Inner;
    }
    TCustomControl* Inner = nullptr;

protected:
    void WMSetFocus(TMessage& message) override {
        TCustomControl::WMSetFocus(message);
        Inner->SetFocus();
    }
    void WMKillFocus(TMessage&) override {}
};

} // namespace

TEST_F(Focus, GoesRoundBetweenContainers) {
    TContainer* containers[3];
    for (int i = 0; i < 3; ++i) {
        containers[i] = Add<TContainer>(Form.get(), QByteArray(1, char('A' + i)), {0, 0, 10, 10});
        containers[i]->Log = &Log;
    }
    Form->Show();
    EXPECT_EQ(TakeLog(), "A enter");
    desktop.Key(VK_TAB);
    EXPECT_EQ(TakeLog(), "A exit, B enter");
    EXPECT_TRUE(containers[1]->Inner->Focused());
    containers[1]->SetEnabled(false);
    EXPECT_EQ(TakeLog(), "B exit, C enter");
    desktop.Key(VK_TAB, ssShift);
    EXPECT_EQ(TakeLog(), "C exit, A enter");
    EXPECT_TRUE(containers[0]->Inner->Focused());
}

TEST_F(Focus, AnotherFormFiresNoExit) {
    auto* a = Logged(Form.get(), "A", {0, 0, 10, 10});
    Logged(Form.get(), "B", {10, 0, 20, 10});
    Form->Show();
    Log.clear();
    const auto other = NewOwned<TTestForm>(nullptr);
    other->SetName("other");
    Add(other.get(), "X", {0, 0, 10, 10});
    Form->OnDeactivate = [&](QObject*) { Log << "deactivate"; };
    Form->OnActivate = [&](QObject*) { Log << "activate"; };
    other->Show();
    EXPECT_EQ(Screen().ActiveForm(), other.get());
    EXPECT_EQ(TakeLog(), "A loses to other, deactivate");
    Form->SetFocus();
    EXPECT_EQ(TakeLog(), "activate, A gets from none");
    other->SetFocus();
    Log.clear();
    other->Close();
    EXPECT_EQ(TakeLog(), "activate, A gets from none");
    EXPECT_TRUE(a->Focused());
}

TEST_F(Focus, ReachesAnotherFormWhateverBothRaise) {
    auto* a = Add<TEdit>(Form.get(), "A", {0, 0, 50, 20});
    Form->Show();
    const auto other = NewOwned<TTestForm>(nullptr);
    auto* x = Add<TEdit>(other.get(), "X", {0, 0, 50, 20});
    other->Show();
    const auto raise = [](QObject*) { throw Exception("no"); };
    for (TForm* form : {Form.get(), other.get()}) {
        form->OnActivate = raise;
        form->OnDeactivate = raise;
    }
    for (TEdit* edit : {a, x, a}) {
        desktop.Answer(IDOK);
        desktop.Activate(GetParentForm(edit)->Handle());
        desktop.Type("x");
    }
    EXPECT_EQ(a->Text(), "xx");
    EXPECT_EQ(x->Text(), "x");
    for (TForm* form : {Form.get(), other.get()})
        form->OnActivate = form->OnDeactivate = nullptr;
}

TEST_F(Focus, LeavesTheProgramWhateverTheOnePressedRaises) {
    const TSilentErrors silent;
    auto* edit = Add<TEdit>(Form.get(), "edit", {0, 0, 100, 20});
    Form->Show();
    edit->OnMouseUp = [](QObject*, TMouseButton, TShiftState, int, int) { throw EInvalidOperation("No"); };
    desktop.Press(edit->Handle(), {5, 5});
    desktop.Activate(NoWindow);
    EXPECT_EQ(GetActiveWindow(), NoWindow);
    EXPECT_EQ(GetCapture(), NoWindow);
}

TEST_F(Focus, GoesWhereTheUserClickedWhateverTheExitDoes) {
    const auto dialog = NewOwned<TTestForm>(nullptr);
    const struct {
        const char* Name;
        std::function<void(TWinControl*)> Exit;
    } cases[] = {
        {"hide", [](TWinControl* left) { left->Hide(); }},
        {"disable", [](TWinControl* left) { left->SetEnabled(false); }},
        {"free", [](TWinControl* left) { Free(left); }},
        {"release", [](TWinControl* left) { ReleaseLater(left); }},
        {"ask",
         [&](TWinControl*) {
             desktop.Then([&] { desktop.CloseWindow(dialog->Handle()); });
             dialog->ShowModal();
         }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Name);
        Form = NewOwned<TTestForm>(nullptr);
        auto* panel = Logged(Form.get(), "P", {0, 0, 100, 100});
        auto* a = Logged(panel, "A", {0, 0, 10, 10});
        Logged(panel, "next", {20, 0, 30, 10});
        auto* clicked = Add<TEdit>(Form.get(), "clicked", {100, 0, 200, 20});
        Form->Show();
        a->SetFocus();
        Log.clear();
        a->OnExit = [&](QObject*) { c.Exit(a); };
        desktop.Click(clicked->Handle(), {5, 5});
        desktop.Type("x");
        EXPECT_EQ(clicked->Text(), "x");
        EXPECT_EQ(Form->ActiveControl(), clicked);
        EXPECT_EQ(Log.filter("exit").join(", "), "A exit, P exit"); // each asked once
        Log.clear();
    }
}

TEST_F(Focus, PassesOnWhenItsControlCanNoLongerHaveIt) {
    auto* a = Logged(Form.get(), "A", {0, 0, 10, 10});
    auto* b = Logged(Form.get(), "B", {10, 0, 20, 10});
    auto* c = Logged(Form.get(), "C", {20, 0, 30, 10});
    Form->Show();
    a->OnExit = [](QObject*) { throw Exception("no"); };
    desktop.Answer(IDOK);
    a->SetEnabled(false);
    EXPECT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_TRUE(b->Focused());
    b->Hide();
    EXPECT_TRUE(c->Focused());
    Free(c);
    EXPECT_EQ(Form->ActiveControl(), nullptr);
    EXPECT_TRUE(Form->Focused());
    EXPECT_THROW(a->SetFocus(), EInvalidOperation);
}

TEST_F(Focus, ForgetsControlsThatDieWhileAnotherFormIsActive) {
    auto* panel = Logged(Form.get(), "P", {0, 0, 50, 50});
    auto* inner = New<TTestControl>(panel); // not the form's own
    inner->SetParent(panel);
    auto* last = Logged(Form.get(), "L", {50, 0, 60, 10});
    Form->Show();
    inner->SetFocus();
    const auto other = NewOwned<TTestForm>(nullptr);
    other->Show();
    Log.clear();
    Form->SetActiveControl(last);
    Free(panel);
    EXPECT_EQ(TakeLog(), "P exit");
    other->Close();
    EXPECT_TRUE(last->Focused());
    EXPECT_EQ(TakeLog(), "L gets from none, L enter");
}

TEST_F(Focus, StaysWhenAWindowIsMadeAnew) {
    auto* panel = Add(Form.get(), "panel", {0, 0, 100, 100});
    auto* edit = Add<TEdit>(panel, "edit", {0, 0, 50, 20});
    auto* above = Add(Form.get(), "above", {50, 50, 150, 150});
    Form->Show();
    edit->SetText("text");
    edit->SetFocus();
    edit->SetSelStart(4);
    edit->OnExit = [](QObject*) { ADD_FAILURE() << "it has not been left"; };
    const HWND old = panel->Handle();
    panel->RecreateWnd();
    EXPECT_NE(panel->Handle(), old);
    EXPECT_TRUE(edit->Focused());
    EXPECT_EQ(Form->ActiveControl(), edit);
    desktop.Type("s");
    EXPECT_EQ(edit->Text(), "texts");
    EXPECT_EQ(WindowFromPoint(above->ClientToScreen({5, 5})), above->Handle());
    edit->OnExit = nullptr;
}

// Keys for dialogs

namespace {

class DialogKeys : public testing::Test {
protected:
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);
    TEdit* Edit = Add<TEdit>(Form.get(), "edit", TRect::Bounds(0, 0, 100, 20));
    TButton* Hidden = AddButton("hidden");
    TButton* Ok = AddButton("ok");
    TButton* Cancel = AddButton("cancel");
    QString Clicked;

    void SetUp() override {
        Ok->SetDefault(true);
        Hidden->SetDefault(true);
        Hidden->Hide();
        Cancel->Cancel = true;
        Form->Show();
    }
    QString Press(int key, TShiftState shift = {}) {
        Clicked.clear();
        desktop.Key(key, shift);
        return Clicked;
    }

private:
    TButton* AddButton(const char* name) {
        auto* button = Add<TButton>(Form.get(), name, TRect::Bounds(0, 50, 100, 20));
        button->OnClick = [this](QObject* sender) { Clicked += static_cast<TButton*>(sender)->Name(); };
        return button;
    }
};

} // namespace

TEST_F(DialogKeys, EnterAndEscClickButtons) {
    EXPECT_TRUE(Edit->Focused());
    EXPECT_EQ(Press(VK_RETURN), "ok");
    EXPECT_EQ(Press(VK_ESCAPE), "cancel");
    EXPECT_EQ(Press(VK_RETURN, ssCtrl), "");
    Cancel->SetFocus();
    EXPECT_EQ(Press(VK_RETURN), "cancel");

    auto* greedy = Add(Form.get(), "greedy", TRect::Bounds(0, 100, 10, 10));
    greedy->DialogCodes = DLGC_WANTALLKEYS;
    int seen = 0;
    greedy->OnKeyDown = [&](QObject*, int& key, TShiftState) { seen = key; };
    greedy->SetFocus();
    EXPECT_EQ(Press(VK_RETURN), "");
    EXPECT_EQ(seen, VK_RETURN);
}

TEST_F(DialogKeys, TabFollowsTheOrderAndSkipsWhoCanNotHaveTheFocus) {
    Cancel->SetTabOrder(0);
    auto* off = Add(Form.get(), "off", TRect::Bounds(0, 100, 10, 10));
    off->SetEnabled(false);
    off->SetTabOrder(1);
    Cancel->SetFocus();
    Press(VK_TAB);
    EXPECT_TRUE(Edit->Focused());
    Press(VK_TAB);
    EXPECT_TRUE(Ok->Focused());
    Press(VK_TAB);
    EXPECT_TRUE(Cancel->Focused());
    Press(VK_TAB, ssShift);
    EXPECT_TRUE(Ok->Focused());
    Press(VK_LEFT);
    EXPECT_TRUE(Edit->Focused());
}

TEST_F(DialogKeys, AcceleratorsReachTheirControl) {
    auto* label = Add<TLabel>(Form.get(), "label", TRect::Bounds(0, 200, 50, 20));
    label->SetCaption("&Size");
    label->SetFocusControl(Edit);
    Ok->SetCaption("&Do it");
    Cancel->SetFocus();
    desktop.Key('S', ssAlt);
    EXPECT_TRUE(Edit->Focused());
    EXPECT_EQ(Press('D', ssAlt), "ok");

    Cancel->SetFocus();
    QueueKeyInput({true, 'S', "ы", ssAlt}); // of a Russian keyboard
    DispatchWaitingMessages();
    EXPECT_TRUE(Edit->Focused());
    label->SetCaption("&Выбор");
    Cancel->SetFocus();
    QueueKeyInput({true, 'D', "в", ssAlt});
    DispatchWaitingMessages();
    EXPECT_TRUE(Edit->Focused()) << "its own letter comes first";
}
