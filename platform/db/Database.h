#pragma once

#include "Components.h"
#include "Exceptions.h"

struct sqlite3;

class EDatabaseError : public Exception {
public:
    using Exception::Exception;
};

// A connection to one database file, or to one in memory. Foreign keys that it declares are enforced.
class TDatabase : public TComponent {
    Q_OBJECT

public:
    Q_INVOKABLE TDatabase() = default;

    void Open(const QString& fileName); // creates a missing file; ":memory:" uses none
    void Close();                       // open datasets keep the file until they close
    bool Connected() const { return Connection_ != nullptr; }

    // Runs any number of statements. When one fails, a transaction that they began is rolled back.
    void Execute(const QString& sql);

    // Raises EDatabaseError when there is none.
    std::shared_ptr<sqlite3> Connection() const;

private:
    std::shared_ptr<sqlite3> Connection_;
};
