#include "Guards.h"
#include "cxControlScrollBar.h"
#include "cxControls.h"

#include <QScopeGuard>

// How the control's own scroll bars come and go. What they are to be is worked out first, since a bar that
// shows leaves less room, which may call for the other one.

TcxControlScrollBar* TcxControl::MakeScrollBar(TScrollBarKind kind) {
    auto* bar = New<TcxControlScrollBar>(this);
    bar->SetKind(kind);
    bar->OnScroll = [this, kind](QObject*, TScrollCode code, int& position) {
        ScrollContent(kind, code, position);
    };
    return bar;
}

void TcxControl::CreateOwnScrollBars() {
    if (!UsesOwnScrollBars())
        return;
    HScrollBar_ = MakeScrollBar(sbHorizontal);
    VScrollBar_ = MakeScrollBar(sbVertical);
    SizeGrip_ = New<TcxSizeGrip>(this);
    SizeGrip_->SetColor(clBtnFace);
    SizeGrip_->SetParent(this);
    CheckScrollBarMetrics();
}

bool TcxControl::OwnsInnerControl(const TControl* control) const {
    return control && (control == HScrollBar_ || control == VScrollBar_ || control == SizeGrip_);
}

void TcxControl::SetScrollBarMode(TScrollStyle mode) {
    if (std::exchange(ScrollBarMode_, mode) != mode)
        GeometryChanged();
}

void TcxControl::CheckScrollBarMetrics() {
    const TSize size = GetSystemScrollBarSize();
    if (!HScrollBar_ || (HScrollBar_->Height() == size.Height && VScrollBar_->Width() == size.Width))
        return;
    HScrollBar_->SetHeight(size.Height);
    VScrollBar_->SetWidth(size.Width);
    GeometryChanged();
}

void TcxControl::WMSettingChange(TMessage& message) {
    WhileAlive(
        this, [&] { TCustomControl::WMSettingChange(message); }, [&] { CheckScrollBarMetrics(); });
}

void TcxControl::StepScroll(TcxScrollDirection direction) {
    if (direction == TcxScrollDirection::None || !HScrollBar_)
        return;
    const bool vertical = direction == TcxScrollDirection::Up || direction == TcxScrollDirection::Down;
    const bool forward = direction == TcxScrollDirection::Right || direction == TcxScrollDirection::Down;
    int position = (vertical ? VScrollBar_ : HScrollBar_)->Position();
    ScrollContent(vertical ? sbVertical : sbHorizontal, forward ? scLineDown : scLineUp, position);
}

// Places

bool TcxControl::IsHScrollBarShown() const {
    return HScrollBar_ &&
           (ComputingScrollBars_ ? HScrollBar_->PendingValues.Visible : HScrollBar_->Visible());
}

bool TcxControl::IsVScrollBarShown() const {
    return VScrollBar_ &&
           (ComputingScrollBars_ ? VScrollBar_->PendingValues.Visible : VScrollBar_->Visible());
}

TRect TcxControl::GetInnerArea() const {
    const int frame = FrameThickness();
    TRect inner = GetAreaRect().Inflated(-frame, -frame);
    if (IsHScrollBarShown())
        inner.Bottom -= HScrollBar_->Height();
    if (IsVScrollBarShown())
        inner.Right -= VScrollBar_->Width();
    return inner;
}

TRect TcxControl::HScrollBarRect() const {
    const TRect inner = GetInnerArea();
    return {inner.Left, inner.Bottom, inner.Right, inner.Bottom + HScrollBar_->Height()};
}

TRect TcxControl::VScrollBarRect() const {
    const TRect inner = GetInnerArea();
    return {inner.Right, inner.Top, inner.Right + VScrollBar_->Width(), inner.Bottom};
}

TRect TcxControl::SizeGripRect() const {
    return TRect::Bounds(VScrollBar_->Left(), HScrollBar_->Top(), VScrollBar_->Width(),
                         HScrollBar_->Height());
}

void TcxControl::PlaceScrollBars() {
    if (HScrollBar_->Visible())
        HScrollBar_->SetBoundsRect(HScrollBarRect());
    if (VScrollBar_->Visible())
        VScrollBar_->SetBoundsRect(VScrollBarRect());
    if (SizeGrip_->Visible())
        SizeGrip_->SetBoundsRect(SizeGripRect());
}

// What they are to be

void TcxControl::LoadScrollBarRange(TScrollBarKind kind, const TBarRange& range) {
    const TScrollStyle only = kind == sbHorizontal ? ssHorizontal : ssVertical;
    const bool allowShow = range.AllowShow && (ScrollBarMode_ == ssBoth || ScrollBarMode_ == only);
    const bool usable = range.Max >= range.Min && range.Position >= range.Min &&
                        range.Page < qint64(range.Max) - range.Min + 1;
    TcxBarSettings& values = (kind == sbHorizontal ? HScrollBar_ : VScrollBar_)->PendingValues;
    values.AllowHide = range.AllowHide;
    values.Enabled = usable;
    values.Visible = allowShow && (usable || !range.AllowHide);
    if (!allowShow || !usable)
        return;
    values.Min = range.Min;
    values.Max = range.Max;
    values.Position = range.Position;
    values.PageSize = range.Page;
    values.SmallChange = range.Step;
    values.LargeChange = range.Page;
}

void TcxControl::ComputeScrollBars() {
    TcxBarSettings& across = HScrollBar_->PendingValues;
    TcxBarSettings& down = VScrollBar_->PendingValues;
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> computing(this, ComputingScrollBars_, true);
    across.Visible = false;
    down.Visible = false;
    for (std::set<std::pair<bool, bool>> tried;;) {
        const auto shown = std::pair(across.Visible, down.Visible);
        tried.insert(shown);
        FillScrollBarData();
        if (guard.Fired() || shown == std::pair(across.Visible, down.Visible))
            break;
        // A state that was tried before means a loop: a bar is needed only while it is hidden.
        if (!tried.contains({across.Visible, down.Visible}))
            continue;
        for (const auto& [values, wasShown] : {std::pair(&across, shown.first), {&down, shown.second}})
            if (wasShown && !values->Visible) {
                values->Visible = true;
                values->Enabled = false;
            }
        break;
    }
    if (!guard.Fired())
        HideBarsThatNeedEachOther();
}

// Each bar may be there only because the other one takes room.
void TcxControl::HideBarsThatNeedEachOther() {
    const auto fitsWithout = [this](TcxControlScrollBar* bar, int otherBar) {
        const TcxBarSettings& values = bar->PendingValues;
        return values.Visible && values.Enabled && values.AllowHide && ScrollsByPixels(bar->Kind()) &&
               values.PageSize + otherBar >= values.Range();
    };
    if (!fitsWithout(HScrollBar_, VScrollBar_->Width()) || !fitsWithout(VScrollBar_, HScrollBar_->Height()))
        return;
    HScrollBar_->PendingValues.Visible = false;
    VScrollBar_->PendingValues.Visible = false;
}

void TcxControl::ShowComputedScrollBars() {
    const DestroyGuard guard(this);
    for (const auto& [bar, wasVisible] :
         {std::pair(HScrollBar_, SavedHVisible_), {VScrollBar_, SavedVVisible_}}) {
        if (guard.Fired())
            return;
        if (!ScrollBarsSettled_) {
            bar->ApplyPendingData();
        } else if (bar->Visible() != wasVisible) {
            bar->SetEnabled(false);
            bar->SetVisible(true);
        }
    }
}

// A bar that comes or goes changes the geometry, which calls this again.
void TcxControl::RefreshScrollBars() {
    if (!HScrollBar_ || IsDestroying())
        return;
    const DestroyGuard guard(this);
    const bool nested = std::exchange(RefreshingScrollBars_, true);
    const auto leave = qScopeGuard([&] {
        if (guard.Fired())
            return;
        RefreshingScrollBars_ = nested;
        if (!nested)
            ScrollBarsSettled_ = false;
    });
    const bool hVisible = HScrollBar_->Visible();
    const bool vVisible = VScrollBar_->Visible();
    if (!nested) {
        SavedHVisible_ = hVisible;
        SavedVVisible_ = vVisible;
    }
    if (!ScrollBarsSettled_) {
        if (!ComputingScrollBars_)
            ComputeScrollBars();
        if (guard.Fired())
            return;
        // A layout that follows from the new bars must not take them back: they would come and go for ever.
        ScrollBarsSettled_ = nested && HScrollBar_->PendingValues.Visible == SavedHVisible_ &&
                             VScrollBar_->PendingValues.Visible == SavedVVisible_;
        ShowComputedScrollBars();
        if (guard.Fired())
            return;
    }
    if (HScrollBar_->Visible() != hVisible || VScrollBar_->Visible() != vVisible) {
        GeometryChanged();
        return;
    }
    SizeGrip_->SetVisible(HScrollBar_->Visible() && VScrollBar_->Visible());
    PlaceScrollBars();
    for (TControl* part : {static_cast<TControl*>(HScrollBar_), static_cast<TControl*>(VScrollBar_),
                           static_cast<TControl*>(SizeGrip_)})
        part->BringToFront();
}
