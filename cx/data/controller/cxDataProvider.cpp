#include "cxDataProvider.h"
