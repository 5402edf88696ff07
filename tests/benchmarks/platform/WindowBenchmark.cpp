#include "Canvas.h"
#include "MessageQueue.h"
#include "WindowTree.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

namespace {

struct TPlainWindow : IMessageHandler {
    TPlainWindow(HWND parent, const TRect& bounds) {
        TWindowParams params;
        params.Parent = parent;
        params.Bounds = bounds;
        params.Visible = true;
        CreateWindow(Handle, params, *this);
    }
    ~TPlainWindow() { DestroyWindow(Handle); }

    void WndProc(TMessage& message) override {
        if (message.Msg == WM_USER) {
            ++Seen;
        } else if (message.Msg == WM_ERASEBKGND) {
            TCanvas canvas(*message.Context);
            canvas.Brush.SetColor(clBtnFace);
            canvas.FillRect(GetClientRect(Handle));
        }
    }

    HWND Handle = NoWindow;
    int Seen = 0;
};

} // namespace

static void AMillionPostedMessages(benchmark::State& state) {
    TPlainWindow window(NoWindow, {0, 0, 100, 100});
    for (auto _ : state) {
        for (int i = 0; i < 1'000'000; ++i) {
            PostMessage(window.Handle, WM_USER, i);
            if (i % 100 == 99)
                DispatchWaitingMessages();
        }
    }
    if (window.Seen != 1'000'000 * int(state.iterations()))
        state.SkipWithError("messages were lost");
}
BENCHMARK(AMillionPostedMessages)->Unit(benchmark::kMillisecond);

static void PaintAThousandWindows(benchmark::State& state) {
    TPlainWindow form(NoWindow, {0, 0, 1000, 1000});
    std::vector<std::unique_ptr<TPlainWindow>> children;
    for (int i = 0; i < 1000; ++i) {
        const int x = i % 40 * 25;
        const int y = i / 40 * 40;
        children.push_back(std::make_unique<TPlainWindow>(form.Handle, TRect::Bounds(x, y, 20, 30)));
    }
    for (auto _ : state) {
        Invalidate(form.Handle);
        for (const auto& child : children)
            Invalidate(child->Handle);
        UpdateWindow(form.Handle);
    }
}
BENCHMARK(PaintAThousandWindows)->Unit(benchmark::kMillisecond);

static void MoveAThousandWindows(benchmark::State& state) { // each is painted at its new place at once
    TPlainWindow form(NoWindow, {0, 0, 1000, 1000});
    std::vector<std::unique_ptr<TPlainWindow>> children;
    for (int i = 0; i < 1000; ++i)
        children.push_back(
            std::make_unique<TPlainWindow>(form.Handle, TRect::Bounds(i % 40 * 25, i / 40 * 40, 20, 30)));
    int shift = 0;
    for (auto _ : state) {
        shift = 5 - shift;
        for (int i = 0; i < 1000; ++i)
            SetWindowPos(children[i]->Handle, NoWindow,
                         TRect::Bounds(i % 40 * 25 + shift, i / 40 * 40, 20, 30),
                         SWP_NOZORDER | SWP_NOACTIVATE);
        UpdateWindow(form.Handle);
    }
}
BENCHMARK(MoveAThousandWindows)->Unit(benchmark::kMillisecond);

// Its cost must not grow with the number of windows beside it.
static void MoveOneOfManyWindows(benchmark::State& state) {
    constexpr int Columns = 100;
    const int rows = int(state.range(0)) / Columns;
    TPlainWindow form(NoWindow, {0, 0, 2000, 2000});
    TPlainWindow page(form.Handle, TRect::Bounds(0, 0, Columns * 20, rows * 25));
    std::vector<std::unique_ptr<TPlainWindow>> fields;
    for (int i = 0; i < Columns * rows; ++i)
        fields.push_back(std::make_unique<TPlainWindow>(
            page.Handle, TRect::Bounds(i % Columns * 20, i / Columns * 25, 15, 20)));
    UpdateWindow(form.Handle);
    const HWND moved = fields[Columns * 5 + 50]->Handle; // in sight
    const TRect place = GetWindowBounds(moved);
    int shift = 0;
    for (auto _ : state) {
        shift = 5 - shift;
        SetWindowPos(moved, NoWindow, place.Moved(shift, 0), SWP_NOZORDER | SWP_NOACTIVATE);
        UpdateWindow(form.Handle);
    }
}
BENCHMARK(MoveOneOfManyWindows)->Arg(1000)->Arg(8000)->Arg(64000)->Unit(benchmark::kMicrosecond);

// A size from a file or a page may be anything.
static void MakeAWindowHuge(benchmark::State& state) {
    TPlainWindow form(NoWindow, {0, 0, 100, 100});
    for (auto _ : state) {
        SetWindowPos(form.Handle, NoWindow, {0, 0, 20000, 20000}, SWP_NOZORDER);
        SetWindowPos(form.Handle, NoWindow, {0, 0, 100, 100}, SWP_NOZORDER);
    }
}
BENCHMARK(MakeAWindowHuge)->Unit(benchmark::kMillisecond);
