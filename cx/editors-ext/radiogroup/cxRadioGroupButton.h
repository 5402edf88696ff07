#pragma once

#include "cxRadioButton.h"
#include "cxRadioGroup.h"

// One of the buttons of a radio group. It shows what the group has chosen, and leaves the choice to it.
class TcxCustomRadioGroupButton : public TcxRadioButton {
    Q_OBJECT

public:
    void Create(TComponent* group) override;

protected:
    TcxPainter ActivePainter() const override;
    bool IsInplaceButton() const override { return Group_->IsInplace(); }
    bool EngravesCaption() const override { return false; }

    void DoEnter() override {} // in a group, the focus alone chooses nothing
    void Push() override { Group_->Choose(Group_->IndexOfButton(this)); }
    void BeginAutoDrag() override { Group_->BeginDrag(/*immediate*/ false); }
    void WndProc(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;

private:
    TcxCustomRadioGroup* Group_ = nullptr;
};
