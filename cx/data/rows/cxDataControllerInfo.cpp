#include "cxDataControllerInfo.h"
