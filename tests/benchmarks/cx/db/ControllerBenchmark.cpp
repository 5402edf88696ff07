#include "MillionRows.h"
#include "cxDBData.h"

#include <benchmark/benchmark.h>

namespace {

class TBoundTable : public TcxDBDataController {
public:
    QObject* ItemObject(int index) const override { return &Columns_[index]; }
    void Create(TComponent* owner) override {
        TcxDBDataController::Create(owner);
        for (int i = 0; i < 2; ++i) {
            AddItem(&Columns_[i]);
            ChangeItemFieldName(i, i ? "name" : "id");
        }
    }

private:
    mutable std::array<QObject, 2> Columns_;
};

enum TMode { Plain, Keys, Smart, Grid };

struct TShownRows : TMillionRows {
    explicit TShownRows(TMode mode) {
        Source->SetDataSet(Table.get());
        Shown->SetKeyFieldNames(mode == Keys || mode == Smart ? "id" : "");
        Shown->DataModeController()->SetSmartRefresh(mode == Smart);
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
    rows.Table->SetRecNo(Rows / 2);
    for (auto _ : state)
        rows.Table->Next();
}
BENCHMARK_CAPTURE(MoveOn, Plain, Plain)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(MoveOn, Keys, Keys)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(MoveOn, GridMode, Grid)->Unit(benchmark::kMicrosecond);

void EditAndPost(benchmark::State& state, TMode mode) {
    TShownRows rows(mode);
    for (auto _ : state) {
        rows.Shown->Editing().PutEditValue(1, "x", TcxEditedForm::Value);
        rows.Shown->Editing().PostEditing();
    }
}
BENCHMARK_CAPTURE(EditAndPost, ReadingAll, Plain)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(EditAndPost, SmartRefresh, Smart)->Unit(benchmark::kMillisecond);

} // namespace
