#pragma once

#include "StoredValues.h"

#include <functional>
#include <memory>

struct sqlite3;

// When a new record can get the id of an old one.
enum class TIdReuse {
    AfterPacking, // VACUUM may give new ids, as no column holds them
    AfterLast,    // when the old one and all with greater ids are deleted
    Never,
};

// Differs once any program has written into the database, in whatever way.
struct TDataVersion {
    quint32 Saved = 0;
    int Unsaved = 0; // counts the writes of this program's open transaction
    bool operator==(const TDataVersion& other) const = default;
};
TDataVersion DataVersion(const std::shared_ptr<sqlite3>& connection);

const TDbColumn* FindColumn(const std::vector<TDbColumn>& columns, const QString& name); // null: none

// The table that holds a dataset's rows.
struct TTableSource {
    QString Table;
    QString IdName; // SQL's name for a row's id: rowid, _rowid_ or oid
    TIdReuse Reuse = TIdReuse::AfterPacking;
    bool Temporary = false; // holds a query's result, and goes with the dataset
    TDataVersion Version;   // of the database, as the query has read it
    std::vector<TDbColumn> Columns;
};

// Raise EDatabaseError when there is no such table, or the text is no query.
TTableSource OpenTable(const std::shared_ptr<sqlite3>& connection, const QString& name);
TTableSource RunQuery(const std::shared_ptr<sqlite3>& connection, const QString& sql,
                      const std::function<TVariant(const QString& parameter)>& value);
