#include "cxRecordOrder.h"
