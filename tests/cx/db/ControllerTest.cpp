#include "BoundTable.h"

#include <gtest/gtest.h>

namespace {

constexpr const char* Letters = "CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT);"
                                "INSERT INTO t (name) VALUES ('a'), ('b'), ('c'), ('d'), ('e'), ('f')";

TEST(DBController, TwoOfThemMoveTogether) {
    TBoundTables tables(Letters);
    const auto a = tables.Show({"id", "name"}), b = tables.Show({"name", "id"});
    tables.Table->SetActive(true);
    EXPECT_EQ(a->Shown(), "*1:a 2:b 3:c 4:d 5:e 6:f");
    a->MoveToRow(3);
    EXPECT_EQ(b->CurrentRowIndex(), 3);
    EXPECT_EQ(tables.Table->RecNo(), 4);
    int reloads = 0;
    b->OnDataChanged = [&](QObject*) { ++reloads; };
    a->ChangeSortOrder(1, soDescending);
    EXPECT_EQ(a->Shown(), "6:f 5:e *4:d 3:c 2:b 1:a");
    a->MoveToRow(0);
    EXPECT_EQ(b->CurrentRowIndex(), 5);
    EXPECT_EQ(reloads, 0);
}

} // namespace
