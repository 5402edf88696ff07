#pragma once

#include "ImageLists.h"

// Icons for kinds of data. There are two for each: of an empty value, and of one with data.
const TCustomImageList& BlobGlyphs();
