#include "Cities.h"

#include "cxDataLocate.h"
#include "cxDataReaders.h"

#include <gtest/gtest.h>

namespace {

class SearchTest : public testing::Test {
protected:
    void SetUp() override {
        Table->AddColumn(ValueType<TcxStringValueType>());
        TcxDataUpdate update(*Table);
        for (const char* text : {"berry", "apple", "Banana"})
            Table->ChangeValueAt(Table->AddNewRecord(), 0, text);
        Table->SetOptions(dcoCaseInsensitive);
        Table->ChangeSortOrder(0, soAscending);
        update.Close();
        Table->MoveToRow(0);
        Table->OnUpdateControl = [this](const TcxUpdateControlInfo& info) {
            Told += dynamic_cast<const TcxSearchChangedInfo*>(&info) != nullptr;
        };
    }

    QString Focused() const {
        return Table->CurrentRecordIndex() == -1 ? "" : Table->Text(Table->CurrentRecordIndex(), 0);
    }

    Owned<TTableController> Table = NewOwned<TTableController>(nullptr);
    TcxDataControllerSearch& Search = Table->Search();
    int Told = 0;
};

} // namespace

TEST_F(SearchTest, FocusesWhatBeginsWithTheText) {
    EXPECT_FALSE(Search.StartSearch(99, "")); // nothing is looked at
    EXPECT_TRUE(Search.StartSearch(0, "b"));
    EXPECT_EQ(Focused(), "Banana");
    EXPECT_EQ(Told, 1);
    EXPECT_TRUE(Search.SearchNext(true));
    EXPECT_EQ(Focused(), "berry");
    EXPECT_FALSE(Search.SearchNext(true));
    EXPECT_EQ(Focused(), "berry");
    EXPECT_TRUE(Search.SearchNext(false));
    EXPECT_EQ(Focused(), "Banana");
    EXPECT_FALSE(Search.StartSearch(0, "err"));
    EXPECT_EQ(Search.TypedText(), "b");
    EXPECT_TRUE(Search.StartSearch(0, "A")); // from the top, behind the last row
    EXPECT_EQ(Focused(), "apple");
    EXPECT_EQ(Told, 2);
    EXPECT_THROW(Search.StartSearch(99, "b"), EcxInvalidDataControllerOperation);
}

TEST_F(SearchTest, EndsWhenTheUserMovesOnOrTheColumnGoes) {
    Search.StartSearch(0, "b");
    Table->MoveToRow(0);
    EXPECT_FALSE(Search.IsActiveSearch());
    EXPECT_EQ(Told, 2);
    EXPECT_FALSE(Search.SearchNext(true));

    Search.StartSearch(0, "b");
    EXPECT_EQ(Search.TypedItemIndex(), 0);
    Table->DropItem(Table->ItemObject(0));
    EXPECT_FALSE(Search.IsActiveSearch());
    EXPECT_EQ(Search.TypedItemIndex(), -1);
    EXPECT_EQ(Told, 4);
}

TEST_F(SearchTest, OpensTheGroupOfWhatItFinds) {
    Table->AddColumn(ValueType<TcxIntegerValueType>());
    Table->ChangeValueAt(0, 1, 1);
    Table->MoveToRow(-1);
    Table->Groups().MoveItemToLevel(1, 0);
    EXPECT_EQ(Table->RowTotal(), 2);
    EXPECT_TRUE(Search.StartSearch(0, "ber"));
    EXPECT_EQ(Focused(), "berry");
    EXPECT_EQ(Table->RowTotal(), 3);
}

TEST(LocateTest, FindsTheFirstRecordWithTheValues) {
    const auto cities = NewOwned<TCities>(nullptr);
    const TcxCustomDataField* city = cities->Fields().FieldAt(TCities::City);
    const TcxCustomDataField* chips = cities->Fields().FieldAt(TCities::Chips);
    TcxDataControllerKeyLocateObject locate(*cities);
    TcxValueDefUnboundReader reader;
    reader.PutValue(city, "Rome");
    reader.PutValue(chips, 10);
    EXPECT_EQ(locate.FindRecord(), -1);
    locate.ReadKeyRecord(reader);
    EXPECT_EQ(locate.FindRecord(), -1); // by no field
    locate.KeyFields = {city};
    EXPECT_EQ(locate.FindRecord(), 0);
    locate.KeyFields = {city, chips};
    EXPECT_EQ(locate.FindRecord(), 2);
}
