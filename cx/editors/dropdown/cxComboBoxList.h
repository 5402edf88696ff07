#pragma once

#include "cxDropDownEditWindow.h"
#include "cxEditListBox.h"
#include "cxTextLookupData.h"

class TcxCustomComboBox;

// The list that a combo box drops down. Releasing the mouse over an item chooses it.
class TcxComboBoxListBox : public TcxCustomEditListBox {
    Q_OBJECT

public:
    using TcxCustomEditListBox::Create;
    virtual void Create(TComponent* owner, TcxCustomComboBox* comboBox);

    virtual int WidestItem();
    TSize FitRows(TSize size); // so that no row is cut off

protected:
    int ItemHeightAt(int index) override;
    bool DrawItemByEvent(int index, const TRect& rect, TOwnerDrawState state) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

private:
    TcxCustomComboBox* ComboBox_ = nullptr;
};

class TcxComboBoxLookupData : public TcxCustomTextEditLookupData {
public:
    explicit TcxComboBoxLookupData(TcxCustomComboBox& comboBox);

    void OpenList(TWinControl* window) override;
    void ListShown() override;
    TSize ListContentSize() override;
    TSize AdjustListSize(TSize size) override { return List().FitRows(size); }

protected:
    TcxCustomEditListBox* CreateListBox(TComponent* owner) const override;
    TcxComboBoxListBox& List() const { return static_cast<TcxComboBoxListBox&>(*ListBox()); }

private:
    TcxCustomComboBox& ComboBox_;
};

// As high as its rows, unless the user has resized it.
class TcxComboBoxPopupWindow : public TcxCustomEditPopupWindow {
    Q_OBJECT

protected:
    TSize WantedSize(TSize content) const override;
};
