#include "Bitmap.h"
#include "cxCore.h"
#include "cxLookAndFeelPainters.h"
#include "cxPlainStyles.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int Count = 2000;
constexpr int Columns = 20;

const TcxPainter Painters[] = {
    &TcxFlatLookAndFeelPainter::Instance(),
    &TcxStandardLookAndFeelPainter::Instance(),
    &TcxUltraFlatLookAndFeelPainter::Instance(),
    &TcxWinXPLookAndFeelPainter::Instance(),
};
constexpr const char* Names[] = {"flat", "standard", "ultra-flat", "native"};

// Calls the function for each of the rectangles that fill a screen.
template <class F>
void PaintMany(benchmark::State& state, F paint) {
    TcxPlainStyles styles;
    SetVisualStyles(&styles);
    {
        const TcxCore core;
        const Owned<TBitmap> screen = NewOwned<TBitmap>();
        screen->SetSize(Columns * 90, Count / Columns * 20);
        TcxCanvas canvas(screen->Canvas());
        const TcxPainter painter = Painters[state.range(0)];
        for (auto _ : state)
            for (int i = 0; i < Count; ++i)
                paint(*painter, canvas, TRect::Bounds(i % Columns * 90, i / Columns * 20, 90, 20));
    }
    SetVisualStyles(nullptr);
    state.SetLabel(Names[state.range(0)]);
}

} // namespace

static void Headers(benchmark::State& state) {
    const Owned<TFont> font = NewOwned<TFont>();
    PaintMany(state, [&](const TcxCustomLookAndFeelPainter& painter, TcxCanvas& canvas, const TRect& rect) {
        TcxHeaderParams header;
        header.Bounds = rect;
        header.Neighbors = nLeft | nRight;
        header.Content.TextRect = rect.Inflated(-3, -1);
        header.Content.Text = QStringLiteral("Last bet");
        header.Content.Font = font.get();
        painter.PaintHeader(canvas, header);
    });
}
BENCHMARK(Headers)->DenseRange(0, 3)->Unit(benchmark::kMillisecond);

static void Buttons(benchmark::State& state) {
    PaintMany(state, [](const TcxCustomLookAndFeelPainter& painter, TcxCanvas& canvas, const TRect& rect) {
        painter.PaintButton(canvas, rect, QStringLiteral("&Start"), cxbsNormal);
    });
}
BENCHMARK(Buttons)->DenseRange(0, 3)->Unit(benchmark::kMillisecond);

static void TextCells(benchmark::State& state) {
    const Owned<TFont> font = NewOwned<TFont>();
    PaintMany(state, [&](const TcxCustomLookAndFeelPainter& painter, TcxCanvas& canvas, const TRect& rect) {
        TcxContentParams content;
        content.TextRect = rect.Inflated(-2, 0);
        content.ShowEndEllipsis = true;
        content.Text = QStringLiteral("12,500 chips");
        content.Font = font.get();
        content.BkColor = clWindow;
        painter.PaintContent(canvas, rect, content);
    });
}
BENCHMARK(TextCells)->DenseRange(0, 3)->Unit(benchmark::kMillisecond);
