#include "Bitmap.h"
#include "TextLayout.h"

#include <QPainter>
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

void QtPolylineOf1000Points(benchmark::State& state) {
    QImage sheet(1000, 500, QImage::Format_RGB32);
    QPolygon curve;
    for (const TPoint point : Curve(1000))
        curve.append(point);
    for (auto _ : state) {
        QPainter painter(&sheet);
        painter.setPen(QPen(Qt::black, int(state.range(0))));
        painter.drawPolyline(curve);
    }
}

// Pictures that change between two drawings, so that nothing kept from the last one helps.

void DrawBitmap(benchmark::State& state) {
    const auto sheet = MakeBitmap(1000, 500), picture = MakeBitmap(1000, 500);
    picture->SetTransparent(state.range(0));
    for (int i = 0; auto _ : state) {
        picture->Canvas().SetPixel(++i % 1000, 0, clRed);
        sheet->Canvas().Draw(0, 0, *picture);
    }
}

void QtDrawBitmap(benchmark::State& state) {
    QImage sheet(1000, 500, QImage::Format_RGB32), picture = sheet;
    picture.fill(Qt::white);
    for (int i = 0; auto _ : state) {
        picture.setPixel(++i % 1000, 0, 0xFFFF0000);
        QImage drawn = picture;
        if (state.range(0))
            drawn.setAlphaChannel(picture.createMaskFromColor(0xFFFFFFFF, Qt::MaskOutColor));
        QPainter(&sheet).drawImage(0, 0, drawn);
    }
}

void DrawSmoothlyStretchedBitmap(benchmark::State& state) {
    const auto sheet = MakeBitmap(500, 250), picture = MakeBitmap(1000, 500);
    picture->SmoothStretch = true;
    for (int i = 0; auto _ : state) {
        picture->Canvas().SetPixel(++i % 1000, 0, clRed);
        sheet->Canvas().StretchDraw({0, 0, 500, 250}, *picture);
    }
}

void QtDrawSmoothlyStretchedBitmap(benchmark::State& state) {
    QImage sheet(500, 250, QImage::Format_RGB32), picture(1000, 500, QImage::Format_RGB32);
    picture.fill(Qt::white);
    for (int i = 0; auto _ : state) {
        picture.setPixel(++i % 1000, 0, 0xFFFF0000);
        QPainter(&sheet).drawImage(
            0, 0, picture.scaled(sheet.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    }
}

} // namespace

BENCHMARK(PolylineOf1000Points)->ArgName("width")->Arg(1)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK(QtPolylineOf1000Points)->ArgName("width")->Arg(1)->Arg(3)->Unit(benchmark::kMillisecond);
BENCHMARK(PolygonOf1000Points)->Unit(benchmark::kMillisecond);
BENCHMARK(DrawAMillionCharactersInACell)
    ->ArgName("flags")
    ->Arg(DT_SINGLELINE)
    ->Arg(DT_SINGLELINE | DT_END_ELLIPSIS)
    ->Arg(DT_WORDBREAK)
    ->Unit(benchmark::kMillisecond);
BENCHMARK(DrawBitmap)->ArgName("transparent")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
BENCHMARK(QtDrawBitmap)->ArgName("transparent")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
BENCHMARK(DrawSmoothlyStretchedBitmap)->Unit(benchmark::kMicrosecond);
BENCHMARK(QtDrawSmoothlyStretchedBitmap)->Unit(benchmark::kMicrosecond);
