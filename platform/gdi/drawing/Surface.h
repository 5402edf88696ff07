#pragma once

#include <QImage>
#include <QRegion>

// Pixels to draw on, and what was drawn on since it was last shown. The image has the format RGB32, or
// ARGB32_Premultiplied where it may be transparent itself.
//
// The whole program reckons in points. A surface for a fine screen holds Density x Density pixels for each,
// which matters only to code that writes pixels.
struct TSurface {
    QImage Image;
    QRegion Touched; // in points
    int Density = 1;

    QRect Area() const { return {0, 0, Image.width() / Density, Image.height() / Density}; } // in points
};

// The density of the finest screen: for the surfaces of windows, and for pictures that are shown on them.
inline constexpr int MaxDensity = 3;
int ScreenDensity();
void SetScreenDensity(int density);

QRect ToPixels(const QRect& points, int density);
QRegion ToPixels(const QRegion& points, int density);
