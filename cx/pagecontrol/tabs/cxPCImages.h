#pragma once

#include "StandardImageLists.h"
#include "cxPCTypes.h"

class TcxCanvas;

void RotateBitmap(TBitmap& bitmap, TcxPCRotation rotation);
Owned<TBitmap> NewTransparentBitmap(TSize size);

// The images on tabs, turned as their text is.
class TcxPCImageList {
public:
    TcxPCImageList();

    TImageList* BaseImages() const;
    void SetBaseImages(TImageList* images);
    TcxPCRotation Rotation = TcxPCRotation::None;

    TSize ImageSize() const; // 0, 0 without images
    bool HasImages() const { return BaseImages() && BaseImages()->Count() > 0; }

    void Draw(TcxCanvas& canvas, TPoint place, int index, bool enabled) const;

    TEvent<> OnChange;

private:
    TChangeLink Link_;
};
