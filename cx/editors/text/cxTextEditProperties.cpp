#include "cxTextEditProperties.h"

#include "FormText.h"
#include "Guards.h"
#include "Numbers.h"
#include "Regional.h"
#include "Text.h"
#include "cxTextEdit.h"
#include "cxTextEditViews.h"
#include "cxVariants.h"
#include "cxWrittenNumbers.h"

void TcxCustomTextEditProperties::Create(TPersistent* owner) {
    TcxCustomEditProperties::Create(owner);
    LookupItems_ = NewOwned<TStringList>();
    LookupItems_->OnChange = [this](QObject*) { NotifyChanged(); };
    FormatControllerInstance().AddListener(this);
}

void TcxCustomTextEditProperties::Destroy() {
    FormatControllerInstance().RemoveListener(this);
    LookupItems_.reset();
    TcxCustomEditProperties::Destroy();
}

void TcxCustomTextEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomTextEditProperties*>(&source);
    if (!other)
        return;
    CharCase_ = other->CharCase_;
    DisplayFormat_ = other->DisplayFormat_;
    EchoMode_ = other->EchoMode_;
    HideCursor_ = other->HideCursor_;
    HideSelection_ = other->HideSelection_;
    IncrementalSearch_ = other->IncrementalSearch_;
    ImmediateUpdateText = other->ImmediateUpdateText;
    MaxLength_ = other->MaxLength_;
    MaxValue_ = other->MaxValue_;
    MinValue_ = other->MinValue_;
    OEMConvert = other->OEMConvert;
    ValidChars = other->ValidChars;
    LookupItems_->SetSorted(false);
    LookupItems_->Assign(other->LookupItems());
    LookupItems_->SetSorted(other->LookupItemsSorted());
    OnNewLookupDisplayText = other->OnNewLookupDisplayText;
}

void TcxCustomTextEditProperties::SetIncrementalSearch(bool search) {
    if (TextEditingMode() == temItem)
        return Store(IncrementalSearch_, search);
    IncrementalSearch_ = search;
}

void TcxCustomTextEditProperties::ResetSettings() {
    TcxCustomEditProperties::ResetSettings();
    DisplayFormat_.reset();
    MaxLength_.reset();
    MaxValue_.reset();
    MinValue_.reset();
}

// A form's text

std::optional<bool> TcxCustomTextEditProperties::IsPropertySet(const QByteArray& name) const {
    if (name == "DisplayFormat")
        return DisplayFormat_.has_value();
    if (name == "MaxLength")
        return MaxLength_.has_value();
    if (name == "MaxValue")
        return MaxValue_.has_value();
    if (name == "MinValue")
        return MinValue_.has_value();
    return TcxCustomEditProperties::IsPropertySet(name);
}

// Tells a form that an empty format was set, which would else look like none.
void TcxCustomTextEditProperties::DefineProperties(TFormFiler& filer) {
    TcxCustomEditProperties::DefineProperties(filer);
    filer.DefineProperty(
        QStringLiteral("IsDisplayFormatAssigned"),
        [this](const TFormValue&) { SetDisplayFormat(DisplayFormat_.value_or(QString())); },
        [] {
            return TFormValue{TFormValue::TKind::Name, 0, QStringLiteral("True")};
        },
        DisplayFormat_ && DisplayFormat_->isEmpty());
}

// Settings that the data may give

QString TcxCustomTextEditProperties::DisplayFormat() const {
    if (DisplayFormat_)
        return *DisplayFormat_;
    const QString format = DefaultValuesProvider() ? DefaultValuesProvider()->DataDisplayFormat() : QString();
    return format.isEmpty() ? DefaultDisplayFormat() : format;
}

int TcxCustomTextEditProperties::MaxLength() const {
    return MaxLength_ ? *MaxLength_ : DefaultValuesProvider() ? DefaultValuesProvider()->DataTextSize() : 0;
}

double TcxCustomTextEditProperties::MaxValue() const {
    return MaxValue_ ? *MaxValue_ : DefaultValuesProvider() ? DefaultValuesProvider()->DataMaxValue() : 0;
}

double TcxCustomTextEditProperties::MinValue() const {
    return MinValue_ ? *MinValue_ : DefaultValuesProvider() ? DefaultValuesProvider()->DataMinValue() : 0;
}

void TcxCustomTextEditProperties::SetMaxValue(double value) {
    Store(MaxValue_, std::optional(std::max(value, MinValue_.value_or(value))));
}

void TcxCustomTextEditProperties::SetMinValue(double value) {
    Store(MinValue_, std::optional(std::min(value, MaxValue_.value_or(value))));
}

void TcxCustomTextEditProperties::FormatChanged() {
    const TcxHeldValue<bool> changing(this, FormatChanging, true);
    HandleFormatSettingsChange();
}

bool TcxCustomTextEditProperties::IsSpecialLookupKey(int key, TShiftState) const {
    return (key != VK_HOME && key != VK_END) || TextEditingMode() == temItem;
}

TcxEditFeatures TcxCustomTextEditProperties::SupportedFeatures() const {
    return efWordWrap | efFiltering | efSelectable | efIncrementalSearch | efSorting |
           TcxCustomEditProperties::SupportedFeatures();
}

QString TcxCustomTextEditProperties::ValidationErrorText(TValidationError error) const {
    static constexpr TcxResourceString outOfBounds{u"Value out of bounds"};
    return error == veOutOfBounds ? ResolveResourceString(outOfBounds)
                                  : TcxCustomEditProperties::ValidationErrorText(error);
}

ClassOf<TcxCustomEdit> TcxCustomTextEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxTextEdit>();
}

void TcxCustomTextEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                                    TcxCustomEdit& edit) const {
    TDecimal number, shown;
    const QString text = VarToStr(displayValue);
    if (NumberDecimals() && !text.isEmpty()) {
        const int mostDecimals = static_cast<const TcxCustomTextEdit&>(edit).MostDecimals();
        error = !ReadNumber(text, mostDecimals, number, errorText);
        if (!error && !(TDecimal::FromText(text, shown) && shown == number))
            displayValue = number.ToText();
    }
    if (!error && HasNumericValue() && HasRange()) {
        const TVariant value = edit.DisplayToEditValue(displayValue);
        const bool counts = IsNumericVariant(value) || IsDateVariant(value);
        if (counts && (value.ToDouble() < MinValue() || value.ToDouble() > MaxValue())) {
            error = true;
            errorText = ValidationErrorText(veOutOfBounds);
        }
    }
    TcxCustomEditProperties::CheckDisplayValue(displayValue, errorText, error, edit);
}

// Numbers

std::optional<int> TcxCustomTextEditProperties::NumberDecimals() const {
    const auto* data = DefaultValuesProvider();
    if (!data || !data->DataIsNumber() || TextEditingMode() != temFree || EditedForm() != TcxEditedForm::Text)
        return std::nullopt;
    return data->DataIsWhole() ? 0 : INT_MAX;
}

bool TcxCustomTextEditProperties::ReadNumber(const QString& typed, int mostDecimals, TDecimal& number,
                                             QString& errorText) const {
    static constexpr TcxResourceString invalid{u"Invalid numeric value"};
    auto written = ReadWrittenNumber(typed);
    if (!written)
        written = ReadFormattedNumber(typed, DisplayFormat());
    const bool isWhole = written && written->Value.Decimals() == 0 && !written->MayBeThousands;
    if (!written || (!isWhole && mostDecimals == 0)) {
        const bool isText = EditedForm() == TcxEditedForm::Text;
        errorText = isText ? ValidationErrorText(veInvalid) : ResolveResourceString(invalid);
        return false;
    }
    if (written->IsTooLarge()) {
        errorText = ValidationErrorText(veOutOfBounds);
        return false;
    }
    number = written->Value;
    return true;
}

// From values to what is shown

std::unique_ptr<TcxCustomEditViewData>
TcxCustomTextEditProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomTextEditViewData>(*this, style, isInplace);
}

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomTextEditProperties::NewViewInfo() const {
    return std::make_unique<TcxCustomTextEditViewInfo>();
}

TVariant TcxCustomTextEditProperties::MakeDisplayValue(const TVariant& editValue, bool isEditing) const {
    if (!HasNumericValue() || IsNullOrEmptyTextVariant(editValue))
        return VarToStr(editValue);
    if (!IsNumericVariant(editValue) && !VarIsStr(editValue)) {
        static constexpr TcxResourceString text{u"Could not convert to numeric value"};
        throw EConvertError(ResolveResourceString(text));
    }
    return NumberText(editValue, isEditing);
}

QString TcxCustomTextEditProperties::NumberText(const TVariant& value, bool isEditing) const {
    const TcxCustomEditDefaultValuesProvider* data = DefaultValuesProvider();
    const int precision = data ? data->DataPrecision() : 15;
    const bool isByHandler = data && data->DataTakesAnyChar(); // what the user types is the plain number
    QString format;
    if (!isEditing) {
        format = DisplayFormat();
    } else if (DisplayFormat_ && !isByHandler) {
        format = *DisplayFormat_;
    } else if (data && !isByHandler) {
        format = data->DataDisplayFormat();
        if (format.isEmpty() && data->DataHasDisplayFormat(/*forEditing*/ true)) // an amount of money
            format = "0." + QString(Regional().CurrencyDecimals, '0');
    }
    const QString formatted = format.isEmpty() ? QString() : FormatFloat(format, value);
    double number = 0; // which the user would type on
    if (!format.isEmpty() && (!isEditing || (TextToFloat(formatted, number) && number == value.ToDouble())))
        return formatted;
    const bool isWhole = IsNumericVariant(value) && value.Kind() != TVarKind::Single &&
                         value.Kind() != TVarKind::Double && value.Kind() != TVarKind::Currency &&
                         value.Kind() != TVarKind::Decimal;
    return isWhole
               ? QString::number(value.ToInt64()) // with all its digits
               : FloatToStrF(value.ToDouble(), TFloatFormat::General, precision, Regional().CurrencyDecimals);
}

QString TcxCustomTextEditProperties::DisplayValueOf(const TVariant& editValue, bool isEditing) const {
    return VarToStr(IsEditValueValid(editValue, isEditing) ? MakeDisplayValue(editValue, isEditing)
                                                           : editValue);
}

QString TcxCustomTextEditProperties::ApplyEchoAndCase(const QString& text) const {
    return EchoMode_ == eemPassword ? QString(text.size(), '*') : ApplyCase(text);
}

QString TcxCustomTextEditProperties::ApplyCase(const QString& text) const {
    return InCase(text, CharCase_);
}

QString TcxCustomTextEditProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    const bool isMadeByData = ShowsDataDisplayFormat() && VarIsStr(editValue);
    return ApplyEchoAndCase(isMadeByData ? editValue.ToText()
                                         : DisplayValueOf(editValue, /*isEditing*/ false));
}

bool TcxCustomTextEditProperties::DisplayTextsEqual(const TVariant& value,
                                                    const TcxCustomEditProperties& otherProperties,
                                                    const TVariant& otherValue) const {
    return qobject_cast<const TcxCustomTextEditProperties*>(&otherProperties) &&
           DisplayTextOf(value) == otherProperties.DisplayTextOf(otherValue);
}

bool TcxCustomTextEditProperties::IsEditValueValid(const TVariant& editValue, bool isEditing) const {
    TVariant normalized = editValue;
    return !VarIsStr(editValue) || NormalizeEditValue(normalized, isEditing);
}

bool TcxCustomTextEditProperties::NormalizeEditValue(TVariant& value, bool) const {
    const QString text = VarToStr(value);
    if (!text.isEmpty() && TakesOnlyItems(TextEditingMode()) && !IsLookupText(text))
        return false;
    value = ApplyCase(text);
    return true;
}

bool TcxCustomTextEditProperties::IsLookupText(const QString& text) const {
    return LookupItems_->IndexOf(text) >= 0;
}

TVariant TcxCustomTextEditProperties::ClampToRange(const TVariant& value) const {
    if (!HasRange() || !IsNumericVariant(value))
        return value;
    const double number = value.ToDouble();
    return number < MinValue() ? TVariant(MinValue()) : number > MaxValue() ? TVariant(MaxValue()) : value;
}
