#pragma once

#include "StoredValues.h"

#include <functional>
#include <memory>

struct sqlite3;

// Where a dataset's rows lie.
struct TTableSource {
    QString Table;
    QString IdName;               // under which SQL knows a row's number
    bool Temporary = false;       // holds a query's result, and goes with the dataset
    bool ReplacesRecords = false; // whoever is saved can push out others with the same value
    std::vector<TDbColumn> Columns;
};

// Raise EDatabaseError when there is no such table, or the text is no query.
TTableSource OpenTable(const std::shared_ptr<sqlite3>& connection, const QString& name);
TTableSource RunQuery(const std::shared_ptr<sqlite3>& connection, const QString& sql,
                      const std::function<TVariant(const QString& parameter)>& value);
