#include "ImageMaps.h"
