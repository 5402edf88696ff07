#pragma once

#include "SqlStatement.h"
#include "StoredValues.h"

#include <functional>
#include <unordered_map>

// Where a dataset's rows lie.
struct TTableSource {
    QString Table;
    QString IdName;         // under which SQL knows a row's number
    bool Temporary = false; // holds a query's result, and goes with the dataset
    std::vector<TDbColumn> Columns;
};

// Raise EDatabaseError when there is no such table, or the text is no query.
TTableSource OpenTable(const std::shared_ptr<sqlite3>& connection, const QString& name);
TTableSource RunQuery(const std::shared_ptr<sqlite3>& connection, const QString& sql,
                      const std::function<TVariant(const QString& parameter)>& value);

// The rows of one table in their order. Only their ids are kept, and the values of those read last.
class TTableRows {
public:
    using TRow = std::vector<TVariant>;
    struct TChange {
        int Column;
        TVariant Value;
    };

    TTableRows(std::shared_ptr<sqlite3> connection, TTableSource source);
    ~TTableRows();

    const TTableSource& Source() const { return Source_; }
    int Count() const { return int(Ids_.size()); }
    qint64 IdAt(int place) const { return Ids_[place]; }
    int PlaceOf(qint64 id) const;    // -1: not among the rows
    int PlaceForId(qint64 id) const; // where it is, or would be when the order is that of the ids

    void SetOrder(const QString& columns); // as "a;b"; rows that are equal in them are ordered by id
    void SetFilter(TSqlCondition filter);  // an empty text lets all pass
    void Read();                           // the ids, as they are now

    const TRow& Row(qint64 id);
    bool ReadAgain(qint64 id); // false: somebody deleted it

    // They answer the id that the row then has. None of them moves it to its place.
    qint64 Insert(const std::vector<TChange>& changes);
    qint64 Update(qint64 id, const std::vector<TChange>& changes);
    void Delete(qint64 id); // also from its place

    // After the row was written. True when others may have moved too.
    bool Settle(qint64 oldId, qint64 id);

    int Find(const TSqlCondition& condition) const; // the place of the first row that passes; -1: none

private:
    QString Select(const QString& what, const TSqlCondition& condition = {}) const;
    std::vector<TVariant> FilterValues(const TSqlCondition& condition) const;
    void MakePlaces();
    bool ReadInto(TRow& row, qint64 id, qint64& bytes);
    void Run(const QString& sql, const std::vector<TChange>& changes, const TVariant& id);

    std::shared_ptr<sqlite3> Connection_;
    const TTableSource Source_;
    QString Order_;
    TSqlCondition Filter_;
    std::vector<qint64> Ids_;
    std::vector<int> Places_; // of the rows by id, unless the rows are in that order themselves
    std::unique_ptr<TSqlStatement> Reader_;
    std::unordered_map<qint64, TRow> Cache_;
};
