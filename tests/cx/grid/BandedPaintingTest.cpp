#include "BandedFixture.h"

#include "Bitmap.h"

#include <random>

namespace {

// Three bands, of which the middle one has two rows of columns.
class BandedPaintingTest : public BandedTest {
protected:
    BandedPaintingTest() {
        Left = AddBand("Left");
        Middle = AddBand("Middle");
        Right = AddBand("Right");
        for (const auto& [band, caption, row] : {std::tuple(Left, "Name", 0),
                                                 {Middle, "Town", 0},
                                                 {Middle, "Seat", 0},
                                                 {Middle, "Notes", 1},
                                                 {Right, "Chips", 0}}) {
            TcxGridBandedColumn* column = AddTo(band, caption, row);
            column->SetWidth(150);
            Data().SetItemValueType(column->Index(), ValueType<TcxStringValueType>());
            Columns.push_back(column);
            auto* count = static_cast<TcxDataSummaryItem*>(Data().Summary()->FooterSummaryItems()->Add());
            count->AttachToItem(column);
            count->SetKind(skCount);
            count->SetPosition(spFooter);
        }
        Data().ChangeStoredRecordCount(60);
        for (int record = 0; record < 60; ++record)
            for (int column = 0; column < int(Columns.size()); ++column)
                Data().ChangeValueAt(record, column,
                                     QString("%1 %2").arg(Columns[column]->Caption()).arg(record % 9));
        Show();
    }

    TcxGridBand *Left, *Middle, *Right;
    std::vector<TcxGridBandedColumn*> Columns;
};

} // namespace

TEST_F(BandedPaintingTest, LooksAsIfPaintedAnewWhateverIsFixed) {
    std::mt19937 random(1);
    const auto pick = [&](int count) { return int(random() % count); };
    TcxGridBandedTableOptionsView& options = *Bands->OptionsView();
    Bands->Preview()->SetColumn(Columns[3]);
    Bands->Site()->SetFocus();
    for (int round = 0; round < 60 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        Grid->LookAndFeel()->SetKind(TcxLookAndFeelKind(pick(3)));
        Grid->LookAndFeel()->SetNativeStyle(pick(4) == 0);
        Left->SetFixedKind(pick(3) > 0 ? fkLeft : fkNone);
        Right->SetFixedKind(pick(3) > 0 ? fkRight : fkNone);
        Columns[1]->Position()->SetLineCount(1 + pick(2));
        Columns[3]->Position()->SetRowIndex(pick(2));
        Columns[0]->SetGroupIndex(pick(4) == 0 ? 0 : -1);
        Columns[4]->SetVisible(pick(4) > 0);
        Bands->Preview()->SetVisible(pick(4) == 0);
        options.SetIndicator(pick(2));
        options.SetFooter(pick(2));
        options.SetGridLines(TcxGridLines(pick(4)));
        options.SetBandHeaders(pick(3) > 0);
        options.SetNewItemRow(pick(4) == 0);
        options.SetCellAutoHeight(pick(3) == 0);
        Bands->ViewData().UnfoldAll();
        desktop.Process();
        for (int step = 0; step < 12; ++step) {
            const int way = pick(6);
            if (way == 0)
                Data().MoveToRow(pick(Data().RowTotal()));
            else if (way == 1)
                Bands->Controller().Editing().ShowEdit();
            else if (way == 2)
                Bands->Controller().StoreTopRecordIndex(Bands->Controller().TopRecordIndex() + pick(5) - 2);
            else
                Bands->Controller().SetLeftPos(Bands->Controller().LeftPos() + pick(160) - 70);
            if (pick(2))
                desktop.Process();
        }
        desktop.Process();
        ExpectRightPicture();
    }
}

// Handlers see each band's header, and draw it themselves if they like.
TEST_F(BandedPaintingTest, AsksHandlersToDrawBandHeaders) {
    QStringList drawn;
    Bands->OnCustomDrawBandHeader = [&](TcxGridBandedTableView*, TcxCanvas& canvas,
                                        const TcxGridBandHeaderViewInfo& cell, bool& done) {
        drawn << static_cast<TcxGridBand*>(cell.Band)->Caption();
        canvas.FillColor(cell.Bounds, clRed);
        done = cell.Text == "Left";
    };
    Left->SetFixedKind(fkLeft);
    Right->SetFixedKind(fkRight);
    desktop.Process();
    EXPECT_EQ(drawn, QStringList({"Left", "Right", "Middle"}));
    const TRect header = Bands->Layout()->PlaceOfBand(Left)->Header;
    EXPECT_EQ(desktop.Picture(Form->Handle()).pixelColor(header.Left + 2, header.Top + 2), QColor(Qt::red));
}

TEST_F(BandedPaintingTest, TellsTheFreeRoomOfARecordFromItsFocusedCell) {
    Columns[3]->Position()->SetRowIndex(1);
    Bands->OptionsView()->SetGridLineColor(clRed);
    Bands->Site()->SetFocus();
    Data().MoveToRow(0);
    const auto freeRoom = [&](int row) { // below the only cell of the left band
        desktop.Process();
        const TRect cell = Bands->Layout()->CellBounds(*Bands->Layout()->PlaceOfRow(row),
                                                       *Bands->Layout()->PlaceOf(Columns[0]));
        return desktop.Pixel(Site(), {cell.Left + 50, cell.Bottom + 5});
    };
    EXPECT_NE(freeRoom(0), freeRoom(1));
    Bands->OptionsSelection()->SetInvertSelect(false); // only the cell is selected
    EXPECT_EQ(freeRoom(0), freeRoom(1));

    // Lines in the middle of a record only where there are some on all sides
    for (const auto& [lines, inMiddle] : {std::pair(glBoth, true), {glHorizontal, false}}) {
        Bands->OptionsView()->SetGridLines(lines);
        desktop.Process();
        const TRect record = Bands->Layout()->PlaceOfRow(1)->Cells;
        const TRect cell = Bands->Layout()->CellBounds(*Bands->Layout()->PlaceOfRow(1),
                                                       *Bands->Layout()->PlaceOf(Columns[1]));
        const auto isLine = [&](int bottom) {
            return desktop.Pixel(Site(), {cell.Left + 100, bottom - 1}) == QColor(Qt::red);
        };
        EXPECT_EQ(isLine(cell.Bottom), inMiddle) << lines;
        EXPECT_TRUE(isLine(record.Bottom)) << lines;
    }
}

TEST_F(BandedPaintingTest, SeparatesFixedBandsByUnbrokenLines) {
    Left->SetFixedKind(fkLeft);
    Right->SetFixedKind(fkRight);
    Bands->OptionsView()->SetFixedBandSeparatorColor(clRed);
    for (const int lines : {1, 2}) {
        Columns[3]->Position()->SetRowIndex(lines - 1);
        desktop.Process();
        for (const TcxGridBand* band : {Left, Right}) {
            const TRect line = Bands->Layout()->PlaceOfBand(band)->Separator;
            ASSERT_EQ(line.Width(), 2);
            for (int y = line.Top; y < Bands->Layout()->RowsArea.Bottom; ++y)
                for (int x = line.Left; x < line.Right; ++x)
                    ASSERT_EQ(desktop.Pixel(Site(), {x, y}), QColor(Qt::red)) << x << ", " << y;
        }
    }
}
