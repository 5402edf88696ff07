#pragma once

#include "cxEditTypes.h"
#include "cxGraphics.h"

namespace cxLabelText {
Q_NAMESPACE

// Copies of the text that are drawn behind it. Fun: in colours from the background's to the shadow's.
// Extrude: all in the shadow's. Cool: a single one, at full distance.
enum TcxLabelEffect { cxleNormal, cxleFun, cxleExtrude, cxleCool };
Q_ENUM_NS(TcxLabelEffect)

enum TcxLabelStyle { cxlsNormal, cxlsRaised, cxlsLowered, cxlsOutLine };
Q_ENUM_NS(TcxLabelStyle)

enum TcxLabelOrientation { // where the copies lie
    cxoLeft,
    cxoRight,
    cxoTop,
    cxoBottom,
    cxoLeftTop,
    cxoLeftBottom,
    cxoRightTop,
    cxoRightBottom
};
Q_ENUM_NS(TcxLabelOrientation)
} // namespace cxLabelText
using namespace cxLabelText;

struct TcxLabelSettings {
    int Angle = 0; // degrees, counter-clockwise; only TrueType fonts turn
    TcxLabelEffect Effect = cxleNormal;
    TcxLabelOrientation Orientation = cxoRightBottom;
    int Depth = 0; // of the effect, in pixels
    TColor ShadowedColor = clGrayText;
    TcxLabelStyle Style = cxlsNormal;
    int PenWidth = 1; // of an outline
    bool WordWrap = false;
    bool ShowEndEllipsis = false;

    bool Wraps() const { return WordWrap && Angle == 0; } // a turned text is one line
    TSize EffectOffset() const;                           // room that the copies need
};

// A text with all that decides how it is drawn. The editor owns what it points to.
struct TcxLabelText {
    QString Text; // "&" marks the accelerator
    TcxLabelSettings Settings;
    TTextDirection Direction;
    TAlignment Horz = taLeftJustify;
    TcxEditVertAlignment Vert = taTopJustify;
    const TFont* Font = nullptr;
    TColor TextColor = clWindowText;
    TColor BackColor = clBtnFace;
    const TBitmap* Texture = nullptr; // fills the letters of a TrueType font
};

// The width counts when the text wraps; -1: any.
TSize MeasureLabelText(TcxCanvas& canvas, const TcxLabelText& label, int width = -1);
void DrawLabelText(TcxCanvas& canvas, const TRect& rect, const TcxLabelText& label);
