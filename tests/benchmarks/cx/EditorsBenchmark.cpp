#include "Application.h"
#include "Bitmap.h"
#include "cxComboBox.h"
#include "cxCore.h"
#include "cxEditors.h"
#include "cxTextEdit.h"

#include <QLineEdit>
#include <benchmark/benchmark.h>

namespace {

struct TProgram {
    TProgram() {
        InitVcl();
        Core = std::make_unique<TcxCore>();
        InitEditors();
    }
    ~TProgram() {
        DoneEditors();
        Core.reset();
        DoneVcl();
    }

    std::unique_ptr<TcxCore> Core;
};

void MakeShowAndFreeTextEdits(benchmark::State& state) {
    const TProgram program;
    for (auto _ : state) {
        const auto form = NewOwned<TForm>(nullptr);
        form->SetBounds(0, 0, 1000, 1000);
        for (int i = 0; i < state.range(0); ++i) {
            auto* edit = New<TcxTextEdit>(form.get());
            edit->SetBounds(i % 10 * 100, i / 10 * 10, 90, 21);
            edit->SetParent(form.get());
            edit->SetEditValue(QStringLiteral("12,500 chips"));
        }
        form->Show();
    }
}
BENCHMARK(MakeShowAndFreeTextEdits)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond);

void QtMakeShowAndFreeTextEdits(benchmark::State& state) {
    for (auto _ : state) {
        QWidget form;
        form.resize(1000, 1000);
        for (int i = 0; i < state.range(0); ++i) {
            auto* edit = new QLineEdit(QStringLiteral("12,500 chips"), &form);
            edit->setGeometry(i % 10 * 100, i / 10 * 10, 90, 21);
        }
        form.show();
    }
}
BENCHMARK(QtMakeShowAndFreeTextEdits)->Arg(1000)->Arg(10'000)->Unit(benchmark::kMillisecond);

// What a grid does with each cell that it scrolls in.
void LayOutAndPaintTextCells(benchmark::State& state) {
    const TProgram program;
    {
        const auto properties = NewOwned<TcxTextEditProperties>(nullptr);
        const auto style = NewOwned<TcxEditStyle>(nullptr);
        const auto bitmap = NewOwned<TBitmap>();
        bitmap->SetSize(1000, 2000);
        TcxCanvas canvas(bitmap->Canvas());
        const auto data = properties->NewViewData(*style, /*isInplace*/ true);
        static_cast<TcxCustomTextEditViewData&>(*data).EndEllipsis = state.range(0) == 1;
        static_cast<TcxCustomTextEditViewData&>(*data).WordWrap = state.range(0) == 2;
        const TVariant value = QStringLiteral("12,500 chips");
        for (auto _ : state)
            for (int i = 0; i < state.range(1); ++i) {
                const auto info = properties->NewViewInfo();
                data->ComputeViewInfo(canvas, TRect::Bounds(i % 10 * 100, i / 10 % 100 * 20, 100, 20), *info);
                data->ComputeDisplayContent(canvas, value, *info);
                info->RenderTo(canvas);
            }
    }
    constexpr const char* kinds[] = {"plain", "with ellipsis", "with word wrap"};
    state.SetLabel(kinds[state.range(0)]);
}
BENCHMARK(LayOutAndPaintTextCells)
    ->ArgNames({"kind", "cells"})
    ->ArgsProduct({{0, 1, 2}, {1000, 10'000}})
    ->Unit(benchmark::kMillisecond);

// A list of items costs its cells nothing.
void LayOutCellsOfAFixedList(benchmark::State& state) {
    const TProgram program;
    {
        const auto properties = NewOwned<TcxComboBoxProperties>(nullptr);
        properties->SetDropDownListStyle(lsFixedList);
        QStringList items;
        for (int i = 0; i < state.range(0); ++i)
            items << QString::number(i);
        properties->Items()->AddStrings(items);
        const auto style = NewOwned<TcxEditStyle>(nullptr);
        const auto bitmap = NewOwned<TBitmap>();
        bitmap->SetSize(100, 20);
        TcxCanvas canvas(bitmap->Canvas());
        const auto data = properties->NewViewData(*style, /*isInplace*/ true);
        const TVariant value = items.last();
        for (auto _ : state) {
            const auto info = properties->NewViewInfo();
            data->ComputeViewInfo(canvas, TRect::Bounds(0, 0, 100, 20), *info);
            data->ComputeDisplayContent(canvas, value, *info);
        }
    }
}
BENCHMARK(LayOutCellsOfAFixedList)->ArgName("items")->Arg(10)->Arg(10'000)->Unit(benchmark::kMicrosecond);

} // namespace
