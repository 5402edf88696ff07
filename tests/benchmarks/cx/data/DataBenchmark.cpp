#include "cxData.h"

#include <QSortFilterProxyModel>
#include <benchmark/benchmark.h>

#include <malloc.h>
#include <random>

// A million records in a data controller, and the same in a model of Qt with its proxy for sorting and
// filtering.

namespace {

constexpr int RecordCount = 1'000'000;
enum { Number, Text, Money, Day, Flag, ColumnCount };

struct TRecord {
    int Number;
    QString Text;
    qint64 Money;
    double Day;
    bool Flag;
};

const std::vector<TRecord>& Records() {
    static const std::vector<TRecord> records = [] {
        std::mt19937 random(1);
        std::vector<TRecord> result(RecordCount);
        for (TRecord& record : result) {
            QString text(6 + random() % 5, ' ');
            for (QChar& c : text)
                c = QChar('a' + int(random() % 26));
            record = {int(random() % 1000), text, qint64(random() % 10'000'000), 40000.0 + random() % 3000,
                      random() % 2 == 0};
        }
        return result;
    }();
    return records;
}

class TTable : public TcxDataController {
public:
    using TcxDataController::Create;
    void Create(TComponent* owner) override {
        TcxDataController::Create(owner);
        const TcxValueType* types[ColumnCount] = {
            ValueType<TcxIntegerValueType>(), ValueType<TcxStringValueType>(),
            ValueType<TcxCurrencyValueType>(), ValueType<TcxDateTimeValueType>(),
            ValueType<TcxBooleanValueType>()};
        for (int i = 0; i < ColumnCount; ++i) {
            AddItem(&Columns_[i]);
            SetItemValueType(i, types[i]);
        }
        Load();
    }

    void Load() {
        TcxDataUpdate update(*this);
        ChangeStoredRecordCount(RecordCount);
        for (int i = 0; i < RecordCount; ++i) {
            const TRecord& record = Records()[i];
            ChangeValueAt(i, Number, record.Number);
            ChangeValueAt(i, Text, record.Text);
            ChangeValueAt(i, Money, TVariant::Currency(record.Money));
            ChangeValueAt(i, Day, TVariant::Date(record.Day));
            ChangeValueAt(i, Flag, record.Flag);
        }
        update.Close();
    }

    QObject* ItemObject(int index) const override { return const_cast<QObject*>(&Columns_[index]); }

    void Filter500() {
        Filter()->CreateItemIn(nullptr, ItemObject(Text), focLike, "%ab%", "%ab%");
        Filter()->CreateItemIn(nullptr, ItemObject(Number), focGreater, 500, "500");
    }

private:
    QObject Columns_[ColumnCount];
};

TTable& Table() {
    static const Owned<TTable> table = NewOwned<TTable>(nullptr);
    table->ClearSortOrders(false);
    table->Filter()->SetActive(false);
    table->Filter()->ClearItems();
    return *table;
}

class TModel : public QAbstractTableModel {
public:
    int rowCount(const QModelIndex&) const override { return RecordCount; }
    int columnCount(const QModelIndex&) const override { return ColumnCount; }
    QVariant data(const QModelIndex& index, int role) const override {
        if (role != Qt::DisplayRole)
            return {};
        const TRecord& record = Records()[index.row()];
        const QVariant values[] = {record.Number, record.Text, record.Money, record.Day, record.Flag};
        return values[index.column()];
    }
};

class TProxy : public QSortFilterProxyModel {
public:
    TProxy() { setSourceModel(&Model_); }

    std::vector<int> SortColumns;
    bool Filters = false;

    using QSortFilterProxyModel::invalidateFilter;

protected:
    bool lessThan(const QModelIndex& left, const QModelIndex& right) const override {
        for (const int column : SortColumns) {
            const QModelIndex a = left.siblingAtColumn(column), b = right.siblingAtColumn(column);
            if (QSortFilterProxyModel::lessThan(a, b))
                return true;
            if (QSortFilterProxyModel::lessThan(b, a))
                return false;
        }
        return false;
    }
    bool filterAcceptsRow(int row, const QModelIndex& parent) const override {
        return !Filters || (Model_.index(row, Text, parent).data().toString().contains("ab") &&
                            Model_.index(row, Number, parent).data().toInt() > 500);
    }

private:
    TModel Model_;
};

// ---- Ours

void Load(benchmark::State& state) {
    Records();
    const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    for (auto _ : state) {
        const Owned<TTable> table = NewOwned<TTable>(nullptr);
        state.counters["bytes/record"] =
            double(mallinfo2().uordblks + mallinfo2().hblkhd - before) / RecordCount;
    }
}
BENCHMARK(Load)->Unit(benchmark::kMillisecond);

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
BENCHMARK_CAPTURE(Sort, ByNumber, {Number})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Sort, ByText, {Text})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Sort, ByThreeColumns, {Flag, Number, Text})->Unit(benchmark::kMillisecond);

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

void Filter(benchmark::State& state) {
    TTable& table = Table();
    table.Filter500();
    for (auto _ : state) {
        table.Filter()->SetActive(true);
        state.PauseTiming();
        state.counters["rows"] = table.RowTotal();
        table.Filter()->SetActive(false);
        state.ResumeTiming();
    }
}
BENCHMARK(Filter)->Unit(benchmark::kMillisecond);

void ChangeOneValue(benchmark::State& state) {
    TTable& table = Table();
    table.ChangeSortOrder(Number, soAscending);
    table.Filter500();
    table.Filter()->SetActive(true);
    const int record = table.FillRowInfo(table.RowTotal() / 2).RecordIndex;
    int value = 0;
    for (auto _ : state)
        table.ChangeValueAt(record, state.range(0) ? Number : Money, 600 + (value = (value + 50) % 100));
}
BENCHMARK(ChangeOneValue)->ArgName("moves")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void ChangeValuesInOneBracket(benchmark::State& state) {
    TTable& table = Table();
    table.ChangeSortOrder(Number, soAscending);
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
    table.ChangeSortOrder(Number, soAscending);
    std::mt19937 random(1);
    for (auto _ : state) {
        table.MoveToRow(int(random() % RecordCount));
        table.PutEditValue(Number, int(random() % 1000), 0);
        table.PostEditing();
    }
}
BENCHMARK(EditAndPost)->Unit(benchmark::kMicrosecond);

void MoveFocus(benchmark::State& state) {
    TTable& table = Table();
    table.ChangeSortOrder(Number, soAscending);
    std::mt19937 random(1);
    for (auto _ : state)
        table.MoveToRecord(int(random() % RecordCount));
}
BENCHMARK(MoveFocus)->Unit(benchmark::kMicrosecond);

void SelectAndDelete(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        const Owned<TTable> table = NewOwned<TTable>(nullptr);
        table->SetMultiSelect(true);
        state.ResumeTiming();
        table->SelectRows(0, 100'000);
        table->DeleteSelectedRows();
    }
}
BENCHMARK(SelectAndDelete)->Unit(benchmark::kMillisecond);

// ---- Qt's

void QtSort(benchmark::State& state, std::vector<int> columns) {
    TProxy proxy;
    proxy.SortColumns = columns;
    bool descending = false;
    for (auto _ : state) {
        descending = !descending;
        proxy.sort(columns[0], descending ? Qt::DescendingOrder : Qt::AscendingOrder);
    }
}
BENCHMARK_CAPTURE(QtSort, ByNumber, {Number})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(QtSort, ByText, {Text})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(QtSort, ByThreeColumns, {Flag, Number, Text})->Unit(benchmark::kMillisecond);

void QtFilter(benchmark::State& state) {
    TProxy proxy;
    for (auto _ : state) {
        proxy.Filters = true;
        proxy.invalidateFilter();
        state.PauseTiming();
        state.counters["rows"] = proxy.rowCount();
        proxy.Filters = false;
        proxy.invalidateFilter();
        state.ResumeTiming();
    }
}
BENCHMARK(QtFilter)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
