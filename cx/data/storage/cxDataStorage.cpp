#include "cxDataStorage.h"
