#include "ImageLists.h"

#include "Exceptions.h"

#include <algorithm>

void TChangeLink::SetList(TCustomImageList* list) {
    if (List_)
        std::erase(*List_->Links_, this);
    List_ = list;
    if (List_)
        List_->Links_->push_back(this);
}

TCustomImageList::TCustomImageList(int width, int height)
    : Width_(width), Height_(height), Links_(std::make_shared<std::vector<TChangeLink*>>()) {}

TCustomImageList::~TCustomImageList() {
    for (TChangeLink* link : *Links_)
        link->List_ = nullptr;
    Links_->clear();
}

void TCustomImageList::SetSize(int width, int height) {
    if (width == Width_ && height == Height_)
        return;
    Width_ = width;
    Height_ = height;
    Clear();
}

int TCustomImageList::Add(const TBitmap& bitmap) {
    return Append(bitmap.Image());
}

int TCustomImageList::AddMasked(const TBitmap& bitmap, TColor maskColor) {
    return Append(WithTransparentColor(bitmap.Image(), maskColor));
}

void TCustomImageList::ReplaceMasked(int index, const TBitmap& bitmap, TColor maskColor) {
    CheckIndex(index);
    Images_[index] = Split(WithTransparentColor(bitmap.Image(), maskColor)).front();
    Change();
}

void TCustomImageList::Clear() {
    Images_.clear();
    Change();
}

const QImage& TCustomImageList::Image(int index) const {
    CheckIndex(index);
    return Images_[index];
}

// The image's shape in one colour. White counts as lit and is left out, so that the shape keeps its inner
// lines.
static QImage Shade(const QImage& image, TColor color) {
    const QRgb solid = ToQColor(color).rgb();
    QImage result = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < result.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(result.scanLine(y));
        std::transform(row, row + result.width(), row, [solid](QRgb pixel) {
            return pixel == 0xFFFFFFFF ? 0 : qPremultiply((solid & 0xFFFFFF) | (pixel & 0xFF000000));
        });
    }
    return result;
}

void TCustomImageList::Draw(TCanvas& canvas, int x, int y, int index, bool enabled) const {
    if (index < 0 || index >= Count())
        return;
    const auto draw = [&](int left, int top, const QImage& image) {
        canvas.DrawImage(TRect::Bounds(left, top, Width_, Height_), image, image.rect(), TRasterOp::Copy);
    };
    if (enabled) {
        draw(x, y, Images_[index]);
        return;
    }
    draw(x + 1, y + 1, Shade(Images_[index], clBtnHighlight));
    draw(x, y, Shade(Images_[index], clBtnShadow));
}

std::vector<QImage> TCustomImageList::Split(const QImage& image) const {
    if (Width_ <= 0 || Height_ <= 0 || image.width() < Width_ || image.height() < Height_)
        throw EInvalidOperation(QStringLiteral("Invalid image size"));
    std::vector<QImage> images;
    for (int left = 0; left + Width_ <= image.width(); left += Width_)
        images.push_back(image.copy(left, 0, Width_, Height_));
    return images;
}

int TCustomImageList::Append(const QImage& image) {
    const int first = Count();
    const std::vector<QImage> images = Split(image);
    Images_.insert(Images_.end(), images.begin(), images.end());
    Change();
    return first;
}

void TCustomImageList::CheckIndex(int index) const {
    if (index < 0 || index >= Count())
        throw EListError(index);
}

void TCustomImageList::Change() {
    const auto links = Links_;
    for (TChangeLink* link : std::vector(*links))
        if (std::ranges::find(*links, link) != links->end())
            link->OnChange();
}
