#pragma once

#include "Bitmap.h"

// A picture that is kept as the bytes of its file, together with the image they show.
class TFileGraphic : public TGraphic {
    Q_OBJECT

public:
    void Assign(const TPersistent* source) override; // of the same class; null empties it
    int Width() const override { return Content_.Size.Width; }
    int Height() const override { return Content_.Size.Height; }
    bool Empty() const override { return File_.isEmpty(); }
    void DrawOn(TCanvas& canvas, const TRect& rect) const override;
    void LoadFromBytes(const QByteArray& bytes) override;
    QByteArray SaveToBytes() const override;

    const QImage& Image() const { return Content_.Image; }

protected:
    struct TContent {
        TSize Size;
        QImage Image; // null when nothing can be painted
    };
    virtual TContent Decode(const QByteArray& file) const = 0; // raises EInvalidGraphic

    void AssignTo(TPersistent* target) const override; // a bitmap takes the image

private:
    QByteArray File_;
    TContent Content_;
    mutable Owned<TBitmap> Drawing_; // what is drawn, made when it is needed first
};
