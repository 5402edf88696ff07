#include "cxGridDBTableView.h"

#include "Guards.h"

// Its settings in a stored layout

QStringList TcxGridDBColumn::ListStoredProperties() const {
    return TcxGridColumn::ListStoredProperties() << "FieldName";
}

TVariant TcxGridDBColumn::ReadStoredProperty(const QString& name) const {
    return name == "FieldName" ? TVariant(DataBinding()->FieldName())
                               : TcxGridColumn::ReadStoredProperty(name);
}

void TcxGridDBColumn::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "FieldName")
        DataBinding()->SetFieldName(VarToStr(value));
    else
        TcxGridColumn::WriteStoredProperty(name, value);
}

void TcxGridDBTableSummaryItem::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "FieldName")
        SetFieldName(VarToStr(value));
    else
        WriteSumProperty(*this, name, value);
}

// How many records the data hold depends on how many the view can show.
void TcxGridDBTableView::LayoutReplaced() {
    WhileAlive(
        this, [&] { TcxGridTableView::LayoutReplaced(); }, [&] { DataController()->RecheckBufferSize(); });
}

void InitDBGridViews() {
    RegisterClasses<TcxGridDBTableView, TcxGridDBColumn>();
}
