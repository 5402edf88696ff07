#include "Jpeg.h"

#include "Exceptions.h"
#include "ImageReader.h"

#include <QBuffer>
#include <QPainter>

// JPEG knows no transparency: transparent pixels become white.
static QImage OnWhite(const QImage& image) {
    if (!image.hasAlphaChannel())
        return image;
    QImage paper(image.size(), QImage::Format_RGB32);
    paper.fill(Qt::white);
    QPainter(&paper).drawImage(0, 0, image);
    return paper;
}

void TJPEGImage::Assign(const TPersistent* source) {
    const auto* bitmap = dynamic_cast<const TBitmap*>(source);
    if (!bitmap || bitmap->Empty()) {
        TFileGraphic::Assign(bitmap ? nullptr : source);
        return;
    }
    constexpr int quality = 90;
    QBuffer file;
    if (!OnWhite(bitmap->Image()).save(&file, "jpeg", quality))
        throw EInvalidGraphicOperation(QStringLiteral("The picture cannot be compressed"));
    LoadFromBytes(file.data());
}

TFileGraphic::TContent TJPEGImage::Decode(const QByteArray& file) const {
    const QImage image = ReadImage(file, "jpeg").convertToFormat(QImage::Format_RGB32);
    return {{image.width(), image.height()}, image};
}
