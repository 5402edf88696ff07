#include "SqlFunctions.h"

#include "LikeMatch.h"
#include "SqlStatement.h"
#include "StoredValues.h"
#include "Text.h"

#include <sqlite3.h>

namespace {

TVariant Argument(sqlite3_value** arguments) {
    return FromStored(SqlValue(arguments[0]), TFieldType(sqlite3_value_int(arguments[1])));
}

void Answer(sqlite3_context* context, const TVariant& value) {
    if (VarIsNull(value))
        return sqlite3_result_null(context);
    if (!VarIsStr(value))
        return sqlite3_result_double(context, value.ToDouble());
    const QByteArray text = value.ToText().toUtf8();
    sqlite3_result_text64(context, text.constData(), quint64(text.size()), SQLITE_TRANSIENT, SQLITE_UTF8);
}

void FieldValue(sqlite3_context* context, int, sqlite3_value** arguments) {
    const auto type = TFieldType(sqlite3_value_int(arguments[1]));
    const bool ignoreCase = sqlite3_value_int(arguments[2]);
    const int stored = sqlite3_value_type(arguments[0]);
    const bool asItIs = ((IsTextType(type) || type == ftUnknown) && !ignoreCase && stored == SQLITE_TEXT) ||
                        type == ftBlob || type == ftGraphic || (type == ftUnknown && stored != SQLITE_TEXT) ||
                        ((type == ftLargeint || type == ftAutoInc) && stored == SQLITE_INTEGER);
    if (asItIs)
        return sqlite3_result_value(context, arguments[0]);
    const TVariant value = IfOfType(Argument(arguments), type);
    Answer(context, ignoreCase && VarIsStr(value) ? TVariant(WithoutCase(value.ToText())) : value);
}

bool IsLike(const QString& text, const QString& pattern) {
    return LikeMatch(text, pattern, ManyWildcard, OneWildcard);
}

bool BeginsWith(const QString& text, const QString& start) {
    return text.startsWith(start);
}

template <bool Test(const QString&, const QString&)>
void FieldTest(sqlite3_context* context, int, sqlite3_value** arguments) {
    QString text = VarToStr(Argument(arguments));
    QString wanted = VarToStr(SqlValue(arguments[2]));
    if (sqlite3_value_int(arguments[3])) {
        text = WithoutCase(text);
        wanted = WithoutCase(wanted);
    }
    sqlite3_result_int(context, Test(text, wanted));
}

} // namespace

void AddSqlFunctions(sqlite3* connection) {
    const auto add = [connection](const char* name, int count, auto function) {
        CheckSql(connection, sqlite3_create_function(connection, name, count, SQLITE_UTF8 | SQLITE_DIRECTONLY,
                                                     nullptr, function, nullptr, nullptr));
    };
    add("field_value", 3, FieldValue);
    add("field_like", 4, FieldTest<IsLike>);
    add("field_begins", 4, FieldTest<BeginsWith>);
}
