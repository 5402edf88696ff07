#include "HtmlGif1.h"

#include "Bitmap.h"
#include "ByteReader.h"

namespace {

[[noreturn]] void Fail(const QString& text) {
    throw EInvalidGraphicOperation(QStringLiteral("TGif: ") + text);
}

using TColorTable = QList<QRgb>; // shared by the pictures that have no own one

struct TGraphicControl {
    int Disposal = 0;
    int Delay = 0;
    int Transparent = -1; // an index; -1: none
};

struct TImage {
    TRect Bounds;
    TColorTable Colors;
    TGraphicControl Control;
    QByteArray Pixels; // an index for each
};

constexpr int MaxCodes = 4096;
constexpr int MaxCodeSize = 12;

// Puts pixels into rows; those of an interlaced picture come in four passes.
class TRows {
public:
    TRows(QByteArray& pixels, TSize size, bool interlaced)
        : Pixels_(pixels), Size_(size), Pass_(interlaced ? 0 : Passes) {}

    bool Full() const { return Row_ >= Size_.Height; }

    void Add(char pixel) {
        if (Full())
            return;
        Pixels_[qsizetype(Row_) * Size_.Width + Column_] = pixel;
        if (++Column_ == Size_.Width)
            NextRow();
    }

private:
    static constexpr int Passes = 4;

    void NextRow() {
        constexpr int steps[] = {8, 8, 4, 2, 1};
        constexpr int starts[] = {0, 4, 2, 1};
        Column_ = 0;
        Row_ += steps[Pass_];
        while (Row_ >= Size_.Height && Pass_ < Passes - 1)
            Row_ = starts[++Pass_];
    }

    QByteArray& Pixels_;
    TSize Size_;
    int Pass_;
    int Row_ = 0;
    int Column_ = 0;
};

// Codes of growing length stand for strings of pixels; each new one is an old one and a pixel more.
class TLzwDecoder {
public:
    TLzwDecoder(const QByteArray& data, int minimumSize) : Data_(data), MinimumSize_(minimumSize) {
        if (minimumSize >= MaxCodeSize)
            Fail(QStringLiteral("Invalid LZW Code Size"));
        for (size_t code = 0; code < MaxCodes; ++code)
            First_[code] = char(code);
        Reset();
    }

    void Decode(TRows& rows);

private:
    int Clear() const { return 1 << MinimumSize_; }
    int End() const { return Clear() + 1; }

    void Reset() {
        CodeSize_ = MinimumSize_ + 1;
        Next_ = End() + 1;
        Previous_ = -1;
    }
    int ReadCode();
    void Output(int code, TRows& rows) const;
    void Add(char suffix);

    const QByteArray& Data_;
    int MinimumSize_;
    qsizetype Position_ = 0;
    quint32 Bits_ = 0;
    int BitCount_ = 0;
    int CodeSize_ = 0;
    int Next_ = 0;
    int Previous_ = -1; // none after a clear code
    std::array<qint16, MaxCodes> Prefix_{};
    std::array<char, MaxCodes> Suffix_{};
    std::array<char, MaxCodes> First_; // pixel of the code's string
    bool Exhausted_ = false;
};

int TLzwDecoder::ReadCode() {
    while (BitCount_ < CodeSize_) {
        if (Position_ >= Data_.size()) {
            Exhausted_ = true;
            return End();
        }
        Bits_ |= quint32(uchar(Data_[Position_++])) << BitCount_;
        BitCount_ += 8;
    }
    const int code = int(Bits_ & ((1u << CodeSize_) - 1));
    Bits_ >>= CodeSize_;
    BitCount_ -= CodeSize_;
    return code;
}

void TLzwDecoder::Output(int code, TRows& rows) const {
    if (rows.Full()) // else decoding a short file could take hours
        return;
    std::array<char, MaxCodes> string;
    size_t length = 0;
    for (; code > End(); code = Prefix_[size_t(code)])
        string[length++] = Suffix_[size_t(code)];
    string[length++] = char(code);
    for (size_t i = length; i-- > 0;)
        rows.Add(string[i]);
}

void TLzwDecoder::Add(char suffix) {
    if (Previous_ < 0 || Next_ >= MaxCodes)
        return;
    Prefix_[size_t(Next_)] = qint16(Previous_);
    Suffix_[size_t(Next_)] = suffix;
    First_[size_t(Next_)] = First_[size_t(Previous_)];
    if (++Next_ == 1 << CodeSize_ && CodeSize_ < MaxCodeSize)
        ++CodeSize_;
}

void TLzwDecoder::Decode(TRows& rows) {
    for (int code = ReadCode(); code != End(); code = ReadCode()) {
        if (code == Clear()) {
            Reset();
            while (code == Clear())
                code = ReadCode();
            if (code == End() && !Exhausted_)
                Fail(QStringLiteral("Invalid LZW Data Format"));
            if (code == End())
                return;
            Previous_ = code < Clear() ? code : 0;
            Output(Previous_, rows);
        } else if (code < Next_) {
            Add(First_[size_t(code)]);
            Output(code, rows);
            Previous_ = code;
        } else if (code == Next_ && Previous_ >= 0 && Next_ < MaxCodes) {
            Add(First_[size_t(Previous_)]);
            Output(code, rows);
            Previous_ = code;
        } else {
            Fail(QStringLiteral("Invalid LZW Data Format"));
        }
    }
}

} // namespace

struct TGif::TData {
    TSize Screen;
    std::vector<TImage> Images;
    int LoopCount = -1;

    TColorTable ReadColors(TByteReader& file, int packed) const;
    QByteArray ReadBlocks(TByteReader& file) const;
    void ReadImage(TByteReader& file, const TColorTable& global, TGraphicControl control);
    void ReadExtension(TByteReader& file, std::optional<TGraphicControl>& control);
    const TImage& Image(int index) const;
};

TGif::TGif() : Data_(std::make_unique<TData>()) {}
TGif::~TGif() = default;

TColorTable TGif::TData::ReadColors(TByteReader& file, int packed) const {
    TColorTable colors(2 << (packed & 7));
    for (QRgb& color : colors) {
        const int red = file.Byte();
        const int green = file.Byte();
        color = qRgb(red, green, file.Byte());
    }
    return colors;
}

QByteArray TGif::TData::ReadBlocks(TByteReader& file) const {
    QByteArray data;
    for (int size = file.Byte(); size > 0; size = file.Byte()) {
        if (!file.Has(size))
            Fail(QStringLiteral("Unexpected end of file"));
        data += file.Take(size);
    }
    return data;
}

void TGif::TData::ReadImage(TByteReader& file, const TColorTable& global, TGraphicControl control) {
    const int left = file.LittleWord();
    const int top = file.LittleWord();
    const int width = file.LittleWord();
    const int height = file.LittleWord();
    const int packed = file.Byte();
    TImage image{TRect::Bounds(left, top, width, height), global, control, {}};
    if (packed & 0x80)
        image.Colors = ReadColors(file, packed);
    if (image.Colors.isEmpty())
        Fail(QStringLiteral("No Local or Global Color Table for Image"));

    qint64 pixels = qint64(width) * height;
    for (const TImage& other : Images)
        pixels += other.Pixels.size();
    if (pixels > MaxPicturePixels)
        Fail(QStringLiteral("Invalid Bitmap Image"));
    const int codeSize = file.Byte();
    const QByteArray data = ReadBlocks(file);
    image.Pixels = QByteArray(qsizetype(width) * height, '\0');
    if (!image.Pixels.isEmpty()) {
        TRows rows(image.Pixels, {width, height}, packed & 0x40);
        TLzwDecoder(data, codeSize).Decode(rows);
    }
    Images.push_back(std::move(image));
}

void TGif::TData::ReadExtension(TByteReader& file, std::optional<TGraphicControl>& control) {
    const auto requireSize = [&](int size) {
        if (file.Byte() != size)
            Fail(QStringLiteral("Invalid Extension Block Size"));
    };
    const int label = file.Byte();
    switch (label) {
    case 0xF9: {
        requireSize(4);
        const int packed = file.Byte();
        TGraphicControl read{packed >> 2 & 3, file.LittleWord()};
        const int transparent = file.Byte();
        if (packed & 1)
            read.Transparent = transparent;
        if (file.Byte() != 0)
            Fail(QStringLiteral("Invalid Extension Block Terminator"));
        if (!control) // the first one counts
            control = read;
        break;
    }
    case 0xFE:
        ReadBlocks(file);
        break;
    case 0x01:
        requireSize(12);
        file.Skip(12);
        ReadBlocks(file);
        break;
    case 0xFF: {
        requireSize(11);
        const QByteArray application = file.Take(11).left(8);
        const int firstSize = TByteReader(file).Byte();
        const QByteArray data = ReadBlocks(file);
        if (application == "NETSCAPE" && firstSize == 3)
            LoopCount = uchar(data[1]) | uchar(data[2]) << 8;
        break;
    }
    default:
        Fail(QStringLiteral("unknown extension: ") +
             QString::number(label, 16).toUpper().rightJustified(4, QLatin1Char('0')));
    }
}

void TGif::LoadGif(const QByteArray& bytes) {
    Data_ = std::make_unique<TData>();
    TByteReader file(bytes);
    const QByteArray signature = file.Take(6).toUpper();
    if (signature != "GIF87A" && signature != "GIF89A")
        Fail(QStringLiteral("Invalid GIF Signature Code"));
    Data_->Screen.Width = file.LittleWord();
    Data_->Screen.Height = file.LittleWord();
    const int packed = file.Byte();
    file.Skip(2); // background and aspect ratio
    const TColorTable global = packed & 0x80 ? Data_->ReadColors(file, packed) : TColorTable();

    std::optional<TGraphicControl> control;
    for (int kind = file.Byte(); kind != 0 && kind != ';'; kind = file.Byte()) {
        if (kind == ',') {
            Data_->ReadImage(file, global, control.value_or(TGraphicControl()));
            control.reset();
        } else if (kind == '!') {
            const bool isComment = bytes.mid(file.Position(), 1) == "\xFE";
            try {
                Data_->ReadExtension(file, control);
            } catch (const EInvalidGraphicOperation&) {
                if (!isComment || Data_->Images.empty())
                    throw;
                break; // the file is cut off in a comment behind its pictures
            }
        } else {
            Fail(QStringLiteral("Unknown Graphics Operation Code"));
        }
    }
    if (Data_->Images.empty())
        Fail(QStringLiteral("No Image Description"));
}

const TImage& TGif::TData::Image(int index) const {
    if (index < 0 || index >= int(Images.size()))
        Fail(QStringLiteral("Value Out Of Range"));
    return Images[size_t(index)];
}

int TGif::ImageCount() const {
    return int(Data_->Images.size());
}

TSize TGif::ScreenSize() const {
    return Data_->Screen;
}

TRect TGif::ImageBounds(int index) const {
    return Data_->Image(index).Bounds;
}

int TGif::ImageDelay(int index) const {
    return std::max(1, Data_->Image(index).Control.Delay);
}

int TGif::ImageDisposal(int index) const {
    return Data_->Image(index).Control.Disposal;
}

int TGif::TransparentIndex(int index) const {
    return Data_->Image(index).Control.Transparent;
}

bool TGif::AnyTransparent() const {
    return std::any_of(Data_->Images.begin(), Data_->Images.end(),
                       [](const TImage& image) { return image.Control.Transparent >= 0; });
}

int TGif::LoopCount() const {
    return Data_->LoopCount;
}

QImage TGif::ComposeStrip() const {
    const auto [width, height] = Data_->Screen;
    if (width == 0 || height == 0 || qint64(width) * height * ImageCount() > MaxPicturePixels)
        Fail(QStringLiteral("Invalid Bitmap Image"));
    const TRect screen{0, 0, width, height};
    const bool isCovered = Data_->Images.front().Bounds.Intersected(screen) == screen;
    const bool isTransparent = AnyTransparent() || !isCovered;
    QImage strip(width * ImageCount(), height,
                 isTransparent ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    if (strip.isNull())
        Fail(QStringLiteral("Invalid Bitmap Image"));
    strip.fill(isTransparent ? Qt::transparent : Qt::black);

    for (int i = 0; i < ImageCount(); ++i) {
        const TImage& image = Data_->Images[size_t(i)];
        const TRect shown = image.Bounds.Intersected({0, 0, width, height});
        for (int y = shown.Top; y < shown.Bottom; ++y) {
            auto* row = reinterpret_cast<QRgb*>(strip.scanLine(y)) + qsizetype(i) * width;
            const char* pixels =
                image.Pixels.constData() + qsizetype(y - image.Bounds.Top) * image.Bounds.Width();
            for (int x = shown.Left; x < shown.Right; ++x) {
                const int index = uchar(pixels[x - image.Bounds.Left]);
                if (index != image.Control.Transparent)
                    row[x] = index < int(image.Colors.size()) ? image.Colors[index] : qRgb(0, 0, 0);
            }
        }
        if (i + 1 == ImageCount())
            break;
        for (int y = 0; y < height; ++y) { // the next frame begins with what this one leaves
            auto* row = reinterpret_cast<QRgb*>(strip.scanLine(y)) + qsizetype(i) * width;
            std::copy_n(row, width, row + width);
            if (isTransparent && image.Control.Disposal >= 2 && y >= shown.Top && y < shown.Bottom)
                std::fill(row + width + shown.Left, row + width + shown.Right, QRgb(0));
        }
    }
    return strip;
}
