#include "Application.h"
#include "ScriptDesktop.h"
#include "cxCore.h"
#include "cxPageControl.h"
#include "cxPageControls.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int FlatStyle = 5;

// A form that fills its page control.
class TPagesWindow {
public:
    TPagesWindow() {
        InitPageControls();
        Pages = New<TcxPageControl>(Form.get());
        Form->SetBounds(0, 0, 1000, 800);
        Pages->SetStyle(FlatStyle);
        Pages->SetAlign(alClient);
        Pages->SetParent(Form.get());
        Form->Show();
    }
    ~TPagesWindow() {
        Form.reset();
        DonePageControls();
    }

    void AddPages(int count) {
        for (int i = 0; i < count; ++i) {
            auto* page = New<TcxTabSheet>(Form.get());
            page->SetCaption("Page " + QString::number(i));
            page->SetPageControl(Pages);
        }
        desktop.Process();
    }

private:
    const TcxCore Core_;

public:
    Owned<TForm> Form = NewOwned<TForm>(nullptr);
    TcxPageControl* Pages = nullptr;
};

} // namespace

static void AddPages(benchmark::State& state) {
    InitVcl();
    for (auto _ : state) {
        TPagesWindow window;
        window.AddPages(int(state.range(0)));
    }
    DoneVcl();
}
BENCHMARK(AddPages)->Arg(20)->Arg(200)->Arg(2000)->Unit(benchmark::kMillisecond);

// Each change of size is laid out and painted.
static void ResizePages(benchmark::State& state) {
    InitVcl();
    {
        TPagesWindow window;
        window.Pages->SetMultiLine(state.range(1));
        window.AddPages(int(state.range(0)));
        int width = 1000;
        for (auto _ : state) {
            width = width == 1000 ? 990 : 1000;
            window.Form->SetWidth(width);
            desktop.Process();
        }
    }
    DoneVcl();
}
BENCHMARK(ResizePages)
    ->ArgNames({"pages", "rows"})
    ->ArgsProduct({{20, 2000}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

static void TurnPages(benchmark::State& state) {
    InitVcl();
    {
        TPagesWindow window;
        window.Pages->SetMultiLine(state.range(1));
        window.AddPages(int(state.range(0)));
        for (auto _ : state) {
            window.Pages->SelectNextPage(true);
            desktop.Process();
        }
    }
    DoneVcl();
}
BENCHMARK(TurnPages)
    ->ArgNames({"pages", "rows"})
    ->ArgsProduct({{20, 2000}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);
