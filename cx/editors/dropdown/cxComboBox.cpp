#include "cxComboBox.h"

#include "cxControlRoutines.h"
#include "cxInnerEdit.h"

namespace {

class TcxCustomComboBoxInnerEdit : public TcxInnerEdit<TCustomEdit> {
protected:
    void Click() override {}
};

} // namespace

TWinControl* TcxCustomComboBox::CreateInnerEdit() {
    return New<TcxCustomComboBoxInnerEdit>(this);
}

std::unique_ptr<IcxTextEditLookupData> TcxCustomComboBox::CreateLookupData() {
    return std::make_unique<TcxComboBoxLookupData>(*this);
}

Owned<TcxCustomEditPopupWindow> TcxCustomComboBox::CreatePopupWindow() {
    return NewOwned<TcxComboBoxPopupWindow>(this);
}

// The current item

int TcxCustomComboBox::SelectedItemIndex() const {
    const TVariant key = LookupData().CurrentKey();
    return VarIsNull(key) ? -1 : key.ToInteger();
}

void TcxCustomComboBox::SelectItemIndex(int index) {
    const int oldIndex = SelectedItemIndex();
    const DestroyGuard guard(this);
    LookupData().SelectKey(index);
    if (guard.Fired() || SelectedItemIndex() == oldIndex)
        return;
    SettleByCode();
    Click();
}

// What the user types may name another item.
void TcxCustomComboBox::InnerTextChanged() {
    const DestroyGuard guard(this);
    TcxCustomDropDownEdit::InnerTextChanged();
    if (guard.Fired() || IsShowingValue() ||
        !(PopupShown() || CurrentTextProperties()->TextEditingMode() != temFree))
        return;
    TellingOfLookupItem([this] { LookupData().SyncCurrentWithText(); });
}

// On the button it only opens and closes the list.
void TcxCustomComboBox::DblClick() {
    if (EditViewInfo().ButtonAt(ScreenToClient(GetCursorPos())) >= 0)
        return;
    const DestroyGuard guard(this);
    TcxCustomDropDownEdit::DblClick();
    if (!guard.Fired() && CurrentComboBoxProperties()->Revertable)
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
    if (FittingPopup_)
        PopupWindow()->StoredSize.Height = 0;
}

void TcxCustomComboBox::HandlePopupShown() {
    if (WhileAlive(this, [this] { LookupData().ListShown(); }))
        TcxCustomDropDownEdit::HandlePopupShown();
}

void TcxCustomComboBox::FitPopupToRows() {
    const TcxHeldValue<bool> fitting(this, FittingPopup_, true);
    PopupWindow()->Arrange();
}

bool TcxCustomComboBox::IsOverItems(TPoint place) const {
    return LookupData().ListBox()->ClientRect().Contains(place);
}

// A user who has pressed the button, and goes on to the list without letting go, chooses there.
void TcxCustomComboBox::MouseMove(TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomDropDownEdit::MouseMove(shift, x, y);
    if (guard.Fired() || !PopupShown())
        return;
    TWinControl* list = LookupData().ListBox();
    const TPoint place = list->ScreenToClient(GetMousePosition());
    if (IsOverItems(place))
        list->Perform({.Msg = WM_LBUTTONDOWN, .Point = place, .Shift = shift});
}
