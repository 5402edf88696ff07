#pragma once

#include "Database.h"
#include "KnownRows.h"
#include "RowChanges.h"

// A record isn't the one that was seen: somebody else has changed it, or put a stranger in its place.
class ERecordChanged : public EDatabaseError {
public:
    explicit ERecordChanged(qint64 id);
    const qint64 Id;
};

// The rows of one table in their order. Three things are told apart: what was seen of a row, which nobody may
// overwrite unseen; what this program writes, in whatever way, of which SQLite names the rows; and what other
// programs write, which shows when a row is read again.
//
// A row is known by its number. Once another program has deleted the last record, the next new one can get
// the same number: a stranger, into which nothing may be written that was meant for the old one.
class TTableRows {
public:
    using TRow = std::vector<TVariant>; // Empty for a picture that nobody has asked for
    struct TChange {
        int Column;
        TVariant Value;
    };

    TTableRows(std::shared_ptr<sqlite3> connection, TTableSource source);
    ~TTableRows();
    TTableRows(const TTableRows&) = delete;
    TTableRows& operator=(const TTableRows&) = delete;

    const TTableSource& Source() const { return Source_; }
    int Count() const { return Order_.Count(); }
    qint64 IdAt(int place) const { return Order_.IdAt(place); }
    std::span<const qint64> IdsFrom(int place, int count) const { return Order_.IdsFrom(place, count); }
    int PlaceOf(qint64 id) const { return Order_.PlaceOf(id); } // -1: not among the rows
    int PlaceOfRecord(const TTableRows& earlier,
                      int place) const; // that was there when they were read earlier

    void SetOrder(const QString& columns); // as "a;b"; rows that are equal in them are ordered by id
    bool IsOrdered() const { return !OrderBy_.isEmpty(); }
    void SetFilter(TSqlCondition filter); // an empty text lets all pass
    void Read();                          // the ids, as they are now

    const TRow& Row(int place) { return Known_.Row(place).Values; } // both are good until the next call
    const TVariant& Value(int place, int column) { return Known_.Value(place, column); }
    bool HasOtherTypes(int column) const { return Known_.HasOtherTypes(column); }
    void Remember(int place); // if it can be read now: it can be edited then while others write

    // Editing: each raises, and changes nothing, when the row isn't the one that was seen.
    TRow RowToEdit(int place);                          // as it was seen; Row has it as it is now
    qint64 Insert(const std::vector<TChange>& changes); // these two answer the id that the row has then
    qint64 Update(int place, const TRow& seen, const std::vector<TChange>& changes);
    void Delete(const std::vector<int>& places); // all of them or none
    bool IsSettled() const { return Written_.IsEmpty(); }
    void Settle();           // gives the rows that were written their places
    bool IsOutdated() const; // a query's result: somebody has written into the database since

    static void NoteRollback(void* connection); // of what all tables have settled in its transaction

    const TRowChanges& Changes() const { return Changes_; }
    TRowChanges TakeChanges() { return std::exchange(Changes_, {}); }
    void NoteChange(qint64 id); // of what is shown of it

    int Find(const TSqlCondition& condition, bool isImpatient = false); // the first that passes; -1: none

private:
    TSqlStatement SelectIds(const TSqlCondition& condition = {}) const;
    int FileVersion() const;

    TVariant MomentAsOthersWrite(const TVariant& moment, int column, const TVariant& id) const;
    void CheckSeen(int place);
    void CheckTexts(qint64 id, const std::vector<TChange>& written) const;
    void CheckUnchanged(int place, const TRow& seen, const std::vector<TChange>& changes);
    enum class TSameness { Stranger, Same, Evident }; // evident: it still has something that it had
    TSameness Compare(int place, const TRow& seen);
    bool IsNumberKept(int place);
    bool OthersHave(int place, const std::vector<int>& columns) const;
    void Run(const QString& sql, const std::vector<TChange>& changes, const TVariant& id);

    static void NoteWrite(void*, sqlite3* connection, int operation, const char*, const char* table,
                          qint64 oldId, qint64 newId);
    void NoteSettled(const TRowChanges& written);
    std::vector<qint64> InOrder(const std::vector<qint64>& ids) const;
    bool KeepsPlace(int place);
    int PlaceFor(qint64 id) const;

    std::shared_ptr<sqlite3> Connection_;
    const TTableSource Source_;
    const QByteArray TableName_;
    QString OrderBy_;
    TSqlCondition Filter_;
    TRowOrder Order_;
    TKnownRows Known_;
    int VersionRead_ = 0; // of the file: another one when other programs have written

    TRowChanges Written_;   // by this program, and not settled
    TRowChanges Undecided_; // settled, in a transaction that may be taken back
    TRowChanges Changes_;   // that nobody has taken
};
