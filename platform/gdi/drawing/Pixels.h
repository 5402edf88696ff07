#pragma once

#include "DeviceContext.h"

#include <functional>

// How painted pixels are combined with those of the target.
enum class TRasterOp : quint32 {
    Copy = 0xCC0020,
    And = 0x8800C6,
    Or = 0xEE0086,
    Xor = 0x660046,
    Invert = 0x550009,          // inverts the target; the source does not count
    BrushWhereBlack = 0xB8074A, // the brush where the source is black
    BrushWhereWhite = 0xE20746,
};

// The pixels of a row from (x, y) on, in pixels from the (0, 0) of what is drawn. They are premultiplied with
// their alpha, and valid until the next call.
using TRowSource = std::function<const QRgb*(int x, int y, int count)>;

// What areas are filled with: one colour, or a picture that repeats from (0, 0). Where the picture is
// transparent, nothing is painted.
struct TInk {
    QRgb Color = 0;
    QImage Tile;         // ARGB32_Premultiplied
    int TileDensity = 1; // its pixels for each point

    TRowSource Rows(int density) const;
};

// All paint the part of the region that may be drawn on. The first counts it in points, the others in pixels.
void FillPoints(TDeviceContext& context, const QRegion& region, const TInk& ink, TRasterOp operation);
void FillPixels(TDeviceContext& context, const QRegion& region, const TInk& ink, TRasterOp operation);
void MixPixels(TDeviceContext& context, const QRegion& region, TRasterOp operation, const TRowSource& source,
               const TRowSource& brush);
void CopyPixels(TDeviceContext& context, const QRegion& region, const TRowSource& source); // opaque ones
