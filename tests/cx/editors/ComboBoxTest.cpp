#include "../core/ControlFixture.h"
#include "Buttons.h"
#include "Dice.h"
#include "Handlers.h"
#include "Metrics.h"
#include "cxComboBox.h"
#include "cxPlainStyles.h"
#include "cxVariants.h"

namespace {

class ComboBoxTest : public ControlTest {
protected:
    ComboBoxTest() {
        Form->Font()->SetName("Test"); // 10 x 20 pixels a character
        Edit = Add<TcxComboBox>({10, 10, 130, 40});
        Edit->Style()->SetPopupBorderStyle(epbsSingle);
        Edit->Properties()->Items()->AddStrings({"Red", "Green", "Blue"});
        Other = Add<TcxTextEdit>({200, 10, 300, 40});
        Edit->OnClick = [this](QObject*) { ++Clicks; };
        Form->Show();
        Edit->SetFocus();
    }

    void AddItems(int count) {
        for (int i = 0; i < count; ++i)
            Edit->Properties()->Items()->Add(QString("Item %1").arg(i));
    }
    static void TypeKeys(const QString& keys) { // "<" for Backspace, ">" for Del, "^" for Left
        for (const QChar key : keys)
            key == '<'   ? desktop.Key(VK_BACK)
            : key == '>' ? desktop.Key(VK_DELETE)
            : key == '^' ? desktop.Key(VK_LEFT)
                         : desktop.Type(key);
    }
    void ClickButton() { desktop.Click(Edit->Handle(), {Edit->Width() - 8, 10}); }
    TcxCustomEditPopupWindow& Popup() const { return *Edit->PopupWindow(); }
    TcxCustomEditListBox& List() const {
        return static_cast<TcxCustomEditListBox&>(*Edit->LookupDataOf().ListBox());
    }
    void ClickItem(int index) {
        desktop.Click(List().Handle(), List().ItemRect(index).TopLeft() + TPoint{3, 3});
    }

    TcxComboBox* Edit = nullptr;
    TcxTextEdit* Other = nullptr;
    int Clicks = 0;
};

} // namespace

TEST_F(ComboBoxTest, ItsListIsAsHighAsItsRows) {
    int prepared = 0;
    Edit->Properties()->OnInitPopup = [&](QObject*) { ++prepared; };
    Edit->Properties()->OnCloseUp = [](QObject*) { ADD_FAILURE() << "it was not open"; };
    Edit->SetEnabled(false);
    Edit->SetPopupShown(true);
    desktop.Process();
    Edit->Properties()->OnCloseUp = nullptr;
    Edit->SetEnabled(true);
    Edit->SetFocus();
    prepared = 0;
    ClickButton();
    Edit->SetPopupShown(true);
    EXPECT_EQ(prepared, 1);
    EXPECT_TRUE(Edit->PopupShown());
    const TRect frame = Popup().OwnerScreenBounds();
    EXPECT_EQ(Popup().BoundsRect(), TRect::Bounds(frame.Left, frame.Bottom, frame.Width(), 3 * 20 + 2));
    Edit->ClosePopup(false);
    AddItems(9);
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(Popup().Height(), 8 * 20 + 2);
    EXPECT_TRUE(List().VMirrorBar()->Visible());
    EXPECT_FALSE(List().HMirrorBar()->Visible());
    Edit->ClosePopup(false);
    Edit->Properties()->Items()->Add("a rather wide item");
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(Popup().Width(), 18 * 10 + 4 + Metrics().ScrollBarSize + 2);
    Edit->ClosePopup(false);
    Edit->Properties()->PopupAutoSize = false;
    for (const int width : {0, 100, 300}) { // too narrow for the item, or not
        Edit->Properties()->SetPopupWidth(width);
        Edit->ShowPopup();
        desktop.Process();
        EXPECT_EQ(Popup().Width(), width > 0 ? width : frame.Width());
        EXPECT_EQ(Popup().Height(), 8 * 20 + (width < 200 ? Metrics().ScrollBarSize : 0) + 2);
        EXPECT_EQ(List().ItemRect(0).Left, 0);
        if (TcxScrollBar* bar = List().HMirrorBar(); bar->Visible())
            desktop.Click(bar->Handle(), {bar->Width() - 5, 5}); // scrolls until the list is closed
        Edit->ClosePopup(false);
    }

    Edit->Properties()->Items()->Clear();
    prepared = 0;
    ClickButton();
    EXPECT_EQ(prepared, 1);
    EXPECT_FALSE(Edit->PopupShown());
}

TEST_F(ComboBoxTest, TabTakesTheHighlightedItemAndGoesOn) {
    Edit->ShowPopup();
    desktop.Process();
    desktop.Key(VK_DOWN);
    desktop.Key(VK_DOWN);
    desktop.Key(VK_TAB);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->EditValue(), TVariant("Green"));
    EXPECT_TRUE(Other->Focused());
}

TEST_F(ComboBoxTest, TabTakesTheHighlightedItemInACellToo) {
    const auto cell = NewOwned<TcxComboBox>(nullptr, /*isInplace*/ true);
    cell->SetParent(Form.get());
    cell->OwnProperties()->Assign(Edit->OwnProperties());
    QString left;
    cell->OnHostKeyDown = [&](QObject*, int& key, TShiftState) {
        if (key == VK_TAB && cell->DeactivateInplace())
            left = VarToStr(cell->EditValue());
    };
    std::shared_ptr<TcxCustomEditData> data;
    cell->ActivateInplace(data);
    cell->ShowPopup();
    desktop.Process();
    desktop.Key(VK_DOWN);
    desktop.Key(VK_DOWN);
    desktop.Key(VK_TAB);
    EXPECT_FALSE(cell->PopupShown());
    EXPECT_EQ(left, "Green");
}

TEST_F(ComboBoxTest, KeysOpenChooseAndClose) {
    const struct {
        const char* Name;
        int Key;
        TShiftState Shift;
        const char* Text;
    } ends[] = {
        {"F4", VK_F4, {}, "Green"},
        {"Enter", VK_RETURN, {}, "Green"},
        {"Alt+Up", VK_UP, ssAlt, "Green"},
        {"Esc", VK_ESCAPE, {}, "Red"},
    };
    for (const auto& end : ends) {
        Edit->SetText("Red");
        Clicks = 0;
        desktop.Key(VK_DOWN, ssAlt);
        EXPECT_TRUE(Edit->PopupShown());
        EXPECT_TRUE(Edit->Focused());
        desktop.Key(VK_DOWN);
        EXPECT_EQ(List().ItemIndex(), 1);
        EXPECT_EQ(Edit->Text(), "Red");
        desktop.Key(end.Key, end.Shift);
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(Edit->Text(), end.Text);
        EXPECT_EQ(Clicks, Edit->Text() != "Red");
        EXPECT_TRUE(Edit->Focused());
    }
    EXPECT_EQ(desktop.Beeps, 0);

    Edit->SetFocus();
    desktop.Key(VK_DOWN); // the list is closed
    EXPECT_EQ(Edit->Text(), "Green");
    Other->SetFocus();
    Edit->SetFocus();
    Edit->Properties()->SetReadOnly(true);
    desktop.Key(VK_DOWN);
    desktop.Key(VK_F4);
    desktop.Key(VK_DOWN);
    desktop.Key(VK_F4);
    EXPECT_EQ(Edit->Text(), "Green");
    EXPECT_EQ(Edit->SelectedItemIndex(), 1);
}

TEST_F(ComboBoxTest, TakesWhatWasChosenWhateverTheHandlerThatIsAskedDoesToTheList) {
    const std::function<void()> deeds[] = {
        [this] { Edit->SetPopupShown(false); },
        [this] { Edit->Properties()->Items()->Insert(0, "Black"); },
    };
    for (const auto& deed : deeds) {
        Edit->SetEditValue("Red");
        Edit->OnEditing = [&](QObject*, bool&) { deed(); };
        for (const int key : {VK_F4, VK_DOWN, VK_RETURN})
            desktop.Key(key);
        EXPECT_EQ(Edit->Text(), "Green");
    }
}

// A handler may show a question.
TEST_F(ComboBoxTest, AsksOnceForEachChoice) {
    int asked = 0;
    Edit->OnEditing = [&](QObject*, bool&) { ++asked; };
    for (const auto& keys : {std::vector<int>{VK_DOWN}, {VK_F4, VK_DOWN, VK_RETURN}}) {
        Edit->SetEditValue("Red");
        for (const int key : keys)
            desktop.Key(key);
        EXPECT_EQ(Edit->Text(), "Green");
        EXPECT_EQ(std::exchange(asked, 0), 1);
    }
}

TEST_F(ComboBoxTest, StepsInItsListChangeNothingThatIsLocked) {
    const auto step = [this](const char* second, bool immediate) {
        Edit->Properties()->Items()->Put(1, second);
        Edit->Properties()->ImmediateUpdateText = immediate;
        Edit->SetEditValue("Red");
        for (const int key : {VK_F4, VK_DOWN, VK_RETURN, VK_DOWN}) {
            desktop.Key(key);
            EXPECT_EQ(Edit->Text(), "Red");
            EXPECT_EQ(Edit->SelectedItemIndex(), 0) << second << immediate;
        }
        EXPECT_FALSE(Edit->Modified());
    };
    for (const bool byHandler : {true, false}) {
        Edit->Properties()->SetReadOnly(!byHandler);
        Edit->OnEditing = [&](QObject*, bool& allow) { allow = !byHandler; };
        for (const char* second : {"Green", "Red"}) // an item that is called like the chosen one is another
            for (const bool immediate : {false, true})
                step(second, immediate);
    }
    EXPECT_EQ(Clicks, 0);
}

// The button takes the focus, as when it is clicked: the item under the mouse isn't chosen.
TEST_F(ComboBoxTest, OnlyALetterOfTheFormClosesItsList) {
    auto* button = Add<TButton>({200, 60, 300, 90});
    button->SetText("&Go");
    int pushes = 0;
    button->OnClick = [&](QObject*) { ++pushes; };
    desktop.Key(VK_DOWN, ssAlt);
    desktop.MoveTo(List().Handle(), List().ItemRect(2).TopLeft() + TPoint{3, 3});
    EXPECT_EQ(List().ItemIndex(), 2);
    desktop.Key('Q', ssAlt);
    EXPECT_TRUE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "");
    desktop.Key('G', ssAlt);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "");
    EXPECT_EQ(pushes, 1);
}

TEST_F(ComboBoxTest, TypingOpensTheListAndFindsItems) {
    desktop.Type("b");
    EXPECT_TRUE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "Blue");
    EXPECT_EQ(Edit->SelText(), "lue");
    EXPECT_EQ(List().ItemIndex(), 2);
    desktop.Type("x");
    EXPECT_EQ(Edit->Text(), "bx");
    EXPECT_EQ(List().ItemIndex(), -1);
    QString entered;
    Edit->Properties()->OnNewLookupDisplayText = [&](QObject*, const QString& text) { entered = text; };
    desktop.Key(VK_RETURN);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(entered, "bx");
    EXPECT_EQ(Edit->EditValue(), TVariant("bx"));
    EXPECT_EQ(desktop.Beeps, 0);
    Edit->SelectAllText();
    desktop.Type("g");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Edit->Text(), "bx"); // as it was when the list came
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Edit->Text(), "");
}

TEST_F(ComboBoxTest, EscGivesBackAValueThatWasErasedBeforeTyping) {
    for (const char* keys : {"<b", "<<<b", "b"}) {
        Edit->SetText("Red");
        desktop.Key(VK_END);
        TypeKeys(keys);
        ASSERT_TRUE(Edit->PopupShown());
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Edit->Text(), "Red") << keys;
        EXPECT_EQ(Edit->SelText(), "Red");
    }
}

TEST_F(ComboBoxTest, EscTakesBackWhatAHandlerMakesOfTheUsersChange) {
    const auto inList = [] { desktop.Type("x"); };
    const auto byStep = [] { desktop.Key(VK_UP); };
    for (const auto& [change, made] :
         {std::pair<std::function<void()>, const char*>{inList, "BLUEX"}, {byStep, "GREEN"}}) {
        Edit->SetEditValue("Blue");
        Edit->Properties()->OnChange = [this](QObject*) { Edit->SetText(Edit->Text().toUpper()); };
        change();
        EXPECT_EQ(Edit->Text(), made);
        Edit->Properties()->OnChange = nullptr;
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Edit->Text(), "Blue");
    }
}

// No value isn't an empty text, and a number no text. Nor has the old value to pass a check again.
TEST_F(ComboBoxTest, AChangeThatIsTakenBackLeavesTheValueAsItWas) {
    Edit->Properties()->Items()->SetText("1\r\n2");
    Edit->Properties()->SetDropDownListStyle(lsFixedList);
    Edit->Properties()->OnValidate = [](QObject*, TVariant& text, QString&, bool& error) {
        error = VarToStr(text) != "2";
    };
    int clicks = 0;
    Edit->OnClick = [&](QObject*) { ++clicks; };
    for (const TVariant& value : {TVariant::Null(), TVariant(1)})
        for (const bool undoes : {false, true}) {
            Edit->SetEditValue(value);
            Edit->SetFocus();
            desktop.Type("2");
            clicks = 0;
            undoes ? desktop.Key('Z', ssCtrl) : desktop.Key(VK_BACK);
            EXPECT_EQ(clicks, 1);
            Other->SetFocus();
            EXPECT_TRUE(Other->Focused());
            EXPECT_TRUE(VariantsIdentical(Edit->EditValue(), value)) << undoes;
        }
}

TEST_F(ComboBoxTest, EscGivesBackTheChosenOneOfItemsThatAreCalledAlike) {
    Edit->Properties()->Items()->Add("Red");
    for (const auto style : {lsEditList, lsEditFixedList, lsFixedList})
        for (const char* typed : {"r", "g"}) {
            Edit->Properties()->SetDropDownListStyle(style);
            Edit->SelectItemIndex(3);
            ClickButton();
            desktop.Type(typed);
            ASSERT_NE(Edit->SelectedItemIndex(), 3);
            desktop.Key(VK_ESCAPE);
            EXPECT_EQ(Edit->SelectedItemIndex(), 3) << style << typed;
        }
}

// An item is taken as it is written, and so is what the user writes himself.
TEST_F(ComboBoxTest, AFreeTextKeepsItsLetters) {
    const struct {
        const char *Typed, *Text;
    } cases[] = {
        {"i", "India"},
        {"in", "India"},
        {"india", "India"},
        {"INDIA", "INDIA"},
        {"iPhone", "iPhone"},
        {"eBay", "eBay"},
        {"McDonald", "McDonald"},
        {"McDonalds", "McDonalds"},
        {"McD<d", "Mcdonald"},
        {"i>", "i"},
        {"in>s", "ins"},
        {"inx<", "India"}, // as without the x
        {"न", "नेपाल"},
        {"नेपाली", "नेपाली"},
        {"नेपाली<", "नेपाल"},
        {"ने<>", "न"},
        {"👩\u200D🚀", "👩\u200D🚀"},
        {"👩\u200D🎓", "👩\u200D🎓"},
        {"ß", "ß"},
        {"İ", "India"}, // one letter with I
        {"İs", "İs"},
    };
    Edit->Properties()->Items()->SetText("India\r\nEmail\r\nMcdonald\r\nनेपाल\r\n👩\u200D🚀");
    for (const bool opens : {false, true})
        for (const int end : {VK_TAB, VK_RETURN})
            for (const auto& [typed, text] : cases) {
                SCOPED_TRACE(testing::Message() << opens << ' ' << end << ' ' << typed);
                Edit->Properties()->ImmediateDropDown = opens;
                Edit->SetEditValue("");
                Edit->SetFocus();
                TypeKeys(typed);
                desktop.Key(end);
                EXPECT_EQ(VarToStr(Edit->EditValue()), text);
                Other->SetFocus();
                EXPECT_EQ(VarToStr(Edit->EditValue()), text);
            }
    Edit->SetEditValue("Mcdonald");
    Edit->SetFocus();
    Edit->SetSelStart(2);
    TypeKeys(">D"); // which drops the list down
    desktop.Key(VK_RETURN);
    EXPECT_EQ(VarToStr(Edit->EditValue()), "McDonald");
}

// Not the item that was found on the way.
TEST_F(ComboBoxTest, AnErasedTextChoosesNoItem) {
    for (const char* typed : {"RED", "Red", "re"}) {
        desktop.Type(typed);
        EXPECT_EQ(Edit->SelectedItemIndex(), 0);
        Edit->SelectAllText();
        desktop.Key(VK_DELETE);
        EXPECT_EQ(Edit->SelectedItemIndex(), -1) << typed;
    }
}

TEST_F(ComboBoxTest, UndoesAllThatWasTyped) {
    Edit->Properties()->Items()->SetText("Steve\r\nSmart\r\nIndia");
    for (const char* typed : {"Sma", "Smart", "Smx", "Smxy"}) {
        Edit->SetEditValue("India");
        Edit->SetFocus();
        Edit->SelectAllText();
        desktop.Type(typed);
        desktop.Key('Z', ssCtrl);
        Other->SetFocus();
        EXPECT_EQ(VarToStr(Edit->EditValue()), "India") << typed;
    }
}

TEST_F(ComboBoxTest, AFixedListRefusesLettersOneByOne) {
    const struct {
        const char *Typed, *Text;
        int Beeps;
    } cases[] = {
        {"smo<ith", "Smith", 1},     {"smoth<<<ith", "Smith", 3}, {"smoith", "Smith", 1},
        {"smart<<<ith", "Smith", 0}, {"sm<<j", "Jones", 0},       {"x<smi", "Smith", 1},
        {"smi<o<<mi", "Smith", 1},   {"नेपाली", "नेपाली", 0},       {"नेपाली<", "नेपाल", 0},
    };
    Edit->Properties()->Items()->SetText("Smart\r\nSmith\r\nJones\r\nनेपाल\r\nनेपाली");
    for (const auto style : {lsEditFixedList, lsFixedList})
        for (const auto& [typed, text, beeps] : cases) {
            SCOPED_TRACE(testing::Message() << style << ' ' << typed);
            Edit->Properties()->SetDropDownListStyle(style);
            Edit->SetEditValue("Jones");
            Edit->SetFocus();
            desktop.Beeps = 0;
            TypeKeys(typed);
            EXPECT_EQ(Edit->Text(), text);
            EXPECT_EQ(desktop.Beeps, beeps);
            Other->SetFocus();
            EXPECT_EQ(VarToStr(Edit->EditValue()), text);
        }
}

// Its other letters would lead to another one.
TEST_F(ComboBoxTest, AWordThatIsNoItemChoosesNone) {
    Edit->Properties()->Items()->SetText("Anna\r\nBen");
    for (const auto style : {lsEditFixedList, lsFixedList})
        for (const auto& [typed, text] : {std::pair("Thomas", "Ben"),
                                          {"T<anna", "Anna"},
                                          {"Th<anna", "Ben"},
                                          {"BenThomas", "Ben"},
                                          {"BeAnna", "Ben"},
                                          {"T*anna", "Anna"}}) {
            SCOPED_TRACE(testing::Message() << style << ' ' << typed);
            Edit->Properties()->SetDropDownListStyle(style);
            Edit->SetEditValue("Ben");
            Edit->SetFocus();
            for (const QString& part : QString(typed).split('*')) { // a click begins anew
                TypeKeys(part);
                desktop.Click(Edit->Handle(), {8, 10});
            }
            Other->SetFocus();
            EXPECT_EQ(VarToStr(Edit->EditValue()), text);
        }
}

// A user who sees that the word isn't taken types it again.
TEST_F(ComboBoxTest, AnotherWordBeginsBehindARefusedOne) {
    Edit->Properties()->Items()->SetText("Anna\r\nBen");
    const std::pair<const char*, TDo> pauses[] = {{"waits", [] { desktop.Clock.Advance(3000); }},
                                                  {"Esc", [] { desktop.Key(VK_ESCAPE); }},
                                                  {"Ctrl+Z", [] { desktop.Key('Z', ssCtrl); }},
                                                  {"Ctrl+A", [] { desktop.Key('A', ssCtrl); }}};
    for (const auto style : {lsEditFixedList, lsFixedList})
        for (const auto& [name, pause] : pauses) {
            Edit->Properties()->SetDropDownListStyle(style);
            Edit->SetEditValue("Ben");
            Edit->SetFocus();
            desktop.Type("sAnna");
            EXPECT_EQ(Edit->Text(), "Ben") << name;
            pause();
            desktop.Type("Anna");
            EXPECT_EQ(Edit->Text(), "Anna") << style << name;
            Other->SetFocus();
        }
}

TEST_F(ComboBoxTest, AFixedListIsSearchedByLetters) {
    const struct {
        TcxEditDropDownListStyle Style;
        bool KnowsWords;
        const char *Typed, *Text;
        int Clicks; // one for each item, or none
    } cases[] = {{lsFixedList, true, "gr", "Green", 1},   {lsFixedList, true, "gb", "Green", 1},
                 {lsFixedList, false, "gb", "Blue", 2},   {lsFixedList, true, "g^r", "Red", 2},
                 {lsEditFixedList, true, "<", "", 1},     {lsEditFixedList, true, "gr", "Green", 1},
                 {lsEditFixedList, true, "g<", "Blue", 2}};
    for (const auto& [style, knowsWords, typed, text, clicks] : cases) {
        SCOPED_TRACE(testing::Message() << style << ' ' << knowsWords << ' ' << typed);
        Edit->Properties()->SetDropDownListStyle(style);
        Edit->Properties()->SetIncrementalSearch(knowsWords);
        Edit->SetEditValue("Blue");
        Edit->SetFocus();
        Clicks = 0;
        TypeKeys(typed);
        EXPECT_EQ(Edit->Text(), text);
        EXPECT_EQ(Clicks, clicks);
        Other->SetFocus();
    }
}

TEST_F(ComboBoxTest, AFreeTextThatIsNoItemIsPostedWhenItIsLeft) {
    Edit->Properties()->ImmediatePost = true;
    Edit->Properties()->SetMaxLength(5);
    desktop.Type("gr");
    EXPECT_EQ(VarToStr(Edit->EditValue()), "Green");
    desktop.Type("ayer"); // which is too long
    EXPECT_EQ(VarToStr(Edit->EditValue()), "Green");
    EXPECT_EQ(desktop.Beeps, 1);
    Other->SetFocus();
    EXPECT_EQ(VarToStr(Edit->EditValue()), "graye");
}

// What is left of the caret counts as typed.
TEST_F(ComboBoxTest, AnItemIsTypedOnWhereItIsClicked) {
    Edit->Properties()->Items()->SetText("Bergen\r\nBerlin\r\nAnna");
    Edit->Properties()->SetDropDownListStyle(lsEditFixedList);
    for (const auto& [typed, text] :
         {std::pair("lin", "Berlin"), {"xlin", "Berlin"}, {"xyl<<<lin", "Berlin"}, {"xa", "Bergen"}}) {
        Edit->SetEditValue("Bergen");
        Edit->SetFocus();
        desktop.Click(Edit->Handle(), {33, 10});
        ASSERT_EQ(Edit->SelStart(), 3);
        TypeKeys(typed);
        Other->SetFocus();
        EXPECT_EQ(VarToStr(Edit->EditValue()), text) << typed;
    }
}

TEST_F(ComboBoxTest, AFixedListIsOpenedByItsText) {
    Edit->Properties()->SetDropDownListStyle(lsFixedList);
    desktop.Click(Edit->Handle(), {20, 10}, mbRight);
    EXPECT_FALSE(Edit->PopupShown());
    desktop.Click(Edit->Handle(), {20, 10});
    EXPECT_TRUE(Edit->PopupShown());
    desktop.Click(Edit->Handle(), {20, 10});
    EXPECT_FALSE(Edit->PopupShown());
    desktop.Type("g");
    EXPECT_EQ(Edit->Text(), "Green");
    desktop.Type("x");
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Edit->Text(), "Green");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Edit->EditValue(), TVariant("Green"));
    EXPECT_TRUE(static_cast<TcxCustomTextEditViewInfo&>(Edit->EditViewInfo()).SelectedLook);

    Edit->Properties()->Revertable = true;
    desktop.DoubleClick(Edit->Handle(), {20, 10});
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "Blue");
    desktop.Wait(1000);
    desktop.DoubleClick(Edit->Handle(), {20, 10});
    EXPECT_EQ(Edit->Text(), "Red");
    for (const bool isRevertable : {true, false}) {
        Edit->SetEditValue("Red");
        Edit->Properties()->Revertable = isRevertable;
        Edit->OnEditing = [&](QObject*, bool& allow) { allow = !isRevertable; };
        desktop.Wait(1000);
        Clicks = 0;
        desktop.DoubleClick(Edit->Handle(), {20, 10});
        if (isRevertable)
            desktop.Key(VK_DOWN);
        EXPECT_EQ(Edit->Text(), "Red");
        EXPECT_EQ(Clicks, 0);
    }
}

// While the list is closed, what is typed is only a text.
TEST_F(ComboBoxTest, AWordThatIsAnItemIsChosenInTheOpenList) {
    Edit->Properties()->SetIncrementalSearch(false);
    for (const bool isOpen : {false, true}) {
        Edit->Properties()->ImmediateDropDown = isOpen;
        Edit->SetEditValue("");
        Clicks = 0;
        desktop.Type("Green");
        EXPECT_EQ(Clicks, isOpen ? 1 : 0);
    }
}

TEST_F(ComboBoxTest, AFixedListCopiesAndTakesWholeItems) {
    Edit->Properties()->SetDropDownListStyle(lsFixedList);
    Edit->Properties()->SetMaxLength(3);
    Edit->SetEditValue("Red");
    for (const auto& [text, beeps] : {std::pair{"Blue", 0}, {"Pink", 1}}) {
        desktop.Beeps = 0;
        desktop.ClipboardContent.Text = text;
        desktop.Key('V', ssCtrl);
        EXPECT_EQ(Edit->Text(), "Blue");
        EXPECT_EQ(desktop.Beeps, beeps);
    }
    Edit->Properties()->SetReadOnly(true);
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(desktop.ClipboardContent.Text, "Blue");
    EXPECT_EQ(Edit->Text(), "Blue");
}

TEST_F(ComboBoxTest, OnlyAFreeListTakesTextWithoutItems) {
    Edit->Properties()->Items()->Clear();
    for (const auto& [style, text] : {std::pair{lsFixedList, ""}, {lsEditFixedList, ""}, {lsEditList, "g"}}) {
        Edit->Properties()->SetDropDownListStyle(style);
        desktop.Type("g");
        EXPECT_EQ(Edit->Text(), text);
    }
}

TEST_F(ComboBoxTest, PostsWhatIsPastedBehindAnItem) {
    Edit->Properties()->SetDropDownListStyle(lsEditList);
    Edit->Properties()->ImmediatePost = true;
    Edit->Properties()->ImmediateDropDown = false;
    desktop.Type("g");
    EXPECT_EQ(VarToStr(Edit->EditValue()), "Green");
    desktop.ClipboardContent.Text = "old";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(VarToStr(Edit->EditValue()), "Gold");
    Other->SetFocus();
    EXPECT_EQ(Edit->Text(), "Gold");
    for (const auto& [isImmediate, accepts] : {std::pair(true, true), {true, false}, {false, true}}) {
        Edit->Properties()->ImmediatePost = isImmediate;
        Edit->SetEditValue("");
        Edit->SetFocus();
        Edit->ShowPopup();
        desktop.Process();
        desktop.Type("Other");
        Edit->ClosePopup(accepts);
        EXPECT_EQ(VarToStr(Edit->EditValue()), isImmediate && accepts ? "Other" : "");
        Other->SetFocus();
    }
}

TEST_F(ComboBoxTest, ShowsWhatAHandlerMakesOfTheChoiceThatItLocks) {
    Edit->Properties()->OnEditValueChanged = [&](QObject*) {
        Edit->Properties()->OnEditValueChanged = nullptr;
        Edit->Properties()->SetReadOnly(true);
        Edit->SetEditValue("Red");
    };
    Edit->ShowPopup();
    desktop.Process();
    for (const int key : {VK_DOWN, VK_DOWN, VK_RETURN})
        desktop.Key(key);
    EXPECT_EQ(Edit->Text(), "Red");
}

TEST_F(ComboBoxTest, TheMouseOpensChoosesAndCloses) {
    int buttonClicks = 0;
    Edit->Properties()->OnButtonClick = [&](QObject*, int) { ++buttonClicks; };
    ClickButton();
    EXPECT_TRUE(Edit->PopupShown());
    desktop.Wait(1000);
    ClickButton();
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(buttonClicks, 1); // the press that closes the list does nothing else
    desktop.Wait(1000);
    Edit->Properties()->Revertable = true;
    desktop.DoubleClick(Edit->Handle(), {Edit->Width() - 8, 10});
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "");
    desktop.Wait(1000);
    ClickButton();
    EXPECT_TRUE(Edit->PopupShown());
    desktop.MoveTo(List().Handle(), {10, 25});
    EXPECT_EQ(List().ItemIndex(), 1);
    desktop.Click(List().Handle(), {10, 25}, mbRight);
    desktop.Press(List().Handle(), {10, 25});
    desktop.Release(Other->Handle(), {5, 5}); // he thinks better of it
    EXPECT_TRUE(Edit->PopupShown());
    EXPECT_EQ(Clicks, 0);
    ClickItem(2);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "Blue");
    EXPECT_EQ(Clicks, 1);
    EXPECT_TRUE(Edit->Focused());
    EXPECT_EQ(GetCapture(), NoWindow);

    desktop.Wait(1000); // or without letting go between
    desktop.Press(Edit->Handle(), {Edit->Width() - 8, 10});
    desktop.MoveTo(List().Handle(), {10, 5});
    desktop.MoveTo(List().Handle(), {10, 25});
    desktop.Release(List().Handle(), {10, 25});
    EXPECT_EQ(Edit->Text(), "Green");
    EXPECT_FALSE(Edit->PopupShown());

    AddItems(20);
    desktop.Wheel(Edit->Handle(), {20, 10}, -120);
    EXPECT_EQ(Edit->Text(), "Blue");
    Edit->ShowPopup();
    desktop.Process();
    desktop.Wheel(Edit->Handle(), {20, 10}, -120);
    EXPECT_EQ(Edit->Text(), "Blue");
    EXPECT_EQ(List().TopIndex(), 3);
    desktop.Wheel(List().Handle(), {20, 10}, -120);
    EXPECT_EQ(List().TopIndex(), 6);
    desktop.Click(Other->Handle(), {5, 5});
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_TRUE(Other->Focused());
}

TEST_F(ComboBoxTest, ItsListIsResizedByWholeRows) {
    AddItems(9);
    Edit->Properties()->SetPopupSizeable(true);
    Edit->ShowPopup();
    desktop.Process();
    const int frame = Popup().Height() - 8 * 20;
    EXPECT_GT(frame, 16);
    const auto drag = [&](int dy) {
        const TPoint grip{Popup().Width() - 5, Popup().Height() - 5};
        desktop.Drag(Popup().Handle(), grip, grip + TPoint{30, dy});
        return (Popup().Height() - frame) / 20.0;
    };
    const int width = Popup().Width();
    EXPECT_EQ(drag(33), 9);
    EXPECT_EQ(Popup().Width(), width + 30);
    EXPECT_EQ(drag(-70), 6);
    EXPECT_EQ(drag(-300), 1);
    EXPECT_EQ(drag(90), 5);
    EXPECT_TRUE(Edit->PopupShown());
    const TPoint grip{Popup().Width() - 5, Popup().Height() - 5};
    desktop.Drag(Popup().Handle(), grip, {70, grip.Y}); // narrower than an item
    EXPECT_EQ(Popup().Height(), frame + 4 * 20 + Metrics().ScrollBarSize);
    const TSize size = Popup().BoundsRect().Size();
    Edit->ClosePopup(false);
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(Popup().BoundsRect().Size(), size);
    desktop.Click(Popup().Handle(), {10, Popup().Height() - 8}); // the close button
    EXPECT_FALSE(Edit->PopupShown());
    for (const bool sizeable : {false, true})
        Edit->Properties()->SetPopupSizeable(sizeable);
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(Popup().Width(), width);
}

TEST_F(ComboBoxTest, OpensAboveAtTheBottomOfTheScreen) {
    Form->SetTop(Metrics().Monitors[0].WorkArea.Bottom - 60);
    Edit->Properties()->SetPopupSizeable(true);
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(Popup().BoundsRect().Bottom, Popup().OwnerScreenBounds().Top);
    const TRect old = Popup().BoundsRect();
    desktop.Drag(Popup().Handle(), {Popup().Width() - 5, 5}, {Popup().Width() + 5, -15});
    EXPECT_EQ(Popup().BoundsRect(), (TRect{old.Left, old.Top, old.Right + 10, old.Bottom})); // has all rows
}

TEST_F(ComboBoxTest, RowsCanHaveTheirOwnHeights) {
    QList<int> drawn;
    Edit->Properties()->OnMeasureItem = [](QObject*, int index, TcxCanvas&, int& height) {
        if (index == 1)
            height = 50;
    };
    Edit->Properties()->OnDrawItem = [&](QObject* sender, TcxCanvas&, int index, const TRect& rect,
                                         TOwnerDrawState) {
        EXPECT_EQ(sender, Edit);
        EXPECT_EQ(rect.Height(), index == 1 ? 50 : 30);
        drawn << index;
    };
    Edit->Properties()->SetItemHeight(30);
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(Popup().Height(), 110 + 2);
    EXPECT_EQ(drawn, QList<int>({0, 1, 2}));
    ClickItem(2);
    EXPECT_EQ(Edit->Text(), "Blue");
}

TEST_F(ComboBoxTest, ItsListLooksFocusedAndBeginsAtTheTop) {
    AddItems(20);
    QList<int> focused;
    Edit->Properties()->OnDrawItem = [&](QObject*, TcxCanvas&, int index, const TRect&,
                                         TOwnerDrawState state) {
        if (state.testFlag(odFocused))
            focused << index;
    };
    Edit->SetText("Green");
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(focused, QList<int>{1});
    Edit->ClosePopup(false);
    Edit->SetText("");
    for (int round = 0; round < 2; ++round) {
        Edit->ShowPopup();
        desktop.Process();
        EXPECT_EQ(List().TopIndex(), 0);
        List().SetTopIndex(9);
        Edit->ClosePopup(false);
    }
}

TEST_F(ComboBoxTest, ItsListIsAsWideAsTheEditWithItsShadow) {
    Edit->ShowPopup();
    desktop.Process();
    const int width = Popup().Width();
    Edit->ClosePopup(false);
    Edit->Style()->SetShadow(true);
    Edit->ShowPopup();
    desktop.Process();
    EXPECT_EQ(Popup().Width(), width);
}

TEST_F(ComboBoxTest, SelectItemIndexIsNoChangeByTheUser) {
    Edit->SelectItemIndex(1);
    Edit->SelectItemIndex(1);
    EXPECT_EQ(Edit->Text(), "Green");
    EXPECT_EQ(Clicks, 1);
    EXPECT_FALSE(Edit->Modified());
}

TEST_F(ComboBoxTest, ItsSettingsAreCopiedAtOnce) {
    const auto source = NewOwned<TcxComboBoxProperties>(nullptr);
    source->Items()->AddStrings({"One", "Two"});
    source->Buttons()->Add();
    source->SetEditMask("00");
    source->SetDropDownRows(3);
    int changes = 0;
    const TNotifyEvent old = std::exchange(Edit->Properties()->OnPropertiesChanged, nullptr);
    Edit->Properties()->OnPropertiesChanged = [&](QObject* sender) {
        ++changes;
        old(sender);
    };
    Edit->Properties()->Assign(source.get());
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Edit->Properties()->Items()->Count(), 2);
    EXPECT_EQ(Edit->Properties()->DropDownRows(), 3);
    Edit->Properties()->OnPropertiesChanged = old;
}

TEST_F(ComboBoxTest, AThemeLeavesItsColorAroundTheChosenItem) {
    TcxPlainStyles styles;
    SetVisualStyles(&styles);
    Edit->Properties()->SetDropDownListStyle(lsFixedList);
    Edit->Style()->LookAndFeel()->SetNativeStyle(true);
    Edit->Style()->SetColor(clYellow);
    desktop.Process();
    EXPECT_EQ(desktop.Pixel(Edit->Handle(), Edit->EditViewInfo().InnerRect.TopLeft()), Qt::yellow);
    SetVisualStyles(nullptr);
}

TEST_F(ComboBoxTest, APictureReplacesTheArrow) {
    const auto glyph = NewOwned<TBitmap>();
    glyph->SetSize(7, 7);
    TcxEditButtons& buttons = *Edit->Properties()->Buttons();
    Edit->Properties()->SetButtonGlyph(glyph.get());
    EXPECT_EQ(buttons.ButtonByIndex(0)->Kind(), bkGlyph);
    buttons.Add();
    for (int time = 0; time < 2; ++time)
        Edit->Properties()->MoveGlyphToButton(1);
    EXPECT_EQ(buttons.ButtonByIndex(0)->Kind(), bkDown);
    EXPECT_EQ(buttons.ButtonByIndex(1)->Kind(), bkGlyph);
    EXPECT_EQ(Edit->Properties()->ButtonGlyph()->Width(), 7);
    Edit->Properties()->SetButtonGlyph(nullptr);
    EXPECT_EQ(buttons.ButtonByIndex(1)->Kind(), bkDown);
    Edit->Properties()->ButtonGlyph()->Assign(glyph.get());
    EXPECT_EQ(buttons.ButtonByIndex(1)->Kind(), bkGlyph);
}

TEST_F(ComboBoxTest, InACellItKeepsTheSizeForTheNextOne) {
    const Owned<TcxComboBox> cell = NewOwned<TcxComboBox>(nullptr, /*isInplace*/ true);
    cell->SetVisible(false);
    cell->SetBounds(10, 100, 120, 20);
    cell->SetParent(Form.get());
    cell->Properties()->Items()->AddStrings({"Red", "Green", "Blue"});
    cell->Properties()->SetPopupSizeable(true);
    QList<int> hostKeys;
    int ends = 0;
    cell->OnHostKeyDown = [&](QObject*, int& key, TShiftState) { hostKeys << key; };
    cell->OnKeyDown = [&](QObject*, int& key, TShiftState) { ends += key == VK_RETURN; };
    int prepared = 0;
    cell->Properties()->OnInitPopup = [&](QObject*) { ++prepared; };
    std::shared_ptr<TcxCustomEditData> first;
    cell->Properties()->ImmediatePopup = true;
    cell->ActivateInplaceByKey('g', first);
    cell->Properties()->ImmediatePopup = false;
    desktop.Process();
    EXPECT_EQ(prepared, 1);
    EXPECT_EQ(cell->Text(), "Green");
    EXPECT_TRUE(cell->PopupShown());
    desktop.Key(VK_DOWN);
    EXPECT_EQ(hostKeys, QList<int>());
    TcxCustomEditPopupWindow& popup = *cell->PopupWindow();
    const TPoint grip{popup.Width() - 5, popup.Height() - 5};
    desktop.Drag(popup.Handle(), grip, grip + TPoint{40, 0});
    const int width = popup.Width();
    EXPECT_EQ(width, 120 + 40);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(cell->Text(), "Blue");
    EXPECT_FALSE(cell->PopupShown());
    EXPECT_EQ(ends, 1);
    desktop.Key(VK_DOWN); // leads to the next cell
    EXPECT_EQ(hostKeys, QList<int>({VK_DOWN}));
    EXPECT_EQ(cell->Text(), "Blue");
    for (const char* text : {"Blue", "Green"}) {
        desktop.Wheel(cell->Handle(), {5, 5}, 120);
        EXPECT_EQ(cell->Text(), text);
        cell->SetModified(true); // else it is meant for the cells
    }
    cell->ShowPopup();
    EXPECT_TRUE(cell->DeactivateInplace());
    desktop.Process();
    EXPECT_FALSE(cell->PopupShown());

    std::shared_ptr<TcxCustomEditData> second;
    cell->ActivateInplace(second);
    cell->ShowPopup();
    desktop.Process();
    EXPECT_EQ(popup.Width(), 120);
    EXPECT_TRUE(cell->DeactivateInplace());
    cell->ActivateInplace(first);
    cell->ShowPopup();
    desktop.Process();
    EXPECT_EQ(popup.Width(), width);
}

// However it is used: a fixed list shows one of its items, and who has left it knows which one is current.
TEST_F(ComboBoxTest, AnyUseEndsAtTheRightItem) {
    TDice any(5);
    const auto key = [&](const std::vector<int>& keys, TShiftState shift = {}) {
        desktop.Key(keys[any(int(keys.size()))], shift);
    };
    const auto use = [&](int act) {
        const TPoint place{any(Edit->Width()), 10};
        if (act == 0)
            key({VK_UP, VK_DOWN, VK_PRIOR, VK_NEXT, VK_HOME, VK_END});
        else if (act == 1)
            key({VK_LEFT, VK_RIGHT, VK_BACK, VK_DELETE}, any(4) ? TShiftState() : ssShift);
        else if (act == 2)
            key({VK_RETURN, VK_ESCAPE, VK_F4});
        else if (act == 3)
            key({VK_UP, VK_DOWN}, ssAlt);
        else if (act == 4)
            key({'X', 'C', 'V', 'Z', 'A'}, ssCtrl);
        else if (act == 5)
            desktop.Wheel(Edit->Handle(), place, any(2) ? 120 : -120);
        else if (act == 6)
            any(2) ? desktop.Click(Edit->Handle(), place) : desktop.DoubleClick(Edit->Handle(), place);
        else if (act == 7)
            desktop.Click(NoWindow, {115 + any(100), 100 + any(180)}); // perhaps in the list
        else if (act == 8)
            Edit->SelectItemIndex(any(8) - 1);
        else if (act == 9)
            desktop.Wait(any(700));
        else
            desktop.Type(QChar("aceb rd42x"[any(10)]));
    };

    TcxComboBoxProperties& properties = *Edit->Properties();
    const TStrings& items = *properties.Items();
    properties.Items()->SetText("Ace\r\nAce high\r\nblue\r\n\r\nBlack\r\nRed\r\n42");
    for (int step = 0; step < 3000 && !HasFailure(); ++step) {
        if (step % 100 == 0) {
            Other->SetFocus();
            properties.SetDropDownListStyle(TcxEditDropDownListStyle(step / 100 % 3));
            properties.ImmediateDropDown = any(2);
            properties.ImmediateUpdateText = any(2);
            properties.SetIncrementalSearch(any(2));
            properties.Revertable = any(2);
            properties.SetPopupSizeable(any(2));
            Edit->SetEditValue("Red");
            Edit->SetFocus();
        }
        const QString old = Edit->Text();
        const int act = any(13);
        use(act);
        const QString text = Edit->Text();
        SCOPED_TRACE(
            QString("step %1: %2 of \"%3\" makes \"%4\"").arg(step).arg(act).arg(old, text).toStdString());
        const bool isItem = items.IndexOf(text) >= 0;
        EXPECT_TRUE(isItem || text.isEmpty() || properties.DropDownListStyle() == lsEditList);
        if (any(5) > 0)
            continue;
        Other->SetFocus();
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(VarToStr(Edit->EditValue()), Edit->Text());
        const int current = Edit->SelectedItemIndex();
        const QString item = current >= 0 ? items.Get(current) : QString("");
        EXPECT_TRUE(item.startsWith(text, Qt::CaseInsensitive) || (!isItem && current < 0));
        EXPECT_TRUE(!text.isEmpty() || item.isEmpty());
        Edit->SetFocus();
    }
}

// Whatever the program does meanwhile: the list shows the items, and what is chosen there is the text.
TEST_F(ComboBoxTest, ChoosesWhatTheListShows) {
    TDice any(7);
    TcxComboBoxProperties& properties = *Edit->Properties();
    TStrings& items = *properties.Items();
    const Owned<TcxComboBoxProperties> others = NewOwned<TcxComboBoxProperties>(nullptr);
    others->Items()->AddStrings({"Ace", "Ace high", "King", "Queen", "Jack"});
    const auto act = [&](int kind) {
        switch (kind) {
        case 0:
            return void(items.Add(QString("Item %1").arg(any(30))));
        case 1:
            return items.Count() > 0 ? items.Delete(any(items.Count())) : void();
        case 2:
            properties.SetLookupItemsSorted(false);
            return items.Insert(any(items.Count() + 1), QString(any(40), 'w'));
        case 3:
            return any(10) ? void() : items.Clear();
        case 4:
            return any(10) ? void() : properties.Assign(others.get());
        case 5:
            return Edit->SetEditValue(items.Count() > 0 ? items.Get(any(items.Count())) : QString("none"));
        case 6:
            return properties.SetLookupItemsSorted(any(4) == 0);
        case 7:
            return properties.SetDropDownRows(1 + any(9));
        case 8:
            return properties.SetPopupSizeable(any(2));
        case 9:
            Edit->SetPopupShown(false);
            return Edit->SetWidth(50 + any(200));
        case 10:
            return desktop.Wheel(Edit->Handle(), {5, 5}, any(2) ? 120 : -120);
        case 11:
            return desktop.Key(std::array{VK_UP, VK_DOWN, VK_PRIOR, VK_NEXT}[any(4)]);
        case 12:
            return desktop.Type(QChar("iakwx"[any(5)]));
        case 13:
            return properties.SetDropDownListStyle(TcxEditDropDownListStyle(any(3)));
        case 14:
            return properties.SetItemHeight(any(3) * 15);
        default:
            return Edit->SetPopupShown(any(4) > 0);
        }
    };
    QString opened; // with what the list came, or what the program has put there since
    for (int step = 0; step < 5000 && !HasFailure(); ++step) {
        const int kind = any(20);
        if (!Edit->PopupShown())
            opened = Edit->Text();
        act(kind);
        desktop.Process();
        if (kind == 5)
            opened = Edit->Text();
        SCOPED_TRACE(QString("step %1: %2").arg(step).arg(kind).toStdString());
        if (!Edit->PopupShown())
            continue;
        ASSERT_EQ(List().Count(), items.Count());
        const int rows = std::min(items.Count(), properties.DropDownRows());
        if (!properties.PopupSizeable()) {
            EXPECT_EQ(Popup().Height(), List().ItemsHeight(rows) + 2);
        }
        EXPECT_GE(Popup().Width(), Edit->Width() - 4);
        EXPECT_LT(List().ItemIndex(), items.Count());
        const int index = List().ItemIndex();
        const QString old = Edit->Text();
        const int end = any(12);
        if (end == 0) {
            desktop.Key(VK_ESCAPE);
            EXPECT_TRUE(Edit->Text() == opened || items.IndexOf(opened) < 0);
        } else if (end == 1) {
            desktop.Key(any(2) ? VK_F4 : VK_RETURN);
            EXPECT_EQ(Edit->Text(), index < 0 ? old : items.Get(index));
        } else if (end == 2 && items.Count() > 0) {
            const int item = std::min(List().TopIndex() + any(rows), items.Count() - 1);
            const QString text = items.Get(item);
            ClickItem(item);
            EXPECT_EQ(Edit->Text(), text);
        }
        EXPECT_EQ(Edit->PopupShown(), end > 2 || (end == 2 && items.Count() == 0));
    }
}
