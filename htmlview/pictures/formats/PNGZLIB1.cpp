#include "PNGZLIB1.h"
