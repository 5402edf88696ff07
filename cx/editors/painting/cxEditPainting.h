#pragma once

#include "cxGraphics.h"

class TCustomImageList;

// What several kinds of editors need when they paint.

inline constexpr TColor HotLightColor = clHotLight; // of links

// On a background of the image's size at the corner of the rectangle.
void DrawImageListItem(TcxCanvas& canvas, const TRect& rect, const TCustomImageList& images, int index,
                       bool enabled, TColor backColor);
