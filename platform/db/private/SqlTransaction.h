#pragma once

#include <memory>

struct sqlite3;

// Makes the following statements one transaction, which is rolled back unless Commit ends it. Within a
// transaction that the program has begun, they become a part of that one.
class TSqlTransaction {
public:
    enum TKind { Reading, Writing }; // Writing raises when another program writes for too long
    TSqlTransaction(const std::shared_ptr<sqlite3>& connection, TKind kind);
    ~TSqlTransaction();
    TSqlTransaction(const TSqlTransaction&) = delete;
    TSqlTransaction& operator=(const TSqlTransaction&) = delete;

    void Commit();

private:
    sqlite3* Connection_; // null when there is nothing to end
    const bool IsPart_;
};
