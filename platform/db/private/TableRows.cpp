#include "TableRows.h"

#include "Database.h"

#include <sqlite3.h>

#include <numeric>

namespace {

constexpr size_t CachedRows = 1000;
constexpr int RowsAtOnce = 64;
constexpr qint64 BytesAtOnce = 1'000'000;

QStringList ColumnNames(const std::vector<TDbColumn>& columns) {
    QStringList names;
    for (const TDbColumn& column : columns)
        names << QuotedSqlName(column.Name);
    return names;
}

std::vector<TDbColumn> ColumnsOf(const std::shared_ptr<sqlite3>& connection, const QString& table) {
    TSqlStatement list(connection, "SELECT name, type, \"notnull\" AND dflt_value IS NULL, pk, hidden,"
                                   " (SELECT SUM(pk > 0) FROM pragma_table_xinfo(?1))"
                                   " FROM pragma_table_xinfo(?1) WHERE hidden <> 1");
    list.Bind(1, table);
    std::vector<TDbColumn> columns;
    while (list.Step()) {
        TDbColumn column{.Name = list.Value(0).ToText()};
        const QString type = list.Value(1).ToText();
        SetDeclaredType(column, type);
        const bool isKey = list.Value(3).ToInteger() > 0 && list.Value(5).ToInteger() == 1;
        if (isKey && type.compare("INTEGER", Qt::CaseInsensitive) == 0)
            column.Type = ftAutoInc;
        column.Required = list.Value(2).ToInteger() && column.Type != ftAutoInc;
        column.Computed = list.Value(4).ToInteger() != 0;
        columns.push_back(column);
    }
    return columns;
}

// A column may have taken one of the names. Empty: all are taken.
QString FreeIdName(const std::vector<TDbColumn>& columns) {
    for (const QString name : {"rowid", "_rowid_", "oid"})
        if (std::none_of(columns.begin(), columns.end(), [&](const TDbColumn& column) {
                return column.Name.compare(name, Qt::CaseInsensitive) == 0;
            }))
            return name;
    return {};
}

bool HasRowIds(const std::shared_ptr<sqlite3>& connection, const QString& table) {
    TSqlStatement kind(connection, "SELECT type = 'table' AND NOT wr FROM pragma_table_list WHERE name = ?"
                                   " COLLATE NOCASE ORDER BY schema <> 'temp', schema <> 'main'");
    kind.Bind(1, table);
    if (!kind.Step())
        throw EDatabaseError(QString("There is no table '%1'").arg(table));
    return kind.Value(0).ToInteger();
}

QString UniqueName(const QString& name, const std::vector<TDbColumn>& columns) {
    const auto isTaken = [&](const QString& wanted) {
        return std::any_of(columns.begin(), columns.end(), [&](const TDbColumn& column) {
            return column.Name.compare(wanted, Qt::CaseInsensitive) == 0;
        });
    };
    QString unique = name;
    for (int number = 1; isTaken(unique); ++number)
        unique = QString("%1_%2").arg(name).arg(number);
    return unique;
}

// An expression declares no type: its first value tells.
TFieldType TypeOfValue(const TVariant& value) {
    switch (value.Kind()) {
    case TVarKind::Int64:
        return ftLargeint;
    case TVarKind::Double:
        return ftFloat;
    case TVarKind::Bytes:
        return ftBlob;
    default:
        return ftString;
    }
}

std::vector<TDbColumn> ResultColumns(TSqlStatement& query) {
    std::vector<TDbColumn> columns;
    const bool hasRow = query.Step();
    for (int i = 0; i < sqlite3_column_count(query.Handle()); ++i) {
        TDbColumn column{.Name = UniqueName(sqlite3_column_name(query.Handle(), i), columns)};
        if (const char* type = sqlite3_column_decltype(query.Handle(), i))
            SetDeclaredType(column, type);
        else
            column.Type = hasRow ? TypeOfValue(query.Value(i)) : ftString;
        columns.push_back(column);
    }
    return columns;
}

// Spares SQLite opening the file for each statement.
class TReadTransaction {
public:
    explicit TReadTransaction(sqlite3* connection)
        : Connection_(sqlite3_get_autocommit(connection) ? connection : nullptr) {
        Run("BEGIN");
    }
    ~TReadTransaction() { Run("COMMIT"); }
    TReadTransaction(const TReadTransaction&) = delete;
    TReadTransaction& operator=(const TReadTransaction&) = delete;

private:
    void Run(const char* sql) {
        if (Connection_)
            sqlite3_exec(Connection_, sql, nullptr, nullptr, nullptr);
    }
    sqlite3* const Connection_;
};

} // namespace

TTableSource OpenTable(const std::shared_ptr<sqlite3>& connection, const QString& name) {
    const bool hasRowIds = HasRowIds(connection, name);
    TTableSource source;
    source.Table = name;
    source.Columns = ColumnsOf(connection, name);
    source.IdName = FreeIdName(source.Columns);
    if (hasRowIds && !source.IdName.isEmpty())
        return source;
    return RunQuery(connection, "SELECT * FROM " + QuotedSqlName(name), {});
}

TTableSource RunQuery(const std::shared_ptr<sqlite3>& connection, const QString& sql,
                      const std::function<TVariant(const QString&)>& value) {
    const auto bind = [&](TSqlStatement& statement) {
        for (int i = 1; i <= sqlite3_bind_parameter_count(statement.Handle()); ++i)
            if (const char* name = sqlite3_bind_parameter_name(statement.Handle(), i))
                statement.Bind(i, value(QString::fromUtf8(name + 1)));
    };
    TTableSource source;
    source.Temporary = true;
    {
        TSqlStatement query(connection, sql);
        if (!sqlite3_column_count(query.Handle()) || !sqlite3_stmt_readonly(query.Handle()))
            throw EDatabaseError("The SQL text of a query must select rows");
        bind(query);
        source.Columns = ResultColumns(query);
    }
    source.IdName = FreeIdName(source.Columns);
    if (source.IdName.isEmpty())
        throw EDatabaseError("A query cannot have columns named rowid, _rowid_ and oid at once");

    static int number = 0;
    source.Table = QString("query result %1").arg(++number);
    const QString table = "temp." + QuotedSqlName(source.Table);
    QStringList declarations;
    for (const TDbColumn& column : source.Columns)
        declarations << QuotedSqlName(column.Name) + ' ' + TypeDeclaration(column);
    TSqlStatement(connection, "CREATE TABLE " + table + " (" + declarations.join(", ") + ")").Step();
    try {
        TSqlStatement fill(connection, "INSERT INTO " + table + ' ' + sql);
        bind(fill);
        fill.Step();
    } catch (const EDatabaseError&) {
        TSqlStatement(connection, "DROP TABLE " + table).Step();
        throw;
    }
    return source;
}

TTableRows::TTableRows(std::shared_ptr<sqlite3> connection, TTableSource source)
    : Connection_(std::move(connection)), Source_(std::move(source)) {
    Reader_ = std::make_unique<TSqlStatement>(
        Connection_, "SELECT " + ColumnNames(Source_.Columns).join(", ") + " FROM " +
                         QuotedSqlName(Source_.Table) + " WHERE " + Source_.IdName + " = ?");
}

TTableRows::~TTableRows() {
    Reader_.reset();
    if (Source_.Temporary) {
        const QString sql = "DROP TABLE temp." + QuotedSqlName(Source_.Table);
        sqlite3_exec(Connection_.get(), sql.toUtf8().constData(), nullptr, nullptr, nullptr);
    }
}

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
    TSqlStatement select(Connection_, Select(Source_.IdName));
    select.Bind(Filter_.Values);
    std::vector<qint64> ids;
    while (select.Step())
        ids.push_back(select.Id());
    Ids_ = std::move(ids);
    Cache_.clear();
    MakePlaces();
}

void TTableRows::MakePlaces() {
    Places_.clear();
    if (Order_.isEmpty())
        return;
    Places_.resize(Ids_.size());
    std::iota(Places_.begin(), Places_.end(), 0);
    std::sort(Places_.begin(), Places_.end(), [this](int a, int b) { return Ids_[a] < Ids_[b]; });
}

int TTableRows::PlaceForId(qint64 id) const {
    if (Order_.isEmpty())
        return int(std::lower_bound(Ids_.begin(), Ids_.end(), id) - Ids_.begin());
    const auto place = std::lower_bound(Places_.begin(), Places_.end(), id,
                                        [this](int each, qint64 wanted) { return Ids_[each] < wanted; });
    return place == Places_.end() ? Count() : *place;
}

int TTableRows::PlaceOf(qint64 id) const {
    const int place = PlaceForId(id);
    return place < Count() && Ids_[place] == id ? place : -1;
}

const TTableRows::TRow& TTableRows::Row(qint64 id) {
    if (const auto found = Cache_.find(id); found != Cache_.end())
        return found->second;
    if (Cache_.size() + RowsAtOnce > CachedRows)
        Cache_.clear();
    const TReadTransaction transaction(Connection_.get());
    qint64 bytes = 0;
    ReadInto(Cache_[id], id, bytes);
    const int place = PlaceOf(id);
    for (int next = place + 1; place >= 0 && next < std::min(place + RowsAtOnce, Count()); ++next) {
        if (bytes > BytesAtOnce || Cache_.contains(Ids_[next]))
            break;
        ReadInto(Cache_[Ids_[next]], Ids_[next], bytes);
    }
    return Cache_[id];
}

bool TTableRows::ReadAgain(qint64 id) {
    qint64 bytes = 0;
    return ReadInto(Cache_[id], id, bytes);
}

// A row that has gone reads as Nulls.
bool TTableRows::ReadInto(TRow& row, qint64 id, qint64& bytes) {
    row.assign(Source_.Columns.size(), TVariant::Null());
    Reader_->Reset();
    Reader_->Bind(1, id);
    const bool isThere = Reader_->Step();
    for (int i = 0; isThere && i < int(row.size()); ++i) {
        row[i] = FromStored(Reader_->Value(i), Source_.Columns[i].Type);
        bytes += sqlite3_column_bytes(Reader_->Handle(), i);
    }
    Reader_->Reset();
    return isThere;
}

void TTableRows::Run(const QString& sql, const std::vector<TChange>& changes, const TVariant& id) {
    TSqlStatement statement(Connection_, sql);
    int place = 0;
    for (const TChange& change : changes)
        statement.Bind(++place, ToStored(change.Value, Source_.Columns[change.Column].Type));
    if (!VarIsEmpty(id))
        statement.Bind(++place, id);
    statement.Step();
    if (sqlite3_changes(Connection_.get()) == 0)
        throw EDatabaseError("Nothing was saved: the record has been deleted, or the database refused it");
}

qint64 TTableRows::Insert(const std::vector<TChange>& changes) {
    QStringList names, marks;
    for (const TChange& change : changes) {
        names << QuotedSqlName(Source_.Columns[change.Column].Name);
        marks << "?";
    }
    const QString values =
        names.isEmpty() ? " DEFAULT VALUES" : " (" + names.join(", ") + ") VALUES (" + marks.join(", ") + ")";
    Run("INSERT INTO " + QuotedSqlName(Source_.Table) + values, changes, {});
    return sqlite3_last_insert_rowid(Connection_.get());
}

qint64 TTableRows::Update(qint64 id, const std::vector<TChange>& changes) {
    if (changes.empty())
        return id;
    QStringList settings;
    qint64 newId = id;
    for (const TChange& change : changes) {
        settings << QuotedSqlName(Source_.Columns[change.Column].Name) + " = ?";
        if (Source_.Columns[change.Column].Type == ftAutoInc && !VarIsNull(change.Value))
            newId = change.Value.ToInt64();
    }
    Run("UPDATE " + QuotedSqlName(Source_.Table) + " SET " + settings.join(", ") + " WHERE " +
            Source_.IdName + " = ?",
        changes, id);
    return newId;
}

void TTableRows::Delete(qint64 id) {
    TSqlStatement remove(Connection_,
                         "DELETE FROM " + QuotedSqlName(Source_.Table) + " WHERE " + Source_.IdName + " = ?");
    remove.Bind(1, id);
    remove.Step();
    Cache_.erase(id);
    const int place = PlaceOf(id);
    if (place < 0)
        return;
    Ids_.erase(Ids_.begin() + place);
    std::erase(Places_, place);
    for (int& each : Places_)
        each -= each > place;
}

bool TTableRows::Settle(qint64 oldId, qint64 id) {
    Cache_.erase(oldId);
    Cache_.erase(id);
    if (!Order_.isEmpty()) {
        Read();
        return true;
    }
    if (const int place = PlaceOf(oldId); place >= 0)
        Ids_.erase(Ids_.begin() + place);
    if (!Filter_.Text.isEmpty()) {
        const TSqlCondition isIt{Source_.IdName + " = ?", {id}};
        TSqlStatement test(Connection_, Select("1", isIt));
        test.Bind(FilterValues(isIt));
        if (!test.Step())
            return true;
    }
    if (PlaceOf(id) < 0)
        Ids_.insert(Ids_.begin() + PlaceForId(id), id);
    return false;
}

int TTableRows::Find(const TSqlCondition& condition) const {
    TSqlStatement select(Connection_, Select(Source_.IdName, condition));
    select.Bind(FilterValues(condition));
    while (select.Step()) // others may have added rows that aren't shown yet
        if (const int place = PlaceOf(select.Id()); place >= 0)
            return place;
    return -1;
}
