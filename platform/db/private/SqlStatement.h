#pragma once

#include "Variant.h"

#include <memory>

struct sqlite3;
struct sqlite3_stmt;
struct sqlite3_value;

// Raises EDatabaseError in words for the user unless the code tells of success.
void CheckSql(sqlite3* connection, int code);

// A name as SQL takes it, whatever characters it has.
QString QuotedSqlName(QString name);

TVariant SqlValue(sqlite3_value* value); // Null, Int64, Double, String or Bytes

// Part of a WHERE, with a value for each question mark.
struct TSqlCondition {
    QString Text;
    std::vector<TVariant> Values;
};

// One prepared statement. Places of values count from 1, columns from 0.
class TSqlStatement {
public:
    TSqlStatement(std::shared_ptr<sqlite3> connection, const QString& sql);
    TSqlStatement(std::shared_ptr<sqlite3> connection, const QString& sql,
                  const std::vector<TVariant>& values); // from the first place on
    ~TSqlStatement();
    TSqlStatement(const TSqlStatement&) = delete;
    TSqlStatement& operator=(const TSqlStatement&) = delete;

    void Bind(int place, const TVariant& value);
    bool Step(); // whether there is a row
    void Reset();

    qint64 Id() const; // the first column
    TVariant Value(int column) const;
    sqlite3_stmt* Handle() const { return Handle_; }

private:
    std::shared_ptr<sqlite3> Connection_;
    sqlite3_stmt* Handle_ = nullptr;
};
