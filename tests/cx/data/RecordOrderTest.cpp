#include "Cities.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Few different values, among them Null, pictures and texts that begin alike, so that all columns decide.
class TRandomTable : public TTableController {
public:
    enum { Text, Whole, Float, ColumnCount };
    static constexpr int RecordCount = 3000;

    void Fill(unsigned seed) {
        static const TVariant texts[] = {"",  "deck",  "deck of cards",   "deck of chips",  "Deck",
                                         "ä", "älter", QByteArray("BM1"), QByteArray("BM2")};
        std::mt19937 random(seed);
        for (const TcxValueType* type : {static_cast<const TcxValueType*>(ValueType<TcxStringValueType>()),
                                         static_cast<const TcxValueType*>(ValueType<TcxIntegerValueType>()),
                                         static_cast<const TcxValueType*>(ValueType<TcxFloatValueType>())})
            AddColumn(type);
        TcxDataUpdate update(*this);
        ChangeStoredRecordCount(RecordCount);
        for (int i = 0; i < RecordCount; ++i) {
            if (random() % 8 > 0)
                ChangeValueAt(i, Text, texts[random() % std::size(texts)]);
            if (random() % 8 > 0)
                ChangeValueAt(i, Whole, int(random() % 9) - 4);
            ChangeValueAt(i, Float, double(random() % 9) / 4 - 1);
        }
        update.Close();
    }
};

// Sorting takes its own ways with whole columns; two records are compared plainly.
TEST(RecordOrder, SortsAsTwoRecordsCompare) {
    for (unsigned seed = 0; seed < 20; ++seed) {
        const Owned<TRandomTable> table = NewOwned<TRandomTable>(nullptr);
        table->Fill(seed);
        std::mt19937 random(seed);
        table->SetOptions(table->Options().setFlag(dcoCaseInsensitive, seed % 2));
        for (int step = 0; step < 6; ++step)
            table->ChangeSortOrder(int(random() % TRandomTable::ColumnCount), TcxDataSortOrder(random() % 3));
        const auto isBefore = [&](int a, int b) {
            for (const auto& [field, order] : table->Info().SortingFields().Entries())
                if (const int result = table->CompareRecords(a, b, *field))
                    return (result < 0) == (order == soAscending);
            return a < b;
        };
        ASSERT_EQ(table->RowTotal(), int(TRandomTable::RecordCount));
        for (int row = 1; row < table->RowTotal(); ++row)
            ASSERT_TRUE(
                isBefore(table->FillRowInfo(row - 1).RecordIndex, table->FillRowInfo(row).RecordIndex))
                << seed << ' ' << row;
    }
}

} // namespace
