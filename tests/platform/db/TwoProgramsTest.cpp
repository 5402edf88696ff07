#include "Database.h"
#include "DbTables.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <random>

// Two programs write into one file at once. What somebody types goes into the record that he saw, whatever
// has become of it and of its number.

namespace {

class TwoProgramsTest : public testing::Test {
protected:
    TwoProgramsTest() {
        const QString file = Folder.filePath("visits.db");
        for (TDatabase* each : {Other.get(), Base.get()}) {
            each->Open(file);
            each->Execute("PRAGMA synchronous = OFF");
        }
        Table->SetDatabase(Base.get());
        Table->TableName = "visits";
        Query->SetDatabase(Other.get());
    }

    TField& Field(const char* name) { return *Table->FieldByName(name); }
    void SeeAll() {
        for (Table->First(); !Table->Eof(); Table->Next())
            Table->Fields()[0]->Text();
    }
    QString InFile(const QString& sql) {
        Query->SQL = "SELECT " + sql;
        Query->SetActive(true);
        const QString text = Query->Fields()[0]->Text();
        Query->SetActive(false);
        return text;
    }
    static void DespiteOthers(const std::function<void()>& act) {
        try {
            act();
        } catch (const EDatabaseError&) { // one of them has changed the record
        }
    }
    // Whether it is saved.
    bool Type(const char* field, const TVariant& value, const std::function<void()>& meanwhile) {
        try {
            Table->Edit();
            meanwhile();
            Field(field).SetValue(value);
            Table->Post();
            return true;
        } catch (const EDatabaseError&) {
            Table->Cancel();
            return false;
        }
    }

    QTemporaryDir Folder;
    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr), Other = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
    Owned<TDbQuery> Query = NewOwned<TDbQuery>(nullptr);
};

} // namespace

// A number is given again only when it was the last one, and not even then with AUTOINCREMENT.
TEST_F(TwoProgramsTest, ARecordIsTheSameWhereNobodyElseCanHaveItsNumber) {
    constexpr const char *changed = "UPDATE visits SET who = 9, day = '2024-05-09', state = 'done' WHERE ",
                         *stranger = "DELETE FROM visits WHERE id = 3;"
                                     "INSERT INTO visits (who, day, minutes, state) VALUES (9, '2024-05-08',"
                                     " 15, 'booked')";
    const struct {
        const char* Key;
        QString Others;
        int Row;
        bool IsSaved;
    } cases[] = {
        {"INTEGER PRIMARY KEY", QString(changed) + "id = 2", 2, true},
        {"INTEGER PRIMARY KEY", QString(changed) + "id = 3", 3, false},
        {"INTEGER PRIMARY KEY", "UPDATE visits SET day = '2024-05-09' WHERE id = 3", 3, true},
        {"INTEGER PRIMARY KEY", stranger, 3, false}, // of whom the same is known as of others
        {"INTEGER PRIMARY KEY AUTOINCREMENT", QString(changed) + "id = 3", 3, true},
        {"INTEGER PRIMARY KEY AUTOINCREMENT", stranger, 3, false},
        {"TEXT PRIMARY KEY", QString(changed) + "id = '3'", 3, true},
        {"TEXT PRIMARY KEY", "UPDATE visits SET id = '4' WHERE id = '3'", 3, false},
        {"TEXT", "DELETE FROM visits WHERE id = '1'; VACUUM", 2, false},
    };
    for (const auto& [key, others, row, isSaved] : cases)
        for (const bool whileEditing : {true, false}) {
            SCOPED_TRACE(testing::Message()
                         << key << ": " << qPrintable(others) << (whileEditing ? " meanwhile" : ""));
            Table->SetActive(false);
            Other->Execute(
                QString("DROP TABLE IF EXISTS visits;"
                        "CREATE TABLE visits (id %1, who INTEGER, day DATE, minutes INTEGER, state TEXT,"
                        " room INTEGER);"
                        "INSERT INTO visits VALUES (1, 5, '2024-05-08', 15, 'booked', 1),"
                        " (2, 6, '2024-05-08', 15, 'booked', 1), (3, 7, '2024-05-08', 15, 'booked', 1)")
                    .arg(key));
            Table->SetActive(true);
            SeeAll();
            Table->SetRecNo(row);
            const auto othersAct = [&] { Other->Execute(others); };
            if (!whileEditing)
                othersAct();
            EXPECT_EQ(Type("minutes", 20,
                           [&] {
                               if (whileEditing)
                                   othersAct();
                           }),
                      isSaved);
            EXPECT_EQ(InFile("count(*) FROM visits WHERE minutes = 20"), QString::number(isSaved));
        }
}

TEST_F(TwoProgramsTest, ANewRecordStaysCurrentThoughItGetsTheNumberOfADeletedOne) {
    const struct {
        const char *Others, *New;
    } cases[] = {
        {"DELETE FROM visits WHERE id = 'c'", "d"},
        {"DELETE FROM visits WHERE id > 'a'", "c"},
        {"DELETE FROM visits; INSERT INTO visits VALUES ('c'), ('b')", "d"},
    };
    for (const auto& [others, added] : cases) {
        SCOPED_TRACE(others);
        Table->SetActive(false);
        Other->Execute("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id TEXT PRIMARY KEY);"
                       "INSERT INTO visits VALUES ('a'), ('b'), ('c')");
        Table->SetActive(true);
        std::map<QString, QString> bookmarks;
        for (; !Table->Eof(); Table->Next())
            bookmarks[Field("id").Text()] = Table->Bookmark();
        Other->Execute(others);
        Table->First();
        Table->Insert();
        Field("id").SetValue(added);
        Table->Post();
        EXPECT_EQ(Field("id").Text(), added);
        for (const auto& [id, bookmark] : bookmarks)
            if (Table->BookmarkValid(bookmark)) {
                Table->SetBookmark(bookmark);
                EXPECT_EQ(Field("id").Text(), id);
            }
    }
}

TEST_F(TwoProgramsTest, ARecordIsTheSameWhenItsTableGetsAKey) {
    const auto make = [this](const char* key) {
        Other->Execute(QString("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id TEXT %1);"
                               "INSERT INTO visits VALUES ('a'), ('b'), ('c')")
                           .arg(key));
    };
    make("");
    Table->SetActive(true);
    const QString bookmark = Table->Bookmark();
    Table->Last();
    make("PRIMARY KEY");
    Table->Refresh();
    Table->SetBookmark(bookmark);
    EXPECT_EQ(Field("id").Text(), "a");
}

// Nothing in the file tells this from new spellings of all names.
TEST_F(TwoProgramsTest, PeopleWhoTookTheNumbersOfAllOthersAreSeenBeforeAnythingIsTyped) {
    Other->Execute("CREATE TABLE visits (id INTEGER PRIMARY KEY, time TEXT, minutes INTEGER, name TEXT);"
                   "INSERT INTO visits VALUES (1, '9:00', 15, 'Ann'), (2, '9:15', 15, 'Bob')");
    Table->SetActive(true);
    SeeAll();
    Table->First();
    const auto replaceAll = [&](const char* first, const char* second) {
        Other->Execute(QString("DELETE FROM visits; INSERT INTO visits (time, minutes, name)"
                               " VALUES ('9:00', 15, '%1'), ('9:15', 15, '%2')")
                           .arg(first, second));
    };
    replaceAll("Cid", "Dan");
    EXPECT_FALSE(Type("minutes", 20, [] {}));
    EXPECT_EQ(Field("name").Text(), "Cid");
    EXPECT_TRUE(Type("minutes", 20, [] {}));
    EXPECT_FALSE(Type("time", "9:05", [&] { replaceAll("Eve", "Fay"); }));

    Table->SetActive(false);
    Other->Execute("DROP TABLE visits; CREATE TABLE visits (id INTEGER PRIMARY KEY, who INTEGER, minutes"
                   " INTEGER); INSERT INTO visits VALUES (1, 7, 15)");
    Table->SetActive(true);
    EXPECT_FALSE(Type("minutes", 20, [&] { Other->Execute("UPDATE visits SET who = 8"); }));
}

// REPLACE gives a record another row. Nobody may think that it has gone.
TEST_F(TwoProgramsTest, AReplacedRecordIsSeenBeforeItIsChangedOrDeleted) {
    for (TDatabase* writer : {Other.get(), Base.get()}) {
        const auto replace = [&] { writer->Execute("REPLACE INTO visits VALUES ('b', 'Bea')"); };
        const auto fillAnew = [&] { // Cid gets Bob's row
            writer->Execute("DELETE FROM visits;"
                            "INSERT INTO visits VALUES ('a', 'Ann'), ('c', 'Cid'), ('b', 'Bea')");
        };
        const std::function<void()> acts[] = {
            [&] { replace(), Table->Delete(); },
            [&] { replace(), Table->Edit(); },
            [&] { Table->Edit(), replace(), Field("name").SetValue("Bo"), Table->Post(); },
            [&] { Table->Edit(), fillAnew(), Field("name").SetValue("Bo"), Table->Post(); },
        };
        for (const auto& act : acts) {
            SCOPED_TRACE(testing::Message() << (writer == Base.get()) << ' ' << &act - acts);
            Table->SetActive(false);
            Other->Execute(
                "DROP TABLE IF EXISTS visits; CREATE TABLE visits (id TEXT PRIMARY KEY, name TEXT);"
                "INSERT INTO visits VALUES ('a', 'Ann'), ('b', 'Bob'), ('c', 'Cid')");
            Table->SetActive(true);
            Table->SetRecNo(2);
            EXPECT_THROW(act(), EDatabaseError);
            Table->Cancel();
            EXPECT_EQ(Field("name").Text(), "Bea");
            EXPECT_TRUE(Type("name", "Bo", [] {}));
            Table->Delete();
            EXPECT_EQ(InFile("group_concat(name, ' ') FROM visits"), "Ann Cid");
        }
    }
}

// Also when this program has written some of them before others filled the table anew.
TEST_F(TwoProgramsTest, WhoeverTriesAgainDeletesTheRecordThatHeHadChosen) {
    for (const char* own : {"UPDATE visits SET fee = 2 WHERE id = 'b'",
                            "UPDATE visits SET fee = 2 WHERE id < 'c'", "UPDATE visits SET fee = 2"})
        for (const int count : {4, 1100}) // more than 1000 written rows aren't listed
            for (const bool settles : {false, true}) {
                SCOPED_TRACE(testing::Message() << own << ' ' << count << settles);
                Table->SetActive(false);
                Other->Execute(
                    QString("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id TEXT PRIMARY KEY, fee);"
                            "INSERT INTO visits (id) VALUES ('a'), ('b'), ('c'), ('d');"
                            "WITH RECURSIVE n(i) AS (SELECT 5 UNION ALL SELECT i + 1 FROM n WHERE i < %1)"
                            " INSERT INTO visits (id) SELECT i FROM n WHERE i <= %1")
                        .arg(count));
                Table->SetActive(true);
                Table->SetRecNo(2);
                const QString chosen = Table->Bookmark();
                Base->Execute(own);
                Other->Execute("CREATE TABLE old AS SELECT * FROM visits; DELETE FROM visits;"
                               "INSERT INTO visits SELECT * FROM old ORDER BY rowid DESC; DROP TABLE old");
                if (settles)
                    Table->Locate("id", "a");
                else
                    EXPECT_THROW(Table->DeleteRecords({chosen}), EDatabaseError);
                Table->SetBookmark(chosen);
                EXPECT_EQ(Field("id").Text(), "b");
                Table->DeleteRecords({chosen});
                EXPECT_EQ(InFile("count(*) || max(id = 'b') FROM visits"), QString::number(count - 1) + "0");
            }
}

TEST_F(TwoProgramsTest, ARecordIsKnownByTheKeyThatThisProgramGaveIt) {
    const auto open = [&] {
        Table->SetActive(false);
        Other->Execute("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id TEXT PRIMARY KEY);"
                       "INSERT INTO visits VALUES ('a'), ('b'), ('c')");
        Table->SetActive(true);
        Table->SetRecNo(2);
        return Table->Bookmark();
    };
    const auto nameOf = [&](const QString& bookmark) {
        Table->Locate("id", "a"); // shows what the program has written
        if (!Table->BookmarkValid(bookmark))
            return QString("none");
        Table->SetBookmark(bookmark);
        return Field("id").Text();
    };
    QString bob = open();
    Base->Execute("UPDATE visits SET id = 'x' WHERE id = 'b'");
    EXPECT_EQ(nameOf(bob), "x");
    Other->Execute("DELETE FROM visits; INSERT INTO visits VALUES ('a'), ('b'), ('c'), ('x')");
    Table->Refresh();
    EXPECT_EQ(nameOf(bob), "x"); // not who has the old key now

    bob = open();
    Base->Execute("DELETE FROM visits; INSERT INTO visits VALUES ('c'), ('a'), ('b');"
                  "UPDATE visits SET id = 'x' WHERE id = 'a'"); // in the row that was Bob's
    EXPECT_EQ(nameOf(bob), "b");

    open();
    Base->Execute("BEGIN");
    Table->Last();
    EXPECT_TRUE(Type("id", "x", [] {}));
    Table->Delete();
    Table->Append();
    Field("id").SetValue("new");
    Table->Post();
    const QString added = Table->Bookmark();
    Base->Execute("ROLLBACK");
    EXPECT_EQ(nameOf(added), "none");
}

// The program gives Bob's record another key, and others fill the table anew, with a new Bob in its row.
TEST_F(TwoProgramsTest, WhoGetsTheOldKeyOfARecordIsAnotherOne) {
    for (const bool isShown : {false, true}) {
        SCOPED_TRACE(isShown);
        Table->SetActive(false);
        Other->Execute("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id TEXT PRIMARY KEY);"
                       "INSERT INTO visits VALUES ('a'), ('b'), ('c')");
        Table->SetActive(true);
        Table->SetRecNo(2);
        const QString bob = Table->Bookmark();
        Base->Execute("ATTACH ':memory:' AS old; CREATE TABLE old.visits AS SELECT * FROM main.visits;"
                      "UPDATE old.visits SET id = 'z'; DETACH old;" // which is another table
                      "BEGIN; UPDATE visits SET id = 'x' WHERE id = 'b'");
        if (isShown)
            Table->Locate("id", "a");
        Base->Execute("COMMIT");
        Other->Execute("DELETE FROM visits; INSERT INTO visits VALUES ('a'), ('b'), ('c'), ('x')");
        Table->Refresh();
        Table->SetBookmark(bob);
        EXPECT_EQ(Field("id").Text(), "x");
        Base->Execute("BEGIN; UPDATE visits SET id = 'y' WHERE id = 'x';"
                      "UPDATE visits SET id = 'z' WHERE id = 'y'; ROLLBACK");
        Table->Locate("id", "a");
        Other->Execute("UPDATE visits SET id = 'y' WHERE id = 'x'; INSERT INTO visits VALUES ('x')");
        Table->Refresh();
        Table->SetBookmark(bob);
        EXPECT_EQ(Field("id").Text(), "x");
    }
}

TEST_F(TwoProgramsTest, ARecordThatOthersDeleteIsGoneOnceItsEditIsGivenUp) {
    for (const char* key : {"INTEGER PRIMARY KEY", "TEXT PRIMARY KEY", "TEXT"}) {
        SCOPED_TRACE(key);
        Table->SetActive(false);
        Other->Execute(QString("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id %1, fee INTEGER);"
                               "INSERT INTO visits VALUES (1, 1), (2, 1), (3, 1)")
                           .arg(key));
        Table->SetActive(true);
        Table->SetRecNo(2);
        EXPECT_FALSE(Type("fee", 5, [&] { Other->Execute("DELETE FROM visits WHERE id = 2"); }));
        EXPECT_EQ(Table->RecordCount(), 2);
        EXPECT_EQ(Field("id").Text(), "3");
    }
}

// As one that was chosen and then scrolled away, before the table was read again.
TEST_F(TwoProgramsTest, NobodyIsDeletedInPlaceOfARecordThatWasNotReadAgain) {
    Other->Execute("CREATE TABLE visits (id TEXT PRIMARY KEY);"
                   "INSERT INTO visits VALUES ('a'), ('b'), ('c'), ('d'), ('e')");
    Table->SetActive(true);
    Table->SetRecNo(2);
    const QString chosen = Table->Bookmark();
    Table->First();
    Table->Refresh();
    Other->Execute("DELETE FROM visits; INSERT INTO visits VALUES ('e'), ('d'), ('c'), ('b'), ('a')");
    EXPECT_THROW(Table->DeleteRecords({chosen}), EDatabaseError);
    EXPECT_EQ(Field("id").Text(), "b");
    Table->DeleteRecords({chosen});
    EXPECT_EQ(InFile("count(*) || max(id = 'b') FROM visits"), "40");
}

// A trigger has written the record, and nobody has read it since.
TEST_F(TwoProgramsTest, AReplacedRecordIsKnownThoughATriggerHadWrittenIt) {
    Other->Execute("CREATE TABLE visits (id TEXT PRIMARY KEY, fee INTEGER);"
                   "INSERT INTO visits VALUES ('a', 1), ('b', 1), ('c', 1);"
                   "CREATE TRIGGER tell AFTER UPDATE ON visits BEGIN"
                   " UPDATE visits SET fee = fee + 1 WHERE id <> new.id; END");
    Table->SetActive(true);
    Table->SetRecNo(2);
    const QString chosen = Table->Bookmark();
    Table->First();
    EXPECT_TRUE(Type("fee", 5, [] {}));
    Other->Execute("REPLACE INTO visits VALUES ('b', 7)");
    EXPECT_THROW(Table->DeleteRecords({chosen}), EDatabaseError);
    EXPECT_EQ(Field("id").Text(), "b");
}

TEST_F(TwoProgramsTest, NobodyIsAskedToTryAgainWithAnotherRecord) {
    for (const char* others :
         {"UPDATE visits SET fee = 9 WHERE id = 'b'", "REPLACE INTO visits VALUES ('b', 9)"}) {
        Table->SetActive(false);
        Other->Execute("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id TEXT PRIMARY KEY, fee INTEGER);"
                       "INSERT INTO visits VALUES ('a', 1), ('b', 1), ('c', 1)");
        Table->SetFilter("fee < 5");
        Table->SetFiltered(true);
        Table->SetActive(true);
        Table->SetRecNo(2);
        Other->Execute(others);
        try {
            Table->Delete();
            ADD_FAILURE();
        } catch (const EDatabaseError& error) {
            EXPECT_EQ(error.Message(), "The record is no longer there");
        }
        EXPECT_EQ(Field("id").Text(), "c");
    }
}

// Each name tells who it is, also when others change it.
TEST_F(TwoProgramsTest, WhatIsTypedNeverLandsInAStranger) {
    std::mt19937 random(1);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    int people = 0, versions = 0, typed = 0, saved = 0;
    const auto add = [&] {
        Other->Execute(QString("INSERT INTO visits (name, state, fee, born) VALUES ('%1.', '%2', %3, '%4')")
                           .arg(people + 1)
                           .arg(below(3))
                           .arg(below(3))
                           .arg(1950 + people % 50));
        ++people;
    };
    const auto othersAct = [&] {
        const QString any = QString("(SELECT rowid FROM visits ORDER BY rowid DESC LIMIT 1 OFFSET %1)")
                                .arg(below(4)); // most work with the last ones
        switch (below(6)) {
        case 0:
            Other->Execute("DELETE FROM visits WHERE rowid = " + any);
            [[fallthrough]];
        case 1:
            return add();
        case 2:
            return Other->Execute("DELETE FROM visits WHERE rowid = " + any);
        case 3:
            return Other->Execute(
                QString("UPDATE visits SET name = CAST(name AS INTEGER) || '.%1' WHERE rowid = ")
                    .arg(++versions) +
                any);
        case 4:
            return Other->Execute(QString("UPDATE visits SET state = '%1' WHERE rowid = ").arg(below(3)) +
                                  any);
        default:
            return Other->Execute(QString("UPDATE visits SET fee = %1 WHERE rowid = ").arg(below(3)) + any);
        }
    };
    for (const char* key : {"INTEGER PRIMARY KEY", "INTEGER PRIMARY KEY AUTOINCREMENT", "TEXT"})
        for (const char* order : {"", "name"}) {
            Table->SetActive(false);
            Other->Execute(
                QString("DROP TABLE IF EXISTS visits; CREATE TABLE visits (id %1, name TEXT, state TEXT,"
                        " fee INTEGER, born TEXT, note TEXT)")
                    .arg(key));
            for (int i = 0; i < 8; ++i)
                add();
            Table->IndexFieldNames = order;
            Table->SetActive(true);
            for (int step = 0; step < 250; ++step) {
                SCOPED_TRACE(testing::Message() << key << " by " << order << " step " << step);
                const auto sometimesOthersAct = [&] {
                    for (int i = below(4); i > 0; --i)
                        othersAct();
                };
                const bool isFresh = below(2);
                if (isFresh)
                    Table->Refresh();
                if (!Table->IsEmpty() && below(8) == 0) // the others will be read again
                    DespiteOthers([&] { Table->Delete(); });
                SeeAll();
                if (Table->IsEmpty()) {
                    add();
                    continue;
                }
                Table->SetRecNo(1 + below(Table->RecordCount()));
                const auto who = [](const QString& name) { return name.section('.', 0, 0); };
                const QString seen = who(Field("name").Text());
                const QString text = QString("typed %1").arg(++typed);
                sometimesOthersAct();
                const bool isSaved = Type("note", text, sometimesOthersAct);
                saved += isSaved;
                const QString found = InFile("name FROM visits WHERE note = '" + text + "'");
                ASSERT_EQ(who(found), isSaved ? seen : QString());
                if (!isSaved && isFresh && QString(key).contains("AUTO")) { // only who has gone
                    ASSERT_EQ(InFile(QString("count(*) FROM visits WHERE name LIKE '%1.%'").arg(seen)), "0");
                }
            }
        }
    EXPECT_GT(saved, typed / 2);
}

// An edit beside the table, which writes what it shows into the record when that is saved.
TEST_F(TwoProgramsTest, EditsHearWhatOthersHaveMadeOfTheRecordThatIsEdited) {
    class TBoundEdit : public TDataLink {
    public:
        void DataSetChanged() override { Shown = DataSet()->FieldByName("fee")->Value(); }
        void RecordChanged(TField* field) override {
            if (!field || field->FieldName == "fee")
                DataSetChanged();
        }
        void UpdateData() override {
            if (Shown != DataSet()->FieldByName("fee")->Value())
                DataSet()->FieldByName("fee")->SetValue(Shown);
        }
        TVariant Shown;
    } edit;
    Other->Execute("CREATE TABLE visits (id INTEGER PRIMARY KEY, fee INTEGER, note TEXT);"
                   "INSERT INTO visits VALUES (1, 40, 'cough')");
    Table->SetActive(true);
    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(Table.get());
    edit.SetDataSource(source.get());
    edit.DataSetChanged();
    Other->Execute("UPDATE visits SET fee = 45");
    Table->Edit();
    Field("note").SetValue("pills");
    Table->Post();
    EXPECT_EQ(Field("fee").Value(), TVariant(45));
}

// Somebody marks a patient as arrived while another moves his appointment. It has no other text.
TEST_F(TwoProgramsTest, ARecordStaysTheSameWhenOthersChangeItsOnlyText) {
    Other->Execute("CREATE TABLE visits (id INTEGER PRIMARY KEY, who INTEGER, minutes INTEGER, state TEXT);"
                   "INSERT INTO visits VALUES (1, 7, 15, 'booked'), (2, 8, 15, 'booked')");
    Table->SetActive(true);
    for (const bool whileEditing : {true, false}) {
        SCOPED_TRACE(whileEditing);
        Table->Refresh();
        SeeAll();
        Table->First();
        if (whileEditing)
            Table->Edit();
        Other->Execute("UPDATE visits SET state = state || '!' WHERE id = 1");
        Table->Edit();
        Field("minutes").SetValue(whileEditing ? 20 : 25);
        Table->Post();
        EXPECT_EQ(Field("minutes").Value(), TVariant(whileEditing ? 20 : 25));
        EXPECT_EQ(Field("state").Text(), whileEditing ? "booked!" : "booked!!");
    }
}

// However many records there are: what the user sees doesn't stay in memory for all of them.
TEST_F(TwoProgramsTest, WhoTypesBesideWhatOthersWroteIsNotRefused) {
    const auto seeAllFromHere = [&] {
        for (int id = 1; id <= Table->RecordCount(); ++id)
            Table->Lookup("id", id, "state");
    };
    for (const char* key : {"INTEGER PRIMARY KEY", "INTEGER PRIMARY KEY AUTOINCREMENT", "TEXT PRIMARY KEY"})
        for (const int count : {10, 3000})
            for (const bool isAlreadyThere : {true, false}) {
                SCOPED_TRACE(testing::Message() << key << ", " << count << ", " << isAlreadyThere);
                Table->SetActive(false);
                Other->Execute(
                    QString("DROP TABLE IF EXISTS visits;"
                            "CREATE TABLE visits (id %1, name TEXT, state TEXT);"
                            "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n"
                            " WHERE i < %2) INSERT INTO visits SELECT i, 'Guest ' || i, 'new' FROM n")
                        .arg(key)
                        .arg(count));
                Table->SetActive(true);
                Table->SetRecNo(isAlreadyThere ? 2 : 5);
                seeAllFromHere();
                Other->Execute("UPDATE visits SET state = 'done' WHERE id = '2'");
                Table->SetRecNo(2);
                EXPECT_TRUE(Type("name", "Ann", [] {}));
                EXPECT_EQ(Field("name").Text() + Field("state").Text(), "Anndone");
            }
}

// SQLite names no rows to the program when a table has no numbers, or loses all of them at once.
TEST_F(TwoProgramsTest, AQueryIsOldOnceAnybodyHasWritten) {
    Base->Execute(
        "CREATE TABLE visits (id INTEGER PRIMARY KEY, state TEXT); INSERT INTO visits VALUES (1, 'a');"
        "CREATE TABLE codes (code TEXT PRIMARY KEY) WITHOUT ROWID; CREATE TEMP TABLE notes (text);"
        "ATTACH '" +
        Folder.filePath("prices.db") + "' AS more; CREATE TABLE more.prices (price)");
    const auto query = NewOwned<TDbQuery>(nullptr);
    query->SetDatabase(Base.get());
    query->SQL = "SELECT * FROM visits, codes, prices";
    query->SetActive(true);
    const struct {
        TDatabase* Writer;
        const char* Sql;
        bool IsOld;
    } acts[] = {
        {Base.get(), "INSERT INTO notes VALUES ('x')", false},
        {Base.get(), "UPDATE visits SET state = 'b'", true},
        {Base.get(), "INSERT INTO codes VALUES ('x')", true},
        {Base.get(), "DELETE FROM codes", true},
        {Base.get(), "INSERT INTO prices VALUES (40)", true},
        {Base.get(), "BEGIN; UPDATE visits SET state = 'c'", true},
        {Base.get(), "SELECT 1", false},
        {Base.get(), "ROLLBACK", true},
        {Other.get(), "UPDATE visits SET state = 'd'", true},
        {Other.get(), "BEGIN EXCLUSIVE; UPDATE visits SET state = 'e'", false}, // nobody can read that
        {Other.get(), "COMMIT", true},
    };
    for (const auto& [writer, sql, isOld] : acts) {
        writer->Execute(sql);
        EXPECT_EQ(query->IsOutdated(), isOld) << sql;
        if (isOld)
            query->Refresh();
        EXPECT_FALSE(query->IsOutdated()) << sql;
    }
}

// One that somebody has written otherwise counts only where it is replaced.
TEST_F(TwoProgramsTest, NewMomentsHaveTheFormOfMost) {
    Other->Execute("CREATE TABLE visits (id INTEGER PRIMARY KEY, start DATETIME);"
                   "INSERT INTO visits (start) VALUES ('2024-05-08T09:00:00'), ('2024-05-08T10:00:00'),"
                   " ('soon'), ('2024-05-08 11:00:00'), (NULL)");
    Table->SetActive(true);
    for (const int id : {3, 4, 5, 6}) {
        id < 6 ? (Table->Locate("id", id), Table->Edit()) : Table->Append();
        Field("start").SetValue("5/9/2024 8:00");
        Table->Post();
    }
    EXPECT_EQ(InFile("group_concat(substr(start, 11, 1), '') FROM visits"), "TTT TT");
}

// Keys that cascade write into a table that nobody edits, and a transaction of the program's own takes it
// back.
TEST_F(TwoProgramsTest, TablesShowWhatTheirKeysMakeOfThem) {
    Base->Execute("CREATE TABLE visits (id INTEGER PRIMARY KEY, name TEXT);"
                  "CREATE TABLE bills (id INTEGER PRIMARY KEY, sum INTEGER,"
                  " visit INTEGER REFERENCES visits ON DELETE CASCADE ON UPDATE CASCADE);");
    const auto bills = NewOwned<TDbTable>(nullptr);
    bills->SetDatabase(Base.get());
    bills->TableName = "bills";
    bills->IndexFieldNames = "visit";
    bills->SetActive(true);
    Table->SetActive(true);
    Query->SetDatabase(Base.get());
    const auto all = [](TDataSet& dataSet) {
        QStringList texts;
        for (dataSet.First(); !dataSet.Eof(); dataSet.Next())
            for (const TField* field : dataSet.Fields())
                texts << field->Text();
        return texts.join(' ');
    };
    std::mt19937 random(1);
    const auto below = [&](int limit) { return int(random() % unsigned(limit)); };
    const std::function<void()> acts[] = {
        [&] {
            Table->Append();
            Field("name").SetValue("Ann");
            Table->Post();
        },
        [&] { Table->Delete(); },
        [&] {
            Table->Edit();
            Field("id").SetValue(1 + below(9));
            Table->Post();
        },
        [&] {
            bills->Append();
            bills->SetFieldValues("sum;visit", TVariant::Array({below(9), Field("id").Value()}));
            bills->Post();
        },
        [&] { Base->Execute("BEGIN"); },
        [&] { Base->Execute(below(2) ? "COMMIT" : "ROLLBACK"); },
        [&] { Base->Execute("SAVEPOINT middle"); },
        [&] { Base->Execute("ROLLBACK TO middle"); },
    };
    for (int step = 0; step < 1000; ++step) {
        SCOPED_TRACE(step);
        try {
            acts[below(std::size(acts))]();
        } catch (const EDatabaseError&) { // as there is no such record, or another one has the number
            Table->Cancel();
            bills->Cancel();
        }
        for (TDbTable* table : {Table.get(), bills.get()}) {
            table->Locate("id", 0); // finds what the file holds
            Query->SQL = "SELECT * FROM " + table->TableName + " ORDER BY " +
                         (table == bills.get() ? "visit, id" : "id");
            Query->SetActive(true);
            ASSERT_EQ(all(*table), all(*Query));
            Query->SetActive(false);
        }
        Table->MoveBy(-below(3));
    }
}
