#include "DitherUnit.h"
