#pragma once

#include "Exceptions.h"

#include <QImage>

#include <vector>

class GIFException : public EInvalidGraphic {
public:
    using EInvalidGraphic::EInvalidGraphic;
};

enum class TDitherMode { Nearest, FloydSteinberg };

// Whose colours a picture gets
enum TColorReduction { rmNone = 0, rmStock = 1, rmCube = 3, rmViewer = 4, rmOptimized = 5 };

// With 8 bits for each pixel, or 24 when no colours are taken away. A reduction that has no palette gives an
// empty picture.
QImage ReduceColors(const QImage& image, TColorReduction reduction, TDitherMode mode);

// For a screen of at most 256 colours. Null when the picture is.
QImage ReduceToScreenPalette(const QImage& image, int screenBits);

std::vector<QRgb> CubePalette();       // 6 levels of each colour
std::vector<QRgb> MakeViewerPalette(); // 216 colours, greys and the system's own
std::vector<QRgb> OptimizedPalette(const QImage& image, int colorCount, int colorBits, bool withSystemColors);
