#include "GridDBFixture.h"

#include "Regional.h"
#include "cxDBLookupComboBox.h"
#include "cxImageComboBoxProperties.h"

#include <QLocale>

// Cells show other texts when a field's settings change, or what is looked up for it. Reading all anew shows
// what is right.

namespace {

class ColumnTextsTest : public GridDBTableTest {
protected:
    ColumnTextsTest() {
        Base->Execute(
            "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(10), land VARCHAR(10));"
            "INSERT INTO towns VALUES (1, 'Oslo', 'z'), (2, 'Bonn', 'y'), (3, 'Riga', 'x');"
            "CREATE TABLE guests (id INTEGER PRIMARY KEY, name VARCHAR(10), town INTEGER, pay FLOAT,"
            " day DATE);"
            "INSERT INTO guests VALUES (1, 'Ann', 1, 1.25, '2024-05-17'), (2, 'Bob', 2, 2, NULL),"
            " (3, 'Cid', 3, 3, NULL), (4, 'Dot', 1, 4, NULL), (5, 'Eve', 4, 5, NULL),"
            " (6, 'Fay', NULL, 6, NULL)");
        Towns->SetDatabase(Base.get());
        Towns->TableName = "towns";
        TownSource->SetDataSet(Towns.get());
        Table->TableName = "guests";
        for (const char* name : {"id", "town"})
            AddField<TIntegerField>(name);
        for (const char* name : {"name", "townName"})
            AddField<TField>(name);
        AddField<TFloatField>("pay");
        AddField<TDateTimeField>("day");
        Table->FieldByName("townName")->SetLookup({"town", Towns.get(), "id", "name"});
        for (int i = 0; const char* name : {"id", "name", "townName"})
            Column(i++)->DataBinding()->SetFieldName(name);
    }
    ~ColumnTextsTest() override { Form.reset(); }

    // The column's own editor looks the towns up, not the field.
    void LookUpInColumn() {
        Town()->DataBinding()->SetFieldName("town");
        Town()->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxLookupComboBoxProperties>());
        auto& properties = static_cast<TcxLookupComboBoxProperties&>(*Town()->Properties());
        properties.SetListSource(TownSource.get());
        properties.SetKeyFieldNames("id");
        properties.SetListFieldNames("name");
    }
    void ChangeTown(int id, const char* field, const TVariant& value) {
        Towns->Locate("id", id);
        Towns->Edit();
        Towns->FieldByName(field)->SetValue(value);
        Towns->Post();
    }

    TcxGridDBColumn* Town() const { return Column(2); }
    // Groups in brackets, then their guests.
    QString Shown() {
        View->ViewData().UnfoldAll();
        desktop.Process();
        TcxGridDBDataController& data = *View->DataController();
        QStringList rows;
        for (int row = 0; row < data.RowTotal(); ++row) {
            const TcxRowInfo info = data.FillRowInfo(row);
            const QString town = data.DisplayTextAt(info.RecordIndex, 2);
            rows << (info.Level < data.Groups().LevelCount()
                         ? '[' + town + ']'
                         : data.DisplayTextAt(info.RecordIndex, 1) + ':' + town);
        }
        return rows.join(' ');
    }
    QString ReadAnew() {
        Table->Refresh();
        return Shown();
    }

    Owned<TDbTable> Towns = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> TownSource = NewOwned<TDataSource>(nullptr);
};

// Whoever looks them up, and however the rows stand.
TEST_F(ColumnTextsTest, FollowTheListThatTheyAreFoundIn) {
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"opened", [&] { Towns->SetActive(true); }},
        {"renamed", [&] { ChangeTown(1, "name", "Bergen"); }},
        {"alike", [&] { ChangeTown(3, "name", "Bonn"); }},
        {"numbered anew", [&] { ChangeTown(3, "id", 4); }},
        {"and back", [&] { ChangeTown(4, "id", 3); }},
        {"added",
         [&] {
             Towns->Append(), Towns->SetFieldValues("id;name", TVariant::Array({4, "Ulm"})), Towns->Post();
         }},
        {"deleted", [&] { Towns->Locate("id", 4), Towns->Delete(); }},
        {"filtered", [&] { Towns->SetFilter("id = 1"), Towns->SetFiltered(true); }},
        {"whole", [&] { Towns->SetFiltered(false); }},
        {"changed unseen",
         [&] {
             Towns->DisableControls();
             ChangeTown(1, "name", "Aachen");
             ChangeTown(2, "name", "Zug");
             Towns->EnableControls();
         }},
        {"closed", [&] { Towns->SetActive(false); }},
    };
    Open();
    for (const bool inColumn : {false, true}) {
        if (inColumn)
            LookUpInColumn();
        for (const bool grouped : {false, true}) {
            Base->Execute(
                "UPDATE towns SET name = CASE id WHEN 1 THEN 'Oslo' WHEN 2 THEN 'Bonn' ELSE 'Riga' END");
            Town()->SetGroupIndex(grouped ? 0 : -1);
            Town()->SetVisible(true);
            Town()->SetSortOrder(soAscending);
            for (const auto& [name, deed] : deeds) {
                SCOPED_TRACE(testing::Message() << name << inColumn << grouped);
                const QString before = Shown();
                deed();
                const QString shown = Shown();
                EXPECT_NE(shown, before);
                EXPECT_EQ(shown, ReadAnew());
            }
        }
    }
}

TEST_F(ColumnTextsTest, FollowAnotherList) {
    Towns->SetActive(true);
    Open();
    Table->FieldByName("townName")->SetLookup({"town", Towns.get(), "id", "land"});
    EXPECT_EQ(Shown(), "Ann:z Bob:y Cid:x Dot:z Eve: Fay:");
    Towns.reset();
    EXPECT_EQ(Shown(), "Ann: Bob: Cid: Dot: Eve: Fay:");
    EXPECT_FALSE(Table->FieldByName("townName")->CanModify());
}

// What is half typed stays, and goes into the record that it was typed for.
TEST_F(ColumnTextsTest, ChangeAroundWhoeverTypes) {
    Towns->SetActive(true);
    Open();
    Town()->SetSortOrder(soAscending);
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"his own town", [&] { ChangeTown(2, "name", "Zug"); }},
        {"another", [&] { ChangeTown(1, "name", "Aachen"); }},
        {"all", [&] { Towns->SetActive(false); }},
    };
    for (const auto& [name, deed] : deeds) {
        SCOPED_TRACE(name);
        const int row = View->DataController()->RowOfRecord(1, false); // Bob
        desktop.Click(View->Site()->Handle(), Middle(row, 1));
        desktop.Key('A', ssCtrl);
        desktop.Type("Bo");
        const QString before = Shown();
        deed();
        EXPECT_NE(Shown(), before);
        desktop.Type("ris");
        desktop.Key(VK_RETURN);
        Table->CheckBrowseMode();
        EXPECT_EQ(Table->Lookup("id", 2, "name"), TVariant("Boris"));
        EXPECT_EQ(Shown(), ReadAnew());
        Table->Locate("id", 2);
        Table->Edit();
        Table->FieldByName("name")->SetValue("Bob");
        Table->Post();
    }
}

// That stays the one that it is, also for handlers.
TEST_F(ColumnTextsTest, ChangeBesideANewRecord) {
    Towns->SetActive(true);
    Open();
    int inserts = 0;
    View->DataController()->OnAfterInsert = [&](auto&&...) { ++inserts; };
    for (const bool inGridMode : {false, true})
        for (const bool newItemRow : {false, true}) {
            SCOPED_TRACE(testing::Message() << inGridMode << newItemRow);
            View->DataController()->DataModeController()->SetGridMode(inGridMode);
            View->OptionsView()->SetNewItemRow(newItemRow);
            inserts = 0;
            Table->Append();
            Table->SetFieldValues("name;town", TVariant::Array({"Gil", 1}));
            const QString before = Shown();
            ChangeTown(1, "name", "Ulm");
            EXPECT_EQ(Shown(), QString(before).replace("Oslo", "Ulm"));
            Table->FieldByName("name")->DisplayLabel = newItemRow ? "Guest" : "Name";
            EXPECT_EQ(Shown(), QString(before).replace("Oslo", "Ulm"));
            Table->Cancel();
            ChangeTown(1, "name", "Oslo");
            EXPECT_EQ(inserts, 1);
        }
}

// A saved town costs as much as it has guests, a caption nothing. What a handler sets as it makes a text is
// for that text alone.
TEST_F(ColumnTextsTest, AreReadAgainOnlyWhereTheyChange) {
    Base->Execute("WITH RECURSIVE n(i) AS (SELECT 7 UNION ALL SELECT i + 1 FROM n WHERE i < 5000)"
                  "INSERT INTO guests (id, name, town) SELECT i, 'x', 2 + i % 2 FROM n");
    Towns->SetActive(true);
    int readings = 0;
    Table->FieldByName("name")->OnGetText = [&](TField* field, QString& text, bool) {
        text = VarToStr(field->Value());
        static_cast<TFloatField*>(Table->FieldByName("pay"))->DisplayFormat = ++readings % 2 ? "0" : "0.00";
    };
    Open();
    Town()->SetSortOrder(soAscending);
    readings = 0;
    ChangeTown(1, "name", "Zug");
    Table->FieldByName("name")->DisplayLabel = "Guest";
    EXPECT_GT(readings, 0);
    EXPECT_LT(readings, 10);
}

// Each is seen at once, as when the table has been read with it.
TEST_F(ColumnTextsTest, FollowTheSettingsOfTheirFields) {
    Towns->SetActive(true);
    Column(0)->DataBinding()->SetFieldName("day");
    Column(2)->DataBinding()->SetFieldName("pay");
    Open();
    TField* name = Table->FieldByName("name");
    auto* pay = static_cast<TFloatField*>(Table->FieldByName("pay"));
    auto* day = static_cast<TDateTimeField*>(Table->FieldByName("day"));
    const std::pair<const char*, std::function<void()>> settings[] = {
        {"label", [&] { name->DisplayLabel = "A guest"; }},
        {"width", [&] { name->DisplayWidth = 5; }},
        {"alignment", [&] { name->Alignment = taRightJustify; }},
        {"money", [&] { pay->Currency = true; }},
        {"region", [&] { SetRegional(TRegionalSettings(QLocale("de_DE"))); }},
        {"number", [&] { pay->DisplayFormat = "0.0000"; }},
        {"date", [&] { day->DisplayFormat = "yyyy"; }},
        {"handler", [&] { name->OnGetText = [](TField*, QString& text, bool) { text = "somebody"; }; }},
        {"label while closed",
         [&] { Table->SetActive(false), desktop.Process(), name->DisplayLabel = "Nobody"; }},
    };
    const auto reset = [&] {
        name->DisplayLabel = pay->DisplayFormat = day->DisplayFormat = QString();
        name->DisplayWidth = 10;
        name->Alignment = taLeftJustify;
        name->OnGetText = TField::TGetTextEvent();
        pay->Currency = false;
        SetRegional(TRegionalSettings(QLocale("en_US")));
        Table->SetActive(true);
    };
    const auto picture = [&] {
        desktop.Process();
        return desktop.Picture(Form->Handle());
    };
    for (const bool gridMode : {false, true}) {
        View->DataController()->DataModeController()->SetGridMode(gridMode);
        reset();
        for (const auto& [what, set] : settings) {
            SCOPED_TRACE(testing::Message() << what << (gridMode ? " in grid mode" : ""));
            const QImage before = picture();
            set();
            const QImage now = picture();
            EXPECT_NE(now, before);
            const bool isOpen = Table->Active();
            Table->SetActive(!isOpen);
            Table->SetActive(isOpen);
            EXPECT_EQ(picture(), now);
        }
    }
}

// Some of them may have a text that is no date.
TEST_F(ColumnTextsTest, NameNoGroupAfterWhatOnlySomeOfItHave) {
    Base->Execute("UPDATE guests SET day = 'soon' WHERE id = 2");
    Column(0)->DataBinding()->SetFieldName("day");
    Open();
    EXPECT_EQ(View->DataController()->DisplayTextAt(1, 0), "soon");
    Column(0)->SetGroupIndex(0);
    View->DataController()->Groups().ExpandAll(false);
    QStringList groups;
    for (int row = 0; row < View->DataController()->RowTotal(); ++row)
        groups << TcxCustomGridRecord(View, row).GroupText();
    EXPECT_EQ(groups.join('|'), "day : |day : 5/17/2024");
}

// Of the many others the dataset has to read the record again, with what has been written since.
TEST_F(ColumnTextsTest, AreThoseOfTheirValuesUntilTheseAreReadAgain) {
    Base->Execute("WITH RECURSIVE n(i) AS (SELECT 7 UNION ALL SELECT i + 1 FROM n WHERE i < 3000)"
                  "INSERT INTO guests (id) SELECT i FROM n");
    Column(0)->DataBinding()->SetFieldName("pay");
    Open();
    for (int record = 0; record < Table->RecordCount(); ++record)
        View->DataController()->DisplayTextAt(record, 0);
    Base->Execute("UPDATE guests SET pay = 7 WHERE id = 7");
    EXPECT_EQ(View->DataController()->DisplayTextAt(6, 0), "");
    Table->Refresh();
    EXPECT_EQ(View->DataController()->DisplayTextAt(6, 0), "7");
}

TEST_F(ColumnTextsTest, FollowTheDescriptionsOfTheirValues) {
    Town()->DataBinding()->SetFieldName("town");
    Town()->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxImageComboBoxProperties>());
    Town()->SetSortOrder(soAscending);
    static_cast<TIntegerField*>(Table->FieldByName("town"))->DisplayFormat = "0.00"; // seen in other editors
    Open();
    auto& properties = static_cast<TcxImageComboBoxProperties&>(*Town()->Properties());
    for (const auto& [value, description] : {std::pair(1, "Oslo"), {2, "Bonn"}, {3, "Riga"}, {4, "Ulm"}}) {
        auto* item = static_cast<TcxImageComboBoxItem*>(properties.Items()->Add());
        item->SetValue(value);
        item->SetDescription(description);
    }
    EXPECT_EQ(Shown(), "Fay: Bob:Bonn Ann:Oslo Dot:Oslo Cid:Riga Eve:Ulm");
}

} // namespace
