#pragma once

struct sqlite3;

// Lets SQL read a column as its field does, where SQLite's own rules differ:
//   field_value(column, type, upper)                the value; dates as numbers; upper: in capital letters
//   field_like(column, type, pattern, ignoreCase)   with % and _; Null is the empty text
//   field_begins(column, type, text, ignoreCase)
void AddSqlFunctions(sqlite3* connection);
