#include "cxComboBox.h"

#include "cxControlRoutines.h"
#include "cxInnerEdit.h"

namespace {

class TcxCustomComboBoxInnerEdit : public TcxInnerEdit<TCustomEdit> {
protected:
    void Click() override {}
};

} // namespace

ClassOf<TcxCustomEditProperties> TcxCustomComboBox::EditPropertiesClass() const {
    return ClassOf<TcxCustomEditProperties>::Of<TcxComboBoxProperties>();
}

TWinControl* TcxCustomComboBox::CreateInnerEdit() {
    return New<TcxCustomComboBoxInnerEdit>(this);
}

std::unique_ptr<TcxCustomTextEditLookupData> TcxCustomComboBox::CreateLookupData() {
    return std::make_unique<TcxComboBoxLookupData>(*this);
}

Owned<TcxCustomEditPopupWindow> TcxCustomComboBox::CreatePopupWindow() {
    return NewOwned<TcxComboBoxPopupWindow>(this);
}

// The current item

void TcxCustomComboBox::SelectItemIndex(int index) {
    const int oldIndex = SelectedItemIndex();
    const DestroyGuard guard(this);
    LookupData().SelectKey(index);
    if (guard.Fired() || SelectedItemIndex() == oldIndex)
        return;
    Flags_ = {};
    Click();
}

// What the user types may name another item.
void TcxCustomComboBox::InnerTextChanged() {
    const int oldKey = LookupData().CurrentKey();
    const DestroyGuard guard(this);
    TcxCustomDropDownEdit::InnerTextChanged();
    if (guard.Fired() || IsShowingValue() ||
        !(PopupShown() || CurrentTextProperties()->TextEditingMode() != temFree))
        return;
    LookupData().SyncCurrentWithText();
    if (LookupData().CurrentKey() != oldKey)
        LookupItemChanged();
}

void TcxCustomComboBox::DblClick() {
    const DestroyGuard guard(this);
    TcxCustomDropDownEdit::DblClick();
    if (!guard.Fired() && !PopupShown() && CurrentComboBoxProperties()->Revertable && RequestEditing() &&
        !guard.Fired())
        StepLookup(TcxLookupStep::Next, /*wrap*/ true);
}

void TcxCustomComboBox::WMLButtonUp(TMessage& message) {
    SetControlState(csClicked, false);
    TcxCustomDropDownEdit::WMLButtonUp(message);
}

// The list

void TcxCustomComboBox::DisplayPopup() {
    TcxCustomDropDownEdit::DisplayPopup();
    PopupWindow()->ViewInfo().SysPanelStyle = CurrentDropDownProperties()->PopupSizeable();
    List()->LookAndFeel()->AttachMaster(PopupLookAndFeel());
    List()->RefreshItemHeights();
    List()->FitScrollWidth();
}

TSize TcxCustomComboBox::PopupContentSize() {
    const TcxCustomComboBoxProperties& properties = *CurrentComboBoxProperties();
    const TSize bar = GetSystemScrollBarSize();
    const int rows = std::min(LookupData().ItemCount(), properties.DropDownRows());
    TSize size{List()->ScrollWidth(), List()->ItemsHeight(rows)};
    if (rows < LookupData().ItemCount())
        size.Width += bar.Width;
    if (properties.PopupAutoSize || properties.PopupSizeable())
        return size;
    const TInsets extents = PopupWindow()->ViewInfo().BorderExtents();
    const int window =
        properties.PopupWidth() > 0 ? properties.PopupWidth() : PopupWindow()->OwnerScreenBounds().Width();
    if (size.Width > window - extents.Left - extents.Right)
        size.Height += bar.Height;
    return size;
}

TSize TcxCustomComboBox::AdjustedPopupContent(TSize size) {
    return List()->FitRows(size);
}

void TcxCustomComboBox::HandlePopupShown() {
    List()->SetItemIndex(List()->ItemIndex()); // scrolls to it, now that the size is known
    TcxCustomDropDownEdit::HandlePopupShown();
}

void TcxCustomComboBox::ResetPopupHeight() {
    const auto cell = CellData();
    if (cell && CurrentDropDownProperties()->PopupSizeable())
        cell->Size.Height = 0;
    else
        CurrentDropDownProperties()->SetPopupHeight(0);
}

// A user who has pressed the button, and goes on to the list without letting go, chooses there.
void TcxCustomComboBox::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomDropDownEdit::MouseMove(shift, x, y);
    if (guard.Fired() || !MouseCapture() || !PopupShown())
        return;
    const TPoint place = List()->ScreenToClient(GetMousePosition());
    if (List()->ClientRect().Contains(place))
        List()->Perform({.Msg = WM_LBUTTONDOWN, .Point = place, .Shift = shift});
}
