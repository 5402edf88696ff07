#include "Cities.h"

#include "cxVariants.h"

#include <gtest/gtest.h>

#include <random>
#include <set>

namespace {

class GroupsTest : public testing::Test {
protected:
    const Owned<TCities> Cities = NewOwned<TCities>(nullptr);

    void SetUp() override {
        Cities->ChangeSortOrder(TCities::Chips, soDescending);
        Cities->Groups().MoveItemToLevel(TCities::City, 0);
    }

    // "Rome" for the row of a group, "+Rome" for that of an open one, "2" for that of a record.
    QString Rows() const {
        QStringList texts;
        for (int row = 0; row < Cities->RowTotal(); ++row) {
            const TcxRowInfo info = Cities->FillRowInfo(row);
            int item = 0;
            texts << (info.Level == Cities->Info().Groups().LevelCount()
                          ? QString::number(info.RecordIndex)
                          : (info.Expanded ? "+" : "") + Cities->RowDisplayText(info, item));
        }
        return texts.join(' ');
    }
    void Expand(int row) { Cities->Groups().ExpandRow(row, true, false); }
    void Collapse(int row) { Cities->Groups().ExpandRow(row, false, false); }
};

TEST_F(GroupsTest, OpenAndClose) {
    EXPECT_EQ(Rows(), "Kyiv Oslo Rome");
    Expand(1);
    EXPECT_EQ(Rows(), "Kyiv +Oslo 1 3 Rome");
    Expand(2); // a record
    EXPECT_EQ(Cities->RowOfRecord(2, false), -1);
    EXPECT_EQ(Cities->RowOfRecord(2, true), 6);
    EXPECT_EQ(Rows(), "Kyiv +Oslo 1 3 +Rome 0 2");
    Cities->MoveToRecord(3);
    EXPECT_EQ(Cities->CurrentRowIndex(), 3);
    Collapse(1);
    EXPECT_EQ(Cities->CurrentRowIndex(), 1);
    EXPECT_EQ(Rows(), "Kyiv Oslo +Rome 0 2");
    Cities->SetOptions(Cities->Options() | dcoGroupsAlwaysExpanded);
    Collapse(0);
    EXPECT_EQ(Rows(), "+Kyiv 4 +Oslo 1 3 +Rome 0 2");
}

// What the view hears of it: it would scroll to the focused row.
TEST_F(GroupsTest, LeaveTheFocusWhereItIsWhenOthersOpenAndClose) {
    for (const int record : {0, -1}) { // the first of its group, or the row of that
        SCOPED_TRACE(record);
        Cities->Groups().ExpandAll(false);
        record == -1 ? void(Cities->MoveToRow(2)) : Cities->MoveToRecord(record);
        int moves = 0;
        Cities->OnUpdateControl = [&](const TcxUpdateControlInfo& info) {
            moves += dynamic_cast<const TcxFocusedRowChangedInfo*>(&info) ||
                     dynamic_cast<const TcxFocusedRecordChangedInfo*>(&info);
        };
        const int row = Cities->CurrentRowIndex();
        Expand(0);
        EXPECT_EQ(Cities->CurrentRowIndex(), row + 1);
        Collapse(0);
        EXPECT_EQ(Cities->CurrentRowIndex(), row);
        EXPECT_EQ(moves, 0);
        Cities->OnUpdateControl = {};
    }
    TcxDataUpdate update(*Cities);
    Expand(0);
    Cities->Editing().DeleteFocusedRow();
    update.Close();
    EXPECT_EQ(Rows(), "+Kyiv 2 Oslo");
}

// As filters take them for the same.
TEST_F(GroupsTest, HoldTextsThatDifferOnlyInCase) {
    Cities->ChangeValueAt(0, TCities::City, "izmir");
    Cities->ChangeValueAt(2, TCities::City, "İZMİR");
    EXPECT_EQ(Cities->RowTotal(), 4);
    Cities->SetOptions(dcoCaseInsensitive);
    EXPECT_EQ(Cities->RowTotal(), 3);
}

TEST_F(GroupsTest, GoWithTheirItem) {
    Cities->Groups().MoveItemToLevel(TCities::Chips, 1);
    Expand(1);
    Cities->DropItem(Cities->ItemObject(TCities::City));
    EXPECT_EQ(Cities->Groups().LevelCount(), 1);
    EXPECT_EQ(Cities->RowTotal(), 4); // one for each number of chips
}

TEST_F(GroupsTest, ShowTheRecordThatHasTheFocus) {
    for (const int record : {0, 2}) { // the first of its group and the last
        SCOPED_TRACE(record);
        Cities->Groups().MoveItemToLevel(TCities::City, -1);
        Cities->MoveToRecord(record);
        Cities->Groups().MoveItemToLevel(TCities::City, 0);
        EXPECT_EQ(Rows(), "Kyiv Oslo +Rome 0 2");
        EXPECT_EQ(Cities->CurrentRowIndex(), record == 0 ? 3 : 4);
        Cities->Groups().MoveItemToLevel(TCities::Chips, 1);
        EXPECT_EQ(Cities->FillRowInfo(Cities->CurrentRowIndex()).Level, 2);
        EXPECT_EQ(Cities->CurrentRecordIndex(), record);
        Cities->Groups().MoveItemToLevel(TCities::Chips, -1);
    }
}

TEST_F(GroupsTest, LieInEachOther) {
    Cities->Groups().MoveItemToLevel(TCities::Chips, 0);
    EXPECT_EQ(Rows(), "30 20 10 ");
    Expand(2);
    EXPECT_EQ(Rows(), "30 20 +10 Oslo Rome ");
    EXPECT_EQ(Cities->Groups().ChildCount(Cities->Groups().GroupIndexOfRow(2)), 2);
    Cities->MoveToRow(4);
    Collapse(2);
    EXPECT_EQ(Cities->CurrentRowIndex(), 2);
    Cities->Groups().ExpandRow(2, true, true);
    EXPECT_EQ(Rows(), "30 20 +10 +Oslo 1 +Rome 2 ");
    Cities->Groups().MoveItemToLevel(TCities::Chips, -1);
    EXPECT_EQ(Rows(), "Kyiv Oslo Rome");
    Cities->ClearSortOrders(false);
    Cities->ChangeSortOrder(TCities::City, soDescending);
    EXPECT_EQ(Rows(), "Rome Oslo Kyiv");
    Cities->ClearSortOrders(false);
    EXPECT_EQ(Rows(), "Kyiv Oslo Rome");
}

TEST_F(GroupsTest, AreFoundAgainByTheirValues) {
    Expand(2);
    Cities->ChangeValueAt(4, TCities::City, "Bern");
    EXPECT_EQ(Rows(), "Bern Oslo +Rome 0 2");
    Cities->ChangeValueAt(0, TCities::City, "Bonn"); // the first record of the open group
    EXPECT_EQ(Rows(), "Bern Bonn Oslo +Rome 2");
    Cities->Selection().SetMultiSelect(true);
    Cities->Selection().ChangeRowSelection(3, true);
    Cities->Selection().ChangeRowSelection(4, true);
    Cities->ChangeValueAt(4, TCities::City, "Wien");
    EXPECT_EQ(Rows(), "Bonn Oslo +Rome 2 Wien");
    EXPECT_TRUE(Cities->Selection().IsRowSelected(2) && Cities->Selection().IsRowSelected(3));
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 2);
}

TEST_F(GroupsTest, StayWhenAllTheirRecordsChangeAtOnce) {
    const auto change = [this](const char* city, int chipsOf0, int chipsOf2) {
        TcxDataUpdate update(*Cities);
        for (const auto& [record, chips] : {std::pair(0, chipsOf0), std::pair(2, chipsOf2)}) {
            Cities->ChangeValueAt(record, TCities::City, city);
            Cities->ChangeValueAt(record, TCities::Chips, chips);
        }
        update.Close();
    };
    Expand(2);
    Cities->Selection().SetMultiSelect(true);
    Cities->Selection().ChangeRowSelection(2, true);
    change("Rome", 5, 50);
    EXPECT_EQ(Rows(), "Kyiv Oslo +Rome 2 0");
    EXPECT_TRUE(Cities->Selection().IsRowSelected(2));
    change("Riga", 50, 5); // under another name
    EXPECT_EQ(Rows(), "Kyiv Oslo +Riga 0 2");
    EXPECT_TRUE(Cities->Selection().IsRowSelected(2));
    change("Oslo", 50, 5); // now they are in another group
    EXPECT_EQ(Rows(), "Kyiv Oslo");
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 0);
}

TEST_F(GroupsTest, KeepTheFocusWhenTheirRecordsGoElsewhere) {
    for (const bool open : {false, true}) {
        Cities->Groups().ExpandAll(open);
        Cities->MoveToRow(open ? 2 : 1);
        EXPECT_EQ(Cities->CurrentRecordIndex(), 1);
        int told = -1;
        Cities->OnUpdateControl = [&told](const TcxUpdateControlInfo& info) {
            if (const auto* focus = dynamic_cast<const TcxFocusedRecordChangedInfo*>(&info))
                told = focus->FocusedRecordIndex;
        };
        Cities->ChangeValueAt(1, TCities::City, "Rome");
        EXPECT_EQ(told, 3);
        EXPECT_EQ(Cities->CurrentRecordIndex(), 3);
        EXPECT_EQ(Cities->FillRowInfo(Cities->CurrentRowIndex()).Level, 0);
        Cities->ChangeValueAt(3, TCities::City, "Kyiv"); // the last of Oslo
        EXPECT_EQ(Cities->CurrentRecordIndex(), 3);
        EXPECT_EQ(Cities->FillRowInfo(Cities->CurrentRowIndex()).Level, 1);
        Cities->OnUpdateControl = {};
        for (const int record : {1, 3})
            Cities->ChangeValueAt(record, TCities::City, "Oslo");
    }
}

TEST_F(GroupsTest, LeaveTheFocusToTheTopRowAfterSorting) {
    Cities->SetOptions(Cities->Options() | dcoFocusTopRowAfterSorting);
    Cities->MoveToRow(1);
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    EXPECT_EQ(Cities->CurrentRowIndex(), 0);
    EXPECT_EQ(Rows(), "Kyiv Oslo Rome");
}

// A group has the value of its first record.
TEST_F(GroupsTest, StayOpenWhereAHandlerTakesSeveralValuesForTheSame) {
    Cities->Groups().MoveItemToLevel(TCities::City, -1);
    for (const auto& [record, chips] : {std::pair(0, 12), {1, 15}, {2, 17}, {3, 21}, {4, 33}})
        Cities->ChangeValueAt(record, TCities::Chips, chips);
    Cities->OnCompare = [](TcxCustomDataController*, int, int, int, const TVariant& a, const TVariant& b,
                           int& result) { result = a.ToInteger() / 10 - b.ToInteger() / 10; };
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    Cities->Groups().MoveItemToLevel(TCities::Chips, 0);
    const auto openRecords = [this] {
        QStringList records;
        for (int row = 0; row < Cities->RowTotal(); ++row)
            if (const TcxRowInfo info = Cities->FillRowInfo(row); info.Level == 1)
                records << QString::number(info.RecordIndex);
        return records.join(' ');
    };
    Expand(0);
    EXPECT_EQ(openRecords(), "0 1 2");
    Cities->Filter()->CreateItemIn(nullptr, Cities->ItemObject(TCities::Chips), focGreater, 12, "12");
    Cities->Filter()->SetActive(true);
    EXPECT_EQ(openRecords(), "1 2");
    Cities->Filter()->SetActive(false);
    EXPECT_EQ(openRecords(), "0 1 2");
    Cities->ChangeValueAt(0, TCities::Chips, 25);
    EXPECT_EQ(openRecords(), "1 2");
    Cities->ChangeValueAt(0, TCities::Chips, 19);
    EXPECT_EQ(openRecords(), "0 1 2");
    Cities->ChangeValueAt(2, TCities::Chips, 33);
    EXPECT_EQ(openRecords(), "0 1");
}

TEST_F(GroupsTest, StaySelectedWhenRowsMove) {
    Cities->Selection().SetMultiSelect(true);
    Cities->Filter()->CreateItemIn(nullptr, Cities->ItemObject(TCities::Chips), focGreater, 10, "10");
    for (const TcxDataControllerOptions options : {TcxDataControllerOptions(), Cities->Options()}) {
        Cities->SetOptions(options);
        Cities->Selection().ChangeRowSelection(2, true);
        Cities->Selection().ChangeSelectionAnchor(2);
        Cities->ChangeSortOrder(TCities::Chips, soAscending);
        EXPECT_TRUE(Cities->Selection().IsRowSelected(2));
        Cities->ChangeSortOrder(TCities::City, soDescending);
        EXPECT_EQ(Rows(), "Rome Oslo Kyiv");
        EXPECT_EQ(Cities->Selection().SelectedRowIndex(0), 0);
        Cities->ChangeSortOrder(TCities::City, soAscending);
    }
    Cities->Filter()->SetActive(true);
    EXPECT_EQ(Rows(), "Kyiv Rome");
    EXPECT_EQ(Cities->Selection().SelectedRowIndex(0), 1);
    EXPECT_EQ(Cities->Selection().SelectionAnchorRow(), 1);
}

TEST_F(GroupsTest, MoveTheSelectionWhenTheyOpen) {
    Cities->Selection().SetMultiSelect(true);
    for (const TcxDataControllerOptions options : {TcxDataControllerOptions(), Cities->Options()}) {
        Cities->SetOptions(options);
        Cities->Selection().ChangeRowSelection(2, true);
        Cities->Selection().ChangeSelectionAnchor(2);
        Expand(0);
        EXPECT_EQ(Cities->Selection().SelectedRowIndex(0), 3);
        EXPECT_EQ(Cities->Selection().SelectionAnchorRow(), 3);
        Collapse(0);
        EXPECT_EQ(Cities->Selection().SelectedRowIndex(0), 2);
        Cities->Selection().ClearSelection();
    }
}

TEST_F(GroupsTest, AllOpenAndCloseAtOnce) {
    Cities->SetOptions({}); // what is hidden stays selected
    Cities->Groups().MoveItemToLevel(TCities::Chips, 0);
    Cities->Selection().SetMultiSelect(true);
    int told = 0;
    Cities->OnUpdateControl = [&told](const TcxUpdateControlInfo& info) {
        told += dynamic_cast<const TcxDataChangedInfo*>(&info) != nullptr;
    };
    Cities->Groups().ExpandAll(true);
    EXPECT_EQ(Rows(), "+30 +Rome 0 +20 +Kyiv 4 +10 +Oslo 1 +Rome 2 + +Oslo 3");
    EXPECT_EQ(told, 1);
    Cities->MoveToRecord(1);
    Cities->Selection().SelectRows(6, 8);
    EXPECT_EQ(Cities->Selection().SelectedRecordAt(0), 1); // of the group
    EXPECT_EQ(Cities->Selection().SelectedRecordAt(2), 1);
    told = 0;
    Cities->Groups().ExpandAll(false);
    EXPECT_EQ(Rows(), "30 20 10 ");
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Cities->CurrentRowIndex(), 2);
    QStringList selected;
    for (int i = 0; i < Cities->Selection().SelectedRowCount(); ++i)
        selected << QString::number(Cities->Selection().SelectedRecordAt(i));
    selected.sort();
    EXPECT_EQ(selected.join(' '), "-1 1 1"); // the inner group has no row now
    EXPECT_EQ(Cities->Selection().SelectedRecordAt(3), -1);
}

TEST_F(GroupsTest, GoWithAllTheirRecords) {
    Cities->MoveToRow(2);
    Cities->Editing().DeleteFocusedRow();
    EXPECT_EQ(Rows(), "Kyiv Oslo");
    EXPECT_EQ(Cities->StoredRecordCount(), 3);
    Cities->Selection().SetMultiSelect(true);
    Cities->Selection().SelectAllRows();
    Cities->Editing().DeleteSelectedRows();
    EXPECT_EQ(Cities->StoredRecordCount(), 0);
    EXPECT_EQ(Rows(), "");
}

TEST_F(GroupsTest, GiveTheirValuesToNewRecords) {
    Expand(1);
    Cities->MoveToRecord(3);
    Cities->Editing().InsertNew();
    EXPECT_EQ(Cities->Text(Cities->CurrentRecordIndex(), TCities::City), "Oslo");
    EXPECT_EQ(Cities->StoredRecordCount(), 6);
}

// The last one isn't that of the last row, which is its city's.
TEST_F(GroupsTest, TakeNewRecordsBehindTheLastOne) {
    Cities->Groups().MoveItemToLevel(TCities::Chips, 1);
    EXPECT_EQ(Rows(), "Kyiv Oslo Rome");
    Cities->Editing().AppendNew();
    EXPECT_EQ(Rows(), "Kyiv Oslo +Rome 30 +10 2 5");
}

// Left when a comparison fails half way: rows that show what there is.
TEST_F(GroupsTest, GiveWayToAnError) {
    Expand(2);
    Cities->Selection().SetMultiSelect(true);
    Cities->Selection().ChangeRowSelection(2, true); // of a group, whose row goes
    Cities->OnCompare = [](TcxCustomDataController*, int, int, int, const TVariant&, const TVariant&, int&) {
        throw Exception("no");
    };
    EXPECT_THROW(Cities->ChangeStoredRecordCount(3), Exception);
    EXPECT_EQ(Rows(), "0 1 2");
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 0);
    Cities->OnCompare = nullptr;
    Cities->RequestFullUpdate();
    EXPECT_EQ(Rows(), "Oslo Rome");
}

// At any of its comparisons, also those that look for groups which were open.
TEST_F(GroupsTest, OutliveAHandlerThatChangesTheirFields) {
    for (int call = 1, calls = 1; calls >= call; ++call) {
        const Owned<TCities> cities = NewOwned<TCities>(nullptr);
        cities->Groups().MoveItemToLevel(TCities::City, 0);
        cities->Groups().MoveItemToLevel(TCities::Chips, 1);
        cities->Groups().ExpandAll(true);
        cities->Filter()->CreateItemIn(nullptr, cities->ItemObject(TCities::City), focNotEqual, "Rome", "");
        calls = 0;
        cities->OnCompare = [&](TcxCustomDataController*, int, int, int, const TVariant& a, const TVariant& b,
                                int& result) {
            result = CompareVariants(a, b);
            if (++calls == call)
                cities->SetItemValueType(TCities::Chips, ValueType<TcxStringValueType>());
        };
        try {
            cities->Filter()->SetActive(true);
        } catch (const EAbort&) { // the rows are built anew
        }
        cities->OnCompare = nullptr;
        cities->RequestFullUpdate();
        EXPECT_EQ(cities->Groups().ChildCount(-1), 2) << call;
    }
}

// Rows and groups are those of a plain walk over the sorted records, and what was open and could be seen
// stays open. `grain` values in a row are the same to a handler that compares them.
class TRandomGroups {
public:
    TRandomGroups(unsigned seed, int grain) : Random_(seed), Grain_(grain) {
        if (grain > 1)
            Table_->OnCompare = [grain](TcxCustomDataController*, int, int, int, const TVariant& a,
                                        const TVariant& b,
                                        int& result) { result = Grain(a, grain) - Grain(b, grain); };
        for (int i = 0; i < 3; ++i)
            Table_->AddColumn(ValueType<TcxIntegerValueType>());
        Table_->Selection().SetMultiSelect(true);
        Table_->Filter()->CreateItemIn(nullptr, Table_->ItemObject(2), focLess, 3, "3");
    }

    void Run(int steps) {
        for (int i = 0; i < steps && !testing::Test::HasFailure(); ++i) {
            const std::vector<TcxCustomDataField*> fields = Table_->Info().Groups().Fields();
            const std::set<TPath> open = OpenGroups();
            const bool closes = Step();
            SCOPED_TRACE(i);
            CompareRows();
            if (fields == Table_->Info().Groups().Fields() && !closes)
                CompareOpenGroups(open);
        }
    }

private:
    using TPath = std::vector<int>;

    int Any(int count) { return int(Random_() % unsigned(count)); }
    static int Grain(const TVariant& value, int grain) {
        return VarIsNull(value) ? -1 : value.ToInteger() / grain;
    }
    int Value(int record, const TcxCustomDataField* field) const {
        return Grain(Table_->FieldValue(record, *field), Grain_);
    }

    TPath PathOf(int record, int level) const {
        TPath path;
        for (int i = 0; i <= level; ++i)
            path.push_back(Value(record, Table_->Info().Groups().FieldAt(i)));
        return path;
    }

    bool Step() { // true when it may close groups
        const int records = Table_->StoredRecordCount(), rows = Table_->RowTotal();
        switch (records < 3 ? 0 : Any(11)) {
        case 0:
            Table_->InsertRecordAt(Any(records + 1));
            return false;
        case 1:
        case 2:
        case 3:
            Table_->ChangeValueAt(Any(records), Any(3), Any(4));
            return false;
        case 4:
            Table_->RemoveRecord(Any(records));
            return false;
        case 5:
            Table_->ChangeSortOrder(Any(3), TcxDataSortOrder(Any(3)));
            return false;
        case 6:
            Table_->Groups().MoveItemToLevel(Any(3), Any(4) - 1);
            return true;
        case 7:
            Table_->Filter()->SetActive(Any(2));
            return false;
        case 8:
            if (rows > 0)
                Table_->MoveToRow(Any(rows));
            return false;
        case 9:
            if (rows > 0)
                Table_->Selection().ChangeRowSelection(Any(rows), Any(3) > 0);
            return false;
        default:
            if (rows > 0) {
                const std::set<TPath> selected = SelectedRows();
                Table_->Groups().ExpandRow(Any(rows), Any(3) > 0, Any(4) == 0);
                for (const TPath& path : SelectedRows())
                    EXPECT_TRUE(selected.contains(path));
            }
            return true;
        }
    }

    // By the values of their groups, and the record where it is one.
    std::set<TPath> SelectedRows() const {
        std::set<TPath> result;
        const int levels = Table_->Info().Groups().LevelCount();
        for (int i = 0; i < Table_->Selection().SelectedRowCount(); ++i) {
            const TcxRowInfo info = Table_->FillRowInfo(Table_->Selection().SelectedRowIndex(i));
            TPath path = PathOf(info.RecordIndex, std::min(info.Level, levels - 1));
            if (info.Level == levels)
                path.push_back(info.RecordIndex);
            result.insert(path);
        }
        return result;
    }

    std::set<TPath> OpenGroups() const {
        std::set<TPath> result;
        for (int row = 0; row < Table_->RowTotal(); ++row)
            if (const TcxRowInfo info = Table_->FillRowInfo(row); info.Expanded)
                result.insert(PathOf(info.RecordIndex, info.Level));
        return result;
    }

    // A group whose records all have other values now has no other way to be found again than by chance.
    void CompareOpenGroups(const std::set<TPath>& open) const {
        for (int row = 0; row < Table_->RowTotal(); ++row) {
            const TcxRowInfo info = Table_->FillRowInfo(row);
            const bool isGroup = info.Level < Table_->Info().Groups().LevelCount();
            ASSERT_TRUE(!isGroup || info.Expanded || !open.count(PathOf(info.RecordIndex, info.Level)))
                << row;
        }
    }

    void CompareRows() const {
        const TcxDataGroups& groups = Table_->Info().Groups();
        const int levels = groups.LevelCount();
        ASSERT_EQ(levels, Table_->Groups().LevelCount());
        int row = 0, openLevel = 0;
        TPath last;
        for (int position = 0; position < Table_->Info().RecordListCount(); ++position) {
            const int record = Table_->Info().RecordListItem(position);
            const TPath path = PathOf(record, levels - 1);
            const int same =
                int(std::mismatch(path.begin(), path.end(), last.begin(), last.end()).first - path.begin());
            for (int level = last.empty() ? 0 : same; level < levels; ++level) {
                if (level > openLevel)
                    continue;
                const TcxRowInfo info = Table_->FillRowInfo(row++);
                ASSERT_EQ(info.Level, level);
                ASSERT_EQ(info.RecordIndex, record);
                openLevel = level + info.Expanded;
            }
            last = path;
            const bool shown = openLevel == levels;
            ASSERT_EQ(Table_->RowOfRecord(record, false), shown ? row : -1);
            if (shown) {
                ASSERT_EQ(Table_->FillRowInfo(row).RecordIndex, record);
                ASSERT_EQ(Table_->FillRowInfo(row++).Level, levels);
            }
        }
        ASSERT_EQ(Table_->RowTotal(), row);
        ASSERT_LT(Table_->CurrentRowIndex(), std::max(row, 0));
        for (int i = 0; i < Table_->Selection().SelectedRowCount(); ++i) {
            const TcxDataSelection::TEntry& entry = Table_->Info().Selection().EntryAt(i);
            const TcxRowInfo info = Table_->FillRowInfo(entry.RowIndex);
            ASSERT_EQ(info.Level < levels, entry.Level == TcxDataSelection::GroupLevel);
            ASSERT_EQ(info.Level < levels ? groups.GroupIndexOfRow(entry.RowIndex) : info.RecordIndex,
                      entry.Index);
        }
    }

    std::mt19937 Random_;
    const int Grain_;
    const Owned<TTableController> Table_ = NewOwned<TTableController>(nullptr);
};

TEST(RandomGroups, AreThoseOfAPlainWalk) {
    for (unsigned seed = 0; seed < 300 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        TRandomGroups(seed, 1 + int(seed % 2)).Run(200);
    }
}

} // namespace
