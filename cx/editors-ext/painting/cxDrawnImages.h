#pragma once

#include "ImageLists.h"

#include <span>

// Small pictures in few colours, drawn as rows of letters:
//   # black, s shadow, l light grey, w white, r red, g green, b blue, c sky, y yellow, n brown; . is clear.
class TcxDrawnImageList : public TCustomImageList {
public:
    using TCustomImageList::TCustomImageList;

    // `faded`: in grey, for empty values.
    void AddDrawing(std::span<const char* const> rows, bool faded = false);
};
