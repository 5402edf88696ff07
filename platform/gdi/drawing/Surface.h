#pragma once

#include <QImage>
#include <QRegion>

// Pixels to draw on, and which of them were drawn since they were last shown.
struct TSurface {
    QImage Image;
    QRegion Touched;
};
