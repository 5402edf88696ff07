#include "cxSpinEditProperties.h"

#include "cxSpinEdit.h"
#include "cxSpinEditViews.h"
#include "cxVariants.h"
#include "cxWrittenNumbers.h"

// Buttons

TPersistent* TcxSpinEditButtons::GetOwner() const {
    return Properties_;
}

void TcxSpinEditButtons::SetPosition(TcxSpinEditButtonsPosition position) {
    if (std::exchange(Position_, position) != position)
        Properties_->NotifyChanged();
}

void TcxSpinEditButtons::SetShowFastButtons(bool show) {
    if (std::exchange(ShowFastButtons_, show) != show)
        Properties_->NotifyChanged();
}

void TcxSpinEditButtons::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxSpinEditButtons*>(source);
    if (!other)
        return TPersistent::Assign(source);
    Position_ = other->Position_;
    ShowFastButtons_ = other->ShowFastButtons_;
    Properties_->NotifyChanged();
}

// Settings

void TcxCustomSpinEditProperties::Create(TPersistent* owner) {
    TcxCustomMaskEditProperties::Create(owner);
    SpinButtons_ = NewOwned<TcxSpinEditButtons>(this);
    for (int i = 0; i < 2; ++i)
        Buttons()->Add();
}

void TcxCustomSpinEditProperties::Destroy() {
    SpinButtons_.reset();
    TcxCustomMaskEditProperties::Destroy();
}

void TcxCustomSpinEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    const auto* other = qobject_cast<const TcxCustomSpinEditProperties*>(&source);
    if (other)
        ValueType_ = other->ValueType_;
    TcxCustomMaskEditProperties::AssignSettings(source);
    if (!other)
        return;
    CanEdit_ = other->CanEdit_;
    Increment = other->Increment;
    LargeIncrement = other->LargeIncrement;
    SetSpinButtons(other->SpinButtons());
    UseCtrlIncrement = other->UseCtrlIncrement;
}

// SpinButtons says what the buttons are.
bool TcxCustomSpinEditProperties::StoresProperty(const QByteArray& name) const {
    return name != "Buttons" && TcxCustomMaskEditProperties::StoresProperty(name);
}

std::optional<bool> TcxCustomSpinEditProperties::IsPropertySet(const QByteArray& name) const {
    return name == "ValueType" ? ValueType_.has_value() : TcxCustomMaskEditProperties::IsPropertySet(name);
}

void TcxCustomSpinEditProperties::ResetSettings() {
    TcxCustomMaskEditProperties::ResetSettings();
    ValueType_.reset();
}

void TcxCustomSpinEditProperties::NotifyChanged() {
    if (SpinButtons_) {
        const int count = Buttons()->Count();
        BeginChangeBatch();
        if (count == 2 && SpinButtons_->ShowFastButtons()) {
            Buttons()->Add();
            Buttons()->Add();
        } else if (count == 4 && !SpinButtons_->ShowFastButtons()) {
            Free(Buttons()->ButtonByIndex(sdFastUp));
            Free(Buttons()->ButtonByIndex(sdFastDown));
        }
        EndChangeBatch(/*notify*/ false);
    }
    TcxCustomMaskEditProperties::NotifyChanged();
}

TcxSpinEditValueType TcxCustomSpinEditProperties::ValueType() const {
    if (ValueType_)
        return *ValueType_;
    const auto* data = DefaultValuesProvider();
    return !data || data->DataIsFloat() ? vtFloat : vtInt;
}

ClassOf<TcxCustomEdit> TcxCustomSpinEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxSpinEdit>();
}

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomSpinEditProperties::NewViewInfo() const {
    return std::make_unique<TcxSpinEditViewInfo>();
}

// Numbers

bool TcxCustomSpinEditProperties::ConvertNumber(const TVariant& value, TVariant& number) const {
    static constexpr double MaxFloat = 1.7e308;
    try {
        number = value.ConvertTo(ValueType() == vtInt ? TVarKind::Int64 : TVarKind::Double);
    } catch (const EVariantError&) {
        return false;
    }
    return std::abs(number.ToDouble()) < MaxFloat;
}

bool TcxCustomSpinEditProperties::ToNumber(const TVariant& value, TVariant& number) const {
    if (IsNullOrEmptyTextVariant(value))
        return ConvertNumber(0, number);
    if (VarIsStr(value)) {
        const auto written = ReadWrittenNumber(value.ToText());
        return written && ConvertNumber(written->Value, number);
    }
    return (IsNumericVariant(value) || IsDateVariant(value)) && ConvertNumber(value, number);
}

// Whole numbers keep all digits on the way.
bool TcxCustomSpinEditProperties::TextToNumber(const QString& text, TVariant& number,
                                               QString& errorText) const {
    TDecimal decimal;
    if (!ReadNumber(text, NumberDecimals().value_or(INT_MAX), decimal, errorText))
        return false;
    if (!ConvertNumber(decimal, number)) {
        errorText = ValidationErrorText(veOutOfBounds);
        return false;
    }
    return true;
}

TVariant TcxCustomSpinEditProperties::Zero() const {
    TVariant zero;
    ToNumber(ClampToRange(0), zero);
    return zero;
}

TVariant TcxCustomSpinEditProperties::BlankEditValue() const {
    return MakeDisplayValue(Zero(), /*isEditing*/ true);
}

TVariant TcxCustomSpinEditProperties::MakeDisplayValue(const TVariant& editValue, bool isEditing) const {
    TVariant number;
    const bool isNumber = !IsNullOrEmptyTextVariant(editValue) && ToNumber(editValue, number);
    return TcxCustomMaskEditProperties::MakeDisplayValue(isNumber ? number : editValue, isEditing);
}

bool TcxCustomSpinEditProperties::IsEditValueValid(const TVariant& editValue, bool) const {
    TVariant number;
    return ToNumber(editValue, number);
}

// A text within the range stays as it was typed.
bool TcxCustomSpinEditProperties::NormalizeEditValue(TVariant& value, bool isEditing) const {
    if (!TcxCustomMaskEditProperties::NormalizeEditValue(value, isEditing))
        return false;
    TVariant number;
    if (!ChecksValueRange() || IsNullOrEmptyTextVariant(value))
        return true;
    if (!ToNumber(value, number))
        return false;
    if (MinValue() != MaxValue() && (number < TVariant(MinValue()) || number > TVariant(MaxValue())))
        value = VarToStr(number);
    return true;
}

void TcxCustomSpinEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                                    TcxCustomEdit& edit) const {
    const auto* data = DefaultValuesProvider();
    if (VarToStr(displayValue).isEmpty() && data && data->IsDataBound() && !data->DataIsRequired())
        return TcxCustomEditProperties::CheckDisplayValue(displayValue, errorText, error, edit);
    const auto& spin = static_cast<const TcxCustomSpinEdit&>(edit);
    TVariant value;
    error = !spin.ShownNumber(value, errorText);
    if (!error) {
        displayValue = VarToStr(value);
        error = HasRange() && (value < TVariant(MinValue()) || value > TVariant(MaxValue()));
        if (error)
            errorText = ValidationErrorText(veOutOfBounds);
    }
    TcxCustomEditProperties::CheckDisplayValue(displayValue, errorText, error, edit);
}
