#pragma once

#include "ImageLists.h"

// The pictures beside the commands of a picture's menu: cut, copy, paste, delete, load and save.
TCustomImageList& CommandGlyphs();
