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
    TcxPCRotation Rotation() const { return Rotation_; }
    void SetRotation(TcxPCRotation rotation);

    TSize ImageSize() const;        // 0, 0 without images
    TSize RotatedImageSize() const; // as they lie on tabs
    bool HasImages() const { return BaseImages() && BaseImages()->Count() > 0; }

    // Clear of the background's colour when that is clNone.
    void Draw(TcxCanvas& canvas, TPoint place, int index, TColor background, bool enabled) const;

    TEvent<> OnChange;

private:
    TChangeLink Link_;
    TcxPCRotation Rotation_ = TcxPCRotation::None;
};
