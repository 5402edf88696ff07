#include "DbTables.h"
#include "cxDB.h"
#include "cxDBEdit.h"
#include "cxValueTypes.h"

#include "Database.h"

#include <gtest/gtest.h>

namespace {

class FieldsTest : public testing::Test {
protected:
    FieldsTest() {
        Base->Open(":memory:");
        Base->Execute("CREATE TABLE bets (id INTEGER PRIMARY KEY, \"Order ID\" INTEGER, share FLOAT,"
                      " stake CURRENCY, paid BOOLEAN, note MEMO TEXT, day DATE, name VARCHAR(12));"
                      "INSERT INTO bets VALUES (1, 7, 0.5, 2.5, 1, 'n', '2001-02-03', 'Ann')");
        Table->SetDatabase(Base.get());
        Table->TableName = "bets";
        Table->SetActive(true);
    }

    template <class T = TField>
    T& Field(const char* name) {
        return *qobject_cast<T*>(Table->FieldByName(name));
    }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
};

TEST_F(FieldsTest, ListsOfNames) {
    EXPECT_EQ(SplitFieldNames(" a ; Order ID;c "), QStringList({"a", "Order ID", "c"}));
    EXPECT_TRUE(SplitFieldNames("").isEmpty());
    EXPECT_TRUE(HasSeveralFieldNames("a;b"));
    EXPECT_FALSE(HasSeveralFieldNames("a;"));
}

TEST_F(FieldsTest, NamesInFilters) {
    Field("paid").Origin = "bets.paid";
    EXPECT_EQ(FieldFilterName(&Field("Order ID"), true), "[Order ID]");
    EXPECT_EQ(FieldFilterName(&Field("share"), false), "share");
    EXPECT_EQ(FieldFilterName(&Field("paid"), true), "paid");
    EXPECT_EQ(FieldFilterName(&Field("paid"), false), "[bets.paid]");
    EXPECT_EQ(FieldFilterName(nullptr, true), "");
}

TEST_F(FieldsTest, ValuesOfSeveralFields) {
    const auto fields = Table->GetFieldList("share;name");
    const TVariant values = FieldValuesOf(fields);
    EXPECT_EQ(values.LowBound(), 0);
    EXPECT_EQ(values[1], TVariant("Ann"));
    Table->Edit();
    AssignFieldValues(fields, TVariant::Array({0.25, "Bob"}));
    EXPECT_EQ(Field("share").Value(), TVariant(0.25));
    EXPECT_EQ(Field("name").Value(), TVariant("Bob"));
}

TEST_F(FieldsTest, WhatARecordKeepsOfAField) {
    const struct {
        const char* Name;
        const TcxValueType* Type;
        bool TextNeeded, BinaryTextNeeded;
    } cases[] = {{"id", ValueType<TcxLargeIntValueType>(), false, false},
                 {"share", ValueType<TcxFloatValueType>(), false, false},
                 {"stake", ValueType<TcxCurrencyValueType>(), true, true},
                 {"paid", ValueType<TcxBooleanValueType>(), false, true},
                 {"note", ValueType<TcxVariantValueType>(), false, true},
                 {"day", ValueType<TcxDateTimeValueType>(), false, false},
                 {"name", ValueType<TcxStringValueType>(), false, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Name);
        EXPECT_EQ(ValueTypeClassOfField(&Field(each.Name)), each.Type);
        EXPECT_EQ(FieldNeedsDisplayText(&Field(each.Name), false), each.TextNeeded);
        EXPECT_EQ(FieldNeedsDisplayText(&Field(each.Name), true), each.BinaryTextNeeded);
    }
    EXPECT_FALSE(FieldCanBeModified(&Field("note"), false));
    EXPECT_TRUE(FieldCanBeModified(&Field("note"), true));
}

TEST_F(FieldsTest, EditorsAskTheirField) {
    const auto provider = NewOwned<TcxCustomDBEditDefaultValuesProvider>(nullptr);
    auto& share = Field<TFloatField>("share");
    share.MaxValue = 1.23456789;
    share.Precision = 4;
    share.DisplayFormat = "0.0";
    provider->BindField(&share);
    EXPECT_EQ(provider->DataMaxValue(), 1.235);
    EXPECT_EQ(provider->DefaultAlignment(), taRightJustify);
    EXPECT_TRUE(provider->DataIsFloat());
    EXPECT_TRUE(provider->DataHasDisplayFormat(false));
    EXPECT_FALSE(provider->DataIsValidChar('x'));
    EXPECT_TRUE(provider->DataCanBeModified());

    int told = 0;
    provider->OnChanged = [&](QObject*) { ++told; };
    provider->BindField(&Field("stake"));
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(provider->DataHasDisplayFormat(true));
    EXPECT_FALSE(provider->DataHasDisplayFormat(false));
    provider->BindField(&Field("name"));
    EXPECT_EQ(provider->DataTextSize(), 12);

    provider->BindField(&share);
    Table->SetActive(false);
    EXPECT_EQ(provider->DefaultAlignment(), taLeftJustify);
    EXPECT_EQ(provider->DataDisplayFormat(), "");
    EXPECT_EQ(provider->DataMaxValue(), 0);
    EXPECT_TRUE(provider->DataIsReadOnly());
    EXPECT_FALSE(provider->DataIsRequired());
    Table.reset(); // and its fields with it
    EXPECT_EQ(provider->DataPrecision(), 15);
    EXPECT_EQ(told, 4);
}

class TTableAdapter : public TcxDBAdapterItem {
    Q_OBJECT
public:
    Q_INVOKABLE TTableAdapter() = default;
};

class TAnyAdapter : public TcxDBAdapterItem {
    Q_OBJECT
public:
    Q_INVOKABLE TAnyAdapter() = default;
};

TEST_F(FieldsTest, DataSetsHaveTheAdapterOfTheirNearestClass) {
    TcxDBAdapterList list;
    const auto query = NewOwned<TDbQuery>(nullptr);
    const auto adapterClass = ClassOf<TcxDBAdapterItem>::Of<TTableAdapter>();
    list.Register(ClassOf<TDataSet>::Of<TDbTable>(), adapterClass);
    EXPECT_EQ(list.Find(*query), nullptr);
    list.Register(ClassOf<TDataSet>::Of<TDataSet>(), ClassOf<TcxDBAdapterItem>::Of<TAnyAdapter>());
    EXPECT_TRUE(qobject_cast<TTableAdapter*>(list.Find(*Table)));
    EXPECT_TRUE(qobject_cast<TAnyAdapter*>(list.Find(*query)));
    list.Unregister(ClassOf<TDataSet>::Of<TDbTable>(), adapterClass);
    EXPECT_TRUE(qobject_cast<TAnyAdapter*>(list.Find(*Table)));
}

} // namespace
#include "FieldsTest.moc"
