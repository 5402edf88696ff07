#include "TableRows.h"

#include "SqlTransaction.h"

#include <QScopeGuard>
#include <sqlite3.h>

#include <numeric>

namespace {

constexpr int KnownRows = 1024;
constexpr int RowsAtOnce = 64;
constexpr qint64 BytesAtOnce = 1'000'000;
constexpr qint64 MostKnownBytes = 32'000'000;
constexpr size_t SeenEmpty = 2;      // of a row that had gone; other digests are odd
constexpr quint64 GapToReadOver = 8; // deleted or hidden rows, which cost less than a statement of its own

// Lets a statement go at the end, however that comes.
class TRunning {
public:
    explicit TRunning(TSqlStatement& statement) : Statement_(statement) { Statement_.Reset(); }
    ~TRunning() { Statement_.Reset(); }
    TRunning(const TRunning&) = delete;
    TRunning& operator=(const TRunning&) = delete;

private:
    TSqlStatement& Statement_;
};

// Who begins to type shall not wait for others to end their writing.
class TImpatience {
public:
    explicit TImpatience(const std::shared_ptr<sqlite3>& connection) : Connection_(connection.get()) {
        TSqlStatement patience(connection, "PRAGMA busy_timeout");
        patience.Step();
        Patience_ = sqlite3_column_int(patience.Handle(), 0);
        sqlite3_busy_timeout(Connection_, 0);
    }
    ~TImpatience() { sqlite3_busy_timeout(Connection_, Patience_); }
    TImpatience(const TImpatience&) = delete;
    TImpatience& operator=(const TImpatience&) = delete;

private:
    sqlite3* const Connection_;
    int Patience_ = 0;
};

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

// Read only when somebody asks for it.
bool IsPicture(const TDbColumn& column) {
    return column.Type == ftBlob || column.Type == ftGraphic;
}

// The places go up.
template <class T>
void EraseAt(std::vector<T>& items, const std::vector<int>& places) {
    auto to = items.begin() + places.front();
    for (size_t i = 0; i < places.size(); ++i)
        to = std::move(items.begin() + places[i] + 1,
                       i + 1 < places.size() ? items.begin() + places[i + 1] : items.end(), to);
    items.erase(to, items.end());
}

size_t AddToDigest(size_t digest, size_t hash) {
    const size_t mixed = (digest ^ hash) * 0x9E3779B97F4A7C15;
    return mixed ^ mixed >> 32;
}

} // namespace

ERecordChanged::ERecordChanged(qint64 id)
    : EDatabaseError(
          "The record was changed elsewhere meanwhile. Press Esc to see it as it is now, then try again."),
      Id(id) {}

TTableRows::TTableRows(std::shared_ptr<sqlite3> connection, TTableSource source)
    : Connection_(std::move(connection)), Source_(std::move(source)), Known_(KnownRows) {
    QStringList names{Source_.IdName};
    for (const TDbColumn& column : Source_.Columns)
        names << QString(IsPicture(column) ? "length(%1)" : "%1").arg(QuotedSqlName(column.Name));
    Reader_ = std::make_unique<TSqlStatement>(
        Connection_, QString("SELECT %1 FROM %2 WHERE %3 BETWEEN ? AND ? ORDER BY %3")
                         .arg(names.join(", "), QuotedSqlName(Source_.Table), Source_.IdName));
    Versions_ = std::make_unique<TSqlStatement>(
        Connection_, "SELECT data_version, schema_version FROM pragma_data_version, pragma_schema_version");
}

TTableRows::~TTableRows() {
    Reader_.reset();
    if (Source_.Temporary) {
        const QString sql = "DROP TABLE temp." + QuotedSqlName(Source_.Table);
        sqlite3_exec(Connection_.get(), sql.toUtf8().constData(), nullptr, nullptr, nullptr);
    }
}

// Which rows, in which order

void TTableRows::SetOrder(const QString& columns) {
    QStringList names;
    for (const QString& name : columns.split(';', Qt::SkipEmptyParts)) {
        const auto column =
            std::find_if(Source_.Columns.begin(), Source_.Columns.end(), [&](const TDbColumn& each) {
                return each.Name.compare(name.trimmed(), Qt::CaseInsensitive) == 0;
            });
        if (column == Source_.Columns.end())
            throw EDatabaseError(QString("Field '%1' not found").arg(name.trimmed()));
        names << QuotedSqlName(column->Name);
    }
    Order_ = names.join(", ");
}

void TTableRows::SetFilter(TSqlCondition filter) {
    Filter_ = std::move(filter);
}

QString TTableRows::Select(const QString& what, const TSqlCondition& condition) const {
    QStringList tests;
    for (const QString& text : {Filter_.Text, condition.Text})
        if (!text.isEmpty())
            tests << '(' + text + ')';
    return "SELECT " + what + " FROM " + QuotedSqlName(Source_.Table) +
           (tests.isEmpty() ? QString() : " WHERE " + tests.join(" AND ")) + " ORDER BY " +
           (Order_.isEmpty() ? QString() : Order_ + ", ") + Source_.IdName;
}

std::vector<TVariant> TTableRows::FilterValues(const TSqlCondition& condition) const {
    std::vector<TVariant> values = Filter_.Values;
    values.insert(values.end(), condition.Values.begin(), condition.Values.end());
    return values;
}

void TTableRows::Read() {
    const TWrites writes = OthersWrites();
    TSqlStatement select(Connection_, Select(Source_.IdName));
    select.Bind(Filter_.Values);
    std::vector<qint64> ids;
    while (select.Step())
        ids.push_back(select.Id());
    WritesRead_ = writes;
    Ids_ = std::move(ids);
    Seen_.assign(Ids_.size(), 0);
    Places_.clear();
    ForgetRows();
    OthersMayDiffer_ = false;
    Changes_.AddAll();
}

void TTableRows::MakePlaces() {
    if (Places_.size() == Ids_.size())
        return;
    Places_.resize(Ids_.size());
    std::iota(Places_.begin(), Places_.end(), 0);
    std::sort(Places_.begin(), Places_.end(), [this](int a, int b) { return Ids_[a] < Ids_[b]; });
}

// Where it is, or would be when the order is that of the ids.
int TTableRows::PlaceForId(qint64 id) {
    if (Order_.isEmpty())
        return int(std::lower_bound(Ids_.begin(), Ids_.end(), id) - Ids_.begin());
    MakePlaces();
    const auto place = std::lower_bound(Places_.begin(), Places_.end(), id,
                                        [this](int each, qint64 wanted) { return Ids_[each] < wanted; });
    return place == Places_.end() ? Count() : *place;
}

int TTableRows::PlaceOf(qint64 id) {
    const int place = PlaceForId(id);
    return place < Count() && Ids_[place] == id ? place : -1;
}

// A query's rows are numbered anew each time. They are known by their keys; without any, by all that isn't
// computed, as what a sum is grouped by. Of several the nearest counts.
int TTableRows::PlaceOfRecord(const TTableRows& earlier, int place) {
    if (place < 0 || place >= earlier.Count())
        return -1;
    if (!Source_.Temporary)
        return PlaceOf(earlier.IdAt(place));
    if (Connection_ != earlier.Connection_) // which has the earlier result
        return -1;
    const auto isKey = [](const TDbColumn& column) { return column.IsKey; };
    const bool hasKeys = std::ranges::any_of(Source_.Columns, isKey);
    QStringList same;
    for (const TDbColumn& column : Source_.Columns)
        if (hasKeys ? column.IsKey : !column.Computed)
            same << QString("now.%1 IS earlier.%1").arg(QuotedSqlName(column.Name));
    if (same.isEmpty())
        return -1;
    try {
        TSqlStatement found(
            Connection_,
            QString("SELECT now.%1 FROM temp.%2 AS now, temp.%3 AS earlier WHERE earlier.%4 = ? AND %5"
                    " ORDER BY abs(now.%1 - earlier.%4)")
                .arg(Source_.IdName, QuotedSqlName(Source_.Table), QuotedSqlName(earlier.Source_.Table),
                     earlier.Source_.IdName, same.join(" AND ")));
        found.Bind(1, earlier.IdAt(place));
        while (found.Step())
            if (const int now = PlaceOf(found.Id()); now >= 0)
                return now;
    } catch (const EDatabaseError&) { // the program has taken back the transaction that held it
    }
    return -1;
}

int TTableRows::Find(const TSqlCondition& condition) {
    TSqlStatement select(Connection_, Select(Source_.IdName, condition));
    select.Bind(FilterValues(condition));
    while (select.Step()) // others may have added rows that aren't shown yet
        if (const int place = PlaceOf(select.Id()); place >= 0)
            return place;
    return -1;
}

// Their values

void TTableRows::ForgetRows() {
    for (TKnownRow& known : Known_)
        known.Place = -1;
}

// Who goes on to the next row will want others behind it, too.
const TTableRows::TRow& TTableRows::Row(int place) {
    TKnownRow& known = Known(place);
    if (known.Place == place)
        return known.Values;
    const bool goesOn = place > 0 && Known(place - 1).Place == place - 1;
    if (KnownBytes_ > MostKnownBytes) {
        for (TKnownRow& each : Known_)
            each = {};
        KnownBytes_ = 0;
    }
    const int end = std::min(place + (goesOn ? RowsAtOnce : 1), Count());
    qint64 bytes = 0;
    int next = ReadRows(place, end, bytes);
    const auto isWanted = [&] { return next < end && Known(next).Place != next && bytes <= BytesAtOnce; };
    if (isWanted()) {
        const TSqlTransaction together(Connection_, TSqlTransaction::Reading); // opens the file once
        while (isWanted())
            next = ReadRows(next, end, bytes);
    }
    return known.Values;
}

const TVariant& TTableRows::Value(int place, int column) {
    Row(place);
    TVariant& value = Known(place).Values[column];
    if (VarIsEmpty(value)) {
        TSqlStatement picture(Connection_, "SELECT " + QuotedSqlName(Source_.Columns[column].Name) +
                                               " FROM " + QuotedSqlName(Source_.Table) + " WHERE " +
                                               Source_.IdName + " = ?");
        picture.Bind(1, Ids_[place]);
        value =
            picture.Step() ? FromStored(picture.Value(0), Source_.Columns[column].Type) : TVariant::Null();
        if (value.Kind() == TVarKind::Bytes)
            KnownBytes_ += value.ToBytes().size();
    }
    return value;
}

void TTableRows::Remember(int place) {
    if (Known(place).Place == place)
        return;
    try {
        const TImpatience impatience(Connection_);
        Row(place);
    } catch (const EDatabaseError&) { // who needs it will read it later
    }
}

// Those whose ids lie close together come from one statement. Answers the place behind them.
int TTableRows::ReadRows(int place, int end, qint64& bytes) {
    int last = place;
    while (last + 1 < end && quint64(Ids_[last + 1]) - quint64(Ids_[last]) <= GapToReadOver) // going up
        ++last;
    const TRunning running(*Reader_);
    Reader_->Bind(1, Ids_[place]);
    Reader_->Bind(2, Ids_[last]);
    while (place <= last && bytes <= BytesAtOnce) {
        const bool isRow = Reader_->Step();
        const qint64 id = isRow ? Reader_->Id() : 0;
        while (place <= last && (!isRow || Ids_[place] < id))
            ReadRow(place++, false, bytes);
        if (place <= last && Ids_[place] == id)
            ReadRow(place++, true, bytes);
    }
    return place;
}

void TTableRows::ReadRow(int place, bool isThere, qint64& bytes) {
    TKnownRow& known = Known(place);
    known.Place = place;
    known.Digest = 0;
    known.Values.resize(Source_.Columns.size());
    for (int i = 0; i < int(known.Values.size()); ++i) {
        if (!isThere) {
            known.Values[i] = TVariant::Null();
            continue;
        }
        sqlite3_value* value = sqlite3_column_value(Reader_->Handle(), i + 1);
        known.Digest = AddToDigest(known.Digest, HashOf(value));
        if (sqlite3_value_type(value) >= SQLITE_TEXT) { // a number would be made a text to be counted
            bytes += sqlite3_value_bytes(value);
            KnownBytes_ += sqlite3_value_bytes(value);
        }
        const bool isLeft = IsPicture(Source_.Columns[i]) && sqlite3_value_type(value) != SQLITE_NULL;
        known.Values[i] = isLeft ? TVariant() : FromStored(SqlValue(value), Source_.Columns[i].Type);
    }
    known.Digest |= isThere; // which is never 0
    if (Seen_[place] == 0)
        Seen_[place] = isThere ? known.Digest : SeenEmpty;
}

// Editing

// Changes with what other programs write, with VACUUM, and with what other datasets of this program write.
TTableRows::TWrites TTableRows::OthersWrites() {
    const TRunning running(*Versions_);
    Versions_->Step();
    return {sqlite3_column_int(Versions_->Handle(), 0), sqlite3_column_int(Versions_->Handle(), 1),
            sqlite3_total_changes(Connection_.get()) - OwnWrites_};
}

// What it reads is seen from now on. Nobody had seen a row without a digest. One that has gone is no other,
// but another may take its place.
void TTableRows::CheckSeen(int place, size_t seen) {
    if (OthersWrites() == WritesRead_)
        return;
    qint64 bytes = 0;
    ReadRows(place, place + 1, bytes);
    const size_t now = Known(place).Digest;
    if (now == 0)
        return;
    Seen_[place] = now;
    if (seen != 0 && now != seen)
        throw ERecordChanged(Ids_[place]);
}

const TTableRows::TRow& TTableRows::RowToEdit(int place) {
    const TKnownRow& known = Known(place);
    const bool wasKnown = known.Place == place;
    const size_t seen = SeenByEdit_ = Seen_[place];
    try {
        const TImpatience impatience(Connection_);
        qint64 bytes = 0;
        ReadRows(place, place + 1, bytes);
        CheckSeen(place, seen);
    } catch (const ERecordChanged&) {
        throw;
    } catch (const EDatabaseError&) {
        if (wasKnown)
            return known.Values;
        throw;
    }
    if (known.Digest == 0)
        throw EDatabaseError("The record has been deleted");
    SeenByEdit_ = Seen_[place] = known.Digest;
    for (int i = 0; i < int(Source_.Columns.size()); ++i)
        Value(place, i);
    return known.Values;
}

// Answers which rows of the table it wrote: triggers and keys can add others to its own.
std::set<qint64> TTableRows::Write(TSqlStatement& statement) {
    struct TWatch {
        const QByteArray Table;
        std::set<qint64> Rows;
        bool TakesBack = false; // a trigger deletes what was just written
    } watch{Source_.Table.toUtf8(), {}};
    const auto note = [](void* to, int operation, const char*, const char* table, sqlite3_int64 id) {
        auto& [name, rows, takesBack] = *static_cast<TWatch*>(to);
        if (sqlite3_stricmp(table, name) != 0)
            return;
        const bool isNew = rows.insert(id).second;
        takesBack |= operation == SQLITE_DELETE && !isNew;
    };
    sqlite3* connection = Connection_.get();
    const int before = sqlite3_total_changes(connection);
    sqlite3_update_hook(connection, note, &watch);
    const auto done = qScopeGuard([&] { sqlite3_update_hook(connection, nullptr, nullptr); });
    statement.Step();
    OwnWrites_ += sqlite3_total_changes(connection) - before; // also those of triggers
    OthersMayDiffer_ |= watch.TakesBack;
    for (const qint64 id : watch.Rows)
        Changes_.Add(id);
    return watch.Rows;
}

// Of what the rows are ordered by, which isn't only what the user changes.
size_t TTableRows::OrderDigest(qint64 id) const {
    if (Order_.isEmpty())
        return 0;
    TSqlStatement row(Connection_, "SELECT " + Order_ + " FROM " + QuotedSqlName(Source_.Table) + " WHERE " +
                                       Source_.IdName + " = ?");
    row.Bind(1, id);
    size_t digest = 0;
    if (row.Step())
        for (int i = 0; i < sqlite3_column_count(row.Handle()); ++i)
            digest = AddToDigest(digest, HashOf(sqlite3_column_value(row.Handle(), i)));
    return digest;
}

std::set<qint64> TTableRows::Run(const QString& sql, const std::vector<TChange>& changes,
                                 const TVariant& id) {
    TSqlStatement statement(Connection_, sql);
    int place = 0;
    for (const TChange& change : changes)
        statement.Bind(++place, ToStored(change.Value, Source_.Columns[change.Column].Type));
    if (!VarIsEmpty(id))
        statement.Bind(++place, id);
    const std::set<qint64> written = Write(statement);
    if (sqlite3_changes(Connection_.get()) == 0) {
        OthersMayDiffer_ = true;
        throw EDatabaseError("Nothing was saved: the record has been deleted, or the database refused it");
    }
    return written;
}

qint64 TTableRows::Insert(const std::vector<TChange>& changes) {
    QStringList names, marks;
    for (const TChange& change : changes) {
        names << QuotedSqlName(Source_.Columns[change.Column].Name);
        marks << "?";
    }
    const QString values =
        names.isEmpty() ? " DEFAULT VALUES" : " (" + names.join(", ") + ") VALUES (" + marks.join(", ") + ")";
    TSqlTransaction transaction(Connection_, TSqlTransaction::Writing);
    const std::set<qint64> written = Run("INSERT INTO " + QuotedSqlName(Source_.Table) + values, changes, {});
    const qint64 id = sqlite3_last_insert_rowid(Connection_.get());
    transaction.Commit();
    OthersMayDiffer_ |= Source_.ReplacesRecords || written != std::set{id};
    return id;
}

qint64 TTableRows::Update(int place, const std::vector<TChange>& changes) {
    if (changes.empty())
        return Ids_[place];
    QStringList settings;
    qint64 newId = Ids_[place];
    for (const TChange& change : changes) {
        settings << QuotedSqlName(Source_.Columns[change.Column].Name) + " = ?";
        if (Source_.Columns[change.Column].Type == ftAutoInc && !VarIsNull(change.Value))
            newId = change.Value.ToInt64();
    }
    TSqlTransaction transaction(Connection_, TSqlTransaction::Writing);
    CheckSeen(place, SeenByEdit_);
    const size_t order = OrderDigest(Ids_[place]);
    const std::set<qint64> written = Run("UPDATE " + QuotedSqlName(Source_.Table) + " SET " +
                                             settings.join(", ") + " WHERE " + Source_.IdName + " = ?",
                                         changes, Ids_[place]);
    const bool hasMoved = OrderDigest(newId) != order;
    transaction.Commit();
    OthersMayDiffer_ |= hasMoved || Source_.ReplacesRecords || written != std::set{newId};
    return newId;
}

void TTableRows::Delete(const std::vector<int>& places) {
    TSqlTransaction transaction(Connection_, TSqlTransaction::Writing);
    TSqlStatement remove(Connection_,
                         "DELETE FROM " + QuotedSqlName(Source_.Table) + " WHERE " + Source_.IdName + " = ?");
    bool othersMayDiffer = false;
    for (const int place : places) {
        CheckSeen(place, Seen_[place]);
        const TRunning running(remove);
        remove.Bind(1, Ids_[place]);
        const std::set<qint64> written = Write(remove);
        const bool isKept = sqlite3_changes(Connection_.get()) == 0 && IsThere(place);
        if (isKept && written.empty())
            throw EDatabaseError("Nothing was deleted: the database refused it");
        othersMayDiffer |= isKept || written.size() > 1;
    }
    transaction.Commit();
    OthersMayDiffer_ |= othersMayDiffer;
    RemovePlaces(places);
}

// A trigger can keep a row from being deleted, and only mark it so.
bool TTableRows::IsThere(int place) {
    qint64 bytes = 0;
    ReadRows(place, place + 1, bytes);
    return Known(place).Digest != 0;
}

// The place of what was written

bool TTableRows::Passes(qint64 id) const {
    if (Filter_.Text.isEmpty())
        return true;
    const TSqlCondition isIt{Source_.IdName + " = ?", {id}};
    TSqlStatement test(Connection_, Select("1", isIt));
    test.Bind(FilterValues(isIt));
    return test.Step();
}

void TTableRows::RemovePlaces(std::vector<int> places) {
    std::ranges::sort(places);
    EraseAt(Ids_, places);
    EraseAt(Seen_, places);
    std::erase_if(Places_, [&](int each) { return std::ranges::binary_search(places, each); });
    for (int& each : Places_)
        each -= int(std::ranges::lower_bound(places, each) - places.begin());
    ForgetRows();
}

// What was written is known, and what went with it. Only what other programs write isn't.
void TTableRows::ReadAfterWriting() {
    const TWrites writes = WritesRead_;
    const std::vector<qint64> ids = Ids_;
    const std::vector<size_t> seen = Seen_;
    const TRowChanges written = TakeChanges();
    Changes_.AddAll();
    Read();
    if (writes[0] != WritesRead_[0] || writes[1] != WritesRead_[1])
        return;
    Changes_ = written;
    WritesRead_ = writes;
    KeepSeen(ids, seen);
}

// The other rows are still shown as they were seen before. Notes those that were replaced.
void TTableRows::KeepSeen(const std::vector<qint64>& ids, const std::vector<size_t>& seen) {
    const auto isKnown = [this](qint64 id) { return std::ranges::binary_search(Changes_.Ids(), id); };
    int old = 0, now = 0;
    while (!Changes_.All() && (old < int(ids.size()) || now < Count())) {
        const bool hasOld = old < int(ids.size()), hasNow = now < Count();
        if (hasOld && isKnown(ids[old]))
            ++old;
        else if (hasNow && isKnown(Ids_[now]))
            ++now;
        else if (hasOld && hasNow && ids[old] == Ids_[now])
            Seen_[now++] = seen[old++];
        else if (hasOld && PlaceOf(ids[old]) < 0)
            Changes_.Add(ids[old++]);
        else
            Changes_.AddAll();
    }
}

bool TTableRows::SettleOthers() {
    if (!OthersMayDiffer_)
        return false;
    ReadAfterWriting();
    return true;
}

bool TTableRows::Settle(int place, qint64 id) {
    if (place >= 0 && Ids_[place] == id && !OthersMayDiffer_) {
        Known(place).Place = -1;
        Seen_[place] = 0;
        if (Passes(id))
            return false;
    }
    if (!Order_.isEmpty() || OthersMayDiffer_) {
        ReadAfterWriting();
        return true;
    }
    if (place >= 0)
        RemovePlaces({place});
    if (!Passes(id))
        return true;
    const int newPlace = PlaceForId(id);
    const bool wasOthers = newPlace < Count() && Ids_[newPlace] == id; // whom somebody has deleted
    if (wasOthers) {
        Changes_.AddAll();
        Seen_[newPlace] = 0;
    } else {
        Ids_.insert(Ids_.begin() + newPlace, id);
        Seen_.insert(Seen_.begin() + newPlace, 0);
    }
    ForgetRows();
    return wasOthers || (place >= 0 && place != newPlace);
}
