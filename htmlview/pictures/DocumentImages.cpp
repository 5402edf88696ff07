#include "DocumentImages.h"

#include "DocumentRoot.h"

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

void TDocumentImages::BeginLayout() {}
void TDocumentImages::EndLayout() {}
void TDocumentImages::BeginPaint() {}
void TDocumentImages::EndPaint() {}
