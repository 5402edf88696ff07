#pragma once

#include "Canvas.h"
#include "ScrollBarLayout.h"

#include <functional>

// A scroll bar that lies in some control: what the mouse does with its parts, and its look. Arrows and track
// repeat while they are held.
class TScrollBarBody : public TScrollBarLayout {
public:
    explicit TScrollBarBody(TScrollBarKind kind) { Kind = kind; }
    ~TScrollBarBody();
    TScrollBarBody(const TScrollBarBody&) = delete;
    TScrollBarBody& operator=(const TScrollBarBody&) = delete;

    // What the user does. The position counts for scTrack and scPosition only. The handler moves Position.
    std::function<void(TScrollCode code, int position)> OnScroll;
    std::function<void()> OnInvalidate;

    void Paint(TCanvas& canvas) const;

    void Press(TPoint point);
    void MoveTo(TPoint point);
    void Release();
    bool Pressed() const { return Pressed_ != TScrollBarPart::None; }
    int TrackPosition() const { return Pressed_ == TScrollBarPart::Thumb ? Track_ : Position; }

private:
    void Repeat(int delay);
    void StopRepeating();
    void Scroll(TScrollCode code, int position);

    TScrollBarPart Pressed_ = TScrollBarPart::None;
    TPoint Pointer_;
    int Grip_ = 0;  // where the thumb was taken
    int Track_ = 0; // the position to which it has been dragged
    int Timer_ = 0;
};
