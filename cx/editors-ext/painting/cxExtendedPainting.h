#pragma once

#include "cxEditTypes.h"
#include "cxGraphics.h"

// What several extended editors draw alike.

// A frame of one pixel just inside the rectangle. The answer is what it leaves free.
TRect Draw3DFrame(TcxCanvas& canvas, const TRect& rect, TColor topLeft, TColor bottomRight);

// A sample of a colour inside a frame, with a ring of the background around it.
enum class TcxColorBoxContent { Background, Color, Hatched };
void DrawColorBox(TcxCanvas& canvas, const TRect& rect, TColor frameColor, TcxColorBoxContent content,
                  TColor backColor, TColor fillColor);

quint32 MakeVertFlag(TcxEditVertAlignment vert); // of TcxTextFlag

// Puts the font on the canvas, turned counter-clockwise by degrees. Only TrueType fonts turn; false for
// others.
bool SetRotatedFont(TcxCanvas& canvas, const TFont& font, int angle);
int NormalizedAngle(int angle); // 0 to 359
