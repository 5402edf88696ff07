#include "ImageLoading.h"

#include "Exceptions.h"
#include "FileNames.h"
#include "HTMLGif2.h"
#include "ImageReader.h"
#include "PngImage1.h"
#include "Streams.h"

namespace {

constexpr qint64 LargestFile = 64'000'000;
constexpr int SmallestFile = 20;

} // namespace

TImageKind SniffImageKind(const QByteArray& bytes) {
    if (bytes.left(4).toUpper() == "GIF8")
        return bytes.size() > 4 && bytes[4] == '9' ? ikGif89 : ikGif87;
    if (bytes.startsWith("BM"))
        return ikBmp;
    if (bytes.startsWith("\x89PNG"))
        return ikPng;
    return bytes.startsWith("\xFF\xD8") ? ikJpeg : ikUnknown;
}

static std::shared_ptr<TDocPicture> Decoded(const QByteArray& bytes) {
    if (bytes.size() < SmallestFile)
        return nullptr;
    auto picture = std::make_shared<TDocPicture>();
    try {
        switch (SniffImageKind(bytes)) {
        case ikBmp:
            picture->Image = ReadImage(bytes, "bmp").convertToFormat(QImage::Format_RGB32);
            break;
        case ikJpeg:
            picture->Image = ReadImage(bytes, "jpeg").convertToFormat(QImage::Format_RGB32);
            picture->NeverMasked = true;
            break;
        case ikPng:
            picture->Image = ReadPng(bytes);
            picture->Mode = picture->Image.hasAlphaChannel() ? tpOwn : tpNone;
            break;
        case ikGif87:
        case ikGif89:
            if (std::shared_ptr<TGIFImage> gif = TGIFImage::Load(bytes)) {
                picture->Image = gif->Frame(1);
                picture->Mode = picture->Image.hasAlphaChannel() ? tpOwn : tpNone;
                if (gif->Animated())
                    picture->Animation = gif;
            }
            break;
        default:
            return nullptr;
        }
    } catch (const Exception&) { // shown as broken
        return nullptr;
    }
    return picture->Image.isNull() ? nullptr : picture;
}

TPictureRef ReadImageBytes(const QByteArray& bytes) {
    return Decoded(bytes);
}

TPictureRef ReadImageFile(const QString& fileName) {
    if (!FileExists(fileName))
        return nullptr;
    try {
        const auto state = TFileState::Of(fileName); // while it is read it may change again
        TFileStream file(fileName, TFileMode::OpenRead);
        if (file.Size() > LargestFile)
            return nullptr;
        const QByteArray bytes = file.ReadBytes(file.Size());
        const TImageKind kind = SniffImageKind(bytes);
        const bool isNamedGif =
            ExtractFileExt(fileName).compare(QLatin1String(".gif"), Qt::CaseInsensitive) == 0;
        if (isNamedGif != (kind == ikGif87 || kind == ikGif89))
            return nullptr;
        const std::shared_ptr<TDocPicture> picture = Decoded(bytes);
        if (picture)
            picture->File = state;
        return picture;
    } catch (const Exception&) {
        return nullptr;
    }
}

TPictureRef MaskedByCorner(const TPictureRef& picture) {
    if (picture->Mode != tpNone || picture->NeverMasked || picture->Animation)
        return picture;
    auto masked = std::make_shared<TDocPicture>(*picture);
    masked->Image = WithTransparentColor(picture->Image.convertToFormat(QImage::Format_RGB32), clDefault);
    masked->Mode = tpCorner;
    return masked;
}
