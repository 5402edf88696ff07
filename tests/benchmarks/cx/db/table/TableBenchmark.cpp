#include "../../../platform/db/MillionRows.h"

#include "Application.h"
#include "ScriptDesktop.h"
#include "cxControlScrollBar.h"
#include "cxCore.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrid.h"
#include "cxGridDBTableView.h"
#include "cxGridSite.h"

#include <QAbstractTableModel>
#include <QApplication>
#include <QHeaderView>
#include <QScrollBar>
#include <QSortFilterProxyModel>
#include <QTableView>
#include <QWheelEvent>

#include <benchmark/benchmark.h>
#include <sqlite3.h>

// What a user does with a million rows of a database: in our table, which loads those that are seen or all,
// and in that of Qt over a model that reads all.

namespace {

TMillionRows& Million() {
    static TMillionRows& rows = *new TMillionRows; // until the program ends
    return rows;
}

template <bool gridMode>
class TOurTable {
public:
    TOurTable() {
        Source_->SetDataSet(Million().Table.get());
        Million().Table->First();
        Form_->SetBorderStyle(Forms::bsNone);
        Form_->SetBounds(0, 0, 800, 600);
        auto* grid = New<TcxGrid>(Form_.get());
        grid->SetAlign(alClient);
        grid->SetParent(Form_.get());
        auto* level = New<TcxGridLevel>(Form_.get());
        level->SetParentComponent(grid);
        View_ = New<TcxGridDBTableView>(Form_.get());
        View_->SetParentComponent(grid);
        View_->OptionsView()->SetGroupByBox(false);
        level->SetGridView(View_);
        for (const char* field : {"id", "name", "points"})
            View_->CreateColumn()->DataBinding()->SetFieldName(field);
        View_->DataController()->DataModeController()->SetGridMode(gridMode);
        View_->DataController()->SetDataSource(Source_.get());
        Form_->Show();
        desktop.Process();
    }
    void Wheel(int delta) { desktop.Wheel(View_->Site()->Handle(), {200, 300}, delta); }
    void DragThumb() {
        TcxControlScrollBar* bar = View_->Site()->VScrollBar();
        desktop.Drag(bar->Handle(), {8, 22}, {8, bar->Height() / 2});
        View_->Controller().SetScrollPosition(0);
        desktop.Process();
    }
    void Unsort() {
        View_->DataController()->ClearSortOrders(false);
        desktop.Process();
    }
    void SortByClick() {
        const TRect header = View_->Layout()->Items[2].Header.Bounds;
        desktop.Click(View_->Site()->Handle(), header.TopLeft() + TPoint{20, 5});
    }
    void EditCell(int points) {
        desktop.Click(View_->Site()->Handle(), CellOfPoints(0));
        desktop.Key('A', ssCtrl);
        desktop.Type(QString::number(points));
        desktop.Key(VK_RETURN);
        desktop.Click(View_->Site()->Handle(), CellOfPoints(1)); // saves the record
    }

private:
    TPoint CellOfPoints(int row) const {
        const auto layout = View_->Layout();
        return layout->CellBounds(*layout->PlaceOfRow(row), layout->Items[2]).TopLeft() + TPoint{20, 5};
    }

    Owned<TDataSource> Source_ = NewOwned<TDataSource>(nullptr);
    Owned<TForm> Form_ = NewOwned<TForm>(nullptr);
    TcxGridDBTableView* View_ = nullptr;
};

class TRowsModel : public QAbstractTableModel {
public:
    TRowsModel() {
        const auto connection = Million().Base->Connection();
        sqlite3_stmt* rows = nullptr;
        sqlite3_prepare_v2(connection.get(), "SELECT id, name, points FROM t", -1, &rows, nullptr);
        while (sqlite3_step(rows) == SQLITE_ROW)
            Rows_.push_back({sqlite3_column_int(rows, 0),
                             QString::fromUtf8(reinterpret_cast<const char*>(sqlite3_column_text(rows, 1))),
                             sqlite3_column_int(rows, 2)});
        sqlite3_finalize(rows);
    }
    int rowCount(const QModelIndex& parent) const override {
        return parent.isValid() ? 0 : int(Rows_.size());
    }
    int columnCount(const QModelIndex&) const override { return 3; }
    QVariant data(const QModelIndex& cell, int role) const override {
        if (role != Qt::DisplayRole)
            return {};
        const TRow& row = Rows_[size_t(cell.row())];
        return cell.column() == 0 ? QVariant(row.Id) : cell.column() == 1 ? row.Name : QVariant(row.Points);
    }
    bool setData(const QModelIndex& cell, const QVariant& value, int) override {
        TRow& row = Rows_[size_t(cell.row())];
        row.Points = value.toInt();
        Million().Base->Execute(
            QString("UPDATE t SET points = %1 WHERE id = %2").arg(row.Points).arg(row.Id));
        emit dataChanged(cell, cell);
        return true;
    }

private:
    struct TRow {
        int Id;
        QString Name;
        int Points;
    };
    std::vector<TRow> Rows_;
};

class TQtTable {
public:
    TQtTable() {
        Proxy_.setSourceModel(&Model_);
        View_.setModel(&Proxy_);
        View_.verticalHeader()->hide();
        View_.resize(800, 600);
        View_.show();
        QApplication::processEvents();
    }
    void Wheel(int delta) {
        const QPointF at(200, 300);
        QWheelEvent event(at, View_.viewport()->mapToGlobal(at), {}, {0, delta}, Qt::NoButton, Qt::NoModifier,
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(View_.viewport(), &event);
        QApplication::processEvents();
    }
    void DragThumb() {
        for (const int part : {2, 0}) {
            View_.verticalScrollBar()->setSliderPosition(part ? View_.verticalScrollBar()->maximum() / part
                                                              : 0);
            QApplication::processEvents();
        }
    }
    void Unsort() { Proxy_.sort(-1); }
    void SortByClick() {
        View_.sortByColumn(2, Qt::AscendingOrder);
        QApplication::processEvents();
    }
    void EditCell(int points) {
        Model_.setData(Model_.index(0, 2), points, Qt::EditRole);
        QApplication::processEvents();
    }

private:
    TRowsModel Model_;
    QSortFilterProxyModel Proxy_;
    QTableView View_;
};

template <class TTable>
void Open(benchmark::State& state) {
    Million();
    for (auto _ : state)
        TTable();
}

template <class TTable>
void WheelNotch(benchmark::State& state) {
    TTable table;
    int notch = 0;
    for (auto _ : state)
        table.Wheel(notch++ % 200 < 100 ? -120 : 120);
}

template <class TTable>
void DragThumb(benchmark::State& state) {
    TTable table;
    for (auto _ : state)
        table.DragThumb();
}

template <class TTable>
void SortByClick(benchmark::State& state) {
    TTable table;
    for (auto _ : state) {
        table.SortByClick();
        state.PauseTiming();
        table.Unsort();
        state.ResumeTiming();
    }
}

template <class TTable>
void EditCell(benchmark::State& state) {
    TTable table;
    int points = 0;
    for (auto _ : state)
        table.EditCell(++points % 1000);
}

using TSeenRows = TOurTable<true>;
using TAllRows = TOurTable<false>;

BENCHMARK(Open<TSeenRows>)->Unit(benchmark::kMillisecond);
BENCHMARK(Open<TAllRows>)->Unit(benchmark::kMillisecond);
BENCHMARK(Open<TQtTable>)->Unit(benchmark::kMillisecond);
BENCHMARK(WheelNotch<TSeenRows>)->Unit(benchmark::kMillisecond);
BENCHMARK(WheelNotch<TQtTable>)->Unit(benchmark::kMillisecond);
BENCHMARK(DragThumb<TSeenRows>)->Unit(benchmark::kMillisecond);
BENCHMARK(DragThumb<TQtTable>)->Unit(benchmark::kMillisecond);
BENCHMARK(SortByClick<TAllRows>)->Unit(benchmark::kMillisecond);
BENCHMARK(SortByClick<TQtTable>)->Unit(benchmark::kMillisecond);
BENCHMARK(EditCell<TSeenRows>)->Unit(benchmark::kMillisecond);
BENCHMARK(EditCell<TAllRows>)->Unit(benchmark::kMillisecond);
BENCHMARK(EditCell<TQtTable>)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    SetDesktop(&desktop);
    SetClock(&desktop.Clock);
    InitVcl();
    {
        TcxCore core;
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        benchmark::Initialize(&argc, argv);
        benchmark::RunSpecifiedBenchmarks();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }
    DoneVcl();
    SetClock(nullptr);
    SetDesktop(nullptr);
}
