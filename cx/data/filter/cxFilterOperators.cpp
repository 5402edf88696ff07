#include "cxFilterOperators.h"
