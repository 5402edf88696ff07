#include "PixelDrawings.h"

#include <algorithm>
#include <vector>

bool IsPixelDrawing(const QImage& image) {
    constexpr int largest = 256;
    constexpr size_t mostColors = 16;
    if (image.width() > largest || image.height() > largest)
        return false;
    std::vector<QRgb> colors;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (const QRgb color = image.pixel(x, y); std::ranges::find(colors, color) == colors.end()) {
                colors.push_back(color);
                if (colors.size() > mostColors)
                    return false;
            }
    return true;
}

// The heavier of two colours is the drawing, the other its background. Dark weighs most, transparent nothing.
static int Weight(QRgb color) {
    return qAlpha(color) * (256 - qGray(color));
}

// Smooths the steps of slanted lines: where the two neighbours at a corner of a pixel have the same heavier
// colour, the corner takes it. Pixels of the line keep their own corners, or its steps would only move.
QImage EnlargePixelDrawing(const QImage& drawing, int factor) {
    const auto at = [&](int x, int y) { return drawing.valid(x, y) ? drawing.pixel(x, y) : 0; };
    QImage large = drawing.scaled(drawing.size() * factor);
    for (int y = 0; y < drawing.height(); ++y)
        for (int x = 0; x < drawing.width(); ++x)
            for (const int down : {-1, 1})
                for (const int right : {-1, 1}) {
                    const QRgb beside = at(x + right, y), above = at(x, y + down);
                    if (beside == above && Weight(beside) > Weight(at(x, y)) && beside != at(x - right, y) &&
                        above != at(x, y - down))
                        large.setPixel(x * factor + (right > 0 ? factor - 1 : 0),
                                       y * factor + (down > 0 ? factor - 1 : 0), beside);
                }
    return large;
}
