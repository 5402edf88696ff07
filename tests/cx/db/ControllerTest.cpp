#include "BoundTable.h"
#include "Handlers.h"

#include <gtest/gtest.h>

namespace {

constexpr const char* Letters = "CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT);"
                                "INSERT INTO t (name) VALUES ('a'), ('b'), ('c'), ('d'), ('e'), ('f')";

TEST(DBController, TwoOfThemMoveTogether) {
    TBoundTables tables(Letters);
    const auto a = tables.Show({"id", "name"}), b = tables.Show({"name", "id"});
    tables.Table->SetActive(true);
    EXPECT_EQ(a->Shown(), "*1:a 2:b 3:c 4:d 5:e 6:f");
    a->MoveToRow(3);
    EXPECT_EQ(b->CurrentRowIndex(), 3);
    EXPECT_EQ(tables.Table->RecNo(), 4);
    int reloads = 0;
    b->OnDataChanged = [&](QObject*) { ++reloads; };
    a->ChangeSortOrder(1, soDescending);
    a->MoveToRow(-1); // the cursor is always at one of them
    EXPECT_EQ(a->Shown(), "6:f 5:e *4:d 3:c 2:b 1:a");
    a->MoveToRow(0);
    EXPECT_EQ(b->CurrentRowIndex(), 5);
    EXPECT_EQ(reloads, 0);
}

TEST(DBController, FocusesTheNeighbourOfADeletedRecordThoughItFollowsNobody) {
    TBoundTables tables(Letters);
    const auto a = tables.Show({"id", "name"}, "id");
    a->DataModeController()->SetSyncMode(false);
    tables.Table->SetActive(true);
    a->MoveToRow(2);
    tables.Table->DeleteRecords({"3"});
    EXPECT_EQ(a->Shown(), "1:a 2:b *4:d 5:e 6:f");
}

TEST(DBController, KeepsItsRecordWhenOthersAddSomeThoughItFollowsNobody) {
    TBoundTables tables(Letters);
    const auto a = tables.Show({"id", "name"}, "id");
    a->DataModeController()->SetSyncMode(false);
    tables.Table->SetActive(true);
    a->MoveToRow(2);
    tables.Base->Execute("INSERT INTO t VALUES (0, 'x')");
    tables.Table->Refresh();
    EXPECT_EQ(a->Shown(), "0:x 1:a 2:b *3:c 4:d 5:e 6:f");
}

// The rows get other numbers then, but the people are known by their names.
TEST(DBController, SelectsThePeopleWhoWereWhenTheirTableIsFilledAnew) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        TBoundTables tables("CREATE TABLE t (name TEXT PRIMARY KEY, city TEXT);"
                            "INSERT INTO t VALUES ('Ann', 'Oslo'), ('Bob', 'Rome'), ('Cid', 'Oslo'),"
                            " ('Dan', 'Kyiv')");
        const auto people = tables.Show({"name", "city"});
        people->DataModeController()->SetGridMode(gridMode);
        people->Selection().SetMultiSelect(true);
        tables.Table->SetActive(true);
        people->MoveToRow(1);
        for (const int row : {0, 3})
            people->Selection().ChangeRowSelection(row, true);
        for (const char* names :
             {"('Dan'), ('Cid'), ('Eva'), ('Bob')", "('Eva'), ('Bob'), ('Cid'), ('Dan')"}) {
            tables.Base->Execute(QString("DELETE FROM t; INSERT INTO t (name) VALUES %1").arg(names));
            tables.Table->Refresh();
            EXPECT_EQ(VarToStr(people->ValueAt(people->CurrentRecordIndex(), 0)), "Bob");
            EXPECT_EQ(people->Selection().SelectedRowCount(), 1);
        }
        people->Editing().DeleteSelectedRows();
        EXPECT_EQ(people->Shown({0}).remove('*'), "Eva Bob Cid");
    }
}

// By the time they hear of it, the next edit has begun.
TEST(DBController, CatchUpWithWhatHappenedUnseen) {
    TBoundTables tables(Letters);
    const auto a = tables.Show({"id", "name"}, "id");
    TDataSet& table = *tables.Table;
    table.SetActive(true);
    const auto silently = [&](const std::function<void()>& act) {
        table.DisableControls();
        act();
        table.EnableControls();
    };
    silently([&] {
        table.Refresh();
        table.Edit();
        tables.Field("name").SetValue("x");
    });
    table.Post();
    EXPECT_EQ(a->Shown(), "*1:x 2:b 3:c 4:d 5:e 6:f");
    silently([&] {
        table.SetRecNo(3);
        table.Edit();
        tables.Field("name").SetValue("y");
        table.Post();
        table.Insert(); // before the one that changed
    });
    table.Cancel();
    EXPECT_EQ(a->Shown(), "1:x 2:b *3:y 4:d 5:e 6:f");
}

// Nobody has heard yet that the other one has gone.
TEST(DBController, ShowsOneRecordWhereANewOneGetsTheNumberOfAnother) {
    for (const char* keys : {"", "id"})
        for (const bool isNew : {true, false}) {
            TBoundTables tables(Letters);
            const auto a = tables.Show({"id", "name"}, keys);
            tables.Table->SetActive(true);
            tables.Base->Execute("DELETE FROM t WHERE id = 6");
            isNew ? tables.Table->Append() : tables.Table->Edit();
            tables.Field("name").SetValue("new");
            if (!isNew)
                tables.Field("id").SetValue(6);
            tables.Table->Post();
            EXPECT_EQ(a->Shown(), isNew ? "1:a 2:b 3:c 4:d 5:e *6:new" : "2:b 3:c 4:d 5:e *6:new");
        }
}

// Counts how often fields are read for a display text, which happens once for each record that is read.
struct TReadings {
    int Count = 0;

    explicit TReadings(TField& field) {
        field.OnGetText = [this](TField* source, QString& text, bool) {
            ++Count;
            text = VarToStr(source->Value());
        };
    }
};

TEST(DBController, SmartRefreshReadsOnlyTheEditedRecord) {
    TBoundTables tables(Letters);
    const auto a = tables.Show({"id", "name"}, "id");
    a->DataModeController()->SetSmartRefresh(true);
    tables.Table->SetActive(true);
    TReadings readings(tables.Field("name"));
    EXPECT_EQ(std::exchange(readings.Count, 0), 6);

    a->Editing().AppendNew();
    a->Editing().PutEditValue(1, "g", TcxEditedForm::Value);
    a->Editing().PostEditing();
    EXPECT_EQ(a->Shown(), "1:a 2:b 3:c 4:d 5:e 6:f *7:g");
    EXPECT_LT(readings.Count, 6);

    a->ChangeSortOrder(1, soDescending);
    readings.Count = 0;
    a->MoveToRow(0);
    a->Editing().PutEditValue(1, "bb", TcxEditedForm::Value);
    a->Editing().PostEditing();
    EXPECT_EQ(a->Shown(), "6:f 5:e 4:d 3:c *7:bb 2:b 1:a");
    EXPECT_LT(readings.Count, 6);
    a->Editing().DeleteFocusedRow();
    EXPECT_EQ(a->Shown().remove('*'), "6:f 5:e 4:d 3:c 2:b 1:a");
    EXPECT_LT(readings.Count, 6);
}

TEST(DBController, KeysOfSeveralFields) {
    TBoundTables tables("CREATE TABLE t (a INTEGER, b TEXT, c TEXT);"
                        "INSERT INTO t VALUES (1, 'x', 'p'), (1, 'X', 'q'), (2, 'x', 'r')");
    const auto table = tables.Show({"c", "b"}, "a;b");
    tables.Table->SetActive(true);
    EXPECT_EQ(table->FindRecordByKeys(TVariant::Array({1, "X"})), 1);
    EXPECT_EQ(table->FindRecordByKeys(TVariant::Array({3, "x"})), -1);
    EXPECT_EQ(table->FindRecordByKeys(TVariant::Array({"?", "x"})), -1);
    EXPECT_EQ(table->FindRecordByKeys(1), -1);
    EXPECT_TRUE(table->LocateByKey(TVariant::Array({2, "x"})));
    EXPECT_EQ(table->Shown({0}), "p q *r");
    EXPECT_EQ(tables.Table->RecNo(), 3);
}

TEST(DBController, LeadsToRecordsWhoseKeyIsStillMissing) {
    TBoundTables tables("CREATE TABLE t (id INTEGER, name TEXT); INSERT INTO t VALUES (1, 'a'), (NULL, 'b')");
    const auto table = tables.Show({"id", "name"}, "id");
    tables.Table->SetActive(true);
    EXPECT_TRUE(table->MoveToRow(1));
    EXPECT_EQ(table->Shown(), "1:a *:b");
}

TEST(DBController, LeadsToEachOfAQuerysRecordsWithEqualKeys) {
    TBoundTables tables("CREATE TABLE t (id INTEGER PRIMARY KEY, code TEXT);"
                        "INSERT INTO t (code) VALUES ('x'), (NULL), ('x'), (NULL)");
    const auto query = NewOwned<TDbQuery>(nullptr);
    query->SetDatabase(tables.Base.get());
    query->SQL = "SELECT * FROM t";
    query->SetActive(true);
    tables.Source->SetDataSet(query.get());
    const auto table = tables.Show({"id"}, "code");
    for (const int row : {2, 3, 0, 1}) {
        table->MoveToRow(row);
        EXPECT_EQ(table->CurrentRowIndex(), row);
        EXPECT_EQ(query->RecNo(), row + 1);
    }
    EXPECT_TRUE(table->Editing().EditCapabilities() == ecNavigate); // nobody writes into a query
}

// Also where the table is grouped by what its numbers lead to.
TEST(DBController, LeavesTheNumberOfANewRecordToTheDatabase) {
    TBoundTables tables("CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT);"
                        "INSERT INTO t (name) VALUES ('a'), ('b');"
                        "CREATE TABLE notes (id INTEGER, note TEXT); INSERT INTO notes VALUES (2, 'x')");
    const auto notes = NewOwned<TDbTable>(nullptr);
    notes->SetDatabase(tables.Base.get());
    notes->TableName = "notes";
    notes->SetActive(true);
    for (const char* name : {"id", "name", "note"}) {
        auto* field = New<TField>(tables.Table.get());
        field->FieldName = name;
        field->SetDataSet(tables.Table.get());
    }
    tables.Field("note").SetLookup({"id", notes.get(), "id", "note"});
    const auto table = tables.Show({"id", "name", "note"});
    tables.Table->SetActive(true);
    table->Groups().MoveItemToLevel(1, 0);
    for (const int item : {0, 2}) {
        table->Groups().MoveItemToLevel(item, 1);
        table->MoveToRecord(1);
        table->Editing().InsertNew();
        EXPECT_EQ(tables.Field("name").Value(), TVariant("b"));
        table->Editing().PutEditValue(1, "c", TcxEditedForm::Value);
        table->Editing().PostEditing();
        EXPECT_EQ(tables.Field("id").Value(), TVariant(item == 0 ? 3 : 4));
        table->Groups().MoveItemToLevel(item, -1);
    }
}

TEST(DBController, LookedUpValuesAreKnownByTheirKeys) {
    TBoundTables tables(
        "CREATE TABLE t (id INTEGER PRIMARY KEY, team INTEGER); INSERT INTO t VALUES (1, 8), (2, 7);"
        "CREATE TABLE teams (id INTEGER PRIMARY KEY, name TEXT);"
        "INSERT INTO teams VALUES (7, 'Reds'), (8, 'Blues')");
    const auto teams = NewOwned<TDbTable>(nullptr);
    teams->SetDatabase(tables.Base.get());
    teams->TableName = "teams";
    teams->SetActive(true);
    for (const char* name : {"id", "team", "team name"}) {
        auto* field = New<TIntegerField>(tables.Table.get());
        field->FieldName = name;
        field->SetDataSet(tables.Table.get());
    }
    tables.Field("team name").SetLookup({"team", teams.get(), "id", "name"});
    const auto table = tables.Show({"id", "team name", "team"});
    tables.Table->SetActive(true);
    EXPECT_EQ(table->Shown(), "*1:Blues 2:Reds");
    EXPECT_EQ(table->ItemFilterFieldName(table->ItemObject(1)), "team");
    EXPECT_EQ(table->ReadFieldValue(0, *table->Fields().FieldAt(1)), TVariant(8));

    EXPECT_FALSE(table->Editing().CanEditItem(1)); // as a text
    ASSERT_TRUE(table->Editing().CanEditItem(2));
    EXPECT_TRUE(table->Provider().PutEditValue(0, *table->Fields().FieldAt(1), TcxEditedForm::Key, 7));
    table->Editing().PostEditing();
    EXPECT_EQ(table->Shown(), "*1:Reds 2:Reds");

    table->Filter()->CreateItemIn(nullptr, table->ItemObject(1), focEqual, 7, "Reds");
    table->Filter()->SetActive(true);
    EXPECT_EQ(table->RowTotal(), 2);
}

TEST(DBController, WithoutSyncTheCursorStaysWhereItIs) {
    TBoundTables tables(Letters);
    const auto table = tables.Show({"id", "name"});
    table->DataModeController()->SetSyncMode(false);
    tables.Table->SetActive(true);
    table->MoveToRow(2);
    EXPECT_EQ(tables.Table->RecNo(), 1);
    EXPECT_FALSE(table->Editing().CanEditItem(1));
    tables.Table->Edit();
    tables.Field("name").SetValue("x");
    EXPECT_EQ(table->Shown(), "1:a 2:b *3:c 4:d 5:e 6:f");
    tables.Table->Post();
    EXPECT_EQ(table->Shown().remove('*'), "1:x 2:b 3:c 4:d 5:e 6:f");
    table->DataModeController()->SetSyncMode(true);
    EXPECT_EQ(table->CurrentRowIndex(), 0);
}

// Saving the record that is left may put it elsewhere.
TEST(DBController, LeavesAnEditForTheRecordThatWasChosen) {
    for (const bool gridMode : {false, true})
        for (const bool hasNewRow : {false, true})
            for (const int chosen : {0, 2, 5}) {
                SCOPED_TRACE(testing::Message() << gridMode << hasNewRow << chosen);
                TBoundTables tables(Letters);
                tables.Table->IndexFieldNames = "name";
                const auto a = tables.Show({"id", "name"}), b = tables.Show({"name", "id"});
                a->DataModeController()->SetGridMode(gridMode);
                a->Editing().EnableNewRow(hasNewRow);
                tables.Table->SetActive(true);
                const auto leave = [&](const char* name) {
                    a->Editing().PutEditValue(1, name, TcxEditedForm::Value);
                    int row = 0;
                    while (VarToStr(a->ValueAt(row, 0)).toInt() != chosen + 1)
                        ++row;
                    a->MoveToRow(row);
                    EXPECT_EQ(tables.Field("id").Value(), TVariant(chosen + 1)) << name;
                    EXPECT_EQ(a->ValueAt(a->CurrentRecordIndex(), 0), TVariant(chosen + 1)) << name;
                    EXPECT_EQ(b->ValueAt(b->CurrentRecordIndex(), 1), TVariant(chosen + 1)) << name;
                };
                a->Editing().AppendNew();
                leave("aa");
                a->MoveToRow(4);
                a->Editing().InsertNew();
                leave("z");
                a->MoveToRow(1);
                leave("y");
            }
}

TEST(DBController, HasNoNewRecordAfterAHandlerHasTakenItBack) {
    TBoundTables tables(Letters);
    const auto table = tables.Show({"id", "name"});
    tables.Table->SetActive(true);
    table->OnBeforeInsert = [&](QObject*) { tables.Table->Cancel(); };
    table->Editing().AppendNew();
    EXPECT_EQ(table->Shown(), "1:a 2:b 3:c 4:d 5:e *6:f");
}

TEST(DBController, JoinsADataSetWhereItsCursorStands) {
    TBoundTables tables(Letters);
    const auto a = tables.Show({"id", "name"}), b = tables.Show({"id", "name"});
    b->SetDataSource(nullptr);
    tables.Table->SetActive(true);
    tables.Table->Last();
    b->SetDataSource(tables.Source.get());
    tables.Table->MoveBy(-2);
    EXPECT_EQ(b->Shown(), "1:a 2:b 3:c *4:d 5:e 6:f");
    tables.Source->SetDataSet(nullptr);
    tables.Source->SetDataSet(tables.Table.get());
    tables.Table->MoveBy(-2);
    EXPECT_EQ(a->Shown(), "1:a *2:b 3:c 4:d 5:e 6:f");
    EXPECT_EQ(b->Shown(), a->Shown());
}

// All its records are read then.
TEST(DBController, JoinsADataSetOnceWhatOthersEditThereIsSaved) {
    for (const bool hasSource : {false, true}) {
        TBoundTables tables(Letters);
        tables.Table->SetActive(true);
        const auto late = NewOwned<TBoundTable>(nullptr);
        const auto source = NewOwned<TDataSource>(nullptr);
        late->SetDataSource(hasSource ? source.get() : nullptr);
        tables.Table->Edit();
        tables.Field("name").SetValue("x");
        hasSource ? source->SetDataSet(tables.Table.get()) : late->SetDataSource(tables.Source.get());
        EXPECT_EQ(tables.Field("name").Value(), TVariant("x"));
    }
}

// What is edited there is saved first.
TEST(DBController, TakesNoSourceThatGoesMeanwhile) {
    TBoundTables tables(Letters);
    tables.Table->SetActive(true);
    const QPointer<TDataSource> source = New<TDataSource>(nullptr);
    source->SetDataSet(tables.Table.get());
    struct TLink : TDataLink {
        QPointer<TDataSource> Source;
        void EditingChanged() override {
            if (!DataSet()->IsEditing())
                Free(Source);
        }
    } link;
    link.SetDataSource(tables.Source.get());
    link.Source = source;
    tables.Table->Edit();
    tables.Field("name").SetValue("x");
    const auto late = NewOwned<TBoundTable>(nullptr);
    late->SetDataSource(source);
    EXPECT_FALSE(source);
    EXPECT_FALSE(late->DataSource());
}

TEST(DBController, DeletesWhatIsLeftOfTheSelection) {
    TBoundTables tables(Letters);
    const auto table = tables.Show({"id", "name"}, "id");
    table->Selection().SetMultiSelect(true);
    tables.Table->SetActive(true);
    table->Selection().ChangeRowSelection(1, true);
    table->Selection().ChangeRowSelection(4, true);
    tables.Base->Execute("DELETE FROM t WHERE id = 5"); // somebody else
    table->Editing().DeleteSelectedRows();
    tables.Table->Refresh();
    EXPECT_EQ(table->Shown().remove('*'), "1:a 3:c 4:d 6:f");
}

// People in groups by their city.
class DBGroupsTest : public testing::Test {
protected:
    DBGroupsTest() {
        Tables.Table->SetActive(true);
        People->Groups().MoveItemToLevel(1, 0);
    }
    QString Focused() const { // a person, or the city of a group
        const TcxRowInfo row = People->FillRowInfo(People->CurrentRowIndex());
        return VarToStr(People->ValueAt(row.RecordIndex, row.Level == 0));
    }
    void MoveAll() { // then Kyiv has Eva, Minsk Bob, Oslo Cay and Dan, Rome Ann
        Tables.Base->Execute("UPDATE t SET city = CASE name WHEN 'Ann' THEN 'Rome' WHEN 'Bob' THEN 'Minsk'"
                             " WHEN 'Eva' THEN 'Kyiv' ELSE city END");
        Tables.Table->Refresh();
    }

    TBoundTables Tables{"CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, city TEXT);"
                        "INSERT INTO t (name, city) VALUES ('Ann', 'Kyiv'), ('Bob', 'Kyiv'), ('Cay', 'Oslo'),"
                        "('Dan', 'Oslo'), ('Eva', 'Rome')"};
    const Owned<TBoundTable> People = Tables.Show({"name", "city"});
};

TEST_F(DBGroupsTest, LeaveTheFocusToTheNextOne) {
    People->Selection().SetMultiSelect(true);
    People->Groups().ExpandAll(false);
    People->Groups().ExpandRow(0, true, false);
    People->MoveToRow(3);
    EXPECT_EQ(Focused(), "Oslo");
    People->Selection().ChangeRowSelection(1, true);
    People->Editing().DeleteSelectedRows();
    EXPECT_EQ(Focused(), "Oslo");
    People->Editing().DeleteFocusedRow();
    EXPECT_EQ(Focused(), "Rome");
    People->Editing().DeleteFocusedRow();
    EXPECT_EQ(Focused(), "Bob");
}

// The dataset's cursor goes to its own neighbour, which may be anywhere in the table.
TEST_F(DBGroupsTest, LeaveTheFocusToTheLastRowThatStaysWhenNoneFollows) {
    MoveAll();
    People->Selection().SetMultiSelect(true);
    People->Groups().ExpandAll(true);
    People->MoveToRow(7);
    EXPECT_EQ(Focused(), "Rome");
    People->Editing().DeleteFocusedRow();
    EXPECT_EQ(Focused(), "Dan");
    for (const int row : {4, 6}) // all of Oslo, though Cay by its group only
        People->Selection().ChangeRowSelection(row, true);
    People->Editing().DeleteSelectedRows();
    EXPECT_EQ(Focused(), "Bob");
}

TEST_F(DBGroupsTest, LeaveTheFocusToTheNextOneWhenAllTheirRecordsAreDeleted) {
    MoveAll();
    People->Selection().SetMultiSelect(true);
    People->Groups().ExpandAll(true);
    People->MoveToRow(4);
    EXPECT_EQ(Focused(), "Oslo");
    for (const int row : {5, 6})
        People->Selection().ChangeRowSelection(row, true);
    People->Editing().DeleteSelectedRows();
    EXPECT_EQ(Focused(), "Rome");
}

TEST_F(DBGroupsTest, KeepTheFocusWhenOthersAddRecords) {
    People->Groups().ExpandAll(true);
    People->MoveToRow(3);
    EXPECT_EQ(Focused(), "Oslo");
    for (const char* person : {"6, 'Fay', 'Kyiv'", "0, 'Guy', 'Kyiv'", "-1, 'Hal', 'Oslo'"}) {
        Tables.Base->Execute(QString("INSERT INTO t VALUES (%1)").arg(person));
        Tables.Table->Refresh();
        EXPECT_EQ(Focused(), "Oslo");
    }
}

// Deleting what has the focus must not mean a whole group that nobody chose.
TEST_F(DBGroupsTest, KeepTheFocusWhileTheFocusedRecordIsOneOfThem) {
    const std::pair<const char*, QString> cases[] = {
        {"UPDATE t SET city = 'Kyiv' WHERE name = 'Dan'", "Oslo"},
        {"UPDATE t SET city = 'Kyiv' WHERE name = 'Cay'", "Cay"},
        {"UPDATE t SET city = 'Rome' WHERE name = 'Cay'", "Cay"},
        {"UPDATE t SET city = 'Bern' WHERE name = 'Cay'", "Cay"},
        {"UPDATE t SET city = 'Rome' WHERE city = 'Oslo'", "Cay"},
        {"DELETE FROM t WHERE name = 'Cay'", "Oslo"},
    };
    for (const bool open : {true, false})
        for (const bool all : {false, true}) // records are read again, as too many have changed
            for (const auto& [change, focused] : cases) {
                SCOPED_TRACE(change);
                Tables.Base->Execute("DELETE FROM t; INSERT INTO t VALUES (1, 'Ann', 'Kyiv'),"
                                     "(2, 'Bob', 'Kyiv'), (3, 'Cay', 'Oslo'), (4, 'Dan', 'Oslo'),"
                                     "(5, 'Eva', 'Rome')");
                Tables.Table->Refresh();
                People->Groups().ExpandAll(open);
                for (const int row : {0, open ? 3 : 1}) // brings the cursor to the first one there
                    People->MoveToRow(row);
                EXPECT_EQ(Focused(), "Oslo");
                Tables.Base->Execute(change);
                if (all)
                    Tables.Base->Execute(
                        "WITH RECURSIVE n(i) AS (SELECT 9 UNION SELECT i + 1 FROM n LIMIT 1001)"
                        " INSERT INTO t SELECT i, 'Zoe', 'Zug' FROM n");
                Tables.Table->Refresh();
                EXPECT_EQ(Focused(), focused) << all;
            }
}

TEST_F(DBGroupsTest, FollowTheCursorThoughOneOfThemHadTheFocus) {
    People->Groups().ExpandAll(false);
    People->MoveToRow(1);
    EXPECT_EQ(Focused(), "Oslo");
    People->BeginPreservingUpdate();
    Tables.Table->Last();
    Tables.Base->Execute("UPDATE t SET city = 'Oslo' WHERE name = 'Bob'");
    Tables.Table->Refresh();
    People->EndPreservingUpdate();
    EXPECT_EQ(Focused(), "Rome");
}

// Two columns of one field keep its values once.
TEST(DBController, ItemsShareAField) {
    TBoundTables tables(Letters);
    const auto table = tables.Show({"name", "NAME", "id"});
    tables.Table->SetActive(true);
    EXPECT_EQ(table->Fields().FieldAt(1)->ReferenceField(), table->Fields().FieldAt(0));
    EXPECT_EQ(table->Shown().left(4), "*a:a");
    table->ChangeItemFieldName(0, "id");
    EXPECT_EQ(table->Shown().left(4), "*1:a");
    table->ChangeItemFieldName(0, "");
    EXPECT_EQ(table->Shown().left(3), "*:a");
    EXPECT_EQ(table->FieldOfItem(0), nullptr);
    table->DropItem(table->ItemObject(1));
    EXPECT_THROW(table->ChangeItemFieldName(5, "id"), EcxInvalidDataControllerOperation);
    tables.Table->SetActive(false);
    EXPECT_EQ(table->FieldOfItem(1), nullptr);
    EXPECT_EQ(table->RowTotal(), 0);
}

// Grid mode

class GridModeTest : public testing::Test {
protected:
    GridModeTest() {
        Table->DataModeController()->SetGridMode(true);
        Table->DataModeController()->SetGridModeBufferCount(3);
        Table->Selection().SetMultiSelect(true);
        Tables.Table->SetActive(true);
    }

    TBoundTables Tables{Letters};
    Owned<TBoundTable> Table = Tables.Show({"name"});
};

TEST_F(GridModeTest, LoadsOnlyWhatIsAroundTheCursor) {
    EXPECT_EQ(Table->Shown({0}), "*a b c");
    Tables.Table->MoveBy(3);
    EXPECT_EQ(Table->Shown({0}), "b c *d");
    Table->ScrollGridModeBuffer(1);
    EXPECT_EQ(Table->Shown({0}), "c d *e");
    Table->ScrollGridModeBuffer(-1);
    EXPECT_EQ(Table->Shown({0}), "*b c d");
    Table->DataModeController()->SetGridModeBufferCount(-5);
    EXPECT_EQ(Table->DataModeController()->GridModeBufferCount(), 0);
    EXPECT_EQ(Table->Shown({0}), "a *b c d e f");
    Table->Info().ChangeGroupIndex(Table->Fields().FieldAt(0), 0); // needs all of them
    EXPECT_FALSE(Table->InGridMode());
}

TEST_F(GridModeTest, GoesOnWithTheNextRecordAfterADeletedOne) {
    Table->MoveToRow(2);
    Table->Editing().DeleteFocusedRow();
    EXPECT_EQ(Tables.Table->RecNo(), 3);
    EXPECT_EQ(VarToStr(Tables.Field("name").Value()), "d");
}

TEST_F(GridModeTest, KnowsWhetherANewRecordIsTheFirst) {
    Table->Editing().InsertNew();
    EXPECT_TRUE(Table->AtFirstRow());
    Tables.Table->Last();
    Tables.Table->MoveBy(-3);
    Table->Editing().InsertNew();
    EXPECT_EQ(Table->Shown({0}), "* c d");
    EXPECT_FALSE(Table->AtFirstRow());
}

// Else what is done to one of them would be done to another.
TEST_F(GridModeTest, RecordsLieInPlaceWhenAllAreLoadedAfterANewOne) {
    Table->Editing().InsertNew();
    Table->Editing().PutEditValue(0, "g", TcxEditedForm::Value);
    Table->Editing().PostEditing();
    Table->DataModeController()->SetGridMode(false);
    Table->MoveToRow(3);
    Tables.Table->Edit();
    Tables.Table->Post();
    EXPECT_EQ(Table->Shown({0}), "a b c *d e f g");
}

TEST_F(GridModeTest, AnotherWindowLeavesTheEditorAlone) {
    Tables.Table->MoveBy(2);
    Table->Editing().PutEditValue(0, "x", TcxEditedForm::Value);
    EXPECT_TRUE(Table->Provider().EditRecord(2));
    Table->DataModeController()->SetGridModeBufferCount(1);
    EXPECT_EQ(Table->Shown({0}), "*x");
    EXPECT_EQ(Table->Editing().EditingRecordIndex(), 0);
    EXPECT_TRUE(Table->Provider().IsEditStarted()); // what is still typed there will be saved
}

TEST_F(GridModeTest, SearchesAllRecords) {
    Tables.Table->Last();
    EXPECT_TRUE(Table->Search().StartSearch(0, "B"));
    EXPECT_EQ(Tables.Table->RecNo(), 2);
    EXPECT_TRUE(Table->Search().StartSearch(0, "b"));
    EXPECT_FALSE(Table->Search().SearchNext(true));
    EXPECT_FALSE(Table->Search().SearchNext(false));
    EXPECT_FALSE(Table->Search().StartSearch(0, "x"));
    EXPECT_EQ(Tables.Table->RecNo(), 2);
}

TEST_F(GridModeTest, SelectsRecordsThatArentLoaded) {
    const auto selected = [this] {
        QStringList texts;
        Table->VisitRows(
            true, [&](int, const TcxRowInfo& row) { texts += VarToStr(Table->ValueAt(row.RecordIndex, 0)); });
        return texts.join(' ');
    };
    Table->Selection().ChangeRowSelection(1, true);
    Table->Selection().ChangeSelectionAnchor(1);
    Tables.Table->Last();
    Table->Selection().ChangeRowSelection(2, true);
    EXPECT_EQ(selected(), "b f");
    EXPECT_EQ(Tables.Table->RecNo(), 6);
    EXPECT_EQ(Table->Selection().SelectedRowCount(), 2);
    EXPECT_EQ(Table->Selection().SelectedRowIndex(0), -1);
    EXPECT_EQ(Table->Selection().SelectedRowIndex(1), 2);
    Table->Selection().SelectToRow(0, true);
    EXPECT_EQ(selected(), "b c d f");
    Table->Selection().SelectToRow(1, false);
    EXPECT_EQ(selected(), "b c d e");
    Tables.Base->Execute("DELETE FROM t WHERE name = 'c'");
    Tables.Table->Refresh();
    EXPECT_EQ(selected(), "b d e");
    Table->Editing().DeleteSelectedRows();
    EXPECT_EQ(Table->Shown({0}).remove('*'), "a f");
    EXPECT_EQ(Table->Selection().SelectedRowCount(), 0);
    Table->Selection().SelectAllRows();
    Tables.Table->First();
    EXPECT_EQ(selected(), "a f");
    EXPECT_EQ(Tables.Table->RecNo(), 1); // the cursor has come back
}

// Whether it is new or gets another key.
TEST_F(GridModeTest, KeepsASavedRecordSelected) {
    Tables.Table->Append();
    Table->Selection().SelectRows(0, 2);
    Tables.Field("name").SetValue("g");
    Tables.Table->Post();
    EXPECT_EQ(Table->SelectedBookmark(2), "7");
    Tables.Table->Edit();
    Tables.Field("id").SetValue(9);
    Tables.Table->Post();
    EXPECT_EQ(Table->SelectedBookmark(2), "9");
}

TEST_F(GridModeTest, VisitsAllRecordsWhateverTheVisitorDoes) {
    Tables.Table->MoveBy(2);
    for (const char last : {'f', 'd', 'b'}) {
        QString seen;
        const auto visit = [&](int, const TcxRowInfo& row) {
            seen += VarToStr(Table->ValueAt(row.RecordIndex, 0));
            if (last == 'd' && seen.endsWith(last))
                throw Exception("enough");
            if (last == 'b' && seen.endsWith(last))
                Table.reset();
        };
        try {
            Table->VisitRows(false, visit);
        } catch (const Exception&) {
        }
        EXPECT_EQ(seen, QString("abcdef").left(last - 'a' + 1));
        EXPECT_TRUE(!Table || Tables.Table->RecNo() == 3); // the cursor has come back
    }
}

TEST_F(GridModeTest, ComesBackToASavedRecord) {
    Table->SaveFocusedRecordAndNotify();
    EXPECT_TRUE(Table->IsSavedRecordRow(0));
    Tables.Table->Last();
    EXPECT_FALSE(Table->IsSavedRecordRow(0));
    Table->RestoreSavedRecordIfAny();
    EXPECT_EQ(Tables.Table->RecNo(), 1);
    EXPECT_EQ(Table->SelectedBookmark(0), "");
    Table->DataModeController()->SetGridMode(false);
    EXPECT_THROW(Table->SelectedBookmark(0), EcxInvalidDataControllerOperation);
}

TEST(DBController, LosesItsQueryWhileItMovesTheCursor) {
    struct TListener : TDataLink {
        TDo OnScroll;
        void DataSetScrolled(int) override { OnScroll(); }
    };
    for (const bool frees : {false, true}) {
        SCOPED_TRACE(frees);
        TBoundTables tables(Letters);
        auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(tables.Base.get());
        query->SQL = "SELECT * FROM t";
        query->SetActive(true);
        tables.Source->SetDataSet(query.get());
        const auto table = tables.Show({"id", "name"}, "id");
        TListener listener;
        listener.OnScroll = [&] { frees ? query.reset() : query->SetActive(false); };
        listener.SetDataSource(tables.Source.get());
        table->MoveToRow(1);
        EXPECT_EQ(table->Shown(), "");
    }
}

} // namespace
