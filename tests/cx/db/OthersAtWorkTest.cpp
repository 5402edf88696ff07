#include "GridDBFixture.h"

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

} // namespace
