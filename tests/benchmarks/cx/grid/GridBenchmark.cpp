#include "OurTable.h"
#include "QtTableView.h"

#include <benchmark/benchmark.h>

// What a user does with a table of a million records, in ours and in that of Qt.

namespace {

constexpr int RecordCount = 1'000'000;

// Opened when the first benchmark needs it, and closed before the program ends.
template <class TTable>
std::unique_ptr<TTable>& OpenTable() {
    static std::unique_ptr<TTable> table;
    return table;
}

template <class TTable>
TTable& Table() {
    auto& table = OpenTable<TTable>();
    if (!table)
        table = std::make_unique<TTable>(RecordCount);
    return *table;
}

template <class TTable>
void Open(benchmark::State& state) {
    for (auto _ : state) {
        OpenTable<TTable>().reset();
        Table<TTable>();
    }
}

template <class TTable>
void Repaint(benchmark::State& state) {
    TTable& table = Table<TTable>();
    for (auto _ : state)
        table.Repaint();
}

template <class TTable>
void WheelNotch(benchmark::State& state) {
    TTable& table = Table<TTable>();
    int notch = 0;
    for (auto _ : state)
        table.Wheel(notch++ % 200 < 100 ? -120 : 120);
}

template <class TTable>
void DragThumbInHundredSteps(benchmark::State& state) {
    TTable& table = Table<TTable>();
    for (auto _ : state)
        table.DragThumb(100);
}

template <class TTable>
void SizeColumn(benchmark::State& state) {
    TTable& table = Table<TTable>();
    int width = 0;
    for (auto _ : state)
        table.SizeColumn(150 + ++width % 50);
}

template <class TTable>
void EditCell(benchmark::State& state) {
    TTable& table = Table<TTable>();
    QChar text = 'x';
    for (auto _ : state) {
        text = text == 'x' ? 'y' : 'x'; // else nothing would change
        table.EditCell(text);
    }
}

template <class TTable>
void SortByClick(benchmark::State& state) {
    TTable& table = Table<TTable>();
    for (auto _ : state)
        table.SortByClick(Number);
}

#define BENCHMARK_BOTH(name)                                                                                 \
    BENCHMARK(name<TOurTable>)->Unit(benchmark::kMillisecond);                                               \
    BENCHMARK(name<TQtTable>)->Unit(benchmark::kMillisecond)

BENCHMARK_BOTH(Open);
BENCHMARK_BOTH(Repaint);
BENCHMARK_BOTH(WheelNotch);
BENCHMARK_BOTH(DragThumbInHundredSteps);
BENCHMARK_BOTH(SizeColumn);
BENCHMARK_BOTH(EditCell);
BENCHMARK_BOTH(SortByClick);

} // namespace

int main(int argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    SetDesktop(&desktop);
    SetClock(&desktop.Clock);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    OpenTable<TOurTable>().reset();
    OpenTable<TQtTable>().reset();
    SetClock(nullptr);
    SetDesktop(nullptr);
}
