#include "TextLayout.h"
