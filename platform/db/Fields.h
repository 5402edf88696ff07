#pragma once

#include "Components.h"
#include "Controls.h"
#include "FieldTypes.h"
#include "Variant.h"

class TDataSet;
class TField;
class TLookupLink;

// A setting that changes how controls show a field or, inTexts, its values. They are told of each change.
template <class T, bool inTexts>
class TFieldSetting {
public:
    explicit TFieldSetting(TField* field, T value = {}) : Field_(field), Value_(std::move(value)) {}
    TFieldSetting(const TFieldSetting&) = delete;
    TFieldSetting& operator=(const TFieldSetting& other) { return *this = other.Value_; }
    TFieldSetting& operator=(const T& value);

    operator const T&() const { return Value_; }
    const T* operator->() const { return &Value_; }
    bool operator==(const T& value) const { return Value_ == value; }

private:
    TField* const Field_;
    T Value_;
};

template <class T>
using TFieldLook = TFieldSetting<T, false>;
template <class T>
using TFieldTexts = TFieldSetting<T, true>;

// One column of a dataset: reads and writes the value in the current record. A dataset creates its fields
// when it opens, unless code has created them before, with settings of their own.
class TField : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(QString DisplayLabel MEMBER DisplayLabel)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(bool Required MEMBER Required)
    Q_PROPERTY(QString EditMask MEMBER EditMask)
    Q_PROPERTY(QString Origin MEMBER Origin)

public:
    Q_INVOKABLE TField();
    ~TField() override;

    // With all four set, the field shows ResultField of that record in DataSet whose LookupKeyFields have the
    // values of this record's KeyFields.
    struct TLookup {
        QString KeyFields;
        TDataSet* DataSet = nullptr;
        QString LookupKeyFields;
        QString ResultField;
    };

    QString FieldName;
    TFieldLook<QString> DisplayLabel{this};
    TFieldTexts<QString> EditMask{this};
    QString Origin; // another name that filters may use, as "players.name"
    TFieldLook<TAlignment> Alignment{this, taLeftJustify};
    bool ReadOnly = false;
    bool Required = false;
    TFieldLook<int> DisplayWidth{this, 10};                // in characters
    using TGetTextEvent = TEvent<TField*, QString&, bool>; // the bool: for display
    TFieldTexts<TGetTextEvent> OnGetText{this};
    TEvent<TField*, const QString&> OnSetText;

    TDataSet* DataSet() const { return DataSet_; }
    void SetDataSet(TDataSet* dataSet); // both datasets must be closed
    const TLookup& Lookup() const { return Lookup_; }
    void SetLookup(const TLookup& lookup);
    bool IsLookup() const { return Lookup_.DataSet != nullptr; }

    QString DisplayName() const { return DisplayLabel->isEmpty() ? FieldName : DisplayLabel; }
    TFieldType DataType() const { return Shown().DataType_; }
    int Size() const { return Shown().Size_; } // maximum length of a text; 0: unlimited
    bool IsBlob() const;
    bool CanModify() const;
    virtual bool IsValidChar(QChar character) const { // control keys are never asked about
        Q_UNUSED(character)
        return true;
    }

    TVariant Value() const; // Null for a value of another type than the column's, which only the texts show
    void SetValue(const TVariant& value); // raises EDatabaseError when it doesn't fit
    bool IsNull() const { return VarIsNull(Value()); }
    bool HasTextsWithoutValue() const; // some record holds a value of another type than the column's
    QString DisplayText() const { return ShownText(true); }
    QString Text() const { return ShownText(false); } // to be edited
    void SetText(const QString& text);
    virtual QString TextOf(const TVariant& value, bool forDisplay) const; // of any value but Null

protected:
    virtual void CheckRange(const TVariant& value) const { Q_UNUSED(value) }
    void Notification(TComponent* component, TOperation operation) override;
    void Destroy() override;

private:
    friend class TDataSet;
    friend class TLookupLink;
    template <class T, bool inTexts>
    friend class TFieldSetting;

    bool HasColumn() const { return !Link_ && Column_ >= 0; } // a lookup field never has one
    TVariant Stored() const;
    QString ShownText(bool forDisplay) const;
    void SettingChanged(bool inTexts);
    const TField& Shown() const;

    TDataSet* DataSet_ = nullptr;
    TLookup Lookup_;
    std::unique_ptr<TLookupLink> Link_; // of a lookup field
    TFieldType DataType_ = ftUnknown;
    int Size_ = 0;
    bool HoldsNull_ = true;
    int Column_ = -1;
};

// Null, one value or a list of them.
TVariant FieldValuesOf(const std::vector<TField*>& fields);
void AssignFieldValues(const std::vector<TField*>& fields, const TVariant& values);

template <class T, bool inTexts>
TFieldSetting<T, inTexts>& TFieldSetting<T, inTexts>::operator=(const T& value) {
    if (Value_ != value) {
        Value_ = value;
        Field_->SettingChanged(inTexts);
    }
    return *this;
}

class TNumericField : public TField {
    Q_OBJECT
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(QString EditFormat MEMBER EditFormat)

public:
    TFieldTexts<QString> DisplayFormat{this};
    TFieldTexts<QString> EditFormat{this};

    void Create(TComponent* owner) override;
    bool IsValidChar(QChar character) const override;

protected:
    QString TextOf(const TVariant& value, bool forDisplay) const override;
    void CheckWithin(const TVariant& value, double least, double most) const; // 0 and 0: any number
};

class TIntegerField : public TNumericField {
    Q_OBJECT
    Q_PROPERTY(qint64 MinValue MEMBER MinValue)
    Q_PROPERTY(qint64 MaxValue MEMBER MaxValue)

public:
    Q_INVOKABLE TIntegerField() = default;

    qint64 MinValue = 0;
    qint64 MaxValue = 0;

    bool IsValidChar(QChar character) const override;

protected:
    void CheckRange(const TVariant& value) const override {
        CheckWithin(value, double(MinValue), double(MaxValue));
    }
};

class TFloatField : public TNumericField {
    Q_OBJECT
    Q_PROPERTY(double MinValue MEMBER MinValue)
    Q_PROPERTY(double MaxValue MEMBER MaxValue)
    Q_PROPERTY(int Precision MEMBER Precision)
    Q_PROPERTY(bool currency MEMBER Currency)

public:
    Q_INVOKABLE TFloatField() = default;

    double MinValue = 0;
    double MaxValue = 0;
    TFieldTexts<int> Precision{this, 15}; // digits
    TFieldTexts<bool> Currency{this};

protected:
    QString TextOf(const TVariant& value, bool forDisplay) const override;
    void CheckRange(const TVariant& value) const override { CheckWithin(value, MinValue, MaxValue); }
};

// Amounts with four exact decimals.
class TBCDField : public TFloatField {
    Q_OBJECT

public:
    Q_INVOKABLE TBCDField() = default;
};

class TBooleanField : public TField {
    Q_OBJECT

public:
    Q_INVOKABLE TBooleanField() = default;
};

class TDateTimeField : public TField {
    Q_OBJECT
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)

public:
    Q_INVOKABLE TDateTimeField() = default;

    TFieldTexts<QString> DisplayFormat{this};

protected:
    QString TextOf(const TVariant& value, bool forDisplay) const override;
};
