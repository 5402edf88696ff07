#pragma once

#include "cxLookAndFeelPainters.h"

// A radio button as it looks at the moment, as a control or as a part of a cell.
struct TcxRadioImage {
    TcxPainter Painter = nullptr;
    TRect Bounds;
    TcxButtonState State = cxbsNormal;
    bool Checked = false;
    bool Focused = false;
    bool Emphasized = false; // as while it is designed

    QString Caption;                       // in the font of the canvas
    TAlignment Alignment = taRightJustify; // of the caption; left: the glyph stands at the right
    TTextDirection Direction;
    bool WordWrap = false;
    bool Engraved = false; // as disabled captions are
    bool IsInplace = false;
    TColor BackgroundColor = clBtnFace; // clNone: it has been painted
};

TRect RadioGlyphRect(const TcxRadioImage& image);
void DrawRadioButton(TcxCanvas& canvas, const TcxRadioImage& image);
