#pragma once

#include "cxCalculator.h"
#include "cxEditOf.h"
#include "cxPopupEdit.h"

// The settings of editors for numbers that can be calculated.
class TcxCalcEditProperties : public TcxCustomPopupEditProperties {
    Q_OBJECT
    Q_PROPERTY(int Precision READ Precision WRITE SetPrecision)
    Q_PROPERTY(bool QuickClose READ QuickClose WRITE SetQuickClose)

public:
    Q_INVOKABLE TcxCalcEditProperties() = default;
    using TcxCustomPopupEditProperties::Create;
    void Create(TPersistent* owner) override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;

    int Precision() const; // digits that are shown; the data's, until it is set
    void SetPrecision(int precision) { Store(Precision_, std::optional(precision)); }
    bool QuickClose() const { return QuickClose_; } // the key "=" closes the calculator
    void SetQuickClose(bool quickClose) { Store(QuickClose_, quickClose); }

    bool EditsValueInPopup() const override { return true; }
    bool UsesTextForState(bool focused) const override;
    std::optional<int> NumberDecimals() const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool isEditing) const override;
    bool IsEditValueValid(const TVariant& editValue, bool isEditing) const override;
    bool NormalizeEditValue(TVariant& value, bool isEditing) const override;
    void CheckDisplayValue(TVariant& displayValue, QString& errorText, bool& error,
                           TcxCustomEdit& edit) const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void ResetSettings() override;

private:
    std::optional<int> Precision_;
    bool QuickClose_ = false;
};

class TcxCalcEdit;

// The calculator that drops down from an edit, and works on its text.
class TcxPopupCalculator : public TcxCustomCalculator {
    Q_OBJECT

public:
    using TcxCustomCalculator::Create;
    virtual void Create(TcxCalcEdit* edit);

    TNotifyEvent OnHidePopup;

protected:
    QString DisplayText() const override;
    void SetDisplayText(const QString& text) override;
    TcxPainter ButtonPainterClass() const override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;

private:
    TcxCalcEdit* Edit_ = nullptr;
};

// A number, with a calculator.
class TcxCalcEdit : public TcxEditOf<TcxCustomPopupEdit, TcxCalcEditProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxCalcEditProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TVariant EditValue READ EditValue WRITE SetEditValue)
    Q_PROPERTY(double Value READ Value WRITE SetValue STORED false)

public:
    Q_INVOKABLE TcxCalcEdit() = default;
    void Create(TComponent* owner) override;
    using TcxCustomPopupEdit::Create;

    double Value() const; // 0 for Null
    void SetValue(double value) { TakeEditValue(value); }
    TcxPopupCalculator* Calculator() const { return Calculator_.get(); }

    TVariant DisplayToEditValue(const TVariant& displayValue) const override;
    void PasteSelection() override;

protected:
    void Destroy() override;

    Owned<TcxCustomEditPopupWindow> CreatePopupWindow() override;
    TControl* PopupControl() override { return Calculator_.get(); }
    bool CanDropDown() override { return !CurrentProperties()->ReadOnly(); }
    void DisplayPopup() override;
    void HandlePopupClosed() override;
    void BeepAtNumber() const override;

private:
    Owned<TcxPopupCalculator> Calculator_;
};
