#pragma once

#include "cxButtonGroupProperties.h"

// A radio button of a group, and the value that it stands for: its caption while it has no other.
class TcxRadioGroupItem : public TcxButtonGroupItem {
    Q_OBJECT
    Q_PROPERTY(int Tag MEMBER Tag)
    Q_PROPERTY(TVariant Value READ Value WRITE SetValue)

public:
    Q_INVOKABLE TcxRadioGroupItem() = default;
    void Assign(const TPersistent* source) override;

    int Tag = 0;
    const TVariant& Value() const { return Value_; }
    void SetValue(const TVariant& value);
    TVariant ValueOrCaption() const { return VarIsNull(Value_) ? TVariant(Caption()) : Value_; }
    bool StandsFor(const TVariant& editValue) const;

private:
    TVariant Value_ = TVariant::Null();
};

class TcxRadioGroupItems : public TcxButtonGroupItems {
    Q_OBJECT

public:
    TcxRadioGroupItem* RadioItemAt(int index) const { return static_cast<TcxRadioGroupItem*>(Items(index)); }
};

class TcxCustomRadioGroupProperties : public TcxCustomButtonGroupProperties {
    Q_OBJECT
    Q_PROPERTY(QString DefaultCaption MEMBER DefaultCaption)
    Q_PROPERTY(TVariant DefaultValue READ DefaultValue WRITE SetDefaultValue)

public:
    QString DefaultCaption;                                        // of values that no item stands for
    const TVariant& DefaultValue() const { return DefaultValue_; } // when no item is chosen
    void SetDefaultValue(const TVariant& value);
    TcxRadioGroupItems* Items() const {
        return static_cast<TcxRadioGroupItems*>(TcxCustomButtonGroupProperties::Items());
    }

    int IndexOfValue(const TVariant& editValue) const; // -1: no item stands for it
    TVariant ValueOfIndex(int index) const;

    int ColumnCount() const override { return std::clamp(Items()->Count(), 1, Columns()); }
    bool DetectsValueChange() const override { return true; }
    bool SignalsChangeItself() const override { return true; }
    bool KeepsValueOnEnter() const override { return true; }
    TcxEditFeatures SupportedFeatures() const override;
    ClassOf<TcxCustomEdit> EditControlClass() const override;
    std::unique_ptr<TcxCustomEditViewInfo> NewViewInfo() const override;
    std::unique_ptr<TcxCustomEditViewData> NewViewData(const TcxCustomEditStyle& style,
                                                       bool isInplace) const override;
    QString DisplayTextOf(const TVariant& editValue, bool fullText = true) const override;
    TVariant MakeDisplayValue(const TVariant& editValue, bool) const override {
        return IndexOfValue(editValue);
    }

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    Owned<TcxButtonGroupItems> CreateItems() override;

private:
    TVariant DefaultValue_ = TVariant::Null();
};

class TcxRadioGroupProperties : public TcxCustomRadioGroupProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TcxRadioGroupProperties() = default;
};
