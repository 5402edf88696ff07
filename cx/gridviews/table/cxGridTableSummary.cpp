#include "cxGridTableSummary.h"

#include "cxGridTableView.h"

TVariant ReadSummaryColumn(const QString& property, const TcxGridColumn* column) {
    if (property != "Column")
        return TVariant::Null();
    return column ? column->StoredObjectName() : QString();
}

// Layouts from elsewhere may know the column by its component's name.
TcxGridColumn* FindSummaryColumn(const TcxCustomDataSummaryItem& item, const TVariant& name) {
    const auto* view = qobject_cast<TcxGridTableView*>(item.OwnerController().Owner());
    const QString text = VarToStr(name);
    if (TcxCustomGridTableItem* column = view->ItemByStoredName(text))
        return static_cast<TcxGridColumn*>(column);
    for (TcxCustomGridTableItem* column : view->Items())
        if (!text.isEmpty() && column->Name() == text)
            return static_cast<TcxGridColumn*>(column);
    return nullptr;
}

TVariant TcxGridTableSummaryItem::ReadStoredProperty(const QString& name) const {
    return ReadSummaryColumn(name, Column());
}

void TcxGridTableSummaryItem::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "Column")
        SetColumn(FindSummaryColumn(*this, value));
}

TVariant TcxGridTableSummaryGroupItemLink::ReadStoredProperty(const QString& name) const {
    return ReadSummaryColumn(name, Column());
}

void TcxGridTableSummaryGroupItemLink::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "Column")
        SetColumn(FindSummaryColumn(*this, value));
}
