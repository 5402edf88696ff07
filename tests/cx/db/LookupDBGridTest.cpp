#include "../core/ControlFixture.h"
#include "Database.h"
#include "DbTables.h"
#include "cxControlScrollBar.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxLookupDBGrid.h"

namespace {

// A list over a thousand records, of which only some are loaded at a time.
class LookupDBGridTest : public ControlTest {
protected:
    LookupDBGridTest() {
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        Base->Open(":memory:");
        Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY, name VARCHAR(8));"
                      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1000)"
                      "INSERT INTO t SELECT i, 'No ' || i FROM n");
        Table->SetDatabase(Base.get());
        Table->TableName = "t";
        Table->SetActive(true);
        Source->SetDataSet(Table.get());
        Grid = Add<TcxLookupDBGrid>({10, 10, 210, 160});
        Grid->SetKeyFieldNames("id");
        Grid->SetColumnFieldNames("name");
        Grid->DataController()->DataModeController()->SetGridMode(true);
        Grid->SetDataSource(Source.get());
        Grid->SetHeight(2 * Grid->FrameThickness() + Grid->HeightForRows(5));
        Form->Show();
        Grid->SetFocus();
    }
    ~LookupDBGridTest() override {
        Form.reset();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }
    // The focused record, and whether its row is seen and has it
    std::string Focused() const {
        const int row = Grid->FocusedRowIndex();
        if (!Grid->Layout().IsWhollyVisible(row))
            return "hidden";
        const int record = Grid->DataController()->FillRowInfo(row).RecordIndex;
        const QString name = Grid->DataController()->DisplayTextAt(record, 0);
        return (name == QString("No %1").arg(Table->RecNo()) ? name : "another").toStdString();
    }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);
    TcxLookupDBGrid* Grid = nullptr;
};

TEST_F(LookupDBGridTest, GoesThroughAllRecords) {
    EXPECT_EQ(Focused(), "No 1");
    EXPECT_LT(Grid->RowCount(), 200);
    for (int i = 0; i < 150; ++i)
        desktop.Key(VK_DOWN);
    EXPECT_EQ(Focused(), "No 151");
    for (int i = 0; i < 30; ++i)
        desktop.Key(VK_UP);
    EXPECT_EQ(Focused(), "No 121");
    desktop.Key(VK_END);
    EXPECT_EQ(Focused(), "No 1000");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Focused(), "No 1000");
    desktop.Key(VK_HOME);
    EXPECT_EQ(Focused(), "No 1");
    for (int i = 0; i < 60; ++i)
        desktop.Key(VK_NEXT);
    EXPECT_EQ(Focused(), "No 241");
    for (int i = 0; i < 100; ++i)
        desktop.Key(VK_PRIOR);
    EXPECT_EQ(Focused(), "No 1");
}

// The bar counts all records.
TEST_F(LookupDBGridTest, ScrollsByTheBar) {
    TcxControlScrollBar& bar = *Grid->VScrollBar();
    EXPECT_TRUE(bar.Visible());
    EXPECT_EQ(bar.Position(), 0);
    int position = 499;
    bar.OnScroll(&bar, scPosition, position);
    EXPECT_EQ(Focused(), "No 500");
    EXPECT_EQ(bar.Position(), 499);
    desktop.Wheel(Grid->Handle(), {30, 60}, -120);
    EXPECT_EQ(Focused(), "No 503");
    desktop.Click(Grid->Handle(), Grid->Layout().CellRect(Grid->TopRowIndex(), 0).TopLeft() + TPoint{3, 3});
    EXPECT_NE(Focused(), "another");
}

TEST_F(LookupDBGridTest, ShowsWhatOtherControlsEnter) {
    desktop.Process();
    const QImage before = desktop.Picture(Form->Handle());
    Table->Edit();
    Table->FieldByName("name")->SetValue("Other");
    desktop.Process();
    EXPECT_NE(desktop.Picture(Form->Handle()), before);
    Table->Cancel();
    desktop.Process();
    EXPECT_EQ(desktop.Picture(Form->Handle()), before);
}

} // namespace
