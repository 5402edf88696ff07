#include "cxLookupList.h"
