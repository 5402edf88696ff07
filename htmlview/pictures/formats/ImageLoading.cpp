#include "ImageLoading.h"

#include "Exceptions.h"
#include "FileNames.h"
#include "ImageReader.h"
#include "Streams.h"

namespace {

constexpr qint64 LargestFile = 64'000'000;
constexpr int SmallestFile = 20;

} // namespace

TImageKind SniffImageKind(const QByteArray& bytes) {
    if (bytes.startsWith("GIF8"))
        return bytes.size() > 4 && bytes[4] == '9' ? ikGif89 : ikGif87;
    if (bytes.startsWith("BM"))
        return ikBmp;
    if (bytes.startsWith("\x89PNG"))
        return ikPng;
    return bytes.startsWith("\xFF\xD8") ? ikJpeg : ikUnknown;
}

TPictureRef ReadImageBytes(const QByteArray& bytes, TTranspMode mode) {
    if (bytes.size() < SmallestFile)
        return nullptr;
    auto picture = std::make_shared<TDocPicture>();
    try {
        const TImageKind kind = SniffImageKind(bytes);
        if (kind != ikBmp && kind != ikJpeg)
            return nullptr;
        picture->Image =
            ReadImage(bytes, kind == ikBmp ? "bmp" : "jpeg").convertToFormat(QImage::Format_RGB32);
        picture->NeverMasked = kind == ikJpeg;
    } catch (const Exception&) { // shown as broken
        return nullptr;
    }
    if (picture->Image.isNull())
        return nullptr;
    if (mode == tpCorner && !picture->NeverMasked) {
        picture->Image = MakeCornerMask(picture->Image);
        picture->Mode = tpCorner;
    }
    return picture;
}

TPictureRef ReadImageFile(const QString& fileName, TTranspMode mode) {
    if (!FileExists(fileName))
        return nullptr;
    try {
        TFileStream file(fileName, TFileMode::OpenRead);
        return file.Size() > LargestFile ? nullptr : ReadImageBytes(file.ReadBytes(file.Size()), mode);
    } catch (const Exception&) {
        return nullptr;
    }
}

QImage MakeImageMask(const QImage& image, TColor color) {
    return WithTransparentColor(image, color);
}

QImage MakeCornerMask(const QImage& image) {
    return WithTransparentColor(image.convertToFormat(QImage::Format_RGB32), clDefault);
}
