#include "cxLabel.h"

#include "Captions.h"
#include "Desktop.h"

ClassOf<TcxCustomEdit> TcxCustomLabelProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxLabel>();
}

void TcxCustomLabel::Create(TComponent* owner) {
    TcxCustomEdit::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csAcceptsControls | csCaptureMouse));
    SetParentColor(!IsInplace());
    SetBounds(Left(), Top(), 121, 21);
}

void TcxCustomLabel::SetFocusControl(TWinControl* control) {
    if (control == this)
        return;
    RequestFreeNotice(this, control);
    FocusControl_ = control;
}

void TcxCustomLabel::Notification(TComponent* component, TOperation operation) {
    TcxCustomEdit::Notification(component, operation);
    if (operation == TOperation::Remove && component == FocusControl_)
        FocusControl_ = nullptr;
}

void TcxCustomLabel::CMDialogChar(TMessage& message) {
    if (!FocusControl_ || !Enabled() || !Showing() || !IsAccelerator(message.Char, Caption()))
        return TcxCustomEdit::CMDialogChar(message);
    message.Result = 1;
    if (FocusControl_->CanFocus())
        FocusControl_->TakeFocus(TFocusReason::Key);
    else
        Desktop().Beep();
}

// Caption and value are one.

void TcxCustomLabel::SyncDisplayWithEditValue() {
    WhileAlive(
        this, [&] { SetText(VarToStr(EditValue())); }, [&] { ShowText(); });
}

void TcxCustomLabel::AfterTextChange() {
    if (Text() != VarToStr(EditValue()))
        SetEditValue(Text());
}

// What a handler makes of the new caption is taken, and told no further: it may always add to it.
void TcxCustomLabel::DoSetEditValue(const TVariant& value) {
    const auto take = [&] { TcxCustomEdit::DoSetEditValue(value); };
    if (TakingValue_)
        return WithoutEvents(take);
    const TcxHeldValue<bool> taking(this, TakingValue_, true);
    take();
}

void TcxCustomLabel::ShowText() {
    WhileAlive(
        this, [&] { AdjustSize(); }, [&] { RefreshState(); }, [&] { Invalidate(); });
}

// Size and look

void TcxCustomLabel::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomEdit::PrepareViewData(data);
    static_cast<TcxCustomLabelViewData&>(data).Caption = Text();
}

void TcxCustomLabel::HandlePropertiesChange() {
    WhileAlive(
        this, [&] { TcxCustomEdit::HandlePropertiesChange(); }, [&] { Invalidate(); });
}

TcxEditLimits TcxCustomLabel::MeasureConstraints() const {
    return {0, CurrentLabelProperties()->Settings().Wraps() ? Width() : -1};
}

bool TcxCustomLabel::CanAutoSize(int& width, int& height) {
    if (IsCreating())
        return false;
    const TSize size = NewEditViewData()->MeasureEdit(DrawingCanvas(), EditValue(), MeasureConstraints());
    if (!CurrentLabelProperties()->Settings().Wraps())
        width = size.Width;
    height = size.Height;
    return true;
}

// Where Align gives the height, it is kept.
bool TcxCustomLabel::CanResize(int& width, int& height) {
    const int givenWidth = width, givenHeight = height;
    const DestroyGuard guard(this);
    const bool accepted = TcxCustomEdit::CanResize(width, height);
    if (guard.Fired())
        return false;
    width = givenWidth;
    if (Align() == alLeft || Align() == alRight || Align() == alClient)
        height = givenHeight;
    return accepted;
}

void TcxCustomLabel::Resize() {
    const DestroyGuard guard(this);
    TcxCustomEdit::Resize();
    if (!guard.Fired() && CurrentLabelProperties()->Settings().Wraps())
        AdjustSize();
}

void TcxCustomLabel::Paint() {
    const DestroyGuard guard(this);
    if (IsTransparent())
        PaintWhatLiesBehind();
    if (!guard.Fired())
        TcxCustomEdit::Paint();
}

// Paints the parent, and the windows that lie between it and this one.
void TcxCustomLabel::PaintWhatLiesBehind() {
    const DestroyGuard guard(this);
    TWinControl* parent = Parent();
    parent->PaintParentBackground(*this, Canvas());
    if (guard.Fired())
        return;
    for (int i = 0; !guard.Fired() && i < parent->ControlCount() && parent->Controls(i) != this; ++i) {
        auto* sibling = qobject_cast<TWinControl*>(parent->Controls(i));
        if (sibling && sibling->Visible() && !sibling->BoundsRect().Intersected(BoundsRect()).Empty())
            PaintThrough(sibling);
    }
}

void TcxCustomLabel::PaintThrough(const QPointer<TWinControl>& sibling) {
    const DestroyGuard guard(this);
    TDeviceContext& context = Canvas().Context();
    const auto placed = [this](TPoint corner, TSize size) {
        const TPoint place = corner - ClientOrigin();
        return TRect::Bounds(place.X, place.Y, size.Width, size.Height);
    };
    const TRect whole =
        placed(Parent()->ClientToScreen(sibling->BoundsRect().TopLeft()), sibling->BoundsRect().Size());
    const TRect client = placed(sibling->ClientOrigin(), sibling->ClientRect().Size());
    const std::pair<int, TRect> parts[] = {{WM_NCPAINT, whole}, {WM_ERASEBKGND, client}, {WM_PAINT, client}};
    for (const auto& [message, area] : parts) {
        if (guard.Fired() || !sibling)
            return;
        const TcxClipScope clip(DrawingCanvas());
        context.IntersectClipRect(area);
        context.SetWindowOrigin(context.WindowOrigin() - area.TopLeft());
        sibling->Perform({.Msg = message, .Context = &context});
    }
}

void TcxCustomLabel::WMWindowPosChanged(TMessage& message) {
    const DestroyGuard guard(this);
    TcxCustomEdit::WMWindowPosChanged(message);
    if (!guard.Fired() && !IsContainerDestroying() && IsTransparent())
        Invalidate();
}

// Without the capture a press isn't remembered; the release alone is a click.
void TcxCustomLabel::WMLButtonUp(TMessage& message) {
    SetControlState(csClicked, true);
    TcxCustomEdit::WMLButtonUp(message);
}
