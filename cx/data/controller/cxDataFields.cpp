#include "cxDataFields.h"
