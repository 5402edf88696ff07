#include "TableSource.h"

#include "Database.h"
#include "SqlStatement.h"
#include "Text.h"

#include <sqlite3.h>

namespace {

std::vector<TDbColumn> ColumnsOf(const std::shared_ptr<sqlite3>& connection, const QString& table) {
    TSqlStatement list(connection, "SELECT name, type, \"notnull\", dflt_value IS NULL, pk, hidden,"
                                   " (SELECT SUM(pk > 0) FROM pragma_table_xinfo(?1)) = 1"
                                   " AND NOT EXISTS (SELECT * FROM pragma_index_list(?1) WHERE origin = 'pk')"
                                   " FROM pragma_table_xinfo(?1) WHERE hidden <> 1");
    list.Bind(1, table);
    std::vector<TDbColumn> columns;
    while (list.Step()) {
        TDbColumn column{.Name = list.Value(0).ToText()};
        SetDeclaredType(column, list.Value(1).ToText());
        if (list.Value(4).ToInteger() > 0 && list.Value(6).ToInteger()) // it holds the row's id
            column.Type = ftAutoInc;
        column.HoldsNull = !list.Value(2).ToInteger();
        column.Computed = list.Value(5).ToInteger() != 0;
        column.IsKey = list.Value(4).ToInteger() > 0;
        const bool isGiven = column.Computed || column.Type == ftAutoInc || !list.Value(3).ToInteger();
        column.Required = !column.HoldsNull && !isGiven;
        columns.push_back(column);
    }
    return columns;
}

// A column may have taken one of the names.
QString FreeIdName(const std::vector<TDbColumn>& columns) {
    for (const QString name : {"rowid", "_rowid_", "oid"})
        if (!FindColumn(columns, name))
            return name;
    throw EDatabaseError("Columns cannot be named rowid, _rowid_ and oid at once");
}

bool HasRowIds(const std::shared_ptr<sqlite3>& connection, const QString& table) {
    TSqlStatement kind(connection, "SELECT type = 'table' AND NOT wr FROM pragma_table_list WHERE name = ?"
                                   " COLLATE NOCASE ORDER BY schema <> 'temp', schema <> 'main'");
    kind.Bind(1, table);
    if (!kind.Step())
        throw EDatabaseError(QString("There is no table '%1'").arg(table));
    return kind.Value(0).ToInteger();
}

TIdReuse ReuseOfIds(sqlite3* connection, const QString& table, const std::vector<TDbColumn>& columns) {
    const auto number = std::ranges::find(columns, ftAutoInc, &TDbColumn::Type);
    if (number == columns.end())
        return TIdReuse::AfterPacking;
    int isAutoIncrement = 0;
    sqlite3_table_column_metadata(connection, nullptr, table.toUtf8().constData(),
                                  number->Name.toUtf8().constData(), nullptr, nullptr, nullptr, nullptr,
                                  &isAutoIncrement);
    return isAutoIncrement ? TIdReuse::Never : TIdReuse::AfterLast;
}

QString UniqueName(const QString& name, const std::vector<TDbColumn>& columns) {
    QString unique = name;
    for (int number = 1; FindColumn(columns, unique); ++number)
        unique = name + '_' + QString::number(number);
    return unique;
}

bool IsPrimaryKey(sqlite3* connection, const TSqlStatement& query, int column) {
    int isKey = 0;
    if (const char* table = sqlite3_column_table_name(query.Handle(), column))
        sqlite3_table_column_metadata(connection, sqlite3_column_database_name(query.Handle(), column), table,
                                      sqlite3_column_origin_name(query.Handle(), column), nullptr, nullptr,
                                      nullptr, &isKey, nullptr);
    return isKey;
}

std::vector<TDbColumn> ResultColumns(sqlite3* connection, const TSqlStatement& query) {
    std::vector<TDbColumn> columns;
    for (int i = 0; i < sqlite3_column_count(query.Handle()); ++i) {
        TDbColumn column{.Name = UniqueName(sqlite3_column_name(query.Handle(), i), columns)};
        if (const char* type = sqlite3_column_decltype(query.Handle(), i))
            SetDeclaredType(column, type);
        column.Computed = !sqlite3_column_table_name(query.Handle(), i);
        column.IsKey = IsPrimaryKey(connection, query, i);
        columns.push_back(column);
    }
    return columns;
}

// Corrects the columns' types by all their values: an expression declares no type, and a column of integers
// can hold 2.5. A column without a type that can be written stays so, as any values may come.
void TypeByValues(const std::shared_ptr<sqlite3>& connection, const QString& table, bool canBeWritten,
                  std::vector<TDbColumn>& columns) {
    // By rank: a type can hold the values of those before it, but a text or a blob is no number.
    enum { None, Whole, Great, Real, Blob, Text }; // Great: whole, but a float would lose digits
    constexpr TFieldType types[] = {ftString, ftLargeint, ftLargeint, ftFloat, ftBlob, ftString};
    const QString rankOfNumbers = "CASE typeof(%1) WHEN 'integer' THEN 1 + (%1 NOT BETWEEN -9e14 AND 9e14)"
                                  " WHEN 'real' THEN 3 ";
    const QString rankOfAll = rankOfNumbers + "WHEN 'blob' THEN 4 WHEN 'text' THEN 5 END";
    std::vector<TDbColumn*> asked;
    QStringList ranks;
    for (TDbColumn& column : columns) {
        const QString name = QuotedSqlName(column.Name);
        if (column.Type == ftUnknown || column.IsGuess)
            ranks << "MIN(" + rankOfAll.arg(name) + ")"
                  << "MAX(" + rankOfAll.arg(name) + ")";
        else if (column.Type == ftInteger || column.Type == ftLargeint)
            ranks << "0" << QString("MAX(typeof(%1) = 'real') * 3").arg(name);
        else if (column.Type == ftFloat || column.Type == ftBCD)
            ranks << "0"
                  << "MAX(" + rankOfNumbers.arg(name) + "END)";
        else
            continue;
        asked.push_back(&column);
    }
    if (asked.empty())
        return;
    TSqlStatement found(connection, "SELECT " + ranks.join(", ") + " FROM " + table);
    found.Step();
    for (size_t i = 0; i < asked.size(); ++i) {
        const int least = sqlite3_column_int(found.Handle(), int(2 * i));
        const int most = sqlite3_column_int(found.Handle(), int(2 * i + 1));
        TFieldType& type = asked[i]->Type;
        if (most > Real)
            type = least == most ? types[most] : ftUnknown;
        else if (type == ftUnknown)
            type = canBeWritten ? ftUnknown : types[most];
        else if (most == Great || (most == Real && type != ftBCD))
            type = types[most];
    }
}

// The type of a column in the table that holds a query's result. A UNION can mix types: NUMERIC turns the
// text "12" into a number, and TEXT the number 12 into a text. Floats get no type, as large integers would
// lose digits.
QString ConversionOf(const TDbColumn& column) {
    const TFieldType type = column.Type;
    if (column.IsGuess || type == ftUnknown || type == ftFloat || type == ftBlob || type == ftGraphic)
        return {};
    return IsTextType(type) ? " TEXT" : " NUMERIC";
}

} // namespace

const TDbColumn* FindColumn(const std::vector<TDbColumn>& columns, const QString& name) {
    const auto column =
        std::ranges::find_if(columns, [&](const TDbColumn& each) { return SameName(each.Name, name); });
    return column == columns.end() ? nullptr : &*column;
}

TDataVersion DataVersion(const std::shared_ptr<sqlite3>& connection) {
    constexpr int temporary = 1; // the database that holds the queries' results
    TDataVersion version;
    for (int i = 0; const char* name = sqlite3_db_name(connection.get(), i); ++i) {
        if (i == temporary)
            continue;
        // This makes SQLite look into the file.
        TSqlStatement(connection, "PRAGMA " + QuotedSqlName(name) + ".data_version").Step();
        quint32 saved = 0;
        sqlite3_file_control(connection.get(), name, SQLITE_FCNTL_DATA_VERSION, &saved);
        version.Saved += saved;
        if (sqlite3_txn_state(connection.get(), name) == SQLITE_TXN_WRITE)
            version.Unsaved = sqlite3_total_changes(connection.get());
    }
    return version;
}

TTableSource OpenTable(const std::shared_ptr<sqlite3>& connection, const QString& name) {
    const bool hasRowIds = HasRowIds(connection, name);
    TTableSource source;
    source.Table = name;
    source.Columns = ColumnsOf(connection, name);
    source.IdName = FreeIdName(source.Columns);
    if (hasRowIds) {
        source.Reuse = ReuseOfIds(connection.get(), name, source.Columns);
        TypeByValues(connection, QuotedSqlName(name), /*canBeWritten*/ true, source.Columns);
        return source;
    }
    return RunQuery(connection, "SELECT * FROM " + QuotedSqlName(name), {});
}

TTableSource RunQuery(const std::shared_ptr<sqlite3>& connection, const QString& sql,
                      const std::function<TVariant(const QString&)>& value) {
    TTableSource source;
    source.Temporary = true;
    {
        TSqlStatement query(connection, sql);
        if (!sqlite3_column_count(query.Handle()) || !sqlite3_stmt_readonly(query.Handle()))
            throw EDatabaseError("The SQL text of a query must select rows");
        source.Columns = ResultColumns(connection.get(), query);
    }
    source.IdName = FreeIdName(source.Columns);

    static int number = 0;
    source.Table = QString("query result %1").arg(++number);
    const QString table = "temp." + QuotedSqlName(source.Table);
    QStringList declarations;
    for (const TDbColumn& column : source.Columns)
        declarations << QuotedSqlName(column.Name) + ConversionOf(column);
    TSqlStatement(connection, "CREATE TABLE " + table + " (" + declarations.join(", ") + ")").Step();
    try {
        source.Version = DataVersion(connection);
        TSqlStatement fill(connection, "INSERT INTO " + table + ' ' + sql);
        for (int i = 1; i <= sqlite3_bind_parameter_count(fill.Handle()); ++i)
            if (const char* name = sqlite3_bind_parameter_name(fill.Handle(), i))
                fill.Bind(i, value(QString::fromUtf8(name + 1)));
        fill.Step();
        source.Version.Unsaved = DataVersion(connection).Unsaved; // which counts this table, too
        TypeByValues(connection, table, /*canBeWritten*/ false, source.Columns);
    } catch (const EDatabaseError&) {
        TSqlStatement(connection, "DROP TABLE " + table).Step();
        throw;
    }
    return source;
}
