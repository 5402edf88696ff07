#include "cxPageControls.h"
