#include "cxDataStorage.h"
#include "cxLookupList.h"

#include "Exceptions.h"
#include "Streams.h"

#include <gtest/gtest.h>

#include <deque>
#include <random>

namespace {

// Stored, read, compared and ordered by their keys: each list of values is in ascending order.
TEST(ValueTypes, KeepTheOrderOfTheirValues) {
    const auto date = [](int year, double time) { return TVariant::Date(EncodeDate(year, 1, 1) + time); };
    const std::pair<const TcxValueType*, std::vector<TVariant>> cases[] = {
        {ValueType<TcxSmallintValueType>(), {-32768, -1, 0, 32767}},
        {ValueType<TcxIntegerValueType>(), {std::numeric_limits<int>::min(), -1, "12", 13}},
        {ValueType<TcxWordValueType>(), {0, 1, 65535}},
        {ValueType<TcxBooleanValueType>(), {false, true}},
        {ValueType<TcxFloatValueType>(), {-1e300, -1.5, -0.1, 0.0, 1e-300, 7, 1e300}},
        {ValueType<TcxCurrencyValueType>(), {-1234.5, 0, 0.0001, "17.25"}},
        {ValueType<TcxDateTimeValueType>(),
         {date(1800, 0.5), date(2000, 0), date(2000, 0.75), date(2001, 0)}},
        {ValueType<TcxLargeIntValueType>(),
         {std::numeric_limits<qint64>::min(), -5, 0, qint64(1) << 32, std::numeric_limits<qint64>::max()}},
        {ValueType<TcxSQLTimeStampValueType>(),
         {date(1800, 0.5), date(2000, 0), date(2000, 0.75), date(2001, 0)}},
        {ValueType<TcxStringValueType>(),
         {"", "A", "B", "a", "ab", "abcdefg", "abcdefgh", "abcdefghi", "abcdefgi", "abd",
          QString(QChar(0x439)), QString(QChar(0x43a)), QString(QChar(0x20ac)), QString::fromUtf8("🂡"),
          QString(QChar(0xfffd))}},
        {ValueType<TcxWideStringValueType>(), {"", "a", "b"}},
        {ValueType<TcxFMTBcdValueType>(), {-1.5, 0, 1.25, 100}},
        {ValueType<TcxVariantValueType>(), {-1, 2.5, 7}},
    };
    for (const auto& [type, values] : cases) {
        TcxDataStorage storage;
        const TcxValueDef* def = storage.AddValueDef(type, nullptr, true, false);
        storage.ChangeRecordCount(int(values.size()) + 1); // the last one stays Null
        for (size_t i = 0; i < values.size(); ++i) {
            storage.SetRecordValue(int(i), def, values[i]);
            EXPECT_EQ(storage.RecordValue(int(i), def), values[i]) << i;
        }
        const int null = int(values.size());
        for (int i = 0; i < null; ++i) {
            EXPECT_GT(storage.CompareRecords(i, null, def), 0);
            quint64 key = 0, nextKey = 0;
            type->SortKey(storage.DataOf(i, def), key);
            for (int next = i + 1; next < null; ++next) {
                EXPECT_LT(storage.CompareRecords(i, next, def), 0) << i << ' ' << next;
                EXPECT_GT(storage.CompareRecords(next, i, def), 0) << i << ' ' << next;
                const bool decides = type->SortKey(storage.DataOf(next, def), nextKey);
                EXPECT_TRUE(decides ? key < nextKey : key <= nextKey) << i << ' ' << next;
            }
        }
    }
}

TEST(ValueTypes, ReadWhatTheyWrote) {
    for (const auto& [name, type] : ValueTypeClassList()) {
        if (type == ValueType<TcxObjectValueType>())
            continue;
        TcxDataStorage storage;
        const TcxValueDef* def = storage.AddValueDef(type, nullptr, true, false);
        storage.AddRecord();
        storage.SetRecordValue(0, def, type->IsText() ? TVariant("€1") : TVariant(1));
        TMemoryStream stream;
        type->SaveData(stream, storage.DataOf(0, def));
        type->SaveData(stream, storage.DataOf(0, def));
        stream.SetPosition(0);
        TcxValuePools pools;
        std::array<quint8, 32> area{};
        for (int i = 0; i < 2; ++i)
            type->LoadArea(pools, area.data(), stream);
        EXPECT_EQ(type->CompareData(type->AreaToData(pools, area.data()), storage.DataOf(0, def)), 0)
            << name.toStdString();
        EXPECT_EQ(stream.Position(), stream.Size()) << name.toStdString();
    }
}

TEST(ValueTypes, ConvertOrRefuse) {
    const auto convert = [](const TcxValueType* type, TVariant value) {
        return type->ConvertValue(value) ? int(value.Kind()) : -1;
    };
    EXPECT_EQ(convert(ValueType<TcxIntegerValueType>(), "12"), int(TVarKind::Integer));
    EXPECT_EQ(convert(ValueType<TcxIntegerValueType>(), "x"), -1);
    EXPECT_EQ(convert(ValueType<TcxSmallintValueType>(), 70000), -1);
    EXPECT_EQ(convert(ValueType<TcxIntegerValueType>(), TVariant::Null()), int(TVarKind::Null));
    EXPECT_EQ(convert(ValueType<TcxVariantValueType>(), "x"), int(TVarKind::String));
    EXPECT_EQ(convert(ValueType<TcxStringValueType>(), QByteArray("x")), int(TVarKind::Bytes));
}

TEST(ValueTypes, KeepPicturesAmongTexts) {
    const TVariant picture = QByteArray("BM\0\xff\x80", 5);
    for (const TcxValueType* type : {ValueType<TcxStringValueType>(), ValueType<TcxWideStringValueType>()}) {
        TcxDataStorage storage;
        const TcxValueDef* def = storage.AddValueDef(type, nullptr, true, false);
        storage.AddRecord();
        storage.SetRecordValue(0, def, picture);
        EXPECT_EQ(storage.RecordValue(0, def), picture);
        TMemoryStream stream;
        type->SaveData(stream, storage.DataOf(0, def));
        stream.SetPosition(0);
        TcxValuePools pools;
        std::array<quint8, 32> area{};
        type->LoadArea(pools, area.data(), stream);
        EXPECT_EQ(type->DataValue(type->AreaToData(pools, area.data())), picture);
    }
}

class StorageTest : public testing::Test {
protected:
    TcxDataStorage Storage;
    TcxValueDef* Number = Storage.AddValueDef(ValueType<TcxIntegerValueType>(), nullptr, true, false);
    TcxValueDef* Text = Storage.AddValueDef(ValueType<TcxStringValueType>(), nullptr, false, true);

    QString Content(int record) const {
        return VarToStr(Storage.RecordValue(record, Number)) + '|' +
               VarToStr(Storage.RecordValue(record, Text)) + '|' + Storage.RecordDisplayText(record, Text);
    }
    void Fill(int record, int number, const char* text) {
        Storage.SetRecordValue(record, Number, number);
        Storage.SetRecordValue(record, Text, text);
        Storage.SetRecordDisplayText(record, Text, QString("<%1>").arg(text));
    }
};

TEST_F(StorageTest, KeepsRecordsInTheirPlaces) {
    Storage.ChangeRecordCount(3);
    EXPECT_EQ(Content(2), "||");
    Fill(0, 1, "a");
    Fill(2, 3, "c");
    Storage.InsertRecord(1);
    EXPECT_EQ(Content(3), "3|c|<c>");
    Storage.DeleteRecord(0);
    EXPECT_EQ(Content(0) + Content(2), "||3|c|<c>");
    const int scratch = Storage.AllocateInternalRecord();
    Fill(scratch, 4, "d");
    Storage.ChangeRecordCount(-5);
    EXPECT_EQ(Storage.RecordCount(), 0);
    EXPECT_EQ(Content(scratch), "4|d|<d>");
}

TEST_F(StorageTest, KeepsTheValueWhenAnotherIsRefused) {
    Storage.ChangeRecordCount(2);
    Fill(0, 1, "a");
    for (int record = 0; record < 2; ++record)
        EXPECT_THROW(Storage.SetRecordValue(record, Number, "x"), EVariantError);
    EXPECT_EQ(Content(0) + Content(1), "1|a|<a>||");
}

TEST_F(StorageTest, KeepsValuesWhenColumnsComeAndGo) {
    Storage.ChangeRecordCount(1);
    Fill(0, 1, "a");
    const int scratch = Storage.AllocateInternalRecord();
    Fill(scratch, 2, "b");
    TcxValueDef* more = Storage.AddValueDef(ValueType<TcxStringValueType>(), nullptr, true, false);
    EXPECT_TRUE(VarIsNull(Storage.RecordValue(0, more)));
    Storage.SetRecordValue(0, more, "new");
    Storage.RemoveValueDef(Number);
    EXPECT_EQ(Storage.RecordValue(0, Text).ToText(), "a");
    EXPECT_EQ(Storage.RecordValue(0, more).ToText(), "new");
    EXPECT_EQ(Storage.RecordValue(scratch, Text).ToText(), "b");
    const TcxValueDef* next = Storage.AddValueDef(ValueType<TcxIntegerValueType>(), nullptr, true, false);
    EXPECT_TRUE(VarIsNull(Storage.RecordValue(0, next)));
    EXPECT_EQ(Storage.RecordValue(0, more).ToText(), "new");
    Storage.SetHonourStoredFlags(true); // the texts come from elsewhere now
    Storage.SetRecordValue(0, Text, "c");
    EXPECT_TRUE(VarIsNull(Storage.RecordValue(0, Text)));
    EXPECT_EQ(Storage.RecordValue(scratch, Text).ToText(), "b");
}

TEST_F(StorageTest, KeepsValuesWhileOneColumnAfterTheOtherIsReplaced) {
    Storage.ChangeRecordCount(2);
    const TcxValueType* types[] = {ValueType<TcxStringValueType>(), ValueType<TcxBooleanValueType>(),
                                   ValueType<TcxFloatValueType>()};
    std::deque<std::pair<TcxValueDef*, int>> columns;
    for (int i = 0; i < 100; ++i) {
        SCOPED_TRACE(i);
        columns.emplace_back(Storage.AddValueDef(types[i % 3], nullptr, true, i % 2), i % 2);
        EXPECT_TRUE(VarIsNull(Storage.RecordValue(1, columns.back().first)));
        Storage.SetRecordValue(1, columns.back().first, i % 2);
        if (i >= 10) {
            Storage.RemoveValueDef(columns.front().first);
            columns.pop_front();
        }
        for (const auto& [def, value] : columns)
            EXPECT_EQ(Storage.RecordValue(1, def).ToInteger(), value);
    }
}

TEST_F(StorageTest, LendsScratchRecords) {
    const int first = Storage.AllocateInternalRecord(), second = Storage.AllocateInternalRecord();
    EXPECT_EQ(first, -1);
    EXPECT_EQ(second, -2);
    Fill(first, 1, "a");
    Storage.DeleteRecord(first);
    EXPECT_EQ(Storage.AllocateInternalRecord(), first);
    EXPECT_EQ(Content(first), "||");
    EXPECT_EQ(Storage.AllocateInternalRecord(),
              -3); // nothing has been written into the first one, yet it is taken
    bool cleared = false;
    Storage.InternalRecordsCleared = [&] { cleared = true; };
    Storage.ClearRecords(true);
    EXPECT_FALSE(cleared);
    Storage.ClearRecords(false);
    EXPECT_TRUE(cleared);
}

// An object may look at its storage while it dies.
TEST_F(StorageTest, FreesTheObjectsOfItsRecords) {
    struct TObject : TcxRecordObject {
        explicit TObject(std::function<void()> gone) : Gone(std::move(gone)) {}
        ~TObject() override { Gone(); }
        std::function<void()> Gone;
    };
    const TcxValueDef* def = Storage.AddValueDef(ValueType<TcxObjectValueType>(), nullptr, true, false);
    int gone = 0;
    const auto make = [&](int record) {
        return std::make_unique<TObject>([&, record] {
            ++gone;
            EXPECT_EQ(Storage.RecordObject(record, def), nullptr);
        });
    };
    Storage.ChangeRecordCount(3);
    for (int record = 0; record < 3; ++record)
        Storage.SetRecordObject(record, def, make(record));
    EXPECT_NE(Storage.RecordObject(1, def), nullptr);
    Storage.SetRecordValue(0, def, TVariant::Null());
    EXPECT_EQ(gone, 1);
    Storage.SetRecordObject(1, def, make(1));
    EXPECT_EQ(gone, 2);
    Storage.ChangeRecordCount(0);
    EXPECT_EQ(gone, 4);
    Storage.AddRecord();
    Storage.SetRecordValue(0, def, 5); // no object
    EXPECT_EQ(Storage.RecordObject(0, def), nullptr);
    Storage.ClearRecords(false);
}

TEST(GapList, IsAList) {
    std::mt19937 random(3);
    TcxGapList<int> list;
    std::vector<int> expected;
    for (int i = 1; i < 3000; ++i) {
        const int index = int(random() % (expected.size() + 1));
        if (i % 200 == 0) {
            expected.resize(index + 5);
            list.SetCount(index + 5);
        } else if (random() % 3 > 0) {
            expected.insert(expected.begin() + index, i);
            list.Insert(index, i);
        } else if (index < int(expected.size())) {
            expected.erase(expected.begin() + index);
            list.Delete(index);
        }
        ASSERT_EQ(list.Count(), int(expected.size()));
        for (int k = 0; k < list.Count(); ++k)
            ASSERT_EQ(list[k], expected[k]);
    }
}

TEST(LookupList, StaysInOrder) {
    TcxLookupList list;
    int index = -1;
    EXPECT_FALSE(list.FindValue(4, index));
    EXPECT_EQ(index, 0);
    for (const int value : {5, 1, 3}) {
        list.FindValue(value, index);
        list.InsertItem(index, value, QString::number(value));
    }
    EXPECT_TRUE(list.FindValue(3, index));
    EXPECT_EQ(list.ItemAt(index).DisplayText, "3");
    EXPECT_FALSE(list.FindValue(4, index));
    EXPECT_EQ(index, 2);
}

} // namespace
