#include "Edits.h"
#include "GridFixture.h"

namespace {

class GridKeysTest : public GridTest {
protected:
    GridKeysTest() {
        City = AddColumn("City", ValueType<TcxStringValueType>());
        Fill(50);
        Show();
        Table->Site()->SetFocus();
        Go(0, Name);
    }
    void Go(int row, TcxCustomGridTableItem* item) {
        Table->Controller().MoveFocusToRow(row);
        Table->Controller().PutFocusedItem(item);
    }
    int Row() const { return Data().CurrentRowIndex(); }
    QString Item() const {
        const TcxCustomGridTableItem* item = Table->Controller().FocusedItem();
        return item ? item->Caption() : QString();
    }
    QString Text(int row, const TcxCustomGridTableItem* item) const {
        return VarToStr(Data().ValueAt(Data().FillRowInfo(row).RecordIndex, item->Index()));
    }
    std::vector<int> Selected() const {
        std::vector<int> rows;
        for (int row = 0; row < Data().RowTotal(); ++row)
            if (Data().Selection().IsRowSelected(row))
                rows.push_back(row);
        return rows;
    }

    QPointer<TcxGridColumn> City;
};

} // namespace

TEST_F(GridKeysTest, LeadThroughRecordsAndCells) {
    const int seen = Table->Layout()->VisibleRowCount;
    const struct {
        int Key;
        TShiftState Shift;
        int Row;
        const char* Item;
    } steps[] = {
        {VK_DOWN, {}, 1, "Name"},
        {VK_RIGHT, {}, 1, "Number"},
        {VK_END, {}, 1, "City"},
        {VK_RIGHT, {}, 1, "City"}, // scrolls
        {VK_HOME, {}, 1, "Name"},
        {VK_NEXT, {}, seen - 1, "Name"},
        {VK_NEXT, {}, 2 * seen - 2, "Name"},
        {VK_PRIOR, {}, seen - 1, "Name"},
        {VK_PRIOR, {}, 0, "Name"},
        {VK_END, ssCtrl, 49, "Name"},
        {VK_DOWN, {}, 49, "Name"},
        {VK_UP, {}, 48, "Name"},
        {VK_HOME, ssCtrl, 0, "Name"},
        {VK_UP, {}, 0, "Name"},
    };
    for (const auto& step : steps) {
        desktop.Key(step.Key, step.Shift);
        EXPECT_EQ(Row(), step.Row) << step.Key;
        EXPECT_EQ(Item(), step.Item) << step.Key;
        EXPECT_TRUE(Table->Layout()->PlaceOfRow(Row())) << step.Key;
    }
}

// As when a filter hides the one that had it.
TEST_F(GridKeysTest, BeginAtAnEndWhereNoRecordHasTheFocus) {
    for (const auto& [key, row] : {std::pair(VK_DOWN, 0), {VK_UP, 49}}) {
        Table->Controller().MoveFocusToRow(-1);
        ASSERT_EQ(Row(), -1);
        desktop.Key(key);
        EXPECT_EQ(Row(), row);
    }
}

TEST_F(GridKeysTest, BringTheRecordBackThatWasScrolledAway) {
    for (const int key : {VK_RIGHT, VK_LEFT, VK_END, VK_HOME}) {
        Table->Controller().StoreTopRecordIndex(30);
        desktop.Key(key);
        EXPECT_TRUE(Table->Layout()->PlaceOfRow(0)) << key;
    }
}

TEST_F(GridKeysTest, TabGoesOnAsTheOptionsTell) {
    auto* edit = Add<TEdit>({0, 280, 100, 300});
    desktop.Key(VK_TAB);
    EXPECT_TRUE(edit->Focused()); // out of the grid
    desktop.Key(VK_TAB, ssShift);
    EXPECT_TRUE(Table->Site()->Focused());

    auto& behavior = *Table->OptionsBehavior();
    behavior.FocusCellOnTab = true;
    for (const char* item : {"Number", "City", "City"}) {
        desktop.Key(VK_TAB);
        EXPECT_EQ(Item(), item);
    }
    behavior.FocusCellOnCycle = true;
    desktop.Key(VK_TAB);
    EXPECT_EQ(std::pair(Row(), Item()), std::pair(1, QStringLiteral("Name")));
    desktop.Key(VK_TAB, ssShift);
    EXPECT_EQ(std::pair(Row(), Item()), std::pair(0, QStringLiteral("City")));

    // Behind the last cell of all a new record begins, if that is allowed
    Go(49, City);
    desktop.Key(VK_TAB);
    EXPECT_EQ(Data().RowTotal(), 50);
    Table->OptionsData()->Appending = true;
    desktop.Key(VK_TAB);
    EXPECT_EQ(Data().RowTotal(), 51);
    EXPECT_EQ(std::pair(Row(), Item()), std::pair(50, QStringLiteral("Name")));
}

TEST_F(GridKeysTest, StayBesideAColumnThatGoes) {
    const struct {
        std::function<void(TcxGridColumn*)> Go, ComeBack;
    } ways[] = {{[](TcxGridColumn* column) { column->SetVisible(false); },
                 [](TcxGridColumn* column) { column->SetVisible(true); }},
                {[](TcxGridColumn* column) { column->Options()->SetFocusing(false); },
                 [](TcxGridColumn* column) { column->Options()->SetFocusing(true); }},
                {[](TcxGridColumn* column) { Free(column); }, {}}};
    Go(0, Number);
    Free(AddColumn("Other", nullptr));
    EXPECT_EQ(Item(), "Number");
    for (const auto& way : ways) {
        const char* last = way.ComeBack ? "Number" : "Name";
        for (const auto& [column, next] : {std::pair(Number, "City"), {City, last}}) {
            Go(0, column);
            way.Go(column);
            EXPECT_EQ(Item(), next);
            if (way.ComeBack)
                way.ComeBack(column);
        }
    }
}

TEST_F(GridKeysTest, GoOnBehindTheLastRecord) {
    Table->OptionsData()->Appending = true;
    desktop.Key(VK_UP);
    EXPECT_EQ(Data().RowTotal(), 50);
    Go(49, Name);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Data().RowTotal(), 51);
    desktop.Key(VK_DOWN); // nothing was put into it
    EXPECT_EQ(Data().RowTotal(), 50);
    EXPECT_EQ(Row(), 49);
    desktop.Key(VK_DOWN);
    desktop.Type("x");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Data().RowTotal(), 52);
    EXPECT_EQ(Text(50, Name), "x");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Data().RowTotal(), 51);
}

TEST_F(GridKeysTest, InsertAndDeleteRecords) {
    Go(3, Name);
    desktop.Key(VK_INSERT);
    EXPECT_EQ(Data().RowTotal(), 51);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Data().RowTotal(), 50);
    for (const auto& [toFirst, item] : {std::pair(false, Number), {true, Name}}) {
        Table->OptionsBehavior()->FocusFirstCellOnNewRecord = toFirst;
        Go(3, Number);
        desktop.Key(VK_F2);
        desktop.Key(VK_INSERT);
        EXPECT_EQ(Table->Controller().Editing().EditingItem(), item);
        desktop.Key(VK_ESCAPE);
    }

    Go(3, Name);
    desktop.Answer(IDCANCEL);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Data().RowTotal(), 50);
    desktop.Answer(IDOK);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Data().RowTotal(), 49);
    EXPECT_EQ(Text(3, Name), "Player 4");
    EXPECT_EQ(desktop.MessageBoxes.back().Text, "Delete record?");

    Table->OptionsSelection()->SetMultiSelect(true);
    Go(3, Name);
    desktop.Key(VK_DOWN, ssShift);
    desktop.Key(VK_DOWN, ssShift);
    desktop.Answer(IDOK);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(desktop.MessageBoxes.back().Text, "Delete all selected records?");
    EXPECT_EQ(Data().RowTotal(), 46);

    City->SetGroupIndex(0); // all in one group
    desktop.Process();
    Go(0, Name);
    desktop.Answer(IDCANCEL);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(desktop.MessageBoxes.size(), 4u);
    EXPECT_EQ(desktop.MessageBoxes.back().Text, "Delete all selected records?");
    City->SetGroupIndex(-1);

    Table->OptionsData()->DeletingConfirmation = false;
    Go(3, Name);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Data().RowTotal(), 45);

    Table->OptionsData()->SetDeleting(false);
    Table->OptionsData()->SetInserting(false);
    desktop.Key(VK_DELETE);
    desktop.Key(VK_INSERT);
    EXPECT_EQ(Data().RowTotal(), 45);
}

TEST_F(GridKeysTest, SelectSeveralRecords) {
    Table->OptionsSelection()->SetMultiSelect(true);
    using TRows = std::vector<int>;
    const struct {
        int Key;
        TShiftState Shift;
        TRows Rows;
    } steps[] = {
        {VK_DOWN, {}, {1}},         {VK_DOWN, ssShift, {1, 2}}, {VK_DOWN, ssShift, {1, 2, 3}},
        {VK_UP, ssShift, {1, 2}},   {VK_UP, ssShift, {1}},      {VK_UP, ssShift, {0, 1}},
        {VK_DOWN, {}, {1}},         {VK_DOWN, ssCtrl, {1}},     {VK_DOWN, ssCtrl, {1}},
        {VK_SPACE, ssCtrl, {1, 3}}, {VK_SPACE, ssCtrl, {1}},    {VK_DOWN, {}, {4}},
        {VK_HOME, ssShift, {4}}, // within the record
    };
    for (const auto& step : steps) {
        desktop.Key(step.Key, step.Shift);
        EXPECT_EQ(Selected(), step.Rows) << step.Key;
    }
    desktop.Key('A', ssCtrl);
    EXPECT_EQ(Data().Selection().SelectedRowCount(), 50);
    EXPECT_FALSE(Table->Controller().Editing().Edit());
}

TEST_F(GridKeysTest, SelectSeveralRecordsWithTheMouse) {
    Table->OptionsSelection()->SetMultiSelect(true);
    using TRows = std::vector<int>;
    const struct {
        int Row;
        TShiftState Shift;
        TRows Rows;
    } clicks[] = {{2, {}, {2}},
                  {4, ssCtrl, {2, 4}},
                  {6, ssShift, {4, 5, 6}},
                  {8, ssCtrl, {4, 5, 6, 8}},
                  {9, ssCtrl | ssShift, {4, 5, 6, 8, 9}},
                  {5, ssCtrl, {4, 6, 8, 9}}, // at the release: it might have been dragged
                  {6, {}, {6}}};
    for (const auto& click : clicks) {
        desktop.Click(Site(), CellPoint(click.Row, Name), mbLeft, click.Shift);
        EXPECT_EQ(Selected(), click.Rows) << click.Row;
    }
    desktop.Click(Site(), CellPoint(7, Name), mbLeft, ssCtrl);
    desktop.Click(Site(), CellPoint(7, Name), mbRight); // what is done by a menu is for all
    EXPECT_EQ(Selected(), TRows({6, 7}));

    Table->OptionsView()->SetIndicator(true);
    desktop.Process();
    const int y = CellPoint(7, Name).Y;
    desktop.Drag(Site(), {2, y}, {8, y}); // the hand slips
    EXPECT_EQ(Selected(), TRows({7}));
    Data().Selection().SelectAllRows();
    desktop.Drag(Site(), CellPoint(7, Name), CellPoint(7, Number));
    EXPECT_EQ(Selected(), TRows({7}));
}

TEST_F(GridKeysTest, OpenCellsByNothingButAClickOfTheLeftButton) {
    auto& editing = Table->Controller().Editing();
    int clicked = 0;
    Table->OnCellClick = [&](auto&&...) { ++clicked; };
    City->SetPropertiesClassName("TcxCheckBoxProperties"); // which a press turns
    City->SetWidth(20);
    desktop.Process();
    for (TcxGridColumn* column : {Name, City})
        for (const auto& [button, shift] : {std::pair(mbRight, TShiftState()), {mbLeft, ssCtrl}}) {
            Go(0, Name);
            desktop.Click(Site(), CellPoint(2, column), button, shift);
            EXPECT_EQ(Row(), 2);
            EXPECT_FALSE(editing.Edit()) << button;
        }
    desktop.Then([] { desktop.Key(VK_ESCAPE); });
    desktop.Click(Site(), CellPoint(4, Name), mbMiddle); // scrolls
    EXPECT_EQ(Row(), 2);
    clicked = 0;
    desktop.Drag(Site(), CellPoint(2, Name), CellPoint(4, Name));
    EXPECT_FALSE(editing.Edit());
    EXPECT_EQ(clicked, 0);
    const int edge = Table->Layout()->PlaceOfRow(2)->Bounds.Bottom; // where the hand trembles
    desktop.Drag(Site(), {50, edge - 2}, {50, edge + 1});
    EXPECT_EQ(editing.EditingItem(), Name);
    EXPECT_EQ(Row(), 2);

    City->SetGroupIndex(0);
    desktop.Process();
    const TRect button = Table->Layout()->PlaceOfRow(0)->ExpandButton;
    desktop.Click(Site(), button.TopLeft() + TPoint{2, 2}, mbRight);
    EXPECT_EQ(Data().RowTotal(), 51);
}

TEST_F(GridKeysTest, FollowThePulledMouseBeyondTheTable) {
    Table->OptionsBehavior()->PullFocusing = true;
    desktop.Press(Site(), CellPoint(1, Name));
    desktop.MoveTo(Site(), CellPoint(3, Name));
    EXPECT_EQ(Row(), 3);
    desktop.MoveTo(Site(), CellPoint(1, Name));
    EXPECT_EQ(Row(), 1);
    desktop.MoveTo(Site(), {100, 400});
    desktop.Wait(1000);
    EXPECT_EQ(Row(), 49);
    desktop.MoveTo(Site(), {100, -50});
    desktop.Wait(100);
    desktop.Release(Site(), {100, -50});
    const int row = Row();
    EXPECT_LT(row, 49);
    desktop.Wait(100);
    EXPECT_EQ(Row(), row);
    EXPECT_FALSE(Table->Controller().Editing().Edit());
    desktop.Press(Site(), CellPoint(row, Name));
    desktop.MoveTo(Site(), {100, -50});
    desktop.Wait(1000);
    EXPECT_EQ(Row(), 0);
    Table->OptionsBehavior()->PullFocusing = false;
    desktop.Release(Site(), {100, -50});
    desktop.Drag(Site(), CellPoint(1, Name), CellPoint(3, Name));
    EXPECT_EQ(Row(), 1);
}

// The last record is cut off, and scrolled into sight when it is pressed.
TEST_F(GridKeysTest, StayAtThePressedRecordThoughItScrolls) {
    const int seen = Table->Layout()->VisibleRowCount;
    const TPoint place{50, Table->Layout()->RowsArea.Bottom - 2};
    ASSERT_EQ(Table->Layout()->HitTestAt(place).Record.RowIndex(), seen);
    Table->OptionsBehavior()->PullFocusing = true;
    desktop.Press(Site(), place);
    for (const TPoint way : {TPoint{1, 0}, TPoint{1, -1}, TPoint{20, -1}}) {
        desktop.MoveTo(Site(), place + way);
        EXPECT_EQ(Row(), seen);
    }
    desktop.MoveTo(Site(), CellPoint(seen - 2, Name));
    EXPECT_EQ(Row(), seen - 2);
    desktop.Release(Site(), CellPoint(seen - 2, Name));
}

TEST_F(GridKeysTest, DoubleClickMeansOneRecordThoughItScrolls) {
    const int cutOff = Table->Layout()->VisibleRowCount;
    desktop.DoubleClick(Site(), {50, Table->Layout()->RowsArea.Bottom - 2});
    EXPECT_EQ(Row(), cutOff);
    desktop.DoubleClick(Site(), CellPoint(cutOff - 1, Name));
    EXPECT_EQ(Row(), cutOff - 1);

    // The one that leaves above is as high as several below.
    Data().ChangeValueAt(0, Name->Index(), QString("Ann\n").repeated(9));
    Table->OptionsView()->SetCellAutoHeight(true);
    Go(0, Name);
    const int low = Table->Layout()->VisibleRowCount;
    desktop.DoubleClick(Site(), {50, Table->Layout()->RowsArea.Bottom - 2});
    EXPECT_EQ(Row(), low);
}

TEST_F(GridKeysTest, FindRecordsByTheirBeginning) {
    Table->OptionsBehavior()->SetIncSearch(true);
    desktop.Type("player 2");
    EXPECT_EQ(Row(), 2);
    desktop.Key(VK_DOWN, ssCtrl);
    EXPECT_EQ(Row(), 20);
    desktop.Key(VK_UP, ssCtrl);
    EXPECT_EQ(Row(), 2);
    desktop.Type("7");
    EXPECT_EQ(Row(), 27);
    desktop.Key(VK_BACK);
    EXPECT_EQ(Data().Search().TypedText(), "player 2");
    desktop.Key(VK_RIGHT);
    EXPECT_FALSE(Data().Search().IsActiveSearch());
    desktop.Key(VK_LEFT);
    desktop.Type("player 27");
    desktop.Key(VK_ESCAPE);
    EXPECT_FALSE(Data().Search().IsActiveSearch());
    EXPECT_FALSE(Table->Controller().Editing().Edit());

    // Also from a record that was just edited
    desktop.Key(VK_F2);
    desktop.Type("Zoe");
    desktop.Key(VK_RETURN);
    EXPECT_TRUE(Data().Editing().InEditState());
    desktop.Type("player 5");
    EXPECT_EQ(Row(), 5);
    EXPECT_EQ(Text(27, Name), "Zoe");
    desktop.Key(VK_ESCAPE);

    // Characters of two units are typed and taken back whole
    const QString ace = QStringLiteral("\U0001F0A1"), king = QStringLiteral("\U0001F0AE");
    Data().ChangeValueAt(9, Name->Index(), ace + ace);
    EXPECT_EQ(desktop.Beeps, 0);
    desktop.Type(king);
    EXPECT_EQ(desktop.Beeps, 1);
    EXPECT_EQ(Data().Search().TypedText(), "");
    desktop.Type(ace + ace + king);
    EXPECT_EQ(Row(), 9);
    desktop.Key(VK_BACK);
    EXPECT_EQ(Data().Search().TypedText(), ace);
}

TEST_F(GridKeysTest, ReachTheRowForANewRecord) {
    Table->OptionsView()->SetNewItemRow(true);
    desktop.Process();
    const auto inNewRow = [&] { return Table->Controller().FocusedRecord().BelongsToNewItemRow(); };
    for (const auto& [in, out] : {std::pair(VK_UP, VK_DOWN), {VK_PRIOR, VK_NEXT}}) {
        Go(0, Name);
        desktop.Key(in);
        EXPECT_TRUE(inNewRow());
        desktop.Key(in);
        EXPECT_TRUE(inNewRow());
        Table->Controller().StoreTopRecordIndex(20);
        desktop.Key(out);
        EXPECT_EQ(Row(), 20);
    }
    Go(0, Name);
    desktop.Key(VK_UP);
    desktop.Type("Zoe");
    desktop.Key(VK_RETURN);
    EXPECT_TRUE(inNewRow());
    EXPECT_EQ(Data().RowTotal(), 50);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Data().RowTotal(), 51);
    EXPECT_EQ(Text(50, Name), "Zoe");
    Go(0, Name);
    desktop.Key(VK_UP);
    desktop.Type("Zora");
    desktop.Key(VK_RETURN);
    desktop.Key(VK_END, ssCtrl);
    EXPECT_EQ(Text(Row(), Name), "Zora");

    Table->OptionsData()->Appending = true;
    desktop.Key(VK_DOWN); // new records begin in their own row only
    EXPECT_FALSE(inNewRow());
}

TEST_F(GridKeysTest, EnterOneNewRecordAfterAnother) {
    Table->OptionsView()->SetNewItemRow(true);
    Table->OptionsBehavior()->FocusCellOnTab = true;
    Table->OptionsBehavior()->FocusCellOnCycle = true;
    desktop.Key(VK_UP);
    for (const char* name : {"Zoe", "Zora"}) {
        desktop.Type(name);
        for (int i = 0; i < 3; ++i)
            desktop.Key(VK_TAB);
        EXPECT_TRUE(Data().Editing().NewRowIsFocused());
        EXPECT_EQ(Item(), "Name");
        EXPECT_EQ(Text(Data().RowTotal() - 1, Name), name);
    }
    EXPECT_EQ(Data().RowTotal(), 52);
}

TEST_F(GridKeysTest, OpenAndCloseGroups) {
    Number->SetGroupIndex(0);
    Data().Groups().ExpandAll(false);
    desktop.Process();
    Table->Controller().MoveFocusToRow(0);
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(Data().RowTotal(), 51);
    desktop.Key(VK_LEFT);
    EXPECT_EQ(Data().RowTotal(), 50);
    desktop.Key(VK_ADD);
    EXPECT_EQ(Data().RowTotal(), 51);
    desktop.Key(VK_SUBTRACT);
    EXPECT_EQ(Data().RowTotal(), 50);
    const TRect row = Table->Layout()->PlaceOfRow(2)->Content;
    desktop.DoubleClick(Site(), {row.Left + 60, row.Top + 5});
    EXPECT_EQ(Data().RowTotal(), 51);
    const TRect button = Table->Layout()->PlaceOfRow(2)->ExpandButton;
    desktop.Click(Site(), button.TopLeft() + TPoint{2, 2});
    EXPECT_EQ(Data().RowTotal(), 50);
}
