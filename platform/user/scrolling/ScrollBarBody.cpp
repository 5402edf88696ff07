#include "ScrollBarBody.h"

#include "Edges.h"
#include "MeshFill.h"
#include "MessageQueue.h"

namespace {
constexpr int FirstRepeat = 400; // milliseconds
constexpr int NextRepeat = 50;
} // namespace

TScrollBarBody::~TScrollBarBody() {
    StopRepeating();
}

// The mouse

void TScrollBarBody::Press(TPoint point) {
    if (!Active())
        return;
    Pressed_ = PartAt(point);
    Pointer_ = point;
    Track_ = Position;
    if (Pressed_ == TScrollBarPart::Thumb)
        Grip_ = Along(point) - ThumbStart();
    else
        Repeat(FirstRepeat);
}

void TScrollBarBody::MoveTo(TPoint point) {
    Pointer_ = point;
    if (Pressed_ != TScrollBarPart::Thumb) {
        if (Pressed())
            OnInvalidate(); // an arrow looks pressed only under the pointer
        return;
    }
    const int position = PositionAt(Along(point) - Grip_);
    if (std::exchange(Track_, position) != position)
        Scroll(scTrack, position);
}

void TScrollBarBody::Release() {
    if (!Pressed())
        return;
    StopRepeating();
    const TScrollBarPart part = std::exchange(Pressed_, TScrollBarPart::None);
    OnInvalidate();
    if (part == TScrollBarPart::Thumb)
        Scroll(scPosition, Track_);
    else
        Scroll(scEndScroll, Position);
}

// Holding the track scrolls until the thumb has come to the pointer.
void TScrollBarBody::Repeat(int delay) {
    StopRepeating();
    Timer_ = SetTimer(NoWindow, 0, delay, [this] { Repeat(NextRepeat); });
    OnInvalidate();
    if (PartAt(Pointer_) != Pressed_)
        return;
    constexpr TScrollCode codes[] = {scEndScroll, scLineUp, scPageUp, scTrack, scPageDown, scLineDown};
    Scroll(codes[int(Pressed_)], Position);
}

void TScrollBarBody::StopRepeating() {
    if (Timer_ != 0)
        KillTimer(NoWindow, std::exchange(Timer_, 0));
}

// The handler may free the control, and with it this object and OnScroll: so it is copied.
void TScrollBarBody::Scroll(TScrollCode code, int position) {
    const auto handler = OnScroll;
    handler(code, position);
}

// Painting

void TScrollBarBody::Paint(TCanvas& canvas) const {
    using enum TScrollBarPart;
    const bool vertical = Kind == sbVertical;
    const auto arrow = [&](TScrollBarPart part, TFrameControl look) {
        const bool pushed = Pressed_ == part && PartAt(Pointer_) == part;
        DrawFrameControl(canvas, PartRect(part), look, {.Pushed = pushed, .Inactive = !Active()});
    };
    arrow(LineUp, vertical ? TFrameControl::ScrollUp : TFrameControl::ScrollLeft);
    arrow(LineDown, vertical ? TFrameControl::ScrollDown : TFrameControl::ScrollRight);
    FillWithMesh(canvas, PartRect(PageUp));
    FillWithMesh(canvas, PartRect(PageDown));
    TRect thumb = PartRect(Thumb);
    if (!thumb.Empty())
        DrawEdge(canvas, thumb, EDGE_RAISED, BF_RECT | BF_MIDDLE);
}
