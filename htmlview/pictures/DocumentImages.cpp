#include "DocumentImages.h"

#include "Bitmap.h"
#include "DocumentRoot.h"
#include "ImageLoading.h"
#include "ImageObjects.h"

TDocumentImages::TDocumentImages(TSectionList& document) : Document_(document) {}

TDocumentImages::~TDocumentImages() = default;

void TDocumentImages::Clear() {
    if (BackgroundLoaded_ && Cache)
        Cache->Release(BackgroundName_);
    Background_ = {};
    BackgroundName_.clear();
    BackgroundLoaded_ = false;
    Maps_.clear();
    Animated_.clear();
    Timer_.reset();
    Missing_.clear();
}

void TDocumentImages::SetBackgroundImage(const QString& url, const TBackgroundPosition& position) {
    Background_ = {};
    BackgroundName_ = url;
    BackgroundLoaded_ = false;
    BackgroundPosition_ = position;
}

void TDocumentImages::AddMissing(const QString& url) {
    Missing_ << url.trimmed().toUpper();
}

bool TDocumentImages::IsMissing(const QString& url) const {
    return Missing_.contains(url.trimmed().toUpper());
}

void TDocumentImages::AddMap(TMapItem map) {
    Maps_.push_back(std::move(map));
}

const TMapItem* TDocumentImages::FindMap(const QString& name) const {
    const auto map = std::find_if(Maps_.begin(), Maps_.end(), [&](const TMapItem& item) {
        return item.Name().compare(name, Qt::CaseInsensitive) == 0;
    });
    return map == Maps_.end() ? nullptr : &*map;
}

// Fetching

TDocumentImages::TFetched TDocumentImages::FetchImage(const QString& url, TTranspMode mode) {
    if (url.isEmpty())
        return {};
    if (Cache)
        if (TPictureRef picture = Cache->Take(url, mode))
            return {std::move(picture)};

    TFetched fetched;
    IDocumentHost& host = Document_.Host;
    TBitmap* bitmap = nullptr;
    TColor transparent = TColor(0xFFFFFFFF);
    const bool asksForBitmaps = host.RequestBitmap(url, bitmap, transparent);
    TMemoryStream* stream = nullptr;
    if (bitmap) {
        const Owned<TBitmap> given(bitmap);
        auto picture = std::make_shared<TDocPicture>();
        picture->Image = given->Image();
        if (transparent != TColor(0xFFFFFFFF)) {
            picture->Image = MakeImageMask(picture->Image, transparent);
            picture->Mode = tpOwn;
        } else if (mode == tpCorner) {
            picture->Image = MakeCornerMask(picture->Image);
            picture->Mode = tpCorner;
        }
        if (!picture->Image.isNull())
            fetched.Picture = picture;
    } else if (host.RequestImage(url, stream)) {
        fetched.Delayed = stream == DelayedImageStream();
        if (stream && !fetched.Delayed)
            fetched.Picture = ReadImageBytes(stream->Content(), mode);
        else if (!stream)
            fetched.Picture = ReadImageFile(host.ExpandLinkName(url), mode);
    } else if (!asksForBitmaps) {
        fetched.Picture = ReadImageFile(url, mode);
    }
    if (fetched.Picture && Cache)
        Cache->Add(url, fetched.Picture);
    return fetched;
}

TMemoryStream* DelayedImageStream() {
    static TMemoryStream stream;
    return &stream;
}

const QImage& TDocumentImages::LoadBackgroundImage() {
    if (!ShowImages || BackgroundLoaded_ || BackgroundName_.isEmpty())
        return Background_;
    BackgroundName_ = Document_.Host.ExpandLinkName(BackgroundName_);
    BackgroundLoaded_ = true;
    const TFetched fetched = FetchImage(BackgroundName_, tpNone);
    if (fetched.Picture)
        Background_ = fetched.Picture->Image;
    else if (fetched.Delayed)
        AddMissing(BackgroundName_);
    return Background_;
}

// Animations. The first tick comes later than the others.

void TDocumentImages::AddAnimated(TImageObj& image) {
    if (std::find(Animated_.begin(), Animated_.end(), &image) == Animated_.end())
        Animated_.push_back(&image);
}

void TDocumentImages::RemoveAnimated(TImageObj& image) {
    std::erase(Animated_, &image);
}

void TDocumentImages::BeginLayout() {
    if (Timer_)
        Timer_->SetEnabled(false);
}

void TDocumentImages::EndLayout() {
    if (Animated_.empty())
        return;
    for (TImageObj* image : Animated_)
        image->RestartAnimation();
    if (!Timer_) {
        Timer_ = NewOwned<TTimer>(nullptr);
        Timer_->OnTimer = [this](QObject*) { Tick(); };
    }
    Timer_->SetInterval(50);
    Timer_->SetEnabled(true);
}

void TDocumentImages::BeginPaint() {
    BeginLayout();
    for (TImageObj* image : Animated_)
        image->SetShown(false);
}

void TDocumentImages::EndPaint() {
    if (Timer_)
        Timer_->SetEnabled(!Animated_.empty());
}

void TDocumentImages::Tick() {
    Timer_->SetInterval(40);
    for (TImageObj* image : Animated_)
        image->StepAnimation();
}
