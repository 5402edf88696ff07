#include "Cities.h"
#include "TestFilter.h"
#include "TestVariants.h"

#include <gtest/gtest.h>

namespace {

const std::vector<std::pair<const TcxValueType*, std::vector<TVariant>>>& Columns() {
    static const std::vector<std::pair<const TcxValueType*, std::vector<TVariant>>> columns = {
        {ValueType<TcxIntegerValueType>(), {-1, 0, 1, 5, 300}},
        {ValueType<TcxWordValueType>(), {0, 1, 5, 65535}},
        {ValueType<TcxLargeIntValueType>(), {-1, 5, qint64(1) << 40}},
        {ValueType<TcxStringValueType>(), {"", "a", "A", "ab", "5", "True"}},
        {ValueType<TcxWideStringValueType>(), {"", "a", "bab"}},
        {ValueType<TcxFloatValueType>(), {-0.0, 0.07, 1, 5, 5.5}},
        {ValueType<TcxCurrencyValueType>(), {-1, 0.07, 1, 5.5}},
        {ValueType<TcxDateTimeValueType>(), {TVariant::Date(0), TVariant::Date(5), TVariant::Date(5.5)}},
        {ValueType<TcxBooleanValueType>(), {false, true}},
        {ValueType<TcxVariantValueType>(), {5, "a", TVariant::Currency(700)}},
        {ValueType<TcxFMTBcdValueType>(), {5, 0.07}},
    };
    return columns;
}

// Records are compared as a column holds them where that works, else by their variants. It makes no
// difference.
TEST(FilterColumns, CompareLikeTheirValues) {
    const std::vector<TVariant> values = {Null,
                                          0,
                                          1,
                                          5,
                                          -1,
                                          70000,
                                          5.5,
                                          0.07,
                                          "",
                                          "a",
                                          "A%",
                                          "%a%",
                                          "5",
                                          "x",
                                          true,
                                          TVariant::OleStr("ab"),
                                          TVariant::Currency(700),
                                          TVariant::Date(5),
                                          TVariant::Array({}),
                                          TVariant::Array({1, 5}),
                                          TVariant::Array({"a", "b"}),
                                          TVariant::Array({Null, 5}),
                                          TVariant::Array({5})};
    const auto table = NewOwned<TTableController>(nullptr);
    const auto plain = NewOwned<TTestFilter>();
    for (size_t column = 0; column < Columns().size(); ++column) {
        const auto& [type, contents] = Columns()[column];
        table->AddColumn(type);
        table->ChangeStoredRecordCount(std::max(table->StoredRecordCount(), int(contents.size()) + 1));
        for (size_t record = 0; record < contents.size(); ++record)
            table->ChangeValueAt(int(record), int(column), contents[record]);
    }
    for (int record = 0; record < table->StoredRecordCount(); ++record)
        for (plain->Records.emplace_back(); plain->Records.back().size() < Columns().size();)
            plain->Records.back().push_back(table->ValueAt(record, int(plain->Records.back().size())));

    for (const TcxFilterCriteriaOptions options :
         {TcxFilterCriteriaOptions(fcoSoftCompare), fcoSoftCompare | fcoCaseInsensitive | fcoSoftNull}) {
        plain->SetOptions(options);
        table->Filter()->SetOptions(options);
        for (int column = 0; column < int(Columns().size()); ++column)
            for (size_t value = 0; value < values.size(); ++value)
                for (int code = focEqual; code <= focNotInList; ++code) {
                    plain->ClearItems();
                    plain->Add(column, TcxFilterOperatorCode(code), values[value], "text");
                    table->Filter()->ClearItems();
                    table->Filter()->CreateItemIn(nullptr, table->ItemObject(column),
                                                  TcxFilterOperatorCode(code), values[value], "text");
                    for (int record = 0; record < table->StoredRecordCount(); ++record)
                        EXPECT_EQ(table->Filter()->IsSatisfiedByRecord(record),
                                  plain->IsSatisfiedByRecord(record))
                            << "column " << column << ", value " << value << ", operator " << code
                            << ", record " << record;
                }
    }
}

} // namespace
