#include "BandedFixture.h"

namespace {

class BandedKeysTest : public BandedTest {
protected:
    void Start(int records) {
        for (const TcxCustomGridTableItem* item : Bands->Items())
            Data().SetItemValueType(item->Index(), ValueType<TcxStringValueType>());
        Data().ChangeStoredRecordCount(records);
        Show();
        Bands->Site()->SetFocus();
        Data().MoveToRow(0);
        Bands->Controller().PutFocusedItem(Bands->ColumnAt(0));
    }
    QString Focused() const {
        const TcxCustomGridTableItem* item = Bands->Controller().FocusedItem();
        return item ? QString("%1 %2").arg(item->Caption()).arg(Data().CurrentRowIndex()) : QString();
    }
};

} // namespace

// All twelve columns of the players of one's own game, in five bands
TEST_F(BandedKeysTest, TabLeadsThroughAllBands) {
    const std::pair<const char*, QStringList> bands[] = {{"Player", {"Name", "Type", "Model"}},
                                                         {"Table", {"Seat", "Chips"}},
                                                         {"Pre-Flop", {"Call", "Bet", "Skill"}},
                                                         {"Post-Flop", {"Calls", "Bets", "Skills"}},
                                                         {"Extra", {"Description"}}};
    QStringList all;
    for (const auto& [caption, columns] : bands) {
        TcxGridBand* band = AddBand(caption);
        for (const QString& column : columns)
            AddTo(band, column);
        all << columns;
    }
    Bands->OptionsBehavior()->FocusCellOnTab = true;
    Start(3);
    std::vector<int> widths;
    for (const TcxGridBandPlace& band : Bands->Layout()->Bands)
        widths.push_back(band.Width());
    EXPECT_EQ(widths, (std::vector{192, 128, 192, 192, 64}));
    for (const QString& column : all) {
        EXPECT_EQ(Focused(), column + " 0");
        desktop.Key(VK_TAB);
    }
    EXPECT_EQ(Focused(), "Description 0");
    Bands->OptionsBehavior()->FocusCellOnCycle = true;
    desktop.Key(VK_TAB);
    EXPECT_EQ(Focused(), "Name 1");
}

// A B | E      which the keys see, though E and F are fixed at the right, which is first in the view's list
// C   | F
// D D | F
TEST_F(BandedKeysTest, LeadsThroughRowsOfBands) {
    TcxGridBand* left = AddBand();
    TcxGridBand* right = AddBand({}, fkRight);
    for (const auto& [band, caption, row] : {std::tuple(left, "A", 0),
                                             {left, "B", 0},
                                             {left, "C", 1},
                                             {left, "D", 2},
                                             {right, "E", 0},
                                             {right, "F", 1}})
        AddTo(band, caption, row);
    Bands->ColumnAt(5)->Position()->SetLineCount(2);
    Start(2);
    const auto press = [&](int key, const QStringList& expected) {
        for (const QString& cell : expected) {
            desktop.Key(key);
            EXPECT_EQ(Focused(), cell);
        }
    };
    press(VK_RIGHT, {"B 0", "E 0", "C 0", "F 0", "D 0", "D 0"});
    press(VK_LEFT, {"F 0", "C 0", "E 0", "B 0"});
    press(VK_DOWN, {"C 0", "D 0", "A 1", "C 1", "D 1", "D 1"});
    press(VK_UP, {"C 1", "A 1", "D 0"});
    Bands->ColumnAt(2)->Options()->SetFocusing(false);
    press(VK_UP, {"A 0", "A 0"});
    press(VK_END, {"D 0"});
}

TEST_F(BandedKeysTest, LeadToTheNearEndOfABandThoughSavingMovesTheRecord) {
    TcxGridBand* band = AddBand();
    AddTo(band, "Name");
    AddTo(band, "Town", 1);
    Start(3);
    Bands->ColumnAt(0)->SetSortOrder(soAscending);
    const struct {
        int Row;
        const char* Entered;
        QStringList Expected; // the focus after each of two steps down
    } cases[] = {
        {0, "Zed", {"Town 0", "Name 0"}}, // Bob
        {2, "Abe", {"Town 2", "Town 0"}}, // the same record, as none was below it
    };
    for (const auto& test : cases) {
        for (const int record : {0, 1, 2})
            Data().ChangeValueAt(record, 0, QStringList{"Ann", "Bob", "Cid"}[record]);
        Data().MoveToRow(test.Row);
        Bands->Controller().PutFocusedItem(Bands->ColumnAt(0));
        desktop.Type(test.Entered);
        desktop.Key(VK_RETURN);
        for (const QString& cell : test.Expected) {
            desktop.Key(VK_DOWN);
            EXPECT_EQ(Focused(), cell) << test.Entered;
        }
    }
}

TEST_F(BandedKeysTest, BeginNewRecordsAtTheNearEndOfABandOrAtTheirFirstCell) {
    TcxGridBand* left = AddBand();
    TcxGridBand* right = AddBand();
    for (const auto& [band, caption, row] :
         {std::tuple(left, "A", 0), {left, "B", 1}, {right, "C", 0}, {right, "D", 1}})
        AddTo(band, caption, row);
    Start(1);
    Bands->OptionsData()->Appending = true;
    for (const auto& [toFirst, cell] : {std::pair(false, "C 1"), {true, "A 1"}}) {
        Bands->OptionsBehavior()->FocusFirstCellOnNewRecord = toFirst;
        Bands->Controller().PutFocusedItem(Bands->ColumnAt(3));
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Focused(), cell);
        desktop.Key(VK_ESCAPE);
    }
}

TEST_F(BandedKeysTest, KeysInsideARecordKeepWhatIsSelected) {
    TcxGridBand* band = AddBand();
    AddTo(band, "A");
    AddTo(band, "B", 1);
    Start(5);
    Bands->OptionsSelection()->SetMultiSelect(true);
    const auto selected = [&] { return Data().Selection().SelectedRowCount(); };
    for (const int row : {0, 2, 4})
        Data().Selection().ChangeRowSelection(row, true);
    for (const TShiftState shift : {TShiftState(), TShiftState(ssShift)}) {
        desktop.Key(VK_DOWN, shift);
        EXPECT_EQ(Focused(), "B 0");
        desktop.Key(VK_UP, shift);
        EXPECT_EQ(Focused(), "A 0");
        EXPECT_EQ(selected(), 3);
    }
    desktop.Key(VK_UP); // from the first record it leads nowhere, but is about records
    EXPECT_EQ(selected(), 1);
}

TEST_F(BandedKeysTest, FixedBandsStayWhileTheOthersScroll) {
    Grid->SetWidth(300);
    std::vector<TcxGridBand*> made;
    for (const TcxGridBandFixedKind kind : {fkNone, fkRight, fkLeft, fkNone}) {
        made.push_back(AddBand({}, kind));
        AddTo(made.back(), "Column")->SetWidth(made.size() == 1 ? 300 : 80);
    }
    Start(1);
    const auto left = [&](int band) { return Bands->Layout()->PlaceOfBand(made[band])->Bounds.Left; };
    const std::vector before{left(2), left(0), left(3), left(1)};
    EXPECT_TRUE(std::ranges::is_sorted(std::vector{left(2), left(0), left(3)}));
    Bands->Controller().SetLeftPos(100);
    EXPECT_EQ((std::vector{left(2), left(0), left(3), left(1)}),
              (std::vector{before[0], before[1] - 100, before[2] - 100, before[3]}));
    // An editor that would begin below a fixed band isn't seen, and keeps the keys.
    Bands->Controller().PutFocusedItem(Bands->ColumnAt(0));
    Bands->Controller().Editing().ShowEdit();
    const QPointer edit = Bands->Controller().Editing().Edit();
    ASSERT_TRUE(edit);
    const TRect seen = Bands->Layout()->Scrollable;
    EXPECT_GE(edit->Left(), seen.Left);
    EXPECT_LE(edit->Left() + edit->Width(), seen.Right);
    Bands->Controller().SetLeftPos(50);
    desktop.Process();
    EXPECT_GT(edit->Left(), 10000);
    EXPECT_TRUE(edit->Focused());
    desktop.Type("x");
    EXPECT_TRUE(edit->Edited());
}
