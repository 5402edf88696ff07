#pragma once

#include "cxDataSummaryItems.h"
#include "cxGridColumn.h"

// The column of a sum, as a stored layout keeps it.
TVariant ReadSummaryColumn(const QString& property, const TcxGridColumn* column);
TcxGridColumn* FindSummaryColumn(const TcxCustomDataSummaryItem& item, const TVariant& name); // null: none

// A sum of a column, shown in a footer or in the row of a group.
class TcxGridTableSummaryItem : public TcxDataSummaryItem, public IcxStoredObject {
    Q_OBJECT
    Q_PROPERTY(TcxGridColumn* Column READ Column WRITE SetColumn)

public:
    Q_INVOKABLE TcxGridTableSummaryItem() = default;

    TcxGridColumn* Column() const { return static_cast<TcxGridColumn*>(LinkedItem()); } // null: none
    void SetColumn(TcxGridColumn* column) { AttachToItem(column); }

    QStringList ListStoredProperties() const override { return {"Column"}; }
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;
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
