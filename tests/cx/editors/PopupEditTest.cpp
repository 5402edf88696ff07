#include "../core/ControlFixture.h"
#include "FormText.h"
#include "Panels.h"
#include "cxComboBox.h"
#include "cxListBox.h"
#include "cxPopupEdit.h"

namespace {

class PopupEditTest : public ControlTest {
protected:
    PopupEditTest() {
        RegisterClasses<TcxPopupEdit>();
        Edit = Add<TcxPopupEdit>({10, 10, 130, 40});
        Panel = Add<TPanel>({200, 100, 350, 180});
        Inside = New<TcxTextEdit>(Form.get());
        Inside->SetParent(Panel);
        Panel->SetVisible(false);
        Edit->Properties()->SetPopupControl(Panel);
        Form->Show();
        Edit->SetFocus();
    }

    // It runs until the window is closed.
    void Open(const std::function<void()>& meanwhile) {
        bool done = false;
        desktop.Then([&] {
            done = true;
            meanwhile();
        });
        Edit->ShowPopup();
        desktop.Process();
        EXPECT_TRUE(done);
        EXPECT_FALSE(Edit && Edit->PopupShown());
    }

    QPointer<TcxPopupEdit> Edit;
    TPanel* Panel = nullptr;
    TcxTextEdit* Inside = nullptr;
};

} // namespace

TEST_F(PopupEditTest, ShowsAControlOfTheForm) {
    Edit->OnFocusSwitched = [](QObject*) { ADD_FAILURE() << "its window has the focus for it"; };
    Open([&] {
        EXPECT_TRUE(Edit->PopupShown());
        EXPECT_EQ(Panel->Parent(), Edit->PopupWindow());
        EXPECT_EQ(Panel->BoundsRect().Size(), (TSize{150, 100 - 2 * Panel->Top()}));
        desktop.Key(VK_ESCAPE);
    });
    EXPECT_EQ(Panel->Parent(), Form.get());
    EXPECT_EQ(Panel->BoundsRect(), (TRect{200, 100, 350, 180}));
    EXPECT_FALSE(Panel->Visible());
    EXPECT_TRUE(Edit->Focused());
    Edit->OnFocusSwitched = nullptr;
}

TEST_F(PopupEditTest, TypingGoesOnInTheControl) {
    desktop.Then([&] { desktop.Key(VK_ESCAPE); });
    desktop.Type("x");
    EXPECT_EQ(Inside->Text(), "x");
    EXPECT_EQ(Edit->Text(), "");
    Edit->Properties()->SetPopupControl(nullptr);
    desktop.Type("y");
    EXPECT_EQ(Edit->Text(), "y");
}

// It has no list whose item it could take.
TEST_F(PopupEditTest, ItsWindowLeavesTheTextAlone) {
    Edit->Properties()->LookupItems()->Add("Berlin");
    Edit->Properties()->ImmediateDropDown = false;
    desktop.Type("b");
    EXPECT_EQ(Edit->Text(), "Berlin");
    Edit->SelectAllText();
    desktop.Key(VK_DELETE);
    Open([] { desktop.Key(VK_F4); });
    EXPECT_EQ(Edit->Text(), "");
}

TEST_F(PopupEditTest, ItsWindowFillsWhatCanOnlyBeChosen) {
    Edit->Properties()->SetHideCursor(true);
    Edit->Properties()->OnCloseUp = [this](QObject*) { Edit->SetText("Rome"); };
    Open([] { desktop.Key(VK_F4); });
    EXPECT_EQ(Edit->Text(), "Rome");
    desktop.ClipboardContent.Text = "Paris";
    desktop.Key('V', ssCtrl);
    desktop.Key('X', ssCtrl);
    desktop.Key(VK_DELETE);
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Edit->Text(), "Rome");
}

// In a cell the key that begins the editing is meant for the window that opens at once.
TEST_F(PopupEditTest, ItsWindowGetsTheKeyThatOpensIt) {
    const Owned<TcxPopupEdit> cell(New<TcxPopupEdit>(nullptr, /*isInplace*/ true));
    cell->SetParent(Form.get());
    cell->Properties()->SetPopupControl(Panel);
    cell->SetEditValue("Paris");
    std::shared_ptr<TcxCustomEditData> data;
    constexpr QChar paste(22), cut(24);
    const std::pair<QChar, const char*> keys[] = {
        {'x', "x"}, {paste, "Rome"}, {CharOf(VK_BACK), ""}, {cut, ""}};
    desktop.ClipboardContent.Text = "Rome";
    for (const auto& [key, inside] : keys) {
        Inside->SetText("Ann");
        desktop.Then([] { desktop.Key(VK_ESCAPE); });
        cell->ActivateInplaceByKey(key, data);
        desktop.Process();
        EXPECT_EQ(Inside->Text(), inside);
        EXPECT_EQ(cell->Text(), "Paris");
        cell->DeactivateInplace();
        cell->SetVisible(false);
    }
    EXPECT_EQ(desktop.ClipboardContent.Text, "Ann");
    cell->Properties()->ImmediateDropDown = false; // typing is meant for the text
    desktop.Then([] { desktop.Key(VK_ESCAPE); });
    cell->ActivateInplaceByKey('y', data);
    desktop.Process();
    EXPECT_EQ(cell->Text(), "y");
}

TEST_F(PopupEditTest, RefusesToShowWhatItLiesIn) {
    for (TControl* control : {static_cast<TControl*>(Edit), static_cast<TControl*>(Form.get())}) {
        Edit->Properties()->SetPopupControl(control);
        EXPECT_THROW(Edit->ShowPopup(), EcxEditError);
    }
}

TEST_F(PopupEditTest, AFormLosesItsFrameMeanwhile) {
    const auto tool = NewOwned<TForm>(nullptr);
    tool->SetBorderStyle(bsDialog);
    Edit->Properties()->SetPopupControl(tool.get());
    Open([&] {
        EXPECT_EQ(tool->BorderStyle(), Forms::bsNone);
        EXPECT_EQ(tool->Parent(), Edit->PopupWindow());
        Edit->ClosePopup(false);
        desktop.MoveTo(NoWindow, {1, 1});
    });
    EXPECT_EQ(tool->BorderStyle(), bsDialog);
    EXPECT_FALSE(tool->Parent());
}

TEST_F(PopupEditTest, SizesNeedNoOrder) {
    TcxPopupEditProperties& properties = *Edit->Properties();
    properties.SetPopupHeight(60);
    EXPECT_EQ(properties.PopupHeight(), 100);
    properties.SetPopupMinHeight(50);
    EXPECT_EQ(properties.PopupHeight(), 60);
    properties.SetPopupWidth(-5);
    EXPECT_EQ(properties.PopupWidth(), 0);
    properties.SetPopupWidth(50);
    EXPECT_EQ(properties.PopupWidth(), 100);

    const auto copy = NewOwned<TcxPopupEditProperties>(nullptr);
    copy->Assign(&properties);
    EXPECT_EQ(copy->PopupHeight(), 60);
    Edit->SetName("Edit");
    const auto form = NewOwned<TForm>(nullptr);
    RegisterClasses<TPanel, TcxTextEdit>();
    Panel->SetName("Panel");
    ReadFormText(WriteFormText(Form.get()), form.get());
    const auto* read = qobject_cast<TcxPopupEdit*>(form->FindComponent("Edit"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Properties()->PopupHeight(), 60);
    EXPECT_EQ(read->Properties()->PopupControl(), form->FindComponent("Panel"));
}

TEST_F(PopupEditTest, ItsButtonOpensAndClosesInTurn) {
    const TPoint button{Edit->Width() - 8, 10};
    for (int round = 0; round < 3; ++round) {
        bool opened = false;
        desktop.Then([&] {
            opened = Edit->PopupShown();
            desktop.Click(Edit->Handle(), button);
        });
        desktop.Click(Edit->Handle(), button);
        EXPECT_TRUE(opened);
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_TRUE(Edit->Focused());
        desktop.Wait(1000);
    }
}

TEST_F(PopupEditTest, AControlWithoutAParentIsSeenNowhereElse) {
    auto* list = New<TcxListBox>(Form.get());
    Edit->Properties()->SetPopupControl(list);
    Open([] { desktop.Key(VK_ESCAPE); });
    EXPECT_FALSE(list->Parent());
    EXPECT_FALSE(list->Showing());
    EXPECT_TRUE(Edit->Focused());
}

TEST_F(PopupEditTest, TheKeysThatOpenItCloseItWhateverIsInIt) {
    auto* list = New<TcxListBox>(Form.get());
    list->Items()->AddStrings({"a", "b"});
    auto* combo = New<TcxComboBox>(Form.get());
    combo->SetParent(Panel);
    combo->Properties()->Items()->AddStrings({"a", "b"});
    for (TWinControl* control : {static_cast<TWinControl*>(list), static_cast<TWinControl*>(Panel)}) {
        Edit->Properties()->SetPopupControl(control);
        Open([] { desktop.Key(VK_F4); });
        Open([] { desktop.Key(VK_UP, ssAlt); });
    }
    Open([&] { // a list of its own comes first
        combo->SetFocus();
        desktop.Key(VK_F4);
        desktop.Then([&] {
            EXPECT_TRUE(combo->PopupShown());
            desktop.Key(VK_F4);
        });
        desktop.Then([&] {
            EXPECT_FALSE(combo->PopupShown());
            EXPECT_TRUE(Edit->PopupShown());
            desktop.Key(VK_ESCAPE);
        });
    });
}

TEST_F(PopupEditTest, TheButtonOfAnotherOneOpensThatInstead) {
    auto* next = Add<TcxPopupEdit>({200, 10, 320, 40});
    next->Properties()->SetPopupControl(Add<TPanel>({200, 190, 350, 280}));
    bool opened = false;
    desktop.Then([&] { desktop.Click(next->Handle(), {next->Width() - 8, 10}); });
    desktop.Then([&] {
        opened = next->PopupShown() && !Edit->PopupShown();
        desktop.Key(VK_ESCAPE);
    });
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_TRUE(opened);
    EXPECT_TRUE(next->Focused());
}
