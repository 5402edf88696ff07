#pragma once

#include "Records.h"
#include "cxData.h"

// Our data controller with these records.
class TTable : public TcxDataController {
public:
    using TcxDataController::Create;
    void Create(TComponent* owner) override {
        TcxDataController::Create(owner);
        const TcxValueType* types[ColumnCount] = {
            ValueType<TcxIntegerValueType>(), ValueType<TcxStringValueType>(),
            ValueType<TcxCurrencyValueType>(), ValueType<TcxDateTimeValueType>(),
            ValueType<TcxBooleanValueType>()};
        for (int i = 0; i < ColumnCount; ++i) {
            AddItem(&Columns_[i]);
            SetItemValueType(i, types[i]);
        }
    }

    void Load(int count) {
        TcxDataUpdate update(*this);
        ChangeStoredRecordCount(count);
        int i = 0;
        for (const TRecord& record : MakeRecords(count))
            Write(i++, record);
        update.Close();
    }

    void Write(int index, const TRecord& record) {
        ChangeValueAt(index, Number, record.Number);
        ChangeValueAt(index, Text, record.Text);
        ChangeValueAt(index, Money, TVariant::Currency(record.Money));
        ChangeValueAt(index, Day, TVariant::Date(record.Day));
        ChangeValueAt(index, Flag, record.Flag);
    }

    QObject* ItemObject(int index) const override { return const_cast<QObject*>(&Columns_[index]); }

private:
    QObject Columns_[ColumnCount];
};

inline Owned<TTable> MakeTable(int count) {
    Owned<TTable> table = NewOwned<TTable>(nullptr);
    table->Selection().SetMultiSelect(true);
    table->Load(count);
    return table;
}
