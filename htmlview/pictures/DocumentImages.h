#pragma once

#include "ImageCache.h"
#include "ImageMaps.h"
#include "StyleValues.h"
#include "Timers.h"

#include <QStringList>

#include <vector>

class TImageObj;
class TSectionList;

// What an application answers to OnImageRequest when the picture comes later.
TMemoryStream* DelayedImageStream();

// The pictures of one document.
class TDocumentImages {
public:
    explicit TDocumentImages(TSectionList& document);
    ~TDocumentImages();

    bool ShowImages = true;
    TStringBitmapList* Cache = nullptr; // the viewer's

    void Clear();

    struct TFetched {
        TPictureRef Picture; // null: broken, or
        bool Delayed = false;
    };
    TFetched FetchImage(const QString& url, TTranspMode mode);
    void AddMissing(const QString& url);
    bool IsMissing(const QString& url) const;

    // The page's background
    void SetBackgroundImage(const QString& url, const TBackgroundPosition& position);
    const QImage& LoadBackgroundImage(); // null when there is none or pictures are off
    const QImage& BackgroundImage() const { return Background_; }
    const TBackgroundPosition& BackgroundPosition() const { return BackgroundPosition_; }

    // Image maps by name, in any letter case
    void AddMap(TMapItem map);
    const TMapItem* FindMap(const QString& name) const;

    // GIFs that move. Only those that the last painting showed go on.
    void AddAnimated(TImageObj& image);
    void RemoveAnimated(TImageObj& image);
    void BeginLayout();
    void EndLayout();
    void BeginPaint(const TRect& area); // of the document
    void EndPaint();

private:
    TPictureRef AskFor(const QString& url, bool& isDelayed);
    void ForgetBackground();
    void RunTimer();
    void Tick();

    TSectionList& Document_;
    TPictureRef BackgroundPicture_; // in use in the cache
    QImage Background_;
    QString BackgroundName_;
    bool BackgroundLoaded_ = false;
    TBackgroundPosition BackgroundPosition_;
    std::vector<TMapItem> Maps_;
    std::vector<TImageObj*> Animated_;
    Owned<TTimer> Timer_;
    QStringList Missing_;
};
