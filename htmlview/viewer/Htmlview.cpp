#include "Htmlview.h"
