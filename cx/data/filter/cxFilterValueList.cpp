#include "cxFilterValueList.h"
