#include "Application.h"
#include "ControlFixture.h"
#include "LinesControl.h"
#include "MessageQueue.h"
#include "cxDropDownWindow.h"

TEST(PopupPlacement, OpensWhereThereIsRoom) {
    const TRect area{0, 0, 800, 600};
    const struct {
        const char* Name;
        TcxPopupPlacement Placement;
        TRect Owner;
        TPoint Place;
    } rows[] = {
        {"below", {}, {100, 100, 300, 120}, {100, 120}},
        {"above, where there is more room", {}, {100, 500, 300, 520}, {100, 380}},
        {"at the owner's right edge", {pdiUpDown, palEnd, palEnd}, {100, 500, 300, 520}, {150, 380}},
        {"not off the left edge", {pdiUpDown, palEnd, palEnd}, {0, 100, 100, 120}, {0, 120}},
        {"not off the right edge", {}, {700, 100, 790, 120}, {650, 120}},
        {"over the edge when there is no room", {}, {100, -10, 300, 595}, {100, 595}},
        {"above unless it doesn't fit", {pdiUpDown, palStart, palStart}, {100, 50, 300, 70}, {100, 70}},
        {"right", {pdiSideways, palEnd, palStart}, {100, 100, 300, 120}, {300, 100}},
        {"left instead", {pdiSideways, palEnd, palStart}, {600, 550, 700, 570}, {450, 480}},
        {"centred", {pdiUpDown, palCenter, palEnd}, {100, 100, 300, 120}, {125, 120}},
    };
    for (const auto& row : rows) {
        const TPoint place = row.Placement.Place(row.Owner, {150, 120}, area);
        EXPECT_EQ(std::pair(place.X, place.Y), std::pair(row.Place.X, row.Place.Y)) << row.Name;
    }
}

namespace {

class TTestPopup : public TcxCustomPopupWindow {
public:
    using TcxCustomPopupWindow::FitToContents;
    using TcxCustomPopupWindow::ViewInfo;
};

class TPopupOwner : public TLinesControl {
public:
    int Presses = 0;

protected:
    void MouseDown(TMouseButton, TShiftState, int, int) override { ++Presses; }
};

} // namespace

class PopupTest : public ControlTest {
protected:
    PopupTest() {
        Owner = Add<TPopupOwner>({0, 0, 200, 20});
        Other = Add<TPopupOwner>({0, 200, 200, 300});
        Owner->SetScrollBarMode(ssNone);
        Form->Show();
        Owner->SetFocus();
        Popup = NewPopup(Owner);
    }

    static Owned<TTestPopup> NewPopup(TControl* owner) {
        auto popup = NewOwned<TTestPopup>(owner);
        popup->OwnerParent = owner;
        popup->OwnerBounds = {0, 0, owner->Width(), owner->Height()};
        auto* inside = New<TLinesControl>(popup.get());
        inside->SetBounds(0, 0, 150, 80);
        inside->SetParent(popup.get());
        return popup;
    }

    TPopupOwner* Owner = nullptr;
    TPopupOwner* Other = nullptr;
    Owned<TTestPopup> Popup;
};

TEST_F(PopupTest, KeepsItsSizeHoweverOftenItOpens) {
    Popup->SetTakesFocus(false);
    TControl* inside = Popup->Controls(0);
    using enum TcxPopupFrame;
    for (const auto& [style, inset] :
         {std::pair(RaisedTwice, 2), {RaisedTwice, 2}, {Line, 1}, {None, 0}, {Raised, 1}}) {
        Popup->SetFrameStyle(style);
        Popup->ShowPopupWindow(Owner);
        EXPECT_EQ(Popup->BoundsRect(), TRect::Bounds(100, 120, 150 + 2 * inset, 80 + 2 * inset));
        EXPECT_EQ(inside->BoundsRect(), TRect::Bounds(inset, inset, 150, 80));
        Popup->ClosePopupWindow();
    }
    inside->SetBounds(0, 0, 100, 50); // placed anew
    Popup->FitToContents();
    EXPECT_EQ(inside->BoundsRect(), TRect::Bounds(1, 1, 100, 50));
    inside->SetAlign(alClient);
    Popup->FitToContents();
    Popup->FitToContents();
    EXPECT_EQ(inside->BoundsRect(), TRect::Bounds(1, 1, 100, 50));
    Popup->Adjustable = false;
    Popup->SetBounds(0, 0, 77, 66);
    Popup->ShowPopupWindow(Owner);
    EXPECT_EQ(Popup->Width(), 77);
}

TEST_F(PopupTest, APressElsewhereClosesOneWithoutFocus) {
    Popup->SetTakesFocus(false);
    Popup->ShowPopupWindow(Owner);
    EXPECT_TRUE(Owner->Focused());
    desktop.Click(Other->Handle(), {5, 50});
    EXPECT_FALSE(Popup->IsPoppedUp());
    EXPECT_FALSE(Popup->Visible());
    EXPECT_FALSE(Popup->ClosedByClick);
    EXPECT_EQ(Other->Presses, 1);

    Popup->ShowPopupWindow(Owner);
    desktop.Click(Owner->Handle(), {5, 5});
    EXPECT_FALSE(Popup->IsPoppedUp());
    EXPECT_TRUE(Popup->ClosedByClick);
    EXPECT_EQ(Owner->Presses, 1);

    Popup->ShowPopupWindow(Owner);
    EXPECT_FALSE(Popup->ClosedByClick);
    auto* inside = static_cast<TWinControl*>(Popup->Controls(0));
    const auto nested = NewPopup(inside);
    nested->SetTakesFocus(false);
    nested->ShowPopupWindow();
    desktop.Click(nested->Handle(), {5, 5});
    EXPECT_TRUE(Popup->IsPoppedUp() && nested->IsPoppedUp());
    desktop.Click(inside->Handle(), {5, 60});
    EXPECT_TRUE(Popup->IsPoppedUp());
    EXPECT_FALSE(nested->IsPoppedUp());
    EXPECT_FALSE(Owner->Focused() && !Popup->IsPoppedUp());
}

TEST_F(PopupTest, ClosesWithWhatHappensToItsOwner) {
    const auto second = NewOwned<TForm>(nullptr);
    second->Show();
    const std::pair<const char*, std::function<void()>> events[] = {
        {"another form", [&] { second->SetFocus(); }},
        {"owner hidden", [&] { Owner->Hide(); }},
        {"form hidden", [&] { Form->Hide(); }},
        {"form moved", [&] { Form->SetLeft(Form->Left() + 10); }},
        {"form closed", [&] { desktop.CloseWindow(Form->Handle()); }},
        {"program left", [&] { desktop.Activate(NoWindow); }},
        {"request",
         [&] {
             Popup->PostPopupCloseRequest();
             desktop.Process();
         }},
        {"window gone", [&] { Form->RecreateWnd(); }},
        {"owner freed", [&] { Free(Owner); }},
    };
    Popup->SetTakesFocus(false);
    for (const auto& [name, happen] : events) {
        SCOPED_TRACE(name);
        Form->Show();
        Owner->Show();
        desktop.Activate(Form->Handle());
        Popup->ShowPopupWindow(Owner);
        EXPECT_TRUE(Popup->IsPoppedUp());
        happen();
        EXPECT_FALSE(Popup->IsPoppedUp());
        EXPECT_FALSE(Popup->Visible());
    }
}

// The desktop shows it in front of that one alone.
TEST_F(PopupTest, BelongsToTheFormThatItsOwnerIsOnNow) {
    const auto second = NewOwned<TForm>(nullptr);
    second->Show();
    const std::pair<const char*, std::function<void()>> moves[] = {
        {"first", [] {}},
        {"to another form", [&] { Owner->SetParent(second.get()); }},
        {"docked with it", [&] { second->SetParent(Form.get()); }},
        {"undocked", [&] { second->SetParent(nullptr); }},
    };
    Popup->SetTakesFocus(false);
    for (const auto& [name, move] : moves) {
        move();
        Popup->ShowPopupWindow(Owner);
        EXPECT_EQ(GetOwner(Popup->Handle()), GetParentForm(Owner)->Handle()) << name;
        Popup->ClosePopupWindow();
    }
}

TEST_F(PopupTest, TheOwnerLooksAnewWhenItIsLeft) {
    const auto second = NewOwned<TForm>(nullptr);
    second->Show();
    bool open = false;
    Owner->OnFocusSwitched = [&](QObject*) { open = Popup->IsPoppedUp(); };
    Popup->SetTakesFocus(false);
    for (const HWND next : {second->Handle(), NoWindow}) {
        desktop.Activate(Form->Handle());
        Popup->ShowPopupWindow(Owner);
        open = true;
        desktop.Activate(next);
        EXPECT_FALSE(open);
    }
    Owner->OnFocusSwitched = nullptr;
}

TEST_F(PopupTest, WithTheFocusItRunsUntilItIsClosed) {
    QStringList events;
    Popup->OnShowing = [&](QObject*) { events << "showing"; };
    Popup->OnShown = [&](QObject*) { events << "shown"; };
    Popup->OnClosing = [&](QObject*) { events << "closing"; };
    Popup->OnClosed = [&](QObject*) { events << "closed"; };
    bool canClose = false;
    Popup->OnCloseQuery = [&](QObject*, bool& close) {
        events << "asked";
        close = std::exchange(canClose, true);
    };
    const auto accept = [&] { // as a button in it does
        EXPECT_EQ(Popup->ModalResult, mrNone);
        Popup->ModalResult = mrOk;
        desktop.Key('A');
    };
    desktop.Then([&] {
        EXPECT_TRUE(Popup->Focused());
        EXPECT_TRUE(static_cast<TWinControl*>(Popup->Controls(0))->Focused());
        EXPECT_TRUE(Form->LooksActive());
        accept();
    });
    desktop.Then(accept);
    int idle = 0;
    Application().OnIdle = [&](QObject*) { ++idle; };
    Popup->ShowPopupWindow();
    Application().OnIdle = nullptr;
    EXPECT_GT(idle, 0); // actions and their buttons are kept up to date
    EXPECT_EQ(events, QStringList({"showing", "shown", "asked", "asked", "closing", "closed"}));
    EXPECT_EQ(Popup->ModalResult, mrOk);
    EXPECT_TRUE(Owner->Focused());

    canClose = true;
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"another form", [&] { desktop.Activate(Form->Handle()); }},
        {"a press",
         [&] {
             desktop.Press(Other->Handle(), {5, 50});
         }},
        {"hidden", [&] { Popup->Hide(); }},
        {"owner freed", [&] { Free(Owner); }},
        {"freed", [&] { Popup.reset(); }},
    };
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        desktop.Then([&, end = end] {
            end();
            desktop.MoveTo(NoWindow, {1, 1});
        });
        Popup->ShowPopupWindow();
        EXPECT_FALSE(Popup && Popup->Visible());
    }
}

TEST_F(PopupTest, StaysOpenForAnotherProgramOnly) {
    const auto second = NewOwned<TForm>(nullptr);
    second->Show();
    Popup->RunsModalLoop = false;
    for (const HWND next : {Popup->Handle(), second->Handle()}) {
        Popup->ShowPopupWindow();
        desktop.Activate(NoWindow);
        EXPECT_TRUE(Popup->IsPoppedUp());
        desktop.Activate(next);
        EXPECT_EQ(Popup->IsPoppedUp(), next == Popup->Handle());
    }
}

// Some desktops activate the form before they tell of the press on it.
TEST_F(PopupTest, KnowsWhichPressHasClosedIt) {
    for (const bool later : {false, true}) {
        desktop.Then([&] { desktop.Activate(Form->Handle()); });
        Popup->ShowPopupWindow();
        EXPECT_FALSE(Popup->IsPoppedUp());
        if (later)
            desktop.Wait(1000);
        desktop.Click(Owner->Handle(), {5, 5});
        EXPECT_EQ(Popup->ClosedByClick, !later);
    }
}

TEST_F(PopupTest, ClosingItByTheSystemClosesItsFormToo) {
    desktop.Then([&] { desktop.CloseWindow(Popup->Handle()); });
    Popup->ShowPopupWindow();
    EXPECT_FALSE(Popup->IsPoppedUp());
    EXPECT_FALSE(Form->Visible());
}

TEST_F(PopupTest, ClosesWithTheDialogThatItBelongsTo) {
    Form->Hide();
    desktop.Then([&] {
        desktop.Then([&] { desktop.CloseWindow(Form->Handle()); });
        Popup->ShowPopupWindow();
        EXPECT_FALSE(Popup->IsPoppedUp());
        desktop.Key('A'); // so that the dialog goes on
    });
    EXPECT_EQ(Form->ShowModal(), mrCancel);
}

TEST_F(PopupTest, KeepsKeysWithAltFromTheMenus) {
    QStringList keys;
    for (TControl* control : {static_cast<TControl*>(Owner), Popup->Controls(0)})
        static_cast<TLinesControl*>(control)->OnKeyDown = [&](QObject*, int& key, TShiftState) {
            keys << QString::number(key);
        };
    const auto press = [] {
        for (const int key : {int(VK_DOWN), int(VK_SPACE), int('X')})
            desktop.Key(key, ssAlt);
    };
    const auto pressed = [&] { return std::exchange(keys, {}).join(' '); };
    press();
    EXPECT_EQ(pressed(), "40 32 88");
    Popup->SetTakesFocus(false);
    Popup->ShowPopupWindow(Owner);
    press();
    EXPECT_EQ(pressed(), "40");
    Popup->ClosePopupWindow();

    Popup->SetTakesFocus(true);
    desktop.Then(press);
    desktop.Then([&] {
        EXPECT_EQ(pressed(), "40 88");
        Popup->ModalResult = mrOk;
        desktop.Key('A');
    });
    Popup->ShowPopupWindow();
}
