#include "ScrollBarMouse.h"

#include "MessageTimers.h"

namespace {

constexpr int FirstRepeat = 400;
constexpr int NextRepeats = 50;

TScrollCode CodeOf(TScrollBarPart part) {
    switch (part) {
    case TScrollBarPart::LineUp:
        return SB_LINEUP;
    case TScrollBarPart::LineDown:
        return SB_LINEDOWN;
    case TScrollBarPart::PageUp:
        return SB_PAGEUP;
    case TScrollBarPart::PageDown:
        return SB_PAGEDOWN;
    default:
        return SB_THUMBTRACK;
    }
}

} // namespace

TScrollBarMouse::TScrollBarMouse(std::function<TScrollBarLayout()> layout,
                                 std::function<void(TScrollCode, int pos)> onScroll)
    : Layout_(std::move(layout)), OnScroll_(std::move(onScroll)) {}

TScrollBarMouse::~TScrollBarMouse() {
    KillTimer(NoWindow, Timer_);
}

TScrollBarPart TScrollBarMouse::LooksPressed() const {
    if (Held_ == TScrollBarPart::Thumb)
        return Held_;
    return Layout_().PartAt(Pointer_) == Held_ ? Held_ : TScrollBarPart::None;
}

void TScrollBarMouse::Press(TPoint point) {
    const TScrollBarLayout layout = Layout_();
    Pointer_ = point;
    Held_ = layout.PartAt(point);
    TrackPos_ = layout.Range().Pos;
    if (Held_ == TScrollBarPart::None)
        return;
    if (Held_ == TScrollBarPart::Thumb) {
        Grip_ = layout.Along(point) - layout.Along(layout.PartRect(Held_).TopLeft());
        return;
    }
    Repeat(FirstRepeat);
    Scroll();
}

void TScrollBarMouse::Repeat(int milliseconds) {
    Timer_ = SetTimer(NoWindow, Timer_, milliseconds, [this] {
        Repeat(NextRepeats);
        if (LooksPressed() != TScrollBarPart::None) // a page stops when the thumb has come to the pointer
            Scroll();
    });
}

void TScrollBarMouse::Scroll() {
    const auto onScroll = OnScroll_;
    onScroll(CodeOf(Held_), TrackPos_);
}

void TScrollBarMouse::Move(TPoint point) {
    Pointer_ = point;
    if (Held_ != TScrollBarPart::Thumb)
        return;
    const TScrollBarLayout layout = Layout_();
    const int pos = layout.PosOfThumb(layout.Along(point) - Grip_);
    if (std::exchange(TrackPos_, pos) != pos)
        Scroll();
}

void TScrollBarMouse::Release() {
    const TScrollBarPart held = std::exchange(Held_, TScrollBarPart::None);
    if (held == TScrollBarPart::None)
        return;
    KillTimer(NoWindow, Timer_);
    const std::weak_ptr<int> life = Life_;
    const auto onScroll = OnScroll_;
    const int pos = TrackPos_;
    if (held == TScrollBarPart::Thumb)
        onScroll(SB_THUMBPOSITION, pos);
    if (!life.expired())
        onScroll(SB_ENDSCROLL, pos);
}
