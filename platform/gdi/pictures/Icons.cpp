#include "Icons.h"

#include "Exceptions.h"
#include "ImageReader.h"

#include <utility>

namespace {

// An icon file with only the largest of its pictures; of equal ones that with the most colours.
QByteArray LargestPicture(const QByteArray& file) {
    constexpr int headerSize = 6, entrySize = 16, sizePlace = 8;
    TMemoryStream stream(file);
    stream.SetPosition(4);
    const int count = stream.ReadValue<quint16>();
    QByteArray best;
    std::pair<int, int> bestRank;
    for (int i = 0; i < count; ++i) {
        stream.SetPosition(headerSize + i * entrySize);
        const QByteArray entry = stream.ReadBytes(entrySize);
        const int width = quint8(entry[0]) ? quint8(entry[0]) : 256;
        const std::pair rank(width, int(quint8(entry[6])));
        if (rank <= bestRank)
            continue;
        stream.SetPosition(headerSize + i * entrySize + sizePlace);
        const auto size = stream.ReadValue<quint32>();
        stream.SetPosition(stream.ReadValue<quint32>());
        const QByteArray picture = stream.ReadBytes(size);

        TMemoryStream single;
        single.WriteBytes(file.first(4));
        single.WriteValue<quint16>(1);
        single.WriteBytes(entry.first(12));
        single.WriteValue<quint32>(headerSize + entrySize);
        single.WriteBytes(picture);
        best = single.Content();
        bestRank = rank;
    }
    return best;
}

} // namespace

TFileGraphic::TContent TIcon::Decode(const QByteArray& file) const {
    QImage image;
    if (file.startsWith("\x89PNG")) {
        image = ReadImage(file, "png");
    } else {
        try {
            image = ReadImage(LargestPicture(file), "ico");
        } catch (const EReadError&) {
            throw EInvalidGraphic(QStringLiteral("Icon image is not valid"));
        }
    }
    return {{image.width(), image.height()}, image.convertToFormat(QImage::Format_ARGB32_Premultiplied)};
}
