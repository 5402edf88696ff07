#include "SqlTransaction.h"

#include "SqlStatement.h"

#include <sqlite3.h>

namespace {

int Execute(sqlite3* connection, const char* sql) {
    return sqlite3_exec(connection, sql, nullptr, nullptr, nullptr);
}

} // namespace

TSqlTransaction::TSqlTransaction(const std::shared_ptr<sqlite3>& connection, TKind kind)
    : Connection_(sqlite3_get_autocommit(connection.get()) ? connection.get() : nullptr) {
    if (Connection_)
        CheckSql(Connection_, Execute(Connection_, kind == Writing ? "BEGIN IMMEDIATE" : "BEGIN"));
}

TSqlTransaction::~TSqlTransaction() {
    if (Connection_)
        Execute(Connection_, "ROLLBACK");
}

void TSqlTransaction::Commit() {
    if (Connection_)
        CheckSql(Connection_, Execute(Connection_, "COMMIT"));
    Connection_ = nullptr;
}
