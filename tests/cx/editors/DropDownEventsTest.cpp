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
        const auto attempt = [](const std::function<void()>& use) {
            try {
                use();
            } catch (const std::exception&) {
            }
        };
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
        attempt(uses[step]);
    }

    static void ShowADialog() {
        desktop.Answer(IDOK);
        Application().MessageBox("", "");
    }

    TSilentErrors Silent;
    TcxTextEdit* Other = nullptr;
};

TEST_F(DropDownEventsTest, OfComboBoxes) {
    using TDo = std::function<void()>;
    const std::pair<const char*, std::function<void(TcxComboBox&, const TDo&)>> events[] = {
        {"OnInitPopup", [](auto& edit, auto& act) { ActIn(edit.Properties()->OnInitPopup, act); }},
        {"OnPopup", [](auto& edit, auto& act) { ActIn(edit.Properties()->OnPopup, act); }},
        {"OnCloseUp", [](auto& edit, auto& act) { ActIn(edit.Properties()->OnCloseUp, act); }},
        {"OnChange", [](auto& edit, auto& act) { ActIn(edit.Properties()->OnChange, act); }},
        {"OnEditValueChanged",
         [](auto& edit, auto& act) { ActIn(edit.Properties()->OnEditValueChanged, act); }},
        {"OnClick", [](auto& edit, auto& act) { ActIn(edit.OnClick, act); }},
        {"OnEditing", [](auto& edit, auto& act) { ActIn(edit.OnEditing, act); }},
        {"OnDrawItem", [](auto& edit, auto& act) { ActIn(edit.Properties()->OnDrawItem, act); }},
        {"OnMeasureItem", [](auto& edit, auto& act) { ActIn(edit.Properties()->OnMeasureItem, act); }},
    };
    const std::pair<const char*, std::function<void(TcxComboBox&)>> deeds[] = {
        {"frees", [](TcxComboBox& edit) { Free(&edit); }},
        {"releases", [](TcxComboBox& edit) { ReleaseLater(&edit); }},
        {"hides", [](TcxComboBox& edit) { edit.Hide(); }},
        {"disables", [](TcxComboBox& edit) { edit.SetEnabled(false); }},
        {"hides the form", [&](TcxComboBox&) { Form->Hide(); }},
        {"moves the focus", [&](TcxComboBox&) { Other->SetFocus(); }},
        {"opens", [](TcxComboBox& edit) { edit.ShowPopup(); }},
        {"closes", [](TcxComboBox& edit) { edit.ClosePopup(/*accept*/ true); }},
        {"empties", [](TcxComboBox& edit) { edit.Properties()->Items()->Clear(); }},
        {"shows a dialog", [](TcxComboBox&) { ShowADialog(); }},
        {"raises", [](TcxComboBox&) { throw EAbort(); }},
    };
    for (const auto& [eventName, bind] : events)
        for (const auto& [deedName, deed] : deeds)
            for (int step = 0; step < 3; ++step) {
                SCOPED_TRACE(QString("%1 in %2, %3").arg(deedName, eventName).arg(step).toStdString());
                Form->Show();
                Other->SetFocus();
                const QPointer<TcxComboBox> edit = Add<TcxComboBox>({10, 10, 130, 40});
                edit->Properties()->Items()->AddStrings({"Red", "Green", "Blue"});
                edit->Properties()->SetDropDownListStyle(step == 0 ? lsFixedList : lsEditList);
                bool done = false;
                bind(*edit, [&, &act = deed] {
                    if (!std::exchange(done, true) && edit)
                        act(*edit);
                });
                Use({110, 110}, step);
                desktop.Process();
                EXPECT_EQ(GetCapture(), NoWindow);
                Form->Show();
                Other->SetFocus();
                EXPECT_FALSE(edit && edit->PopupShown());
                desktop.Type("x");
                EXPECT_TRUE(Other->Text().contains('x'));
                Free(edit);
            }
}

TEST_F(DropDownEventsTest, OfPopupEdits) {
    using TDo = std::function<void()>;
    const std::pair<const char*, std::function<void(TcxPopupEdit&, TPanel&, const TDo&)>> events[] = {
        {"OnInitPopup", [](auto& edit, auto&, auto& act) { ActIn(edit.Properties()->OnInitPopup, act); }},
        {"OnPopup", [](auto& edit, auto&, auto& act) { ActIn(edit.Properties()->OnPopup, act); }},
        {"OnCloseUp", [](auto& edit, auto&, auto& act) { ActIn(edit.Properties()->OnCloseUp, act); }},
        {"the panel's OnResize", [](auto&, auto& panel, auto& act) { ActIn(panel.OnResize, act); }},
        {"the panel's OnClick", [](auto&, auto& panel, auto& act) { ActIn(panel.OnClick, act); }},
    };
    const std::pair<const char*, std::function<void(TcxPopupEdit&, TPanel&)>> deeds[] = {
        {"frees", [](TcxPopupEdit& edit, TPanel&) { Free(&edit); }},
        {"frees the panel", [](TcxPopupEdit&, TPanel& panel) { Free(&panel); }},
        {"hides", [](TcxPopupEdit& edit, TPanel&) { edit.Hide(); }},
        {"hides the form", [&](TcxPopupEdit&, TPanel&) { Form->Hide(); }},
        {"closes", [](TcxPopupEdit& edit, TPanel&) { edit.ClosePopup(/*accept*/ true); }},
        {"shows a dialog", [](TcxPopupEdit&, TPanel&) { ShowADialog(); }},
        {"raises", [](TcxPopupEdit&, TPanel&) { throw EAbort(); }},
    };
    for (const auto& [eventName, bind] : events)
        for (const auto& [deedName, deed] : deeds) {
            SCOPED_TRACE(QString("%1 in %2").arg(deedName, eventName).toStdString());
            Form->Show();
            Other->SetFocus();
            const QPointer<TcxPopupEdit> edit = Add<TcxPopupEdit>({10, 10, 130, 40});
            const QPointer<TPanel> panel = Add<TPanel>({10, 100, 100, 200});
            edit->Properties()->SetPopupControl(panel);
            bool done = false;
            bind(*edit, *panel, [&, &act = deed] {
                if (!std::exchange(done, true) && edit && panel)
                    act(*edit, *panel);
            });
            desktop.Then([] { desktop.Click(NoWindow, {140, 170}); });
            desktop.Then([] { desktop.Click(NoWindow, {450, 300}); });
            desktop.Click(NoWindow, {220, 120});
            desktop.Wait(1000);
            Form->Show();
            Other->SetFocus();
            EXPECT_FALSE(edit && edit->PopupShown());
            EXPECT_TRUE(!panel || panel->Parent() == Form.get());
            desktop.Type("x");
            EXPECT_TRUE(Other->Text().contains('x'));
            Free(edit);
            Free(panel);
        }
}

TEST_F(DropDownEventsTest, TheyMayBeFreedInAnyOfThem) {
    FreeInEachEvent<TcxComboBox>([](TcxComboBox& edit) {
        edit.Properties()->Items()->AddStrings({"Red", "Green"});
    });
    FreeInEachEvent<TcxPopupEdit>();
}
