#pragma once

#include "cxInnerListBox.h"

// A list that drops down to have one item chosen, with Enter or by a click. The selection follows the mouse.
class TcxChoiceListBox : public TcxCustomInnerListBox {
    Q_OBJECT

public:
    int WidestItem();

    bool ReleaseOutsideCancels = false; // else the choice goes on

    TEvent<int> OnChoose; // -1: none

protected:
    void KeyDown(int& key, TShiftState shift) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
};
