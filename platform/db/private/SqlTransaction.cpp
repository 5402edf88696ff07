#include "SqlTransaction.h"

#include "SqlStatement.h"

#include <sqlite3.h>

namespace {

int Execute(sqlite3* connection, const char* sql) {
    return sqlite3_exec(connection, sql, nullptr, nullptr, nullptr);
}

} // namespace

TSqlTransaction::TSqlTransaction(const std::shared_ptr<sqlite3>& connection, TKind kind)
    : Connection_(connection.get()), IsPart_(!sqlite3_get_autocommit(Connection_)) {
    if (IsPart_ && kind == Reading)
        Connection_ = nullptr;
    else
        CheckSql(Connection_, Execute(Connection_, IsPart_           ? "SAVEPOINT part"
                                                   : kind == Writing ? "BEGIN IMMEDIATE"
                                                                     : "BEGIN"));
}

TSqlTransaction::~TSqlTransaction() {
    if (Connection_)
        Execute(Connection_, IsPart_ ? "ROLLBACK TO part; RELEASE part" : "ROLLBACK");
}

void TSqlTransaction::Commit() {
    if (Connection_)
        CheckSql(Connection_, Execute(Connection_, IsPart_ ? "RELEASE part" : "COMMIT"));
    Connection_ = nullptr;
}
