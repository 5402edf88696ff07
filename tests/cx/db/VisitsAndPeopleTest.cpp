#include "GridDBFixture.h"
#include "Regional.h"

namespace {

// People live in towns, and their visits have a kind: a second table looks these up beside that of the
// people.
class VisitsAndPeopleTest : public GridDBTableTest {
protected:
    VisitsAndPeopleTest() {
        Base->Execute("ALTER TABLE people ADD town INTEGER;"
                      "UPDATE people SET town = 1 + id % 3;"
                      "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(10));"
                      "INSERT INTO towns VALUES (1, 'Bonn'), (2, 'Kiel'), (3, 'Rome');"
                      "CREATE TABLE kinds (id INTEGER PRIMARY KEY, name VARCHAR(10));"
                      "INSERT INTO kinds VALUES (1, 'Check'), (2, 'Teeth'), (3, 'X-ray');"
                      "CREATE TABLE visits (id INTEGER PRIMARY KEY, who INTEGER, kind INTEGER);"
                      "INSERT INTO visits VALUES (1, 1, 1), (2, 2, 1), (3, 3, 1)");
        for (const auto& [table, name] :
             {std::pair(Towns.get(), "towns"), {Kinds.get(), "kinds"}, {Visits.get(), "visits"}}) {
            table->SetDatabase(Base.get());
            table->TableName = name;
        }
        AddFields(*Table, {"id", "name", "money", "town", "townName"});
        Table->FindField("townName")->SetLookup({"town", Towns.get(), "id", "name"});
        AddFields(*Visits, {"id", "who", "whoName", "kind", "kindName"});
        Visits->FindField("whoName")->SetLookup({"who", Table.get(), "id", "name"});
        Visits->FindField("kindName")->SetLookup({"kind", Kinds.get(), "id", "name"});
        View->CreateColumn()->DataBinding()->SetFieldName("townName");
        Form->SetBounds(0, 0, 900, 600);
        auto* grid = Add<TcxGrid>({0, 300, 400, 600});
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(grid);
        Second = New<TcxGridDBTableView>(Form.get());
        Second->SetParentComponent(grid);
        level->SetGridView(Second);
        for (const char* field : {"whoName", "kindName"})
            Second->CreateColumn()->DataBinding()->SetFieldName(field);
        VisitSource->SetDataSet(Visits.get());
        Second->DataController()->SetDataSource(VisitSource.get());
        Table->IndexFieldNames = "name";
        Towns->SetActive(true);
        Kinds->SetActive(true);
        Open();
        Visits->SetActive(true);
        desktop.Process();
    }
    ~VisitsAndPeopleTest() override { Form.reset(); }

    static void AddFields(TDbTable& table, const QStringList& names) {
        for (const QString& name : names) {
            auto* field = New<TField>(&table);
            field->FieldName = name;
            field->SetDataSet(&table);
        }
    }
    static void Click(const TcxGridDBTableView* view, int row, int column) {
        const auto layout = view->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), layout->Items[column]);
        desktop.Click(view->Site()->Handle(), cell.TopLeft() + TPoint{10, 5});
        desktop.Process();
    }
    void ExpectKindToBeChosen() {
        EXPECT_EQ(Second->Controller().Editing().Edit()->DisplayText(), "Check");
        desktop.Type("T");
        desktop.Key(VK_TAB);
        Visits->CheckBrowseMode();
        EXPECT_EQ(Visits->FieldByName("kindName")->DisplayText(), "Teeth");
    }

    Owned<TDbTable> Towns = NewOwned<TDbTable>(nullptr), Kinds = NewOwned<TDbTable>(nullptr),
                    Visits = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> VisitSource = NewOwned<TDataSource>(nullptr);
    TcxGridDBTableView* Second;
};

} // namespace

// She has been looked up before, so that the list of people goes as that of the kinds comes.
TEST_F(VisitsAndPeopleTest, ALookIntoAnotherListSavesNoHalfRecord) {
    Click(Second, 0, 0);
    Click(View, 0, 1);
    desktop.Type("Zoe"); // who is the last one
    Click(Second, 1, 1);
    ExpectKindToBeChosen();
    EXPECT_EQ(Table->State(), dsEdit);
    Table->Cancel();
}

// She has no name yet, and can't be saved.
TEST_F(VisitsAndPeopleTest, ChoosesAmongPeopleOfWhomOneIsBeingEntered) {
    Table->FieldByName("name")->Required = true;
    Table->Append();
    Table->FieldByName("money")->SetValue(5);
    Click(Second, 0, 0);
    desktop.Type("Player 77");
    desktop.Key(VK_TAB);
    Visits->CheckBrowseMode();
    EXPECT_EQ(Visits->FieldByName("who")->Text(), "77");
    EXPECT_EQ(Table->State(), dsInsert);
    EXPECT_EQ(Table->FieldByName("money")->Text(), "5");
    EXPECT_TRUE(desktop.MessageBoxes.empty());
    Table->Cancel();
}

// All of them share their settings. A handler has another column ask for them while they are taken over.
TEST_F(VisitsAndPeopleTest, EachColumnChoosesFromItsOwnList) {
    Click(Second, 0, 0);
    Table->FindField("name")->OnGetText = [this](TField* field, QString& text, bool) {
        text = VarToStr(field->Value());
        Column(3)->EffectiveProperties();
    };
    Second->Items()[0]->EffectiveProperties();
    EXPECT_NO_THROW(SetRegional(TRegionalSettings(QLocale("de_DE"))));
    Click(Second, 1, 1);
    ExpectKindToBeChosen();
}
