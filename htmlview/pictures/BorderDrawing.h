#pragma once

#include "Canvas.h"
#include "StyleValues.h"

#include <array>

class TSectionList;

// The looks of the four sides, indexed by TSide.
struct TBorderLook {
    std::array<TBorderLine, 4> Lines{};
    std::array<TColor, 4> Colors{};
};
TBorderLook BorderLookOf(const TBoxPixels& box);

// Between the two rectangles. The background shows in the gaps of dashed, dotted and double sides.
void DrawBorder(TCanvas& canvas, const TRect& outer, const TRect& inner, TColor background,
                const TBorderLook& look);

// On the outermost pixels of the rectangle, in the system's colours or those given.
void DrawBevel(const TSectionList& document, TCanvas& canvas, const TRect& rect, int width, bool raised);
void DrawBevelWithColors(TCanvas& canvas, const TRect& rect, int width, bool raised, TColor light,
                         TColor dark);

TColor DarkerColor(TColor color);

// A short text in lines within the rectangle. No word is broken.
void DrawWrappedText(TCanvas& canvas, const TRect& rect, const QString& text);

// The sunken box of a form's control.
void DrawControlFrame(TCanvas& canvas, const TRect& rect, bool gray, bool raised);
