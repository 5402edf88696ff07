#include "Actions.h"
#include "Edits.h"
#include "FormText.h"
#include "GridDBFixture.h"
#include "cxCalendar.h"
#include "cxComboBox.h"
#include "cxControlScrollBar.h"
#include "cxDateEdit.h"
#include "cxGridSite.h"
#include "cxGridViews.h"
#include "cxGrids.h"
#include "cxStoredTexts.h"

TEST_F(GridDBTableTest, TakesCaptionsWidthsAndEditorsFromTheFields) {
    Form->Show();
    desktop.Process();
    EXPECT_EQ(Column(1)->Caption(), "name");
    EXPECT_EQ(Column(1)->Width(), 64);
    Open();
    Table->FindField("name")->DisplayLabel = "Player";
    EXPECT_EQ(Column(1)->Caption(), "Player");
    EXPECT_EQ(Column(1)->Width(), 10 * 10 + 4);
    Table->FindField("name")->DisplayWidth = 1;
    EXPECT_EQ(Column(1)->Width(), Column(1)->MinWidth());
    EXPECT_EQ(Column(2)->FooterAlignmentHorz(), taRightJustify);
    EXPECT_NE(Column(2)->EffectiveProperties()->metaObject(), Column(1)->EffectiveProperties()->metaObject());

    auto* view = New<TcxGridDBTableView>(Form.get()); // in no grid yet
    view->DataController()->SetDataSource(Source.get());
    TcxGridDBColumn* column = view->CreateColumn();
    column->DataBinding()->SetFieldName("name");
    EXPECT_EQ(column->Width(), 64);
    column->FitWidthToContent();
    column->SetWidth(80);
    EXPECT_EQ(column->Width(), 80);
}

TEST_F(GridDBTableTest, EditsRecordsWithTheDatasetsCursor) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        OpenAtFirst(gridMode);
        desktop.Click(View->Site()->Handle(), Middle(3, 1));
        EXPECT_EQ(Table->RecNo(), 4);
        desktop.Key('A', ssCtrl);
        desktop.Type("Ann");
        desktop.Key(VK_RETURN);
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Table->RecNo(), 5);
        Table->First();
        Table->MoveBy(3);
        EXPECT_EQ(Table->FindField("name")->Value(), TVariant("Ann"));
        EXPECT_EQ(View->DataController()->CurrentRowIndex(), 3);
        Table->Edit();
        Table->FindField("name")->SetValue("Player 4");
        Table->Post();
    }
}

// Buttons and menu items of a form work with the grid that has the focus.
TEST_F(GridDBTableTest, ActionsReachItsDataSource) {
    struct TNextRecord : TCustomAction {
        bool HandlesTarget(TComponent* target) const override { return qobject_cast<TDataSource*>(target); }
        void ExecuteTarget(TComponent* target) override {
            qobject_cast<TDataSource*>(target)->DataSet()->Next();
        }
        void UpdateTarget(TComponent* target) override {
            SetEnabled(!qobject_cast<TDataSource*>(target)->DataSet()->Eof());
        }
    };
    auto* next = New<TNextRecord>(Form.get());
    OpenAtFirst(/*gridMode*/ false);
    View->Site()->SetFocus();
    EXPECT_TRUE(next->Execute());
    EXPECT_EQ(Table->RecNo(), 2);
    Table->Last();
    EXPECT_FALSE(next->Execute());
    EXPECT_FALSE(next->Enabled());
}

// Also on a page that is filled when it is shown.
TEST_F(GridDBTableTest, OpensAtTheRecordWithTheCursor) {
    Form->Show();
    for (const bool gridMode : {false, true})
        for (const bool sorted : {false, true})
            for (const bool joinsLater : {false, true}) {
                SCOPED_TRACE(testing::Message() << gridMode << sorted << joinsLater);
                Table->SetActive(false);
                Free(Grid);
                MakeGrid();
                View->DataController()->DataModeController()->SetGridMode(gridMode);
                if (sorted)
                    Column(1)->SetSortOrder(soDescending);
                Table->SetActive(joinsLater);
                if (joinsLater)
                    Table->Locate("id", 150);
                View->DataController()->SetDataSource(Source.get());
                Table->SetActive(true);
                Table->Locate("id", 150);
                desktop.Process();
                const int row = View->DataController()->CurrentRowIndex();
                EXPECT_TRUE(View->Layout()->PlaceOfRow(row));
                EXPECT_EQ(
                    View->DataController()->DisplayTextAt(View->DataController()->CurrentRecordIndex(), 0),
                    "150");
            }
}

// By character codes, "Öl" would stand behind "Zorn", and "анна" behind "Яна".
TEST_F(GridDBTableTest, SortsNamesAsTheirReadersDo) {
    const QStringList names = {"Adam", "anna", "Émile", "Öl", "Zorn", "Алексей", "анна", "Ёлкин", "Яна"};
    Base->Execute("DELETE FROM people");
    for (const QString& name : names + names)
        Base->Execute("INSERT INTO people (name) VALUES ('" + name + "')");
    auto* data = View->DataController();
    data->SetOptions(data->Options() | dcoAnsiSort);
    Open();
    const auto shown = [data] {
        QStringList texts;
        for (int row = 0; row < data->RowTotal(); ++row)
            texts << data->DisplayTextAt(data->FillRowInfo(row).RecordIndex, 1);
        return texts;
    };
    Column(1)->SetSortOrder(soAscending);
    QStringList sorted = shown();
    EXPECT_EQ(sorted.removeDuplicates(), names.size());
    EXPECT_EQ(sorted.join(' '), names.join(' '));
    Column(1)->SetGroupIndex(0);
    data->Groups().ExpandAll(false);
    EXPECT_EQ(shown().join(' '), names.join(' '));
    const auto values = data->Filter()->CreateValueList();
    values->Load(1);
    QStringList offered;
    for (int i = values->ValueCount() - int(names.size()); i < values->ValueCount(); ++i)
        offered << values->ValueAt(i).DisplayText;
    EXPECT_EQ(offered.join(' '), names.join(' '));
}

// He reads other records than the one with the focus.
TEST_F(GridDBTableTest, LeadsNobodyBackWhoHasScrolledAwayWhenOthersWrite) {
    const char* const deeds[] = {"INSERT INTO people VALUES (-1, 'New', 1)",
                                 "DELETE FROM people WHERE id = 1", "DELETE FROM people WHERE id = 4",
                                 "UPDATE people SET money = 7"};
    for (const char* deed : deeds) {
        SCOPED_TRACE(deed);
        OpenAtFirst(/*gridMode*/ false);
        View->Controller().MoveFocusToRow(3);
        View->Controller().StoreTopRecordIndex(50);
        Base->Execute(deed);
        Table->Refresh();
        desktop.Process();
        EXPECT_EQ(View->Controller().TopRecordIndex(), 50);
        View->Controller().StoreTopRecordIndex(0);
    }
}

TEST_F(GridDBTableTest, TellsOfTheRecordThatComesInThePlaceOfADeletedOne) {
    OpenAtFirst(/*gridMode*/ false);
    View->Controller().MoveFocusToRow(3);
    QStringList told;
    View->OnFocusedRecordChanged = [&](auto&&...) { told << Table->FieldByName("id")->DisplayText(); };
    Table->Delete();
    desktop.Process();
    View->OnFocusedRecordChanged = {};
    EXPECT_EQ(told.join(' '), "5");
}

TEST_F(GridDBTableTest, TakesNewRecordsAboveTheOthers) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        View->OptionsView()->SetNewItemRow(true);
        OpenAtFirst(gridMode);
        desktop.Click(View->Site()->Handle(), Middle(TcxCustomGridRecord::NewItemRow, 1));
        EXPECT_TRUE(View->Controller().FocusedRecord().BelongsToNewItemRow());
        desktop.Type("New");
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Table->Lookup("id", 201 + gridMode, "name"), TVariant("New"));
        EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant("Player 1"));
        Table->SetActive(false);
    }
}

// As a menu's "New" does: what is typed there next would go into another record.
TEST_F(GridDBTableTest, LeavesNewRecordsOfTheProgramToBeFilledInElsewhere) {
    auto* beside = Add<TEdit>({0, 310, 100, 330});
    const auto isKept = [&](const std::function<void()>& begin) {
        View->Site()->SetFocus();
        begin();
        beside->SetFocus();
        desktop.Process();
        const bool isKept = Table->State() == dsInsert;
        Table->Cancel();
        desktop.Process();
        return isKept;
    };
    for (const bool hasRow : {false, true}) {
        SCOPED_TRACE(hasRow);
        View->OptionsView()->SetNewItemRow(hasRow);
        Open();
        EXPECT_TRUE(isKept([&] { Table->Append(); }));
        EXPECT_TRUE(isKept([&] {
            Table->Append();
            desktop.Process(); // it is seen in the grid, too
        }));
        EXPECT_TRUE(isKept([&] { View->DataController()->Editing().InsertNew(); }));
        EXPECT_FALSE(isKept([&] { desktop.Key(VK_INSERT); })) << "the user's own";
        EXPECT_FALSE(isKept([&] {
            desktop.Key(VK_INSERT);
            desktop.Type("A");
            desktop.Key(VK_ESCAPE);
        })) << "the user's own";
    }
}

// Here the value of its group. Typing begins it.
TEST_F(GridDBTableTest, ShowsAtOnceWhatANewRecordHas) {
    Column(0)->SetGroupIndex(0);
    View->OptionsView()->SetNewItemRow(true);
    Open();
    desktop.Click(View->Site()->Handle(), Middle(TcxCustomGridRecord::NewItemRow, 1));
    desktop.Type("Ann");
    const QImage seen = desktop.Picture(Form->Handle());
    View->Site()->Invalidate();
    desktop.Process();
    EXPECT_EQ(seen, desktop.Picture(Form->Handle()));
}

// Else nobody would see what the message is about.
TEST_F(GridDBTableTest, KeepsTheGroupOpenInWhichARecordCantBeSaved) {
    Base->Execute("DROP TABLE people;"
                  "CREATE TABLE people (id INTEGER PRIMARY KEY, name VARCHAR(9) CHECK (name <> 'Al'), money);"
                  "INSERT INTO people VALUES (1, 'Ann', 1), (2, 'Bob', 1), (3, 'Cay', 2)");
    Column(2)->SetGroupIndex(0);
    Open();
    TcxDataControllerGroups& groups = View->DataController()->Groups();
    groups.ExpandAll(true);
    for (const int row : {1, 2}) // the first one has the number of its group
        for (const bool all : {false, true}) {
            desktop.Process();
            desktop.Click(View->Site()->Handle(), Middle(row, 1));
            desktop.Key('A', ssCtrl);
            desktop.Type("Al");
            EXPECT_NO_THROW(groups.ExpandRow(row, false, false)); // which closes nothing
            EXPECT_THROW(all ? groups.ExpandAll(false) : groups.ExpandRow(0, false, false), EDatabaseError);
            EXPECT_EQ(View->Controller().FocusedRecord().RowIndex(), row);
            ASSERT_TRUE(View->Controller().Editing().Edit());
            EXPECT_EQ(View->Controller().Editing().Edit()->DisplayText(), "Al");
            desktop.Key(VK_ESCAPE);
            desktop.Key(VK_ESCAPE);
        }
    groups.ExpandRow(0, false, false);
    EXPECT_EQ(View->DataController()->RowTotal(), 3);
}

TEST_F(GridDBTableTest, BeginsNewRecordsBehindTheLastByKey) {
    View->OptionsData()->Appending = true;
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        OpenAtFirst(gridMode);
        desktop.Click(View->Site()->Handle(), Middle(0, 1));
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_END, ssCtrl);
        desktop.Wheel(View->Site()->Handle(), {100, 100}, -120);
        EXPECT_EQ(Table->State(), dsBrowse);
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Table->State(), dsInsert);
        desktop.Type("New");
        desktop.Key(VK_UP);
        EXPECT_EQ(Table->Lookup("id", 201 + gridMode, "name"), TVariant("New"));
        Table->SetActive(false);
    }
}

TEST_F(GridDBTableTest, ItsProgramMayOpenACellOfEachNewRecord) {
    Open();
    View->Site()->SetFocus();
    View->DataController()->OnAfterInsert = [&](QObject*) {
        View->Controller().PutFocusedItem(Column(1));
        EXPECT_TRUE(View->Controller().Editing().ShowEdit());
    };
    desktop.Key(VK_INSERT);
    EXPECT_TRUE(View->Controller().Editing().Edit());
    Table->Append();
    EXPECT_TRUE(View->Controller().Editing().Edit());
}

// As a tool bar does, which leaves the keys with the cell.
TEST_F(GridDBTableTest, TakesBackWhatIsBeingTypedWhenTheProgramCancels) {
    for (const bool byDataset : {false, true}) {
        OpenAtFirst(false);
        const auto name = Table->FindField("name")->Value();
        desktop.Click(View->Site()->Handle(), Middle(0, 1));
        desktop.Type("Ann");
        byDataset ? Table->Cancel() : View->Navigator().DoAction(nbCancel);
        EXPECT_EQ(View->Controller().Editing().Edit()->EditValue(), name);
        desktop.Type("Bea");
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant("Bea"));
    }
}

// As programs do that work out other fields, or look something up.
TEST_F(GridDBTableTest, TakesWhatIsTypedWhateverAHandlerDoesWithTheDataset) {
    const std::function<void()> deeds[] = {
        [&] { Table->FindField("money")->SetValue(7); },
        [&] {
            Table->DisableControls();
            Table->EnableControls();
        },
        [&] { Table->Refresh(); },
    };
    for (const bool gridMode : {false, true})
        for (const auto event :
             {&TcxCustomGridTableView::OnEditChanged, &TcxCustomGridTableView::OnEditValueChanged})
            for (const auto& deed : deeds) {
                OpenAtFirst(gridMode);
                (View->*event) = [&](TcxCustomGridTableView*, TcxCustomGridTableItem*) { deed(); };
                desktop.Click(View->Site()->Handle(), Middle(0, 1));
                desktop.Key('A', ssCtrl);
                desktop.Type("Ann");
                desktop.Key(VK_DOWN);
                (View->*event) = {};
                EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant("Ann"));
                Base->Execute("UPDATE people SET name = 'Player 1' WHERE id = 1");
                Table->Refresh();
            }
    EXPECT_EQ(Table->Lookup("id", 1, "money"), TVariant::Currency(70000));
}

// As whoever marks messages as read.
TEST_F(GridDBTableTest, TellsOnceOfTheFocusThoughAHandlerWritesIntoItsRecord) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        OpenAtFirst(gridMode);
        int told = 0;
        View->OnFocusedRecordChanged = [&](auto&&...) {
            if (++told > 1)
                return;
            Table->Edit();
            Table->FieldByName("money")->SetValue(9);
            Table->Post();
        };
        desktop.Click(View->Site()->Handle(), Middle(3, 1));
        View->OnFocusedRecordChanged = {};
        EXPECT_EQ(told, 1);
    }
}

// As timers do, which come in the midst of a word. The record is saved then, and may go to another row, or
// into a group that is closed.
TEST_F(GridDBTableTest, TakesWholeWordsWhateverTheProgramDoesMeanwhile) {
    TcxDBDataController& data = *View->DataController();
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"other value", [&] { Table->FindField("id")->SetValue(1000); }},
        {"save", [&] { Table->Post(); }},
        {"refresh", [&] { Table->Refresh(); }},
        {"keys", [&] { data.SetKeyFieldNames("id"); }},
        {"sort", [&] { Column(1)->SetSortOrder(soDescending); }},
        {"group", [&] { Column(0)->SetGroupIndex(0); }},
        {"filter",
         [&] {
             data.Filter()->CreateItemIn(nullptr, Column(0), focGreater, 0, "0");
             data.Filter()->SetActive(true);
         }},
    };
    struct TWord {
        int Column;
        const char *Begun, *Rest;
        TVariant Whole;
    };
    const TWord words[] = {{1, "An", "na", "Anna"}, {2, "12", "34", TVariant::Currency(12340000)}};
    for (const bool gridMode : {false, true})
        for (const bool isNew : {false, true})
            for (const TWord& word : words)
                for (const auto& [name, deed] : deeds) {
                    SCOPED_TRACE(testing::Message()
                                 << name << ' ' << gridMode << ' ' << isNew << ' ' << word.Begun);
                    Table->SetActive(false);
                    data.Filter()->SetActive(false);
                    data.Filter()->ClearItems();
                    Column(0)->SetGroupIndex(-1);
                    data.ClearSortOrders(false);
                    data.SetKeyFieldNames("");
                    View->OptionsView()->SetNewItemRow(isNew);
                    Base->Execute(
                        "DELETE FROM people; INSERT INTO people (name) VALUES ('Bob'), ('Cay'), ('Dan')");
                    OpenAtFirst(gridMode);
                    desktop.Click(View->Site()->Handle(),
                                  Middle(isNew ? int(TcxCustomGridRecord::NewItemRow) : 1, word.Column));
                    desktop.Key('A', ssCtrl);
                    desktop.Type(word.Begun);
                    deed();
                    desktop.Process();
                    desktop.Type(word.Rest);
                    desktop.Key(VK_RETURN);
                    Table->CheckBrowseMode();
                    Table->SetFiltered(false);
                    const QString field = word.Column == 1 ? "name" : "money";
                    EXPECT_EQ(Table->Lookup(field, word.Whole, field), word.Whole);
                    EXPECT_EQ(Table->RecordCount(), isNew ? 4 : 3);
                    if (isNew) {                      // the next one is another record
                        Column(0)->SetGroupIndex(-1); // whose number it would get
                        desktop.Wait(1000);
                        desktop.Click(View->Site()->Handle(),
                                      Middle(TcxCustomGridRecord::NewItemRow, word.Column));
                        desktop.Type("7");
                        Table->CheckBrowseMode();
                        EXPECT_EQ(Table->RecordCount(), 5);
                    }
                }
}

TEST_F(GridDBTableTest, TakesWhatIsTypedWhenTheProgramLeadsToItsGroup) {
    const std::function<void()> deeds[] = {
        [&] { View->ViewData().FoldUpAll(); },
        [&] { View->DataController()->MoveToRow(0); },
    };
    Column(2)->SetGroupIndex(0);
    Open();
    for (const auto& deed : deeds) {
        View->ViewData().UnfoldAll();
        desktop.Process();
        desktop.Click(View->Site()->Handle(), Middle(1, 1));
        desktop.Key('A', ssCtrl);
        desktop.Type("Ann");
        deed();
        Table->CheckBrowseMode();
        EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant("Ann"));
        Base->Execute("UPDATE people SET name = 'Player 1' WHERE id = 1");
        Table->Refresh();
    }
}

// Its group is closed then, and lies in the row where the record was.
TEST_F(GridDBTableTest, TakesNothingForARecordThatIsHiddenInItsGroup) {
    Column(2)->SetGroupIndex(0);
    Open();
    View->ViewData().UnfoldAll();
    desktop.Process();
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    Column(0)->SetGroupIndex(1);
    View->DataController()->Groups().ExpandRow(1, false, false);
    desktop.Process();
    ASSERT_TRUE(View->Controller().FocusedRecord().IsGroupingRow());
    desktop.Type("Ann");
    Table->CheckBrowseMode();
    EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant("Player 1"));
}

TEST_F(GridDBTableTest, TakesBackNewRecordsOfAGroupInWhichNothingWasTyped) {
    Open();
    Column(2)->SetGroupIndex(0);
    View->DataController()->Groups().ExpandAll(true);
    View->ChangeGridFocus(true);
    View->Site()->SetFocus();
    View->Controller().MoveFocusToRow(1);
    desktop.Key(VK_INSERT);
    EXPECT_EQ(Table->State(), dsInsert);
    EXPECT_FALSE(Table->FindField("money")->IsNull()); // it joins the group
    desktop.Click(View->Site()->Handle(), Middle(4, 1));
    EXPECT_EQ(Table->State(), dsBrowse);
    EXPECT_EQ(Table->RecordCount(), 200);
}

// Nor by what he has taken back, or where he has emptied what was empty.
TEST_F(GridDBTableTest, TakesBackNewRecordsIntoWhichNothingWasEntered) {
    Open();
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"TcxComboBoxProperties",
         [] {
             desktop.Type("P");
             desktop.Key(VK_ESCAPE);
         }},
        {"TcxDateEditProperties",
         [&] {
             desktop.Key(VK_F2);
             desktop.Key(VK_F4);
             auto* edit = qobject_cast<TcxDateEdit*>(View->Controller().Editing().Edit());
             desktop.Click(edit->Calendar()->Button(btnClear)->Handle(), {5, 5});
         }},
    };
    for (const auto& [editor, enter] : ways) {
        SCOPED_TRACE(editor);
        Column(1)->SetPropertiesClassName(editor);
        if (auto* list = qobject_cast<TcxComboBoxProperties*>(Column(1)->Properties()))
            list->Items()->Add("Player");
        desktop.Process();
        desktop.Click(View->Site()->Handle(), Middle(2, 1));
        desktop.Key(VK_INSERT);
        enter();
        desktop.Click(View->Site()->Handle(), Middle(4, 0));
        EXPECT_EQ(Table->State(), dsBrowse);
        EXPECT_EQ(Table->RecordCount(), 200);
    }
}

// Of several none is deleted then.
TEST_F(GridDBTableTest, KeepsRecordsThatOthersDependOn) {
    Base->Execute("CREATE TABLE invoices (who INTEGER REFERENCES people); INSERT INTO invoices VALUES (2)");
    View->OptionsSelection()->SetMultiSelect(true);
    for (const char* keys : {"", "id"})
        for (const bool gridMode : {false, true}) {
            SCOPED_TRACE(testing::Message() << keys << gridMode);
            View->DataController()->SetKeyFieldNames(keys);
            OpenAtFirst(gridMode);
            desktop.Click(View->Site()->Handle(), Middle(0, 1));
            desktop.Key(VK_ESCAPE);
            for (int i = 0; i < 2; ++i)
                desktop.Key(VK_DOWN, ssShift);
            EXPECT_EQ(View->DataController()->Selection().SelectedRowCount(), 3);
            desktop.Answer(IDOK);
            desktop.Answer(IDOK);
            desktop.Key(VK_DELETE, ssCtrl);
            ASSERT_EQ(desktop.MessageBoxes.size(), 2U);
            EXPECT_TRUE(desktop.MessageBoxes[1].Text.startsWith("Other records depend on this one"));
            EXPECT_EQ(Table->RecordCount(), 200);
            EXPECT_EQ(View->DataController()->DisplayTextAt(0, 0), "1");
            desktop.MessageBoxes.clear();
            Table->SetActive(false);
        }
}

TEST_F(GridDBTableTest, LeadsTheUserToTheValueThatARecordLacks) {
    Open();
    Table->FindField("name")->Required = true;
    Grid->SetFocus();
    Table->Append();
    View->Controller().PutFocusedItem(Column(2));
    desktop.Type("5");
    EXPECT_THROW(Table->Post(), EDatabaseError);
    desktop.Type("Joe");
    Table->Post();
    EXPECT_EQ(Table->FindField("name")->Value(), TVariant("Joe"));
    EXPECT_EQ(Table->FindField("money")->Value().ToDouble(), 5);
}

// Both views would save it as they are left.
TEST_F(GridDBTableTest, KeepsTheUserAtARecordThatCannotBeSaved) {
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(Grid);
    auto* other = New<TcxGridDBTableView>(Form.get());
    other->SetParentComponent(Grid);
    other->CreateColumn()->DataBinding()->SetFieldName("name");
    other->DataController()->SetDataSource(Source.get());
    level->SetGridView(other);
    Open();
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    desktop.Type("Ann");
    Base->Execute("CREATE TRIGGER who BEFORE UPDATE ON people BEGIN SELECT RAISE(ABORT, 'Who?'); END");
    EXPECT_THROW(Grid->SetActiveLevel(level), EDatabaseError);
    EXPECT_EQ(Grid->ActiveView(), View);
    EXPECT_EQ(Grid->FocusedView(), View);
    Base->Execute("DROP TRIGGER who");
    Grid->SetActiveLevel(level);
    EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant("Ann"));
}

// Only the view where he types knows that the record is no empty one.
TEST_F(GridDBTableTest, AClosingFormLeavesTheNewRecordThatIsTypedInAnotherOne) {
    const auto other = NewOwned<TForm>(nullptr);
    auto* grid = New<TcxGrid>(other.get());
    grid->SetParent(other.get());
    auto* level = New<TcxGridLevel>(other.get());
    level->SetParentComponent(grid);
    auto* view = New<TcxGridDBTableView>(other.get());
    view->SetParentComponent(grid);
    view->CreateColumn()->DataBinding()->SetFieldName("name");
    view->DataController()->SetDataSource(Source.get());
    level->SetGridView(view);
    Open();
    other->Show();
    desktop.Activate(Form->Handle());
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    desktop.Key(VK_INSERT);
    desktop.Type("Ann");
    desktop.CloseWindow(other->Handle());
    EXPECT_FALSE(other->Visible());
    Table->CheckBrowseMode();
    EXPECT_EQ(Table->Lookup("name", "Ann", "name"), TVariant("Ann"));
}

TEST_F(GridDBTableTest, ScrollsTheDatasetInGridMode) {
    View->DataController()->DataModeController()->SetGridMode(true);
    Open();
    TcxGridDBDataController& data = *View->DataController();
    EXPECT_LT(data.StoredRecordCount(), 200);
    EXPECT_EQ(data.ScrollRange(), 200 + View->Layout()->VisibleRowCount - 1);
    EXPECT_TRUE(data.IsAtBOF());
    desktop.Click(View->Site()->Handle(), Middle(0, 1), mbRight);
    View->Controller().SetScrollPosition(149);
    desktop.Process();
    EXPECT_EQ(Table->RecNo(), 150);
    EXPECT_EQ(data.ScrollPosition(), 149);
    EXPECT_GE(View->Layout()->Rows.back().Bounds.Bottom, View->Layout()->RowsArea.Bottom); // others follow
    desktop.Key(VK_END, ssCtrl);
    EXPECT_EQ(Table->RecNo(), 200);
    EXPECT_TRUE(data.IsAtEOF());
    desktop.Key(VK_NEXT);
    desktop.Key(VK_PRIOR);
    EXPECT_LT(Table->RecNo(), 200);
    const int position = data.ScrollPosition();
    data.Editing().InsertNew();
    EXPECT_EQ(data.ScrollPosition(), position);
}

// The bar leads the cursor through the records, so it shows though all of them are seen.
TEST_F(GridDBTableTest, LeavesRoomForItsBarInGridMode) {
    View->DataController()->DataModeController()->SetGridMode(true);
    for (const int count : {5, 1}) {
        Base->Execute("DELETE FROM people WHERE id > " + QString::number(count));
        Open();
        Table->Refresh();
        desktop.Process();
        const TcxControlScrollBar& bar = *View->Site()->VScrollBar();
        EXPECT_EQ(bar.Visible(), count > 1);
        EXPECT_EQ(View->Layout()->Bounds.Right, bar.Visible() ? bar.Left() : View->Site()->ClientWidth());
    }
}

// Though another column with the same editor may have been painted since.
TEST_F(GridDBTableTest, IsFilteredByAmountsThatLookLikeItsOwn) {
    InitGrids();
    Base->Execute("ALTER TABLE people ADD debt CURRENCY");
    Column(1)->DataBinding()->SetFieldName("debt");
    Open();
    for (const auto& [format, caption] :
         {std::pair("", "(money = $15.00)"), {"0.00 \"EUR\"", "(money = 15.00 EUR)"}}) {
        static_cast<TFloatField*>(Table->FieldByName("money"))->DisplayFormat = format;
        desktop.Then([&] {
            EXPECT_EQ(Column(1)->EffectiveProperties(), Column(2)->EffectiveProperties());
            Column(1)->EffectiveProperties();
            desktop.Key(VK_TAB);
            desktop.Type("15");
            desktop.Key(VK_RETURN);
        });
        View->Filtering()->CustomizeFilter(*Column(2));
        EXPECT_EQ(View->DataController()->RowTotal(), 1);
        EXPECT_EQ(View->DataController()->Filter()->BuildCaption(), caption);
    }
}

TEST_F(GridDBTableTest, MayLoseItsColumnsWhileRecordsLoad) {
    Open();
    bool armed = true;
    Table->FindField("name")->OnGetText = [&](TField*, QString& text, bool) {
        text = "x";
        if (std::exchange(armed, false))
            while (!View->Items().empty())
                Free(View->Items().back());
    };
    Table->Refresh();
    desktop.Process();
    EXPECT_FALSE(armed);
    EXPECT_TRUE(View->Items().empty());
    EXPECT_EQ(View->DataController()->StoredRecordCount(), 200);
}

TEST_F(GridDBTableTest, MayGoWhileItSorts) {
    Open();
    const QPointer<TcxGrid> grid = Grid;
    View->DataController()->OnCompare = [&](TcxCustomDataController*, int, int, int, const TVariant&,
                                            const TVariant&, int&) { Free(Grid); };
    desktop.Click(View->Site()->Handle(), View->Layout()->Items[0].Header.Bounds.TopLeft() + TPoint{8, 5});
    EXPECT_FALSE(grid);
    EXPECT_TRUE(desktop.MessageBoxes.empty());
}

TEST_F(GridDBTableTest, OutlivesComparisonsThatFailOrChangeItsGroups) {
    const std::function<void()> deeds[] = {
        [] { throw Exception("It can't be compared"); },
        [this] { Column(0)->SetGroupIndex(0); },
        [this] { Free(Column(2)); },
    };
    Base->Execute("DELETE FROM people WHERE id > 12");
    for (const auto& deed : deeds)
        for (int when = 0; when < 12; ++when) {
            Table->SetActive(false);
            while (!View->Items().empty())
                Free(View->Items().back());
            for (const char* field : {"id", "name", "money"})
                View->CreateColumn()->DataBinding()->SetFieldName(field);
            Open();
            Column(2)->SetGroupIndex(0);
            Column(1)->SetGroupIndex(1);
            View->DataController()->MoveToRow(1);
            View->DataController()->OnCompare = [&, left = when](TcxCustomDataController*, int, int, int,
                                                                 const TVariant& a, const TVariant& b,
                                                                 int& result) mutable {
                result = CompareVariants(a, b);
                if (left-- == 0)
                    deed();
            };
            try {
                Table->Append();
                Table->FieldByName("money")->SetValue(1);
                Table->Post();
            } catch (const Exception&) {
            }
            View->DataController()->OnCompare = {};
            desktop.Process();
            EXPECT_TRUE(desktop.MessageBoxes.empty()) << when;
        }
}

TEST_F(GridDBTableTest, KeepsItsFieldsInFormsAndStoredLayouts) {
    InitGrids();
    InitGridViews();
    InitDBGridViews();
    Column(1)->SetName("Second");
    Grid->SetName("Grid");
    View->SetName("View");
    View->Level()->SetName("Level");
    const auto copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(Form.get()), copy.get());
    const auto* read = qobject_cast<TcxGridDBColumn*>(copy->FindComponent("Second"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->DataBinding()->FieldName(), "name");

    EXPECT_EQ(Column(1)->ReadStoredProperty("FieldName"), TVariant("name"));
    Column(1)->WriteStoredProperty("FieldName", "money");
    EXPECT_EQ(Column(1)->DataBinding()->FieldName(), "money");
    View->StoresFilter = true;
    View->WriteStoredProperty("FilterAutoDataSetFilter", "TRUE");
    EXPECT_TRUE(View->DataController()->Filter()->AutoDataSetFilter());
    EXPECT_THROW(View->WriteStoredProperty("FilterAutoDataSetFilter", "yes"), EPropertyConvertError);
}

TEST_F(GridDBTableTest, FindsThePartOfADateThatWasCutOff) {
    SetRegional(TRegionalSettings(QLocale("de_DE")));
    Base->Execute("CREATE TABLE things (id INTEGER PRIMARY KEY, moment DATETIME);"
                  "INSERT INTO things (moment) VALUES ('2021-03-12 17:03:31'), ('2021-03-12 17:03:31')");
    Table->TableName = "things";
    Column(1)->DataBinding()->SetFieldName("moment");
    Column(1)->SetWidth(150);
    Open();
    const TPoint month = Middle(1, 1) + TPoint{-75 + 4 + 35, 0};
    desktop.Click(View->Site()->Handle(), month); // and looks on
    desktop.Key(VK_ESCAPE);
    desktop.Click(View->Site()->Handle(), Middle(0, 0));
    desktop.Clock.Advance(1000);
    desktop.DoubleClick(View->Site()->Handle(), month);
    desktop.Type("08");
    desktop.Click(View->Site()->Handle(), Middle(0, 0));
    Table->Locate("id", 2);
    EXPECT_EQ(VarToStr(Table->FieldByName("moment")->Value()), "12.08.2021 17:03:31");
}
// The dataset's cursor is at one that the filter hides. Without any records, "Edit" begins the first.
TEST_F(GridDBTableTest, NobodyEditsARecordThatIsNotShown) {
    View->OptionsView()->SetNavigator(true);
    View->DataController()->Filter()->CreateItemIn(nullptr, Column(1), focEqual, "Nobody", "Nobody");
    View->DataController()->Filter()->SetActive(true);
    Open();
    for (const auto state : {dsBrowse, dsInsert}) {
        const TRect edit = View->Navigator().ButtonBounds(nbEdit);
        desktop.Click(View->Site()->Handle(), {edit.Left + 3, edit.Top + 3});
        EXPECT_EQ(Table->State(), state);
        Table->Cancel();
        Base->Execute("DELETE FROM people");
        Table->Refresh();
        desktop.Process();
    }
}
