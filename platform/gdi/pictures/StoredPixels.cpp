#include "StoredPixels.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array<QRgb, 16> StandardColors = {
    0xFF000000, 0xFF800000, 0xFF008000, 0xFF808000, 0xFF000080, 0xFF800080, 0xFF008080, 0xFFC0C0C0,
    0xFF808080, 0xFFFF0000, 0xFF00FF00, 0xFFFFFF00, 0xFF0000FF, 0xFFFF00FF, 0xFF00FFFF, 0xFFFFFFFF};

// Pixels of four bits are held in eight until their rows are packed.
QImage::Format ImageFormat(TPixelFormat format, bool alpha) {
    switch (format) {
    case TPixelFormat::Bits1:
        return QImage::Format_Mono;
    case TPixelFormat::Bits4:
    case TPixelFormat::Bits8:
        return QImage::Format_Indexed8;
    case TPixelFormat::Bits15:
        return QImage::Format_RGB555;
    case TPixelFormat::Bits16:
        return QImage::Format_RGB16;
    case TPixelFormat::Bits24:
        return QImage::Format_BGR888;
    case TPixelFormat::Bits32:
    case TPixelFormat::Device:
        break;
    }
    return alpha ? QImage::Format_ARGB32 : QImage::Format_RGB32;
}

QByteArray PackHalfBytes(const QImage& image) {
    const qsizetype rowLength = (image.width() + 7) / 8 * 4;
    QByteArray bytes(rowLength * image.height(), '\0');
    for (int y = 0; y < image.height(); ++y) {
        const uchar* source = image.constScanLine(y);
        char* target = bytes.data() + y * rowLength;
        for (int x = 0; x < image.width(); ++x)
            target[x / 2] |= char(x % 2 ? source[x] : source[x] << 4);
    }
    return bytes;
}

QImage UnpackHalfBytes(const TStoredPixels& rows) {
    QImage image(rows.Width, rows.Height, QImage::Format_Indexed8);
    for (int y = 0; y < rows.Height; ++y) {
        const char* source = rows.Bytes.constData() + qsizetype(y) * rows.RowLength();
        uchar* target = image.scanLine(y);
        for (int x = 0; x < rows.Width; ++x)
            target[x] = (x % 2 ? source[x / 2] : source[x / 2] >> 4) & 15;
    }
    return image;
}

} // namespace

int BitsPerPixel(TPixelFormat format) {
    switch (format) {
    case TPixelFormat::Bits1:
        return 1;
    case TPixelFormat::Bits4:
        return 4;
    case TPixelFormat::Bits8:
        return 8;
    case TPixelFormat::Bits15:
    case TPixelFormat::Bits16:
        return 16;
    case TPixelFormat::Bits24:
        return 24;
    case TPixelFormat::Bits32:
    case TPixelFormat::Device:
        break;
    }
    return 32;
}

std::vector<QRgb> PaletteFor(const QImage& image, TPixelFormat format) {
    if (format == TPixelFormat::Bits1)
        return {StandardColors.front(), StandardColors.back()};
    const QList<QRgb> colors =
        image.convertToFormat(QImage::Format_RGB32).convertToFormat(QImage::Format_Indexed8).colorTable();
    if (colors.size() > 1 << BitsPerPixel(format))
        return {StandardColors.begin(), StandardColors.end()};
    return {colors.begin(), colors.end()};
}

QImage ToIndexedImage(const QImage& image, TPixelFormat format, const std::vector<QRgb>& palette) {
    const std::vector<QRgb> colors = palette.empty() ? PaletteFor(image, format) : palette;
    const size_t count = std::min<size_t>(colors.size(), 1u << BitsPerPixel(format));
    return image.convertToFormat(QImage::Format_RGB32)
        .convertToFormat(ImageFormat(format, false), QList<QRgb>(colors.begin(), colors.begin() + count));
}

// Pads the rows with 0, not with what was in the memory before.
static QByteArray RowsOf(const QImage& pixels) {
    QByteArray rows(pixels.sizeInBytes(), '\0');
    const qint64 bits = qint64(pixels.width()) * pixels.depth();
    for (int y = 0; y < pixels.height(); ++y) {
        char* row = rows.data() + y * pixels.bytesPerLine();
        std::copy_n(pixels.constScanLine(y), (bits + 7) / 8, row);
        if (bits % 8 != 0)
            row[bits / 8] &= char(0xFF00 >> bits % 8);
    }
    return rows;
}

TStoredPixels ToStoredPixels(const QImage& image, TPixelFormat format, const std::vector<QRgb>& palette) {
    const int bits = BitsPerPixel(format);
    const bool alpha = bits == 32 && image.hasAlphaChannel();
    const QImage pixels = bits <= 8 ? ToIndexedImage(image, format, palette)
                                    : image.convertToFormat(ImageFormat(format, alpha));
    const QList<QRgb> colors = pixels.colorTable();
    return {.Format = format,
            .Alpha = alpha,
            .Width = image.width(),
            .Height = image.height(),
            .Palette = {colors.begin(), colors.end()},
            .Bytes = format == TPixelFormat::Bits4 ? PackHalfBytes(pixels) : RowsOf(pixels)};
}

QImage ToImage(const TStoredPixels& rows) {
    QImage pixels = rows.Format == TPixelFormat::Bits4
                        ? UnpackHalfBytes(rows)
                        : QImage(reinterpret_cast<const uchar*>(rows.Bytes.constData()), rows.Width,
                                 rows.Height, rows.RowLength(), ImageFormat(rows.Format, rows.Alpha));
    const int bits = BitsPerPixel(rows.Format);
    if (bits <= 8) {
        // The rows may hold any index. Those without a colour are black.
        QList<QRgb> colors(rows.Palette.begin(), rows.Palette.end());
        colors.resize(1 << bits, StandardColors.front());
        pixels.setColorTable(colors);
    }
    if (rows.Alpha)
        return pixels.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    // By way of a format with alpha, which sets the unused 8 bits and never shares the rows' memory.
    QImage image = pixels.convertToFormat(QImage::Format_ARGB32);
    image.reinterpretAsFormat(QImage::Format_RGB32);
    return image;
}
