#pragma once

#include "RowOrder.h"
#include "SqlStatement.h"
#include "TableSource.h"

// What rows hold, of those that were read last. A picture is read when somebody asks for it.
class TKnownRows {
public:
    struct TRow {
        int Place = -1;
        TRowDigest Digest;
        std::vector<TVariant> Values; // Null in a row that has gone, Empty for a picture that wasn't read
    };

    TKnownRows(std::shared_ptr<sqlite3> connection, const TTableSource& source, TRowOrder& order);

    void Forget();

    // What these answer is good until the next call.
    const TRow* Find(int place) const; // null: it isn't known
    const TRow& Row(int place);
    const TRow& ReadAgain(int place);
    const TVariant& Value(int place, int column);

private:
    TRow& At(int place) { return Rows_[size_t(place) % Rows_.size()]; }
    void MakeRoom();
    int ReadRows(int place, int end, qint64& bytes);
    void ReadRow(int place, bool isThere, qint64& bytes);
    TVariant ReadColumn(int index, TRowDigest& digest, qint64& bytes);

    std::shared_ptr<sqlite3> Connection_;
    const TTableSource& Source_;
    TRowOrder& Order_;
    TSqlStatement Reader_;
    std::vector<TRow> Rows_; // by place, modulo their number
    qint64 Bytes_ = 0;       // that were read into them
};

// Whether another value may mean that it is another record.
bool TellsWho(const TDbColumn& column);
