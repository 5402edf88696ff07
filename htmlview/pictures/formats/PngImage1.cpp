#include "PngImage1.h"

#include "ByteReader.h"
#include "PNGZLIB1.h"
#include "Pictures.h"

#include <cmath>
#include <zlib.h>

EPNGImageException::EPNGImageException(const QString& text)
    : Exception(QStringLiteral("Portable Network Graphics format handler error\r\n\r\n") + text) {}

namespace {

constexpr char Signature[] = "\x89PNG\r\n\x1A\n";

[[noreturn]] void Fail(const char* text) {
    throw EPNGImageException(QString::fromLatin1(text));
}
constexpr char Corrupted[] = "Can't read the PNG image, it has corrupted data. ";

enum TPngColors { pcGray = 0, pcRgb = 2, pcPalette = 3, pcGrayAlpha = 4, pcRgbAlpha = 6 };

int ChannelsOf(int colors) {
    return colors == pcRgb ? 3 : colors == pcGrayAlpha ? 2 : colors == pcRgbAlpha ? 4 : 1;
}

quint32 Crc(const QByteArray& type, const QByteArray& data) {
    uLong crc = crc32(0, reinterpret_cast<const Bytef*>(type.constData()), uInt(type.size()));
    return quint32(crc32(crc, reinterpret_cast<const Bytef*>(data.constData()), uInt(data.size())));
}

QByteArray BigLong(quint32 number) {
    QByteArray bytes;
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += char(number >> shift);
    return bytes;
}

const TPngChunk* Find(const std::vector<TPngChunk>& chunks, const char* type) {
    const auto chunk =
        std::find_if(chunks.begin(), chunks.end(), [&](const TPngChunk& item) { return item.Type == type; });
    return chunk == chunks.end() ? nullptr : &*chunk;
}

// All chunks in their order; the image data are joined into one.
std::vector<TPngChunk> ReadChunks(const QByteArray& bytes) {
    if (!bytes.startsWith(Signature))
        Fail("Invalid Portable Graphics Network image, it has an invalid file header.");
    std::vector<TPngChunk> chunks;
    std::optional<size_t> data; // where the image data are
    TByteReader file(bytes);
    file.Skip(8);
    while (!file.AtEnd() && (chunks.empty() || chunks.back().Type != "IEND")) {
        const quint32 length = file.BigLong();
        if (!file.Has(qint64(length) + 8))
            Fail(Corrupted);
        TPngChunk chunk{file.Take(4), {}};
        static const QList<QByteArray> known{"IEND", "IHDR", "gAMA", "IDAT", "PLTE", "tEXt", "tRNS"};
        const bool isCritical = !(chunk.Type[0] & 0x20);
        if (isCritical && !known.contains(chunk.Type))
            Fail("The currently being loaded image contains critical(s) chunk(s) not reconized by the "
                 "decoder.");
        chunk.Data = file.Take(length);
        if (file.BigLong() != Crc(chunk.Type, chunk.Data))
            Fail(Corrupted);
        if (chunk.Type == "IDAT" && data) {
            chunks[*data].Data += chunk.Data;
            continue;
        }
        if (chunk.Type == "IDAT")
            data = chunks.size();
        chunks.push_back(std::move(chunk));
    }
    if (chunks.empty() || chunks.front().Type != "IHDR")
        Fail("This PNG image is invalid, the IHDR chunk is either not present or it isn't the first chunk.");
    if (!data)
        Fail("The current image being loaded has no data and could not be loaded.");
    return chunks;
}

// How the file's brightness becomes the screen's, and back.
struct TGamma {
    std::array<uchar, 256> Table;
    std::array<uchar, 256> Inverse;

    explicit TGamma(const std::vector<TPngChunk>& chunks) {
        for (int i = 0; i < 256; ++i)
            Table[size_t(i)] = Inverse[size_t(i)] = uchar(i);
        const TPngChunk* chunk = Find(chunks, "gAMA");
        const quint32 gamma = chunk && chunk->Data.size() >= 4 ? TByteReader(chunk->Data).BigLong() : 0;
        if (gamma == 0)
            return;
        for (int i = 0; i < 256; ++i)
            Table[size_t(i)] = uchar(std::lround(255 * std::pow(i / 255.0, 1 / (gamma / 100000.0 * 2.2))));
        int from = 0;
        for (int wanted = 0; wanted < 256; ++wanted) { // the last of the values that come nearest
            while (from < 255 &&
                   std::abs(Table[size_t(from) + 1] - wanted) <= std::abs(Table[size_t(from)] - wanted))
                ++from;
            Inverse[size_t(wanted)] = uchar(from);
        }
    }

    QRgb Color(int red, int green, int blue) const {
        return qRgb(Table[size_t(red)], Table[size_t(green)], Table[size_t(blue)]);
    }
};

int Paeth(int left, int above, int corner) {
    const int estimate = left + above - corner;
    const int byLeft = std::abs(estimate - left);
    const int byAbove = std::abs(estimate - above);
    const int byCorner = std::abs(estimate - corner);
    return byLeft <= byAbove && byLeft <= byCorner ? left : byAbove <= byCorner ? above : corner;
}

// The byte that a filter predicts from the bytes around it.
int Predicted(int filter, const QByteArray& row, const QByteArray& above, qsizetype i, int step) {
    const int left = i >= step ? uchar(row[i - step]) : 0;
    const int up = uchar(above[i]);
    const int corner = i >= step ? uchar(above[i - step]) : 0;
    switch (filter) {
    case 0:
        return 0;
    case 1:
        return left;
    case 2:
        return up;
    case 3:
        return (left + up) / 2;
    case 4:
        return Paeth(left, up, corner);
    default:
        Fail("The image could not be loaded because it uses an unknown set of filter types.");
    }
}

// A picture as the file has it: indexes with their colours, or RGB pixels.
struct TPngPixels {
    int Width = 0;
    int Height = 0;
    int Bits = 8;              // of a pixel: 1, 4, 8 or 24
    std::vector<QRgb> Palette; // of up to 8 bits
    std::vector<quint32> Pixels;
    std::vector<uchar> Opacity; // of each; empty: nothing can be seen through
    std::optional<QRgb> TransparentColor;
};

class TPngDecoder {
public:
    explicit TPngDecoder(const std::vector<TPngChunk>& chunks) : Chunks_(chunks), Gamma_(chunks) {}

    std::function<void(int percent, const TRect& added)> OnProgress = [](int, const TRect&) {};

    TPngPixels Decode();

private:
    void ReadHeader();
    void MakePalette();
    void FindTransparency();
    void ReadPass(TZDecompressionStream& data, int firstX, int firstY, int stepX, int stepY);
    int SampleAt(const QByteArray& row, int index, int channel) const;
    quint32 PixelAt(const QByteArray& row, int index) const;
    bool HasOpacity() const { return Colors_ == pcGrayAlpha || Colors_ == pcRgbAlpha; }
    uchar OpacityAt(const QByteArray& row, int index) const;

    const std::vector<TPngChunk>& Chunks_;
    TGamma Gamma_;
    TPngPixels Result_;
    QByteArray Transparency_; // the opacity of each colour of the palette, or the one colour that has none
    int Depth_ = 0;
    int Colors_ = 0;
    int Interlace_ = 0;
};

void TPngDecoder::ReadHeader() {
    const QByteArray& data = Chunks_.front().Data;
    if (data.size() < 13)
        Fail(Corrupted);
    TByteReader header(data);
    const quint32 width = header.BigLong();
    const quint32 height = header.BigLong();
    Depth_ = header.Byte();
    Colors_ = header.Byte();
    header.Skip(2);
    Interlace_ = header.Byte();
    if (width == 0 || height == 0 || width > MaxPicturePixels / height)
        Fail(Corrupted);
    if (Colors_ != pcGray && Colors_ != pcRgb && Colors_ != pcPalette && Colors_ != pcGrayAlpha &&
        Colors_ != pcRgbAlpha)
        Fail("Could not read the image because it has an unknown color type.");
    if (Interlace_ > 1)
        Fail("The image has an unknown interlace method.");
    const bool isSmall = Depth_ == 1 || Depth_ == 2 || Depth_ == 4;
    const bool mayBeSmall = Colors_ == pcGray || Colors_ == pcPalette;
    if (!(isSmall && mayBeSmall) && Depth_ != 8 && !(Depth_ == 16 && Colors_ != pcPalette))
        Fail(Corrupted);
    Result_.Width = int(width);
    Result_.Height = int(height);
    Result_.Bits = Colors_ == pcRgb || Colors_ == pcRgbAlpha ? 24 : Depth_ == 1 ? 1 : Depth_ <= 4 ? 4 : 8;
}

// The 2-bit values 0 to 3 become the 4-bit values 0, 5, 10 and 15.
void TPngDecoder::MakePalette() {
    if (Result_.Bits == 24)
        return;
    const int levels = 1 << std::min(Depth_, 8);
    std::vector<QRgb> colors(size_t(levels), qRgb(0, 0, 0));
    if (Colors_ == pcPalette) {
        const TPngChunk* palette = Find(Chunks_, "PLTE");
        if (!palette)
            Fail("The current image requeries a palette but it is not avaliable.");
        if (palette->Data.size() % 3 != 0)
            Fail("The current image being loaded has an invalid palette!");
        for (int i = 0; i < std::min(levels, int(palette->Data.size() / 3)); ++i)
            colors[size_t(i)] = Gamma_.Color(uchar(palette->Data[3 * i]), uchar(palette->Data[3 * i + 1]),
                                             uchar(palette->Data[3 * i + 2]));
    } else {
        for (int i = 0; i < levels; ++i) {
            const int gray = int(std::lround(i * 255.0 / (levels - 1)));
            colors[size_t(i)] = Gamma_.Color(gray, gray, gray);
        }
    }
    Result_.Palette = colors;
    if (Depth_ != 2)
        return;
    Result_.Palette.assign(16, qRgb(0, 0, 0));
    for (size_t i = 0; i < 4; ++i)
        Result_.Palette[5 * i] = colors[i];
}

void TPngDecoder::FindTransparency() {
    const TPngChunk* chunk = Find(Chunks_, "tRNS");
    const bool isWhole = chunk && (Colors_ == pcPalette || chunk->Data.size() >= 2 * ChannelsOf(Colors_));
    if (!isWhole || HasOpacity() || chunk > Find(Chunks_, "IDAT"))
        return;
    Transparency_ = chunk->Data;
    if (Colors_ != pcRgb)
        return;
    const int at = Depth_ == 16 ? 0 : 1; // of two bytes each
    Result_.TransparentColor =
        Gamma_.Color(uchar(Transparency_[at]), uchar(Transparency_[at + 2]), uchar(Transparency_[at + 4]));
}

int TPngDecoder::SampleAt(const QByteArray& row, int index, int channel) const {
    const int at = index * ChannelsOf(Colors_) + channel;
    if (Depth_ == 16)
        return uchar(row[2 * at]) << 8 | uchar(row[2 * at + 1]);
    const int perByte = 8 / Depth_;
    const int shift = 8 - Depth_ * (at % perByte + 1);
    return uchar(row[at / perByte]) >> shift & ((1 << Depth_) - 1);
}

quint32 TPngDecoder::PixelAt(const QByteArray& row, int index) const {
    const auto sample = [&](int channel) { // of two bytes the higher one counts
        return SampleAt(row, index, channel) >> (Depth_ == 16 ? 8 : 0);
    };
    if (Result_.Bits == 24)
        return Gamma_.Color(sample(0), sample(1), sample(2));
    return quint32(Depth_ == 2 ? 5 * sample(0) : sample(0));
}

uchar TPngDecoder::OpacityAt(const QByteArray& row, int index) const {
    const int channels = ChannelsOf(Colors_);
    if (HasOpacity())
        return uchar(SampleAt(row, index, channels - 1) >> (Depth_ == 16 ? 8 : 0));
    if (Colors_ == pcPalette) {
        const int color = SampleAt(row, index, 0);
        return color < Transparency_.size() ? uchar(Transparency_[color]) : 255;
    }
    for (int i = 0; i < channels; ++i)
        if (SampleAt(row, index, i) != (uchar(Transparency_[2 * i]) << 8 | uchar(Transparency_[2 * i + 1])))
            return 255;
    return 0;
}

void TPngDecoder::ReadPass(TZDecompressionStream& data, int firstX, int firstY, int stepX, int stepY) {
    const int count = (Result_.Width - firstX + stepX - 1) / stepX;
    if (count <= 0)
        return;
    const int bits = ChannelsOf(Colors_) * Depth_;
    const int step = std::max(1, bits / 8);
    QByteArray above((qint64(count) * bits + 7) / 8, '\0');
    QByteArray row = above;
    for (int y = firstY; y < Result_.Height; y += stepY) {
        char filter = 0;
        if (data.Read(&filter, 1) < 1 || data.Read(row.data(), row.size()) < row.size())
            return; // the rest stays as it is
        for (qsizetype i = 0; i < row.size(); ++i)
            row[i] = char(row[i] + Predicted(uchar(filter), row, above, i, step));
        for (int i = 0; i < count; ++i) {
            const size_t at = size_t(y) * size_t(Result_.Width) + size_t(firstX + i * stepX);
            Result_.Pixels[at] = PixelAt(row, i);
            if (!Result_.Opacity.empty())
                Result_.Opacity[at] = OpacityAt(row, i);
        }
        std::swap(row, above);
        if (Interlace_ == 0)
            OnProgress(int((y + 1) * qint64(100) / Result_.Height), {0, y, Result_.Width, y + 1});
    }
}

TPngPixels TPngDecoder::Decode() {
    ReadHeader();
    MakePalette();
    FindTransparency();
    Result_.Pixels.assign(size_t(Result_.Width) * size_t(Result_.Height),
                          Result_.Bits == 24 ? qRgb(0, 0, 0) : 0);
    if (HasOpacity() || !Transparency_.isEmpty())
        Result_.Opacity.assign(Result_.Pixels.size(), 0);
    TMemoryStream compressed(Find(Chunks_, "IDAT")->Data);
    TZDecompressionStream data(compressed);
    if (Interlace_ == 0) {
        ReadPass(data, 0, 0, 1, 1);
    } else {
        constexpr int passes[][4] = {{0, 0, 8, 8}, {4, 0, 8, 8}, {0, 4, 4, 8}, {2, 0, 4, 4},
                                     {0, 2, 2, 4}, {1, 0, 2, 2}, {0, 1, 1, 2}};
        int done = 0;
        for (const auto& [firstX, firstY, stepX, stepY] : passes) {
            ReadPass(data, firstX, firstY, stepX, stepY);
            OnProgress(done++ * 100 / 6, {0, 0, Result_.Width, Result_.Height});
        }
    }
    return std::move(Result_);
}

// Rows of up to 8 bits for each pixel, packed from the left
void PackRow(uchar* line, const quint32* pixels, int width, int bits) {
    const int perByte = 8 / bits;
    std::fill_n(line, (width + perByte - 1) / perByte, uchar(0));
    for (int x = 0; x < width; ++x)
        line[x / perByte] |= uchar(pixels[x] << (8 - bits * (x % perByte + 1)));
}

// The row with the filter that makes it most repetitive. Short rows are not worth it.
QByteArray FilteredRow(const QByteArray& row, const QByteArray& above, int step) {
    QByteArray best = '\0' + row;
    if (row.size() <= 4)
        return best;
    int bestScore = 0;
    for (const int filter : {0, 1, 3, 4}) { // each but Up
        QByteArray filtered(1, char(filter));
        for (qsizetype i = 0; i < row.size(); ++i)
            filtered += char(row[i] - Predicted(filter, row, above, i, step));
        int score = 0;
        for (qsizetype i = 5; i < filtered.size(); ++i)
            score += filtered[i] == filtered[i - 1] && filtered[i] == filtered[i - 2] &&
                     filtered[i] == filtered[i - 3] && filtered[i] == filtered[i - 4];
        if (score > bestScore) {
            bestScore = score;
            best = filtered;
        }
    }
    return best;
}

QByteArray CompressedRows(const TBitmap& bitmap, int bits, const TGamma& gamma) {
    const QImage image = bitmap.Image().convertToFormat(QImage::Format_RGB32);
    const Owned<TBitmap> copy = NewOwned<TBitmap>(); // whose rows can be read
    copy->Assign(&bitmap);
    TMemoryStream compressed;
    TZCompressionStream data(compressed, TCompressionLevel::Default);
    QByteArray above((qint64(bitmap.Width()) * bits + 7) / 8, '\0');
    for (int y = 0; y < bitmap.Height(); ++y) {
        QByteArray row;
        if (bits != 24) {
            row = QByteArray(reinterpret_cast<const char*>(copy->ScanLine(y)), above.size());
        } else {
            const auto* line = reinterpret_cast<const QRgb*>(image.constScanLine(y));
            for (int x = 0; x < bitmap.Width(); ++x)
                for (const int part : {qRed(line[x]), qGreen(line[x]), qBlue(line[x])})
                    row += char(gamma.Inverse[size_t(part)]);
        }
        data.WriteBytes(FilteredRow(row, above, bits == 24 ? 3 : 1));
        above = row;
    }
    data.Finish();
    return compressed.Content();
}

} // namespace

QImage ReadPng(const QByteArray& bytes) {
    const TPngPixels png = TPngDecoder(ReadChunks(bytes)).Decode();
    const bool isOpaque = std::ranges::all_of(png.Opacity, [](uchar opacity) { return opacity == 255; });
    QImage image(png.Width, png.Height,
                 isOpaque ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        Fail(Corrupted);
    for (int y = 0; y < png.Height; ++y) {
        auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
        const size_t first = size_t(y) * size_t(png.Width);
        for (size_t x = 0; x < size_t(png.Width); ++x) {
            const quint32 pixel = png.Pixels[first + x];
            const QRgb color = png.Bits == 24 ? pixel : png.Palette[pixel];
            line[x] =
                isOpaque
                    ? color
                    : qPremultiply(qRgba(qRed(color), qGreen(color), qBlue(color), png.Opacity[first + x]));
        }
    }
    return image;
}

void RegisterPngPictures() {
    RegisterFileFormat(QStringLiteral("png"), QStringLiteral("Portable Network Graphics"),
                       ClassOf<TGraphic>::Of<TPNGImage>());
}

void TPNGImage::Assign(const TPersistent* source) {
    if (const auto* png = qobject_cast<const TPNGImage*>(source))
        Chunks_ = png->Chunks_;
    TBitmap::Assign(source);
}

void TPNGImage::LoadFromBytes(const QByteArray& bytes) {
    std::vector<TPngChunk> chunks = ReadChunks(bytes);
    TPngDecoder decoder(chunks);
    if (OnProgress)
        decoder.OnProgress = [this](int percent, const TRect& added) {
            OnProgress(this, percent, added, QStringLiteral("Drawing..."));
        };
    const TPngPixels png = decoder.Decode();
    Chunks_ = std::move(chunks);
    TBitmap picture; // OnChange tells of it when it is whole
    picture.SmoothStretch = SmoothStretch;
    picture.SetSize(png.Width, png.Height);
    picture.SetPixelFormat(png.Bits == 1   ? TPixelFormat::Bits1
                           : png.Bits == 4 ? TPixelFormat::Bits4
                           : png.Bits == 8 ? TPixelFormat::Bits8
                                           : TPixelFormat::Bits24);
    if (png.Bits != 24)
        picture.SetPalette(png.Palette);
    for (int y = 0; y < png.Height; ++y) {
        const quint32* pixels = png.Pixels.data() + size_t(y) * size_t(png.Width);
        uchar* line = picture.ScanLine(y);
        if (png.Bits != 24) {
            PackRow(line, pixels, png.Width, png.Bits);
            continue;
        }
        for (int x = 0; x < png.Width; ++x) {
            *line++ = uchar(qBlue(pixels[x]));
            *line++ = uchar(qGreen(pixels[x]));
            *line++ = uchar(qRed(pixels[x]));
        }
    }
    if (png.TransparentColor) {
        picture.SetTransparentColor(FromQColor(QColor(*png.TransparentColor)));
        picture.SetTransparent(true);
    }
    TBitmap::Assign(&picture);
}

QByteArray TPNGImage::SaveToBytes() const {
    const TGamma gamma(Chunks_);
    const TPixelFormat format = PixelFormat();
    const int bits = format == TPixelFormat::Bits1   ? 1
                     : format == TPixelFormat::Bits4 ? 4
                     : format == TPixelFormat::Bits8 ? 8
                                                     : 24;
    QByteArray file(Signature, 8);
    const auto write = [&](const QByteArray& type, const QByteArray& data) {
        file += BigLong(quint32(data.size())) + type + data + BigLong(Crc(type, data));
    };
    QByteArray header = BigLong(quint32(Width())) + BigLong(quint32(Height()));
    header += char(bits == 24 ? 8 : bits);
    header += char(bits == 24 ? pcRgb : pcPalette);
    write("IHDR", header + QByteArray(3, '\0'));

    // Other chunks of the file are written in their old places, except those whose type ends in a small
    // letter.
    auto next = Chunks_.begin();
    const auto writeOthers = [&](const char* until) {
        static const QList<QByteArray> own{"IHDR", "PLTE", "tRNS", "IDAT", "IEND"};
        for (; next != Chunks_.end() && next->Type != until; ++next)
            if (!own.contains(next->Type) && !(next->Type[3] & 0x20))
                write(next->Type, next->Data);
    };
    writeOthers(Find(Chunks_, "PLTE") ? "PLTE" : "IDAT");
    if (bits != 24) {
        QByteArray palette;
        for (const QRgb color : Palette())
            for (const int part : {qRed(color), qGreen(color), qBlue(color)})
                palette += char(gamma.Inverse[size_t(part)]);
        write("PLTE", palette);
    } else if (Transparent()) {
        const quint32 color = ColorToRGB(TransparentColor());
        QByteArray samples;
        for (int shift = 0; shift <= 16; shift += 8) {
            samples += '\0';
            samples += char(gamma.Inverse[color >> shift & 0xFF]);
        }
        write("tRNS", samples);
    }

    writeOthers("IDAT");
    write("IDAT", CompressedRows(*this, bits, gamma));
    writeOthers("IEND");
    write("IEND", {});
    return file;
}
