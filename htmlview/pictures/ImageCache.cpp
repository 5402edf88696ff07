#include "ImageCache.h"

#include "FileNames.h"
#include "ImageLoading.h"

#include <QFileInfo>

TFileState TFileState::Of(const QString& fileName) {
    const QFileInfo file(NativeFileName(fileName));
    return {fileName, file.lastModified(), file.size()};
}

TPictureRef TStringBitmapList::Add(const QString& url, TPictureRef picture, TTranspMode mode) {
    TBitmapItem& item = Items_[url.trimmed()];
    item.Picture = std::move(picture);
    item.Masked.reset();
    return Take(url, mode);
}

TPictureRef TStringBitmapList::Take(const QString& url, TTranspMode mode) {
    const auto found = Items_.find(url.trimmed());
    if (found == Items_.end() || !found->second.Picture->File.IsCurrent())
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
    if (const auto found = Items_.find(url.trimmed()); found != Items_.end())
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
