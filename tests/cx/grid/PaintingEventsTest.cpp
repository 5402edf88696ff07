#include "GridFixture.h"
#include "Handlers.h"
#include "Panels.h"

// Whatever a handler does while a table is measured or painted, the program goes on, and what is then seen is
// right.

namespace {

class GridPaintingEventsTest : public GridTest {
protected:
    // A table with all parts: two expanded groups, sums, previews and the row for a new record.
    void MakeRound() {
        MakeForm();
        Other = Add<TEdit>({0, 280, 50, 300});
        MakeGrid();
        Grid->SetBounds(0, 0, 400, 280);
        LastColumn = AddColumn("Last", ValueType<TcxStringValueType>());
        TcxGridColumn* text = AddColumn("Text", ValueType<TcxStringValueType>());
        for (TcxGridColumn* column : {Name, Number, LastColumn})
            column->SetWidth(90);
        Fill(6);
        for (int i = 0; i < 6; ++i)
            Data().ChangeValueAt(i, LastColumn->Index(), i % 2 ? "odd" : "even");
        Table->Preview()->SetColumn(text);
        Table->Preview()->SetVisible(true);
        TcxGridTableOptionsView& options = *Table->OptionsView();
        options.SetCellAutoHeight(true);
        options.SetFooter(true);
        options.SetGroupFooters(gfAlwaysVisible);
        options.SetIndicator(true);
        options.SetNewItemRow(true);
        AddSum(*Data().Summary()->FooterSummaryItems(), spFooter);
        AddSum(*Data().Summary()->DefaultGroupSummaryItems(), spFooter);
        LastColumn->SetGroupIndex(0);
        Table->ViewData().UnfoldAll();
        Show();
    }
    void AddSum(TcxDataSummaryItems& items, TcxSummaryPosition position) {
        auto* sum = static_cast<TcxDataSummaryItem*>(items.Add());
        sum->AttachToItem(Number);
        sum->SetKind(skSum);
        sum->SetPosition(position);
    }

    std::vector<THandledEvent> DrawEvents() {
        return {EventOf(Table, "OnCustomDrawCell", &TcxGridTableView::OnCustomDrawCell),
                EventOf(Table, "OnCustomDrawColumnHeader", &TcxGridTableView::OnCustomDrawColumnHeader),
                EventOf(Table, "OnCustomDrawFooterCell", &TcxGridTableView::OnCustomDrawFooterCell),
                EventOf(Table, "OnCustomDrawGroupCell", &TcxGridTableView::OnCustomDrawGroupCell),
                EventOf(Table, "OnCustomDrawIndicatorCell", &TcxGridTableView::OnCustomDrawIndicatorCell),
                EventOf(Table, "OnCustomDrawPartBackground", &TcxGridTableView::OnCustomDrawPartBackground),
                EventOf(Name, "column's OnCustomDrawCell", &TcxGridColumn::OnCustomDrawCell),
                EventOf(Name, "column's OnCustomDrawHeader", &TcxGridColumn::OnCustomDrawHeader),
                EventOf(Number, "column's OnCustomDrawFooterCell", &TcxGridColumn::OnCustomDrawFooterCell),
                EventOf(Name, "OnGetDisplayText", &TcxGridColumn::OnGetDisplayText)};
    }
    std::vector<THandledEvent> StyleEvents() {
        const auto view = [this] { return Table->Styles(); };
        const auto column = [this] { return Number->Styles(); };
        return {EventOf(view, "OnGetContentStyle", &TcxGridTableViewStyles::OnGetContentStyle),
                EventOf(view, "OnGetFooterStyle", &TcxGridTableViewStyles::OnGetFooterStyle),
                EventOf(view, "OnGetGroupStyle", &TcxGridTableViewStyles::OnGetGroupStyle),
                EventOf(view, "OnGetHeaderStyle", &TcxGridTableViewStyles::OnGetHeaderStyle),
                EventOf(view, "OnGetPreviewStyle", &TcxGridTableViewStyles::OnGetPreviewStyle),
                EventOf(column, "column's OnGetContentStyle", &TcxGridColumnStyles::OnGetContentStyle),
                EventOf(column, "column's OnGetFooterStyle", &TcxGridColumnStyles::OnGetFooterStyle),
                EventOf(column, "column's OnGetHeaderStyle", &TcxGridColumnStyles::OnGetHeaderStyle)};
    }

    TDeeds Deeds() {
        return DeedsTo(
            Grid, Other,
            {{"frees the table", [this] { Free(Table.data()); }},
             {"frees the column", [this] { Free(Number.data()); }},
             {"frees another column", [this] { Free(LastColumn.data()); }},
             {"deletes the last record", [this] { Data().RemoveRecord(Data().StoredRecordCount() - 1); }},
             {"deletes all records", [this] { Data().ChangeStoredRecordCount(0); }},
             {"sorts", [this] { Number->SetSortOrder(soDescending); }},
             {"ungroups", [this] { LastColumn->SetGroupIndex(-1); }},
             {"folds up", [this] { Table->ViewData().FoldUpAll(); }},
             {"hides a column", [this] { Number->SetVisible(false); }},
             {"sizes a column", [this] { Number->SetWidth(Number->Width() + 1); }},
             {"scrolls", [this] { Table->Controller().StoreTopRecordIndex(1); }},
             {"lays out", [this] { Table->EnsureLayout(); }},
             {"paints", [this] { Table->Site()->Update(); }}});
    }

    void Try(const std::vector<THandledEvent>& events) {
        TryHandlers(events, Deeds(), [this](TBadHandler& handler) {
            MakeRound();
            handler.Bind();
            Attempt([&] {
                Table->PostSizeChange();
                desktop.Process();
            });
            handler.Rest();
            if (!Table || !Table->Site() || !Table->Site()->HandleAllocated())
                return;
            desktop.Process();
            desktop.Process(); // what the first painting changed
            const QImage seen = desktop.Picture(Form->Handle());
            Table->PostSizeChange();
            desktop.Process();
            EXPECT_EQ(seen, desktop.Picture(Form->Handle()));
        });
    }

    TEdit* Other = nullptr;
    QPointer<TcxGridColumn> LastColumn;
};

} // namespace

TEST_F(GridPaintingEventsTest, OfDrawing) {
    Try(DrawEvents());
}

TEST_F(GridPaintingEventsTest, OfStyles) {
    Try(StyleEvents());
}

TEST_F(GridTest, PaintsOnWhenAHandlerFreesThePanelAroundIt) {
    auto* panel = Add<TPanel>({0, 0, 400, 300});
    panel->Font()->SetSize(20);
    Grid->SetParent(panel);
    Fill(3);
    Name->OnGetDisplayText = [&](auto&&...) {
        Grid->SetParent(Form.get());
        Free(std::exchange(panel, nullptr));
    };
    Show();
    EXPECT_FALSE(panel);
    ExpectRightPicture();
}
