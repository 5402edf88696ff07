#include "Fields.h"

#include "DataSets.h"
#include "Database.h"
#include "Decimal.h"
#include "Guards.h"
#include "LookupLink.h"
#include "MessageQueue.h"
#include "Numbers.h"
#include "Regional.h"
#include "StoredValues.h"

TVariant FieldValuesOf(const std::vector<TField*>& fields) {
    if (fields.empty())
        return TVariant::Null();
    std::vector<TVariant> values;
    for (const TField* field : fields)
        values.push_back(field->Value());
    return values.size() == 1 ? values[0] : TVariant::Array(std::move(values));
}

void AssignFieldValues(const std::vector<TField*>& fields, const TVariant& values) {
    for (int i = 0; i < int(fields.size()); ++i)
        fields[i]->SetValue(VarIsArray(values) ? values[values.LowBound() + i] : values);
}

// Lists have no text, nor have dates out of the calendar.
static QString TextOfRefused(const TVariant& value) {
    try {
        return VarToStr(value);
    } catch (const Exception&) {
        return {};
    }
}

TField::TField() = default;
TField::~TField() = default;

void TField::SetDataSet(TDataSet* dataSet) {
    if (dataSet == DataSet_)
        return;
    for (const TDataSet* each : {DataSet_, dataSet})
        if (each && each->Active())
            throw EDatabaseError("The fields of an open dataset cannot be changed");
    if (DataSet_)
        DataSet_->RemoveField(this);
    DataSet_ = dataSet;
    if (DataSet_)
        DataSet_->AddField(this);
}

void TField::SetLookup(const TLookup& lookup) {
    auto link = lookup.DataSet ? std::make_unique<TLookupLink>(*this, lookup.DataSet) : nullptr;
    Lookup_ = lookup;
    Link_ = std::move(link);
    FreeNotification(Lookup_.DataSet);
    SettingChanged(/*inTexts*/ true);
}

void TField::Notification(TComponent* component, TOperation operation) {
    TComponent::Notification(component, operation);
    if (component == Lookup_.DataSet)
        Lookup_.DataSet = nullptr;
}

void TField::Destroy() {
    if (DataSet_)
        DataSet_->RemoveField(this);
    DataSet_ = nullptr;
    Link_.reset();
    TComponent::Destroy();
}

// The setting stays even when a control that is told of it raises. What OnGetText sets is only for the text
// that it makes, so no control is told.
void TField::SettingChanged(bool inTexts) {
    if (DataSet_ && !DataSet_->MakingText_)
        DespiteErrors([&] { DataSet_->TellLooks(inTexts ? TRowChanges::OfAll() : TRowChanges()); });
}

// The field whose type and size count: for a lookup field its ResultField, found by name each time, as the
// other dataset may create its fields anew.
const TField& TField::Shown() const {
    const TField* result = IsLookup() ? Lookup_.DataSet->FindField(Lookup_.ResultField) : nullptr;
    return result ? *result : *this;
}

bool TField::IsBlob() const {
    const TFieldType type = DataType();
    return type == ftMemo || type == ftBlob || type == ftGraphic;
}

bool TField::CanModify() const {
    return DataSet_ && DataSet_->CanModify() && !ReadOnly && HasColumn();
}

TVariant TField::Value() const {
    return IfOfType(Stored(), DataType());
}

bool TField::HasTextsWithoutValue() const {
    const TField& shown = Shown();
    return shown.DataSet_ && shown.DataSet_->HasOtherTypes(shown.Column_);
}

TVariant TField::Stored() const {
    if (!DataSet_ || !DataSet_->Active())
        return TVariant::Null();
    return Link_ ? Link_->Value() : DataSet_->ColumnValue(Column_);
}

void TField::SetValue(const TVariant& value) {
    if (!DataSet_ || !DataSet_->IsEditing())
        throw EDatabaseError("The dataset is not in edit or insert mode");
    if (!CanModify())
        throw EDatabaseError(QString("Field '%1' cannot be modified").arg(DisplayName()));
    TVariant converted;
    try {
        converted = ValueInPlaceOf(Value(), value, DataType_);
    } catch (const Exception&) {
        throw EDatabaseError(
            QString("'%1' is not a valid value for field '%2'").arg(TextOfRefused(value), DisplayName()));
    }
    if (!VarIsNull(converted))
        CheckRange(converted);
    DataSet_->WriteColumn(this, Column_, converted);
}

QString TField::ShownText(bool forDisplay) const {
    QString text;
    if (OnGetText->Assigned() && DataSet_) {
        const TcxHeldValue<bool> making(DataSet_, DataSet_->MakingText_, true);
        const TGetTextEvent handler = OnGetText;
        handler(const_cast<TField*>(this), text, forDisplay);
        return text;
    }
    const TVariant stored = Stored();
    const bool isOfType = !VarIsNull(IfOfType(stored, DataType()));
    return isOfType ? TextOf(stored, forDisplay) : VarToStr(stored);
}

void TField::SetText(const QString& text) {
    if (OnSetText)
        return OnSetText(this, text);
    const bool holdsText = IsTextType(DataType_) || DataType_ == ftUnknown;
    if (text.isEmpty() && (HoldsNull_ || !holdsText))
        SetValue(TVariant::Null());
    else
        SetValue(DataType_ == ftUnknown ? FromTyped(text, Value()) : TVariant(text));
}

QString TField::TextOf(const TVariant& value, bool) const {
    return VarToStr(value);
}

void TNumericField::Create(TComponent* owner) {
    TField::Create(owner);
    Alignment = taRightJustify;
}

bool TNumericField::IsValidChar(QChar character) const {
    return character.isDigit() || character == '+' || character == '-' || character.toUpper() == 'E' ||
           character == Regional().DecimalSeparator;
}

bool TIntegerField::IsValidChar(QChar character) const {
    return character.isDigit() || character == '+' || character == '-';
}

QString TNumericField::TextOf(const TVariant& value, bool forDisplay) const {
    const QString& format = forDisplay ? DisplayFormat : EditFormat;
    return format.isEmpty() ? TField::TextOf(value, forDisplay) : FormatFloat(format, value);
}

void TNumericField::CheckWithin(const TVariant& value, double least, double most) const {
    const double number = value.ToDouble();
    if ((least != 0 || most != 0) && (number < least || number > most))
        throw EDatabaseError(QString("%1 is not between %2 and %3, as field '%4' needs it")
                                 .arg(VarToStr(value), FloatToStr(least), FloatToStr(most), DisplayName()));
}

QString TFloatField::TextOf(const TVariant& value, bool forDisplay) const {
    if (!(forDisplay ? DisplayFormat : EditFormat)->isEmpty())
        return TNumericField::TextOf(value, forDisplay);
    const double number = value.ToDouble();
    if (!Currency || !forDisplay)
        return FloatToStrF(number, TFloatFormat::General, Precision, 0);
    const int decimals = TDecimal::FromDouble(number).Rounded(-MoneyDecimals).Decimals();
    return FloatToStrF(number, TFloatFormat::Currency, Precision,
                       std::max(decimals, Regional().CurrencyDecimals));
}

QString TDateTimeField::TextOf(const TVariant& value, bool forDisplay) const {
    const TDateTime date = value.ToDate();
    if (forDisplay && !DisplayFormat->isEmpty())
        return FormatDateTime(DisplayFormat, date);
    return DataType() == ftDate   ? DateToStr(date)
           : DataType() == ftTime ? TimeToStr(date)
                                  : DateTimeToStr(date);
}
