#include "cxFilterCriteria.h"
