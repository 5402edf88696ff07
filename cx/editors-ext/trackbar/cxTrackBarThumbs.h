#pragma once

#include "cxGraphics.h"
#include "cxLookAndFeels.h"

enum class TcxThumbTip { Down, Right, Up, Left };

// A thumb that points to the ticks.
void DrawPointedThumb(TcxCanvas& canvas, const TRect& rect, TcxThumbTip tip, int thumbLength,
                      TcxLookAndFeelKind kind, TColor faceColor);
