#include "Pixels.h"

static int PositiveModulo(int value, int divisor) {
    const int rest = value % divisor;
    return rest < 0 ? rest + divisor : rest;
}

TRowSource TInk::Rows() const {
    if (Tile.isNull())
        return [color = Color, row = std::vector<QRgb>()](int, int, int count) mutable {
            if (int(row.size()) < count)
                row.resize(count, color);
            return row.data();
        };
    return [tile = Tile, row = std::vector<QRgb>()](int x, int y, int count) mutable {
        const auto* line =
            reinterpret_cast<const QRgb*>(tile.constScanLine(PositiveModulo(y, tile.height())));
        row.resize(count);
        int column = PositiveModulo(x, tile.width());
        for (QRgb& pixel : row) {
            pixel = line[column];
            column = column + 1 == tile.width() ? 0 : column + 1;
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
            if (source[i] != 0) // mostly nothing or all is covered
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

// Hands out the runs of pixels of the region that may be drawn on.
static void PaintRuns(TDeviceContext& context, const QRegion& region,
                      const std::function<void(QRgb* pixels, int x, int y, int count)>& paint) {
    const QPoint translation = context.Translation();
    const QRegion painted = region.translated(translation) & context.DrawingRegion();
    if (painted.isEmpty())
        return;
    QImage& image = context.Surface()->Image;
    for (const QRect& rect : painted)
        for (int y = rect.top(); y <= rect.bottom(); y++)
            paint(reinterpret_cast<QRgb*>(image.scanLine(y)) + rect.left(), rect.left() - translation.x(),
                  y - translation.y(), rect.width());
    context.Touch(painted.boundingRect());
}

void FillPixels(TDeviceContext& context, const QRegion& region, const TInk& ink, TRasterOp operation) {
    if (operation == TRasterOp::Copy && ink.Tile.isNull())
        PaintRuns(context, region,
                  [&](QRgb* pixels, int, int, int count) { std::fill_n(pixels, count, ink.Color); });
    else
        MixPixels(context, region, operation, ink.Rows(), {});
}

void MixPixels(TDeviceContext& context, const QRegion& region, TRasterOp operation, const TRowSource& source,
               const TRowSource& brush) {
    PaintRuns(context, region, [&](QRgb* pixels, int x, int y, int count) {
        MixRow(operation, pixels, count, source ? source(x, y, count) : nullptr,
               brush ? brush(x, y, count) : nullptr);
    });
}
