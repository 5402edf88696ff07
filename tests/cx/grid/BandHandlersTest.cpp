#include "BandedFixture.h"
#include "Edits.h"
#include "Handlers.h"
#include "Screen.h"

// Handlers may do anything while the user and the program change bands.

TEST_F(BandedTest, WorksOnWhateverHandlersDoToItsBands) {
    QPointer<TcxGrid> grid;
    QPointer<TcxGridBandedTableView> table;
    QPointer<TcxGridBand> band, otherBand;
    QPointer<TcxGridBandedColumn> column;
    TEdit* other = nullptr;
    const auto styles = [&] { return table->Styles(); };
    const auto bandStyles = [&] { return band->Styles(); };
    const std::vector<THandledEvent> events = {
        EventOf(table, "OnBandPosChanged", &TcxGridBandedTableView::OnBandPosChanged),
        EventOf(table, "OnBandSizeChanged", &TcxGridBandedTableView::OnBandSizeChanged),
        EventOf(table, "OnColumnPosChanged", &TcxGridTableView::OnColumnPosChanged),
        EventOf(table, "OnColumnSizeChanged", &TcxGridTableView::OnColumnSizeChanged),
        EventOf(table, "OnFocusedItemChanged", &TcxGridTableView::OnFocusedItemChanged),
        EventOf(table, "OnCustomDrawBandHeader", &TcxGridBandedTableView::OnCustomDrawBandHeader),
        EventOf(styles, "OnGetContentStyle", &TcxGridTableViewStyles::OnGetContentStyle),
        EventOf(band, "OnHeaderClick", &TcxGridBand::OnHeaderClick),
        EventOf(styles, "OnGetBandHeaderStyle", &TcxGridBandedTableViewStyles::OnGetBandHeaderStyle),
        EventOf(bandStyles, "OnGetHeaderStyle", &TcxGridBandStyles::OnGetHeaderStyle),
    };
    const TDeeds more = {
        {"frees the table", [&] { Free(table); }},
        {"frees the band", [&] { Free(band); }},
        {"frees another band", [&] { Free(otherBand); }},
        {"frees all bands", [&] { table->Bands()->Clear(); }},
        {"frees the column", [&] { Free(column); }},
        {"hides the band", [&] { band->SetVisible(false); }},
        {"moves the band", [&] { band->SetIndex(2); }},
        {"moves the column", [&] { column->Position()->SetBandIndex(2); }},
        {"moves the column nowhere", [&] { column->Position()->SetBandIndex(-1); }},
        {"opens the window", [&] { table->SetCustomization(true); }},
    };
    TryHandlers(events, DeedsTo(grid, other, more), [&](TBadHandler& handler) {
        MakeForm();
        other = Add<TEdit>({0, 280, 50, 300});
        MakeGrid();
        MakeBandedTable();
        grid = Grid;
        Grid->SetBounds(0, 0, 400, 280);
        table = Bands;
        for (const char* caption : {"One", "Two", "Three"}) {
            AddTo(AddBand(caption), caption)->SetWidth(60);
            AddTo(Bands->Bands()->BandAt(Bands->Bands()->Count() - 1), "More")->SetWidth(60);
        }
        band = table->Bands()->BandAt(0);
        otherBand = table->Bands()->BandAt(1);
        column = band->Columns().front();
        otherBand->Columns().front()->Position()->SetLineCount(2);
        Data().ChangeStoredRecordCount(3);
        Show();
        column->ChangeFocusedState(true);
        handler.Bind();
        const auto drag = [&](auto place, TPoint by) {
            if (!table || !table->Site() || !table->Site()->HandleAllocated() || !table->Layout())
                return;
            if (const TPoint from = place(*table->Layout()); from.X > 0)
                Attempt([&] {
                    desktop.Drag(Site(), from, from + by);
                    desktop.Process();
                });
        };
        const auto bandAt = [&](int dx) {
            return [&, dx](const TcxGridLayout& layout) {
                const TcxGridBandPlace* place = layout.PlaceOfBand(band);
                return place ? TPoint{(dx ? place->Header.Right : place->Header.Left + 9) + dx,
                                      place->Header.Top + 5}
                             : TPoint();
            };
        };
        const auto columnAt = [&](bool edge) {
            return [&, edge](const TcxGridLayout& layout) {
                const TcxGridItemPlace* place = layout.PlaceOf(column);
                return place ? TPoint{place->Left + 20, place->Header.Bounds.Bottom - (edge ? 1 : 12)}
                             : TPoint();
            };
        };
        drag(bandAt(0), {200, 0});
        drag(bandAt(-1), {30, 0});
        drag(columnAt(true), {0, 40});
        drag(columnAt(false), {90, 0});
        if (band)
            Attempt([&] { band->SetVisible(!band->Visible()); });
        if (band)
            Attempt([&] { band->ApplyBestFit(); });
        desktop.Process();
        if (grid)
            Free(grid);
        other->SetFocus();
        EXPECT_TRUE(other->Focused());
        EXPECT_EQ(Screen().Cursor(), crDefault);
    });
}
