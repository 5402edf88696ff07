#include "ImageReader.h"

#include "Bitmap.h"
#include "Exceptions.h"

#include <QBuffer>
#include <QImageReader>

#include <cstdlib>

QImage ReadImage(const QByteArray& file, const char* format) {
    // The best that a compressed file can do: PNG's method reaches 1032:1, with 8 pixels to a byte.
    constexpr qint64 mostPixelsPerByte = 1032 * 8;

    QBuffer buffer;
    buffer.setData(file);
    buffer.open(QIODevice::ReadOnly);
    QImageReader reader(&buffer, format);
    reader.setAutoDetectImageFormat(false);

    const QSize size = reader.size();
    const qint64 pixels =
        std::abs(qint64(size.width()) * size.height()); // a height below 0 turns the rows around
    if (pixels > MaxPicturePixels)
        throw EInvalidGraphic(QStringLiteral("The picture is too large"));
    QImage image;
    if (pixels > 0 && pixels <= file.size() * mostPixelsPerByte)
        image = reader.read();
    if (image.isNull())
        throw EInvalidGraphic(QStringLiteral("The picture cannot be read"));
    return image;
}
