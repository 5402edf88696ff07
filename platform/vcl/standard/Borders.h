#pragma once

#include "WinControls.h"

namespace Borders {
Q_NAMESPACE

enum TBorderStyle { bsNone, bsSingle };
Q_ENUM_NS(TBorderStyle)
} // namespace Borders

// The edge that a control may have outside of its client area: sunken, or a single line without Ctl3D.
int BorderWidth(const TWinControl& control, Borders::TBorderStyle style);
void PaintBorder(const TWinControl& control, Borders::TBorderStyle style, TDeviceContext& context);
void BorderChanged(TWinControl& control);

// A border that is just room around the client area, in the control's colour.
void PaintMargin(const TWinControl& control, TDeviceContext& context);
