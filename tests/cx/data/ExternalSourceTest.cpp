#include "Cities.h"

#include <gtest/gtest.h>

namespace {

// Records in a plain map, by their handles.
class TMapSource : public TcxExternalDataSource {
public:
    std::map<int, std::array<TVariant, 2>> Records;

    void LoadRecords() override {
        for (const auto& [handle, values] : Records)
            CurrentProvider->StoreHandle(handle);
    }
    TVariant Value(int handle, int itemIndex) override { return Records.at(handle)[itemIndex]; }
    void SetValue(int handle, int itemIndex, const TVariant& value) override {
        Records.at(handle)[itemIndex] = value;
        Provider->SourceDataChanged(dcValue, itemIndex, Provider->RecordOfHandle(handle));
    }
    int AppendRecord() override {
        const int handle = Records.empty() ? 1 : Records.rbegin()->first + 10;
        Records[handle] = {TVariant::Null(), TVariant::Null()};
        Provider->SourceDataChanged(dcFull, -1, -1);
        return handle;
    }
    void DeleteRecord(int handle) override {
        Records.erase(handle);
        Provider->SourceDataChanged(dcFull, -1, -1);
    }
    void SetRecordCount(int count) override {
        while (int(Records.size()) > count)
            Records.erase(std::prev(Records.end()));
        Provider->SourceDataChanged(dcFull, -1, -1);
    }
};

TEST(ExternalSource, KeepsTheRecords) {
    const auto cities = NewOwned<TCities>(nullptr);
    {
        TMapSource source;
        source.Records = {{10, {"Bern", 5}}, {20, {"Bonn", 1}}, {30, {"Lodz", 3}}};
        cities->Provider().SetExternalSource(&source);
        EXPECT_EQ(cities->RowTexts(), "Bern Bonn Lodz");
        cities->ChangeSortOrder(TCities::Chips, soAscending);
        EXPECT_EQ(cities->RowTexts(), "Bonn Lodz Bern");
        cities->MoveToRow(1);
        EXPECT_TRUE(cities->Editing().PutEditValue(TCities::Chips, 9, TcxEditedForm::Value));
        cities->Editing().PostEditing();
        EXPECT_EQ(source.Records[30][1].ToInteger(), 9);
        EXPECT_EQ(cities->RowTexts(), "Bonn Bern Lodz");
        EXPECT_EQ(cities->CurrentRowIndex(), 2);
        cities->ChangeStoredRecordCount(2);
        EXPECT_EQ(cities->RowTexts(), "Bonn Bern");
        cities->MoveToRow(0);
        cities->Editing().DeleteFocusedRow();
        EXPECT_EQ(source.Records.size(), 1u);
        EXPECT_EQ(cities->RowTexts(), "Bern");
        EXPECT_EQ(cities->AddNewRecord(), 1);
        cities->Editing().EnableNewRow(true);
        cities->Editing().InsertNew();
        cities->Editing().PutEditValue(TCities::City, "Wien", TcxEditedForm::Value);
        cities->Editing().PutEditValue(TCities::Chips, 7, TcxEditedForm::Value);
        cities->Editing().PostEditing();
        EXPECT_EQ(source.Records.rbegin()->second[0].ToText(), "Wien");
        EXPECT_EQ(source.Records.rbegin()->second[1].ToText(), "7");
    }
    EXPECT_FALSE(cities->HasExternalSource()); // it has gone, and with it the records
    EXPECT_EQ(cities->StoredRecordCount(), 0);
    cities->AddNewRecord();
    cities->ChangeValueAt(0, TCities::City, "Rome");
    EXPECT_EQ(cities->RowTexts(), "Rome");
}

TEST(ExternalSource, GetsLongNumbersBackWhole) {
    const auto cities = NewOwned<TCities>(nullptr);
    cities->SetItemValueType(TCities::Chips, ValueType<TcxFMTBcdValueType>());
    struct TQuietSource : TMapSource {
        void SetValue(int handle, int itemIndex, const TVariant& value) override {
            Records.at(handle)[itemIndex] = value;
        }
    } source;
    const TVariant number = TVariant("12345678901234567.89").ToDecimal();
    source.Records = {{10, {"Bern", number}}};
    cities->Provider().SetExternalSource(&source);
    cities->MoveToRow(0);
    cities->Editing().PutEditValue(TCities::City, "Bonn", TcxEditedForm::Value);
    cities->Editing().CancelEditing();
    EXPECT_EQ(source.Records[10][0].ToText(), "Bern");
    EXPECT_EQ(source.Records[10][1], number);
}

// A source that comes back with fewer records leaves none of the others in use.
TEST(ExternalSource, MayLoseWhatIsEdited) {
    const auto cities = NewOwned<TCities>(nullptr);
    TMapSource source;
    cities->Provider().SetExternalSource(&source);
    cities->ChangeSortOrder(TCities::Chips, soAscending);
    for (const int row : {0, 2}) {
        source.Records = {{10, {"Bern", 1}}, {20, {"Bonn", 2}}, {30, {"Lodz", 3}}};
        source.Provider->SourceActiveChanged(true);
        cities->MoveToRow(row);
        cities->Editing().StartEditing();
        source.Records = {{10, {"Bern", 1}}};
        source.Provider->SourceActiveChanged(true);
        EXPECT_EQ(cities->RowTexts(), "Bern");
        EXPECT_EQ(cities->Editing().InEditState(), row == 0);
        cities->Editing().CancelEditing();
    }
}

TEST(ExternalSource, MayLoseItsControllerWithANewRecord) {
    for (const bool appends : {true, false}) {
        TMapSource source;
        source.Records = {{10, {"Bern", 1}}};
        auto cities = NewOwned<TCities>(nullptr);
        cities->Provider().SetExternalSource(&source);
        cities->OnDataChanged = [&](QObject*) { cities.reset(); };
        EXPECT_EQ(appends ? cities->AddNewRecord() : cities->InsertRecordAt(0), -1);
        EXPECT_TRUE(source.Providers.empty());
    }
}

TEST(ExternalSource, ShowsANewRecordWhereTheUserBeganIt) {
    const auto cities = NewOwned<TCities>(nullptr);
    TMapSource source; // which can only append it
    source.Records = {{10, {"Bern", 1}}, {20, {"Bonn", 2}}, {30, {"Lodz", 3}}};
    cities->Provider().SetExternalSource(&source);
    cities->MoveToRow(1);
    cities->Editing().InsertNew();
    EXPECT_EQ(cities->RowRecords(), "0 3 1 2");
}

// Changing a value or posting a new record, the controller comes back to a record that has gone.
TEST(ExternalSource, ForgetsARecordThatAHandlerRemoved) {
    for (const bool posts : {false, true}) {
        const auto cities = NewOwned<TCities>(nullptr);
        TMapSource source;
        source.Records = {{10, {"Bern", 1}}, {20, {"Bonn", 2}}};
        cities->Provider().SetExternalSource(&source);
        cities->Editing().EnableNewRow(posts);
        if (posts) {
            cities->Editing().AppendNew();
            cities->Editing().PutEditValue(TCities::City, "Basel", TcxEditedForm::Value);
        }
        QString told;
        cities->OnRecordChanged = [&](TcxCustomDataController*, int record, int) {
            told += cities->Text(record, TCities::City);
            cities->ChangeStoredRecordCount(1);
        };
        posts ? cities->Editing().PostEditing() : cities->ChangeValueAt(1, TCities::City, "Basel");
        EXPECT_EQ(told, "Basel");
        EXPECT_EQ(cities->RowTexts(), "Bern");
    }
}

} // namespace
