#include "cxRecordShifts.h"
