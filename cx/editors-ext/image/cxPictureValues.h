#pragma once

#include "Pictures.h"
#include "Variant.h"

#include <QCache>

namespace cxPictureValues {
Q_NAMESPACE

enum TcxImageTransparency { gtDefault, gtOpaque, gtTransparent };
Q_ENUM_NS(TcxImageTransparency)
} // namespace cxPictureValues
using namespace cxPictureValues;

// How editors keep pictures in values: as the bytes of their files. Null: no picture.

// The class of pictures that values hold, as settings keep it. Without one they are bitmaps, and files of
// every kind may be loaded.
class TcxGraphicClassSetting {
public:
    ClassOf<TGraphic> Class = ClassOf<TGraphic>::Of<TBitmap>();

    QString Name() const { return Class ? Class.Name() : QString(); }
    bool SetName(const QString& name); // "": none. False: nothing has changed, as for unknown names
    ClassOf<TGraphic> OrBitmap() const { return Class ? Class : ClassOf<TGraphic>::Of<TBitmap>(); }

    // Forms store an empty name as another property, which says that it is empty.
    void DefineEmptyName(TFormFiler& filer, const QString& name, const std::function<void()>& empty) const;
};

// What can't be read leaves the picture empty. The first bytes may tell the length of the others.
void LoadPictureFromValue(TPicture& picture, ClassOf<TGraphic> graphicClass, const TVariant& value);
TVariant PictureToValue(const TPicture& picture);

// EInvalidGraphic for what can't be turned into that class; then the picture stays as it was.
void ConvertPicture(TPicture& picture, ClassOf<TGraphic> graphicClass);

void PrepareToShow(const TPicture& picture, TcxImageTransparency transparency); // also for stretching

// The largest rectangle with the proportions of the size, from the top left corner.
TRect FitRectProportionally(const TRect& rect, TSize size);

// The pictures that cells have shown lately, so that they are not decoded for each painting.
class TcxDecodedPictures {
public:
    // Null for values that hold no bytes.
    std::shared_ptr<const TPicture> PictureOf(const TVariant& value, ClassOf<TGraphic> graphicClass,
                                              TcxImageTransparency transparency);

private:
    static constexpr int MaxPixels = 16'000'000;

    QCache<QByteArray, std::shared_ptr<const TPicture>> Pictures_{MaxPixels};
    ClassOf<TGraphic> GraphicClass_; // of those that are kept
    TcxImageTransparency Transparency_ = gtDefault;
};
