#include "WinControls.h"

#include <algorithm>

// How a control places its children.

TRect TWinControl::ClientRect() const {
    return HandleAllocated() ? GetClientRect(Handle_) : TControl::ClientRect();
}

TPoint TWinControl::ClientOrigin() const {
    return HandleAllocated() ? ::ClientToScreen(Handle_, {0, 0}) : TControl::ClientOrigin();
}

void TWinControl::SetBounds(int left, int top, int width, int height) {
    if (HandleAllocated()) // the window tells what has become of it
        SetWindowPos(Handle_, NoWindow, TRect::Bounds(left, top, width, height),
                     SWP_NOZORDER | SWP_NOACTIVATE);
    else
        TControl::SetBounds(left, top, width, height);
}

void TWinControl::WMWindowPosChanging(TMessage& message) {
    TRect& bounds = message.Position->Bounds;
    int width = bounds.Width();
    int height = bounds.Height();
    if (ApplyLimits(width, height))
        bounds = TRect::Bounds(bounds.Left, bounds.Top, width, height);
}

void TWinControl::WMWindowPosChanged(TMessage&) {
    const TRect bounds = GetWindowBounds(Handle_);
    if (bounds != BoundsRect())
        StoreBounds(bounds);
}

void TWinControl::SizeChanged() {
    if (HandleAllocated())
        return; // WM_SIZE comes
    TMessage message;
    message.Msg = WM_SIZE;
    message.Size = ClientRect().Size();
    Perform(message);
}

void TWinControl::WMSize(TMessage&) {
    if (IsLoading())
        return;
    const DestroyGuard guard(this);
    Realign();
    if (!guard.Fired())
        Resize();
}

void TWinControl::Loaded() {
    TControl::Loaded();
    RestoreTabOrder();
    Realign();
}

void TWinControl::Realign() {
    AlignControl(nullptr);
}

void TWinControl::EnableAlign() {
    if (--AlignDisabled_ == 0 && AlignWaiting_)
        Realign();
}

void TWinControl::AlignControl(TControl* control) {
    if (IsLoading() || IsDestroying())
        return;
    if (AlignDisabled_ > 0) {
        AlignWaiting_ = true;
        return;
    }
    const DestroyGuard guard(this);
    ++AlignDisabled_;
    TRect rect = ClientRect();
    try {
        AlignControls(control, rect);
    } catch (...) {
        if (!guard.Fired())
            --AlignDisabled_;
        throw;
    }
    if (guard.Fired())
        return;
    --AlignDisabled_;
    AlignWaiting_ = false; // asked for by the children as they were placed
    AdjustSize();
}

void TWinControl::AlignControls(TControl* control, TRect& rect) {
    if (control && control->Align() == alNone)
        return; // the others do not depend on it
    AdjustClientRect(rect);
    const DestroyGuard guard(this);
    for (const TAlign side : {alTop, alBottom, alLeft, alRight, alClient})
        if (!guard.Fired())
            AlignSide(side, rect);
    if (!guard.Fired() && !control)
        AlignAnchored();
}

void TWinControl::Place(TControl* control, const TRect& bounds) {
    const DestroyGuard guard(this);
    TControl* outer = std::exchange(Placing_, control);
    control->SetBounds(bounds.Left, bounds.Top, std::max(bounds.Width(), 0), std::max(bounds.Height(), 0));
    if (!guard.Fired())
        Placing_ = outer;
}

namespace {

int DistanceFromEdge(const TControl& control, TAlign align) { // only its order counts
    switch (align) {
    case alTop:
        return control.Top();
    case alBottom:
        return -(control.Top() + control.Height());
    case alLeft:
        return control.Left();
    case alRight:
        return -(control.Left() + control.Width());
    default:
        return 0;
    }
}

} // namespace

void TWinControl::AlignSide(TAlign align, TRect& rect) {
    std::vector<QPointer<TControl>> controls; // one may free another
    for (int i = 0; i < ControlCount(); ++i)
        if (Controls(i)->Align() == align && Controls(i)->Visible())
            controls.emplace_back(Controls(i));
    std::stable_sort(controls.begin(), controls.end(), [=](const TControl* a, const TControl* b) {
        return DistanceFromEdge(*a, align) < DistanceFromEdge(*b, align);
    });

    const DestroyGuard guard(this);
    for (const auto& control : controls) {
        if (guard.Fired())
            return;
        if (!control || control->Parent() != this)
            continue;
        TRect place = rect;
        if (align == alTop)
            place.Bottom = place.Top + control->Height();
        else if (align == alBottom)
            place.Top = place.Bottom - control->Height();
        else if (align == alLeft)
            place.Right = place.Left + control->Width();
        else if (align == alRight)
            place.Left = place.Right - control->Width();
        Place(control, place);
        if (!control)
            continue;
        if (align == alTop) // it may have taken another size
            rect.Top += control->Height();
        else if (align == alBottom)
            rect.Bottom -= control->Height();
        else if (align == alLeft)
            rect.Left += control->Width();
        else if (align == alRight)
            rect.Right -= control->Width();
    }
}

void TWinControl::AlignAnchored() {
    const TSize size = ClientRect().Size();
    const DestroyGuard guard(this);
    for (int i = 0; !guard.Fired() && i < ControlCount(); ++i) {
        TControl* control = Controls(i);
        const bool moves = control->Align() == alNone && control->Anchors() != (akLeft | akTop);
        if (moves && !control->IsLoading())
            Place(control, control->AnchoredBounds(size));
    }
}

bool TWinControl::CanAutoSize(int& width, int& height) {
    const TRect client = ClientRect();
    TRect inner = client;
    AdjustClientRect(inner);
    int right = 0;
    int bottom = 0;
    for (int i = 0; i < ControlCount(); ++i) {
        const TControl* control = Controls(i);
        if (!control->Visible())
            continue;
        const TAlign align = control->Align();
        if (align != alTop && align != alBottom && align != alClient)
            right = std::max(right, control->Left() + control->Width());
        if (align != alLeft && align != alRight && align != alClient)
            bottom = std::max(bottom, control->Top() + control->Height());
    }
    if (right > 0)
        width = right + width - inner.Right;
    if (bottom > 0)
        height = bottom + height - inner.Bottom;
    return right > 0 || bottom > 0;
}
