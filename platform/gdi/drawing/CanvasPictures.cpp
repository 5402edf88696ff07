#include "Bitmap.h"
#include "Canvas.h"
#include "PixelDrawings.h"

#include <QCache>

void TCanvas::Draw(int x, int y, const TGraphic& graphic) {
    StretchDraw(TRect::Bounds(x, y, graphic.Width(), graphic.Height()), graphic);
}

void TCanvas::StretchDraw(const TRect& rect, const TGraphic& graphic) {
    if (!graphic.Empty())
        graphic.DrawOn(*this, rect);
}

void TCanvas::CopyRect(const TRect& target, TCanvas& source, const TRect& sourceRect) {
    const TDeviceContext& from = source.Context();
    if (!from.CanDraw())
        return;
    QRect area = ToPixels(QRect(sourceRect).translated(from.Translation()), from.Density());
    QImage image = from.Surface()->Image;
    if (from.Surface() == Context().Surface()) { // the two places may overlap
        const QRect part = area.normalized() & image.rect();
        image = image.copy(part);
        area.translate(-part.topLeft());
    }
    DrawPixels(target, image, area, from.Density(), CopyMode);
}

void TCanvas::BrushCopy(const TRect& target, const TBitmap& bitmap, const TRect& sourceRect,
                        TColor transparent) {
    QImage image = bitmap.Image().convertToFormat(QImage::Format_RGB32);
    image.setAlphaChannel(image.createMaskFromColor(ToQColor(transparent).rgb(), Qt::MaskOutColor));
    FillRect(target);
    DrawImage(target, image, QRect(sourceRect), TRasterOp::Copy);
}

namespace {
// Which row or column of the source a pixel of the target shows: the nearest. A negative size mirrors.
class TScale {
public:
    TScale(qint64 target, qint64 targetSize, int source, int sourceSize)
        : Target_(std::min(target, target + targetSize)), TargetSize_(std::abs(targetSize)),
          Source_(std::min(source, source + sourceSize)), SourceSize_(std::abs(sourceSize)),
          Mirrored_((targetSize < 0) != (sourceSize < 0)) {}

    int At(int place) const {
        const qint64 index = (2 * (place - Target_) + 1) * SourceSize_ / (2 * TargetSize_);
        return Source_ + int(Mirrored_ ? SourceSize_ - 1 - index : index);
    }

    // Narrows the places to those whose source lies in the image.
    void Narrow(int& first, int& end, int imageSize) const {
        const auto shown = [&](int place) { return At(place) >= 0 && At(place) < imageSize; };
        first = int(std::max<qint64>(first, Target_));
        end = int(std::min<qint64>(end, Target_ + TargetSize_));
        while (first < end && !shown(first))
            first++;
        while (first < end && !shown(end - 1))
            end--;
    }

private:
    qint64 Target_;
    qint64 TargetSize_;
    int Source_;
    int SourceSize_;
    bool Mirrored_;
};

// A part of a picture in another size.
struct TResized {
    qint64 Image;
    QRect Part;
    QSize Size;
    bool operator==(const TResized&) const = default;
};

size_t qHash(const TResized& key, size_t seed) {
    return qHashMulti(seed, key.Image, key.Part.x(), key.Part.y(), key.Size.width(), key.Size.height());
}

constexpr qint64 MaxKeptPixels = 8'000'000;

// Keeps the pictures that were drawn last, up to MaxKeptPixels.
QImage Resized(const QImage& image, const QRect& part, QSize size) {
    static auto& kept = *new QCache<TResized, QImage>(MaxKeptPixels);
    const TResized key{image.cacheKey(), part, size};
    if (const QImage* known = kept.object(key))
        return *known;
    const QImage cut = image.copy(part).convertToFormat(
        image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    const bool drawing = size == part.size() * (size.width() / part.width()) && IsPixelDrawing(cut);
    const QImage resized = drawing ? EnlargePixelDrawing(cut, size.width() / part.width())
                                   : cut.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    kept.insert(key, new QImage(resized), size.width() * size.height());
    return resized;
}
} // namespace

void TCanvas::DrawImage(const TRect& target, const QImage& image, const QRect& source, TRasterOp operation) {
    DrawPixels(target, image, source, int(image.devicePixelRatio()), operation);
}

// Draws a picture that was made for another density, smoothed. Of a very large one, only the seen part.
void TCanvas::DrawInOtherDensity(const TRect& target, const QImage& image, const QRect& source, int density) {
    TDeviceContext& context = Context();
    const TRect seen = TRect::From(context.DrawingRegion().boundingRect().translated(-context.Translation()))
                           .Inflated(1, 1)
                           .Intersected(target);
    if (seen.Empty())
        return;
    const QSize whole = ToPixels(target, context.Density()).size();
    const TRect drawn = qint64(whole.width()) * whole.height() > MaxKeptPixels ? seen : target;
    const QRect part = ToPixels(drawn.Moved(-target.Left, -target.Top), density).translated(source.topLeft());
    const QImage fitting = Resized(image, part, ToPixels(drawn, context.Density()).size());
    DrawPixels(drawn, fitting, fitting.rect(), context.Density(), TRasterOp::Copy);
}

void TCanvas::DrawPixels(const TRect& target, const QImage& image, const QRect& source, int density,
                         TRasterOp operation) {
    TDeviceContext& context = Context();
    const int fineness = context.Density();
    const bool ownSize = qint64(target.Width()) * density == source.width() &&
                         qint64(target.Height()) * density == source.height();
    if (density != fineness && ownSize && operation == TRasterOp::Copy && !target.Empty() &&
        image.rect().contains(source))
        return DrawInOtherDensity(target, image, source, density);

    const QRect seen = context.DrawingRegion().boundingRect().translated(-context.Translation());
    TRect shown = TRect::From(ToPixels(seen, fineness));
    const auto scale = [fineness](int place, int size, int from, int fromSize) {
        return TScale(qint64(place) * fineness, qint64(size) * fineness, from, fromSize);
    };
    const TScale columns = scale(target.Left, target.Width(), source.x(), source.width());
    const TScale rows = scale(target.Top, target.Height(), source.y(), source.height());
    columns.Narrow(shown.Left, shown.Right, image.width());
    rows.Narrow(shown.Top, shown.Bottom, image.height());
    if (shown.Empty())
        return;

    const QImage pixels = image.convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                                        : QImage::Format_RGB32);
    const bool straight = target.Width() > 0 && qint64(target.Width()) * fineness == source.width();
    std::vector<QRgb> row(straight ? 0 : shown.Width());
    const auto picture = [&](int x, int y, int count) {
        const auto* line = reinterpret_cast<const QRgb*>(pixels.constScanLine(rows.At(y)));
        if (straight)
            return line + columns.At(x);
        for (int i = 0; i < count; i++)
            row[i] = line[columns.At(x + i)];
        return static_cast<const QRgb*>(row.data());
    };
    if (operation == TRasterOp::Copy && !pixels.hasAlphaChannel())
        return CopyPixels(context, QRect(shown), picture);
    const std::optional<TInk> brush = BrushInk();
    MixPixels(context, QRect(shown), operation, picture, brush.value_or(TInk()).Rows(fineness));
}
