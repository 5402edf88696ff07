#include "cxPCImages.h"

#include "ClearImage.h"
#include "Exceptions.h"
#include "cxGraphics.h"
#include "cxPCTexts.h"

#include <QTransform>

void RotateBitmap(TBitmap& bitmap, TcxPCRotation rotation) {
    static constexpr int degrees[] = {0, 270, 90, 180}; // clockwise
    if (rotation != TcxPCRotation::None)
        bitmap.SetImage(bitmap.FineImage().transformed(QTransform().rotate(degrees[int(rotation)])));
}

Owned<TBitmap> NewTransparentBitmap(TSize size) {
    auto bitmap = NewOwned<TBitmap>();
    bitmap->SetImage(ClearImage(size.Width, size.Height));
    return bitmap;
}

TcxPCImageList::TcxPCImageList() {
    Link_.OnChange = [this] { OnChange(); };
}

TImageList* TcxPCImageList::BaseImages() const {
    return static_cast<TImageList*>(Link_.List());
}

void TcxPCImageList::SetBaseImages(TImageList* images) {
    if (images == BaseImages())
        return;
    Link_.SetList(images);
    OnChange();
}

TSize TcxPCImageList::ImageSize() const {
    const TImageList* images = BaseImages();
    if (!images || images->Width() <= 0 || images->Height() <= 0)
        return {};
    return {images->Width(), images->Height()};
}

void TcxPCImageList::Draw(TcxCanvas& canvas, TPoint place, int index, bool enabled) const {
    const QString method = QStringLiteral("TcxPCImageList.Draw: ");
    if (!HasImages())
        throw Exception(method + ResolveResourceString(BaseImagesNotAssignedText));
    const int count = BaseImages()->Count();
    if (index < 0 || index >= count)
        throw Exception(method + ResolveResourceString(ImageIndexText).arg(index).arg(count - 1));
    const auto picture = NewTransparentBitmap(ImageSize());
    BaseImages()->Draw(picture->Canvas(), 0, 0, index, enabled);
    RotateBitmap(*picture, Rotation);
    canvas.PlaceGraphic(place.X, place.Y, *picture);
}
