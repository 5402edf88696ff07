#include "Backgrounds.h"

#include "DocumentImages.h"
#include "DocumentRoot.h"
#include "ImageObjects.h"

#include <QBitmap>
#include <QPainter>

namespace {

// Where the first visible copy of the picture begins along one axis, and how many copies are drawn.
struct TRun {
    int First;
    int Count;
};

TRun RunAlong(const TAxisPosition& position, int size, int frameStart, int frameSize, int clipStart,
              int clipEnd, int step) {
    const int room = frameSize - size;
    int offset = 0;
    if (position.Kind == pkCenter)
        offset = room / 2;
    else if (position.Kind == pkRight || position.Kind == pkBottom)
        offset = room;
    else if (position.Kind == pkPercent)
        offset = int(qint64(position.Value) * room / 100);
    else if (position.Kind == pkPixels)
        offset = position.Value;
    const int start = frameStart + offset;
    if (!position.Repeat)
        return {start, start < clipEnd && start + size > clipStart};
    const int before = (clipStart - start) / step - (clipStart < start && (clipStart - start) % step != 0);
    const int first = start + before * step;
    return {first, std::max(0, (clipEnd - first + step - 1) / step)};
}

// Joins copies of a small picture to a larger one, which has to be drawn less often.
QImage Assembled(const QImage& image, const TBackgroundPosition& position) {
    constexpr int enough = 100;
    const auto times = [](bool repeats, int size) { return repeats && size < enough ? enough / size : 1; };
    const int columns = times(position.X.Repeat, image.width());
    const int rows = times(position.Y.Repeat, image.height());
    if (columns * rows == 1)
        return image;
    QImage tile(image.width() * columns, image.height() * rows, image.format());
    QPainter painter(&tile);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.fillRect(tile.rect(), QBrush(image));
    return tile;
}

} // namespace

void TileImage(TCanvas& canvas, const QImage& image, const TBackgroundPosition& position, const TRect& frame,
               const TRect& clip) {
    const TRect area = frame.Intersected(clip);
    if (image.isNull() || area.Empty())
        return;
    const QImage tile = Assembled(image, position);
    const TRun across =
        RunAlong(position.X, image.width(), frame.Left, frame.Width(), area.Left, area.Right, tile.width());
    const TRun down =
        RunAlong(position.Y, image.height(), frame.Top, frame.Height(), area.Top, area.Bottom, tile.height());

    TDeviceContext& context = canvas.Context();
    const int saved = context.Save();
    context.IntersectClipRect(area);
    for (int row = 0; row < down.Count; ++row)
        for (int column = 0; column < across.Count; ++column)
            canvas.DrawImage(TRect::Bounds(across.First + column * tile.width(),
                                           down.First + row * tile.height(), tile.width(), tile.height()),
                             tile, tile.rect(), TRasterOp::Copy);
    context.Restore(saved);
}

QRegion RegionFromBitmap(const QImage& image, const QTransform& transform, TColor color) {
    const QImage others = image.convertToFormat(QImage::Format_RGB32)
                              .createMaskFromColor(ToQColor(color).rgb(), Qt::MaskInColor);
    return transform.map(QRegion(QBitmap::fromImage(others)));
}

QString BackgroundAttribute(const TProperties& style, const TAttributeList& attributes) {
    return style.NamesBackgroundImage() ? QString() : attributes.ValueOf(SymBackground);
}

TBackgroundPicture::TBackgroundPicture(TSectionList& document, const QString& url,
                                       const TBackgroundPosition& position)
    : Document_(document), Image_(std::make_unique<TImageObj>(document, url)), Position_(position) {}

TBackgroundPicture::~TBackgroundPicture() = default;

void TBackgroundPicture::Load() {
    if (Image_ && Document_.Images().ShowImages && !Image_->Load() && Image_->Broken())
        Image_.reset();
}

void TBackgroundPicture::Draw(TCanvas& canvas, const TRect& box, const TRect& clip) const {
    if (Image_ && Document_.Images().ShowImages)
        TileImage(canvas, Image_->Picture(), Position_, box, clip);
}
