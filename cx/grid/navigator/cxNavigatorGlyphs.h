#pragma once

#include "ImageLists.h"

// The pictures of a navigator's buttons, in their order.
const TCustomImageList& NavigatorGlyphs();
