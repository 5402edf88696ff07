#include "../core/ControlFixture.h"
#include "DbTables.h"
#include "FormText.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrid.h"
#include "cxGridDBTableView.h"
#include "cxGridViews.h"
#include "cxGrids.h"
#include "cxStoredTexts.h"

#include "Database.h"

// A form filled by a grid over a table of a database.
class GridDBTableTest : public ControlTest {
protected:
    GridDBTableTest() {
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        Grid = Add<TcxGrid>({0, 0, 400, 300});
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(Grid);
        View = New<TcxGridDBTableView>(Form.get());
        View->SetParentComponent(Grid);
        level->SetGridView(View);
        Base->Open(":memory:");
        Base->Execute("CREATE TABLE people (id INTEGER PRIMARY KEY, name VARCHAR(10), money CURRENCY);"
                      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200) "
                      "INSERT INTO people SELECT i, 'Player ' || i, i * 1.5 FROM n");
        Table->SetDatabase(Base.get());
        Table->TableName = "people";
        Source->SetDataSet(Table.get());
        for (const char* field : {"id", "name", "money"})
            View->CreateColumn()->DataBinding()->SetFieldName(field);
    }
    ~GridDBTableTest() override {
        Form.reset();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }
    void Open() {
        View->DataController()->SetDataSource(Source.get());
        Table->SetActive(true);
        Form->Show();
        desktop.Process();
    }
    TcxGridDBColumn* Column(int index) const { return static_cast<TcxGridDBColumn*>(View->Items()[index]); }
    TPoint Middle(int row, int column) const {
        const auto layout = View->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), layout->Items[column]);
        return {(cell.Left + cell.Right) / 2, (cell.Top + cell.Bottom) / 2};
    }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);
    TcxGrid* Grid;
    TcxGridDBTableView* View;
};

TEST_F(GridDBTableTest, TakesCaptionsWidthsAndEditorsFromTheFields) {
    Form->Show();
    desktop.Process();
    EXPECT_EQ(Column(1)->Caption(), "name");
    EXPECT_EQ(Column(1)->Width(), 64);
    Open();
    Table->FindField("name")->DisplayLabel = "Player";
    EXPECT_EQ(Column(1)->Caption(), "Player");
    EXPECT_EQ(Column(1)->Width(), 10 * 10 + 4);
    EXPECT_EQ(Column(2)->FooterAlignmentHorz(), taRightJustify);
    EXPECT_NE(Column(2)->EffectiveProperties()->metaObject(), Column(1)->EffectiveProperties()->metaObject());
}

TEST_F(GridDBTableTest, EditsRecordsWithTheDatasetsCursor) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        View->DataController()->DataModeController()->SetGridMode(gridMode);
        Open();
        Table->First();
        desktop.Process();
        desktop.Click(View->Site()->Handle(), Middle(3, 1));
        EXPECT_EQ(Table->RecNo(), 4);
        desktop.Key('A', ssCtrl);
        desktop.Type("Ann");
        desktop.Key(VK_RETURN);
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Table->RecNo(), 5);
        Table->First();
        Table->MoveBy(3);
        EXPECT_EQ(Table->FindField("name")->Value(), TVariant("Ann"));
        EXPECT_EQ(View->DataController()->CurrentRowIndex(), 3);
        Table->Edit();
        Table->FindField("name")->SetValue("Player 4");
        Table->Post();
    }
}

TEST_F(GridDBTableTest, ScrollsTheDatasetInGridMode) {
    View->DataController()->DataModeController()->SetGridMode(true);
    Open();
    TcxGridDBDataController& data = *View->DataController();
    EXPECT_LT(data.StoredRecordCount(), 200);
    EXPECT_EQ(data.ScrollRange(), 200 + View->Layout()->VisibleRowCount - 1);
    EXPECT_TRUE(data.IsAtBOF());
    desktop.Click(View->Site()->Handle(), Middle(0, 1), mbRight);
    View->Controller().SetScrollPosition(149);
    desktop.Process();
    EXPECT_EQ(Table->RecNo(), 150);
    EXPECT_EQ(data.ScrollPosition(), 149);
    desktop.Key(VK_END, ssCtrl);
    EXPECT_EQ(Table->RecNo(), 200);
    EXPECT_TRUE(data.IsAtEOF());
    desktop.Key(VK_NEXT);
    desktop.Key(VK_PRIOR);
    EXPECT_LT(Table->RecNo(), 200);
    const int position = data.ScrollPosition();
    data.Editing().InsertNew();
    EXPECT_EQ(data.ScrollPosition(), position);
}

TEST_F(GridDBTableTest, KeepsItsFieldsInFormsAndStoredLayouts) {
    InitGrids();
    InitGridViews();
    InitDBGridViews();
    Column(1)->SetName("Second");
    Grid->SetName("Grid");
    View->SetName("View");
    View->Level()->SetName("Level");
    const auto copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(Form.get()), copy.get());
    const auto* read = qobject_cast<TcxGridDBColumn*>(copy->FindComponent("Second"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->DataBinding()->FieldName(), "name");

    EXPECT_EQ(Column(1)->ReadStoredProperty("FieldName"), TVariant("name"));
    Column(1)->WriteStoredProperty("FieldName", "money");
    EXPECT_EQ(Column(1)->DataBinding()->FieldName(), "money");
    View->StoresFilter = true;
    View->WriteStoredProperty("FilterAutoDataSetFilter", "TRUE");
    EXPECT_TRUE(View->DataController()->Filter()->AutoDataSetFilter());
    EXPECT_THROW(View->WriteStoredProperty("FilterAutoDataSetFilter", "yes"), EPropertyConvertError);
}
