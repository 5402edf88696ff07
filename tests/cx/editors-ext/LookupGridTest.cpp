#include "../core/ControlFixture.h"
#include "Buttons.h"
#include "Dice.h"
#include "Handlers.h"
#include "cxEditRepositoryItems.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxLookupGrid.h"
#include "cxTextEdit.h"
#include "cxValueTypes.h"

namespace {

// Font 10 x 20: rows are 23 high with their line, headers 26.
class LookupGridTest : public ControlTest {
protected:
    LookupGridTest() {
        InitEditors();
        InitExtendedEditors();
    }
    ~LookupGridTest() override {
        Form.reset();
        DoneExtendedEditors();
        DoneEditors();
    }

    // Town, country and points
    void FillGrid(int rows = 6) {
        Grid = Add<TcxCustomLookupGrid>({10, 10, 210, 160});
        const char* captions[] = {"Town", "Land", "Points"};
        for (const char* caption : captions)
            Grid->Columns()->Add()->SetCaption(caption);
        for (int i = 0; i < 3; ++i)
            Grid->Columns()->Items(i)->SetValueTypeClass(i < 2 ? ValueType<TcxStringValueType>()
                                                               : ValueType<TcxIntegerValueType>());
        const char* towns[] = {"Rome", "Oslo", "Kyiv", "Bonn", "Lodz", "Rome"};
        const char* lands[] = {"Italy", "Norway", "Ukraine", "Germany", "Poland", "Georgia"};
        Data()->BeginUpdate();
        Data()->ChangeStoredRecordCount(rows);
        for (int i = 0; i < rows; ++i) {
            Data()->ChangeValueAt(i, 0, towns[i % 6]);
            Data()->ChangeValueAt(i, 1, lands[i % 6]);
            Data()->ChangeValueAt(i, 2, i * 10);
        }
        Data()->EndUpdate();
        Data()->FocusFirstRow();
    }
    TcxCustomDataController* Data() const { return Grid->DataController(); }
    QString Towns() const {
        QStringList towns;
        for (int row = 0; row < Grid->RowCount(); ++row)
            towns << VarToStr(Data()->ValueAt(Data()->FillRowInfo(row).RecordIndex, 0));
        return towns.join(' ');
    }

    QPointer<TcxCustomLookupGrid> Grid;
};

// Beside a layout that stacks row on row.
TEST(LookupGridLayout, AgreesWithStackedRows) {
    TDice any(5);
    for (int round = 0; round < 3000; ++round) {
        TcxLookupGridRoom room;
        room.Bounds = {3, 5, 103, 5 + any(120)};
        room.HeaderHeight = any(2) * 20;
        room.RowHeight = any(30) + 1;
        room.Lines = TcxGridLines(any(4));
        room.RowCount = any(12);
        room.TopRow = any(14) - 1;
        TcxAutoWidthObject columns;
        columns.NewItem(20, 64, false);
        const TcxLookupGridLayout layout(room, columns);

        const int line = room.Lines == glBoth || room.Lines == glHorizontal;
        const auto rowsThatFit = [&](int count) { // whole ones, and the room below them
            int rows = 0;
            int top = room.Bounds.Top + room.HeaderHeight;
            while (rows < count && top + room.RowHeight + line <= room.Bounds.Bottom) {
                top += room.RowHeight + line;
                ++rows;
            }
            return std::pair(rows, room.Bounds.Bottom - top);
        };
        int topRow = std::clamp(room.TopRow, 0, std::max(room.RowCount - 1, 0));
        while (topRow > 0 && rowsThatFit(room.RowCount - topRow + 1).first == room.RowCount - topRow + 1)
            --topRow;
        const auto [whole, rest] = rowsThatFit(room.RowCount - topRow);
        const int shown = std::min(std::max(whole, 1), room.RowCount - topRow);
        ASSERT_EQ(layout.TopRow(), topRow) << round;
        ASSERT_EQ(layout.VisibleRowCount(), shown) << round;
        const bool cutsOne = whole > 0 && rest > 0 && topRow + whole < room.RowCount;
        ASSERT_EQ(layout.LastRow(), topRow + shown - 1 + cutsOne) << round;
        for (int row = topRow; row <= layout.LastRow(); ++row)
            ASSERT_EQ(layout.HitTest(layout.RowRect(row).TopLeft()).Row,
                      room.Bounds.Contains(layout.RowRect(row).TopLeft()) ? row : -1)
                << round;
    }
}

// The columns fill the grid; fixed ones keep their width.
TEST_F(LookupGridTest, ColumnsShareTheWidth) {
    FillGrid();
    Grid->SetIsPopup(true);
    Grid->SetBounds(0, 0, 200, 400);
    const auto edges = [&] {
        QStringList result;
        for (int i = 0; i < 3; ++i)
            result << QString::number(Grid->Layout().HeaderRect(i).Right);
        return result.join(' ');
    };
    EXPECT_EQ(edges(), "67 133 200");
    Grid->Columns()->Items(0)->SetFixed(true);
    Grid->Columns()->Items(0)->SetWidth(30);
    EXPECT_EQ(edges(), "30 115 200");
    Grid->Columns()->Items(0)->SetMinWidth(50);
    EXPECT_EQ(Grid->Columns()->Items(0)->Width(), 50);
    for (int i = 1; i < 3; ++i)
        Grid->Columns()->Items(i)->SetFixed(true);
    EXPECT_EQ(edges(), "50 114 178");
    EXPECT_EQ(Grid->Layout().RestBeside(), (TRect{178, 0, 200, 400}));
}

TEST_F(LookupGridTest, LinesTakeRoomBesideAndBelowCells) {
    FillGrid(2);
    Grid->SetIsPopup(true);
    Grid->Options()->SetShowHeader(false);
    Grid->SetBounds(0, 0, 192, 100);
    const int height = Grid->Layout().RowContent(0).Height();
    struct TCase {
        TcxGridLines Lines;
        int First, Last, CellRight, LastRight; // heights with lines, right edges of cells
    };
    for (const TCase& test : {TCase{glBoth, 1, 1, 63, 191},
                              {glNone, 0, 0, 64, 192},
                              {glVertical, 0, 1, 63, 191},
                              {glHorizontal, 1, 1, 64, 191}}) {
        SCOPED_TRACE(test.Lines);
        Grid->Options()->SetGridLines(test.Lines);
        EXPECT_EQ(Grid->Layout().RowRect(0).Height(), height + test.First);
        EXPECT_EQ(Grid->Layout().RowRect(1).Height(), height + test.Last);
        EXPECT_EQ(Grid->Layout().CellRect(0, 0).Right, test.CellRight);
        EXPECT_EQ(Grid->Layout().CellRect(0, 2).Right, test.LastRight);
    }
    Grid->Options()->SetGridLines(glVertical);
    Grid->SetHeight(2 * height); // the last row ends with the grid
    EXPECT_EQ(Grid->Layout().RowRect(1).Height(), height);
}

TEST_F(LookupGridTest, LastRowTouchesTheBottom) {
    FillGrid(20);
    Grid->SetIsPopup(true);
    Grid->SetHeight(Grid->HeightForRows(5));
    Grid->SetTopRowIndex(100);
    EXPECT_EQ(Grid->TopRowIndex(), 15);
    EXPECT_TRUE(Grid->Layout().RestBelow().Empty());
    Grid->SetTopRowIndex(-3);
    EXPECT_EQ(Grid->TopRowIndex(), 0);
    EXPECT_EQ(Grid->AdjustHeight(Grid->HeightForRows(3) + 5), Grid->HeightForRows(3));
    EXPECT_EQ(Grid->AdjustHeight(10000), Grid->HeightForRows(20));
    EXPECT_EQ(Grid->AdjustHeight(0), Grid->HeightForRows(1));
    Grid->SetTopRowIndex(15);
    Data()->ChangeStoredRecordCount(7);
    EXPECT_EQ(Grid->TopRowIndex(), 2);
    Grid->Columns()->Clear();
    EXPECT_EQ(Grid->AdjustHeight(77), 77);
}

TEST_F(LookupGridTest, KeysMoveTheFocus) {
    FillGrid(20);
    Form->Show();
    Grid->SetFocus();
    Grid->SetHeight(2 * Grid->FrameThickness() + Grid->HeightForRows(5));
    struct TCase {
        int Key;
        int Row, Top;
    };
    for (const TCase& test : {TCase{VK_DOWN, 1, 0},
                              {VK_NEXT, 4, 0},
                              {VK_NEXT, 8, 4},
                              {VK_UP, 7, 4},
                              {VK_END, 19, 15},
                              {VK_DOWN, 19, 15},
                              {VK_PRIOR, 15, 15},
                              {VK_PRIOR, 11, 11},
                              {VK_HOME, 0, 0},
                              {VK_UP, 0, 0}}) {
        SCOPED_TRACE(test.Key);
        desktop.Key(test.Key);
        EXPECT_EQ(Grid->FocusedRowIndex(), test.Row);
        EXPECT_EQ(Grid->TopRowIndex(), test.Top);
    }
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(Grid->FocusedColumn(), nullptr);
    Grid->Options()->SetRowSelect(false);
    for (const auto& [key, column] : {std::pair(VK_RIGHT, 0), {VK_RIGHT, 1}, {VK_END, 2}, {VK_HOME, 0}}) {
        desktop.Key(key);
        EXPECT_EQ(Grid->FocusedColumnIndex(), column);
    }
    EXPECT_EQ(Grid->FocusedRowIndex(), 0);
}

// As every list does.
TEST_F(LookupGridTest, ALetterPressesNoButton) {
    FillGrid();
    auto* button = Add<TButton>({220, 10, 300, 40});
    button->SetCaption("&Delete");
    int deleted = 0;
    button->OnClick = [&](QObject*) { ++deleted; };
    Form->Show();
    Grid->SetFocus();
    desktop.Type("d");
    EXPECT_EQ(deleted, 0);
    desktop.Key('D', ssAlt);
    EXPECT_EQ(deleted, 1);
}

// Whether rows or columns are missing.
TEST_F(LookupGridTest, NothingFailsWithoutContent) {
    const auto useAll = [&] {
        for (const int key :
             {VK_DOWN, VK_UP, VK_NEXT, VK_PRIOR, VK_END, VK_HOME, VK_LEFT, VK_RIGHT, VK_RETURN})
            desktop.Key(key);
        desktop.Drag(Grid->Handle(), {20, 50}, {20, 500});
        desktop.Wheel(Grid->Handle(), {20, 50}, -120);
        Grid->SetTopRowIndex(3);
        EXPECT_EQ(Grid->TopRowIndex(), 0);
    };
    FillGrid(0);
    Form->Show();
    Grid->SetFocus();
    useAll();
    EXPECT_EQ(Grid->FocusedRowIndex(), -1);
    Grid->Columns()->Clear();
    Data()->ChangeStoredRecordCount(3);
    useAll();
}

TEST_F(LookupGridTest, HeadersSort) {
    FillGrid();
    Form->Show();
    Grid->Columns()->Items(2)->SetSorting(false);
    struct TCase {
        int X;
        TShiftState Shift;
        const char* Towns;
        std::array<TcxDataSortOrder, 3> Orders;
    };
    for (const TCase& test : {TCase{20, {}, "Bonn Kyiv Lodz Oslo Rome Rome", {soAscending}},
                              {20, {}, "Rome Rome Oslo Lodz Kyiv Bonn", {soDescending}},
                              {80, ssShift, "Rome Rome Oslo Lodz Kyiv Bonn", {soDescending, soAscending}},
                              {20, ssCtrl, "Rome Bonn Rome Oslo Lodz Kyiv", {soNone, soAscending}},
                              {160, {}, "Rome Bonn Rome Oslo Lodz Kyiv", {soNone, soAscending}},
                              {20, {}, "Bonn Kyiv Lodz Oslo Rome Rome", {soAscending}}}) {
        desktop.Click(Grid->Handle(), {test.X, 12}, mbLeft, test.Shift);
        EXPECT_EQ(Towns(), test.Towns);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(Grid->Columns()->Items(i)->SortOrder(), test.Orders[i]);
    }
    Grid->Options()->ColumnSorting = false;
    desktop.Click(Grid->Handle(), {20, 12});
    EXPECT_EQ(Towns(), "Bonn Kyiv Lodz Oslo Rome Rome");
}

TEST_F(LookupGridTest, MouseChoosesRows) {
    FillGrid(20);
    Form->Show();
    Grid->SetHeight(2 * Grid->FrameThickness() + Grid->HeightForRows(5));
    QStringList told;
    Grid->OnCloseUp = [&](TcxCustomLookupGrid*, bool accept) { told << (accept ? "chosen" : "left"); };
    const auto placeOf = [&](int row) { return Grid->Layout().CellRect(row, 0).TopLeft() + TPoint{3, 3}; };
    desktop.Click(Grid->Handle(), placeOf(2));
    EXPECT_EQ(Grid->FocusedRowIndex(), 2);
    desktop.Drag(Grid->Handle(), placeOf(2), placeOf(4));
    EXPECT_EQ(Grid->FocusedRowIndex(), 4);
    desktop.Press(Grid->Handle(), placeOf(4));
    desktop.MoveTo(Grid->Handle(), {30, 400});
    desktop.Wait(120);
    EXPECT_EQ(Grid->FocusedRowIndex(), 8);
    desktop.Wait(2000);
    EXPECT_EQ(Grid->FocusedRowIndex(), 19);
    desktop.Release(Grid->Handle(), {30, 400});
    EXPECT_EQ(told.join(' '), "chosen chosen left");
    desktop.Click(Grid->Handle(), placeOf(18), mbRight); // its menu is about this row
    EXPECT_EQ(told.size(), 3);
    desktop.MoveTo(Grid->Handle(), placeOf(16));
    EXPECT_EQ(Grid->FocusedRowIndex(), 18);
    Grid->SetIsPopup(true);
    desktop.MoveTo(Grid->Handle(), placeOf(17));
    EXPECT_EQ(Grid->FocusedRowIndex(), 17);
    Grid->SetTopRowIndex(0); // under a mouse that rests
    desktop.MoveTo(Grid->Handle(), ScreenToClient(Grid->Handle(), desktop.PointerPlace()));
    EXPECT_EQ(Grid->FocusedRowIndex(), 17);
}

TEST_F(LookupGridTest, TremblesChooseNoNeighbour) {
    FillGrid(20);
    Form->Show();
    Grid->SetHeight(2 * Grid->FrameThickness() + Grid->HeightForRows(5) + 10); // of the sixth row, too
    const auto chosenFrom = [&](TPoint press, TPoint way) {
        desktop.Wait(1000);
        desktop.Press(Grid->Handle(), press);
        desktop.MoveTo(Grid->Handle(), press + way);
        desktop.Wait(200);
        desktop.Release(Grid->Handle(), press + way);
        return Grid->FocusedRowIndex();
    };
    const auto top = [&](int row) { return Grid->Layout().RowRect(row).TopLeft() + TPoint{3, 0}; };
    EXPECT_EQ(chosenFrom(top(5) + TPoint{0, 2}, {1, 1}), 5);
    EXPECT_EQ(chosenFrom(top(3), {0, -2}), 3);
    EXPECT_EQ(chosenFrom(top(3), {0, -6}), 2);
    bool taken = false;
    Grid->OnCloseUp = [&](QObject*, bool accept) { taken = accept; };
    EXPECT_EQ(chosenFrom(top(0), {0, -2}), 0); // onto the header
    EXPECT_TRUE(taken);
    EXPECT_EQ(Grid->TopRowIndex(), 0);
}

TEST_F(LookupGridTest, ColumnsOutliveTheirEditors) {
    FillGrid();
    Form->Show();
    auto* item = New<TcxEditRepositoryCheckBoxItem>(nullptr);
    Grid->Columns()->Items(2)->SetRepositoryItem(item);
    desktop.Process();
    EXPECT_EQ(Grid->Columns()->Items(2)->Properties(), item->Properties());
    Free(item);
    EXPECT_EQ(Grid->Columns()->Items(2)->RepositoryItem(), nullptr);
    EXPECT_TRUE(qobject_cast<TcxTextEditProperties*>(Grid->Columns()->Items(2)->Properties()));
    desktop.Process();
    Grid->Columns()->Items(0)->SetIndex(2);
    EXPECT_EQ(VarToStr(Data()->ValueAt(0, 2)), "Rome");
    Grid->Columns()->Delete(0);
    EXPECT_EQ(VarToStr(Data()->ValueAt(0, 0)), "0");
}

TEST_F(LookupGridTest, TakesColumnsThatWereCollectedAside) {
    FillGrid();
    const auto aside = NewOwned<TcxLookupGridColumns>(ClassOf<TCollectionItem>::Of<TcxLookupGridColumn>());
    aside->Add()->SetCaption("City");
    aside->Add()->SetWidth(30);
    Grid->Columns()->Assign(aside.get());
    ASSERT_EQ(Grid->Columns()->Count(), 2);
    EXPECT_EQ(Grid->Columns()->Items(0)->Caption(), "City");
    EXPECT_EQ(Grid->Columns()->Items(1)->Width(), 30);
}

TEST_F(LookupGridTest, TakesOptionsThatWereSetAside) {
    FillGrid();
    const auto aside = NewOwned<TcxLookupGridOptions>(nullptr);
    aside->SetAnsiSort(true); // that is the data's
    EXPECT_FALSE(aside->AnsiSort());
    aside->SetGridLines(glNone);
    aside->SetRowSelect(true);
    Grid->Options()->Assign(aside.get());
    EXPECT_EQ(Grid->Options()->GridLines(), glNone);
    Grid->Options()->SetShowHeader(false);
    aside->Assign(Grid->Options());
    EXPECT_FALSE(aside->ShowHeader());
}

TEST_F(LookupGridTest, HandlersMayDoAnything) {
    TcxTextEdit* other = Add<TcxTextEdit>({10, 250, 130, 275});
    Form->Show();
    const auto data = [&] { return Data(); };
    const THandledEvent events[] = {
        EventOf(Grid, "OnCloseUp", &TcxCustomLookupGrid::OnCloseUp),
        EventOf(Grid, "OnDataChanged", &TcxCustomLookupGrid::OnDataChanged),
        EventOf(Grid, "OnFocusSwitched", &TcxControl::OnFocusSwitched),
        EventOf(data, "OnSortingChanged", &TcxCustomDataController::OnSortingChanged),
    };
    const TDeeds more = {
        {"clears the columns", [&] { Grid->Columns()->Clear(); }},
        {"clears the rows", [&] { Data()->ChangeStoredRecordCount(0); }},
    };
    TryHandlers({std::begin(events), std::end(events)}, DeedsTo(Grid, other, more),
                [&](TBadHandler& handler) {
                    other->SetFocus();
                    FillGrid(20);
                    handler.Bind();
                    desktop.Click(Form->Handle(), {30, 60});
                    desktop.Key(VK_DOWN);
                    desktop.Click(Form->Handle(), {30, 20});
                    Attempt([&] {
                        if (Grid && Data()->StoredRecordCount() > 0 && Grid->Columns()->Count() > 0)
                            Data()->ChangeValueAt(0, 0, "Ulm");
                    });
                    desktop.Key(VK_END);
                    desktop.Key(VK_RETURN);
                    other->SetEditValue("");
                    other->SetFocus();
                    desktop.Type("x");
                    EXPECT_EQ(other->Text(), "x");
                    Free(Grid);
                });
}

} // namespace
