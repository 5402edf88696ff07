#pragma once

#include "RowOrder.h"
#include "SqlStatement.h"
#include "TableSource.h"

// The values of the rows that were read last. A picture is read only when its value is asked for.
class TKnownRows {
public:
    struct TRow {
        int Place = -1;
        TRowDigest Digest;
        std::vector<TVariant> Values; // Null in a row that has gone, Empty for a picture that wasn't read
    };

    TKnownRows(std::shared_ptr<sqlite3> connection, const TTableSource& source, TRowOrder& order);

    void Forget();
    void Keep(int place) { Kept_ = place; } // this row stays known, however many are read

    // What these answer is good until the next call.
    const TRow* Find(int place) { // null: it isn't known
        const TRow& row = At(place);
        return row.Place == place ? &row : nullptr;
    }
    const TRow& Row(int place) {
        const TRow* known = Find(place);
        return known ? *known : ReadOn(place);
    }
    const TRow& ReadAgain(int place);
    TRowDigest DigestNow(int place); // as the file has it now; the known values stay
    const TVariant& Value(int place, int column);
    TVariant Stored(const TVariant& id, int column) const; // as the file has it now
    // Whether any row that was read has a value of another type than the column's.
    bool HasOtherTypes(int column) const { return OtherTypes_[column]; }

private:
    static constexpr quint32 MostRows = 1024;
    TRow& At(int place) { return PushedOut_.Place == place ? PushedOut_ : Rows_[quint32(place) % MostRows]; }
    void MakeRoom();
    const TRow& ReadOn(int place);
    int ReadRows(int place, int end, qint64& bytes);
    void ReadRow(int place, bool isThere, qint64& bytes);
    struct TDigests;
    TVariant ReadColumn(int index, TDigests& digests, qint64& bytes);

    std::shared_ptr<sqlite3> Connection_;
    const TTableSource& Source_;
    TRowOrder& Order_;
    TSqlStatement Reader_;
    std::vector<bool> OtherTypes_;
    std::vector<TRow> Rows_; // each at its place % MostRows
    int Kept_ = -1;
    TRow PushedOut_;   // the kept row, once another one has its slot in Rows_
    qint64 Bytes_ = 0; // read into Rows_ since it was emptied
};

// Whether the column helps to tell records apart: keys and texts do.
bool TellsWho(const TDbColumn& column);
