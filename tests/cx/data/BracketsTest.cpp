#include "Cities.h"

#include <gtest/gtest.h>

namespace {

// Several changes in one bracket, or one within another: each finds the records that there are by then.
class BracketsTest : public testing::Test {
protected:
    const Owned<TCities> Cities = NewOwned<TCities>(nullptr);
    TcxDataControllerEditing& Editing = Cities->Editing();

    void SetUp() override { Cities->Selection().SetMultiSelect(true); }

    template <class... TStep>
    void InOneBracket(TStep... steps) {
        TcxDataUpdate update(*Cities);
        (steps(), ...);
        update.Close();
    }
    void Group() {
        Cities->Groups().MoveItemToLevel(TCities::City, 0);
        Cities->Groups().ExpandAll(true);
    }
    void Put(const char* city) { Editing.PutEditValue(TCities::City, city, TcxEditedForm::Value); }
};

TEST_F(BracketsTest, EditBesideRecordsThatHaveGone) {
    Cities->MoveToRow(1);
    InOneBracket([&] { Cities->RemoveRecord(2); }, [&] { Put("Bern"); },
                 [&] { Cities->ChangeSortOrder(TCities::Chips, soAscending); });
    EXPECT_EQ(Cities->RowRecords(), "1 2 3 0"); // before the one that follows it now
    Editing.CancelEditing();
    EXPECT_EQ(Cities->RowRecords(), "2 1 3 0");
    InOneBracket([&] { Cities->RemoveRecord(0); }, [&] { Cities->RemoveRecord(2); }, [&] { Put("Bern"); });
    EXPECT_EQ(Cities->RowTexts(), "Oslo Bern");
}

TEST_F(BracketsTest, SelectOnlyRecordsThatExist) {
    InOneBracket([&] { Cities->RemoveRecord(0); }, [&] { Cities->Selection().SelectAllRows(); });
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 4);
    Cities->Selection().ClearSelection();
    Group(); // Kyiv 3, Oslo 0 2, Rome 1
    InOneBracket([&] { Cities->RemoveRecord(3); }, [&] { Cities->RemoveRecord(0); },
                 [&] { Cities->Selection().SelectAllRows(); });
    EXPECT_EQ(Cities->RowTotal(), 4);
    EXPECT_EQ(Cities->Selection().SelectedRowCount(), 4);
}

TEST_F(BracketsTest, KeepTheFocusOnItsRecord) {
    Group(); // Kyiv 4, Oslo 1 3, Rome 0 2
    Cities->MoveToRecord(4);
    Editing.DeleteFocusedRow();
    EXPECT_EQ(Cities->CurrentRecordIndex(), 1);
    Cities->ChangeValueAt(Cities->AddNewRecord(), TCities::City, "Bern");
    EXPECT_EQ(Cities->CurrentRecordIndex(), 1);
    Editing.DeleteFocusedRow();
    EXPECT_EQ(Cities->StoredRecordCount(), 4); // and not the whole group
}

TEST_F(BracketsTest, RegroupWhenTheOrderChanges) {
    Cities->Summary()->DefaultGroupSummaryItems()->AddItem(Cities->ItemObject(TCities::Chips), skSum);
    Group();
    Cities->MoveToRecord(3);
    Editing.StartEditing();
    Cities->ChangeSortOrder(TCities::Chips, soAscending);
    QStringList rows;
    for (int row = 0; row < Cities->RowTotal(); ++row) {
        const TcxRowInfo info = Cities->FillRowInfo(row);
        const QString city = Cities->Text(info.RecordIndex, TCities::City);
        rows << (info.Level == 0 ? city + Cities->Summary()->GroupRowText(row) : city);
    }
    EXPECT_EQ(rows.join(' '), "Kyiv(SUM=20.00) Kyiv Oslo(SUM=10.00) Oslo Oslo Rome(SUM=40.00) Rome Rome");
}

TEST_F(BracketsTest, LeaveTheEditingToAHandlerThatBeganIt) {
    Cities->MoveToRow(0);
    Put("Bern");
    Cities->OnAfterPost = [&](QObject*) {
        Cities->OnAfterPost = nullptr;
        Cities->MoveToRow(3);
        Put("Bonn");
    };
    Editing.AppendNew();
    EXPECT_EQ(Cities->StoredRecordCount(), 5);
    EXPECT_EQ(Editing.EditingRecordIndex(), 3);
    Editing.CancelEditing();
    EXPECT_EQ(Cities->RowTexts(), "Bern Oslo Rome Oslo Kyiv");
}

TEST_F(BracketsTest, LeaveTheFocusToANewRecord) {
    Editing.EnableNewRow(true);
    InOneBracket([&] { Cities->MoveToRecord(2); }, [&] { Editing.AppendNew(); }, [&] { Put("Bern"); });
    EXPECT_TRUE(Editing.NewRowIsFocused());
    EXPECT_EQ(Cities->CurrentRecordIndex(), -1);
    Editing.PostEditing();
    EXPECT_EQ(Cities->RowTexts(), "Rome Oslo Rome Oslo Kyiv Bern");
    InOneBracket([&] { Cities->MoveToRecord(Cities->AddNewRecord()); }, [&] { Editing.AppendNew(); },
                 [&] { Put("Bonn"); });
    EXPECT_TRUE(Editing.NewRowIsFocused());
    EXPECT_EQ(Cities->CurrentRecordIndex(), -1);
    Editing.PostEditing();
    EXPECT_EQ(Cities->RowTexts(), "Rome Oslo Rome Oslo Kyiv Bern  Bonn");
}

} // namespace
