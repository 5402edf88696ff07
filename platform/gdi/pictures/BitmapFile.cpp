#include "BitmapFile.h"

#include "Exceptions.h"

#include <array>
#include <cstdlib>

namespace {

enum TCompression : quint32 { Plain = 0, WithMasks = 3 };

TPixelFormat FormatOf(int bits, quint32 compression) {
    switch (bits) {
    case 1:
        return TPixelFormat::Bits1;
    case 4:
        return TPixelFormat::Bits4;
    case 8:
        return TPixelFormat::Bits8;
    case 16:
        return compression == Plain ? TPixelFormat::Bits15 : TPixelFormat::Bits16;
    case 24:
        return TPixelFormat::Bits24;
    case 32:
        return TPixelFormat::Bits32;
    }
    throw EInvalidGraphic(QStringLiteral("Bitmap image is not valid"));
}

} // namespace

TPixelFormat CheckBitmapFile(const QByteArray& file) {
    constexpr quint32 oldHeaderSize = 12;
    TMemoryStream stream(file);
    try {
        stream.SetPosition(10);
        const auto start = stream.ReadValue<quint32>();
        const bool old = stream.ReadValue<quint32>() == oldHeaderSize;
        const qint64 width = old ? stream.ReadValue<quint16>() : stream.ReadValue<qint32>();
        const qint64 height =
            std::abs(old ? stream.ReadValue<quint16>() : qint64(stream.ReadValue<qint32>()));
        stream.ReadValue<quint16>();
        const int bits = stream.ReadValue<quint16>();
        const quint32 compression = old ? quint32(Plain) : stream.ReadValue<quint32>();
        const TPixelFormat format = FormatOf(bits, compression);
        const bool compressed = compression != Plain && compression != WithMasks;
        // The last row may lack its padding.
        const qint64 rowLength = (width * bits + 31) / 32 * 4, lastRowLength = (width * bits + 7) / 8;
        const bool possible = width > 0 && height > 0 && width <= MaxPicturePixels / height;
        if (possible && (compressed || start + rowLength * (height - 1) + lastRowLength <= file.size()))
            return format;
    } catch (const EReadError&) {
    }
    throw EInvalidGraphic(QStringLiteral("Bitmap image is not valid"));
}

QByteArray ToBitmapFile(const TStoredPixels& rows) {
    constexpr quint32 fileHeaderSize = 14, plainHeaderSize = 40, headerSizeWithMasks = 108;
    const bool masks = rows.Alpha || rows.Format == TPixelFormat::Bits16;
    const quint32 headerSize = masks ? headerSizeWithMasks : plainHeaderSize;
    const quint32 start = fileHeaderSize + headerSize + quint32(rows.Palette.size()) * 4;

    TMemoryStream file;
    file.WriteBytes("BM");
    file.WriteValue(start + quint32(rows.Bytes.size()));
    file.WriteValue<quint32>(0);
    file.WriteValue(start);

    file.WriteValue(headerSize);
    file.WriteValue<qint32>(rows.Width);
    file.WriteValue<qint32>(rows.Height); // positive: from bottom to top
    file.WriteValue<quint16>(1);
    file.WriteValue<quint16>(quint16(BitsPerPixel(rows.Format)));
    file.WriteValue(masks ? WithMasks : Plain);
    file.WriteValue(quint32(rows.Bytes.size()));
    file.WriteValue<qint32>(3780); // 96 dots per inch, by the metre
    file.WriteValue<qint32>(3780);
    file.WriteValue(quint32(rows.Palette.size()));
    file.WriteValue<quint32>(0);
    if (masks) {
        const std::array<quint32, 4> channels =
            rows.Alpha ? std::array<quint32, 4>{0xFF0000, 0xFF00, 0xFF, 0xFF000000}
                       : std::array<quint32, 4>{0xF800, 0x07E0, 0x001F, 0};
        for (const quint32 channel : channels)
            file.WriteValue(channel);
        file.WriteBytes(QByteArray(headerSizeWithMasks - plainHeaderSize - sizeof channels, '\0'));
    }
    for (const QRgb color : rows.Palette)
        file.WriteValue<quint32>(color & 0xFFFFFF);

    for (int y = rows.Height - 1; y >= 0; --y)
        file.WriteBuffer(rows.Bytes.constData() + qsizetype(y) * rows.RowLength(), rows.RowLength());
    return file.Content();
}
