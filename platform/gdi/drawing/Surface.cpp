#include "Surface.h"

#include <vector>

static int screenDensity = 1;

int ScreenDensity() {
    return screenDensity;
}

void SetScreenDensity(int density) {
    screenDensity = density;
}

QRect ToPixels(const QRect& points, int density) {
    return {points.x() * density, points.y() * density, points.width() * density, points.height() * density};
}

QRegion ToPixels(const QRegion& points, int density) {
    if (density == 1)
        return points;
    std::vector<QRect> rects(points.begin(), points.end());
    for (QRect& rect : rects)
        rect = ToPixels(rect, density);
    QRegion pixels;
    pixels.setRects(rects.data(), int(rects.size()));
    return pixels;
}
