#include "cxDataReaders.h"
