#include "MillionRows.h"

#include <benchmark/benchmark.h>

namespace {

void Open(benchmark::State& state) {
    TMillionRows rows;
    for (auto _ : state) {
        rows.Table->SetActive(false);
        rows.Table->SetActive(true);
    }
}
BENCHMARK(Open)->Unit(benchmark::kMillisecond);

void ShowHundredRowsInTheMiddle(benchmark::State& state) {
    TMillionRows rows;
    int place = Rows / 2;
    for (auto _ : state) {
        rows.Table->SetRecNo(place = (place + 5000) % (Rows - 100) + 1);
        for (int row = 0; row < 100; ++row, rows.Table->Next())
            benchmark::DoNotOptimize(rows.Table->FieldByName("name")->DisplayText());
    }
}
BENCHMARK(ShowHundredRowsInTheMiddle)->Unit(benchmark::kMicrosecond);

void Locate(benchmark::State& state, const char* field, const TVariant& value) {
    TMillionRows rows;
    for (auto _ : state)
        benchmark::DoNotOptimize(rows.Table->Locate(field, value));
}
BENCHMARK_CAPTURE(Locate, ByKey, "id", Rows - 1)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Locate, WithoutIndex, "name", QString("Player 999999"))->Unit(benchmark::kMicrosecond);

// As a table with a lookup field does for each of its records.
void LookUpAnyRecord(benchmark::State& state) {
    TMillionRows rows;
    int id = 1;
    for (auto _ : state)
        benchmark::DoNotOptimize(rows.Table->Lookup("id", id = (id + 7919) % Rows + 1, "name"));
}
BENCHMARK(LookUpAnyRecord)->Unit(benchmark::kMicrosecond);

void Filter(benchmark::State& state) {
    TMillionRows rows;
    rows.Table->SetFilter("points < 10");
    for (auto _ : state) {
        rows.Table->SetFiltered(true);
        rows.Table->SetFiltered(false);
    }
}
BENCHMARK(Filter)->Unit(benchmark::kMillisecond);

void EditAndPost(benchmark::State& state) {
    TMillionRows rows;
    for (auto _ : state) {
        rows.Table->Edit();
        rows.Table->FieldByName("points")->SetValue(5);
        rows.Table->Post();
    }
}
BENCHMARK(EditAndPost)->Unit(benchmark::kMicrosecond);

// Where the rows are ordered by what is written.
void SaveElsewhere(benchmark::State& state, const std::function<void(TDataSet&)>& begin) {
    TMillionRows rows;
    rows.Table->IndexFieldNames = "name";
    rows.Table->Refresh();
    int place = 0;
    for (auto _ : state) {
        begin(*rows.Table);
        rows.Table->FieldByName("name")->SetValue(QString("Player %1").arg(place = (place + 7919) % Rows));
        rows.Table->Post();
    }
}
BENCHMARK_CAPTURE(SaveElsewhere, Edited, [](TDataSet& rows) { rows.Edit(); })->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SaveElsewhere, New, [](TDataSet& rows) { rows.Append(); })->Unit(benchmark::kMillisecond);

} // namespace
