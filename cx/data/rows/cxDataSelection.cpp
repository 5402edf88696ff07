#include "cxDataSelection.h"
