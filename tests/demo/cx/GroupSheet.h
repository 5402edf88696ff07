#pragma once

#include "WinControls.h"

// Shows buttons, group boxes, radio buttons and radio groups in every look and state.
class TGroupSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TGroupSheet() = default;
    void Create(TComponent* owner) override;

private:
    void AddButtons(int look, int left);
    void AddRadioButtons(int look, int left);
    void AddRadioGroups(int look, int left);
    void AddGroupBoxes();

    Owned<class TPopupMenu> Menu_;
};
