#include "Backgrounds.h"

#include "DocumentImages.h"
#include "DocumentRoot.h"
#include "ImageObjects.h"

namespace {

// Where the first picture that can be seen begins, and how many follow.
struct TRun {
    int First;
    int Count;
};

TRun RunAlong(const TAxisPosition& position, int size, int frameStart, int frameSize, int clipStart,
              int clipEnd) {
    const int room = frameSize - size;
    int offset = 0;
    if (position.Kind == pkCenter)
        offset = frameSize / 2 - size / 2;
    else if (position.Kind == pkRight || position.Kind == pkBottom)
        offset = room;
    else if (position.Kind == pkPercent)
        offset = int(qint64(position.Value) * room / 100);
    else if (position.Kind == pkPixels)
        offset = position.Value;
    const int start = frameStart + offset;
    if (!position.Repeat)
        return {start, start < clipEnd && start + size > clipStart};
    const int before = (clipStart - start) / size - (clipStart < start && (clipStart - start) % size != 0);
    const int first = start + before * size;
    return {first, std::max(0, (clipEnd - first + size - 1) / size)};
}

// A line of pixels would have to be drawn very often.
QImage Widened(const QImage& image) {
    constexpr int enough = 100;
    return image.width() > 1 && image.height() > 1
               ? image
               : image.scaled(image.width() == 1 ? enough : image.width(),
                              image.height() == 1 ? enough : image.height());
}

} // namespace

void TileImage(TCanvas& canvas, const QImage& image, const TBackgroundPosition& position, const TRect& frame,
               const TRect& clip) {
    const TRect area = frame.Intersected(clip);
    if (image.isNull() || area.Empty())
        return;
    const bool repeats = position.X.Repeat && position.Y.Repeat;
    const QImage tile = repeats ? Widened(image) : image;
    const TRun across = RunAlong(position.X, tile.width(), frame.Left, frame.Width(), area.Left, area.Right);
    const TRun down = RunAlong(position.Y, tile.height(), frame.Top, frame.Height(), area.Top, area.Bottom);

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

BackgroundPicture::BackgroundPicture(TSectionList& document, const QString& url,
                                     const TBackgroundPosition& position)
    : Document_(document), Image_(std::make_unique<TImageObj>(document, url)), Position_(position) {}

BackgroundPicture::~BackgroundPicture() = default;

void BackgroundPicture::Load() {
    if (Image_ && Document_.Images().ShowImages && !Image_->Load() && Image_->Broken())
        Image_.reset();
}

void BackgroundPicture::Draw(TCanvas& canvas, const TRect& box, const TRect& clip) const {
    if (Image_ && Document_.Images().ShowImages)
        TileImage(canvas, Image_->Picture(), Position_, box, clip);
}
