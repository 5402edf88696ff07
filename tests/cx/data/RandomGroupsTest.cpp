#include "Cities.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Three levels of groups, opened and closed one by one. The rows must be those that a walk through all groups
// shows.
TEST(RandomGroups, ShowWhatIsOpen) {
    const Owned<TTableController> table = NewOwned<TTableController>(nullptr);
    std::mt19937 random(5);
    constexpr int LevelCount = 3, RecordCount = 200;
    TcxDataUpdate update(*table);
    for (int level = 0; level < LevelCount; ++level) {
        table->AddColumn(ValueType<TcxIntegerValueType>());
        table->Groups().MoveItemToLevel(level, level);
    }
    table->ChangeStoredRecordCount(RecordCount);
    for (int record = 0; record < RecordCount; ++record)
        for (int level = 0; level < LevelCount; ++level)
            table->ChangeValueAt(record, level, int(random() % 4));
    update.Close();

    const TcxDataGroups& groups = table->Info().Groups();
    std::vector<bool> open(groups.GroupCount());
    for (int step = 0; step < 3000; ++step) {
        const int row = int(random() % unsigned(table->RowTotal()));
        if (const TcxRowInfo info = table->FillRowInfo(row); info.Level < LevelCount) {
            const bool expand = random() % 3 > 0, recursive = random() % 20 == 0;
            const int group = groups.GroupIndexOfRow(row);
            open[group] = expand;
            for (int i = group + 1;
                 recursive && i < groups.GroupCount() && groups.LevelOfGroup(i) > groups.LevelOfGroup(group);
                 ++i)
                open[i] = expand;
            table->Groups().ExpandRow(row, expand, recursive);
        } else {
            const int record = int(random() % RecordCount);
            const int opened = table->RowOfRecord(record, true);
            ASSERT_EQ(table->FillRowInfo(opened).RecordIndex, record);
            for (int group = groups.GroupIndexOfRow(opened); group != -1;
                 group = groups.GroupAt(group).Parent)
                open[group] = true;
        }
        int next = 0;
        for (int group = 0; group < groups.GroupCount(); ++group) {
            bool shown = true;
            for (int parent = groups.GroupAt(group).Parent; parent != -1;
                 parent = groups.GroupAt(parent).Parent)
                shown &= open[parent];
            if (!shown)
                continue;
            const int level = groups.LevelOfGroup(group);
            ASSERT_EQ(groups.RowOfGroup(group), next) << step;
            ASSERT_EQ(table->FillRowInfo(next).Level, level) << step;
            ASSERT_EQ(table->FillRowInfo(next++).Expanded, open[group]) << step;
            if (level < LevelCount - 1 || !open[group])
                continue;
            for (int i = 0; i < table->Groups().ChildCount(group); ++i) {
                const int record = table->Groups().ChildRecordIndex(group, i);
                ASSERT_EQ(table->FillRowInfo(next).RecordIndex, record) << step;
                ASSERT_EQ(table->RowOfRecord(record, false), next++) << step;
            }
        }
        ASSERT_EQ(table->RowTotal(), next) << step;
    }
}

} // namespace
