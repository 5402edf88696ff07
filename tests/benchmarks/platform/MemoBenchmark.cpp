#include "Application.h"
#include "Memos.h"

#include <benchmark/benchmark.h>

// With a width of 0 nothing wraps.
static void Add20000LinesToAMemo(benchmark::State& state) {
    InitVcl();
    {
        const auto form = NewOwned<TForm>(nullptr);
        auto* memo = New<TMemo>(form.get());
        memo->SetParent(form.get());
        memo->SetWordWrap(state.range(0) > 0);
        memo->SetWidth(state.range(0) > 0 ? int(state.range(0)) : 500);
        form->Show();
        const QStringList lines(20'000, QStringLiteral("a line of some words"));
        for (auto _ : state) {
            memo->Clear();
            memo->Lines()->AddStrings(lines);
            if (memo->Lines()->Count() < 20'000)
                state.SkipWithError("lines are missing");
        }
    }
    DoneVcl();
}
BENCHMARK(Add20000LinesToAMemo)->ArgName("wrapped")->Arg(0)->Arg(100)->Unit(benchmark::kMillisecond);
