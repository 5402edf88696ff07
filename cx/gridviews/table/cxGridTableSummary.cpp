#include "cxGridTableSummary.h"

#include "cxGridTableView.h"

namespace {

TVariant NameOfColumn(const TcxCustomDataSummaryItem& item) {
    const auto* column = static_cast<const TcxGridColumn*>(item.LinkedItem());
    return column ? column->StoredObjectName() : QString();
}

// Layouts from elsewhere may know the column by its component's name.
TcxGridColumn* ColumnNamed(const TcxCustomDataSummaryItem& item, const TVariant& name) {
    const auto* view = qobject_cast<TcxGridTableView*>(item.OwnerController().Owner());
    const QString text = VarToStr(name);
    if (TcxCustomGridTableItem* column = view->ItemByStoredName(text))
        return static_cast<TcxGridColumn*>(column);
    for (TcxCustomGridTableItem* column : view->Items())
        if (!text.isEmpty() && column->Name() == text)
            return static_cast<TcxGridColumn*>(column);
    return nullptr;
}

} // namespace

QStringList ListSumProperties() {
    return {"Column", "Format", "Kind", "Position"};
}

TVariant ReadSumProperty(const TcxDataSummaryItem& sum, const QString& name) {
    if (name == "Column")
        return NameOfColumn(sum);
    if (name == "Format")
        return sum.Format();
    if (name == "Kind")
        return int(sum.Kind());
    if (name == "Position")
        return int(sum.OwnPosition());
    return TVariant::Null();
}

void WriteSumProperty(TcxDataSummaryItem& sum, const QString& name, const TVariant& value) {
    if (name == "Column")
        sum.AttachToItem(ColumnNamed(sum, value));
    else if (name == "Format")
        sum.SetFormat(VarToStr(value));
    else if (name == "Kind")
        sum.SetKind(TcxSummaryKind(std::clamp<int>(value.ToInteger(), skNone, skAverage)));
    else if (name == "Position")
        sum.SetPosition(value.ToInteger() == spFooter ? spFooter : spGroup);
}

TVariant TcxGridTableSummaryGroupItemLink::ReadStoredProperty(const QString& name) const {
    return name == "Column" ? NameOfColumn(*this) : TVariant::Null();
}

void TcxGridTableSummaryGroupItemLink::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "Column")
        SetColumn(ColumnNamed(*this, value));
}
