#include "Bitmap.h"
#include "Canvas.h"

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
    QRect area = QRect(sourceRect).translated(from.Translation());
    QImage image = from.Surface()->Image;
    if (from.Surface() == Context().Surface()) { // the two places may overlap
        const QRect part = area.normalized() & image.rect();
        image = image.copy(part);
        area.translate(-part.topLeft());
    }
    DrawImage(target, image, area, CopyMode);
}

void TCanvas::BrushCopy(const TRect& target, const TBitmap& bitmap, const TRect& sourceRect,
                        TColor transparent) {
    QImage image = bitmap.Image().convertToFormat(QImage::Format_RGB32);
    image.setAlphaChannel(image.createMaskFromColor(ToQColor(transparent).rgb(), Qt::MaskOutColor));
    FillRect(target);
    DrawImage(target, image, QRect(sourceRect), TRasterOp::Copy);
}

namespace {
// Which row or column of the source a place in the target shows: the nearest. A negative size mirrors.
class TScale {
public:
    TScale(int target, int targetSize, int source, int sourceSize)
        : Target_(std::min(target, target + targetSize)), TargetSize_(std::abs(targetSize)),
          Source_(std::min(source, source + sourceSize)), SourceSize_(std::abs(sourceSize)),
          Mirrored_((targetSize < 0) != (sourceSize < 0)) {}

    int At(int place) const {
        const qint64 index = (2 * qint64(place - Target_) + 1) * SourceSize_ / (2 * qint64(TargetSize_));
        return Source_ + int(Mirrored_ ? SourceSize_ - 1 - index : index);
    }

    // The places within the given ones whose source lies in the image.
    void Narrow(int& first, int& end, int imageSize) const {
        const auto shown = [&](int place) { return At(place) >= 0 && At(place) < imageSize; };
        first = std::max(first, Target_);
        end = std::min(end, Target_ + TargetSize_);
        while (first < end && !shown(first))
            first++;
        while (first < end && !shown(end - 1))
            end--;
    }

private:
    int Target_;
    int TargetSize_;
    int Source_;
    int SourceSize_;
    bool Mirrored_;
};
} // namespace

void TCanvas::DrawImage(const TRect& target, const QImage& image, const QRect& source, TRasterOp operation) {
    TDeviceContext& context = Context();
    TRect shown = TRect::From(context.DrawingRegion().boundingRect().translated(-context.Translation()));
    const TScale columns(target.Left, target.Width(), source.x(), source.width());
    const TScale rows(target.Top, target.Height(), source.y(), source.height());
    columns.Narrow(shown.Left, shown.Right, image.width());
    rows.Narrow(shown.Top, shown.Bottom, image.height());
    if (shown.Empty())
        return;

    const QImage pixels = image.convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                                        : QImage::Format_RGB32);
    const bool straight = target.Width() == source.width() && target.Width() > 0;
    std::vector<QRgb> row(straight ? 0 : shown.Width());
    const auto picture = [&](int x, int y, int count) {
        const auto* line = reinterpret_cast<const QRgb*>(pixels.constScanLine(rows.At(y)));
        if (straight)
            return line + columns.At(x);
        for (int i = 0; i < count; i++)
            row[i] = line[columns.At(x + i)];
        return static_cast<const QRgb*>(row.data());
    };
    const std::optional<TInk> brush = BrushInk();
    MixPixels(context, QRect(shown), operation, picture, brush.value_or(TInk()).Rows());
}
