#pragma once

#include "../core/ControlFixture.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrid.h"
#include "cxGridSite.h"
#include "cxGridTableView.h"
#include "cxGrids.h"

// A form filled by a grid with a table: rows of a text and a number.
class GridTest : public ControlTest {
protected:
    GridTest() {
        InitEditors();
        InitExtendedEditors();
        InitGrids();
        MakeGrid();
    }
    void MakeGrid() { // in the form
        Grid = Add<TcxGrid>({0, 0, 400, 300});
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(Grid);
        Table = New<TcxGridTableView>(Form.get());
        Table->SetParentComponent(Grid);
        level->SetGridView(Table);
        Name = AddColumn("Name", ValueType<TcxStringValueType>());
        Number = AddColumn("Number", ValueType<TcxIntegerValueType>());
    }
    ~GridTest() override {
        Form.reset();
        DoneGrids();
        DoneExtendedEditors();
        DoneEditors();
    }

    TcxGridColumn* AddColumn(const QString& caption, const TcxValueType* type) {
        TcxGridColumn* column = Table->CreateColumn();
        column->SetCaption(caption);
        column->SetWidth(150);
        Data().SetItemValueType(column->Index(), type);
        return column;
    }
    TcxCustomDataController& Data() const { return *Table->DataController(); }
    void Fill(int records) {
        TcxDataUpdate update(Data());
        Data().ChangeStoredRecordCount(records);
        for (int i = 0; i < records; ++i) {
            Data().ChangeValueAt(i, Name->Index(), QStringLiteral("Player %1").arg(i));
            Data().ChangeValueAt(i, Number->Index(), (i * 7919) % records);
        }
        update.Close();
    }
    void Show() {
        Form->Show();
        desktop.Process();
    }
    // What is seen is what would be painted anew.
    void ExpectRightPicture() {
        const QImage seen = desktop.Picture(Form->Handle());
        TcxGridSite& site = *Table->Site();
        site.DrawingCanvas().FillColor(Table->Layout()->Bounds, clFuchsia); // nothing may be left out
        site.Invalidate();
        desktop.Process();
        EXPECT_EQ(seen, desktop.Picture(Form->Handle()));
    }
    HWND Site() const { return Table->Site()->Handle(); }
    // The middle of a cell that is seen.
    TPoint CellPoint(int row, const TcxCustomGridTableItem* item) const {
        const auto layout = Table->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), *layout->PlaceOf(item));
        return {(cell.Left + cell.Right) / 2, (cell.Top + cell.Bottom) / 2};
    }

    QPointer<TcxGrid> Grid;
    QPointer<TcxGridTableView> Table;
    QPointer<TcxGridColumn> Name, Number;
};
