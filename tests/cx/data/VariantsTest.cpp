#include "cxDataUtils.h"
#include "cxVariants.h"

#include "Regional.h"

#include <gtest/gtest.h>

namespace {

TEST(Variants, HaveOneOrder) {
    const TVariant null = TVariant::Null();
    const auto list = [](std::vector<TVariant> items) { return TVariant::Array(std::move(items)); };
    const std::tuple<TVariant, TVariant, int> cases[] = {
        {null, null, 0},
        {null, 0, -1},
        {null, "", -1},
        {false, null, 1},
        {3, 3.5, -1},
        {TVariant::Currency(700), 0.07, 0},
        {"B", "a", -1},
        {"12", 12, 0},
        {list({1, 2}), list({1, 2, 3}), -1},
        {list({1, 5}), list({1, 2}), 1},
        {list({1, list({2})}), list({1, list({2})}), 0},
        {list({}), "text", 1},
        {7, list({7}), -1},
    };
    for (const auto& [a, b, expected] : cases) {
        const int result = CompareVariants(a, b), reversed = CompareVariants(b, a);
        EXPECT_EQ((result > 0) - (result < 0), expected);
        EXPECT_EQ((reversed > 0) - (reversed < 0), -expected);
    }
    EXPECT_EQ(CompareVariants("x", 1), -1);
    EXPECT_EQ(CompareVariants(1, "x"), -1);
}

TEST(Variants, AreEqualAsEditorsSeeThem) {
    EXPECT_TRUE(VariantsEqual(true, "True"));
    EXPECT_FALSE(VariantsEqual(true, 1));
    EXPECT_FALSE(VariantsEqual(false, TVariant::Null()));
    EXPECT_TRUE(VariantsEqual(1, 1.0));
}

TEST(Variants, GrowToLists) {
    TVariant list = MakeVariantSingle(1);
    AppendVariantToArray(list, "b");
    EXPECT_EQ(list.HighBound(), 1);
    EXPECT_EQ(list[1].ToText(), "b");
}

TEST(DataUtils, FollowTheRegionalSettings) {
    const TRegionalSettings saved = Regional();
    TRegionalSettings settings;
    SetRegional(settings);
    EXPECT_EQ(RegionalCurrencyFormat(), "$,0.00");
    const TDateTime sunday = EncodeDate(2024, 6, 9);
    EXPECT_EQ(StartOfWeek(sunday + 0.5), sunday);
    settings.CurrencyString = "kr.";
    settings.CurrencyFormat = 3;
    settings.FirstDayOfWeek = 0;
    SetRegional(settings);
    EXPECT_EQ(RegionalCurrencyFormat(), ",0.00 kr'.'");
    EXPECT_EQ(StartOfWeek(sunday + 0.5), sunday - 6);
    EXPECT_EQ(StartOfWeek(sunday + 1), sunday + 1);
    SetRegional(saved);
}

TEST(DataUtils, MatchTextsWithoutCase) {
    EXPECT_TRUE(SameTextOrPrefix("Banana", "bAn", true));
    EXPECT_TRUE(SameTextOrPrefix("İzmir", "iz", true));
    EXPECT_FALSE(SameTextOrPrefix("Banana", "ana", true));
    EXPECT_FALSE(SameTextOrPrefix("Banana", "ban", false));
    EXPECT_FALSE(SameTextOrPrefix("Banana", "", true));
    EXPECT_TRUE(SameTextOrPrefix("", "", true));
}

} // namespace
