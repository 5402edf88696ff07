#include "HTMLGif2.h"

#include "Clock.h"
#include "HtmlGif1.h"

std::unique_ptr<TGIFImage> TGIFImage::Load(const QByteArray& bytes) {
    TGif gif;
    try {
        gif.LoadGif(bytes);
        auto image = std::make_unique<TGIFImage>();
        image->Strip_ = gif.ComposeStrip();
        image->FrameSize_ = gif.ScreenSize();
        image->Iterations_ = gif.LoopCount() < 0 ? 1 : gif.LoopCount() == 0 ? 0 : gif.LoopCount() + 1;
        for (int i = 0; i < gif.ImageCount(); ++i)
            image->Delays_.push_back(std::max(30, 10 * gif.ImageDelay(i)));
        return image;
    } catch (const Exception&) { // shown as broken
        return nullptr;
    }
}

void TGIFImage::SetCurrentFrame(int frame) {
    CurrentFrame_ = frame > FrameCount() ? 1 : frame < 1 ? FrameCount() : frame;
}

void TGIFImage::SetAnimating(bool animating) {
    if (std::exchange(Animating_, animating) != animating)
        LastTime_ = Clock().Milliseconds();
}

bool TGIFImage::StepAnimation() {
    const qint64 now = Clock().Milliseconds();
    if (!Animating_ || now - LastTime_ < Delays_[size_t(CurrentFrame_) - 1])
        return false;
    LastTime_ = now;
    if (CurrentFrame_ == FrameCount()) {
        if (Iterations_ > 0 && CurrentIteration_ >= Iterations_) {
            Animating_ = false;
            return false;
        }
        ++CurrentIteration_;
    }
    SetCurrentFrame(CurrentFrame_ + 1);
    return true;
}

QImage TGIFImage::Frame(int frame) const {
    return Strip_.copy((frame - 1) * FrameSize_.Width, 0, FrameSize_.Width, FrameSize_.Height);
}

void TGIFImage::DrawFrame(TCanvas& canvas, const TRect& rect) const {
    canvas.DrawImage(rect, Strip_,
                     {(CurrentFrame_ - 1) * FrameSize_.Width, 0, FrameSize_.Width, FrameSize_.Height},
                     TRasterOp::Copy);
}
