#pragma once

#include "cxEditOf.h"
#include "cxImageComboBoxViews.h"
#include "cxValueComboBox.h"

// The list of an image combo box: each item with its image and its text, which has several lines if the
// settings allow it.
class TcxImageComboBoxListBox : public TcxComboBoxListBox {
    Q_OBJECT

public:
    using TcxComboBoxListBox::Create;
    void Create(TComponent* owner, TcxCustomComboBox* comboBox) override;

protected:
    int WidestItem() override;
    int ItemHeightAt(int index) override;
    void DrawItem(int index, const TRect& rect, TOwnerDrawState state) override;
    bool DrawItemByEvent(int index, const TRect& rect, TOwnerDrawState state) override {
        return TcxCustomEditListBox::DrawItemByEvent(index, rect, state); // the combo box has no event for it
    }

private:
    const TcxImageComboBoxProperties& Properties() const {
        return static_cast<const TcxImageComboBoxProperties&>(*Edit_->CurrentProperties());
    }
    int TextWidth() const;
    int ImageRoom() const; // with its margins

    TcxCustomComboBox* Edit_ = nullptr;
};

// Chooses a value by its image and description.
class TcxCustomImageComboBox : public TcxEditOf<TcxValueComboBox, TcxImageComboBoxProperties> {
    Q_OBJECT

public:
    int ItemIndexOfValue(const TVariant& value) const override {
        return Properties()->ItemIndexOfValue(value);
    }

protected:
    std::unique_ptr<IcxTextEditLookupData> CreateLookupData() override;
    TVariant LookupKeyToEditValue(const TVariant& key) const override;
    TVariant EditValueToText(bool isEditing) const override;
    void RepaintDisplayText() override;
};

class TcxImageComboBox : public TcxCustomImageComboBox {
    Q_OBJECT
    Q_PROPERTY(TcxImageComboBoxProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(TVariant EditValue READ EditValue WRITE SetEditValue)

public:
    Q_INVOKABLE TcxImageComboBox() = default;
};
