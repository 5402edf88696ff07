#pragma once

#include <QImage>
#include <QRegion>

// Pixels to draw on, and which of them were drawn since they were last shown. The image has the format RGB32,
// or ARGB32_Premultiplied where it may be transparent itself.
struct TSurface {
    QImage Image;
    QRegion Touched;
};
