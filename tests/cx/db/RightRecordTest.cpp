#include "GridDBFixture.h"
#include "cxGridSite.h"

namespace {

// People A to F in a file, and a user who works with them in a list.
class RightRecordTest : public GridDBTableTest {
protected:
    enum TLoading { ByPlaces, ByKeys, Smart, InGridMode, LoadingCount };

    RightRecordTest() {
        while (!View->Items().empty())
            Free(View->Items().back());
        for (const char* field : {"name", "city", "done"})
            View->CreateColumn()->DataBinding()->SetFieldName(field);
        Column(2)->SetPropertiesClassName("TcxCheckBoxProperties");
    }
    // Whoever shows them, sorted by the dataset where the grid can't.
    void Show(const QString& people, TLoading loading, const QString& keys = "id") {
        Table->SetActive(false);
        Base->Execute(
            "DROP TABLE IF EXISTS t;"
            "CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, city TEXT, done BOOLEAN, code TEXT)");
        for (const QString& person : people.split(' '))
            Base->Execute(QString("INSERT INTO t (name, city) VALUES ('%1', '%2')")
                              .arg(person.section(':', 0, 0), person.section(':', 1)));
        Table->TableName = "t";
        Table->IndexFieldNames = loading == InGridMode ? "name" : "";
        TcxDBDataController& data = *View->DataController();
        data.DataModeController()->SetGridMode(loading == InGridMode);
        data.DataModeController()->SetSmartRefresh(loading == Smart);
        data.SetKeyFieldNames(loading == ByKeys || loading == Smart ? keys : QString());
        Open();
        Column(0)->SetSortOrder(loading == InGridMode ? soNone : soAscending);
        desktop.Process();
        Click(0);
    }
    void OrderInDataset() { // which reads all of them again when one is saved
        Table->IndexFieldNames = "name";
        Table->SetActive(false);
        Table->SetActive(true);
        desktop.Process();
    }
    void Click(int row, int column = 0, TShiftState shift = {}) {
        desktop.Click(View->Site()->Handle(), Middle(row, column), mbLeft, shift);
        desktop.Process();
    }
    void Write(const char* text) { // over what is in the cell
        desktop.Key('A', ssCtrl);
        desktop.Type(text);
    }
    QString File(const char* what = "name") {
        Table->CheckBrowseMode();
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base.get());
        query->SQL =
            QString("SELECT group_concat(x, ' ') FROM (SELECT %1 AS x FROM t ORDER BY id)").arg(what);
        query->SetActive(true);
        return query->Fields()[0]->DisplayText();
    }
};

// Saving "Zed" sends him to the end; the next text is for who stood below him.
TEST_F(RightRecordTest, KeysLeadToWhoWasSeenBeside) {
    View->OptionsData()->Appending = true;
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann Bob Eva", TLoading(loading));
        Write("Zed");
        desktop.Key(VK_DOWN);
        Write("Ben");
        EXPECT_EQ(File(), "Zed Ben Eva");

        Show("Bob Eva", TLoading(loading));
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_END, ssCtrl);
        for (const char* name : {"Cid", "Dan"}) {
            desktop.Key(VK_DOWN);
            desktop.Type(name);
        }
        desktop.Key(VK_DOWN);
        EXPECT_EQ(File(), "Bob Eva Cid Dan");
    }
}

// It is seen above her, and she has left it by then.
TEST_F(RightRecordTest, KeysLeadToTheGroupThatSheWasIn) {
    for (int loading = 0; loading < InGridMode; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann:Oslo Bob:Oslo Cid:Rome", TLoading(loading));
        Column(1)->SetGroupIndex(0);
        View->ViewData().UnfoldAll();
        desktop.Process();
        Click(1, 1);
        Write("Turku");
        desktop.Key(VK_RETURN);
        EXPECT_EQ(View->ViewData().RecordAt(0).GroupText(), "city : Oslo");
        desktop.Key(VK_UP);
        EXPECT_EQ(File("city"), "Turku Oslo Rome");
        EXPECT_EQ(View->Controller().FocusedRecord().GroupText(), "city : Oslo");
        Column(1)->SetGroupIndex(-1);
    }
}

// The text makes the first row higher before the click is looked at.
TEST_F(RightRecordTest, AClickIsForWhatWasSeenUnderTheMouse) {
    View->OptionsView()->SetCellAutoHeight(true);
    Column(0)->SetWidth(60);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann Bob Cay Dan Eva", TLoading(loading));
        Write("Ann who has a very long name");
        Click(3);
        Write("Dora");
        EXPECT_EQ(File(), "Ann who has a very long name Bob Cay Dora Eva");

        Show("Ann Bob Cay Dan Eva", TLoading(loading));
        Write("Ann who has a very long name");
        Click(3, 2);
        EXPECT_EQ(File("ifnull(done, 0)"), "0 0 0 1 0");
    }
}

// B has become Z by then, and stands behind all others.
TEST_F(RightRecordTest, DeletesWhatWasSelected) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("A B C D E F", TLoading(loading));
        Click(3);
        Click(1, 0, ssShift);
        desktop.Type("Z");
        desktop.Key(VK_RETURN);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "A E F");
        desktop.Type("G"); // for the next one that is seen
        EXPECT_EQ(File(), "A G F");
    }
}

TEST_F(RightRecordTest, DeletesNobodyWhileTheOneHeWasAtIsHidden) {
    for (int loading = 0; loading < InGridMode; ++loading) {
        Show("Ann Bob", TLoading(loading));
        TcxDBDataFilterCriteria& filter = *View->DataController()->Filter();
        filter.CreateItemIn(nullptr, Column(0), focEqual, "Bob", "Bob");
        filter.SetActive(true);
        desktop.Key(VK_DELETE, ssCtrl); // asks nothing
        EXPECT_EQ(File(), "Ann Bob");
        filter.ClearItems();
    }
}

// Also one that his last text would hide, and without what is typed into another one.
TEST_F(RightRecordTest, DeletionsTakeTheSelectedAlone) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Table->SetFilter("name < 'X'");
        Table->SetFiltered(true);
        Show("A B C D", TLoading(loading));
        Click(1);
        Click(0, 0, ssShift);
        desktop.Type("Z");
        desktop.Key(VK_RETURN);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "C D");

        Click(0);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_END, ssCtrl);
        desktop.Type("E");
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "E");
    }
}

// A filter hides who was saved.
TEST_F(RightRecordTest, GoesOnWithWhoIsSeenNext) {
    TcxDataFilterCriteria& filter = *View->DataController()->Filter();
    filter.CreateItemIn(nullptr, Column(0), focLess, "X", "X");
    Table->SetFilter("name < 'X'");
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const bool inGrid : {false, true}) {
            if (inGrid && loading == InGridMode)
                continue;
            SCOPED_TRACE(testing::Message() << loading << ' ' << inGrid);
            Table->SetFiltered(!inGrid);
            filter.SetActive(inGrid);
            Show("D A C B", TLoading(loading));
            Click(1);
            Write("Y");
            View->Navigator().DoAction(nbPost);
            Write("E");
            EXPECT_EQ(File(), "D A E Y");
            Click(1);
            Write("Z");
            desktop.Key(VK_DOWN);
            Write("F");
            EXPECT_EQ(File(), "Z A F Y");
        }
}

TEST_F(RightRecordTest, StaysWithARecordThatGetsAnotherKey) {
    View->CreateColumn()->DataBinding()->SetFieldName("id");
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann Bob Cay", TLoading(loading));
        Click(0, 3);
        Write("7");
        View->Navigator().DoAction(nbPost);
        desktop.Answer(IDOK);
        View->Navigator().DoAction(nbDelete);
        EXPECT_EQ(File(), "Bob Cay");
    }
}

TEST_F(RightRecordTest, KeepsWhatIsTypedWhenADeletionIsRefused) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann Bob Cay", TLoading(loading));
        Base->Execute("CREATE TRIGGER keeps BEFORE DELETE ON t BEGIN SELECT RAISE(ABORT, 'No'); END");
        Click(1);
        Write("Ze");
        desktop.Answer(IDOK);
        desktop.Answer(IDOK); // the message
        desktop.Key(VK_DELETE, ssCtrl);
        desktop.Type("d");
        EXPECT_EQ(File(), "Ann Zed Cay");
    }
}

TEST_F(RightRecordTest, DeletesOnFromRowToRow) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("D A C B", TLoading(loading));
        for (int i = 0; i < 2; ++i) {
            desktop.Answer(IDOK);
            desktop.Key(VK_DELETE, ssCtrl);
        }
        EXPECT_EQ(File(), "D C");
    }
}

// Others have deleted Bob and added Abe while the question was open.
TEST_F(RightRecordTest, DeletesWhoTheQuestionWasAbout) {
    for (const bool several : {false, true})
        for (int loading = 0; loading < LoadingCount; ++loading)
            for (const QString& asked : {QString("Bob"), QString("Cay"), QString("Bob Cay")}) {
                if (asked.contains(' ') && !several)
                    continue;
                SCOPED_TRACE(testing::Message() << several << ' ' << loading << ' ' << qPrintable(asked));
                View->OptionsSelection()->SetMultiSelect(several);
                Show("Ann Bob Cay Dan", TLoading(loading));
                Click(asked.startsWith('B') ? 1 : 2);
                if (asked.contains(' '))
                    Click(2, 0, ssShift);
                desktop.Answer(IDOK, [this] {
                    Base->Execute("DELETE FROM t WHERE name = 'Bob'; INSERT INTO t (name) VALUES ('Abe')");
                    Table->Refresh();
                });
                desktop.Key(VK_DELETE, ssCtrl);
                EXPECT_EQ(File(), asked == "Bob" ? "Ann Cay Dan Abe" : "Ann Dan Abe");
            }
}

TEST_F(RightRecordTest, SelectsOnFromWhereOneWasDeleted) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("G F E D C B A", TLoading(loading));
        Click(1);
        for (int i = 0; i < 3; ++i) {
            desktop.Answer(IDOK);
            desktop.Key(VK_DELETE, ssCtrl);
            desktop.Key(VK_DOWN, ssShift);
        }
        EXPECT_EQ(File(), "G A");
    }
}

// A new record that is taken back was selected, those beside it weren't.
TEST_F(RightRecordTest, SelectsNobodyInThePlaceOfOneWhoGoes) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("A B C D", TLoading(loading));
        Click(3);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_UP);
        desktop.Key(VK_END, ssCtrl);
        desktop.Key(VK_INSERT);
        Click(0, 0, ssCtrl);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "B C D");
        desktop.Key(VK_INSERT);
        desktop.Key(VK_UP); // which ends here
        EXPECT_TRUE(View->DataController()->Selection().IsRowSelected(0));
        desktop.Key(VK_DOWN);
        desktop.Key(VK_INSERT);
        desktop.Key(VK_UP, ssShift); // to B, and from nobody else
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "C D");
        desktop.Key(VK_INSERT);
        desktop.Key(VK_HOME, ssCtrl); // where it is
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "C D");
        Show("A B C D", TLoading(loading));
        desktop.Key(VK_INSERT);
        desktop.Type("E");
        desktop.Key(VK_DOWN, ssShift); // E is the last one by then, and not all before it are meant
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "B C D E");
        Click(3);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_INSERT);
        desktop.Type("F");
        desktop.Key(VK_RETURN);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        Table->CheckBrowseMode();
        EXPECT_EQ(File(), "B C D E");
    }
}

// Saved with the check mark, a new record is the first of its group.
TEST_F(RightRecordTest, DeletesANewRecordWithoutItsGroup) {
    for (const TLoading loading : {ByPlaces, ByKeys, Smart}) {
        SCOPED_TRACE(loading);
        Show("B:x C:x D:y", loading);
        Column(1)->SetGroupIndex(0);
        View->DataController()->Groups().ExpandAll(true);
        desktop.Process();
        Click(1);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_INSERT);
        desktop.Type("A");
        View->Navigator().DoAction(nbPost);
        desktop.Process();
        EXPECT_EQ(File(), "B C D A");
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "B C D");
        Column(1)->SetGroupIndex(-1);
    }
}

// Nobody is selected yet.
TEST_F(RightRecordTest, SelectsFromTheSameOneWhenAGroupOpensAboveHer) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (const TLoading loading : {ByPlaces, ByKeys, Smart}) {
        SCOPED_TRACE(loading);
        Show("Ann:x Bob:x Cay:y Dan:y Eva:y Fay:y", loading);
        Column(1)->SetGroupIndex(0);
        View->DataController()->Groups().ExpandAll(true);
        TcxCustomGridRecord(View, 0).FoldUp();
        desktop.Process();
        Click(5);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_SPACE, ssCtrl);
        desktop.Key(VK_UP, ssCtrl);
        desktop.Key(VK_DOWN, ssCtrl);
        TcxCustomGridRecord(View, 0).Unfold();
        desktop.Key(VK_UP, ssShift);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "Ann Bob Cay Dan");
        Column(1)->SetGroupIndex(-1);
    }
}

TEST_F(RightRecordTest, TheRowForNewRecordsBeginsOne) {
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann Bob", TLoading(loading));
        Write("Amy");
        Click(TcxCustomGridRecord::NewItemRow);
        desktop.Type("Cay");
        EXPECT_EQ(File(), "Amy Bob Cay");

        Show("Ann Bob", TLoading(loading));
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_DOWN);
        desktop.Key(VK_HOME, ssCtrl);
        desktop.Key(VK_PRIOR);
        desktop.Type("Dan");
        EXPECT_EQ(File(), "Ann Bob Dan");
    }
}

TEST_F(RightRecordTest, KeysLeadFromTheRowForNewRecordsToTheFirst) {
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const int key : {VK_DOWN, VK_NEXT}) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << key);
            Show("Ann Bob", TLoading(loading));
            Click(TcxCustomGridRecord::NewItemRow);
            desktop.Type("Cay");
            desktop.Key(key);
            desktop.Type("Amy");
            EXPECT_EQ(File(), "Amy Bob Cay");
        }
}

// There she is also seen among the others.
TEST_F(RightRecordTest, AClickIsForANewOneWhereverSheIsSeen) {
    View->OptionsView()->SetNewItemRow(true);
    Show("Ann Bob", InGridMode);
    Click(TcxCustomGridRecord::NewItemRow);
    desktop.Type("Cay");
    Click(0, 2);
    EXPECT_EQ(File("name || ifnull(done, '')"), "Ann Bob Cay1");
}

TEST_F(RightRecordTest, DeletesANewOneWithAllOthers) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        Show("Ann Bob", TLoading(loading));
        desktop.Key(VK_INSERT);
        desktop.Type("Cay");
        desktop.Key(VK_RETURN);
        desktop.Key('A', ssCtrl);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "") << loading;
    }
}

// Nobody has a code yet, by which people are known otherwise.
TEST_F(RightRecordTest, EqualKeysAreNoTwins) {
    for (const TLoading loading : {ByKeys, Smart}) {
        SCOPED_TRACE(loading);
        Show("Ann Bob Cay Dan", loading, "code");
        Click(2);
        Write("Zoe");
        EXPECT_EQ(File(), "Ann Bob Zoe Dan");
        Click(0);
        Write("Amy");
        EXPECT_EQ(File(), "Amy Bob Zoe Dan");
    }
}

// The dataset orders them anew when one is saved.
TEST_F(RightRecordTest, SelectionAndBookmarkStayWithTheirRecords) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("A B C D", TLoading(loading));
        OrderInDataset();
        Click(2);
        View->Navigator().DoAction(nbSaveBookmark);
        Click(0);
        Write("Z");
        desktop.Key(VK_RETURN);
        desktop.Key(VK_DOWN);
        View->Navigator().DoAction(nbGotoBookmark);
        desktop.Type("M");
        EXPECT_EQ(File(), "Z B M D");
    }
}

TEST_F(RightRecordTest, TakesBackNewRecordsInWhichNothingWasTyped) {
    View->OptionsData()->Appending = true;
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const int begin : {VK_INSERT, VK_DOWN})
            for (const int leave : {VK_UP, VK_DOWN}) {
                SCOPED_TRACE(testing::Message() << loading << ' ' << begin << ' ' << leave);
                Show("A B C", TLoading(loading));
                desktop.Key(VK_ESCAPE);
                desktop.Key(VK_END, ssCtrl);
                desktop.Key(begin);
                desktop.Key(leave);
                EXPECT_EQ(File("ifnull(name, '-')"), "A B C");
            }
}

// Also where saving takes one so far away that he isn't loaded any more, and into a new record.
TEST_F(RightRecordTest, TypesOnWhereSeveralCanBeSelected) {
    View->OptionsSelection()->SetMultiSelect(true);
    View->OptionsData()->Appending = true;
    QStringList people;
    for (int i = 100; i < 160; ++i)
        people << QString("P%1").arg(i);
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const TShiftState shift : {TShiftState(), TShiftState(ssShift)}) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << bool(shift));
            Show(people.join(' '), TLoading(loading));
            Write("Zed");
            desktop.Key(VK_DOWN, shift);
            desktop.Type("Xen");
            EXPECT_TRUE(File().startsWith("Zed Xen P102"));

            Show("Ann Bob", TLoading(loading));
            desktop.Key(VK_ESCAPE);
            desktop.Key(VK_END, ssCtrl);
            desktop.Key(VK_DOWN, shift);
            desktop.Type("Cay");
            EXPECT_EQ(File(), "Ann Bob Cay");
        }
}

// Nothing is typed there yet, and the first record isn't meant.
TEST_F(RightRecordTest, TheRowForNewRecordsStaysFocusedWhenAllAreReadAnew) {
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann Bob", TLoading(loading));
        Click(TcxCustomGridRecord::NewItemRow);
        Table->Refresh();
        desktop.Process();
        desktop.Type("Cay");
        EXPECT_EQ(File(), "Ann Bob Cay");
    }
}

// As Zed, Bob is the last one by then, and those between him and the chosen one weren't meant.
TEST_F(RightRecordTest, SelectsWhoWasSeenBetween) {
    View->OptionsSelection()->SetMultiSelect(true);
    const auto byKey = [](int key, TShiftState shift) {
        return [=] {
            desktop.Key(VK_RETURN);
            desktop.Key(key, shift);
        };
    };
    const struct {
        const char* Name;
        QString LeftByZed, LeftByBobby;
        std::function<void()> Choose;
    } ways[] = {
        {"a press", "Ann Zed Cay Eva", "Ann Eva", [&] { Click(3, 0, ssShift); }},
        {"a press that adds", "Ann Cay Eva", "Ann Eva", [&] { Click(3, 0, ssShift | ssCtrl); }},
        {"Down", "Ann Zed Dan Eva", "Ann Dan Eva", byKey(VK_DOWN, ssShift)},
        {"Up", "Zed Cay Dan Eva", "Cay Dan Eva", byKey(VK_UP, ssShift)},
        {"Page Down", "Ann Zed Cay Dan", "Ann", byKey(VK_NEXT, ssShift)},
        {"Page Up", "Zed Cay Dan Eva", "Cay Dan Eva", byKey(VK_PRIOR, ssShift)},
        {"End", "Ann Zed Cay Dan", "Ann", byKey(VK_END, ssShift | ssCtrl)},
        {"Home", "Zed Cay Dan Eva", "Cay Dan Eva", byKey(VK_HOME, ssShift | ssCtrl)},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& way : ways)
            for (const char* name : {"Zed", "Bobby"}) {
                SCOPED_TRACE(testing::Message() << loading << ' ' << way.Name << ' ' << name);
                Show("Ann Bob Cay Dan Eva", TLoading(loading));
                Click(1);
                Write(name);
                way.Choose();
                desktop.Answer(IDOK);
                desktop.Key(VK_DELETE, ssCtrl);
                EXPECT_EQ(File(), *name == 'Z' ? way.LeftByZed : way.LeftByBobby);
            }
}

// Who gets the focus from several others isn't selected himself.
TEST_F(RightRecordTest, SelectsFromWhoStaysWhereHeIs) {
    View->OptionsSelection()->SetMultiSelect(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("Ann Bob Cay Dan Eva", TLoading(loading));
        OrderInDataset();
        Click(1, 0, ssShift);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        desktop.Type("Caya");
        desktop.Key(VK_DOWN, ssShift);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "Eva");
    }
}

TEST_F(RightRecordTest, SelectsFromWhoWasChosenLast) {
    View->OptionsSelection()->SetMultiSelect(true);
    View->OptionsData()->Appending = true;
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"one by one",
         [&] {
             View->Navigator().DoAction(nbNext);
             View->Navigator().DoAction(nbNext);
         }},
        {"by Enter",
         [&] {
             View->OptionsBehavior()->GoToNextCellOnEnter = View->OptionsBehavior()->FocusCellOnCycle = true;
             for (int cell = 0; cell < 6; ++cell) {
                 desktop.Key(VK_F2);
                 desktop.Key(VK_RETURN);
             }
             View->OptionsBehavior()->GoToNextCellOnEnter = false;
         }},
        {"by a bookmark", [&] { View->Navigator().DoAction(nbGotoBookmark); }},
        {"by typing",
         [&] {
             View->OptionsBehavior()->SetIncSearch(true);
             desktop.Type("C");
             View->OptionsBehavior()->SetIncSearch(false);
         }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [name, goToC] : ways) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << name);
            Show("A B C D E", TLoading(loading));
            Click(2);
            View->Navigator().DoAction(nbSaveBookmark);
            Click(0);
            desktop.Key(VK_ESCAPE);
            goToC();
            Click(3, 0, ssShift);
            desktop.Answer(IDOK);
            desktop.Key(VK_DELETE, ssCtrl);
            EXPECT_EQ(File(), "A B E");

            desktop.Key(VK_UP, ssShift);
            desktop.Key(VK_END, ssShift | ssCtrl);
            desktop.Key(VK_DOWN, ssShift); // begins another one
            desktop.Type("F");
            desktop.Answer(IDOK);
            desktop.Key(VK_DELETE, ssCtrl);
            EXPECT_EQ(File(), "A B E");
        }
}

TEST_F(RightRecordTest, SelectsWhoIsLoadedOnTheWay) {
    View->OptionsSelection()->SetMultiSelect(true);
    View->DataController()->DataModeController()->SetGridModeBufferCount(1);
    Show("A B C D E F", InGridMode);
    for (int i = 0; i < 4; ++i)
        View->Navigator().DoAction(nbNext);
    desktop.Answer(IDOK);
    desktop.Key(VK_DELETE, ssCtrl);
    EXPECT_EQ(File(), "A B C D F");
}

// Where the dataset's cursor went from him, nobody has chosen.
TEST_F(RightRecordTest, SelectsFromWhoIsSeenWhereOneWasHidden) {
    View->OptionsSelection()->SetMultiSelect(true);
    Table->SetFilter("name < 'X'");
    Table->SetFiltered(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show("D A E C B", TLoading(loading));
        Click(1);
        Write("Y");
        View->Navigator().DoAction(nbPost);
        desktop.Process();
        Click(2, 0, ssShift);
        desktop.Answer(IDOK);
        desktop.Key(VK_DELETE, ssCtrl);
        EXPECT_EQ(File(), "A E Y");
    }
}

// Whoever types goes on with a new record, and with none of the others.
TEST_F(RightRecordTest, TypesOnInTheRowForNewRecordsWhateverTheProgramDoes) {
    View->OptionsView()->SetNewItemRow(true);
    const std::function<void()> acts[] = {
        [&] { Table->Cancel(); },
        [&] { View->DataController()->SetKeyFieldNames("code"); },
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& act : acts)
            for (const char* begun : {"", "Ce"}) {
                SCOPED_TRACE(testing::Message() << loading << ' ' << &act - acts << ' ' << begun);
                Show("Ann Bob", TLoading(loading));
                Click(TcxCustomGridRecord::NewItemRow);
                if (*begun)
                    desktop.Type(begun);
                if (Table->IsEditing() || &act != acts)
                    act();
                desktop.Process();
                desktop.Type("d");
                EXPECT_EQ(File(), *begun && &act != acts ? "Ann Bob Ced" : "Ann Bob d");
            }
}

// The program changes each record in a loop while one of them is typed into.
TEST_F(RightRecordTest, ALoopOverAllRecordsLeavesWhatIsTypedInItsOwn) {
    for (const bool silent : {false, true})
        for (int loading = 0; loading < LoadingCount; ++loading) {
            SCOPED_TRACE(testing::Message() << loading << ' ' << silent);
            Show("Ann Bob Cay", TLoading(loading));
            Click(1);
            Write("Be");
            const QString place = Table->Bookmark();
            if (silent)
                Table->DisableControls();
            for (Table->First(); !Table->Eof(); Table->Next()) {
                Table->Edit();
                Table->FieldByName("city")->SetText("x");
                Table->Post();
            }
            Table->SetBookmark(place);
            if (silent)
                Table->EnableControls();
            desktop.Process();
            desktop.Type("n");
            EXPECT_EQ(File(), "Ann Ben Cay");
            EXPECT_EQ(File("city"), "x x x");
        }
}

// The record that is typed into goes: what else is typed isn't meant for another one.
TEST_F(RightRecordTest, TypesIntoNobodyElseWhenTheRecordGoes) {
    const std::function<void()> begins[] = {
        [&] { desktop.Key(VK_INSERT); },
        [&] { View->Controller().AddNewRecord(/*append*/ true); },
        [&] { Click(1); },
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& begin : begins)
            for (const auto end : {&TDataSet::Cancel, &TDataSet::Delete}) {
                SCOPED_TRACE(testing::Message() << loading << ' ' << &begin - begins);
                Show("Ann Bob Cay", TLoading(loading));
                desktop.Key(VK_ESCAPE);
                begin();
                Write("Den");
                (Table.get()->*end)();
                desktop.Process();
                desktop.Type("is");
                const bool wasNew = &begin != std::end(begins) - 1;
                const bool goes = wasNew || end == &TDataSet::Delete;
                EXPECT_EQ(File(), wasNew ? "Ann Bob Cay" : goes ? "Ann Cay" : "Ann is Cay");
                Click(0);
                Write("Amy"); // he has seen it
                EXPECT_TRUE(File().startsWith("Amy"));
            }
}

} // namespace

// Also where the next one isn't loaded yet.
TEST_F(RightRecordTest, KeysLeadOnBeyondTheLoadedRecords) {
    QStringList people;
    for (char letter = 'A'; letter <= 'Z'; ++letter)
        people << QString(QChar(letter)) + "n";
    View->DataController()->DataModeController()->SetGridModeBufferCount(1);
    for (const int way : {VK_DOWN, VK_UP})
        for (int place = 1; place < 25; ++place) {
            SCOPED_TRACE(place);
            Show(people.join(' '), InGridMode);
            desktop.Key(VK_ESCAPE);
            desktop.Key(way == VK_DOWN ? VK_HOME : VK_END, ssCtrl);
            for (int i = 0; i < place; ++i)
                desktop.Key(way);
            Write(way == VK_DOWN ? "Aa" : "Zz"); // sorted to where the way came from
            desktop.Key(way);
            Write("X");
            QStringList expected = people;
            expected[way == VK_DOWN ? place : 25 - place] = way == VK_DOWN ? "Aa" : "Zz";
            expected[way == VK_DOWN ? place + 1 : 24 - place] = "X";
            EXPECT_EQ(File(), expected.join(' '));
        }
}
