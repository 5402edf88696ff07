#include "Edits.h"
#include "GridFixture.h"
#include "cxGridRecordDetails.h"

namespace {

// Something from another control is dragged over a table.
class GridDragOverTest : public GridTest {
protected:
    GridDragOverTest() {
        Fill(50);
        Source = Add<TEdit>({0, 280, 100, 300});
        Source->SetDragMode(dmAutomatic);
        Table->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool& accept) { accept = true; };
        Table->OnDragDrop = [this](QObject*, QObject*, int, int) { ++Drops; };
        Show();
    }
    void DragTo(TPoint inSite) {
        if (!std::exchange(Dragging, true))
            desktop.Press(Source->Handle(), {5, 5});
        const TPoint place = Table->Site()->ClientToScreen(inSite);
        desktop.MoveTo(NoWindow, place - TPoint{1, 0});
        desktop.MoveTo(NoWindow, place);
        Place = place;
    }
    void Drop() {
        desktop.Release(NoWindow, Place);
        Dragging = false;
    }
    int Highlighted() const { return Table->Controller().DragHighlightedRecord().RowIndex(); }

    TEdit* Source;
    TPoint Place;
    bool Dragging = false;
    int Drops = 0;
};

} // namespace

TEST_F(GridDragOverTest, LightsUpRecordsAndScrolls) {
    DragTo(CellPoint(3, Name));
    EXPECT_EQ(Highlighted(), 3);
    EXPECT_EQ(Table->Controller().TopRecordIndex(), 0);
    DragTo(Table->Layout()->Rows.back().Bounds.TopLeft() + TPoint{200, 2});
    desktop.Wait(2000);
    EXPECT_EQ(Table->Controller().TopRecordIndex(), Table->Layout()->MaxTopRow);
    Drop();
    EXPECT_EQ(Drops, 1);
    EXPECT_FALSE(Table->Controller().DragHighlightedRecord());
}

TEST_F(GridDragOverTest, FocusesRecordsWhereThatIsWanted) {
    for (const auto& [focusing, over, dropped] :
         {std::tuple(dfNone, 0, 0), {dfDragOver, 3, 3}, {dfDragDrop, 0, 3}}) {
        Table->OptionsBehavior()->DragFocusing = focusing;
        Table->Controller().MoveFocusToRow(0);
        DragTo(CellPoint(3, Name));
        EXPECT_EQ(Data().CurrentRowIndex(), over);
        Drop();
        EXPECT_EQ(Data().CurrentRowIndex(), dropped);
    }
}

TEST_F(GridDragOverTest, OpensGroupsAfterAWhile) {
    Number->SetGroupIndex(0);
    desktop.Process();
    DragTo(Table->Layout()->PlaceOfRow(2)->ExpandButton.TopLeft() + TPoint{3, 3});
    EXPECT_EQ(Data().RowTotal(), 50);
    desktop.Wait(600);
    EXPECT_EQ(Data().RowTotal(), 51);
    Drop();
}

TEST_F(GridDragOverTest, OpensDetailsByTheirTabs) {
    Table->Level()->Options()->SetDetailTabsPosition(dtpTop);
    for (const char* caption : {"Evenings", "Hands"}) {
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetCaption(caption);
        level->SetParentComponent(Table->Level());
        auto* view = New<TcxGridTableView>(Form.get());
        view->SetParentComponent(Grid);
        level->SetGridView(view);
    }
    Data().Details().ExpandDetails(1, true);
    desktop.Process();
    const TRect details = Table->Layout()->PlaceOfRow(1)->Details;
    TPoint tab = details.TopLeft() + TPoint{5, 10};
    while (Table->HitTestAt(tab).Level != Table->Level()->VisibleChildren()[1])
        ASSERT_LT(++tab.X, details.Right);
    const auto active = [&] { return Table->ViewData().RecordAt(1).Details().ActiveLevel()->Caption(); };
    DragTo(tab);
    EXPECT_EQ(active(), "Evenings");
    desktop.Wait(600);
    EXPECT_EQ(active(), "Hands");
    Drop();
}
