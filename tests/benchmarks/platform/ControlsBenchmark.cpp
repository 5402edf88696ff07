#include "Application.h"
#include "MessageQueue.h"

#include <benchmark/benchmark.h>

namespace {

class TColumnForm : public TForm {
public:
    TColumnForm(int columns, int rows) : Columns_(columns), Rows_(rows) {}

    void Create(TComponent* owner) override {
        CreateNew(owner);
        SetBounds(0, 0, 1000, 1000);
        DisableAlign();
        for (int column = 0; column < Columns_; ++column) {
            auto* panel = AddTo(this, TRect::Bounds(column, 0, 960 / Columns_, 10), alLeft);
            panel->DisableAlign();
            for (int row = 1; row < Rows_; ++row)
                AddTo(panel, TRect::Bounds(0, row, 10, 900 / Rows_), alTop);
            panel->EnableAlign();
        }
        EnableAlign();
    }

private:
    TCustomControl* AddTo(TWinControl* parent, const TRect& bounds, TAlign align) {
        auto* control = ::New<TCustomControl>(this);
        control->SetBoundsRect(bounds);
        control->SetAlign(align);
        control->SetParent(parent);
        return control;
    }

    int Columns_;
    int Rows_;
};

Owned<TColumnForm> MakeForm(int columns, int rows) {
    Owned<TColumnForm> form(new TColumnForm(columns, rows));
    form->Create(nullptr);
    return form;
}

struct TProgram {
    TProgram() { InitVcl(); }
    ~TProgram() { DoneVcl(); }
};

void CreateAndLayOut10000Controls(benchmark::State& state) {
    const TProgram program;
    for (auto _ : state) {
        const auto form = MakeForm(100, 100);
        form->Show();
        const auto& last = static_cast<TWinControl&>(*form->Controls(99));
        if (last.Left() != 99 * last.Width() || last.Controls(98)->Top() != 98 * 9 || !last.HandleAllocated())
            state.SkipWithError("a control is not in its place");
    }
}

void InvalidateAll(TWinControl& control) {
    control.Invalidate();
    for (int i = 0; i < control.ControlCount(); ++i)
        InvalidateAll(static_cast<TWinControl&>(*control.Controls(i)));
}

void Repaint1000Controls(benchmark::State& state) {
    const TProgram program;
    const auto form = MakeForm(10, 100);
    form->Show();
    DispatchWaitingMessages();
    for (auto _ : state) {
        InvalidateAll(*form);
        form->Update();
    }
}

// To a shown form, one by one and as one batch.
void Add2000AlignedPanels(benchmark::State& state) {
    const TProgram program;
    for (auto _ : state) {
        const auto form = MakeForm(0, 0);
        form->Show();
        if (state.range(0))
            form->DisableAlign();
        for (int i = 0; i < 2000; ++i) {
            auto* panel = ::New<TCustomControl>(form.get());
            panel->SetBounds(0, 2 * i, 10, 2);
            panel->SetAlign(alTop);
            panel->SetParent(form.get());
        }
        if (state.range(0))
            form->EnableAlign();
    }
}

void Free10000Controls(benchmark::State& state) {
    const TProgram program;
    for (auto _ : state) {
        state.PauseTiming();
        auto form = MakeForm(0, 0);
        for (int i = 0; i < 10000; ++i) {
            auto* control = ::New<TCustomControl>(form.get());
            control->SetBounds(i % 100 * 10, i / 100 * 10, 10, 10);
            control->SetParent(form.get());
        }
        form->Show();
        state.ResumeTiming();
        form.reset();
    }
}

} // namespace

BENCHMARK(Add2000AlignedPanels)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(Free10000Controls)->Unit(benchmark::kMillisecond);
BENCHMARK(CreateAndLayOut10000Controls)->Unit(benchmark::kMillisecond);
BENCHMARK(Repaint1000Controls)->Unit(benchmark::kMillisecond);
