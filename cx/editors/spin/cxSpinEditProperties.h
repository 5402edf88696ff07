#pragma once

#include "cxMaskEditProperties.h"
#include "cxSpinPainting.h"

namespace cxSpinEdits {
Q_NAMESPACE

enum TcxSpinEditValueType { vtInt, vtFloat };
Q_ENUM_NS(TcxSpinEditValueType)
} // namespace cxSpinEdits
using namespace cxSpinEdits;

class TcxCustomSpinEditProperties;

// Where a spin edit has its buttons, and how many.
class TcxSpinEditButtons : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(cxSpinButtons::TcxSpinEditButtonsPosition Position READ Position WRITE SetPosition)
    Q_PROPERTY(bool ShowFastButtons READ ShowFastButtons WRITE SetShowFastButtons)

public:
    virtual void Create(TcxCustomSpinEditProperties* properties) { Properties_ = properties; }
    void Assign(const TPersistent* source) override;
    TPersistent* GetOwner() const override;

    TcxSpinEditButtonsPosition Position() const { return Position_; }
    void SetPosition(TcxSpinEditButtonsPosition position);
    bool ShowFastButtons() const { return ShowFastButtons_; } // that step by LargeIncrement
    void SetShowFastButtons(bool show);

private:
    TcxCustomSpinEditProperties* Properties_ = nullptr;
    TcxSpinEditButtonsPosition Position_ = sbpVert;
    bool ShowFastButtons_ = false;
};

// The settings of editors for numbers that small buttons step up and down.
class TcxCustomSpinEditProperties : public TcxCustomMaskEditProperties {
    Q_OBJECT
    Q_PROPERTY(TcxSpinEditButtons* SpinButtons READ SpinButtons WRITE SetSpinButtons)
    Q_PROPERTY(bool CanEdit READ CanEdit WRITE SetCanEdit)
    Q_PROPERTY(double Increment MEMBER Increment)
    Q_PROPERTY(double LargeIncrement MEMBER LargeIncrement)
    Q_PROPERTY(bool UseCtrlIncrement MEMBER UseCtrlIncrement)
    Q_PROPERTY(cxSpinEdits::TcxSpinEditValueType ValueType READ ValueType WRITE SetValueType)

public:
    using TcxCustomMaskEditProperties::Create;
    void Create(TPersistent* owner) override;
    bool StoresProperty(const QByteArray& name) const override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    void NotifyChanged() override;

    TcxSpinEditButtons* SpinButtons() const { return SpinButtons_.get(); }
    void SetSpinButtons(const TcxSpinEditButtons* buttons) { SpinButtons_->Assign(buttons); }
    bool CanEdit() const { return CanEdit_; } // false: only stepped
    void SetCanEdit(bool canEdit) { Store(CanEdit_, canEdit); }
    double Increment = 1;
    double LargeIncrement = 10;
    bool UseCtrlIncrement = false;          // keys step only together with Ctrl
    TcxSpinEditValueType ValueType() const; // the data's, until it is set
    void SetValueType(TcxSpinEditValueType type) { Store(ValueType_, std::optional(type)); }

    // What a kind of spin edits is like
    enum TSpinLimitMode { slmRefuse, slmStopAtLimit, slmPass }; // for a step that leaves the range
    virtual TSpinLimitMode SpinLimitMode() const { return LimitsSpinToRange() ? slmStopAtLimit : slmRefuse; }
    virtual bool LimitsSpinToRange() const { return true; }
    virtual bool ChecksValueRange() const { return true; }
    virtual bool KeepsSelectionOnSpin() const { return false; }

    bool HasNumericValue() const override { return true; }
    std::optional<int> NumberDecimals() const override {
        return MaskIsSet() ? std::nullopt : std::optional(ValueType() == vtInt ? 0 : INT_MAX);
    }
    bool UsesTextForState(bool focused) const override { return !focused; }
    TVariant BlankEditValue() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;

    // Numbers of the value type. False: the value is none, or too large.
    bool ToNumber(const TVariant& value, TVariant& number) const;
    bool TextToNumber(const QString& text, TVariant& number, QString& errorText) const;
    TVariant Zero() const; // or the nearest number of the range
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsEditValueValid(const TVariant& editValue, bool isEditing) const override;
    bool NormalizeEditValue(TVariant& value, bool isEditing) const override;

protected:
    void ResetSettings() override;
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void Destroy() override;

private:
    bool ConvertNumber(const TVariant& value, TVariant& number) const;

    Owned<TcxSpinEditButtons> SpinButtons_;
    bool CanEdit_ = true;
    std::optional<TcxSpinEditValueType> ValueType_;
};

class TcxSpinEditProperties : public TcxCustomSpinEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxSpinEditProperties() = default;
};
