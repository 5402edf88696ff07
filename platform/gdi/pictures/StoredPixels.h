#pragma once

#include "Bitmap.h"

// Pixels as a bitmap stores them in one of its formats: rows from top to bottom, each a multiple of 4 bytes.
struct TStoredPixels {
    TPixelFormat Format = TPixelFormat::Device;
    bool Alpha = false; // the upper 8 of 32 bits count
    int Width = 0;
    int Height = 0;
    std::vector<QRgb> Palette; // for formats of up to 8 bits
    QByteArray Bytes;

    int RowLength() const { return int(Bytes.size() / Height); }
};

int BitsPerPixel(TPixelFormat format); // 15 takes 16, a device bitmap 32

// The colours of an image of up to 8 bits that has no palette of its own: those it shows, or a standard set
// when they are too many.
std::vector<QRgb> PaletteFor(const QImage& image, TPixelFormat format);

// For formats of up to 8 bits. Each pixel takes the nearest colour of the palette.
QImage ToIndexedImage(const QImage& image, TPixelFormat format, const std::vector<QRgb>& palette);

TStoredPixels ToStoredPixels(const QImage& image, TPixelFormat format, const std::vector<QRgb>& palette);
QImage ToImage(const TStoredPixels& rows);
