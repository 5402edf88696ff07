#include "Database.h"
#include "DbTables.h"
#include "MessageQueue.h"
#include "Regional.h"

#include <QScopeGuard>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sqlite3.h>

namespace {

// Reads a field of all records whenever it hears of something, as a grid does.
class TReadingLink : public TDataLink {
public:
    explicit TReadingLink(TField* field) : Field_(field) { SetBufferCount(10); }

    void ActiveChanged() override { DataSetChanged(); }
    void LooksChanged() override { DataSetChanged(); }
    void DataSetChanged() override {
        if (++Readings > 100)
            throw EDatabaseError("It never ends");
        Shown.clear();
        const int cursor = ActiveRecord();
        for (int row = 0; row < RecordCount(); ++row) {
            SetActiveRecord(row);
            Shown << Field_->DisplayText();
        }
        SetActiveRecord(cursor);
    }

    QStringList Shown;
    int Readings = 0;

private:
    TField* const Field_;
};

class LookupFieldTest : public testing::Test {
protected:
    LookupFieldTest() {
        Base->Open(":memory:");
        for (const auto& [table, name] : {std::pair(Guests.get(), "guests"), {Towns.get(), "towns"}}) {
            table->SetDatabase(Base.get());
            table->TableName = name;
        }
    }

    void CreateTables(const char* town = "INTEGER", const char* code = "INTEGER") {
        Base->Execute(
            QString("DROP TABLE IF EXISTS guests; DROP TABLE IF EXISTS towns;"
                    "CREATE TABLE guests (id INTEGER PRIMARY KEY, name TEXT, town %1, friend INTEGER);"
                    "INSERT INTO guests VALUES (1, 'Ann', 1, 1), (2, 'Bob', 2, 3), (3, 'Cid', 3, 2);"
                    "CREATE TABLE towns (id INTEGER PRIMARY KEY, code %2, name TEXT, mayor INTEGER);"
                    "INSERT INTO towns VALUES (1, 1, 'Oslo', 1), (2, 2, 'Bonn', 2)")
                .arg(town, code));
    }
    // The last one looks up what it shows.
    static TField* AddFields(TDataSet& dataSet, const QStringList& names, const TField::TLookup& lookup) {
        TField* field = nullptr;
        for (const QString& name : names) {
            field = New<TField>(&dataSet);
            field->FieldName = name;
            field->SetDataSet(&dataSet);
        }
        field->SetLookup(lookup);
        return field;
    }
    static void Change(TDataSet& dataSet, int id, const char* field, const TVariant& value) {
        ASSERT_TRUE(dataSet.Locate("id", id));
        dataSet.Edit();
        dataSet.FieldByName(field)->SetValue(value);
        dataSet.Post();
    }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Guests = NewOwned<TDbTable>(nullptr);
    Owned<TDbTable> Towns = NewOwned<TDbTable>(nullptr);
};

// Ann is her own friend, and Bob and Cid are each other's, as towns have mayors who live there.
TEST_F(LookupFieldTest, DataSetsMayLookInThemselvesAndInEachOther) {
    CreateTables();
    const auto guestSource = NewOwned<TDataSource>(nullptr), townSource = NewOwned<TDataSource>(nullptr);
    guestSource->SetDataSet(Guests.get()); // it hears of all before the fields do
    townSource->SetDataSet(Towns.get());
    TReadingLink friends(
        AddFields(*Guests, {"id", "name", "friend", "friendName"}, {"friend", Guests.get(), "id", "name"}));
    TReadingLink towns(AddFields(*Guests, {"town", "townName"}, {"town", Towns.get(), "id", "name"}));
    TReadingLink mayors(
        AddFields(*Towns, {"id", "name", "mayor", "mayorName"}, {"mayor", Guests.get(), "id", "name"}));
    for (TReadingLink* link : {&friends, &towns})
        link->SetDataSource(guestSource.get());
    mayors.SetDataSource(townSource.get());
    Guests->SetActive(true);
    Towns->SetActive(true);
    Change(*Guests, 1, "name", "Zoe");
    Change(*Guests, 2, "name", "Bill");
    Change(*Towns, 1, "name", "Ulm");
    EXPECT_EQ(friends.Shown.join(' '), "Zoe Cid Bill");
    EXPECT_EQ(towns.Shown.join(' '), "Ulm Bonn ");
    EXPECT_EQ(mayors.Shown.join(' '), "Zoe Bill");
    mayors.Readings = 0;
    Guests->FieldByName("name")->EditMask = "cccc";
    EXPECT_EQ(mayors.Readings, 0); // their names are the same
}

// It has no column in which anything could be found.
TEST_F(LookupFieldTest, AFieldOutlivesItsList) {
    CreateTables();
    TField* town =
        AddFields(*Guests, {"id", "name", "town", "townName"}, {"town", Towns.get(), "id", "name"});
    Guests->SetActive(true);
    town->Required = true;
    Towns.reset();
    EXPECT_THROW(Guests->Locate("townName", "Oslo"), EDatabaseError);
    EXPECT_THROW(Guests->SetFilter("townName = 'Oslo'"), EDatabaseError);
    EXPECT_TRUE(VarIsNull(Guests->Lookup("id", 1, "townName")));
    Change(*Guests, 1, "name", "Zoe");
    EXPECT_EQ(Guests->Lookup("id", 1, "name"), TVariant("Zoe"));
    Guests->SetActive(false);
    Guests->SetActive(true);
    EXPECT_TRUE(town->IsNull());
}

// Which column it had in another table doesn't count.
TEST_F(LookupFieldTest, AFieldThatLooksNowhereAnyMoreIsEmpty) {
    CreateTables();
    TField* town = AddFields(*Guests, {"name", "town"}, {});
    Guests->SetActive(true);
    Guests->SetActive(false);
    town->SetLookup({"name", Towns.get(), "name", "mayor"});
    Base->Execute("CREATE TABLE names (name TEXT); INSERT INTO names VALUES ('Oslo')");
    Guests->TableName = "names";
    Guests->SetActive(true);
    town->SetLookup({});
    EXPECT_TRUE(town->IsNull());
}

TEST_F(LookupFieldTest, AllHearOfAnotherRegionThoughOneCannotBeRead) {
    CreateTables();
    Owned<TDataSource> sources[] = {NewOwned<TDataSource>(nullptr), NewOwned<TDataSource>(nullptr)};
    std::vector<std::unique_ptr<TReadingLink>> links;
    for (int i = 0; TDbTable * table : {Guests.get(), Towns.get()}) {
        table->SetActive(true);
        sources[i]->SetDataSet(table);
        links.push_back(std::make_unique<TReadingLink>(table->Fields()[0]));
        links.back()->SetDataSource(sources[i++].get());
    }
    links[0]->Readings = 100; // it raises now
    links[1]->Readings = 0;
    int raised = 0;
    SetExceptionHandler([&] { ++raised; });
    const auto done = qScopeGuard([] { SetExceptionHandler({}); });
    SetRegional(Regional());
    EXPECT_EQ(raised, 1);
    EXPECT_EQ(links[1]->Readings, 1);
}

// As the database compares them.
TEST_F(LookupFieldTest, ShowsWhatIsAddedThoughItsKeyIsWrittenDifferently) {
    const struct {
        const char *Town, *Code;
        TVariant Key, Added;
    } cases[] = {{"TEXT", "INTEGER", "03", 3},
                 {"INTEGER", "TEXT", 3, "3"},
                 {"BOOLEAN", "INTEGER", true, 1},
                 {"TEXT", "TEXT COLLATE NOCASE", "ulm", "Ulm"}};
    TField* name = AddFields(*Guests, {"id", "town", "townName"}, {"town", Towns.get(), "code", "name"});
    for (const auto& [town, code, key, added] : cases) {
        SCOPED_TRACE(QString("%1 %2").arg(town, code).toStdString());
        CreateTables(town, code);
        Base->Execute("DELETE FROM towns");
        Towns->SetActive(true);
        Guests->SetActive(true);
        Change(*Guests, 3, "town", key);
        EXPECT_EQ(name->DisplayText(), "");
        Towns->Append();
        Towns->SetFieldValues("code;name", TVariant::Array({added, "Ulm"}));
        Towns->Post();
        EXPECT_EQ(name->DisplayText(), "Ulm");
        Guests->SetActive(false);
        Towns->SetActive(false);
    }
}

TEST_F(LookupFieldTest, LooksElsewhereWhileSomebodyEditsThere) {
    CreateTables();
    TField* name = AddFields(*Guests, {"id", "town", "townName"}, {"town", Towns.get(), "id", "code"});
    Guests->SetActive(true);
    Towns->SetActive(true);
    Towns->Edit();
    Towns->FieldByName("name")->SetValue("Os");
    name->SetLookup({"town", Towns.get(), "id", "name"});
    EXPECT_EQ(name->DisplayText(), "Oslo");
    EXPECT_EQ(Towns->FieldByName("name")->DisplayText(), "Os");
    EXPECT_TRUE(Towns->IsEditing());
}

TEST_F(LookupFieldTest, ShowsLaterWhatCannotBeReadNow) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("towns.db");
    Base->Open(file);
    CreateTables();
    TField* name = AddFields(*Guests, {"id", "town", "townName"}, {"town", Towns.get(), "id", "name"});
    Guests->SetActive(true);
    Towns->SetActive(true);
    EXPECT_EQ(name->DisplayText(), "Oslo");
    Towns->DisableControls();
    Change(*Towns, 1, "name", "Ulm");
    Change(*Towns, 2, "id", 3); // what was read of all is forgotten
    Base->Execute("PRAGMA busy_timeout = 0");
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(file.toUtf8().constData(), &other), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(other, "BEGIN EXCLUSIVE", nullptr, nullptr, nullptr), SQLITE_OK);
    EXPECT_THROW(Towns->EnableControls(), EDatabaseError);
    sqlite3_close(other);
    EXPECT_EQ(name->DisplayText(), "Ulm");
}

} // namespace
