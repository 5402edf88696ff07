#pragma once

#include "Bitmap.h"

#include <QDateTime>

#include <map>
#include <memory>

class TGIFImage;

// How a picture's transparent places are found.
enum TTranspMode : quint8 {
    tpNone,
    tpCorner, // the colour of the bottom left pixel, asked for by TRANSP
    tpOwn     // as the picture says
};

// How a file looked when it was read: by now it may have changed.
struct TFileState {
    QString Name; // empty: the picture came from the application
    QDateTime Changed;
    qint64 Size = 0;

    static TFileState Of(const QString& fileName);
    bool IsCurrent() const { return Name.isEmpty() || *this == Of(Name); }
    bool operator==(const TFileState&) const = default;
};

// A picture ready to be drawn. Its transparent pixels are transparent.
struct TDocPicture {
    QImage Image;                               // the first frame of a GIF that moves
    std::shared_ptr<const TGIFImage> Animation; // null for all others
    bool NeverMasked = false;                   // a JPEG
    TTranspMode Mode = tpNone;
    TFileState File;
};
using TPictureRef = std::shared_ptr<const TDocPicture>;

// Pictures by address. Unused ones stay until some more documents have been loaded.
class TStringBitmapList {
public:
    TPictureRef Add(const QString& url, TPictureRef picture, TTranspMode mode); // and take it
    TPictureRef Take(const QString& url, TTranspMode mode);                     // null: it is to be read
    void Release(const QString& url);
    void AgeEntries();
    void ResizeCache(int maxAge);
    void Clear();

private:
    struct TBitmapItem {
        TPictureRef Picture;
        TPictureRef Masked; // with the corner's colour transparent, if that was asked for
        int Age = 0;
        int UsageCount = 0;
    };

    void DropOld();

    std::map<QString, TBitmapItem> Items_;
    int MaxAge_ = 4;
};
