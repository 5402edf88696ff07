#pragma once

#include "cxGridRecord.h"

// The way on which keys lead through all records that are seen: details lie between their master and the
// record after it, the row for a new record before all others of its view. None: the way ends.
TcxCustomGridRecord RecordAfter(const TcxCustomGridRecord& record);
TcxCustomGridRecord RecordBefore(const TcxCustomGridRecord& record);
