#include "Buttons.h"
#include "Edits.h"
#include "GridFixture.h"
#include "Handlers.h"
#include "PageControls.h"
#include "Regional.h"
#include "cxButtonEdit.h"
#include "cxCheckBoxProperties.h"
#include "cxComboBox.h"
#include "cxDateEditProperties.h"
#include "cxEditRepositoryItems.h"
#include "cxPopupEdit.h"
#include "cxSpinEdit.h"
#include "cxTextEdit.h"

namespace {

class GridEditingTest : public GridTest {
protected:
    GridEditingTest() {
        Fill(50);
        Show();
        Table->Site()->SetFocus();
        Table->Controller().MoveFocusToRow(0);
        Table->Controller().PutFocusedItem(Name);
    }
    TcxCustomEdit* Edit() const { return Table->Controller().Editing().Edit(); }
    QString Text(int record, const TcxCustomGridTableItem* item) const {
        return VarToStr(Data().ValueAt(record, item->Index()));
    }
};

} // namespace

TEST_F(GridEditingTest, BeginsWithAKeyOrACharacter) {
    const struct {
        std::function<void()> Begin;
        const char* Text;
    } ways[] = {{[] { desktop.Key(VK_RETURN); }, "Player 0"},
                {[] { desktop.Key(VK_F2); }, "Player 0"},
                {[] { desktop.Type("N"); }, "N"},
                {[] { desktop.Key(VK_BACK); }, ""}};
    for (const auto& way : ways) {
        way.Begin();
        ASSERT_TRUE(Edit()) << way.Text;
        EXPECT_EQ(Edit()->DisplayText(), way.Text);
        EXPECT_TRUE(Edit()->Focused());
        desktop.Key(VK_ESCAPE);
        EXPECT_FALSE(Edit());
        EXPECT_TRUE(Table->Site()->Focused());
        EXPECT_EQ(Text(0, Name), "Player 0");
    }
    Table->OnEditing = [&](TcxCustomGridTableView*, TcxCustomGridTableItem* item, bool& allow) {
        allow = item != Number;
    };
    for (const bool mayEdit : {true, false}) {
        Table->OptionsData()->SetEditing(mayEdit);
        Number->ChangeEditingState(true);
        EXPECT_FALSE(Edit());
        EXPECT_TRUE(Name->Focused());
    }
    desktop.Type("N");
    EXPECT_FALSE(Edit());
}

// Not into another new record, though one was begun before.
TEST_F(GridEditingTest, TypesWhereTheFocusIsWhenAFilterIsTakenBack) {
    Name->DataBinding()->AddFilterCriterion(nullptr, focEqual, "Player 7", {}, false);
    Data().Filter()->SetActive(true);
    desktop.Key(VK_INSERT);
    desktop.Process();
    desktop.Click(Site(), Table->Layout()->FilterCloseButton.TopLeft() + TPoint{3, 3});
    desktop.Process();
    ASSERT_EQ(Data().StoredRecordCount(), 50);
    const int record = Data().CurrentRecordIndex();
    desktop.Type("N");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Data().StoredRecordCount(), 50);
    EXPECT_EQ(Text(record, Name), "N");
}

// Where opening a cell doesn't select all of its text.
TEST_F(GridEditingTest, TypesIntoAMemoWhereItWasClicked) {
    Name->SetPropertiesClassName("TcxMemoProperties");
    const auto layout = Table->Layout();
    for (const bool always : {false, true}) {
        Table->OptionsBehavior()->AlwaysShowEditor = always;
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(3 + always), *layout->PlaceOf(Name));
        desktop.Click(Site(), {cell.Right - 5, cell.Top + 5});
        desktop.Type("!");
        EXPECT_EQ(Edit()->DisplayText(), always ? "Player 4!" : "Player 3!");
    }
}

TEST_F(GridEditingTest, AColumnWithoutAValueTypeTakesNoText) {
    Table->Controller().PutFocusedItem(AddColumn("Any", nullptr));
    desktop.Type("1a");
    ASSERT_TRUE(Edit());
    EXPECT_EQ(Edit()->DisplayText(), "");
}

TEST_F(GridEditingTest, BeginsWithWhatAnInputMethodMakes) {
    const struct {
        std::function<void()> Begin;
        const char* Text;
    } ways[] = {{[] {
                     desktop.Compose("ㅎ");
                     desktop.Compose("한");
                     desktop.Compose({.Typed = "한", .Text = "글", .Caret = 1});
                 },
                 "한글"},
                {[] { desktop.Compose({.Typed = "한글"}); }, "한글"},
                {[] {
                     QueueKeyInput({true, 0, "𠀀", {}}); // two units
                     DispatchWaitingMessages();
                 },
                 "𠀀"}};
    for (const auto& way : ways) {
        way.Begin();
        ASSERT_TRUE(Edit()) << way.Text;
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Text(0, Name), way.Text);
        EXPECT_EQ(Text(1, Name), "Player 1");
        Table->Controller().MoveFocusToRow(0);
    }
    Table->OptionsBehavior()->SetIncSearch(true);
    desktop.Compose("한");
    EXPECT_FALSE(Edit());
}

TEST_F(GridEditingTest, EndsAsTheKeyTells) {
    const struct {
        int Key;
        const char* Text;
        int Row;
        bool InEditState;
    } ways[] = {{VK_RETURN, "A", 0, true},
                {VK_ESCAPE, "Player 0", 0, true}, // the next one cancels the record
                {VK_DOWN, "A", 1, false},
                {VK_NEXT, "A", Table->Layout()->VisibleRowCount - 1, false}};
    for (const auto& way : ways) {
        Table->Controller().MoveFocusToRow(0);
        desktop.Type("A");
        desktop.Key(way.Key);
        EXPECT_FALSE(Edit()) << way.Key;
        EXPECT_EQ(Text(0, Name), way.Text) << way.Key;
        EXPECT_EQ(Data().CurrentRowIndex(), way.Row) << way.Key;
        EXPECT_EQ(Data().Editing().InEditState(), way.InEditState) << way.Key;
        Table->Controller().MoveFocusToRow(0);
        desktop.Key(VK_ESCAPE);
        Data().Editing().PostEditing();
        Data().ChangeValueAt(0, Name->Index(), "Player 0");
    }
}

// What is typed is there for others while the user looks into another window.
TEST_F(GridEditingTest, EscapeTakesBackWhatOthersHaveSeen) {
    const Owned<TForm> other = NewOwned<TForm>(nullptr);
    other->Show();
    desktop.Activate(Form->Handle());
    for (const char* rest : {"", "c"}) {
        Table->Controller().PutFocusedItem(Number);
        desktop.Type("5");
        Table->Controller().PutFocusedItem(Name);
        desktop.Type("Ab");
        desktop.Activate(other->Handle());
        EXPECT_EQ(Text(0, Name), "Ab");
        desktop.Activate(Form->Handle());
        desktop.Type(rest);
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Text(0, Name), "Player 0");
        EXPECT_EQ(Text(0, Number), "5");
    }
    const int count = Data().StoredRecordCount();
    desktop.Key(VK_INSERT);
    desktop.Type("Ab");
    desktop.Activate(other->Handle());
    desktop.Activate(Form->Handle());
    desktop.Key(VK_ESCAPE);
    desktop.Key(VK_DOWN); // nothing was put into the new record
    EXPECT_EQ(Data().StoredRecordCount(), count);
}

TEST_F(GridEditingTest, EscapeLeavesWhatWasSavedInAnotherWindow) {
    const Owned<TForm> other = NewOwned<TForm>(nullptr);
    other->Show();
    desktop.Activate(Form->Handle());
    desktop.Type("Ab");
    desktop.Activate(other->Handle());
    Data().Editing().PostEditing();
    desktop.Activate(Form->Handle());
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Text(0, Name), "Ab");
}

TEST_F(GridEditingTest, NobodyIsAskedAboutHalfATextWhileTheUserLooksIntoAnotherProgram) {
    const Owned<TForm> other = NewOwned<TForm>(nullptr);
    other->Show();
    desktop.Activate(Form->Handle());
    int asked = 0;
    Name->SetPropertiesClassName("TcxTextEditProperties");
    Name->Properties()->OnValidate = [&](QObject*, TVariant&, QString&, bool&) { ++asked; };
    desktop.Type("Ab");
    desktop.Activate(NoWindow);
    desktop.Activate(Form->Handle());
    EXPECT_EQ(asked, 0);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(asked, 1);
    desktop.Type("Cd");
    desktop.Activate(NoWindow);
    EXPECT_EQ(Text(0, Name), "Ab");
    desktop.Activate(other->Handle()); // which may show it, too
    EXPECT_EQ(Text(0, Name), "Cd");
}

TEST_F(GridEditingTest, EscapeTakesBackTheWholeRecordInTheEnd) {
    desktop.Type("A");
    desktop.Key(VK_RETURN);
    Table->Controller().PutFocusedItem(Number);
    desktop.Type("5");
    desktop.Key(VK_ESCAPE); // the cell
    EXPECT_EQ(Text(0, Name), "A");
    desktop.Key(VK_ESCAPE); // the record
    EXPECT_EQ(Text(0, Name), "Player 0");
    EXPECT_FALSE(Data().Editing().InEditState());
}

TEST_F(GridEditingTest, EscapeTakesBackTheRecordFromEveryKindOfCell) {
    for (const bool always : {false, true})
        for (int i = 0; i < RegisteredEditProperties().Count(); ++i) {
            const auto kind = RegisteredEditProperties().ClassAt(i);
            SCOPED_TRACE((kind.Name() + (always ? " always" : "")).toStdString());
            Number->SetPropertiesClass(kind);
            Table->OptionsBehavior()->AlwaysShowEditor = always;
            Table->Controller().PutFocusedItem(Name);
            desktop.Type("A");
            desktop.Key(VK_RETURN);
            EXPECT_EQ(Text(0, Name), "A");
            Table->Controller().PutFocusedItem(Number);
            desktop.Key(VK_F2);
            ASSERT_TRUE(Edit());
            if (Edit()->PopupShown())
                desktop.Key(VK_ESCAPE);
            desktop.Key(VK_ESCAPE);
            EXPECT_EQ(Text(0, Name), "Player 0");
            EXPECT_FALSE(Data().Editing().InEditState());
        }
}

TEST_F(GridEditingTest, AnEditorThatIsAlwaysShownComesBackAfterEachKey) {
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    for (const int key : {VK_ESCAPE, VK_RETURN}) {
        desktop.Type("X");
        desktop.Key(key);
        EXPECT_TRUE(Edit() && Edit()->Focused()) << key;
    }
}

TEST_F(GridEditingTest, NoArrowLeavesACellWhoseListIsOpen) {
    Name->SetPropertiesClassName("TcxComboBoxProperties");
    auto* list = static_cast<TcxComboBoxProperties*>(Name->Properties());
    list->Items()->AddStrings({"Cat", "Dog"});
    for (const int key : {VK_RIGHT, VK_DOWN}) {
        list->SetEditMask(key == VK_RIGHT ? "ccc;1;_" : "");
        if (key == VK_DOWN) // finds nothing more to suggest
            list->OnChange = [this](QObject*) {
                static_cast<TcxComboBoxProperties*>(Edit()->OwnProperties())->Items()->Clear();
            };
        desktop.Type("D");
        ASSERT_TRUE(Edit() && Edit()->PopupShown());
        Table->OptionsBehavior()->AlwaysShowEditor = true;
        for (int i = 0; i < 4; ++i)
            desktop.Key(key);
        EXPECT_TRUE(Edit() && Edit()->PopupShown()) << key;
        Table->OptionsBehavior()->AlwaysShowEditor = false;
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Text(0, Name), "Player 0");
    }
    list->OnChange = nullptr;
    for (const auto style : {lsEditList, lsFixedList}) {
        list->SetDropDownListStyle(style);
        desktop.Type("D");
        ASSERT_TRUE(Edit() && Edit()->PopupShown());
        Table->OptionsBehavior()->AlwaysShowEditor = true;
        desktop.Key(VK_RIGHT); // ends the selection
        desktop.Key(VK_RIGHT);
        EXPECT_TRUE(Edit() && Edit()->PopupShown());
        Table->OptionsBehavior()->AlwaysShowEditor = false;
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
    }
}

// Enter takes what has dropped down, and then is for the cell, too.
TEST_F(GridEditingTest, KeysAreForWhatIsDroppedDownFirst) {
    for (int i = 0; i < RegisteredEditProperties().Count(); ++i)
        for (const int key : {VK_ESCAPE, VK_RETURN}) {
            const auto kind = RegisteredEditProperties().ClassAt(i);
            SCOPED_TRACE(testing::Message() << kind.Name().toStdString() << ' ' << key);
            Name->SetPropertiesClass(kind);
            desktop.Key(VK_F2);
            auto* edit = qobject_cast<TcxCustomDropDownEdit*>(Edit());
            if (edit)
                edit->ShowPopup();
            if (!edit || !edit->PopupShown())
                continue;
            desktop.Key(key);
            EXPECT_FALSE(edit->PopupShown());
            EXPECT_EQ(Edit() != nullptr, key == VK_ESCAPE);
        }
}

TEST_F(GridEditingTest, EnterTakesWhatIsChosenOrTypedWhileAListIsOpen) {
    const struct {
        const char* Kind;
        TcxEditDropDownListStyle Style;
        const char* Typed;
        const char* Taken;
    } ways[] = {{"TcxComboBoxProperties", lsEditList, "Bo", "Bo"},
                {"TcxComboBoxProperties", lsEditList, "Do", "Dog"},
                {"TcxComboBoxProperties", lsFixedList, "C", "Cat"},
                {"TcxMRUEditProperties", lsEditList, "Bo", "Bo"},
                {"TcxCalcEditProperties", {}, "2*3", "6"},
                {"TcxDateEditProperties", {}, "", "2024-05-05"}};
    for (const auto& way : ways) {
        SCOPED_TRACE(way.Typed);
        Name->SetPropertiesClassName(way.Kind);
        if (auto* list = qobject_cast<TcxCustomComboBoxProperties*>(Name->Properties())) {
            list->LookupItems()->AddStrings({"Cat", "Dog"});
            list->SetDropDownListStyle(way.Style);
        }
        desktop.Key(VK_DOWN, ssAlt);
        desktop.Type(way.Typed);
        ASSERT_TRUE(Edit() && Edit()->PopupShown());
        desktop.Key(VK_RETURN);
        EXPECT_FALSE(Edit());
        EXPECT_EQ(Text(0, Name), way.Taken);
    }
}

// ImmediatePost has put it into the record by then.
TEST_F(GridEditingTest, EscInAListTakesBackWhatWasStoredAtOnce) {
    Name->SetPropertiesClassName("TcxComboBoxProperties");
    auto* list = static_cast<TcxComboBoxProperties*>(Name->Properties());
    list->Items()->AddStrings({"Cat", "Dog"});
    list->SetDropDownListStyle(lsFixedList);
    list->ImmediatePost = true;
    const QString before = Text(0, Name);
    for (const char* made : {"Dog", "Cat"}) { // by a handler
        list->OnEditValueChanged = [&](QObject*) {
            if (Edit()->EditValue() == TVariant("Dog"))
                Edit()->SetEditValue(made);
        };
        desktop.Type("D");
        ASSERT_TRUE(Edit() && Edit()->PopupShown());
        EXPECT_EQ(Edit()->DisplayText(), made);
        EXPECT_EQ(Text(0, Name), "Dog");
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Text(0, Name), before);
        desktop.Key(VK_UP);
    }
}

TEST_F(GridEditingTest, StoresWhatHandlersMakeOfWhatIsCheckedOrChosen) {
    Name->SetPropertiesClassName("TcxComboBoxProperties");
    auto* list = static_cast<TcxComboBoxProperties*>(Name->Properties());
    list->Items()->AddStrings({"Cat", "Dog"});
    list->ImmediateDropDown = false;
    const auto enlarge = [this](auto&&...) { Edit()->SetEditValue(Edit()->DisplayText().toUpper()); };
    for (const bool immediatePost : {false, true}) {
        list->ImmediatePost = immediatePost;
        list->OnValidate = [=](QObject*, TVariant&, QString&, bool& error) {
            error = false;
            enlarge();
        };
        desktop.Type("Ann");
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Text(0, Name), "ANN");
        list->OnValidate = nullptr;
        list->OnCloseUp = enlarge;
        Data().ChangeValueAt(1, Name->Index(), "Bob");
        for (const int key : {VK_F2, VK_F4, VK_DOWN, VK_F4, VK_UP})
            desktop.Key(key);
        EXPECT_EQ(Text(1, Name), "CAT") << immediatePost;
        list->OnCloseUp = nullptr;
    }
}

TEST_F(GridEditingTest, StoresWhatAHandlerTakesFromAWindowOfTheForm) {
    auto* panel = New<TPanel>(Form.get());
    panel->SetVisible(false);
    panel->SetParent(Form.get());
    Name->SetPropertiesClassName("TcxPopupEditProperties");
    auto* popup = static_cast<TcxPopupEditProperties*>(Name->Properties());
    popup->SetPopupControl(panel);
    popup->OnCloseUp = [this](QObject*) { Edit()->SetEditValue("chosen"); };
    desktop.Then([this] { static_cast<TcxPopupEdit*>(Edit())->ClosePopup(true); });
    desktop.Key(VK_F2);
    desktop.Process();
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Text(0, Name), "chosen");
}

TEST_F(GridEditingTest, StoresAtOnceThoughAHandlerLeavesTheCell) {
    Name->SetPropertiesClassName("TcxComboBoxProperties");
    auto* list = static_cast<TcxComboBoxProperties*>(Name->Properties());
    list->Items()->AddStrings({"Cat", "Dog"});
    list->ImmediatePost = true;
    list->OnChange = [this](QObject*) { Table->Controller().MoveFocusToRow(1); };
    desktop.Key(VK_F2);
    desktop.Type("d");
    EXPECT_EQ(Text(0, Name), "Dog");
}

TEST_F(GridEditingTest, StoresWhatAHandlerMakesOfWhatWasStoredAtOnce) {
    Name->SetPropertiesClassName("TcxComboBoxProperties");
    auto* list = static_cast<TcxComboBoxProperties*>(Name->Properties());
    list->Items()->AddStrings({"Cat", "Dog"});
    list->SetDropDownListStyle(lsFixedList);
    list->ImmediatePost = true;
    list->ImmediateDropDown = false;
    QString stored;
    list->OnEditValueChanged = [&](QObject*) {
        if (stored.isEmpty())
            stored = Text(0, Name);
        Edit()->SetEditValue("Cat");
    };
    desktop.Type("D");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(stored, "Dog");
    EXPECT_EQ(Text(0, Name), "Cat");
}

TEST_F(GridEditingTest, StoresWhatCodeHasSetWhenItsHandlerAsksForIt) {
    Name->SetPropertiesClassName("TcxTextEditProperties");
    Name->Properties()->OnChange = [this](QObject*) { Table->Controller().Editing().PostValue(); };
    desktop.Key(VK_F2);
    Edit()->SetEditValue("Ann");
    EXPECT_EQ(Text(0, Name), "Ann");
}

TEST_F(GridEditingTest, EscGivesUpTheRecordWhateverIsSelectedInAnEditorThatIsAlwaysShown) {
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    for (const char* kind : {"TcxHyperLinkEditProperties", "TcxTextEditProperties"})
        for (const int key : {int(VK_HOME), int(VK_END), int('A')}) {
            Name->SetPropertiesClassName(kind);
            desktop.Type("x");
            desktop.Key(VK_RETURN);
            desktop.Key(key, key == 'A' ? TShiftState(ssCtrl) : TShiftState());
            desktop.Key(VK_ESCAPE);
            desktop.Key(VK_DOWN);
            EXPECT_EQ(Text(0, Name), "Player 0") << kind << ' ' << key;
            desktop.Key(VK_UP);
        }
}

TEST_F(GridEditingTest, AClickOpensNoOtherCellLater) {
    Table->OptionsBehavior()->ImmediateEditor = false;
    desktop.Click(Site(), CellPoint(0, Name));
    desktop.Key(VK_DOWN);
    desktop.Wait(2000);
    EXPECT_FALSE(Edit());
}

// The program moves the focus of the table meanwhile, as the table does itself when it takes back a new
// record.
TEST_F(GridEditingTest, AnEditorThatIsAlwaysShownWaitsWhileTheUserTypesElsewhere) {
    auto* other = Add<TEdit>({0, 0, 100, 20});
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    desktop.Key(VK_INSERT);
    other->SetFocus();
    EXPECT_FALSE(Edit());
    Data().MoveToRow(1);
    EXPECT_TRUE(other->Focused());
    Table->Site()->SetFocus();
    EXPECT_TRUE(Edit());
}

// Also from a list that has dropped down for what is typed.
TEST_F(GridEditingTest, EnterGoesOnWhereItIsWanted) {
    Table->OptionsBehavior()->GoToNextCellOnEnter = true;
    Table->OptionsBehavior()->FocusCellOnCycle = true;
    const std::pair<const char*, QStringList> kinds[] = {
        {"TcxTextEditProperties", {"A", "11", "B", "22"}},
        {"TcxComboBoxProperties", {"Cat", "33", "Bo", "44"}}};
    for (const auto& [kind, texts] : kinds) {
        Name->SetPropertiesClassName(kind);
        if (auto* list = qobject_cast<TcxComboBoxProperties*>(Name->Properties()))
            list->Items()->AddStrings({"Cat", "Dog"});
        Table->Controller().MoveFocusToRow(0);
        Table->Controller().PutFocusedItem(Name);
        desktop.Key(VK_RETURN);
        for (const QString& text : texts) {
            ASSERT_TRUE(Edit()) << kind << ' ' << text.toStdString();
            desktop.Type(text);
            desktop.Key(VK_RETURN);
        }
        EXPECT_EQ(Text(0, Name) + Text(0, Number) + Text(1, Name) + Text(1, Number), texts.join("")) << kind;
    }
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(Table->Controller().Editing().EditingItem(), Name);
}

TEST_F(GridEditingTest, AClickOpensTheCell) {
    desktop.Click(Site(), CellPoint(2, Name));
    ASSERT_TRUE(Edit());
    EXPECT_EQ(Edit()->DisplayText(), "Player 2");
    desktop.Type("!");
    desktop.Click(Site(), CellPoint(3, Number)); // which posts the other record
    EXPECT_EQ(Table->Controller().Editing().EditingItem(), Number);
    EXPECT_TRUE(Text(2, Name).contains('!'));
    EXPECT_FALSE(Data().Editing().InEditState());
    desktop.Key(VK_ESCAPE);

    // Or only a second one, after some time
    Table->OptionsBehavior()->ImmediateEditor = false;
    for (const auto& [row, item] : {std::pair(4, Name), {5, Name}, {5, Number}, {5, Name}}) {
        desktop.Click(Site(), CellPoint(row, item));
        desktop.Wait(1000);
        EXPECT_FALSE(Edit());
    }
    desktop.Click(Site(), CellPoint(5, Name));
    EXPECT_FALSE(Edit());
    desktop.Wait(600);
    EXPECT_TRUE(Edit());
    desktop.Key(VK_ESCAPE);
    desktop.Wait(1000);
    desktop.DoubleClick(Site(), CellPoint(5, Name));
    desktop.Wait(1000);
    EXPECT_FALSE(Edit());
    int asked = 0;
    Table->OnEditing = [&](TcxCustomGridTableView*, TcxCustomGridTableItem*, bool& allow) {
        allow = false;
        ++asked;
    };
    desktop.Click(Site(), CellPoint(5, Name));
    desktop.Wait(2000);
    EXPECT_EQ(asked, 1);
}

TEST_F(GridEditingTest, ADragSelectsAPartOfTheTextAsInAForm) {
    const TPoint middle = CellPoint(2, Name), start = middle - TPoint{Name->Width() / 2 - 4, 0};
    Name->SetSortOrder(soAscending);
    desktop.Process();
    for (const bool isBack : {false, true}) {
        desktop.Click(Site(), CellPoint(0, Name));
        desktop.Type("Zoe"); // the others move up when that is left
        const TPoint end = start + TPoint{60, 0};
        desktop.Drag(Site(), isBack ? end : start, isBack ? start : end);
        ASSERT_TRUE(Edit());
        desktop.Type("Winner");
        EXPECT_EQ(Edit()->DisplayText(), isBack ? "Winner 11" : "Winner 10");
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
    }
}

// The time goes out of sight with the release.
TEST_F(GridEditingTest, ADragOverATimeMeansNoPartOfTheDateBeforeIt) {
    Name->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxDateEditProperties>());
    Name->SetWidth(300);
    Data().ChangeValueAt(2, Name->Index(), TVariant::Date(StrToDateTime("5/8/2024 2:30:15 PM")));
    desktop.Wait(1000); // until it is painted so
    const TPoint minutes = CellPoint(2, Name) - TPoint{Name->Width() / 2 - 116, 0};
    desktop.Drag(Site(), minutes, minutes + TPoint{16, 0});
    ASSERT_TRUE(Edit());
    desktop.Type("45");
    EXPECT_EQ(Edit()->DisplayText(), "5/8/2024");
}

TEST_F(GridEditingTest, OpensNoCellFromWhichAHandlerLeadsAway) {
    Table->OnEditing = [&](auto&&...) { Table->Controller().PutFocusedItem(Number); };
    desktop.Key(VK_F2);
    EXPECT_FALSE(Edit());
    Table->OnEditing = [&](auto&&...) { Table->OptionsData()->SetEditing(false); };
    desktop.Key(VK_F2);
    EXPECT_FALSE(Edit());
}

TEST_F(GridEditingTest, TellsWhatAHandlerRaisesAsItTakesTheValue) {
    Data().OnDataChanged = [&](QObject*) { throw EVariantError("of the handler"); };
    desktop.Type("a");
    desktop.Answer(IDOK);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(desktop.MessageBoxes.back().Text, "of the handler");
    Data().OnDataChanged = {};
}

TEST_F(GridEditingTest, AHandlerMayLeadAwayWhileItChecksTheText) {
    Name->SetPropertiesClassName("TcxTextEditProperties");
    Name->Properties()->OnValidate = [&](auto&&...) { Table->Controller().PutFocusedItem(Number); };
    desktop.Type("Ann");
    desktop.Key(VK_RETURN);
    EXPECT_FALSE(Edit());
    EXPECT_EQ(Text(0, Name), "Ann");
}

TEST_F(GridEditingTest, AHandlerMaySaveWhatItHearsOf) {
    Data().OnDataChanged = [&](QObject*) { Data().Editing().PostEditing(); };
    desktop.Type("Ann");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Text(0, Name), "Ann");
    EXPECT_FALSE(Data().Editing().InEditState());
}

class GridButtonTest : public GridEditingTest {
protected:
    GridButtonTest() {
        Name->SetPropertiesClassName("TcxButtonEditProperties");
        Properties = static_cast<TcxButtonEditProperties*>(Name->Properties());
        Properties->Buttons()->ButtonByIndex(0)->SetDefault(true);
    }
    // What the first cell holds after somebody has typed into it, clicked its button and gone on.
    QString TextAfter(const char* typed, const std::function<void(TcxButtonEdit&)>& click) {
        Data().ChangeValueAt(0, Name->Index(), "Bob");
        Properties->OnButtonClick = [&](QObject* edit, int) { click(static_cast<TcxButtonEdit&>(*edit)); };
        Table->Controller().PutFocusedItem(Name);
        desktop.Key(VK_F2);
        desktop.Type(typed);
        desktop.Key(VK_RETURN, ssCtrl);
        IsEditing = Data().Editing().InEditState();
        Table->Controller().PutFocusedItem(Number);
        Data().Editing().PostEditing();
        return Text(0, Name);
    }
    void ShowDialog() {
        const Owned<TForm> dialog = NewOwned<TForm>(nullptr);
        dialog->Show();
        desktop.Activate(Form->Handle());
    }

    TcxButtonEditProperties* Properties = nullptr;
    bool IsEditing = false; // the record, after the click
};

TEST_F(GridButtonTest, KeepsWhatItsHandlerChooses) {
    const std::function<void(TcxButtonEdit&)> ways[] = {
        [](TcxButtonEdit& edit) { edit.SetEditValue("Ann"); },
        [](TcxButtonEdit& edit) { edit.SetText("Ann"); },
        [](TcxButtonEdit& edit) {
            edit.SetEditValue("Ann");
            edit.PostEditValue();
        },
        [](TcxButtonEdit& edit) {
            edit.SetText("Ann");
            edit.TakeDisplayValue();
            edit.SetEditValue("Ann");
        },
        [this](TcxButtonEdit& edit) {
            ShowDialog();
            edit.SetEditValue("Ann");
        },
    };
    for (const bool canOnlyBeChosen : {false, true}) {
        Properties->SetHideCursor(canOnlyBeChosen);
        for (const auto& way : ways)
            for (const char* typed : {"", "x"}) {
                EXPECT_EQ(TextAfter(typed, way), "Ann") << canOnlyBeChosen << &way - ways << typed;
                EXPECT_TRUE(IsEditing) << canOnlyBeChosen << &way - ways << typed;
            }
    }
}

TEST_F(GridButtonTest, ChangesNothingThatItsHandlerDoesNotChoose) {
    const auto cancel = [this](TcxButtonEdit&) { ShowDialog(); };
    EXPECT_EQ(TextAfter("", cancel), "Bob");
    EXPECT_FALSE(IsEditing);
    EXPECT_EQ(TextAfter("x", cancel), "x");
    EXPECT_EQ(TextAfter("", [this](auto&) { Data().ChangeValueAt(0, Name->Index(), "Eve"); }), "Eve");
    EXPECT_FALSE(IsEditing);
    Properties->SetHideCursor(true);
    EXPECT_EQ(TextAfter("x", cancel), "Bob");
    EXPECT_FALSE(IsEditing);
    Properties->SetReadOnly(true);
    EXPECT_EQ(TextAfter("", [](TcxButtonEdit& edit) { edit.SetEditValue("Ann"); }), "Bob");
    EXPECT_FALSE(IsEditing);
}

TEST_F(GridEditingTest, AClickIsForTheRecordThatWasPressed) {
    Name->SetSortOrder(soAscending);
    desktop.Process();
    const TPoint place = CellPoint(3, Number);
    const int pressed = Data().FillRowInfo(3).RecordIndex;
    desktop.Press(Site(), place);
    Data().ChangeValueAt(49, Name->Index(), "Ann"); // by somebody else, before all others
    desktop.Process();
    desktop.Release(Site(), place);
    EXPECT_EQ(Data().CurrentRecordIndex(), pressed);
    EXPECT_TRUE(Edit());

    Table->OnCellClick = [&](auto&&...) { Table->Controller().MoveFocusToRow(0); };
    desktop.Click(Site(), CellPoint(5, Number));
    EXPECT_FALSE(Edit());
    Table->OnCellClick = [&](auto&&...) { ADD_FAILURE(); };
    desktop.Press(Site(), place);
    Table->Controller().MoveFocusToRow(0);
    desktop.Release(Site(), place);
}

TEST_F(GridEditingTest, OneClickTurnsACheckBox) {
    TcxGridColumn* member = AddColumn("Member", ValueType<TcxBooleanValueType>());
    member->SetWidth(60);
    member->SetPropertiesClassName("TcxCheckBoxProperties");
    Name->SetWidth(100);
    desktop.Process();
    for (int i = 0; i < 10; ++i)
        Data().ChangeValueAt(i, member->Index(), true);
    const auto box = NewOwned<TcxCheckBoxProperties>(nullptr);
    for (const bool checked : {false, true, false}) {
        if (checked) { // a handler knows better
            member->SetPropertiesClassName("TcxTextEditProperties");
            member->SetOnGetProperties(
                [&](auto, const auto&, TcxCustomEditProperties*& properties) { properties = box.get(); });
            desktop.Process();
        }
        desktop.Click(Site(), CellPoint(4, Name)); // another editor is open
        desktop.MoveTo(Site(), CellPoint(2, member));
        desktop.Click(Site(), CellPoint(2, member));
        EXPECT_EQ(Table->Controller().Editing().EditingItem(), member);
        Table->Controller().Editing().Close(true);
        EXPECT_EQ(Data().ValueAt(2, member->Index()), TVariant(checked));
    }
}

TEST_F(GridEditingTest, HandlersHaveTheirSay) {
    int initialized = 0, changed = 0, clicked = 0;
    Table->OnInitEdit = [&](TcxCustomGridTableView*, TcxCustomGridTableItem*, TcxCustomEdit*) {
        ++initialized;
    };
    Table->OnEditChanged = [&](TcxCustomGridTableView*, TcxCustomGridTableItem*) { ++changed; };
    Table->OnCellClick = [&](TcxCustomGridTableView*, const TcxCustomGridCellViewInfo& cell, TMouseButton,
                             TShiftState, bool& handled) {
        ++clicked;
        EXPECT_EQ(cell.Text, "Player 4");
        handled = true;
    };
    Table->OnEditing = [&](TcxCustomGridTableView*, TcxCustomGridTableItem* item, bool& allow) {
        allow = item == Name;
    };
    desktop.Click(Site(), CellPoint(4, Name));
    EXPECT_EQ(clicked, 1);
    EXPECT_FALSE(Edit());
    desktop.Type("ab");
    EXPECT_EQ(std::pair(initialized, changed), std::pair(1, 2));
    desktop.Key(VK_ESCAPE);
    Table->Controller().PutFocusedItem(Number);
    desktop.Type("1");
    EXPECT_FALSE(Edit());
}

TEST_F(GridEditingTest, ClicksAreToldWhereNoCellTakesTheFocus) {
    int clicked = 0;
    Table->OnCellClick = [&](TcxCustomGridTableView*, const TcxCustomGridCellViewInfo& cell, TMouseButton,
                             TShiftState, bool&) {
        ++clicked;
        EXPECT_EQ(cell.Item, Number);
        EXPECT_EQ(cell.Record.RowIndex(), 3);
    };
    Number->Options()->SetFocusing(false);
    desktop.Click(Site(), CellPoint(3, Number));
    EXPECT_EQ(clicked, 1);
    Number->Options()->SetFocusing(true);
    Table->OptionsSelection()->SetCellSelect(false);
    desktop.Click(Site(), CellPoint(3, Number));
    EXPECT_EQ(clicked, 2);
    EXPECT_FALSE(Edit());
    Table->Preview()->SetColumn(Number);
    Table->Preview()->SetVisible(true);
    desktop.Process();
    const TPoint preview = Table->Layout()->PlaceOfRow(3)->Preview.TopLeft() + TPoint{40, 5};
    EXPECT_EQ(Table->HitTestAt(preview).Item, Number);
    desktop.Click(Site(), preview);
    EXPECT_EQ(clicked, 3);
}

TEST_F(GridEditingTest, OtherControlsWaitForAValidText) {
    TSilentErrors silent;
    auto* edit = Add<TEdit>({0, 280, 100, 300});
    Name->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxTextEditProperties>());
    Name->Properties()->OnValidate = [](QObject*, TVariant& value, QString& text, bool& error) {
        error = VarToStr(value).contains('?');
        text = "No question";
    };
    desktop.Type("who?");
    const std::function<void()> ways[] = {
        [&] {
            desktop.Click(edit->Handle(), {5, 5});
        },
        [&] { desktop.Click(Site(), CellPoint(4, Number)); },
        [&] { desktop.Key(VK_DOWN); },
        [&] { desktop.Key(VK_RETURN); },
    };
    for (const auto& leave : ways) {
        leave();
        ASSERT_TRUE(Edit());
        EXPECT_TRUE(Edit()->Focused());
        EXPECT_EQ(Edit()->DisplayText(), "who?");
        EXPECT_EQ(Data().CurrentRowIndex(), 0);
        EXPECT_EQ(Text(0, Name), "Player 0");
    }
    desktop.Key(VK_ESCAPE);
    EXPECT_FALSE(Edit());
    desktop.Click(edit->Handle(), {5, 5});
    EXPECT_TRUE(edit->Focused());
}

TEST_F(GridEditingTest, TellsPlainlyThatAValueDoesNotFit) {
    Number->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxTextEditProperties>());
    desktop.Click(Site(), CellPoint(0, Number));
    desktop.Type("12x");
    QString message;
    Application().OnException = [&](QObject*, const std::exception& error) { message = error.what(); };
    desktop.Key(VK_RETURN);
    Application().OnException = nullptr;
    EXPECT_EQ(message, "Invalid input value. Use escape key to abandon changes");
    ASSERT_TRUE(Edit());
    EXPECT_EQ(Edit()->DisplayText(), "12x");
    Form.reset(); // with the value as it is
}

// Its text is another one as soon as nobody edits it.
TEST_F(GridEditingTest, KeepsAnAmountHoweverItIsLeft) {
    auto* edit = Add<TEdit>({0, 280, 100, 300});
    TcxGridColumn* money = AddColumn("Money", ValueType<TcxCurrencyValueType>());
    money->SetPropertiesClassName("TcxCurrencyEditProperties");
    Name->SetWidth(80); // all can be seen
    desktop.Process();
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"Enter", [] { desktop.Key(VK_RETURN); }},
        {"Tab", [] { desktop.Key(VK_TAB); }},
        {"cell", [&] { desktop.Click(Site(), CellPoint(4, Name)); }},
        {"header",
         [&] {
             const TPoint header = Table->Layout()->Items[0].Header.Bounds.TopLeft();
             desktop.Click(Site(), header + TPoint{8, 5});
         }},
        {"control",
         [&] {
             desktop.Click(edit->Handle(), {5, 5});
         }},
        {"code", [&] { Table->Controller().Editing().Close(/*accept*/ true); }},
    };
    for (const auto& [way, leave] : ways) {
        Data().ChangeValueAt(2, money->Index(), 1);
        desktop.Click(Site(), CellPoint(Data().RowOfRecord(2, false), money));
        desktop.Key('A', ssCtrl);
        desktop.Type("1234.5");
        leave();
        EXPECT_EQ(Data().ValueAt(2, money->Index()).ToDouble(), 1234.5) << way;
        Data().Editing().PostEditing();
    }
}

TEST_F(GridEditingTest, LeavingTheGridKeepsTheRecordOpen) {
    auto* edit = Add<TEdit>({0, 280, 100, 300});
    desktop.Type("A");
    desktop.Click(edit->Handle(), {5, 5});
    EXPECT_TRUE(edit->Focused());
    EXPECT_EQ(Text(0, Name), "A");
    EXPECT_TRUE(Data().Editing().InEditState());

    // But a new record into which nothing was put goes
    Data().Editing().PostEditing();
    Table->Site()->SetFocus();
    desktop.Key(VK_INSERT);
    EXPECT_EQ(Data().RowTotal(), 51);
    Table->OptionsData()->CancelOnExit = false;
    desktop.Click(edit->Handle(), {5, 5});
    EXPECT_EQ(Data().RowTotal(), 51);
    Table->Site()->SetFocus();
    Table->OptionsData()->CancelOnExit = true;
    desktop.Click(edit->Handle(), {5, 5});
    EXPECT_EQ(Data().RowTotal(), 50);
}

TEST_F(GridEditingTest, KeysOfTheDialogStayInTheCell) {
    auto* button = Add<TButton>({0, 270, 100, 300});
    button->SetDefault(true);
    button->Cancel = true;
    int clicks = 0;
    button->OnClick = [&](QObject*) { ++clicks; };
    desktop.Key(VK_RETURN); // opens the cell
    ASSERT_TRUE(Edit());
    desktop.Type("A");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Text(0, Name), "A");
    desktop.Type("B");
    desktop.Key(VK_ESCAPE);
    desktop.Key(VK_ESCAPE); // the record
    EXPECT_EQ(Text(0, Name), "Player 0");
    EXPECT_EQ(clicks, 0);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(clicks, 1);
    Table->OptionsData()->SetEditing(false); // nothing to open
    desktop.Key(VK_RETURN);
    EXPECT_EQ(clicks, 2);
}

TEST_F(GridEditingTest, AnEditorCanAlwaysStandOverTheFocusedCell) {
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    Table->OptionsBehavior()->ImmediateEditor = false;
    const auto expectEdited = [&](int row, const TcxCustomGridTableItem* item) {
        ASSERT_TRUE(Edit());
        EXPECT_TRUE(Edit()->Focused());
        EXPECT_EQ(Table->Controller().Editing().EditingItem(), item);
        EXPECT_EQ(Edit()->DisplayText(), Text(row, item));
    };
    desktop.Key(VK_DOWN);
    expectEdited(1, Name);
    desktop.Key(VK_DOWN);
    expectEdited(2, Name);
    Data().MoveToRow(3); // by the program
    expectEdited(3, Name);
    desktop.Click(Site(), CellPoint(4, Number));
    expectEdited(4, Number);
    desktop.Type("7");
    for (int i = 0; i < 2; ++i) // the text, then the record
        desktop.Key(VK_ESCAPE);
    expectEdited(4, Number);
    Number->SetGroupIndex(0);
    desktop.Process();
    Table->Controller().MoveFocusToRow(0);
    EXPECT_FALSE(Edit()); // no cells there
}

// Whatever the user has pressed, or the program changed, without leading to another cell.
TEST_F(GridEditingTest, AnEditorThatIsAlwaysShownComesBackWhenItWasClosed) {
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    const TcxGridHeaderPlace& place = Table->Layout()->PlaceOf(Name)->Header;
    const TPoint header = place.Bounds.TopLeft() + TPoint{20, 5};
    const TPoint filterButton = place.FilterButton.TopLeft() + TPoint{3, 3};
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"sorted by a click", [&] { desktop.Click(Site(), header); }},
        {"header clicked that sorts nothing",
         [&] {
             Name->Options()->Sorting = false;
             desktop.Click(Site(), header);
         }},
        {"filter list opened and closed",
         [&] {
             desktop.Then([] { desktop.Key(VK_ESCAPE); });
             desktop.Click(Site(), filterButton);
         }},
        {"clicked with Ctrl", [&] { desktop.Click(Site(), CellPoint(0, Number), mbLeft, ssCtrl); }},
        {"pressed, and released elsewhere",
         [&] { desktop.Drag(Site(), CellPoint(0, Number), CellPoint(3, Number)); }},
        {"record refused",
         [&] {
             Data().OnBeforePost = [](QObject*) { throw Exception("not saved"); };
             desktop.Type("N");
             desktop.Answer(1);
             desktop.Key(VK_DOWN);
             Data().OnBeforePost = nullptr;
         }},
        {"other editors", [&] { Name->SetPropertiesClassName("TcxComboBoxProperties"); }},
    };
    for (const auto& [name, change] : changes) {
        Table->Controller().PutFocusedItem(Name);
        Table->Controller().MoveFocusToRow(1);
        Table->Controller().MoveFocusToRow(0);
        ASSERT_TRUE(Edit()) << name;
        change();
        desktop.Process();
        EXPECT_EQ(Data().CurrentRowIndex(), 0);
        EXPECT_TRUE(Edit() && Edit()->Focused()) << name;
    }
}

// Also when it writes something, or the user clicks the cell.
TEST_F(GridEditingTest, AHandlerThatRefusesAnEditorIsAskedOnce) {
    Table->OptionsBehavior()->AlwaysShowEditor = true;
    int asked = 0;
    Table->OnEditing = [&](TcxCustomGridTableView*, TcxCustomGridTableItem*, bool& allow) {
        allow = false;
        if (++asked < 9)
            Data().ChangeValueAt(1, Number->Index(), asked);
    };
    Table->Controller().MoveFocusToRow(1);
    for (int i = 0; i < 9; ++i)
        desktop.Process();
    EXPECT_EQ(asked, 1);
    desktop.Click(Site(), CellPoint(1, Name));
    EXPECT_EQ(asked, 2);
}

TEST_F(GridEditingTest, TheEditorFollowsItsCell) {
    desktop.Click(Site(), CellPoint(2, Name));
    const int top = Edit()->Top();
    desktop.Wheel(Site(), {200, 200}, -WheelNotch);
    EXPECT_GT(Edit()->Left(), 10000); // out of sight
    desktop.Type("x");
    desktop.Wheel(Site(), {200, 200}, WheelNotch);
    EXPECT_EQ(Edit()->Top(), top);
    EXPECT_TRUE(Edit()->DisplayText().contains('x'));
    Name->SetWidth(60);
    desktop.Process();
    EXPECT_LT(Edit()->Width(), 60);
}

// The user may have scrolled it away.
TEST_F(GridEditingTest, ShowsTheRecordThatKeysAreAbout) {
    auto& controller = Table->Controller();
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"letter", [] { desktop.Type("N"); }},
        {"F2", [] { desktop.Key(VK_F2); }},
        {"in the editor",
         [&] {
             desktop.Key(VK_F2);
             controller.StoreTopRecordIndex(30);
             desktop.Type("N");
         }},
        {"Delete", [&] {
             desktop.Answer(IDCANCEL, [&] { EXPECT_EQ(controller.TopRecordIndex(), 0); });
             desktop.Key(VK_DELETE);
         }}};
    for (const auto& [name, way] : ways) {
        controller.StoreTopRecordIndex(30);
        way();
        EXPECT_EQ(controller.TopRecordIndex(), 0) << name;
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
    }
}

TEST_F(GridEditingTest, TheWheelStepsOnlyWhatIsBeingEdited) {
    for (const char* kind : {"TcxSpinEditProperties", "TcxTimeEditProperties", "TcxComboBoxProperties"}) {
        SCOPED_TRACE(kind);
        Number->SetPropertiesClassName(kind);
        if (auto* list = qobject_cast<TcxComboBoxProperties*>(Number->Properties())) {
            list->Items()->AddStrings({"1", "2", "3"});
            list->ImmediateDropDown = false;
        }
        Table->Controller().StoreTopRecordIndex(0);
        desktop.Click(Site(), CellPoint(8, Number));
        const QString text = Edit()->DisplayText();
        const auto turn = [&](int delta) { desktop.Wheel(Site(), CellPoint(8, Number), delta); };
        turn(-WheelNotch);
        EXPECT_GT(Table->Controller().TopRecordIndex(), 0);
        EXPECT_EQ(Edit()->DisplayText(), text);
        turn(WheelNotch);
        desktop.Key('A', ssCtrl);
        desktop.Type("1");
        const QString typed = Edit()->DisplayText();
        turn(-WheelNotch);
        EXPECT_EQ(Table->Controller().TopRecordIndex(), 0);
        EXPECT_NE(Edit()->DisplayText(), typed);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
    }
}

// Sorted by the column that is edited, the record moves when it is posted.
TEST_F(GridEditingTest, FollowsARecordThatIsSortedAnew) {
    Name->SetSortOrder(soAscending);
    desktop.Process();
    Table->Controller().MoveFocusToRow(0);
    const int record = Data().CurrentRecordIndex();
    desktop.Type("Zoe");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Data().CurrentRowIndex(), 0);
    desktop.Click(Site(), CellPoint(3, Name));
    const QString text = Edit()->DisplayText();
    EXPECT_EQ(Data().RowOfRecord(record, false), 49);
    EXPECT_EQ(Text(Data().CurrentRecordIndex(), Name), text);
    EXPECT_TRUE(Table->Layout()->PlaceOfRow(Data().CurrentRowIndex()));
}

TEST_F(GridEditingTest, AClickOnAHeaderSavesTheRecordAndSortsItToo) {
    desktop.Type("Zoe");
    desktop.Key(VK_RETURN);
    desktop.Click(Site(), Table->Layout()->Items[Name->Index()].Header.Bounds.TopLeft() + TPoint{8, 5});
    EXPECT_FALSE(Data().Editing().InEditState());
    EXPECT_EQ(Data().RowOfRecord(0, false), 49);
}

TEST_F(GridEditingTest, FollowsARecordIntoANewGroup) {
    Name->SetGroupIndex(0);
    Table->ViewData().UnfoldAll();
    desktop.Process();
    Table->Controller().MoveFocusToRow(1);
    Table->Controller().PutFocusedItem(Name);
    const int record = Data().CurrentRecordIndex();
    desktop.Type("Zoe");
    desktop.Key(VK_RETURN);
    Table->Navigator().DoAction(nbPost);
    desktop.Process();
    EXPECT_EQ(Data().CurrentRecordIndex(), record);
    EXPECT_EQ(Data().CurrentRowIndex(), Data().RowTotal() - 1);
    EXPECT_TRUE(Table->Layout()->PlaceOfRow(Data().CurrentRowIndex()));
}

TEST_F(GridEditingTest, TakesBackWhatIsBeingTypedWhenTheProgramCancels) {
    const QString before = Text(0, Name);
    desktop.Type("Ann");
    Data().Editing().CancelEditing();
    EXPECT_EQ(Edit()->EditValue(), TVariant(before));
    desktop.Type("Bea");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Text(0, Name), "Bea");
}

// Also where the record gets another row then.
TEST_F(GridEditingTest, GoesOnWithWhatIsTypedWhenTheProgramSavesOrDeletesMeanwhile) {
    const std::function<void()> deeds[] = {
        [&] { Data().Editing().PostEditing(); },
        [&] { Data().RemoveRecord(0); },
    };
    for (const bool sorted : {false, true})
        for (const auto& deed : deeds)
            for (const bool inHandler : {false, true}) {
                Name->SetSortOrder(sorted ? soAscending : soNone);
                Table->Controller().MoveFocusToRow(8);
                const TVariant number = Data().ValueAt(Data().CurrentRecordIndex(), Number->Index());
                if (inHandler)
                    Table->OnEditChanged = [&](TcxCustomGridTableView*, TcxCustomGridTableItem*) {
                        Table->OnEditChanged = {};
                        deed();
                    };
                desktop.Type("A");
                if (!inHandler)
                    deed();
                desktop.Type("nn");
                desktop.Key(VK_DOWN);
                int record = 0;
                while (Data().ValueAt(record, Number->Index()) != number)
                    ++record;
                EXPECT_EQ(Text(record, Name), "Ann");
            }
}

// Its record is known by a number that others have, too, or haven't.
TEST_F(GridEditingTest, GoesOnWithWhatIsTypedWhateverHappensInAnotherTable) {
    const QPointer<TcxGridTableView> first = Table;
    Grid->SetBounds(0, 0, 400, 150);
    MakeGrid();
    Grid->SetBounds(0, 150, 400, 150);
    Fill(1);
    desktop.Process();
    for (const bool goes : {false, true}) {
        first->Controller().MoveFocusToRow(40);
        desktop.Type("An");
        first->DataController()->MoveToRow(5);
        Data().MoveToRow(0);
        if (goes)
            Data().RemoveRecord(0);
        first->DataController()->MoveToRow(40);
        desktop.Type("n");
        desktop.Key(VK_DOWN);
        EXPECT_EQ(first->DataController()->DisplayTextAt(40, 0), "Ann") << goes;
    }
}

TEST_F(GridEditingTest, GoesOnWithWhatIsTypedWhenOthersThatWereSelectedAreDeleted) {
    Table->OptionsSelection()->SetMultiSelect(true);
    desktop.Key(VK_SPACE, ssCtrl);
    desktop.Key(VK_DOWN, ssCtrl);
    desktop.Type("An");
    desktop.Answer(IDOK);
    desktop.Key(VK_DELETE, ssCtrl);
    desktop.Type("n");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Text(0, Name) + Text(1, Name), "AnnPlayer 2");
}

// Its record goes where the cell is only chosen.
TEST_F(GridEditingTest, DeletesAWordOfTheTextInWhichTheCaretStands) {
    const int count = Data().StoredRecordCount();
    Data().ChangeValueAt(0, Name->Index(), "Ann Berg");
    desktop.Click(Site(), CellPoint(0, Name));
    desktop.Key(VK_HOME);
    desktop.Key(VK_DELETE, ssCtrl);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Text(0, Name), "Berg");
    EXPECT_EQ(Data().StoredRecordCount(), count);
    desktop.Click(Site(), CellPoint(0, Name));
    desktop.Answer(IDOK);
    desktop.Key(VK_DELETE, ssCtrl);
    EXPECT_EQ(Data().StoredRecordCount(), count - 1);
    Number->SetPropertiesClassName("TcxCheckBoxProperties");
    desktop.Click(Site(), CellPoint(0, Number));
    desktop.Answer(IDOK);
    desktop.Key(VK_DELETE, ssCtrl);
    EXPECT_EQ(Data().StoredRecordCount(), count - 2);
}

TEST_F(GridEditingTest, ClearsACellByTheKeyThatDeletesRecordsElsewhere) {
    const int count = Data().StoredRecordCount();
    Name->SetPropertiesClassName("TcxTextEditProperties");
    Name->Properties()->ClearKey = {VK_DELETE, ssCtrl};
    desktop.Click(Site(), CellPoint(0, Name));
    desktop.Key(VK_DELETE, ssCtrl);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Text(0, Name), "");
    EXPECT_EQ(Data().StoredRecordCount(), count);
}

// The record that he types into stands elsewhere then.
TEST_F(GridEditingTest, GoesOnWithANewRecordThatTheProgramSavesMeanwhile) {
    Table->OptionsView()->SetNewItemRow(true);
    desktop.Process();
    desktop.Click(Site(), CellPoint(TcxCustomGridRecord::NewItemRow, Name));
    const int count = Data().StoredRecordCount();
    desktop.Type("A");
    Data().Editing().PostEditing();
    desktop.Type("nn");
    desktop.Key(VK_DOWN);
    ASSERT_EQ(Data().StoredRecordCount(), count + 1);
    EXPECT_EQ(Text(count, Name), "Ann");
}

TEST_F(GridEditingTest, TheEditorOfTheRowForNewRecordsDoesntStayOverAGroup) {
    Number->SetGroupIndex(0);
    Table->OptionsView()->SetNewItemRow(true);
    desktop.Process();
    desktop.Click(Site(), CellPoint(TcxCustomGridRecord::NewItemRow, Name));
    ASSERT_TRUE(Edit());
    Data().MoveToRow(0);
    EXPECT_FALSE(Edit());
}

// A dialog that was cancelled before says nothing of the next time.
TEST_F(GridEditingTest, AFormThatWasADialogKeepsWhatWasTyped) {
    Form->Hide();
    desktop.Then([&] { desktop.CloseWindow(Form->Handle()); });
    EXPECT_EQ(Form->ShowModal(), mrCancel);
    Form->Show();
    Table->Site()->SetFocus();
    desktop.Type("New");
    Form->Close();
    EXPECT_EQ(Text(0, Name), "New");
    EXPECT_FALSE(Data().Editing().InEditState());
}

TEST_F(GridEditingTest, ADialogStaysOpenWithARecordThatCannotBeSaved) {
    const QPointer<TcxGridTableView> first = Table;
    auto* ok = Add<TButton>({0, 0, 50, 20});
    ok->ModalResult = mrOk;
    Grid->SetBounds(0, 20, 400, 130);
    Data().OnBeforePost = [](QObject*) { throw Exception("not saved"); };
    MakeGrid();
    Grid->SetBounds(0, 150, 400, 130);
    Fill(5);
    Form->Hide();
    desktop.Answer(mrOk);
    for (TcxGridTableView* table : {first.data(), Table.data()})
        desktop.Then([table] {
            table->Site()->SetFocus();
            table->Controller().MoveFocusToRow(0);
            desktop.Type("New");
        });
    desktop.Then([&] { desktop.Click(ok->Handle(), {5, 5}); });
    desktop.Then([&] {
        EXPECT_EQ(desktop.MessageBoxes.size(), 1);
        EXPECT_TRUE(Form->Visible());
        EXPECT_TRUE(first->DataController()->Editing().InEditState());
        first->DataController()->OnBeforePost = nullptr;
        desktop.Click(ok->Handle(), {5, 5});
    });
    EXPECT_EQ(Form->ShowModal(), mrOk);
    for (TcxGridTableView* table : {first.data(), Table.data()}) {
        EXPECT_EQ(table->DataController()->DisplayTextAt(0, 0), "New");
        EXPECT_FALSE(table->DataController()->Editing().InEditState());
    }
}

// Who has gone on to another page sees what is wrong, and can take it back by the keys.
TEST_F(GridEditingTest, LeadsToTheRecordThatKeepsTheFormOpen) {
    auto* pages = Add<TPageControl>({0, 0, 400, 300});
    for (int i = 0; i < 2; ++i)
        New<TTabSheet>(Form.get())->SetPageControl(pages);
    auto* other = Add<TEdit>({0, 0, 100, 20});
    other->SetParent(pages->Pages(1));
    Grid->SetParent(pages->Pages(0));
    desktop.Process();
    desktop.Click(Site(), CellPoint(1, Name));
    desktop.Type("New");
    pages->SetActivePageIndex(1);
    other->SetFocus();
    Data().OnBeforePost = [](QObject*) { throw Exception("not saved"); };
    desktop.Answer(IDOK);
    desktop.CloseWindow(Form->Handle());
    EXPECT_EQ(desktop.MessageBoxes.size(), 1);
    EXPECT_TRUE(Form->Visible());
    EXPECT_EQ(pages->ActivePageIndex(), 0);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Text(1, Name), "Player 1");
    desktop.CloseWindow(Form->Handle());
    EXPECT_FALSE(Form->Visible());
}

TEST_F(GridEditingTest, DropsDownWhatTheRecordChoosesFrom) {
    const auto list = NewOwned<TcxComboBoxProperties>(nullptr);
    list->Items()->Add("Zoe");
    Name->SetOnGetProperties([&](TcxCustomGridTableItem*, const TcxCustomGridRecord& record,
                                 TcxCustomEditProperties*& properties) {
        if (record.RowIndex() == 1)
            properties = list.get();
    });
    desktop.Key(VK_DOWN, ssAlt);
    EXPECT_FALSE(Edit());
    Table->Controller().MoveFocusToRow(1);
    desktop.Key(VK_DOWN, ssAlt);
    EXPECT_TRUE(Edit() && Edit()->PopupShown());
    Table->Controller().PutFocusedItem(nullptr);
    desktop.Key(VK_DOWN, ssAlt);
    EXPECT_FALSE(Edit());
}

// Also when other settings of the column change, until its windows can't be sized any more.
TEST_F(GridEditingTest, AWindowKeepsTheSizeThatTheUserGaveIt) {
    Name->SetPropertiesClassName("TcxComboBoxProperties");
    auto& list = *static_cast<TcxComboBoxProperties*>(Name->Properties());
    list.Items()->AddStrings({"Zoe", "Al"});
    list.SetPopupSizeable(true);
    const auto width = [&](int row, int drag = 0) {
        Table->Controller().MoveFocusToRow(row);
        desktop.Key(VK_DOWN, ssAlt);
        desktop.Process();
        auto& window = *static_cast<TcxComboBox*>(Edit())->PopupWindow();
        const TPoint grip{window.Width() - 5, window.Height() - 5};
        if (drag > 0)
            desktop.Drag(window.Handle(), grip, grip + TPoint{drag, 0});
        const int seen = window.Width();
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
        return seen;
    };
    const int usual = width(0);
    EXPECT_EQ(width(0, 60), usual + 60);
    list.Items()->Add("Bo");
    EXPECT_EQ(width(1), usual + 60);
    list.SetPopupSizeable(false);
    EXPECT_EQ(width(1), usual);
}

TEST_F(GridEditingTest, OpensTheEditorThatAHandlerHasJustChosen) {
    const char* kind = "TcxSpinEditProperties";
    Name->SetOnGetProperties([&](TcxCustomGridTableItem*, const TcxCustomGridRecord&,
                                 TcxCustomEditProperties*&) { Name->SetPropertiesClassName(kind); });
    desktop.Process();
    kind = "TcxComboBoxProperties";
    desktop.Type("a");
    EXPECT_TRUE(qobject_cast<TcxComboBox*>(Edit()));
}

TEST_F(GridEditingTest, WhatIsFreedDiscardsItsText) {
    const struct {
        const char* Name;
        TDo Free;
    } ways[] = {{"grid", [&] { Free(Grid.data()); }},
                {"level", [&] { Free(Table->Level()); }},
                {"view", [&] { Free(Table.data()); }},
                {"column", [&] { Free(Number.data()); }},
                {"form", [&] { Form.reset(); }}};
    Free(Grid.data());
    for (const auto& way : ways) {
        SCOPED_TRACE(way.Name);
        MakeGrid();
        Fill(5);
        Number->SetPropertiesClassName("TcxSpinEditProperties");
        desktop.Process();
        Table->Site()->SetFocus();
        Table->Controller().MoveFocusToRow(0);
        Table->Controller().PutFocusedItem(Number);
        desktop.Type("-");
        ASSERT_TRUE(Edit());
        int told = 0;
        Table->OnEditValueChanged = [&](auto...) { ++told; };
        EXPECT_NO_THROW(way.Free());
        EXPECT_EQ(told, 0);
        if (Form)
            Free(Grid.data());
    }
}

TEST_F(GridEditingTest, ASharedEditorGoesWhateverIsTypedThere) {
    const QPointer<TcxEditRepository> shared = New<TcxEditRepository>(nullptr);
    Number->SetRepositoryItem(
        shared->CreateItem(ClassOf<TcxEditRepositoryItem>::Of<TcxEditRepositoryTextItem>()));
    desktop.Click(Site(), CellPoint(0, Number));
    desktop.Type("12x");
    ASSERT_TRUE(Edit());
    desktop.Answer(IDOK);
    Free(shared);
    EXPECT_FALSE(shared);
    EXPECT_FALSE(Number->RepositoryItem());
    EXPECT_FALSE(Edit());
    EXPECT_EQ(desktop.MessageBoxes.size(), 1);
}

// What is typed in it is saved before it takes the settings of the other.
TEST_F(GridEditingTest, OutlivesAViewThatGoesWhileItIsCopied) {
    const QPointer<TcxGridTableView> other = New<TcxGridTableView>(Form.get());
    other->SetParentComponent(Grid);
    Table->OnEditValueChanged = [&](auto...) { Free(other); };
    desktop.Type("N");
    Table->Assign(other);
    EXPECT_TRUE(!other || other->IsBeingFreed());
    Table->OnEditValueChanged = nullptr;
}

TEST_F(GridEditingTest, LosesAColumnWhoseValueItIsTaking) {
    Name->DataBinding()->AddFilterCriterion(nullptr, focLike, "%a%", {}, true);
    Data().Filter()->SetActive(true);
    desktop.Click(Site(), CellPoint(0, Name));
    desktop.Type("ab");
    ASSERT_TRUE(Edit());
    Table->OnEditValueChanged = [&](auto...) {
        Data().Editing().CancelEditing();
        Free(std::exchange(Name, nullptr));
    };
    Form->Close();
    EXPECT_FALSE(Name);
    EXPECT_FALSE(Edit());
}

TEST_F(GridEditingTest, AFormClosesWithANewRecordIntoWhichNothingWasPut) {
    Name->SetPropertiesClassName("TcxTextEditProperties");
    Name->Properties()->OnValidate = [](QObject*, TVariant&, QString&, bool& error) { error = true; };
    const int count = Data().StoredRecordCount();
    desktop.Key(VK_INSERT);
    desktop.Key(VK_F2);
    ASSERT_TRUE(Edit());
    desktop.CloseWindow(Form->Handle());
    EXPECT_FALSE(Form->Visible());
    EXPECT_EQ(Data().StoredRecordCount(), count);
}

TEST_F(GridEditingTest, AClosedFormKeepsWhatWasTyped) {
    desktop.Type("New");
    Form->Close();
    EXPECT_EQ(Text(0, Name), "New");
}

TEST_F(GridEditingTest, AnEditorHasTheColorsOfItsCell) {
    auto* style = New<TcxStyle>(Form.get());
    style->SetColor(clBlack);
    style->SetTextColor(clWhite);
    Name->Styles()->SetContent(style);
    for (const char* editor :
         {"TcxTextEditProperties", "TcxMemoProperties", "TcxSpinEditProperties", "TcxComboBoxProperties",
          "TcxBlobEditProperties", "TcxImageComboBoxProperties", "TcxRadioGroupProperties"}) {
        SCOPED_TRACE(editor);
        Name->SetPropertiesClassName(editor);
        desktop.Key(VK_F2);
        ASSERT_TRUE(Edit());
        EXPECT_EQ(Edit()->EditViewInfo().FillColor, clBlack);
        EXPECT_EQ(Edit()->EditViewInfo().TextColor, clWhite);
        EXPECT_EQ(Edit()->InnerOrSelf()->CurrentFont().Color(), clWhite);
        desktop.Key(VK_ESCAPE);
    }
}

// Its row goes on looking like that of the table that has the keys.
TEST_F(GridEditingTest, AWindowThatDropsDownBelongsToTheTable) {
    for (const char* editor : {"TcxCalcEditProperties", "TcxDateEditProperties", "TcxComboBoxProperties"}) {
        SCOPED_TRACE(editor);
        Number->SetPropertiesClassName(editor);
        desktop.Click(Site(), CellPoint(2, Number));
        const TPoint beside = CellPoint(2, Name);
        const QColor before = desktop.Pixel(Site(), beside);
        desktop.Key(VK_F4);
        ExpectRightPicture();
        EXPECT_EQ(desktop.Pixel(Site(), beside), before);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
    }
}

TEST_F(GridEditingTest, KeysThatChangeAValueStayInItsCell) {
    for (const char* editor : {"TcxTrackBarProperties", "TcxSpinEditProperties"}) {
        SCOPED_TRACE(editor);
        Number->SetPropertiesClassName(editor);
        Data().ChangeValueAt(2, Number->Index(), 4);
        Table->Controller().MoveFocusToRow(2);
        Table->Controller().PutFocusedItem(Number);
        desktop.Key(VK_F2);
        for (const int key : {VK_UP, VK_UP, VK_DOWN})
            desktop.Key(key);
        EXPECT_EQ(Data().CurrentRowIndex(), 2);
        desktop.Key(VK_RETURN);
        EXPECT_NE(Text(2, Number), "4");
    }
}

// So that the navigator can save it.
TEST_F(GridEditingTest, ShowsAtOnceThatANewRecordIsBegun) {
    Table->OptionsView()->SetNewItemRow(true);
    Table->OptionsView()->SetNavigator(true);
    desktop.Process();
    desktop.Click(Site(), CellPoint(TcxCustomGridRecord::NewItemRow, Name));
    desktop.Key(VK_ESCAPE);
    desktop.Key(VK_INSERT);
    EXPECT_EQ(Data().Editing().EditStateFlags(), esInserting);
    ExpectRightPicture();
}
