#include "Database.h"

#include "SqlFunctions.h"
#include "SqlStatement.h"
#include "TableRows.h"

#include <sqlite3.h>

void TDatabase::Open(const QString& fileName) {
    sqlite3* handle = nullptr;
    // There is one thread, so the connection needs no lock.
    const int code =
        sqlite3_open_v2(fileName.toUtf8().constData(), &handle,
                        SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
    const std::shared_ptr<sqlite3> connection(handle, sqlite3_close_v2);
    CheckSql(handle, code);
    constexpr int patience = 2000; // milliseconds for another program to end its writing
    sqlite3_busy_timeout(handle, patience);
    sqlite3_db_config(handle, SQLITE_DBCONFIG_ENABLE_FKEY, 1, nullptr);
    AddSqlFunctions(handle);
    Connection_ = connection;
}

void TDatabase::Close() {
    Connection_.reset();
}

std::shared_ptr<sqlite3> TDatabase::Connection() const {
    if (!Connection_)
        throw EDatabaseError("The database is not open");
    return Connection_;
}

void TDatabase::Execute(const QString& sql) {
    const auto connection = Connection();
    const bool wasBegun = !sqlite3_get_autocommit(connection.get());
    if (wasBegun && sql.contains("ROLLBACK", Qt::CaseInsensitive)) // ROLLBACK TO a savepoint calls no hook
        TTableRows::NoteRollback(connection.get());
    try {
        CheckSql(connection.get(),
                 sqlite3_exec(connection.get(), sql.toUtf8().constData(), nullptr, nullptr, nullptr));
    } catch (const EDatabaseError&) {
        if (!wasBegun) // a transaction left open would lose all later changes
            sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}
