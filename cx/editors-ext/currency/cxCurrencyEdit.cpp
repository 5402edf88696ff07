#include "cxCurrencyEdit.h"

#include "Numbers.h"
#include "Regional.h"
#include "Text.h"
#include "cxDataUtils.h"
#include "cxWrittenNumbers.h"

// Settings

void TcxCurrencyEditProperties::Create(TPersistent* owner) {
    TcxCustomTextEditProperties::Create(owner);
    ValidateOnEnter = true;
}

void TcxCurrencyEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomTextEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCurrencyEditProperties*>(&source);
    if (!other)
        return;
    DecimalPlaces = other->DecimalPlaces;
    Nullable_ = other->Nullable_;
    NullString_ = other->NullString_;
    UseThousandSeparator_ = other->UseThousandSeparator_;
}

// With all decimals of an amount, also where the user's currency has fewer.
QString TcxCurrencyEditProperties::DefaultDisplayFormat() const {
    return WithAmountDecimals(FormatControllerInstance().CurrencyDisplayFormat(), MoneyDecimals);
}

std::optional<int> TcxCurrencyEditProperties::NumberDecimals() const {
    constexpr int ofMostCurrencies = 2;
    if (DefaultValuesProvider() && DefaultValuesProvider()->DataIsWhole())
        return 0;
    return DecimalPlaces == ofMostCurrencies ? std::max(DecimalPlaces, Regional().CurrencyDecimals)
                                             : DecimalPlaces;
}

ClassOf<TcxCustomEdit> TcxCurrencyEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCurrencyEdit>();
}

bool TcxCurrencyEditProperties::NormalizeEditValue(TVariant&, bool) const {
    return true;
}

TVariant TcxCurrencyEditProperties::MakeDisplayValue(const TVariant& editValue, bool isEditing) const {
    if (IsNullOrEmptyTextVariant(editValue))
        return isEditing ? QString() : Nullable_ ? NullString_ : QStringLiteral("0");
    try {
        return TcxCustomTextEditProperties::MakeDisplayValue(editValue, isEditing);
    } catch (const EConvertError&) {
    } catch (const EVariantError&) {
    }
    return isEditing ? TVariant(QString()) : editValue;
}

void TcxCurrencyEditProperties::CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                                                  TcxCustomEdit& edit) const {
    if (VarToStr(displayValue) == NullString_)
        displayValue = QString();
    TcxCustomTextEditProperties::CheckDisplayValue(displayValue, errorText, error, edit);
}

// The amount

void TcxCurrencyEdit::Create(TComponent* owner) {
    TcxCustomTextEdit::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption)); // else its Name would be the value
}

double TcxCurrencyEdit::Value() const {
    if (VarIsStr(EditValue()))
        return FloatOfWrittenNumber(EditValue().ToText()).value_or(0);
    return VarIsNull(EditValue()) ? 0 : EditValue().ToDouble();
}

void TcxCurrencyEdit::SetValue(double value) {
    TakeEditValue(Properties()->ClampToRange(value));
}

TVariant TcxCurrencyEdit::DisplayToEditValue(const TVariant& displayValue) const {
    const QString text = VarToStr(displayValue);
    if (const TVariant number = ValueOfWrittenNumber(text);
        !VarIsNull(number) && text != Properties()->NullString())
        return number;
    return Properties()->Nullable() ? TVariant::Null() : TVariant::Currency(0);
}
