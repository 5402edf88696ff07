#pragma once

#include <QImage>

// Pictures in few colours that were set pixel by pixel, such as arrows and check marks. Smoothed they would
// blur.
bool IsPixelDrawing(const QImage& image);

// Enlarges by a whole number. The steps of slanted lines do not grow, and no new colours appear.
QImage EnlargePixelDrawing(const QImage& drawing, int factor);
