#pragma once

#include "Exceptions.h"

#include <QImage>

#include <vector>

class GIFException : public EInvalidGraphic {
public:
    using EInvalidGraphic::EInvalidGraphic;
};

enum class TDitherMode { Nearest, FloydSteinberg };

// In the palette's colours, with 8 bits for each pixel.
QImage ReduceColors(const QImage& image, const std::vector<QRgb>& palette, TDitherMode mode);

std::vector<QRgb> CubePalette();       // 6 levels of each colour
std::vector<QRgb> MakeViewerPalette(); // 216 colours, greys and the system's own
std::vector<QRgb> OptimizedPalette(const QImage& image, int colorCount, int colorBits, bool withSystemColors);
