#include "Application.h"
#include "Memos.h"
#include "ScriptDesktop.h"

#include <QApplication>
#include <QPlainTextEdit>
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

// A character at the start of 10,000 lines.
static void TypeIntoAMemo(benchmark::State& state) {
    InitVcl();
    {
        const auto form = NewOwned<TForm>(nullptr);
        auto* memo = New<TMemo>(form.get());
        memo->SetParent(form.get());
        memo->SetWordWrap(false);
        memo->SetBounds(0, 0, 500, 300);
        memo->SetText(QStringLiteral("a line of some words\r\n").repeated(10'000));
        form->Show();
        memo->SetFocus();
        memo->SetSelStart(0);
        for (auto _ : state)
            desktop.Type("x");
    }
    DoneVcl();
}
BENCHMARK(TypeIntoAMemo)->Iterations(1000)->Unit(benchmark::kMicrosecond);

// At the end of a million characters.
static void TypeIntoALongLine(benchmark::State& state) {
    InitVcl();
    {
        const auto form = NewOwned<TForm>(nullptr);
        auto* edit = New<TEdit>(form.get());
        edit->SetParent(form.get());
        edit->SetText(QStringLiteral("some words ").repeated(100'000));
        form->Show();
        edit->SetFocus();
        edit->SetSelStart(int(edit->Text().size()));
        for (auto _ : state)
            desktop.Type("x");
    }
    DoneVcl();
}
BENCHMARK(TypeIntoALongLine)->Unit(benchmark::kMillisecond);

static void QtTypeIntoAMemo(benchmark::State& state) {
    QPlainTextEdit memo;
    memo.setLineWrapMode(QPlainTextEdit::NoWrap);
    memo.resize(500, 300);
    memo.setPlainText(QStringLiteral("a line of some words\n").repeated(10'000));
    memo.show();
    memo.setFocus();
    for (auto _ : state) {
        QKeyEvent press(QEvent::KeyPress, Qt::Key_X, Qt::NoModifier, "x");
        QApplication::sendEvent(&memo, &press);
        QApplication::processEvents();
    }
}
BENCHMARK(QtTypeIntoAMemo)->Iterations(1000)->Unit(benchmark::kMicrosecond);
