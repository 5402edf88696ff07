#include "BorderedControls.h"

#include "Metrics.h"
#include "WindowScrollBars.h"

void TBorderedControl::Create(TComponent* owner) {
    TInputControl::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption));
    SetParentColor(false);
    SetTabStop(true);
}

void TBorderedControl::SetBorderStyle(Borders::TBorderStyle style) {
    if (std::exchange(BorderStyle_, style) != style)
        BorderChanged(*this);
}

void TBorderedControl::CMCtl3DChanged(TMessage& message) {
    BorderChanged(*this);
    TInputControl::CMCtl3DChanged(message);
}

void TBorderedControl::WMNCCalcSize(TMessage& message) {
    TInsets& insets = *message.Insets; // the scroll bars' so far
    const int border = BorderWidth(*this, BorderStyle_);
    insets = {insets.Left + border, insets.Top + border, insets.Right + border, insets.Bottom + border};
}

void TBorderedControl::WMNCPaint(TMessage& message) {
    PaintBorder(*this, BorderStyle_, *message.Context);
    DefaultWindowProc(Handle(), message); // the scroll bars
}

void TBorderedControl::WMSetCursor(TMessage& message) {
    if (ClientRect().Contains(ScreenToClient(message.Point)))
        TInputControl::WMSetCursor(message);
}

int TBorderedControl::ScrollTarget(TScrollBarKind bar, const TMessage& message, int line) {
    const TScrollInfo info = GetScrollInfo(Handle(), bar);
    return ScrolledPosition(info.Range, info.Position, {line, info.Range.Page}, TScrollCode(message.Value),
                            message.Delta);
}

bool TBorderedControl::ScrollRows(int) {
    return false;
}

bool TBorderedControl::DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) {
    const DestroyGuard guard(this);
    const bool handled = TInputControl::DoMouseWheel(shift, delta, screenPoint);
    return handled || guard.Fired() || ScrollRows(-delta / WheelNotch * Metrics().WheelScrollLines);
}
