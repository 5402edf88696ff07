#include "cxValuePools.h"
