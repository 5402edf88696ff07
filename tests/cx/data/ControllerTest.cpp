#include "Cities.h"

#include <gtest/gtest.h>

namespace {

class ControllerTest : public testing::Test {
protected:
    Owned<TCities> Cities = NewOwned<TCities>(nullptr);

    template <class F>
    static QString ErrorOf(F&& action) {
        try {
            action();
        } catch (const EcxInvalidDataControllerOperation& error) {
            return error.Message();
        }
        return {};
    }
};

TEST_F(ControllerTest, KeepsValuesByRecordAndItem) {
    EXPECT_EQ(Cities->Text(4, TCities::City), "Kyiv");
    EXPECT_EQ(Cities->ValueAt(4, TCities::Chips).ToInteger(), 20);
    EXPECT_TRUE(VarIsNull(Cities->ValueAt(3, TCities::Chips)));
    EXPECT_EQ(ErrorOf([&] { Cities->ValueAt(5, 0); }), "RecordIndex out of range");
    EXPECT_EQ(ErrorOf([&] { Cities->ChangeValueAt(0, 2, 1); }), "ItemIndex out of range");
    EXPECT_EQ(ErrorOf([&] { Cities->AddItem(Cities->ItemObject(0)); }), "Item already exists");
    EXPECT_EQ(ErrorOf([&] { Cities->InsertRecordAt(6); }), "RecordIndex out of range");
    for (const bool select : {true, false})
        EXPECT_EQ(ErrorOf([&] { Cities->Info().ChangeRowSelected(5, select); }), "RowIndex out of range");
    EXPECT_NO_THROW(Cities->ValueAt(Cities->Editing().NewRowRecordIndex(), 0));
}

TEST_F(ControllerTest, KeepsItsValuesWhenTextsComeBesideThem) {
    Cities->MoveToRow(0);
    Cities->Editing().PutEditValue(TCities::Chips, 40, TcxEditedForm::Value);
    Cities->SetItemTextStored(TCities::Chips, true);
    Cities->ChangeDisplayTextAt(0, TCities::Chips, "forty");
    EXPECT_EQ(Cities->DisplayTextAt(0, TCities::Chips), "forty");
    EXPECT_EQ(Cities->RowTexts(TCities::Chips), "40 10 10  20");
    Cities->Editing().CancelEditing();
    EXPECT_EQ(Cities->RowTexts(TCities::Chips), "30 10 10  20");
}

TEST(Controller, KeepsAllDigitsOfItsDecimals) {
    const auto table = NewOwned<TTableController>(nullptr);
    table->AddColumn(ValueType<TcxFMTBcdValueType>());
    table->AddNewRecord();
    table->ChangeValueAt(0, 0, "12345678901234567890.5");
    table->SetItemTextStored(0, true);
    table->SetItemTextStored(0, false);
    EXPECT_EQ(table->DisplayTextAt(0, 0), "12345678901234567890.5");
    table->MoveToRow(0);
    table->Editing().PutEditValue(0, 1, TcxEditedForm::Value);
    table->Editing().CancelEditing();
    EXPECT_EQ(table->DisplayTextAt(0, 0), "12345678901234567890.5");
}

TEST_F(ControllerTest, SortsByItems) {
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    EXPECT_EQ(Cities->RowRecords(), "3 1 2 4 0");
    Cities->ChangeSortOrder(TCities::Chips, soDescending);
    EXPECT_EQ(Cities->RowRecords(), "0 4 1 2 3");
    Cities->ClearSortOrders(false);
    Cities->ChangeSortOrder(TCities::City, soDescending);
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    EXPECT_EQ(Cities->RowRecords(), "2 0 3 1 4");
    Cities->ChangeSortIndex(TCities::Chips, 0);
    EXPECT_EQ(Cities->RowRecords(), "3 2 1 4 0");
    Cities->ChangeSortOrder(TCities::Chips, soNone);
    EXPECT_EQ(Cities->RowRecords(), "0 2 1 3 4");
}

TEST_F(ControllerTest, SortsTextsByItsOptions) {
    Cities->ChangeStoredRecordCount(4);
    for (int i = 0; i < 4; ++i)
        Cities->ChangeValueAt(i, TCities::City, QString("b B a A").split(' ')[i]);
    Cities->ChangeSortOrder(TCities::City, soAscending);
    EXPECT_EQ(Cities->RowTexts(), "A B a b");
    Cities->SetOptions(dcoCaseInsensitive);
    EXPECT_EQ(Cities->RowTexts(), "a A b B");
    Cities->SetOptions(dcoAnsiSort);
    EXPECT_EQ(Cities->RowTexts(), "a A b B");
    Cities->SetOptions({dcoAnsiSort | dcoCaseInsensitive});
    EXPECT_EQ(Cities->RowRecords(), "2 3 0 1");
}

// Whatever the application answers, the sort ends and loses no record.
TEST_F(ControllerTest, LetsTheApplicationCompare) {
    Cities->OnCompare = [](TcxCustomDataController*, int, int, int, const TVariant& a, const TVariant& b,
                           int& result) {
        result = VarToStr(a).back().unicode() - VarToStr(b).back().unicode();
    };
    Cities->ChangeSortOrder(TCities::City, soAscending);
    EXPECT_EQ(Cities->RowTexts(), "Rome Rome Oslo Oslo Kyiv");
    int calls = 0;
    Cities->OnCompare = [&](TcxCustomDataController*, int, int, int, const TVariant&, const TVariant&,
                            int& result) { result = ++calls % 3 - 1; };
    Cities->ChangeStoredRecordCount(1000);
    QStringList records = Cities->RowRecords().split(' ');
    records.removeDuplicates();
    EXPECT_EQ(records.size(), 1000);
}

TEST_F(ControllerTest, MayGoWhileTheApplicationCompares) {
    Cities->OnCompare = [&](TcxCustomDataController*, int, int, int, const TVariant&, const TVariant&, int&) {
        Cities->DropItem(Cities->ItemObject(TCities::City));
    };
    EXPECT_THROW(Cities->ChangeSortOrder(TCities::City, soAscending), EAbort);
    EXPECT_EQ(Cities->RowRecords(), "0 1 2 3 4");
    Cities->OnCompare = [&](TcxCustomDataController*, int, int, int, const TVariant&, const TVariant&, int&) {
        Cities.reset();
    };
    EXPECT_THROW(Cities->ChangeSortOrder(TCities::City, soAscending), EAbort);
    EXPECT_FALSE(Cities);
}

TEST_F(ControllerTest, ShowsWhatPassesTheFilters) {
    Cities->Filter()->CreateItemIn(nullptr, Cities->ItemObject(TCities::Chips), focEqual, 10, "10");
    EXPECT_EQ(Cities->RowRecords(), "0 1 2 3 4");
    Cities->Filter()->SetActive(true);
    EXPECT_EQ(Cities->RowRecords(), "1 2");
    Cities->ChangeValueAt(4, TCities::Chips, 10);
    Cities->ChangeValueAt(1, TCities::Chips, 11);
    EXPECT_EQ(Cities->RowRecords(), "2 4");
    EXPECT_EQ(Cities->Search().ApplyTextFilter(TCities::City, "ky"), 4);
    EXPECT_EQ(Cities->RowRecords(), "4");
    Cities->Filter()->SetActive(false);
    Cities->Search().ClearTextFilter();
    EXPECT_EQ(Cities->RowRecords(), "0 1 2 3 4");
}

TEST_F(ControllerTest, FindsRecordsByText) {
    const auto locate = [&](int start, const char* text, bool wrap, bool forward) {
        return Cities->Search().LocateByText(start, TCities::City, text, true, wrap, forward);
    };
    EXPECT_EQ(locate(1, "ro", false, true), 2);
    EXPECT_EQ(locate(3, "r", false, true), -1);
    EXPECT_EQ(locate(3, "r", true, true), 0);
    EXPECT_EQ(locate(3, "r", false, false), 2);
    EXPECT_EQ(locate(0, "k", true, false), 4);
    EXPECT_EQ(locate(5, "k", true, false), -1);
}

TEST_F(ControllerTest, KeepsFocusAndSelectionWithTheirRecords) {
    Cities->Selection().SetMultiSelect(true);
    Cities->MoveToRecord(1);
    Cities->Selection().SelectRows(1, 2);
    Cities->ChangeSortOrder(TCities::Chips, soDescending);
    EXPECT_EQ(Cities->CurrentRowIndex(), 2);
    EXPECT_TRUE(Cities->Selection().IsRowSelected(2) && Cities->Selection().IsRowSelected(3));
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 2);
    // Rows: 0 4 1 2 3. What was focused and goes leaves that to the row that takes its place.
    Cities->RemoveRecord(1);
    EXPECT_EQ(Cities->RowRecords(), "0 3 1 2");
    EXPECT_EQ(Cities->CurrentRecordIndex(), 1);
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 1);
    EXPECT_TRUE(Cities->Selection().IsRowSelected(2));
    Cities->InsertRecordAt(0);
    EXPECT_EQ(Cities->CurrentRecordIndex(), 2);
    Cities->Editing().DeleteSelectedRows();
    EXPECT_EQ(Cities->RowTexts(TCities::Chips), "30 20  ");
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 0);
}

TEST_F(ControllerTest, MovesTheFocusByRows) {
    EXPECT_FALSE(Cities->AtFirstRow());
    Cities->FocusLastRow();
    EXPECT_TRUE(Cities->AtLastRow());
    Cities->MoveBy(-2);
    EXPECT_EQ(Cities->CurrentRowIndex(), 2);
    Cities->MoveBy(-5);
    EXPECT_EQ(Cities->CurrentRowIndex(), 0);
    Cities->FocusPriorRow();
    EXPECT_TRUE(Cities->AtFirstRow());
    Cities->FocusLastRow();
    Cities->Editing().DeleteFocusedRow();
    EXPECT_EQ(Cities->CurrentRowIndex(), 3);
    Cities->ChangeStoredRecordCount(0);
    EXPECT_TRUE(Cities->AtFirstRow() && Cities->AtLastRow());
    EXPECT_EQ(Cities->CurrentRowIndex(), -1);
}

// What is edited is saved first, or the order stays.
TEST_F(ControllerTest, FocusesTheTopRowAfterSorting) {
    Cities->SetOptions(Cities->Options() | dcoFocusTopRowAfterSorting);
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    EXPECT_EQ(Cities->CurrentRowIndex(), 0);
    Cities->MoveToRow(1);
    Cities->Editing().PutEditValue(TCities::City, "Bern", TcxEditedForm::Value);
    Cities->OnBeforePost = [](QObject*) { throw Exception("Not yet"); };
    EXPECT_THROW(Cities->ChangeSortOrder(TCities::Chips, soDescending), Exception);
    EXPECT_THROW(Cities->ClearSortOrders(false), Exception);
    EXPECT_EQ(Cities->RowTexts(), "Oslo Bern Rome Kyiv Rome");
    EXPECT_EQ(Cities->CurrentRecordIndex(), 1);
    Cities->OnBeforePost = nullptr;
    Cities->ChangeSortOrder(TCities::Chips, soDescending);
    EXPECT_EQ(Cities->CurrentRowIndex(), 0);
    EXPECT_FALSE(Cities->Editing().InEditState());
    {
        TcxDataUpdate update(*Cities);
        Cities->ChangeSortOrder(TCities::Chips, soAscending);
        Cities->MoveToRow(1);
        Cities->Editing().StartEditing();
        update.Close();
    }
    EXPECT_EQ(Cities->CurrentRecordIndex(), 4); // edited since
    Cities->OnBeforePost = [this](QObject*) { Cities.reset(); };
    Cities->ChangeSortOrder(TCities::City, soAscending);
    EXPECT_FALSE(Cities);
}

TEST_F(ControllerTest, RemembersARecordToComeBackTo) {
    Cities->MoveToRecord(4);
    Cities->SaveFocusedRecordAndNotify();
    Cities->MoveToRecord(0);
    Cities->RemoveRecord(1);
    EXPECT_TRUE(Cities->IsSavedRecordRow(3));
    Cities->RestoreSavedRecordIfAny();
    EXPECT_EQ(Cities->CurrentRecordIndex(), 3);
    Cities->RemoveRecord(3);
    EXPECT_FALSE(Cities->HasSavedRecord());
}

} // namespace
