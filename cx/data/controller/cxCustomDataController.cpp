#include "cxCustomDataController.h"
