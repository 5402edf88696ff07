#include "BorderDrawing.h"
