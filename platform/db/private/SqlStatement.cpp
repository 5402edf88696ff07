#include "SqlStatement.h"

#include "Database.h"

#include <sqlite3.h>

namespace {

QString ErrorWords(int code) {
    switch (code & 0xFF) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return "The database is being used by another program. Please try again.";
    case SQLITE_READONLY:
        return "The database is read-only, so nothing can be saved in it.";
    case SQLITE_FULL:
        return "The disk is full, so nothing more can be saved.";
    case SQLITE_CANTOPEN:
        return "The database file cannot be opened.";
    case SQLITE_NOTADB:
        return "The file is not a database.";
    case SQLITE_CORRUPT:
        return "The database file is damaged.";
    default:
        break;
    }
    switch (code) {
    case SQLITE_CONSTRAINT_UNIQUE:
    case SQLITE_CONSTRAINT_PRIMARYKEY:
    case SQLITE_CONSTRAINT_ROWID:
        return "Another record already has this value.";
    case SQLITE_CONSTRAINT_NOTNULL:
        return "A value is missing.";
    case SQLITE_CONSTRAINT_FOREIGNKEY:
        return "Other records depend on this one, or one that it needs is missing.";
    case SQLITE_CONSTRAINT_CHECK:
        return "A value is not allowed.";
    default:
        return {};
    }
}

} // namespace

void CheckSql(sqlite3* connection, int code) {
    if (code == SQLITE_OK || code == SQLITE_DONE || code == SQLITE_ROW)
        return;
    const QString words = ErrorWords(connection ? sqlite3_extended_errcode(connection) : code);
    const QString detail = QString::fromUtf8(connection ? sqlite3_errmsg(connection) : sqlite3_errstr(code));
    throw EDatabaseError(words.isEmpty() ? detail : words + " (" + detail + ")");
}

QString QuotedSqlName(QString name) {
    return '"' + name.replace('"', "\"\"") + '"';
}

TVariant SqlValue(sqlite3_value* value) {
    switch (sqlite3_value_type(value)) {
    case SQLITE_INTEGER:
        return qint64(sqlite3_value_int64(value));
    case SQLITE_FLOAT:
        return sqlite3_value_double(value);
    case SQLITE_TEXT: {
        const auto text = reinterpret_cast<const char*>(sqlite3_value_text(value));
        return QString::fromUtf8(text, sqlite3_value_bytes(value));
    }
    case SQLITE_BLOB: {
        const auto bytes = static_cast<const char*>(sqlite3_value_blob(value));
        return QByteArray(bytes, sqlite3_value_bytes(value));
    }
    default:
        return TVariant::Null();
    }
}

TSqlStatement::TSqlStatement(std::shared_ptr<sqlite3> connection, const QString& sql)
    : Connection_(std::move(connection)) {
    const QByteArray text = sql.toUtf8();
    const char* rest = nullptr;
    CheckSql(Connection_.get(),
             sqlite3_prepare_v2(Connection_.get(), text.constData(), int(text.size()) + 1, &Handle_, &rest));
    sqlite3_stmt* next = nullptr; // none is made of blanks and comments
    const int code = sqlite3_prepare_v2(Connection_.get(), rest, -1, &next, &rest);
    if (!Handle_ || next || code != SQLITE_OK || rest != text.constEnd()) {
        sqlite3_finalize(next);
        sqlite3_finalize(Handle_);
        throw EDatabaseError("One SQL statement is expected here");
    }
}

TSqlStatement::TSqlStatement(std::shared_ptr<sqlite3> connection, const QString& sql,
                             const std::vector<TVariant>& values)
    : TSqlStatement(std::move(connection), sql) {
    for (size_t i = 0; i < values.size(); ++i)
        Bind(int(i) + 1, values[i]);
}

TSqlStatement::~TSqlStatement() {
    sqlite3_finalize(Handle_);
}

void TSqlStatement::Bind(int place, const TVariant& value) {
    int code = SQLITE_OK;
    switch (value.Kind()) {
    case TVarKind::Empty:
    case TVarKind::Null:
        code = sqlite3_bind_null(Handle_, place);
        break;
    case TVarKind::Single:
    case TVarKind::Double:
    case TVarKind::Currency:
    case TVarKind::Decimal:
    case TVarKind::TimeStamp:
    case TVarKind::Date:
        code = sqlite3_bind_double(Handle_, place, value.ToDouble());
        break;
    case TVarKind::Boolean:
        code = sqlite3_bind_int(Handle_, place, value.ToBoolean());
        break;
    case TVarKind::Bytes: {
        const QByteArray bytes = value.ToBytes();
        // A null pointer would be Null.
        const char* data = bytes.isEmpty() ? "" : bytes.constData();
        code = sqlite3_bind_blob64(Handle_, place, data, quint64(bytes.size()), SQLITE_TRANSIENT);
        break;
    }
    case TVarKind::OleStr:
    case TVarKind::String: {
        const QByteArray text = value.ToText().toUtf8();
        code = sqlite3_bind_text64(Handle_, place, text.constData(), quint64(text.size()), SQLITE_TRANSIENT,
                                   SQLITE_UTF8);
        break;
    }
    case TVarKind::SmallInt:
    case TVarKind::Integer:
    case TVarKind::ShortInt:
    case TVarKind::Byte:
    case TVarKind::Word:
    case TVarKind::LongWord:
    case TVarKind::Int64:
        code = sqlite3_bind_int64(Handle_, place, value.ToInt64());
        break;
    case TVarKind::Variant:
        throw EDatabaseError("A list cannot be stored in a field");
    }
    CheckSql(Connection_.get(), code);
}

bool TSqlStatement::Step() {
    const int code = sqlite3_step(Handle_);
    CheckSql(Connection_.get(), code);
    return code == SQLITE_ROW;
}

void TSqlStatement::Reset() {
    sqlite3_reset(Handle_);
}

qint64 TSqlStatement::Id() const {
    return sqlite3_column_int64(Handle_, 0);
}

TVariant TSqlStatement::Value(int column) const {
    return SqlValue(sqlite3_column_value(Handle_, column));
}
