#include "cxRadioGroupButton.h"

void TcxCustomRadioGroupButton::Create(TComponent* group) {
    Group_ = static_cast<TcxCustomRadioGroup*>(group);
    ClicksDisabled = true; // the group tells of the choice
    TcxRadioButton::Create(group);
    SetTabStop(true);
}

void TcxCustomRadioGroupButton::SetChecked(bool checked) {
    TcxRadioButton::SetChecked(checked);
    SetTabStop(true); // whether it is checked or not
}

TcxPainter TcxCustomRadioGroupButton::ActivePainter() const {
    return static_cast<TcxButtonGroupViewInfo&>(Group_->EditViewInfo()).ItemPainter;
}

// The arrows move the focus within the group.
void TcxCustomRadioGroupButton::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS | Group_->Perform(WM_GETDLGCODE);
}

void TcxCustomRadioGroupButton::WMSetFocus(TMessage& message) {
    const DestroyGuard guard(this);
    TcxRadioButton::WMSetFocus(message);
    if (!guard.Fired())
        Group_->InnerFocusSwitched(message.Other);
}

void TcxCustomRadioGroupButton::WMKillFocus(TMessage& message) {
    const DestroyGuard guard(this);
    TcxRadioButton::WMKillFocus(message);
    if (!guard.Fired())
        Group_->InnerFocusSwitched(message.Other);
}
