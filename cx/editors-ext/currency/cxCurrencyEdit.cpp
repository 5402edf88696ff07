#include "cxCurrencyEdit.h"

#include "Desktop.h"
#include "Numbers.h"
#include "Regional.h"
#include "Text.h"
#include "cxNumberTyping.h"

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

QString TcxCurrencyEditProperties::DefaultDisplayFormat() const {
    return FormatControllerInstance().CurrencyDisplayFormat();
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
        const TVariant text = TcxCustomTextEditProperties::MakeDisplayValue(editValue, isEditing);
        double number = 0;
        if (!isEditing || NumberOfTypedText(VarToStr(text), number))
            return text;
        return FloatToStr(editValue.ToDouble()); // with the format, the user could not type on
    } catch (const EConvertError&) {
    } catch (const EVariantError&) {
    }
    return isEditing ? TVariant(QString()) : editValue;
}

// The amount

void TcxCurrencyEdit::Create(TComponent* owner) {
    TcxCustomTextEdit::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption)); // a name is no amount
}

double TcxCurrencyEdit::Value() const {
    double number = 0;
    if (VarIsStr(EditValue()))
        NumberOfTypedText(EditValue().ToText(), number);
    else if (!VarIsNull(EditValue()))
        number = EditValue().ToDouble();
    return number;
}

void TcxCurrencyEdit::SetValue(double value) {
    TakeEditValue(Properties()->ClampToRange(value));
}

TVariant TcxCurrencyEdit::DisplayToEditValue(const TVariant& displayValue) const {
    const QString text = VarToStr(displayValue);
    double number = 0;
    if (text != Properties()->NullString() && NumberOfTypedText(text, number))
        return number;
    return Properties()->Nullable() ? TVariant::Null() : TVariant::Currency(0);
}

// Typing

bool TcxCurrencyEdit::IsValidChar(QChar character) const {
    return CanTypeIntoNumber(*this, character, Properties()->DecimalPlaces);
}

void TcxCurrencyEdit::HandleKeyPress(QChar& key) {
    if (!Properties()->UseThousandSeparator() || key != Regional().ThousandSeparator)
        key = AsDecimalSeparator(key);
    if (key >= ' ' && !IsValidChar(key)) {
        key = QChar();
        return Desktop().Beep();
    }
    TcxCustomTextEdit::HandleKeyPress(key);
}

void TcxCurrencyEdit::PasteSelection() {
    if (!EditingAllowed())
        return;
    const QString pasted = SplitAtLineBreaks(Desktop().Clipboard().Text).first();
    if (pasted.isEmpty())
        return;
    double number = 0;
    if (NumberOfTypedText(DisplayText().replace(SelStart(), SelLength(), pasted), number))
        TcxCustomTextEdit::PasteSelection();
    else
        SelectAllText();
}
