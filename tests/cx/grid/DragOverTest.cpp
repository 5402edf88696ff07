#include "Edits.h"
#include "GridFixture.h"
#include "Handlers.h"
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
    TcxGridTableView* AddLevel(TComponent* parent, const QString& caption) { // answers its view
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetCaption(caption);
        level->SetParentComponent(parent);
        auto* view = New<TcxGridTableView>(Form.get());
        view->SetParentComponent(Grid);
        level->SetGridView(view);
        return view;
    }
    // Where the tab of the level lies in the window of the grid, or of the table if the level shows details
    TPoint TabOf(const TcxGridLevel* level) const {
        const bool isTop = level->Parent() == Grid->RootLevel();
        TPoint tab =
            isTop ? TPoint{5, 12} : Table->Layout()->PlaceOfRow(1)->Details.TopLeft() + TPoint{5, 10};
        while ((isTop ? Grid->HitTestAt(tab) : Table->HitTestAt(tab)).Level != level && tab.X < Grid->Width())
            ++tab.X;
        return tab;
    }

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
    Grid->SetDragOpening(false); // that is for its own tabs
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
    AddLevel(Table->Level(), "Evenings");
    const TcxGridTableView* hands = AddLevel(Table->Level(), "Hands");
    Data().Details().ExpandDetails(1, true);
    desktop.Process();
    const auto active = [&] { return Table->ViewData().RecordAt(1).Details().ActiveLevel()->Caption(); };
    DragTo(TabOf(hands->Level()));
    EXPECT_EQ(active(), "Evenings");
    desktop.Wait(600);
    EXPECT_EQ(active(), "Hands");
    Drop();
}

TEST_F(GridDragOverTest, OpensTopLevelsByTheirTabs) {
    Grid->SetHeight(280); // beside the source
    Grid->RootLevelOptions()->SetDetailTabsPosition(dtpTop);
    TcxGridLevel* second = AddLevel(Grid, "Second")->Level();
    desktop.Process();
    const TPoint tab = TabOf(second);
    const auto activeAfter = [&](const TDo& act) {
        Table->Level()->Activate(true);
        desktop.Press(Source->Handle(), {5, 5});
        desktop.MoveTo(Grid->Handle(), tab);
        act();
        desktop.Wait(600);
        TcxGridLevel* active = Grid->ActiveLevel();
        desktop.Release(Grid->Handle(), tab);
        return active;
    };
    EXPECT_EQ(activeAfter([] {}), second);
    EXPECT_EQ(activeAfter([] { desktop.Key(VK_ESCAPE); }), Table->Level());
    EXPECT_EQ(activeAfter([&] { desktop.MoveTo(Grid->Handle(), {350, 12}); }), Table->Level());
}

// The record being edited is saved, and a press on selected ones keeps them selected.
TEST_F(GridDragOverTest, TakesRecordsToOtherControls) {
    Table->SetDragMode(dmAutomatic);
    int drops = 0;
    Source->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool& accept) { accept = true; };
    Source->OnDragDrop = [&](auto...) { ++drops; };
    const auto drag = [&](int row) {
        const TPoint from = CellPoint(row, Name);
        desktop.Wait(1000); // else it would be a double click
        desktop.Then([=, this] { desktop.MoveTo(Site(), from + TPoint{0, 20}); });
        desktop.Press(Site(), from);
        desktop.MoveTo(Source->Handle(), {5, 5});
        const int pointer = desktop.Pointer;
        desktop.Release(Source->Handle(), {5, 5});
        return pointer;
    };
    Table->Site()->SetFocus();
    Table->Controller().MoveFocusToRow(1);
    desktop.Type("x");
    EXPECT_EQ(drag(3), GridDragCursor);
    EXPECT_EQ(Data().ValueAt(1, Name->Index()), TVariant("x"));
    Table->OptionsSelection()->SetMultiSelect(true);
    Data().Selection().SelectAllRows();
    EXPECT_EQ(drag(2), GridMultiDragCursor);
    EXPECT_EQ(Data().Selection().SelectedRowCount(), 50);
    EXPECT_EQ(drops, 2);
}

// The views that a record comes from go out of sight meanwhile.
TEST_F(GridDragOverTest, TakesRecordsToOtherTabs) {
    TcxGridTableView* other = AddLevel(Grid, "Other");
    other->OnDragOver = Table->OnDragOver;
    other->OnDragDrop = Table->OnDragDrop;
    TcxGridTableView* evenings = AddLevel(Table->Level(), "Evenings");
    evenings->CreateColumn();
    evenings->SetDragMode(dmAutomatic);
    TcxGridLevel* hands = AddLevel(Table->Level(), "Hands")->Level();
    Grid->RootLevelOptions()->SetDetailTabsPosition(dtpTop);
    Table->Level()->Options()->SetDetailTabsPosition(dtpTop);
    Table->OptionsBehavior()->DragScrolling = false;
    Data().Details().ExpandDetails(1, true);
    const TcxGridRecordDetails details = Table->ViewData().RecordAt(1).Details();
    auto* source = qobject_cast<TcxGridTableView*>(details.ActiveView());
    source->DataController()->ChangeStoredRecordCount(3);
    desktop.Process();
    const TPoint from = source->Layout()->PlaceOfRow(0)->Bounds.TopLeft() + TPoint{20, 5};
    desktop.Then([=] { desktop.MoveTo(source->Site()->Handle(), from + TPoint{0, 20}); });
    desktop.Press(source->Site()->Handle(), from);
    desktop.MoveTo(Site(), TabOf(hands));
    desktop.Wait(600);
    EXPECT_EQ(details.ActiveLevel(), hands);
    desktop.MoveTo(Grid->Handle(), TabOf(other->Level()));
    desktop.Wait(600);
    ASSERT_EQ(Grid->ActiveLevel(), other->Level());
    desktop.Release(other->Site()->Handle(), {50, 50});
    EXPECT_EQ(Drops, 1);
}
