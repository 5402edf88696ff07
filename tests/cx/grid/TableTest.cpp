#include "GridFixture.h"
#include "cxMRUEdit.h"

TEST_F(GridTest, ShowsScrollsSortsAndEditsManyRecords) {
    Fill(100000);
    Show();
    EXPECT_EQ(Table->Layout()->Rows.front().Record.RowIndex(), 0);

    desktop.Wheel(Site(), {50, 100}, -WheelNotch);
    EXPECT_EQ(Table->Layout()->TopRow, 3);

    desktop.Click(Site(), Table->Layout()->PlaceOf(Number)->Header.Bounds.TopLeft() + TPoint{20, 5});
    EXPECT_EQ(Data().ValueAt(Data().FillRowInfo(99999).RecordIndex, Number->Index()), TVariant(99999));

    desktop.Click(Site(), CellPoint(5, Name));
    desktop.Key(VK_END);
    desktop.Type("!");
    desktop.Key(VK_RETURN);
    const int record = Data().FillRowInfo(5).RecordIndex;
    EXPECT_EQ(VarToStr(Data().ValueAt(record, Name->Index())), QStringLiteral("Player %1!").arg(record));
}

// The edit in the cell is only lent to the column.
TEST_F(GridTest, RemembersWhatWasEnteredInAColumn) {
    Fill(5);
    Name->SetPropertiesClassName("TcxMRUEditProperties");
    auto& properties = *static_cast<TcxMRUEditProperties*>(Name->Properties());
    properties.ImmediateDropDown = false;
    Show();
    for (const int row : {0, 1}) {
        desktop.Click(Site(), CellPoint(row, Name));
        desktop.Key(VK_END);
        desktop.Type("!");
        desktop.Key(VK_RETURN);
    }
    desktop.Click(Site(), CellPoint(3, Number));
    EXPECT_EQ(properties.LookupItems()->ToStringList(), (QStringList{"Player 1!", "Player 0!"}));
}

TEST_F(GridTest, IsScrolledByAPulledFocus) {
    Fill(100);
    Table->OptionsBehavior()->PullFocusing = true;
    Show();
    desktop.Press(Site(), CellPoint(0, Name));
    desktop.MoveTo(Site(), {50, 500});
    desktop.Wait(300);
    desktop.Release(Site(), {50, 500});
    EXPECT_GT(Data().CurrentRowIndex(), 20);
}

TEST_F(GridTest, TellsTheWholeTextOfANarrowCellUntilItIsEdited) {
    Fill(5);
    Name->SetWidth(40);
    Table->OptionsBehavior()->CellHints = true;
    Show();
    const auto hint = [] {
        for (const HWND window : ChildWindows(NoWindow))
            if (IsWindowVisible(window) && WindowParams(window).MouseTransparent)
                return FindControl(window)->Text();
        return QString();
    };
    desktop.MoveTo(Site(), CellPoint(1, Name));
    EXPECT_EQ(hint(), "Player 1");
    desktop.MoveTo(Site(), CellPoint(2, Name));
    EXPECT_EQ(hint(), "Player 2");
    desktop.Activate(NoWindow); // another program's window may lie there
    desktop.Wait(20);
    EXPECT_EQ(hint(), "");
    desktop.MoveTo(Site(), CellPoint(1, Name));
    EXPECT_EQ(hint(), "");
    desktop.Activate(Form->Handle());
    desktop.MoveTo(Site(), CellPoint(2, Name));
    EXPECT_EQ(hint(), "Player 2");
    desktop.Click(Site(), CellPoint(2, Name));
    EXPECT_EQ(hint(), "");
    desktop.Key(VK_ESCAPE);

    Data().ChangeValueAt(1, Name->Index(), QString("Player ").repeated(99));
    Table->Preview()->SetColumn(Name);
    Table->Preview()->SetVisible(true);
    desktop.Process();
    desktop.MoveTo(Site(), Table->Layout()->PlaceOfRow(1)->Preview.TopLeft() + TPoint{40, 5});
    EXPECT_EQ(hint(), QString("Player ").repeated(99));
}
