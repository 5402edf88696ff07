#include "cxDataTypes.h"
