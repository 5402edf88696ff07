#include "QtTable.h"
#include "Table.h"

#include <benchmark/benchmark.h>

// Small changes of a great sorted table. Their cost may not grow with the table.

namespace {

Owned<TTable> MakeSortedTable(int count) {
    Owned<TTable> table = MakeTable(count);
    table->ChangeSortOrder(Number, soAscending);
    return table;
}

std::unique_ptr<TProxy> MakeSortedProxy(int count) {
    auto proxy = std::make_unique<TProxy>(count);
    proxy->sort(Number);
    return proxy;
}

// One value in a million records

constexpr int RecordCount = 1'000'000;

TTable& Table() {
    static const Owned<TTable> table = MakeSortedTable(RecordCount);
    return *table;
}

// The numbers go from 0 to 999: some thousand records away, or from one end to the other.
enum { Stays, MovesALittle, MovesFar };
constexpr int Steps[] = {0, 1, 400};

void ChangeOneValue(benchmark::State& state) {
    TTable& table = Table();
    const int record = table.FillRowInfo(RecordCount / 2).RecordIndex;
    const int value = table.ValueAt(record, Number).ToInteger();
    int sign = 1;
    for (auto _ : state)
        table.ChangeValueAt(record, Number, value + (sign = -sign) * Steps[state.range(0)]);
    table.ChangeValueAt(record, Number, value);
}
void QtChangeOneValue(benchmark::State& state) {
    static const auto proxy = MakeSortedProxy(RecordCount);
    const int record = proxy->mapToSource(proxy->index(RecordCount / 2, 0)).row();
    const int value = proxy->Model().RecordAt(record).Number;
    int sign = 1;
    for (auto _ : state)
        proxy->Model().SetNumber(record, value + (sign = -sign) * Steps[state.range(0)]);
    proxy->Model().SetNumber(record, value);
}
BENCHMARK(ChangeOneValue)->ArgName("moves")->DenseRange(Stays, MovesFar)->Unit(benchmark::kMicrosecond);
BENCHMARK(QtChangeOneValue)->ArgName("moves")->DenseRange(Stays, MovesFar)->Unit(benchmark::kMicrosecond);

void ChangeValuesInOneBracket(benchmark::State& state) {
    TTable& table = Table();
    std::mt19937 random(1);
    for (auto _ : state) {
        TcxDataUpdate update(table);
        for (int i = 0; i < 1000; ++i)
            table.ChangeValueAt(int(random() % RecordCount), Number, int(random() % 1000));
        update.Close();
    }
}
BENCHMARK(ChangeValuesInOneBracket)->Unit(benchmark::kMillisecond);

void EditAndPost(benchmark::State& state) {
    TTable& table = Table();
    std::mt19937 random(1);
    for (auto _ : state) {
        table.MoveToRow(int(random() % RecordCount));
        table.Editing().PutEditValue(Number, int(random() % 1000), TcxEditedForm::Value);
        table.Editing().PostEditing();
    }
}
BENCHMARK(EditAndPost)->Unit(benchmark::kMicrosecond);

void FindRowOfRecord(benchmark::State& state) {
    const TTable& table = Table();
    std::mt19937 random(1);
    for (auto _ : state)
        benchmark::DoNotOptimize(table.RowOfRecord(int(random() % RecordCount), false));
}
void QtFindRowOfRecord(benchmark::State& state) {
    const auto proxy = MakeSortedProxy(RecordCount);
    std::mt19937 random(1);
    for (auto _ : state)
        benchmark::DoNotOptimize(
            proxy->mapFromSource(proxy->Model().index(int(random() % RecordCount), 0)).row());
}
BENCHMARK(FindRowOfRecord)->Unit(benchmark::kNanosecond);
BENCHMARK(QtFindRowOfRecord)->Unit(benchmark::kNanosecond);

// Many small changes, one by one

void ChangeTypesOfColumns(benchmark::State& state) {
    constexpr int ColumnsOfWideTable = 400, RecordsOfWideTable = 10'000;
    for (auto _ : state) {
        state.PauseTiming();
        TcxDataStorage storage;
        std::vector<TcxValueDef*> columns;
        const auto add = [&](const TcxValueType* type) {
            return storage.AddValueDef(type, nullptr, true, false);
        };
        for (int i = 0; i < ColumnsOfWideTable; ++i)
            columns.push_back(add(ValueType<TcxStringValueType>()));
        storage.ChangeRecordCount(RecordsOfWideTable);
        for (int record = 0; record < RecordsOfWideTable; ++record)
            storage.SetRecordValue(record, columns.front(), "x");
        state.ResumeTiming();
        for (TcxValueDef* column : columns) {
            storage.RemoveValueDef(column);
            add(ValueType<TcxFloatValueType>());
        }
    }
}
BENCHMARK(ChangeTypesOfColumns)->Unit(benchmark::kMillisecond);

constexpr int Many = 100'000;

void AppendOneByOne(benchmark::State& state) {
    const std::vector<TRecord> records = MakeRecords(Many);
    for (auto _ : state) {
        const Owned<TTable> table = MakeSortedTable(0);
        for (const TRecord& record : records)
            table->ChangeValueAt(table->AddNewRecord(), Number, record.Number);
    }
}
void QtAppendOneByOne(benchmark::State& state) {
    const std::vector<TRecord> records = MakeRecords(Many);
    for (auto _ : state) {
        const auto proxy = MakeSortedProxy(0);
        for (const TRecord& record : records)
            proxy->Model().Append(record);
    }
}
BENCHMARK(AppendOneByOne)->Unit(benchmark::kMillisecond);
BENCHMARK(QtAppendOneByOne)->Unit(benchmark::kMillisecond)->Iterations(1);

enum { FromTheFront, Anywhere };

void RemoveInOneBracket(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        const Owned<TTable> table = MakeSortedTable(Many);
        std::mt19937 random(1);
        state.ResumeTiming();
        TcxDataUpdate update(*table);
        while (const int count = table->StoredRecordCount())
            table->RemoveRecord(state.range(0) == Anywhere ? int(random() % unsigned(count)) : 0);
        update.Close();
    }
}
BENCHMARK(RemoveInOneBracket)->ArgName("anywhere")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void RemoveOneByOne(benchmark::State& state) {
    constexpr int Some = 10'000;
    for (auto _ : state) {
        state.PauseTiming();
        const Owned<TTable> table = MakeSortedTable(Many);
        state.ResumeTiming();
        for (int i = 0; i < Some; ++i)
            table->RemoveRecord(0);
    }
}
void QtRemoveOneByOne(benchmark::State& state) {
    constexpr int Some = 10'000;
    for (auto _ : state) {
        state.PauseTiming();
        const auto proxy = MakeSortedProxy(Many);
        state.ResumeTiming();
        for (int i = 0; i < Some; ++i)
            proxy->Model().RemoveFirst();
    }
}
BENCHMARK(RemoveOneByOne)->Unit(benchmark::kMillisecond);
BENCHMARK(QtRemoveOneByOne)->Unit(benchmark::kMillisecond)->Iterations(1);

void SelectUpwards(benchmark::State& state) {
    const Owned<TTable> table = MakeSortedTable(Many);
    for (auto _ : state) {
        for (int row = Many - 1; row >= 0; --row)
            table->Selection().ChangeRowSelection(row, true);
        table->Selection().ClearSelection();
    }
}
BENCHMARK(SelectUpwards)->Unit(benchmark::kMillisecond);

void SelectAndDelete(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        const Owned<TTable> table = MakeSortedTable(RecordCount);
        state.ResumeTiming();
        table->Selection().SelectRows(0, Many);
        table->Editing().DeleteSelectedRows();
    }
}
BENCHMARK(SelectAndDelete)->Unit(benchmark::kMillisecond);

void OpenGroupsOneByOne(benchmark::State& state) {
    constexpr int GroupCount = 50'000;
    const Owned<TTable> table = MakeTable(Many);
    TcxDataUpdate update(*table);
    for (int i = 0; i < Many; ++i)
        table->ChangeValueAt(i, Number, i % GroupCount);
    table->Groups().MoveItemToLevel(Number, 0);
    update.Close();
    for (auto _ : state) {
        for (int row = GroupCount - 1; row >= 0; --row)
            table->Groups().ExpandRow(row, true, false);
        state.PauseTiming();
        TcxDataUpdate close(*table);
        for (int row = 0; row < GroupCount; ++row)
            table->Groups().ExpandRow(row, false, false);
        close.Close();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenGroupsOneByOne)->Unit(benchmark::kMillisecond);

} // namespace
