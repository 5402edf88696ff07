#include "ImageCache.h"

#include "ImageLoading.h"

QString TStringBitmapList::KeyOf(const QString& url) {
    return url.trimmed().toUpper();
}

TPictureRef TStringBitmapList::Add(const QString& url, TPictureRef picture, TTranspMode mode) {
    Items_.try_emplace(KeyOf(url)).first->second.Picture = std::move(picture);
    return Take(url, mode);
}

TPictureRef TStringBitmapList::Take(const QString& url, TTranspMode mode) {
    const auto found = Items_.find(KeyOf(url));
    if (found == Items_.end())
        return nullptr;
    TBitmapItem& item = found->second;
    item.Age = 0;
    ++item.UsageCount;
    if (mode != tpCorner)
        return item.Picture;
    if (!item.Masked)
        item.Masked = MaskedByCorner(item.Picture);
    return item.Masked;
}

void TStringBitmapList::Release(const QString& url) {
    if (const auto found = Items_.find(KeyOf(url)); found != Items_.end())
        --found->second.UsageCount;
}

void TStringBitmapList::DropOld() {
    std::erase_if(Items_,
                  [&](const auto& item) { return item.second.Age > MaxAge_ && item.second.UsageCount <= 0; });
}

void TStringBitmapList::AgeEntries() {
    for (auto& [key, item] : Items_)
        ++item.Age;
    DropOld();
}

void TStringBitmapList::ResizeCache(int maxAge) {
    MaxAge_ = maxAge;
    DropOld();
}

void TStringBitmapList::Clear() {
    Items_.clear();
}
