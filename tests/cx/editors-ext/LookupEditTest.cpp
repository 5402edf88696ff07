#include "../core/ControlFixture.h"
#include "Handlers.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxLookupEdit.h"
#include "cxValueTypes.h"
#include "cxVariants.h"

namespace {

// The records are towns and countries; two towns are called alike. A value is a record's index.
class LookupEditTest : public ControlTest {
protected:
    LookupEditTest() {
        InitEditors();
        InitExtendedEditors();
        Other = Add<TcxTextEdit>({10, 250, 130, 275});
        AddEdit();
        Form->Show();
    }
    ~LookupEditTest() override {
        Form.reset();
        DoneExtendedEditors();
        DoneEditors();
    }

    void AddEdit() {
        Edit = Add<TcxCustomLookupEdit>({10, 10, 210, 35});
        FillList(*Edit->CurrentLookupProperties());
    }
    static void FillList(TcxCustomLookupEditProperties& properties) {
        TcxCustomLookupGrid& list = *properties.ListGrid();
        list.Columns()->Add()->SetValueTypeClass(ValueType<TcxStringValueType>());
        list.Columns()->Add()->SetValueTypeClass(ValueType<TcxStringValueType>());
        TcxCustomDataController& data = *list.DataController();
        const char* towns[] = {"Rome", "Oslo", "Riga", "Bonn", "Rome", "Lodz"};
        const char* lands[] = {"Italy", "Norway", "Latvia", "Germany", "Georgia", "Poland"};
        data.BeginUpdate();
        data.ChangeStoredRecordCount(6);
        for (int i = 0; i < 6; ++i) {
            data.ChangeValueAt(i, 0, towns[i]);
            data.ChangeValueAt(i, 1, lands[i]);
        }
        data.EndUpdate();
    }
    TcxCustomLookupEditProperties& Properties() const { return *Edit->CurrentLookupProperties(); }
    TcxCustomLookupGrid& List() const { return *Properties().ListGrid(); }
    TcxCustomDataController& Data() const { return Properties().ListDataController(); }
    void ClickRow(int row) {
        desktop.Click(List().Handle(), List().Layout().CellRect(row, 0).TopLeft() + TPoint{3, 3});
    }

    QPointer<TcxCustomLookupEdit> Edit;
    TcxTextEdit* Other = nullptr;
};

TEST_F(LookupEditTest, ShowsTheTextOfItsKey) {
    Edit->SetEditValue(1);
    EXPECT_EQ(Edit->Text(), "Oslo");
    Properties().SetListFieldIndex(1);
    EXPECT_EQ(Edit->Text(), "Norway");
    Properties().SetListFieldIndex(5);
    EXPECT_EQ(Properties().ListFieldIndex(), 1);
    Data().ChangeValueAt(1, 1, "Norge"); // by somebody else
    EXPECT_EQ(Edit->Text(), "Norge");
    Edit->SetEditValue(17);
    EXPECT_EQ(Edit->Text(), "");
    Edit->SetText("Poland");
    EXPECT_EQ(VarToStr(Edit->EditValue()), "5");
    Edit->SetText("Peru"); // isn't there
    EXPECT_EQ(VarToStr(Edit->EditValue()), "5");
    Edit->SetText("");
    EXPECT_TRUE(VarIsNull(Edit->EditValue()));
}

TEST_F(LookupEditTest, TypingFindsRecords) {
    Edit->SetFocus();
    desktop.Type("r");
    EXPECT_EQ(Edit->Text(), "Rome");
    EXPECT_TRUE(Edit->PopupShown());
    EXPECT_EQ(List().Height(), List().HeightForRows(6));
    desktop.Type("i");
    EXPECT_EQ(Edit->Text(), "Riga");
    EXPECT_EQ(List().RowCount(), 1);
    EXPECT_EQ(List().Height(), List().HeightForRows(1));
    desktop.Type("x"); // none begins so
    EXPECT_EQ(Edit->Text(), "Riga");
    EXPECT_EQ(List().RowCount(), 1);
    desktop.Key(VK_BACK);
    EXPECT_EQ(List().RowCount(), 1);
    desktop.Key(VK_BACK);
    EXPECT_EQ(List().RowCount(), 3);
    desktop.Type("i");
    desktop.Key(VK_RETURN);
    EXPECT_FALSE(Edit->PopupShown());
    Other->SetFocus();
    EXPECT_EQ(VarToStr(Edit->EditValue()), "2");
    EXPECT_EQ(List().RowCount(), 6);
}

// Oslo begins with a letter of his name.
TEST_F(LookupEditTest, AWordThatNoRecordHasFindsNone) {
    for (const auto style : {lsEditFixedList, lsFixedList}) {
        Properties().SetDropDownListStyle(style);
        Edit->SetEditValue(3);
        Edit->SetFocus();
        desktop.Type("Thomas");
        Other->SetFocus();
        EXPECT_EQ(Edit->EditValue(), TVariant(3)) << style;
    }
}

// Any text can be typed, but only a record's is a value.
TEST_F(LookupEditTest, FreeTextIsNoValue) {
    Properties().SetDropDownListStyle(lsEditList);
    Edit->SetEditValue(3);
    Edit->SetFocus();
    desktop.Type("Rio");
    EXPECT_EQ(Edit->Text(), "Rio");
    EXPECT_EQ(List().RowCount(), 0);
    Edit->TakeTypedValue(); // as the program does at times
    EXPECT_EQ(Edit->Text(), "Rio");
    EXPECT_EQ(desktop.Beeps, 0);
    Other->SetFocus();
    EXPECT_EQ(desktop.Beeps, 1);
    EXPECT_EQ(Edit->EditValue(), TVariant(3));
    EXPECT_EQ(Edit->Text(), "Bonn");
    EXPECT_EQ(desktop.Beeps, 1);
    Properties().OnValidate = [](QObject*, TVariant& text, QString&, bool&) { text = "Oslo"; };
    Edit->SetFocus();
    desktop.Type("the capital");
    Other->SetFocus();
    EXPECT_EQ(Edit->EditValue(), TVariant(1));
    EXPECT_EQ(desktop.Beeps, 1);
}

// The program shows the next record, which has the same value.
TEST_F(LookupEditTest, UndoesNothingThatWasTypedForAnotherRecord) {
    Properties().SetDropDownListStyle(lsEditFixedList);
    Edit->SetEditValue(3);
    Edit->SetFocus();
    desktop.Type("o");
    Other->SetFocus();
    Edit->SetEditValue(Edit->EditValue());
    Edit->SetFocus();
    const QString shown = Edit->Text();
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Edit->Text(), shown);
}

// And not to the other Rome, also when the change was saved meanwhile.
TEST_F(LookupEditTest, ReturnsToItsRecordWhenAChangeIsUndone) {
    desktop.ClipboardContent.Text = "Oslo";
    const std::function<void()> changes[] = {[] { desktop.Type("o"); }, [] { desktop.Key('V', ssCtrl); }};
    const std::function<void()> saves[] = {[] { desktop.Key(VK_RETURN); },
                                           [this] {
                                               Other->SetFocus();
                                               Edit->SetFocus();
                                           }};
    for (const bool immediatePost : {false, true})
        for (const auto& change : changes)
            for (const auto& save : saves) {
                Properties().ImmediatePost = immediatePost;
                Edit->SetEditValue(0);
                Edit->SetFocus();
                desktop.Key(VK_F4);
                ClickRow(4);
                change();
                save();
                EXPECT_EQ(Edit->EditValue(), TVariant(1));
                desktop.Key('Z', ssCtrl);
                Other->SetFocus();
                EXPECT_EQ(Edit->EditValue(), TVariant(4));
            }
    Edit->SetEditValue(4);
    Edit->SetFocus();
    desktop.Key(VK_F4);
    desktop.MoveTo(List().Handle(), List().Layout().CellRect(3, 0).TopLeft() + TPoint{3, 3});
    desktop.Key(VK_RETURN); // chooses Bonn
    Other->SetFocus();
    Edit->SetFocus();
    desktop.Key('Z', ssCtrl);
    Other->SetFocus();
    EXPECT_EQ(Edit->EditValue(), TVariant(4));
}

TEST_F(LookupEditTest, HandlersMaySetAnotherOfTheSameNameWhenAChangeIsUndone) {
    const auto preferFirst = [this](auto&&...) {
        if (Edit->Text() == "Rome")
            Edit->SetEditValue(0);
    };
    const std::function<void()> events[] = {[&] { Edit->OnClick = preferFirst; },
                                            [&] { Properties().OnChange = preferFirst; }};
    Properties().ImmediatePost = true;
    for (const auto& listen : events)
        for (const bool undoes : {false, true}) {
            Edit->OnClick = nullptr;
            Properties().OnChange = nullptr;
            Edit->SetEditValue(4);
            Edit->SetFocus();
            desktop.Type("o");
            if (undoes)
                desktop.Key(VK_RETURN);
            listen();
            undoes ? desktop.Key('Z', ssCtrl) : desktop.Key(VK_BACK);
            EXPECT_EQ(Edit->EditValue(), TVariant(0)) << undoes;
            Other->SetFocus();
            EXPECT_EQ(Edit->EditValue(), TVariant(0)) << undoes;
        }
}

TEST_F(LookupEditTest, KeysStepThroughTheRecords) {
    Edit->SetFocus();
    struct TCase {
        int Key;
        TShiftState Shift;
        const char* Value;
    };
    for (const bool open : {false, true}) {
        Edit->SetEditValue(TVariant::Null());
        if (open)
            desktop.Key(VK_F4);
        EXPECT_EQ(Edit->PopupShown(), open);
        for (const TCase& test : {TCase{VK_DOWN, {}, "0"},
                                  {VK_DOWN, {}, "1"},
                                  {VK_UP, {}, "0"},
                                  {VK_UP, {}, "0"},
                                  {VK_NEXT, {}, "5"},
                                  {VK_DOWN, {}, "5"},
                                  {VK_HOME, ssCtrl, "0"},
                                  {VK_END, ssCtrl, "5"},
                                  {VK_HOME, {}, "5"},
                                  {VK_UP, {}, "4"}}) {
            SCOPED_TRACE(test.Key);
            desktop.Key(test.Key, test.Shift);
            EXPECT_EQ(VarToStr(Edit->EditValue()), test.Value);
        }
    }
    desktop.Key(VK_RETURN);
    Other->SetFocus();
    EXPECT_EQ(VarToStr(Edit->EditValue()), "4"); // not the first of those who are called so

    Properties().SetDropDownListStyle(lsFixedList); // without a caret that Home could move
    Edit->SetFocus();
    for (const auto& [key, value] : {std::pair(VK_HOME, "0"), {VK_END, "5"}}) {
        desktop.Key(key);
        EXPECT_EQ(VarToStr(Edit->EditValue()), value);
    }
}

TEST_F(LookupEditTest, KeysChooseNoRecordWhereTheUserMayNot) {
    Edit->SetEditValue(1);
    Edit->SetFocus();
    Edit->OnEditing = [](QObject*, bool& allowed) { allowed = false; };
    for (const int key : {VK_F4, VK_DOWN, VK_DOWN, VK_RETURN, VK_DOWN}) {
        desktop.Key(key);
        EXPECT_EQ(Edit->Text(), "Oslo");
        EXPECT_FALSE(Edit->Modified());
    }
    Other->SetFocus();
    EXPECT_EQ(Edit->EditValue(), TVariant(1));
}

TEST_F(LookupEditTest, MouseChoosesRecords) {
    Edit->SetEditValue(3);
    for (const bool accept : {false, true}) {
        desktop.Click(Edit->Handle(), {190, 10});
        ASSERT_TRUE(Edit->PopupShown());
        EXPECT_EQ(List().FocusedRowIndex(), 3);
        desktop.MoveTo(List().Handle(), List().Layout().CellRect(4, 0).TopLeft() + TPoint{3, 3});
        EXPECT_EQ(List().FocusedRowIndex(), 4);
        EXPECT_EQ(Edit->Text(), "Bonn");
        if (accept)
            ClickRow(4);
        else
            desktop.Key(VK_ESCAPE);
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(VarToStr(Edit->EditValue()), accept ? "4" : "3");
    }
    Other->SetFocus();
    EXPECT_EQ(VarToStr(Edit->EditValue()), "4");
    desktop.Key(VK_ESCAPE);
    Edit->SetFocus();
    desktop.Key(VK_UP);
    desktop.Key(VK_ESCAPE); // takes it back
    EXPECT_EQ(VarToStr(Edit->EditValue()), "4");

    // Or without letting go between the button and the row, across the headers
    desktop.Press(Edit->Handle(), {190, 10});
    desktop.MoveTo(List().Handle(), {5, 5});
    const TPoint town = List().Layout().CellRect(2, 0).TopLeft() + TPoint{3, 3};
    desktop.MoveTo(List().Handle(), town);
    desktop.Release(List().Handle(), town);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(VarToStr(Edit->EditValue()), "2");
}

// A height that was set comes back after the list was shorter for a while.
TEST_F(LookupEditTest, FiltersKeepTheHeightThatWasSet) {
    Properties().SetPopupHeight(90);
    Edit->SetFocus();
    desktop.Key(VK_F4);
    EXPECT_EQ(Edit->PopupWindow()->Height(), 90);
    for (const auto& [letter, rows] : {std::pair{"r", 3}, {"o", 2}}) {
        desktop.Type(letter);
        EXPECT_EQ(List().RowCount(), rows);
        EXPECT_EQ(List().Height(), List().HeightForRows(rows));
    }
    desktop.Key(VK_RETURN);
    desktop.Key(VK_F4);
    EXPECT_EQ(Edit->PopupWindow()->Height(), 90);
}

TEST_F(LookupEditTest, EditsShareAList) {
    TcxEditRepository* repository = New<TcxEditRepository>(Form.get());
    struct TItem : TcxEditRepositoryItem {
        ClassOf<TcxCustomEditProperties> ItemPropertiesClass() const override {
            return ClassOf<TcxCustomEditProperties>::Of<TcxCustomLookupEditProperties>();
        }
    };
    auto* item = New<TItem>(repository);
    FillList(static_cast<TcxCustomLookupEditProperties&>(*item->Properties()));
    auto* second = Add<TcxCustomLookupEdit>({10, 50, 210, 75});
    Edit->SetRepositoryItem(item);
    second->SetRepositoryItem(item);
    const auto choose = [&](TcxCustomLookupEdit* edit, int row) {
        desktop.Click(edit->Handle(), {190, 10});
        ASSERT_TRUE(edit->PopupShown());
        desktop.Click(List().Handle(), List().Layout().CellRect(row, 0).TopLeft() + TPoint{3, 3});
        EXPECT_EQ(VarToStr(edit->EditValue()), QString::number(row));
    };
    choose(Edit, 1);
    choose(second, 2);
    choose(Edit, 3);
    desktop.Click(second->Handle(), {190, 10});
    Free(second); // with the list in its window
    choose(Edit, 4);
    desktop.Click(Edit->Handle(), {190, 10});
    Free(item);
    EXPECT_FALSE(Edit->RepositoryItem());
    desktop.Process();
    desktop.Key(VK_DOWN);
    desktop.Key(VK_ESCAPE);
}

// Closing the list takes its filter back, which changes the rows.
TEST_F(LookupEditTest, MayBeFreedWhileItsListCloses) {
    Edit->SetFocus();
    desktop.Type("ri");
    ASSERT_TRUE(Edit->PopupShown());
    List().OnDataChanged = [this](QObject*) { Free(Edit); };
    desktop.Key(VK_RETURN);
    EXPECT_FALSE(Edit);
}

TEST_F(LookupEditTest, HandlersMayDoAnything) {
    const auto properties = [&] { return &Properties(); };
    const auto list = [&] { return &List(); };
    const THandledEvent events[] = {
        EventOf(properties, "OnChange", &TcxCustomEditProperties::OnChange),
        EventOf(properties, "OnEditValueChanged", &TcxCustomEditProperties::OnEditValueChanged),
        EventOf(properties, "OnInitPopup", &TcxCustomDropDownEditProperties::OnInitPopup),
        EventOf(properties, "OnPopup", &TcxCustomDropDownEditProperties::OnPopup),
        EventOf(properties, "OnCloseUp", &TcxCustomDropDownEditProperties::OnCloseUp),
        EventOf(Edit, "OnEditing", &TcxCustomEdit::OnEditing),
        EventOf(list, "OnDataChanged", &TcxCustomLookupGrid::OnDataChanged),
    };
    const TDeeds more = {
        {"clears the columns", [&] { List().Columns()->Clear(); }},
        {"clears the rows", [&] { Data().ChangeStoredRecordCount(0); }},
        {"sets the value", [&] { Edit->SetEditValue(2); }},
        {"closes the list", [&] { Edit->ClosePopup(/*accept*/ true); }},
    };
    Free(Edit);
    TryHandlers({std::begin(events), std::end(events)}, DeedsTo(Edit, Other, more),
                [&](TBadHandler& handler) {
                    Other->SetFocus();
                    AddEdit();
                    handler.Bind();
                    Attempt([&] { Edit->SetFocus(); });
                    desktop.Type("ri");
                    desktop.Key(VK_DOWN);
                    desktop.Key(VK_RETURN);
                    desktop.Click(Form->Handle(), {200, 20});
                    desktop.Click(Form->Handle(), {50, 80});
                    desktop.Key(VK_UP);
                    desktop.Key(VK_ESCAPE);
                    Other->SetEditValue("");
                    Other->SetFocus();
                    desktop.Type("x");
                    EXPECT_EQ(Other->Text(), "x");
                    Free(Edit);
                });
}

} // namespace
