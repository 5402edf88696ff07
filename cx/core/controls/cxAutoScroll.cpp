#include "Input.h"
#include "MessageTimers.h"
#include "Overlays.h"
#include "Screen.h"
#include "cxControls.h"
#include "cxCursors.h"
#include "cxMessageLoop.h"

#include <cstdlib>

namespace {

// Scrolls towards the mouse, the faster the further it is from where it was pressed.
class TAutoScroll {
public:
    explicit TAutoScroll(TcxControl& control);
    ~TAutoScroll();
    TAutoScroll(const TAutoScroll&) = delete;
    TAutoScroll& operator=(const TAutoScroll&) = delete;

    void Run();

private:
    TcxLoopStep Look(const TMessage& message);
    void MouseMoved();
    void Tick();
    TCursor Shape() const;

    TcxControl& Control_;
    const DestroyGuard Guard_;
    const HWND Window_;
    const bool Horizontal_; // it can be scrolled that way
    const bool Vertical_;
    const TPoint Anchor_;
    const int Radius_; // of the picture; inside nothing moves
    const TCursor CursorBefore_ = Screen().Cursor();
    int Overlay_ = 0;
    int Timer_ = 0;

    bool HasLeftAnchor_ = false;
    TcxScrollDirection Direction_ = TcxScrollDirection::None;
    int Speed_ = 1; // up to 12
    int Ticks_ = 0;
};

TAutoScroll::TAutoScroll(TcxControl& control)
    : Control_(control), Guard_(&control), Window_(control.Handle()),
      Horizontal_(control.IsHScrollBarShown()), Vertical_(control.IsVScrollBarShown()),
      Anchor_(GetCursorPos()), Radius_(AutoScrollPictureSize / 2) {
    Overlay_ = ShowOverlay(Anchor_ - TPoint{Radius_, Radius_}, AutoScrollPicture(Horizontal_, Vertical_));
    Timer_ = SetTimer(NoWindow, 0, 20, [this] { Tick(); });
}

TAutoScroll::~TAutoScroll() {
    KillTimer(NoWindow, Timer_);
    HideOverlay(Overlay_);
    if (GetCapture() == Window_)
        ReleaseCapture();
    Screen().SetCursor(CursorBefore_);
}

void TAutoScroll::Run() {
    SetCapture(Window_);
    Screen().SetCursor(Shape());
    RunMessageLoop([this] { return GetCapture() == Window_; },
                   [this](const TQueuedMessage& queued) { return Look(queued.Message); });
}

TcxLoopStep TAutoScroll::Look(const TMessage& message) {
    switch (message.Msg) {
    case WM_MBUTTONUP: // after a mere click, scrolling goes on without the button held
        return HasLeftAnchor_ ? TcxLoopStep::DispatchAndEnd : TcxLoopStep::Dispatch;
    case WM_LBUTTONUP:
    case WM_RBUTTONUP:
    case WM_MOUSEWHEEL:
        return TcxLoopStep::DropAndEnd;
    case WM_KEYDOWN:
    case WM_KEYUP:
        return message.Key == VK_ESCAPE ? TcxLoopStep::DropAndEnd : TcxLoopStep::Dispatch;
    case WM_MOUSEMOVE:
        MouseMoved();
        return TcxLoopStep::Dispatch;
    default:
        return IsMousePress(message.Msg) ? TcxLoopStep::DropAndEnd : TcxLoopStep::Dispatch;
    }
}

void TAutoScroll::MouseMoved() {
    const TPoint way = GetCursorPos() - Anchor_;
    const int dx = Horizontal_ ? std::abs(way.X) : 0;
    const int dy = Vertical_ ? std::abs(way.Y) : 0;
    const int distance = std::max(dx, dy);
    if (distance <= Radius_) {
        Direction_ = TcxScrollDirection::None;
    } else {
        HasLeftAnchor_ = true;
        if (dy >= dx)
            Direction_ = way.Y < 0 ? TcxScrollDirection::Up : TcxScrollDirection::Down;
        else
            Direction_ = way.X < 0 ? TcxScrollDirection::Left : TcxScrollDirection::Right;
        Speed_ = std::min((distance - Radius_) / 5 + 1, 12);
    }
    Screen().SetCursor(Shape());
}

void TAutoScroll::Tick() {
    if (++Ticks_ % (13 - Speed_) == 0 && !Guard_.Fired())
        Control_.StepScroll(Direction_);
}

TCursor TAutoScroll::Shape() const {
    switch (Direction_) {
    case TcxScrollDirection::Left:
        return crcxLeftScroll;
    case TcxScrollDirection::Right:
        return crcxRightScroll;
    case TcxScrollDirection::Up:
        return crcxUpScroll;
    case TcxScrollDirection::Down:
        return crcxDownScroll;
    case TcxScrollDirection::None:
        break;
    }
    return !Vertical_ ? crcxHorScroll : Horizontal_ ? crcxFullScroll : crcxVerScroll;
}

} // namespace

void RunAutoScroll(TcxControl& control) {
    if (control.IsHScrollBarShown() || control.IsVScrollBarShown())
        TAutoScroll(control).Run();
}
