#include "Cities.h"

#include <gtest/gtest.h>

namespace {

class FilterValueListTest : public testing::Test {
protected:
    void Fill(const std::vector<TVariant>& values) {
        TcxDataUpdate update(*Cities);
        Cities->ChangeStoredRecordCount(int(values.size()));
        for (int i = 0; i < Cities->StoredRecordCount(); ++i)
            Cities->ChangeValueAt(i, TCities::Chips, values[size_t(i)]);
        update.Close();
    }

    QString Load(int item = TCities::Chips) {
        List = Filter->CreateValueList();
        List->Load(item);
        return Texts();
    }
    QString Texts() const {
        QStringList texts;
        for (int i = 0; i < List->ValueCount(); ++i)
            texts += List->ValueAt(i).DisplayText;
        return texts.join(' ');
    }

    const Owned<TCities> Cities = NewOwned<TCities>(nullptr);
    TcxDataFilterCriteria* Filter = Cities->Filter();
    std::unique_ptr<TcxDataFilterValueList> List;
};

TEST_F(FilterValueListTest, OffersTheValuesOfAColumn) {
    EXPECT_EQ(Load(TCities::City), "(All) (Custom...) Kyiv Oslo Rome");
    EXPECT_EQ(Load(TCities::Chips), "(All) (Custom...) (Blanks) (NonBlanks) 10 20 30");
}

// In the order of the records: what comes later finds no place, not even a smaller value.
TEST_F(FilterValueListTest, IsLimited) {
    Filter->MaxValueListCount = 5;
    Fill({5, 3, 9, 1});
    EXPECT_EQ(Load(), "(All) (Custom...) 3 5 9");
    Fill({5, 3, 9, 1, TVariant::Null()});
    EXPECT_EQ(Load(), "(All) (Custom...) (Blanks) (NonBlanks) 3 5 9");
}

TEST_F(FilterValueListTest, TakesCasesForOneWhereTheFilterDoes) {
    Filter->SetOptions(fcoCaseInsensitive);
    Cities->ChangeValueAt(0, TCities::City, "OSLO");
    EXPECT_EQ(Load(TCities::City), "(All) (Custom...) Kyiv OSLO Rome");
}

TEST_F(FilterValueListTest, FindsWhatACriterionSays) {
    Load();
    const auto indexOf = [this](TcxFilterOperatorCode code, const TVariant& value) {
        return List->IndexOfCriterion(
            Filter->CreateItemIn(nullptr, Cities->ItemObject(TCities::Chips), code, value, VarToStr(value)));
    };
    EXPECT_EQ(List->IndexOfCriterion(nullptr), -1);
    EXPECT_EQ(indexOf(focEqual, 20), 5);
    EXPECT_EQ(indexOf(focEqual, 21), 0);
    EXPECT_EQ(indexOf(focGreater, 20), 1);
    EXPECT_EQ(indexOf(focEqual, TVariant::Null()), 2);
    EXPECT_EQ(indexOf(focNotEqual, TVariant::Null()), 3);
    const auto* nested = Filter->Root().AddSubList(fjkOr)->AddCriterion(Cities->ItemObject(TCities::Chips),
                                                                        focEqual, 20, "20");
    EXPECT_EQ(List->IndexOfCriterion(nested), 1);
}

TEST_F(FilterValueListTest, IsChangedByTheApplication) {
    Filter->OnGetValueList = [](TcxFilterCriteria*, int item, TcxDataFilterValueList* list) {
        EXPECT_EQ(item, int(TCities::City));
        list->Add(fviTopValue, "Rome", false, "Rome");
        list->Add(fviTopValue, "Bern", false, "Bern");
        list->Add(fviValue, "Oslo", false, "Oslo"); // it is there
        list->Add(fviValue, "Bern", false, "Bern"); // also at the top
        list->Add(fviValue, "Lima", false, "Lima");
        list->Add(fviUserFiltering, TVariant::Null(), false, "Mine");
        list->Delete(list->IndexOfKind(fviAll));
        list->Move(list->ValueCount() - 1, 0);
    };
    EXPECT_EQ(Load(TCities::City), "Rome Rome Bern  (Custom...) Mine Kyiv Lima Oslo");
}

} // namespace
