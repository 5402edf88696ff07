#include "MillionRows.h"
#include "cxDBData.h"

#include <benchmark/benchmark.h>

namespace {

class TBoundTable : public TcxDBDataController {
public:
    QObject* ItemObject(int index) const override { return &Columns_[index]; }
    void Create(TComponent* owner) override {
        TcxDBDataController::Create(owner);
        int column = 0;
        for (const char* name : {"id", "name", "points"}) {
            AddItem(&Columns_[column]);
            ChangeItemFieldName(column++, name);
        }
    }

private:
    mutable std::array<QObject, 3> Columns_;
};

enum TMode { Plain, Keys, Smart, Ordered, Grid };

struct TShownRows : TMillionRows {
    explicit TShownRows(TMode mode) {
        if (mode == Ordered) {
            Base->Execute("CREATE INDEX by_name ON t (name)");
            Table->IndexFieldNames = "name";
            Table->Refresh();
        }
        Source->SetDataSet(Table.get());
        Shown->SetKeyFieldNames(mode == Plain || mode == Grid ? "" : "id");
        Shown->DataModeController()->SetSmartRefresh(mode == Smart || mode == Ordered);
        Shown->DataModeController()->SetGridMode(mode == Grid);
        Shown->SetDataSource(Source.get());
    }
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);
    Owned<TBoundTable> Shown = NewOwned<TBoundTable>(nullptr);
};

void Read(benchmark::State& state) {
    TShownRows rows(Plain);
    for (auto _ : state) {
        rows.Shown->SetDataSource(nullptr);
        rows.Shown->SetDataSource(rows.Source.get());
    }
}
BENCHMARK(Read)->Unit(benchmark::kMillisecond);

void MoveOn(benchmark::State& state, TMode mode) {
    TShownRows rows(mode);
    for (auto _ : state) {
        rows.Table->Next();
        if (rows.Table->Eof())
            rows.Table->First();
    }
}
BENCHMARK_CAPTURE(MoveOn, Plain, Plain)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(MoveOn, Keys, Keys)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(MoveOn, GridMode, Grid)->Unit(benchmark::kMicrosecond);

void EditAndPost(benchmark::State& state, TMode mode) {
    TShownRows rows(mode);
    int points = 0;
    for (auto _ : state) {
        rows.Shown->Editing().PutEditValue(2, ++points, TcxEditedForm::Value);
        rows.Shown->Editing().PostEditing();
    }
}
BENCHMARK_CAPTURE(EditAndPost, Plain, Plain)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(EditAndPost, SmartRefresh, Smart)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(EditAndPost, SmartRefreshInOrder, Ordered)->Unit(benchmark::kMillisecond);

void AddAndDelete(benchmark::State& state, TMode mode) {
    TShownRows rows(mode);
    for (auto _ : state) {
        rows.Shown->Editing().InsertNew();
        rows.Shown->Editing().PutEditValue(1, "x", TcxEditedForm::Value);
        rows.Shown->Editing().PostEditing();
        rows.Shown->Editing().DeleteFocusedRow();
    }
}
BENCHMARK_CAPTURE(AddAndDelete, Plain, Plain)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AddAndDelete, SmartRefresh, Smart)->Unit(benchmark::kMillisecond);

} // namespace
