#pragma once

#include "Canvas.h"
#include "Events.h"
#include "Objects.h"
#include "Streams.h"

// No picture has more pixels; larger ones are refused before anything is allocated.
inline constexpr qint64 MaxPicturePixels = 64'000'000;

// A picture of any kind. It keeps the bytes it was read from until it is changed, and saves just those.
class TGraphic : public TPersistent {
    Q_OBJECT

public:
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    virtual bool Empty() const = 0;
    virtual void DrawOn(TCanvas& canvas, const TRect& rect) const = 0;

    // Reads the rest of the stream. When that is no picture, raises EInvalidGraphic and keeps the old one.
    void LoadFromStream(TStream& stream);
    void SaveToStream(TStream& stream) const;
    virtual void SaveToFile(const QString& fileName) const;

    virtual void LoadFromBytes(const QByteArray& bytes) = 0;
    virtual QByteArray SaveToBytes() const = 0;

    bool Transparent() const { return Transparent_; }
    virtual void SetTransparent(bool transparent);

    TNotifyEvent OnChange;

protected:
    virtual void Changed();

    bool Transparent_ = false;
};

enum class TPixelFormat { Device, Bits1, Bits4, Bits8, Bits15, Bits16, Bits24, Bits32 };
enum class TTransparentMode { Auto, Fixed }; // Auto: the colour of the bottom-left pixel

// A picture of pixels with a canvas of its own. New pixels are white. It reads BMP and PNG; a picture with an
// alpha channel keeps it and is blended when drawn.
//
// The canvas draws in full colour whatever the pixel format: that shows in ScanLine, Palette and what is
// saved. Drawing on the canvas does not raise OnChange.
class TBitmap : public TGraphic {
    Q_OBJECT

public:
    Q_INVOKABLE TBitmap();
    ~TBitmap() override;

    void Assign(const TPersistent* source) override; // null empties it
    int Width() const override;
    int Height() const override;
    void SetSize(int width, int height); // keeps what still fits

    // Empties the bitmap, to be painted once and shown often. It is as fine as the finest screen, until its
    // pixels are asked for, as by ScanLine(): then there is one for each point.
    void SetSizeToPaint(int width, int height);
    bool Empty() const override;
    void DrawOn(TCanvas& canvas, const TRect& rect) const override;
    void SaveToFile(const QString& fileName) const override; // the extension tells whether as BMP or PNG
    void LoadFromBytes(const QByteArray& bytes) override;
    QByteArray SaveToBytes() const override;

    TCanvas& Canvas();

    TPixelFormat PixelFormat() const;
    void SetPixelFormat(TPixelFormat format);
    std::vector<QRgb> Palette() const;
    void SetPalette(const std::vector<QRgb>& palette); // pixels keep their index and take its new colour

    // Pixels in the colour of the canvas's brush turn white, all others black.
    void SetMonochrome(bool monochrome);
    bool Monochrome() const { return PixelFormat() == TPixelFormat::Bits1; }

    // A row in the pixel format, to read and write until the bitmap is used in another way.
    uchar* ScanLine(int row);

    TTransparentMode TransparentMode() const;
    TColor TransparentColor() const;
    void SetTransparentColor(TColor color); // the mode becomes Fixed; clDefault: Auto
    QImage Mask() const; // of one bit, white where the picture is transparent by its colour

    bool SmoothStretch = false; // in another size; else each pixel is the nearest one

    QImage Image() const; // of one bit when monochrome, else of 32

    // An image of one bit makes the bitmap monochrome. An image with several pixels for each point tells so
    // by its device pixel ratio: it is shown as it is, until the pixels are asked for.
    void SetImage(const QImage& image);
    QImage FineImage() const;               // as it is shown
    void SetFineImage(const QImage& image); // the same picture, in more pixels than in its file

private:
    QImage PictureToDraw(QSize size) const;

    struct TData;
    std::unique_ptr<TData> Data_;
};

// The picture with all pixels of one colour made transparent. clDefault stands for the bottom-left pixel's
// colour, unless the picture has an alpha channel: then nothing more is transparent.
QImage WithTransparentColor(const QImage& image, TColor color);
