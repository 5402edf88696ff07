#include "PngImage1.h"
