#pragma once

#include "WinControls.h"

// A standard control that takes the focus when it is pressed.
class TInputControl : public TCustomControl {
    Q_OBJECT

protected:
    virtual bool TakesFocusWhenPushed() const { return true; }
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
};
