#include "../core/ControlFixture.h"
#include "Application.h"
#include "ControlDeaths.h"
#include "Handlers.h"
#include "Panels.h"
#include "cxComboBox.h"
#include "cxPopupEdit.h"

// Handlers may do anything while a window opens, is open and closes.

class DropDownEventsTest : public ControlTest {
protected:
    DropDownEventsTest() {
        Other = Add<TcxTextEdit>({200, 10, 300, 40});
        Form->Show();
    }

    // What a user does with it. Points count on the screen, since it may go at any moment.
    static void Use(TPoint place, int step) {
        const TPoint button = place + TPoint{110, 10};
        const TPoint item = place + TPoint{30, 50};
        const std::function<void()> uses[] = {
            [=] {
                desktop.Click(NoWindow, button);
                desktop.MoveTo(NoWindow, item);
                desktop.Click(NoWindow, item);
                desktop.Wait(1000);
                desktop.Click(NoWindow, button);
                desktop.Wait(1000);
                desktop.Click(NoWindow, button);
                desktop.Click(NoWindow, {450, 300});
            },
            [=] {
                desktop.Click(NoWindow, place + TPoint{20, 10});
                desktop.Type("g");
                desktop.Key(VK_DOWN);
                desktop.Key(VK_RETURN);
                desktop.Key(VK_DOWN, ssAlt);
                desktop.Key(VK_ESCAPE);
                desktop.Key(VK_F4);
                desktop.Key(VK_UP);
                desktop.Key(VK_F4);
                desktop.Key(VK_F4);
                desktop.Key(VK_TAB);
            },
            [=] {
                desktop.Press(NoWindow, button);
                desktop.MoveTo(NoWindow, item);
                desktop.MoveTo(NoWindow, item + TPoint{0, 20});
                desktop.Release(NoWindow, item + TPoint{0, 20});
            },
        };
        Attempt(uses[step]);
    }

    // Nothing is open, and the user can go on.
    void ExpectOrder(const TcxCustomDropDownEdit* edit) {
        Form->Show();
        Other->SetEditValue("");
        Other->SetFocus();
        EXPECT_FALSE(edit && edit->PopupShown());
        desktop.Type("x");
        EXPECT_EQ(Other->Text(), "x");
    }

    TcxTextEdit* Other = nullptr;
};

TEST_F(DropDownEventsTest, OfComboBoxes) {
    QPointer<TcxComboBox> edit;
    const auto properties = [&] { return edit->Properties(); };
    const std::vector<THandledEvent> events = {
        EventOf(properties, "OnInitPopup", &TcxComboBoxProperties::OnInitPopup),
        EventOf(properties, "OnPopup", &TcxComboBoxProperties::OnPopup),
        EventOf(properties, "OnCloseUp", &TcxComboBoxProperties::OnCloseUp),
        EventOf(properties, "OnChange", &TcxComboBoxProperties::OnChange),
        EventOf(properties, "OnEditValueChanged", &TcxComboBoxProperties::OnEditValueChanged),
        EventOf(edit, "OnClick", &TcxComboBox::OnClick),
        EventOf(edit, "OnEditing", &TcxComboBox::OnEditing),
        EventOf(properties, "OnDrawItem", &TcxComboBoxProperties::OnDrawItem),
        EventOf(properties, "OnMeasureItem", &TcxComboBoxProperties::OnMeasureItem),
    };
    const TDeeds more = {
        {"hides the form", [&] { Form->Hide(); }},
        {"opens", [&] { edit->ShowPopup(); }},
        {"closes", [&] { edit->ClosePopup(/*accept*/ true); }},
        {"empties", [&] { edit->Properties()->Items()->Clear(); }},
    };
    TryHandlers(events, DeedsTo(edit, Other, more), [&](TBadHandler& handler) {
        for (int step = 0; step < 3; ++step) {
            SCOPED_TRACE(step);
            Form->Show();
            Other->SetFocus();
            edit = Add<TcxComboBox>({10, 10, 130, 40});
            edit->Properties()->Items()->AddStrings({"Red", "Green", "Blue"});
            edit->Properties()->SetDropDownListStyle(step == 0 ? lsFixedList : lsEditList);
            handler.Bind();
            Use({110, 110}, step);
            desktop.Process();
            EXPECT_EQ(GetCapture(), NoWindow);
            ExpectOrder(edit);
            Free(edit);
        }
    });
}

TEST_F(DropDownEventsTest, OfPopupEdits) {
    QPointer<TcxPopupEdit> edit;
    QPointer<TPanel> panel;
    const auto properties = [&] { return edit->Properties(); };
    const std::vector<THandledEvent> events = {
        EventOf(properties, "OnInitPopup", &TcxPopupEditProperties::OnInitPopup),
        EventOf(properties, "OnPopup", &TcxPopupEditProperties::OnPopup),
        EventOf(properties, "OnCloseUp", &TcxPopupEditProperties::OnCloseUp),
        EventOf(panel, "the panel's OnResize", &TPanel::OnResize),
        EventOf(panel, "the panel's OnClick", &TPanel::OnClick),
    };
    const TDeeds more = {
        {"frees the panel", [&] { Free(panel); }},
        {"hides the form", [&] { Form->Hide(); }},
        {"closes", [&] { edit->ClosePopup(/*accept*/ true); }},
    };
    TryHandlers(events, DeedsTo(edit, Other, more), [&](TBadHandler& handler) {
        Form->Show();
        Other->SetFocus();
        edit = Add<TcxPopupEdit>({10, 10, 130, 40});
        panel = Add<TPanel>({10, 100, 100, 200});
        edit->Properties()->SetPopupControl(panel);
        handler.Bind();
        desktop.Then([] { desktop.Release(NoWindow, {220, 120}); }); // the press has opened it
        desktop.Then([] { desktop.Click(NoWindow, {140, 170}); });
        desktop.Then([] { desktop.Click(NoWindow, {450, 300}); });
        desktop.Click(NoWindow, {220, 120});
        desktop.Wait(1000);
        ExpectOrder(edit);
        EXPECT_TRUE(!panel || panel->Parent() == Form.get());
        Free(edit);
        Free(panel);
    });
}

TEST_F(DropDownEventsTest, TheyMayBeFreedInAnyOfThem) {
    FreeInEachEvent<TcxComboBox>([](TcxComboBox& edit) {
        edit.Properties()->Items()->AddStrings({"Red", "Green"});
    });
    FreeInEachEvent<TcxPopupEdit>();
}

// The window around it goes, and closes it.
TEST_F(DropDownEventsTest, APanelIsWholeAfterACloseUpThatRaises) {
    auto* target = Add<TPanel>({10, 100, 190, 200});
    auto* panel = Add<TPanel>({10, 10, 190, 90});
    auto* edit = New<TcxComboBox>(Form.get());
    edit->SetParent(panel);
    edit->Properties()->Items()->Add("Red");
    edit->Properties()->OnCloseUp = [](QObject*) { throw EInvalidOperation("No"); };
    for (const TDo& act : {TDo([&] { panel->RecreateWnd(); }), TDo([&] { panel->SetParent(target); })}) {
        edit->SetFocus();
        desktop.Key(VK_F4);
        desktop.Answer(IDOK);
        Attempt(act);
        EXPECT_TRUE(edit->Showing());
        EXPECT_FALSE(edit->PopupShown());
    }
    EXPECT_EQ(panel->Parent(), target);
    EXPECT_EQ(desktop.MessageBoxes.size(), 2);
}
