#include "KnownRows.h"

#include "SqlTransaction.h"

#include <QScopeGuard>
#include <QStringList>
#include <sqlite3.h>

namespace {

constexpr qint64 MostBytes = 64'000'000;
constexpr int RowsAtOnce = 64;
constexpr qint64 BytesAtOnce = 1'000'000;
constexpr quint64 GapToReadOver = 8; // reading a few unwanted rows costs less than another SELECT

bool IsPicture(const TDbColumn& column) {
    return !column.IsKey && (column.Type == ftBlob || column.Type == ftGraphic);
}

// Else the key is the row's id.
bool IsOfOwnKey(const TDbColumn& column) {
    return column.IsKey && column.Type != ftAutoInc;
}

// Of a picture only the length is read.
QString ReaderSql(const TTableSource& source) {
    QStringList names{source.IdName};
    for (const TDbColumn& column : source.Columns)
        names << QString(IsPicture(column) ? "length(%1)" : "%1").arg(QuotedSqlName(column.Name));
    return QString("SELECT %1 FROM %2 WHERE %3 BETWEEN ? AND ? ORDER BY %3")
        .arg(names.join(", "), QuotedSqlName(source.Table), source.IdName);
}

size_t HashOf(sqlite3_value* value) {
    const auto bytes = [&](const void* data) {
        return std::hash<std::string_view>()(
            {static_cast<const char*>(data), size_t(sqlite3_value_bytes(value))});
    };
    switch (sqlite3_value_type(value)) {
    case SQLITE_INTEGER:
        return size_t(sqlite3_value_int64(value));
    case SQLITE_FLOAT:
        return std::hash<double>()(sqlite3_value_double(value));
    case SQLITE_TEXT:
        return bytes(sqlite3_value_text(value));
    case SQLITE_BLOB:
        return bytes(sqlite3_value_blob(value));
    default:
        return ~size_t(0);
    }
}

void AddToDigest(quint64& digest, size_t hash) {
    constexpr size_t odd = 0x9E3779B97F4A7C15;
    const size_t mixed = ((digest ^ hash) + odd) * odd; // not 0 for the key 0
    digest = mixed ^ mixed >> 32;
}

} // namespace

bool TellsWho(const TDbColumn& column) {
    return column.IsKey || IsTextType(column.Type) || column.Type == ftUnknown;
}

QStringList KeyNames(const TTableSource& source) {
    QStringList names;
    for (const TDbColumn& column : source.Columns)
        if (IsOfOwnKey(column) && !source.Temporary)
            names << QuotedSqlName(column.Name);
    return names;
}

quint64 HashOfKey(const TSqlStatement& row) {
    quint64 key = 0;
    for (int i = 1; i < sqlite3_column_count(row.Handle()); ++i)
        if (sqlite3_value* value = sqlite3_column_value(row.Handle(), i);
            sqlite3_value_type(value) != SQLITE_NULL)
            AddToDigest(key, HashOf(value));
    return key;
}

quint64 HashOfWrittenKey(const TTableSource& source, sqlite3* connection, bool isOld) {
    quint64 key = 0;
    for (int i = 0; i < int(source.Columns.size()); ++i) {
        sqlite3_value* value = nullptr;
        if (IsOfOwnKey(source.Columns[i]) &&
            (isOld ? sqlite3_preupdate_old : sqlite3_preupdate_new)(connection, i, &value) == SQLITE_OK &&
            sqlite3_value_type(value) != SQLITE_NULL)
            AddToDigest(key, HashOf(value));
    }
    return key;
}

TKnownRows::TKnownRows(std::shared_ptr<sqlite3> connection, const TTableSource& source, TRowOrder& order)
    : Connection_(std::move(connection)), Source_(source), Order_(order),
      Reader_(Connection_, ReaderSql(source)), OtherTypes_(source.Columns.size()), Rows_(MostRows) {}

void TKnownRows::Forget() {
    for (TRow& known : Rows_)
        known.Number = -1;
    PushedOut_.Number = -1;
}

// Forgets all rows but the kept one, once they take too much memory.
void TKnownRows::MakeRoom() {
    if (Bytes_ <= MostBytes)
        return;
    std::swap(At(Kept_), PushedOut_);
    Rows_.assign(MostRows, {});
    Bytes_ = 0;
}

// When the row before is known, the caller probably goes from row to row: the next ones are read, too.
const TKnownRows::TRow& TKnownRows::ReadOn(int row) {
    MakeRoom();
    const bool goesOn = row > 0 && Find(row - 1);
    const int end = std::min(row + (goesOn ? RowsAtOnce : 1), Order_.Count());
    qint64 bytes = 0;
    int next = ReadRows(row, end, bytes);
    const auto isWanted = [&] { return next < end && !Find(next) && bytes <= BytesAtOnce; };
    if (isWanted()) {
        const TSqlTransaction together(Connection_, TSqlTransaction::Reading); // locks the file only once
        while (isWanted())
            next = ReadRows(next, end, bytes);
    }
    return At(row);
}

const TKnownRows::TRow& TKnownRows::ReadAgain(int row) {
    qint64 bytes = 0;
    ReadRows(row, row + 1, bytes);
    return At(row);
}

TRowDigest TKnownRows::DigestNow(int row) {
    TRow known = std::exchange(At(row), {});
    const auto putBack = qScopeGuard([&] { At(row) = std::move(known); });
    return ReadAgain(row).Digest;
}

const TVariant& TKnownRows::Value(int row, int column) {
    if (const TVariant& value = Row(row).Values[column]; !VarIsEmpty(value))
        return value;
    MakeRoom();
    Row(row);
    TVariant& value = At(row).Values[column];
    value = FromStored(Stored(Order_.IdAt(row), column), Source_.Columns[column].Type);
    Bytes_ += value.Kind() == TVarKind::Bytes ? value.ToBytes().size() : 0;
    return value;
}

TVariant TKnownRows::Stored(const TVariant& id, int column) const {
    TSqlStatement stored(
        Connection_,
        QString("SELECT %1 FROM %2 WHERE %3 = ?")
            .arg(QuotedSqlName(Source_.Columns[column].Name), QuotedSqlName(Source_.Table), Source_.IdName),
        {id});
    return stored.Step() ? stored.Value(0) : TVariant::Null();
}

// Reads rows with one SELECT, as far as their ids lie close together. Returns the number of the row behind
// them.
int TKnownRows::ReadRows(int row, int end, qint64& bytes) {
    const auto followsClosely = [this](int next) {
        const qint64 id = Order_.IdAt(next), before = Order_.IdAt(next - 1);
        return id > before && quint64(id) - quint64(before) <= GapToReadOver;
    };
    int last = row;
    while (last + 1 < end && followsClosely(last + 1))
        ++last;
    const auto letGo = qScopeGuard([this] { Reader_.Reset(); });
    Reader_.Bind(1, Order_.IdAt(row));
    Reader_.Bind(2, Order_.IdAt(last));
    while (row <= last && bytes <= BytesAtOnce) {
        const bool isRow = Reader_.Step();
        const qint64 id = isRow ? Reader_.Id() : 0;
        while (row <= last && (!isRow || Order_.IdAt(row) < id))
            ReadRow(row++, false, bytes);
        if (row <= last && Order_.IdAt(row) == id)
            ReadRow(row++, true, bytes);
    }
    return row;
}

// A record is told from others by its key, and without one by its texts.
struct TKnownRows::TDigests {
    quint64 Key = 0, Texts = 0, Rest = 0;

    quint64& Of(const TDbColumn& column, bool isNull) {
        return IsOfOwnKey(column) && !isNull ? Key : TellsWho(column) ? Texts : Rest;
    }
    TRowDigest OfRow() {
        if (Key)
            AddToDigest(Rest, std::exchange(Texts, Key));
        return {.Who = quint32(Texts) | 1, .Rest = quint32(Rest)};
    }
};

void TKnownRows::ReadRow(int row, bool isThere, qint64& bytes) {
    TRow& known = At(row);
    if (known.Number == Kept_ && row != Kept_)
        std::swap(known, PushedOut_);
    known.Number = row;
    known.Values.resize(Source_.Columns.size());
    TDigests digests;
    for (int i = 0; i < int(known.Values.size()); ++i) {
        known.Values[i] = isThere ? ReadColumn(i, digests, bytes) : TVariant::Null();
        if (!IsOfType(known.Values[i], Source_.Columns[i].Type))
            OtherTypes_[i] = true;
    }
    known.Digest = isThere ? digests.OfRow() : MissingRow;
    known.Key = isThere ? digests.Key : 0;
    if (Order_.SeenAt(row) == UnreadRow)
        Order_.SeenAt(row) = known.Digest;
}

TVariant TKnownRows::ReadColumn(int index, TDigests& digests, qint64& bytes) {
    const TDbColumn& column = Source_.Columns[index];
    sqlite3_value* value = sqlite3_column_value(Reader_.Handle(), index + 1);
    const int type = sqlite3_value_type(value);
    AddToDigest(digests.Of(column, type == SQLITE_NULL), HashOf(value));
    if (type == SQLITE_TEXT || type == SQLITE_BLOB) { // sqlite3_value_bytes turns numbers into texts
        bytes += sqlite3_value_bytes(value);
        Bytes_ += sqlite3_value_bytes(value);
    }
    const bool isLeft = IsPicture(column) && type != SQLITE_NULL;
    return isLeft ? TVariant() : FromStored(SqlValue(value), column.Type);
}
