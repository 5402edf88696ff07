#include "GridFixture.h"

#include "Edits.h"
#include "Handlers.h"
#include "cxGridBandedColumn.h"
#include "cxGridBandedTableView.h"

// Two top levels with tabs, the first with details
class GridHandlersTest : public GridTest {
protected:
    GridHandlersTest() {
        Other = Add<TEdit>({0, 310, 100, 330});
        Form->SetHeight(400);
        Free(Grid);
    }

    template <class T>
    T* MakePart(TComponent* parent) {
        T* part = New<T>(Form.get());
        part->SetParentComponent(parent);
        return part;
    }
    void Make() {
        Grid = Add<TcxGrid>({0, 0, 400, 300});
        Grid->RootLevelOptions()->SetDetailTabsPosition(dtpTop);
        Level = MakePart<TcxGridLevel>(Grid);
        Table = MakePart<TcxGridTableView>(Grid);
        Level->SetGridView(Table);
        SecondLevel = MakePart<TcxGridLevel>(Grid);
        Second = MakePart<TcxGridTableView>(Grid);
        SecondLevel->SetGridView(Second);
        DetailLevel = MakePart<TcxGridLevel>(Level);
        Pattern = MakePart<TcxGridBandedTableView>(Grid);
        Pattern->Bands()->Add();
        DetailLevel->SetGridView(Pattern);
        Pattern->CreateColumn()->Position()->SetBandIndex(0);
        Name = AddColumn("Name", ValueType<TcxStringValueType>());
        Number = AddColumn("Number", ValueType<TcxIntegerValueType>());
        Fill(5);
    }

    TDeeds Deeds() {
        return DeedsTo(Grid, Other,
                       {
                           {"frees the view", [&] { Free(Table); }},
                           {"frees the other view", [&] { Free(Second); }},
                           {"frees the pattern", [&] { Free(Pattern); }},
                           {"frees the level", [&] { Free(Level); }},
                           {"frees the other level", [&] { Free(SecondLevel); }},
                           {"hides the level", [&] { Level->SetVisible(false); }},
                           {"takes the view away", [&] { Level->SetGridView(nullptr); }},
                           {"turns to the other level", [&] { SecondLevel->Activate(true); }},
                           {"collapses the details", [&] { Data().Details().ExpandDetails(1, false); }},
                           {"deletes the records", [&] { Data().ChangeStoredRecordCount(0); }},
                           {"asks for the layout", [&] { Grid->RunPass(); }},
                           {"changes the look", [&] { Grid->LookAndFeel()->SetKind(lfFlat); }},
                       });
    }

    QPointer<TcxGridLevel> Level, SecondLevel, DetailLevel;
    QPointer<TcxGridTableView> Second;
    QPointer<TcxGridBandedTableView> Pattern; // whose copies focus a column only when they have their bands
    TEdit* Other;
};

TEST_F(GridHandlersTest, MayDoAnything) {
    QPointer<TcxGrid> grid;
    QPointer<TcxGridTableView> table;
    const auto styles = [&] { return grid->RootLevelStyles(); };
    const std::vector<THandledEvent> events = {
        EventOf(grid, "OnActiveTabChanged", &TcxGrid::OnActiveTabChanged),
        EventOf(grid, "OnFocusedViewChanged", &TcxGrid::OnFocusedViewChanged),
        EventOf(grid, "OnLayoutChanged", &TcxGrid::OnLayoutChanged),
        EventOf(styles, "OnGetTabStyle", &TcxGridLevelStyles::OnGetTabStyle),
        EventOf(DetailLevel, "OnGetGridView", &TcxGridLevel::OnGetGridView),
        EventOf(Pattern, "OnFocusedItemChanged", &TcxGridBandedTableView::OnFocusedItemChanged),
        EventOf(table, "OnKeyDown", &TcxGridTableView::OnKeyDown),
        EventOf(table, "OnKeyUp", &TcxGridTableView::OnKeyUp),
        EventOf(table, "OnMouseDown", &TcxGridTableView::OnMouseDown),
        EventOf(table, "OnMouseMove", &TcxGridTableView::OnMouseMove),
        EventOf(table, "OnMouseUp", &TcxGridTableView::OnMouseUp),
        EventOf(table, "OnDblClick", &TcxGridTableView::OnDblClick),
        EventOf(table, "OnMouseWheel", &TcxGridTableView::OnMouseWheel),
    };
    Form->Show();
    TryHandlers(events, Deeds(), [&](TBadHandler& handler) {
        Make();
        grid = Grid;
        table = Table;
        desktop.Process();
        handler.Bind();
        Attempt([&] { Data().Details().ExpandDetails(1, true); });
        Attempt([&] { table ? void(Data().Details().DetailController(1, 0)) : void(); });
        desktop.Process();
        const auto user = [&](const TDo& act) {
            if (table && table->Site() && table->Site()->Parent())
                act();
        };
        user([&] { desktop.Click(Site(), {350, 250}); });
        user([&] { desktop.DoubleClick(Site(), {350, 250}); });
        user([&] { desktop.Key(VK_DOWN); });
        user([&] { desktop.Wheel(Site(), {350, 250}, -WheelNotch); });
        if (grid)
            desktop.Click(grid->Handle(), {30, 12});
        for (int i = 0; grid && i < 2; ++i) {
            Attempt([&] { SecondLevel ? SecondLevel->Activate(i == 0) : void(); });
            desktop.Process();
        }
        if (grid)
            Free(grid);
        Other->SetFocus();
        EXPECT_TRUE(Other->Focused());
    });
}

TEST_F(GridHandlersTest, MayDoAnythingWhileRecordsAreDragged) {
    const std::vector<THandledEvent> events = {
        EventOf(Table, "OnStartDrag", &TcxGridTableView::OnStartDrag),
        EventOf(Table, "OnDragOver", &TcxGridTableView::OnDragOver),
        EventOf(Table, "OnDragDrop", &TcxGridTableView::OnDragDrop),
        EventOf(Table, "OnEndDrag", &TcxGridTableView::OnEndDrag),
    };
    Form->Show();
    TryHandlers(events, Deeds(), [&](TBadHandler& handler) {
        Make();
        Table->SetDragMode(dmAutomatic);
        Table->OnDragOver = [](QObject*, QObject*, int, int, TDragState, bool& accept) { accept = true; };
        desktop.Process();
        handler.Bind();
        const TPoint from = Table->Site()->ClientToScreen(CellPoint(1, Name));
        const TPoint to = Table->Site()->ClientToScreen(CellPoint(3, Name));
        desktop.Wait(1000); // else the press would be a second click
        desktop.Then([=] { desktop.MoveTo(NoWindow, to); });
        desktop.Press(NoWindow, from);
        desktop.MoveTo(NoWindow, to + TPoint{1, 0});
        desktop.Release(NoWindow, to);
        if (Grid)
            Free(Grid);
        Other->SetFocus();
        EXPECT_TRUE(Other->Focused());
    });
}

TEST_F(GridHandlersTest, FindAllViewsWholeWhenTheKeysLeaveOne) {
    Make();
    Form->Show();
    desktop.Process();
    Data().Details().ExpandDetails(1, true);
    desktop.Process();
    auto* detail = qobject_cast<TcxCustomGridView*>(Data().Details().DetailController(1, 0)->Owner());
    detail->Site()->SetFocus();
    int seen = 0;
    Grid->OnExit = [&](QObject*) {
        for (const TcxCustomGridView* view : Grid->Views())
            seen += view->DataController() && !view->ServesAsPattern();
    };
    Free(Table);
    EXPECT_EQ(seen, 3);
}
