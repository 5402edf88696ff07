#include "InputControls.h"

void TInputControl::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    if (button == mbLeft && TakesFocusWhenPushed() && !Focused() && CanFocus())
        TakeFocusToAct(TFocusReason::Mouse);
    if (!guard.Fired())
        TCustomControl::MouseDown(button, shift, x, y);
}
