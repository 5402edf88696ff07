#pragma once

#include "SqlStatement.h"
#include "StoredValues.h"

#include <functional>

using TFindColumn = std::function<const TDbColumn*(const QString& name)>; // null: there is none

// Turns a filter expression into SQL that lets the same rows pass as the grids' own filter, for which Null is
// less than all values. Raises EDatabaseError for any other text.
TSqlCondition ParseFilter(const QString& text, const TFindColumn& findColumn, bool ignoreCase);

// The column as a field reads it.
QString ColumnValue(const TDbColumn& column, bool ignoreCase);
