#pragma once

#include "Database.h"
#include "KnownRows.h"
#include "RecordIds.h"
#include "RowChanges.h"

#include <map>
#include <set>

// Since the record was shown, another program has changed it, or deleted it so that a new one has got its id.
class ERecordChanged : public EDatabaseError {
public:
    explicit ERecordChanged(qint64 id);
    const qint64 Id;
};

// The rows of one table in their order, known by their ids. SQLite reports each row that this program writes,
// in whatever way. What other programs write shows only when a row is read again, and the user must see it
// before he may overwrite it.
//
// Once another program has deleted the last record, the next new one can get its id. Such a record is called
// a stranger here: nothing that was meant for the old one may be written into it.
class TTableRows {
public:
    using TValues = std::vector<TVariant>; // Empty for a picture that wasn't read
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
    qint64 IdAt(int row) const { return IdOfRow(Order_.IdAt(row)); }
    qint64 IdOfRow(qint64 rowId) const { return Ids_.OfRow(rowId); } // rowId: SQLite's
    std::vector<qint64> IdsFrom(int row, int count) const;
    int RowOf(qint64 id) const; // -1: not among the rows
    // Which row the record in this row of earlier has now; -1: none.
    int RowOfRecord(const TTableRows& earlier, int row) const;

    void SetOrder(const QString& columns); // as "a;b"; rows that are equal in them are ordered by id
    bool IsOrdered() const { return !OrderBy_.isEmpty(); }
    void SetFilter(TSqlCondition filter); // an empty text lets all pass
    void Read();                          // the ids, as they are now
    // The same when the table may have been filled anew since `earlier`, which may be these rows.
    void ReadAfter(const TTableRows& earlier);

    const TValues& Values(int row) { return Known_.Row(row).Values; } // as Value(), valid until the next call
    const TVariant& Value(int row, int column) { return Known_.Value(row, column); }
    bool HasOtherTypes(int column) const { return Known_.HasOtherTypes(column); }
    void Remember(int row); // so that the row can be edited even while another program writes

    // Editing: each raises, and changes nothing, when another program has changed what was seen.
    TValues ValuesToEdit(int row);                      // as they were seen; Values has them as they are now
    qint64 Insert(const std::vector<TChange>& changes); // this and Update return SQLite's id of the row
    qint64 Update(int row, const TValues& seen, const std::vector<TChange>& changes);
    void Delete(const std::vector<int>& rows); // all of them or none
    bool IsSettled() const { return Written_.IsEmpty(); }
    void Settle();           // puts the rows that were written where they belong
    bool IsOutdated() const; // a query's rows: the database was written to since

    static void NoteRollback(void* connection); // what was settled in the transaction must be settled again

    const TRowChanges& Changes() const { return Changes_; }
    TRowChanges TakeChanges() { return std::exchange(Changes_, {}); }
    void NoteChange(qint64 id); // what is shown of the row has changed

    int Find(const TSqlCondition& condition, bool isImpatient = false); // the first that passes; -1: none

private:
    TSqlStatement SelectIds(const TSqlCondition& condition, const QStringList& more = {}) const;
    int FileVersion() const;

    TVariant MomentAsOthersWrite(const TVariant& moment, int column, const TVariant& id) const;
    bool CheckSeen(int row);
    void CheckGone(const std::vector<int>& rows);
    [[noreturn]] void RefuseMoved(int row);
    void CheckTexts(qint64 id, const std::vector<TChange>& written) const;
    void CheckUnchanged(int row, const TValues& seen, const std::vector<TChange>& changes);
    enum class TSameness { Stranger, Likely, Certain };
    TSameness Compare(int row, const TValues& seen);
    bool IsIdKept(int row);
    bool OthersHave(int row, const std::vector<int>& columns) const;
    void Run(const QString& sql, const std::vector<TChange>& changes, const TVariant& id);

    static void NoteWrite(void*, sqlite3* connection, int operation, const char* database, const char* table,
                          qint64 oldId, qint64 newId);
    static int NoteCommit(void* connection);
    void NoteSettled(const TRowChanges& written, const TRowChanges& replaced);
    void NoteOwnKeys(qint64 id);
    bool HasKey(int row, quint64 key) const;
    void EndSettling();
    std::vector<qint64> InOrder(const std::vector<qint64>& ids, std::vector<quint64>* keys = nullptr) const;
    bool IsStillInOrder(int row);
    int RowFor(qint64 id) const;

    std::shared_ptr<sqlite3> Connection_;
    const TTableSource Source_;
    const QByteArray TableName_;
    QByteArray DatabaseName_; // as "main": an attached one may have a table of the same name
    QString OrderBy_;
    TSqlCondition Filter_;
    TRowOrder Order_; // with SQLite's ids
    TRecordIds Ids_;
    struct TAbsent {
        quint64 Key;
        qint64 Id;
        bool IsBack = false;
    };
    std::vector<TAbsent> Absent_; // records that have gone or are hidden, by key
    TKnownRows Known_;
    int VersionRead_ = 0; // FileVersion() at the last Read()

    std::optional<TRecordIds> Moved_; // while Delete() runs: the rows that its triggers give to records
    using TOwnKeys = std::map<qint64, std::set<quint64>>;
    TOwnKeys OwnKeys_;     // by id: the earlier keys of records that the open transaction has renamed
    TRowChanges Written_;  // by this program, and not settled
    TRowChanges Replaced_; // those of them that were deleted or added, rather than updated
    TRowChanges Undecided_, UndecidedReplaced_; // settled, in a transaction that may be rolled back
    TRowChanges Changes_;                       // since the last TakeChanges
};
