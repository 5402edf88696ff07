#include "DocumentImages.h"

#include "Bitmap.h"
#include "DocumentRoot.h"
#include "ImageLoading.h"
#include "ImageObjects.h"

TDocumentImages::TDocumentImages(TSectionList& document) : Document_(document) {}

TDocumentImages::~TDocumentImages() = default;

void TDocumentImages::Clear() {
    ForgetBackground();
    Maps_.clear();
    Animated_.clear();
    Timer_.reset();
    Missing_.clear();
}

void TDocumentImages::ForgetBackground() {
    if (BackgroundPicture_ && Cache)
        Cache->Release(BackgroundName_);
    BackgroundPicture_.reset();
    Background_ = {};
    BackgroundName_.clear();
    BackgroundLoaded_ = false;
}

void TDocumentImages::SetBackgroundImage(const QString& url, const TBackgroundPosition& position) {
    ForgetBackground();
    BackgroundName_ = url;
    BackgroundPosition_ = position;
}

void TDocumentImages::AddMissing(const QString& url) {
    Missing_ << url.trimmed();
}

bool TDocumentImages::IsMissing(const QString& url) const {
    return Missing_.contains(url.trimmed());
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
    fetched.Picture = AskFor(url, fetched.Delayed);
    if (fetched.Picture && Cache)
        fetched.Picture = Cache->Add(url, fetched.Picture, mode);
    else if (fetched.Picture && mode == tpCorner)
        fetched.Picture = MaskedByCorner(fetched.Picture);
    return fetched;
}

// The picture comes from the application's handlers if they answer, else from the file.
TPictureRef TDocumentImages::AskFor(const QString& url, bool& isDelayed) {
    constexpr TColor none = TColor(0xFFFFFFFF);
    IDocumentHost& host = Document_.Host;
    TBitmap* bitmap = nullptr;
    TColor transparent = none;
    const bool asksForBitmaps = host.RequestBitmap(url, bitmap, transparent);
    if (bitmap) {
        const Owned<TBitmap> given(bitmap);
        if (given->Empty())
            return nullptr;
        auto picture = std::make_shared<TDocPicture>();
        picture->Image = given->Image();
        if (transparent != none) {
            picture->Image = WithTransparentColor(picture->Image, transparent);
            picture->Mode = tpOwn;
        }
        return picture;
    }
    TMemoryStream* stream = nullptr;
    if (!host.RequestImage(url, stream))
        return asksForBitmaps ? nullptr : ReadImageFile(url);
    if (!stream)
        return ReadImageFile(host.ExpandLinkName(url));
    isDelayed = stream == DelayedImageStream();
    return isDelayed ? nullptr : ReadImageBytes(stream->Content());
}

TMemoryStream* DelayedImageStream() {
    static TMemoryStream stream;
    return &stream;
}

const QImage& TDocumentImages::LoadBackgroundImage() {
    if (!ShowImages || BackgroundLoaded_ || BackgroundName_.isEmpty())
        return Background_;
    BackgroundName_ = Document_.Host.ExpandPictureName(BackgroundName_);
    BackgroundLoaded_ = true;
    const TFetched fetched = FetchImage(BackgroundName_, tpNone);
    BackgroundPicture_ = fetched.Picture;
    if (fetched.Picture)
        Background_ = fetched.Picture->Image;
    else if (fetched.Delayed)
        AddMissing(BackgroundName_);
    return Background_;
}

// Animations. The first tick after a layout comes later than the others.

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
    for (TImageObj* image : Animated_)
        image->RestartAnimation();
    if (Timer_)
        Timer_->SetInterval(50);
    RunTimer();
}

void TDocumentImages::BeginPaint(const TRect& area) {
    BeginLayout();
    for (TImageObj* image : Animated_)
        image->ForgetPlaceIn(area);
}

void TDocumentImages::EndPaint() {
    RunTimer(); // pictures that move only under the mouse may have begun since the layout
}

void TDocumentImages::RunTimer() {
    if (!Timer_ && !Animated_.empty()) {
        Timer_ = NewOwned<TTimer>(nullptr);
        Timer_->SetInterval(50);
        Timer_->OnTimer = [this](QObject*) { Tick(); };
    }
    if (Timer_)
        Timer_->SetEnabled(!Animated_.empty());
}

void TDocumentImages::Tick() {
    Timer_->SetInterval(40);
    const TWinControl* panel = Document_.Host.PaintPanel();
    const TPoint scroll = Document_.Host.Scroll();
    for (TImageObj* image : Animated_)
        if (!panel || image->IsSeenIn(panel->ClientRect().Moved(scroll.X, scroll.Y)))
            image->StepAnimation();
}
