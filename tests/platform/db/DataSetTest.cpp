#include "Database.h"
#include "DbTables.h"
#include "MessageQueue.h"
#include "Regional.h"

#include <QScopeGuard>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <malloc.h>
#include <random>
#include <set>

namespace {

class DataSetTest : public testing::Test {
protected:
    DataSetTest() {
        Base->Open(":memory:");
        Base->Execute(
            "CREATE TABLE players (id INTEGER PRIMARY KEY, name VARCHAR(20) NOT NULL, points INTEGER,"
            " born DATE, nick TEXT UNIQUE);"
            "INSERT INTO players VALUES (1, 'Ann', 10, '2001-02-03', 'a'), (2, 'Bob', NULL, NULL, 'b'),"
            " (4, 'O''Brien', 30, '1999-12-31', 'c'), (7, 'anna', 5, NULL, 'd')");
        Table->SetDatabase(Base.get());
        Table->TableName = "players";
    }

    void Open() { Table->SetActive(true); }
    TField& Field(const char* name) { return *Table->FieldByName(name); }
    int Id() { return Field("id").Value().ToInteger(); }
    static QString Ids(TDataSet& dataSet) {
        QStringList ids;
        for (dataSet.First(); !dataSet.Eof(); dataSet.Next())
            ids << dataSet.FieldByName("id")->DisplayText();
        return ids.join(' ');
    }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
    Owned<TDbQuery> Query = NewOwned<TDbQuery>(nullptr);
};

// Writes down what it hears.
class TListeningLink : public TDataLink {
public:
    QString Take() { return std::exchange(Heard, {}).trimmed(); }
    void ActiveChanged() override {
        Heard += " active";
        if (OnActive)
            OnActive();
    }
    void DataSetChanged() override { Heard += " changed"; }
    void DataSetScrolled(int distance) override { Heard += QString(" scrolled%1").arg(distance); }
    void EditingChanged() override { Heard += " editing"; }
    void LayoutChanged() override { Heard += " layout"; }
    void RecordChanged(TField* field) override { Heard += " " + (field ? field->FieldName : "record"); }
    void FocusControl(TField*& field) override {
        Heard += " to " + field->FieldName;
        field = nullptr;
    }
    void UpdateData() override {
        Heard += " update";
        if (OnUpdate)
            OnUpdate();
    }
    std::function<void()> OnActive, OnUpdate;
    QString Heard;
};

TEST_F(DataSetTest, FieldsReadWhatTheirColumnDeclares) {
    struct {
        const char* Declared;
        const char* Stored;
        TFieldType Type;
        TVariant Value;
    } const cases[] = {
        {"SMALLINT", "12", ftInteger, 12},
        {"INTEGER", "'many'", ftLargeint, TVariant::Null()},
        {"INTEGER", "5000000000", ftLargeint, qint64(5000000000)},
        {"INTEGER", "2.5", ftFloat, 2.5},
        {"SMALLINT", "2.5", ftFloat, 2.5},
        {"INTEGER PRIMARY KEY", "5000000000", ftAutoInc, qint64(5000000000)},
        {"BIGINT", "5000000000", ftLargeint, qint64(5000000000)},
        {"VARCHAR(5)", "'0049'", ftString, "0049"},
        {"MEMO TEXT", "'0049123'", ftMemo, "0049123"},
        {"BOOLEAN", "1", ftBoolean, true},
        {"CURRENCY", "2.5", ftCurrency, 2.5},
        {"CURRENCY", "1e18", ftCurrency, TVariant::Null()},
        {"NUMERIC(10, 2)", "2.5", ftBCD, TVariant::Currency(25000)},
        {"NUMERIC", "52.520008", ftFloat, 52.520008},
        {"DECIMAL(9,6)", "52.520008", ftFloat, 52.520008},
        {"DEC(10,2)", "2.5", ftBCD, TVariant::Currency(25000)},
        {"DATE", "'1899-12-31'", ftDate, TVariant::Date(1)},
        {"DATE", "'soon'", ftDate, TVariant::Null()},
        {"TIME", "'06:00'", ftTime, TVariant::Date(0.25)},
        {"TIME", "'02:00+08:00'", ftTime, TVariant::Date(0.75)},
        {"DATETIME", "'1899-12-29 06:00:00'", ftDateTime, TVariant::Date(-1.25)},
        {"DATETIME", "'1900-01-01T06:00:00Z'", ftDateTime, TVariant::Date(2.25)},
        {"DATETIME", "'1900-01-01T03:00:00.000+09:00'", ftDateTime, TVariant::Date(1.75)},
        {"DATETIME", "'0001-01-01T00:00:00+02:00'", ftDateTime, TVariant::Null()},
        {"BLOB", "x'00ff'", ftBlob, QByteArray("\0\xff", 2)},
        {"BLOB", "1", ftBlob, TVariant::Null()},
        {"NUMBER", "10", ftFloat, 10.0},
        {"num(8)", "2.5", ftFloat, 2.5},
        {"MEDIUMINT", "10", ftLargeint, qint64(10)},
        {"UNSIGNED BIG INT", "2.5", ftFloat, 2.5},
        {"LONG FLOAT", "2.5", ftFloat, 2.5},
        {"LONGBLOB", "x'00ff'", ftBlob, QByteArray("\0\xff", 2)},
        {"TINYTEXT", "'0049'", ftString, "0049"},
        {"POINT", "'(1, 2)'", ftString, "(1, 2)"}, // though SQLite takes it for an INT
        {"JSON", "'{}'", ftString, "{}"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(QString("%1 %2").arg(each.Declared, each.Stored).toStdString());
        Base->Execute(QString("DROP TABLE IF EXISTS t; CREATE TABLE t (v %1); INSERT INTO t VALUES (%2)")
                          .arg(each.Declared, each.Stored));
        Table->TableName = "t";
        Query->SetDatabase(Base.get());
        Query->SQL = "SELECT v FROM t";
        for (TDataSet* dataSet : {static_cast<TDataSet*>(Table.get()), static_cast<TDataSet*>(Query.get())}) {
            dataSet->SetActive(true);
            const bool isKey = each.Type == ftAutoInc && dataSet == Table.get();
            EXPECT_EQ(dataSet->FieldByName("v")->DataType(),
                      each.Type == ftAutoInc && !isKey ? ftLargeint : each.Type);
            EXPECT_EQ(dataSet->FieldByName("v")->Value().Kind(), each.Value.Kind());
            EXPECT_TRUE(dataSet->FieldByName("v")->Value() == each.Value);
            dataSet->SetActive(false);
        }
    }
}

TEST_F(DataSetTest, ValuesOfColumnsWithoutATypeKeepTheirOwn) {
    Base->Execute(
        "CREATE TABLE t (id, code UUID); INSERT INTO t VALUES (10, 1), ('Ann', 'a'), (9, 2), ('10', 3),"
        " (2.5, 4)");
    Table->TableName = "t";
    Table->IndexFieldNames = "id";
    Open();
    EXPECT_EQ(Ids(*Table), "2.5 9 10 10 Ann");
    Table->SetFiltered(true);
    const std::pair<const char*, const char*> filters[] = {
        {"id = 10", "10"}, {"id > 2.5 AND id < 20", "9 10"}, {"id = 'Ann'", "Ann"}, {"id LIKE 'A%'", "Ann"}};
    for (const auto& [filter, ids] : filters) {
        Table->SetFilter(filter);
        EXPECT_EQ(Ids(*Table), ids) << filter;
    }
    Table->SetFiltered(false);
    const struct {
        TVariant Old;
        const char* Typed;
        TVariant Stored;
    } cases[] = {
        {9, "11", 11},   {10, "2.50", 2.5},    {"10", "12", "12"}, {2.5, "-", "-"},
        {"Ann", "", {}}, {{}, "0049", "0049"}, {"0049", "", {}},   {{}, "7", 7},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Typed);
        const TVariant old = VarIsEmpty(each.Old) ? TVariant::Null() : each.Old;
        ASSERT_TRUE(Table->Locate("id", old));
        Table->Edit();
        Field("id").SetText(each.Typed);
        Table->Post();
        EXPECT_EQ(VarIsStr(Field("id").Value()), VarIsStr(each.Stored));
        EXPECT_EQ(VarToStr(Field("id").Value()), VarToStr(each.Stored));
    }
    Table->Edit();
    EXPECT_THROW(Field("id").SetValue(TVariant::Array({1, 2})), EDatabaseError);
    EXPECT_TRUE(Table->Locate("code", 3));
    EXPECT_TRUE(Table->Locate("code", "A", loCaseInsensitive));
}

TEST_F(DataSetTest, ATextOfDigitsIsSavedAsItIsWrittenOrNotAtAll) {
    const struct {
        const char *Declared, *Text;
        const char* Saved; // null: it is refused
    } cases[] = {
        {"TEXT", "007", "007"},     {"MEMO TEXT", "1e3", "1e3"},
        {"MEMO", "12", "12"},       {"MEMO", "-1.5", "-1.5"},
        {"MEMO", "5 km", "5 km"},   {"MEMO", "007", nullptr},
        {"MEMO", "2.50", nullptr},  {"STRING", "007", nullptr},
        {"STRING", "1e3", nullptr}, {"STRING", "12345678901234567890", nullptr},
        {"AMOUNT", "2.50", "2.5"},  {"AMOUNT", " 5.0 ", "5"},
        {"AMOUNT", " 10 ", "10"},   {"", "2.50", "2.50"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(QString("%1: %2").arg(each.Declared, each.Text).toStdString());
        Base->Execute(QString("DROP TABLE IF EXISTS t; CREATE TABLE t (v %1); INSERT INTO t VALUES (NULL)")
                          .arg(each.Declared));
        Table->TableName = "t";
        Open();
        for (const bool isNew : {false, true}) {
            isNew ? Table->Append() : Table->Edit();
            Field("v").SetText(each.Text);
            if (each.Saved)
                Table->Post();
            else
                EXPECT_THROW(Table->Post(), EDatabaseError);
            EXPECT_EQ(Field("v").Text(), each.Saved ? each.Saved : each.Text);
            Table->Cancel();
        }
        Table->SetActive(false);
    }
}

TEST_F(DataSetTest, ANumberIsSavedWithAllItsDigitsOrNotAtAll) {
    const struct {
        const char* Declared;
        TVariant Entered, Saved; // Null: it is refused
    } cases[] = {
        {"INTEGER", "2.5", TVariant::Null()},
        {"INTEGER", 2.5, TVariant::Null()},
        {"INTEGER", "2.0", qint64(2)},
        {"SMALLINT", "1e3", 1000},
        {"NUMBER", "12345678901234567", TVariant::Null()},
        {"NUMBER", "9007199254740991", 9007199254740991.0},
        {"FLOAT", "1e300", 1e300},
        {"FLOAT", 1e300, 1e300},
        {"FLOAT", 123456789012345680.0, 123456789012345680.0},
        {"FLOAT", "3.14159265358979323846", 3.14159265358979323846},
    };
    Table->TableName = "t";
    for (const auto& [declared, entered, saved] : cases) {
        SCOPED_TRACE(testing::Message() << declared << ' ' << qPrintable(VarToStr(entered)));
        Base->Execute(
            QString("DROP TABLE IF EXISTS t; CREATE TABLE t (v %1); INSERT INTO t VALUES (2)").arg(declared));
        Open();
        Table->Edit();
        if (VarIsNull(saved)) {
            EXPECT_THROW(Field("v").SetValue(entered), EDatabaseError);
            EXPECT_FALSE(Table->Locate("v", entered));
        } else {
            Field("v").SetValue(entered);
            Table->Post();
            EXPECT_EQ(Field("v").Value(), saved);
        }
        Table->SetActive(false);
    }
}

TEST_F(DataSetTest, TheCursorKnowsBothEnds) {
    Table->Cancel();                              // nobody edits
    EXPECT_THROW(Table->First(), EDatabaseError); // it is closed
    Open();
    EXPECT_TRUE(Table->Bof());
    EXPECT_EQ(Table->MoveBy(10), 3);
    EXPECT_FALSE(Table->Locate("id", 3));
    EXPECT_TRUE(Table->Eof());
    EXPECT_EQ(Id(), 7);
    Table->Prior();
    EXPECT_FALSE(Table->Eof());
    EXPECT_EQ(Table->RecNo(), 3);
    const QString bookmark = Table->Bookmark();
    Table->First();
    EXPECT_LT(Table->CompareBookmarks(Table->Bookmark(), bookmark), 0);
    Table->SetBookmark(bookmark);
    EXPECT_THROW(Table->SetBookmark("3"), EDatabaseError);
    EXPECT_EQ(Id(), 4);
    Base->Execute("INSERT INTO players (id, name) VALUES (0, 'Zed')");
    Table->Refresh();
    EXPECT_FALSE(Table->BookmarkValid("")); // that of a new record

    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TDataLink link;
    link.SetDataSource(source.get());
    Table->SetFilter("id > 9");
    Table->SetFiltered(true);
    link.SetActiveRecord(link.ActiveRecord());
    EXPECT_EQ(Table->RecNo(), 0);
    EXPECT_THROW(Table->Delete(), EDatabaseError);
    Table->Edit();
    EXPECT_EQ(Table->State(), dsInsert);
}

TEST_F(DataSetTest, LinksHearWhatEachActDoes) {
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    link.VisualControl = true;
    link.Take();
    struct {
        const char* Act;
        std::function<void()> Do;
        const char* Heard;
    } const acts[] = {
        {"next", [&] { Table->Next(); }, "scrolled1"},
        {"locate", [&] { Table->Locate("name", "anna"); }, "scrolled2"},
        {"stay", [&] { Table->MoveBy(0), Table->Cancel(); }, ""},
        {"set the same", [&] { source->SetDataSet(Table.get()), link.SetDataSource(source.get()); }, ""},
        {"edit", [&] { Table->Edit(); }, "editing"},
        {"leave it", [&] { Table->CheckBrowseMode(); }, "update editing"},
        {"write", [&] { Table->Edit(), Field("points").SetValue(6); }, "editing points"},
        {"edit again", [&] { Table->Edit(); }, ""},
        {"post", [&] { Table->Post(); }, "update editing changed"},
        {"post nothing", [&] { Table->Edit(), Table->Post(); }, "editing update editing changed"},
        {"insert", [&] { Table->Insert(); }, "editing changed"},
        {"cancel", [&] { Table->Cancel(); }, "editing changed"},
        {"delete a new one", [&] { Table->Append(), Table->Delete(); }, "editing changed editing changed"},
        {"refresh", [&] { Table->Refresh(); }, "layout"},
        {"silence", [&] { Table->DisableControls(), Table->First(), Table->Next(); }, ""},
        {"sound", [&] { Table->EnableControls(); }, "scrolled-2"},
        {"more sound", [&] { Table->EnableControls(); }, ""},
        {"write silently",
         [&] {
             Table->DisableControls();
             Table->Edit();
             Field("points").SetValue(7);
             Table->Post();
             Table->EnableControls();
         },
         "layout"},
        {"add",
         [&] {
             Table->Insert();
             Field("name").SetValue("Zoe");
             Table->Post();
         },
         "editing changed name update editing changed"},
        {"delete", [&] { Table->Delete(); }, "changed"},
        {"delete another", [&] { Table->DeleteRecords({"7"}); }, "changed"},
        {"open an open one", [&] { Table->SetActive(true); }, ""},
        {"close", [&] { Table->SetActive(false); }, "active"},
        {"silence a closed one", [&] { Table->DisableControls(), Table->EnableControls(); }, ""},
    };
    for (const auto& act : acts) {
        act.Do();
        EXPECT_EQ(link.Take().toStdString(), act.Heard) << act.Act;
    }
}

TEST_F(DataSetTest, LinksHearWhatOthersHaveMadeOfARecord) {
    const QTemporaryDir folder;
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(folder.filePath("players.db"));
    other->Execute("CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT, points INTEGER);"
                   "INSERT INTO players VALUES (1, 'Ann', 1), (2, 'Bob', 2), (3, 'Eve', 3), (4, 'Kim', 4), "
                   "(5, 'Zoe', 5)");
    Base->Open(folder.filePath("players.db"));
    Open();
    Ids(*Table); // sees all
    Table->First();
    Table->DeleteRecords({"3"}); // the others will be read again
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    link.Take();
    const auto othersWrite = [&] {
        other->Execute(
            "UPDATE players SET points = points + 1 WHERE id < 4; DELETE FROM players WHERE id = 4");
    };
    const std::pair<std::function<void()>, const char*> acts[] = {
        {[&] { othersWrite(), Table->Edit(); }, "editing record"},
        {[&] { Field("id").DisplayLabel = "No."; }, ""}, // who types goes on
        {[&] { Table->CheckBrowseMode(); }, "update editing changed"},
        {[&] { Table->Next(); }, "changed"},
        {[&] { Table->Next(); }, "scrolled1"},
        {[&] { Table->Prior(); }, "scrolled-1"},
        {[&] {
             other->Execute("UPDATE players SET name = 'Tom', points = 9 WHERE id = 2");
             EXPECT_THROW(Table->Edit(), EDatabaseError);
         },
         "layout"},
    };
    for (const auto& [act, heard] : acts) {
        act();
        EXPECT_EQ(link.Take().toStdString(), heard);
    }
}

// It would go on showing what was there before.
TEST_F(DataSetTest, ALinkThatRaisesWhenASilenceEndsHearsTheRest) {
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    struct TLink : TListeningLink {
        void EditingChanged() override {
            TListeningLink::EditingChanged();
            if (!DataSet()->IsEditing())
                throw Exception("badly handled");
        }
    } link;
    TListeningLink always;
    link.VisualControl = true;
    link.SetDataSource(source.get());
    always.SetDataSource(source.get());
    Table->Edit();
    Field("points").SetValue(6);
    Table->DisableControls();
    always.Take();
    Table->Post();
    link.Take();
    EXPECT_EQ(always.Take(), "update editing changed");
    EXPECT_THROW(Table->EnableControls(), Exception);
    EXPECT_EQ(link.Take(), "editing layout");
    EXPECT_EQ(always.Take(), "");
}

TEST_F(DataSetTest, ALinkTellsWhetherTheRecordCanBeWritten) {
    struct TLink : TDataLink {
        bool TakesBack = false;
        void EditingChanged() override {
            if (TakesBack)
                DataSet()->Cancel();
        }
    } link;
    EXPECT_FALSE(link.Edit());
    const auto source = NewOwned<TDataSource>(nullptr);
    link.SetDataSource(source.get());
    source->SetDataSet(Table.get());
    EXPECT_FALSE(link.Edit());
    EXPECT_FALSE(Table->CanModify());
    Open();
    EXPECT_TRUE(link.Edit());
    Table->Cancel();
    link.TakesBack = true;
    EXPECT_FALSE(link.Edit());
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT 1";
    Query->SetActive(true);
    source->SetDataSet(Query.get());
    EXPECT_FALSE(link.Edit());
}

TEST_F(DataSetTest, TextStillInAnEditorIsSavedBeforeAMove) {
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    Table->Edit();
    link.OnUpdate = [&] { Field("name").SetValue("Anne"); };
    Table->Next();
    EXPECT_EQ(Table->Lookup("id", 1, "name").ToText(), "Anne");
    EXPECT_EQ(Id(), 2);
}

TEST_F(DataSetTest, TextStillInAnEditorIsSavedBeforeItsSourceShowsAnotherDataSet) {
    Open();
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT 1";
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    for (const char* name : {"b", "Anne"}) { // the first one is somebody else's
        Table->Edit();
        link.OnUpdate = [&] { Field("nick").SetValue(name); };
        try {
            source->SetDataSet(Query.get());
        } catch (const EDatabaseError&) {
            EXPECT_EQ(Table->State(), dsEdit);
            EXPECT_EQ(source->DataSet(), Table.get());
        }
    }
    EXPECT_EQ(source->DataSet(), Query.get());
    EXPECT_EQ(Table->Lookup("id", 1, "nick").ToText(), "Anne");
}

// Else what is written next would go into another one.
TEST_F(DataSetTest, StaysAtARecordThatAHandlerEditsBeforeItMoves) {
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    struct TLink : TDataLink {
        bool Again = true;
        void EditingChanged() override {
            if (!DataSet()->IsEditing() && std::exchange(Again, false))
                DataSet()->Edit();
        }
    } link;
    link.SetDataSource(source.get());
    Table->Edit();
    Field("points").SetValue(11);
    Table->Next();
    Table->Edit();
    Field("points").SetValue(12);
    Table->Post();
    EXPECT_EQ(Table->Lookup("id", 1, "points"), TVariant(12));
    EXPECT_EQ(Table->Lookup("id", 2, "points"), TVariant::Null());
}

TEST_F(DataSetTest, IsOpenForNobodyElseAsItGoes) {
    Open();
    const auto source = NewOwned<TDataSource>(nullptr), other = NewOwned<TDataSource>(nullptr);
    other->SetDataSet(Table.get());
    source->SetDataSet(Table.get());
    TListeningLink first, late;
    first.SetDataSource(source.get());
    first.OnActive = [&] { late.SetDataSource(other.get()); };
    bool open = false;
    late.OnActive = [&] { open |= late.Active(); };
    Table.reset();
    EXPECT_FALSE(open);
}

// What a link can't save when all closes is told, and holds nothing up.
TEST_F(DataSetTest, GoesWithItsSourceThoughALinkRaises) {
    Open();
    QStringList told;
    SetExceptionHandler([&] {
        try {
            throw;
        } catch (const Exception& error) {
            told << error.what();
        }
    });
    const auto done = qScopeGuard([] { SetExceptionHandler({}); });
    auto source = NewOwned<TDataSource>(nullptr);
    TListeningLink first, second;
    const auto link = [&] {
        source->SetDataSet(Table.get());
        first.SetDataSource(source.get());
        second.SetDataSource(source.get());
        first.OnActive = [] { throw Exception("no"); };
        second.Take();
    };
    link();
    const QPointer<TDataSource> freed = source.get();
    source.reset();
    EXPECT_FALSE(freed);
    EXPECT_EQ(second.Take(), "active");
    first.OnActive = {};
    source = NewOwned<TDataSource>(nullptr);
    link();
    Table.reset();
    EXPECT_EQ(second.Take(), "active");
    EXPECT_EQ(told.join(' '), "no no");
}

TEST_F(DataSetTest, AHandlerMayFreeTheDataSet) {
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    Table->Edit();
    link.OnUpdate = [&] {
        link.OnUpdate = {};
        Table.reset();
    };
    Table->Next();
    EXPECT_FALSE(link.Active());
    EXPECT_TRUE(link.Take().endsWith("active"));
}

TEST_F(DataSetTest, ClosesForGoodWithItsDatabase) {
    const auto source = NewOwned<TDataSource>(nullptr);
    TListeningLink link;
    link.SetDataSource(source.get());
    const std::function<void()> handlers[] = {
        [&] { Table->SetActive(true); },
        [&] { Table.reset(); },
        [&] {
            Table.reset();
            throw Exception("no");
        },
    };
    for (const auto& handler : handlers) {
        link.OnActive = [&] {
            if (Table && !Table->Active())
                handler();
        };
        auto base = NewOwned<TDatabase>(nullptr);
        base->Open(":memory:");
        base->Execute("CREATE TABLE players (id INTEGER)");
        Table = NewOwned<TDbTable>(nullptr);
        Table->SetDatabase(base.get());
        Table->TableName = "players";
        Open();
        source->SetDataSet(Table.get());
        base.reset();
        EXPECT_FALSE(link.Active());
    }
}

TEST_F(DataSetTest, ANewRecordGetsItsKeyAndStaysCurrent) {
    Open();
    EXPECT_THROW(Table->Post(), EDatabaseError); // nobody edits
    Table->Append();
    EXPECT_TRUE(Table->Eof());
    EXPECT_EQ(Table->RecNo(), -1);
    EXPECT_EQ(Table->Bookmark(), "");
    Field("name").SetValue("Zoe");
    Field("born").SetValue(TVariant::Date(1));
    Table->Post();
    EXPECT_EQ(Id(), 8);
    EXPECT_FALSE(Table->Eof());
    EXPECT_TRUE(Table->Locate("born", TVariant::Date(1)));
    Table->Edit();
    Field("id").SetValue(3); // the row moves with its key
    Table->Post();
    EXPECT_EQ(Table->RecNo(), 3);
    EXPECT_EQ(Ids(*Table), "1 2 3 4 7");
}

TEST_F(DataSetTest, FromAnEmptyNewRecordTheWayLeadsToItsNeighbours) {
    Open();
    for (const auto& [act, step, id] : {std::tuple(&TDataSet::Append, -1, 7),
                                        {&TDataSet::Append, 1, 7},
                                        {&TDataSet::Insert, -1, 1},
                                        {&TDataSet::Insert, 1, 2}}) {
        Table->SetRecNo(2);
        (Table.get()->*act)();
        Table->MoveBy(step);
        EXPECT_EQ(Id(), id) << step;
    }
    Table->IndexFieldNames = "name";
    Table->Refresh();
    Table->SetRecNo(1);
    Table->Insert();
    Field("name").SetValue("Cid"); // which is saved behind Bob
    Table->Next();
    EXPECT_EQ(Id(), 4);
}

TEST_F(DataSetTest, WhatCannotBeSavedStaysInTheEdit) {
    Open();
    Table->Edit();
    Field("nick").SetValue("b");
    EXPECT_THROW(Table->Next(), EDatabaseError);
    EXPECT_EQ(Table->State(), dsEdit);
    EXPECT_EQ(Field("nick").Value().ToText(), "b");
    EXPECT_EQ(Id(), 1);

    Field("nick").SetValue("x");
    Base->Execute("DELETE FROM players WHERE id = 1");
    EXPECT_THROW(Table->Post(), EDatabaseError);
    EXPECT_EQ(Table->State(), dsEdit);

    Table->Cancel();
    Table->Append();
    EXPECT_THROW(Table->Post(), EDatabaseError); // without a name
    EXPECT_EQ(Table->State(), dsInsert);
    EXPECT_THROW(Field("points").SetValue("many"), EDatabaseError);
}

// Only a new one gets its number from the database.
TEST_F(DataSetTest, WhatMustHaveAValueIsNotEmptied) {
    Open();
    Field("nick").Required = true;
    Base->Execute("UPDATE players SET nick = NULL WHERE id = 1");
    for (const char* name : {"id", "name"}) {
        Table->Edit();
        Field(name).SetValue(TVariant::Null());
        try {
            Table->Post();
            FAIL();
        } catch (const EDatabaseError& error) {
            EXPECT_EQ(error.Message(), QString("Field '%1' must have a value").arg(name));
        }
        Table->Cancel();
    }
    Table->Append();
    Field("name").SetValue("Cid");
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink links[2]; // of two tables, and the user may be in either
    for (TListeningLink& link : links)
        link.SetDataSource(source.get());
    EXPECT_THROW(Table->Post(), EDatabaseError);
    for (TListeningLink& link : links)
        EXPECT_TRUE(link.Take().endsWith("update to nick"));
    Table->Cancel();
    Table->Refresh();
    Table->Edit();
    Field("points").SetValue(6); // beside one that had none
    Table->Post();
    Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY NOT NULL, v INTEGER NOT NULL DEFAULT 5)");
    Table->SetActive(false);
    Table->TableName = "t"; // which gives all values itself
    Open();
    Table->Append();
    Table->Post();
    EXPECT_EQ(Table->RecordCount(), 1);
}

TEST_F(DataSetTest, WhatIsTakenBackIsNotSaved) {
    Open();
    for (const bool haveOthersWritten : {false, true}) {
        Table->Last();
        Table->Append();
        const TDataSet::TEdits before = Table->Edits();
        Field("nick").SetValue("x");
        const TDataSet::TEdits after = Table->Edits();
        if (haveOthersWritten)
            Field("name").SetValue("Cid");
        Table->TakeBack(before, after);
        EXPECT_TRUE(Field("nick").IsNull());
        Table->CheckBrowseMode();
        EXPECT_EQ(Table->RecordCount(), haveOthersWritten ? 5 : 4);
    }
}

TEST_F(DataSetTest, HasOneDatabaseWhileItIsOpen) {
    auto other = NewOwned<TDatabase>(nullptr);
    Table->SetDatabase(other.get());
    Table->SetDatabase(Base.get());
    Open();
    Table->SetDatabase(Base.get());
    EXPECT_FALSE(Table->IsOutdated()); // as queries can be
    EXPECT_THROW(Table->SetDatabase(other.get()), EDatabaseError);
    other.reset();
    EXPECT_TRUE(Table->Active());
    Base->Execute("ALTER TABLE players RENAME COLUMN nick TO mail");
    EXPECT_THROW(Table->Refresh(), EDatabaseError);
}

TEST_F(DataSetTest, AnEmptiedTextIsNullWhereItsColumnHoldsThat) {
    Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY, mail TEXT UNIQUE, memo MEMO, name TEXT NOT NULL,"
                  " note TEXT NOT NULL DEFAULT 'new');"
                  "INSERT INTO t VALUES (1, 'a', 'b', 'c', 'd'), (2, 'b', 'c', 'd', 'e')");
    Table->TableName = "t";
    Open();
    for (; !Table->Eof(); Table->Next()) { // two without a mail are no duplicates
        Table->Edit();
        for (const char* name : {"mail", "memo", "name", "note"})
            Field(name).SetText("");
    }
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT DISTINCT quote(mail) || quote(memo) || quote(name) || quote(note) AS id FROM t";
    Query->SetActive(true);
    EXPECT_EQ(Ids(*Query), "NULLNULL''''");
}

TEST_F(DataSetTest, SeveralRecordsAreDeletedOrNone) {
    const QTemporaryDir folder;
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(folder.filePath("shop.db"));
    other->Execute("CREATE TABLE customers (id INTEGER PRIMARY KEY, name TEXT);"
                   "CREATE TABLE invoices (customer INTEGER REFERENCES customers);"
                   "INSERT INTO customers VALUES (1, 'Ann'), (2, 'Bob'), (3, 'Cid'), (4, 'Dan'), (5, 'Eva');"
                   "INSERT INTO invoices VALUES (2)");
    Base->Open(folder.filePath("shop.db"));
    Table->TableName = "customers";
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    Ids(*Table); // sees all
    const auto refusal = [&](const QStringList& bookmarks) {
        link.Take();
        try {
            Table->DeleteRecords(bookmarks);
        } catch (const EDatabaseError& error) {
            return error.Message();
        }
        return QString();
    };
    // Also where the program has begun something bigger.
    for (const char* begin : {"", "BEGIN"}) {
        Base->Execute(begin);
        EXPECT_TRUE(refusal({"4", "2", "1"}).contains("depend on this one"));
        if (*begin)
            Base->Execute("COMMIT");
        EXPECT_EQ(link.Take(), "");
        EXPECT_EQ(Ids(*Table), "1 2 3 4 5");
    }
    other->Execute("UPDATE customers SET name = 'Zoe' WHERE id = 3");
    EXPECT_TRUE(refusal({"4", "3"}).contains("changed elsewhere"));
    EXPECT_EQ(Field("name").Value(), TVariant("Zoe"));
    EXPECT_EQ(refusal({"5", "3", "5", "1", "9"}), "");
    EXPECT_EQ(link.Take(), "layout");
    EXPECT_EQ(Id(), 4);
    Table->Refresh();
    EXPECT_EQ(Ids(*Table), "2 4");

    Base->Execute("INSERT INTO customers (id) VALUES (5), (6), (7); CREATE TRIGGER keep BEFORE DELETE ON"
                  " customers WHEN old.id = 6 BEGIN UPDATE customers SET name = 'left' WHERE id = 6;"
                  " SELECT RAISE(IGNORE); END; CREATE TRIGGER tell AFTER DELETE ON customers BEGIN"
                  " UPDATE customers SET name = 'after ' || old.id; END");
    Table->Refresh();
    Ids(*Table);
    Table->Locate("id", 4);
    Table->DeleteRecords({"4", "5"});
    EXPECT_EQ(Id(), 6);
    Table->Delete();
    EXPECT_EQ(Id(), 6);
}

// As when the lines of a bill are counted from 1 to the last.
TEST_F(DataSetTest, WhoIsChosenIsDeletedWhateverATriggerMakesOfTheOthers) {
    const struct {
        const char* Trigger;
        QStringList Chosen;
        const char* Left;
    } cases[] = {
        {"UPDATE t SET id = id - 1 WHERE id > old.id", {"2", "3"}, "ade"},
        {"UPDATE t SET id = id - 1 WHERE id > old.id", {"3", "2"}, "ade"},
        {"DELETE FROM t WHERE id = old.id + 1", {"2", "3"}, "ade"},
        {"DELETE FROM t WHERE id = old.id + 1; INSERT INTO t VALUES (old.id + 1, 'x')", {"2", "3"}, "axde"},
    };
    for (const auto& [trigger, chosen, left] : cases) {
        SCOPED_TRACE(trigger);
        Table->SetActive(false);
        Base->Execute(QString("DROP TABLE IF EXISTS t; CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT);"
                              "INSERT INTO t (name) VALUES ('a'), ('b'), ('c'), ('d'), ('e');"
                              "CREATE TRIGGER change AFTER DELETE ON t BEGIN %1; END")
                          .arg(trigger));
        Table->TableName = "t";
        Open();
        Table->DeleteRecords(chosen);
        QString names;
        for (Table->First(); !Table->Eof(); Table->Next())
            names += Field("name").Text();
        EXPECT_EQ(names, left);
    }
}

TEST_F(DataSetTest, AFilterShowsTheRowsOfTheGridsOwn) {
    Open();
    Field("name").Origin = "players.name";
    Table->SetFiltered(true);
    struct {
        const char* Filter;
        const char* Ids;
        TFilterOptions Options;
    } const cases[] = {
        {"([points] = NULL)", "2", {}},
        {"(points IS NOT NULL)", "1 4 7", {}},
        {"points < 10", "2 7", {}},
        {"points <= 10", "1 2 7", {}},
        {"points <> 10", "2 4 7", {}},
        {"points > 5", "1 4", {}},
        {"NOT (points > 5)", "2 7", {}},
        {"(5 < points) AND (points <= 10)", "1", {}},
        {"points BETWEEN 5 AND 10", "1 7", {}},
        {"points NOT BETWEEN 5 AND 10", "2 4", {}},
        {"points IN (5, NULL)", "2 7", {}},
        {"points NOT IN (5, 10)", "2 4", {}},
        {"name = 'O''Brien'", "4", {}},
        {"players.name LIKE 'Ann%'", "1", {}},
        {"name LIKE 'Ann%'", "1 7", foCaseInsensitive},
        {"name = 'ANN'", "1", foCaseInsensitive},
        {"name NOT LIKE '%n_'", "2 4", {}},
        {"name LIKE 'B_%' AND name LIKE 'Bo%%'", "2", {}},
        {"name LIKE 'A%n!%' ESCAPE '!'", "", {}},
        {"born < '1/1/2000'", "2 4 7", {}},
        {"born = '2001-02-03'", "1", {}},
        {"() AND NOT ()", "1 2 4 7", {}},
        {"name = 'Bob' OR name = 'Ann' AND points > 50", "2", {}},
    };
    for (const auto& each : cases) {
        Table->SetFilter("");
        Table->SetFilterOptions(each.Options);
        Table->SetFilter(each.Filter);
        EXPECT_EQ(Ids(*Table).toStdString(), each.Ids) << each.Filter;
    }
    for (const char* wrong :
         {"points", "points = ", "points = 1; DROP TABLE players", "name = 'O'Brien'", "shoes = 1",
          "(points = 1", "points = 'many'", "points = id", "[points = 1", "[] = 1"}) {
        EXPECT_THROW(Table->SetFilter(wrong), EDatabaseError) << wrong;
        EXPECT_EQ(Ids(*Table), "2") << wrong;
    }
    EXPECT_THROW(Table->SetFilter(QString(100'000, '(')), EDatabaseError);
    EXPECT_FALSE(Table->Locate("id", 1));
}

TEST_F(DataSetTest, RecordsAreFoundByValues) {
    Base->Execute("ALTER TABLE players ADD plays BOOLEAN; UPDATE players SET plays = 2 WHERE id = 7");
    Open();
    EXPECT_TRUE(Table->Locate("plays", true));
    EXPECT_EQ(Id(), 7);
    EXPECT_TRUE(Table->Locate("points", 30, loCaseInsensitive));
    EXPECT_FALSE(Table->Locate("points", 3, loPartialKey));
    EXPECT_TRUE(Table->Locate("points", "3", loPartialKey));
    EXPECT_TRUE(Table->Locate("points;name", TVariant::Array({30, "O'Brien"})));
    EXPECT_EQ(Id(), 4);
    EXPECT_FALSE(Table->Locate("name", "ANNA"));
    EXPECT_TRUE(Table->Locate("name", "ANNA", loCaseInsensitive));
    EXPECT_EQ(Id(), 7);
    EXPECT_TRUE(Table->Locate("name", "an", loCaseInsensitive | loPartialKey));
    EXPECT_EQ(Id(), 1);
    EXPECT_FALSE(Table->Locate("id", "none"));
    EXPECT_THROW(Table->Locate("id;name", 1), EDatabaseError);
    EXPECT_EQ(Table->Lookup("id", 4, "name;points")[1].ToInteger(), 30);
    EXPECT_EQ(Id(), 1);
    Base->Execute("UPDATE players SET name = 'İnci' WHERE id = 7");
    EXPECT_TRUE(Table->Locate("name", "inci", loCaseInsensitive));
    EXPECT_TRUE(Table->Locate("name", "IN", loCaseInsensitive | loPartialKey));
    EXPECT_EQ(Id(), 7);
}

// The database takes A and a for one letter, but no others.
TEST_F(DataSetTest, ColumnsHaveTheNamesThatTheDatabaseTellsApart) {
    Base->Execute("CREATE TABLE letters (id INTEGER PRIMARY KEY, \"Ä\" TEXT, \"ä\" TEXT, \"%1\"\"]\" TEXT);"
                  "INSERT INTO letters VALUES (1, 'great', 'small', 'odd'), (2, 'a', 'b', 'c')");
    Table->TableName = "letters";
    Open();
    EXPECT_EQ(Table->FindField("ID"), Table->FindField("id"));
    EXPECT_EQ(Field("ä").DisplayText(), "small");
    Table->Edit();
    Field("ä").SetValue("typed");
    Table->Post();
    Table->SetActive(false);
    Table->IndexFieldNames = "ä";
    Open();
    EXPECT_EQ(Ids(*Table), "2 1");
    EXPECT_TRUE(Table->Locate("Ä;ä;%1\"]", TVariant::Array({"great", "typed", "odd"})));
    Table->SetFilter("[ä] = 'typed' AND [%1\"]]] = 'odd'");
    Table->SetFiltered(true);
    EXPECT_EQ(Ids(*Table), "1");

    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT id, \"Ä\", \"ä\", \"ä\" FROM letters WHERE \"Ä\" = :Ä AND \"ä\" = :ä";
    Query->Params()->SetParamValues("ä;Ä", TVariant::Array({"typed", "great"}));
    Query->SetActive(true);
    EXPECT_EQ(Ids(*Query), "1");
    EXPECT_EQ(Query->FieldByName("ä")->DisplayText(), "typed");
    EXPECT_EQ(Query->FieldByName("ä_1")->DisplayText(), "typed");
}

TEST_F(DataSetTest, RowsFollowTheirIndexFields) {
    Table->IndexFieldNames = "shoes";
    EXPECT_THROW(Open(), EDatabaseError);
    Table->IndexFieldNames = "points";
    Open();
    EXPECT_EQ(Ids(*Table), "2 7 1 4");
    EXPECT_TRUE(Table->Locate("id", 7));
    Table->Edit();
    Field("points").SetValue(40);
    Table->Post();
    EXPECT_EQ(Id(), 7);
    EXPECT_EQ(Table->RecNo(), 4);
    Table->First();
    Table->Delete();
    EXPECT_EQ(Ids(*Table), "1 4 7");
}

TEST_F(DataSetTest, AQueryTakesParamsAndKeepsItsFields) {
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT id, name, COUNT(*) AS n FROM players WHERE points > :least GROUP BY id";
    Query->Params()->SetParamValues("Least", 5);
    Query->SetActive(true);
    const TField* id = Query->FieldByName("id");
    EXPECT_EQ(Ids(*Query), "1 4");
    EXPECT_EQ(Query->FieldByName("n")->DataType(), ftLargeint);
    EXPECT_THROW(Query->Edit(), EDatabaseError);
    Query->SetActive(false);
    Query->Params()->SetParamValues("least", 20);
    Query->SetActive(true);
    EXPECT_EQ(Query->FieldByName("id"), id);
    EXPECT_EQ(Ids(*Query), "4");
    Query->SetActive(false);
    for (const QString& sql :
         {QString("DELETE FROM players"), QString("SELECT 1; SELECT 2"), QString("SELECT 1;; SELECT 2"),
          QString("SELECT 1; oops"), "SELECT 1" + QString(QChar(0)) + " LIMIT 0", QString()}) {
        Query->SQL = sql;
        EXPECT_THROW(Query->SetActive(true), EDatabaseError) << sql.toStdString();
    }
    Query->SQL = "SELECT 1 AS id; -- a comment";
    Query->SetActive(true);
    EXPECT_EQ(Ids(*Query), "1");
}

// A mere time would become the first day of the calendar, and a date midnight.
TEST_F(DataSetTest, MomentsAreThoseOfTheirColumn) {
    const struct {
        const char *Declared, *Old;
        TVariant Value;
        const char* Stored; // null: refused
    } cases[] = {
        {"DATE", "'2020-01-02'", "9:30", nullptr},
        {"DATE", "'2020-01-02'", "5/8/2024 9:30", "2024-05-08"},
        {"DATE", "'2020-01-02 11:11:11'", TVariant::Date(45420.5), "2024-05-08 12:00:00"},
        {"DATETIME", "NULL", "9:30", nullptr},
        {"DATETIME", "NULL", "5/8/2024 9:30", "2024-05-08 09:30:00"},
        {"DATETIME", "'1899-12-30 11:11:11'", "9:30", "1899-12-30 09:30:00"}, // as others store mere times
        {"TIME", "'11:11:11'", "5/8/2024", nullptr},
        {"TIME", "'11:11:11'", "5/8/2024 9:30", "09:30:00"},
        {"TIME", "'2020-01-02 11:11:11'", TVariant::Date(43832.5), "2020-01-02 12:00:00"},
        {"", "NULL", TVariant::Date(0.5), "12:00:00"},
        {"", "NULL", TTimeStamp{2024, 5, 8, 9, 30}, "2024-05-08 09:30:00"},
        {"DATE", "NULL", 1e7, nullptr}, // in the year 29279
        {"DATE", "NULL", TVariant::Date(1e7), nullptr},
        {"", "NULL", TVariant::Date(-693594), nullptr}, // the day before the first one
    };
    for (const auto& [declared, old, value, stored] : cases) {
        SCOPED_TRACE(QString("%1 %2 to %3").arg(declared, old, stored).toStdString());
        Base->Execute(QString("DROP TABLE IF EXISTS t; CREATE TABLE t (v %1); INSERT INTO t VALUES (%2)")
                          .arg(declared, old));
        Table->TableName = "t";
        Open();
        Table->Edit();
        if (stored) {
            Field("v").SetValue(value);
            Table->Post();
            EXPECT_TRUE(*declared || Table->Locate("v", value));
            Query->SetDatabase(Base.get());
            Query->SQL = "SELECT v || '' AS text FROM t";
            Query->SetActive(true);
            EXPECT_EQ(VarToStr(Query->FieldByName("text")->Value()), stored);
            Query->SetActive(false);
        } else {
            EXPECT_THROW(Field("v").SetValue(value), EDatabaseError);
            Table->Cancel();
        }
        Table->SetActive(false);
    }
    TRegionalSettings finnish;
    finnish.DateSeparator = finnish.TimeSeparator = '.';
    SetRegional(finnish);
    const auto done = qScopeGuard([] { SetRegional(TRegionalSettings()); });
    Base->Execute("DROP TABLE t; CREATE TABLE t (v TIME); INSERT INTO t VALUES ('11:11')");
    Open();
    Table->Edit();
    Field("v").SetValue("12.10"); // which could be a day, too
    EXPECT_EQ(Field("v").Text(), "12.10.00 PM");
}

// "T" comes behind a blank, and a moment without its zone is another one elsewhere.
TEST_F(DataSetTest, MomentsHaveTheFormThatOthersGiveThem) {
    const struct {
        const char *Old, *Edited, *Added;
    } cases[] = {
        {"2024-05-08T09:00:00", "2024-05-08T10:00:00", "2024-05-08T11:00:00"},
        {"2024-05-08T09:00:00.000Z", "2024-05-08T10:00:00.000Z", "2024-05-08T11:00:00.000Z"},
        {"2024-05-08 11:00:00+02:00", "2024-05-08 10:00:00+00:00", "2024-05-08 11:00:00+00:00"},
        {"2024-05-08 09:00", "2024-05-08 10:00", "2024-05-08 11:00"},
        {"2024-05-08", "2024-05-08 10:00:00", "2024-05-08 11:00:00"},
    };
    Table->TableName = "t";
    Table->IndexFieldNames = "v";
    for (const auto& [old, edited, added] : cases) {
        Base->Execute(QString("DROP TABLE IF EXISTS t; CREATE TABLE t (v DATETIME);"
                              "INSERT INTO t VALUES ('%1'), ('%1')")
                          .arg(old));
        Open();
        Table->Last();
        Table->Edit();
        Field("v").SetValue("5/8/2024 10:00");
        Table->Post();
        Table->Append();
        Field("v").SetValue("5/8/2024 11:00");
        Table->Post();
        Table->SetActive(false);
        Query->SetDatabase(Base.get());
        Query->SQL = "SELECT group_concat(v, ' | ') AS text FROM t";
        Query->SetActive(true);
        EXPECT_EQ(Query->FieldByName("text")->Text(), QStringList({old, edited, added}).join(" | "));
        Query->SetActive(false);
    }
}

// What couldn't be read again isn't saved.
TEST_F(DataSetTest, AmountsStayWithinTheirRange) {
    Base->Execute("CREATE TABLE t (v CURRENCY); INSERT INTO t VALUES (2)");
    Table->TableName = "t";
    Open();
    Table->Edit();
    EXPECT_THROW(Field("v").SetValue(1e17), EDatabaseError);
    Field("v").SetValue(1e14);
    Table->Post();
    EXPECT_EQ(Field("v").Value(), TVariant(1e14));
}

TEST_F(DataSetTest, FieldsMadeInCodeKeepTheirSettings) {
    auto* points = New<TIntegerField>(Table.get());
    points->FieldName = "points";
    points->MinValue = 1;
    points->MaxValue = 50;
    points->DisplayFormat = "0 p";
    points->SetDataSet(Table.get());
    EXPECT_FALSE(Table->DefaultFields());
    Open();
    EXPECT_EQ(Table->Fields(), std::vector<TField*>{points});
    EXPECT_EQ(points->DisplayText(), "10 p");
    EXPECT_THROW(points->SetDataSet(nullptr), EDatabaseError); // while it is open
    Table->Edit();
    for (const int wrong : {0, 51})
        EXPECT_THROW(points->SetValue(wrong), EDatabaseError);
    points->SetValue(50);
    points->SetValue(TVariant::Null());
    Table->SetActive(false);
    Open();
    EXPECT_EQ(Table->Fields(), std::vector<TField*>{points});
    EXPECT_TRUE(points->IsNull());
    Table->SetActive(false);
    points->FieldName = "shoes";
    EXPECT_THROW(Open(), EDatabaseError);
    EXPECT_FALSE(Table->Active());
    Free(points);
    Open();
    EXPECT_EQ(Table->Fields().size(), 5U);
}

TEST_F(DataSetTest, ALookupFieldShowsAnotherDataSetsValue) {
    Base->Execute("CREATE TABLE bets (id INTEGER PRIMARY KEY, player INTEGER, day DATE);"
                  "INSERT INTO bets VALUES (1, 4, '1999-12-31'), (2, 3, NULL)");
    Open();
    auto bets = NewOwned<TDbTable>(nullptr);
    bets->SetDatabase(Base.get());
    bets->TableName = "bets";
    for (const char* name : {"player", "day", "who"}) {
        auto* field = New<TField>(bets.get());
        field->FieldName = name;
        field->SetDataSet(bets.get());
    }
    TField* who = bets->FieldByName("who");
    who->SetLookup({"player;day", Table.get(), "id;born", "name"});
    bets->SetActive(true);
    EXPECT_EQ(who->DataType(), ftString);
    EXPECT_EQ(who->Value(), TVariant("O'Brien"));
    EXPECT_FALSE(who->CanModify());
    EXPECT_THROW(bets->Locate("who", "Ann"), EDatabaseError);
    bets->Edit();
    bets->FieldByName("player")->SetValue(1);
    EXPECT_TRUE(who->IsNull()); // born on another day
    bets->SetFieldValues("player;day", TVariant::Array({1, TVariant::Date(EncodeDate(2001, 2, 3))}));
    EXPECT_EQ(who->DisplayText(), "Ann");
    EXPECT_EQ(Id(), 1);
    bets->Post();

    // Its own links hear which records look different, unless that would disturb who edits one.
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(bets.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    const auto rename = [&](const char* name) {
        Table->Locate("id", 1);
        Table->Edit();
        Table->FieldByName("name")->SetValue(name);
        Table->Post();
    };
    EXPECT_EQ(who->DisplayText(), "Ann");
    link.TakeChanges();
    link.Take();
    rename("Anna");
    EXPECT_EQ(link.Take(), "layout");
    EXPECT_EQ(link.TakeChanges().Ids(), std::vector<qint64>{1});
    EXPECT_EQ(who->DisplayText(), "Anna");
    bets->Edit();
    link.Take();
    rename("Ann");
    EXPECT_EQ(link.Take(), "");
    EXPECT_EQ(who->DisplayText(), "Ann");
    bets->Cancel();
    Table->SetActive(false);
    EXPECT_TRUE(who->IsNull());
    Table.reset();
    EXPECT_FALSE(who->IsLookup());
    EXPECT_TRUE(who->IsNull());
}

// And who reads all of them doesn't keep all.
TEST_F(DataSetTest, PicturesAreReadWhenSomebodyAsksForThem) {
    constexpr int count = 100, size = 1'000'000;
    const QTemporaryDir folder;
    const QString file = folder.filePath("people.db");
    Base->Open(file);
    Base->Execute(QString("PRAGMA synchronous = OFF;"
                          "CREATE TABLE people (id INTEGER PRIMARY KEY, name TEXT, photo BLOB);"
                          "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < %1)"
                          " INSERT INTO people SELECT i, 'Ann', zeroblob(%2) FROM n")
                      .arg(count)
                      .arg(size));
    Base->Open(file);
    Table->TableName = "people";
    Open();
    EXPECT_EQ(Ids(*Table).count(' '), count - 1);
    Table->Edit();
    Field("name").SetValue("Bea");
    Table->Post();
    const auto pagesRead = [&] {
        int pages = 0, most = 0;
        sqlite3_db_status(Base->Connection().get(), SQLITE_DBSTATUS_CACHE_MISS, &pages, &most, false);
        return pages;
    };
    EXPECT_LT(pagesRead(), 10 * count); // each photo has hundreds

    const auto memory = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const size_t before = memory();
    for (Table->First(); !Table->Eof(); Table->Next())
        EXPECT_EQ(Field("photo").Value().ToBytes().size(), size);
    EXPECT_LT(memory(), before + count * size * 3 / 4);
}

TEST_F(DataSetTest, APictureThatWasSeenIsTheSameWhenItsRecordIsEdited) {
    Base->Execute("CREATE TABLE people (id INTEGER PRIMARY KEY, photo BLOB);"
                  "INSERT INTO people VALUES (1, x'ff')");
    Table->TableName = "people";
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    EXPECT_EQ(Field("photo").Value().ToBytes().size(), 1);
    link.Take();
    Table->Edit();
    EXPECT_EQ(link.Take(), "editing");
}

TEST_F(DataSetTest, NobodyFillsAComputedColumn) {
    Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY, price REAL NOT NULL,"
                  " taxed REAL NOT NULL AS (price * 2) STORED)");
    Table->TableName = "t";
    Open();
    Table->Append();
    Field("price").SetValue(5);
    Table->Post();
    EXPECT_EQ(Field("taxed").Value(), TVariant(10.0));
}

// What can't be saved now can be saved later.
TEST_F(DataSetTest, FilesThatCannotBeWrittenAreNamedInWords) {
    const auto message = [](const auto& act) {
        try {
            act();
        } catch (const EDatabaseError& error) {
            return error.Message();
        }
        return QString();
    };
    const QTemporaryDir folder;
    const QString file = folder.filePath("players.db");
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(file);
    other->Execute(
        "CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT); INSERT INTO players VALUES (1, 'Ann')");
    Base->Open(file);
    Base->Execute("PRAGMA busy_timeout = 0");
    Open();
    Table->Edit();
    Field("name").SetValue("Bea");
    other->Execute("BEGIN IMMEDIATE");
    EXPECT_TRUE(message([this] { Table->Post(); }).contains("used by another program"));
    EXPECT_EQ(Field("name").Value(), TVariant("Bea"));
    other->Execute("ROLLBACK");
    Base->Execute("PRAGMA query_only = 1");
    EXPECT_TRUE(message([this] { Table->Post(); }).contains("read-only"));
    EXPECT_EQ(Table->State(), dsEdit);
    Base->Execute("PRAGMA query_only = 0");
    Table->Post();
    EXPECT_EQ(Field("name").Value(), TVariant("Bea"));

    EXPECT_TRUE(message([&] { other->Open(folder.path()); }).contains("cannot be opened"));
}

// Another program, or another part of this one, gives a record's number to a stranger, or changes it, while
// it is shown or edited.
TEST_F(DataSetTest, WhatIsTypedGoesIntoTheRecordThatWasSeen) {
    const QTemporaryDir folder;
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(folder.filePath("people.db"));
    Base->Open(folder.filePath("people.db"));
    Table->TableName = "people";
    struct {
        const char* Key;
        const char* Others;
        int Row;
        bool Refused;
    } const cases[] = {
        {"INTEGER PRIMARY KEY", "DELETE FROM people WHERE id = 3; INSERT INTO people VALUES (3, 'Zoe')", 3,
         true},
        {"INTEGER PRIMARY KEY", "UPDATE people SET name = 'Bea' WHERE id = 2", 2, true},
        {"INTEGER PRIMARY KEY", "UPDATE people SET name = 'Bea' WHERE id = 2", 3, false},
        {"TEXT", "DELETE FROM people WHERE id = 1; VACUUM", 2, true},
        {"TEXT", "DELETE FROM people WHERE id = 3; VACUUM", 2, false},
        {"TEXT", "INSERT INTO people VALUES (4, 'Dan')", 3, false},
    };
    const auto typed = [&](const auto& meanwhile) { // what becomes of it
        try {
            Table->Edit();
            meanwhile();
            Field("name").SetValue("typed");
            Table->Post();
        } catch (const EDatabaseError& error) {
            EXPECT_TRUE(error.Message().contains("changed elsewhere")) << error.Message().toStdString();
            return true;
        }
        return false;
    };
    for (const auto& each : cases)
        for (const auto& [writer, whileEditing] :
             {std::pair(other.get(), false), {other.get(), true}, {Base.get(), false}, {Base.get(), true}}) {
            SCOPED_TRACE(testing::Message() << each.Others << (whileEditing ? " meanwhile" : "")
                                            << (writer == Base.get() ? " in this program" : ""));
            Table->SetActive(false);
            other->Execute(QString("DROP TABLE IF EXISTS people; CREATE TABLE people (id %1, name TEXT);"
                                   "INSERT INTO people VALUES (1, 'Ann'), (2, 'Bob'), (3, 'Cid')")
                               .arg(each.Key));
            Open();
            Ids(*Table); // sees all
            Table->SetRecNo(each.Row);
            const auto othersAct = [&] { writer->Execute(each.Others); };
            if (!whileEditing)
                othersAct();
            EXPECT_EQ(typed([&] {
                          if (whileEditing)
                              othersAct();
                      }),
                      each.Refused);
            EXPECT_EQ(Table->State(), each.Refused && whileEditing ? dsEdit : dsBrowse);
            Query->SetDatabase(other.get());
            Query->SQL =
                "SELECT COUNT(*) AS n FROM people WHERE name = 'typed' AND id = " + QString::number(each.Row);
            Query->SetActive(true);
            EXPECT_EQ(Query->FieldByName("n")->Value().ToInteger(), !each.Refused);
            Query->SetActive(false);
            if (each.Refused && whileEditing) {
                EXPECT_THROW(Table->Post(), EDatabaseError); // still
                Table->Cancel();
            }
            EXPECT_FALSE(typed([] {})); // now that it is seen
        }
}

TEST_F(DataSetTest, AStrangerIsNotDeletedUnseen) {
    const QTemporaryDir folder;
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(folder.filePath("players.db"));
    other->Execute("CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT);"
                   "INSERT INTO players VALUES (1, 'Ann'), (2, 'Bob')");
    Base->Open(folder.filePath("players.db"));
    Open();
    Table->Last();
    other->Execute("DELETE FROM players WHERE id = 2; INSERT INTO players VALUES (2, 'Zoe')");
    EXPECT_THROW(Table->Delete(), EDatabaseError);
    EXPECT_EQ(Field("name").DisplayText(), "Zoe");

    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.SetDataSource(source.get());
    Table->Edit();
    link.Take();
    other->Execute("UPDATE players SET name = 'Eve'");
    EXPECT_THROW(Table->Delete(), EDatabaseError);
    EXPECT_EQ(link.Take(), "editing layout");
    EXPECT_EQ(Field("name").DisplayText(), "Eve");
    other->Execute("DELETE FROM players WHERE id = 2");
    Table->Delete(); // as others have done
    EXPECT_EQ(Ids(*Table), "1");
}

// Also where nobody had seen more of that than an empty row.
TEST_F(DataSetTest, AStrangerIsSeenBeforeHeIsEditedInPlaceOfADeletedRecord) {
    for (const bool wasSeen : {true, false})
        for (const bool isEdited : {true, false}) {
            const auto act = [&] { isEdited ? Table->Edit() : Table->Delete(); };
            Open();
            if (wasSeen)
                Table->Last();
            Base->Execute("DELETE FROM players WHERE id = 7");
            Table->Last();
            EXPECT_THROW(Table->Edit(), EDatabaseError);
            Base->Execute("INSERT INTO players (id, name) VALUES (7, 'Zoe')");
            EXPECT_THROW(act(), EDatabaseError);
            EXPECT_EQ(Field("name").DisplayText(), "Zoe");
            act();
            Table->SetActive(false);
            Base->Execute("INSERT OR REPLACE INTO players (id, name) VALUES (7, 'anna')");
        }
}

// As when a bill is saved, and works out what its customer owes. Who has other texts may be somebody else.
TEST_F(DataSetTest, OthersMayChangeWhatTheUserDoesNot) {
    const QTemporaryDir folder;
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(folder.filePath("people.db"));
    Base->Open(folder.filePath("people.db"));
    for (TDatabase* each : {other.get(), Base.get()})
        each->Execute("PRAGMA synchronous = OFF");
    Table->TableName = "people";
    const auto record = [](TDataSet& dataSet) {
        QStringList texts;
        for (const TField* field : dataSet.Fields())
            texts << (field->DataType() == ftBlob ? field->Value().ToBytes().toHex() : field->DisplayText());
        return texts.join(' ').toStdString();
    };
    const struct {
        const char* Changed;
        const char* Field;
        TVariant Typed;
        std::array<bool, 3> IsSaved; // when that happens before he is reached, edited or saved
    } cases[] = {
        {"owes = 9, since = '2020-01-02'", "town", "Bonn", {true, true, true}},
        {"name = 'Bea'", "owes", 7, {false, false, true}},
        {"name = 'Bea', town = 'Rome'", "owes", 7, {false, false, false}},
        {"owes = 9", "owes", 7, {true, false, false}},
        {"owes = 'much'", "town", "Bonn", {true, true, true}},
        {"photo = x'03'", "photo", QByteArray("\7"), {true, false, false}},
    };
    for (const auto& each : cases)
        for (int moment = 0; moment < 3; ++moment)
            for (TDatabase* writer : {other.get(), Base.get()}) {
                SCOPED_TRACE(testing::Message() << each.Changed << " at " << moment << " by "
                                                << (writer == Base.get() ? "this program" : "another"));
                Table->SetActive(false);
                other->Execute("DROP TABLE IF EXISTS people; CREATE TABLE people (id INTEGER PRIMARY KEY,"
                               " name TEXT, town TEXT, owes REAL, since DATE, photo BLOB);"
                               "INSERT INTO people VALUES (1, 'Ann', 'Ulm', 1, NULL, NULL),"
                               " (2, 'Bob', 'Ulm', 2, NULL, x'02'), (3, 'Eve', 'Ulm', 3, NULL, NULL)");
                const auto othersActAt = [&](int now) {
                    if (moment == now)
                        writer->Execute(QString("UPDATE people SET %1 WHERE id = 2").arg(each.Changed));
                };
                const auto save = [&] {
                    Table->Edit();
                    othersActAt(2);
                    Field(each.Field).SetValue(each.Typed);
                    Table->Post();
                };
                Open();
                Ids(*Table); // sees all
                Table->First();
                Table->DeleteRecords({"3"}); // the others will be read again
                othersActAt(0);
                Table->Last();
                record(*Table); // sees the photo
                othersActAt(1);
                if (each.IsSaved[moment])
                    EXPECT_NO_THROW(save());
                else
                    EXPECT_THROW(save(), EDatabaseError);
                Table->Cancel();
                Query->SetDatabase(other.get());
                Query->SQL = "SELECT * FROM people WHERE id = 2";
                Query->SetActive(true);
                EXPECT_EQ(Query->FieldByName(each.Field)->Value() == each.Typed, each.IsSaved[moment]);
                EXPECT_EQ(record(*Table), record(*Query));
                Query->SetActive(false);
                EXPECT_NO_THROW(save()); // now that he is seen
            }
}

// Records without a key get other numbers.
TEST_F(DataSetTest, RecordsAreKnownWhenTheProgramPacksItsFile) {
    Base->Execute("CREATE TABLE notes (words TEXT); INSERT INTO notes VALUES ('a'), ('b'), ('c')");
    Table->TableName = "notes";
    Open();
    Table->Delete();
    Base->Execute("VACUUM");
    EXPECT_THROW(Table->Edit(), EDatabaseError);
    Table->First();
    Table->Edit();
    Field("words").SetValue("new");
    Table->Post();
    EXPECT_TRUE(Table->Locate("words", "c"));
}

// Others than the edited one, too: those that triggers and keys write, push out or keep.
TEST_F(DataSetTest, ShowsWhatTheFileHoldsAfterEachAct) {
    const QTemporaryDir folder;
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(folder.filePath("teams.db"));
    Base->Open(folder.filePath("teams.db"));
    for (TDatabase* each : {other.get(), Base.get()})
        each->Execute("PRAGMA synchronous = OFF");
    Table->TableName = "Teams";
    const auto edit = [this] {
        Table->Edit();
        Field("name").SetValue("x");
        Table->Post();
    };
    const auto add = [this] {
        Table->Append();
        Field("name").SetValue("x");
        Table->Post();
    };
    const auto remove = [this] { Table->Delete(); };
    const auto texts = [](TDataSet& dataSet) {
        QStringList list;
        for (dataSet.First(); !dataSet.Eof(); dataSet.Next())
            for (const TField* field : dataSet.Fields())
                list << field->DisplayText();
        return list.join(' ').toStdString();
    };
    const struct {
        const char* Trigger;
        std::function<void()> Act;
        const char* Record; // that is current then
    } cases[] = {
        {"AFTER UPDATE ON teams BEGIN UPDATE teams SET points = points + 1 WHERE id <> new.id; END", edit,
         "2"},
        {"AFTER UPDATE ON teams BEGIN UPDATE teams SET points = 9 WHERE id = new.id; END", edit, "2"},
        {"AFTER UPDATE ON teams BEGIN DELETE FROM teams WHERE id = 1; END", edit, "2"},
        {"BEFORE INSERT ON teams BEGIN INSERT INTO teams (name, points) VALUES ('y', 7); END", add, "5"},
        {"AFTER INSERT ON teams BEGIN UPDATE teams SET points = 0 WHERE id = new.id; END", add, "4"},
        {"AFTER DELETE ON teams BEGIN INSERT INTO teams (name) VALUES ('y'); END", remove, "3"},
        {"BEFORE DELETE ON teams BEGIN UPDATE teams SET points = -1 WHERE id = old.id; SELECT RAISE(IGNORE); "
         "END",
         remove, "2"},
        {"AFTER UPDATE ON teams BEGIN DELETE FROM teams WHERE id = new.id; END", edit, "3"},
        {"AFTER INSERT ON teams BEGIN DELETE FROM teams WHERE id = new.id; END", add, "3"},
        {"AFTER INSERT ON audit BEGIN SELECT 1; END", remove, "3"}, // which takes its part along
    };
    for (const auto& each : cases)
        for (const char* order : {"", "points", "total", "name"})
            for (const char* filter : {"", "points >= 0"}) {
                SCOPED_TRACE(testing::Message() << each.Trigger << " by " << order << " where " << filter);
                Table->SetActive(false);
                other->Execute(
                    QString("DROP TABLE IF EXISTS teams; DROP TABLE IF EXISTS audit; CREATE TABLE audit (id);"
                            "CREATE TABLE teams (id INTEGER PRIMARY KEY, name TEXT, points INTEGER DEFAULT 2,"
                            " total AS (points + length(name)),"
                            " part INTEGER REFERENCES teams ON DELETE CASCADE);"
                            "INSERT INTO teams (name, points, part) VALUES ('a', 3, 2), ('bb', 4, NULL), "
                            "('c', 5, NULL);"
                            "CREATE TRIGGER t %1")
                        .arg(each.Trigger));
                Table->IndexFieldNames = order;
                Table->SetFilter(filter);
                Table->SetFiltered(*filter);
                Open();
                Ids(*Table); // sees all
                Table->Locate("id", 2);
                each.Act();
                const bool isShown = QString(each.Trigger).contains("-1") == false || !*filter;
                if (isShown) {
                    EXPECT_EQ(Field("id").DisplayText().toStdString(), each.Record);
                }
                Query->SetDatabase(other.get());
                Query->SQL = QString("SELECT * FROM teams %1 ORDER BY %2 id")
                                 .arg(*filter ? "WHERE points >= 0" : "", *order ? QString(order) + "," : "");
                Query->SetActive(true);
                EXPECT_EQ(texts(*Table), texts(*Query));
                Query->SetActive(false);
            }
}

// Also who was only pushed out by somebody else.
TEST_F(DataSetTest, ShowsNobodyWhomTheProgramHasTakenAway) {
    Open();
    const std::pair<const char*, const char*> scripts[] = {
        {"INSERT OR REPLACE INTO players (id, name, nick) VALUES (9, 'Eve', 'b')", "1 4 7 9"},
        {"UPDATE OR REPLACE players SET nick = 'd' WHERE id = 1", "1 4 9"},
        {"UPDATE players SET id = 5 WHERE id = 4", "1 5 9"},
        {"DELETE FROM players", ""},
    };
    for (const auto& [script, ids] : scripts) {
        Ids(*Table); // sees all
        Base->Execute(script);
        Table->Locate("id", 0); // finds what the file holds
        EXPECT_EQ(Ids(*Table), ids) << script;
    }
}

TEST_F(DataSetTest, NoTableShowsWhoWasPushedOutInAnother) {
    Base->Execute("CREATE TABLE seats (id INTEGER PRIMARY KEY, seat INTEGER UNIQUE ON CONFLICT REPLACE);"
                  "INSERT INTO seats VALUES (1, 1), (2, 2), (3, 3)");
    const auto other = NewOwned<TDbTable>(nullptr);
    for (TDbTable* table : {Table.get(), other.get()}) {
        table->SetDatabase(Base.get());
        table->TableName = "seats";
        table->SetActive(true);
    }
    Table->Append();
    Field("seat").SetValue(1);
    Table->Post();
    Table->First();
    Table->Edit();
    Field("seat").SetValue(3);
    Table->Post();
    other->Locate("id", 0); // finds what the file holds
    EXPECT_EQ(Ids(*other), "2 4");
}

// Whatever kind of numbers they are declared as.
TEST_F(DataSetTest, GreatKeysAreExact) {
    Table->TableName = "t";
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT * FROM t";
    for (const char* type : {"INTEGER", "BIGINT", "NUMBER", "NUMERIC", "DECIMAL(20)", "DECIMAL(20, 0)"}) {
        Base->Execute(QString("DROP TABLE IF EXISTS t; CREATE TABLE t (id %1 PRIMARY KEY);"
                              "INSERT INTO t VALUES (9007199254740992), (9007199254740993), "
                              "(9007199254740994)")
                          .arg(type));
        for (TDataSet* dataSet : {static_cast<TDataSet*>(Table.get()), static_cast<TDataSet*>(Query.get())}) {
            SCOPED_TRACE(testing::Message() << type << (dataSet == Query.get() ? " in a query" : ""));
            dataSet->SetActive(true);
            dataSet->SetRecNo(2);
            EXPECT_TRUE(dataSet->Locate("id", dataSet->FieldByName("id")->Value()));
            EXPECT_EQ(dataSet->RecNo(), 2);
            dataSet->SetFiltered(true);
            for (const char* filter : {"id = 9007199254740993", "id IN (9007199254740993)",
                                       "id > 9007199254740992 AND id < 9007199254740994"}) {
                dataSet->SetFilter(filter);
                EXPECT_EQ(Ids(*dataSet), "9007199254740993") << filter;
            }
            dataSet->SetFiltered(false);
            dataSet->SetActive(false);
        }
    }
}

// As "DESC" has it, for which the database numbers the rows itself.
TEST_F(DataSetTest, StaysAtARecordWhoseKeyIsNotTheNumberOfItsRow) {
    Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY DESC, name TEXT);"
                  "INSERT INTO t VALUES (3, 'Ann'), (4, 'Bob'), (5, 'Cid')");
    Table->TableName = "t";
    Open();
    Table->Edit();
    Field("id").SetValue(2);
    Table->Post();
    EXPECT_EQ(Field("name").Value(), TVariant("Ann"));
}

TEST_F(DataSetTest, ALockedFileIsToldOfOnceWhenSaving) {
    const QTemporaryDir folder;
    const auto other = NewOwned<TDatabase>(nullptr);
    other->Open(folder.filePath("players.db"));
    other->Execute("CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT);"
                   "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 3000)"
                   " INSERT INTO players SELECT i, 'Ann' FROM n");
    Base->Open(folder.filePath("players.db"));
    Open();
    Ids(*Table); // as who loads them all
    Table->First();
    other->Execute("BEGIN EXCLUSIVE");
    bool waits = false;
    const auto note = [](void* waits, int) {
        *static_cast<bool*>(waits) = true;
        return 0;
    };
    sqlite3_busy_handler(Base->Connection().get(), note, &waits);
    EXPECT_THROW(Table->Lookup("id", 1, "name", loImpatient), EDatabaseError);
    sqlite3_busy_handler(Base->Connection().get(), note, &waits);
    Table->Edit();
    EXPECT_FALSE(waits);
    Field("name").SetValue("Bea");
    Base->Execute("PRAGMA busy_timeout = 0");
    EXPECT_THROW(Table->Post(), EDatabaseError);
    EXPECT_EQ(Field("name").DisplayText(), "Bea");
    other->Execute("COMMIT");
    Table->Post();
    Table->Refresh();
    EXPECT_EQ(Field("name").DisplayText(), "Bea");
}

TEST_F(DataSetTest, AComputedColumnHasTheTypeOfAllItsValues) {
    Base->Execute("CREATE TABLE sales (id INTEGER PRIMARY KEY, name TEXT, price);"
                  "INSERT INTO sales VALUES (1, 'a', 2), (2, 'b', 2.5), (3, 'c', NULL), (4, 'd', 1)");
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT name, SUM(price) AS total FROM sales GROUP BY name ORDER BY total DESC, name";
    Query->SetActive(true);
    const auto texts = [&] {
        QStringList list;
        for (Query->First(); !Query->Eof(); Query->Next())
            list << Query->FieldByName("name")->DisplayText() + Query->FieldByName("total")->DisplayText();
        return list.join(' ');
    };
    EXPECT_EQ(texts(), "b2.5 a2 d1 c");
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Query.get());
    TListeningLink link;
    link.SetDataSource(source.get());

    // The cursor stays with its record, whatever type the sums have now.
    for (const char* change : {"UPDATE sales SET price = 9 WHERE name = 'b'", "UPDATE sales SET price = NULL",
                               "UPDATE sales SET price = id + 0.5", "DELETE FROM sales WHERE name = 'a'"}) {
        SCOPED_TRACE(change);
        Query->Locate("name", "d");
        link.Take();
        Base->Execute(change);
        Query->Refresh();
        EXPECT_EQ(Query->FieldByName("name")->DisplayText(), "d");
        EXPECT_EQ(link.Take(), QString(change).startsWith("DELETE") ? "layout" : "active");
    }
    EXPECT_EQ(texts(), "d4.5 c3.5 b2.5");

    // Who hears nothing meanwhile is told afterwards. Fields made in code are the same ones.
    Query->SetActive(false);
    for (const char* name : {"name", "total"}) {
        auto* field = New<TField>(Query.get());
        field->FieldName = name;
        field->SetDataSet(Query.get());
    }
    Query->SetActive(true);
    link.VisualControl = true;
    link.Take();
    Query->DisableControls();
    Base->Execute("UPDATE sales SET price = 2");
    Query->Refresh();
    Query->EnableControls();
    EXPECT_EQ(link.Take(), "active");

    // A filter that doesn't fit the new type leaves all as it was.
    Base->Execute("UPDATE sales SET price = NULL");
    Query->Refresh();
    Query->SetFilter("total <> 'abc'");
    Query->SetFiltered(true);
    const TField* total = Query->FieldByName("total");
    Base->Execute("UPDATE sales SET price = 1");
    EXPECT_THROW(Query->Refresh(), EDatabaseError);
    EXPECT_EQ(Query->FieldByName("total"), total);
    EXPECT_EQ(total->DataType(), ftString);
}

TEST_F(DataSetTest, StaysAtItsRecordWhenItIsReadAgain) {
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT id, name FROM players";
    Query->SetActive(true);
    Open();
    for (TDataSet* each : {static_cast<TDataSet*>(Table.get()), static_cast<TDataSet*>(Query.get())})
        each->Locate("id", 4);
    Base->Execute("DELETE FROM players WHERE id = 1; UPDATE players SET name = 'x'");
    for (TDataSet* each : {static_cast<TDataSet*>(Table.get()), static_cast<TDataSet*>(Query.get())}) {
        each->Refresh();
        EXPECT_EQ(each->FieldByName("id")->Text(), "4");
    }
    Query->SetActive(false);
    Query->SQL = "SELECT COUNT(*) AS id FROM temp.sqlite_schema"; // nothing is left of the first result
    Query->SetActive(true);
    EXPECT_EQ(Ids(*Query), "1");
}

TEST_F(DataSetTest, RecordsWithoutAKeyArentTheSame) {
    Base->Execute("CREATE TABLE t (code TEXT PRIMARY KEY, name TEXT);"
                  "INSERT INTO t VALUES (NULL, 'Ann'), ('b', 'Bob'), ('c', 'Cid')");
    Table->TableName = "t";
    Open();
    const QString ann = Table->Bookmark();
    Base->Execute("DELETE FROM t WHERE name = 'Ann'; INSERT INTO t VALUES (NULL, 'Eva')");
    Table->Refresh();
    EXPECT_FALSE(Table->BookmarkValid(ann));
}

// Its rows get other numbers then, and those of Ann and Cid pass to new records.
TEST_F(DataSetTest, ARecordIsKnownByItsKeyWhenItsTableIsFilledAnew) {
    const struct {
        const char *Columns, *Options;
    } tables[] = {
        {"name TEXT PRIMARY KEY", ""},
        {"name TEXT, room BLOB DEFAULT x'00', PRIMARY KEY (room, name)", ""},
        {"name TEXT PRIMARY KEY", "WITHOUT ROWID"},
    };
    for (const auto& [columns, options] : tables) {
        SCOPED_TRACE(testing::Message() << columns << options);
        Base->Execute(QString("DROP TABLE IF EXISTS t; CREATE TABLE t (%1) %2;"
                              "INSERT INTO t (name) VALUES ('Ann'), ('Bob'), ('Cid'), ('Dan')")
                          .arg(columns, options));
        Table->TableName = "t";
        Open();
        std::map<QString, QString> bookmarks;
        for (; !Table->Eof(); Table->Next())
            bookmarks[Field("name").Text()] = Table->Bookmark();
        Table->Locate("name", "Bob");
        for (const char* names : {"('Eva'), ('Dan'), ('Bob')", "('Bob'), ('Fay'), ('Dan'), ('Eva')"}) {
            Base->Execute(QString("DELETE FROM t; INSERT INTO t (name) VALUES %1").arg(names));
            Table->Refresh();
            EXPECT_EQ(Field("name").Text(), "Bob");
        }
        if (Table->CanModify()) {
            for (const char* gone : {"Ann", "Cid"})
                EXPECT_FALSE(Table->BookmarkValid(bookmarks[gone]));
            Table->DeleteRecords({bookmarks["Dan"]});
            Table->Append();
            Field("name").SetValue("Gil");
            Table->Post();
            EXPECT_EQ(Field("name").Text(), "Gil");
            QStringList names;
            for (Table->First(); !Table->Eof(); Table->Next())
                names << Field("name").Text();
            EXPECT_EQ(names.join(' '), "Bob Fay Eva Gil");
        }
        Table->SetActive(false);
    }
}

// Whoever tries again means the same record.
TEST_F(DataSetTest, ARecordIsKnownByItsKeyAfterARefusal) {
    Base->Execute("CREATE TABLE t (name TEXT PRIMARY KEY, points INTEGER);"
                  "INSERT INTO t VALUES ('Ann', 1), ('Bob', 2), ('Cid', 3)");
    Table->TableName = "t";
    Open();
    std::map<QString, QString> bookmarks;
    for (; !Table->Eof(); Table->Next())
        bookmarks[Field("name").Text()] = Table->Bookmark();
    Base->Execute("DELETE FROM t; INSERT INTO t VALUES ('Cid', 4), ('Ann', 5), ('Dan', 6), ('Bob', 7)");
    EXPECT_THROW(Table->DeleteRecords({bookmarks["Bob"]}), EDatabaseError);
    EXPECT_EQ(Field("name").Text(), "Bob");
    Table->DeleteRecords({bookmarks["Bob"]});
    QStringList names;
    for (Table->First(); !Table->Eof(); Table->Next())
        names << Field("name").Text();
    EXPECT_EQ(names.join(' '), "Cid Ann Dan");
}

TEST_F(DataSetTest, ARecordIsTheSameWhenTheProgramRenamesItOrTakesItsWritesBack) {
    Base->Execute("CREATE TABLE t (name TEXT PRIMARY KEY); INSERT INTO t VALUES ('Ann'), ('Bob'), ('Cid')");
    Table->TableName = "t";
    Open();
    const QString ann = Table->Bookmark();
    const struct {
        const char *Sql, *Name;
    } acts[] = {
        {"UPDATE t SET name = 'Dan' WHERE name = 'Ann'", "Dan"},
        {"BEGIN; DELETE FROM t; INSERT INTO t VALUES ('Cid'), ('Dan')", "Dan"},
        {"ROLLBACK", "Dan"},
        {"UPDATE t SET name = 'Ann' WHERE name = 'Dan'", "Ann"},
    };
    for (const bool refreshes : {true, false})
        for (const auto& [sql, name] : acts) {
            SCOPED_TRACE(testing::Message() << sql << refreshes);
            Base->Execute(sql);
            refreshes ? Table->Refresh() : void(Table->Locate("name", "Cid"));
            Table->SetBookmark(ann);
            EXPECT_EQ(Field("name").Text(), name);
        }
}

TEST_F(DataSetTest, ARecordIsTheSameThoughAFilterHasHiddenIt) {
    Table->TableName = "t";
    for (const bool refillsHidden : {false, true}) {
        Table->SetActive(false);
        Table->SetFiltered(false);
        Base->Execute("DROP TABLE IF EXISTS t; CREATE TABLE t (name TEXT PRIMARY KEY);"
                      "INSERT INTO t VALUES ('Ann'), ('Bob'), ('Cid')");
        Open();
        const QString ann = Table->Bookmark();
        const auto refill = [&] {
            Base->Execute("DELETE FROM t; INSERT INTO t VALUES ('Cid'), ('Ann'), ('Bob')");
            Table->Refresh();
        };
        if (!refillsHidden)
            refill();
        Table->SetFilter("name = 'Bob'");
        Table->SetFiltered(true);
        if (refillsHidden)
            refill();
        Table->SetFiltered(false);
        Table->SetBookmark(ann);
        EXPECT_EQ(Field("name").Text(), "Ann") << refillsHidden;
    }
}

TEST_F(DataSetTest, ARecordIsTheSameWhenItsNewKeyIsTakenBackOrItsNeighbourIsNew) {
    Base->Execute("CREATE TABLE t (name TEXT PRIMARY KEY); INSERT INTO t VALUES ('Ann'), ('Bob'), ('Cid')");
    Table->TableName = "t";
    Table->IndexFieldNames = "name";
    Open();
    const QString ann = Table->Bookmark();
    Base->Execute("BEGIN");
    Table->Edit();
    Field("name").SetValue("Dan");
    Table->Post();
    Base->Execute("ROLLBACK");
    Table->Refresh();
    EXPECT_EQ(Field("name").Text(), "Ann");
    Base->Execute("INSERT INTO t VALUES ('Eva')");
    Table->Locate("name", "Ann");
    Base->Execute("DELETE FROM t; INSERT INTO t VALUES ('Cid'), ('Bob'), ('Eva'), ('Ann')");
    Table->Refresh();
    EXPECT_EQ(Field("name").Text(), "Ann");
    EXPECT_EQ(Table->Bookmark(), ann);
}

TEST_F(DataSetTest, ANewRecordStaysCurrentThoughItReplacesTheOneWithItsKey) {
    Base->Execute("CREATE TABLE t (name TEXT PRIMARY KEY ON CONFLICT REPLACE);"
                  "INSERT INTO t VALUES ('Ann'), ('Bob'), ('Cid')");
    Table->TableName = "t";
    Open();
    Table->Insert();
    Field("name").SetValue("Bob");
    Table->Post();
    EXPECT_EQ(Field("name").Text(), "Bob");
}

TEST_F(DataSetTest, BookmarksStayWithTheirRecordsHoweverTheTableIsFilled) {
    Base->Execute("CREATE TABLE t (name TEXT PRIMARY KEY)");
    Table->TableName = "t";
    Table->SetFilter("name < '5'");
    Open();
    std::mt19937 random(1);
    std::map<QString, QString> known; // the bookmarks by name
    for (int step = 0; step < 2000; ++step) {
        SCOPED_TRACE(step);
        const QString name = QString::number(random() % 12);
        enum TAct { Fill, Delete, Rename, Add };
        const auto act = TAct(random() % 4);
        if (act == Fill) {
            Table->SetFiltered(random() % 2);
            Base->Execute(QString("CREATE TEMP TABLE some AS SELECT name FROM t UNION SELECT '%1';"
                                  "DELETE FROM t; INSERT INTO t SELECT name FROM some"
                                  " WHERE random() % 4 ORDER BY random(); DROP TABLE some")
                              .arg(name));
            const std::function<void()> ways[] = {[&] { Table->Refresh(); },
                                                  [&] { Table->Locate("name", name); },
                                                  [&] { Table->SetFiltered(!Table->Filtered()); }};
            ways[random() % std::size(ways)]();
            Table->SetFiltered(false);
        } else if (act == Delete && !Table->IsEmpty()) {
            known.erase(Field("name").Text());
            Table->Delete();
        } else if (act != Delete && !known.contains(name)) {
            if (act == Rename && !Table->IsEmpty())
                known[name] = known.extract(Field("name").Text()).mapped();
            act == Rename ? Table->Edit() : Table->Append();
            Field("name").SetValue(name);
            Table->Post();
            EXPECT_EQ(Field("name").Text(), name);
        }
        std::map<QString, QString> now;
        std::set<QString> bookmarks;
        for (Table->First(); !Table->Eof(); Table->Next()) {
            now[Field("name").Text()] = Table->Bookmark();
            EXPECT_TRUE(bookmarks.insert(Table->Bookmark()).second);
        }
        for (const auto& [each, bookmark] : known)
            if (now.contains(each))
                EXPECT_EQ(now[each], bookmark);
            else
                EXPECT_FALSE(act == Fill && Table->BookmarkValid(bookmark));
        known = now;
        if (!Table->IsEmpty())
            Table->SetRecNo(1 + int(random() % Table->RecordCount()));
    }
}

// Its rows may come from columns of several types.
TEST_F(DataSetTest, AQueryHasOneTypeForAllValuesOfAColumn) {
    Base->Execute("CREATE TABLE t (points INTEGER, code TEXT, note MEMO); INSERT INTO t VALUES (5, '12', 7)");
    Query->SetDatabase(Base.get());
    const struct {
        const char* Sql;
        TVariant Value;
    } queries[] = {
        {"SELECT points AS v FROM t UNION ALL SELECT code FROM t", TVariant(qint64(12))},
        {"SELECT code AS v FROM t UNION ALL SELECT points FROM t", "5"},
        {"SELECT note AS v FROM t", "7"},
    };
    for (const auto& [sql, value] : queries) {
        SCOPED_TRACE(sql);
        Query->SQL = sql;
        Query->SetActive(true);
        Query->Last();
        EXPECT_EQ(Query->FieldByName("v")->Value(), value);
        EXPECT_TRUE(Query->Locate("v", value));
        Query->SetActive(false);
    }
}

TEST_F(DataSetTest, AQueryIsReadAgainFromTheFileThatIsOpenNow) {
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT name FROM players";
    Query->SetActive(true);
    Base->Open(":memory:");
    Base->Execute("CREATE TABLE players (name VARCHAR(20)); INSERT INTO players VALUES ('Eve')");
    Query->Refresh();
    EXPECT_EQ(Query->FieldByName("name")->DisplayText(), "Eve");
}

TEST_F(DataSetTest, AQueryIsReadAgainThoughTheProgramHasTakenBackItsTransaction) {
    Query->SetDatabase(Base.get());
    Query->SQL = "SELECT * FROM players";
    Base->Execute("BEGIN; UPDATE players SET name = 'Eve'");
    Query->SetActive(true);
    EXPECT_EQ(Query->FieldByName("name")->DisplayText(), "Eve");
    Base->Execute("ROLLBACK");
    for (int i = 0; i < 2; ++i) {
        Query->Refresh();
        EXPECT_EQ(Query->FieldByName("name")->DisplayText(), "Ann");
    }
}

TEST_F(DataSetTest, WhatIsSavedAfterAFailedScriptIsNotLost) {
    const QTemporaryDir folder;
    Base->Open(folder.filePath("players.db"));
    Base->Execute(
        "CREATE TABLE players (id INTEGER PRIMARY KEY, name TEXT); INSERT INTO players VALUES (1, 'a')");
    EXPECT_THROW(Base->Execute("BEGIN; DELETE FROM players; INSERT INTO nowhere VALUES (1); COMMIT"),
                 EDatabaseError);
    Open();
    Table->Edit();
    Field("name").SetValue("Ann");
    Table->Post();
    Table->SetActive(false);
    Base->Close();
    Base->Open(folder.filePath("players.db"));
    Open();
    EXPECT_EQ(Field("name").Value(), TVariant("Ann"));
}

TEST_F(DataSetTest, ViewsAreReadOnly) {
    Base->Execute("CREATE VIEW best AS SELECT * FROM players WHERE points > 5");
    Table->TableName = "best";
    Open();
    EXPECT_EQ(Ids(*Table), "1 4");
    EXPECT_FALSE(Table->CanModify());
}

TEST_F(DataSetTest, TellsWhichRecordsChangedAlsoLater) {
    Base->Execute("CREATE TRIGGER rise AFTER UPDATE OF name ON players BEGIN"
                  " UPDATE players SET points = 99 WHERE id = 4; END");
    Table->IndexFieldNames = "name";
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TListeningLink link;
    link.VisualControl = true;
    link.SetDataSource(source.get());
    EXPECT_TRUE(link.TakeChanges().All());
    Table->DisableControls();
    Table->Edit();
    Field("name").SetValue("Zoe");
    Table->Post();
    Table->First();
    Table->Delete();
    Base->Execute("CREATE TABLE bets (id INTEGER PRIMARY KEY); INSERT INTO bets VALUES (7)");
    Table->EnableControls();
    Table->Locate("id", 4);
    const TRowChanges changes = link.TakeChanges();
    EXPECT_FALSE(changes.All());
    EXPECT_EQ(changes.Ids(), (std::vector<qint64>{1, 2, 4}));
    Table->Refresh();
    EXPECT_TRUE(link.TakeChanges().All());
}

// It is shown, and stays until somebody types over it. Conditions and sums leave it out.
TEST_F(DataSetTest, WhatIsNotOfItsColumnsTypeIsATextThatStays) {
    Base->Execute(
        "CREATE TABLE t (id INTEGER PRIMARY KEY, n INTEGER, d DATETIME, b BOOLEAN, s TEXT, c MONEY);"
        "INSERT INTO t VALUES (1, 'n/a', 1700000000, 'true', x'41c3a4', 1e18),"
        " (2, 7, '2024-05-08', 1, 'x', 2)");
    Table->TableName = "t";
    Table->IndexFieldNames = "n";
    Open();
    Table->Locate("id", 1);
    const auto texts = [&] {
        QStringList list;
        for (const TField* field : Table->Fields())
            list << field->DisplayText();
        return list.join(' ').toStdString();
    };
    EXPECT_EQ(texts(), "1 n/a 1700000000 true A\u00e4 1000000000000000000");
    EXPECT_TRUE(Field("n").IsNull());
    EXPECT_EQ(Table->Lookup("id", 1, "n"), TVariant::Null());
    Table->Edit();
    Field("s").SetText("new");
    EXPECT_THROW(Field("n").SetText("n/b"), EDatabaseError);
    Table->Post();
    Table->Refresh();
    EXPECT_EQ(texts(), "1 n/a 1700000000 true new 1000000000000000000");
    for (const char* filter : {"n > 0", "d > '2000-01-01'", "b = True"}) {
        Table->SetFilter(filter);
        Table->SetFiltered(true);
        EXPECT_EQ(Ids(*Table), "2") << filter;
    }
    Table->SetFiltered(false);
    Table->Locate("id", 1);
    Table->Edit();
    Field("n").SetText("5");
    Field("d").SetText("5/9/2024");
    Table->Post();
    EXPECT_EQ(texts(), "1 5 5/9/2024 true new 1000000000000000000");
}

// Keeps the rows of its window and reads only those that scroll into it.
class TWindowLink : public TDataLink {
public:
    std::vector<int> Rows() {
        std::vector<int> rows;
        const int active = ActiveRecord();
        for (int row = 0; row < RecordCount(); ++row) {
            SetActiveRecord(row);
            const TVariant id = DataSet()->FieldByName("id")->Value();
            rows.push_back(VarIsNull(id) ? 0 : id.ToInteger());
        }
        SetActiveRecord(active);
        return rows;
    }
    void DataSetChanged() override { Shown = Rows(); }
    void DataSetScrolled(int distance) override {
        const std::vector<int> now = Rows();
        std::vector<int> next = now;
        for (int row = 0; row < int(next.size()); ++row)
            if (row + distance >= 0 && row + distance < int(Shown.size()))
                next[row] = Shown[row + distance];
        Shown = next;
    }
    std::vector<int> Shown;
};

TEST_F(DataSetTest, RandomStepsAgreeWithAPlainMap) {
    Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY, v INTEGER)");
    Table->TableName = "t";
    Open();
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    TWindowLink links[2];
    for (TWindowLink& link : links)
        link.SetDataSource(source.get());
    links[1].SetBufferCount(5);

    std::map<int, int> model;
    std::mt19937 random(1);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    for (int step = 0; step < 5000; ++step) {
        const int key = 1 + below(40);
        const int value = below(100);
        switch (below(7)) {
        case 0:
            Table->MoveBy(below(9) - 4);
            break;
        case 1:
            EXPECT_EQ(Table->Locate("id", key), model.contains(key));
            break;
        case 2:
        case 3:
            if (model.contains(key))
                break;
            below(2) ? Table->Insert() : Table->Append();
            Field("id").SetValue(key);
            Field("v").SetValue(value);
            Table->CheckBrowseMode();
            model[key] = value;
            EXPECT_EQ(Id(), key);
            break;
        case 4:
            if (model.empty() || model.contains(key))
                break;
            model.erase(Id());
            Table->Edit();
            Field("id").SetValue(key);
            Field("v").SetValue(value);
            Table->Post();
            model[key] = value;
            break;
        case 5:
            if (model.empty())
                break;
            model.erase(Id());
            Table->Delete();
            break;
        case 6:
            Table->Insert();
            Table->Cancel();
            break;
        }
        ASSERT_EQ(Table->RecordCount(), int(model.size())) << step;
        if (!model.empty()) {
            const auto current = std::next(model.begin(), Table->RecNo() - 1);
            ASSERT_EQ(Id(), current->first) << step;
            ASSERT_EQ(Field("v").Value().ToInteger(), current->second) << step;
        }
        for (TWindowLink& link : links)
            ASSERT_EQ(link.Shown, link.Rows()) << step;
    }
}

// Whatever this program writes, and whichever numbers the records have.
TEST_F(DataSetTest, AllThatIsOtherAfterRandomActsIsNamed) {
    constexpr qint64 least = std::numeric_limits<qint64>::min(), most = std::numeric_limits<qint64>::max();
    constexpr qint64 ids[] = {least, least + 1, -7, -1, 0, 1, 2, 3, 4, 5, 8, 12, most - 1, most};
    using TRows = std::vector<std::pair<qint64, std::string>>;
    struct TLink : TDataLink {
        TRows Shown;
        void RecordRenumbered(qint64 old, qint64 now) override {
            for (auto& row : Shown)
                if (row.first == old)
                    row.first = now;
        }
    } link;
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    link.SetDataSource(source.get());
    link.SetBufferCount(100);
    const auto text = [](TDataSet& dataSet) {
        return (dataSet.FieldByName("name")->Text() + dataSet.FieldByName("v")->Text()).toStdString();
    };
    const auto rows = [&] {
        TRows found;
        const int active = link.ActiveRecord();
        for (int row = 0; row < link.RecordCount(); ++row) {
            link.SetActiveRecord(row);
            found.emplace_back(Table->RowId(), text(*Table));
        }
        link.SetActiveRecord(active);
        return found;
    };
    std::mt19937 random(1);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    const auto anyId = [&] { return ids[below(std::size(ids))]; };
    const auto anyName = [&] { return QString("aAbBcC")[below(6)]; };
    const auto write = [&] {
        if (below(2))
            Field("name").SetValue(QString(anyName()));
        Field("v").SetValue(below(3) ? TVariant(below(9)) : TVariant::Null());
        Table->Post();
    };
    const auto cancel = [&] {
        Table->Insert();
        Table->Cancel();
    };
    const std::function<void()> acts[] = {
        [&] {
            Table->Edit();
            write();
        },
        [&] {
            Table->Edit();
            Field("id").SetValue(anyId());
            write();
        },
        [&] {
            below(2) ? Table->Insert() : Table->Append();
            if (below(4))
                Field("id").SetValue(anyId());
            write();
        },
        cancel,
        [&] { Table->Delete(); },
        [&] {
            Table->DeleteRecords({QString::number(anyId()), QString::number(anyId())});
            cancel(); // there may have been none
        },
    };
    const auto others = [&](int act) {
        const QString id = QString::number(anyId()), name = anyName(), value = QString::number(below(9));
        return act == 0   ? QString("UPDATE t SET name = '%1' WHERE id = %2").arg(name, id)
               : act == 1 ? QString("UPDATE t SET v = %1 WHERE id = %2").arg(value, id)
               : act == 2 ? QString("INSERT OR IGNORE INTO t VALUES (%1, '%2', %3)").arg(id, name, value)
               : act == 3 ? QString("DELETE FROM t WHERE id = %1").arg(id)
               : act > 5  ? QString()
               : sqlite3_get_autocommit(Base->Connection().get()) ? QString("BEGIN")
               : below(3)                                         ? QString("ROLLBACK")
                                                                  : QString("COMMIT");
    };
    for (const char* order : {"", "name", "v;name"})
        for (const char* filter : {"", "v > 2"}) {
            Table->SetActive(false);
            Base->Execute("DROP TABLE IF EXISTS t;"
                          "CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT COLLATE NOCASE, v INTEGER);"
                          "CREATE TRIGGER more AFTER UPDATE ON t WHEN new.v = 8 BEGIN"
                          " UPDATE t SET v = 4 WHERE v = 3; DELETE FROM t WHERE v = 7; END");
            Table->TableName = "t";
            Table->IndexFieldNames = order;
            Table->SetFilter(filter);
            Table->SetFiltered(*filter);
            Open();
            link.Shown.clear();
            for (int step = 0; step < 400; ++step) {
                SCOPED_TRACE(testing::Message() << order << " where " << filter << " step " << step);
                Base->Execute(others(below(20)));
                bool isDone = true;
                try {
                    acts[below(std::size(acts))]();
                } catch (const EDatabaseError&) { // others have that number, or it has gone
                    isDone = false;
                    Table->IsEditing() ? Table->Cancel() : Table->Refresh();
                }
                const TRows now = rows();
                const TRowChanges changes = link.TakeChanges();
                const auto unnamed = [&](TRows all) {
                    std::erase_if(all, [&](const auto& row) { return changes.Has(row.first); });
                    return all;
                };
                ASSERT_EQ(unnamed(link.Shown), unnamed(now));
                link.Shown = now;
                if (!isDone)
                    continue;
                Query->SetDatabase(Base.get());
                Query->SQL = QString("SELECT * FROM t %1 ORDER BY %2 id")
                                 .arg(*filter ? "WHERE v > 2" : "",
                                      *order ? QString(order).replace(';', ',') + ',' : "");
                Query->SetActive(true);
                TRows stored;
                for (; !Query->Eof(); Query->Next())
                    stored.emplace_back(Query->FieldByName("id")->Value().ToInt64(), text(*Query));
                Query->SetActive(false);
                ASSERT_EQ(now, stored);
            }
        }
}

} // namespace
