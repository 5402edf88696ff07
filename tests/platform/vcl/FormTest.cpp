#include "TestControls.h"

#include "Application.h"
#include "Buttons.h"
#include "Edits.h"
#include "Handlers.h"
#include "Images.h"
#include "Input.h"
#include "Labels.h"
#include "ListBoxes.h"
#include "Menus.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "Panels.h"
#include "Screen.h"
#include "ScrollBars.h"

#include <gtest/gtest.h>

namespace {

template <class T>
T* AddAligned(TWinControl* parent, const char* name, TAlign align, int size = 0) {
    T* control = Add<T>(parent, name, {0, 0, size, size});
    control->SetAlign(align);
    return control;
}

} // namespace

TEST(Forms, MainWindowHasRoomForItsPanels) {
    const auto form = NewOwned<TForm>(nullptr);
    form->SetBounds(0, 0, 768, 643);
    auto* menu = New<TMainMenu>(form.get());
    menu->Items()->Add(New<TMenuItem>(menu));
    form->SetMenu(menu);

    auto* toolBar = AddAligned<TPanel>(form.get(), "toolBar", alTop, 10);
    toolBar->SetBevelInner(bvLowered);
    toolBar->SetBevelOuter(bvNone);
    toolBar->SetBorderWidth(4);
    Add(toolBar, "button", TRect::Bounds(8, 5, 88, 57));
    toolBar->SetAutoSize(true);
    AddAligned<TPanel>(form.get(), "statusBar", alBottom, 25);
    AddAligned<TPanel>(form.get(), "actions", alBottom, 103);
    auto* table = AddAligned<TPanel>(form.get(), "table", alClient);
    table->SetBevelInner(bvSpace);
    table->SetBorderWidth(2);
    auto* image = AddAligned<TImage>(table, "image", alClient);

    const auto check = [&] {
        EXPECT_EQ(form->ClientRect().Size(), (TSize{760, 597}));
        EXPECT_EQ(toolBar->Height(), 67);
        EXPECT_EQ(table->BoundsRect().Size(), (TSize{760, 402}));
        EXPECT_EQ(image->BoundsRect(), TRect::Bounds(4, 4, 752, 394));
    };
    check(); // also before there is a window
    form->Show();
    check();
}

TEST(Forms, KnowWhereTheirPartsAreBeforeTheyHaveAWindow) {
    const auto outer = NewOwned<TTestForm>(nullptr), inner = NewOwned<TTestForm>(nullptr);
    outer->SetBorderStyle(bsSizeable);
    inner->SetBoundsRect(TRect::Bounds(20, 30, 150, 140));
    inner->SetParent(outer.get());
    auto* panel = Add<TPanel>(inner.get(), "panel", TRect::Bounds(5, 6, 100, 100));
    panel->SetBorderStyle(Borders::bsSingle);
    auto* list = Add<TListBox>(panel, "list", TRect::Bounds(7, 8, 50, 90));
    list->SetIntegralHeight(true);
    const auto clientAreas = [&] {
        std::vector<TRect> areas;
        for (const TControl* control :
             std::initializer_list<TControl*>{outer.get(), inner.get(), panel, list})
            areas.push_back(
                control->ClientRect().Moved(control->ClientOrigin().X, control->ClientOrigin().Y));
        return areas;
    };
    const std::vector<TRect> before = clientAreas();
    outer->Show();
    EXPECT_EQ(before, clientAreas());
    EXPECT_EQ(list->ClientHeight(), 80);
}

TEST(Forms, ShowInTheStateThatTheyWereGiven) {
    const auto form = NewOwned<TTestForm>(nullptr);
    const TRect normal = form->BoundsRect().Inflated(10, 10);
    form->SetWindowState(wsMaximized);
    form->SetBoundsRect(normal);
    for (const bool opensInactive : {false, true}) {
        form->OpensInactive = opensInactive;
        form->SetWindowState(wsMaximized);
        form->Show();
        EXPECT_EQ(form->BoundsRect(), Screen().WorkAreaRect());
        form->Hide();
        form->SetWindowState(wsNormal);
        form->Show();
        EXPECT_EQ(form->BoundsRect(), normal);
        form->Hide();
    }
}

TEST(Forms, RepaintIsOnTheScreenBeforeTheHandlerGoesOn) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* button = Add<TButton>(form.get(), "button", {0, 100, 50, 120});
    std::vector<TLabel*> labels;
    for (int i = 0; i < 3; ++i) {
        labels.push_back(Add<TLabel>(form.get(), "", TRect::Bounds(0, 20 * i, 100, 20)));
        labels.back()->SetCaption(" ");
    }
    form->Show();
    desktop.Process();
    const QImage before = desktop.Picture(form->Handle());
    QImage within;
    button->OnClick = [&](QObject*) {
        for (TLabel* label : labels)
            label->SetCaption("x");
        form->Repaint();
        within = desktop.Picture(form->Handle());
    };
    button->Click();
    for (int i = 0; i < 3; ++i)
        EXPECT_NE(within.copy(0, 20 * i, 10, 20), before.copy(0, 20 * i, 10, 20)) << i;
}

// The main monitor lies to the right of the one with the form from which they are opened.
TEST(Forms, OpenOnTheMonitorThatTheyBelongTo) {
    TSystemMetrics metrics = Metrics();
    metrics.Monitors = {{{1000, 0, 2000, 800}, {1000, 0, 2000, 800}},
                        {{0, 0, 1000, 700}, {0, 30, 1000, 700}}};
    SetMetrics(metrics);
    TTestForm* main = nullptr;
    Application().CreateForm(main);
    main->SetBounds(700, 500, 200, 150);
    main->Show();
    const struct {
        TPosition Position;
        TRect Bounds;
    } cases[] = {
        {poDefaultPosOnly, TRect::Bounds(0, 30, 400, 300)},
        {poScreenCenter, TRect::Bounds(300, 215, 400, 300)},
        {poMainFormCenter, TRect::Bounds(600, 400, 400, 300)}, // not beyond its edges
        {poOwnerFormCenter, TRect::Bounds(600, 400, 400, 300)},
    };
    for (const auto& c : cases) {
        const auto form = NewOwned<TTestForm>(nullptr);
        form->SetPosition(c.Position);
        form->Show();
        EXPECT_EQ(form->BoundsRect(), c.Bounds) << c.Position;
    }
    const auto large = NewOwned<TTestForm>(nullptr);
    large->SetBorderStyle(bsSizeable);
    large->SetBounds(0, 0, 1200, 900);
    large->SetPosition(poScreenCenter);
    large->Show();
    EXPECT_EQ(large->BoundsRect(), metrics.Monitors[1].WorkArea);
    Free(main);
}

// Modal forms

namespace {

class Modal : public testing::Test {
protected:
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);
    Owned<TTestForm> Dialog = NewOwned<TTestForm>(nullptr);
    TButton* Opener = Add<TButton>(Form.get(), "opener", {0, 0, 50, 20});
    TButton* Ok = Add<TButton>(Dialog.get(), "ok", {0, 0, 50, 20});
    std::vector<int> Results;

    void SetUp() override {
        Opener->OnClick = [this](QObject*) { Results.push_back(Dialog->ShowModal()); };
        Ok->ModalResult = mrOk;
        Form->Show();
        Dialog->SetBounds(600, 100, 200, 100);
    }
};

} // namespace

TEST_F(Modal, FollowsItsFormToAnotherMonitor) {
    TSystemMetrics metrics = Metrics();
    metrics.Monitors = {{{0, 0, 1000, 800}, {0, 0, 1000, 800}}, {{1000, 0, 2000, 800}, {1000, 0, 2000, 800}}};
    SetMetrics(metrics);
    Dialog->SetPosition(poScreenCenter);
    std::vector<TRect> places;
    Dialog->OnShow = [&](QObject*) { places.push_back(Dialog->BoundsRect()); };
    const auto openFrom = [&](int left) {
        Form->SetBounds(left, 0, 300, 200);
        desktop.Then([&] { desktop.Click(Ok->Handle(), {5, 5}); });
        desktop.Click(Opener->Handle(), {5, 5});
    };
    openFrom(0);
    Dialog->SetBounds(100, 50, 200, 100); // by the user
    openFrom(200);
    openFrom(1500);
    EXPECT_EQ(places, (std::vector{TRect::Bounds(400, 350, 200, 100), TRect::Bounds(100, 50, 200, 100),
                                   TRect::Bounds(1400, 350, 200, 100)}));
}

TEST_F(Modal, KeepsTheUserFromTheOtherForms) {
    int refusals = 1;
    Dialog->OnCloseQuery = [&](QObject*, bool& canClose) { canClose = refusals-- == 0; };
    desktop.Then([&] { desktop.Click(Opener->Handle(), {5, 5}); }); // does nothing
    desktop.Then([&] { desktop.Click(Ok->Handle(), {5, 5}); });     // refused
    desktop.Then([&] {
        EXPECT_EQ(GetOwner(Dialog->Handle()), Form->Handle()); // so that it stays in front of it
        EXPECT_TRUE(Dialog->Visible());
        EXPECT_EQ(Dialog->ModalResult, mrNone);
        desktop.Click(Ok->Handle(), {5, 5});
    });
    desktop.Click(Opener->Handle(), {5, 5});
    EXPECT_EQ(Results, std::vector<int>{mrOk});
    EXPECT_FALSE(Dialog->Visible());
    EXPECT_TRUE(Opener->Focused());
}

TEST_F(Modal, CanBeAFormThatAnotherDialogKeptTheUserFrom) {
    const auto beside = NewOwned<TTestForm>(nullptr);
    beside->SetBounds(900, 100, 100, 100);
    auto* yes = Add<TButton>(beside.get(), "yes", {0, 0, 50, 20});
    yes->ModalResult = mrYes;
    beside->Show();
    Ok->OnClick = [&](QObject*) {
        beside->Hide();
        Results.push_back(beside->ShowModal());
    };
    desktop.Then([&] { desktop.Click(Ok->Handle(), {5, 5}); });
    desktop.Then([&] { desktop.Click(yes->Handle(), {5, 5}); });
    desktop.Click(Opener->Handle(), {5, 5});
    EXPECT_EQ(Results, (std::vector<int>{mrYes, mrOk}));
}

TEST_F(Modal, KeepsTheUserFromAFormThatWasADialogMeanwhile) {
    const auto beside = NewOwned<TTestForm>(nullptr);
    beside->SetBounds(900, 100, 100, 100);
    int clicks = 0;
    beside->OnClick = [&](QObject*) { ++clicks; };
    beside->Show();
    auto* ask = Add<TButton>(Dialog.get(), "ask", {0, 30, 50, 50});
    ask->OnClick = [&](QObject*) {
        beside->Hide();
        beside->ShowModal();
        beside->Show();
    };
    desktop.Then([&] { desktop.Click(ask->Handle(), {5, 5}); });
    desktop.Then([&] { desktop.CloseWindow(beside->Handle()); });
    desktop.Then([&] { desktop.Click(beside->Handle(), {50, 50}); });
    desktop.Then([&] { desktop.Click(Ok->Handle(), {5, 5}); });
    desktop.Click(Opener->Handle(), {5, 5});
    EXPECT_EQ(clicks, 0);
    desktop.Click(beside->Handle(), {50, 50});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Modal, EndsWithCancelByTheTitleBarAndByTerminate) {
    desktop.Then([&] { desktop.CloseWindow(Dialog->Handle()); });
    desktop.Click(Opener->Handle(), {5, 5});
    desktop.Then([] { Application().Terminate(); });
    desktop.Click(Opener->Handle(), {5, 5});
    EXPECT_EQ(Results, (std::vector<int>{mrCancel, mrCancel}));
    EXPECT_TRUE(IsWindowEnabled(Form->Handle()));
}

TEST_F(Modal, StaysInFrontOfWhoeverOpensIt) {
    const auto other = NewOwned<TTestForm>(nullptr);
    for (TTestForm* opener : {Form.get(), other.get()}) {
        opener->Show();
        for (const bool programActive : {true, false}) {
            desktop.Activate(programActive ? opener->Handle() : NoWindow);
            desktop.Then([&] {
                EXPECT_EQ(GetOwner(Dialog->Handle()), opener->Handle());
                desktop.Click(Ok->Handle(), {5, 5});
            });
            EXPECT_EQ(Dialog->ShowModal(), mrOk);
        }
    }
}

TEST_F(Modal, LivesOnWhenItsOwnerChangesItsFrame) {
    desktop.Then([&] {
        Form->SetFormStyle(fsStayOnTop);
        Form->SetBorderStyle(bsSingle);
        EXPECT_TRUE(Dialog->Showing());
        EXPECT_EQ(WindowFromPoint(Ok->ClientToScreen({5, 5})), Ok->Handle());
        desktop.Click(Ok->Handle(), {5, 5});
    });
    Dialog->SetBounds(100, 100, 200, 100); // over it
    desktop.Click(Opener->Handle(), {5, 5});
    EXPECT_EQ(Results, std::vector<int>{mrOk});
}

TEST_F(Modal, HasAnOwnerAlsoWhenAnotherProgramIsActive) {
    desktop.Activate(NoWindow);
    desktop.Then([&] {
        EXPECT_EQ(GetOwner(Dialog->Handle()), Form->Handle());
        desktop.Activate(Dialog->Handle());
        desktop.Click(Ok->Handle(), {5, 5});
    });
    EXPECT_EQ(Dialog->ShowModal(), mrOk);
    EXPECT_TRUE(Form->Active());
}

TEST_F(Modal, LeavesPopupsThatShowLaterToTheUser) {
    const auto popup = NewOwned<TTestForm>(nullptr);
    popup->SetBounds(900, 100, 100, 100);
    int clicks = 0;
    popup->OnClick = [&](QObject*) { ++clicks; };
    for (int round = 1; round <= 2; ++round) { // in the second one it has a window already
        desktop.Then([&] {
            popup->Show();
            desktop.Click(popup->Handle(), {5, 5});
        });
        desktop.Then([&] {
            popup->Hide();
            desktop.Click(Ok->Handle(), {5, 5});
        });
        desktop.Click(Opener->Handle(), {5, 5});
        EXPECT_EQ(clicks, round);
    }
}

TEST_F(Modal, StaysOpenAndModalUntilItIsLeftWithoutAnError) {
    bool fails = true;
    bool modalToTheEnd = false;
    Ok->OnClick = [&](QObject*) {
        if (std::exchange(fails, false))
            throw Exception("not saved");
    };
    Dialog->OnHide = [&](QObject*) { modalToTheEnd = Dialog->Modal(); };
    desktop.Answer(IDOK);
    desktop.Then([&] { desktop.Click(Ok->Handle(), {5, 5}); });
    desktop.Then([&] {
        EXPECT_TRUE(Dialog->Visible());
        desktop.Click(Ok->Handle(), {5, 5});
    });
    desktop.Click(Opener->Handle(), {5, 5});
    EXPECT_EQ(Results, std::vector<int>{mrOk});
    EXPECT_TRUE(modalToTheEnd);
    EXPECT_FALSE(Dialog->Modal());
}

TEST_F(Modal, OpensAndClosesWhateverItsHandlersRaise) {
    Dialog->OnShow = [](QObject*) { throw Exception("too early"); };
    Dialog->OnHide = [](QObject*) { throw Exception("too late"); };
    desktop.Answer(IDOK);
    desktop.Then([&] {
        EXPECT_EQ(desktop.MessageBoxes.back().Text, "too early");
        EXPECT_TRUE(WindowShown(Dialog->Handle()));
        desktop.Answer(IDOK);
        desktop.Click(Ok->Handle(), {5, 5});
    });
    desktop.Click(Opener->Handle(), {5, 5});
    EXPECT_EQ(desktop.MessageBoxes.back().Text, "too late");
    EXPECT_EQ(Results, std::vector<int>{mrOk});
    EXPECT_FALSE(Dialog->Modal());
    EXPECT_FALSE(WindowShown(Dialog->Handle()));
}

// Both as it is left and as it is active again.
TEST_F(Modal, OpensAndClosesWhateverTheFormBehindRaises) {
    const auto raise = [](QObject* sender) { throw Exception(static_cast<TControl*>(sender)->Name()); };
    Opener->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) {
        Results.push_back(Dialog->ShowModal());
    };
    Opener->OnMouseUp = [=](QObject* sender, TMouseButton, TShiftState, int, int) { raise(sender); };
    Form->SetName("form");
    Form->OnDeactivate = Form->OnActivate = raise;
    for (int i = 0; i < 2; ++i) {
        for (int answer = 0; answer < 3; ++answer)
            desktop.Answer(IDOK);
        desktop.Then([&] { desktop.Click(Ok->Handle(), {5, 5}); });
        desktop.Press(Opener->Handle(), {5, 5}); // the dialog takes the mouse away
        EXPECT_EQ(desktop.MessageBoxes.size(), 3 * (i + 1));
        EXPECT_TRUE(IsWindowEnabled(Form->Handle()));
        EXPECT_FALSE(Dialog->Visible() || Dialog->Modal());
    }
    EXPECT_EQ(Results, (std::vector<int>{mrOk, mrOk}));
    Form->OnDeactivate = Form->OnActivate = nullptr;
}

TEST_F(Modal, IsOverWhenItGetsNoWindow) {
    struct TWindowless : TTestForm {
        void CreateWnd() override { throw EOutOfResources("no window"); }
    };
    const auto dialog = NewOwned<TWindowless>(nullptr);
    EXPECT_THROW(dialog->ShowModal(), EOutOfResources);
    EXPECT_FALSE(dialog->Modal());
}

TEST_F(Modal, EndsWithTheWindowThatItLiesInFrontOf) {
    const auto owner = NewOwned<TTestForm>(nullptr);
    owner->Show();
    Dialog->OnShow = [&](QObject*) { owner->RecreateWnd(), DestroyWindow(owner->Handle()); };
    EXPECT_EQ(Dialog->ShowModal(), mrCancel);
    EXPECT_FALSE(Dialog->Modal());
}

TEST_F(Modal, EndsWhenAHandlerHidesIt) {
    for (const TModalResult answer : {mrNone, mrOk}) {
        Ok->ModalResult = answer;
        Ok->OnClick = [&](QObject*) { Dialog->Hide(); };
        desktop.Then([&] { desktop.Click(Ok->Handle(), {5, 5}); });
        desktop.Click(Opener->Handle(), {5, 5});
        EXPECT_TRUE(Form->Active());
    }
    EXPECT_EQ(Results, (std::vector<int>{mrCancel, mrOk}));
}

// Closing and dying

TEST(Forms, CloseHidesFreesOrDoesNothing) {
    const struct {
        TCloseAction Action;
        bool Visible, Alive;
    } cases[] = {{caNone, true, true}, {caHide, false, true}, {caFree, false, false}};
    for (const auto& c : cases) {
        const QPointer<TTestForm> form = New<TTestForm>(nullptr);
        form->OnClose = [&](QObject*, TCloseAction& action) { action = c.Action; };
        form->Show();
        desktop.CloseWindow(form->Handle());
        EXPECT_EQ(!form.isNull(), c.Alive) << c.Action;
        EXPECT_EQ(form && form->Visible(), c.Visible) << c.Action;
        Free(form);
    }
}

TEST(Forms, LiveUntilTheHandlerReturnsThatReleasesThem) {
    const QPointer<TTestForm> form = New<TTestForm>(nullptr);
    auto* closer = Add<TButton>(form, "closer", {0, 20, 50, 40});
    form->Show();
    closer->OnClick = [&](QObject*) {
        form->Release();
        desktop.Answer(IDOK);
        ShowMessage("bye"); // handles messages
        EXPECT_FALSE(form.isNull());
    };
    desktop.Click(closer->Handle(), {5, 5});
    EXPECT_TRUE(form.isNull());
}

TEST(Forms, ErrorWhileDyingIsShownAndStopsNothing) {
    const QPointer<TTestForm> form = New<TTestForm>(nullptr);
    form->OnDestroy = [](QObject*) { throw EInvalidOperation("too late"); };
    desktop.Answer(IDOK);
    form->Release();
    Application().ProcessMessages();
    Free(form);
    EXPECT_TRUE(form.isNull());
    EXPECT_EQ(desktop.MessageBoxes.back().Text, "too late");
}

TEST(Forms, LoseTheirPartsWhateverTheOthersRaise) {
    const TSilentErrors silent;
    const auto form = NewOwned<TTestForm>(nullptr);
    const QPointer<TComponent> panel = Add(form.get(), "panel", {0, 0, 100, 20});
    const QPointer<TMainMenu> menu = New<TMainMenu>(form.get());
    static_cast<TControl*>(panel.data())->SetAlign(alTop);
    form->SetMenu(menu);
    auto* client = Add(form.get(), "client", {0, 20, 100, 100});
    client->SetAlign(alClient);
    form->Show();
    form->OnResize = client->OnResize = [](QObject*) { throw EInvalidOperation("No"); };
    Free(panel);
    Free(menu);
    EXPECT_TRUE(panel.isNull() && menu.isNull());
    EXPECT_EQ(form->Components().size(), 1u);
    EXPECT_EQ(form->ControlCount(), 1);
}

TEST(Forms, GoWholeWhateverTheNextOneRaises) {
    const auto next = NewOwned<TTestForm>(nullptr);
    next->Show();
    const QPointer<TTestForm> form = New<TTestForm>(nullptr);
    form->Show();
    next->OnActivate = [](QObject*) { throw Exception("The database is locked"); };
    desktop.Answer(IDOK);
    Free(form);
    EXPECT_FALSE(form);
    EXPECT_EQ(GetActiveWindow(), next->Handle());
    EXPECT_EQ(desktop.MessageBoxes.back().Text, "The database is locked");
    next->OnActivate = nullptr;
}

// Its scroll bar is still held, and raises as it is released.
TEST(Forms, MoveAndLosePanelsWhole) {
    const auto form = NewOwned<TTestForm>(nullptr), other = NewOwned<TTestForm>(nullptr);
    other->Show();
    form->Show();
    const QPointer<TPanel> panel = Add<TPanel>(form.get(), "", {0, 0, 200, 100});
    auto* bar = Add<TScrollBar>(panel, "", {0, 0, 200, 16});
    const auto hold = [&] {
        bar->OnScroll = nullptr;
        desktop.Press(bar->Handle(), {195, 5});
        bar->OnScroll = [](QObject*, TScrollCode, int&) { throw EInvalidOperation("No"); };
        desktop.Answer(IDOK);
    };
    hold();
    panel->SetParent(other.get());
    EXPECT_EQ(panel->Parent(), other.get());
    EXPECT_TRUE(panel->Showing());
    hold();
    Free(panel);
    EXPECT_FALSE(panel);
    EXPECT_EQ(other->ControlCount(), 0);
    EXPECT_EQ(desktop.MessageBoxes.size(), 2);
    desktop.Release(other->Handle(), {195, 5});
}

// It is told once, and keeps its text. What had the focus there may go before the form is a window again.
TEST(Forms, AreDockedWhoeverRefusesToBeLeft) {
    const auto outer = NewOwned<TTestForm>(nullptr), form = NewOwned<TTestForm>(nullptr);
    outer->Show();
    auto* panel = Add(form.get(), "", {0, 0, 100, 100});
    auto* edit = New<TEdit>(panel); // which the form doesn't own
    edit->SetParent(panel);
    form->Show();
    edit->SetFocus();
    desktop.Type("text");
    edit->OnExit = [](QObject*) { throw EInvalidOperation("No"); };
    desktop.Answer(IDOK);
    form->SetParent(outer.get());
    EXPECT_EQ(desktop.MessageBoxes.size(), 1);
    EXPECT_EQ(edit->Text(), "text");
    edit->OnExit = nullptr;
    Free(edit);
    form->SetParent(nullptr);
    form->SetFocus();
    EXPECT_TRUE(panel->Focused());
}

TEST(Forms, StayWindowsWhenTheirDockGoesAsTheyAreLeft) {
    const auto outer = NewOwned<TTestForm>(nullptr), form = NewOwned<TTestForm>(nullptr);
    const QPointer<TTestControl> dock = Add(outer.get(), "", {0, 0, 100, 100});
    auto* edit = Add(form.get(), "", {0, 0, 100, 20});
    form->Show();
    edit->SetFocus();
    edit->OnExit = [&](QObject*) { Free(dock); };
    form->SetParent(dock);
    EXPECT_FALSE(dock);
    EXPECT_FALSE(form->Parent());
}

// The form around it says from then on who has the focus.
TEST(Forms, MoveTheFocusNoFurtherOnceTheyAreDocked) {
    const auto outer = NewOwned<TTestForm>(nullptr), form = NewOwned<TTestForm>(nullptr);
    auto* edit = Add(form.get(), "", {0, 0, 100, 20});
    form->Show();
    auto* refusing = Add(outer.get(), "", {0, 0, 100, 20});
    outer->Show();
    refusing->SetFocus();
    refusing->OnExit = [](QObject*) { throw EInvalidOperation("No"); };
    form->OnActivate = [&](QObject*) { form->SetParent(outer.get()); };
    edit->SetFocus();
    EXPECT_EQ(edit->Parent()->Parent(), outer.get());
    EXPECT_TRUE(refusing->Focused());
    refusing->OnExit = nullptr;
}

TEST(Forms, TakeNoControlThatGoes) {
    const auto form = NewOwned<TTestForm>(nullptr);
    const auto other = NewOwned<TTestForm>(nullptr);
    auto* panel = Add(form.get(), "panel", {0, 0, 100, 20});
    panel->SetAlign(alTop);
    auto* client = Add(form.get(), "client", {0, 20, 100, 100});
    client->SetAlign(alClient);
    client->OnResize = [&](QObject*) { panel->SetParent(other.get()); };
    Free(panel);
    EXPECT_EQ(other->ControlCount(), 0);
}

// It would go with them, and they with it.
TEST(Forms, LieInNothingThatTheyOwn) {
    const auto form = NewOwned<TTestForm>(nullptr), place = NewOwned<TTestForm>(nullptr);
    auto* panel = New<TPanel>(form.get());
    panel->SetParent(place.get());
    auto* inside = New<TPanel>(place.get());
    inside->SetParent(form.get());
    auto* ofInside = New<TPanel>(inside);
    for (TPanel* parent : {panel, ofInside})
        EXPECT_THROW(form->SetParent(parent), EInvalidOperation);
    EXPECT_FALSE(panel->IsGoing());
}

TEST(Forms, PutNothingIntoAPanelThatGoes) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* panel = Add(form.get(), "panel", {0, 0, 100, 20});
    panel->SetAlign(alTop);
    auto* client = Add(form.get(), "client", {0, 20, 100, 100});
    client->SetAlign(alClient);
    const auto late = NewOwned<TEdit>(nullptr);
    client->OnResize = [&](QObject*) { late->SetParent(panel); };
    Free(panel);
    EXPECT_FALSE(late->Parent());
}

TEST(Forms, MayGoWhileTheirWindowIsMadeAnew) {
    const auto others = ChildWindows(NoWindow);
    for (TNotifyEvent TForm::*event : {&TForm::OnDeactivate, &TForm::OnActivate}) {
        const QPointer<TForm> form = New<TTestForm>(nullptr);
        form->Show();
        (form->*event) = [&](QObject*) { Free(form); };
        form->RecreateWnd();
        desktop.Process();
        EXPECT_TRUE(form.isNull());
        EXPECT_EQ(ChildWindows(NoWindow), others);
    }
}

TEST(Forms, ShowWithinAnother) {
    const auto outer = NewOwned<TTestForm>(nullptr);
    const auto inner = NewOwned<TTestForm>(nullptr);
    auto* button = Add<TButton>(inner.get(), "button", {0, 0, 50, 20});
    int shown = 0;
    inner->OnShow = [&](QObject*) { ++shown; };
    inner->SetParent(outer.get());
    inner->Show();
    outer->Show();
    EXPECT_TRUE(inner->Showing());
    EXPECT_EQ(shown, 1);
    inner->SetBorderStyle(bsSingle); // makes its window anew
    button->SetFocus();
    EXPECT_TRUE(button->Focused());
}

TEST(Forms, TakeInWhatWasAWindowOfTheDesktop) {
    const auto outer = NewOwned<TTestForm>(nullptr);
    const auto docking = NewOwned<TTestForm>(nullptr);
    auto* early = New<TTestControl>(outer.get());
    early->Handle(); // before it has a parent
    outer->Show();
    docking->Show();
    const auto tools = NewOwned<TTestForm>(nullptr);
    tools->Show();
    SetOwner(tools->Handle(), docking->Handle());
    for (TWinControl* control : std::initializer_list<TWinControl*>{early, docking.get()}) {
        control->SetParent(outer.get());
        EXPECT_EQ(GetParent(control->Handle()), outer->Handle());
        EXPECT_TRUE(control->Showing());
    }
    EXPECT_TRUE(tools->Showing());
    EXPECT_EQ(GetOwner(tools->Handle()), outer->Handle());
    docking->SetParent(nullptr);
    EXPECT_TRUE(docking->Showing());
    EXPECT_EQ(TopLevelWindow(docking->Handle()), docking->Handle());
}

// The program

TEST(Program, FinishesItsWorkBeforeItEnds) {
    TTestForm* form = nullptr;
    Application().CreateForm(form);
    TLog log;
    class TListener : public TTestControl {
    public:
        void WndProc(TMessage& message) override {
            if (message.Msg == WM_USER)
                *Log << QString::number(message.Value);
            else
                TTestControl::WndProc(message);
        }
    };
    auto* listener = Add<TListener>(form, "listener", {0, 0, 50, 20});
    listener->OnClick = [&](QObject*) {
        Application().Terminate();
        for (int i = 1; i <= 3; ++i)
            PostMessage(listener->Handle(), WM_USER, i);
        Application().ProcessMessages();
        log << "handled";
    };
    desktop.Then([&] {
        listener->Log = &log;
        listener->SetTabStop(false);
        desktop.Click(listener->Handle(), {5, 5});
    });
    Application().Run();
    EXPECT_EQ(Joined(log), "listener down, listener click, 1, 2, 3, handled, listener up");
    Free(form);
}

TEST(Program, EndsWithItsMainForm) {
    TTestForm* form = nullptr;
    TTestForm* second = nullptr;
    Application().CreateForm(form);
    Application().CreateForm(second);
    EXPECT_EQ(Application().MainForm(), form);
    desktop.Then([&] {
        second->Show();
        second->Close();
        EXPECT_FALSE(Application().Terminated());
        desktop.CloseWindow(form->Handle());
    });
    Application().Run();
    EXPECT_FALSE(form->Visible()); // what is edited there ends as in other forms
    Free(second);
    Free(form);
}

TEST(Program, HelpIsThatOfTheNearestParent) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* panel = Add(form.get(), "panel", {0, 0, 50, 50});
    auto* inner = Add(panel, "inner", {0, 0, 10, 10});
    panel->HelpContext = 1100;
    int context = 0;
    Application().HelpService = [&](const QString&, int asked) { context = asked; };
    form->Show();
    inner->SetFocus();
    desktop.Key(VK_F1);
    EXPECT_EQ(context, 1100);
    Application().HelpCommand(11, 0);
    EXPECT_EQ(context, -1);
    Application().HelpService = nullptr;
}

// Hooks

TEST(Hooks, ChangeWhatAFormHears) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* button = Add<TButton>(form.get(), "button", {0, 0, 50, 20});
    button->SetCaption("&Save");
    int clicks = 0;
    button->OnClick = [&](QObject*) { ++clicks; };
    const auto popup = NewOwned<TTestForm>(nullptr);
    form->Show();
    popup->Show();
    form->SetFocus();

    const int mouse = SetHook(THookPoint::BeforeMouse, [&](HWND, TMessage& message) {
        if (message.Msg != WM_LBUTTONDOWN || !popup->Visible())
            return false;
        popup->Hide();
        return true;
    });
    desktop.Click(button->Handle(), {5, 5});
    EXPECT_FALSE(popup->Visible());
    EXPECT_EQ(clicks, 0);
    desktop.Click(button->Handle(), {5, 5});
    EXPECT_EQ(clicks, 1);
    RemoveHook(mouse);

    const int queue =
        SetHook(THookPoint::FromQueue, [](HWND, TMessage& message) { return message.Msg == WM_SYSKEYDOWN; });
    desktop.Key('S', ssAlt);
    EXPECT_EQ(clicks, 1);
    RemoveHook(queue);
    desktop.Key('S', ssAlt);
    EXPECT_EQ(clicks, 2);
}

// Popups

namespace {

class TPopupForm : public TTestForm {
public:
    TForm* OwnerForm = nullptr;

protected:
    void CreateParams(TWindowParams& params) override {
        TTestForm::CreateParams(params);
        params.Owner = OwnerForm->Handle();
        params.NoActivate = true;
    }
};

} // namespace

TEST(Popups, ShowWithoutBecomingActive) {
    auto form = NewOwned<TTestForm>(nullptr);
    auto* button = Add<TButton>(form.get(), "button", {0, 0, 50, 20});
    form->Show();
    const auto popup = NewOwned<TPopupForm>(nullptr);
    popup->OwnerForm = form.get();
    popup->Show();
    EXPECT_TRUE(button->Focused());
    EXPECT_TRUE(form->Active());
    int presses = 0;
    popup->OnMouseDown = [&](QObject*, TMouseButton, TShiftState, int, int) { ++presses; };
    desktop.Click(popup->Handle(), {5, 5});
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(button->Focused());
    form.reset();
    EXPECT_FALSE(popup->HandleAllocated()); // its window went with the owner's
}

TEST(Popups, OwnerGoesOnLookingActive) {
    const auto form = NewOwned<TTestForm>(nullptr);
    const auto popup = NewOwned<TTestForm>(nullptr);
    form->Show();
    form->SkipNextNCActivate = true;
    popup->Show();
    EXPECT_FALSE(form->Active());
    EXPECT_TRUE(form->LooksActive());
    form->SetFocus();
    popup->SetFocus();
    EXPECT_FALSE(form->LooksActive());
}

TEST(Forms, AControlWithoutAParentIsNotSeen) {
    const auto edit = NewOwned<TEdit>(nullptr);
    EXPECT_FALSE(IsWindowVisible(edit->Handle()));
    edit->SetVisible(false);
    edit->SetVisible(true);
    EXPECT_FALSE(IsWindowVisible(edit->Handle()));
    const auto form = NewOwned<TForm>(nullptr);
    form->Show();
    edit->SetParent(form.get());
    EXPECT_TRUE(IsWindowVisible(edit->Handle()));
    edit->SetParent(nullptr);
    EXPECT_FALSE(IsWindowVisible(edit->Handle()));
}
