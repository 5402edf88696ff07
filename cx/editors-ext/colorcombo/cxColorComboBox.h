#pragma once

#include "cxColorComboBoxProperties.h"
#include "cxEditOf.h"
#include "cxValueComboBox.h"

// The list of a colour combo box: each colour in a box with its name beside it, and a line below the ones
// chosen last.
class TcxCustomColorComboBoxListBox : public TcxComboBoxListBox {
    Q_OBJECT

public:
    using TcxComboBoxListBox::Create;
    void Create(TComponent* owner, TcxCustomComboBox* comboBox) override;

protected:
    int WidestItem() override;
    int ItemHeightAt(int index) override;
    void DrawItem(int index, const TRect& rect, TOwnerDrawState state) override;

private:
    const TcxCustomColorComboBoxProperties& Properties() const {
        return static_cast<const TcxCustomColorComboBoxProperties&>(*Edit_->CurrentProperties());
    }
    bool EndsMRUColors(int index) const;

    TcxCustomComboBox* Edit_ = nullptr;
};

// Chooses a colour from a list or by a dialog.
class TcxCustomColorComboBox : public TcxEditOf<TcxValueComboBox, TcxColorComboBoxProperties> {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    using TcxValueComboBox::Create;
    void Loaded() override;

    // The value or, if that is no colour, the colour that was set last.
    TColor ColorValue() const;
    void SetColorValue(TColor color);
    void ClearValue() override;

    virtual void SelectCustomColor(); // by the dialog
    virtual void AddColorToMRU(TColor color);

    int ItemIndexOfValue(const TVariant& value) const override { return Properties()->IndexOfValue(value); }
    TVariant DisplayToEditValue(const TVariant& displayValue) const override;
    void ClosePopup(bool accept) override;

protected:
    std::unique_ptr<IcxTextEditLookupData> CreateLookupData() override;
    TVariant LookupKeyToEditValue(const TVariant& key) const override;
    void RepaintDisplayText() override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    void FireButtonClick(int index) override;

private:
    void TakeCustomColor(TColor color, const QString& description, bool addToList);

    TColor SetColor_ = clWindow;
};

class TcxColorComboBox : public TcxCustomColorComboBox {
    Q_OBJECT
    Q_PROPERTY(TcxColorComboBoxProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(Colors::TColor ColorValue READ ColorValue WRITE SetColorValue)

public:
    Q_INVOKABLE TcxColorComboBox() = default;
};
