#include "cxTrackBar.h"

#include "Numbers.h"

ClassOf<TcxCustomEdit> TcxCustomTrackBarProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxTrackBar>();
}

void TcxCustomTrackBar::Create(TComponent* owner) {
    TcxCustomEdit::Create(owner);
    SetAutoSize(false);
    SetControlStyle(ControlStyle() &
                    ~TControlStyle(csAcceptsControls | csCaptureMouse | csClickEvents | csDoubleClicks));
    SetWantedKeys(WantedKeys() | wkArrows);
    SetParentColor(!IsInplace());
    SetBounds(Left(), Top(), 196, 76);
    EditValue_ = 0;
}

void TcxCustomTrackBar::SetPosition(int position) {
    if (position == Position())
        return;
    if (IsLoading())
        return SetEditValue(position);
    if (!CurrentProperties()->CanEditValue())
        return;
    const DestroyGuard guard(this);
    AsUserChange([&] { TakeEditValue(position); });
    if (!guard.Fired() && Position() == position)
        PostEditValue();
}

// Look

void TcxCustomTrackBar::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomEdit::PrepareViewData(data);
    auto& bar = static_cast<TcxCustomTrackBarViewData&>(data);
    bar.Position = CurrentTrackBarProperties()->ClampPosition(Position());
    bar.ThumbDragged = Dragging_;
}

// A vertical bar keeps its size.
bool TcxCustomTrackBar::CanAutoSize(int& width, int& height) {
    return CurrentTrackBarProperties()->Orientation() != tboVertical &&
           TcxCustomEdit::CanAutoSize(width, height);
}

// Keys. In a cell the host doesn't get them, or an arrow would change the value and leave the cell at once.

std::optional<int> TcxCustomTrackBar::KeyTarget(int key) const {
    const TcxCustomTrackBarProperties& properties = *CurrentTrackBarProperties();
    const auto moved = [&](qint64 distance) {
        const qint64 target = std::clamp<qint64>(Position() + distance, INT_MIN, INT_MAX);
        return properties.ClampPosition(int(target));
    };
    switch (key) {
    case VK_PRIOR:
        return moved(-properties.PageSize());
    case VK_NEXT:
        return moved(properties.PageSize());
    case VK_HOME:
        return properties.Min();
    case VK_END:
        return properties.Max();
    case VK_LEFT:
    case VK_UP:
        return moved(-1);
    case VK_RIGHT:
    case VK_DOWN:
        return moved(1);
    default:
        return std::nullopt;
    }
}

void TcxCustomTrackBar::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    if (Enabled()) {
        if (key == VK_SHIFT && !std::exchange(Selecting_, true))
            SelectionAnchor_ = Position();
        const std::optional<int> target = KeyTarget(key);
        if (target && *target != Position()) {
            if (Selecting_)
                SelectTo(*target);
            SetPosition(*target);
        }
        if (target && !guard.Fired() && IsInplace())
            key = 0;
    }
    if (!guard.Fired())
        TcxCustomEdit::KeyDown(key, shift);
}

void TcxCustomTrackBar::KeyUp(int& key, TShiftState shift) {
    if (key == VK_SHIFT)
        Selecting_ = false;
    TcxCustomEdit::KeyUp(key, shift);
}

// The release of Shift may go to another control.
void TcxCustomTrackBar::FocusSwitched() {
    Selecting_ = false;
    TcxCustomEdit::FocusSwitched();
}

void TcxCustomTrackBar::SelectTo(int position) {
    CurrentTrackBarProperties()->PutSelection(std::min(position, SelectionAnchor_),
                                              std::max(position, SelectionAnchor_));
}

// Mouse

std::optional<int> TcxCustomTrackBar::ClickTarget(TPoint point) const {
    const TcxCustomTrackBarProperties& properties = *CurrentTrackBarProperties();
    const TcxTrackBarSettings& settings = properties.Settings();
    const auto& [track, thumb] = std::pair(Layout().Track, Layout().Thumb);
    const bool vertical = settings.IsVertical();
    const int place = vertical ? point.Y : point.X;
    const bool isBehind = place > (vertical ? thumb.Bottom : thumb.Right);
    const bool isBefore = place < (vertical ? thumb.Top : thumb.Left);
    if (!isBehind && !isBefore)
        return std::nullopt;
    if (properties.ThumbStep == cxtsJump)
        return TrackBarValueAt(settings, Layout(), place - (vertical ? track.Top : track.Left));
    return KeyTarget(isBehind ? VK_RIGHT : VK_LEFT);
}

// The thumb's middle follows the mouse. On the way it lags a little behind.
int TcxCustomTrackBar::DragTarget(TPoint point) const {
    const TcxCustomTrackBarProperties& properties = *CurrentTrackBarProperties();
    const TRect& thumb = Layout().Thumb;
    const bool vertical = properties.Orientation() == tboVertical;
    const int length = std::max(vertical ? Height() : Width(), 1);
    const int distance =
        vertical ? point.Y - thumb.Top - thumb.Height() / 2 : point.X - thumb.Left - thumb.Width() / 2;
    const double range = double(properties.Max()) - properties.Min();
    const qint64 target = Position() + Round(range / length * distance);
    return properties.ClampPosition(int(std::clamp<qint64>(target, INT_MIN, INT_MAX)));
}

void TcxCustomTrackBar::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomEdit::MouseDown(button, shift, x, y);
    if (guard.Fired() || button != mbLeft || !Enabled())
        return;
    SetMouseCapture(true);
    if (Layout().Thumb.Contains({x, y})) {
        Dragging_ = true;
        LastPoint_ = {x, y};
        if (shift.testFlag(ssCtrl)) {
            Selecting_ = false;
            CurrentTrackBarProperties()->PutSelection(0, 0);
        }
        return RefreshState();
    }
    if (const std::optional<int> target = ClickTarget({x, y}); target && ClientRect().Contains({x, y}))
        SetPosition(*target);
}

void TcxCustomTrackBar::MouseMove(TShiftState shift, int x, int y) {
    Dragging_ = Dragging_ && shift.testFlag(ssLeft);
    const DestroyGuard guard(this);
    TcxCustomEdit::MouseMove(shift, x, y);
    if (guard.Fired() || std::exchange(LastPoint_, {x, y}) == TPoint{x, y} || !Dragging_)
        return; // such a message comes without a movement too
    const int target = DragTarget({x, y});
    if (target == Position())
        return;
    if (Selecting_ && shift.testFlag(ssShift))
        SelectTo(target);
    SetPosition(target);
}

void TcxCustomTrackBar::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    Dragging_ = false;
    WhileAlive(
        this, [&] { TcxCustomEdit::MouseUp(button, shift, x, y); }, [&] { SetMouseCapture(false); });
}

// Dragging the thumb is no click.
void TcxCustomTrackBar::WMLButtonUp(TMessage& message) {
    SetControlState(csClicked, false);
    TcxCustomEdit::WMLButtonUp(message);
}
