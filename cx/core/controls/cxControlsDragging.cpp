#include "Bitmap.h"
#include "Input.h"
#include "Screen.h"
#include "cxControls.h"

#include <QScopeGuard>

// Inside of this control

std::unique_ptr<TcxDragAndDropObject> TcxControl::CreateDragDropObject() {
    return std::make_unique<TcxDragAndDropObject>(*this);
}

TcxDragAndDropObject& TcxControl::EnsureDragDropObject() {
    if (!DragDropObject_)
        DragDropObject_ = CreateDragDropObject();
    return *DragDropObject_;
}

// Handlers of the press may have taken long: by now the button may be released, or pressed and dragged again.
void TcxControl::PrepareDragDrop(TMouseButton button, TShiftState shift) {
    if (button != mbLeft || shift.testFlag(ssDouble) || !CurrentShiftState().testFlag(ssLeft))
        CloseDragDrop(/*accepted*/ false);
    else if (DragDropState_ == ddpRunning || !DragDropStartsAt(PressPoint_))
        return;
    else if (EnsureDragDropObject().StartsAtOnce())
        DragDropBegin();
    else
        DragDropState_ = ddpPending;
}

void TcxControl::DragDropBegin() {
    EnsureDragDropObject();
    const auto object = DragDropObject_;
    SavedScreenCursor_ = Screen().Cursor();
    DragDropState_ = ddpRunning;
    SetMouseCapture(true);
    object->InitPositions();
}

void TcxControl::DragDropStep(TPoint point, bool& accepted) {
    const auto object = DragDropObject_;
    object->MoveTo(point, accepted);
}

void TcxControl::DragDropEnd(bool accepted) {
    const auto object = DragDropObject_;
    DragDropState_ = ddpIdle;
    Screen().SetCursor(SavedScreenCursor_);
    WhileAlive(
        this, [&] { SetMouseCapture(false); }, [&] { SetCaptureOwner(nullptr); },
        [&] { object->Finish(accepted); });
}

void TcxControl::CloseDragDrop(bool accepted) {
    if (std::exchange(ClosingDragDrop_, true))
        return;
    const DestroyGuard guard(this);
    const auto closed = qScopeGuard([&] {
        if (guard.Fired())
            return;
        DragDropState_ = ddpIdle;
        DragDropObject_.reset();
        ClosingDragDrop_ = false;
    });
    if (DragDropState_ == ddpRunning)
        DragDropEnd(accepted);
}

// Between controls

void TcxControl::AfterButtonPress(TMouseButton button, int x, int y) {
    const DestroyGuard guard(this);
    if (DragMode() == dmAutomatic && DragAllowedAt(x, y) &&
        WaitForDragStart(Handle()) == TcxDragStart::Dragged && !guard.Fired())
        BeginDrag(/*immediate*/ true);
    if (!guard.Fired() && button == mbMiddle)
        RunAutoScroll(*this);
}

TDragObject* TcxControl::CreateDragControlObject() {
    return New<TcxDragControlObject>(this);
}

void TcxControl::DoStartDrag(TDragObject*& object) {
    const DestroyGuard guard(this);
    TCustomControl::DoStartDrag(object);
    if (guard.Fired())
        return;
    if (!object)
        object = CreateDragControlObject();
    if (ConfirmDragStart(object) || guard.Fired())
        return;
    Free(std::exchange(object, nullptr));
    CancelDrag();
}

QImage TcxControl::GetDragImage(TPoint&) {
    if (!ProvidesDragImage())
        return {};
    const TSize size = DragImageExtent();
    const auto bitmap = NewOwned<TBitmap>();
    bitmap->SetSizeToPaint(size.Width, size.Height);
    TcxCanvas canvas(bitmap->Canvas());
    PaintDragImage(canvas, {0, 0, size.Width, size.Height});
    return WithTransparentColor(bitmap->FineImage(), clDefault);
}
