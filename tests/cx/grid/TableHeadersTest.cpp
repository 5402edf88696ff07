#include "GridFixture.h"
#include "Handlers.h"
#include "Overlays.h"
#include "Screen.h"

namespace {

class GridHeadersTest : public GridTest {
protected:
    GridHeadersTest() {
        City = AddColumn("City", ValueType<TcxStringValueType>());
        for (TcxGridColumn* column : {Name.data(), Number.data(), City.data()})
            column->SetWidth(100);
        Fill(50);
        Table->OnColumnPosChanged = [this](TcxGridTableView*, TcxGridColumn* column) {
            Moved << column->Caption();
        };
        Show();
    }

    TPoint HeaderPoint(const TcxCustomGridTableItem* item) const {
        const TRect bounds = Table->Layout()->PlaceOf(item)->Header.Bounds;
        return {bounds.Left + 20, (bounds.Top + bounds.Bottom) / 2};
    }
    TPoint GroupPoint(int level) const {
        const TRect bounds = Table->Layout()->GroupHeaders.at(level).Bounds;
        return {bounds.Left + 10, (bounds.Top + bounds.Bottom) / 2};
    }
    TPoint InGroupByBox() const { return Table->Layout()->GroupByBox.TopLeft() + TPoint{300, 10}; }
    void Drag(TPoint from, TPoint to) {
        desktop.Drag(Site(), from, to);
        desktop.Process();
    }
    // As they are seen, then those that rows are grouped by
    QString Order() const {
        QStringList shown, grouped;
        for (const TcxCustomGridTableItem* item : Table->VisibleItems())
            shown << item->Caption();
        for (int level = 0; level < Data().Groups().LevelCount(); ++level)
            grouped << Table->Items()[Data().Groups().ItemIndexOfLevel(level)]->Caption();
        return shown.join(' ') + (grouped.empty() ? QString() : " / " + grouped.join(' '));
    }
    // Captions in the order in which they sort, those downwards with "-"
    QString Sorting() const {
        QStringList sorted(3);
        for (const TcxCustomGridTableItem* item : Table->Items())
            if (item->SortIndex() >= 0)
                sorted[item->SortIndex()] = (item->SortOrder() == soDescending ? "-" : "") + item->Caption();
        sorted.removeAll({});
        return sorted.join(' ');
    }

    QPointer<TcxGridColumn> City;
    QStringList Moved;
};

} // namespace

TEST_F(GridHeadersTest, SortByAClick) {
    const struct {
        const TcxGridColumn* Column;
        TShiftState Shift;
        const char* Sorting;
    } clicks[] = {{Name, {}, "Name"},
                  {Name, {}, "-Name"},
                  {Name, {}, "Name"},
                  {Number, {}, "Number"},
                  {Name, ssShift, "Number Name"},
                  {Number, ssCtrl, "Name"}};
    for (const auto& click : clicks) {
        desktop.Click(Site(), HeaderPoint(click.Column), mbLeft, click.Shift);
        EXPECT_EQ(Sorting(), click.Sorting);
    }
    Table->OptionsCustomize()->ItemSorting = false;
    desktop.Click(Site(), HeaderPoint(Number));
    EXPECT_EQ(Sorting(), "Name");
}

TEST_F(GridHeadersTest, AMovedPressSortsNothing) {
    Table->OptionsCustomize()->ItemMoving = false;
    const TPoint point = HeaderPoint(Name);
    desktop.Press(Site(), point);
    EXPECT_EQ(Table->Controller().StateOf(Table->HitTestAt(point)), TcxGridCellState::Pressed);
    desktop.Release(Site(), {point.X + 20, point.Y});
    EXPECT_EQ(Sorting(), "");
    EXPECT_EQ(Table->Controller().StateOf(Table->HitTestAt(point)), TcxGridCellState::Normal);
}

TEST_F(GridHeadersTest, CanBeDraggedToAnotherPlace) {
    const auto header = [&](const TcxGridColumn* column, int dx) {
        return HeaderPoint(column) + TPoint{dx, 0};
    };
    Drag(header(Name, 0), header(Number, 0)); // beside itself
    EXPECT_EQ(Order(), "Name Number City");
    EXPECT_TRUE(Moved.empty());
    Drag(header(Name, 0), header(Number, 50));
    EXPECT_EQ(Order(), "Number Name City");
    Drag(header(Name, 0), header(City, 70));
    EXPECT_EQ(Order(), "Number City Name");
    Drag(header(Name, 0), header(Number, 0));
    EXPECT_EQ(Order(), "Name Number City");
    EXPECT_EQ(Moved, QStringList({"Name", "Name", "Name"}));
    EXPECT_EQ(Sorting(), "");

    desktop.Press(Site(), header(Name, 0)); // Esc gives up
    desktop.MoveTo(Site(), header(City, 70));
    desktop.Key(VK_ESCAPE);
    desktop.Release(Site(), header(City, 70));
    EXPECT_EQ(Order(), "Name Number City");
}

TEST_F(GridHeadersTest, GroupTheRowsInTheBoxAbove) {
    Drag(HeaderPoint(Name), InGroupByBox());
    EXPECT_EQ(Order(), "Number City / Name");
    Drag(HeaderPoint(City), GroupPoint(0));
    EXPECT_EQ(Order(), "Number / City Name");
    Drag(GroupPoint(0), InGroupByBox());
    EXPECT_EQ(Order(), "Number / Name City");
    Drag(HeaderPoint(Number), InGroupByBox()); // the last one stays seen
    EXPECT_EQ(Order(), "Number / Name City Number");
    Drag(GroupPoint(2), HeaderPoint(Number) + TPoint{0, 100}); // elsewhere: no group any more
    EXPECT_EQ(Order(), "Number / Name City");
    Drag(GroupPoint(0), HeaderPoint(Number));
    EXPECT_EQ(Order(), "Name Number / City");
    desktop.Click(Site(), GroupPoint(0)); // sorts the groups
    EXPECT_EQ(City->SortOrder(), soDescending);
    Table->OptionsCustomize()->ItemGrouping = false;
    Drag(GroupPoint(0), HeaderPoint(Number) + TPoint{0, 100});
    EXPECT_EQ(Order(), "Name Number / City");
}

TEST_F(GridHeadersTest, ShowWhereTheyWouldLand) {
    const auto picture = [&] { return desktop.Picture(Form->Handle()); };
    const QRgb green = qRgb(0, 255, 0);
    const auto arrowAt = [&](int x) {
        const TRect header = Table->Layout()->Header;
        return picture().pixel(x + 1, header.Top - 5) == green &&
               picture().pixel(x + 1, header.Bottom + 4) == green;
    };
    const int city = Table->Layout()->PlaceOf(City)->Header.Bounds.Left;
    desktop.Press(Site(), HeaderPoint(Name));
    desktop.MoveTo(Site(), HeaderPoint(Number));
    EXPECT_FALSE(arrowAt(city));
    desktop.MoveTo(Site(), HeaderPoint(Number) + TPoint{50, 0});
    EXPECT_TRUE(arrowAt(city));
    EXPECT_EQ(Screen().Cursor(), crArrow);
    desktop.MoveTo(Site(), {200, 200});
    EXPECT_FALSE(arrowAt(city));
    EXPECT_EQ(Screen().Cursor(), GridNoDropCursor);
    Table->OptionsCustomize()->ColumnHiding = true;
    desktop.MoveTo(Site(), {201, 200});
    EXPECT_EQ(Screen().Cursor(), GridRemoveCursor);
    desktop.Release(Site(), {201, 200});
    EXPECT_EQ(Order(), "Number City");
    EXPECT_EQ(Screen().Cursor(), crDefault);
    desktop.Process();
    const QImage shown = picture();
    EXPECT_EQ(shown, ComposedPicture(Form->Handle()).scaled(shown.size()));
}

TEST_F(GridHeadersTest, TheirEdgesSizeColumns) {
    QStringList sized;
    Table->OnColumnSizeChanged = [&](TcxGridTableView*, TcxGridColumn* column) {
        sized << column->Caption();
    };
    const auto edge = [&](const TcxGridColumn* column) {
        const TRect bounds = Table->Layout()->PlaceOf(column)->Header.Bounds;
        return TPoint{bounds.Right - 1, bounds.Top + 5};
    };
    desktop.MoveTo(Site(), edge(Name));
    EXPECT_EQ(Table->Site()->Cursor(), GridHorzSizeCursor);
    Drag(edge(Name), edge(Name) + TPoint{30, 0});
    EXPECT_EQ(Name->Width(), 130);
    Drag(edge(Name), edge(Name) + TPoint{-200, 0});
    EXPECT_EQ(Name->Width(), Name->MinWidth());
    desktop.DoubleClick(Site(), edge(Name));
    desktop.Process();
    EXPECT_GT(Name->Width(), 90); // "Player 49"
    EXPECT_EQ(Sorting(), "");
    EXPECT_EQ(sized, QStringList({"Name", "Name", "Name"}));

    // Where all columns fill the view, those behind make room
    Table->OptionsView()->SetColumnAutoWidth(true);
    desktop.Process();
    const int width = Table->Layout()->Scrollable.Width();
    const int name = Table->Layout()->PlaceOf(Name)->HeaderWidth();
    Drag(edge(Number), edge(Number) + TPoint{1000, 0});
    EXPECT_EQ(Table->Layout()->PlaceOf(Name)->HeaderWidth(), name);
    EXPECT_EQ(Table->Layout()->PlaceOf(City)->HeaderWidth(), City->MinWidth());
    EXPECT_EQ(Table->Layout()->DataWidth, width);
}

TEST_F(GridHeadersTest, TheIndicatorSizesRows) {
    Table->OptionsView()->SetIndicator(true);
    Table->OptionsView()->SetNewItemRow(true);
    Table->OptionsCustomize()->DataRowSizing = true;
    desktop.Process();
    const int height = Table->Layout()->PlaceOfRow(1)->Bounds.Height();
    for (const int row : {1, -1}) { // -1: for a new record
        const auto edge = [&] {
            return TPoint{Table->Layout()->Indicator.Left + 5,
                          Table->Layout()->PlaceOfRow(row)->Bounds.Bottom - 1};
        };
        Drag(edge(), edge() + TPoint{0, 15});
        EXPECT_EQ(Table->Layout()->PlaceOfRow(2)->Bounds.Height(), height + 15);
        desktop.DoubleClick(Site(), edge());
        desktop.Process();
        EXPECT_EQ(Table->Layout()->PlaceOfRow(2)->Bounds.Height(), height);
    }
}

TEST_F(GridHeadersTest, EscGivesUpTheDragAndNotTheNewRecord) {
    Table->OptionsView()->SetIndicator(true);
    Table->OptionsCustomize()->DataRowSizing = true;
    desktop.Process();
    const TRect header = Table->Layout()->PlaceOf(Name)->Header.Bounds;
    const TPoint edge(header.Right - 1, header.Top + 5);
    const TPoint belowRow(Table->Layout()->Indicator.Left + 5,
                          Table->Layout()->PlaceOfRow(2)->Bounds.Bottom - 1);
    Table->Site()->SetFocus();
    desktop.Key(VK_INSERT);
    desktop.Type("Ann");
    for (const TPoint from : {HeaderPoint(Name), edge, belowRow})
        for (const int way : {0, 30}) { // 0: it may become a drag
            desktop.Press(Site(), from);
            desktop.MoveTo(Site(), from + TPoint{way, way});
            desktop.Key(VK_ESCAPE);
            EXPECT_EQ(Table->Site()->DragDropState(), ddpIdle);
            ASSERT_EQ(Data().StoredRecordCount(), 51);
            desktop.Release(Site(), {200, 250});
            desktop.Wait(1000); // no double click
        }
}

TEST_F(GridHeadersTest, HiddenColumnsLieSunkenInFlatLooksToo) {
    Grid->LookAndFeel()->SetKind(lfFlat);
    Table->SetCustomization(true);
    desktop.Process();
    const HWND list = WindowFromPoint(Table->Controller().CustomizationForm()->ClientToScreen({40, 100}));
    const auto colorAt = [&](int x) { return TColor(FromQColor(desktop.Pixel(list, {x, 5}))); };
    EXPECT_EQ(colorAt(-1), TColor(ColorToRGB(clBtnShadow)));
    EXPECT_EQ(colorAt(FindControl(list)->ClientWidth()), TColor(ColorToRGB(clBtnHighlight)));
}

TEST_F(GridHeadersTest, HiddenColumnsWaitInAWindow) {
    int events = 0;
    Table->OnCustomization = [&](QObject*) { ++events; };
    Number->SetVisible(false);
    Table->SetCustomization(true);
    desktop.Process();
    TForm* window = Table->Controller().CustomizationForm();
    ASSERT_TRUE(window);
    EXPECT_FALSE(window->Active());
    const TPoint inWindow = Table->Site()->ScreenToClient(window->ClientToScreen({20, 60}));
    EXPECT_EQ(Table->HitTestAt(inWindow).HitCode, ghtCustomizationForm);

    // Out of it, and into it
    Drag(HeaderPoint(City), inWindow);
    EXPECT_EQ(Order(), "Name");
    const TPoint first = window->ClientToScreen(TPoint{40, 50}); // "City"
    const TPoint target = Table->Site()->ClientToScreen(HeaderPoint(Name));
    for (const bool mayMove : {false, true}) {
        City->Options()->Moving = mayMove;
        desktop.Press(NoWindow, first);
        desktop.MoveTo(NoWindow, first + TPoint{0, -30});
        desktop.MoveTo(NoWindow, target);
        desktop.Release(NoWindow, target);
        EXPECT_EQ(Order(), mayMove ? "City Name" : "Name");
        EXPECT_EQ(GetCapture(), NoWindow);
    }
    for (TcxGridColumn* column : {Name, City})
        column->SetVisible(false);
    desktop.Process();
    desktop.Drag(NoWindow, first, target); // where the headers were
    EXPECT_EQ(Order(), "City");

    desktop.CloseWindow(window->Handle());
    EXPECT_FALSE(Table->Customization());
    Table->SetCustomization(true);
    Form->Hide();
    desktop.Wait(200);
    EXPECT_FALSE(Table->Customization());
    EXPECT_EQ(events, 4);
}

TEST_F(GridHeadersTest, TheWindowWithHiddenColumnsWaitsForTheTable) {
    const auto open = [this] { Table->SetCustomization(true); };
    for (const bool whenShown : {false, true}) {
        MakeForm();
        MakeGrid();
        if (whenShown)
            Form->OnShow = [=](QObject*) { open(); };
        else
            open();
        Show();
        TForm* window = Table->Controller().CustomizationForm();
        ASSERT_TRUE(window);
        desktop.Wait(200);
        EXPECT_TRUE(WindowShown(window->Handle()));
        const TRect site = GetWindowRect(Site());
        EXPECT_EQ(window->BoundsRect().Right, site.Right);
    }
}

TEST_F(GridHeadersTest, TheWindowWithHiddenColumnsMayLoseAnything) {
    enum TMoment { Before, WhileDragging, WhileClosing };
    QPointer<TForm> window;
    const TDeeds deeds = {
        {"frees the column", [&] { Free(Number); }},
        {"frees the window", [&] { Free(window); }},
        {"closes the window", [&] { Table->SetCustomization(false); }},
        {"frees the table", [&] { Free(Table); }},
        {"frees the grid", [&] { Free(Grid); }},
    };
    for (const TDeed& deed : deeds)
        for (const TMoment moment : {Before, WhileDragging, WhileClosing}) {
            SCOPED_TRACE(deed.Name + " " + std::to_string(moment));
            MakeForm();
            MakeGrid();
            Fill(5);
            Number->SetVisible(false);
            Show();
            Table->SetCustomization(true);
            window = Table->Controller().CustomizationForm();
            const HWND handle = window->Handle();
            const TPoint entry = window->ClientToScreen(TPoint{40, 50});
            const TPoint header = Table->Site()->ClientToScreen(HeaderPoint(Name));
            if (moment == Before)
                deed.Do();
            desktop.Press(NoWindow, entry);
            desktop.MoveTo(NoWindow, entry + TPoint{0, -30});
            if (moment == WhileDragging)
                deed.Do();
            desktop.MoveTo(NoWindow, header);
            desktop.Release(NoWindow, header);
            if (window && moment == WhileClosing)
                window->OnClose = [&](QObject*, TCloseAction&) { deed.Do(); };
            desktop.CloseWindow(handle);
            EXPECT_FALSE(WindowShown(handle));
            EXPECT_FALSE(Table && Table->Customization());
            EXPECT_EQ(GetCapture(), NoWindow);
        }
}

TEST_F(GridHeadersTest, AreSeenAboveTheCellThatHasTheFocusAtFirst) {
    MakeForm();
    MakeGrid();
    Fill(5);
    for (int i = 0; i < 4; ++i)
        AddColumn("More", ValueType<TcxStringValueType>());
    TcxCustomGridTableItem* last = Table->Items().back();
    Table->Controller().PutFocusedItem(last);
    Show();
    EXPECT_EQ(Table->Layout()->PlaceOf(last)->CellRight, Table->Layout()->Scrollable.Right);
}

// The first column that came has the focus, or if that was hidden the next one, wherever they stand.
TEST_F(GridHeadersTest, BeginAtTheLeftWhenNobodyHasChosenACell) {
    for (const bool hidesFirst : {false, true}) {
        MakeForm();
        MakeGrid();
        Fill(5);
        for (int i = 0; i < 4; ++i)
            AddColumn("More", ValueType<TcxStringValueType>());
        Name->SetVisible(!hidesFirst);
        TcxGridColumn* focused = hidesFirst ? Number : Name;
        focused->MoveToIndex(5);
        Show();
        EXPECT_TRUE(focused->Focused());
        EXPECT_EQ(Table->Layout()->LeftPos, 0);
    }
}

TEST_F(GridHeadersTest, DragsScrollAtTheSides) {
    City->SetWidth(400);
    desktop.Process();
    const TRect area = Table->Layout()->Scrollable;
    desktop.Press(Site(), HeaderPoint(Name));
    desktop.MoveTo(Site(), {area.Right - 5, area.Top - 5}); // in the group-by box
    desktop.Wait(1000);
    EXPECT_EQ(Table->Controller().LeftPos(), 0);
    desktop.MoveTo(Site(), {area.Right - 5, area.Top + 5});
    desktop.Wait(1000);
    EXPECT_EQ(Table->Controller().LeftPos(), Table->Layout()->MaxLeftPos());
    desktop.Release(Site(), {area.Right - 5, area.Top + 5});
    EXPECT_EQ(Order(), "Number City Name");
}

TEST_F(GridHeadersTest, TheFilterBoxHasButtons) {
    Name->DataBinding()->AddFilterCriterion(nullptr, focEqual, "Player 7", {}, false);
    Data().Filter()->SetActive(true);
    desktop.Process();
    EXPECT_EQ(Data().RowTotal(), 1);
    const auto click = [&](TRect TcxGridLayout::*button) {
        desktop.Click(Site(), ((*Table->Layout()).*button).TopLeft() + TPoint{3, 3});
    };
    click(&TcxGridLayout::FilterActivateButton);
    EXPECT_EQ(Data().RowTotal(), 50);
    click(&TcxGridLayout::FilterActivateButton);
    EXPECT_EQ(Data().RowTotal(), 1);
    // A press that is taken elsewhere does nothing, unless it comes back
    const TPoint close = Table->Layout()->FilterCloseButton.TopLeft() + TPoint{3, 3};
    desktop.Press(Site(), close);
    desktop.Release(Site(), {200, 100});
    EXPECT_EQ(Data().RowTotal(), 1);
    desktop.Press(Site(), close);
    desktop.MoveTo(Site(), {200, 600});
    desktop.Release(Site(), close);
    EXPECT_EQ(Data().RowTotal(), 50);
}
