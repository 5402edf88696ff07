#include "GridFixture.h"

#include "Bitmap.h"

#include <random>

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
        desktop.Process(); // it is painted once more as it gets the keys
        PaintedRows.clear();
    }

    void ExpectRightPicture() {
        GridTest::ExpectRightPicture();
        PaintedRows.clear();
    }

    std::set<int> PaintedRows;
};

} // namespace

TEST_F(GridScrollingTest, PaintsOnlyWhatComesIntoView) {
    const int visible = Table->Layout()->VisibleRowCount;
    const std::set<int> lowest{visible, visible + 1};
    Grid->OnLayoutChanged = [](auto...) { ADD_FAILURE(); };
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

// What a user sees after he has scrolled is what would be painted anew, whatever the table shows.
TEST_F(GridScrollingTest, LooksAsIfPaintedAnew) {
    std::mt19937 random(1);
    const auto pick = [&](int count) { return int(random() % count); };
    TcxGridColumn* suit = AddColumn("Suit", ValueType<TcxStringValueType>());
    TcxGridColumn* text = AddColumn("Text", ValueType<TcxStringValueType>());
    for (int i = 0; i < 100; ++i) {
        Data().ChangeValueAt(i, suit->Index(), QStringLiteral("Suit %1").arg(i % 7));
        Data().ChangeValueAt(i, text->Index(), QString("some words ").repeated(i % 9));
    }
    TcxGridTableOptionsView& options = *Table->OptionsView();
    Table->Preview()->SetColumn(text);
    Table->OptionsSelection()->SetMultiSelect(true);
    Table->Site()->SetFocus();
    int roundsWithEditor = 0;
    for (int round = 0; round < 40; ++round) {
        Grid->LookAndFeel()->SetKind(TcxLookAndFeelKind(pick(3)));
        Grid->LookAndFeel()->SetNativeStyle(pick(4) == 0);
        options.SetIndicator(pick(2));
        options.SetFooter(pick(2));
        options.SetGridLines(TcxGridLines(pick(4)));
        options.SetRowSeparatorWidth(pick(3) == 0 ? 4 : 0);
        options.SetNewItemRow(pick(2));
        options.SetCellAutoHeight(pick(2));
        options.SetGroupFooters(TcxGridGroupFootersMode(pick(3)));
        options.SetColumnAutoWidth(pick(3) == 0);
        Table->Preview()->SetVisible(pick(2));
        suit->SetGroupIndex(pick(2) - 1);
        Table->ViewData().UnfoldAll();
        desktop.Process();
        for (int step = 0; step < 15; ++step) {
            const int way = pick(6);
            if (way == 0)
                Table->Controller().SetLeftPos(Table->Controller().LeftPos() + pick(120) - 60);
            else if (way == 1)
                Data().MoveToRow(pick(Data().RowTotal()));
            else if (way == 2)
                Table->Controller().Editing().ShowEdit();
            else
                Table->Controller().StoreTopRecordIndex(Table->Controller().TopRecordIndex() + pick(13) - 6);
            if (pick(2))
                desktop.Process();
        }
        desktop.Process();
        roundsWithEditor += Table->Controller().Editing().Edit() ? 1 : 0;
        ExpectRightPicture();
        if (HasFailure()) {
            ADD_FAILURE() << "in round " << round;
            return;
        }
    }
    EXPECT_GT(roundsWithEditor, 5);
}

// A box that lights up under the mouse does so for the row that comes there.
TEST_F(GridScrollingTest, LightsUpWhatComesUnderTheMouse) {
    Name->SetPropertiesClassName("TcxCheckBoxProperties");
    desktop.Process();
    const TPoint box = CellPoint(2, Name);
    desktop.MoveTo(Site(), box);
    const QColor lit = desktop.Pixel(Site(), {box.X - 4, box.Y});
    for (const int delta : {-WheelNotch, WheelNotch}) {
        desktop.Wheel(Site(), box, delta);
        EXPECT_EQ(desktop.Pixel(Site(), {box.X - 4, box.Y}), lit);
        ExpectRightPicture();
    }
    Table->Controller().SetLeftPos(40);
    desktop.Process();
    ExpectRightPicture();
}

TEST_F(GridScrollingTest, LeavesNoFilterButtonLitThatHasMovedAway) {
    for (const int left : {40, 5, 200, 0}) {
        const TRect button = Table->Layout()->PlaceOf(Name)->Header.FilterButton;
        desktop.MoveTo(Site(), button.TopLeft() + TPoint{3, 3});
        Table->Controller().SetLeftPos(left);
        desktop.Process();
        ExpectRightPicture();
    }
}

// Also where the rows there are higher than those from which the thumb was pulled.
TEST_F(GridScrollingTest, TheEndOfTheBarIsTheLastRow) {
    Table->OptionsView()->SetCellAutoHeight(true);
    for (int i = 90; i < 100; ++i)
        Data().ChangeValueAt(i, Name->Index(), "one\ntwo\nthree");
    desktop.Process();
    int position = Table->Controller().ScrollRange() - Table->Layout()->VisibleRowCount;
    Table->Controller().ScrollRecords(scTrack, position);
    desktop.Process();
    EXPECT_EQ(Table->Layout()->TopRow, Table->Layout()->MaxTopRow);
    EXPECT_EQ(position, Table->Layout()->TopRow);
}

// Datasets load as many records as a window may show, also when a high one is at the top.
TEST_F(GridScrollingTest, AHighRowLeavesRoomForAllOthers) {
    const int records = Table->GridModeBufferEstimate();
    Table->OptionsView()->SetCellAutoHeight(true);
    Data().ChangeValueAt(0, Name->Index(), "one\ntwo\nthree");
    desktop.Process();
    ASSERT_GT(Table->Layout()->PlaceOfRow(0)->Cells.Height(), Table->Layout()->RowHeight);
    EXPECT_EQ(Table->GridModeBufferEstimate(), records);
}

// As many of them as there is room for below the group.
TEST_F(GridScrollingTest, ShowsTheRowsOfAGroupThatTheUserOpens) {
    for (const int rows : {3, 50}) {
        for (int i = 0; i < 100; ++i)
            Data().ChangeValueAt(i, Number->Index(), i / rows);
        Number->SetGroupIndex(0);
        Table->ViewData().FoldUpAll();
        Table->Controller().StoreTopRecordIndex(0);
        desktop.Process();
        const int group = std::min(Table->Layout()->VisibleRowCount, Data().RowTotal()) - 1;
        desktop.Click(Site(), Table->Layout()->PlaceOfRow(group)->ExpandButton.TopLeft() + TPoint{3, 3});
        const auto layout = Table->Layout();
        EXPECT_TRUE(layout->PlaceOfRow(group));
        EXPECT_GE(layout->TopRow + layout->VisibleRowCount, group + 1 + std::min(rows, 5));
    }
}

// The record that he leaves goes to the end. Behind the last one he stays with it.
TEST_F(GridScrollingTest, LeadsNobodyAfterARecordThatHeLeaves) {
    Name->SetSortOrder(soAscending);
    const auto typeInto = [&](int row) {
        Table->Controller().StoreTopRecordIndex(row);
        desktop.Process();
        desktop.Click(Site(), CellPoint(row, Name));
        desktop.Key('A', ssCtrl);
        desktop.Type(row == 0 ? "Zoe" : "Ann");
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"click", [&] { desktop.Click(Site(), CellPoint(4, Name)); }},
        {"key", [&] { desktop.Key(VK_DOWN); }},
    };
    for (const auto& [name, goOn] : ways) {
        SCOPED_TRACE(name);
        typeInto(0);
        goOn();
        desktop.Process();
        EXPECT_EQ(Table->Controller().TopRecordIndex(), 0);
    }
    typeInto(99);
    desktop.Key(VK_DOWN);
    desktop.Process();
    EXPECT_EQ(Table->Controller().TopRecordIndex(), 0);
}
