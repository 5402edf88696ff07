#include "Guards.h"
#include "Numbers.h"
#include "WinControls.h"

// Where controls are and how large they may be.

TSizeConstraints* TControl::Constraints() const {
    if (!Constraints_)
        Constraints_ = NewOwned<TSizeConstraints>();
    return Constraints_.get();
}

// False: the control has been freed by its handler.
bool TControl::ApplyLimits(int& width, int& height) {
    if (!IsLoading() && (width != Width_ || height != Height_)) {
        int newWidth = width;
        int newHeight = height;
        const DestroyGuard guard(this);
        const bool accepted = CanResize(newWidth, newHeight);
        if (guard.Fired())
            return false;
        width = accepted ? newWidth : Width_;
        height = accepted ? newHeight : Height_;
    }
    const auto limit = [](int size, int least, int most) {
        return std::max({most > 0 ? std::min(size, most) : size, least, 0});
    };
    const TSizeConstraints* limits = Constraints_.get();
    width = limits ? limit(width, limits->MinWidth, limits->MaxWidth) : std::max(width, 0);
    height = limits ? limit(height, limits->MinHeight, limits->MaxHeight) : std::max(height, 0);
    return true;
}

void TControl::SetBounds(int left, int top, int width, int height) {
    if (!ApplyLimits(width, height))
        return;
    const TRect bounds = TRect::Bounds(left, top, width, height);
    if (bounds == BoundsRect())
        return;
    Invalidate();
    StoreBounds(bounds);
}

void TControl::StoreBounds(const TRect& bounds) {
    const bool sized = bounds.Size() != BoundsRect().Size();
    const bool byLayout = Parent_ && Parent_->Placing_ == this;
    if (IsLoading() && !byLayout) {
        WidthRead_ |= bounds.Width() != Width_;
        HeightRead_ |= bounds.Height() != Height_;
    }
    Left_ = bounds.Left;
    Top_ = bounds.Top;
    Width_ = bounds.Width();
    Height_ = bounds.Height();
    if (!byLayout)
        RememberAnchors();
    const DestroyGuard guard(this);
    Invalidate();
    if (sized)
        SizeChanged();
    if (!guard.Fired())
        RequestAlign();
}

void TControl::SizeChanged() {
    if (!IsLoading())
        Resize();
}

bool TControl::CanResize(int& width, int& height) {
    bool accepted = true;
    OnCanResize(this, width, height, accepted);
    return accepted;
}

void TControl::Resize() {
    OnResize(this);
}

void TControl::SetClientWidth(int width) {
    SetWidth(Width_ - ClientWidth() + std::min(width, TRect::Farthest));
}

void TControl::SetClientHeight(int height) {
    SetHeight(Height_ - ClientHeight() + std::min(height, TRect::Farthest));
}

TPoint TControl::ClientOrigin() const {
    const TPoint parent = Parent_ ? Parent_->ClientOrigin() : TPoint();
    return parent + TPoint{Left_, Top_};
}

TPoint TControl::ClientToScreen(TPoint point) const {
    return point + ClientOrigin();
}

TPoint TControl::ScreenToClient(TPoint point) const {
    return point - ClientOrigin();
}

// Size by content

void TControl::SetAutoSize(bool autoSize) {
    if (autoSize == AutoSize_)
        return;
    AutoSize_ = autoSize;
    AdjustSize();
}

bool TControl::CanAutoSize(int&, int&) {
    return true;
}

void TControl::AdjustSize() {
    if (!AutoSize_ || IsLoading() || IsDestroying())
        return;
    int width = Width_;
    int height = Height_;
    if (!CanAutoSize(width, height))
        return;
    // A width or height that Align leaves to the parent doesn't depend on the content.
    const bool widthGiven = Align_ == alTop || Align_ == alBottom || Align_ == alClient;
    const bool heightGiven = Align_ == alLeft || Align_ == alRight || Align_ == alClient;
    int left = Left_;
    if (BeginsAtRight() && Align_ == alNone && WidthRead_) { // where a form's text has placed it, not code
        if (!ApplyLimits(width, height))
            return;
        left = Left_ + Width_ - width;
    }
    SetBounds(left, Top_, widthGiven ? Width_ : width, heightGiven ? Height_ : height);
}

// Layout by the parent

void TControl::RequestAlign() {
    if (Parent_)
        Parent_->AlignControl(this);
}

void TControl::SetAlign(TAlign align) {
    if (align == Align_)
        return;
    Align_ = align;
    RememberAnchors();
    const bool lives = WhileAlive(this, [this] { AdjustSize(); }); // the old side may have given the size
    if (lives && Parent_)
        Parent_->Realign();
}

void TControl::SetAnchors(TAnchors anchors) {
    Anchors_ = anchors;
    RememberAnchors();
}

void TControl::RememberAnchors() {
    AnchorBounds_ = BoundsRect();
    AnchorParentSize_ = Parent_ ? Parent_->ClientRect().Size() : TSize();
}

namespace {

struct TSpan {
    int Start;
    int Size;
};

// A side keeps its distance to the parent's side that it is anchored to. Without anchors, the centre stays at
// the same fraction of the parent's size.
TSpan AnchoredSpan(TSpan span, bool toStart, bool toEnd, int oldParent, int newParent) {
    const int growth = newParent - oldParent;
    if (toStart && toEnd)
        return {span.Start, std::max(span.Size + growth, 0)};
    if (toEnd)
        return {span.Start + growth, span.Size};
    if (toStart || oldParent == 0)
        return span;
    return {span.Start + MulDiv(2 * span.Start + span.Size, growth, 2 * oldParent), span.Size};
}

bool IsSizedByLayout(const TControl& control) {
    const TAnchors anchors = control.Anchors();
    const bool isStretched = anchors.testFlags(akLeft | akRight) || anchors.testFlags(akTop | akBottom);
    return control.Parent() && (control.Align() != alNone || isStretched);
}

} // namespace

// The layout may have given the parent another size than the one for which this control was placed.
void TControl::FollowDesignedParent() {
    const TSize designed = AnchorParentSize_;
    RememberAnchors();
    if (!Parent_ || !IsSizedByLayout(*Parent_) || Align_ != alNone)
        return;
    if (Parent_->WidthRead_)
        AnchorParentSize_.Width = designed.Width;
    if (Parent_->HeightRead_)
        AnchorParentSize_.Height = designed.Height;
    Parent_->Place(this, AnchoredBounds(Parent_->ClientRect().Size()));
}

TRect TControl::AnchoredBounds(TSize parent) const {
    const TRect& old = AnchorBounds_;
    const TSpan across = AnchoredSpan({old.Left, old.Width()}, Anchors_.testFlag(akLeft),
                                      Anchors_.testFlag(akRight), AnchorParentSize_.Width, parent.Width);
    const TSpan down = AnchoredSpan({old.Top, old.Height()}, Anchors_.testFlag(akTop),
                                    Anchors_.testFlag(akBottom), AnchorParentSize_.Height, parent.Height);
    return TRect::Bounds(across.Start, down.Start, across.Size, down.Size);
}
