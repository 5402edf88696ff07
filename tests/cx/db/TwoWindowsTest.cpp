#include "Edits.h"
#include "GridDBFixture.h"
#include "Regional.h"
#include "cxGridSite.h"

namespace {

// Two windows show the same people, and share the cursor among them.
class TwoWindowsTest : public GridDBTableTest {
protected:
    enum TLoading { ByPlaces, ByKeys, Smart, InGridMode, LoadingCount };

    TwoWindowsTest() {
        Form->SetBounds(0, 0, 400, 300);
        Other->SetPosition(poDesigned);
        Other->SetBorderStyle(bsNone);
        Other->SetBounds(500, 0, 400, 330);
        auto* grid = New<TcxGrid>(Other.get());
        grid->SetBounds(0, 30, 400, 300);
        grid->SetParent(Other.get());
        auto* level = New<TcxGridLevel>(Other.get());
        level->SetParentComponent(grid);
        Two = New<TcxGridDBTableView>(Other.get());
        Two->SetParentComponent(grid);
        level->SetGridView(Two);
        for (const char* field : {"id", "name", "money"})
            Two->CreateColumn()->DataBinding()->SetFieldName(field);
        Two->DataController()->SetDataSource(Source.get());
    }
    ~TwoWindowsTest() override { Other.reset(); }

    void Show(int loading) {
        Table->SetActive(false);
        Base->Execute("DELETE FROM people;"
                      "INSERT INTO people VALUES (1, 'Ann', 1), (2, 'Bob', 2), (3, 'Cay', 3), (4, 'Dan', 4)");
        for (const TcxGridDBTableView* view : {View, Two}) {
            TcxDBDataController& data = *view->DataController();
            data.DataModeController()->SetGridMode(loading == InGridMode);
            data.DataModeController()->SetSmartRefresh(loading == Smart);
            data.SetKeyFieldNames(loading == ByKeys || loading == Smart ? "id" : "");
        }
        Open();
        Other->Show();
        desktop.Process();
    }
    static void Click(const TcxGridDBTableView* view, int row, int column) {
        const auto layout = view->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), layout->Items[column]);
        desktop.Click(view->Site()->Handle(), cell.TopLeft() + TPoint{10, 5});
        desktop.Process();
    }
    static void Write(const char* text) { // over what is in the cell
        desktop.Key('A', ssCtrl);
        desktop.Type(text);
    }
    QString File() {
        Table->CheckBrowseMode();
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base.get());
        query->SQL = "SELECT group_concat(x, ' ') FROM (SELECT name || ifnull(money, '') AS x FROM people "
                     "ORDER BY id)";
        query->SetActive(true);
        return query->Fields()[0]->DisplayText();
    }

    Owned<TForm> Other = NewOwned<TForm>(nullptr);
    TcxGridDBTableView* Two;
};

// The cell that is open in the other one closes as soon as the cursor moves.
TEST_F(TwoWindowsTest, WhatIsTypedGoesToTheWindowInWhichOneTypes) {
    auto* search = New<TEdit>(Other.get());
    search->SetBounds(0, 0, 100, 25);
    search->SetParent(Other.get());
    search->OnChange = [&](QObject*) { Table->Locate("name", search->Text(), loPartialKey); };
    Two->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(View, 0, 1);
        Click(Two, 3, 2);
        Write("25");
        EXPECT_EQ(File(), "Ann1 Bob2 Cay3 Dan25");

        Click(View, 0, 1);
        Click(Two, TcxCustomGridRecord::NewItemRow, 1);
        desktop.Type("Tom");
        EXPECT_EQ(File(), "Ann1 Bob2 Cay3 Dan25 Tom");

        Click(View, 0, 1);
        desktop.Click(search->Handle(), {5, 5});
        search->SetText("");
        desktop.Type("Ca");
        EXPECT_EQ(search->Text(), "Ca");
        EXPECT_EQ(GetActiveWindow(), Other->Handle());
    }
}

// Another program has deleted one above it.
TEST_F(TwoWindowsTest, APressIsForTheRecordThatWasSeenBeforeItsWindowReadAllAnew) {
    Other->OnActivate = [this](QObject*) { Table->Refresh(); };
    for (const HWND active : {Form->Handle(), NoWindow})
        for (int loading = 0; loading < LoadingCount; ++loading) {
            SCOPED_TRACE(QString("%1 %2").arg(active).arg(loading).toStdString());
            Show(loading);
            desktop.Activate(active);
            Base->Execute("DELETE FROM people WHERE id = 1");
            Click(Two, 2, 1);
            Write("Eva");
            EXPECT_EQ(File(), "Bob2 Eva3 Dan4");
        }
}

// The groups of the other one say nothing of it.
TEST_F(TwoWindowsTest, ANewRecordIsInTheGroupOfTheWindowInWhichOneTypes) {
    Two->OptionsView()->SetNewItemRow(true);
    for (const TcxGridDBTableView* grouped : {View, Two}) {
        Show(ByPlaces);
        auto* money = static_cast<TcxGridDBColumn*>(grouped->Items()[2]);
        money->SetGroupIndex(0);
        desktop.Process();
        Click(Two, TcxCustomGridRecord::NewItemRow, 1);
        desktop.Type("Tom");
        EXPECT_EQ(File(), grouped == Two ? "Ann1 Bob2 Cay3 Dan4 Tom1" : "Ann1 Bob2 Cay3 Dan4 Tom");
        money->SetGroupIndex(-1);
    }
}

// Also when the region changes before it is saved.
TEST_F(TwoWindowsTest, TheLaterTextIsStored) {
    for (const char* region : {"en_US", "de_DE"})
        for (int loading = 0; loading < LoadingCount; ++loading) {
            SCOPED_TRACE(testing::Message() << region << ' ' << loading);
            SetRegional(TRegionalSettings());
            Show(loading);
            Click(Two, 1, 1);
            Write("Eva");
            Click(View, 1, 1);
            Write("Tom");
            SetRegional(TRegionalSettings(QLocale(region)));
            desktop.Key(VK_DOWN);
            EXPECT_EQ(File(), "Ann1 Tom2 Cay3 Dan4");
        }
}

// He only looks something up elsewhere, and is told nothing of his half number.
TEST_F(TwoWindowsTest, TypesOnWhereHeComesBack) {
    View->Items()[2]->SetPropertiesClassName("TcxTextEditProperties");
    for (const HWND elsewhere : {Other->Handle(), NoWindow}) {
        Show(ByPlaces);
        Click(View, 1, 2);
        Write("-");
        desktop.Activate(elsewhere);
        desktop.Activate(Form->Handle());
        desktop.Type("7");
        desktop.Key(VK_DOWN);
        EXPECT_EQ(File(), "Ann1 Bob-7 Cay3 Dan4");
        EXPECT_TRUE(desktop.MessageBoxes.empty());
    }
}

// The record has it meanwhile. The value before has more decimals than its text, and the new record had none.
TEST_F(TwoWindowsTest, EscTakesBackWhatWasTypedBeforeALookElsewhere) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Base->Execute("UPDATE people SET money = 0.123456 WHERE id = 2");
        Table->Refresh();
        desktop.Process();
        Click(View, 1, 2);
        Write("5");
        Click(Two, 1, 1);
        Write("Eva");
        desktop.Key(VK_RETURN);
        desktop.Activate(Form->Handle());
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(File(), "Ann1 Eva0.123456 Cay3 Dan4");

        desktop.Key(VK_INSERT);
        desktop.Type("7");
        desktop.Activate(NoWindow);
        desktop.Activate(Form->Handle());
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_DOWN);
        EXPECT_EQ(File(), "Ann1 Eva0.123456 Cay3 Dan4");
    }
}

// Who has entered the same there means it.
TEST_F(TwoWindowsTest, EscLeavesWhatWasEnteredElsewhere) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(View, 1, 1);
        Write("Eva");
        Click(Two, 1, 1);
        Write("Eva");
        desktop.Key(VK_RETURN);
        desktop.Activate(Form->Handle());
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(File(), "Ann1 Eva2 Cay3 Dan4");
    }
}

// He was about to type into it there, not here.
TEST_F(TwoWindowsTest, ANewRecordThatWasGivenUpElsewhereIsntBegunAgain) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(Two, 1, 1);
        Click(View, 1, 1);
        desktop.Key(VK_INSERT);
        desktop.Process(); // both windows show it
        desktop.Key(VK_ESCAPE);
        desktop.Activate(Other->Handle());
        desktop.Type("Tom");
        desktop.Key(VK_RETURN);
        EXPECT_EQ(File(), "Ann1 Tom2 Cay3 Dan4");
    }
}

// The other window hears first where the cursor has come to, and notes something there.
TEST_F(TwoWindowsTest, EachRecordIsSeenOnceThoughAHandlerWritesIntoIt) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(View, 0, 1);
        bool isNoted = false;
        Two->OnFocusedRecordChanged = [&](auto&&...) {
            if (std::exchange(isNoted, true))
                return;
            Table->Edit();
            Table->FieldByName("money")->SetValue(9);
            Table->Post();
        };
        Click(View, 2, 1);
        Two->OnFocusedRecordChanged = {};
        QStringList names;
        for (int row = 0; row < View->DataController()->RowTotal(); ++row)
            names << TcxCustomGridRecord(View, row).DisplayTextFor(1);
        EXPECT_EQ(names.join(' '), "Ann Bob Cay Dan");
    }
}

// Nothing is typed there yet.
TEST_F(TwoWindowsTest, TheRowForNewRecordsIsEmptyWhileAnotherIsEdited) {
    Two->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(Two, TcxCustomGridRecord::NewItemRow, 1);
        desktop.Key(VK_ESCAPE);
        desktop.Activate(Form->Handle());
        Table->Edit();
        desktop.Activate(Other->Handle());
        desktop.Key(VK_F2);
        const TcxCustomEdit* edit = Two->Controller().Editing().Edit();
        ASSERT_TRUE(edit);
        EXPECT_EQ(edit->DisplayText(), "");
    }
}

} // namespace
