#pragma once

#include "cxContainerStyle.h"
#include "cxLookAndFeelPainters.h"

namespace cxCheckPainting {
Q_NAMESPACE

enum TcxCheckBoxState { cbsUnchecked, cbsChecked, cbsGrayed };
Q_ENUM_NS(TcxCheckBoxState)

// How a grayed mark looks.
enum TcxCheckBoxNullValueShowingStyle { nssUnchecked, nssInactive, nssGrayedChecked };
Q_ENUM_NS(TcxCheckBoxNullValueShowingStyle)
} // namespace cxCheckPainting
using namespace cxCheckPainting;

// The mark of a check box, as it looks at the moment.
struct TcxCheckImage {
    TcxCheckBoxState State = cbsUnchecked;
    TcxCheckBoxNullValueShowingStyle NullStyle = nssGrayedChecked;
    TcxButtonState ButtonState = cxbsNormal;
    bool Themed = false;

    const TBitmap* Glyph = nullptr; // a strip of marks in place of the usual ones
    int GlyphCount = 6;

    TcxContainerBorderStyle BorderStyle = cbs3D;
    TColor BorderColor = clBtnShadow;
    TColor BackgroundColor = clBtnFace; // clNone: it has been painted
    bool Active = false;                // with the focus, or being designed: an ultra-flat frame is lit up

    bool operator==(const TcxCheckImage&) const = default;
};

TSize CheckBoxImageSize(TcxCanvas& canvas, const TcxCheckImage& image);
void DrawCheckBox(TcxCanvas& canvas, const TRect& rect, const TcxCheckImage& image);
