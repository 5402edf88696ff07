#pragma once

#include "cxComboBoxList.h"
#include "cxComboBoxProperties.h"
#include "cxDropDownEdit.h"
#include "cxEditOf.h"

// A text with a list to choose from. Click() is called when another item becomes current, not by the mouse.
class TcxCustomComboBox : public TcxCustomDropDownEdit {
    Q_OBJECT

public:
    TcxCustomComboBoxProperties* CurrentComboBoxProperties() const {
        return static_cast<TcxCustomComboBoxProperties*>(CurrentProperties());
    }

    int SelectedItemIndex() const;   // -1: none
    void SelectItemIndex(int index); // the edit doesn't count as modified then
    IcxTextEditLookupData& LookupDataOf() const { return LookupData(); }
    void FitPopupToRows(); // now, whatever height is set

    void InnerTextChanged() override;
    void MouseMove(TShiftState shift, int x, int y) override;

protected:
    TWinControl* CreateInnerEdit() override;
    std::unique_ptr<IcxTextEditLookupData> CreateLookupData() override;
    Owned<TcxCustomEditPopupWindow> CreatePopupWindow() override;

    bool CanDropDown() override { return !LookupData().IsEmpty(); }
    void DisplayPopup() override;
    TSize PopupContentSize() override { return LookupData().ListContentSize(); }
    TSize AdjustedPopupContent(TSize size) override { return LookupData().AdjustListSize(size); }
    void HandlePopupShown() override;
    virtual bool IsOverItems(TPoint place) const; // of the open list

    void DblClick() override;
    void WMLButtonUp(TMessage& message) override;

private:
    bool FittingPopup_ = false;
};

class TcxComboBox : public TcxEditOf<TcxCustomComboBox, TcxComboBoxProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxComboBoxProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    Q_INVOKABLE TcxComboBox() = default;
};
