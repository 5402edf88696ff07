#include "TableRows.h"

#include "SqlTransaction.h"
#include "Text.h"

#include <QScopeGuard>
#include <sqlite3.h>

#include <optional>

namespace {

// While it lives, SQLite doesn't wait for other programs' writes but raises at once: typing must not stall.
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

// Of all open datasets, for SQLite's hooks.
std::vector<TTableRows*>& AllRows() {
    static std::vector<TTableRows*> rows;
    return rows;
}

// The text "7" isn't the number 7.
bool IsSame(const TVariant& a, const TVariant& b) {
    return a.Kind() == b.Kind() && a == b;
}

bool HasOwnKey(const std::map<qint64, std::set<quint64>>& ownKeys, qint64 id, quint64 key) {
    const auto keys = ownKeys.find(id);
    return keys != ownKeys.end() && keys->second.contains(key);
}

} // namespace

ERecordChanged::ERecordChanged(qint64 id)
    : EDatabaseError(
          "The record was changed elsewhere meanwhile. Press Esc to see it as it is now, then try again."),
      Id(id) {}

TTableRows::TTableRows(std::shared_ptr<sqlite3> connection, TTableSource source)
    : Connection_(std::move(connection)), Source_(std::move(source)), TableName_(Source_.Table.toUtf8()),
      Known_(Connection_, Source_, Order_) {
    const TSqlStatement ids = SelectIds({});
    DatabaseName_ = sqlite3_column_database_name(ids.Handle(), 0);
    AllRows().push_back(this);
    sqlite3_preupdate_hook(Connection_.get(), NoteWrite, nullptr);
    sqlite3_commit_hook(Connection_.get(), NoteCommit, Connection_.get());
    sqlite3_rollback_hook(Connection_.get(), NoteRollback, Connection_.get());
}

TTableRows::~TTableRows() {
    std::erase(AllRows(), this);
    if (Source_.Temporary) {
        const QString sql = "DROP TABLE temp." + QuotedSqlName(Source_.Table);
        sqlite3_exec(Connection_.get(), sql.toUtf8().constData(), nullptr, nullptr, nullptr);
    }
}

// Which rows, in which order

void TTableRows::SetOrder(const QString& columns) {
    QStringList names;
    for (const QString& name : columns.split(';', Qt::SkipEmptyParts)) {
        const TDbColumn* column = FindColumn(Source_.Columns, name.trimmed());
        if (!column)
            throw EDatabaseError(QString("Field '%1' not found").arg(name.trimmed()));
        names << QuotedSqlName(column->Name);
    }
    OrderBy_ = names.join(", ");
}

void TTableRows::SetFilter(TSqlCondition filter) {
    Filter_ = std::move(filter);
}

// The ids of the rows that pass the filter and the condition, in order, and more columns.
TSqlStatement TTableRows::SelectIds(const TSqlCondition& condition, const QStringList& more) const {
    QStringList tests{"1"};
    std::vector<TVariant> values;
    for (const TSqlCondition* each : {&Filter_, &condition})
        if (!each->Text.isEmpty()) {
            tests << '(' + each->Text + ')';
            values.insert(values.end(), each->Values.begin(), each->Values.end());
        }
    const QString order = OrderBy_.isEmpty() ? QString() : OrderBy_ + ", ";
    return {Connection_,
            "SELECT " + (QStringList(Source_.IdName) + more).join(", ") + " FROM " +
                QuotedSqlName(Source_.Table) + " WHERE " + tests.join(" AND ") + " ORDER BY " + order +
                Source_.IdName,
            values};
}

int TTableRows::FileVersion() const {
    TSqlStatement version(Connection_, "PRAGMA data_version");
    version.Step();
    return int(version.Id());
}

void TTableRows::Read() {
    const int version = FileVersion();
    const QStringList keyNames = KeyNames(Source_);
    TSqlStatement select = SelectIds({}, keyNames);
    std::vector<qint64> ids;
    std::vector<quint64> keys;
    while (select.Step()) {
        ids.push_back(select.Id());
        if (!keyNames.isEmpty())
            keys.push_back(HashOfKey(select));
    }
    VersionRead_ = version;
    Order_.Assign(std::move(ids), std::move(keys), !IsOrdered());
    Known_.Forget();
    NoteSettled(TRowChanges::OfAll(), TRowChanges::OfAll());
    EndSettling();
    Changes_.AddAll();
}

std::vector<qint64> TTableRows::IdsFrom(int row, int count) const {
    return Ids_.OfRows(Order_.IdsFrom(row, count));
}

int TTableRows::RowOf(qint64 id) const {
    const std::optional<qint64> rowId = Ids_.RowWith(id);
    return rowId ? Order_.RowOf(*rowId) : -1;
}

// A record keeps its id by its key, also while the filter hides it, and no other one gets that.
void TTableRows::ReadAfter(const TTableRows& earlier) {
    if (KeyNames(Source_).isEmpty())
        return Read();
    const TRowOrder before = earlier.Order_;
    const TOwnKeys ownKeys = earlier.OwnKeys_;
    TRecordIds ids = earlier.Ids_;
    const std::vector<TAbsent> longAbsent = earlier.Absent_;
    std::vector<TAbsent> absent;
    Read();
    std::vector<bool> stays(Count()); // whether the row has the same record as before
    for (int old = 0; old < before.Count(); ++old) {
        const qint64 rowId = before.IdAt(old);
        const quint64 key = before.KeyAt(old);
        const int row = Order_.RowOf(rowId);
        if (row >= 0 && (key == Order_.KeyAt(row) || HasOwnKey(ownKeys, ids.OfRow(rowId), Order_.KeyAt(row))))
            stays[row] = true;
        else if (key != 0) // records without one can't be told apart
            absent.push_back({key, ids.OfRow(rowId)});
    }
    absent.insert(absent.end(), longAbsent.begin(), longAbsent.end());
    std::ranges::stable_sort(absent, {}, &TAbsent::Key);
    const auto older = std::ranges::unique(absent, {}, &TAbsent::Key); // records that had the same key before
    absent.erase(older.begin(), older.end());
    for (int row = 0; row < Count(); ++row) {
        if (stays[row])
            continue;
        const qint64 rowId = Order_.IdAt(row);
        const quint64 key = Order_.KeyAt(row);
        const int old = before.RowOf(rowId);
        const auto known = std::ranges::lower_bound(absent, key, {}, &TAbsent::Key);
        if (key != 0 && known != absent.end() && known->Key == key && !known->IsBack) {
            ids.Set(rowId, known->Id);
            known->IsBack = true;
        } else if (old < 0 ? !absent.empty() : before.KeyAt(old) != 0) {
            ids.SetNew(rowId);
        }
    }
    std::erase_if(absent, [](const TAbsent& each) { return each.IsBack; });
    Absent_ = std::move(absent);
    Ids_ = std::move(ids);
}

// A query's rows get new ids each time, so the record is found by its keys; without keys, by all columns that
// aren't computed, as those of GROUP BY. Of several such rows, the nearest counts.
int TTableRows::RowOfRecord(const TTableRows& earlier, int row) const {
    if (row < 0)
        return -1;
    if (!Source_.Temporary)
        return RowOf(earlier.IdAt(row));
    // The earlier table is gone if its connection was closed or the transaction that made it rolled back.
    const bool isThere =
        sqlite3_table_column_metadata(Connection_.get(), "temp", earlier.Source_.Table.toUtf8().constData(),
                                      nullptr, nullptr, nullptr, nullptr, nullptr, nullptr) == SQLITE_OK;
    const auto isKey = [](const TDbColumn& column) { return column.IsKey; };
    const bool hasKeys = std::ranges::any_of(Source_.Columns, isKey);
    QString same;
    for (const TDbColumn& column : Source_.Columns)
        if (hasKeys ? column.IsKey : !column.Computed)
            same += QString(" AND now.%1 IS earlier.%1").arg(QuotedSqlName(column.Name));
    if (!isThere)
        return -1;
    TSqlStatement found(Connection_,
                        QString("SELECT now.%1 FROM temp.%2 AS now, temp.%3 AS earlier WHERE earlier.%4 = ?%5"
                                " ORDER BY abs(now.%1 - earlier.%4)")
                            .arg(Source_.IdName, QuotedSqlName(Source_.Table),
                                 QuotedSqlName(earlier.Source_.Table), earlier.Source_.IdName, same),
                        {earlier.Order_.IdAt(row)});
    while (found.Step())
        if (const int now = Order_.RowOf(found.Id()); now >= 0)
            return now;
    return -1;
}

int TTableRows::Find(const TSqlCondition& condition, bool isImpatient) {
    std::optional<TImpatience> impatience;
    if (isImpatient)
        impatience.emplace(Connection_);
    TSqlStatement select = SelectIds(condition);
    while (select.Step()) // other programs may have added rows that aren't shown yet
        if (const int row = Order_.RowOf(select.Id()); row >= 0)
            return row;
    return -1;
}

// When another program has changed the row since it was shown, moving the cursor there shows the new values.
void TTableRows::Remember(int row) {
    Known_.Keep(row);
    const TKnownRows::TRow* known = Known_.Find(row);
    if (known && known->Digest == Order_.SeenAt(row))
        return; // nearly always, so that a walk through all records doesn't query the database for each
    try {
        const TImpatience impatience(Connection_);
        const TRowDigest now = Known_.Row(row).Digest, seen = Order_.SeenAt(row);
        if (now != seen && now != MissingRow && (now.Who == seen.Who || IsIdKept(row)))
            NoteChange(IdAt(row));
    } catch (const EDatabaseError&) { // another program writes: the row is read when it is needed
    }
}

void TTableRows::NoteChange(qint64 id) {
    Changes_.Add(id);
    const int row = RowOf(id);
    if (row < 0)
        return;
    const TKnownRows::TRow* known = Known_.Find(row);
    Order_.SeenAt(row) = known ? known->Digest : UnreadRow;
}

// Editing

// Whether the row's id can't have passed to a stranger. SQLite reuses an id only when its record and all with
// greater ids are deleted; a record with a greater id that is as it was seen proves that they aren't.
bool TTableRows::IsIdKept(int row) {
    constexpr int mostTried = 100; // each may have been changed, too
    if (Source_.Reuse != TIdReuse::AfterLast)
        return Source_.Reuse == TIdReuse::Never;
    for (int i = 0, later = Order_.NextById(row); i < mostTried && later >= 0; ++i) {
        const TRowDigest seen = Order_.SeenAt(later);
        if (seen != UnreadRow && seen != MissingRow && Known_.DigestNow(later) == seen)
            return true;
        later = Order_.NextById(later);
    }
    return false;
}

bool TTableRows::OthersHave(int row, const std::vector<int>& columns) const {
    QString sql = QString("SELECT 1 FROM %1 AS one, %1 AS other WHERE one.%2 = ? AND other.%2 <> one.%2")
                      .arg(QuotedSqlName(Source_.Table), Source_.IdName);
    for (const int column : columns)
        sql += QString(" AND other.%1 IS one.%1").arg(QuotedSqlName(Source_.Columns[column].Name));
    return TSqlStatement(Connection_, sql, {Order_.IdAt(row)}).Step();
}

// Whether a row that has changed is still the record that was seen. It is if its key is unchanged, or if its
// id can't have passed to a stranger. Else all its texts or two thirds of its values must be unchanged, and
// no other record may have the same ones.
TTableRows::TSameness TTableRows::Compare(int row, const TValues& seen) {
    std::vector<int> left, textsLeft;
    int changed = 0;
    bool hasKey = false, hasOtherText = false;
    for (int i = 0; i < int(seen.size()); ++i) {
        const TDbColumn& column = Source_.Columns[i];
        if (column.Type == ftAutoInc || VarToStr(seen[i]).isEmpty())
            continue; // the id itself, or an empty value, which a stranger may have, too
        if (IsSame(Value(row, i), seen[i])) {
            hasKey |= column.IsKey;
            left.push_back(i);
            if (TellsWho(column))
                textsLeft.push_back(i);
        } else {
            if (column.IsKey)
                return TSameness::Stranger;
            hasOtherText |= TellsWho(column);
            ++changed;
        }
    }
    if (changed == 0 || hasKey || IsIdKept(row)) // but if nothing is left, the user can't be certain
        return left.empty() ? TSameness::Likely : TSameness::Certain;
    const bool hasItsTexts = !hasOtherText && !textsLeft.empty() && !OthersHave(row, textsLeft);
    const bool hasMost = int(left.size()) >= 2 * changed && !OthersHave(row, left);
    return hasItsTexts || hasMost ? TSameness::Likely : TSameness::Stranger;
}

// A deleted row passes here: writing into it fails by itself.
void TTableRows::CheckUnchanged(int row, const TValues& seen, const std::vector<TChange>& changes) {
    if (Known_.ReadAgain(row).Digest == MissingRow) {
        Written_.Add(Order_.IdAt(row));
        return CheckGone({row});
    }
    if (Compare(row, seen) == TSameness::Stranger)
        RefuseMoved(row);
    const auto isAsSeen = [&](const TChange& change) {
        return IsSame(Value(row, change.Column), seen[change.Column]);
    };
    if (!std::ranges::all_of(changes, isAsSeen))
        throw ERecordChanged(IdAt(row));
}

// A row that is already deleted passes, and answers false. Of one that nobody has seen, only the key is
// known.
bool TTableRows::CheckSeen(int row) {
    const TKnownRows::TRow& now = Known_.ReadAgain(row);
    if (now.Digest == MissingRow)
        return false;
    if (now.Digest != Order_.SeenAt(row) || !HasKey(row, now.Key))
        throw ERecordChanged(IdAt(row));
    return true;
}

// Records whose rows were deleted may still be there: REPLACE gives them other rows.
void TTableRows::CheckGone(const std::vector<int>& rows) {
    if (rows.empty() || KeyNames(Source_).isEmpty())
        return;
    TTableRows now(Connection_, Source_);
    now.ReadAfter(*this);
    for (const int row : rows)
        if (now.RowOf(IdAt(row)) >= 0)
            RefuseMoved(row);
}

// The record may have another row now, which Settle() finds.
void TTableRows::RefuseMoved(int row) {
    Written_.AddAll();
    throw ERecordChanged(IdAt(row));
}

TTableRows::TValues TTableRows::ValuesToEdit(int row) {
    const TKnownRows::TRow* found = Known_.Find(row);
    const auto known = found ? std::optional(*found) : std::nullopt;
    try {
        const TImpatience impatience(Connection_);
        Known_.ReadAgain(row);
        if (const int later = Order_.NextById(row); later >= 0)
            Known_.Row(later); // for IsIdKept
    } catch (const EDatabaseError&) {
        if (known)
            return known->Values;
        throw;
    }
    const TRowDigest now = Known_.Row(row).Digest, seen = Order_.SeenAt(row);
    if (now == MissingRow) {
        CheckGone({row});
        throw EDatabaseError("The record has been deleted");
    }
    const bool isAsSeen = known && known->Digest == seen;
    if (seen != now) {
        // If the key or the texts differ, it must be certain: else the user sees the record first.
        const TSameness least = now.Who == seen.Who ? TSameness::Likely : TSameness::Certain;
        if (!isAsSeen || Compare(row, known->Values) < least)
            throw ERecordChanged(IdAt(row));
        NoteChange(IdAt(row));
    }
    return isAsSeen ? known->Values : Values(row);
}

// Other programs may compare the column's dates and times as texts. So a new one gets the format of the one
// that it replaces, else the most frequent format among the last rows.
TVariant TTableRows::MomentAsOthersWrite(const TVariant& moment, int column, const TVariant& id) const {
    const TDbColumn& source = Source_.Columns[column];
    if (const TVariant replaced = Known_.Stored(id, column); IsIsoDate(replaced))
        return ToStored(moment, source.Type, replaced);
    TSqlStatement last(Connection_,
                       QString("SELECT * FROM (SELECT %1 FROM %2 ORDER BY %3 DESC LIMIT 1000)"
                               " WHERE %1 IS NOT NULL LIMIT 5")
                           .arg(QuotedSqlName(source.Name), QuotedSqlName(Source_.Table), Source_.IdName));
    std::vector<TVariant> forms;
    while (last.Step())
        if (IsIsoDate(last.Value(0)))
            forms.push_back(ToStored(moment, source.Type, last.Value(0)));
    if (forms.empty())
        return ToStored(moment, source.Type);
    return *std::ranges::max_element(forms, {},
                                     [&](const TVariant& form) { return std::ranges::count(forms, form); });
}

void TTableRows::Run(const QString& sql, const std::vector<TChange>& changes, const TVariant& id) {
    std::vector<TVariant> values;
    for (const auto& [column, value] : changes) {
        const TFieldType type = Source_.Columns[column].Type;
        values.push_back(IsDateType(type) ? MomentAsOthersWrite(value, column, id) : ToStored(value, type));
    }
    if (!VarIsEmpty(id))
        values.push_back(id);
    TSqlStatement(Connection_, sql, values).Step();
    if (sqlite3_changes(Connection_.get()) == 0)
        throw EDatabaseError("Nothing was saved: the record has been deleted, or the database refused it");
}

// " 2.50" is the number 2.5.
static QString AsNumber(const QString& text) {
    QString number = text.trimmed();
    while (number.contains('.') && (number.endsWith('0') || number.endsWith('.')))
        number.chop(1);
    return number;
}

// Columns of some declarations, like MEMO, turn the text "007" into 7: that raises. In a column of unknown
// type, "2.50" may become 2.5.
void TTableRows::CheckTexts(qint64 id, const std::vector<TChange>& written) const {
    for (const auto& [column, value] : written) {
        const QString text = VarIsStr(value) ? value.ToText() : QString();
        bool isNumber = false;
        text.trimmed().toDouble(&isNumber);
        if (!isNumber)
            continue;
        const TVariant stored = Known_.Stored(id, column);
        const QString expected = Source_.Columns[column].Type == ftUnknown ? AsNumber(text) : text;
        if (VarIsNumeric(stored) && VarToStr(stored) != expected)
            throw EDatabaseError(QString("'%1' would become '%2' in column '%3', which takes it for a number")
                                     .arg(text, VarToStr(stored), Source_.Columns[column].Name));
    }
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
    Run("INSERT INTO " + QuotedSqlName(Source_.Table) + values, changes, {});
    const qint64 id = sqlite3_last_insert_rowid(Connection_.get());
    CheckTexts(id, changes);
    transaction.Commit();
    if (Order_.RowOf(id) >= 0) { // the deleted record that had this id is still shown
        Written_.AddAll();
        Replaced_.AddAll();
    }
    return id;
}

qint64 TTableRows::Update(int row, const TValues& seen, const std::vector<TChange>& changes) {
    const qint64 id = Order_.IdAt(row);
    if (changes.empty())
        return id;
    QStringList settings;
    qint64 newId = id;
    for (const TChange& change : changes) {
        settings << QuotedSqlName(Source_.Columns[change.Column].Name) + " = ?";
        if (Source_.Columns[change.Column].Type == ftAutoInc)
            newId = change.Value.ToInt64();
    }
    TSqlTransaction transaction(Connection_, TSqlTransaction::Writing);
    CheckUnchanged(row, seen, changes);
    Run("UPDATE " + QuotedSqlName(Source_.Table) + " SET " + settings.join(", ") + " WHERE " +
            Source_.IdName + " = ?",
        changes, id);
    CheckTexts(newId, changes);
    transaction.Commit();
    if (newId != id && Order_.RowOf(newId) >= 0) // as in Insert
        Written_.AddAll();
    return newId;
}

// A trigger can keep a row, and only mark it as deleted, or number the others anew.
void TTableRows::Delete(const std::vector<int>& rows) {
    sqlite3* connection = Connection_.get();
    TSqlTransaction transaction(Connection_, TSqlTransaction::Writing);
    TSqlStatement remove(Connection_,
                         "DELETE FROM " + QuotedSqlName(Source_.Table) + " WHERE " + Source_.IdName + " = ?");
    std::vector<int> going, gone;
    for (const int row : rows) // first, as triggers and cascading keys may change some of them
        (CheckSeen(row) ? going : gone).push_back(row);
    CheckGone(gone);
    for (const int row : gone)
        Written_.Add(Order_.IdAt(row));
    Moved_.emplace();
    const auto forget = qScopeGuard([this] { Moved_.reset(); });
    for (const int row : going) {
        const std::optional<qint64> now = Moved_->RowWith(Order_.IdAt(row));
        if (!now) // it went with one of the others
            continue;
        const int writes = sqlite3_total_changes(connection);
        remove.Reset();
        remove.Bind(1, *now);
        remove.Step();
        if (sqlite3_total_changes(connection) == writes)
            throw EDatabaseError("Nothing was deleted: the database refused it");
    }
    transaction.Commit();
}

// The order of what was written

// SQLite calls it for each row written on the connection, and for those that INSERT OR REPLACE deletes.
void TTableRows::NoteWrite(void*, sqlite3* connection, int operation, const char* database, const char* table,
                           qint64 oldId, qint64 newId) {
    for (TTableRows* rows : AllRows())
        if (rows->Connection_.get() == connection && rows->DatabaseName_ == database &&
            sqlite3_stricmp(table, rows->TableName_) == 0) {
            const bool isUpdate = operation == SQLITE_UPDATE && oldId == newId;
            const auto note = [&](qint64 id) {
                rows->Written_.Add(id);
                if (!isUpdate) {
                    rows->Replaced_.Add(id);
                    rows->OwnKeys_.erase(rows->IdOfRow(id));
                }
            };
            if (operation != SQLITE_INSERT)
                note(oldId);
            if (operation != SQLITE_DELETE)
                note(newId);
            if (isUpdate)
                rows->NoteOwnKeys(newId);
            if (!rows->Moved_)
                continue;
            if (operation == SQLITE_UPDATE)
                rows->Moved_->Set(newId, rows->Moved_->OfRow(oldId));
            else if (operation == SQLITE_DELETE)
                rows->Moved_->SetNew(oldId);
        }
}

// A record is known by its new key, and until that is committed also by those before, which a rollback gives
// back.
void TTableRows::NoteOwnKeys(qint64 id) {
    const quint64 old = HashOfWrittenKey(Source_, Connection_.get(), /*isOld*/ true);
    const quint64 now = HashOfWrittenKey(Source_, Connection_.get(), /*isOld*/ false);
    if (old == now)
        return;
    if (const int row = Order_.RowOf(id); row >= 0 && HasKey(row, old)) { // else it is a stranger's
        OwnKeys_[IdAt(row)].insert(old);
        Order_.SetKey(row, now);
    }
}

int TTableRows::NoteCommit(void* connection) {
    for (TTableRows* rows : AllRows())
        if (rows->Connection_.get() == connection)
            rows->OwnKeys_.clear();
    return 0;
}

// Rows whose changes are rolled back must be settled again.
void TTableRows::NoteRollback(void* connection) {
    for (TTableRows* rows : AllRows())
        if (rows->Connection_.get() == connection) {
            rows->Replaced_.Add(std::exchange(rows->UndecidedReplaced_, {}));
            rows->Written_.Add(std::exchange(rows->Undecided_, {}));
        }
}

// While another program has locked the file, a query counts as up to date: it couldn't be run again anyway.
bool TTableRows::IsOutdated() const {
    try {
        const TImpatience impatience(Connection_);
        return Source_.Temporary && DataVersion(Connection_) != Source_.Version;
    } catch (const EDatabaseError&) {
        return false;
    }
}

void TTableRows::NoteSettled(const TRowChanges& written, const TRowChanges& replaced) {
    if (sqlite3_txn_state(Connection_.get(), nullptr) == SQLITE_TXN_WRITE) {
        Undecided_.Add(written);
        UndecidedReplaced_.Add(replaced);
    } else {
        Undecided_ = UndecidedReplaced_ = {};
    }
}

// Those of the ids that pass the filter, as the database orders them.
std::vector<qint64> TTableRows::InOrder(const std::vector<qint64>& ids, std::vector<quint64>* keys) const {
    TSqlCondition isAmong;
    isAmong.Values.assign(ids.begin(), ids.end());
    isAmong.Text = Source_.IdName + " IN (" + QStringList(ids.size(), "?").join(',') + ')';
    TSqlStatement select = SelectIds(isAmong, keys ? KeyNames(Source_) : QStringList());
    std::vector<qint64> found;
    while (select.Step()) {
        found.push_back(select.Id());
        if (keys)
            keys->push_back(HashOfKey(select));
    }
    return found;
}

// Whether the row's record can have this key now.
bool TTableRows::HasKey(int row, quint64 key) const {
    return key == Order_.KeyAt(row) || HasOwnKey(OwnKeys_, IdAt(row), key);
}

// Whether a row that was written still belongs between its neighbours.
bool TTableRows::IsStillInOrder(int row) {
    if (row < 0 || Known_.ReadAgain(row).Digest == MissingRow || !HasKey(row, Known_.Row(row).Key))
        return false;
    Order_.SeenAt(row) = Known_.Row(row).Digest;
    Order_.SetKey(row, Known_.Row(row).Key);
    if (!IsOrdered() && Filter_.Text.isEmpty())
        return true;
    std::vector<qint64> around;
    for (int each = std::max(row - 1, 0); each < std::min(row + 2, Count()); ++each)
        around.push_back(Order_.IdAt(each));
    return InOrder(around) == around;
}

// Where a row must be inserted; -1: a row that it was compared with isn't there any more.
int TTableRows::RowFor(qint64 id) const {
    if (!IsOrdered())
        return Order_.RowFor(id);
    int row = 0, end = Count();
    while (row < end) {
        const int middle = (row + end) / 2;
        const std::vector<qint64> both = InOrder({id, Order_.IdAt(middle)});
        if (both.size() < 2)
            return -1;
        both[0] == id ? end = middle : row = middle + 1;
    }
    return row;
}

void TTableRows::Settle() {
    constexpr size_t MostPlaced = 100; // with more, reading all rows is quicker
    const std::vector<qint64> written = Written_.Ids();
    if (Written_.IsEmpty())
        return;
    NoteSettled(Written_, Replaced_);
    if (Written_.All())
        return ReadAfter(*this);
    if (written.size() == 1 && !Replaced_.Has(written[0]) && IsStillInOrder(Order_.RowOf(written[0]))) {
        Changes_.Add(Ids_.OfRow(written[0]));
        return EndSettling();
    }
    const TSqlTransaction together(Connection_, TSqlTransaction::Reading);
    std::vector<quint64> keys;
    const std::vector<qint64> shown = InOrder(written, &keys);
    const bool isOrderKnown = !IsOrdered() || shown.empty() || FileVersion() == VersionRead_;
    const auto isAdded = [this](qint64 id) { return Replaced_.Has(id); };
    const auto isDeleted = [this](qint64 id) { return Replaced_.Has(id) && Order_.RowOf(id) >= 0; };
    bool isFilledAnew = !KeyNames(Source_).isEmpty() && std::ranges::any_of(shown, isAdded) &&
                        std::ranges::any_of(written, isDeleted);
    for (size_t i = 0; i < shown.size(); ++i)
        if (const int row = Order_.RowOf(shown[i]); row >= 0 && !HasKey(row, keys[i]))
            isFilledAnew = true;
    if (isFilledAnew || !isOrderKnown || shown.size() > MostPlaced)
        return ReadAfter(*this);
    std::vector<int> oldRows;
    for (const qint64 id : written)
        if (const int row = Order_.RowOf(id); row >= 0) {
            oldRows.push_back(row);
            Changes_.Add(Ids_.OfRow(id));
        }
    Order_.Erase(oldRows);
    Known_.Forget();
    for (size_t i = 0; i < shown.size(); ++i) {
        const qint64 id = shown[i];
        const int row = RowFor(id);
        if (row < 0)
            return ReadAfter(*this);
        Order_.Insert(row, id, keys[i]);
        if (Replaced_.Has(id) && !Absent_.empty()) // its number may be the id of one of those
            Ids_.SetNew(id);
        Changes_.Add(Ids_.OfRow(id));
    }
    EndSettling();
}

void TTableRows::EndSettling() {
    Written_ = Replaced_ = {};
    if (sqlite3_txn_state(Connection_.get(), nullptr) != SQLITE_TXN_WRITE)
        OwnKeys_.clear();
}
