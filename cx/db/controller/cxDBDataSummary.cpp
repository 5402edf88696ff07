#include "cxDBDataSummary.h"

#include "cxDBData.h"
#include "cxSavingEdits.h"

TcxDBDataController& TcxDBDataSummaryItem::DBDataController() const {
    return static_cast<TcxDBDataController&>(OwnerController());
}

void TcxDBDataSummaryItem::Assign(const TPersistent* source) {
    Collection()->BeginUpdate();
    TcxDataSummaryItem::Assign(source);
    if (const auto* item = qobject_cast<const TcxDBDataSummaryItem*>(source))
        SetFieldName(item->FieldName_);
    Collection()->EndUpdate();
}

void TcxDBDataSummaryItem::Destroy() {
    if (OwnField_)
        OwnField_->List().FreeField(std::exchange(OwnField_, nullptr));
    TcxDataSummaryItem::Destroy();
}

void TcxDBDataSummaryItem::SetFieldName(const QString& name) {
    if (name == FieldName_ || !SaveEdited(DBDataController()))
        return;
    FieldName_ = name;
    DBDataController().BuildKeyField(OwnField_, name);
}

TcxCustomDataField* TcxDBDataSummaryItem::SummaryField() const {
    return OwnField_ ? OwnField_ : TcxDataSummaryItem::SummaryField();
}
