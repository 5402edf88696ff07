#include "ImageCache.h"

#include "ImageLoading.h"

QString TStringBitmapList::KeyOf(const QString& url) {
    return url.trimmed().toUpper();
}

void TStringBitmapList::Add(const QString& url, TPictureRef picture) {
    TBitmapItem item;
    item.Picture = std::move(picture);
    Items_[KeyOf(url)] = std::move(item);
}

TPictureRef TStringBitmapList::Take(const QString& url, TTranspMode mode) {
    const auto found = Items_.find(KeyOf(url));
    if (found == Items_.end())
        return nullptr;
    TBitmapItem& item = found->second;
    item.Age = 0;
    ++item.UsageCount;
    const bool canMask =
        item.Picture->Mode == tpNone && !item.Picture->NeverMasked && !item.Picture->Animation;
    if (mode != tpCorner || !canMask)
        return item.Picture;
    if (!item.Masked) {
        auto masked = std::make_shared<TDocPicture>(*item.Picture);
        masked->Image = MakeCornerMask(masked->Image);
        masked->Mode = tpCorner;
        item.Masked = std::move(masked);
    }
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
