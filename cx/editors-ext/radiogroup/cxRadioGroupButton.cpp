#include "cxRadioGroupButton.h"

void TcxCustomRadioGroupButton::Create(TComponent* group) {
    Group_ = static_cast<TcxCustomRadioGroup*>(group);
    ClicksDisabled = true; // the group tells of the choice
    TcxRadioButton::Create(group);
}

TcxPainter TcxCustomRadioGroupButton::ActivePainter() const {
    return static_cast<TcxButtonGroupViewInfo&>(Group_->EditViewInfo()).ItemPainter;
}

void TcxCustomRadioGroupButton::WndProc(TMessage& message) {
    if (Group_->LeavesInnerMessage(this, message))
        TcxRadioButton::WndProc(message);
}

// The arrows move the focus within the group.
void TcxCustomRadioGroupButton::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS | Group_->Perform(WM_GETDLGCODE);
}

void TcxCustomRadioGroupButton::WMSetFocus(TMessage& message) {
    WhileAlive(
        this, [&] { TcxRadioButton::WMSetFocus(message); },
        [&] { Group_->ButtonFocusSwitched(message.Other); });
}

void TcxCustomRadioGroupButton::WMKillFocus(TMessage& message) {
    WhileAlive(
        this, [&] { TcxRadioButton::WMKillFocus(message); },
        [&] { Group_->ButtonFocusSwitched(message.Other); });
}
