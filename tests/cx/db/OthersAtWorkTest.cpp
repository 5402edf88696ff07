#include "GridDBFixture.h"
#include "cxComboBox.h"

#include <QTemporaryDir>

namespace {

// Another program writes into the file of the table that is shown.
class OthersAtWorkTest : public GridDBTableTest {
protected:
    OthersAtWorkTest() {
        const QString file = Folder.filePath("people.db");
        Base->Execute("VACUUM INTO '" + file + "'");
        Base->Open(file);
        Base->Execute("PRAGMA busy_timeout = 0");
        Other->Open(file);
    }
    QString NameInFile(int id) {
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Other.get());
        query->SQL = "SELECT name FROM people WHERE id = " + QString::number(id);
        query->SetActive(true);
        return query->FieldByName("name")->DisplayText();
    }

    QString AllInFile() {
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Other.get());
        query->SQL = "SELECT id, name, money FROM people ORDER BY id";
        query->SetActive(true);
        QStringList texts;
        for (; !query->Eof(); query->Next())
            for (const TField* field : query->Fields())
                texts << field->DisplayText();
        return texts.join(' ');
    }
    QString AllShown() {
        const TcxCustomDataController& data = *View->DataController();
        QStringList texts;
        for (int row = 0; row < data.RowTotal(); ++row)
            for (int item = 0; item < 3; ++item)
                texts << data.DisplayTextAt(data.FillRowInfo(row).RecordIndex, item);
        return texts.join(' ');
    }

    QTemporaryDir Folder;
    Owned<TDatabase> Other = NewOwned<TDatabase>(nullptr);
};

// Also when it is another table of the same form that wrote.
TEST_F(OthersAtWorkTest, AStrangerInThePlaceOfARecordIsShownBeforeHeIsEdited) {
    int strangers = 0;
    for (const bool gridMode : {false, true})
        for (TDatabase* writer : {Other.get(), Base.get()}) {
            const QString stranger = "Zoe " + QString::number(++strangers);
            SCOPED_TRACE(qPrintable(stranger));
            OpenAtFirst(gridMode);
            desktop.Click(View->Site()->Handle(), Middle(0, 1));
            Table->Last();
            desktop.Process();
            writer->Execute("DELETE FROM people WHERE id = 200; INSERT INTO people VALUES (200, '" +
                            stranger + "', 1)");
            desktop.MessageBoxes.clear();
            desktop.Answer(IDOK);
            desktop.Type("a");
            EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
            EXPECT_EQ(NameInFile(200), stranger);
            const int record = View->DataController()->CurrentRecordIndex();
            EXPECT_EQ(View->DataController()->DisplayTextAt(record, 1), stranger);
            desktop.Key(VK_ESCAPE);
            desktop.Type("Ada");
            desktop.Key(VK_RETURN);
            desktop.Key(VK_UP);
            EXPECT_EQ(NameInFile(200), "Ada");
            EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
        }
}

TEST_F(OthersAtWorkTest, ALetterGoesIntoTheTextThatWasSeen) {
    OpenAtFirst(/*gridMode*/ false);
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    desktop.Key(VK_END);
    Other->Execute("UPDATE people SET name = 'Bobby' WHERE id = 2");
    desktop.Type("!");
    EXPECT_EQ(View->Controller().Editing().Edit()->DisplayText(), "Player 2!");
    desktop.Key(VK_ESCAPE);
    desktop.Key(VK_ESCAPE);
}

// Whoever tries again has seen what he changes, also in a cell that was open before.
TEST_F(OthersAtWorkTest, AnOpenCellShowsWhatOthersHavePutThere) {
    View->DataController()->SetKeyFieldNames("id");
    for (const char* key : {"INTEGER", "VARCHAR(5)"}) // REPLACE gives a record with a text key another row
        for (const bool gridMode : {false, true}) {
            SCOPED_TRACE(testing::Message() << key << gridMode);
            Table->SetActive(false);
            Base->Execute(QString("DROP TABLE people; CREATE TABLE people (id %1 PRIMARY KEY NOT NULL,"
                                  " name VARCHAR(20), money CURRENCY);"
                                  "INSERT INTO people VALUES (1, 'Ann', 1), (2, 'Bob', 2), (3, 'Cay', 3)")
                              .arg(key));
            OpenAtFirst(gridMode);
            desktop.Click(View->Site()->Handle(), Middle(1, 1));
            desktop.Key(VK_F2);
            Other->Execute("REPLACE INTO people VALUES (2, 'Zoe', 99)");
            desktop.MessageBoxes.clear();
            desktop.Answer(IDOK);
            desktop.Type("a");
            EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
            ASSERT_TRUE(View->Controller().Editing().Edit());
            EXPECT_EQ(View->Controller().Editing().Edit()->DisplayText(), "Zoe");
            desktop.Type("Eve"); // all is selected
            desktop.Key(VK_RETURN);
            desktop.Key(VK_UP);
            EXPECT_EQ(NameInFile(2), "Eve");
        }
}

// A program looks whether the record is still as it was, and refuses without a message.
TEST_F(OthersAtWorkTest, AChoiceThatIsRefusedMeanwhileIsNone) {
    Column(1)->SetPropertiesClassName("TcxComboBoxProperties");
    static_cast<TcxComboBoxProperties*>(Column(1)->Properties())->Items()->AddStrings({"Ann", "Zoe"});
    Open();
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    desktop.Key(VK_F4);
    TEditListener listener(Source.get(), [this] {
        Table->Cancel();
        Other->Execute("UPDATE people SET name = 'Zoe' WHERE id = 2");
        Table->Refresh();
    });
    desktop.Key(VK_DOWN);
    desktop.Key(VK_RETURN);
    const TcxCustomEdit* edit = View->Controller().Editing().Edit();
    EXPECT_TRUE(!edit || !edit->Modified());
    EXPECT_TRUE(desktop.MessageBoxes.empty());
}

TEST_F(OthersAtWorkTest, WhoGoesToAReplacedRecordComesThere) {
    Base->Execute("DROP TABLE people; CREATE TABLE people (id VARCHAR(5) PRIMARY KEY NOT NULL,"
                  " name VARCHAR(20), money CURRENCY);"
                  "INSERT INTO people VALUES (1, 'Ann', 1), (2, 'Bob', 2), (3, 'Cay', 3)");
    View->DataController()->SetKeyFieldNames("id");
    Open();
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    Other->Execute("REPLACE INTO people VALUES (2, 'Bob', 2)");
    desktop.Answer(IDOK);
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    const int record = View->DataController()->CurrentRecordIndex();
    EXPECT_EQ(View->DataController()->DisplayTextAt(record, 1), "Bob");
}

// Else what the user does next would be done to the record that had the focus.
TEST_F(OthersAtWorkTest, WhoGoesToADeletedRecordIsTold) {
    View->DataController()->SetKeyFieldNames("id");
    Open();
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    Other->Execute("DELETE FROM people WHERE id = 3");
    desktop.Answer(IDOK);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
    desktop.Key(VK_DOWN);
    desktop.Type("Ada");
    desktop.Key(VK_RETURN);
    desktop.Key(VK_UP);
    EXPECT_EQ(NameInFile(2), "Player 2");
    EXPECT_EQ(NameInFile(4), "Ada");
}

// Else an empty row would stay in his place.
TEST_F(OthersAtWorkTest, WhoIsDeletedWhileHeIsEditedGoesWithEsc) {
    for (const char* mode : {"", "keys", "keys smart", "grid"}) {
        SCOPED_TRACE(mode);
        const QString way = mode;
        View->DataController()->SetKeyFieldNames(way.contains("keys") ? "id" : "");
        View->DataController()->DataModeController()->SetSmartRefresh(way.contains("smart"));
        View->DataController()->DataModeController()->SetGridMode(way == "grid");
        OpenAtFirst(way == "grid");
        desktop.Click(View->Site()->Handle(), Middle(1, 1));
        desktop.Type("Ada");
        Other->Execute("DELETE FROM people WHERE id = " + QString::number(Table->RowId()));
        desktop.Answer(IDOK);
        desktop.Key(VK_DOWN);
        desktop.Key(VK_ESCAPE);
        desktop.Process();
        EXPECT_FALSE(Table->IsEditing());
        EXPECT_TRUE(AllInFile().startsWith(AllShown().left(100)));
        EXPECT_EQ(View->DataController()->CurrentRowIndex(), 1);
    }
}

// In all ways of loading records: by their places or keys, with smart refresh, around the cursor.
TEST_F(OthersAtWorkTest, WhatTriggersWriteIsShown) {
    Form->Show();
    View->DataController()->SetDataSource(Source.get());
    const auto type = [] { desktop.Type("x"); };
    const struct {
        const char* Trigger;
        std::function<void()> Act;
    } cases[] = {
        {"AFTER UPDATE ON people BEGIN UPDATE people SET name = name || '!' WHERE id <> new.id; END", type},
        {"AFTER UPDATE ON people BEGIN INSERT OR IGNORE INTO people (id, name) VALUES (-9, 'new'); END",
         type},
        {"AFTER UPDATE ON people BEGIN DELETE FROM people WHERE id = 1; END", type},
        {"AFTER INSERT ON people BEGIN UPDATE people SET name = name || '!' WHERE id <> new.id; END",
         [] {
             desktop.Key(VK_INSERT);
             desktop.Type("x");
         }},
        {"BEFORE DELETE ON people BEGIN UPDATE people SET name = 'gone' WHERE id = old.id;"
         " SELECT RAISE(IGNORE); END",
         [] {
             desktop.Answer(IDOK);
             desktop.Key(VK_DELETE, ssCtrl);
         }},
    };
    for (const char* mode : {"", "keys", "keys smart", "grid"})
        for (const auto& each : cases) {
            SCOPED_TRACE(testing::Message() << mode << " " << each.Trigger);
            const QString way = mode;
            Table->SetActive(false);
            Other->Execute(QString("DROP TABLE people; CREATE TABLE people (id INTEGER PRIMARY KEY,"
                                   " name VARCHAR(10), money CURRENCY);"
                                   "INSERT INTO people VALUES (1, 'a', 1), (2, 'b', 2), (3, 'c', 3);"
                                   "CREATE TRIGGER t %1")
                               .arg(each.Trigger));
            View->DataController()->SetKeyFieldNames(way.contains("keys") ? "id" : "");
            View->DataController()->DataModeController()->SetSmartRefresh(way.contains("smart"));
            View->DataController()->DataModeController()->SetGridMode(way == "grid");
            Table->SetActive(true);
            desktop.Process();
            desktop.Click(View->Site()->Handle(), Middle(1, 1));
            each.Act();
            View->DataController()->Editing().PostEditing();
            desktop.Process();
            EXPECT_EQ(AllShown(), AllInFile());
            // Nobody types into what isn't seen.
            desktop.Click(View->Site()->Handle(), Middle(0, 1));
            desktop.Type("y");
            desktop.Key(VK_RETURN);
            View->DataController()->Editing().PostEditing();
            EXPECT_EQ(AllShown(), AllInFile());
            EXPECT_LE(desktop.MessageBoxes.size(), 1U);
            desktop.MessageBoxes.clear();
        }
}

// The database works out by what they are grouped.
TEST_F(OthersAtWorkTest, ANewRecordAmongGroupsOfAComputedColumnKeepsWhatIsTyped) {
    Other->Execute("ALTER TABLE people ADD COLUMN initial AS (substr(name, 1, 1))");
    Column(2)->DataBinding()->SetFieldName("initial");
    Open();
    Column(2)->SetGroupIndex(0);
    View->ViewData().UnfoldAll();
    desktop.Process();
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    desktop.Key(VK_INSERT);
    desktop.Type("Zoe");
    desktop.Key(VK_RETURN);
    View->DataController()->Editing().PostEditing();
    EXPECT_EQ(NameInFile(201), "Zoe");
    EXPECT_EQ(View->DataController()->Groups().ChildCount(-1), 2);
    EXPECT_TRUE(desktop.MessageBoxes.empty());
}

// Of the records around the cursor others would have to be read.
TEST_F(OthersAtWorkTest, WhoCannotScrollTypesWhereHeIsSeen) {
    OpenAtFirst(true);
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    desktop.Key(VK_ESCAPE);
    const QString shown = AllShown();
    Other->Execute("BEGIN EXCLUSIVE");
    desktop.Answer(IDOK);
    desktop.Key(VK_END, ssCtrl);
    desktop.Process();
    EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
    Other->Execute("COMMIT");
    EXPECT_EQ(AllShown(), shown);
    desktop.Type("Ada");
    desktop.Key(VK_RETURN);
    View->DataController()->Editing().PostEditing();
    EXPECT_EQ(NameInFile(2), "Ada");
}

// Where all records are loaded, nothing has to be read for that.
TEST_F(OthersAtWorkTest, WhoGoesToOtherRecordsNeedNotWait) {
    View->DataController()->SetKeyFieldNames("id");
    OpenAtFirst(false);
    desktop.Click(View->Site()->Handle(), Middle(1, 1));
    Other->Execute("BEGIN EXCLUSIVE");
    for (const int place : {3, 4}) {
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Table->RecNo(), place);
    }
    EXPECT_TRUE(desktop.MessageBoxes.empty());
    Other->Execute("COMMIT");
}

// It tells what is seen.
TEST_F(OthersAtWorkTest, AFilterComesOnceItsRecordsCanBeRead) {
    Open();
    TcxDBDataFilterCriteria& filter = *View->DataController()->Filter();
    filter.SetAutoDataSetFilter(true);
    const auto choose = [&](int id) {
        filter.BeginUpdate();
        filter.ClearItems();
        filter.CreateItemIn(nullptr, Column(0), focEqual, id, QString::number(id));
        filter.SetActive(true);
        filter.EndUpdate();
    };
    for (const char* before : {"", "(id = 3)"}) {
        Other->Execute("BEGIN EXCLUSIVE");
        EXPECT_THROW(choose(2), EDatabaseError);
        EXPECT_EQ(filter.BuildCaption(), before);
        EXPECT_EQ(View->DataController()->RowTotal(), *before ? 1 : 200);
        Other->Execute("COMMIT");
        choose(3);
        EXPECT_TRUE(AllShown().startsWith("3 Player 3"));
    }
}

TEST_F(OthersAtWorkTest, WhatIsTypedWhileTheFileIsLockedStaysUntilItIsSaved) {
    Open();
    desktop.Click(View->Site()->Handle(), Middle(2, 1));
    Other->Execute("BEGIN EXCLUSIVE");
    desktop.Answer(IDOK);
    desktop.Type("Ada");
    EXPECT_TRUE(desktop.MessageBoxes.empty());
    desktop.Key(VK_RETURN);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
    Other->Execute("COMMIT");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
    EXPECT_EQ(NameInFile(3), "Ada");
}

// As when a bill is saved meanwhile, and works out what its customer owes.
TEST_F(OthersAtWorkTest, WhatIsTypedIsSavedBesideWhatOthersChange) {
    int money = 1000;
    for (const char* mode : {"", "keys", "keys smart", "grid"})
        for (TDatabase* writer : {Other.get(), Base.get()})
            for (int moment = 0; moment < 4; ++moment) {
                SCOPED_TRACE(testing::Message() << mode << " at " << moment << " " << (writer == Base.get()));
                const QString way = mode;
                View->DataController()->SetKeyFieldNames(way.contains("keys") ? "id" : "");
                View->DataController()->DataModeController()->SetSmartRefresh(way.contains("smart"));
                OpenAtFirst(way == "grid");
                const std::function<void()> steps[] = {
                    [&] { desktop.Click(View->Site()->Handle(), Middle(1, 1)); },
                    [] { desktop.Type("A"); },
                    [] { desktop.Type("da"); },
                    [] { desktop.Key(VK_DOWN); },
                };
                for (int step = 0; step < 4; ++step) {
                    if (step == moment)
                        writer->Execute(QString("UPDATE people SET money = %1 WHERE id = 2").arg(++money));
                    steps[step]();
                }
                desktop.Process();
                EXPECT_TRUE(desktop.MessageBoxes.empty());
                EXPECT_EQ(NameInFile(2), "Ada");
                EXPECT_EQ(AllShown().left(60), AllInFile().left(60));
                Table->SetActive(false);
                Other->Execute("UPDATE people SET name = 'Bob' WHERE id = 2");
            }
}

} // namespace
