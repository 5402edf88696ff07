#include "Fuzz.h"
#include "HTMLGif2.h"
#include "ImageLoading.h"

#include <QBuffer>
#include <QImage>

std::vector<QByteArray> Seeds() {
    QImage image(9, 7, QImage::Format_ARGB32);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, qRgba(x * 28, y * 36, x * y, 100 + x));
    std::vector<QByteArray> seeds{
        QByteArray::fromHex(
            "89504e470d0a1a0a0000000d49484452000000040000000102030000008452e75e00000009504c5445"
            "ff000000ff000000ff2d4acd8a0000000a49444154789c63900000001a00192d88f4360000000049454e"
            "44ae426082"),
        // Two pictures with a colour table, a loop and a transparent colour; one of them in passes
        QByteArray::fromHex("47494638396105000500810000000000ffffffffff0000ff0021ff0b4e45545343415045322e30"
                            "0301020000"
                            "21f9040905000100"
                            "2c000000000500050000"
                            "020a8411192233d84c6a6e1400"
                            "21f9040505000200"
                            "2c000000000500050040"
                            "020a8411192233d84c6a6e1400"
                            "21fe0361626300"
                            "3b")};
    for (const char* format : {"png", "jpeg", "bmp"})
        for (const QImage::Format pixels : {QImage::Format_ARGB32, QImage::Format_Indexed8,
                                            QImage::Format_Mono, QImage::Format_Grayscale16}) {
            QBuffer file;
            file.open(QIODevice::WriteOnly);
            image.convertToFormat(pixels).save(&file, format);
            seeds.push_back(file.data());
        }
    return seeds;
}

// The check sum of each part of a PNG is set right, or hardly a changed one would get past it.
static QByteArray WithSums(QByteArray file) {
    const auto number = [&](qsizetype at) {
        quint32 value = 0;
        for (qsizetype i = at; i < at + 4; ++i)
            value = value << 8 | uchar(file[i]);
        return value;
    };
    for (qsizetype at = 8; at + 12 <= file.size();) {
        const qint64 length = number(at);
        if (length > file.size() - at - 12)
            break;
        quint32 sum = 0xFFFFFFFF;
        for (qsizetype i = at + 4; i < at + 8 + length; ++i) {
            sum ^= uchar(file[i]);
            for (int bit = 0; bit < 8; ++bit)
                sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
        }
        for (int i = 0; i < 4; ++i)
            file[at + 8 + length + i] = char(~sum >> (24 - 8 * i));
        at += 12 + length;
    }
    return file;
}

// Any bytes are a picture or a broken one.
int TestOneInput(const uint8_t* data, size_t size) {
    QByteArray file(reinterpret_cast<const char*>(data), qsizetype(size));
    if (SniffImageKind(file) == ikPng)
        file = WithSums(file);
    const TPictureRef picture = ReadImageBytes(file);
    if (!picture)
        return 0;
    Require(!picture->Image.isNull(), "a picture without pixels was taken for a sound one");
    MaskedByCorner(picture);
    if (picture->Animation) {
        TGIFImage moving = *picture->Animation;
        for (int frame = 0; frame <= std::min(moving.FrameCount(), 10); ++frame) {
            moving.SetCurrentFrame(frame);
            Require(moving.Frame(moving.CurrentFrame()).size() == picture->Image.size(),
                    "a frame has another size than the picture");
        }
    }
    return 0;
}
