#include "cxSortingFields.h"
