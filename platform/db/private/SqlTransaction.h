#pragma once

#include <memory>

struct sqlite3;

// Statements that belong together, and are taken back unless Commit ends them. Within a transaction of the
// program's own they become part of that one.
class TSqlTransaction {
public:
    enum TKind { Reading, Writing }; // raises EDatabaseError when others write for too long
    TSqlTransaction(const std::shared_ptr<sqlite3>& connection, TKind kind);
    ~TSqlTransaction();
    TSqlTransaction(const TSqlTransaction&) = delete;
    TSqlTransaction& operator=(const TSqlTransaction&) = delete;

    void Commit();

private:
    sqlite3* Connection_; // null when there is nothing to end
    const bool IsPart_;
};
