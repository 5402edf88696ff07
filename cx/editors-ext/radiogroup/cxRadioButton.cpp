#include "cxRadioButton.h"

void TcxRadioButton::Create(TComponent* owner) {
    TcxDrawnButton::Create(owner);
    SetControlStyle(ControlStyle() | csDoubleClicks);
    SetParentBackground(true);
}

void TcxRadioButton::DoEnter() {
    WhileAlive(
        this, [&] { TcxDrawnButton::DoEnter(); }, [&] { SetChecked(true); });
}

void TcxRadioButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxDrawnButton::MouseDown(button, shift, x, y);
    if (!guard.Fired() && shift.testFlag(ssDouble) && button == mbLeft)
        DblClick();
}

void TcxRadioButton::WMCaptureChanged(TMessage& message) {
    Invalidate();
    TcxDrawnButton::WMCaptureChanged(message);
}

// While it is pressed it stays lit, even if the mouse has left it.
TcxButtonState TcxRadioButton::StateToPaint(const TButtonState& state) const {
    return !state.Enabled                                            ? cxbsDisabled
           : IsDesigning()                                           ? cxbsNormal
           : state.Pressed                                           ? cxbsPressed
           : MouseInside() || ControlState().testFlag(csLButtonDown) ? cxbsHot
                                                                     : cxbsNormal;
}

void TcxRadioButton::PaintItem(TCanvas& canvas, const TButtonState& state) {
    TcxRadioImage image;
    image.Painter = ActivePainter();
    image.Bounds = ClientRect();
    image.State = StateToPaint(state);
    image.Checked = Checked();
    image.Focused = state.Focused;
    image.Emphasized = IsDesigning();
    image.Caption = Caption();
    image.Alignment = Alignment();
    image.Direction = TextDirection();
    image.WordWrap = WordWrap();
    image.Engraved = EngravesCaption();
    image.IsInplace = IsInplaceButton();
    image.BackgroundColor = Color();
    const bool themed = image.Painter == &TcxWinXPLookAndFeelPainter::Instance();
    if (themed && ParentBackground() && !image.IsInplace) {
        const DestroyGuard guard(this);
        Parent()->PaintParentBackground(*this, canvas);
        if (guard.Fired())
            return;
        image.BackgroundColor = clNone;
    }
    if (!state.Enabled)
        canvas.Font().SetColor(clGrayText);
    TcxCanvas target(canvas);
    DrawRadioButton(target, image);
}
