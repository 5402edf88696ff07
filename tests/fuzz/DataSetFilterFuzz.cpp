#include "Database.h"
#include "DbTables.h"
#include "Fuzz.h"

std::vector<QByteArray> Seeds() {
    return {
        "(name LIKE 'A%!_' ESCAPE '!') OR (NOT ((points BETWEEN 10 AND 3e2) AND ([day] = NULL)))",
        "(5 <= points) AND (points < 1.5) OR day IN ('2024-05-01', NULL) AND paid <> TRUE",
        "name NOT IN ('O''Brien', 'x') AND paid IS NOT NULL AND NOT () AND [points] NOT BETWEEN -1 AND NULL"};
}

// Whatever can be read as a filter only chooses among the rows, and its denial chooses all others.
int TestOneInput(const uint8_t* data, size_t size) {
    static const auto table = [] {
        static const auto base = NewOwned<TDatabase>(nullptr);
        base->Open(":memory:");
        base->Execute("CREATE TABLE t (name TEXT, points INTEGER, day DATE, paid BOOLEAN);"
                      "INSERT INTO t VALUES ('Ann', 10, '2024-05-01', 1), ('O''Brien', NULL, NULL, NULL),"
                      " (NULL, 'many', 'soon', 0), ('', -1.5, '2024-04-30', 2)");
        auto result = NewOwned<TDbTable>(nullptr);
        result->SetDatabase(base.get());
        result->TableName = "t";
        result->SetActive(true);
        return result;
    }();
    const QString text = QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size));
    table->SetFiltered(false);
    Require(table->RecordCount() == 4, "the rows have changed");
    try {
        table->SetFilter(text);
    } catch (const EDatabaseError&) {
        return 0;
    }
    table->SetFiltered(true);
    const int count = table->RecordCount();
    try {
        table->SetFilter("NOT (" + text + ")");
    } catch (const EDatabaseError&) {
        return 0; // nested too deeply now
    }
    Require(text.trimmed().isEmpty() || table->RecordCount() == 4 - count, "a denial chooses other rows");
    return 0;
}
