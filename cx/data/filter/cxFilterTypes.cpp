#include "cxFilterTypes.h"
