#include "cxControlScrollBar.h"

#include "cxControls.h"

TcxControlScrollBar::TcxControlScrollBar() {
    SetControlStyle(ControlStyle() | csNoDesignVisible);
    StartHidden();
}

void TcxControlScrollBar::Create(TcxControl* owner) {
    TcxScrollBar::Create(owner);
    SetColor(clBtnFace);
    LookAndFeel()->AttachMaster(owner->LookAndFeel());
    SetParent(owner);
}

void TcxControlScrollBar::ApplyPendingData() {
    const TcxBarSettings& values = PendingValues;
    const DestroyGuard guard(this);
    if (values.Visible) {
        SmallChange = values.SmallChange;
        LargeChange = values.LargeChange;
        SetRangeAndPosition(values.Min, values.Max, values.Position, values.PageSize);
    }
    if (!guard.Fired())
        SetEnabled(values.Enabled);
    if (!guard.Fired())
        SetVisible(values.Visible);
}

void TcxControlScrollBar::FocusOwnerOnClick() {
    if (const auto* control = qobject_cast<TcxControl*>(Parent())) {
        if (control->TakesFocusFromScrollBar())
            Parent()->SetFocus();
    } else if (Parent() && Parent()->CanFocus()) {
        Parent()->SetFocus();
    }
}

void TcxControlScrollBar::WMLButtonDown(TMessage& message) {
    WhileAlive(
        this, [&] { FocusOwnerOnClick(); }, [&] { TcxScrollBar::WMLButtonDown(message); });
}

TcxSizeGrip::TcxSizeGrip() {
    SetControlStyle(csOpaque | csNoDesignVisible);
    StartHidden();
}

void TcxSizeGrip::Paint() {
    Canvas().FillRect(ClientRect());
}
