#pragma once

#include "cxGridDBData.h"
#include "cxGridTableSummary.h"
#include "cxGridTableView.h"

// A column that shows a field.
class TcxGridDBColumn : public TcxGridColumn {
    Q_OBJECT
    Q_PROPERTY(TcxGridItemDBDataBinding* DataBinding READ DataBinding WRITE SetDataBinding)

public:
    Q_INVOKABLE TcxGridDBColumn() = default;

    TcxGridItemDBDataBinding* DataBinding() const {
        return static_cast<TcxGridItemDBDataBinding*>(TcxGridColumn::DataBinding());
    }
    void SetDataBinding(const TcxGridItemDBDataBinding* binding) { DataBinding()->Assign(binding); }

    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;
};

class TcxGridDBTableSummaryItem : public TcxDBDataSummaryItem, public IcxStoredObject {
    Q_OBJECT
    Q_PROPERTY(TcxGridDBColumn* Column READ Column WRITE SetColumn)

public:
    Q_INVOKABLE TcxGridDBTableSummaryItem() = default;

    TcxGridDBColumn* Column() const { return static_cast<TcxGridDBColumn*>(LinkedItem()); } // null: none
    void SetColumn(TcxGridDBColumn* column) { AttachToItem(column); }

    QStringList ListStoredProperties() const override { return ListSumProperties() << "FieldName"; }
    TVariant ReadStoredProperty(const QString& name) const override {
        return name == "FieldName" ? TVariant(FieldName()) : ReadSumProperty(*this, name);
    }
    void WriteStoredProperty(const QString& name, const TVariant& value) override;
};

// A table over a dataset.
class TcxGridDBTableView : public TcxGridTableView {
    Q_OBJECT
    Q_PROPERTY(TcxGridDBDataController* DataController READ DataController WRITE SetDataController)

public:
    Q_INVOKABLE TcxGridDBTableView() = default;

    TcxGridDBDataController* DataController() const override {
        return static_cast<TcxGridDBDataController*>(TcxGridTableView::DataController());
    }
    TcxGridDBColumn* CreateColumn() { return static_cast<TcxGridDBColumn*>(CreateItem()); }
    ClassOf<TcxCustomGridTableItem> ItemClass() const override {
        return ClassOf<TcxCustomGridTableItem>::Of<TcxGridDBColumn>();
    }
    ClassOf<TcxDataSummaryItem> SummaryItemClassRef() const override {
        return ClassOf<TcxDataSummaryItem>::Of<TcxGridDBTableSummaryItem>();
    }

protected:
    Owned<TcxCustomDataController> MakeDataController() override {
        return NewOwned<TcxGridDBDataController>(this);
    }
    void LayoutReplaced() override;
};

void InitDBGridViews(); // for forms
