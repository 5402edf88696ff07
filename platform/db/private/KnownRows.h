#pragma once

#include "RowOrder.h"
#include "SqlStatement.h"
#include "TableSource.h"

// The values of the rows that were read last. A picture is read only when its value is asked for.
class TKnownRows {
public:
    struct TRow {
        int Number = -1;
        TRowDigest Digest;
        quint64 Key = 0;              // its hash, as in TRowOrder
        std::vector<TVariant> Values; // Null in a row that has gone, Empty for a picture that wasn't read
    };

    TKnownRows(std::shared_ptr<sqlite3> connection, const TTableSource& source, TRowOrder& order);

    void Forget();
    void Keep(int row) { Kept_ = row; } // this row stays known, however many are read

    // What these answer is good until the next call.
    const TRow* Find(int row) { // null: it isn't known
        const TRow& known = At(row);
        return known.Number == row ? &known : nullptr;
    }
    const TRow& Row(int row) {
        const TRow* known = Find(row);
        return known ? *known : ReadOn(row);
    }
    const TRow& ReadAgain(int row);
    TRowDigest DigestNow(int row); // as the file has it now; the known values stay
    const TVariant& Value(int row, int column);
    TVariant Stored(const TVariant& id, int column) const; // as the file has it now
    // Whether any row that was read has a value of another type than the column's.
    bool HasOtherTypes(int column) const { return OtherTypes_[column]; }

private:
    static constexpr quint32 MostRows = 1024;
    TRow& At(int row) { return PushedOut_.Number == row ? PushedOut_ : Rows_[quint32(row) % MostRows]; }
    void MakeRoom();
    const TRow& ReadOn(int row);
    int ReadRows(int row, int end, qint64& bytes);
    void ReadRow(int row, bool isThere, qint64& bytes);
    struct TDigests;
    TVariant ReadColumn(int index, TDigests& digests, qint64& bytes);

    std::shared_ptr<sqlite3> Connection_;
    const TTableSource& Source_;
    TRowOrder& Order_;
    TSqlStatement Reader_;
    std::vector<bool> OtherTypes_;
    std::vector<TRow> Rows_; // each at its Number % MostRows
    int Kept_ = -1;
    TRow PushedOut_;   // the kept row, once another one has its slot in Rows_
    qint64 Bytes_ = 0; // read into Rows_ since it was emptied
};

// Whether the column helps to tell records apart: keys and texts do.
bool TellsWho(const TDbColumn& column);

QStringList KeyNames(const TTableSource& source); // for SQL; none where the rows' ids are the key
quint64 HashOfKey(const TSqlStatement& row);      // whose first column is followed by those of KeyNames
// The same of the row that is being updated, for SQLite's hook.
quint64 HashOfWrittenKey(const TTableSource& source, sqlite3* connection, bool isOld);
