#pragma once

#include "cxButtonGroup.h"
#include "cxEditOf.h"
#include "cxRadioGroupViews.h"

// A group of radio buttons that chooses one of several values.
class TcxCustomRadioGroup : public TcxCustomButtonGroup {
    Q_OBJECT
    Q_PROPERTY(int ItemIndex READ ItemIndex WRITE SetItemIndex)

public:
    using TcxCustomButtonGroup::Create;
    void Create(TComponent* owner) override;
    void Loaded() override;

    int ItemIndex() const; // that stands for the value; -1: none
    void SetItemIndex(int index);
    void ClearValue() override { SetItemIndex(-1); }

    void SyncDisplayWithEditValue() override;
    TVariant DisplayToEditValue(const TVariant& displayValue) const override;

protected:
    friend class TcxCustomRadioGroupButton;

    void Choose(int index); // as the user does

    TWinControl* CreateButton() override;
    void UpdateButtons() override;
    int ChosenButton() const override { return ItemIndex(); }
    void ButtonReached(int index) override { Choose(index); }
    void DoSetEditValue(const TVariant& value) override;

private:
    TcxCustomRadioGroupProperties& RadioProperties() const {
        return static_cast<TcxCustomRadioGroupProperties&>(GroupProperties());
    }
    int ClampIndex(int index) const { return std::clamp(index, -1, RadioProperties().Items()->Count() - 1); }
    void ShowChosenItem();

    QPointer<const TcxRadioGroupItem> Chosen_;
    std::optional<int> LoadedIndex_; // read from a form before the items
};

class TcxRadioGroup : public TcxEditOf<TcxCustomRadioGroup, TcxRadioGroupProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxRadioGroupProperties* Properties READ PublishedProperties WRITE SetProperties)

public:
    Q_INVOKABLE TcxRadioGroup() = default;
};
