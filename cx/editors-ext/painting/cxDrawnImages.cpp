#include "cxDrawnImages.h"

#include <QImage>

static QRgb ColorOfMark(char mark) {
    switch (mark) {
    case '#':
        return qRgb(0, 0, 0);
    case 's':
        return qRgb(128, 128, 128);
    case 'l':
        return qRgb(208, 208, 208);
    case 'w':
        return qRgb(255, 255, 255);
    case 'r':
        return qRgb(192, 0, 0);
    case 'g':
        return qRgb(0, 128, 0);
    case 'b':
        return qRgb(0, 64, 192);
    case 'c':
        return qRgb(152, 204, 255);
    case 'y':
        return qRgb(255, 208, 64);
    case 'n':
        return qRgb(160, 104, 48);
    default:
        return 0;
    }
}

static char FadedMark(char mark) {
    switch (mark) {
    case '#':
        return 's';
    case 'c':
        return 'w';
    case 'w':
    case '.':
        return mark;
    default:
        return 'l';
    }
}

void TcxDrawnImageList::AddDrawing(std::span<const char* const> rows, bool faded) {
    QImage image(Width(), Height(), QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, ColorOfMark(faded ? FadedMark(rows[y][x]) : rows[y][x]));
    TBitmap bitmap;
    bitmap.SetImage(image);
    Add(bitmap);
}
