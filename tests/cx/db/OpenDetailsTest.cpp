#include "Buttons.h"
#include "GridDBFixture.h"
#include "cxGridSite.h"

#include <QTemporaryDir>

namespace {

// People in the order of their names, and what one of them bought below her.
class OpenDetailsTest : public GridDBTableTest {
protected:
    enum TLoading { ByPlaces, ByKeys, Smart, InGridMode, LoadingCount };

    OpenDetailsTest() {
        Grid->SetBounds(0, 0, 500, 500);
        Form->SetBounds(0, 0, 500, 500);
        Sales->SetDatabase(Base.get());
        Sales->TableName = "sales";
        Sales->IndexFieldNames = "who";
        SalesSource->SetDataSet(Sales.get());
        AddSales(View);
        Table->IndexFieldNames = "name";
    }
    ~OpenDetailsTest() override { Form.reset(); }

    void AddSales(TcxGridDBTableView* people) {
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(people->Level());
        auto* detail = New<TcxGridDBTableView>(Form.get());
        detail->SetParentComponent(people->Level()->Grid());
        level->SetGridView(detail);
        for (const char* field : {"id", "what"})
            detail->CreateColumn()->DataBinding()->SetFieldName(field);
        detail->DataController()->SetKeyFieldNames("id");
        detail->DataController()->SetMasterKeyFieldNames("id");
        detail->DataController()->SetDetailKeyFieldNames("who");
        detail->DataController()->SetDataSource(SalesSource.get());
    }

    TcxGridDBTableView* AddOtherGrid() {
        auto* grid = Add<TcxGrid>({500, 0, 900, 500});
        Form->SetBounds(0, 0, 900, 500);
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(grid);
        auto* people = New<TcxGridDBTableView>(Form.get());
        people->SetParentComponent(grid);
        level->SetGridView(people);
        people->CreateColumn()->DataBinding()->SetFieldName("name");
        people->DataController()->SetDataSource(Source.get());
        AddSales(people);
        return people;
    }

    void Show(TLoading loading, int buyer) { // by her row
        Table->SetActive(false);
        Sales->SetActive(false);
        Base->Execute(QString("DROP TABLE IF EXISTS sales;"
                              "CREATE TABLE sales (id INTEGER PRIMARY KEY, who INTEGER, what VARCHAR(10));"
                              "INSERT INTO sales VALUES (1, %1, 'tea'), (2, %1, 'ink'), (3, 9, 'pen');"
                              "DELETE FROM people;"
                              "INSERT INTO people (id, name) VALUES (1, 'Ann'), (2, 'Bob'), (3, 'Cay')")
                          .arg(buyer + 1));
        Sales->SetActive(true);
        TcxGridDBDataController& data = *View->DataController();
        data.DataModeController()->SetGridMode(loading == InGridMode);
        data.DataModeController()->SetSmartRefresh(loading == Smart);
        data.SetKeyFieldNames(loading == ByPlaces ? "" : "id");
        Open();
        data.Details().ExpandDetails(buyer, true);
        desktop.Process();
    }
    void ShowRowsForNewSales() { // the first ones
        auto* detail = static_cast<TcxGridDBTableView*>(View->Level()->Children()[0]->GridView());
        detail->OptionsView()->SetNewItemRow(true);
    }
    void ClickPerson(int row) { desktop.Click(View->Site()->Handle(), Middle(row, 1)); }
    void ClickSale(int row, int person = -1) { ClickSaleIn(View, row, person); }
    void ClickSaleIn(TcxGridDBTableView* people, int row,
                     int person = -1) { // the first that is open, or hers
        for (int i = 0; i < people->Site()->ControlCount(); ++i)
            if (auto* site = qobject_cast<TcxGridSite*>(people->Site()->Controls(i));
                site && site->Visible() && (person < 0 || site->GridView()->MasterRecordIndex() == person)) {
                const auto layout = static_cast<TcxGridDBTableView*>(site->GridView())->Layout();
                const TRect cell = layout->CellBounds(layout->Rows[row], layout->Items[1]);
                return desktop.Click(site->Handle(), cell.TopLeft() + TPoint{5, 5});
            }
        FAIL() << "nobody's sales are seen";
    }
    void PressButtonOf(const char* person) { // before her name
        desktop.Process();
        for (const TcxGridRowPlace& row : View->Layout()->Rows)
            if (row.Record.DisplayTextFor(1) == person) {
                desktop.Click(View->Site()->Handle(), row.ExpandButton.TopLeft() + TPoint{3, 3});
                return desktop.Process();
            }
        FAIL() << person << " isn't seen";
    }
    QString Opened() {
        QStringList names;
        for (const TcxGridRowPlace& row : View->Layout()->Rows)
            if (row.Record.IsUnfolded())
                names << row.Record.DisplayTextFor(1);
        return names.join(' ');
    }
    QString File(const char* sql) {
        for (TDbTable* table : {Table.get(), Sales.get()})
            table->CheckBrowseMode();
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base.get());
        query->SQL = sql;
        query->SetActive(true);
        return query->Fields()[0]->DisplayText();
    }
    QString People() { return File("SELECT group_concat(name, ' ') FROM people"); }
    QString Bought() { return File("SELECT group_concat(what, ' ') FROM sales"); }

    Owned<TDbTable> Sales = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> SalesSource = NewOwned<TDataSource>(nullptr);
};

// Saving the person moves her, or all around her.
TEST_F(OpenDetailsTest, TakeTheClickThatSavesAPerson) {
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (int buyer = 0; buyer < 3; ++buyer)
            for (const char* name : {"Zoe", "Al"}) {
                SCOPED_TRACE(testing::Message() << loading << ' ' << buyer << ' ' << name);
                Show(TLoading(loading), buyer);
                ClickPerson(0);
                desktop.Type(name);
                ClickSale(0);
                desktop.Type("cup");
                EXPECT_EQ(Bought(), "cup ink pen");
                EXPECT_EQ(People(), QString(name) + " Bob Cay");
            }
}

TEST_F(OpenDetailsTest, TellWhichTabWasChosenOfAPersonWhoIsSavedByIt) {
    View->Level()->Options()->SetDetailTabsPosition(dtpTop);
    View->Level()->Children()[0]->SetCaption("Sales");
    auto* visits = New<TcxGridLevel>(Form.get());
    visits->SetCaption("Visits");
    visits->SetParentComponent(View->Level());
    Show(ByKeys, 0);
    const TcxGridLevel* told = nullptr;
    Grid->OnActiveTabChanged = [&](TcxCustomGrid*, TcxGridLevel* level) { told = level; };
    ClickPerson(0);
    desktop.Type("Zoe");
    const TRect details = View->Layout()->PlaceOfRow(0)->Details;
    desktop.Click(View->Site()->Handle(), details.TopLeft() + TPoint{100, 12}, mbRight);
    EXPECT_EQ(View->DataController()->CurrentRowIndex(), 2);
    EXPECT_EQ(told, visits);
}

// An edit beside the table has changed her while her group had the focus. The one to which she goes is new.
TEST_F(OpenDetailsTest, TakeTheClickThatSavesAPersonIntoAnotherGroup) {
    for (int loading = 0; loading < InGridMode; ++loading) {
        SCOPED_TRACE(loading);
        Column(2)->SetGroupIndex(-1);
        Show(TLoading(loading), 0);
        Column(2)->SetGroupIndex(0);
        View->DataController()->Groups().ExpandAll(true);
        View->DataController()->MoveToRow(0);
        desktop.Process();
        Table->Edit();
        Table->FieldByName("money")->SetValue(7);
        ClickSale(0, 0);
        desktop.Type("cup");
        EXPECT_EQ(Bought(), "cup ink pen");
    }
}

// It saves another person first, who goes to her place among them.
TEST_F(OpenDetailsTest, BelongToWhoseButtonWasPressed) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 2);
        ClickPerson(0);
        desktop.Type("Zoe");
        PressButtonOf("Bob");
        EXPECT_EQ(Opened(), "Bob Cay");

        Table->Append();
        Table->FieldByName("name")->SetValue("Abe");
        PressButtonOf("Abe");
        EXPECT_EQ(Opened(), "Abe Bob Cay");

        Table->Append();
        Table->FieldByName("name")->SetValue("Aby");
        PressButtonOf("Bob");
        EXPECT_EQ(Opened(), "Abe Cay");
    }
}

// The press saves people first, who go to their places.
TEST_F(OpenDetailsTest, ComeIntoSightBelowWhoseButtonWasPressed) {
    View->OptionsView()->SetGroupByBox(false);
    Grid->SetHeight(130);
    const auto expectSeen = [&](const QString& person) {
        EXPECT_EQ(Opened(), person);
        const auto layout = View->Layout();
        const auto hers = std::ranges::find_if(
            layout->Rows, [&](const TcxGridRowPlace& row) { return row.Record.DisplayTextFor(1) == person; });
        ASSERT_NE(hers, layout->Rows.end()) << person.toStdString();
        EXPECT_TRUE(hers->Record.RowIndex() == layout->TopRow || !hers->AreDetailsCut);
        View->ViewData().FoldUpAll();
        desktop.Process();
    };
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 2);
        View->ViewData().FoldUpAll();
        ClickPerson(0);
        desktop.Type("Zoe");
        PressButtonOf("Cay");
        expectSeen("Cay");

        Table->Append();
        Table->FieldByName("name")->SetValue("Zora");
        PressButtonOf("Zora");
        expectSeen("Zora");
    }
}

// Others are open, and were read after hers. The program has added one before.
TEST_F(OpenDetailsTest, GetWhatIsAddedToThem) {
    ShowRowsForNewSales();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 0);
        View->DataController()->Details().ExpandDetails(1, true);
        desktop.Process();
        ClickSale(1, 0);
        desktop.Key(VK_ESCAPE);
        Sales->Append();
        Sales->FieldByName("who")->SetValue(1);
        Sales->Post();
        desktop.Process();
        desktop.Key(VK_INSERT);
        desktop.Type("cup");
        EXPECT_EQ(File("SELECT who FROM sales WHERE what = 'cup'"), "1");
    }
}

// Nothing was typed into their new records. Somebody else's are open, too.
TEST_F(OpenDetailsTest, TakeTheClickThatLeadsBackToThem) {
    ShowRowsForNewSales();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 0);
        View->DataController()->Details().ExpandDetails(2, true);
        desktop.Process();
        for (int i = 0; i < 2; ++i) {
            ClickSale(2);
            desktop.Key(VK_INSERT);
        }
        ClickSale(2);
        desktop.Type("cup");
        EXPECT_EQ(Bought(), "tea cup pen");
    }
}

// Another grid shows the same sale, and had the focus there when a new one was begun.
TEST_F(OpenDetailsTest, TakeTheClickBesideANewSaleInAnotherGrid) {
    TcxGridDBTableView* other = AddOtherGrid();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 1);
        other->DataController()->Details().ExpandDetails(1, true);
        desktop.Process();
        ClickSale(1);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_INSERT);
        desktop.Type("new");
        ClickSaleIn(other, 1);
        desktop.Type("cup");
        EXPECT_EQ(Bought(), "tea cup pen new");
    }
}

TEST_F(OpenDetailsTest, KeepANewSaleBesideOneThatIsBegunInAnotherWindow) {
    TcxGridDBTableView* other = AddOtherGrid();
    for (const TcxGridDBTableView* people : {View, other}) {
        const TcxGridLevel* level = people->Level()->Children()[0];
        static_cast<TcxGridDBTableView*>(level->GridView())->OptionsView()->SetNewItemRow(true);
    }
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const int buyer : {0, 1})
            for (const bool wasThere : {false, true}) {
                SCOPED_TRACE(testing::Message() << loading << ' ' << buyer << ' ' << wasThere);
                Show(TLoading(loading), 1);
                other->DataController()->Details().ExpandDetails(buyer, true);
                desktop.Process();
                if (wasThere)
                    ClickSaleIn(other, 0);
                ClickSale(0);
                desktop.Type("hat");
                ClickSaleIn(other, 0);
                desktop.Type("cup");
                EXPECT_EQ(File("SELECT group_concat(what || who, ' ') FROM sales WHERE id > 3"),
                          QString("hat2 cup%1").arg(buyer + 1));
            }
}

// They are read anew as soon as the sale is saved, which the first letter of a name does.
TEST_F(OpenDetailsTest, LeadNobodyAwayWhileTheyAreRead) {
    TcxGridDBTableView* other = AddOtherGrid();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 1);
        Base->Execute("UPDATE sales SET who = id");
        Sales->Refresh();
        for (const TcxGridDBTableView* people : {View, other})
            for (int row = 0; row < 3; ++row)
                people->DataController()->Details().ExpandDetails(row, true);
        desktop.Process();
        auto* id = static_cast<TNumericField*>(Sales->FieldByName("id"));
        ClickSaleIn(other, 0);
        ClickSale(0);
        desktop.Type("cup");
        id->EditFormat = id->EditFormat->isEmpty() ? "0" : "";
        const auto layout = other->Layout();
        const TRect ann = layout->CellBounds(layout->Rows[0], layout->Items[0]);
        desktop.Click(other->Site()->Handle(), ann.TopLeft() + TPoint{5, 5});
        desktop.Type("Al");
        EXPECT_EQ(People(), "Al Bob Cay");
    }
}

// A sale was given to Cay, and is saved as soon as he types Ann's new name.
TEST_F(OpenDetailsTest, LeadNobodyToTheirNewMaster) {
    AddOtherGrid()->DataController()->SetKeyFieldNames("id");
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 1);
        Sales->Edit();
        Sales->FieldByName("who")->SetValue(3);
        ClickPerson(0);
        desktop.Type("Al");
        EXPECT_EQ(People(), "Al Bob Cay");
    }
}

// His name is half typed and saved when the program goes on to the next sale, which is Bob's. The other grid
// would follow it, too.
TEST_F(OpenDetailsTest, LeadNobodyAwayWhoTypesAboveThem) {
    AddOtherGrid()->DataController()->SetKeyFieldNames("id");
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 1);
        ClickPerson(0);
        desktop.Type("A");
        Table->Post();
        Sales->Next();
        desktop.Process();
        desktop.Type("l");
        EXPECT_EQ(People(), "Al Bob Cay");
    }
}

// He closes something that lies over them, and clicks once too often.
TEST_F(OpenDetailsTest, TakeAPressThatFollowsOneElsewhere) {
    Show(ByKeys, 1);
    ClickPerson(0);
    ClickSale(0);
    auto* site = Grid->FocusedView()->Site();
    const TPoint place = site->ClientToScreen({10, 10});
    ClickPerson(0);
    desktop.Clock.Advance(1000);
    const TPoint corner = Form->ScreenToClient(place);
    auto* cover = Add<TButton>({corner.X - 5, corner.Y - 5, corner.X + 20, corner.Y + 15});
    cover->BringToFront();
    cover->OnClick = [=](QObject*) { cover->SetVisible(false); };
    desktop.Click(cover->Handle(), {5, 5});
    desktop.Press(site->Handle(), {10, 10});
    desktop.Release(site->Handle(), {10, 10});
    EXPECT_EQ(Grid->FocusedView(), site->GridView());
}

// Another window groups the people, and then closes the group of what he types into.
TEST_F(OpenDetailsTest, BeepWhenAWordCantGoOn) {
    for (int loading = 0; loading < InGridMode; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 1);
        ClickSale(0);
        desktop.Type("cu");
        Column(1)->SetGroupIndex(0);
        desktop.Process();
        desktop.Type("p");
        View->DataController()->Groups().ExpandAll(false);
        desktop.Process();
        desktop.Beeps = 0;
        desktop.Type("s");
        EXPECT_EQ(desktop.Beeps, 1);
        EXPECT_EQ(Bought(), "cup ink pen");
        Column(1)->SetGroupIndex(-1);
    }
}

// The sale that was begun, without a letter, is taken back then, and the next one is somebody else's.
TEST_F(OpenDetailsTest, LeadNobodyBackWhoLooksSomebodyUpInAnotherWindow) {
    auto* detail = static_cast<TcxGridDBTableView*>(View->Level()->Children()[0]->GridView());
    detail->OptionsData()->Appending = true;
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 0);
        Base->Execute("UPDATE sales SET who = 2 WHERE id = 3");
        Sales->Refresh();
        desktop.Process();
        ClickSale(1);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_DOWN);
        const Owned<TForm> search = NewOwned<TForm>(nullptr);
        search->Show();
        Table->Locate("name", "Cay");
        desktop.Process();
        EXPECT_EQ(Table->FieldByName("name")->Text(), "Cay");
    }
}

// Another program has changed one, so that each detail reads its sales anew when this one is saved.
TEST_F(OpenDetailsTest, KeepAWordThatBeginsASale) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("sales.db");
    Base->Execute("VACUUM INTO '" + file + "'");
    Base->Open(file);
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(file);
    auto* detail = static_cast<TcxGridDBTableView*>(View->Level()->Children()[0]->GridView());
    detail->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const int person : {0, 2}) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << person);
            Show(TLoading(loading), 0);
            View->DataController()->Details().ExpandDetails(2, true);
            desktop.Process();
            ClickSale(0, person);
            desktop.Type("cu");
            other->Execute("UPDATE sales SET what = 'red' WHERE id = 2");
            Sales->Refresh();
            desktop.Process();
            desktop.Type("p");
            EXPECT_EQ(Bought(), "tea red pen cup");
        }
}

// Whoever writes into the people's table, the sale goes on.
TEST_F(OpenDetailsTest, KeepAWordWhileTheirMastersAreReadAnew) {
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const char* sql :
             {"SELECT 1", "UPDATE people SET name = 'Zoe' WHERE id = 1",
              "INSERT INTO people (name) VALUES ('Al')", "DELETE FROM people WHERE id = 3"}) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << sql);
            Show(TLoading(loading), 1);
            ClickSale(1);
            desktop.Type("cu");
            Base->Execute(sql);
            Table->Refresh();
            desktop.Process();
            desktop.Type("p");
            EXPECT_EQ(Bought(), "tea cup pen");
        }
}

// The program works on with the sale at which he was.
TEST_F(OpenDetailsTest, LeaveWhoWentOnToAnotherPersonThere) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(TLoading(loading), 1);
        ClickSale(1);
        ClickPerson(0);
        Sales->Edit();
        Sales->FieldByName("what")->SetValue("cup");
        Sales->Post();
        desktop.Process();
        desktop.Type("Al");
        EXPECT_EQ(People(), "Al Bob Cay");
        EXPECT_EQ(Bought(), "tea cup pen");

        ClickSale(1);
        desktop.Key(VK_INSERT);
        desktop.Type("new");
        Table->First(); // as by a click in another window
        Sales->CheckBrowseMode();
        desktop.Process();
        EXPECT_EQ(Table->RecNo(), 1);
        EXPECT_EQ(Bought(), "tea cup pen new");
    }
}

// Else nobody would see what the message is about.
TEST_F(OpenDetailsTest, KeepTheGroupOpenInWhichASaleCantBeSaved) {
    TcxDataControllerGroups& groups = View->DataController()->Groups();
    for (int loading = 0; loading < InGridMode; ++loading)
        for (const bool all : {false, true}) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << all);
            Column(2)->SetGroupIndex(-1);
            Show(TLoading(loading), 1);
            Base->Execute("CREATE TRIGGER refuse BEFORE UPDATE ON sales WHEN new.what = 'bad'"
                          " BEGIN SELECT RAISE(ABORT, 'no'); END");
            Column(2)->SetGroupIndex(0);
            groups.ExpandAll(true);
            View->DataController()->Details().ExpandDetails(1, true);
            desktop.Process();
            ClickSale(0);
            desktop.Key('A', ssCtrl);
            desktop.Type("bad");
            EXPECT_THROW(all ? groups.ExpandAll(false) : groups.ExpandRow(0, false, false), EDatabaseError);
            EXPECT_TRUE(View->DataController()->FillRowInfo(0).Expanded);
            EXPECT_EQ(Sales->FindField("what")->Text(), "bad");
            Sales->Cancel();
        }
}

// The sales stay, though nobody can see them any more. The rest of the word is no name.
TEST_F(OpenDetailsTest, SaveAWordBeforeTheyGo) {
    const struct {
        std::function<void()> Go;
        const char* People;
    } ways[] = {{[&] { Table->Delete(); }, "Ann Cay"},
                {[&] { View->DataController()->Details().ExpandDetails(1, false); }, "Ann Bob Cay"}};
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [go, people] : ways) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << people);
            Show(TLoading(loading), 1);
            ClickPerson(1);
            ClickSale(1);
            desktop.Type("cup");
            go();
            desktop.Process();
            desktop.Type("s");
            EXPECT_EQ(Bought(), "tea cup pen");
            EXPECT_EQ(People(), people);
        }
}

} // namespace
