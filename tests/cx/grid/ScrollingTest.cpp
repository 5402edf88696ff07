#include "GridFixture.h"

#include "Bitmap.h"

namespace {

class GridScrollingTest : public GridTest {
protected:
    GridScrollingTest() {
        Fill(100);
        Table->OptionsView()->SetIndicator(true);
        Table->OptionsView()->SetFooter(true);
        Name->SetWidth(300);
        Number->SetWidth(300);
        Table->OnCustomDrawCell = [this](TcxCustomGridTableView*, TcxCanvas&,
                                         const TcxCustomGridCellViewInfo& cell,
                                         bool&) { PaintedRows.insert(cell.Record.RowIndex()); };
        Show();
        PaintedRows.clear();
    }

    // What is seen is what would be painted anew.
    void ExpectRightPicture() {
        const QImage scrolled = desktop.Picture(Form->Handle());
        Table->Site()->Invalidate();
        desktop.Process();
        EXPECT_EQ(scrolled, desktop.Picture(Form->Handle()));
        PaintedRows.clear();
    }

    std::set<int> PaintedRows;
};

} // namespace

TEST_F(GridScrollingTest, PaintsOnlyWhatComesIntoView) {
    const int visible = Table->Layout()->VisibleRowCount;
    const std::set<int> lowest{visible, visible + 1};
    Table->Controller().StoreTopRecordIndex(1);
    desktop.Process();
    EXPECT_EQ(PaintedRows, lowest);
    ExpectRightPicture();

    Table->Controller().StoreTopRecordIndex(0);
    desktop.Process();
    EXPECT_EQ(PaintedRows, std::set{0});
    ExpectRightPicture();

    for (const int left : {30, 10, 250}) {
        Table->Controller().SetLeftPos(left);
        desktop.Process();
        ExpectRightPicture();
    }
}

TEST_F(GridScrollingTest, PaintsAllOverPicturesThatStandStill) {
    Table->BackgroundBitmaps()->Group()->SetSize(5, 5);
    desktop.Process();
    PaintedRows.clear();
    Table->Controller().StoreTopRecordIndex(1);
    desktop.Process();
    EXPECT_GT(PaintedRows.size(), 5u);
    ExpectRightPicture();
}
