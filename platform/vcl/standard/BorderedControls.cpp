#include "BorderedControls.h"

#include "Edges.h"
#include "Metrics.h"
#include "WindowScrollBars.h"

void TBorderedControl::Create(TComponent* owner) {
    TInputControl::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption));
    SetParentColor(false);
    SetTabStop(true);
}

void TBorderedControl::SetBorderStyle(BorderedControls::TBorderStyle style) {
    if (style == BorderStyle_)
        return;
    BorderStyle_ = style;
    if (HandleAllocated())
        SetWindowPos(Handle(), NoWindow, {},
                     SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

void TBorderedControl::WndProc(TMessage& message) {
    if (message.Msg == WM_NCLBUTTONDOWN)
        DefaultWindowProc(Handle(), message); // a press on a scroll bar
    else
        TInputControl::WndProc(message);
}

void TBorderedControl::WMNCCalcSize(TMessage& message) {
    TInsets& insets = *message.Insets; // the scroll bars' so far
    const int border = BorderWidth();
    insets = {insets.Left + border, insets.Top + border, insets.Right + border, insets.Bottom + border};
}

void TBorderedControl::WMNCPaint(TMessage& message) {
    if (BorderWidth() > 0) {
        TCanvas canvas(*message.Context);
        TRect edge = TRect::Bounds(0, 0, Width(), Height());
        DrawEdge(canvas, edge, EDGE_SUNKEN, BF_RECT);
    }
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
    return handled || guard.Fired() || ScrollRows(-delta / 120 * Metrics().WheelScrollLines);
}
