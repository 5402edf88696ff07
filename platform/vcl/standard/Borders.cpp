#include "Borders.h"

#include "Edges.h"

int BorderWidth(const TWinControl& control, Borders::TBorderStyle style) {
    if (style == Borders::bsNone)
        return 0;
    return control.Ctl3D() ? 2 : 1;
}

void PaintBorder(const TWinControl& control, Borders::TBorderStyle style, TDeviceContext& context) {
    if (style == Borders::bsNone)
        return;
    TCanvas canvas(context);
    TRect edge = TRect::Bounds(0, 0, control.Width(), control.Height());
    if (control.Ctl3D()) {
        DrawEdge(canvas, edge, EDGE_SUNKEN, BF_RECT);
    } else {
        canvas.Brush.SetColor(clWindowFrame);
        canvas.FrameRect(edge);
    }
}

void BorderChanged(TWinControl& control) {
    if (control.HandleAllocated())
        SetWindowPos(control.Handle(), NoWindow, {},
                     SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    else
        control.Realign();
}

void PaintMargin(const TWinControl& control, TDeviceContext& context) {
    TCanvas canvas(context);
    canvas.Brush.SetColor(control.Color());
    canvas.FillRect({0, 0, control.Width(), control.Height()});
}
