#pragma once

#include "StoredValues.h"

#include <functional>
#include <memory>

struct sqlite3;

// When a record's number can be that of another one.
enum class TNumberReuse {
    AfterPacking, // of the file: nobody sees the numbers
    AfterLast,    // when it and all later records have gone
    Never,
};

// The state of a database, to see whether somebody has written since, whoever and however.
struct TDataVersion {
    quint32 Saved = 0;
    int Unsaved = 0; // in a transaction of the program's own that is still open
    bool operator==(const TDataVersion& other) const = default;
};
TDataVersion DataVersion(const std::shared_ptr<sqlite3>& connection);

const TDbColumn* FindColumn(const std::vector<TDbColumn>& columns, const QString& name); // null: none

// Where a dataset's rows lie.
struct TTableSource {
    QString Table;
    QString IdName; // under which SQL knows a row's number
    TNumberReuse Reuse = TNumberReuse::AfterPacking;
    bool Temporary = false; // holds a query's result, and goes with the dataset
    TDataVersion Version;   // that the query has read
    std::vector<TDbColumn> Columns;
};

// Raise EDatabaseError when there is no such table, or the text is no query.
TTableSource OpenTable(const std::shared_ptr<sqlite3>& connection, const QString& name);
TTableSource RunQuery(const std::shared_ptr<sqlite3>& connection, const QString& sql,
                      const std::function<TVariant(const QString& parameter)>& value);
