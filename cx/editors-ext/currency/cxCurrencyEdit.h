#pragma once

#include "cxEditOf.h"
#include "cxTextEdit.h"

// The settings of editors for amounts of money.
class TcxCurrencyEditProperties : public TcxCustomTextEditProperties {
    Q_OBJECT
    Q_PROPERTY(int DecimalPlaces MEMBER DecimalPlaces)
    Q_PROPERTY(bool Nullable READ Nullable WRITE SetNullable)
    Q_PROPERTY(QString NullString READ NullString WRITE SetNullString)
    Q_PROPERTY(bool UseThousandSeparator READ UseThousandSeparator WRITE SetUseThousandSeparator)

public:
    Q_INVOKABLE TcxCurrencyEditProperties() = default;
    using TcxCustomTextEditProperties::Create;
    void Create(TPersistent* owner) override;

    int DecimalPlaces = 2; // that can be typed; 2 also allows more, if the user's currency has them
    bool Nullable() const { return Nullable_; } // an empty text is Null; false: 0
    void SetNullable(bool nullable) { Store(Nullable_, nullable); }
    const QString& NullString() const { return NullString_; } // shown for Null
    void SetNullString(const QString& text) { Store(NullString_, text); }
    bool UseThousandSeparator() const { return UseThousandSeparator_; } // kept for forms
    void SetUseThousandSeparator(bool use) { Store(UseThousandSeparator_, use); }

    int FormatSupport() const override { return fsDisplay | fsEditing; }
    bool UsesTextForState(bool focused) const override { return !focused && !HasOwnDisplayFormat(); }
    bool HasNumericValue() const override { return true; }
    std::optional<int> NumberDecimals() const override;
    QString DefaultDisplayFormat() const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool NormalizeEditValue(TVariant& value, bool isEditing) const override;
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;

private:
    bool Nullable_ = true;
    QString NullString_;
    bool UseThousandSeparator_ = false;
};

// An amount of money. While it is edited the text is a plain number, and only amounts can be typed.
class TcxCurrencyEdit : public TcxEditOf<TcxCustomTextEdit, TcxCurrencyEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxCurrencyEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TVariant EditValue READ EditValue WRITE SetEditValue)
    Q_PROPERTY(double Value READ Value WRITE SetValue STORED false)

public:
    Q_INVOKABLE TcxCurrencyEdit() = default;
    void Create(TComponent* owner) override;
    using TcxCustomTextEdit::Create;

    double Value() const; // 0 if the value is no amount
    void SetValue(double value);

    TVariant DisplayToEditValue(const TVariant& displayValue) const override;
};
