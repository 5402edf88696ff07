#include "cxDataUtils.h"
