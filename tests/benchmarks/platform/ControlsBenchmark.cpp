#include "Application.h"
#include "Buttons.h"
#include "Edits.h"
#include "Labels.h"
#include "MessageQueue.h"

#include <QApplication>
#include <QBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <benchmark/benchmark.h>

namespace {

// Buttons, labels and edits by turns, as in a dialog.
TControl* NewField(TComponent* owner, int number) {
    TControl* field = nullptr;
    switch (number % 3) {
    case 0:
        field = New<TButton>(owner);
        break;
    case 1:
        field = New<TLabel>(owner);
        static_cast<TLabel*>(field)->SetAutoSize(false);
        break;
    default:
        field = New<TEdit>(owner);
        static_cast<TEdit*>(field)->SetAutoSize(false);
        break;
    }
    field->SetText(QStringLiteral("Field"));
    return field;
}

QWidget* NewQtField(int number) {
    const QString text = QStringLiteral("Field");
    QWidget* field = number % 3 == 0   ? static_cast<QWidget*>(new QPushButton(text))
                     : number % 3 == 1 ? static_cast<QWidget*>(new QLabel(text))
                                       : new QLineEdit(text);
    field->setMinimumSize(1, 1);
    return field;
}

std::unique_ptr<QWidget> MakeQtForm(int columns, int rows) {
    auto form = std::make_unique<QWidget>();
    form->resize(1000, 1000);
    auto* across = new QHBoxLayout(form.get());
    across->setContentsMargins(0, 0, 0, 0);
    across->setSpacing(0);
    for (int column = 0; column < columns; ++column) {
        auto* down = new QVBoxLayout;
        down->setSpacing(0);
        for (int row = 1; row < rows; ++row)
            down->addWidget(NewQtField(row));
        across->addLayout(down);
    }
    return form;
}

class TColumnForm : public TForm {
public:
    TColumnForm(int columns, int rows) : Columns_(columns), Rows_(rows) {}

    void Create(TComponent* owner) override {
        CreateNew(owner);
        SetBounds(0, 0, 1000, 1000);
        DisableAlign();
        for (int column = 0; column < Columns_; ++column) {
            auto* panel = ::New<TCustomControl>(this);
            Place(panel, this, TRect::Bounds(column, 0, 960 / Columns_, 10), alLeft);
            panel->DisableAlign();
            for (int row = 1; row < Rows_; ++row)
                Place(NewField(this, row), panel, TRect::Bounds(0, row, 10, 900 / Rows_), alTop);
            panel->EnableAlign();
        }
        EnableAlign();
    }

private:
    static void Place(TControl* control, TWinControl* parent, const TRect& bounds, TAlign align) {
        control->SetBoundsRect(bounds);
        control->SetAlign(align);
        control->SetParent(parent);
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
        if (last.Left() != 99 * last.Width() || !last.HandleAllocated())
            state.SkipWithError("a control is not in its place");
    }
}

void QtCreateAndLayOut10000Controls(benchmark::State& state) {
    for (auto _ : state) {
        const auto form = MakeQtForm(100, 100);
        form->show();
        QApplication::processEvents();
    }
}

void InvalidateAll(TControl& control) {
    control.Invalidate();
    if (const auto* parent = qobject_cast<TWinControl*>(&control))
        for (int i = 0; i < parent->ControlCount(); ++i)
            InvalidateAll(*parent->Controls(i));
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

void QtRepaint1000Controls(benchmark::State& state) {
    const auto form = MakeQtForm(10, 100);
    form->show();
    QApplication::processEvents();
    for (auto _ : state) {
        for (QWidget* field : form->findChildren<QWidget*>())
            field->update();
        QApplication::processEvents();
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
BENCHMARK(QtCreateAndLayOut10000Controls)->Unit(benchmark::kMillisecond);
BENCHMARK(Repaint1000Controls)->Unit(benchmark::kMillisecond);
BENCHMARK(QtRepaint1000Controls)->Unit(benchmark::kMillisecond);
