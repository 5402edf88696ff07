#include "cxDataFilter.h"
