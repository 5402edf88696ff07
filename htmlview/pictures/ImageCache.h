#pragma once

#include "Bitmap.h"

#include <map>
#include <memory>

class TGIFImage;

// How a picture's transparent places are found.
enum TTranspMode : quint8 {
    tpNone,
    tpCorner, // the colour of the bottom left pixel, asked for by TRANSP
    tpOwn,    // as the picture says
    tpPalette // as a PNG's palette says
};

// A picture ready to be drawn. Its transparent pixels are transparent.
struct TDocPicture {
    QImage Image;                               // the first frame of a GIF that moves
    std::shared_ptr<const TGIFImage> Animation; // null for all others
    bool NeverMasked = false;                   // a JPEG
    TTranspMode Mode = tpNone;
};
using TPictureRef = std::shared_ptr<const TDocPicture>;

// Pictures by address, in any letter case. Those that nobody uses stay for some loads of documents.
class TStringBitmapList {
public:
    TPictureRef Add(const QString& url, TPictureRef picture, TTranspMode mode); // and take it
    TPictureRef Take(const QString& url, TTranspMode mode);                     // null when it isn't here
    void Release(const QString& url);
    void AgeEntries();
    void ResizeCache(int maxAge);
    void Clear();

private:
    struct TBitmapItem {
        TPictureRef Picture;
        TPictureRef Masked; // by its corner, when somebody asked for that
        int Age = 0;
        int UsageCount = 0;
    };

    static QString KeyOf(const QString& url);
    void DropOld();

    std::map<QString, TBitmapItem> Items_;
    int MaxAge_ = 4;
};
