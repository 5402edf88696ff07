#include "cxScrollBar.h"

#include "Guards.h"
#include "Input.h"
#include "Metrics.h"
#include "cxLookAndFeelPainters.h"

namespace {

constexpr int FirstRepeat = 400; // milliseconds that a part is held before it repeats
constexpr int NextRepeats = 60;

} // namespace

TSize GetSystemScrollBarSize() {
    return {Metrics().ScrollBarSize, Metrics().ScrollBarSize};
}

TcxScrollBar::TcxScrollBar() {
    SetControlStyle(csCaptureMouse | csOpaque);
}

void TcxScrollBar::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    DrawCanvas_ = std::make_unique<TcxCanvas>(Canvas());
    LookAndFeel_ = NewOwned<TcxLookAndFeel>(this);
    LookAndFeel_->OnChanged = [this](TcxLookAndFeel*, TcxLookAndFeelValues) { LookChanged(); };
    ThemeNotifier_ = std::make_unique<TdxThemeChangedNotificator>([this] {
        LookChanged();
        if (Parent())
            Parent()->Realign();
    });
    RepeatTimer_ = NewOwned<TTimer>(nullptr);
    RepeatTimer_->SetEnabled(false);
    RepeatTimer_->OnTimer = [this](QObject*) { RepeatTimerTick(); };
    SetBounds(0, 0, 121, GetSystemScrollBarSize().Height);
    LookChanged();
}

void TcxScrollBar::Destroy() {
    RepeatTimer_.reset();
    ThemeNotifier_.reset();
    TCustomControl::Destroy();
}

static void CheckLimits(int min, int max, int pageSize) {
    if (max < min || max < pageSize)
        throw EInvalidOperation(ResolveResourceString(QStringLiteral("Scrollbar property out of range")));
}

void TcxScrollBar::Loaded() {
    TCustomControl::Loaded();
    CheckLimits(Min(), Max(), PageSize());
    Position_ = std::clamp(Position_, Min(), Max());
    PlaceParts();
}

void TcxScrollBar::SetRangeAndPosition(int min, int max, int position, int pageSize, bool redraw) {
    if (IsLoading()) {
        Layout_.Min = min;
        Layout_.Max = max;
        Layout_.PageSize = pageSize;
        Position_ = position;
        return;
    }
    CheckLimits(min, max, pageSize);
    position = std::clamp(position, min, max);
    const bool moved = position != Position_;
    if (!moved && min == Min() && max == Max() && pageSize == PageSize())
        return;
    Layout_.Min = min;
    Layout_.Max = max;
    Layout_.PageSize = pageSize;
    Position_ = position;
    const DestroyGuard guard(this);
    if (moved)
        SetEnabled(true);
    PlaceParts();
    if (redraw)
        Invalidate(); // not at once: what it scrolls isn't painted yet either
    if (moved && !guard.Fired())
        Change();
}

void TcxScrollBar::Change() {
    OnChange(this);
}

void TcxScrollBar::DoScroll(TScrollCode code, int& position) {
    OnScroll(this, code, position);
}

// Place

void TcxScrollBar::SetKind(TScrollBarKind kind) {
    if (kind == Kind())
        return;
    Layout_.Kind = kind;
    LookChanged();
}

void TcxScrollBar::SetBounds(int left, int top, int width, int height) {
    WhileAlive(
        this, [&] { TCustomControl::SetBounds(left, top, width, height); }, [&] { PlaceParts(); });
}

void TcxScrollBar::PlaceParts() {
    Layout_.Size = {Width(), Height()};
    Layout_.ArrowLength = Metrics().ScrollBarSize;
    Layout_.FixedThumbLength = Metrics().ScrollThumbSize;
    Layout_.Enabled = Enabled();
    Thumb_ = Layout_.PlaceThumb(Position_);
    ThumbDragged_ = false;
}

void TcxScrollBar::LookChanged() {
    Layout_.MinThumbLength = MinThumbLength();
    PlaceParts();
    Invalidate();
}

// Visual styles draw a grip on the thumb, which needs room.
int TcxScrollBar::MinThumbLength() {
    constexpr int least = 8;
    const bool native = LookAndFeel_->ActivePainterClass()->PainterStyle() == TcxPainterStyle::Native;
    const HTHEME theme = native ? AcquireThemeHandle(totScrollBar) : NoTheme;
    if (theme == NoTheme)
        return least;
    const bool horizontal = Kind() == sbHorizontal;
    const TdxThemePart grip{theme, horizontal ? 8 : 9, 1};
    const auto length = [&](TThemeSize kind) {
        const TSize size = CallGetThemePartSize(grip, *DrawCanvas_, kind, {0, 0});
        return horizontal ? size.Width : size.Height;
    };
    const int drawn = length(TS_TRUE);
    return std::max({length(TS_MIN), drawn > 0 ? drawn + 4 : 0, least});
}

// Scrolling

void TcxScrollBar::Scroll(TScrollCode code) {
    const auto moved = [this](qint64 position) { return int(std::clamp<qint64>(position, Min(), Max())); };
    int position = Position_;
    switch (code) {
    case scLineUp:
        position = moved(qint64(Position_) - SmallChange);
        break;
    case scLineDown:
        position = moved(qint64(Position_) + SmallChange);
        break;
    case scPageUp:
        position = moved(qint64(Position_) - LargeChange);
        break;
    case scPageDown:
        position = moved(qint64(Position_) + LargeChange);
        break;
    default:
        break;
    }
    const DestroyGuard guard(this);
    DoScroll(code, position);
    if (guard.Fired())
        return;
    position = moved(position);
    if (position == Position_)
        return;
    if (code == scTrack) { // the thumb follows the mouse
        Position_ = position;
    } else {
        SetPosition(position);
    }
}

void TcxScrollBar::ScrollByPart(TcxScrollPart part) {
    static constexpr TScrollCode codes[] = {scEndScroll, scLineUp, scLineDown, scTrack, scPageUp, scPageDown};
    Scroll(codes[part]);
}

// The mouse

void TcxScrollBar::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TCustomControl::MouseDown(button, shift, x, y);
    if (guard.Fired() || button != mbLeft || !MouseCapture())
        return;
    const TcxScrollPart part = PartAt({x, y});
    if (part == spNone)
        return;
    PressedPart_ = part;
    HotPart_ = part;
    if (part == spThumb) {
        ThumbPressPoint_ = {x, y};
        PressedThumb_ = Thumb_;
        PressedPosition_ = Position_;
    } else {
        RepeatTimer_->SetInterval(FirstRepeat);
        RepeatTimer_->SetEnabled(true);
    }
    Repaint();
    ScrollByPart(part);
}

void TcxScrollBar::RepeatTimerTick() {
    if (!PagingOrStepping() || !MouseCapture()) {
        EndTracking();
        return;
    }
    RepeatTimer_->SetInterval(NextRepeats);
    const DestroyGuard guard(this);
    ScrollByPart(PressedPart_);
    if (!guard.Fired() && PressedPart_ != spNone)
        RepeatTimer_->SetEnabled(PartAt(ScreenToClient(GetCursorPos())) == PressedPart_);
}

void TcxScrollBar::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TCustomControl::MouseMove(shift, x, y);
    if (guard.Fired())
        return;
    if (PressedPart_ == spThumb) {
        DragThumb({x, y});
        return;
    }
    const TcxScrollPart part = PartAt({x, y});
    if (PagingOrStepping())
        RepeatTimer_->SetEnabled(part == PressedPart_);
    SetHotPart(part);
}

void TcxScrollBar::DragThumb(TPoint point) {
    const DestroyGuard guard(this);
    if (!UnlimitedTracking && !Layout_.DragTolerance().Contains(point)) {
        SetPosition(PressedPosition_);
        if (guard.Fired())
            return;
        PlaceParts();
        Repaint();
        Scroll(scTrack);
        return;
    }
    const TPoint way = point - ThumbPressPoint_;
    const TcxScrollBarLayout::TThumb thumb =
        Layout_.MoveThumb({PressedThumb_.Start, Thumb_.Length}, Kind() == sbHorizontal ? way.X : way.Y);
    if (thumb == Thumb_)
        return;
    Thumb_ = thumb;
    ThumbDragged_ = thumb != PressedThumb_;
    Repaint();
    const int position = ThumbDragged_ ? Layout_.PositionOf(thumb) : PressedPosition_;
    if (position == Position_)
        return;
    Position_ = position;
    Scroll(scTrack);
}

void TcxScrollBar::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    WhileAlive(
        this, [&] { TCustomControl::MouseUp(button, shift, x, y); }, [&] { EndTracking(); },
        [&] {
            SetHotPart(PartAt({x, y}));
        });
}

void TcxScrollBar::EndTracking() {
    const TcxScrollPart part = std::exchange(PressedPart_, spNone);
    if (part == spNone || IsDestroying())
        return;
    HotPart_ = spNone;
    RepeatTimer_->SetEnabled(false);
    if (part == spThumb && ThumbDragged_)
        Position_ = Layout_.PositionOf(Thumb_);
    const DestroyGuard guard(this);
    InAnyCase(
        [&] {
            if (part == spThumb)
                Scroll(scPosition);
            if (!guard.Fired())
                Scroll(scEndScroll);
        },
        [&] {
            if (guard.Fired())
                return;
            PlaceParts();
            Invalidate();
        });
}

bool TcxScrollBar::ShowsHotPart() const {
    return PagingOrStepping() || LookAndFeel_->ActivePainterClass()->ButtonsTrackHot();
}

void TcxScrollBar::SetHotPart(TcxScrollPart part) {
    if (std::exchange(HotPart_, part) != part && ShowsHotPart())
        Invalidate();
}

void TcxScrollBar::HotEnter() {
    if (ShowsHotPart())
        Invalidate();
}

void TcxScrollBar::HotLeave() {
    if (PressedPart_ != spThumb)
        SetHotPart(spNone);
}

void TcxScrollBar::CMMouseEnter(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMMouseEnter(message); }, [&] { HotEnter(); });
}

void TcxScrollBar::CMMouseLeave(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::CMMouseLeave(message); }, [&] { HotLeave(); });
}

// What ends a press

void TcxScrollBar::CMEnabledChanged(TMessage& message) {
    const DestroyGuard guard(this);
    TCustomControl::CMEnabledChanged(message);
    if (guard.Fired())
        return;
    PlaceParts();
    Invalidate();
    if (!Enabled())
        EndTracking();
}

void TcxScrollBar::CMVisibleChanged(TMessage& message) {
    const DestroyGuard guard(this);
    if (!Visible())
        EndTracking();
    if (!guard.Fired())
        TCustomControl::CMVisibleChanged(message);
}

void TcxScrollBar::WMCancelMode(TMessage& message) {
    WhileAlive(
        this, [&] { EndTracking(); }, [&] { TCustomControl::WMCancelMode(message); });
}

void TcxScrollBar::WMCaptureChanged(TMessage& message) {
    WhileAlive(
        this, [&] { EndTracking(); }, [&] { TCustomControl::WMCaptureChanged(message); });
}

// Looks

void TcxScrollBar::WMEraseBkgnd(TMessage& message) {
    message.Result = 1;
}

TcxButtonState TcxScrollBar::PartState(TcxScrollPart part) const {
    if (!Enabled())
        return cxbsDisabled;
    if (part == spThumb && !LookAndFeel_->ActivePainterClass()->ButtonsTrackHot())
        return cxbsNormal;
    if (part != HotPart_)
        return cxbsNormal;
    if (PressedPart_ == spNone)
        return cxbsHot;
    return part == PressedPart_ ? cxbsPressed : cxbsNormal;
}

void TcxScrollBar::Paint() {
    const bool horizontal = Kind() == sbHorizontal;
    const TcxPainter painter = LookAndFeel_->ActivePainterClass();
    const auto paint = [&](TcxScrollPart part, const TRect& rect, TcxButtonState state) {
        if (!rect.Empty())
            painter->PaintScrollBarPart(*DrawCanvas_, horizontal, rect, part, state);
    };
    if (Thumb_.Length == 0)
        paint(spPageUp, ClientRect(), cxbsNormal);
    for (const TcxScrollPart part : {spThumb, spLineUp, spLineDown, spPageUp, spPageDown})
        paint(part, Layout_.PartRect(part, Thumb_), PartState(part));
}
