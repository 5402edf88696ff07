#include "Edits.h"
#include "GridDBFixture.h"
#include "Handlers.h"
#include "cxGridRecordDetails.h"

// Below each person the hands that they won, from a table of their own.
class TableDetailsTest : public GridDBTableTest {
protected:
    TableDetailsTest() {
        Base->Execute("CREATE TABLE hands (id INTEGER PRIMARY KEY, who INTEGER, note VARCHAR(10));"
                      "INSERT INTO hands (who) SELECT 1 + id % 50 FROM people");
        Hands->SetDatabase(Base.get());
        Hands->TableName = "hands";
        Hands->IndexFieldNames = "who";
        Hands->SetActive(true);
        HandSource->SetDataSet(Hands.get());
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(View->Level());
        auto* detail = New<TcxGridDBTableView>(Form.get());
        detail->SetParentComponent(Grid);
        level->SetGridView(detail);
        for (const char* field : {"id", "who", "note"})
            detail->CreateColumn()->DataBinding()->SetFieldName(field);
        detail->DataController()->SetKeyFieldNames("id");
        detail->DataController()->SetMasterKeyFieldNames("id");
        detail->DataController()->SetDetailKeyFieldNames("who");
        detail->DataController()->SetDataSource(HandSource.get());
    }
    ~TableDetailsTest() override { Form.reset(); }

    Owned<TDbTable> Hands = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> HandSource = NewOwned<TDataSource>(nullptr);
};

TEST_F(TableDetailsTest, SaveWhatIsTypedWhenTheFormCloses) {
    Open();
    desktop.Click(View->Site()->Handle(), Middle(0, 0));
    for (const int key : {VK_ESCAPE, VK_ADD, VK_DOWN, VK_RIGHT, VK_RIGHT}) // into the first record below it
        desktop.Key(key);
    desktop.Type("won");
    desktop.CloseWindow(Form->Handle());
    Hands->Refresh();
    Hands->First();
    EXPECT_EQ(Hands->FindField("note")->Text(), "won");
}

TEST_F(TableDetailsTest, HaveAButtonWhereThereAreAny) {
    View->OptionsView()->SetExpandButtonsForEmptyDetails(false);
    Open();
    const auto buttons = [&] {
        desktop.Process();
        return std::array{TcxCustomGridRecord(View, 0).CanUnfold(), TcxCustomGridRecord(View, 1).CanUnfold()};
    };
    EXPECT_EQ(buttons(), (std::array{true, true}));
    while (Hands->Locate("who", 2))
        Hands->Delete();
    EXPECT_EQ(buttons(), (std::array{true, false}));
    Base->Execute("UPDATE hands SET who = 2 WHERE who = 1");
    Hands->Refresh();
    EXPECT_EQ(buttons(), (std::array{false, true}));
}

// Nobody has looked at one yet.
TEST_F(TableDetailsTest, StayClosedWhenTheirKeysAreNamedLast) {
    auto* detail = static_cast<TcxGridDBTableView*>(View->Level()->Children()[0]->GridView());
    detail->DataController()->SetDetailKeyFieldNames("");
    Hands->SetActive(false);
    View->DataController()->SetKeyFieldNames("id");
    Open();
    Hands->SetActive(true);
    detail->DataController()->SetDetailKeyFieldNames("who");
    detail->CreateColumn()->DataBinding()->SetFieldName("note");
    desktop.Process();
    EXPECT_FALSE(TcxCustomGridRecord(View, 0).IsUnfolded());
}

TEST_F(TableDetailsTest, OpenWhereTheirDatasetFiltersThem) {
    auto* detail = static_cast<TcxGridDBTableView*>(View->Level()->Children()[0]->GridView());
    TcxDBDataFilterCriteria& filter = *detail->DataController()->Filter();
    filter.SetAutoDataSetFilter(true);
    filter.CreateItemIn(nullptr, detail->Items()[0], focGreater, 100, "100");
    filter.SetActive(true);
    Open();
    for (const int row : {0, 3}) {
        TcxCustomGridRecord(View, row).Unfold();
        const auto* shown = TcxCustomGridRecord(View, row).Details().ActiveView();
        EXPECT_EQ(shown->DataController()->RowTotal(), 2) << row;
        EXPECT_EQ(Hands->Filter(), "(id > 100)");
    }
}

TEST_F(TableDetailsTest, OpenWhereAHandlerFiltersTheirDataset) {
    auto* detail = static_cast<TcxGridDBTableView*>(View->Level()->Children()[0]->GridView());
    TcxDBDataFilterCriteria& filter = *detail->DataController()->Filter();
    filter.OnBeforeChange = [](TcxDBDataFilterCriteria*, TDataSet* dataSet, const QString& text) {
        ASSERT_TRUE(dataSet);
        dataSet->SetFilter(text);
        dataSet->SetFiltered(true);
    };
    filter.CreateItemIn(nullptr, detail->Items()[0], focGreater, 100, "100");
    filter.SetActive(true);
    Open();
    TcxCustomGridRecord(View, 0).Unfold();
    EXPECT_EQ(TcxCustomGridRecord(View, 0).Details().ActiveView()->DataController()->RowTotal(), 2);
    EXPECT_EQ(Hands->Filter(), "(id > 100)");
}

TEST_F(TableDetailsTest, ASearchElsewhereLeadsOutOfThem) {
    auto* search = Add<TEdit>({0, 0, 100, 20});
    search->OnChange = [&](QObject*) { Table->Locate("name", search->Text()); };
    Open();
    desktop.Click(View->Site()->Handle(), Middle(2, 0));
    for (const int key : {VK_ESCAPE, VK_ADD, VK_DOWN, VK_RIGHT, VK_RIGHT}) // into the first record below it
        desktop.Key(key);
    desktop.Type("won");
    search->SetFocus();
    desktop.Type("Player 150");
    EXPECT_EQ(Hands->Lookup("who", 3, "note"), TVariant("won"));
    EXPECT_TRUE(View->Layout()->PlaceOfRow(149));
    View->Site()->SetFocus();
    EXPECT_TRUE(View->IsGridFocusedView());
}

TEST_F(TableDetailsTest, ASearchInAnotherWindowLeadsOutOfThem) {
    Open();
    desktop.Click(View->Site()->Handle(), Middle(2, 1));
    for (const int key : {VK_ESCAPE, VK_ADD, VK_DOWN})
        desktop.Key(key);
    const Owned<TForm> search = NewOwned<TForm>(nullptr);
    search->Show();
    Table->Locate("name", "Player 150");
    desktop.Process();
    EXPECT_TRUE(View->Layout()->PlaceOfRow(149));
    EXPECT_TRUE(View->IsGridFocusedView());

    desktop.Activate(Form->Handle());
    desktop.Type("won");
    Table->CheckBrowseMode();
    EXPECT_EQ(Table->Lookup("id", 150, "name"), TVariant("won"));
}

// The records get others below them then, and are read anew.
TEST_F(TableDetailsTest, SaveWhatIsTypedAboveWhenTheirLevelsChange) {
    Open();
    TcxGridLevel* level = View->Level()->Children()[0];
    auto* other = New<TcxGridDBTableView>(Form.get());
    other->SetParentComponent(Grid);
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"hidden", [&] { level->SetVisible(false); }},
        {"shown", [&] { level->SetVisible(true); }},
        {"exchanged", [&] { level->SetGridView(other); }},
        {"added", [&] { New<TcxGridLevel>(Form.get())->SetParentComponent(View->Level()); }},
        {"freed", [&] { Free(level); }},
    };
    for (const auto& [name, change] : changes) {
        desktop.Click(View->Site()->Handle(), Middle(0, 1));
        desktop.Key('A', ssCtrl);
        desktop.Type(name);
        change();
        EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant(name));
    }
}

// The details are made anew then, unless what is typed there is refused.
TEST_F(TableDetailsTest, SaveWhatIsTypedBelowWhenTheirMastersAreReadAnew) {
    Base->Execute("CREATE TRIGGER refuse BEFORE UPDATE ON hands WHEN new.note = 'bad'"
                  " BEGIN SELECT RAISE(ABORT, 'no'); END");
    View->DataController()->SetKeyFieldNames("id");
    TcxDBDataFilterCriteria& filter = *View->DataController()->Filter();
    auto* detail = static_cast<TcxGridDBTableView*>(View->Level()->Children()[0]->GridView());
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"refresh", [&] { Table->Refresh(); }},
        {"filter",
         [&] {
             filter.CreateItemIn(nullptr, Column(0), focGreater, 1, "1");
             filter.SetActive(true);
         }},
        {"keys", [&] { detail->DataController()->SetMasterKeyFieldNames("money"); }},
        {"close", [&] { Table->SetActive(false); }},
    };
    for (const auto& [name, change] : changes)
        for (const char* note : {"bad", "good"}) {
            SCOPED_TRACE(testing::Message() << name << ' ' << note);
            filter.SetActive(false);
            Open();
            desktop.Click(View->Site()->Handle(), Middle(0, 0));
            for (const int key : {VK_ESCAPE, VK_ADD, VK_DOWN, VK_RIGHT, VK_RIGHT})
                desktop.Key(key);
            desktop.Type(note);
            if (note == QString("good")) {
                change();
                EXPECT_EQ(Hands->Lookup("who", 1, "note"), TVariant("good"));
            } else if (name != QString("close")) {
                EXPECT_THROW(change(), EDatabaseError);
                EXPECT_EQ(Hands->FindField("note")->Text(), "bad");
                auto* view = static_cast<TcxGridDBTableView*>(Grid->FocusedView());
                ASSERT_TRUE(view->Controller().Editing().Edit());
                EXPECT_EQ(view->Controller().Editing().Edit()->DisplayText(), "bad");
                Hands->Cancel();
            }
        }
}

// Who is told of the error when he presses them writes something else there.
TEST_F(TableDetailsTest, LeaveTheUserWithWhatIsRefusedAbove) {
    const TSilentErrors silent;
    Base->Execute("CREATE TRIGGER refuse BEFORE UPDATE ON people WHEN new.name = 'bad'"
                  " BEGIN SELECT RAISE(ABORT, 'no'); END");
    Open();
    TcxCustomGridRecord second(View, 1);
    second.Unfold();
    desktop.Process();
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    desktop.Key('A', ssCtrl);
    desktop.Type("bad");
    desktop.Click(second.Details().ActiveView()->Site()->Handle(), {20, 60});
    desktop.Type("good");
    Table->Post();
    EXPECT_EQ(Table->Lookup("id", 1, "name"), TVariant("good"));
}

TEST_F(TableDetailsTest, GoWithTheirGridWhenAHandlerFreesItAndRefusesWhatIsAbove) {
    Open();
    TcxCustomGridRecord second(View, 1);
    second.Unfold();
    desktop.Process();
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    desktop.Type("bad");
    const QPointer<TcxGrid> grid = Grid;
    Table->FindField("name")->OnSetText = [&](auto...) {
        Free(grid.data());
        throw Exception("no");
    };
    EXPECT_THROW(second.Details().ActiveView()->ChangeGridFocus(true), Exception);
    EXPECT_FALSE(grid);
}

TEST_F(TableDetailsTest, KeysLeadThroughMastersAndDetails) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        View->DataController()->SetKeyFieldNames("id");
        View->DataController()->DataModeController()->SetGridMode(gridMode);
        Open();
        Table->First();
        desktop.Process();
        desktop.Click(View->Site()->Handle(), Middle(1, 0));
        desktop.Key(VK_ESCAPE); // the cell's editor
        desktop.Key(VK_ADD);
        QStringList way;
        for (int i = 0; i < 5; ++i) {
            desktop.Key(VK_DOWN);
            way += QString("%1:%2").arg(Table->RecNo()).arg(Hands->FindField("id")->DisplayText());
        }
        EXPECT_EQ(way.join(' '), "2:1 2:51 2:101 2:151 3:151");
        for (int i = 0; i < 30; ++i) // also to masters that weren't loaded
            desktop.Wheel(View->Site()->Handle(), {100, 250}, -120);
        const int row = View->Layout()->Rows.back().Record.RowIndex();
        const TcxCustomDataController& data = *View->DataController();
        EXPECT_GT(data.DisplayTextAt(data.FillRowInfo(row).RecordIndex, 0).toInt(), 80);
        View->DataController()->Details().CollapseEveryDetail();
        Table->SetActive(false);
    }
}

// Nothing is open there that it could close.
TEST_F(TableDetailsTest, MinusOnTheNumberPadBeginsAnAmount) {
    Open();
    desktop.Click(View->Site()->Handle(), Middle(0, 2));
    desktop.Key(VK_ESCAPE);
    QueueKeyInput({true, VK_SUBTRACT, "-", {}});
    desktop.Process();
    desktop.Type("5");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Table->Lookup("id", 1, "money"), TVariant(-5.0));
}
