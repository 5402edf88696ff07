#pragma once

#include "Exceptions.h"

#include <QImage>

#include <vector>

class GIFException : public EInvalidGraphic {
public:
    using EInvalidGraphic::EInvalidGraphic;
};

enum class TDitherMode { Nearest, FloydSteinberg };

// The palette to which a picture's colours are reduced
enum TColorReduction { rmNone = 0, rmStock = 1, rmCube = 3, rmViewer = 4, rmOptimized = 5 };

// The result has 8 bits for each pixel, or 24 with rmNone. A reduction without a palette gives an empty
// picture.
QImage ReduceColors(const QImage& image, TColorReduction reduction, TDitherMode mode);

// For a screen with at most 256 colours. A null picture stays null.
QImage ReduceToScreenPalette(const QImage& image, int screenBits);

std::vector<QRgb> CubePalette();       // 6 levels of each colour
std::vector<QRgb> MakeViewerPalette(); // 216 colours, greys and the system's own
std::vector<QRgb> OptimizedPalette(const QImage& image, int colorCount, int colorBits, bool withSystemColors);
