#pragma once

#include "Database.h"
#include "RowChanges.h"
#include "SqlStatement.h"
#include "TableSource.h"

#include <array>
#include <set>

// A record isn't the one that was seen: somebody else has changed it, or put a stranger in its place.
class ERecordChanged : public EDatabaseError {
public:
    explicit ERecordChanged(qint64 id);
    const qint64 Id;
};

// The rows of one table in their order. Their ids are kept, what tells whether others change them, and the
// values of those read last.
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
    int PlaceOf(qint64 id);                                  // -1: not among the rows
    int PlaceOfRecord(const TTableRows& earlier, int place); // that was there when they were read earlier

    void SetOrder(const QString& columns); // as "a;b"; rows that are equal in them are ordered by id
    void SetFilter(TSqlCondition filter);  // an empty text lets all pass
    void Read();                           // the ids, as they are now

    const TRow& Row(int place); // good until the next call
    const TVariant& Value(int place, int column);
    void Remember(int place); // if it can be read now: it can be edited then while others write

    // Editing: each raises, and changes nothing, when the row isn't the one that was seen.
    const TRow& RowToEdit(int place); // as it is now; as it was seen when others write just now
    qint64 Insert(const std::vector<TChange>& changes); // these two answer the id that the row then has,
    qint64 Update(int place, const std::vector<TChange>& changes); // and don't move it to its place
    void Delete(const std::vector<int>& places);                   // all of them or none

    // After a row was written: its old place, -1 for a new one. True when others may have changed too.
    bool Settle(int place, qint64 id);
    bool SettleOthers(); // the same after rows were deleted, or one that had gone wasn't saved

    void NoteChange(qint64 id) { Changes_.Add(id); }
    TRowChanges TakeChanges() { return std::exchange(Changes_, {}); }

    int Find(const TSqlCondition& condition); // the place of the first row that passes; -1: none

private:
    struct TKnownRow {
        int Place = -1;
        size_t Digest = 0; // 0: it has gone, and reads as Nulls
        TRow Values;
    };

    QString Select(const QString& what, const TSqlCondition& condition = {}) const;
    std::vector<TVariant> FilterValues(const TSqlCondition& condition) const;
    int PlaceForId(qint64 id);
    void MakePlaces();
    bool Passes(qint64 id) const; // the filter
    void RemovePlaces(std::vector<int> places);
    void ReadAfterWriting();
    void KeepSeen(const std::vector<qint64>& ids, const std::vector<size_t>& seen);

    TKnownRow& Known(int place) { return Known_[size_t(place) % Known_.size()]; }
    void ForgetRows();
    int ReadRows(int place, int end, qint64& bytes);
    void ReadRow(int place, bool isThere, qint64& bytes);

    using TWrites = std::array<int, 3>;
    TWrites OthersWrites();
    void CheckSeen(int place, size_t seen);
    std::set<qint64> Write(TSqlStatement& statement);
    size_t OrderDigest(qint64 id) const;
    bool IsThere(int place);
    std::set<qint64> Run(const QString& sql, const std::vector<TChange>& changes, const TVariant& id);

    std::shared_ptr<sqlite3> Connection_;
    const TTableSource Source_;
    QString Order_;
    TSqlCondition Filter_;
    std::vector<qint64> Ids_;
    std::vector<int> Places_; // of the rows by id, once somebody asks, unless the rows are in that order

    std::unique_ptr<TSqlStatement> Reader_;
    std::vector<TKnownRow> Known_; // by place, modulo their number
    qint64 KnownBytes_ = 0;

    std::unique_ptr<TSqlStatement> Versions_;
    TWrites WritesRead_ = {}; // those of others until all was read
    int OwnWrites_ = 0;
    std::vector<size_t> Seen_; // the digest of each row when it was first read; 0: it wasn't
    size_t SeenByEdit_ = 0;
    bool OthersMayDiffer_ = false; // since something was written
    TRowChanges Changes_;
};
