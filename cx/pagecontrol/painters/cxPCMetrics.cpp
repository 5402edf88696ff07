#include "cxPCMetrics.h"

// Navigator buttons

bool TcxPCNavigatorInput::IsAtEnd() const {
    const bool isVertical = TcxPCAxis::Along(TabPosition).IsVertical();
    return Position == npRightBottom || Position == (isVertical ? npLeftBottom : npRightTop);
}

int TcxPCNavigatorInput::ButtonLength(TcxPCNavigatorButton button) const {
    if (button != nbGoDialog)
        return Metrics.ArrowLength;
    return TcxPCAxis::Along(TabPosition).IsVertical() ? Metrics.VerticalGoLength : Metrics.GoLength;
}

int TcxPCNavigatorInput::Length() const {
    int length = 0;
    for (const TcxPCNavigatorButton button : {nbBack, nbForward, nbGoDialog})
        if (Buttons.testFlag(button))
            length += ButtonLength(button) + Metrics.Gap;
    return length == 0 ? 0 : length - Metrics.Gap + 2 * Metrics.Margin;
}

// The go button lies next to the tabs.
std::vector<TcxPCButtonPlace> PlaceNavigatorButtons(const TcxPCNavigatorInput& input) {
    static constexpr TcxPCNavigatorButton orders[][3] = {{nbBack, nbForward, nbGoDialog},
                                                         {nbGoDialog, nbBack, nbForward}};
    const TcxPCNavigatorMetrics& metrics = input.Metrics;
    const TcxPCAxis along = TcxPCAxis::Along(input.TabPosition);
    const int depth = along.Other().Of(input.ControlSize);
    const int side =
        IsNearSide(input.TabPosition) ? metrics.Distance : depth - metrics.Distance - metrics.Thickness;
    int start = metrics.Margin + (input.IsAtEnd() ? along.Of(input.ControlSize) - input.Length() : 0);
    std::vector<TcxPCButtonPlace> places;
    for (const TcxPCNavigatorButton button : orders[input.IsAtEnd()]) {
        if (!input.Buttons.testFlag(button))
            continue;
        const int end = start + input.ButtonLength(button);
        places.push_back({button, along.Rect(start, end, side, side + metrics.Thickness)});
        start = end + metrics.Gap;
    }
    return places;
}

// Content

TSize TcxPCContentInput::Size() const {
    const bool isTurned = Rotation == TcxPCRotation::Clockwise || Rotation == TcxPCRotation::CounterClockwise;
    return isTurned ? TSize{Bounds.Height(), Bounds.Width()} : Bounds.Size();
}

TRect TcxPCContentInput::Turned(const TRect& rect) const {
    switch (Rotation) {
    case TcxPCRotation::CounterClockwise:
        return {Bounds.Left + rect.Top, Bounds.Bottom - rect.Right, Bounds.Left + rect.Bottom,
                Bounds.Bottom - rect.Left};
    case TcxPCRotation::Clockwise:
        return {Bounds.Right - rect.Bottom, Bounds.Top + rect.Left, Bounds.Right - rect.Top,
                Bounds.Top + rect.Right};
    default:
        return rect.Moved(Bounds.Left, Bounds.Top);
    }
}

int TcxPCContentInput::TextStart() const {
    if (ImageSize == TSize())
        return Margins.Text.Left;
    return Margins.Image.Left + 2 * ImageBorder + ImageSize.Width + ImageTextGap;
}

int TcxPCContentInput::RoomForText() const {
    return std::max(0, Size().Width - Margins.Text.Right - TextStart());
}

static int Centered(int start, int end, int size) {
    return start + (end - start - size) / 2;
}

TRect TcxPCContentInput::PlaceText(TSize size) const {
    const int spare = std::max(0, RoomForText() - size.Width);
    const int left = TextStart() + (ImageSize == TSize() ? spare / 2 : 0);
    const int top = Centered(Margins.Text.Top, Size().Height - Margins.Text.Bottom, size.Height);
    return Turned(TRect::Bounds(left, top, std::min(size.Width, RoomForText()), size.Height));
}

TRect TcxPCContentInput::PlaceImage(bool withText) const {
    const int left = withText ? Margins.Image.Left + ImageBorder : Centered(0, Size().Width, ImageSize.Width);
    const int top = Centered(Margins.Image.Top, Size().Height - Margins.Image.Bottom, ImageSize.Height);
    return Turned(TRect::Bounds(left, top, ImageSize.Width, ImageSize.Height));
}
