#include "QtTable.h"
#include "Table.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

// A million records: what is done to all of them. Each of Qt's stands behind ours.

namespace {

constexpr int RecordCount = 1'000'000;

TTable& Table() {
    static const Owned<TTable> table = MakeTable(RecordCount);
    table->ClearSortOrders(false);
    table->Filter()->SetActive(false);
    table->Filter()->ClearItems();
    return *table;
}

size_t UsedMemory() {
    const auto info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

// The memory of a sorted table.
template <class TMake>
void Load(benchmark::State& state, const TMake& make) {
    for (auto _ : state) {
        const size_t before = UsedMemory();
        const auto table = make();
        state.counters["bytes/record"] = double(UsedMemory() - before) / RecordCount;
    }
}
void LoadOurs(benchmark::State& state) {
    Load(state, [] {
        Owned<TTable> table = MakeTable(RecordCount);
        table->ChangeSortOrder(Number, soAscending);
        return table;
    });
}
BENCHMARK(LoadOurs)->Unit(benchmark::kMillisecond);
void LoadQts(benchmark::State& state) {
    Load(state, [] {
        auto proxy = std::make_unique<TProxy>(RecordCount);
        proxy->sort(Number);
        return proxy;
    });
}
BENCHMARK(LoadQts)->Unit(benchmark::kMillisecond);

void Sort(benchmark::State& state, std::vector<int> columns) {
    TTable& table = Table();
    bool descending = false;
    for (auto _ : state) {
        descending = !descending;
        TcxDataUpdate update(table);
        for (const int column : columns)
            table.ChangeSortOrder(column, descending ? soDescending : soAscending);
        update.Close();
    }
}
void QtSort(benchmark::State& state, TProxy&& proxy, int column) {
    bool descending = false;
    for (auto _ : state) {
        descending = !descending;
        proxy.sort(column, descending ? Qt::DescendingOrder : Qt::AscendingOrder);
    }
}
void QtSortByColumn(benchmark::State& state, int column) {
    QtSort(state, TProxy(RecordCount), column);
}
void QtSortByThreeColumns(benchmark::State& state) {
    QtSort(state, TThreeColumnsProxy(RecordCount), 0);
}
BENCHMARK_CAPTURE(Sort, ByNumber, {Number})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(QtSortByColumn, ByNumber, Number)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Sort, ByText, {Text})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(QtSortByColumn, ByText, Text)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Sort, ByThreeColumns, {Flag, Number, Text})->Unit(benchmark::kMillisecond);
BENCHMARK(QtSortByThreeColumns)->Unit(benchmark::kMillisecond);

void SortWithoutCase(benchmark::State& state) {
    TTable& table = Table();
    table.SetOptions(table.Options() | dcoCaseInsensitive);
    for (auto _ : state) {
        table.ChangeSortOrder(Text, soAscending);
        table.ChangeSortOrder(Text, soNone);
    }
    table.SetOptions(table.Options() & ~dcoCaseInsensitive);
}
BENCHMARK(SortWithoutCase)->Unit(benchmark::kMillisecond);
void QtSortWithoutCase(benchmark::State& state) {
    TProxy proxy(RecordCount);
    proxy.setSortCaseSensitivity(Qt::CaseInsensitive);
    for (auto _ : state) {
        proxy.sort(Text);
        proxy.sort(-1);
    }
}
BENCHMARK(QtSortWithoutCase)->Unit(benchmark::kMillisecond);

void Filter(benchmark::State& state) {
    TTable& table = Table();
    table.Filter()->CreateItemIn(nullptr, table.ItemObject(Text), focLike, "%ab%", "%ab%");
    table.Filter()->CreateItemIn(nullptr, table.ItemObject(Number), focGreater, 500, "500");
    for (auto _ : state) {
        table.Filter()->SetActive(true);
        state.PauseTiming();
        state.counters["rows"] = table.RowTotal();
        table.Filter()->SetActive(false);
        state.ResumeTiming();
    }
}
BENCHMARK(Filter)->Unit(benchmark::kMillisecond);
void QtFilter(benchmark::State& state) {
    TProxy proxy(RecordCount);
    for (auto _ : state) {
        proxy.SetFiltered(true);
        state.PauseTiming();
        state.counters["rows"] = proxy.rowCount();
        proxy.SetFiltered(false);
        state.ResumeTiming();
    }
}
BENCHMARK(QtFilter)->Unit(benchmark::kMillisecond);

void GroupByTwoColumns(benchmark::State& state) {
    TTable& table = Table();
    for (auto _ : state) {
        TcxDataUpdate update(table);
        table.Groups().MoveItemToLevel(Number, 0);
        table.Groups().MoveItemToLevel(Flag, 1);
        update.Close();
        state.PauseTiming();
        TcxDataUpdate end(table);
        table.Groups().MoveItemToLevel(Number, -1);
        table.Groups().MoveItemToLevel(Flag, -1);
        end.Close();
        state.ResumeTiming();
    }
}
BENCHMARK(GroupByTwoColumns)->Unit(benchmark::kMillisecond);

void SumCountAndAverage(benchmark::State& state) {
    TTable& table = Table();
    TcxDataFooterSummaryItems& items = *table.Summary()->FooterSummaryItems();
    for (const TcxSummaryKind kind : {skSum, skCount, skAverage})
        items.AddItem(table.ItemObject(Money), kind);
    for (auto _ : state)
        table.Summary()->Recalculate();
    items.Clear();
}
BENCHMARK(SumCountAndAverage)->Unit(benchmark::kMillisecond);

void LoadFilterValues(benchmark::State& state, int column) {
    TTable& table = Table();
    for (auto _ : state) {
        const auto list = table.Filter()->CreateValueList();
        list->Load(column);
        state.counters["values"] = list->ValueCount();
    }
}
// What a program would write to offer the values of a model.
void QtLoadFilterValues(benchmark::State& state, int column) {
    const TModel model(RecordCount);
    for (auto _ : state) {
        std::vector<QVariant> values;
        for (int row = 0; row < RecordCount; ++row)
            values.push_back(model.index(row, column).data());
        std::ranges::sort(values, [](const QVariant& a, const QVariant& b) {
            return QVariant::compare(a, b) == QPartialOrdering::Less;
        });
        const auto [first, last] = std::ranges::unique(values);
        values.erase(first, last);
        state.counters["values"] = double(values.size());
    }
}
BENCHMARK_CAPTURE(LoadFilterValues, OfNumbers, Number)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(QtLoadFilterValues, OfNumbers, Number)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadFilterValues, OfTexts, Text)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(QtLoadFilterValues, OfTexts, Text)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
