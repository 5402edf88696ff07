#pragma once

#include "Canvas.h"
#include "Events.h"
#include "Objects.h"
#include "Streams.h"

// A picture of any kind.
class TGraphic : public TPersistent {
    Q_OBJECT

public:
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    virtual bool Empty() const = 0;
    virtual void DrawOn(TCanvas& canvas, const TRect& rect) const = 0;

    virtual void LoadFromStream(TStream& stream) = 0; // raises EInvalidGraphic and keeps the old picture
    virtual void SaveToStream(TStream& stream) const = 0;
    void LoadFromFile(const QString& fileName);
    void SaveToFile(const QString& fileName) const;

    bool Transparent() const { return Transparent_; }
    virtual void SetTransparent(bool transparent);

    TNotifyEvent OnChange;

protected:
    virtual void Changed();

private:
    bool Transparent_ = false;
};

enum class TPixelFormat { Device, Bits1, Bits4, Bits8, Bits15, Bits16, Bits24, Bits32 };
enum class TTransparentMode { Auto, Fixed }; // Auto: the colour of the bottom-left pixel

// A picture of pixels with a canvas of its own. New pixels are white.
class TBitmap : public TGraphic {
    Q_OBJECT

public:
    Q_INVOKABLE TBitmap();
    ~TBitmap() override;

    void Assign(const TPersistent* source) override;
    int Width() const override;
    int Height() const override;
    void SetSize(int width, int height);
    bool Empty() const override;
    void DrawOn(TCanvas& canvas, const TRect& rect) const override;
    void LoadFromStream(TStream& stream) override;
    void SaveToStream(TStream& stream) const override;

    TCanvas& Canvas();

    TPixelFormat PixelFormat() const;
    void SetPixelFormat(TPixelFormat format);
    bool Monochrome() const { return PixelFormat() == TPixelFormat::Bits1; }
    void SetMonochrome(bool monochrome);
    std::vector<QRgb> Palette() const;
    void SetPalette(const std::vector<QRgb>& palette);
    uchar* ScanLine(int row); // in the stored pixel format

    TTransparentMode TransparentMode() const;
    void SetTransparentMode(TTransparentMode mode);
    TColor TransparentColor() const;
    void SetTransparentColor(TColor color); // the mode becomes Fixed

    QImage Image() const;
    void SetImage(const QImage& image);

private:
    struct TData;
    std::unique_ptr<TData> Data_;
};
