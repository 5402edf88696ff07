#include "ViewerFonts.h"
