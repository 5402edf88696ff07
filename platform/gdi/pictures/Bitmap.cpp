#include "Bitmap.h"

#include "BitmapFile.h"
#include "ChangeAll.h"
#include "Exceptions.h"
#include "FileNames.h"
#include "ImageReader.h"
#include "Text.h"

#include <QBuffer>
#include <QPainter>

#include <algorithm>
#include <optional>
#include <utility>

void TGraphic::LoadFromStream(TStream& stream) {
    LoadFromBytes(stream.ReadBytes(stream.Size() - stream.Position()));
}

void TGraphic::SaveToStream(TStream& stream) const {
    stream.WriteBytes(SaveToBytes());
}

void TGraphic::SaveToFile(const QString& fileName) const {
    WriteWholeFile(fileName, SaveToBytes());
}

void TGraphic::SetTransparent(bool transparent) {
    if (transparent == Transparent_)
        return;
    Transparent_ = transparent;
    Changed();
}

void TGraphic::Changed() {
    OnChange(this);
}

namespace {

void CheckPixels(qint64 width, qint64 height) {
    if (width * height > MaxPicturePixels)
        throw EOutOfResources(QStringLiteral("The picture is too large"));
}

QImage WhiteImage(int width, int height, QImage::Format format) {
    if (width < 0 || height < 0)
        throw EInvalidGraphicOperation(QStringLiteral("Bitmap image is not valid"));
    CheckPixels(width, height);
    QImage image(width, height, format);
    if (width > 0 && height > 0) {
        if (image.isNull())
            throw EOutOfResources(QStringLiteral("Out of memory for a picture"));
        image.fill(Qt::white);
    }
    return image;
}

// For images of 32 bits.
template <class F>
void ChangePixels(QImage& image, F changed) {
    for (int y = 0; y < image.height(); ++y)
        ChangeAll(std::span(reinterpret_cast<QRgb*>(image.scanLine(y)), image.width()), changed);
}

} // namespace

QImage WithTransparentColor(const QImage& image, TColor color) {
    if (image.isNull() || (color == clDefault && image.hasAlphaChannel()))
        return image;
    const QRgb clear = color == clDefault ? image.pixel(0, image.height() - 1) : ToQColor(color).rgb();
    QImage result = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    ChangePixels(result, [clear](QRgb pixel) { return pixel == clear ? 0 : pixel; });
    return result;
}

// The pixels are in Surface, with 32 bits each. After ScanLine() they are in Rows, in the pixel format, as
// the caller may write to them.
struct TBitmap::TData {
    class TBitmapCanvas : public TCanvas {
    public:
        explicit TBitmapCanvas(TData& data) : Data_(data) {}

        TDeviceContext& Context() override {
            Data_.NeedSurface();
            Data_.Surface.Touched = {}; // what to show next; no bitmap needs it
            return Data_.Context;
        }

    private:
        TData& Data_;
    };

    TSurface Surface;
    std::optional<TStoredPixels> Rows;
    TPixelFormat Format = TPixelFormat::Device;
    std::vector<QRgb> Palette; // empty: made from the picture's colours when one is needed
    TTransparentMode TransparentMode = TTransparentMode::Auto;
    TColor TransparentColor = clWhite;

    QByteArray File;    // what the picture was read from
    qint64 FileKey = 0; // the image's cacheKey() then: drawing on it changes that

    // How the bitmap was last drawn, and the resulting image.
    struct TDrawing {
        qint64 ImageKey = 0;
        QSize Size;
        std::optional<QRgb> Clear; // the transparent colour; 0: that of the bottom-left pixel
        bool Monochrome = false;
        bool operator==(const TDrawing&) const = default;
    };
    TDrawing Drawing;
    QImage Drawn;

    TDeviceContext Context;
    std::unique_ptr<TBitmapCanvas> Canvas;

    QByteArray ToBmp() {
        const QImage& image = NeedImage();
        TPixelFormat format = Format;
        if (format == TPixelFormat::Device)
            format = image.hasAlphaChannel() ? TPixelFormat::Bits32 : TPixelFormat::Bits24;
        return ToBitmapFile(ToStoredPixels(image, format, Palette));
    }

    TCanvas& NeedCanvas() {
        if (!Canvas)
            Canvas = std::make_unique<TBitmapCanvas>(*this);
        return *Canvas;
    }

    void SetImage(const QImage& image, int density = 1) {
        Surface.Density = density;
        Rows.reset();
        Drawing = {};
        Drawn = {};
        Surface.Image = image.convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                                      : QImage::Format_RGB32);
        Surface.Image.setDevicePixelRatio(1); // painters on it count in pixels
        Context = TDeviceContext(Surface, {}, Surface.Area());
    }

    const QImage& NeedSurface() {
        if (Rows)
            Surface.Image = ToImage(*std::exchange(Rows, std::nullopt));
        return Surface.Image;
    }

    const QImage& NeedImage() { // of one pixel for each point
        if (NeedSurface(); Surface.Density > 1) {
            const bool isFile = Surface.Image.cacheKey() == FileKey;
            SetImage(
                Surface.Image.scaled(Surface.Area().size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
            if (isFile)
                FileKey = Surface.Image.cacheKey();
        }
        return Surface.Image;
    }

    TStoredPixels& NeedRows() {
        if (!Rows)
            Rows = ToStoredPixels(NeedImage(), Format, Palette);
        return *Rows;
    }

    TColor ColorToClear() const {
        return TransparentMode == TTransparentMode::Auto ? clDefault : TransparentColor;
    }
};

TBitmap::TBitmap() : Data_(std::make_unique<TData>()) {}

TBitmap::~TBitmap() = default;

void TBitmap::Assign(const TPersistent* source) {
    const auto* bitmap = dynamic_cast<const TBitmap*>(source);
    if (source && !bitmap) {
        TGraphic::Assign(source);
        return;
    }
    if (!bitmap) {
        SetImage({});
        return;
    }
    if (bitmap == this)
        return;
    TData& other = *bitmap->Data_;
    Data_->SetImage(other.NeedSurface(), other.Surface.Density);
    Data_->Format = other.Format;
    Data_->Palette = other.Palette;
    Data_->TransparentMode = other.TransparentMode;
    Data_->TransparentColor = other.TransparentColor;
    Data_->File = other.File;
    Data_->FileKey = other.FileKey;
    Transparent_ = bitmap->Transparent_;
    SmoothStretch = bitmap->SmoothStretch;
    Changed();
}

int TBitmap::Width() const {
    return Data_->Surface.Area().width();
}

int TBitmap::Height() const {
    return Data_->Surface.Area().height();
}

bool TBitmap::Empty() const {
    return Data_->Surface.Image.isNull();
}

void TBitmap::SetSize(int width, int height) {
    if (width == Width() && height == Height())
        return;
    const QImage& old = Data_->NeedImage();
    QImage image = WhiteImage(width, height, old.isNull() ? QImage::Format_RGB32 : old.format());
    if (!image.isNull()) {
        QPainter painter(&image);
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        painter.drawImage(0, 0, old);
    }
    Data_->SetImage(image);
    Changed();
}

void TBitmap::SetSizeToPaint(int width, int height) {
    const int density = ScreenDensity();
    Data_->SetImage(WhiteImage(width * density, height * density, QImage::Format_RGB32), density);
    Changed();
}

void TBitmap::DrawOn(TCanvas& canvas, const TRect& rect) const {
    if (Empty())
        return;
    if (Data_->Surface.Density > 1 && !Transparent() && !Monochrome())
        return canvas.CopyRect(rect, Data_->NeedCanvas(), {0, 0, Width(), Height()});

    const int density = canvas.Context().Density();
    const qint64 pixels = qint64(rect.Width()) * rect.Height() * density * density;
    const bool smooth = SmoothStretch && !rect.Empty() && pixels <= MaxPicturePixels;
    const QImage image =
        PictureToDraw(smooth ? QSize(rect.Width(), rect.Height()) * density : QSize(Width(), Height()));
    canvas.DrawImage(rect, image, image.rect(), canvas.CopyMode);
}

// Kept until the bitmap changes or is drawn in another way, unless it would take too much memory.
QImage TBitmap::PictureToDraw(QSize size) const {
    constexpr qint64 maxKeptPixels = 10'000'000;

    TData::TDrawing drawing;
    drawing.ImageKey = Data_->NeedImage().cacheKey();
    drawing.Size = size;
    drawing.Monochrome = Monochrome();
    const TColor clear = Data_->ColorToClear();
    if (Transparent())
        drawing.Clear = clear == clDefault ? 0 : ToQColor(clear).rgb();
    if (drawing == Data_->Drawing)
        return Data_->Drawn;

    QImage image = Transparent() ? WithTransparentColor(Image(), clear) : Image();
    if (size != image.size())
        image = image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const bool isNew = image.cacheKey() != drawing.ImageKey;
    if (isNew && qint64(size.width()) * size.height() <= maxKeptPixels) {
        Data_->Drawing = drawing;
        Data_->Drawn = image;
    }
    return image;
}

void TBitmap::LoadFromBytes(const QByteArray& bytes) {
    TPixelFormat format = TPixelFormat::Device;
    QImage image;
    if (bytes.startsWith("BM")) {
        format = CheckBitmapFile(bytes);
        image = ReadImage(bytes, "bmp");
        // Qt leaves the lowest bits of 16-bit colours at 0, so that white would be grey.
        if (BitsPerPixel(format) == 16)
            image = ToImage(ToStoredPixels(image, format, {}));
    } else {
        image = ReadImage(bytes, "png");
    }
    const QList<QRgb> palette = format == TPixelFormat::Device ? QList<QRgb>() : image.colorTable();
    Data_->SetImage(image);
    Data_->Format = format;
    Data_->Palette = {palette.begin(), palette.end()};
    Data_->File = bytes;
    Data_->FileKey = Data_->Surface.Image.cacheKey();
    Changed();
}

QByteArray TBitmap::SaveToBytes() const {
    if (Empty())
        throw EInvalidGraphicOperation(QStringLiteral("There is no picture to save"));
    if (!Data_->File.isEmpty() && Data_->NeedSurface().cacheKey() == Data_->FileKey)
        return Data_->File;
    return Data_->ToBmp();
}

void TBitmap::SaveToFile(const QString& fileName) const {
    QByteArray bytes = SaveToBytes();
    const bool isBmp = bytes.startsWith("BM");
    const QString extension = ExtractFileExt(fileName);
    if (isBmp && SameName(extension, u".png")) {
        bytes.clear();
        QBuffer png(&bytes);
        Image().save(&png, "png");
    } else if (!isBmp && SameName(extension, u".bmp")) {
        bytes = Data_->ToBmp();
    }
    WriteWholeFile(fileName, bytes);
}

TCanvas& TBitmap::Canvas() {
    return Data_->NeedCanvas();
}

TPixelFormat TBitmap::PixelFormat() const {
    return Data_->Format;
}

void TBitmap::SetPixelFormat(TPixelFormat format) {
    if (format == Data_->Format)
        return;
    Data_->NeedImage();
    Data_->Format = format;
    Data_->Palette.clear();
    Data_->File.clear();
    Changed();
}

void TBitmap::SetMonochrome(bool monochrome) {
    if (monochrome == Monochrome())
        return;
    if (monochrome) {
        const QRgb white = ToQColor(Canvas().Brush.Color()).rgb();
        QImage image = Data_->NeedImage().convertToFormat(QImage::Format_RGB32);
        ChangePixels(image,
                     [white](QRgb pixel) { return (pixel | 0xFF000000) == white ? 0xFFFFFFFF : 0xFF000000; });
        Data_->SetImage(image);
    }
    SetPixelFormat(monochrome ? TPixelFormat::Bits1 : TPixelFormat::Device);
}

std::vector<QRgb> TBitmap::Palette() const {
    if (Data_->Rows)
        return Data_->Rows->Palette;
    if (Data_->Palette.empty() && BitsPerPixel(Data_->Format) <= 8)
        return PaletteFor(Data_->Surface.Image, Data_->Format);
    return Data_->Palette;
}

void TBitmap::SetPalette(const std::vector<QRgb>& palette) {
    if (!Empty() && BitsPerPixel(Data_->Format) <= 8)
        Data_->NeedRows().Palette = palette;
    Data_->Palette = palette;
    Data_->File.clear();
    Changed();
}

uchar* TBitmap::ScanLine(int row) {
    if (row < 0 || row >= Height())
        throw EInvalidGraphicOperation(QStringLiteral("Scan line index out of range"));
    TStoredPixels& rows = Data_->NeedRows();
    return reinterpret_cast<uchar*>(rows.Bytes.data()) + qsizetype(row) * rows.RowLength();
}

TTransparentMode TBitmap::TransparentMode() const {
    return Data_->TransparentMode;
}

TColor TBitmap::TransparentColor() const {
    if (Data_->TransparentMode == TTransparentMode::Fixed || Empty())
        return Data_->TransparentColor;
    return FromQColor(Data_->NeedImage().pixel(0, Height() - 1));
}

void TBitmap::SetTransparentColor(TColor color) {
    Data_->TransparentMode = color == clDefault ? TTransparentMode::Auto : TTransparentMode::Fixed;
    if (color != clDefault)
        Data_->TransparentColor = color;
    Changed();
}

QImage TBitmap::Mask() const {
    QImage mask = WithTransparentColor(Data_->NeedImage(), Data_->ColorToClear());
    ChangePixels(mask, [](QRgb pixel) { return qAlpha(pixel) == 0 ? 0xFFFFFFFF : 0xFF000000; });
    return ToIndexedImage(mask, TPixelFormat::Bits1, {});
}

QImage TBitmap::Image() const {
    const QImage& image = Data_->NeedImage();
    return Monochrome() ? ToIndexedImage(image, TPixelFormat::Bits1, Data_->Palette) : image;
}

void TBitmap::SetImage(const QImage& image) {
    CheckPixels(image.width(), image.height());
    const QList<QRgb> palette = image.depth() == 1 ? image.colorTable() : QList<QRgb>();
    Data_->SetImage(image, int(image.devicePixelRatio()));
    Data_->Format = image.depth() == 1 ? TPixelFormat::Bits1 : TPixelFormat::Device;
    Data_->Palette = {palette.begin(), palette.end()};
    Changed();
}

void TBitmap::SetFineImage(const QImage& image) {
    const QByteArray file = Data_->File;
    QImage fine = image;
    fine.setDevicePixelRatio(std::max(image.width() / std::max(Width(), 1), 1));
    SetImage(fine);
    Data_->File = file;
    Data_->FileKey = Data_->Surface.Image.cacheKey();
}

QImage TBitmap::FineImage() const {
    if (Data_->Surface.Density == 1)
        return Image();
    QImage image = Data_->NeedSurface();
    image.setDevicePixelRatio(Data_->Surface.Density);
    return image;
}
