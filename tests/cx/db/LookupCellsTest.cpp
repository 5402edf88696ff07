#include "../grid/GridFixture.h"
#include "Database.h"
#include "DbTables.h"
#include "cxDBEditors.h"
#include "cxDBLookupComboBox.h"

namespace {

// The numbers of a table stand for towns, whose names its cells show.
class LookupCellsTest : public GridTest {
protected:
    LookupCellsTest() {
        InitDBEditors();
        Base->Open(":memory:");
        Base->Execute("CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(10));"
                      "INSERT INTO towns VALUES (0, 'Rome'), (1, 'Oslo'), (2, 'Riga'), (3, 'Bonn')");
        Towns->SetDatabase(Base.get());
        Towns->TableName = "towns";
        Towns->SetActive(true);
        Source->SetDataSet(Towns.get());
        Number->SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of<TcxLookupComboBoxProperties>());
        Properties()->SetListSource(Source.get());
        Properties()->SetKeyFieldNames("id");
        Properties()->SetListFieldNames("name");
        Fill(4); // numbers 0, 3, 2, 1
        Show();
    }
    ~LookupCellsTest() override {
        Form.reset();
        DoneDBEditors();
    }
    TcxLookupComboBoxProperties* Properties() const {
        return static_cast<TcxLookupComboBoxProperties*>(Number->Properties());
    }
    QString Shown() const {
        QStringList texts;
        for (int row = 0; row < Data().RowTotal(); ++row)
            texts << Data().DisplayTextAt(Data().FillRowInfo(row).RecordIndex, Number->Index());
        return texts.join(' ');
    }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Towns = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);
};

TEST_F(LookupCellsTest, ShowSortAndEditByText) {
    EXPECT_EQ(Shown(), "Rome Bonn Riga Oslo");
    Number->SetSortOrder(soAscending);
    EXPECT_EQ(Shown(), "Bonn Oslo Riga Rome");
    Number->SetSortOrder(soNone);

    Table->Controller().MoveFocusToRow(0);
    Table->Controller().PutFocusedItem(Number);
    desktop.Click(Site(), CellPoint(0, Number));
    desktop.Key(VK_F2);
    auto* edit = qobject_cast<TcxLookupComboBox*>(Table->Controller().Editing().Edit());
    ASSERT_TRUE(edit);
    EXPECT_EQ(edit->Text(), "Rome");
    desktop.Type("b");
    EXPECT_TRUE(edit->PopupShown());
    EXPECT_EQ(edit->Text(), "Bonn");
    desktop.Key(VK_RETURN);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Shown(), "Bonn Bonn Riga Oslo");
    EXPECT_EQ(VarToStr(Data().ValueAt(0, Number->Index())), "3");

    Towns->Last();
    Towns->Edit();
    Towns->FieldByName("name")->SetValue("Bern");
    Towns->Post();
    EXPECT_EQ(Shown(), "Bern Bern Riga Oslo");
}

// By the key, which is chosen by its text.
TEST_F(LookupCellsTest, CanBeFiltered) {
    desktop.Then([] {
        desktop.Key(VK_TAB);
        desktop.Type("riga");
        desktop.Key(VK_RETURN);
    });
    Table->Filtering()->CustomizeFilter(*Number);
    EXPECT_EQ(Shown(), "Riga");
    EXPECT_EQ(Data().Filter()->BuildCaption(), "(Number = Riga)");
}

} // namespace
