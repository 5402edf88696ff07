#pragma once

#include "../core/ControlFixture.h"
#include "DbTables.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrid.h"
#include "cxGridDBTableView.h"

#include "Database.h"

// Does something as soon as anybody begins to edit a record.
class TEditListener : public TDataLink {
public:
    TEditListener(TDataSource* source, std::function<void()> act) : Act_(std::move(act)) {
        SetDataSource(source);
    }
    void EditingChanged() override {
        if (DataSet()->IsEditing())
            Act_();
    }

private:
    std::function<void()> Act_;
};

// A form filled by a grid over a table of a database.
class GridDBTableTest : public ControlTest {
protected:
    GridDBTableTest() {
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        Base->Open(":memory:");
        Base->Execute("CREATE TABLE people (id INTEGER PRIMARY KEY, name VARCHAR(10), money CURRENCY);"
                      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200) "
                      "INSERT INTO people SELECT i, 'Player ' || i, i * 1.5 FROM n");
        Table->SetDatabase(Base.get());
        Table->TableName = "people";
        Source->SetDataSet(Table.get());
        MakeGrid();
    }
    void MakeGrid() { // in the form
        Grid = Add<TcxGrid>({0, 0, 400, 300});
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(Grid);
        View = New<TcxGridDBTableView>(Form.get());
        View->SetParentComponent(Grid);
        level->SetGridView(View);
        for (const char* field : {"id", "name", "money"})
            View->CreateColumn()->DataBinding()->SetFieldName(field);
    }
    ~GridDBTableTest() override {
        Form.reset();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }
    void Open() {
        View->DataController()->SetDataSource(Source.get());
        Table->SetActive(true);
        Form->Show();
        desktop.Process();
    }
    void OpenAtFirst(bool gridMode) {
        View->DataController()->DataModeController()->SetGridMode(gridMode);
        Open();
        Table->First();
        desktop.Process();
    }
    // To the table, which is closed.
    template <class T>
    T* AddField(const QString& name) {
        T* field = New<T>(Table.get());
        field->FieldName = name;
        field->SetDataSet(Table.get());
        return field;
    }
    TcxGridDBColumn* Column(int index) const { return static_cast<TcxGridDBColumn*>(View->Items()[index]); }
    TPoint Middle(int row, int column) const {
        const auto layout = View->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), layout->Items[column]);
        return {(cell.Left + cell.Right) / 2, (cell.Top + cell.Bottom) / 2};
    }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);
    TcxGrid* Grid;
    TcxGridDBTableView* View;
};
