#include "../core/ControlFixture.h"
#include "Application.h"
#include "ControlDeaths.h"
#include "Edits.h"
#include "FormText.h"
#include "Handlers.h"
#include "RecordedStyles.h"
#include "cxEditRepositoryItems.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxRadioButton.h"
#include "cxRadioGroup.h"

namespace {

void AddItems(TcxRadioGroup& group, const QStringList& captions) {
    for (const QString& caption : captions)
        static_cast<TcxRadioGroupItem*>(group.Properties()->Items()->Add())->SetCaption(caption);
}

class RadioGroupTest : public ControlTest {
protected:
    RadioGroupTest() {
        Form->Font()->SetName("Test"); // 10 x 20 pixels for each character
        Before = Add<TEdit>({10, 5, 110, 25});
        Group = Add<TcxRadioGroup>({10, 30, 390, 120});
        After = Add<TEdit>({10, 130, 110, 150});
        Group->OnClick = [this](QObject*) { Told << "click"; };
        Group->Properties()->OnChange = [this](QObject*) { Told << "change"; };
        Group->Properties()->OnEditValueChanged = [this](QObject*) { Told << "value"; };
        Form->Show();
    }

    TRadioButton* Button(int index) { return qobject_cast<TRadioButton*>(Group->Controls(index)); }
    int CheckedButton() {
        int checked = -1;
        for (int i = 0; i < Group->ControlCount(); ++i)
            if (Button(i)->Checked())
                checked = checked < 0 ? i : 100;
        return checked;
    }
    QString TakeTold() { return std::exchange(Told, {}).join(' '); }
    void ClickButton(int index) { desktop.Click(Button(index)->Handle(), {5, 5}); }

    TEdit* Before = nullptr;
    TEdit* After = nullptr;
    TcxRadioGroup* Group = nullptr;
    QStringList Told;
};

TEST_F(RadioGroupTest, ShowsItsValue) {
    AddItems(*Group, {"Limit", "No Limit"});
    Group->Properties()->SetDefaultValue("Limit");
    const struct {
        TVariant Value;
        int Index;
        const char* Told;
    } steps[] = {
        {"No Limit", 1, "value click change"}, {"No Limit", 1, ""},
        {"limit", -1, "value change"},         {"Average", -1, "value"},
        {"Limit", 0, "value click change"},
    };
    for (const auto& [value, index, told] : steps) {
        Group->SetEditValue(value);
        EXPECT_EQ(Group->EditValue(), value);
        EXPECT_EQ(Group->ItemIndex(), index);
        EXPECT_EQ(CheckedButton(), index);
        EXPECT_EQ(TakeTold(), told);
    }
    Group->SetItemIndex(7);
    EXPECT_EQ(Group->ItemIndex(), 1);
    Group->SetItemIndex(-5); // the default is an item too
    EXPECT_EQ(Group->ItemIndex(), 0);
    EXPECT_EQ(CheckedButton(), 0);
    EXPECT_EQ(Group->EditValue(), TVariant("Limit"));
}

TEST_F(RadioGroupTest, FollowsItsItems) {
    AddItems(*Group, {"a", "b", "c", "d", "e"});
    static_cast<TcxRadioGroupItem*>(Group->Properties()->Items()->Items(3))->SetValue(4);
    Group->SetEditValue(4);
    EXPECT_EQ(Group->ItemIndex(), 3);
    Button(4)->SetFocus();
    Group->SetEditValue(4);
    TRadioButton* last = Button(4);
    TakeTold();
    Group->Properties()->Items()->Delete(2);
    EXPECT_EQ(Group->ControlCount(), 4);
    EXPECT_EQ(Group->ItemIndex(), 2);
    EXPECT_EQ(CheckedButton(), 2);
    EXPECT_EQ(Button(3), last);
    EXPECT_TRUE(last->Focused());
    EXPECT_EQ(last->Caption(), "e");
    Group->Properties()->Items()->Clear();
    EXPECT_EQ(Group->ItemIndex(), -1);
    EXPECT_EQ(Group->EditValue(), TVariant(4));
    EXPECT_EQ(TakeTold(), "");
    Group->SetEditValue("a"); // below the old index
    EXPECT_EQ(Group->ItemIndex(), -1);
}

// As when the program speaks another language from now on.
TEST_F(RadioGroupTest, KeepsItsChoiceWhenTheItemsChange) {
    AddItems(*Group, {"One", "Two", "Three"});
    const auto item = [this](int index) { return Group->Properties()->Items()->RadioItemAt(index); };
    EXPECT_EQ(Group->ItemIndex(), -1);
    Group->SetItemIndex(1);
    TakeTold();
    item(1)->SetCaption("Deux");
    item(1)->SetValue(2);
    EXPECT_EQ(Group->ItemIndex(), 1);
    item(1)->SetIndex(0);
    EXPECT_EQ(Group->ItemIndex(), 0);
    EXPECT_EQ(CheckedButton(), 0);
    EXPECT_EQ(Group->EditValue(), TVariant("Two"));
    item(2)->SetCaption("Two");
    EXPECT_EQ(Group->ItemIndex(), 2);
    EXPECT_EQ(TakeTold(), "");
    Group->SetEditValue("Deux");
    EXPECT_EQ(Group->ItemIndex(), -1);
}

TEST_F(RadioGroupTest, ChoosesNoNewItem) {
    Group->SetEditValue("");
    AddItems(*Group, {"One", "Two"});
    EXPECT_EQ(Group->ItemIndex(), -1);
    EXPECT_EQ(CheckedButton(), -1);
}

TEST_F(RadioGroupTest, EscapeReturnsToWhatTheProgramHasChosen) {
    AddItems(*Group, {"One", "Two", "Three"});
    for (const int chosen : {0, 1}) { // perhaps the user has chosen the same
        ClickButton(1);
        Group->SetItemIndex(chosen);
        EXPECT_FALSE(Group->Modified());
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Group->ItemIndex(), chosen);
        ClickButton(2);
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Group->ItemIndex(), chosen);
    }
}

TEST_F(RadioGroupTest, ArrowsStayInRowsAndColumns) {
    AddItems(*Group, {"2", "3", "4", "5", "6", "7", "8", "9", "10"});
    Group->Properties()->SetColumns(5);
    EXPECT_EQ(Button(0)->Left(), Button(1)->Left());
    EXPECT_GT(Button(1)->Top(), Button(0)->Top());
    EXPECT_EQ(Button(2)->Top(), Button(0)->Top());
    EXPECT_GT(Button(8)->Left(), Button(7)->Left());
    const struct {
        const char* From;
        int Key;
        const char* To;
    } moves[] = {{"8", VK_RIGHT, "10"}, {"9", VK_RIGHT, "9"},  {"2", VK_LEFT, "2"},
                 {"2", VK_DOWN, "3"},   {"3", VK_DOWN, "3"},   {"5", VK_UP, "4"},
                 {"4", VK_UP, "4"},     {"10", VK_DOWN, "10"}, {"10", VK_LEFT, "8"}};
    for (const auto& [from, key, to] : moves) {
        Group->SetEditValue(from);
        Button(Group->ItemIndex())->SetFocus();
        desktop.Key(key);
        EXPECT_EQ(Group->EditValue(), TVariant(to)) << from;
        EXPECT_TRUE(Button(Group->ItemIndex())->Focused());
    }

    Group->SetBiDiMode(bdRightToLeft); // the first column is at the right
    EXPECT_LT(Button(2)->Left(), Button(0)->Left());
    Group->SetItemIndex(0);
    Button(0)->SetFocus();
    desktop.Key(VK_LEFT);
    EXPECT_EQ(Group->ItemIndex(), 2);
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(Group->ItemIndex(), 0);
}

TEST_F(RadioGroupTest, IsUsedWithMouseAndKeys) {
    AddItems(*Group, {"&One", "&Two", "T&hree", "&Four"});
    Group->SetText("&Group");
    Group->Properties()->Items()->ItemAt(1)->SetEnabled(false);
    Before->SetFocus();
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Button(0)->Focused());
    EXPECT_EQ(Group->ItemIndex(), -1);
    EXPECT_EQ(TakeTold(), "");
    desktop.Key(VK_SPACE);
    EXPECT_EQ(Group->EditValue(), TVariant("&One"));
    EXPECT_EQ(TakeTold(), "click change value");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Group->ItemIndex(), 2);
    TakeTold();
    ClickButton(1);
    EXPECT_EQ(Group->ItemIndex(), 2);
    EXPECT_EQ(TakeTold(), "click"); // of the group behind
    ClickButton(3);
    EXPECT_EQ(Group->ItemIndex(), 3);
    EXPECT_TRUE(Group->Modified());
    ClickButton(3);
    EXPECT_EQ(TakeTold(), "click change value");
    Group->SetItemIndex(0); // while the last one has the focus
    desktop.Key(VK_SPACE);
    EXPECT_EQ(Group->ItemIndex(), 3);
    desktop.Key('H', ssAlt);
    EXPECT_EQ(Group->ItemIndex(), 2);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(CheckedButton(), Group->ItemIndex());
    desktop.Key(VK_TAB);
    EXPECT_TRUE(After->Focused());
}

// A dialog is walked through without changing what was chosen.
TEST_F(RadioGroupTest, IsOneTabStopThatChoosesNothing) {
    AddItems(*Group, {"&One", "&Two", "T&hree"});
    Group->SetText("&Group");
    const auto second = NewOwned<TForm>(nullptr);
    second->Show();
    Form->SetFocus();
    const std::pair<const char*, TDo> entries[] = {
        {"Tab", [] { desktop.Key(VK_TAB); }},
        {"the caption's letter", [] { desktop.Key('G', ssAlt); }},
        {"code", [this] { Group->SetFocus(); }},
        {"the window's return",
         [&] {
             desktop.Key(VK_TAB);
             desktop.Activate(second->Handle());
             desktop.Activate(Form->Handle());
         }},
    };
    const struct {
        int Chosen;
        int Disabled;
        int Entered;
    } cases[] = {{-1, -1, 0}, {2, -1, 2}, {-1, 0, 1}, {1, 1, 0}, {1, 0, 1}};
    for (const auto& [chosen, disabled, entered] : cases)
        for (const auto& [way, enter] : entries) {
            SCOPED_TRACE(testing::Message() << way << ", chosen " << chosen << ", disabled " << disabled);
            Group->SetItemIndex(chosen);
            for (int i = 0; i < 3; ++i)
                Group->Properties()->Items()->ItemAt(i)->SetEnabled(i != disabled);
            Before->SetFocus();
            TakeTold();
            enter();
            EXPECT_TRUE(Button(entered)->Focused());
            EXPECT_EQ(Group->ItemIndex(), chosen);
            EXPECT_EQ(TakeTold(), "");
            desktop.Key(VK_TAB);
            EXPECT_TRUE(After->Focused());
            desktop.Key(VK_TAB, ssShift);
            EXPECT_TRUE(Button(entered)->Focused());
            desktop.Key(VK_TAB, ssShift);
            EXPECT_TRUE(Before->Focused());
        }
    Button(2)->SetFocus(); // not the chosen one: Tab leaves the group from there, too
    desktop.Key(VK_TAB);
    EXPECT_TRUE(After->Focused());
}

TEST_F(RadioGroupTest, KeepsItsValueWhenItMayNotChange) {
    AddItems(*Group, {"One", "Two"});
    Group->SetEditValue("One");
    TakeTold();
    const std::function<void()> refusals[] = {
        [this] { Group->Properties()->SetReadOnly(true); },
        [this] {
            Group->Properties()->SetReadOnly(false);
            Group->OnEditing = [](QObject*, bool& allowed) { allowed = false; };
        },
    };
    for (const auto& refuse : refusals) {
        refuse();
        ClickButton(1);
        desktop.Key(VK_SPACE);
        EXPECT_EQ(Group->ItemIndex(), 0);
        EXPECT_EQ(CheckedButton(), 0);
        EXPECT_EQ(TakeTold(), "");
        Before->SetFocus();
    }
    Group->OnEditing = nullptr;
    Group->SetEnabled(false);
    ClickButton(1);
    Before->SetFocus();
    desktop.Key(VK_TAB);
    EXPECT_TRUE(After->Focused());
    EXPECT_EQ(Group->ItemIndex(), 0);
}

// Whatever a handler does when the user chooses, he can go on.
TEST_F(RadioGroupTest, HandlersMayDoAnything) {
    QPointer<TcxRadioGroup> group;
    const auto properties = [&] { return group->Properties(); };
    const std::vector<THandledEvent> events = {
        EventOf(group, "OnClick", &TcxRadioGroup::OnClick),
        EventOf(group, "OnEnter", &TcxRadioGroup::OnEnter),
        EventOf(group, "OnEditing", &TcxRadioGroup::OnEditing),
        EventOf(group, "OnMouseDown", &TcxRadioGroup::OnMouseDown),
        EventOf(properties, "OnChange", &TcxRadioGroupProperties::OnChange),
        EventOf(properties, "OnEditValueChanged", &TcxRadioGroupProperties::OnEditValueChanged),
    };
    const TDeeds more = {
        {"clears the items", [&] { group->Properties()->Items()->Clear(); }},
        {"deletes an item", [&] { group->Properties()->Items()->Delete(1); }},
        {"chooses another", [&] { group->SetItemIndex(0); }},
        {"chooses none", [&] { group->SetEditValue("Foo"); }},
    };
    TryHandlers(events, DeedsTo(group, After, more), [&](TBadHandler& handler) {
        Before->SetFocus();
        group = Add<TcxRadioGroup>({10, 160, 390, 250});
        AddItems(*group, {"One", "Two", "Three"});
        const TPoint second = group->Controls(1)->ClientToScreen({5, 5});
        handler.Bind();
        desktop.Click(NoWindow, second);
        for (int i = 0; group && i < group->ControlCount(); ++i)
            EXPECT_EQ(qobject_cast<TRadioButton*>(group->Controls(i))->Checked(), i == group->ItemIndex());
        EXPECT_EQ(GetCapture(), NoWindow);
        desktop.Click(After->Handle(), {5, 5});
        EXPECT_TRUE(After->Focused());
        Free(group);
    });
}

TEST_F(RadioGroupTest, ComesBackFromAForm) {
    InitEditors();
    InitExtendedEditors();
    AddItems(*Group, {"Ring Game", "Sit and Go"});
    Free(Before);
    Free(After);
    Group->SetName("Group");
    Group->SetText("&Game");
    Group->Properties()->SetColumns(3);
    static_cast<TcxRadioGroupItem*>(Group->Properties()->Items()->Items(1))->SetValue(7);
    Group->SetItemIndex(1);
    Group->SetAlignment(alTopRight);
    for (TNotifyEvent* event :
         {&Group->OnClick, &Group->Properties()->OnChange, &Group->Properties()->OnEditValueChanged})
        *event = nullptr;
    Form->Hide();
    Form->SetActiveControl(nullptr);
    QString text = WriteFormText(Form.get());
    const Owned<TForm> copy = NewOwned<TForm>(nullptr);
    ReadFormText(text, copy.get());
    EXPECT_EQ(WriteFormText(copy.get()), text);
    const auto& read = *static_cast<TcxRadioGroup*>(copy->FindComponent("Group"));
    EXPECT_EQ(read.Text(), "&Game");
    EXPECT_EQ(read.ItemIndex(), 1);
    EXPECT_EQ(read.EditValue(), TVariant(7));
    EXPECT_EQ(read.ControlCount(), 2);
    text.replace("ItemIndex = 1", "ItemIndex = 7");
    const Owned<TForm> other = NewOwned<TForm>(nullptr);
    ReadFormText(text, other.get());
    EXPECT_EQ(static_cast<TcxRadioGroup*>(other->FindComponent("Group"))->ItemIndex(), 1);
    DoneExtendedEditors();
    DoneEditors();
}

// What the control shows by settings of a repository isn't cut to its own, unused ones.
TEST_F(RadioGroupTest, ValuesComeBackFromAFormWithSharedSettings) {
    InitEditors();
    InitExtendedEditors();
    const Owned<TForm> form = NewOwned<TForm>(nullptr);
    auto* items = New<TcxEditRepositoryRadioGroupItem>(form.get());
    items->SetName("Items");
    for (const char* caption : {"One", "Two"})
        items->Properties()->Items()->Add()->setProperty("Caption", caption);
    auto* group = New<TcxRadioGroup>(form.get());
    group->SetName("Group");
    group->SetParent(form.get());
    group->SetRepositoryItem(items);
    group->SetItemIndex(1);
    const Owned<TForm> copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(form.get()), copy.get());
    EXPECT_EQ(static_cast<TcxRadioGroup*>(copy->FindComponent("Group"))->ItemIndex(), 1);
    DoneExtendedEditors();
    DoneEditors();
}

TEST_F(RadioGroupTest, PropertiesAreCopiedWhole) {
    AddItems(*Group, {"One"});
    Group->Properties()->DefaultCaption = "none";
    Group->Properties()->SetDefaultValue(5);
    Group->Properties()->SetWordWrap(true);
    const Owned<TcxRadioGroupProperties> copy = NewOwned<TcxRadioGroupProperties>(nullptr);
    int changes = 0;
    copy->OnPropertiesChanged = [&](QObject*) { ++changes; };
    copy->Assign(Group->Properties());
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(copy->DisplayTextOf("One") + copy->DisplayTextOf("Two"), "Onenone");
    EXPECT_EQ(copy->DefaultValue(), TVariant(5));
    EXPECT_TRUE(copy->WordWrap());
}

TEST_F(RadioGroupTest, LeavesItsFrameVisible) {
    AddItems(*Group, {"One", "Two", "Three"});
    Group->SetText("Text");
    for (int alignment = alTopLeft; alignment <= alCenterCenter; ++alignment) {
        Group->SetAlignment(TcxCaptionAlignment(alignment));
        for (int i = 0; i < 3; ++i) {
            const TRect button = Button(i)->BoundsRect();
            EXPECT_EQ(button.Intersected({2, 2, Group->Width() - 2, Group->Height() - 2}), button)
                << alignment;
        }
    }
}

// In several columns, captions break as in a cell that is as wide as one of them.
TEST_F(RadioGroupTest, CellsAreAsHighAsTheirCaptions) {
    const auto height = [&](int columns, int width) {
        const auto properties = NewOwned<TcxRadioGroupProperties>(nullptr);
        for (int i = 0; i < columns; ++i)
            properties->Items()->Add()->setProperty("Caption", "To be or not");
        properties->SetColumns(columns);
        properties->SetWordWrap(true);
        const auto data = properties->NewViewData(*Group->Style(), /*isInplace*/ true);
        TPaper paper;
        return data->MeasureEdit(paper.Canvas, TVariant::Null(), {0, width}).Height;
    };
    for (int column = 60; column < 160; ++column)
        for (const int columns : {2, 3})
            EXPECT_EQ(height(columns, 2 + columns * column), height(1, 2 + column))
                << columns << " " << column;
}

TEST_F(RadioGroupTest, ButtonsOfACellAreAsHighAsTexts) {
    TRecordedStyles styles;
    const auto text = NewOwned<TcxTextEditProperties>(nullptr);
    const auto height = [this](TcxCustomEditProperties& properties) {
        TPaper paper;
        const auto data = properties.NewViewData(*Group->Style(), /*isInplace*/ true);
        return data->MeasureEdit(paper.Canvas, TVariant::Null()).Height;
    };
    AddItems(*Group, {"One", "Two"});
    for (const bool native : {false, true}) {
        Group->Style()->LookAndFeel()->SetNativeStyle(native);
        EXPECT_EQ(height(*Group->Properties()), 2 * height(*text)) << native;
    }
    Form.reset();
}

TEST_F(RadioGroupTest, EditsACell) {
    const Owned<TcxRadioGroup> edit = NewOwned<TcxRadioGroup>(nullptr, /*isInplace*/ true);
    AddItems(*edit, {"One", "Two"});
    edit->SetEditValue("One");
    edit->SetBounds(10, 160, 200, 60);
    edit->SetParent(Form.get());
    QList<int> hostKeys;
    edit->OnHostKeyDown = [&](QObject*, int& key, TShiftState) { hostKeys << std::exchange(key, 0); };
    std::shared_ptr<TcxCustomEditData> data;
    edit->ActivateInplaceByMouse(ssLeft, {20, 210}, data);
    desktop.Release(Form->Handle(), {20, 210});
    EXPECT_EQ(edit->EditValue(), TVariant("Two"));
    desktop.Key(VK_UP);
    EXPECT_EQ(edit->EditValue(), TVariant("One"));
    desktop.Key(VK_UP);
    desktop.Key(VK_TAB);
    EXPECT_EQ(hostKeys, QList<int>({VK_UP, VK_TAB}));
}

TEST_F(RadioGroupTest, SingleButtonsFollowTheFocus) {
    auto* first = Add<TcxRadioButton>({10, 160, 110, 180});
    auto* second = Add<TcxRadioButton>({10, 190, 110, 210});
    int clicks = 0;
    second->OnClick = [&](QObject*) { ++clicks; };
    first->SetChecked(true);
    first->SetFocus();
    desktop.Key(VK_DOWN);
    EXPECT_TRUE(second->Checked() && !first->Checked());
    EXPECT_EQ(clicks, 1);
    desktop.Click(first->Handle(), {50, 5});
    EXPECT_TRUE(first->Checked() && !second->Checked());
    bool chosen = false;
    second->OnDblClick = [&](QObject*) { chosen = second->Checked(); };
    desktop.DoubleClick(second->Handle(), {50, 5});
    EXPECT_TRUE(chosen);
}

TEST(ExtendedEditorsTest, RadioButtonsMayBeFreedInTheirEvents) {
    const TcxCore core;
    FreeInEachEvent<TcxRadioButton>();
    FreeInEachEvent<TcxRadioGroup>([](TcxRadioGroup& group) {
        AddItems(group, {"One", "Two", "Three"});
        group.Properties()->SetColumns(2);
    });
}

} // namespace
