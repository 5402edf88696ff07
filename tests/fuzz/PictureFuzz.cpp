#include "Exceptions.h"
#include "Fuzz.h"
#include "Pictures.h"

#include <QBuffer>

std::vector<QByteArray> Seeds() {
    QImage image(9, 7, QImage::Format_ARGB32);
    image.fill(qRgba(200, 40, 40, 100));
    std::vector<QByteArray> seeds{
        QByteArray("\xD7\xCD\xC6\x9A\0\0\x30\xFD\0\0\xD0\2\xA0\5\xA0\5", 16)}; // a metafile's frame
    for (const char* format : {"png", "jpeg", "ico"}) {
        QBuffer file;
        image.save(&file, format);
        seeds.push_back(file.data());
    }
    const auto bitmap = NewOwned<TBitmap>();
    for (const TPixelFormat format : {TPixelFormat::Bits1, TPixelFormat::Bits4, TPixelFormat::Bits8,
                                      TPixelFormat::Bits15, TPixelFormat::Bits24, TPixelFormat::Bits32}) {
        bitmap->SetImage(image);
        bitmap->SetPixelFormat(format);
        seeds.push_back(bitmap->SaveToBytes());
    }
    return seeds;
}

int TestOneInput(const uint8_t* data, size_t size) {
    const QByteArray file(reinterpret_cast<const char*>(data), qsizetype(size));
    const auto picture = NewOwned<TPicture>();
    try {
        picture->LoadFromBytes(file);
    } catch (const EInvalidGraphic&) {
        return 0;
    }
    const auto sheet = NewOwned<TBitmap>();
    sheet->SetSize(20, 20);
    sheet->Canvas().StretchDraw({-5, 0, 30, 20}, *picture->Graphic());
    Require(picture->Graphic()->SaveToBytes() == file,
            "the picture is saved in another way than it was read");
    return 0;
}
