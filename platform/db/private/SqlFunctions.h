#pragma once

#include <QChar>

struct sqlite3;

// The wildcards in field_like's patterns, where % and _ are plain characters.
inline constexpr QChar ManyWildcard = u'\uFDD0', OneWildcard = u'\uFDD1';

// Lets SQL read a column as its field does, where SQLite's own rules differ:
//   field_value(column, type, ignoreCase)           dates as numbers, texts as WithoutCase has them
//   field_like(column, type, pattern, ignoreCase)   Null is the empty text
//   field_begins(column, type, text, ignoreCase)
void AddSqlFunctions(sqlite3* connection);
