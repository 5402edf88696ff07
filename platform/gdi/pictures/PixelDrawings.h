#pragma once

#include <QImage>

// Pictures in few colours that were set pixel by pixel, such as arrows and check marks. Smoothed they would
// blur.
bool IsPixelDrawing(const QImage& image);

// Enlarged by a whole number, with steps that do not grow. Colours stay as they are.
QImage EnlargePixelDrawing(const QImage& drawing, int factor);
