#include "cxButtonGlyph.h"

static constexpr int MaxImages = 4;
static constexpr int DisabledImage = 1;
static constexpr int PressedImage = 2;

TcxButtonGlyph::TcxButtonGlyph(const std::function<void()>& onChange)
    : Bitmap_(NewOwned<TBitmap>()), OnChange_(onChange) {
    Bitmap_->OnChange = [this](QObject*) { Change(); };
}

void TcxButtonGlyph::Change() {
    Images_.Clear();
    OnChange_();
}

void TcxButtonGlyph::SetBitmap(const TBitmap* bitmap) {
    if (bitmap && bitmap->Height() > 0 && bitmap->Width() % bitmap->Height() == 0) {
        const int squares = bitmap->Width() / bitmap->Height();
        ImageCount_ = squares > MaxImages ? 1 : std::max(squares, 1);
    }
    Bitmap_->Assign(bitmap);
}

void TcxButtonGlyph::SetImageCount(int count) {
    count = std::min(count, MaxImages);
    if (count < 1 || count == ImageCount_)
        return;
    ImageCount_ = count;
    Change();
}

TSize TcxButtonGlyph::Size() const {
    return {Bitmap_->Width() / ImageCount_, Bitmap_->Height()};
}

// In the picture for disabled buttons, white and grey become the desktop's colours for light and shadow.
static QImage InSystemColors(QImage image) {
    const std::pair<QRgb, QRgb> colors[] = {{qRgb(255, 255, 255), ToQColor(clBtnHighlight).rgb()},
                                            {qRgb(128, 128, 128), ToQColor(clBtnShadow).rgb()}};
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            for (const auto& [from, to] : colors)
                if (image.pixel(x, y) == from) {
                    image.setPixel(x, y, to);
                    break;
                }
    return image;
}

void TcxButtonGlyph::CutImages() {
    const TSize size = Size();
    const bool ownColor = Bitmap_->TransparentMode() == TTransparentMode::Fixed;
    const QImage strip =
        WithTransparentColor(Bitmap_->Image(), ownColor ? Bitmap_->TransparentColor() : clDefault);
    Images_.SetSize(size.Width, size.Height);
    const Owned<TBitmap> image = NewOwned<TBitmap>();
    for (int i = 0; i < ImageCount_; ++i) {
        const QImage cut = strip.copy(i * size.Width, 0, size.Width, size.Height);
        image->SetImage(i == DisabledImage ? InSystemColors(cut) : cut);
        Images_.Add(*image);
    }
}

void TcxButtonGlyph::Paint(TcxCanvas& canvas, TPoint place, TcxButtonState state) {
    if (Size().Width == 0 || Size().Height == 0)
        return;
    if (Images_.Count() == 0)
        CutImages();
    const int wanted = state == cxbsDisabled ? DisabledImage : state == cxbsPressed ? PressedImage : 0;
    const bool hasOwn = wanted < ImageCount_;
    Images_.Draw(canvas.Wrapped(), place.X, place.Y, hasOwn ? wanted : 0, hasOwn || state != cxbsDisabled);
}
