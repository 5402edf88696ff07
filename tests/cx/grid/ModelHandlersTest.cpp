#include "Edits.h"
#include "GridFixture.h"
#include "Handlers.h"

// Handlers may do anything while a program works with the records and columns of a table.

TEST_F(GridTest, WorksOnWhateverHandlersDoToItsModel) {
    QPointer<TcxGrid> grid;
    QPointer<TcxGridTableView> table;
    QPointer<TcxGridColumn> name, number;
    auto* other = Add<TEdit>({0, 310, 100, 330});
    Form->SetHeight(400);
    Free(Grid);

    const auto data = [&] { return table->DataController(); };
    const auto filter = [&] { return table->DataController()->Filter(); };
    const std::vector<THandledEvent> events = {
        EventOf(table, "OnCanSelectRecord", &TcxGridTableView::OnCanSelectRecord),
        EventOf(table, "OnFocusedRecordChanged", &TcxGridTableView::OnFocusedRecordChanged),
        EventOf(table, "OnSelectionChanged", &TcxGridTableView::OnSelectionChanged),
        EventOf(name, "OnGetDisplayText", &TcxGridColumn::OnGetDisplayText),
        EventOf(name, "OnGetFilterDisplayText", &TcxGridColumn::OnGetFilterDisplayText),
        EventOf(name, "OnGetFilterValues", &TcxGridColumn::OnGetFilterValues),
        EventOf(data, "OnDataChanged", &TcxCustomDataController::OnDataChanged),
        EventOf(filter, "OnGetValueList", &TcxDataFilterCriteria::OnGetValueList),
    };
    const TDeeds more = {
        {"frees the table", [&] { Free(table); }},
        {"frees the column", [&] { Free(name); }},
        {"frees another column", [&] { Free(number); }},
        {"takes another kind of editor", [&] { name->SetPropertiesClassName("TcxSpinEditProperties"); }},
        {"groups", [&] { number->SetGroupIndex(0); }},
        {"sorts", [&] { name->SetSortOrder(soDescending); }},
        {"moves the column", [&] { name->MoveToIndex(1); }},
        {"hides all columns",
         [&] {
             name->SetVisible(false);
             number->SetVisible(false);
         }},
        {"shows a preview", [&] { table->Preview()->SetColumn(name); }},
        {"filters", [&] { table->DataController()->Filter()->SetActive(true); }},
        {"deletes the records", [&] { table->DataController()->ChangeStoredRecordCount(0); }},
        {"moves the focus", [&] { table->DataController()->MoveToRow(0); }},
        {"shows a row for a new record", [&] { table->OptionsView()->SetNewItemRow(true); }},
    };
    Form->Show();
    TryHandlers(events, DeedsTo(grid, other, more), [&](TBadHandler& handler) {
        grid = Grid = Add<TcxGrid>({0, 0, 400, 300});
        auto* level = New<TcxGridLevel>(grid.data());
        level->SetParentComponent(grid);
        table = Table = New<TcxGridTableView>(grid.data());
        table->SetParentComponent(grid);
        level->SetGridView(table);
        name = Name = AddColumn("Name", ValueType<TcxStringValueType>());
        number = Number = AddColumn("Number", ValueType<TcxIntegerValueType>());
        Fill(5);
        name->SetSortOrder(soAscending);
        table->OptionsSelection()->SetMultiSelect(true);
        desktop.Process();
        handler.Bind();

        const auto with = [&](const TDo& act) {
            Attempt([&] {
                if (table && name)
                    act();
            });
        };
        with([&] { name->SetPropertiesClassName("TcxMaskEditProperties"); });
        with([&] { table->DataController()->MoveToRow(3); });
        with([&] { table->ViewData().RecordAt(2).PutSelection(true); });
        with([&] { table->ViewData().RecordAt(1).DisplayTextFor(name->Index()); });
        with([&] { name->FitWidthToContent(); });
        with([&] {
            QStringList texts;
            const auto values = table->DataController()->Filter()->CreateValueList();
            name->DataBinding()->FillFilterValueStrings(texts, *values);
        });
        with([&] { name->DataBinding()->AddFilterCriterion(nullptr, focEqual, "Player 1", {}, true); });
        with([&] { name->SetGroupIndex(0); });
        with([&] { table->ViewData().UnfoldAll(true); });
        with([&] { table->ViewData().RecordAt(0).GroupText(); });
        desktop.Process();
        if (grid)
            Free(grid);
        other->SetFocus();
        EXPECT_TRUE(other->Focused());
    });
}

TEST_F(GridTest, CopiesWhatHandlersLeaveOfAView) {
    const struct {
        const char* Name;
        TDo Free;
        int Copied;
    } rows[] = {
        {"a column", [&] { Free(Number); }, 1},
        {"the view", [&] { Free(Table); }, 2}, // which goes when it has been copied
        {"the grid", [&] { Free(Grid); }, 2},
    };
    for (const auto& row : rows) {
        const auto copy = NewOwned<TcxGridTableView>(nullptr);
        copy->OnFocusedItemChanged = [&](auto...) {
            copy->OnFocusedItemChanged = nullptr;
            row.Free();
        };
        copy->Assign(Table);
        EXPECT_EQ(copy->Items().size(), row.Copied) << row.Name;
        Free(Grid);
        desktop.Process();
        MakeGrid();
    }
}
