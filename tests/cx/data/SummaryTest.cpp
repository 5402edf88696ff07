#include "Cities.h"

#include "FormText.h"
#include "Regional.h"

#include <gtest/gtest.h>

namespace {

class SummaryTest : public testing::Test {
protected:
    const Owned<TCities> Cities = NewOwned<TCities>(nullptr);
    TcxDataSummary& Summary = *Cities->Summary();

    QObject* Item(int index) const { return Cities->ItemObject(index); }
    QString Footers() const {
        QStringList texts;
        for (int i = 0; i < Summary.FooterSummaryItems()->Count(); ++i)
            texts << Summary.FooterText(i);
        return texts.join(' ');
    }
    void AddFooters(int item) {
        for (const TcxSummaryKind kind : {skSum, skCount, skAverage, skMin, skMax})
            Summary.FooterSummaryItems()->AddItem(Item(item), kind);
    }
};

TEST_F(SummaryTest, AddsUpAllRows) {
    AddFooters(TCities::Chips);
    EXPECT_EQ(Footers(), "70.00 5 AVG=14.00 MIN=10.00 MAX=30.00");
    Summary.SetOptions(soNullIgnore);
    EXPECT_EQ(Footers(), "70.00 4 AVG=17.50 MIN=10.00 MAX=30.00");
    Cities->ChangeValueAt(3, TCities::Chips, 5);
    EXPECT_EQ(Footers(), "75.00 5 AVG=15.00 MIN=5.00 MAX=30.00");
    Cities->Selection().SetMultiSelect(true);
    Summary.SetOptions(soSelectedRecords);
    EXPECT_EQ(Footers(), " 0   ");
    Cities->Selection().SelectRows(1, 2);
    EXPECT_EQ(Footers(), "20.00 2 AVG=10.00 MIN=10.00 MAX=10.00");
}

TEST_F(SummaryTest, AddsUpNothing) {
    AddFooters(TCities::Chips);
    for (int i = 0; i < 5; ++i)
        Cities->ChangeValueAt(i, TCities::Chips, TVariant::Null());
    EXPECT_EQ(Footers(), "0.00 5 AVG=0.00  ");
    Summary.SetOptions(soNullIgnore);
    EXPECT_EQ(Footers(), " 0   ");
}

TEST_F(SummaryTest, AddsUpTheNumbersAmongTexts) {
    AddFooters(TCities::City);
    EXPECT_EQ(Footers(), " 5  Kyiv Rome");
    Cities->ChangeValueAt(0, TCities::City, "5");
    Cities->ChangeValueAt(2, TCities::City, "2.5");
    EXPECT_EQ(Footers(), "7.50 5 AVG=3.75 2.5 Oslo");
}

TEST_F(SummaryTest, CountsWhatIsTrueAsOne) {
    Cities->AddColumn(ValueType<TcxBooleanValueType>());
    AddFooters(2);
    Summary.SetOptions(soNullIgnore);
    Cities->ChangeValueAt(0, 2, true);
    EXPECT_EQ(Footers(), "1.00 1 AVG=1.00 MIN=1.00 MAX=1.00");
    Cities->ChangeValueAt(1, 2, true);
    EXPECT_EQ(Footers(), "2.00 2 AVG=1.00 MIN=1.00 MAX=1.00");
}

TEST_F(SummaryTest, StaysWithItsTextsInAForm) {
    const auto owner = NewOwned<TCitiesOwner>(nullptr), read = NewOwned<TCitiesOwner>(nullptr);
    TcxDataSummary& summary = *owner->Cities()->Summary();
    summary.DefaultGroupSummaryItems()->SetBeginText("<");
    summary.SummaryGroups()->AddGroup()->SummaryItems()->SetSeparator(";");
    ReadFormText(WriteFormText(owner.get()), read.get());
    EXPECT_EQ(read->Cities()->Summary()->DefaultGroupSummaryItems()->BeginText(), "<");
    EXPECT_EQ(read->Cities()->Summary()->SummaryGroups()->GroupAt(0)->SummaryItems()->Separator(), ";");
}

TEST_F(SummaryTest, WritesEachKindOfValue) {
    const auto write = [&](const TVariant& value, TcxSummaryKind kind, const char* format = "") {
        TcxDataSummaryItem* item = Summary.FooterSummaryItems()->AddItem(Item(TCities::Chips), kind);
        item->SetFormat(format);
        return item->FormatSummaryValue(value, true);
    };
    const TDateTime date = EncodeDate(2024, 6, 9);
    EXPECT_EQ(write(TVariant::Currency(-12345000), skSum), "-$1,234.50");
    EXPECT_EQ(write(TVariant::Date(date), skMin), "MIN=6/9/2024");
    EXPECT_EQ(write(TVariant::Date(date + 0.5), skMax, "until "), "until 6/9/2024 12:00:00 PM");
    EXPECT_EQ(write(7, skSum, "0 pieces"), "7 pieces");
    EXPECT_EQ(write(qint64(1234567890123456), skSum, "0 pieces"), "1234567890123456 pieces");
    EXPECT_EQ(write("Rome", skMax), "Rome");
    TcxDataSummaryItem* item = Summary.FooterSummaryItems()->AddItem(Item(TCities::Chips), skSum);
    item->OnGetText = [](TcxDataSummaryItem*, const TVariant& value, bool, QString& text) {
        text = VarIsNull(value) ? "none" : '<' + text + '>';
    };
    EXPECT_EQ(item->FormatSummaryValue(5, true), "<5.00>");
    EXPECT_EQ(item->FormatSummaryValue(TVariant::Null(), true), "none");

    EXPECT_EQ(write(TVariant::Currency(33333), skAverage), "AVG=$3.33");
    SetRegional(TRegionalSettings(QLocale("ja_JP"))); // where money has no decimals
    EXPECT_EQ(write(TVariant::Currency(125000), skSum), "￥12.5");
    EXPECT_EQ(write(TVariant::Currency(20000), skMin), "MIN=￥2");
}

TEST_F(SummaryTest, AddsUpEachGroup) {
    Summary.DefaultGroupSummaryItems()->AddItem(Item(TCities::Chips), skSum);
    Summary.DefaultGroupSummaryItems()->AddItem(Item(TCities::Chips), skCount);
    TcxDataSummaryItem* footer = Summary.DefaultGroupSummaryItems()->AddItem(Item(TCities::Chips), skMax);
    footer->SetPosition(spFooter);
    Cities->Groups().MoveItemToLevel(TCities::City, 0);
    EXPECT_EQ(Summary.GroupRowText(2), "(SUM=40.00, COUNT=2)");
    Cities->Groups().ExpandRow(2, true, false);
    EXPECT_EQ(Summary.GroupRowText(3), "(SUM=40.00, COUNT=2)");
    EXPECT_EQ(Summary.GroupFooterItemIndex(0, Item(TCities::Chips)), 2);
    EXPECT_EQ(Summary.GroupFooterText(4, 0, 2), "MAX=30.00");
    Summary.SetOptions(soNullIgnore);
    Cities->ChangeValueAt(4, TCities::Chips, TVariant::Null());
    EXPECT_EQ(Summary.GroupRowText(0), "(COUNT=0)");

    Summary.FooterSummaryItems()->AddItem(Item(TCities::Chips), skMin);
    Summary.DefaultGroupSummaryItems()->Assign(Summary.FooterSummaryItems());
    EXPECT_EQ(Summary.GroupRowText(2), "");
    EXPECT_EQ(Summary.GroupFooterText(2, 0, 0), "MIN=10.00");

    TcxDataSummaryGroup* group = Summary.SummaryGroups()->AddGroup();
    group->Links()->AddLink(Item(TCities::City));
    group->SummaryItems()->AddItem(Item(TCities::Chips), skMin);
    group->SummaryItems()->SetBeginText("");
    group->SummaryItems()->SetEndText("!");
    EXPECT_EQ(Summary.GroupRowText(2), "MIN=10.00!");
    Summary.SummaryGroups()->AddGroup()->Links()->AddLink(Item(TCities::City));
    EXPECT_EQ(group->Links()->LinkAt(0)->LinkedItem(), nullptr);
    EXPECT_EQ(Summary.GroupRowText(2), "");
}

TEST_F(SummaryTest, LetsTheApplicationAddUp) {
    AddFooters(TCities::Chips);
    Summary.FooterSummaryItems()->OnSummary = [](TcxDataSummaryItems*,
                                                 const TcxSummaryEventArguments& arguments,
                                                 TcxSummaryEventOutArguments& out) {
        out.Done = arguments.RecordIndex == 0;
        if (arguments.RecordIndex == 1)
            out.Value = 100;
    };
    int told = 0;
    Summary.OnAfterSummary = [&](TcxDataSummary* summary) {
        ++told;
        summary->SetOptions({}); // starts no other round
    };
    Cities->RequestFullUpdate();
    EXPECT_EQ(Footers(), "130.00 4 AVG=32.50 MIN=10.00 MAX=100.00");
    EXPECT_EQ(told, 1);
}

TEST_F(SummaryTest, FollowsItsColumns) {
    AddFooters(TCities::Chips);
    Summary.DefaultGroupSummaryItems()->SetSeparator(";");
    const Owned<TCities> others = NewOwned<TCities>(nullptr);
    others->Assign(Cities.get());
    EXPECT_EQ(others->Summary()->DefaultGroupSummaryItems()->Separator(), ";");
    EXPECT_EQ(others->Summary()->FooterSummaryItems()->ItemAt(1)->LinkedItem(),
              others->ItemObject(TCities::Chips));
    EXPECT_EQ(others->Summary()->FooterText(1), "5");
    Cities->DropItem(Item(TCities::Chips));
    EXPECT_EQ(Footers(), "    ");
}

} // namespace
