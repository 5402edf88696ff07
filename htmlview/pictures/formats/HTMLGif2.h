#pragma once

#include "Canvas.h"

#include <memory>
#include <vector>

// A GIF with several frames, and how far it has run. Copies share the frames and run on their own.
class TGIFImage {
public:
    static std::unique_ptr<TGIFImage> Load(const QByteArray& bytes); // null when it is none

    int FrameCount() const { return int(Delays_.size()); }
    bool Animated() const { return FrameCount() > 1; }
    int CurrentFrame() const { return CurrentFrame_; } // from 1
    void SetCurrentFrame(int frame);                   // past the end: the first one; below 1: the last one
    void SetAnimating(bool animating);
    bool StepAnimation(); // true when there is another frame to show

    QImage Frame(int frame) const;
    void DrawFrame(TCanvas& canvas, const TRect& rect) const;

private:
    QImage Strip_;            // the frames side by side
    std::vector<int> Delays_; // of each frame, in milliseconds
    TSize FrameSize_;
    int Iterations_ = 1; // 0: for ever
    int CurrentFrame_ = 1;
    int CurrentIteration_ = 1;
    bool Animating_ = false;
    qint64 LastTime_ = 0;
};
