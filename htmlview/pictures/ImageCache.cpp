#include "ImageCache.h"
