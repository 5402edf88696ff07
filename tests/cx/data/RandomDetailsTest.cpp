#include "Details.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

namespace {

// Houses in a plain list, each with what is open in it, beside a table that is sorted, filtered, grouped and
// edited meanwhile.
class TRandomDetails {
public:
    explicit TRandomDetails(unsigned seed) : Random_(seed) {
        Table_.Filter()->CreateItemIn(nullptr, Table_.ItemObject(TDetailTable::Value), focLess, 3, "3");
        Table_.Selection().SetMultiSelect(true);
    }

    void Run(int steps) {
        for (int i = 0; i < steps && !testing::Test::HasFailure(); ++i) {
            TcxDataUpdate update(Table_);
            QString name = Step();
            while (Any(4) == 0)
                name += ", " + Step();
            update.Close();
            SCOPED_TRACE(QString("step %1: %2").arg(i).arg(name).toStdString());
            Compare();
        }
    }

private:
    static constexpr int RelationCount = 2;

    struct THouse {
        explicit THouse(int id = 0) : Id(id) {}
        int Id;
        int Relation = 0;
        bool Expanded = false;
        std::map<int, std::vector<int>> Details; // those that were made, by relation
    };

    int Any(int count) { return int(Random_() % unsigned(count)); }

    QString Step() {
        if (Houses_.empty() || Any(10) == 0) {
            const int record = Any(int(Houses_.size()) + 1);
            Houses_.insert(Houses_.begin() + record, THouse(++LastId_));
            TcxDataUpdate update(Table_);
            Table_.InsertRecordAt(record);
            Table_.ChangeValueAt(record, TDetailTable::Id, LastId_);
            Table_.ChangeValueAt(record, TDetailTable::Value, Any(5));
            update.Close();
            return "insert";
        }
        const int record = Any(int(Houses_.size()));
        THouse& house = Houses_[record];
        const int relation = Any(RelationCount);
        switch (Any(16)) {
        case 0:
            Houses_.erase(Houses_.begin() + record);
            Table_.RemoveRecord(record);
            return "remove";
        case 1: {
            const int count = int(Houses_.size()) - Any(3);
            Houses_.resize(std::max(count, 0));
            Table_.ChangeStoredRecordCount(count);
            return "cut";
        }
        case 2:
            Table_.ChangeSortOrder(Any(2), TcxDataSortOrder(Any(3)));
            return "sort";
        case 3:
            Table_.Filter()->SetActive(!Table_.Filter()->Active());
            return "filter";
        case 4:
            Table_.Groups().MoveItemToLevel(TDetailTable::Value, Any(2) - 1);
            return "group";
        case 5:
            Table_.ChangeValueAt(record, TDetailTable::Value, Any(5));
            return "write";
        case 6:
            if (Table_.RowTotal() > 0)
                Table_.MoveToRow(Any(Table_.RowTotal()));
            return "focus";
        case 7: {
            const bool expand = Any(3) > 0;
            EXPECT_EQ(Table_.Details().ExpandDetails(record, expand), house.Expanded != expand);
            house.Expanded = expand;
            return "expand";
        }
        case 8:
            Table_.Details().SelectDetailRelation(record, relation);
            house.Relation = relation;
            return "relation";
        case 9:
            if (Any(4) > 0)
                break;
            Table_.Details().CollapseEveryDetail();
            for (THouse& each : Houses_) {
                each.Expanded = false;
                each.Details.clear();
            }
            return "collapse all";
        case 10:
            Table_.Details().ClearDetailLinkObject(record, relation);
            house.Details.erase(relation);
            return "clear";
        case 11:
            if (Table_.RowTotal() > 0)
                Table_.Groups().ExpandRow(Any(Table_.RowTotal()), Any(2), false);
            return "expand group";
        default:
            break;
        }
        std::vector<int>& rooms = house.Details[relation];
        TDetailTable& detail = *Table_.Detail(record, relation);
        const int room = rooms.empty() ? -1 : Any(int(rooms.size()));
        if (room == -1 || Any(3) == 0) {
            rooms.push_back(++LastId_);
            detail.Add(LastId_, Any(5));
            return "add detail";
        }
        if (Any(4) == 0) {
            rooms.erase(rooms.begin() + room);
            detail.RemoveRecord(room);
            return "remove detail";
        }
        // An edit that goes on stays with its record, whatever the master does.
        detail.Editing().PostEditing();
        detail.MoveToRecord(room);
        EXPECT_TRUE(detail.Editing().PutEditValue(TDetailTable::Value, Any(5), TcxEditedForm::Value));
        return "edit detail";
    }

    void Compare() {
        ASSERT_EQ(Table_.StoredRecordCount(), int(Houses_.size()));
        int links = 0;
        for (int record = 0; record < int(Houses_.size()); ++record) {
            const THouse& house = Houses_[record];
            ASSERT_EQ(Table_.ValueAt(record, TDetailTable::Id).ToInteger(), house.Id);
            ASSERT_EQ(Table_.Details().IsDetailExpanded(record), house.Expanded);
            ASSERT_EQ(Table_.Details().ShownDetailRelation(record), house.Relation);
            for (int relation = 0; relation < RelationCount; ++relation) {
                const auto rooms = house.Details.find(relation);
                ASSERT_EQ(Table_.Details().HasDetailObjectOf(record, relation), rooms != house.Details.end());
                if (rooms == house.Details.end())
                    continue;
                ++links;
                const TDetailTable& detail = *Table_.Detail(record, relation);
                ASSERT_EQ(detail.OwningMasterRecord(), record);
                ASSERT_EQ(detail.StoredRecordCount(), int(rooms->second.size()));
                for (int i = 0; i < detail.StoredRecordCount(); ++i)
                    ASSERT_EQ(detail.ValueAt(i, TDetailTable::Id).ToInteger(), rooms->second[i]);
            }
        }
        ASSERT_EQ(TDetailTable::TLink::Count, links);
    }

    std::mt19937 Random_;
    THouses All_;
    TDetailTable& Table_ = *All_.Table;
    std::vector<THouse> Houses_;
    int LastId_ = 0;
};

} // namespace

TEST(RandomDetailsTest, StayWithTheirRecords) {
    for (unsigned seed = 0; seed < 50 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        TRandomDetails(seed).Run(400);
    }
}
