#pragma once

#include "Canvas.h"

// The fine mesh of face and light behind scroll thumbs and on buttons that stay down.
void FillWithMesh(TCanvas& canvas, const TRect& rect);
