#include "Dragging.h"

#include "Input.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "Overlays.h"
#include "Pointer.h"
#include "WinControls.h"

#include <QScopeGuard>

#include <cstdlib>

// One drag at a time: it waits until the mouse has moved far enough, then sees all mouse messages before
// anybody else, until a button is released.
class TDragging {
public:
    static TDragging& Current() {
        static TDragging dragging;
        return dragging;
    }

    const TControl* Source() const { return Source_; }
    void Begin(TControl* source, int threshold); // 0: at once
    void End(bool drop);

private:
    void Start();
    void MoveTo(TPoint screen);
    bool AskTarget(TDragState state);
    void ShowCursor();
    bool SeeMouse(const TMessage& message);
    bool SeeMessage(TMessage& message);

    QObject* WhatIsDragged() const { return Object_ ? static_cast<QObject*>(Object_) : Source_.data(); }

    QPointer<TControl> Source_;
    QPointer<TDragObject> Object_;
    QPointer<TControl> Target_;
    TPoint Start_;
    TPoint Screen_;
    TPoint HotSpot_;
    int Threshold_ = 0;
    int Overlay_ = 0;
    bool PressStays_ = false; // the source or a part of it has the capture and keeps it until the drag starts
    bool Running_ = false;
    bool Accepted_ = false;
    std::vector<int> Hooks_;
};

void TDragging::Begin(TControl* source, int threshold) {
    if (Source_)
        return;
    Source_ = source;
    Threshold_ = threshold;
    Start_ = GetCursorPos();
    const auto* window = qobject_cast<TWinControl*>(source);
    PressStays_ = source->MouseCapture() || (window && window->ContainsControl(CaptureControl()));
    if (!PressStays_)
        source->SetMouseCapture(true);
    Hooks_ = {
        SetHook(THookPoint::BeforeMouse, [this](HWND, TMessage& message) { return SeeMouse(message); }),
        SetHook(THookPoint::BeforeWindow, [this](HWND, TMessage& message) { return SeeMessage(message); })};
    if (threshold == 0)
        Start();
}

void TDragging::Start() {
    TMessage pressEnds{.Msg = WM_CAPTURECHANGED}; // no click any more
    Source_->WMCaptureChanged(pressEnds);
    if (Source_)
        Source_->SetMouseCapture(true);
    if (!Source_)
        return;
    TDragObject* object = nullptr;
    Source_->DoStartDrag(object);
    if (!Source_) { // cancelled
        Free(object);
        return;
    }
    Object_ = object;
    Running_ = true;
    const QImage image = Source_->GetDragImage(HotSpot_);
    if (!image.isNull())
        Overlay_ = ShowOverlay(GetCursorPos() - HotSpot_, image);
    MoveTo(GetCursorPos());
}

bool TDragging::AskTarget(TDragState state) {
    if (!Target_)
        return false;
    const TPoint point = Target_->ScreenToClient(Screen_);
    bool accept = false;
    Target_->DragOver(WhatIsDragged(), point.X, point.Y, state, accept);
    return accept;
}

void TDragging::MoveTo(TPoint screen) {
    Screen_ = screen;
    if (Overlay_ != 0)
        MoveOverlay(Overlay_, screen - HotSpot_);
    const QPointer<TControl> target =
        Object_ ? Object_->FindTarget(screen) : FindDragTarget(screen, /*allowDisabled*/ false);
    if (!Running_)
        return;
    if (target != Target_) {
        AskTarget(dsDragLeave); // may free the new target, or end the drag
        if (!Running_)
            return;
        Target_ = target;
        AskTarget(dsDragEnter);
    }
    Accepted_ = AskTarget(dsDragMove);
    if (Running_)
        ShowCursor();
}

void TDragging::ShowCursor() {
    if (!Object_) {
        ShowCursorShape(Accepted_ ? Source_->DragCursor : crNoDrop);
        return;
    }
    const TPoint point = Target_ ? Target_->ScreenToClient(Screen_) : Screen_;
    ShowCursorShape(Object_->GetDragCursor(Accepted_, point.X, point.Y));
}

bool TDragging::SeeMouse(const TMessage& message) {
    const bool released =
        message.Msg == WM_LBUTTONUP || message.Msg == WM_RBUTTONUP || message.Msg == WM_MBUTTONUP;
    const bool wasRunning = Running_;
    if (released) {
        End(/*drop*/ true);
    } else if (message.Msg == WM_MOUSEMOVE && Running_) {
        MoveTo(GetCursorPos());
    } else if (message.Msg == WM_MOUSEMOVE) {
        const TPoint way = GetCursorPos() - Start_;
        if (std::abs(way.X) < Threshold_ && std::abs(way.Y) < Threshold_)
            return false;
        Start();
        return true;
    }
    return wasRunning;
}

bool TDragging::SeeMessage(TMessage& message) {
    switch (message.Msg) {
    case WM_CANCELMODE:
        End(/*drop*/ false);
        return false;
    case WM_CAPTURECHANGED:
        if (!Source_->MouseCapture()) // another control has it
            End(/*drop*/ false);
        return false;
    case CN_KEYDOWN:
        if (!Running_)
            return false;
        if (message.Key == VK_ESCAPE)
            End(/*drop*/ false);
        else
            ShowCursor(); // it may depend on Ctrl
        message.Result = 1;
        return true;
    case WM_KEYUP:
        if (Running_)
            ShowCursor();
        return false;
    default:
        return false;
    }
}

void TDragging::End(bool drop) {
    if (!Source_)
        return;
    for (const int hook : std::exchange(Hooks_, {}))
        RemoveHook(hook);
    if (Overlay_ != 0)
        HideOverlay(std::exchange(Overlay_, 0));
    TDragging ended = std::exchange(*this, TDragging()); // a handler may begin the next drag
    if (ended.Running_ || !ended.PressStays_)            // else it is just a click
        ended.Source_->SetMouseCapture(false);
    if (!ended.Running_)
        return;

    const auto freeObject = qScopeGuard([&] { Free(ended.Object_); }); // unless it was freed meanwhile
    const QPointer<TControl> target = ended.Target_;
    ended.AskTarget(dsDragLeave);
    const bool accepted = drop && ended.Accepted_ && target;
    const TPoint point = accepted ? target->ScreenToClient(ended.Screen_) : TPoint();
    if (accepted && ended.WhatIsDragged())
        target->DragDrop(ended.WhatIsDragged(), point.X, point.Y);
    QObject* taker = accepted ? target.data() : nullptr;
    if (ended.Source_ && !qobject_cast<TDockDragObject*>(ended.Object_.data()))
        ended.Source_->DoEndDrag(taker, point.X, point.Y);
    if (ended.Object_)
        ended.Object_->Finished(taker, point.X, point.Y, accepted);
    UpdatePointerShape();
}

void CancelDrag() {
    TDragging::Current().End(/*drop*/ false);
}

// The object

TControl* TDragObject::FindTarget(TPoint screen) {
    return FindDragTarget(screen, /*allowDisabled*/ false);
}

TCursor TDragObject::GetDragCursor(bool accepted, int, int) {
    return accepted ? crDrag : crNoDrop;
}

void TDragObject::Finished(QObject*, int, int, bool) {}

void TDragControlObject::Create(TControl* control) {
    TDragObject::Create();
    Control_ = control;
}

TControl* TDragControlObject::Control() const {
    return Control_;
}

TCursor TDragControlObject::GetDragCursor(bool accepted, int x, int y) {
    return accepted && Control_ ? Control_->DragCursor : TDragObject::GetDragCursor(accepted, x, y);
}

// The control

void TControl::BeginDrag(bool immediate, int threshold) {
    TDragging::Current().Begin(this, immediate ? 0 : threshold >= 0 ? threshold : Metrics().DragThreshold);
}

void TControl::BeginAutoDrag() {
    BeginDrag(/*immediate*/ false);
}

void TControl::EndDrag(bool drop) {
    if (Dragging())
        TDragging::Current().End(drop);
}

bool TControl::Dragging() const {
    return TDragging::Current().Source() == this;
}

void TControl::DoStartDrag(TDragObject*& object) {
    if (DragKind == dkDock)
        object = TDockDragObject::Start(*this);
    else
        OnStartDrag(this, object);
}

void TControl::DoEndDrag(QObject* target, int x, int y) {
    OnEndDrag(this, target, x, y);
}

void TControl::DragOver(QObject* source, int x, int y, TDragState state, bool& accept) {
    accept = OnDragOver.Assigned();
    OnDragOver(this, source, x, y, state, accept);
}

void TControl::DragDrop(QObject* source, int x, int y) {
    OnDragDrop(this, source, x, y);
}
