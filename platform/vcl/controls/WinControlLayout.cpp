#include "Guards.h"
#include "WinControls.h"

#include <algorithm>

// How a control places its children.

TInsets TWinControl::InsetsWithoutWindow() const {
    TInsets insets;
    TMessage message{.Msg = WM_NCCALCSIZE, .Insets = &insets};
    const_cast<TWinControl*>(this)->WMNCCalcSize(message);
    return insets;
}

TRect TWinControl::ClientRect() const {
    if (HandleAllocated())
        return GetClientRect(Handle_);
    const TInsets insets = InsetsWithoutWindow();
    return {0, 0, std::max(Width() - insets.Left - insets.Right, 0),
            std::max(Height() - insets.Top - insets.Bottom, 0)};
}

TPoint TWinControl::ClientOrigin() const {
    if (HandleAllocated())
        return ::ClientToScreen(Handle_, {0, 0});
    const TInsets insets = InsetsWithoutWindow();
    return TControl::ClientOrigin() + TPoint{insets.Left, insets.Top};
}

void TWinControl::SetBounds(int left, int top, int width, int height) {
    if (HandleAllocated()) // WM_WINDOWPOSCHANGED then stores the bounds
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
    Perform({.Msg = WM_SIZE, .Size = ClientRect().Size()});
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
    // The layout places a hidden control only when it is shown. But its children were designed for the size
    // that it will have then, so it gets that now.
    if (Parent() && !Visible()) {
        TRect room = Parent()->ClientRect();
        Parent()->AdjustClientRect(room);
        const bool isWide = Align() == alTop || Align() == alBottom || Align() == alClient;
        const bool isHigh = Align() == alLeft || Align() == alRight || Align() == alClient;
        Parent()->Place(this, TRect::Bounds(Left(), Top(), isWide && !WidthRead_ ? room.Width() : Width(),
                                            isHigh && !HeightRead_ ? room.Height() : Height()));
    }
    TControl::Loaded();
    RestoreTabOrder();
    Realign();
}

// Where aligned controls lie: the outer edge is the parent's, the inner one follows from their size.
struct TWinControl::TSide {
    TAlign Align;
    int TRect::*Outer;
    int TRect::*Inner;
    int Inwards;
    int (TControl::*Size)() const; // null: all that is left
};

namespace {

constexpr int MaxLayoutPasses = 10;

} // namespace

const TWinControl::TSide TWinControl::Sides[] = {
    {alTop, &TRect::Top, &TRect::Bottom, 1, &TControl::Height},
    {alBottom, &TRect::Bottom, &TRect::Top, -1, &TControl::Height},
    {alLeft, &TRect::Left, &TRect::Right, 1, &TControl::Width},
    {alRight, &TRect::Right, &TRect::Left, -1, &TControl::Width},
    {alClient, &TRect::Left, &TRect::Right, 0, nullptr},
};

void TWinControl::Realign() {
    AlignControl(nullptr);
}

void TWinControl::EnableAlign() {
    if (--AlignDisabled_ == 0 && AlignWaiting_)
        Realign();
}

void TWinControl::AlignControl(TControl* control) {
    if (IsLoading() || IsDestroying() || (control && control == Placing_))
        return;
    AlignWaiting_ = true;
    if (AlignDisabled_ > 0)
        return;
    const DestroyGuard guard(this);
    ++AlignDisabled_;
    std::exception_ptr error;
    // Handlers of controls that are being placed may move others, or raise: then all are placed once more.
    // The limit stops handlers that do so each time.
    for (int pass = 0; pass < MaxLayoutPasses && std::exchange(AlignWaiting_, false); ++pass) {
        TRect rect = ClientRect();
        try {
            AlignControls(pass == 0 ? control : nullptr, rect);
        } catch (...) {
            if (guard.Fired())
                throw;
            error = std::current_exception();
            AlignWaiting_ = true;
        }
        if (guard.Fired())
            return;
    }
    --AlignDisabled_;
    AlignWaiting_ = false;
    if (error)
        std::rethrow_exception(error);
    AdjustSize();
}

void TWinControl::AlignControls(TControl* control, TRect& rect) {
    if (control && control->Align() == alNone)
        return; // no other control's place depends on it
    AdjustClientRect(rect);
    const DestroyGuard guard(this);
    for (const TSide& side : Sides)
        if (!guard.Fired())
            AlignSide(side, rect);
    if (!guard.Fired() && !control)
        AlignAnchored();
}

void TWinControl::Place(TControl* control, const TRect& bounds) {
    const TRect place =
        TRect::Bounds(bounds.Left, bounds.Top, std::max(bounds.Width(), 0), std::max(bounds.Height(), 0));
    if (place == control->BoundsRect())
        return;
    const TcxHeldValue<TControl*> placing(this, Placing_, control);
    control->SetBounds(place.Left, place.Top, place.Width(), place.Height());
}

// Places the controls of one side, the outermost first. Each takes its size from what is left of the parent.
void TWinControl::AlignSide(const TSide& side, TRect& rect) {
    std::vector<TControl*> controls;
    for (int i = 0; i < ControlCount(); ++i)
        if (Controls(i)->Align() == side.Align && Controls(i)->Visible())
            controls.push_back(Controls(i));
    const auto isFurtherOut = [&](const TControl* a, const TControl* b) {
        return side.Inwards * (a->BoundsRect().*side.Outer) < side.Inwards * (b->BoundsRect().*side.Outer);
    };
    if (!std::is_sorted(controls.begin(), controls.end(), isFurtherOut))
        std::stable_sort(controls.begin(), controls.end(), isFurtherOut);

    // Clamped, as the sum of many large sizes would overflow.
    const auto innerEdge = [&](const TControl* control) {
        constexpr int farthest = 2 * TRect::Farthest;
        return std::clamp(rect.*side.Outer + side.Inwards * (control->*side.Size)(), -farthest, farthest);
    };
    const auto placeOf = [&](const TControl* control) {
        TRect place = rect;
        if (side.Size)
            place.*side.Inner = innerEdge(control);
        return place;
    };
    const auto takeAway = [&](const TControl* control) {
        if (side.Size)
            rect.*side.Outer = innerEdge(control);
    };
    auto first = controls.begin(); // that isn't in its place yet
    for (; first != controls.end() && (*first)->BoundsRect() == placeOf(*first); ++first)
        takeAway(*first);

    const DestroyGuard guard(this);
    const std::vector<QPointer<TControl>> moving(first, controls.end()); // one may free another
    for (const auto& control : moving) {
        if (!control || control->Parent() != this)
            continue;
        Place(control, placeOf(control));
        const auto isAtEdge = [&] { return control->BoundsRect().*side.Outer == rect.*side.Outer; };
        if (!guard.Fired() && control && !isAtEdge()) // it has taken another size
            Place(control, placeOf(control));
        if (guard.Fired())
            return;
        if (control)
            takeAway(control);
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

namespace {

// The room that the children need along one axis. Those aligned to the far side need theirs beyond all
// others; those anchored to it move with it and need none.
struct TNeededSpan {
    int Near = 0;
    int Far = 0;

    void Add(TAlign align, int start, int size, TAlign nearSide, TAlign farSide, bool followsFarSide) {
        if (align == farSide)
            Far += size;
        else if (align == nearSide || (align == alNone && !followsFarSide))
            Near = std::max(Near, start + size);
    }
    int Size() const { return Near + Far; }
};

} // namespace

bool TWinControl::CanAutoSize(int& width, int& height) {
    TRect inner = ClientRect();
    AdjustClientRect(inner);
    TNeededSpan across{inner.Left}, down{inner.Top};
    for (int i = 0; i < ControlCount(); ++i) {
        const TControl& control = *Controls(i);
        if (!control.Visible())
            continue;
        const TAnchors anchors = control.Anchors();
        across.Add(control.Align(), control.Left(), control.Width(), alLeft, alRight,
                   anchors.testFlag(akRight));
        down.Add(control.Align(), control.Top(), control.Height(), alTop, alBottom,
                 anchors.testFlag(akBottom));
    }
    const bool hasWidth = across.Size() > inner.Left;
    const bool hasHeight = down.Size() > inner.Top;
    if (hasWidth)
        width += across.Size() - inner.Right;
    if (hasHeight)
        height += down.Size() - inner.Bottom;
    return hasWidth || hasHeight;
}
