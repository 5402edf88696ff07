#include "Pixels.h"

static int PositiveModulo(int value, int divisor) {
    const int rest = value % divisor;
    return rest < 0 ? rest + divisor : rest;
}

// A tile that is coarser than the surface shows each of its pixels as a square.
TRowSource TInk::Rows(int density) const {
    if (Tile.isNull())
        return [color = Color, row = std::vector<QRgb>()](int, int, int count) mutable {
            if (int(row.size()) < count)
                row.resize(count, color);
            return row.data();
        };
    const int scale = std::max(density / TileDensity, 1);
    return [tile = Tile, scale, row = std::vector<QRgb>()](int x, int y, int count) mutable {
        const auto* line = reinterpret_cast<const QRgb*>(
            tile.constScanLine(PositiveModulo(y, tile.height() * scale) / scale));
        const int width = tile.width() * scale;
        row.resize(count);
        int column = PositiveModulo(x, width);
        for (QRgb& pixel : row) {
            pixel = line[column / scale];
            column = column + 1 == width ? 0 : column + 1;
        }
        return row.data();
    };
}

// Two channels at a time, each rounded to the nearest.
static QRgb Blend(QRgb source, QRgb target) {
    const quint32 share = 255 - qAlpha(source);
    const auto scale = [share](quint32 channels) {
        const quint32 product = (channels & 0xFF00FF) * share + 0x800080;
        return (product + ((product >> 8) & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    return source + (scale(target) | scale(target >> 8) << 8);
}

static void MixRow(TRasterOp operation, QRgb* target, int count, const QRgb* source, const QRgb* brush) {
    constexpr QRgb Opaque = 0xFF000000;
    switch (operation) {
    case TRasterOp::Copy:
        for (int i = 0; i < count; i++)
            if (source[i] != 0) // most pixels are transparent or opaque
                target[i] = source[i] >= Opaque ? source[i] : Blend(source[i], target[i]);
        break;
    case TRasterOp::And:
        for (int i = 0; i < count; i++)
            target[i] &= source[i] | Opaque;
        break;
    case TRasterOp::Or:
        for (int i = 0; i < count; i++)
            target[i] |= source[i];
        break;
    case TRasterOp::Xor:
        for (int i = 0; i < count; i++)
            target[i] ^= source[i] & ~Opaque;
        break;
    case TRasterOp::Invert:
        for (int i = 0; i < count; i++)
            target[i] ^= ~Opaque;
        break;
    case TRasterOp::BrushWhereBlack:
        for (int i = 0; i < count; i++)
            target[i] = (brush[i] ^ (source[i] & (target[i] ^ brush[i]))) | Opaque;
        break;
    case TRasterOp::BrushWhereWhite:
        for (int i = 0; i < count; i++)
            target[i] = (target[i] ^ (source[i] & (target[i] ^ brush[i]))) | Opaque;
        break;
    }
}

using TPaintRun = std::function<void(QRgb* pixels, int x, int y, int count)>;

// Calls `paint` for each run of pixels in the region, which counts in the surface's pixels.
static void PaintRuns(TDeviceContext& context, const QRegion& pixels, const TPaintRun& paint) {
    if (pixels.isEmpty())
        return;
    const int density = context.Density();
    const QPoint origin = context.Translation() * density;
    QImage& image = context.Surface()->Image;
    uchar* const rows = image.bits(); // asked for once, as a slanted line has thousands of runs
    const qsizetype rowLength = image.bytesPerLine();
    for (const QRect& rect : pixels)
        for (int y = rect.top(); y <= rect.bottom(); y++)
            paint(reinterpret_cast<QRgb*>(rows + y * rowLength) + rect.left(), rect.left() - origin.x(),
                  y - origin.y(), rect.width());
    const QRect all = pixels.boundingRect();
    context.Touch({all.topLeft() / density, QPoint(all.right() / density, all.bottom() / density)});
}

// The part of a region, in pixels, that may be drawn on.
static QRegion Painted(const TDeviceContext& context, const QRegion& region) {
    const int density = context.Density();
    return region.translated(context.Translation() * density) & ToPixels(context.DrawingRegion(), density);
}

static void PaintInk(TDeviceContext& context, const QRegion& pixels, const TInk& ink, TRasterOp operation) {
    if (operation == TRasterOp::Copy && ink.Tile.isNull())
        PaintRuns(context, pixels,
                  [&](QRgb* run, int, int, int count) { std::fill_n(run, count, ink.Color); });
    else
        PaintRuns(context, pixels,
                  [&, rows = ink.Rows(context.Density())](QRgb* run, int x, int y, int count) {
                      MixRow(operation, run, count, rows(x, y, count), nullptr);
                  });
}

void FillPoints(TDeviceContext& context, const QRegion& region, const TInk& ink, TRasterOp operation) {
    const QRegion painted = region.translated(context.Translation()) & context.DrawingRegion();
    PaintInk(context, ToPixels(painted, context.Density()), ink, operation);
}

void FillPixels(TDeviceContext& context, const QRegion& region, const TInk& ink, TRasterOp operation) {
    PaintInk(context, Painted(context, region), ink, operation);
}

void MixPixels(TDeviceContext& context, const QRegion& region, TRasterOp operation, const TRowSource& source,
               const TRowSource& brush) {
    PaintRuns(context, Painted(context, region), [&](QRgb* run, int x, int y, int count) {
        MixRow(operation, run, count, source(x, y, count), brush(x, y, count));
    });
}

void CopyPixels(TDeviceContext& context, const QRegion& region, const TRowSource& source) {
    PaintRuns(context, Painted(context, region),
              [&](QRgb* run, int x, int y, int count) { std::copy_n(source(x, y, count), count, run); });
}
