#pragma once

#include "cxGraphics.h"

class TCustomImageList;

// What several kinds of editors need when they paint.

inline constexpr TColor HotLightColor = clHotLight; // of links

// Draws the image at the top left corner of `rect`, on a background of its own size.
void DrawImageListItem(TcxCanvas& canvas, const TRect& rect, const TCustomImageList& images, int index,
                       bool enabled, TColor backColor);
