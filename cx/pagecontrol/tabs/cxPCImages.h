#pragma once

#include "StandardImageLists.h"
#include "cxPCTypes.h"

class TcxCanvas;

void RotateBitmap(TBitmap& bitmap, TcxPCRotation rotation);

// The images on tabs, turned as their text is.
class TcxPCImageList {
public:
    TcxPCImageList();

    TImageList* BaseImages() const;
    void SetBaseImages(TImageList* images);
    TcxPCRotation Rotation = TcxPCRotation::None;

    TSize ImageSize() const;        // 0, 0 without images
    TSize RotatedImageSize() const; // as they lie on tabs
    bool HasImages() const { return BaseImages() && BaseImages()->Count() > 0; }

    // On the background's colour, or on what is there when it is clNone.
    void Draw(TcxCanvas& canvas, TPoint place, int index, TColor background, bool enabled) const;

    TEvent<> OnChange;

private:
    TChangeLink Link_;
};
