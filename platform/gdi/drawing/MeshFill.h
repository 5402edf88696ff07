#pragma once

#include "Canvas.h"

// The fine mesh of clBtnFace and clBtnHighlight behind scroll thumbs and on buttons that stay down.
void FillWithMesh(TCanvas& canvas, const TRect& rect);
