#include "ImageReader.h"

#include "Bitmap.h"
#include "Exceptions.h"

#include <QBuffer>
#include <QImageReader>
#include <QtEndian>

#include <cstdlib>

// Whether all chunks of a PNG are as long as they claim. For a text that isn't there, the decoder would
// allocate much memory and read for a long time. An icon file may hold a PNG, behind a few bytes of its own.
static bool HoldsWhatItsPngClaims(const QByteArray& file) {
    constexpr qint64 aroundContent = 12; // size, name and check sum
    static const QByteArray signature("\x89PNG\r\n\x1A\n");
    qint64 place = file.indexOf(signature);
    if (place < 0)
        return true;
    place += signature.size();
    while (file.size() - place >= aroundContent) {
        if (file.mid(place + 4, 4) == "IEND")
            return true;
        place += aroundContent + qFromBigEndian<quint32>(file.constData() + place);
    }
    return false;
}

QImage ReadImage(const QByteArray& file, const char* format) {
    // The best that a compressed file can do: PNG's method reaches 1032:1, with 8 pixels to a byte.
    constexpr qint64 mostPixelsPerByte = 1032 * 8;
    constexpr int mostMegabytes = MaxPicturePixels * 8 / 1'000'000; // with 16 bits for each colour

    QBuffer buffer;
    buffer.setData(file);
    buffer.open(QIODevice::ReadOnly);
    QImageReader reader(&buffer, format);
    reader.setAutoDetectImageFormat(false);
    QImageReader::setAllocationLimit(mostMegabytes); // Qt's own limit refuses large photographs
    const bool mayHoldPng = reader.format() == "png" || reader.format() == "ico";
    if (mayHoldPng && !HoldsWhatItsPngClaims(file))
        throw EInvalidGraphic(QStringLiteral("The picture cannot be read"));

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
