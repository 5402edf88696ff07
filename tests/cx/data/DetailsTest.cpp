#include "Details.h"

#include <gtest/gtest.h>

namespace {

class DetailsTest : public testing::Test {
protected:
    void SetUp() override {
        for (int id = 1; id <= 4; ++id)
            Table.Add(id, id);
        Table.OnDetailExpanding = [this](QObject*, int record, bool& allow) {
            Log << QString("ask%1").arg(record);
            allow = Allow;
        };
        Table.OnDetailExpanded = [this](QObject*, int record) { Log << QString("open%1").arg(record); };
        Table.OnDetailCollapsed = [this](QObject*, int record) { Log << QString("close%1").arg(record); };
    }

    struct TCounted { // counts after all of it has gone
        ~TCounted() { EXPECT_EQ(TDetailTable::TLink::Count, 0); }
    } Counted;
    THouses Houses;
    TDetailTable& Table = *Houses.Table;
    QStringList Log;
    bool Allow = true;
};

} // namespace

TEST_F(DetailsTest, OpenUnlessSomeoneObjects) {
    Allow = false;
    EXPECT_FALSE(Table.Details().ExpandDetails(1, true));
    EXPECT_FALSE(Table.Details().IsDetailExpanded(1));
    Allow = true;
    EXPECT_TRUE(Table.Details().ExpandDetails(1, true));
    EXPECT_FALSE(Table.Details().ExpandDetails(1, true));
    EXPECT_TRUE(Table.Details().IsDetailExpanded(1));
    EXPECT_TRUE(Table.Details().ExpandDetails(1, false));
    EXPECT_FALSE(Table.Details().ExpandDetails(99, true));
    EXPECT_EQ(Log.join(' '), "ask1 ask1 open1 close1");
}

TEST_F(DetailsTest, AreNoneWithoutALinkedLevel) {
    Table.Details().ExpandDetails(1, true);
    Table.Detail(1, 0)->Add(7, 7);
    EXPECT_EQ(Table.Details().ShownDetailRelation(1), 0);
    Houses.RoomLevel->AssignRelation(nullptr, true);
    EXPECT_EQ(TDetailTable::TLink::Count, 0);
    EXPECT_TRUE(Table.Details().IsDetailExpanded(1)); // there are gardens
    Table.Details().RelationList().Clear();
    EXPECT_FALSE(Table.Details().IsDetailExpanded(1));
    EXPECT_EQ(Table.Details().ShownDetailRelation(1), -1);
    EXPECT_EQ(Table.Fields().FieldCount(), Table.CountItems());
    EXPECT_FALSE(Houses.GardenLevel->IsDetail());
}

TEST_F(DetailsTest, KnowTheirPlace) {
    TDetailTable* rooms = Table.Detail(2, 0);
    rooms->Add(7, 7);
    TDetailTable* chairs = rooms->Detail(0, 0);
    EXPECT_EQ(rooms->DetailRole(), TcxCustomDataController::TDetailRole::Clone);
    EXPECT_EQ(Houses.RoomLevel->DetailRole(), TcxCustomDataController::TDetailRole::Level);
    EXPECT_EQ(chairs->RootController(), &Table);
    EXPECT_EQ(chairs->DetailLevelController(), Houses.ChairLevel.get());
    EXPECT_EQ(chairs->OwningMaster(), rooms);
    EXPECT_TRUE(Table.Details().DetailRecordsExist(2, 0));
    EXPECT_FALSE(Table.Details().DetailRecordsExist(2, 1));

    std::vector<TcxCustomDataController*> visited;
    TcxDataControllerDetails::VisitDetailPath(
        *Houses.ChairLevel->OwningRelation(),
        [&visited](TcxCustomDataController& clone) { visited.push_back(&clone); });
    EXPECT_EQ(visited, std::vector<TcxCustomDataController*>{chairs});

    Houses.ChairLevel->StructureChanged(nullptr); // all chairs are made anew
    EXPECT_FALSE(rooms->Details().HasDetailObjectOf(0, 0));
    EXPECT_TRUE(Table.Details().HasDetailObjectOf(2, 0));
}

TEST_F(DetailsTest, AreNotKeptWhenTheirRecordGoesWhileTheyAreMade) {
    Table.WhileMakingDetails = [this] { Table.RemoveRecord(3); };
    EXPECT_EQ(Table.Details().DetailObjectOf(3, 0), nullptr);
    EXPECT_EQ(TDetailTable::TLink::Count, 0);
    Table.WhileMakingDetails = [this] { Table.Details().ClearDetailLinkObject(2, -1); };
    EXPECT_NE(Table.Details().DetailObjectOf(2, 0), nullptr);
    Table.WhileMakingDetails = [this] { EXPECT_EQ(Table.Details().DetailObjectOf(1, 0), nullptr); };
    EXPECT_NE(Table.Details().DetailObjectOf(1, 1), nullptr);
}

TEST_F(DetailsTest, BearWhatHandlersDo) {
    Table.OnDetailExpanding = [this](QObject*, int, bool&) { Table.ChangeStoredRecordCount(1); };
    EXPECT_FALSE(Table.Details().ExpandDetails(2, true)); // it has gone
    Table.OnDetailExpanding = [this](QObject*, int record, bool&) {
        Table.OnDetailExpanding = nullptr;
        Table.Details().ExpandDetails(record, true);
    };
    EXPECT_FALSE(Table.Details().ExpandDetails(0, true)); // it was done meanwhile
    EXPECT_TRUE(Table.Details().IsDetailExpanded(0));

    Table.Detail(0, 0)->Add(7, 7);
    Table.Detail(0, 0)->OnDetailExpanded = [this](QObject*, int) { Table.RemoveRecord(0); };
    EXPECT_TRUE(Table.Detail(0, 0)->Details().ExpandDetails(0, true)); // takes its own table away
    EXPECT_EQ(TDetailTable::TLink::Count, 0);

    Table.Add(8, 8);
    Table.OnDetailExpanded = [this](QObject*, int) { Houses.Table.reset(); };
    EXPECT_TRUE(Table.Details().ExpandDetails(0, true));
}

// Records that are read anew

namespace {

// Houses that are kept elsewhere. Their handles change with every reading.
class THouseSource : public TcxExternalDataSource {
public:
    std::vector<std::pair<int, int>> Houses;

    void LoadRecords() override {
        for (size_t i = 0; i < Houses.size(); ++i)
            CurrentProvider->StoreHandle(int(i));
    }
    TVariant Value(int handle, int itemIndex) override {
        return itemIndex == 0 ? Houses.at(handle).first : Houses.at(handle).second;
    }
    void SetValue(int handle, int itemIndex, const TVariant& value) override {
        (itemIndex == 0 ? Houses.at(handle).first : Houses.at(handle).second) = value.ToInteger();
        Provider->SourceDataChanged(dcValue, itemIndex, handle);
    }
    int AppendRecord() override {
        Houses.emplace_back();
        Provider->SourceDataChanged(dcFull, -1, -1);
        return int(Houses.size()) - 1;
    }
    void DeleteRecord(int handle) override {
        Houses.erase(Houses.begin() + handle);
        Provider->SourceDataChanged(dcFull, -1, -1);
    }
    void SetRecordCount(int count) override {
        Houses.resize(count);
        Provider->SourceDataChanged(dcFull, -1, -1);
    }
    bool HasChildren(int record, int relation) override {
        ++Asked;
        return (record + relation) % 2 == 0;
    }
    int Asked = 0;
};

class ReloadTest : public testing::Test {
protected:
    void SetUp() override {
        Source.Houses = {{1, 10}, {2, 20}, {3, 10}, {4, 20}, {5, 30}};
        Table.Provider().SetExternalSource(&Source);
        Table.Selection().SetMultiSelect(true);
    }
    // The first house goes, and another one comes in front.
    void Reload() {
        Table.BeginPreservingUpdate();
        Source.Houses.erase(Source.Houses.begin());
        Source.Houses.insert(Source.Houses.begin(), {{8, 20}, {9, 10}});
        Source.Provider->SourceDataChanged(dcFull, -1, -1);
        Table.EndPreservingUpdate();
    }
    QString Selected() const {
        QStringList ids;
        Table.VisitRows(true, [&](int row, const TcxRowInfo& info) {
            ids << QString("%1:%2").arg(row).arg(Table.Text(info.RecordIndex, 0));
        });
        return ids.join(' ');
    }

    THouseSource Source;
    THouses Houses;
    TDetailTable& Table = *Houses.Table;
};

} // namespace

TEST_F(ReloadTest, KeepsWhatWasOpenAndSelected) {
    Table.Details().ExpandDetails(1, true);
    Table.Details().ExpandDetails(3, true);
    Table.Details().SelectDetailRelation(3, 1);
    for (const int row : {0, 2, 4})
        Table.Selection().ChangeRowSelection(row, true);
    EXPECT_EQ(Selected(), "0:1 2:3 4:5");
    Reload();
    QString open;
    for (int record = 0; record < Table.StoredRecordCount(); ++record)
        if (Table.Details().IsDetailExpanded(record))
            open +=
                QString("%1/%2 ").arg(Table.Text(record, 0)).arg(Table.Details().ShownDetailRelation(record));
    EXPECT_EQ(open, "2/0 4/1 ");
    EXPECT_EQ(Selected(), "3:3 5:5");
}

TEST_F(ReloadTest, KeepsWhatWasOpenInDetails) {
    THouseSource rooms;
    rooms.Houses = {{1, 1}, {2, 2}, {3, 3}};
    Houses.RoomLevel->Provider().SetExternalSource(&rooms);
    Table.Details().ExpandDetails(1, true);
    Table.Detail(1, 0)->Details().ExpandDetails(2, true);
    Reload();
    EXPECT_FALSE(Table.Detail(2, 0)->Details().IsDetailExpanded(1));
    EXPECT_TRUE(Table.Detail(2, 0)->Details().IsDetailExpanded(2));
}

TEST_F(ReloadTest, KeepsGroupsOpen) {
    Table.Groups().MoveItemToLevel(TDetailTable::Value, 0);
    Table.Groups().ExpandRow(1, true, false);      // 20
    Table.Selection().ChangeRowSelection(3, true); // house 4
    EXPECT_EQ(Table.RowTotal(), 5);
    EXPECT_EQ(Selected(), "3:4");
    Reload();
    EXPECT_EQ(Table.RowTotal(), 6);
    EXPECT_EQ(Table.RowTexts(TDetailTable::Value), "10 20 20 20 20 30");
    EXPECT_EQ(Selected(), "4:4");
}

// Without keys there is only the number of a record to go by.
TEST_F(ReloadTest, LeavesNothingBehindOfRecordsThatWent) {
    Table.Groups().MoveItemToLevel(TDetailTable::Value, 0);
    Table.Groups().ExpandRow(2, true, false);
    Table.Selection().ChangeRowSelection(3, true);
    Source.SetRecordCount(1);
    EXPECT_EQ(Selected(), "");
    EXPECT_EQ(Table.RowTotal(), 1);
}

TEST_F(ReloadTest, AsksOnceWhetherThereAreDetails) {
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(Table.Details().DetailRecordsExist(1, 1));
        EXPECT_FALSE(Table.Details().DetailRecordsExist(1, 0));
    }
    EXPECT_EQ(Source.Asked, 2);
    Table.Details().ResetDetailHasChildren();
    EXPECT_TRUE(Table.Details().DetailRecordsExist(1, 1));
    EXPECT_EQ(Source.Asked, 3);
}

TEST_F(ReloadTest, SharesOneSourceWithAllDetails) {
    auto rooms = std::make_unique<THouseSource>();
    rooms->Houses = {{1, 1}, {2, 2}};
    Houses.RoomLevel->Provider().SetExternalSource(rooms.get());
    EXPECT_EQ(Houses.RoomLevel->StoredRecordCount(), 0); // only a pattern
    const TDetailTable& first = *Table.Detail(0, 0);
    const TDetailTable& second = *Table.Detail(1, 0);
    EXPECT_EQ(first.RowTexts() + ", " + second.RowTexts(), "1 2, 1 2");
    rooms.reset();
    EXPECT_EQ(first.RowTotal() + second.RowTotal(), 0);
}
