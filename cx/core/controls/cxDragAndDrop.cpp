#include "cxDragAndDrop.h"

#include "Input.h"
#include "Metrics.h"
#include "Screen.h"
#include "cxControlRoutines.h"
#include "cxControls.h"
#include "cxMessageLoop.h"

#include <cstdlib>

TcxDragAndDropObject::TcxDragAndDropObject(TcxControl& control) : Control_(control) {}

TcxCanvas& TcxDragAndDropObject::Canvas() const {
    return Control_.DrawingCanvas();
}

void TcxDragAndDropObject::InitPositions() {
    CurrentPos_ = PreviousPos_ = Control_.ScreenToClient(GetCursorPos());
    StartDragging();
}

void TcxDragAndDropObject::MoveTo(TPoint point, bool& accepted) {
    PreviousPos_ = std::exchange(CurrentPos_, point);
    TrackDrag(point, accepted);
}

void TcxDragAndDropObject::TrackDrag(TPoint, bool& accepted) {
    const DestroyGuard guard(&Control_);
    const auto goesOn = [&] { return !guard.Fired() && Control_.DragDropState() == ddpRunning; };
    if (goesOn())
        SetFeedbackHidden(false);
    if (goesOn())
        Screen().SetCursor(CursorForAcceptance(accepted));
}

void TcxDragAndDropObject::StopDragging(bool) {
    SetFeedbackHidden(true);
}

void TcxDragAndDropObject::Finish(bool accepted) {
    const DestroyGuard guard(&Control_);
    StopDragging(accepted);
    if (!guard.Fired())
        ApplyDrop(accepted);
}

void TcxDragAndDropObject::SetFeedbackHidden(bool hidden) {
    if (std::exchange(FeedbackHidden_, hidden) != hidden)
        RedrawFeedback();
}

// Between controls

TCursor TcxDragControlObject::GetDragCursor(bool accepted, int x, int y) {
    return accepted && CopyKeyPressed() ? crcxDragCopy : TDragControlObject::GetDragCursor(accepted, x, y);
}

namespace {

bool IsRelease(int msg) {
    return msg == WM_LBUTTONUP || msg == WM_RBUTTONUP || msg == WM_MBUTTONUP;
}

bool IsEscape(const TMessage& message) {
    return (message.Msg == WM_KEYDOWN || message.Msg == WM_KEYUP) && message.Key == VK_ESCAPE;
}

} // namespace

TcxDragStart WaitForDragStart(HWND window) {
    if (!(CurrentShiftState() & (ssLeft | ssRight | ssMiddle))) // let go while the press was handled
        return TcxDragStart::Released;
    const int threshold = Metrics().DragThreshold;
    const TPoint start = GetCursorPos();
    const TRect square =
        TRect::Bounds(start.X - threshold, start.Y - threshold, 2 * threshold, 2 * threshold);
    TcxDragStart result = TcxDragStart::Cancelled;
    const auto endWith = [&result](TcxDragStart end) {
        result = end;
        return TcxLoopStep::DispatchAndEnd;
    };
    SetCapture(window);
    RunMessageLoop([window] { return GetCapture() == window; },
                   [&](const TQueuedMessage& queued) {
                       const TMessage& message = queued.Message;
                       if (IsEscape(message))
                           return TcxLoopStep::DropAndEnd; // else it would cancel more, as a dialog
                       if (IsRelease(message.Msg))
                           return endWith(TcxDragStart::Released);
                       if (message.Msg == WM_MOUSEMOVE && !square.Contains(GetCursorPos()))
                           return endWith(TcxDragStart::Dragged);
                       return TcxLoopStep::Dispatch;
                   });
    if (GetCapture() == window)
        ReleaseCapture();
    return result;
}
