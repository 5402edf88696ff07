#include "cxValueTypes.h"
