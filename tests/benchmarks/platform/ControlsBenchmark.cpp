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

} // namespace

BENCHMARK(CreateAndLayOut10000Controls)->Unit(benchmark::kMillisecond);
BENCHMARK(Repaint1000Controls)->Unit(benchmark::kMillisecond);
