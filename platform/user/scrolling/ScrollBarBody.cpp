#include "ScrollBarBody.h"

#include "Edges.h"
#include "MeshFill.h"
#include "MessageQueue.h"
#include "Metrics.h"

namespace {
constexpr int MinThumbLength = 8;
constexpr int FirstRepeat = 400; // milliseconds
constexpr int NextRepeat = 50;
} // namespace

TScrollBarBody::~TScrollBarBody() {
    StopRepeating();
}

// Layout

TScrollBarBody::TSpan TScrollBarBody::Track() const {
    const int arrow = std::min(Metrics().ScrollBarSize, Length() / 2);
    return {arrow, Length() - arrow};
}

// The thumb covers the share of the track that the page covers of the range.
TScrollBarBody::TSpan TScrollBarBody::Thumb() const {
    const TSpan track = Track();
    const int room = track.End - track.Start;
    if (!Active() || room <= MinThumbLength)
        return {track.Start, track.Start};
    const qint64 range = qint64(Range.Max) - Range.Min + 1;
    const int length = Range.Page <= 0 ? std::min(Metrics().ScrollThumbSize, room)
                                       : std::max(int(qint64(room) * Range.Page / range), MinThumbLength);
    const qint64 way = qint64(Range.LastPosition()) - Range.Min;
    const qint64 done = std::clamp<qint64>(qint64(Position) - Range.Min, 0, way);
    const int start = track.Start + int((done * (room - length) + way / 2) / way);
    return {start, start + length};
}

int TScrollBarBody::PositionAt(int thumbStart) const {
    const TSpan track = Track();
    const TSpan thumb = Thumb();
    const int room = track.End - track.Start - (thumb.End - thumb.Start);
    if (room <= 0)
        return Position;
    const qint64 start = std::clamp(thumbStart - track.Start, 0, room);
    const qint64 way = qint64(Range.LastPosition()) - Range.Min;
    return int(Range.Min + (start * way + room / 2) / room);
}

TRect TScrollBarBody::PartRect(TScrollBarPart part) const {
    const TSpan track = Track();
    const TSpan thumb = Thumb();
    const TSpan spans[] = {{},    {0, track.Start},       {track.Start, thumb.Start},
                           thumb, {thumb.End, track.End}, {track.End, Length()}};
    const TSpan span = spans[int(part)];
    return Kind == sbVertical ? TRect{Rect.Left, Rect.Top + span.Start, Rect.Right, Rect.Top + span.End}
                              : TRect{Rect.Left + span.Start, Rect.Top, Rect.Left + span.End, Rect.Bottom};
}

TScrollBarPart TScrollBarBody::PartAt(TPoint point) const {
    using enum TScrollBarPart;
    for (const TScrollBarPart part : {LineUp, PageUp, Thumb, PageDown, LineDown})
        if (PartRect(part).Contains(point))
            return part;
    return None;
}

// The mouse

void TScrollBarBody::Press(TPoint point) {
    if (!Active())
        return;
    Pressed_ = PartAt(point);
    Pointer_ = point;
    Track_ = Position;
    if (Pressed_ == TScrollBarPart::Thumb)
        Grip_ = Along(point) - Thumb().Start;
    else
        Repeat(FirstRepeat);
}

void TScrollBarBody::MoveTo(TPoint point) {
    Pointer_ = point;
    if (Pressed_ != TScrollBarPart::Thumb) {
        if (Pressed())
            Invalidate(); // an arrow looks pressed only under the pointer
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
    Invalidate();
    if (part == TScrollBarPart::Thumb)
        Scroll(scPosition, Track_);
    else
        Scroll(scEndScroll, Position);
}

// A held page stops when the thumb has come to the pointer.
void TScrollBarBody::Repeat(int delay) {
    StopRepeating();
    Timer_ = SetTimer(NoWindow, 0, delay, [this] { Repeat(NextRepeat); });
    Invalidate();
    if (PartAt(Pointer_) != Pressed_)
        return;
    constexpr TScrollCode codes[] = {scEndScroll, scLineUp, scPageUp, scTrack, scPageDown, scLineDown};
    Scroll(codes[int(Pressed_)], Position);
}

void TScrollBarBody::StopRepeating() {
    if (Timer_ != 0)
        KillTimer(NoWindow, std::exchange(Timer_, 0));
}

// The handler may end the control and this with it.
void TScrollBarBody::Scroll(TScrollCode code, int position) {
    const auto handler = OnScroll;
    handler(code, position);
}

void TScrollBarBody::Invalidate() {
    if (OnInvalidate)
        OnInvalidate();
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

int ScrolledPosition(const TScrollRange& range, int position, TScrollSteps steps, TScrollCode code,
                     int trackPosition) {
    const auto target = [&]() -> qint64 {
        switch (code) {
        case scLineUp:
            return qint64(position) - steps.Line;
        case scLineDown:
            return qint64(position) + steps.Line;
        case scPageUp:
            return qint64(position) - steps.Page;
        case scPageDown:
            return qint64(position) + steps.Page;
        case scTop:
            return range.Min;
        case scBottom:
            return range.LastPosition();
        case scPosition:
        case scTrack:
            return trackPosition;
        default:
            return position;
        }
    };
    return int(std::clamp<qint64>(target(), range.Min, range.LastPosition()));
}
