#include "BoundTable.h"

#include "Regional.h"

#include <gtest/gtest.h>

namespace {

constexpr const char* Bets =
    "CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, points INTEGER, share FLOAT, stake NUMERIC, day "
    "DATETIME,"
    " paid BOOLEAN, \"Order ID\" INTEGER, said TEXT);"
    "INSERT INTO t (id, name, points, share, stake, day, paid, \"Order ID\") VALUES (1, 'Ann', 10, "
    "0.30000000000000004, 2.5, '2024-05-01 00:00:00', 1, 5),"
    " (2, 'O''Brien', 20, 0.5, 3.25, '2024-05-02 13:30:00', 0, NULL), (3, NULL, NULL, NULL, NULL, NULL, "
    "NULL, 7),"
    " (4, 'anna', 5, 1.5, 0, '2023-12-31 23:59:59', 1, NULL), (5, '', 0, -1, -2.5, '2024-04-30 08:00:00', 0, "
    "1),"
    " (6, 'A%n', 11, 0.3, 2.5, '2024-05-06 00:00:00', NULL, 2);"
    "UPDATE t SET said = replace(day, ' 00:00:00', '')";

class DBFilterTest : public testing::Test {
protected:
    enum { Id, Name, Points, Share, Stake, Day, Paid, OrderId, Said };

    DBFilterTest() { Tables.Table->SetActive(true); }

    QString Ids() const { return Table->Shown({Id}).remove('*'); }
    void Add(int item, TcxFilterOperatorCode code, const TVariant& value) {
        Filter().CreateItemIn(nullptr, Table->ItemObject(item), code, value, "");
    }
    TcxDBDataFilterCriteria& Filter() const { return *Table->Filter(); }

    TBoundTables Tables{Bets};
    Owned<TBoundTable> Table =
        Tables.Show({"id", "name", "points", "share", "stake", "day", "paid", "Order ID", "said"});
};

// Who filters may change while there is a filter.
TEST_F(DBFilterTest, NoRecordStaysHiddenInAnotherMode) {
    Table->SetKeyFieldNames("id");
    Filter().SetAutoDataSetFilter(true);
    TcxDBDataModeController& mode = *Table->DataModeController();
    const std::function<void(bool)> changes[] = {
        [&](bool value) { mode.SetSmartRefresh(value); },
        [&](bool value) { mode.SetGridMode(value); },
        [&](bool value) { Table->SetKeyFieldNames(value ? "" : "id"); },
    };
    for (const bool smart : {false, true})
        for (const auto& change : changes)
            for (const bool value : {true, false}) {
                mode.SetSmartRefresh(smart);
                Filter().ClearItems();
                Add(Points, focGreater, 5);
                Filter().SetActive(true);
                change(value);
                EXPECT_EQ(Ids(), "1 2 6");
                Filter().ClearItems();
                EXPECT_EQ(Ids(), "1 2 3 4 5 6");
            }
}

// Grouping loads all records, and the controller filters them.
TEST_F(DBFilterTest, RecordsStayFilteredWhenTheyAreUngrouped) {
    Table->SetKeyFieldNames("id");
    Table->DataModeController()->SetSmartRefresh(true);
    Table->DataModeController()->SetGridMode(true);
    Table->Groups().MoveItemToLevel(Name, 0);
    Filter().SetAutoDataSetFilter(true);
    Add(Points, focGreater, 5);
    Filter().SetActive(true);
    EXPECT_FALSE(Tables.Table->Filtered());
    Table->Groups().MoveItemToLevel(Name, -1);
    EXPECT_EQ(Ids(), "1 2 6");
}

// Whether the controller filters or its dataset.
TEST_F(DBFilterTest, EachOperatorShowsTheSameRows) {
    const TVariant null = TVariant::Null();
    const std::pair<int, std::vector<TVariant>> values[] = {
        {Name, {null, "Ann", "O'Brien", "", "A%", "%n_%", "%%", "a%n"}},
        {Points, {null, 10, 0, 5.5}},
        {Share, {null, 0.1 + 0.2, 0.3, 1.5}},
        {Stake, {null, TVariant::Currency(25000), 3.25}},
        {Day, {null, TVariant::Date(EncodeDate(2024, 5, 1))}},
        {Paid, {null, true, false}},
        {OrderId, {null, 5}},
        {Said,
         {null, TVariant::Date(EncodeDate(2024, 5, 1)), TVariant::Date(EncodeDate(2024, 5, 2) + 0.5625)}},
    };
    TRegionalSettings regional;
    regional.DecimalSeparator = ',';
    SetRegional(regional);
    const TcxFilterCriteriaOptions options[] = {{}, fcoCaseInsensitive};
    for (const auto& [item, list] : values)
        for (const TVariant& value : list)
            for (int code = focEqual; code < FilterOperatorCount; ++code)
                for (const TcxFilterCriteriaOptions option : options) {
                    if ((code == focLike || code == focNotLike) && item != Name)
                        continue;
                    const TcxFilterOperand operand = FilterOperatorOperand(TcxFilterOperatorCode(code));
                    if (operand == fodNone && item != Day && item != Said)
                        continue;
                    Filter().SetAutoDataSetFilter(false);
                    Filter().ClearItems();
                    Filter().SetOptions(option);
                    Add(item, TcxFilterOperatorCode(code),
                        operand >= fodBounds ? TVariant::Array({value, list.back()}) : value);
                    Filter().SetActive(true);
                    const QString ids = Ids();
                    Filter().SetAutoDataSetFilter(true);
                    EXPECT_EQ(Ids(), ids) << Filter().BuildFilterExpression().toStdString() << int(option);
                    EXPECT_EQ(Tables.Table->RecordCount(), Table->RowTotal());
                }
    SetRegional(TRegionalSettings());
}

TEST_F(DBFilterTest, FindsTimesAmongTexts) {
    Tables.Base->Execute("UPDATE t SET name = '09:30:00' WHERE id = 3");
    Tables.Table->Refresh();
    Add(Name, focEqual, TVariant::Date(9.5 / 24));
    Filter().SetActive(true);
    for (const bool byDataSet : {false, true}) {
        Filter().SetAutoDataSetFilter(byDataSet);
        EXPECT_EQ(Ids(), "3");
    }
}

TEST_F(DBFilterTest, BlankTestsSpeakToTheirDataSet) {
    Add(OrderId, focEqual, TVariant::Null());
    EXPECT_EQ(Filter().BuildFilterExpression(), "([Order ID] = NULL)");
    Filter().SetAutoDataSetFilter(true);
    Filter().SetActive(true);
    EXPECT_EQ(Ids(), "2 4");

    const auto query = NewOwned<TDbQuery>(nullptr);
    query->SetDatabase(Tables.Base.get());
    query->SQL = "SELECT * FROM t";
    Filter().ClearItems();
    Tables.Source->SetDataSet(query.get());
    query->SetActive(true);
    Add(OrderId, focEqual, TVariant::Null());
    EXPECT_EQ(Filter().BuildFilterExpression(), "([Order ID] IS NULL)");
    EXPECT_EQ(Ids(), "2 4");
    Filter().ClearItems();
    Add(OrderId, focNotEqual, TVariant::Null());
    EXPECT_EQ(Filter().BuildFilterExpression(), "([Order ID] IS NOT NULL)");
    EXPECT_EQ(Ids(), "1 3 5 6");
}

TEST_F(DBFilterTest, TheDataSetIsFilteredOnlyWhenItShall) {
    Add(Points, focGreater, 5);
    Filter().SetActive(true);
    EXPECT_FALSE(Tables.Table->Filtered());
    Filter().SetAutoDataSetFilter(true);
    EXPECT_EQ(Tables.Table->Filter(), "(points > 5)");
    EXPECT_TRUE(Tables.Table->Filtered());
    Filter().ClearItems();
    EXPECT_FALSE(Tables.Table->Filtered());
    EXPECT_EQ(Table->RowTotal(), 6);

    Add(Points, focGreater, 5);
    Filter().SetAutoDataSetFilter(false);
    EXPECT_FALSE(Tables.Table->Filtered());
    EXPECT_EQ(Ids(), "1 2 6");

    Table->SetKeyFieldNames("id"); // records that are read one by one are filtered here
    Table->DataModeController()->SetSmartRefresh(true);
    Filter().SetAutoDataSetFilter(true);
    EXPECT_FALSE(Tables.Table->Filtered());
    EXPECT_EQ(Ids(), "1 2 6");

    QString told;
    Filter().OnBeforeChange = [&](TcxDBDataFilterCriteria*, TDataSet*, const QString& text) { told = text; };
    Filter().OnFormatFilterTextValue = [](TcxDBDataFilterCriteria*, const TVariant&, QString& text) {
        text = "<" + text + ">";
    };
    Add(Points, focLess, 15);
    Add(OrderId, focEqual, TVariant::Null());
    EXPECT_EQ(told, "(points > <5>) AND (points < <15>) AND ([Order ID] = <NULL>)");
    EXPECT_EQ(Table->RowTotal(), 6);
}

// The dataset has the filter that was set last. Views without one show all that it gives.
TEST_F(DBFilterTest, TwoViewsOfADataSetKeepTheirFilters) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        Filter().ClearItems();
        Table->DataModeController()->SetGridMode(gridMode);
        Filter().SetAutoDataSetFilter(true);
        Add(Points, focGreater, 5);
        Filter().SetActive(true);
        const Owned<TBoundTable> other = Tables.Show({"id"});
        TcxDBDataFilterCriteria& filter = *other->Filter();
        filter.SetAutoDataSetFilter(true);
        const auto choose = [&] {
            filter.CreateItemIn(nullptr, other->ItemObject(0), focGreater, 1, "1");
            filter.SetActive(true);
            EXPECT_EQ(other->Shown({0}).remove('*'), "2 3 4 5 6");
        };
        choose();
        if (!gridMode) {
            EXPECT_EQ(Ids(), "2 6");
            filter.ClearItems();
            EXPECT_EQ(Ids(), "1 2 6");
            EXPECT_EQ(other->RowTotal(), 6);
            choose();
        }
        filter.SetAutoDataSetFilter(false);
        EXPECT_EQ(Ids(), "1 2 6");
    }
}

// Its fields have no names before.
TEST_F(DBFilterTest, ADataSetIsFilteredOnceItOpens) {
    Tables.Table->SetActive(false);
    Filter().SetAutoDataSetFilter(true);
    Add(Points, focGreater, 5);
    Filter().SetActive(true);
    Tables.Table->SetActive(true);
    EXPECT_EQ(Tables.Table->Filter(), "(points > 5)");
    EXPECT_EQ(Ids(), "1 2 6");
    Tables.Table->SetActive(false);
    Filter().ClearItems();
    Tables.Table->SetActive(true);
    EXPECT_EQ(Table->RowTotal(), 6);
}

// Else other rows would come into sight around the record that is still edited.
TEST_F(DBFilterTest, StaysAsItWasWhileARecordCannotBeSaved) {
    Add(Points, focGreater, 5);
    Filter().SetActive(true);
    Filter().SetIgnoreOrigin(false);
    const QString before = Filter().BuildCaption();
    Tables.Table->Edit();
    Tables.Field("id").SetValue(2); // that of another record
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"one more", [&] { Add(Points, focLess, 15); }},
        {"none", [&] { Filter().ClearItems(); }},
        {"off", [&] { Filter().SetActive(false); }},
        {"by the dataset", [&] { Filter().SetAutoDataSetFilter(true); }}};
    EXPECT_THROW(Filter().ResetToDefaults(), EDatabaseError); // and the others are told of as ever
    for (const auto& [name, change] : changes) {
        EXPECT_THROW(change(), EDatabaseError) << name;
        EXPECT_EQ(Filter().BuildCaption(), before) << name;
        EXPECT_TRUE(Filter().Active()) << name;
        EXPECT_FALSE(Filter().AutoDataSetFilter()) << name;
        EXPECT_EQ(Tables.Table->State(), dsEdit) << name;
        EXPECT_EQ(Ids(), "2 2 6") << name;
    }
}

TEST_F(DBFilterTest, SumsOfFieldsWithoutAColumn) {
    auto* item = qobject_cast<TcxDBDataSummaryItem*>(Table->Summary()->FooterSummaryItems()->AddItem());
    ASSERT_TRUE(item);
    item->SetKind(skSum);
    item->SetFieldName("points");
    EXPECT_EQ(Table->Summary()->FooterValue(0), TVariant(46));
    item->SetFieldName("");
    EXPECT_EQ(item->SummaryField(), nullptr);
}

} // namespace
