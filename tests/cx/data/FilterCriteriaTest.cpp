#include "TestFilter.h"
#include "TestVariants.h"

#include "Clock.h"
#include "Exceptions.h"
#include "Regional.h"
#include "Streams.h"

#include <gtest/gtest.h>

namespace {

// Name LIKE "a%" or not (Price between 10 and 300 and Id blank)
void BuildExample(TTestFilter& filter) {
    filter.Root().ChangeBoolOperator(fjkOr);
    filter.Add(2, focLike, "a%");
    TcxFilterCriteriaItemList& nested = *filter.Root().AddSubList(fjkNotAnd);
    filter.Add(nested, 3, focBetween, List({10, 300}), "10;300");
    filter.Add(nested, 1, focEqual, Null);
}

TEST(FilterCriteria, TellsRecordsApart) {
    const auto filter = NewOwned<TTestFilter>();
    BuildExample(*filter);
    filter->Records = {
        {Null, 7, "bob", 50}, {Null, Null, "bob", 50}, {Null, Null, "ann", 50}, {Null, Null, "bob", 500}};
    EXPECT_TRUE(filter->IsSatisfiedByRecord(0));
    EXPECT_FALSE(filter->IsSatisfiedByRecord(1));
    EXPECT_TRUE(filter->IsSatisfiedByRecord(2));
    EXPECT_TRUE(filter->IsSatisfiedByRecord(3));
}

TEST(FilterCriteria, ComparesByOperator) {
    const TVariant date = TVariant::Date(EncodeDate(2024, 5, 1));
    const struct {
        TVariant RecordValue;
        TcxFilterOperatorCode Code;
        TVariant Value;
        bool Satisfied;
        TcxFilterCriteriaOptions Options = {};
    } cases[] = {
        {TVariant::Currency(700), focEqual, 0.07, true},
        {0.07, focEqual, TVariant::Currency(700), true},
        {0.07, focInList, List({1, TVariant::Currency(700)}), true},
        {Null, focLess, 5, true},
        {5, focLess, 5, false},
        {5, focLessEqual, 5, true},
        {5, focGreater, 5, false},
        {5, focGreaterEqual, 5, true},
        {"abc", focEqual, "ABC", false},
        {"abc", focEqual, "ABC", true, fcoCaseInsensitive},
        {"abc", focEqual, "abc", true, fcoCaseInsensitive},
        {"abc", focInList, List({"x", "abc"}), true, fcoCaseInsensitive},
        {"abc", focBetween, List({"ab", "abd"}), true, fcoCaseInsensitive},
        {List({"a", 1}), focEqual, List({"A", 1}), true, fcoCaseInsensitive},
        {List({"a", 1}), focNotEqual, List({"a", 2}), true},
        {"Abc", focLike, "ab%", false},
        {"Abc", focLike, "ab%", true, fcoCaseInsensitive},
        {"İzmir", focLike, "iz%", true, fcoCaseInsensitive},
        {"İzmir", focInList, List({"x", "IZMIR"}), true, fcoCaseInsensitive},
        {"Abc", focNotLike, "ab%", true},
        {12, focLike, "1_", true},
        {Null, focLike, "%", true},
        {300, focBetween, List({10, 300}), true},
        {301, focNotBetween, List({10, 300}), true},
        {3, focInList, List({}), false},
        {3, focNotInList, List({1, 2}), true},
        {"", focEqual, Null, false},
        {"", focEqual, Null, true, fcoSoftNull},
        {Null, focEqual, "", true, fcoSoftNull},
        {"a", focNotLike, "", true, fcoSoftNull},
        {Null, focNotEqual, Null, false},
        {date, focGreater, "4/30/2024", true},
        {5, focBetween, 5, false, fcoSoftCompare},
        {5, focNotBetween, 5, false, fcoSoftCompare},
        {5, focInList, List({"x"}), false, fcoSoftCompare},
    };
    for (const auto& [recordValue, code, value, satisfied, options] : cases) {
        const auto filter = NewOwned<TTestFilter>();
        filter->SetOptions(options);
        filter->Add(0, code, value, "text");
        EXPECT_EQ(filter->Passes(recordValue), satisfied)
            << "operator " << int(code) << ", case " << &value - &cases[0].Value;
    }
}

// A condition whose values do not compare is an error, also where the others have decided.
TEST(FilterCriteria, RaisesWhenValuesDoNotCompare) {
    const auto filter = NewOwned<TTestFilter>();
    filter->Root().ChangeBoolOperator(fjkOr);
    filter->Add(0, focEqual, 5);
    filter->Add(0, focInList, List({"x"}), "x");
    EXPECT_THROW(filter->Passes(5), EVariantError);
    filter->SetOptions(fcoSoftCompare);
    EXPECT_TRUE(filter->Passes(5));
}

TEST(FilterCriteria, JoinsConditions) {
    const auto filter = NewOwned<TTestFilter>();
    const struct {
        TcxFilterJoinKind JoinKind;
        bool None, One, Both;
    } cases[] = {{fjkAnd, false, false, true},
                 {fjkOr, false, true, true},
                 {fjkNotAnd, true, true, false},
                 {fjkNotOr, true, false, false}};
    for (const auto& [joinKind, none, one, both] : cases) {
        filter->ClearItems();
        filter->Root().ChangeBoolOperator(joinKind);
        EXPECT_TRUE(filter->Passes(0)); // no condition, whatever the kind
        filter->Add(0, focGreater, 1);
        filter->Add(0, focGreater, 2);
        EXPECT_EQ(filter->Passes(1), none);
        EXPECT_EQ(filter->Passes(2), one);
        EXPECT_EQ(filter->Passes(3), both);
    }
}

TEST(FilterCriteria, KnowsDatesAroundToday) {
    class TFixedClock : public TClock {
    public:
        TDateTime Today = 0;
        TDateTime Now() const override { return Today + 0.5; }
    } clock;
    SetClock(&clock);
    TRegionalSettings settings;
    settings.FirstDayOfWeek = 0; // Monday
    SetRegional(settings);
    const struct {
        TDateTime Today;
        TcxFilterOperatorCode Code;
        TDateTime First, Last;
    } cases[] = {
        {EncodeDate(2024, 1, 15), focYesterday, EncodeDate(2024, 1, 14), EncodeDate(2024, 1, 14)},
        {EncodeDate(2024, 1, 15), focToday, EncodeDate(2024, 1, 15), EncodeDate(2024, 1, 15)},
        {EncodeDate(2024, 1, 15), focTomorrow, EncodeDate(2024, 1, 16), EncodeDate(2024, 1, 16)},
        {EncodeDate(2024, 1, 15), focThisWeek, EncodeDate(2024, 1, 15), EncodeDate(2024, 1, 21)}, // a Monday
        {EncodeDate(2024, 1, 14), focThisWeek, EncodeDate(2024, 1, 8), EncodeDate(2024, 1, 14)},
        {EncodeDate(2024, 1, 15), focLastWeek, EncodeDate(2024, 1, 8), EncodeDate(2024, 1, 14)},
        {EncodeDate(2024, 1, 15), focNextWeek, EncodeDate(2024, 1, 22), EncodeDate(2024, 1, 28)},
        {EncodeDate(2024, 1, 15), focLastMonth, EncodeDate(2023, 12, 1), EncodeDate(2023, 12, 31)},
        {EncodeDate(2024, 12, 5), focThisMonth, EncodeDate(2024, 12, 1), EncodeDate(2024, 12, 31)},
        {EncodeDate(2024, 12, 5), focNextMonth, EncodeDate(2025, 1, 1), EncodeDate(2025, 1, 31)},
        {EncodeDate(2024, 11, 5), focNextMonth, EncodeDate(2024, 12, 1), EncodeDate(2024, 12, 31)},
        {EncodeDate(2024, 1, 15), focLastYear, EncodeDate(2023, 1, 1), EncodeDate(2023, 12, 31)},
        {EncodeDate(2024, 1, 15), focThisYear, EncodeDate(2024, 1, 1), EncodeDate(2024, 12, 31)},
        {EncodeDate(2024, 1, 15), focNextYear, EncodeDate(2025, 1, 1), EncodeDate(2025, 12, 31)},
    };
    for (const auto& [today, code, first, last] : cases) {
        clock.Today = today;
        const auto filter = NewOwned<TTestFilter>();
        filter->BeginUpdate(); // no change is told: the range stands all the same
        filter->Add(0, code, Null);
        const auto passes = [&](TDateTime date) { return filter->Passes(TVariant::Date(date)); };
        EXPECT_TRUE(!passes(first - 0.01) && passes(first) && passes(last + 0.99) && !passes(last + 1))
            << "operator " << int(code);
        EXPECT_FALSE(filter->Passes(Null));
    }
    SetClock(nullptr);
}

TEST(FilterCriteria, IsPutInWords) {
    const auto filter = NewOwned<TTestFilter>();
    BuildExample(*filter);
    EXPECT_EQ(filter->BuildFilterExpression(),
              "(Name LIKE 'a%') OR (NOT ((Price BETWEEN 10 AND 300) AND (Id = NULL)))");
    EXPECT_EQ(filter->BuildCaption(),
              "(Name LIKE a%) or (not ((Price between 10 and 300) and (Id = blank)))");
    filter->SetOptions(fcoShowOperatorDescription);
    EXPECT_EQ(filter->BuildCaption(),
              "(Name begins with a) or (not ((Price between 10 and 300) and (Id is blank)))");
}

TEST(FilterCriteria, PutsEachOperatorInWords) {
    const struct {
        TcxFilterOperatorCode Code;
        TVariant Value;
        const char *Text, *Expression, *Caption, *Description, *Translated;
    } cases[] = {
        {focGreater, 5, "", "(Id > 5)", "(Id > 5)", "(Id is greater than 5)", "(Id > 5)"},
        {focEqual, "O'Hara' OR '1'='1", "x", "(Id = 'O''Hara'' OR ''1''=''1')", "(Id = x)", "(Id equals x)",
         "(Id = 'O''Hara'' OR ''1''=''1')"},
        {focNotEqual, Null, "", "(Id <> NULL)", "(Id <> blank)", "(Id is not blank)", "(Id <> NULL)"},
        {focNotLike, "%a%", "", "(Id NOT LIKE '%a%')", "(Id NOT LIKE %a%)", "(Id does not contain a)",
         "(Id NOT LIKE '%a%')"},
        {focLike, "%a", "", "(Id LIKE '%a')", "(Id LIKE %a)", "(Id ends with a)", "(Id LIKE '%a')"},
        {focNotBetween, List({1, 2}), "1;2", "(Id NOT BETWEEN 1 AND 2)", "(Id not between 1 and 2)",
         "(Id not between 1 and 2)", "(NOT ((1 <= Id) AND (Id <= 2)))"},
        {focBetween, List({"b", ""}), "b;", "(Id BETWEEN 'b' AND '')", "(Id between b and )",
         "(Id between b and )", "(('b' <= Id) AND (Id <= ''))"},
        {focInList, List({"a", 2}), "a;2", "(Id IN ('a', 2))", "(Id in (a, 2))", "(Id in (a, 2))",
         "((Id = 'a') OR (Id = 2))"},
        {focNotInList, List({"a"}), "a", "(Id NOT IN ('a'))", "(Id not in (a))", "(Id not in (a))",
         "(NOT ((Id = 'a')))"},
    };
    for (const auto& [code, value, text, expression, caption, description, translated] : cases) {
        const auto filter = NewOwned<TTestFilter>();
        filter->Add(1, code, value, text);
        EXPECT_EQ(filter->BuildFilterExpression(), expression);
        EXPECT_EQ(filter->BuildCaption(), caption);
        filter->SetOptions(fcoShowOperatorDescription);
        EXPECT_EQ(filter->BuildCaption(), description);
        filter->TranslateBetween = filter->TranslateIn = true;
        EXPECT_EQ(filter->BuildFilterExpression(), translated);
    }
}

TEST(FilterCriteria, WritesFieldsAndDatesInExpressions) {
    const auto filter = NewOwned<TTestFilter>();
    filter->Names = {"Day", "Id; Name"};
    filter->Add(1, focNotEqual, List({7, "bob"}), "7;bob");
    filter->Add(0, focLess, TVariant::Date(EncodeDate(2024, 5, 1)));
    EXPECT_EQ(filter->BuildFilterExpression(), "(NOT ((Id = 7) AND (Name = 'bob'))) AND (Day < '5/1/2024')");
    filter->SetDateTimeFormat("yyyy-mm-dd");
    EXPECT_TRUE(filter->BuildFilterExpression().endsWith("'2024-05-01')"));
}

// Whoever reads them knows neither the region nor the filter's own wildcards.
TEST(FilterCriteria, WritesExpressionsForEveryone) {
    TRegionalSettings regional;
    regional.DecimalSeparator = ',';
    SetRegional(regional);
    const auto filter = NewOwned<TTestFilter>();
    filter->SetOptions(fcoSoftNull);
    filter->SetPercentWildcard('*');
    const struct {
        TcxFilterOperatorCode Code;
        TVariant Value;
        const char* Expression;
    } cases[] = {{focInList, List({1.5, TVariant::Currency(25000), 0.1 + 0.2}),
                  "(Id IN (1.5, 2.5, 0.30000000000000004))"},
                 {focLike, "5*_", "(Id LIKE '5%_')"},
                 {focLike, "5%\\*", "(Id LIKE '5\\%\\\\%' ESCAPE '\\')"},
                 {focEqual, "", "(Id = NULL)"}};
    for (const auto& [code, value, expression] : cases) {
        filter->ClearItems();
        filter->Add(1, code, value);
        EXPECT_EQ(filter->BuildFilterExpression(), expression);
    }
    SetRegional(TRegionalSettings());
}

// Lists that lost a condition keep their meaning: none is left empty, and a denial stays one.
TEST(FilterCriteria, RemovesTheConditionsOfAnItem) {
    const struct {
        const char *Before, *After;
        std::function<void(TTestFilter&)> Build;
    } cases[] = {
        {"survivor of a list", "(Price > 3) AND (Id > 1)",
         [](TTestFilter& filter) {
             TcxFilterCriteriaItemList& list = *filter.Root().AddSubList(fjkOr);
             filter.Add(list, 2, focGreater, 2);
             filter.Add(list, 1, focGreater, 1);
             filter.Add(3, focGreater, 3);
         }},
        {"denied survivor", "(NOT ((Id > 1)))",
         [](TTestFilter& filter) {
             TcxFilterCriteriaItemList& list = *filter.Root().AddSubList(fjkNotAnd);
             filter.Add(list, 2, focGreater, 2);
             filter.Add(list, 1, focGreater, 1);
         }},
        {"empty lists in each other", "(Id > 1) OR (Price > 3)",
         [](TTestFilter& filter) {
             filter.Root().ChangeBoolOperator(fjkOr);
             filter.Add(1, focGreater, 1);
             filter.Add(*filter.Root().AddSubList(fjkAnd)->AddSubList(fjkAnd), 2, focGreater, 2);
             filter.Add(3, focGreater, 3);
         }},
    };
    for (const auto& [before, after, build] : cases) {
        int changes = 0; // one more when the filter goes
        const auto filter = NewOwned<TTestFilter>();
        build(*filter);
        filter->OnChanged = [&](QObject*) { ++changes; };
        filter->RemoveCriteriaFor(TcxFilterItemLink::ByNumber(2));
        EXPECT_EQ(filter->BuildFilterExpression(), after) << before;
        EXPECT_EQ(changes, 1);
        filter->RemoveCriteriaFor(TcxFilterItemLink::ByNumber(2));
        EXPECT_EQ(changes, 1);
    }
}

TEST(FilterCriteria, TellsChangesOnceForEachBracket) {
    const auto filter = NewOwned<TTestFilter>();
    int changes = 0;
    filter->OnChanged = [&](QObject*) { ++changes; };
    filter->BeginUpdate();
    BuildExample(*filter);
    filter->SetOptions(fcoSoftNull);
    EXPECT_EQ(changes, 0);
    filter->EndUpdate();
    EXPECT_EQ(changes, 1);
    filter->SetOptions(fcoSoftNull);
    filter->Root().ChangeBoolOperator(fjkOr);
    EXPECT_EQ(changes, 1);
    filter->Root().RemoveItem(filter->Root().ItemAt(0));
    EXPECT_EQ(changes, 2);
    filter->ClearItems();
    EXPECT_EQ(changes, 3);
    EXPECT_FALSE(filter->HasStoredData());
}

TEST(FilterCriteria, IsCopied) {
    const auto source = NewOwned<TTestFilter>();
    BuildExample(*source);
    source->SetOptions(fcoCaseInsensitive);
    source->SetPercentWildcard('*');
    source->MaxValueListCount = 9;

    const auto copy = NewOwned<TTestFilter>();
    copy->Add(0, focLess, 1);
    copy->Assign(source.get());
    copy->Assign(copy.get());
    EXPECT_EQ(copy->Stored(), source->Stored());
    EXPECT_EQ(copy->Options(), source->Options());
    EXPECT_EQ(copy->PercentWildcard(), '*');
    EXPECT_EQ(copy->MaxValueListCount, 9);

    TMemoryStream stream;
    source->WriteAsComponent(stream);
    stream.SetPosition(0);
    const auto read = NewOwned<TTestFilter>();
    read->ReadAsComponent(stream);
    EXPECT_EQ(read->Options(), source->Options());
    EXPECT_EQ(read->PercentWildcard(), '*');
    EXPECT_EQ(read->MaxValueListCount, 9);
}

TEST(FilterCriteria, LetsTextsBeReplaced) {
    const auto filter = NewOwned<TTestFilter>();
    BuildExample(*filter);
    FilterResourceStringHook = [](const TcxResourceString& text) {
        return "<" + QString::fromUtf16(text.Text) + ">";
    };
    EXPECT_EQ(filter->BuildCaption(),
              "(Name LIKE a%) <or> (<not> ((Price <between> 10 <and> 300) <and> (Id = blank)))");
    FilterResourceStringHook = nullptr;
}

} // namespace
