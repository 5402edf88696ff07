#include "cxDBEdit.h"

#include "DataSets.h"
#include "Numbers.h"
#include "cxDB.h"

void TcxCustomDBEditDefaultValuesProvider::Create(TPersistent* owner) {
    TcxCustomEditDefaultValuesProvider::Create(owner);
    Notificator_ = NewOwned<TcxFreeNotificator>(nullptr);
    Notificator_->OnFreeNotification = [this](TComponent* component) {
        if (component == Field_)
            BindField(nullptr);
    };
}

void TcxCustomDBEditDefaultValuesProvider::Destroy() {
    Notificator_.reset();
    TcxCustomEditDefaultValuesProvider::Destroy();
}

void TcxCustomDBEditDefaultValuesProvider::BindField(TField* field) {
    if (field == Field_)
        return;
    if (Field_)
        Notificator_->RemoveFreeNotification(Field_);
    Field_ = field;
    RequestFreeNotice(Notificator_.get(), Field_);
    DoChanged();
}

bool TcxCustomDBEditDefaultValuesProvider::IsFieldActive() const {
    return Field_ && Field_->DataSet() && Field_->DataSet()->Active();
}

template <class T>
const T* TcxCustomDBEditDefaultValuesProvider::ActiveField() const {
    return IsFieldActive() ? qobject_cast<const T*>(Field_) : nullptr;
}

TAlignment TcxCustomDBEditDefaultValuesProvider::DefaultAlignment() const {
    return IsFieldActive() ? Field_->Alignment : taLeftJustify;
}

TcxBlobKind TcxCustomDBEditDefaultValuesProvider::DefaultBlobKind() const {
    const TFieldType type = IsFieldActive() ? Field_->DataType() : ftUnknown;
    return type == ftMemo ? bkMemo : type == ftGraphic ? bkGraphic : bkNone;
}

// The user changes a looked-up value by its key.
bool TcxCustomDBEditDefaultValuesProvider::DataCanBeModified() const {
    return !DataIsReadOnly() &&
           (Field_->CanModify() || (Field_->IsLookup() && LookupKeyFieldsModifiable(Field_)));
}

QString TcxCustomDBEditDefaultValuesProvider::DataDisplayFormat() const {
    const auto* number = ActiveField<TNumericField>();
    return number ? number->DisplayFormat : QString();
}

QString TcxCustomDBEditDefaultValuesProvider::DataEditFormat() const {
    const auto* number = ActiveField<TNumericField>();
    return number ? number->EditFormat : QString();
}

QString TcxCustomDBEditDefaultValuesProvider::DataEditMask() const {
    return IsFieldActive() ? Field_->EditMask : QString();
}

bool TcxCustomDBEditDefaultValuesProvider::DataIsFloat() const {
    const TFieldType type = IsFieldActive() ? Field_->DataType() : ftUnknown;
    return type == ftFloat || type == ftCurrency || type == ftBCD;
}

bool TcxCustomDBEditDefaultValuesProvider::DataIsNumber() const {
    return ActiveField<TNumericField>() && !Field_->OnGetText->Assigned() && !Field_->OnSetText;
}

int TcxCustomDBEditDefaultValuesProvider::DataTextSize() const {
    return IsFieldActive() && Field_->DataType() == ftString ? Field_->Size() : 0;
}

// With as many digits as the field has, so that its own limit passes when it is typed.
template <class TLimitOf>
double TcxCustomDBEditDefaultValuesProvider::Limit(TLimitOf limitOf) const {
    if (const auto* whole = ActiveField<TIntegerField>())
        return double(limitOf(*whole));
    const auto* number = ActiveField<TFloatField>();
    if (!number || qobject_cast<const TBCDField*>(number))
        return number ? limitOf(*number) : 0;
    return StrToFloat(
        FloatToStrF(limitOf(*number), TFloatFormat::General, number->Precision, number->Precision));
}

double TcxCustomDBEditDefaultValuesProvider::DataMaxValue() const {
    return Limit([](const auto& field) { return field.MaxValue; });
}

double TcxCustomDBEditDefaultValuesProvider::DataMinValue() const {
    return Limit([](const auto& field) { return field.MinValue; });
}

int TcxCustomDBEditDefaultValuesProvider::DataPrecision() const {
    const auto* number = qobject_cast<const TFloatField*>(Field_);
    return number ? number->Precision : TcxCustomEditDefaultValuesProvider::DataPrecision();
}

bool TcxCustomDBEditDefaultValuesProvider::DataIsReadOnly() const {
    return !IsFieldActive() || Field_->ReadOnly;
}

bool TcxCustomDBEditDefaultValuesProvider::DataIsRequired() const {
    return IsFieldActive() && Field_->Required;
}

bool TcxCustomDBEditDefaultValuesProvider::DataIsBlob() const {
    return IsFieldActive() && Field_->IsBlob();
}

bool TcxCustomDBEditDefaultValuesProvider::DataHasDisplayFormat(bool forEditing) const {
    if (DataTakesAnyChar() || !DataDisplayFormat().isEmpty())
        return true;
    const auto* money = ActiveField<TFloatField>();
    const auto* date = ActiveField<TDateTimeField>();
    return (money && money->Currency && forEditing) || (date && !date->DisplayFormat->isEmpty());
}

bool TcxCustomDBEditDefaultValuesProvider::DataTakesAnyChar() const {
    return IsFieldActive() && Field_->OnGetText->Assigned();
}

bool TcxCustomDBEditDefaultValuesProvider::DataIsValidChar(QChar character) const {
    return DataTakesAnyChar() || (IsFieldActive() && Field_->IsValidChar(character));
}
