#pragma once

#include "Database.h"
#include "DbTables.h"

inline constexpr int Rows = 1'000'000;

struct TMillionRows {
    TMillionRows() {
        Base->Open(":memory:");
        Base->Execute(QString("CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, points INTEGER);"
                              "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < %1)"
                              " INSERT INTO t SELECT i, 'Player ' || i, i % 1000 FROM n")
                          .arg(Rows));
        Table->SetDatabase(Base.get());
        Table->TableName = "t";
        Table->SetActive(true);
    }
    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
};
