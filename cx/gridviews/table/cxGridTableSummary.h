#pragma once

#include "cxDataSummaryItems.h"
#include "cxGridColumn.h"

// What a stored layout keeps of a sum.
QStringList ListSumProperties();
TVariant ReadSumProperty(const TcxDataSummaryItem& sum, const QString& name);
void WriteSumProperty(TcxDataSummaryItem& sum, const QString& name, const TVariant& value);

// A sum of a column, shown in a footer or in the row of a group.
class TcxGridTableSummaryItem : public TcxDataSummaryItem, public IcxStoredObject {
    Q_OBJECT
    Q_PROPERTY(TcxGridColumn* Column READ Column WRITE SetColumn)

public:
    Q_INVOKABLE TcxGridTableSummaryItem() = default;

    TcxGridColumn* Column() const { return static_cast<TcxGridColumn*>(LinkedItem()); } // null: none
    void SetColumn(TcxGridColumn* column) { AttachToItem(column); }

    QStringList ListStoredProperties() const override { return ListSumProperties(); }
    TVariant ReadStoredProperty(const QString& name) const override { return ReadSumProperty(*this, name); }
    void WriteStoredProperty(const QString& name, const TVariant& value) override {
        WriteSumProperty(*this, name, value);
    }
};

// A column whose groups have sums of their own.
class TcxGridTableSummaryGroupItemLink : public TcxDataSummaryGroupItemLink, public IcxStoredObject {
    Q_OBJECT
    Q_PROPERTY(TcxGridColumn* Column READ Column WRITE SetColumn)

public:
    Q_INVOKABLE TcxGridTableSummaryGroupItemLink() = default;

    TcxGridColumn* Column() const { return static_cast<TcxGridColumn*>(LinkedItem()); } // null: none
    void SetColumn(TcxGridColumn* column) { AttachToItem(column); }

    QStringList ListStoredProperties() const override { return {"Column"}; }
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;
};
