#pragma once

#include "Bitmap.h"
#include "ImageLists.h"
#include "cxLookAndFeelPainters.h"

// The picture on a button. Its bitmap may hold up to four side by side: for the button as it usually is,
// disabled, pressed, and one that no button here shows.
class TcxButtonGlyph {
public:
    explicit TcxButtonGlyph(const std::function<void()>& onChange);

    TBitmap* Bitmap() const { return Bitmap_.get(); }
    void SetBitmap(const TBitmap* bitmap); // a row of squares also sets their number; null: none
    int ImageCount() const { return ImageCount_; }
    void SetImageCount(int count); // at most 4; below 1: ignored

    TSize Size() const; // of one picture
    void Paint(TcxCanvas& canvas, TPoint place, TcxButtonState state);

private:
    void Change();
    void CutImages();

    Owned<TBitmap> Bitmap_;
    int ImageCount_ = 1;
    TCustomImageList Images_; // cut out when they are first painted
    std::function<void()> OnChange_;
};
