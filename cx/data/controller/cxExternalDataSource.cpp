#include "cxExternalDataSource.h"
