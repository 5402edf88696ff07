#include "Application.h"
#include "LinesControl.h"
#include "ScriptDesktop.h"
#include "cxCore.h"

#include <benchmark/benchmark.h>

// The wheel over 100,000 lines: each step scrolls by three and shows what has changed.
static void Scroll1000WheelSteps(benchmark::State& state) {
    InitVcl();
    {
        const TcxCore core;
        const auto form = NewOwned<TForm>(nullptr);
        form->SetBounds(0, 0, 1000, 800);
        auto* lines = New<TLinesControl>(form.get());
        lines->SetAlign(alClient);
        lines->SetParent(form.get());
        form->Show();
        int delta = -120;
        for (auto _ : state) {
            for (int i = 0; i < 1000; ++i)
                desktop.Wheel(lines->Handle(), {20, 20}, delta);
            delta = -delta;
        }
        if (lines->TopLine() != (delta < 0 ? 0 : 3000))
            state.SkipWithError("the lines are not where they were scrolled to");
    }
    DoneVcl();
}
BENCHMARK(Scroll1000WheelSteps)->Unit(benchmark::kMillisecond);
