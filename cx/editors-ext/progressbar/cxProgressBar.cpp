#include "cxProgressBar.h"

ClassOf<TcxCustomEdit> TcxCustomProgressBarProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxProgressBar>();
}

void TcxCustomProgressBar::Create(TComponent* owner) {
    TcxCustomEdit::Create(owner);
    SetControlStyle(ControlStyle() &
                    ~TControlStyle(csAcceptsControls | csCaptureMouse | csClickEvents | csDoubleClicks));
    SetParentColor(!IsInplace());
    SetBounds(Left(), Top(), 121, 21);
}

// A form may name the position before the range.
void TcxCustomProgressBar::SetPosition(double position) {
    const double shown = IsLoading() ? position : CurrentBarProperties()->Range().Clamp(position);
    if (VarIsNull(EditValue()) || shown != Position())
        SetEditValue(shown);
}

// The position stays in the range when that changes.
void TcxCustomProgressBar::HandlePropertiesChange() {
    const DestroyGuard guard(this);
    const TVariant shown = CurrentBarProperties()->MakeDisplayValue(EditValue(), /*isEditing*/ false);
    if (!IsInplace() && !IsLoading() && shown.ToDouble() != Position())
        SetEditValue(Position());
    if (!guard.Fired())
        TcxCustomEdit::HandlePropertiesChange();
}

void TcxCustomProgressBar::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomEdit::PrepareViewData(data);
    static_cast<TcxCustomProgressBarViewData&>(data).Position = Position();
}

void TcxCustomProgressBar::Paint() {
    const DestroyGuard guard(this);
    if (!IsInplace() && CurrentBarProperties()->Transparent())
        Parent()->PaintParentBackground(*this, Canvas());
    if (!guard.Fired())
        TcxCustomEdit::Paint();
}
