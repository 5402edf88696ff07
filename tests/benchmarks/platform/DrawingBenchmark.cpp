#include "Bitmap.h"
#include "TextLayout.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

Owned<TBitmap> MakeBitmap(int width, int height) {
    auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSize(width, height);
    return bitmap;
}

// A curve through a picture of 1000 x 500 pixels.
std::vector<TPoint> Curve(int points) {
    std::vector<TPoint> curve;
    for (int i = 0; i < points; ++i)
        curve.push_back({i * 1000 / points, 250 + int(240 * std::sin(i * 0.3))});
    return curve;
}

void PolylineOf1000Points(benchmark::State& state) {
    const auto sheet = MakeBitmap(1000, 500);
    sheet->Canvas().Pen.Width = int(state.range(0));
    const std::vector<TPoint> points = Curve(1000);
    for (auto _ : state)
        sheet->Canvas().Polyline(points);
}

void PolygonOf1000Points(benchmark::State& state) {
    const auto sheet = MakeBitmap(1000, 500);
    const std::vector<TPoint> points = Curve(1000);
    for (auto _ : state)
        sheet->Canvas().Polygon(points);
}

void DrawAMillionCharactersInACell(benchmark::State& state) {
    const auto sheet = MakeBitmap(50, 20);
    QString text;
    while (text.size() < 1'000'000)
        text += "many words ";
    for (auto _ : state)
        DrawText(sheet->Canvas(), text, TRect{0, 0, 50, 20}, quint32(state.range(0)));
}

void DrawTransparentBitmap(benchmark::State& state) {
    const auto sheet = MakeBitmap(1000, 500), picture = MakeBitmap(1000, 500);
    picture->SetTransparent(true);
    for (auto _ : state)
        sheet->Canvas().Draw(0, 0, *picture);
}

void DrawSmoothlyStretchedBitmap(benchmark::State& state) {
    const auto sheet = MakeBitmap(500, 250), picture = MakeBitmap(1000, 500);
    picture->SmoothStretch = true;
    for (auto _ : state)
        sheet->Canvas().StretchDraw({0, 0, 500, 250}, *picture);
}

} // namespace

BENCHMARK(PolylineOf1000Points)->ArgName("width")->Arg(1)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK(PolygonOf1000Points)->Unit(benchmark::kMillisecond);
BENCHMARK(DrawAMillionCharactersInACell)
    ->ArgName("flags")
    ->Arg(DT_SINGLELINE)
    ->Arg(DT_SINGLELINE | DT_END_ELLIPSIS)
    ->Arg(DT_WORDBREAK)
    ->Unit(benchmark::kMillisecond);
BENCHMARK(DrawTransparentBitmap)->Unit(benchmark::kMillisecond);
BENCHMARK(DrawSmoothlyStretchedBitmap)->Unit(benchmark::kMillisecond);
